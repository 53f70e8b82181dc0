/*
 * Shows a stamp that a side has sent as a balloon on the screen. Play decides whether and where it
 * appears and enters the effect; OnAwake requests the resources, and OnUpdate counts down the
 * delay, builds the sprite and leads it through its animations until the effect exits.
 */
#include "match/show/StampEffect.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
// Looked up by the number of the BalloonType, so the order has to follow that enum.
constexpr std::string_view PREFAB_NAMES[] = {"MenuPrefabs/Effects/effect_game_stamp_com",
                                             "MenuPrefabs/Effects/effect_game_stamp_player"};
constexpr int32_t WAIT_FRAME_MAX = 45, RENDER_LAYER = 18, DRAW_PRIORITY = 600;
}  // namespace

StampEffect::StampEffect(GameTeam team, int32_t stampID, BalloonType balloonType, const engine::Vector2& position,
                         int32_t delayTime)
    : f_team(team), f_prefabName(PREFAB_NAMES[+balloonType]), f_textureName(IconOf(stampID)), f_position(position),
      f_delayTime(delayTime) {}

void StampEffect::Play(GameTeam team, int32_t stampID, int32_t delayTime) {
  const bool enemy = team != WorkArea::GetMyTeam(), result = Playing().result != nullptr;
  // An unknown stamp is dropped without notice. The mute setting concerns the opponent's stamps
  // only; one's own still appear.
  if (Data::GetStampInfo(stampID) == nullptr || (enemy && Work().localSaveData->config.gameStampMuteEnabled)) return;
  // While there is a result, the two sides stand next to each other at height 68, the player's own
  // on the left. Otherwise both are centred, the opponent's at 80 and one's own at -76.
  const engine::Vector2 position = result ? engine::Vector2(enemy ? 38 : -38, 68) : engine::Vector2(0, enemy ? 80 : -76);
  Work().effect->Entry(
      MakeTask<StampEffect>(team, stampID, enemy && !result ? BalloonType::Top : BalloonType::Bottom, position, delayTime));
}

StampEffect* StampEffect::Find(GameTeam team) {
  for (StampEffect* effect : Work().effect->GetEffectObjects<StampEffect>())
    if (effect->f_team == team) return effect;
  return nullptr;
}

void StampEffect::OnAwake() {
  SetName("StampEffect");
  // Requested at once, so that loading goes on during the delay.
  resourceLoader()->LoadRsPrefab(f_prefabName, this);
  resourceLoader()->LoadRsTexture(f_textureName, this);
}

void StampEffect::Build() {
  f_sprite = graphic()->AddMenuSprite(this);
  f_sprite->SetData(f_prefabName);
  f_sprite->SetName("StampEffect");
  f_sprite->SetPositionByRatio(f_position);
  f_sprite->SetTexture(f_textureName, "texture_stamp");
  f_sprite->SetRenderLayer(RENDER_LAYER);
  f_sprite->SetDrawPriority(DRAW_PRIORITY);
  f_sprite->PlayAnimation("open");
  SOUND::SE().PLAY(Define::SE::StampGame);
}

void StampEffect::OnUpdate() {
  // A missing sprite means that the stamp is not built yet. A delay of 3 uses up three ticks, and
  // the fourth is the first that can build; it waits on if the resources are still loading.
  if (f_sprite == nullptr) {
    if (f_delayTime > 0) --f_delayTime;
    else if (!resourceLoader()->IsLoading(this)) Build();
    return;
  }
  if (f_sprite->IsAnimating()) return;
  // The animation's name serves as the state: "open" leads to "wait", "wait" to "close", and when
  // that has ended the effect exits.
  const std::string name = f_sprite->GetAnimationName();
  if (name == "open") {
    f_sprite->PlayAnimation("wait");
    // Goes down by one on each tick that finds "wait" no longer animating; the 45th starts
    // "close".
    f_waitFrame = WAIT_FRAME_MAX;
  } else if (name != "wait") {
    Exit();
  } else if (--f_waitFrame <= 0) {
    f_sprite->PlayAnimation("close");
  }
}

bool StampEffect::IsAnimatingWait() const { return f_sprite != nullptr && f_sprite->GetAnimationName() == "wait"; }

}  // namespace Orvane
