// Each bright point becomes a spot in the shape of the lens; a place gathers the spots that reach it.
property _MainTex texture clear
property _Lens texture white
property _ArScale vector 0.02 0.02 0 0
property _Intensity float 0.15
code
vec4 Pixel() {
  vec4 sum = vec4(0.0);
  for (int y = -4; y <= 4; ++y)
    for (int x = -4; x <= 4; ++x) {
      vec2 away = vec2(float(x), float(y)) / 4.5;
      vec4 lens = texture(_Lens, 0.5 - away * 0.5);
      sum += texture(_MainTex, uv + away * _ArScale.xy * 0.5) * lens * lens.a * step(length(away), 1.0);
    }
  // As many points as lie under a spot, not as many as were looked at. Many together do not burn out.
  vec2 points = _ArScale.xy * _MainTex_Size.zw / 9.0;
  float strength = 1.0 - exp(-sum.a * points.x * points.y * _Intensity * 0.3);
  return vec4(sum.rgb / max(sum.a, 0.001) * strength, 1.0);
}
