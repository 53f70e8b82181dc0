/*
 * Fades a black sprite in and out to darken what lies behind a menu. Show and Hide only note the
 * wish and start the play phase; OnUpdate then moves the alpha and returns to idle when the
 * movement ends. The sprite is made in OnAwake, so layer and priority can be changed only after
 * that.
 */
#include "ui/FadeBase.h"

#include "framework/Define.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "ui/MenuSprite.h"

namespace Orvane {

void FadeBase::OnAwake() {
  SetName("FadeBase");
  SetPauseMask(Define::PAUSE_MASK_DIALOG);
  f_menuSprite = graphic()->AddMenuSprite();
  f_menuSprite->SetName("FadeBase(MenuSprite)");
  f_menuSprite->SetData("MenuPrefabs/Effects/effect_pinholemask_0");
  f_menuSprite->SetPinHoleSize(0);
  f_menuSprite->SetSize(display()->GetScreenSize(), {});
  f_menuSprite->SetColor(Color::black());
  f_menuSprite->SetAlpha(0);
  f_menuSprite->SetRenderLayer(f_renderLayer);
  f_menuSprite->SetDrawPriority(f_drawPriority);
  f_menuSprite->SetExisted(f_existed);
  f_menuSprite->Hide();
}

void FadeBase::Show(int32_t runTime, Depth depth) {
  f_mode = Mode::In;
  f_depth = depth;
  f_runTime = runTime;
  f_shown = true;
  SetPhase(PHASE_PLAY, true);
}

void FadeBase::Hide(int32_t runTime) {
  f_mode = Mode::Out;
  f_runTime = runTime;
  SetPhase(PHASE_PLAY, true);
}

void FadeBase::SetRenderLayer(int32_t renderLayer) {
  f_renderLayer = renderLayer;
  f_menuSprite->SetRenderLayer(renderLayer);
}

void FadeBase::SetDrawPriority(int32_t drawPriority) {
  f_drawPriority = drawPriority;
  f_menuSprite->SetDrawPriority(drawPriority);
}

void FadeBase::OnUpdate() {
  if (GetPhase() != PHASE_PLAY) return;
  // One value for each Depth, in its order: Light is about 0.25, Normal 0.5 and Dark 0.75.
  static constexpr float DARKNESS[]{64 / 255.0f, 128 / 255.0f, 192 / 255.0f};
  const bool in = f_mode == Mode::In;
  if (GetPhaseTime() == 0) {
    f_menuSprite->CancelMoveAlpha();
    // Fading in starts from clear. Fading out keeps the present alpha, so a fade stopped halfway
    // goes back from there without a jump.
    if (in) f_menuSprite->SetAlpha(0);
    f_menuSprite->MoveAlpha(in ? DARKNESS[static_cast<size_t>(f_depth)] : 0, {f_runTime});
    if (in) f_menuSprite->Show();
  }
  // What is hidden does not move.
  if (f_menuSprite->IsAlphaMoving() && f_menuSprite->IsShown()) return;
  if (!in) {
    f_menuSprite->Hide();
    f_shown = false;
  }
  SetPhase(PHASE_IDLE);
}

}  // namespace Orvane
