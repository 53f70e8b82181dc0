#pragma once

#include "graphics/BaseCameraEffect.h"

namespace Orvane {

/// What lenses focus on: an object of the scene, or one of their own that others move.
class FocusingCameraEffect : public BaseCameraEffect {
 public:
  DECLARE_CLASS()

  engine::Ref<engine::SceneObject> objectFocus;

  /// Its own object, anew, where the camera is.
  /// It is called "FocusObject", whatever the name.
  void CreateFocusObject(std::string_view focusObjectName = {});
  void SetFocusObjectPositon(const engine::Vector3& position, bool local);
  void BindFocusObject() {
    if (f_focusObject) objectFocus = f_focusObject;
  }
  void BindFocusObject(engine::SceneObject* focusObject) { objectFocus = focusObject; }
  void RemoveFocusObject() { objectFocus = nullptr; }

 protected:
  using BaseCameraEffect::BaseCameraEffect;

 private:
  engine::Ref<engine::SceneObject> f_focusObject;
};

/// Keeps the settings of a lens that the screens choose. The picture stays sharp all over.
class DepthOfFieldCameraEffect final : public FocusingCameraEffect {
 public:
  DECLARE_CLASS()
  enum class BlurSampleCount : int32_t { Low, Medium, High };

  bool visualizeFocus = false;
  float focalLength = 10, focalSize = 0.05f, aperture = 0.5f;
  float maxBlurSize = 2;
  bool highResolution = false;
  BlurSampleCount blurSampleCount = BlurSampleCount::Low;
  bool nearBlur = false;
  float foregroundOverlap = 1;

  void HandleAwake() override {}
  bool ChangesPicture() const override { return false; }
};

}  // namespace Orvane
