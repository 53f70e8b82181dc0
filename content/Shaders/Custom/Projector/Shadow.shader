// The dark spot under a figure; without a texture a soft round one.
property _ShadowTex texture white
property _Color color 0 0 0 0.45
queue 2999
blend alpha
cull off
depth test
code
vec4 Pixel() {
  float shade = texture(_ShadowTex, uv).a;
  if (_ShadowTex_Size.z < 2.0) shade = smoothstep(1.0, 0.25, length(uv * 2.0 - 1.0));
  return vec4(_Color.rgb, _Color.a * shade * color.a);
}
