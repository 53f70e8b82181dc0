/*
 * Turns shader text into linked OpenGL ES 3 programs and caches them per shader. Each program is
 * glued together from shared pieces: a head with the view data, one vertex stage, lighting
 * helpers, and the caller's code, which must define `Pixel()`. `Find` looks up a variant by its
 * number and has `Make` compile it on a miss; `Make` writes the defines and uniform declarations,
 * then hands them to `Build`, which the two built-in programs also use. `Build` leaves its program
 * in use, and the uniform calls that follow it rely on that.
 */
#include "GlPrograms.h"

#include <iostream>

namespace engine {

namespace {

// Goes first in both stages, since GLSL ES accepts `#version` only at the very start of the
// source; that is why the text begins right after the bracket, without a newline. The std140
// layout fixes the byte offsets, so one buffer serves every program, and changing a field here
// means changing whatever fills that buffer.
constexpr char HEAD[] = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
layout(std140) uniform ViewBlock {
  mat4 u_viewProjection;
  vec4 u_eye;
  vec4 u_ambient;
  vec4 u_target;
  vec4 u_seconds;
  mat4 u_worldToShadows;
  vec4 u_shadow;
};
)";

// The three rows hold the object's matrix, one instance at a time or one vertex at a time. Normals
// use cross products of its columns instead of the matrix itself: stretched by 2 along x, the
// normal (0.7, 0.7, 0) becomes (0.7, 1.4, 0) before scaling to length 1, so it still stands
// square. The sign undoes the flip of a mirrored object, and the `max` avoids dividing by zero
// when the object is flattened.
constexpr char VERTEX[] = R"(
layout(location = 0) in vec3 a_position;
layout(location = 1) in vec2 a_uv;
layout(location = 2) in vec4 a_color;
layout(location = 3) in vec3 a_normal;
layout(location = 4) in vec2 a_slot;
layout(location = 5) in vec4 a_row0;
layout(location = 6) in vec4 a_row1;
layout(location = 7) in vec4 a_row2;
uniform vec4 u_placement;
out vec2 uv;
out vec4 color;
out vec3 normal;
out vec3 position;
flat out ivec2 v_slot;
// Surfaces are drawn by two programs, and have to lie at the same depth in both.
invariant gl_Position;
void main() {
  vec4 local = vec4(a_position, 1.0);
  position = vec3(dot(a_row0, local), dot(a_row1, local), dot(a_row2, local));
  vec3 x = vec3(a_row0.x, a_row1.x, a_row2.x), y = vec3(a_row0.y, a_row1.y, a_row2.y), z = vec3(a_row0.z, a_row1.z, a_row2.z);
  // Square on the surface, also where the object is squeezed or mirrored.
  normal = (cross(y, z) * a_normal.x + cross(z, x) * a_normal.y + cross(x, y) * a_normal.z) * sign(dot(cross(x, y), z));
  normal /= max(length(normal), 1e-12);
  uv = a_uv * u_placement.xy + u_placement.zw;
  color = a_color;
  v_slot = ivec2(a_slot);
  gl_Position = u_viewProjection * vec4(position, 1.0);
}
)";

// `Lit` weighs the middle sample twice and four corners once, hence the 6: with two corners dark
// and a strength of 0.6, 1 - 0.6 * (1 - 4/6) leaves 0.8. Shadows fade out over the outer fifth of
// the map. In `LightAt`, a `place.w` of 0 or less means parallel light without falloff, the only
// kind that can be shadowed; otherwise it is the range, so halfway out a quarter remains.
// `direction.w` and `light.a` are the cosines where the cone is full and where it ends; -1 or less
// switches the cone off.
constexpr char PIXEL[] = R"(
layout(std140) uniform LightBlock {
  vec4 u_lightPlace[8];
  vec4 u_lightDirection[8];
  vec4 u_lightColor[8];
  ivec4 u_lightCount;
  mat4 u_worldToPicture;
};
uniform highp sampler2DShadow u_shadows;
#define lightCount u_lightCount.x
#define eye u_eye.xyz
#define seconds u_seconds.x
#define screen (gl_FragCoord.xy * u_target.zw)
in vec2 uv;
in vec4 color;
in vec3 normal;
in vec3 position;
flat in ivec2 v_slot;
out vec4 o_color;

