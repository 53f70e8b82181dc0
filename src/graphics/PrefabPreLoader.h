#pragma once

#include "engine/Scene.h"

namespace engine {
class Camera;
class RenderTexture;
}  // namespace engine

namespace Orvane {

/// Draws objects once into a tiny picture that nobody sees: their textures and meshes are then on the device when they appear.
class PrefabPreLoader final : public engine::Component {
 public:
  DECLARE_CLASS()

  /// Stands still where its parent is, and turns to each object.
  engine::Ref<engine::Camera> mainCamera;

  void HandleAwake() override;
  void PreLoad(const engine::SceneObject& obj);

 private:
  std::shared_ptr<engine::RenderTexture> f_renderTexture;
};

}  // namespace Orvane
