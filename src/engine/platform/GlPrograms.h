#pragma once

#include "engine/Shader.h"

#include <epoxy/gl.h>

namespace engine {

/// Textures are filled here, so that those of the next draw stay where they are.
constexpr int SPARE_UNIT = 15;
constexpr int SHADOW_UNIT = 14;
/// What a light throws.
constexpr int PICTURE_UNIT = 13;

/// Names of device objects whose assets have gone. They are given back between frames, when the context is ours.
struct Garbage {
  std::vector<GLuint> textures, buffers, arrays, frames, stores, programs;

  void Empty() {
    const auto give = [](std::vector<GLuint>& names, auto remove) {
      if (!names.empty()) remove(GLsizei(names.size()), names.data());
      names.clear();
    };
    give(textures, [](GLsizei n, const GLuint* names) { glDeleteTextures(n, names); });
    give(buffers, [](GLsizei n, const GLuint* names) { glDeleteBuffers(n, names); });
    give(arrays, [](GLsizei n, const GLuint* names) { glDeleteVertexArrays(n, names); });
    give(frames, [](GLsizei n, const GLuint* names) { glDeleteFramebuffers(n, names); });
    give(stores, [](GLsizei n, const GLuint* names) { glDeleteRenderbuffers(n, names); });
    give(programs, [](GLsizei n, const GLuint* names) { std::for_each_n(names, n, [](GLuint p) { glDeleteProgram(p); }); });
  }
};
using GarbagePtr = std::shared_ptr<Garbage>;

/// A pass of a shader with one choice of keywords.
struct Program {
  struct Property {
    PropertyId id;
    ShaderProperty::Type type;
    Vector4 value;
    char texture;
    GLint place, placement, size;
    int unit = 0;
  };
  uint32_t variant = 0;
  GLuint id = 0;
  GLint placement = -1;
  std::vector<Property> properties;
  uint64_t materialVersion = 0;
};

/// Shaders as the device runs them, built when first drawn with.
class GlPrograms {
 public:
  GlPrograms(uint32_t backEnd, GarbagePtr garbage) : f_number(backEnd), f_garbage(std::move(garbage)) {}

  /// For quads with up to eight textures, or with a single one, and for plain copies.
  GLuint BuildQuads(bool single);
  GLuint BuildCopy();
  /// Its name is 0 when the device refused the code; the shader then counts as unsupported. One that is `shadowless` never looks for
  /// shadows, and only one that is `pictured` for the picture of a light.
  Program* Find(Shader& shader, uint32_t keywordBits, int pass, bool shadowless, bool pictured);
  void Use(GLuint program) {
    if (f_program != program) glUseProgram(f_program = program);
  }

 private:
  GLuint Build(std::string_view name, std::string_view defines, std::string_view code);
  std::unique_ptr<Program> Make(Shader& shader, uint32_t variant, int pass);

  const uint32_t f_number;
  GarbagePtr f_garbage;
  GLuint f_program = 0;
};

}  // namespace engine