/// The light from all around: more from the sky than from the ground.
vec3 Ambient(vec3 slope) {
  return u_ambient.rgb * mix(vec3(0.62, 0.68, 0.6), vec3(1.2, 1.25, 1.35), slope.y * 0.5 + 0.5);
}

/// How much of the shadowing light reaches this place.
float Lit() {
#ifdef SHADOWLESS
  return 1.0;
#else
  vec3 slope = normalize(normal);
  vec3 place = (u_worldToShadows * vec4(position + slope * u_shadow.y, 1.0)).xyz;
  vec2 away = abs(place.xy * 2.0 - 1.0);
  float fade = smoothstep(0.8, 1.0, max(away.x, away.y));
  if (fade >= 1.0 || place.z >= 1.0) return 1.0;
  // Each sample looks at four points; together they soften the edge.
  float sum = texture(u_shadows, place) * 2.0;
  for (int i = 0; i < 4; ++i) sum += texture(u_shadows, place + vec3(float(i & 1) * 2.0 - 1.0, float(i & 2) - 1.0, 0.0) * u_shadow.z * 1.2);
  return 1.0 - u_shadow.x * (1.0 - sum / 6.0) * (1.0 - fade);
#endif
}

#ifdef PICTURED
uniform sampler2D u_picture;
/// What the picture in front of a light lets through to this place.
vec3 Thrown() {
  vec4 place = u_worldToPicture * vec4(position, 1.0), c = texture(u_picture, place.xy / place.w);
  return c.rgb * c.rgb * c.a;
}
#endif

/// What reaches this place of light `i`, and the direction towards it.
vec3 LightAt(int i, out vec3 toLight) {
  vec4 place = u_lightPlace[i], direction = u_lightDirection[i], light = u_lightColor[i];
#ifdef PICTURED
  if (i == u_lightCount.z) light.rgb *= Thrown();
#endif
  if (place.w <= 0.0) {
    toLight = -direction.xyz;
    return i == u_lightCount.y ? light.rgb * Lit() : light.rgb;
  }
  vec3 way = place.xyz - position;
  float distance = max(length(way), 0.0001);
  toLight = way / distance;
  float reach = clamp(1.0 - distance / place.w, 0.0, 1.0);
  float cone = clamp((dot(-toLight, direction.xyz) - light.a) / max(direction.w - light.a, 0.0001), 0.0, 1.0);
  return light.rgb * reach * reach * (direction.w <= -1.0 ? 1.0 : cone * cone);
}
)";

// Comes last, because GLSL needs `Pixel()` declared before it is called.
constexpr char MAIN[] = R"(
void main() { o_color = Pixel(); }
)";

/// Layouts, images and texts: many textures in one go, or `SINGLE`, colours multiplied by alpha.
constexpr char QUADS[] = R"(
uniform sampler2D u_slots[8];
vec4 Pixel() {
  vec4 c;
#ifdef SINGLE
  c = texture(u_slots[0], uv);
#else
  switch (v_slot.x) {
    case 0: c = texture(u_slots[0], uv); break;
    case 1: c = texture(u_slots[1], uv); break;
    case 2: c = texture(u_slots[2], uv); break;
    case 3: c = texture(u_slots[3], uv); break;
    case 4: c = texture(u_slots[4], uv); break;
    case 5: c = texture(u_slots[5], uv); break;
    case 6: c = texture(u_slots[6], uv); break;
    default: c = texture(u_slots[7], uv); break;
  }
#endif
  if ((v_slot.y & 1) == 0) c.rgb *= c.a;
  if ((v_slot.y & 2) != 0 && c.a * color.a < 0.02) discard;
  return c * vec4(color.rgb * color.a, color.a);
}
)";

constexpr char COPY[] = R"(
uniform sampler2D u_source;
vec4 Pixel() { return texture(u_source, uv); }
)";

// `Make` keeps this property in a program's list even if the shader code never reads it.
const PropertyId MAIN_TEXTURE("_MainTex");

/// Beside the pass in a program's variant; keywords come above.
constexpr uint32_t SHADOWLESS = 1 << 7, PICTURED = 1 << 6;

