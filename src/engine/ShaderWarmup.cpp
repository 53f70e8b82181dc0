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
  for (std::string& name : names) name = name.substr(folder.size() + 1, name.size() - folder.size() - 1 - SUFFIX.size());
  return names;
}

bool TryShader(const std::shared_ptr<Shader>& shader) {
  Drawing& drawing = Drawing::Current();
  // Devices also look at what kind of picture they draw into.
  RenderTexture target(8, 8, 24);
  target.antiAliasing = drawing.screen()->antiAliasing;
  drawing.SetTarget(&target);
  for (uint32_t choice = 0; choice < 1u << shader->keywords.size(); ++choice) {
    Material material(shader);
    for (size_t i = 0; i < shader->keywords.size(); ++i)
      if (choice >> i & 1) material.EnableKeyword(shader->keywords[i]);
    drawing.DrawMesh(*Mesh::Get(Mesh::Primitive::Quad), 0, material, std::array{Matrix4()}, LightSet());
  }
  drawing.SetTarget(nullptr);
  return shader->isSupported;
}

bool ShaderWarmup::Next() {
  if (f_next == f_names.size()) return false;
  if (const auto shader = Shader::Find(f_names[f_next++])) TryShader(shader);
  return true;
}

}  // namespace engine
