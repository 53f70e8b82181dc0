#pragma once

#include "engine/Scene.h"

namespace engine {
class Material;
}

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

/// The same for what the game's standard shader knows.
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

}  // namespace Orvane
