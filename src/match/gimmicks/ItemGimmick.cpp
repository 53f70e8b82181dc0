/*
 * Items that lie on the pitch until a character gets them. OnReady starts the lying animation and
 * readies the body; ApplyItemEffect asks the game who gets the item, and Vanish then turns the
 * body off and starts the closing animation. From there OnKilling waits for that animation to
 * finish before the object exits. Point items share this path, but end in a point item collected
 * for a side.
 */
#include "match/gimmicks/ItemGimmick.h"

#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Model.h"
#include "masterdata/Fields.h"
#include "match/core/ItemKinds.h"
#include "match/hud/GameGuide.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"

namespace Orvane {

namespace {

constexpr const char *LIE_ANIMATION = "animation_00", *VANISH_ANIMATION = "animation_01";
constexpr const char *GUIDE_PART = "null_guide", *FACE_PART = "rotation";
constexpr float SHADOW_SIZE = 15, ICON_HEIGHT = 5;

}  // namespace

// Num is the answer for a skill that has no item kind.
Define::GameItem ItemGimmick::ToGameItem(Define::GimmickSkill skill) {
  const ItemKind* kind = FindItemKind(skill);
  return kind == nullptr ? Define::GameItem::Num : kind->countedAs;
}

std::string ItemGimmick::GetIconTextureFileName(int32_t itemID) {
  return "Textures/Gimmicks/gimmick_" + engine::ToText(itemID / 100 % 100'000, "D5");
}

bool ItemGimmick::IsAvailableEventBonus(const GimmickInfo& item, int32_t eventID) {
  return item.type == Define::GimmickType::Item && (item.parameters[0] == eventID || item.parameters[3] == eventID);
}

// The parameters hold two groups of three: event, bonus type and value. Both may match and then
// add up: 7, 1, 20, 7, 1, 30 gives 50 for event 7 and type 1.
int32_t ItemGimmick::GetEventBonusValue(const GimmickInfo& item, int32_t eventID, Define::ItemBonusType itemBonusType) {
  int32_t value = 0;
  for (const size_t event : {0, 3})
    if (item.parameters[event] == eventID && item.parameters[event + 1] == +itemBonusType) value += item.parameters[event + 2];
  return value;
}

void ItemGimmick::OnAwake() {
  SetName("ItemGimmick");
  f_itemGimmickGuide = AddTask(MakeTask<ItemGimmickGuide>(f_info.skill));
}

void ItemGimmick::OnReady() {
  if (f_rigidBody != nullptr) {
    RigidBody& body = f_rigidBody->body();
    // BuildBody made it static, as other gimmicks stay; this type replaces that once the body
    // exists.
    body.type = RigidBodyType::Kinematic;
    body.affected = false;
    // While this is false, GetItemGetCharacter finds nobody.
    body.simulated = true;
  }
  AddShadow(FieldShadow::Type::ItemGimmick, SHADOW_SIZE);
  f_model->PlayAnimation(LIE_ANIMATION);
  if (f_appearanceSoundEnabled) SOUND::SE().PLAY(Define::SE::Itempop);
  Show();
}

void ItemGimmick::Show() {
  // One already taken must not come back into view, nor its guide, when the whole pitch is shown
  // again.
  if (GetPhase() == PHASE_KILL) return;
  GimmickObject::Show();
  state().shown = true;
  if (f_itemGimmickGuide != nullptr) f_itemGimmickGuide->Show();
}

void ItemGimmick::Hide() {
  GimmickObject::Hide();
  state().shown = false;
  if (f_itemGimmickGuide != nullptr) f_itemGimmickGuide->Hide();
}

void ItemGimmick::OnUpdatePosition() {
  // The model moves first, because the guide is hung on one of its parts.
  GimmickObject::OnUpdatePosition();
  if (f_model != nullptr && f_itemGimmickGuide != nullptr)
    f_itemGimmickGuide->SetPosition(f_model->GetPositionByAbsolute(GUIDE_PART));
}

/// Its face turns to the camera.
void ItemGimmick::OnUpdateBeforeRender() {
  const Camera* camera = Work().cameras[0];
  if (f_model != nullptr && camera != nullptr) f_model->SetRotation(camera->GetRotation(), FACE_PART);
}

Character* ItemGimmick::GetItemGetCharacter() const {
  // Vanish turns the simulation off, so an item that is already going cannot be taken a second
  // time.
  return f_rigidBody->body().simulated ? Playing().game->GetItemGetCharacter() : nullptr;
}

void ItemGimmick::Vanish() {
  state().shown = false;
  f_rigidBody->body().simulated = false;
  SOUND::SE().PLAY(Define::SE::MinigameBonusA);
  f_model->PlayAnimation(VANISH_ANIMATION);
  if (f_itemGimmickGuide != nullptr) f_itemGimmickGuide->Hide();
  // From now on HasGone is true: Store leaves the item out, and Entry may give its place to
  // another.
  SetPhase(PHASE_KILL);
}

void ItemGimmick::ApplyItemEffect() {
  const ItemKind* kind = FindItemKind(f_info.skill);
  if (kind == nullptr || !kind->canBePickedUp) return;
  Game& game = *Playing().game;
  // Behind the line the ball rolls on for as long as each device shows the goal: what it meets there belongs to nobody.
  const bool scored = game.GetPhase() == Game::PHASE_GOAL || game.GetPhase() == Game::PHASE_GOAL_PERFORMANCE_PLAY;
  if (Playing().networkPlayed && scored) return;
  // Asked before Vanish, after which the answer would be null.
  Character* character = GetItemGetCharacter();
  // The ball only pushes it away.
  if (character == nullptr) return game.ResetItemGimmickPosition(*this);
  Vanish();
  const float rate = game.GiveItemFast(f_info.ID, character, character->GetTeam());
  using Define::GimmickSkill;
  // A goal has ended the shooter's turn: nothing flies to his card.
  if (f_info.skill != GimmickSkill::OnceAgainMyTurn || !game.IsTurnEndedByGoal(character->GetTeam()))
    Hud().OnItemTaken(f_info, GetPosition() + Vector3(0, ICON_HEIGHT, 0), *character, rate);
  game.ResetGimmickEntryTurn();
  // Noted is the side whose turn it is, even if the character belongs to the other one. While a
  // side is noted, AddTurnAdditionalItem brings no new item.
  if (f_info.skill == GimmickSkill::OnceAgainMyTurn || f_info.skill == GimmickSkill::AddDropItem) {
    game.SetTeamWhereSpecialItemAppeared(game.GetPlayingTeam());
  }
  game.OnRecoveryItemGot(character, f_info);
}

void ItemGimmick::OnKilling() {
  // The phase was set as the animation began, so the object stays visible until it has played to
  // its end.
  if (!f_model->IsAnimatingByName(VANISH_ANIMATION)) Exit();
}

// Points

void PointItemGimmick::OnAwake() {
  // The base OnAwake is not called, so no guide is made; this is why the shared methods check
  // f_itemGimmickGuide for null.
  SetName("PointItemGimmick");
  DisableAppearanceSound();
}

void PointItemGimmick::ApplyItemEffect() {
  // With another skill nobody gets it and it stays where it is. Unlike other items, it is not
  // pushed away when no character is found.
  Character* character = f_info.skill == Define::GimmickSkill::PointGet ? GetItemGetCharacter() : nullptr;
  if (character == nullptr) return;
  Vanish();
  Playing().game->CollectPointItem(f_info, character->GetTeam());
}

}  // namespace Orvane
