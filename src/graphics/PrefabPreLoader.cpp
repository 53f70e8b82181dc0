/*
 * Draws an object once through a camera into a 32 by 32 target, then gives the camera its former
 * target back.
 */
#include "graphics/PrefabPreLoader.h"

#include "engine/Camera.h"
#include "engine/Texture.h"

#include <utility>

namespace Orvane {

DEFINE_CLASS(PrefabPreLoader, engine::Component, "PrefabPreLoader", FIELD(PrefabPreLoader, mainCamera))

void PrefabPreLoader::HandleAwake() {
  f_renderTexture = std::make_shared<engine::RenderTexture>(32, 32, 24);
  f_renderTexture->Create();
}

void PrefabPreLoader::PreLoad(const engine::SceneObject& obj) {
  if (!mainCamera) return;
  engine::SceneObject& place = *mainCamera->sceneObject();
  place.LookAt(obj.position());
  // Between two pictures the camera may serve others.
  const auto before = std::exchange(mainCamera->targetTexture, f_renderTexture);
  mainCamera->Render();
  mainCamera->targetTexture = before;
  // With local place and turn at zero, the next `LookAt` starts from the parent's position again.
  place.SetLocalPosition({});
  place.SetLocalRotation({});
}

}  // namespace Orvane
