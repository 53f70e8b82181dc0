#pragma once

#include "graphics/GraphicObject.h"

namespace engine {
class Renderer;
}

namespace Orvane {

class UITexture;

/// Lets textures run over its object: water, light, stripes. It rests while the drawable that it belongs to is paused.
class TextureScroller final : public GraphicObject {
 public:
  DECLARE_CLASS()

  enum class DIRECTION : int32_t { UNSET, UP, DOWN, LEFT, RIGHT, ANGLE };
  friend std::span<const engine::EnumName> NamesOf(DIRECTION);
  struct ScrollInfo {
    static std::span<const engine::Field> Fields();
    int32_t targetMaterialNo = 0;
    DIRECTION direction = DIRECTION::UNSET;
    /// Degrees, for the last direction.
    float angle = 0;
    /// Widths of the texture a second.
    float speed = 0;
    std::string propertyName;
    float totalSpeed = 0;
    engine::Vector2 offsetUV;
  };

  std::vector<ScrollInfo> scrollInfos;

  void SetMaterial(const std::shared_ptr<engine::Material>& material, Part& part) override {}
  std::shared_ptr<engine::Material> GetMaterial(Part& part) const override { return nullptr; }
  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  void Scroll(ScrollInfo& info);

  engine::Ref<GraphicObject> f_graphicObject;
  engine::Ref<UITexture> f_uiTexture;
  engine::Ref<engine::Renderer> f_renderer;
  std::vector<std::shared_ptr<engine::Material>> f_materials;
};

}  // namespace Orvane
