// Dark lines where colours change within _Size pixels.
property _MainTex texture white
property _Size float 0
code
vec4 Pixel() {
  vec4 c = texture(_MainTex, uv);
  vec2 reach = _MainTex_Size.xy * max(_Size, 0.0) * 0.5;
  vec3 rising = texture(_MainTex, uv + reach).rgb - texture(_MainTex, uv - reach).rgb;
  reach.x = -reach.x;
  vec3 falling = texture(_MainTex, uv + reach).rgb - texture(_MainTex, uv - reach).rgb;
  return vec4(c.rgb * (1.0 - smoothstep(0.15, 0.5, length(rising) + length(falling))), c.a);
}
