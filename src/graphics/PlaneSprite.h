#pragma once

#include "graphics/GraphicObject.h"

namespace engine {
class Mesh;
class MeshRenderer;
class PolygonCollider2D;
class Shader;
}  // namespace engine

namespace Orvane {

/// A flat rectangle with one texture or colour: curtains, masks. Its size counts in units of the screen's design.
class PlaneSprite : public GraphicObject {
 public:
  DECLARE_CLASS()
  static constexpr std::string_view SHADER_NAME = "Custom/Sprites/Plane";

  void SetSize(const engine::Vector2& size);
  const engine::Vector2& GetSize() const { return f_size; }
  /// The size then is what it says, however large the screen is.
  void DisableAutoAdjustSize() { SetAutoAdjustSize(false); }
  void EnableAutoAdjustSize() { SetAutoAdjustSize(true); }
  /// The window of the texture that it shows, until the size changes.
  void SetUVPosition(const engine::Vector2& position, const engine::Vector2& size);
  /// A texture that is not loaded changes nothing, an empty name takes it away.
  void SetTexture(std::string_view textureName);
  void SetTexture(const std::shared_ptr<engine::Texture>& texture) { SetMaterialPropertyOfTexture({}, texture, {}); }
  void SetDrawPriority(int32_t drawPriority);
  static std::shared_ptr<engine::Shader> GetShader();

  using GraphicObject::SetMaterial;
  using GraphicObject::GetMaterial;
  void SetMaterial(const std::shared_ptr<engine::Material>& material, Part& part) override;
  std::shared_ptr<engine::Material> GetMaterial(Part& part) const override;
  void ReflectColorToObject(const Color& color, Part& part) override { TintMaterial(color, part); }
  void OnAwake() override;

 protected:
  void OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) override;

 private:
  void CreateObject();
  void UpdateMesh();
  void SetAutoAdjustSize(bool adjusted);

  std::shared_ptr<engine::Mesh> f_mesh;
  engine::Ref<engine::MeshRenderer> f_meshRenderer;
  engine::Ref<engine::PolygonCollider2D> f_collider;
  bool f_autoAdjustedSize = true;
  engine::Vector2 f_size{1, 1};
};

}  // namespace Orvane
