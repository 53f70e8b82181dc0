// The new frame joins those before it with the weight _AccumOrig.
property _MainTex texture white
property _Accumulated texture clear
property _AccumOrig float 1
code
vec4 Pixel() { return mix(texture(_Accumulated, uv), texture(_MainTex, uv), _AccumOrig); }
