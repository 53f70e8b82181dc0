// From the horizon up, with a glow where the sun stands.
property _GroundColor color 0.32 0.36 0.34 1
property _HorizonColor color 0.83 0.9 0.95 1
property _TopColor color 0.2 0.47 0.82 1
property _SunColor color 1 0.93 0.75 1
property _SunDirection vector 0.4 0.45 0.8 0
queue 1000
cull off
depth off
code
vec4 Pixel() {
  vec3 way = normalize(position - eye);
  vec3 sky = mix(_HorizonColor.rgb, _TopColor.rgb, pow(clamp(way.y, 0.0, 1.0), 0.55));
  sky = mix(sky, _GroundColor.rgb, smoothstep(0.0, -0.06, way.y));
  float sun = max(dot(way, normalize(_SunDirection.xyz)), 0.0);
  return vec4(sky + _SunColor.rgb * (pow(sun, 400.0) + pow(sun, 12.0) * 0.2), 1.0);
}
