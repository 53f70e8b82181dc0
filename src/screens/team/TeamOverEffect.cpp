/*
 * Plays one animation per phase and moves on when it ends: opening is followed by waiting, closing
 * by the exit of the task.
 */
#include "screens/team/TeamOverEffect.h"

#include "graphics/Graphic.h"
#include "ui/Menu.h"
#include "ui/MenuSprite.h"

namespace Orvane {

void TeamOverEffect::OnAwake() {
  SetName("TeamOverEffect");
  f_menuSprite = graphic()->AddMenuSprite(this);
  f_menuSprite->SetData(LAYOUT);
  f_menuSprite->SetRenderLayer(Menu::GetDefaultRenderLayer(Menu::MenuType::SubScreen));
  f_menuSprite->SetDrawPriority(f_drawPriority);
  f_menuSprite->SetPosition(f_position);
}

void TeamOverEffect::Play(int32_t phase, std::string_view animation) {
  // Asking again for the current phase must not restart its animation, or repeated calls of Close
  // would keep putting off the exit.
  if (GetPhase() == phase) return;
  SetPhase(phase);
  f_menuSprite->PlayAnimation(animation);
}

void TeamOverEffect::OnUpdate() {
  if (f_menuSprite->IsAnimating()) return;
  if (GetPhase() == PHASE_OPEN) Play(PHASE_WAIT, "wait");
  else if (GetPhase() == PHASE_CLOSE) Exit();
}

}  // namespace Orvane
