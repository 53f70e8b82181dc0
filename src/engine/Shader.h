#pragma once

#include "engine/Asset.h"
#include "engine/Vector.h"

#include <cstdint>
#include <vector>

namespace engine {

/// A property of materials by its number, which a name keeps for the whole run.
struct PropertyId {
  int32_t value = -1;

  constexpr PropertyId() = default;
  constexpr PropertyId(int32_t value) : value(value) {}
  PropertyId(std::string_view name);
  PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
  PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
  constexpr operator int32_t() const { return value; }
  std::string_view name() const;
};

enum class BlendMode : uint8_t { Off, Alpha, Add, Multiply, Premultiplied };
enum class CullMode : uint8_t { Off, Front, Back };

/// One way to draw with a shader. Its number is `PASS` in the shader's code.
struct ShaderPass {
  std::string name;
  BlendMode blend = BlendMode::Off;
  CullMode cull = CullMode::Back;
  bool depthTest = true;
  bool depthWrite = true;
};

struct ShaderProperty {
  enum class Type : uint8_t { Int, Float, Color, Vector, Texture };

  PropertyId id;
  Type type;
  Vector4 value;
  /// Texture properties without a texture show "white", "black" or "clear".
  std::string texture;
};

/// A way to draw surfaces, read from `Shaders/<name>.shader`: a head of one fact a line, then the code of a pixel.
///
///     property _Color color 1 1 1 1        int, float, color, vector or texture; then its default
///     keyword ENABLE_RIM                   defined in the code while a material has it enabled
///     holes _AlphaCutoutValue              `discard` makes holes only where one of these is above 0
///     queue 3000                           from 2501 on surfaces are drawn back to front
///     blend alpha                          off, alpha, add, multiply, premultiplied
///     cull off                             back, front, off
///     depth test                           write (and test), test, off
///     include Standard.glsl                code from the folder "Shaders"
///     define SIMPLE                        for `#ifdef` in the code
///     like Custom/Standard/Standard        all of another shader; then only what differs, and no code
///     pass Horizontal blend=off            one line for each pass; without any there is one
///     code
///     vec4 Pixel() { return texture(_MainTex, uv) * _Color * color; }
///
/// The code sees `uv`, `color`, `normal` and `position` (in the world), `screen` (0 to 1 over the target), `seconds`, the
/// number `PASS`, and each property by its name. A texture `_MainTex` also has `_MainTex_ST` (scale, then offset; already
/// in `uv`) and `_MainTex_Size` (1/width, 1/height, width, height). `Ambient(normal)` and `LightAt(i, normal, ...)` for
/// `i` below `lightCount` tell how a surface is lit.
class Shader : public Asset {
 public:
  /// Null for a name without a file.
  static std::shared_ptr<Shader> Find(std::string_view name);
  /// Null after a message that names place and line when the text is malformed.
  static std::shared_ptr<Shader> Parse(std::string_view name, std::string_view text, std::string_view file);

  /// The texture with its colour, for whatever has no usable shader.
  static const std::shared_ptr<Shader>& Plain();

  std::string_view kind() const override { return "Shader"; }

  /// False once the device has refused the shader's code.
  bool isSupported = true;
  /// Its code asks for `seconds`.
  bool changesWithTime = false;
  int renderQueue = 2000;
  /// Nothing behind such a surface is seen, unless one of its `holes` is above 0.
  bool covers = false;
  std::vector<PropertyId> holes;
  /// What materials may switch on, in the order of the bits that choose a variant of the code.
  std::vector<std::string> keywords;
  std::vector<ShaderPass> passes;
  std::vector<ShaderProperty> properties;
  std::string code;

  const ShaderProperty* FindProperty(PropertyId id) const;

  std::unique_ptr<DeviceData> device;

 private:
  void OnDestroy() override { device.reset(); }
};

}  // namespace engine