// Hangs on a `Shader` and owns its compiled variants. The destructor makes no GL calls; it only
// hands the ids to the garbage list. The programs sit behind `unique_ptr`, so pointers given out
// by `Find` survive growth of the vector.
struct GlShader final : DeviceData {
  GlShader(uint32_t backEnd, GarbagePtr garbage) : DeviceData(backEnd), garbage(std::move(garbage)) {}
  ~GlShader() override {
    for (const auto& program : programs) garbage->programs.push_back(program->id);
  }

  GarbagePtr garbage;
  std::vector<std::unique_ptr<Program>> programs;
};

}  // namespace

GLuint GlPrograms::BuildQuads(bool single) {
  const GLuint program = Build("quads", single ? "#define SINGLE\n" : "", QUADS);
  // Slot i reads texture unit i. With `SINGLE` only the first slot is used; a location of -1 for
  // the others is silently ignored by GL.
  for (int i = 0; i < 8; ++i) glUniform1i(glGetUniformLocation(program, ("u_slots[" + std::to_string(i) + "]").c_str()), i);
  // Scale 1 and offset 0 leave the coordinates as they are. Uniforms start at zero, which would
  // squeeze every `uv` to a single point.
  glUniform4f(glGetUniformLocation(program, "u_placement"), 1, 1, 0, 0);
  return program;
}

// `u_source` is never set, so it keeps GL's initial value and reads texture unit 0.
GLuint GlPrograms::BuildCopy() {
  const GLuint program = Build("copy", "", COPY);
  glUniform4f(glGetUniformLocation(program, "u_placement"), 1, 1, 0, 0);
  return program;
}

// Returns 0 if linking fails, otherwise a program that is in use, with its blocks and shared
// samplers bound. A compile error is only printed here; the link step then decides the outcome.
GLuint GlPrograms::Build(std::string_view name, std::string_view defines, std::string_view code) {
  const GLuint program = glCreateProgram();
  for (const GLenum stage : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
    const bool isVertex = stage == GL_VERTEX_SHADER;
    // The order matters: the defines follow `#version` but precede `PIXEL`, whose `#ifdef` lines
    // test them. The vertex stage gets empty texts in their place, so defines never reach it.
    const std::string_view parts[] = {HEAD, isVertex ? "" : defines, isVertex ? VERTEX : PIXEL, isVertex ? "" : code,
                                      isVertex ? "" : MAIN};
    const char* texts[std::size(parts)];
    GLint lengths[std::size(parts)];
    // A `string_view` need not end in a zero, so the lengths go along with the pointers.
    for (size_t i = 0; i < std::size(parts); ++i) texts[i] = parts[i].data(), lengths[i] = GLint(parts[i].size());
    const GLuint shader = glCreateShader(stage);
    glShaderSource(shader, GLsizei(std::size(parts)), texts, lengths);
    glCompileShader(shader);
    glAttachShader(program, shader);
    GLint done = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
    if (!done) {
      char log[1000] = "";
      glGetShaderInfoLog(shader, sizeof log, nullptr, log);
      std::cerr << "Shader " << name << ": " << log << std::endl;
    }
    // Only marks the shader for deletion; being attached, it lives until the program goes.
    glDeleteShader(shader);
  }
  glLinkProgram(program);
  GLint linked = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &linked);
  if (!linked) {
    glDeleteProgram(program);
    return 0;
  }
  // `ViewBlock` gets binding point 0 and `LightBlock` point 1, the same in all programs, so the
  // buffers can stay bound across program changes.
  const GLuint blocks[] = {glGetUniformBlockIndex(program, "ViewBlock"), glGetUniformBlockIndex(program, "LightBlock")};
  for (GLuint i = 0; i < 2; ++i)
    if (blocks[i] != GL_INVALID_INDEX) glUniformBlockBinding(program, blocks[i], i);
  // `glUniform` calls act on the program in use, so this has to come before them.
  Use(program);
  // Samplers of different types must not share a unit when drawing, and all start at unit 0, so
  // the shadow sampler needs its own.
  glUniform1i(glGetUniformLocation(program, "u_shadows"), SHADOW_UNIT);
  glUniform1i(glGetUniformLocation(program, "u_picture"), PICTURE_UNIT);
  return program;
}

