/*
 * Makes the device finish shaders early by drawing a quad with them into a small picture that is
 * thrown away. Each call of Next draws one keyword choice of one shader, which spreads the work
 * over many calls, while TryShader draws all choices of one shader at once.
 */
#include "engine/ShaderWarmup.h"

#include "engine/ContentFolder.h"
#include "engine/Drawing.h"
#include "engine/Files.h"

namespace engine {

std::vector<std::string> ShaderNames() {
  constexpr std::string_view SUFFIX = ".shader";
  const std::string folder = ContentFolder() + "Shaders";
  std::vector<std::string> names = Files::List(folder);
  std::erase_if(names, [&](const std::string& file) { return !file.ends_with(SUFFIX); });
  // Leaves the name that Shader::Find takes, such as "Custom/Glow" for "Custom/Glow.shader" in the
  // folder. Files without the ending must be gone by now, or the lengths would not fit.
  for (std::string& name : names) name = name.substr(folder.size() + 1, name.size() - folder.size() - 1 - SUFFIX.size());
  return names;
}

namespace {

/// A bit of `choice` for each keyword.
uint32_t Choices(const Shader& shader) { return 1u << shader.keywords.size(); }

// Bit i of `choice` enables keyword i: 5 is binary 101 and enables keywords 0 and 2.
void DrawUnseen(const std::shared_ptr<Shader>& shader, uint32_t choice) {
  Material material(shader);
  for (size_t i = 0; i < shader->keywords.size(); ++i)
    if (choice >> i & 1) material.EnableKeyword(shader->keywords[i]);
  Drawing& drawing = Drawing::Current();
  // Devices also look at what kind of picture they draw into.
  RenderTexture target(8, 8, 24);
  target.antiAliasing = drawing.screen()->antiAliasing;
  drawing.SetTarget(&target);
  drawing.DrawMesh(*Mesh::Get(Mesh::Primitive::Quad), 0, material, std::array{Matrix4()}, LightSet());
  // The target dies with this function, so the drawing has to let go of it first.
  drawing.SetTarget(nullptr);
}

}  // namespace

bool TryShader(const std::shared_ptr<Shader>& shader) {
  for (uint32_t choice = 0; choice < Choices(*shader); ++choice) DrawUnseen(shader, choice);
  return shader->isSupported;
}

ShaderWarmup::ShaderWarmup() : f_names(ShaderNames()) {
  std::erase_if(f_names, [](const std::string& name) { return name.starts_with("Custom/ImageEffect/"); });
}

bool ShaderWarmup::Next() {
  if (f_shader == f_names.size()) return false;
  const auto shader = Shader::Find(f_names[f_shader]);
  if (shader) DrawUnseen(shader, f_choice++);
  // With two keywords, choices 0 to 3 come before the next shader. One that cannot be loaded is
  // passed over but still uses up a call.
  if (!shader || f_choice == Choices(*shader)) ++f_shader, f_choice = 0;
  return true;
}

}  // namespace engine
