/*
 * Carries animated values into materials. Both animation helpers work in two steps: HandleAwake
 * collects the materials into f_materials, walking down the children if applyInChild is set, and
 * HandleLate then writes the enabled parameters into each collected material that has the
 * property. The first helper takes its property names from its parameters, the second has them
 * fixed in tables. PinHoleShader holds no material: callers pass one in, and marks on its settings
 * decide what is written.
 */
#include "graphics/MaterialHelpers.h"

#include "engine/Material.h"
#include "engine/Renderers.h"
#include "ui/DisplayWidgets.h"

namespace Orvane {

using engine::Field;
using engine::Material;
using engine::PropertyId;

using Any = MaterialAnimationHelper;
using Standard = StandardShaderAnimationHelper;

namespace {

/// The copies that the object's renderer alone shows.
void AddMaterials(engine::SceneObject& object, std::vector<std::shared_ptr<Material>>& materials) {
  // Empty slots are left out, so f_materials holds no null and HandleLate can use its entries
  // without a check. The materials are appended, which lets one list grow over many objects.
  if (auto* renderer = object.GetComponent<engine::Renderer>())
    std::ranges::copy_if(renderer->materials(), std::back_inserter(materials),
                         [](const auto& material) { return material != nullptr; });
}

}  // namespace

std::span<const Field> Any::FloatParameter::Fields() {
  // The table is static because the returned span only points at it and would otherwise outlive
  // it.
  static const Field FIELDS[] = {FIELD(FloatParameter, enabled), FIELD(FloatParameter, propertyName),
                                 FIELD(FloatParameter, volume)};
  return FIELDS;
}
std::span<const Field> Any::ColorParameter::Fields() {
  static const Field FIELDS[] = {FIELD(ColorParameter, enabled), FIELD(ColorParameter, propertyName),
                                 FIELD(ColorParameter, color)};
  return FIELDS;
}
std::span<const Field> Any::TextureOffsetParameter::Fields() {
  static const Field FIELDS[] = {FIELD(TextureOffsetParameter, enabled), FIELD(TextureOffsetParameter, propertyName),
                                     FIELD(TextureOffsetParameter, textureOffset)};
  return FIELDS;
}

DEFINE_CLASS(MaterialAnimationHelper, engine::Component, "MaterialAnimationHelper", FIELD(Any, applyInChild), FIELD(Any, float_0),
             FIELD(Any, float_1), FIELD(Any, float_2), FIELD(Any, float_3), FIELD(Any, float_4), FIELD(Any, color_0),
             FIELD(Any, color_1), FIELD(Any, color_2), FIELD(Any, color_3), FIELD(Any, color_4), FIELD(Any, textureOffset_0),
             FIELD(Any, textureOffset_1), FIELD(Any, textureOffset_2), FIELD(Any, textureOffset_3), FIELD(Any, textureOffset_4))

void MaterialAnimationHelper::HandleAwake() { AnalysisMaterial(*sceneObject()); }

// Nothing clears the list first, so a second walk over the same objects would enter their
// materials twice. The walk happens once, in HandleAwake: objects put below this one later are not
// reached, and applyInChild has no effect once it is over.
void MaterialAnimationHelper::AnalysisMaterial(engine::SceneObject& object) {
  AddMaterials(object, f_materials);
  // Keeps the list free of nulls, as AddMaterials does, for widgets that have no material.
  const auto add = [this](const std::shared_ptr<Material>& material) {
    if (material != nullptr) f_materials.push_back(material);
  };
  if (auto* texture = object.GetComponent<UITexture>()) add(texture->GetMaterial());
  if (auto* image = object.GetComponent<UIImage>()) add(image->GetMaterial());
  if (!applyInChild) return;
  for (engine::SceneObject* child : object.children()) AnalysisMaterial(*child);
}

// Parameters are sent in a fixed order, so if two of a kind name the same property, the later one
// wins: with float_0 and float_3 both enabled for one name, the material keeps the volume of
// float_3. A parameter that gets disabled is no longer sent, and the material keeps the last value
// written.
void MaterialAnimationHelper::HandleLate() {
  const auto send = [this](const auto& parameter, auto set) {
    if (!parameter.enabled || parameter.propertyName.empty()) return;
    // Made from the name each time, so a changed propertyName counts from the next frame on. One
    // id serves all materials.
    const PropertyId id(parameter.propertyName);
    for (const auto& material : f_materials)
      if (material->HasProperty(id)) set(*material, id);
  };
  // Pointers spare copying the parameters with their strings. The lambda takes the pointer by
  // value and is used up within the call.
  for (const FloatParameter* p : {&float_0, &float_1, &float_2, &float_3, &float_4})
    send(*p, [p](Material& material, PropertyId id) { material.SetFloat(id, p->volume); });
  for (const ColorParameter* p : {&color_0, &color_1, &color_2, &color_3, &color_4})
    send(*p, [p](Material& material, PropertyId id) { material.SetColor(id, p->color); });
  for (const TextureOffsetParameter* p :
       {&textureOffset_0, &textureOffset_1, &textureOffset_2, &textureOffset_3, &textureOffset_4})
    send(*p, [p](Material& material, PropertyId id) { material.SetTextureOffset(id, p->textureOffset); });
}

// The standard shader

std::span<const Field> Standard::ColorParameter::Fields() {
  static const Field FIELDS[] = {FIELD(ColorParameter, enabled), FIELD(ColorParameter, color)};
  return FIELDS;
}
std::span<const Field> Standard::FloatParameter::Fields() {
  static const Field FIELDS[] = {FIELD(FloatParameter, enabled), FIELD(FloatParameter, volume)};
  return FIELDS;
}

DEFINE_CLASS(StandardShaderAnimationHelper, engine::Component, "StandardShaderAnimationHelper", FIELD(Standard, applyInChild),
             FIELD(Standard, mainColor), FIELD(Standard, alphaCutout), FIELD(Standard, specularColor), FIELD(Standard, specularPower),
             FIELD(Standard, specularIntensity), FIELD(Standard, specularSmoothness), FIELD(Standard, shadowColor),
             FIELD(Standard, shadowIntensity), FIELD(Standard, ambientColor), FIELD(Standard, ambientIntensity),
             FIELD(Standard, ambientSHIntensity), FIELD(Standard, rimColor), FIELD(Standard, rimSize), FIELD(Standard, rimIntensity),
             FIELD(Standard, rimSoftness), FIELD(Standard, editRColor), FIELD(Standard, editGColor), FIELD(Standard, editBColor),
             FIELD(Standard, editAColor))

void StandardShaderAnimationHelper::HandleAwake() { AnalysisMaterial(*sceneObject()); }

// Unlike the walk of the other helper, this one takes the materials of renderers only, not those
// of UITexture or UIImage.
void StandardShaderAnimationHelper::AnalysisMaterial(engine::SceneObject& object) {
  AddMaterials(object, f_materials);
  if (!applyInChild) return;
  for (engine::SceneObject* child : object.children()) AnalysisMaterial(*child);
}

void StandardShaderAnimationHelper::HandleLate() {
  // The tables pair a pointer to member with its property. They name no particular object, so one
  // static table serves all helpers, and the ids are made only on the first call. A new parameter
  // needs a row here as well as its FIELD entry above.
  static const std::pair<ColorParameter Standard::*, PropertyId> COLORS[] = {
      {&Standard::mainColor, "_Color"},           {&Standard::specularColor, "_SpecularColor"}, {&Standard::shadowColor, "_ShadowModColor"},
      {&Standard::ambientColor, "_AmbientColor"}, {&Standard::rimColor, "_RimColor"},           {&Standard::editRColor, "_EditColor0"},
      {&Standard::editGColor, "_EditColor1"},     {&Standard::editBColor, "_EditColor2"},       {&Standard::editAColor, "_EditColor3"}};
  static const std::pair<FloatParameter Standard::*, PropertyId> FLOATS[] = {
      {&Standard::alphaCutout, "_AlphaCutoutValue"},         {&Standard::specularPower, "_SpecularPower"},
      {&Standard::specularIntensity, "_SpecularIntensity"},  {&Standard::specularSmoothness, "_SpecularSmoothness"},
      {&Standard::shadowIntensity, "_ShadowModIntensity"},   {&Standard::ambientIntensity, "_AmbientIntensity"},
      {&Standard::ambientSHIntensity, "_AmbientEngineSHIntensity"}, {&Standard::rimSize, "_RimSize"},
      {&Standard::rimIntensity, "_RimIntensity"},            {&Standard::rimSoftness, "_RimSoftness"}};
  for (const auto& material : f_materials) {
    // The member pointer is resolved on this helper: for the first row it reads mainColor and, if
    // that is enabled, writes its color to "_Color". Disabled parameters leave the material as it
    // is.
    for (const auto& [parameter, id] : COLORS)
      if ((this->*parameter).enabled && material->HasProperty(id)) material->SetColor(id, (this->*parameter).color);
    for (const auto& [parameter, id] : FLOATS)
      if ((this->*parameter).enabled && material->HasProperty(id)) material->SetFloat(id, (this->*parameter).volume);
  }
}

// The hole in a curtain

DEFINE_CLASS(PinHoleShader, Object, "PinHoleShader")

template <class F>
void PinHoleShader::ForSettings(F f) {
  // Gives f each setting together with its property id, so that reading and writing share one
  // list. One setting holds a texture and the others floats, hence f has to be generic.
  static const PropertyId X = "_HolePosX", Y = "_HolePosY", SIZE = "_HoleSize", BLUR = "_BlurThick", MASK = "_MaskTex",
                          MASK_SIZE = "_MaskSize";
  f(X, f_positionX);
  f(Y, f_positionY);
  f(SIZE, f_size);
  f(BLUR, f_blurThick);
  f(MASK, f_maskTexture);
  f(MASK_SIZE, f_maskSize);
}

// Marks of change are neither set nor cleared here. A property the material lacks leaves the
// setting at its old value.
void PinHoleShader::ReflectPropertyFromMaterial(const std::shared_ptr<Material>& material) {
  if (material == nullptr) return;
  ForSettings([&](PropertyId id, auto& setting) {
    if (!material->HasProperty(id)) return;
    // The choice has to be made at compile time: a float cannot be assigned from a texture, nor a
    // texture from a float, so only the fitting branch may be compiled for each setting.
    if constexpr (std::is_same_v<decltype(setting.value), float>) setting.value = material->GetFloat(id);
    else setting.value = material->GetTexture(id);
  });
}

// With no material it returns before touching the marks, so pending changes wait for a later call.
// After SetSize(2), the next call with a material writes only "_HoleSize", and the one after that
// nothing, unless f_allChanged was set.
void PinHoleShader::ReflectPropertyToMaterial(const std::shared_ptr<Material>& material) {
  if (material == nullptr) return;
  const bool all = std::exchange(f_allChanged, false);
  ForSettings([&](PropertyId id, auto& setting) {
    // The exchange stands before `all` on purpose: the other way round, a full write would skip it
    // and leave the marks set, and the same values would be written again next time.
    if (!(std::exchange(setting.changed, false) || all) || !material->HasProperty(id)) return;
    if constexpr (std::is_same_v<decltype(setting.value), float>) material->SetFloat(id, setting.value);
    else material->SetTexture(id, setting.value);
  });
}

}  // namespace Orvane
