// Smooths stairs along edges by looking a little way along them.
property _MainTex texture white
property _EdgeThresholdMin float 0.05
property _EdgeThreshold float 0.2
property _EdgeSharpness float 4
code
float Brightness(vec2 place) { return dot(texture(_MainTex, place).rgb, vec3(0.299, 0.587, 0.114)); }

vec4 Pixel() {
  vec2 half_ = _MainTex_Size.xy * 0.5;
  vec4 middle = texture(_MainTex, uv);
  float nw = Brightness(uv + vec2(-half_.x, half_.y)), ne = Brightness(uv + half_) + 0.0026;
  float sw = Brightness(uv - half_), se = Brightness(uv + vec2(half_.x, -half_.y));
  float m = dot(middle.rgb, vec3(0.299, 0.587, 0.114));
  float high = max(max(max(nw, ne), max(sw, se)), m), low = min(min(min(nw, ne), min(sw, se)), m);
  if (high - low < max(_EdgeThresholdMin, high * _EdgeThreshold)) return middle;

  vec2 along = normalize(vec2(sw - ne + se - nw, sw - ne - se + nw) + 1e-6);
  vec4 near = texture(_MainTex, uv - along * half_) + texture(_MainTex, uv + along * half_);
  vec2 far = clamp(along / (min(abs(along.x), abs(along.y)) * _EdgeSharpness + 1e-6), -2.0, 2.0) * _MainTex_Size.xy;
  vec4 wide = near * 0.25 + (texture(_MainTex, uv - far) + texture(_MainTex, uv + far)) * 0.25;
  float w = dot(wide.rgb, vec3(0.299, 0.587, 0.114));
  return w < low || w > high ? near * 0.5 : wide;
}
