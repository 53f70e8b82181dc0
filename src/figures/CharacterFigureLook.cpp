/*
 * Writes the figure's colours, light and filter into its materials and picks their shaders by
 * render quality. The setters for light and filter keep their values in fields and send them to
 * the material slots of body, head and accessories; the general update methods they use do nothing
 * while f_loading is true, and Assemble sends values such as specular and ambient intensity again
 * to the finished models. Accessories get the common rim light and specular too, after which their
 * own recorded values are written back.
 */
#include "engine/Material.h"
#include "engine/Renderers.h"
#include "figures/CharacterFigure.h"
#include "framework/WorkArea.h"
#include "player/LocalSaveData.h"

#include <span>

namespace Orvane {

namespace {

constexpr float SPECULAR_INTENSITY_LOW_QUALITY = 0.2f;
constexpr std::array EditColorProperyNames{"_EditColor0", "_EditColor1", "_EditColor2", "_EditColor3"};

template <class F>
void ForSlots(const Model& model, F f) {
  for (int32_t slot = 0, count = model.GetMaterialNum(); slot < count; ++slot) f(slot);
}
void SetFloats(Model& model, engine::PropertyId property, float value) {
  ForSlots(model, [&](int32_t slot) { model.SetMaterialPropertyOfFloat(property, value, slot); });
}
void SetColors(Model& model, std::string_view propertyName, const Color& color) {
  ForSlots(model, [&](int32_t slot) { model.SetMaterialPropertyOfColor(propertyName, color, slot); });
}
/// The first other than 0.
float GetFloat(const Model& model, engine::PropertyId property) {
  float value = 0;
  // Slots with 0, 0.4 and 0.7 give 0.4: once a value is found, the rest are no longer read. A real
  // 0 cannot be told from a missing value.
  ForSlots(model, [&](int32_t slot) { if (value == 0) value = model.GetMaterialPropertyOfFloat(property, slot); });
  return value;
}

/// What the shader of a material has to do, by a part of the material's name.
struct MaterialFeatures {
  std::string_view name;
  std::span<const std::string_view> enabled;
  bool specularSet;
};
// The order counts: the body takes the first five and the pedestal the first three, so a new
// keyword in front of these would change both sets. The last four stand in no set and are only
// switched off.
constexpr std::array<std::string_view, 9> KEYWORDS{
    "ENABLE_SPECULAR", "ENABLE_RIM", "ENABLE_EDIT_MASK_COLOR", "ENABLE_NORMALMAP", "ENABLE_SHADOWMOD", "ENABLE_DITHER_MASK",
    "ENABLE_LIGHT_MAP", "ENABLE_ANIME_PERSPECTIVE", "ENABLE_REVERSIBLE"};
constexpr std::array<std::string_view, 4> HEAD_KEYWORDS{"ENABLE_SPECULAR", "ENABLE_RIM", "ENABLE_NORMALMAP", "ENABLE_SHADOWMOD"};
constexpr std::span BODY_KEYWORDS = std::span(KEYWORDS).first(5), PEDESTAL_KEYWORDS = std::span(KEYWORDS).first(3);
constexpr std::array<MaterialFeatures, 4> FEATURES{
    {{"head_00", HEAD_KEYWORDS, true}, {"body_00", BODY_KEYWORDS, true}, {"num_00", BODY_KEYWORDS, true}, {"normal_00", PEDESTAL_KEYWORDS, false}}};

}  // namespace

// f_specularIntensity itself is not changed, so leaving low quality can bring the chosen value
// back.
float CharacterFigure::ShownSpecularIntensity(Define::RenderQuality renderQuality) const {
  return renderQuality == Define::RenderQuality::Low ? SPECULAR_INTENSITY_LOW_QUALITY : f_specularIntensity;
}

void CharacterFigure::OnRenderQualityChanged(Model* model, Define::RenderQuality renderQuality) const {
  const auto shader = engine::Shader::Find(renderQuality == Define::RenderQuality::Low ? "Custom/Standard/Standard(Simple)"
                                                                                       : "Custom/Standard/Standard");
  if (shader == nullptr) return;
  for (engine::Renderer* renderer : model->sceneObject()->GetComponentsInChildren<engine::Renderer>()) {
    // Inactive renderers keep their shader, so a hidden part has to be shown before this can reach
    // it.
    if (!renderer->sceneObject()->activeInHierarchy()) continue;
    for (const auto& material : renderer->materials()) {
      // The prefix also fits the (Simple) shader, so a material can be switched in both
      // directions. Materials with other shaders stay as they are.
      if (material == nullptr || material->shader() == nullptr ||
          !material->shader()->name.starts_with("Custom/Standard/Standard"))
        continue;
      // Read before the shader changes and written back, so that a queue set on the material
      // outlives the swap.
      const int queue = material->renderQueue;
      material->SetShader(shader);
      material->renderQueue = queue;
      // The first entry whose name occurs anywhere in the material's name wins. A material that
      // fits none gets the new shader but keeps its keywords.
      const auto features = std::ranges::find_if(
          FEATURES, [&](const MaterialFeatures& entry) { return material->name.find(entry.name) != std::string::npos; });
      if (features == FEATURES.end()) continue;
      for (const std::string_view keyword : KEYWORDS) material->DisableKeyword(keyword);
      for (const std::string_view keyword : features->enabled) material->EnableKeyword(keyword);
      if (features->specularSet) material->SetFloat("_SpecularIntensity", ShownSpecularIntensity(renderQuality));
    }
  }
}

// Any property

void CharacterFigure::UpdateMaterialPropertyOfFloat(std::string_view propertyName, float value) {
  // The value is dropped, not put off, while the figure loads. Whoever needs it afterwards has to
  // keep it and send it again, as Assemble does with the light intensities.
  if (f_loading) return;
  for (Model* model : ShownModels()) SetFloats(*model, propertyName, value);
}
void CharacterFigure::UpdateMaterialPropertyOfColor(std::string_view propertyName, const Color& color) {
  if (f_loading) return;
  for (Model* model : ShownModels()) SetColors(*model, propertyName, color);
}
void CharacterFigure::UpdatePedestalMaterialPropertyOfFloat(std::string_view propertyName, float value) {
  if (!f_loading) SetFloats(*f_pedestalModel, propertyName, value);
}
float CharacterFigure::GetMaterialPropertyOfFloat(std::string_view propertyName) const {
  if (f_loading) return 0;
  for (const Model* model : ShownModels())
    if (const float value = GetFloat(*model, propertyName); value != 0) return value;
  return 0;
}
float CharacterFigure::GetPedestalMaterialPropertyOfFloat(std::string_view propertyName) const {
  return f_loading ? 0 : GetFloat(*f_pedestalModel, propertyName);
}

// Colours

void CharacterFigure::SetColor(const Color& color) {
  f_color = color;
  UpdateColor();
}
void CharacterFigure::SetTeamColor(const Color& teamColor) {
  f_teamColor = teamColor;
  UpdateColor();
}

void CharacterFigure::UpdateColor() {
  if (f_loading) return;
  for (Model* model : ShownModels()) SetColors(*model, "_Color", f_color);
  // The loop has just given the number plain f_color, so its own colour, multiplied by f_color,
  // has to be written after it.
  if (f_characterFigureInfo != nullptr && IsNumberShown())
    f_bodyModel->SetMaterialPropertyOfColor("_Color", f_characterUniformInfo->uniformNumberColor.ToMuitiply(f_color), "num_00",
                                            "body");
  // The standard one keeps the colour of its rarity.
  if (f_pedestalType == PedestalType::Standard) return;
  // GameRarityColor takes f_color alone; the two team types multiply the team's colour by it.
  SetColors(*f_pedestalModel, "_Color",
            f_pedestalType == PedestalType::GameRarityColor ? f_color : f_teamColor.ToMuitiply(f_color));
}

// The colour is not kept in a field, and Assemble writes the record's four colours over it. The
// mark is a separate part, so it needs the same colour written once more.
void CharacterFigure::SetBodyEditColor(EditColorType editColorType, const Color& color) {
  const char* property = EditColorProperyNames[static_cast<size_t>(+editColorType)];
  f_bodyModel->SetMaterialPropertyOfColor(property, color, "body_00", "body");
  if (f_characterUniformInfo != nullptr && f_characterUniformInfo->canCaptainMarkShown)
    f_bodyModel->SetMaterialPropertyOfColor(property, color, "body_00", "mark");
}
void CharacterFigure::SetPedestalEditColor(EditColorType editColorType, const Color& color) {
  f_pedestalModel->SetMaterialPropertyOfColor(EditColorProperyNames[static_cast<size_t>(+editColorType)], color, 0, "pedestal");
}

void CharacterFigure::SetCaptain(bool captain) {
  // The wish is kept even if the uniform cannot show the mark, so IsCaptain can be true with the
  // mark hidden.
  f_captain = captain;
  f_bodyModel->SetShown(captain && f_characterUniformInfo != nullptr && f_characterUniformInfo->canCaptainMarkShown, "mark");
}

// Light

void CharacterFigure::SetShaderParamGroup(ShaderParamGroup shaderParamGroup) {
  const bool inGame = shaderParamGroup == ShaderParamGroup::Game;
  SetShadowIntensity(1);
  SetShadowColor({50, 50, 50});
  SetAmbientIntensity(0);
  // On low quality both groups look the same here, since ShownSpecularIntensity puts 0.2 in place
  // of either value.
  SetSpecularIntensity(inGame ? 0.2f : 0.4f);
  // Only stored; the rim itself changes at the next ResetRimLightParam, which Assemble calls for a
  // figure still loading.
  SetRimLightColor(inGame ? Color(64, 64, 64) : Color(100, 100, 100));
  SetAmbientIntensityOfPedestal(0);
}

void CharacterFigure::SetShadowIntensity(float intensity) {
  f_shadowIntensity = intensity;
  UpdateMaterialPropertyOfFloat("_ShadowModIntensity", intensity);
}
void CharacterFigure::SetShadowColor(const Color& color) {
  f_shadowColor = color;
  UpdateMaterialPropertyOfColor("_ShadowModColor", color);
}
void CharacterFigure::SetShadowModule(bool enabled) {
  f_enabledShadowModule = enabled;
  UpdateMaterialPropertyOfFloat("_EnableShadowMod", enabled ? 1 : 0);
}
void CharacterFigure::SetAmbientIntensity(float intensity) {
  f_ambientIntensity = intensity;
  UpdateMaterialPropertyOfFloat("_AmbientIntensity", intensity);
}
void CharacterFigure::SetAmbientIntensityOfPedestal(float intensity) {
  f_pedestalAmbientIntensity = intensity;
  UpdatePedestalMaterialPropertyOfFloat("_AmbientIntensity", intensity);
}

void CharacterFigure::SetSpecularIntensity(float intensity) {
  f_specularIntensity = intensity;
  UpdateMaterialPropertyOfFloat("_SpecularIntensity", ShownSpecularIntensity(Work().localSaveData->config.renderQuality));
  // The write above reached the accessories as well, so their recorded intensity is put back. The
  // list is empty from Clear until PutOnAccessories, so nothing is written here while loading.
  for (const ShaderParamInfo& info : f_accessoryShaderParamInfos)
    info.material->SetFloat("_SpecularIntensity", info.specularIntensity);
}

// Nothing is stored, so the next ResetRimLightParam undoes it. It reaches the pedestal too, and
// accessories lose their own rim light until that reset.
void CharacterFigure::SetRimLightParam(const RimLight& rimLight) {
  const auto set = [&](Model& model) {
    if (rimLight.color) SetColors(model, "_RimColor", *rimLight.color);
    if (rimLight.size) SetFloats(model, "_RimSize", *rimLight.size);
    if (rimLight.intensity) SetFloats(model, "_RimIntensity", *rimLight.intensity);
    if (rimLight.softness) SetFloats(model, "_RimSoftness", *rimLight.softness);
  };
  for (Model* model : ShownModels()) set(*model);
  set(*f_pedestalModel);
}

void CharacterFigure::ResetRimLightParam() {
  SetRimLightParam({f_rimLightColor, RIM_SIZE_DEFAULT, RIM_INTENSITY_DEFAULT, RIM_SOFTNESS_DEFAULT});
  for (const ShaderParamInfo& info : f_accessoryShaderParamInfos) {
    info.material->SetColor("_RimColor", info.rimColor.ToEngineColor());
    info.material->SetFloat("_RimSize", info.rimSize);
    info.material->SetFloat("_RimIntensity", info.rimIntensity);
    info.material->SetFloat("_RimSoftness", info.rimSoftness);
  }
}

// Filter

void CharacterFigure::EnableColorFilter() {
  f_colorFilterInfo.enabled = true;
  UpdateMaterialPropertyOfFloat("_EnableFilter", 1);
  // The values are sent again because those set while loading reached only the fields.
  SetColorFilterHue(f_colorFilterInfo.hue);
  SetColorFilterSaturation(f_colorFilterInfo.satutarion);
  SetColorFilterBrightness(f_colorFilterInfo.brightness);
  SetColorFilterContrastLevel(f_colorFilterInfo.contrastLevel);
  SetColorFilterContrastMidPoint(f_colorFilterInfo.contrastMidPoint);
}
void CharacterFigure::DisableColorFilter() {
  f_colorFilterInfo.enabled = false;
  UpdateMaterialPropertyOfFloat("_EnableFilter", 0);
}
void CharacterFigure::SetFilter(float& value, float newValue, std::string_view propertyName) {
  // The reference leads to a field of f_colorFilterInfo, so the value is kept even when the update
  // does nothing during loading.
  value = newValue;
  UpdateMaterialPropertyOfFloat(propertyName, newValue);
}
void CharacterFigure::SetColorFilterHue(float hue) { SetFilter(f_colorFilterInfo.hue, hue, "_FilterHue"); }
void CharacterFigure::SetColorFilterSaturation(float satutarion) {
  SetFilter(f_colorFilterInfo.satutarion, satutarion, "_FilterSaturation");
}
void CharacterFigure::SetColorFilterBrightness(float brightness) {
  SetFilter(f_colorFilterInfo.brightness, brightness, "_FilterBrightness");
}
void CharacterFigure::SetColorFilterContrastLevel(float contrastLevel) {
  SetFilter(f_colorFilterInfo.contrastLevel, contrastLevel, "_FilterContrast");
}
void CharacterFigure::SetColorFilterContrastMidPoint(float contrastMidPoint) {
  SetFilter(f_colorFilterInfo.contrastMidPoint, contrastMidPoint, "_FilterContrastMidPoint");
}

}  // namespace Orvane
