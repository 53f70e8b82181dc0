#pragma once

#include "framework/Object.h"

namespace engine {
class Material;
class Texture;
}  // namespace engine

namespace Orvane {

/// Lets an animation drive properties of materials: it moves the values here, and these reach the materials each frame.
/// The materials are private copies of those on its object, and with `applyInChild` of those below it too.
class MaterialAnimationHelper final : public engine::Component {
 public:
  DECLARE_CLASS()

  struct FloatParameter {
    static std::span<const engine::Field> Fields();
    bool enabled = false;
    std::string propertyName;
    float volume = 0;
  };
  struct ColorParameter {
    static std::span<const engine::Field> Fields();
    bool enabled = false;
    std::string propertyName;
    engine::Color color;
  };
  struct TextureOffsetParameter {
    static std::span<const engine::Field> Fields();
    bool enabled = false;
    std::string propertyName;
    engine::Vector2 textureOffset;
  };

  bool applyInChild = false;
  FloatParameter float_0, float_1, float_2, float_3, float_4;
  ColorParameter color_0, color_1, color_2, color_3, color_4;
  TextureOffsetParameter textureOffset_0, textureOffset_1, textureOffset_2, textureOffset_3, textureOffset_4;

  void HandleAwake() override;
  void HandleLate() override;

 private:
  void AnalysisMaterial(engine::SceneObject& gameObject);

  std::vector<std::shared_ptr<engine::Material>> f_materials;
};

/// Animates what the game's standard shader knows.
class StandardShaderAnimationHelper final : public engine::Component {
 public:
  DECLARE_CLASS()

  struct ColorParameter {
    static std::span<const engine::Field> Fields();
    bool enabled = false;
    engine::Color color;
  };
  struct FloatParameter {
    static std::span<const engine::Field> Fields();
    bool enabled = false;
    float volume = 0;
  };

  bool applyInChild = false;
  ColorParameter mainColor, specularColor, shadowColor, ambientColor, rimColor;
  ColorParameter editRColor, editGColor, editBColor, editAColor;
  FloatParameter alphaCutout, specularPower, specularIntensity, specularSmoothness, shadowIntensity, ambientIntensity;
  FloatParameter ambientSHIntensity, rimSize, rimIntensity, rimSoftness;

  void HandleAwake() override;
  void HandleLate() override;

 private:
  void AnalysisMaterial(engine::SceneObject& gameObject);

  std::vector<std::shared_ptr<engine::Material>> f_materials;
};

/// The hole in a curtain whose material belongs to somebody else: only what has changed is written there.
class PinHoleShader final : public Object {
 public:
  DECLARE_CLASS()

  float positionX() const { return f_positionX.value; }
  void SetPositionX(float value) { f_positionX = {value, true}; }
  float positionY() const { return f_positionY.value; }
  void SetPositionY(float value) { f_positionY = {value, true}; }
  float size() const { return f_size.value; }
  void SetSize(float value) { f_size = {value, true}; }
  float blurThick() const { return f_blurThick.value; }
  void SetBlurThick(float value) { f_blurThick = {value, true}; }
  const std::shared_ptr<engine::Texture>& maskTexture() const { return f_maskTexture.value; }
  void SetMaskTexture(std::shared_ptr<engine::Texture> value) { f_maskTexture = {std::move(value), true}; }
  float maskSize() const { return f_maskSize.value; }
  void SetMaskSize(float value) { f_maskSize = {value, true}; }

  /// The curtain has another colour: everything is written next time, as after it was switched on or off.
  void ReflectColorToMaterial() { f_allChanged = true; }
  void ReflectPropertyFromMaterial(const std::shared_ptr<engine::Material>& material);
  void ReflectPropertyToMaterial(const std::shared_ptr<engine::Material>& material);

  void HandleEnable() override { f_allChanged = true; }
  void HandleDisable() override { f_allChanged = true; }

 private:
  template <class T>
  struct Setting {
    T value{};
    bool changed = false;
  };
  template <class F>
  void ForSettings(F f);

  Setting<float> f_positionX, f_positionY, f_size, f_blurThick, f_maskSize;
  Setting<std::shared_ptr<engine::Texture>> f_maskTexture;
  bool f_allChanged = false;
};

}  // namespace Orvane
