// The colours go, except in a hole around one place; or only there.
property _MainTex texture white
property _Power float 0
property _Hole float 0
property _Reverse float 0
property _HolePosX float 0
property _HolePosY float 0
property _BlurThick float 0
code
vec4 Pixel() {
  vec4 c = texture(_MainTex, uv);
  float toned = 1.0;
  if (_Hole > 0.5) {
    vec2 way = (uv - 0.5 - vec2(_HolePosX, _HolePosY)) * _MainTex_Size.zw / max(_MainTex_Size.z, _MainTex_Size.w);
    toned = smoothstep(0.2, 0.2 + max(_BlurThick, 0.002), length(way));
    if (_Reverse > 0.5) toned = 1.0 - toned;
  }
  return vec4(mix(c.rgb, vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), clamp(_Power * toned, 0.0, 1.0)), c.a);
}
