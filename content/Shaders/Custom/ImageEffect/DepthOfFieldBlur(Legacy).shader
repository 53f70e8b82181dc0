// What is soft gives its colour to its neighbours, what is sharp keeps it to itself.
property _MainTex texture white
property _TapLow texture clear
property _TapMedium texture clear
property offsets vector 0 0 0 0
pass BackgroundLow
pass ForegroundLow
pass ForegroundMedium
pass Combine
pass BackgroundMedium
code
vec4 Pixel() {
#if PASS == 3
  vec4 low = texture(_TapLow, uv);
  return vec4(mix(texture(_TapMedium, uv).rgb, low.rgb, low.a), low.a);
#else
  vec4 sum = vec4(0.0);
  float weights = 0.0;
  for (int i = -2; i <= 2; ++i) {
    vec4 c = texture(_MainTex, uv + offsets.xy * float(i));
    float weight = c.a + 0.004;
    sum += vec4(c.rgb * weight, c.a);
    weights += weight;
  }
  return vec4(sum.rgb / weights, sum.a * 0.2);
#endif
}
