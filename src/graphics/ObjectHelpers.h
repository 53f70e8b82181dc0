#pragma once

#include "engine/Scene.h"

namespace engine {
class Material;
class Texture;
}  // namespace engine

namespace Orvane {

// Small components that hang on objects of the scene.

/// Stands where another object stands, such as a label on a figure's head. Without a target it stays where it is.
class PositionSynchronizer final : public engine::Component {
 public:
  DECLARE_CLASS()

  engine::Ref<engine::SceneObject> targetObject;
  bool synchronizedRotation = false;

  void ForceUpdate();
  void HandleLate() override { ForceUpdate(); }
};

/// Keeps its size in the world, or that of another object, however its parents are stretched.
class FixScaling final : public engine::Component {
 public:
  DECLARE_CLASS()

  engine::Vector3 fixedScale{1, 1, 1};
  engine::Ref<engine::SceneObject> fixedScaleTraceObject;

  void HandleLate() override;
};

/// A number or an emblem on the surface of its object. Changes show after `UpdateMaterial`.
class DecalRenderer final : public engine::Component {
 public:
  DECLARE_CLASS()

  std::shared_ptr<engine::Texture> decalTexture;
  engine::Vector2 decalUV;
  float decalScale = 0.1f, decalAlpha = 1;

  /// Its own renderer's material, unless another is set.
  void SetMaterial(std::shared_ptr<engine::Material> material) { f_material = std::move(material); }
  void UpdateMaterial();

  void HandleAwake() override;

 private:
  std::shared_ptr<engine::Material> f_material;
};

/// How a camera of the match frames what it looks at.
class CameraParam final : public engine::Component {
 public:
  DECLARE_CLASS()

  engine::Vector3 focusPosition;
  float distance = 1, angle = 0, height = 5;
  float fieldOfView = 10, nearClipPlane = 1, farClipPlane = 1000;
};

}  // namespace Orvane
