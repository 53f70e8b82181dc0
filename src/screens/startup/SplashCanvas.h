#pragma once

#include "framework/Object.h"
#include "framework/Tween.h"

namespace engine {
class Graphic;
}

namespace Orvane {

/// The first picture: it fades a logo in and out, while the main scene comes up behind it. It counts frames.
class SplashCanvas final : public Object {
 public:
  DECLARE_CLASS()

  static constexpr int32_t PHASE_LOGO_FADE_IN = 0, PHASE_WAIT = 1, PHASE_LOGO_FADE_OUT = 2, PHASE_WAIT_BLANK = 3,
                           PHASE_FINISH = 4;
  static constexpr std::string_view MAIN_SCENE = "Scenes/main";

  bool IsFinished() const { return f_phase == PHASE_FINISH; }

  void OnUpdate() override;

  engine::Ref<engine::Graphic> logo;
  /// Everything that is seen.
  engine::Ref<engine::SceneObject> child;

 private:
  void SetPhase(int32_t phase);
  void MoveAlphaOfLogo(float start, float end, int32_t time, int32_t delayTime);
  void SetAlphaOfLogo(float alpha);

  int32_t f_phase = PHASE_LOGO_FADE_IN, f_phaseTime = 0;
  bool f_phaseChanged = false;
  Tween f_tweenLogoAlpha;
};

}  // namespace Orvane
