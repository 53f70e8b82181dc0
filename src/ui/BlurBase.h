#pragma once

#include "framework/Color.h"
#include "framework/Task.h"

namespace Orvane {

class BaseCameraEffect;
class Camera;

/// Blurs and tints what lies behind an open menu: the effect of a camera of its own, whose depth decides how much of the
/// scene that is.
class BlurBase final : public Task {
 public:
  enum class Mode : int32_t { Unset = -1, In, Out, Blank };

  /// The camera carries a blur effect.
  explicit BlurBase(Camera* camera);

  /// Both take effect within two ticks, whatever the run time.
  void Show(int32_t runTime = 0);
  void Hide(int32_t runTime = 0);
  bool IsShown() const { return f_shown; }
  bool IsBusy() const { return GetPhase() == PHASE_PLAY; }
  Mode GetMode() const { return f_mode; }
  void SetColor(int32_t r, int32_t g, int32_t b, float a);
  void SetDepth(int32_t cameraDepth);
  void Save() { f_saved = f_look; f_savedShown = f_shown; }
  void Restore();

  void OnAwake() override;
  void OnUpdate() override;

 private:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_PLAY = 1;

  struct Look {
    Color color = Color::black();
    int32_t cameraDepth = 0;
  };

  engine::Ref<Camera> f_camera;
  engine::Ref<BaseCameraEffect> f_blurEffect;
  Mode f_mode = Mode::Unset;
  bool f_shown = false, f_savedShown = false;
  Look f_look, f_saved;
};

}  // namespace Orvane
