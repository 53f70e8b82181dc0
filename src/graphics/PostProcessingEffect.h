#pragma once

#include "framework/Task.h"
#include "graphics/Camera.h"

#include <array>

namespace Orvane {

/// A prepared set of effects for the whole picture, as a component of a template. Our device draws none of them yet.
class PostProcessingProfile final : public engine::Component {
 public:
  DECLARE_CLASS()

  /// One for each `PostProcessingEffect::Type`.
  std::array<bool, 15> models{};
};

/// The place on a camera where a profile works.
class PostProcessingStack final : public engine::Component {
 public:
  DECLARE_CLASS()

  engine::Ref<PostProcessingProfile> profile;
};

/// Loads a profile for a camera and switches its effects one by one.
class PostProcessingEffect final : public Task {
 public:
  /// All but the last belong to the profile; that one is the camera's own tilt-shift effect.
  enum class Type : int32_t {
    DebugView, Fog, Antialiasing, AmbientOcclusion, ScreenSpaceReflection, DepthOfField, MotionBlur, EyeAdaptation, Bloom,
    ColorGrading, UserLut, ChromaticAberration, Grain, Vignette, Dithering, TiltShift, Num
  };

  explicit PostProcessingEffect(Camera* camera = nullptr) : f_camera(camera) {}

  /// An empty name takes the profile away.
  void SetData(std::string_view fileName);
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }

  void Enable() { SetEnabled(true); }
  void Disable() { SetEnabled(false); }
  bool IsEnabled() const { return f_postProcessing && f_postProcessing->enabled(); }
  /// Before a profile has come, wishes are only remembered.
  void EnableEffect(Type type) { SetEffect(type, true); }
  void DisableEffect(Type type) { SetEffect(type, false); }
  bool IsEffectEnabled(Type type) const;

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1;

  void SetEnabled(bool enabled);
  void SetEffect(Type type, bool enabled);
  PostProcessingProfile* profile() const { return f_postProcessing ? f_postProcessing->profile.get() : nullptr; }

  engine::Ref<Camera> f_camera;
  engine::Ref<PostProcessingStack> f_postProcessing;
  std::string f_fileName;
  std::array<bool, 16> f_enabledEffects{};
};

}  // namespace Orvane
