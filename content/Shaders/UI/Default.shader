// For widgets that need a material of their own.
property _MainTex texture white
property _Color color 1 1 1 1
queue 3000
blend alpha
cull off
depth test
code
vec4 Pixel() { return texture(_MainTex, uv) * _Color * color; }
