/*
 * Decides between two turns which items come onto the pitch. Initialize sorts the IDs of a list
 * into three groups: those that give another turn, guards that may return every turn, and recover
 * items. AddItem serves the groups in that order; recover items have to pass a limit and a turn
 * count before one is drawn by weight. The draws use the random numbers of the match, so their
 * number and order are part of the result. Reset clears the history of the recover items, while
 * Store and Restore carry the turn counts and the items lying there.
 */
#include "match/gimmicks/GameItemGimmick.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "match/core/ItemKinds.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/ManagerEvent.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "player/GameSaveData.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace Orvane {

using Define::GimmickSkill;

namespace {

constexpr float ITEM_MARGIN_RANGE = 2;
constexpr int32_t ITEM_LIMIT = 3, ITEM_LIMIT_MAX = 7;
/// Shared out among the recover items.
constexpr int32_t LOTTERY_TOTAL_VALUE = 100;
/// It may come again before all others have come.
constexpr int32_t GUARD_ITEM_ID = 240010601;

constexpr GameTeam BOTH_SIDES[]{GameTeam::Left, GameTeam::Right};

// The ID must be one that Initialize let through, so that its info is known to exist.
int32_t ValueOf(const ManagerEvent::BySkill& values, int32_t gimmickID) {
  const int32_t* value = values.At(Data::GetGimmickInfo(gimmickID)->skill);
  return value == nullptr ? 0 : *value;
}
int32_t Sum(const auto& values) { return std::accumulate(values.begin(), values.end(), 0); }
bool Contains(const std::vector<int32_t>& values, int32_t value) { return std::ranges::count(values, value) != 0; }

int32_t CountItems(auto matches) {
  return static_cast<int32_t>(std::ranges::count_if(Match().gimmicks, [&](const GimmickState& gimmick) {
    return gimmick.ID != -1 && gimmick.type == Define::GimmickType::Item && matches(gimmick);
  }));
}

int32_t CountItemsOf(int32_t gimmickID) {
  return CountItems([=](const GimmickState& gimmick) { return gimmick.ID == gimmickID; });
}

int32_t CountTurnAdditionalItems() {
  return CountItems([](const GimmickState& gimmick) { return gimmick.skill == GimmickSkill::OnceAgainMyTurn; });
}

int32_t CountRecoverItems() {
  return CountItems([](const GimmickState& gimmick) {
    // Guards count here only while Initialize puts them among the recover items; as a group of
    // their own they take up none of the common limit.
    if (gimmick.skill == GimmickSkill::AddPenguinGuard) return !Playing().guardItemEveryTurnEntry;
    const ItemKind* kind = FindItemKind(gimmick.skill);
    return kind != nullptr && kind->isRecovery;
  });
}

}  // namespace

GameItemGimmick::GameItemGimmick() : ItemLottery({GridLottery::Area::WithoutGoals, {ITEM_MARGIN_RANGE, ITEM_MARGIN_RANGE}}) {}

// Loading

void GameItemGimmick::Initialize(int32_t gimmickListID) {
  const EntryGimmickListInfo* list = Data::GetEntryGimmickListInfo(gimmickListID);
  if (list == nullptr) return;
  for (const int32_t ID : list->gimmickIDs) {
    const GimmickInfo* info = Data::GetGimmickInfo(ID);
    if (info == nullptr || info->type != Define::GimmickType::Item) continue;
    // The flag picks the group once, here, and CountRecoverItems reads it again later, so it has
    // to be set before this and stay as it is.
    const bool everyTurn = Playing().guardItemEveryTurnEntry && info->skill == GimmickSkill::AddPenguinGuard;
    (info->skill == GimmickSkill::OnceAgainMyTurn ? f_turnAdditionalItemIDs : everyTurn ? f_everyTurnItemIDs : f_recoverItemIDs).push_back(ID);
    LoadItem(ID);
  }
}

// Between two turns

void GameItemGimmick::AddItem(GameHalf half, int32_t playCount) {
  // The steps share one random sequence and one pitch, so another order could give other items in
  // other places.
  AddTurnAdditionalItem(half, playCount);
  AddEveryTurnEntryItem();
  AddRecoverItem();
}

void GameItemGimmick::UpdateLottery() {
  ItemLottery::UpdateLottery();
  // Only recover items move this point on, but the other groups keep off it as well.
  f_lottery.Close(f_lastGimmickEntryPoint);
}

