#pragma once

#include "framework/GameTypes.h"
#include "match/gimmicks/ItemLottery.h"

#include <array>
#include <vector>

namespace Orvane {

struct GameSnapshot;

/// Brings the items of a match onto the pitch, between two turns.
class GameItemGimmick final : public ItemLottery {
 public:
  GameItemGimmick();

  /// Without such a list no item ever appears.
  void Initialize(int32_t gimmickListID);
  void AddItem(GameHalf half, int32_t playCount);

  void NextTurn(GameTeam playingTeam);
  void ResetField() { teamWhereSpecialItemAppeared = GameTeam::None; }
  /// A new half.
  void Reset();
  void ResetGimmickEntryTurn();
  /// Takes those that give another turn off the pitch.
  void DeleteTurnAdditionalItemGimmick() const;

  /// When the next item comes, the turns since the last one, its point and its kind: both devices of a match go on from the same.
  std::array<int32_t, 4> GetEntryNumbers() const {
    return {f_nextGimmickEntryTurn, f_gimmickEntryElapsedTurn, f_lastGimmickEntryPoint, f_lastEntryGimmickID};
  }
  void SetEntryNumbers(const std::array<int32_t, 4>& numbers) {
    f_nextGimmickEntryTurn = numbers[0];
    f_gimmickEntryElapsedTurn = numbers[1];
    f_lastGimmickEntryPoint = numbers[2];
    f_lastEntryGimmickID = numbers[3];
  }

  void Store(GameSnapshot& snapshot) const;
  void Restore(const GameSnapshot& snapshot);

  /// The side that had the last one of those that come one at a time.
  GameTeam teamWhereSpecialItemAppeared = GameTeam::None;

 private:
  using IDs = std::vector<int32_t>;

  /// None appears where the last one did.
  void UpdateLottery() override;
  void AddTurnAdditionalItem(GameHalf half, int32_t playCount);
  void AddEveryTurnEntryItem();
  void AddRecoverItem();
  bool IsEntryRecoverItem();
  /// What managers add to the limit of each recover item; `all` is for every kind.
  IDs GetRecoverItemEntryLimit(int32_t& all) const;
  IDs GetLotteryRates() const;
  int32_t LotteryRecoverItemID();

  IDs f_recoverItemIDs, f_turnAdditionalItemIDs, f_everyTurnItemIDs;
  /// Recover items that have appeared in this half.
  IDs f_enteredIDs;
  int32_t f_gimmickEntryElapsedTurn = 0, f_nextGimmickEntryTurn = -1;
  int32_t f_lastEntryGimmickID = -1, f_lastGimmickEntryPoint = -1;
};

}  // namespace Orvane
