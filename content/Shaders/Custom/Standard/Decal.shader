// A sign on a surface: number, emblem or captain's mark.
property _MainTex texture clear
property _Color color 1 1 1 1
property _DecalTex texture clear
property _DecalUV vector 0 0 0 0
property _DecalScale float 0.1
property _DecalAlpha float 1
queue 2450
blend alpha
depth test
include Standard.glsl
code
vec4 Pixel() {
  vec4 sign = texture(_DecalTex, (uv - _DecalUV.xy) / max(_DecalScale, 0.001) + 0.5) * vec4(_Color.rgb, _Color.a * _DecalAlpha);
  vec3 lit = Shade(sign.rgb, normalize(normal), vec3(0.05), vec3(0.0), Gloss(vec3(0.0), 1.0, 0.0), Rim(vec3(0.0), 0.0, 0.1, 0.0));
  return vec4(lit, sign.a);
}
