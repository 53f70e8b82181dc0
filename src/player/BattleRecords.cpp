/*
 * Resets match records and merges one into another. Init and Add walk the tracked numbers in the
 * order of the class's field list, whose first is the ID, so a counter added to that list is reset
 * and summed without further code. Compare names its fields one by one and has to be extended by
 * hand.
 */
#include "player/BattleRecords.h"

namespace Orvane {

void TotalBattleRecordEntity::Init() {
  for (TrackedInt* number : NumbersOf(*this)) *number = 0;
  ResetDifferenceInfo();
}

void TotalBattleRecordEntity::Add(const TotalBattleRecordEntity& other) {
  const auto own = NumbersOf(*this);
  const auto added = NumbersOf(other);
  for (size_t i = 1; i < own.size(); ++i) *own[i] += *added[i];  // all but the ID
}

// A type from 0 to 3 takes one cell from each of the four categories; anything else, -1 as well as
// 7, sums all their cells.
int32_t TotalBattleRecordEntity::CountSpecialMoves(int32_t type) const {
  int32_t sum = 0;
  for (const auto* counts : {&numUsedSpecialMoves, &numUsedSpecialMovesOfIncarnation, &numUsedSpecialMovesOfSoul,
                             &numUsedSpecialMovesOfOverride})
    sum += type >= 0 && type < 4 ? int32_t{(*counts)[type]} : Sum(*counts);
  return sum;
}

void BestBattleRecordEntity::Init() {
  for (TrackedInt* number : NumbersOf(*this)) *number = 0;
  ResetDifferenceInfo();
}

void BestBattleRecordEntity::Compare(const BestBattleRecordEntity& other) {
  using Count = TrackedInt BestBattleRecordEntity::*;
  for (const Count count : {&BestBattleRecordEntity::numScores, &BestBattleRecordEntity::numShootChains,
                            &BestBattleRecordEntity::numPasses, &BestBattleRecordEntity::numPassCombos,
                            &BestBattleRecordEntity::numOverrides, &BestBattleRecordEntity::numShootBlacks,
                            &BestBattleRecordEntity::numUsedSpecialMoves})
    if (this->*count < other.*count) this->*count = other.*count;
  if (maxTotalPowers[0] < other.maxTotalPowers[0]) maxTotalPowers[0] = other.maxTotalPowers[0];
  // Power, user and move of this cell belong together, so a tie leaves all three as they were.
  if (maxTotalPowers[1] >= other.maxTotalPowers[1]) return;
  maxTotalPowers[1] = other.maxTotalPowers[1];
  maxTotalPowersCharacterIDs[1] = other.maxTotalPowersCharacterIDs[1];
  maxTotalPowersSpecialMoveIDs[1] = other.maxTotalPowersSpecialMoveIDs[1];
}

}  // namespace Orvane
