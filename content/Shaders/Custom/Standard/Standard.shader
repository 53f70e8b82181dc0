// Everything a figure may show: cloth in team colours, numbers, relief, gloss and a bright edge.
property _MainTex texture white
property _Color color 1 1 1 1
property _AlphaCutoutValue float 0
property _NormalTex texture white
property _BumpMap texture white
property _MaskTex texture white
property _SpecularTex texture white
property _SpecularColor color 1 1 1 1
property _SpecularPower float 28
property _SpecularSmoothness float 0.5
property _SpecularIntensity float 0.2
property _EnableShadowMod float 0
property _ShadowModColor color 0.2 0.2 0.26 1
property _ShadowModIntensity float 1
property _AmbientColor color 1 1 1 1
property _AmbientIntensity float 0
property _AmbientEngineSHIntensity float 1
property _RimColor color 0.6 0.7 0.8 1
property _RimSize float 0.3
property _RimIntensity float 0.25
property _RimSoftness float 0.4
property _EditMaskTex texture clear
property _EditColor0 color 1 1 1 1
property _EditColor1 color 1 1 1 1
property _EditColor2 color 1 1 1 1
property _EditColor3 color 1 1 1 1
property _DitherMaskEnableCamera float 0
property _DitherMaskDistanceNear float 0
property _DitherMaskSize float 1
property _DecalTex texture clear
property _DecalUV vector 0 0 0 0
property _DecalScale float 0.1
property _DecalAlpha float 1
property _EnableFilter float 0
property _FilterHue float 0
property _FilterSaturation float 1
property _FilterBrightness float 1
property _FilterContrast float 1.25
property _FilterContrastMidPoint float 0.9
holes _AlphaCutoutValue _DitherMaskEnableCamera
keyword ENABLE_EDIT_MASK_COLOR
keyword ENABLE_NORMALMAP
include Standard.glsl
code
vec4 Pixel() {
  vec4 base = texture(_MainTex, uv) * _Color * color;
  if (base.a < _AlphaCutoutValue) discard;
  if (_DitherMaskEnableCamera > 0.5) HideNearCamera(_DitherMaskDistanceNear, _DitherMaskSize);
#ifdef ENABLE_EDIT_MASK_COLOR
  vec4 mask = texture(_EditMaskTex, uv);
  base.rgb *= mix(vec3(1.0), _EditColor0.rgb, mask.r) * mix(vec3(1.0), _EditColor1.rgb, mask.g) * mix(vec3(1.0), _EditColor2.rgb, mask.b);
#endif
  vec3 slope = normalize(normal);
#if defined(ENABLE_NORMALMAP) && !defined(SIMPLE)
  slope = Relief(slope, texture(_NormalTex, uv).xyz * 2.0 - 1.0);
#endif
#ifndef FAST
  vec4 decal = texture(_DecalTex, (uv - _DecalUV.xy) / max(_DecalScale, 0.001) + 0.5);
  base.rgb = mix(base.rgb, decal.rgb, decal.a * _DecalAlpha);
#endif
  vec3 dark = mix(vec3(1.0), ToLight(_ShadowModColor.rgb), _ShadowModIntensity);
  Gloss gloss = Gloss(_SpecularColor.rgb, _SpecularPower, _SpecularIntensity * texture(_SpecularTex, uv).r);
  vec3 lit = Shade(base.rgb, slope, dark, ToLight(_AmbientColor.rgb) * _AmbientIntensity, gloss,
                   Rim(_RimColor.rgb, _RimSize, _RimSoftness, _RimIntensity));
#ifndef FAST
  if (_EnableFilter > 0.5) {
    float grey = dot(lit, vec3(0.299, 0.587, 0.114));
    // Hue turns about the grey axis.
    vec3 axis = vec3(0.57735);
    float c = cos(_FilterHue * 6.2831853), s = sin(_FilterHue * 6.2831853);
    lit = mix(vec3(grey), lit, _FilterSaturation) * _FilterBrightness;
    lit = lit * c + cross(axis, lit) * s + axis * dot(axis, lit) * (1.0 - c);
    lit = clamp((lit - _FilterContrastMidPoint) * _FilterContrast + _FilterContrastMidPoint, 0.0, 1.0);
  }
#endif
  return vec4(lit, base.a);
}
