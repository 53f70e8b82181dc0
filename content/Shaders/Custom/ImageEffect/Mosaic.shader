// Blocks of _Size pixels, each in the colour of its middle.
property _MainTex texture white
property _Size float 0
code
vec4 Pixel() {
  vec2 block = max(_Size, 1.0) * _MainTex_Size.xy;
  return texture(_MainTex, (floor(uv / block) + 0.5) * block);
}
