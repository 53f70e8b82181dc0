// An earlier picture shows through the present one.
property _MainTex texture white
property _BlendTex texture clear
property _Color color 1 1 1 1
property _Power float 0
code
vec4 Pixel() {
  vec4 c = texture(_MainTex, uv), still = texture(_BlendTex, uv);
  return vec4(mix(c.rgb, still.rgb * _Color.rgb, _Power * _Color.a * still.a), c.a);
}
