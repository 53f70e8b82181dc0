/*
 * Carries a picked-up item from the pitch to its goal in the menu, and shows the sparks that go
 * with TTP. The item first grows over the place where it lay, then falls towards a target that is
 * looked up anew each tick. With the own side it ends in a burst, a sound and the callback, and
 * waits a while for its trail; with the other side it just ends. The spark effects start on their
 * own and exit when their animation or particles are over.
 */
#include "match/show/ItemGotEffect.h"

#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "match/gimmicks/ItemGimmick.h"
#include "match/hud/GameFooter.h"
#include "match/hud/PitchProjection.h"
#include "match/hud/ScoreBoard.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameView.h"
#include "match/play/Playing.h"
#include "ui/ParticleSprite.h"

#include <utility>

namespace Orvane {

using engine::Vector3;

namespace {

constexpr const char *PREFAB_NAME_ITEM_ICON = "MenuPrefabs/Subs/sub_game_stack_1",
                     *PREFAB_NAME_TRAIL = "MenuPrefabs/Effects/effect_game_stack_trail",
                     *BURST_PREFAB_NAME = "MenuPrefabs/Effects/effect_game_stack_burst",
                     *TTP_PREFAB_NAME = "MenuPrefabs/Effects/effect_game_particle_ttp_1";
constexpr int32_t DRAW_PRIORITY_TRAIL = 600, DRAW_PRIORITY = 601;
// SHOWN_TIME counts from the start of the pop, not from the end of the growth: 10 ticks growing,
// then 9 standing still, and the fall begins at 19.
constexpr int32_t GROW_TIME = 10, SHOWN_TIME = 19, FALL_TIME = 15, TRAIL_TIME = 30;

engine::Vector3 Uniform(float scale) { return {scale, scale, scale}; }

}  // namespace

ItemGotEffect::ItemGotEffect(int32_t itemID, const Vector3& position, Character* character, std::function<void()> onCompleted)
    : f_itemID(itemID), f_position(position), f_character(character), f_onCompleted(std::move(onCompleted)) {}

void ItemGotEffect::OnStart() {
  f_icon = graphic()->AddMenuSprite(this);
  f_icon->SetData(PREFAB_NAME_ITEM_ICON);
  f_icon->SetTexture(ItemGimmick::GetIconTextureFileName(f_itemID), "texture");
  f_icon->SetRenderLayer(Define::RENDER_LAYER_SUBSCREEN);
  f_icon->SetDrawPriority(DRAW_PRIORITY);
  f_icon->SetScale(Uniform(0));
}

void ItemGotEffect::OnUpdate() {
  // If the character is gone there is no one to fly to, and the effect ends without the callback.
  if (f_character == nullptr) return Exit();
  if (GetPhase() == PHASE_KILL_WAIT) return GetPhaseTime() >= TRAIL_TIME ? Exit() : void();
  const bool popping = GetPhase() == PHASE_GOT;
  const bool shown = !Playing().game->view->clipPlaying && (popping || !IsMine() || Playing().gameFooter->AreCardsThere());
  SetShown(shown);
  // While hidden, an own item is put into the fall again on each tick, even out of the pop, so
  // that it still arrives and the callback comes. An item of the other side has nothing to report
  // and is dropped.
  if (shown) popping ? Pop() : Fly();
  else IsMine() ? SetPhase(PHASE_FALL, true) : Exit();
}

bool ItemGotEffect::IsMine() const { return f_character != nullptr && f_character->GetTeam() == WorkArea::GetMyTeam(); }

void ItemGotEffect::SetShown(bool shown) {
  if (f_icon != nullptr) f_icon->SetShown(shown);
  if (f_trail != nullptr) f_trail->SetShown(shown);
}

void ItemGotEffect::Pop() {
  const int32_t time = GetPhaseTime();
  if (time == 0) f_icon->MoveScale(Uniform(2), {GROW_TIME, Interpolation::Mode::OutBack});
  const auto place = ToMenuPosition(f_position);
  // The icon keeps to its point of the pitch while it grows, even if the view moves; from tick 10
  // it stays put on the screen. When the point has no menu position, the icon stays where it was.
  if (time < GROW_TIME && place) f_icon->SetPositionByAbsolute(*place);
  if (time >= SHOWN_TIME) SetPhase(PHASE_FALL);
}

void ItemGotEffect::Fly() {
  if (GetPhaseTime() == 0) {
    f_tween.Move(f_icon->GetPositionByAbsolute(), GetTargetPosition(), {FALL_TIME, Interpolation::Mode::Add});
    f_icon->MoveScale(Uniform(1), {FALL_TIME, Interpolation::Mode::Add});
    // The start of the fall can come more than once after a break; the trail from the first time
    // is kept.
    if (f_trail != nullptr) return;
    f_trail = graphic()->AddMenuSprite<ParticleMenuSprite>(this);
    f_trail->SetData(PREFAB_NAME_TRAIL);
    f_trail->SetRenderLayer(Define::RENDER_LAYER_SUBSCREEN);
    f_trail->SetDrawPriority(DRAW_PRIORITY_TRAIL);
    return f_trail->Hook(f_icon->GetGameObject("null_trail"));
  }
  // The target may move during the flight, so the end is set before the tween advances.
  f_tween.SetEnd(GetTargetPosition());
  f_tween.Update();
  f_icon->SetPositionByAbsolute(f_tween.GetProgress());
  if (f_tween.IsRunning()) return;
  if (!IsMine()) return Exit();
  // The burst is entered with the shared effects rather than under this task, which has its own
  // end to wait for.
  Work().effect->Entry(MakeTask<ItemStackBurstEffect>(f_tween.GetProgress()));
  SOUND::SE().PLAY(Define::SE::LoginBonus);
  // Hides the picture alone: the trail hangs on the icon and needs it until PHASE_KILL_WAIT is
  // over.
  f_icon->Hide("texture");
  // Called without a check, so an own item needs a callback; an empty std::function would throw.
  // The change of phase right after keeps it to one call.
  f_onCompleted();
  SetPhase(PHASE_KILL_WAIT);
}

engine::Vector3 ItemGotEffect::GetTargetPosition() const {
  // The other side, and an own character without a card, get the score board as target.
  const CharacterCard* card = IsMine() ? Playing().gameFooter->GetCharacterCard(f_character) : nullptr;
  return card != nullptr ? card->GetTransformPosition() : Playing().scoreBoard->GetItemStackedPosition();
}

ItemStackBurstEffect::ItemStackBurstEffect(const Vector3& position)
    : BalloonEffect({BURST_PREFAB_NAME, Define::RENDER_LAYER_DIALOG, DRAW_PRIORITY_TRAIL}), f_position(position) {}
void ItemStackBurstEffect::OnBuilt() { f_menuSprite->SetPositionByAbsolute(f_position); }

void TTPGotEffect::OnStart() {
  constexpr const char *PARTICLES = "MenuPrefabs/Effects/effect_game_particle_ttp_0",
                       *WIND = "MenuPrefabs/Effects/windzone_game_ttp";
  const auto add = [this](const char* layout) {
    MenuSprite* sprite = graphic()->AddMenuSprite(this);
    sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
    sprite->SetData(layout);
    sprite->SetDrawPriority(DRAW_PRIORITY);
    return sprite;
  };
  f_sprite = add(PARTICLES);
  // The wind is not kept in a field, as it neither follows the point nor decides when the effect
  // ends.
  add(WIND)->SetAttachMode(AttachMode::LeftTop);
  f_sprite->PlayAnimation("animation_00");
  Follow();
}
void TTPGotEffect::OnUpdate() { f_sprite->IsAnimatingByName("animation_00") ? Follow() : Exit(); }
void TTPGotEffect::Follow() {
  // Worked out again each tick because the view can move under a fixed point; without a menu
  // position the sparks stay where they are.
  if (const auto place = ToMenuPosition(f_position)) f_sprite->SetPosition(*place);
}

void TTPRecoverEffect::OnStart() {
  f_sprite = graphic()->AddMenuSprite<ParticleMenuSprite>(this);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_sprite->SetData(TTP_PREFAB_NAME);
  f_sprite->SetDrawPriority(DRAW_PRIORITY);
  // Hooked before the particles start, so that they begin at the object and not elsewhere.
  f_sprite->Hook(f_hookObject);
  f_sprite->PlayParticle();
}
void TTPRecoverEffect::OnUpdate() {
  if (!f_sprite->IsParticlePlaying()) Exit();
}

}  // namespace Orvane
