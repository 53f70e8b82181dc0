#pragma once

#include "engine/Shader.h"

#include <string>

namespace engine {

/// The names of all shaders that the game came with.
std::vector<std::string> ShaderNames();

/// Draws with each of the shader's passes and each choice of its keywords. False when the device refuses the code.
bool TryShader(const std::shared_ptr<Shader>& shader);

/// Draws with every kind of surface where nobody sees it: devices finish a shader only when something is first drawn with it,
/// and without a graphics card that can take half a second of a match. Image effects are left out: most of their many passes
/// are never needed.
class ShaderWarmup {
 public:
  ShaderWarmup();
  /// Goes on with the next one; false once none is left.
  bool Next();

 private:
  std::vector<std::string> f_names;
  size_t f_shader = 0;
  uint32_t f_choice = 0;
};

}  // namespace engine
