#pragma once

#include "framework/Task.h"
#include "graphics/Color.h"
#include "graphics/TransformableObject.h"

namespace engine {
class AudioListener;
class Camera;
}  // namespace engine

namespace Orvane {

/// One view of the game: projection, layers, draw order, shakes, aiming and the way from screen to world and back.
class Camera : public TransformableObject {
 public:
  DECLARE_CLASS()

  enum class TargetMode : int32_t { Target3D, Target2D, Num };
  enum class ProjectionMode : int32_t { Perspective, Orthographic, Num };
  enum class ClearFlags : int32_t { Skybox, SolidColor, Depth, Nothing };
  enum class RenderingPath : int32_t { UsePlayerSettings = -1, VertexLit, Forward, DeferredLighting, DeferredShading };

  engine::Camera* GetEngineCamera() const;
  engine::SceneObject* GetGameObject() const { return f_object; }
  void Exit() override;

  void SetDefaultSetting(TargetMode mode, bool audioListenerEnable);
  void AddRenderLayer(int32_t layer);
  void RemoveRenderLayer(int32_t layer);
  bool CheckRenderLayer(int32_t layer) const;
  void ClearRenderLayer();
  void EnableAudioListener();
  void DisableAudioListener();
  bool IsAudioListenerEnabled() const;

  engine::Ray ScreenPositionToRay(const Vector3& screenPosition) const;

 private:
  engine::Ref<engine::SceneObject> f_object;
  engine::Ref<engine::Camera> f_engineCamera;
};

}  // namespace Orvane
