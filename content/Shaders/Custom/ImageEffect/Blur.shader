// Passes 2 and 3 blur across and along; 4 and 5 do the same with fewer samples for old phones.
property _MainTex texture white
property _Parameter float 1
property _Color color 1 1 1 0
pass Tint
pass Reduce
pass Across
pass Along
pass AcrossOld
pass AlongOld
code
vec4 Pixel() {
#if PASS == 0
  vec4 c = texture(_MainTex, uv);
  return vec4(mix(c.rgb, c.rgb * _Color.rgb, _Color.a), c.a);
#elif PASS == 1
  vec2 step = _MainTex_Size.xy;
  vec4 c = (texture(_MainTex, uv + step) + texture(_MainTex, uv - step) + texture(_MainTex, uv + vec2(step.x, -step.y)) +
            texture(_MainTex, uv + vec2(-step.x, step.y))) * 0.25;
  return vec4(mix(c.rgb, c.rgb * _Color.rgb, _Color.a), c.a);
#else
  vec2 step = _MainTex_Size.xy * _Parameter * ((PASS & 1) == 0 ? vec2(1.0, 0.0) : vec2(0.0, 1.0));
#if PASS < 4
  // Between two pixels one sample reads both.
  return texture(_MainTex, uv) * 0.227027 + (texture(_MainTex, uv + step * 1.384615) + texture(_MainTex, uv - step * 1.384615)) * 0.316216 +
         (texture(_MainTex, uv + step * 3.230769) + texture(_MainTex, uv - step * 3.230769)) * 0.07027;
#else
  return texture(_MainTex, uv) * 0.4 + (texture(_MainTex, uv + step * 1.5) + texture(_MainTex, uv - step * 1.5)) * 0.3;
#endif
#endif
}
