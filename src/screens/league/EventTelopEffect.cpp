/*
 * Plays a full-screen animation once and then exits by itself, so its owner only has to wait for
 * the exit. With a burst, that layout opens first and the main one follows; without it, the main
 * one opens at once. Parameters sent by the running animation trigger the sounds.
 */
#include "screens/league/EventTelopEffect.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
/// What the layout sends for the jingle. Smaller numbers are sounds, from 1 on.
constexpr int32_t PARAM_JINGLE = 100;
}  // namespace

void EventTelopEffect::OnAwake() {
  Menu::OnAwake();
  SetName("EventTelopEffect");
}

void EventTelopEffect::OnLoad() {
  resourceLoader()->LoadRsPrefab(f_layout, this);
  if (!f_burst.empty()) resourceLoader()->LoadRsPrefab(f_burst, this);
  if (!f_textureName.empty()) resourceLoader()->LoadRsTexture(f_textureName, this);
}

void EventTelopEffect::SetUp(std::string_view layout, int32_t groupNo) {
  MenuSprite* sprite = SetData(layout, groupNo);
  sprite->SetRenderLayer(Define::RENDER_LAYER_DIALOG);
  // Set for both layouts, so the burst can trigger sounds from the same cue list.
  sprite->SetAnimationParamReceivedCallback(
      engine::Delegate<void(int32_t)>::Weak(this, [this](int32_t param) { PlaySound(param); }));
  if (groupNo == GROUP_MAIN && !f_textureName.empty()) sprite->SetTexture(f_textureName, "texture_boss");
}

void EventTelopEffect::OnMenuSpriteSet() {
  SetUp(f_layout, GROUP_MAIN);
  // Has to be chosen before Open, which plays it.
  ChangeOpenAnimationName(GROUP_MAIN, f_animationName);
  if (f_burst.empty()) return Open(GROUP_MAIN);
  SetUp(f_burst, GROUP_BURST);
  Open(GROUP_BURST);
}

/// The rivals step out of what is left of the burst.
void EventTelopEffect::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  // The opening animation is the whole show, so its end is the end of the menu.
  if (groupNo == GROUP_MAIN) return Exit();
  Hide(GROUP_BURST);
  Open(GROUP_MAIN);
}

void EventTelopEffect::PlaySound(int32_t param) const {
  if (param == PARAM_JINGLE && f_appearJingleCueID > 0) SOUND::JINGLE().PLAY(f_appearJingleCueID);
  // Parameters count from 1, the list from 0. With cues {501, 0, 503}, 1 plays 501, 2 is silent, 3
  // plays 503 and 4 is ignored.
  if (param < 1 || param > std::ssize(f_appearSECueIDs)) return;
  if (const int32_t cueID = f_appearSECueIDs[static_cast<size_t>(param - 1)]; cueID > 0) SOUND::SE().PLAY(cueID);
}

}  // namespace Orvane
