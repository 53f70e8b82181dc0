/*
 * Changes the look of a model's parts: colours, material properties, shaders and decals. Material
 * calls go through Find, which picks at most one material per part by slot or name, and
 * ForMaterials repeats this for the addressed parts. Setters change the part's own material in
 * place, so the lists recorded when the part was added stay valid. Decal setters go through
 * ForDecals, which updates the decal after each change. Getters walk the same parts in list order
 * and reduce them to one answer.
 */
#include "assets/Resource.h"
#include "engine/Material.h"
#include "graphics/Model.h"
#include "graphics/ObjectHelpers.h"

namespace Orvane {

using engine::Material;
using engine::PropertyId;
using engine::Texture;

// Colours

void Model::SetColor(const Color& color, const PartAddress& address) {
  address.all() ? SetColor(color) : GraphicObject::SetColor(color, address);
}
void Model::SetAlpha(float alpha, const PartAddress& address) {
  address.all() ? SetAlpha(alpha) : GraphicObject::SetAlpha(alpha, address);
}
// The product goes only to the object; part.color keeps the part's own value, so the model's
// colour can change again without adding up. A part with alpha 0.5 in a model with alpha 0.5 is
// drawn with 0.25.
void Model::CalculationColor(Part& part) {
  ReflectColorToObject(part.color.ToMuitiply(f_color), part);
}
void Model::ReflectColorToObject(const Color& color, Part& part) {
  TintMaterial(color, part);
}

// Materials

std::shared_ptr<Material> Model::Find(const MaterialKey& key, Part& part) {
  if (!part.gameObject) return nullptr;
  const auto& materials = Of(part).materials;
  // The cast also turns away negative indices: -1 becomes the largest size_t, which is never below
  // the size, so the result is null. A valid slot can hold null too.
  if (!key.named) return static_cast<size_t>(key.index) < materials.size() ? materials[static_cast<size_t>(key.index)] : nullptr;
  // The name needs only to be contained: "body" finds "body_skin". The first match in slot order
  // wins, and an empty text matches the first material there is.
  for (const auto& material : materials)
    if (material != nullptr && material->name.find(key.name) != std::string::npos) return material;
  return nullptr;
}

template <class F>
void Model::ForMaterials(const MaterialKey& key, const PartAddress& address, F f) const {
  // Parts without a matching material are passed over silently, so f can rely on a real material.
  // It runs at most once for each part, even if several materials of the part fit the name.
  ForParts(address, [&](Part& part) { if (const auto material = Find(key, part)) f(*material); });
}

std::shared_ptr<Material> Model::GetMaterial(const MaterialKey& key, const PartAddress& address) const {
  // Parts are tried in list order, and one without a match does not end the search. Null means
  // that no addressed part has such a material.
  for (const auto& part : *GetPartsList(address))
    if (auto material = Find(key, *part)) return material;
  return nullptr;
}

int32_t Model::GetMaterialNum(const PartAddress& address) const {
  // Skips parts without materials, such as mere joints. Empty slots count, so the number is the
  // upper bound for slot indices of that part, not a count of usable materials.
  for (const auto& part : *GetPartsList(address))
    if (const auto& materials = Of(*part).materials; !materials.empty()) return static_cast<int32_t>(materials.size());
  return 0;
}

std::vector<Model::MaterialInfo> Model::GetMaterialInfoList(const PartAddress& address) const {
  std::vector<MaterialInfo> list;
  for (const auto& part : *GetPartsList(address)) {
    // Holds because MakePart creates the parts of a model as ModelPartsInfo. Each entry shares
    // ownership of its part and material, so the list stays usable after the model drops them.
    const auto info = std::static_pointer_cast<ModelPartsInfo>(part);
    // Empty slots are listed as well, so a caller has to expect a null material.
    for (size_t i = 0; i < info->materials.size(); ++i) list.push_back({info, static_cast<int32_t>(i), info->materials[i]});
  }
  return list;
}

void Model::SetMaterial(std::string_view materialName, int32_t materialIndex, const PartAddress& address) {
  const auto resource = Resource::GetInstance()->GetRsMaterial(materialName);
  // A name without a resource, or a resource without a material, leaves the model as it was.
  if (const auto material = resource != nullptr ? resource->GetMaterial() : nullptr)
    SetMaterial(material, materialIndex, address);
}
void Model::SetMaterial(const std::shared_ptr<Material>& material, int32_t materialIndex, const PartAddress& address) {
  if (material == nullptr) return;
  // The values are copied and the material object stays the part's own. Several parts can
  // therefore take over one source, and tinting one of them afterwards changes neither the others
  // nor the source.
  ForMaterials(materialIndex, address, [&](Material& own) { own.CopyPropertiesFrom(*material); });
}
void Model::SetMaterial(const std::shared_ptr<Material>& material, Part& part) {
  // GetMaterial(part) uses a default key, which means slot 0.
  if (const auto own = GetMaterial(part); own != nullptr && material != nullptr) own->CopyPropertiesFrom(*material);
}

void Model::SetShader(std::string_view shaderName, int32_t materialIndex, const PartAddress& address) {
  const auto shader = engine::Shader::Find(shaderName);
  // An unknown shader name keeps the present shader.
  if (shader != nullptr) ForMaterials(materialIndex, address, [&](Material& own) { own.SetShader(shader); });
}

void Model::SetMaterialPropertyOfTexture(std::string_view propertyName, const std::shared_ptr<Texture>& texture,
                                         const MaterialKey& key, const PartAddress& address) {
  ForMaterials(key, address, [&](Material& material) {
    // The main texture is set without asking for a property; a named one is written only where the
    // material has it. The texture itself is not checked here, so null is passed on.
    if (propertyName.empty()) return material.SetMainTexture(texture);
    if (const PropertyId id(propertyName); material.HasProperty(id)) material.SetTexture(id, texture);
  });
}
void Model::SetMaterialPropertyOfTexture(std::string_view propertyName, std::string_view textureName, const MaterialKey& key,
                                         const PartAddress& address) {
  const auto resource = Resource::GetInstance()->GetRsTexture(textureName);
  // Unlike the overload above, this one never passes on null: if the name yields no texture, the
  // old one stays.
  if (const auto texture = resource != nullptr ? resource->GetTexture() : nullptr)
    SetMaterialPropertyOfTexture(propertyName, texture, key, address);
}
void Model::SetMaterialPropertyOfInteger(PropertyId property, int32_t value, const MaterialKey& key, const PartAddress& address) {
  ForMaterials(key, address, [&](Material& material) { if (material.HasProperty(property)) material.SetInt(property, value); });
}
void Model::SetMaterialPropertyOfFloat(PropertyId property, float value, const MaterialKey& key, const PartAddress& address) {
  ForMaterials(key, address, [&](Material& material) { if (material.HasProperty(property)) material.SetFloat(property, value); });
}
float Model::GetMaterialPropertyOfFloat(PropertyId property, const MaterialKey& key, const PartAddress& address) const {
  // A 0 does not end the search: if the first part holds 0 and the second 0.3, the answer is 0.3.
  // A returned 0 can therefore mean that nothing matched or that each match held 0.
  for (const auto& part : *GetPartsList(address))
    if (const auto material = Find(key, *part); material != nullptr && material->HasProperty(property))
      if (const float value = material->GetFloat(property); value != 0) return value;
  return 0;
}
void Model::SetMaterialPropertyOfAlpha(std::string_view propertyName, float alpha, const MaterialKey& key,
                                       const PartAddress& address) {
  ForMaterials(key, address, [&](Material& material) { SetAlphaProperty(material, propertyName, alpha); });
}
void Model::SetMaterialPropertyOfColor(std::string_view propertyName, const Color& color, const MaterialKey& key,
                                       const PartAddress& address) {
  ForMaterials(key, address, [&](Material& material) { SetColorProperty(material, propertyName, color); });
}

// Decals

template <class F>
void Model::ForDecals(const PartAddress& address, F f) const {
  ForParts(address, [&](Part& part) {
    DecalRenderer* decal = Of(part).decalRenderer;
    if (decal == nullptr) return;
    // The change comes first and UpdateMaterial after it, so that the update works with the new
    // field. A setter that bypassed this helper would have to make that call itself.
    f(*decal);
    decal->UpdateMaterial();
  });
}

void Model::SetDecalTexture(std::string_view textureName, const PartAddress& address) {
  // If there is no resource of this name, the decals keep their texture.
  if (const auto resource = Resource::GetInstance()->GetRsTexture(textureName)) SetDecalTexture(resource->GetTexture(), address);
}
void Model::SetDecalTexture(const std::shared_ptr<Texture>& texture, const PartAddress& address) {
  ForDecals(address, [&](DecalRenderer& decal) { decal.decalTexture = texture; });
}
void Model::SetDecalUV(const engine::Vector2& uv, const PartAddress& address) {
  ForDecals(address, [&](DecalRenderer& decal) { decal.decalUV = uv; });
}
void Model::SetDecalScale(float scale, const PartAddress& address) {
  ForDecals(address, [&](DecalRenderer& decal) { decal.decalScale = scale; });
}
void Model::SetDecalAlpha(float alpha, const PartAddress& address) {
  ForDecals(address, [&](DecalRenderer& decal) { decal.decalAlpha = alpha; });
}

namespace {

/// The first value among the decals other than `none`.
template <class List, class T>
T FirstDecal(const List& list, T DecalRenderer::*value, const T& none) {
  // With scales 1, 2 and 3 and `none` at 1, the answer is 2. If no decal differs, `none` itself
  // comes back, so the caller cannot tell a missing decal from one with the default value.
  for (const auto& part : *list)
    if (const DecalRenderer* decal = static_cast<const ModelPartsInfo&>(*part).decalRenderer;
        decal != nullptr && decal->*value != none)
      return decal->*value;
  return none;
}

}  // namespace

std::shared_ptr<Texture> Model::GetDecalTexture(const PartAddress& address) const {
  // The default is spelled out as a shared_ptr because T is deduced from both arguments, and a
  // bare nullptr would not fit the member's type. The floats below need their suffix for the same
  // reason.
  return FirstDecal(GetPartsList(address), &DecalRenderer::decalTexture, std::shared_ptr<Texture>());
}
float Model::GetDecalScale(const PartAddress& address) const {
  return FirstDecal(GetPartsList(address), &DecalRenderer::decalScale, 1.0f);
}
float Model::GetDecalAlpha(const PartAddress& address) const {
  return FirstDecal(GetPartsList(address), &DecalRenderer::decalAlpha, 1.0f);
}

engine::Vector2 Model::GetDecalUV(const PartAddress& address) const {
  // That of the last, unless one of them has none.
  engine::Vector2 uv;
  // Each part overwrites the value of the one before. Three decals with different UVs give that of
  // the third; if the second part has no decal, the walk stops there with the default value and
  // the third is not looked at. An empty list also gives the default.
  for (const auto& part : *GetPartsList(address)) {
    const DecalRenderer* decal = Of(*part).decalRenderer;
    uv = decal != nullptr ? decal->decalUV : engine::Vector2();
    if (uv == engine::Vector2()) break;
  }
  return uv;
}

}  // namespace Orvane
