property _MainTex texture white
code
vec4 Pixel() { return vec4(texture(_MainTex, uv).rgb, 1.0); }
