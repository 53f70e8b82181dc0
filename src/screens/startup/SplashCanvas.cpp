/*
 * Plays the opening logo in phases, counted in calls of OnUpdate. A phase does its one-time work
 * at f_phaseTime 0 and then waits for the alpha tween or a frame count. The main scene is created
 * once the logo has faded in.
 */
#include "screens/startup/SplashCanvas.h"

#include "engine/Canvas.h"
#include "engine/Resources.h"
#include "engine/Template.h"

namespace Orvane {

DEFINE_CLASS(SplashCanvas, Object, "SplashCanvas", FIELD(SplashCanvas, logo), FIELD(SplashCanvas, child))

void SplashCanvas::OnUpdate() {
  f_phaseChanged = false;
  switch (f_phase) {
    case PHASE_LOGO_FADE_IN:
      if (f_phaseTime == 0) MoveAlphaOfLogo(0, 1, 6, 1);
      else if (!f_tweenLogoAlpha.IsRunning()) SetPhase(PHASE_WAIT);
      break;
    case PHASE_WAIT:
      if (f_phaseTime == 0) engine::Resources::Get().Load<engine::Template>(MAIN_SCENE)->Instantiate();
      // Counting starts at 0, so this phase lasts 13 updates, 0 to 12.
      if (f_phaseTime >= 12) SetPhase(PHASE_LOGO_FADE_OUT);
      break;
    case PHASE_LOGO_FADE_OUT:
      if (f_phaseTime == 0) MoveAlphaOfLogo(1, 0, 8, 0);
      else if (!f_tweenLogoAlpha.IsRunning()) SetPhase(PHASE_WAIT_BLANK);
      break;
    case PHASE_WAIT_BLANK:
      if (f_phaseTime >= 3) SetPhase(PHASE_FINISH);
      break;
    default:
      if (f_phaseTime == 0 && child) child->SetActive(false);
  }
  if (f_tweenLogoAlpha.Update()) SetAlphaOfLogo(f_tweenLogoAlpha.GetProgress().x);
  // The flag makes a new phase begin at 0. Counting on regardless would skip the steps that are
  // tied to its first update.
  f_phaseTime = f_phaseChanged ? 0 : f_phaseTime + 1;
}

void SplashCanvas::SetPhase(int32_t phase) {
  f_phase = phase;
  f_phaseChanged = true;
}

void SplashCanvas::MoveAlphaOfLogo(float start, float end, int32_t time, int32_t delayTime) {
  f_tweenLogoAlpha.Move({start, start, start}, {end, end, end}, time, Interpolation::Mode::Linear, Interpolation::LoopType::None,
                        delayTime);
  SetAlphaOfLogo(start);
}

void SplashCanvas::SetAlphaOfLogo(float alpha) {
  if (logo) logo->SetColor({1, 1, 1, alpha});
}

}  // namespace Orvane
