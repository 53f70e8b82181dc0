#pragma once

#include "framework/GameTypes.h"
#include "framework/Task.h"
#include "match/core/GridLottery.h"

#include <vector>

namespace Orvane {

class GimmickObject;
struct GameSnapshot;

/// Brings the items of a match onto the pitch, between two turns.
class GameItemGimmick final : public Task {
 public:
  GameItemGimmick();

  /// Without such a list no item ever appears.
  void Initialize(int32_t gimmickListID);
  bool IsLoading() const;
  /// Once all has loaded.
  void Setup();

  void AddItem(GameHalf half, int32_t playCount);
  /// To another cell.
  void ResetItemGimmickPosition(GimmickObject& itemGimmick);

  void NextTurn(GameTeam playingTeam);
  void ResetField() { teamWhereSpecialItemAppeared = GameTeam::None; }
  /// A new half.
  void Reset();
  void ResetGimmickEntryTurn();

  void Store(GameSnapshot& snapshot) const;
  void Restore(const GameSnapshot& snapshot);

  /// The side that had the last one of those that come one at a time.
  GameTeam teamWhereSpecialItemAppeared = GameTeam::None;

 private:
  using IDs = std::vector<int32_t>;

  void UpdateLottery();
  /// Into a drawn cell, which it answers; -1 when there is no room.
  int32_t Enter(int32_t gimmickID);
  void AddTurnAdditionalItem(GameHalf half, int32_t playCount);
  void AddEveryTurnEntryItem();
  void AddRecoverItem();
  bool IsEntryRecoverItem();
  /// What managers add to the limit of each recover item; `all` is for every kind.
  IDs GetRecoverItemEntryLimit(int32_t& all) const;
  IDs GetLotteryRates() const;
  int32_t LotteryRecoverItemID();

  GridLottery f_lottery;
  IDs f_recoverItemIDs, f_turnAdditionalItemIDs, f_everyTurnItemIDs;
  /// Recover items that have appeared in this half.
  IDs f_enteredIDs;
  int32_t f_gimmickEntryElapsedTurn = 0, f_nextGimmickEntryTurn = -1;
  int32_t f_lastEntryGimmickID = -1, f_lastGimmickEntryPoint = -1;
};

}  // namespace Orvane
