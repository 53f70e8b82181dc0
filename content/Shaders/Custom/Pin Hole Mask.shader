// A curtain with one hole: circle, rectangle or the shape of a texture. Lengths are shares of the curtain's longer side,
// positions count from its middle. The hole's size is the circle's radius, and scales the rectangle: 0.5 shows it as it is.
property _MainTex texture white
property _Color color 1 1 1 1
property _HolePosX float 0
property _HolePosY float 0
property _HoleSize float 1
property _BlurThick float 0
property _SquareEnable float 0
property _SquareSizeWidth float 0
property _SquareSizeHeight float 0
property _MaskTexEnable float 0
property _MaskTex texture clear
property _MaskSize float 1
property _HoleLineEnable float 0
property _HoleLineSize float 0
property _HoleLineColor color 1 1 1 1
property _HoleLineAA float 0
queue 3000
blend alpha
cull off
depth test
code
vec4 Pixel() {
  vec4 curtain = texture(_MainTex, uv) * _Color * color;
  // How many pixels the curtain is wide and high, whatever shape it has.
  vec2 side = 1.0 / max(vec2(length(vec2(dFdx(uv.x), dFdy(uv.x))), length(vec2(dFdx(uv.y), dFdy(uv.y)))), 1e-6);
  float pixel = 1.0 / max(side.x, side.y);
  vec2 place = (uv - 0.5) * side * pixel - vec2(_HolePosX, _HolePosY);

  // Distance from the hole's edge, positive outside.
  float edge;
  if (_SquareEnable > 0.5) {
    vec2 beyond = abs(place) - vec2(_SquareSizeWidth, _SquareSizeHeight) * _HoleSize;
    edge = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0);
  } else {
    edge = length(place) - _HoleSize;
  }
  float closed = smoothstep(-pixel, pixel + _BlurThick, edge);
  if (_MaskTexEnable > 0.5) {
    vec2 at = place / max(_MaskSize * _HoleSize * 2.0, 1e-4) + 0.5;
    bool inside = all(greaterThanEqual(at, vec2(0.0))) && all(lessThanEqual(at, vec2(1.0)));
    closed = 1.0 - (inside ? texture(_MaskTex, at).a : 0.0);
  }
  if (_HoleSize <= 0.0) closed = 1.0;
  curtain.a *= closed;

  if (_HoleLineEnable > 0.5 && _HoleSize > 0.0 && _MaskTexEnable < 0.5) {
    float soft = max(_HoleLineAA, pixel);
    float line = 1.0 - smoothstep(_HoleLineSize * 0.5, _HoleLineSize * 0.5 + soft, abs(edge));
    curtain = mix(curtain, vec4(_HoleLineColor.rgb, 1.0), line * _HoleLineColor.a * color.a);
  }
  return curtain;
}