void GameItemGimmick::AddTurnAdditionalItem(GameHalf half, int32_t playCount) {
  // None comes while one lies there, nor while a side is still noted as having had the last. This
  // return skips the draw below, so both devices must agree on that side.
  if (teamWhereSpecialItemAppeared != GameTeam::None || CountTurnAdditionalItems() > 0) return;
  MatchState& match = Match();
  UpdateLottery();
  if (playCount > 0) {
    // Not in the half in which the ball lies.
    const float z = match.object(BALL_NO).position.z;
    const bool top = z > 0 || (z == 0 && half == GameHalf::First);
    // The middle row is closed in either case. If there were 7 rows of 5 cells, MIDDLE would be 3
    // * 5 = 15: cells 0 to 19 close for the top, 15 to 34 otherwise.
    constexpr int32_t MIDDLE = Grid::ROW_NUM / 2 * Grid::COLUMN_NUM;
    for (int32_t cell = top ? 0 : MIDDLE; cell < (top ? MIDDLE + Grid::COLUMN_NUM : Grid::CELL_NUM); ++cell)
      f_lottery.Close(cell);
  }
  // Drawn even where nothing can come of it: both players of a match over the network draw alike.
  const int32_t drawn = match.gimmickRandom.NextInt(std::numeric_limits<int32_t>::max(), 0);
  if (f_turnAdditionalItemIDs.empty()) return;
  const auto count = static_cast<int32_t>(f_turnAdditionalItemIDs.size());
  // The double remainder keeps the index in range even for a negative number: with 3 IDs, -1 gives
  // -1 + 3 = 2, and 7 gives 1 + 3 = 4, then 1.
  Enter(f_turnAdditionalItemIDs[static_cast<size_t>((drawn % count + count) % count)]);
}

void GameItemGimmick::DeleteTurnAdditionalItemGimmick() const {
  for (const engine::Ref<GimmickObject>& gimmick : Playing().gimmick->GetGimmickObjects()) {
    // One that has gone is only playing out its end and is left to finish.
    if (gimmick != nullptr && !gimmick->HasGone() &&
        std::ranges::find(f_turnAdditionalItemIDs, gimmick->GetID()) != f_turnAdditionalItemIDs.end())
      gimmick->Exit();
  }
}

void GameItemGimmick::AddEveryTurnEntryItem() {
  for (const int32_t ID : f_everyTurnItemIDs) {
    if (CountItemsOf(ID) > 0) continue;
    UpdateLottery();
    Enter(ID);
  }
}

void GameItemGimmick::AddRecoverItem() {
  if (!IsEntryRecoverItem()) return;
  UpdateLottery();
  const int32_t ID = LotteryRecoverItemID();
  const int32_t cell = Enter(ID);
  // Without a free cell the last item, its point and the turn counts stay as they were.
  if (cell == -1) return;
  f_lastEntryGimmickID = ID;
  f_lastGimmickEntryPoint = cell;
  f_gimmickEntryElapsedTurn = f_nextGimmickEntryTurn = 0;
}

bool GameItemGimmick::IsEntryRecoverItem() {
  if (f_recoverItemIDs.empty()) return false;
  int32_t all = 0;
  const int32_t extra = Sum(GetRecoverItemEntryLimit(all));
  // The common limit of 3 grows by what managers add, up to 7. With 1 for every kind and 2 for
  // single kinds it is 6; with 1 and 5 it would be 9 and is cut to 7.
  if (CountRecoverItems() >= std::min(all + extra + ITEM_LIMIT, ITEM_LIMIT_MAX)) return false;
  if (f_nextGimmickEntryTurn == -1) f_nextGimmickEntryTurn = 0;
  if (f_gimmickEntryElapsedTurn >= f_nextGimmickEntryTurn) return true;
  // Not due yet: this turn is counted, and the rate of either side still gives a chance. The
  // search stops at the first success, so the right side draws only when the left has failed, and
  // a rate below 1 draws nothing.
  ++f_gimmickEntryElapsedTurn;
  return std::ranges::any_of(BOTH_SIDES, [](GameTeam team) {
    const int32_t rate = ManagerEvent::GetItemEntryRate(team);
    return rate >= 1 && rate >= Match().gimmickRandom.NextInt(100, 0);
  });
}

GameItemGimmick::IDs GameItemGimmick::GetRecoverItemEntryLimit(int32_t& all) const {
  ManagerEvent::BySkill counts{};
  all = 0;
  for (const GameTeam team : BOTH_SIDES) all += ManagerEvent::GetItemEntryCountUp(team, counts);
  IDs limits(f_recoverItemIDs.size());
  // Goes by skill, so two IDs of one skill each get the full value. Without any bonus the limits
  // stay 0.
  if (Sum(counts) > 0) std::ranges::transform(f_recoverItemIDs, limits.begin(), [&](int32_t ID) { return ValueOf(counts, ID); });
  return limits;
}

GameItemGimmick::IDs GameItemGimmick::GetLotteryRates() const {
  const auto count = static_cast<int32_t>(f_recoverItemIDs.size());
  IDs rates(f_recoverItemIDs.size(), LOTTERY_TOTAL_VALUE / count);
  // The remainder goes to the last kind: 3 kinds get 33, 33 and 34. The list must not be empty,
  // which IsEntryRecoverItem sees to.
  rates.back() += LOTTERY_TOTAL_VALUE % count;
  ManagerEvent::BySkill bonus{};
  for (const GameTeam team : BOTH_SIDES) ManagerEvent::GetItemLotteryRate(team, bonus);
  if (Sum(bonus) <= 0) return rates;
  // Bonuses come on top, so the sum may exceed 100; the draw goes by the actual sum.
  for (size_t i = 0; i < rates.size(); ++i) rates[i] += ValueOf(bonus, f_recoverItemIDs[i]);
  return rates;
}

