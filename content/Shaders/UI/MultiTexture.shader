// A card in one piece: picture, ground behind it, and up to eleven signs of one sheet laid over it in order.
property _MainTex texture white
property _RawImage0Tex texture clear
property _ImageTex texture clear
property _Color color 1 1 1 1
property _Image00Rect vector 0 0 0 0
property _Image01Rect vector 0 0 0 0
property _Image02Rect vector 0 0 0 0
property _Image03Rect vector 0 0 0 0
property _Image04Rect vector 0 0 0 0
property _Image05Rect vector 0 0 0 0
property _Image06Rect vector 0 0 0 0
property _Image07Rect vector 0 0 0 0
property _Image08Rect vector 0 0 0 0
property _Image09Rect vector 0 0 0 0
property _Image10Rect vector 0 0 0 0
queue 3000
blend alpha
cull off
depth test
code
vec4 Lay(vec4 below, vec4 above) {
  float alpha = above.a + below.a * (1.0 - above.a);
  return vec4((above.rgb * above.a + below.rgb * below.a * (1.0 - above.a)) / max(alpha, 0.0001), alpha);
}

vec4 Over(vec4 below, vec4 rect) {
  return rect.z > rect.x ? Lay(below, texture(_ImageTex, mix(rect.xy, rect.zw, uv))) : below;
}

vec4 Pixel() {
  vec4 picture = Lay(texture(_RawImage0Tex, uv), texture(_MainTex, uv));
  picture = Over(picture, _Image00Rect);
  picture = Over(picture, _Image01Rect);
  picture = Over(picture, _Image02Rect);
  picture = Over(picture, _Image03Rect);
  picture = Over(picture, _Image04Rect);
  picture = Over(picture, _Image05Rect);
  picture = Over(picture, _Image06Rect);
  picture = Over(picture, _Image07Rect);
  picture = Over(picture, _Image08Rect);
  picture = Over(picture, _Image09Rect);
  picture = Over(picture, _Image10Rect);
  return picture * _Color * color;
}
