// Lines slide along themselves, each a little further in a wave that moves across them.
property _MainTex texture white
property _Color color 1 1 1 1
property _Frequency float 1
property _Power float 0.1
property _Speed float 1
property _Angle float 0
code
vec4 Pixel() {
  vec2 along = vec2(cos(_Angle), sin(_Angle));
  float line = dot(uv - 0.5, vec2(-along.y, along.x));
  return texture(_MainTex, uv + along * sin((line * _Frequency + seconds * _Speed) * 6.2831853) * _Power) * _Color;
}
