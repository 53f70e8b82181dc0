/*
 * Runs a camera's image effect through one material. Each picture first passes CheckResources,
 * which makes the material when needed and pairs the class's fields with shader properties.
 * UpdateMaterial then copies the current field values over, and Draw copies the source to the
 * target through the shader.
 */
#include "graphics/BaseCameraEffect.h"

#include "engine/Drawing.h"

namespace Orvane {

using engine::FieldKind;
using engine::Material;
using engine::Shader;

DEFINE_CLASS(BaseCameraEffect, engine::ImageEffect, "BaseCameraEffect")

std::shared_ptr<Material> BaseCameraEffect::MakeMaterial(std::string_view shaderName) {
  std::shared_ptr<Shader> shader = Shader::Find(shaderName);
  return shader != nullptr && shader->isSupported ? std::make_shared<Material>(std::move(shader)) : nullptr;
}

bool BaseCameraEffect::CheckResources() {
  // The device looks at a shader when it first draws with it.
  if (f_material != nullptr && f_material->shader()->isSupported) return true;
  // Reached on first use, after a disable has dropped the material, or when its shader is no
  // longer supported.
  f_material = engine::Drawing::Current().abilities().imageEffects ? MakeMaterial(f_shaderName) : nullptr;
  if (f_material == nullptr) {
    SetEnabled(false);
    return false;
  }
  // The list is built anew with each material; without clearing, a second enable would enter every
  // property twice.
  f_properties.clear();
  for (const engine::Field& field : engine::classes::FieldsOf(classInfo())) {
    std::string name = "_" + std::string(field.name);
    if (name[1] >= 'a' && name[1] <= 'z') name[1] = static_cast<char>(name[1] - 'a' + 'A');
    // Fields the shader does not know are left out, so UpdateMaterial need not ask again.
    if (f_material->HasProperty(name)) f_properties.push_back({name, &field});
  }
  return true;
}

void BaseCameraEffect::UpdateMaterial() {
  for (const auto& [id, field] : f_properties) {
    const void* value = field->In(static_cast<const Component*>(this));
    switch (field->kind->type) {
      case FieldKind::Type::Float: f_material->SetFloat(id, *static_cast<const float*>(value)); break;
      case FieldKind::Type::Color: f_material->SetColor(id, *static_cast<const engine::Color*>(value)); break;
      case FieldKind::Type::Enum: f_material->SetInt(id, *static_cast<const int32_t*>(value)); break;
      // Fields of other kinds stay out of the material even when a property matches.
      default: break;
    }
  }
}

void BaseCameraEffect::HandleImage(const Picture& source, const Picture& target) {
  if (!CheckResources()) return;
  UpdateMaterial();
  Draw(source, target);
}

void BaseCameraEffect::Draw(const Picture& source, const Picture& target) { Copy(source, target, -1); }

void BaseCameraEffect::Copy(const Picture& source, const Picture& target, int32_t pass) const {
  engine::Drawing::Current().Copy(source.get(), target.get(), f_material.get(), pass);
}

void BaseCameraEffect::Copy(const Picture& source, const Picture& target) {
  engine::Drawing::Current().Copy(source.get(), target.get());
}

}  // namespace Orvane
