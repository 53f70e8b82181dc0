// All but a band, or all but the middle, loses its sharpness, and the pitch looks like a toy. The more samples, the
// smoother: even passes keep a band, odd ones the middle.
property _MainTex texture white
property _Blurred texture clear
property _BlurSize float 5
property _BlurArea float 1
property _Mode int 0
pass Preview
pass PreviewCentre
pass Low
pass LowCentre
pass Normal
pass NormalCentre
pass High
pass HighCentre
pass Combine
code
float Unsharp() {
  vec2 way = uv * 2.0 - 1.0;
  float distance = _Mode == 0 ? abs(way.y) : length(way);
  return smoothstep(0.0, 1.0, clamp(distance * _BlurArea * 1.4 - 0.35, 0.0, 1.0));
}

vec4 Pixel() {
  vec4 sharp = texture(_MainTex, uv);
#if PASS == 8
  return mix(sharp, texture(_Blurred, uv), Unsharp());
#else
  const int SAMPLES = PASS < 2 ? 6 : PASS < 4 ? 10 : PASS < 6 ? 16 : 24;
  vec2 reach = _MainTex_Size.xy * _BlurSize * Unsharp();
  vec4 sum = sharp;
  // A sunflower: evenly spread whatever their number.
  for (int i = 1; i <= SAMPLES; ++i) {
    float angle = float(i) * 2.3999632;
    sum += texture(_MainTex, uv + vec2(cos(angle), sin(angle)) * sqrt(float(i) / float(SAMPLES)) * reach);
  }
  return sum / float(SAMPLES + 1);
#endif
}