/// In each half all appear once before any comes again; after that, only the last one is held back.
int32_t GameItemGimmick::LotteryRecoverItemID() {
  XorShift& random = Match().gimmickRandom;
  const size_t count = f_recoverItemIDs.size();
  const bool allEntered = f_enteredIDs.size() >= count;
  IDs rates = GetLotteryRates();
  for (size_t i = 0; i < count; ++i) {
    const int32_t ID = f_recoverItemIDs[i];
    const bool last = ID == f_lastEntryGimmickID;
    // With rates of 33, 33 and 34 and the first two kinds already seen, 0, 0 and 34 remain. In
    // this first round the guard item is exempt unless it was the last to come.
    if (allEntered ? last : Contains(f_enteredIDs, ID) && (last || ID != GUARD_ITEM_ID)) rates[i] = 0;
  }
  // Beyond the common limit, places are kept for the kinds that a manager favours.
  int32_t all = 0;
  const IDs extra = GetRecoverItemEntryLimit(all);
  const int32_t onPitch = CountRecoverItems();
  // A random direction keeps the favoured kind that stands first in the list from winning the kept
  // place each time.
  const bool forward = random.NextInt(100, 0) > 49;
  for (size_t visited = 0; visited < count; ++visited) {
    const size_t i = forward ? visited : count - 1 - visited;
    if (extra[i] < 1) continue;
    // A favoured kind that was held back above gets an even share again.
    if (rates[i] == 0) rates[i] = LOTTERY_TOTAL_VALUE / static_cast<int32_t>(count);
    // From 3 on the pitch, the first favoured kind found with fewer than its extra number takes
    // the whole draw. With an extra of 1 for the second kind and none of it lying there, 33, 33
    // and 34 become 0, 100 and 0.
    if (onPitch < ITEM_LIMIT || CountItemsOf(f_recoverItemIDs[i]) >= extra[i]) continue;
    std::ranges::fill(rates, 0);
    rates[i] = LOTTERY_TOTAL_VALUE;
    break;
  }
  // Drawn from 1 up, so kinds with a rate of 0 are passed over. With 33, 33 and 34, a draw of 50
  // goes past 33 and stops at 66, the second kind.
  const int32_t drawn = random.NextInt(Sum(rates), 1);
  size_t chosen = 0;
  for (int32_t sum = rates[0]; sum < drawn; sum += rates[++chosen]) {}
  const int32_t ID = f_recoverItemIDs[chosen];
  if (!allEntered && !Contains(f_enteredIDs, ID)) f_enteredIDs.push_back(ID);
  return ID;
}

// Turns and halves

void GameItemGimmick::NextTurn(GameTeam playingTeam) {
  // The note outlives the item: a side that had one gets no other until the turn has passed on and
  // none is left lying.
  if (playingTeam != teamWhereSpecialItemAppeared && CountTurnAdditionalItems() == 0)
    teamWhereSpecialItemAppeared = GameTeam::None;
}

void GameItemGimmick::Reset() {
  f_enteredIDs.clear();
  f_lastEntryGimmickID = f_lastGimmickEntryPoint = -1;
  ResetGimmickEntryTurn();
}

void GameItemGimmick::ResetGimmickEntryTurn() {
  f_gimmickEntryElapsedTurn = 0;
  // Stands for no turn set: IsEntryRecoverItem makes it 0, and with 0 turns elapsed an item is due
  // at once.
  f_nextGimmickEntryTurn = -1;
}

// Interrupted matches

void GameItemGimmick::Store(GameSnapshot& snapshot) const {
  GameSnapshot::GameInfo& info = snapshot.gameInfo;
  info.nextItemEntryTurn = f_nextGimmickEntryTurn;
  info.itemEntryElapsedTurn = f_gimmickEntryElapsedTurn;
  info.lastItemEnteredGridNo = f_lastGimmickEntryPoint;
  info.lastEntryGimmickID = f_lastEntryGimmickID;
  info.teamWhereSpecialItemAppeared = teamWhereSpecialItemAppeared;
  // Just this one type: fixed and point items go to a list of their own through
  // GameFixedItemGimmick.
  Playing().gimmick->Store(snapshot.recoveryItemInfos, {Define::GimmickType::Item});
}

void GameItemGimmick::Restore(const GameSnapshot& snapshot) {
  const GameSnapshot::GameInfo& info = snapshot.gameInfo;
  f_nextGimmickEntryTurn = info.nextItemEntryTurn;
  f_gimmickEntryElapsedTurn = info.itemEntryElapsedTurn;
  f_lastGimmickEntryPoint = info.lastItemEnteredGridNo;
  f_lastEntryGimmickID = info.lastEntryGimmickID;
  teamWhereSpecialItemAppeared = info.teamWhereSpecialItemAppeared;
  Playing().gimmick->Restore(snapshot.recoveryItemInfos);
}

}  // namespace Orvane