// Compiles one variant, decoding the number that `Find` put together. The result is never null: a
// failed build gives a program with id 0 and marks the whole shader as unsupported.
std::unique_ptr<Program> GlPrograms::Make(Shader& shader, uint32_t variant, int pass) {
  auto program = std::make_unique<Program>();
  program->variant = variant;
  std::string defines = "#define PASS " + std::to_string(pass) + "\n";
  if (variant & SHADOWLESS) defines += "#define SHADOWLESS\n";
  if (variant & PICTURED) defines += "#define PICTURED\n";
  // Keyword i sits at bit i + 8: variant 0x500 defines keywords 0 and 2.
  for (size_t i = 0; i < shader.keywords.size(); ++i)
    if (variant >> (i + 8) & 1) defines += "#define " + shader.keywords[i] + "\n";
  // Indexed by the property's type, so the order must follow `ShaderProperty::Type`.
  static constexpr std::string_view TYPE_NAMES[] = {"int", "float", "vec4", "vec4", "sampler2D"};
  // Properties are declared here, so shader code uses them without declaring them itself. A
  // texture `_MainTex` also brings `_MainTex_ST` and `_MainTex_Size`.
  for (const ShaderProperty& property : shader.properties) {
    const std::string name(property.id.name());
    defines += "uniform " + std::string(TYPE_NAMES[static_cast<size_t>(property.type)]) + " " + name + ";\n";
    if (property.type == ShaderProperty::Type::Texture)
      defines += "uniform vec4 " + name + "_ST;\nuniform vec4 " + name + "_Size;\n";
  }
  program->id = Build(shader.name, defines, shader.code);
  if (program->id == 0) {
    shader.isSupported = false;
    return program;
  }
  Use(program->id);
  program->placement = glGetUniformLocation(program->id, "u_placement");
  int unit = 0;
  for (const ShaderProperty& property : shader.properties) {
    const std::string name(property.id.name());
    Program::Property p{property.id, property.type, property.value, property.texture.empty() ? 'w' : property.texture[0]};
    p.place = glGetUniformLocation(program->id, name.c_str());
    p.placement = glGetUniformLocation(program->id, (name + "_ST").c_str());
    p.size = glGetUniformLocation(program->id, (name + "_Size").c_str());
    // Units are counted up only for textures the linked program really uses, and stop short of
    // `PICTURE_UNIT`. The choice is stored in the program, so it need not be set again for each
    // draw.
    if (p.type == ShaderProperty::Type::Texture && p.place >= 0 && unit < PICTURE_UNIT) glUniform1i(p.place, p.unit = unit++);
    // Properties the compiler dropped are left out, so `properties` may be shorter than the
    // shader's own list.
    if (p.place >= 0 || p.size >= 0 || property.id == MAIN_TEXTURE) program->properties.push_back(p);
  }
  return program;
}

// Compiles on first use of a combination and returns the same pointer afterwards, including for a
// failed build, which is therefore not tried again.
Program* GlPrograms::Find(Shader& shader, uint32_t keywordBits, int pass, bool shadowless, bool pictured) {
  auto* device = static_cast<GlShader*>(shader.device.get());
  // Data made under another back end number holds ids that mean nothing here. Replacing it
  // destroys the old `GlShader`, which queues its programs in its own garbage list.
  if (device == nullptr || device->backEnd != f_number) {
    shader.device = std::make_unique<GlShader>(f_number, f_garbage);
    device = static_cast<GlShader*>(shader.device.get());
  }
  // Keywords fill bits 8 and up, the two flags bits 7 and 6, the pass the rest, so a pass must
  // stay below 64. Keyword bits 5, shadowless, pass 2 give 1280 + 128 + 2 = 1410.
  const uint32_t variant =
      keywordBits << 8 | (shadowless ? SHADOWLESS : 0) | (pictured ? PICTURED : 0) | static_cast<uint32_t>(pass);
  for (const auto& program : device->programs)
    if (program->variant == variant) return program.get();
  return device->programs.emplace_back(Make(shader, variant, pass)).get();
}

}  // namespace engine
