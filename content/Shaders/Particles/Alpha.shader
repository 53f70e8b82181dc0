// Smoke, dust and confetti.
property _MainTex texture white
property _TintColor color 1 1 1 1
queue 3000
blend alpha
cull off
depth test
code
vec4 Pixel() { return texture(_MainTex, uv) * _TintColor * color; }
