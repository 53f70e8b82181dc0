// Bright places glow. _Parameter: width of the glow, unused, where brightness begins, strength.
property _MainTex texture white
property _Bloom texture black
property _Parameter vector 1 0 0.25 0.75
pass Combine
pass Threshold
pass Across
pass Along
code
vec4 Pixel() {
#if PASS == 0
  vec4 c = texture(_MainTex, uv);
  vec3 glow = texture(_Bloom, uv).rgb;
  // Light on light never burns out.
  return vec4(c.rgb + glow * (1.0 - c.rgb), c.a);
#elif PASS == 1
  vec2 step = _MainTex_Size.xy;
  vec4 c = (texture(_MainTex, uv + step) + texture(_MainTex, uv - step) + texture(_MainTex, uv + vec2(step.x, -step.y)) +
            texture(_MainTex, uv + vec2(-step.x, step.y))) * 0.25;
  return vec4(max(c.rgb - _Parameter.z, 0.0) * _Parameter.w, c.a);
#else
  vec2 step = _MainTex_Size.xy * _Parameter.x * (PASS == 2 ? vec2(1.0, 0.0) : vec2(0.0, 1.0));
  return texture(_MainTex, uv) * 0.227027 + (texture(_MainTex, uv + step * 1.384615) + texture(_MainTex, uv - step * 1.384615)) * 0.316216 +
         (texture(_MainTex, uv + step * 3.230769) + texture(_MainTex, uv - step * 3.230769)) * 0.07027;
#endif
}
