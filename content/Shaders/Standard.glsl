// Figures, pitch and stands: soft light with a bright edge, as on a summer evening.

// Light adds up evenly; colours are what the eye sees.
vec3 ToLight(vec3 c) { return c * c; }
vec3 ToColor(vec3 c) { return sqrt(max(c, 0.0)); }

// Surfaces in front of the players give way to a fine grid as the camera comes near.
void HideNearCamera(float start, float reach) {
  const mat4 GRID = mat4(0.0, 8.0, 2.0, 10.0, 12.0, 4.0, 14.0, 6.0, 3.0, 11.0, 1.0, 9.0, 15.0, 7.0, 13.0, 5.0);
  ivec2 cell = ivec2(gl_FragCoord.xy) & 3;
  float shown = clamp((distance(eye, position) - start) / max(reach, 0.001), 0.0, 1.0);
  if (shown <= (GRID[cell.x][cell.y] + 0.5) / 16.0) discard;
}

// A surface's slope with the relief of a texture, without tangents in the mesh.
vec3 Relief(vec3 slope, vec3 relief) {
  vec3 px = dFdx(position), py = dFdy(position);
  vec2 tx = dFdx(uv), ty = dFdy(uv);
  vec3 across = cross(py, slope), along = cross(slope, px);
  vec3 t = across * tx.x + along * ty.x, b = across * tx.y + along * ty.y;
  float size = inversesqrt(max(max(dot(t, t), dot(b, b)), 1e-12));
  return normalize(t * (relief.x * size) + b * (relief.y * size) + slope * relief.z);
}

struct Gloss {
  vec3 color;
  float power, intensity;
};
struct Rim {
  vec3 color;
  float size, softness, intensity;
};

// However bright the light, a surface keeps its own colour: pale skin does not turn white.
vec3 Expose(vec3 lit) {
  float brightest = max(max(lit.r, lit.g), lit.b), glare = max(brightest - 0.8, 0.0);
  return lit * ((brightest - glare + glare / (1.0 + 5.0 * glare)) / max(brightest, 0.001));
}

// `dark` is what a lamp still gives to the side that looks away from it.
vec3 Shade(vec3 surface, vec3 slope, vec3 dark, vec3 around, Gloss gloss, Rim rim) {
  vec3 toEye = normalize(eye - position);
  vec3 light = Ambient(slope) + around, shine = vec3(0.0);
  for (int i = 0; i < lightCount; ++i) {
    vec3 toLight;
    vec3 lamp = LightAt(i, toLight);
    float facing = dot(slope, toLight);
    light += lamp * mix(dark, vec3(1.0), smoothstep(0.18, 0.86, facing * 0.5 + 0.5));
#ifndef SIMPLE
    float glint = pow(max(dot(slope, normalize(toLight + toEye)), 0.0), gloss.power);
    shine += lamp * gloss.color * (glint * gloss.intensity * smoothstep(0.0, 0.3, facing));
#endif
  }
  vec3 result = Expose(ToLight(surface) * light) + shine;
#ifndef SIMPLE
  float edge = smoothstep(1.0 - rim.size - rim.softness * 0.5, 1.0 - rim.size + rim.softness * 0.5 + 0.001, 1.0 - max(dot(slope, toEye), 0.0));
  result += ToLight(rim.color) * (edge * rim.intensity * (slope.y * 0.4 + 0.6));
#endif
  return ToColor(result);
}
