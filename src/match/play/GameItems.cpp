// What items on the pitch do to those who pick them up.
#include "match/play/Game.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "match/gimmicks/GameFixedItemGimmick.h"
#include "match/gimmicks/GameItemGimmick.h"
#include "match/gimmicks/ItemGimmick.h"
#include "match/gimmicks/PenguinGuards.h"
#include "match/play/Character.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "player/GameSaveData.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

namespace Orvane {

using Define::GimmickSkill;

/// At once. Answers how much stronger than usual it was, if it has refreshed anybody, else -1.
float Game::GiveItemFast(int32_t itemID, Character* character, Team team) {
  const GimmickInfo* info = Data::GetGimmickInfo(itemID);
  if (info == nullptr) return -1;
  // Num marks a skill that has no count. The count goes up before the switch, so an own item that
  // then changes nothing, such as another turn after a goal, still counts as used.
  const Define::GameItem counted = ItemGimmick::ToGameItem(info->skill);
  if (team == WorkArea::GetMyTeam() && counted != Define::GameItem::Num) ++Work().gameSaveData->gameInfo.numUsedItems[counted];
  const float rate = character->GetItemEffectRate();
  switch (info->skill) {
    case GimmickSkill::RecoveryGP:
    case GimmickSkill::RecoveryTP: {
      bool accepted = false;
      // The |= hands the item to each member even after one has accepted it; a short-circuiting ||
      // would leave the rest without.
      for (const engine::Ref<Character>& member : GetCharacters(team)) accepted |= member->GiveItem(info, rate);
      return accepted ? rate : -1;
    }
    case GimmickSkill::RecoveryTTP:
    // This goes to the side as a whole and refreshes no single character, so the answer is -1
    // although the item was given.
    case GimmickSkill::FlickShotGageUp: GetTeamParam(team)->GiveTeamItem(info, rate); return -1;
    case GimmickSkill::OnceAgainMyTurn:
      // Tested before the turn is touched: once a goal has ended play for this side, neither the
      // continue count nor itemTurnContinue may change.
      if (IsTurnEndedByGoal(team)) return -1;
      GetPlayer(team)->AddTurnContinueCount(-1);
      Match().turn.itemTurnContinue = true;
      return -1;
    case GimmickSkill::AddPenguinGuard: GetPlayer(team)->AddPenguinGuardCount(); return -1;
    case GimmickSkill::AddDropItem:
      if (team == WorkArea::GetMyTeam()) f_gameFixedItemGimmick->AddGainCount(itemID);
      return -1;
    default: return -1;
  }
}

/// Nobody has another play in it.
bool Game::IsTurnEndedByGoal(Team team) const {
  // In PHASE_GOAL this holds for both sides, in the performance after it only for the side not
  // playing. With Left playing, Right then gets true and Left false, so Left can still gain
  // another turn.
  return GetPhase() == PHASE_GOAL || (GetPhase() == PHASE_GOAL_PERFORMANCE_PLAY && team != GetPlayingTeam());
}

int32_t Game::GetUsedItemCount(Define::GameItem gameItem) {
  // A null from At becomes -1, which keeps "no such count" apart from 0, "none used yet".
  const int32_t* count = Work().gameSaveData->gameInfo.numUsedItems.At(gameItem);
  return count == nullptr ? -1 : *count;
}
int32_t Game::GetUsedItemCount(int32_t gimmickID) {
  const GimmickInfo* info = Data::GetGimmickInfo(gimmickID);
  // Counts are kept by GameItem, not by gimmick: two gimmicks whose skills map to the same
  // GameItem give the same number.
  return info == nullptr || info->type != Define::GimmickType::Item ? -1 : GetUsedItemCount(ItemGimmick::ToGameItem(info->skill));
}

void Game::CollectPointItem(const GimmickInfo& item, Team team) {
  if (Work().gameInfo->formMatchInfo.type != Define::FormMatchType::ItemCollect) return;
  TeamPoints& points = Match().side(team).points;
  // The first parameter is the item's worth: at a score of 3, an item with 2 there makes 5.
  points.SetScore(points.score() + item.parameters[0]);
  UpdateContestsOfSides();  // who is behind may be stronger
}

/// Some have a skill for it.
void Game::EventHitPenguin() {
  // The skills run first, so the display refreshed after them shows points they may have changed.
  EachCharacter([](Character& character) { character.PlayEvent(GameEvent::HitPenguin); });
  Hud().OnAllPointsChanged(true);
}

void Game::ResetItemGimmickPosition(GimmickObject& itemGimmick) {
  if (itemGimmick.info().skill == GimmickSkill::AddDropItem) f_gameFixedItemGimmick->ResetItemGimmickPosition(itemGimmick);
  else f_gameItemGimmick->ResetItemGimmickPosition(itemGimmick);
}
void Game::ResetGimmickEntryTurn() { f_gameItemGimmick->ResetGimmickEntryTurn(); }
void Game::SetTeamWhereSpecialItemAppeared(Team team) { f_gameItemGimmick->teamWhereSpecialItemAppeared = team; }
GameGuardGimmick* Game::GetGuardGimmick() const { return f_gameGuardGimmick; }
GameItemGimmick* Game::GetItemGimmick() const { return f_gameItemGimmick; }
void Game::DeleteTurnAdditionalItemGimmick() { f_gameItemGimmick->DeleteTurnAdditionalItemGimmick(); }
GameFixedItemGimmick* Game::GetFixedItemGimmick() const { return f_gameFixedItemGimmick; }

}  // namespace Orvane
