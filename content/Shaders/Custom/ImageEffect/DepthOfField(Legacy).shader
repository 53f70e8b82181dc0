// Blurs by distance. How soft a place is travels in alpha: 0 is sharp, 1 as soft as it gets.
property _MainTex texture white
property _Distances texture white
property _TapLowBackground texture clear
property _TapLowForeground texture clear
property _CurveParams vector 1 1 0 0.1
property _ForegroundBlurExtrude float 1.15
property _Threshhold vector 0.1 0.55 0.95 0
pass Background
pass ShowForeground
pass ShowBackground
pass SoftBehind
pass Foreground
pass SoftBefore
pass Reduce
pass Unused7
pass AddSpots blend=add
pass Unused9
pass Unused10
pass BrightPoints
code
vec4 Pixel() {
  vec4 c = texture(_MainTex, uv);
#if PASS == 0
  return vec4(mix(c.rgb, texture(_TapLowBackground, uv).rgb, smoothstep(0.0, 0.6, c.a)), 1.0);
#elif PASS == 4
  vec4 soft = texture(_TapLowForeground, uv);
  return vec4(mix(c.rgb, soft.rgb, smoothstep(0.0, 0.6, max(c.a, soft.a * _ForegroundBlurExtrude))), 1.0);
#elif PASS == 1 || PASS == 2
  return vec4(mix(c.rgb, PASS == 1 ? vec3(1.0, 0.3, 0.2) : vec3(0.2, 0.4, 1.0), c.a * 0.8), 1.0);
#elif PASS == 3
  return vec4(c.rgb, clamp((texture(_Distances, uv).r - _CurveParams.w - _CurveParams.z) * _CurveParams.y, 0.0, 1.0));
#elif PASS == 5
  return vec4(c.rgb, clamp((_CurveParams.w - _CurveParams.z - texture(_Distances, uv).r) * _CurveParams.x, 0.0, 1.0));
#elif PASS == 6
  vec2 step = _MainTex_Size.xy;
  return (texture(_MainTex, uv + step) + texture(_MainTex, uv - step) + texture(_MainTex, uv + vec2(step.x, -step.y)) +
          texture(_MainTex, uv + vec2(-step.x, step.y))) * 0.25;
#elif PASS == 11
  const vec3 EYE = vec3(0.299, 0.587, 0.114);
  vec2 step = _MainTex_Size.xy * 4.0;
  vec3 around = (texture(_MainTex, uv + step).rgb + texture(_MainTex, uv - step).rgb) * 0.5;
  float light = dot(c.rgb, EYE);
  return light > _Threshhold.y && light - dot(around, EYE) > _Threshhold.x && c.a > _Threshhold.z ? vec4(c.rgb, 1.0) : vec4(0.0);
#else
  return vec4(c.rgb, 1.0);
#endif
}
