/*
 * Switches a camera's blur on and off in step with the task's ticks. Show and Hide only record the
 * direction and start PHASE_PLAY; OnUpdate then applies it to the effect and the camera and
 * returns to PHASE_IDLE. SetColor and SetDepth skip the phase and act at once.
 */
#include "ui/BlurBase.h"

#include "framework/Define.h"
#include "graphics/Camera.h"
#include "graphics/CameraEffects.h"

namespace Orvane {

BlurBase::BlurBase(Camera* camera) : f_camera(camera) {}

void BlurBase::OnAwake() {
  SetName("DialogBaseBlur");
  SetPauseMask(Define::PAUSE_MASK_DIALOG);
  auto* blur = f_camera->AddEffect<BlurCameraEffect>();
  blur->resolution = BaseCameraEffect::Resolution::Quarter;
  blur->blurSize = 2.5f;
  blur->blurIterations = 1;
  f_blurEffect = blur;
  f_camera->Hide();
}

void BlurBase::Show(int32_t) {
  // A repeated call ends here, so a phase under way is not started again.
  if (std::exchange(f_shown, true)) return;
  f_mode = Mode::In;
  SetPhase(PHASE_PLAY, true);
}

void BlurBase::Hide(int32_t) {
  if (!std::exchange(f_shown, false)) return;
  f_mode = Mode::Out;
  SetPhase(PHASE_PLAY);
}

void BlurBase::SetColor(int32_t r, int32_t g, int32_t b, float a) {
  f_look.color = Color(r, g, b, a);
  if (f_blurEffect) static_cast<BlurCameraEffect*>(f_blurEffect.get())->SetColor(f_look.color);
}

void BlurBase::SetDepth(int32_t cameraDepth) {
  f_look.cameraDepth = cameraDepth;
  if (f_camera) f_camera->SetDepth(static_cast<float>(cameraDepth));
}

void BlurBase::Restore() {
  const Color& color = f_saved.color;
  // The setters bring f_look back too, not just the effect and the camera.
  SetColor(color.r(), color.g(), color.b(), color.a());
  SetDepth(f_saved.cameraDepth);
  f_savedShown ? Show() : Hide();
}

void BlurBase::OnUpdate() {
  if (GetPhase() != PHASE_PLAY || !f_camera || !f_blurEffect) return;
  // Blank counts as on: after In, the second tick finds Blank, keeps the blur and goes idle.
  const bool on = f_mode != Mode::Out;
  f_blurEffect->SetEnabled(on);
  on ? f_camera->Show() : f_camera->Hide();
  // A blur that comes is done one tick later: by then it has been drawn.
  if (f_mode == Mode::In)
    f_mode = Mode::Blank;
  else
    SetPhase(PHASE_IDLE);
}

}  // namespace Orvane
