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
  if (!f_textureName.empty()) resourceLoader()->LoadRsTexture(f_textureName, this);
}

void EventTelopEffect::OnMenuSpriteSet() {
  MenuSprite* sprite = SetData(f_layout);
  sprite->SetRenderLayer(Define::RENDER_LAYER_DIALOG);
  sprite->SetAnimationParamReceivedCallback(engine::Delegate<void(int32_t)>::Weak(this, [this](int32_t param) { PlaySound(param); }));
  if (!f_textureName.empty()) sprite->SetTexture(f_textureName, "texture_boss");
  ChangeOpenAnimationName(f_animationName);
  Open();
}

void EventTelopEffect::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  Exit();
}

void EventTelopEffect::PlaySound(int32_t param) const {
  if (param == PARAM_JINGLE && f_appearJingleCueID > 0) SOUND::JINGLE().PLAY(f_appearJingleCueID);
  if (param < 1 || param > std::ssize(f_appearSECueIDs)) return;
  if (const int32_t cueID = f_appearSECueIDs[static_cast<size_t>(param - 1)]; cueID > 0) SOUND::SE().PLAY(cueID);
}

}  // namespace Orvane
