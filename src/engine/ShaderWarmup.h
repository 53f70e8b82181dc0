#pragma once

#include "engine/Shader.h"

#include <string>

namespace engine {

/// Of all shaders that the game came with.
std::vector<std::string> ShaderNames();

/// Draws with a shader where nobody sees it, in each of its passes and with each choice of its keywords: devices finish a
/// shader only when something is first drawn with it, and the picture that needs it would come late. False when the device
/// refuses the code.
bool TryShader(const std::shared_ptr<Shader>& shader);

/// Does so with every shader of the content.
class ShaderWarmup {
 public:
  /// Goes on with the next one; false once none is left.
  bool Next();

 private:
  std::vector<std::string> f_names = ShaderNames();
  size_t f_next = 0;
};

}  // namespace engine
