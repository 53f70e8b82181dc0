#pragma once

#include "player/Entity.h"

#include <cstdint>

namespace Orvane {

// What the player's own team has done in matches: by ranking event, by stage, and for story and friend matches each as one.

class TotalBattleRecordEntity final : public TrackedEntity<TotalBattleRecordEntity> {
 public:
  explicit TotalBattleRecordEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, numMatchWins, numMatchLoses, numMatchDraws, numMatchRetires, numSoccerBattleWins, numSoccerBattleLoses,
                 numSoccerBattleDraws, numSoccerBattleRetires, numUsedSpecialMoves, numUsedSpecialMovesOfIncarnation,
                 numUsedSpecialMovesOfSoul, numUsedSpecialMovesOfOverride, numUsedTactics, numShootBlacks, numShootChains,
                 numPasses, numPassCombos, numScores, numUsedRecoveryItems, numSendStamps)

  /// Starts from nothing and counts as saved.
  void Init();
  void CopyTo(TotalBattleRecordEntity& other) const { CopyNumbers(*this, other); }
  void Add(const TotalBattleRecordEntity& other);

  int32_t numMatches() const { return numMatchWins + numMatchLoses + numMatchDraws; }
  int32_t numSoccerBattles() const { return numSoccerBattleWins + numSoccerBattleLoses + numSoccerBattleDraws; }
  int32_t numGamePlays() const { return numMatches() + numSoccerBattles(); }
  int32_t numWins() const { return numMatchWins + numSoccerBattleWins; }
  int32_t numLoses() const { return numMatchLoses + numSoccerBattleLoses; }
  int32_t numDraws() const { return numMatchDraws + numSoccerBattleDraws; }
  int32_t numUsedSpecialMovesTotal() const { return Sum(numUsedSpecialMoves); }
  int32_t numUsedSpecialMovesOfIncarnationTotal() const { return Sum(numUsedSpecialMovesOfIncarnation); }
  int32_t numUsedSpecialMovesOfSoulTotal() const { return Sum(numUsedSpecialMovesOfSoul); }
  int32_t numUsedSpecialMovesOfOverrideTotal() const { return Sum(numUsedSpecialMovesOfOverride); }
  /// Of any category, as a player counts them; of one type, or with -1 of all.
  int32_t CountSpecialMoves(int32_t type = -1) const;
  int32_t numUsedRecoveryItemsTotal() const { return Sum(numUsedRecoveryItems); }
  /// Without own goals.
  int32_t numScoresTotal() const { return Sum(numScores) - numScores[2]; }

  TrackedInt ID;
  TrackedInt numMatchWins{this, COUNT}, numMatchLoses{this, COUNT}, numMatchDraws{this, COUNT}, numMatchRetires{this, COUNT};
  TrackedInt numSoccerBattleWins{this, COUNT}, numSoccerBattleLoses{this, COUNT}, numSoccerBattleDraws{this, COUNT},
      numSoccerBattleRetires{this, COUNT};
  /// Counted by `Define::SpecialMoveType`, for each category.
  TrackedIntArray<4> numUsedSpecialMoves{this, COUNT}, numUsedSpecialMovesOfIncarnation{this, COUNT},
      numUsedSpecialMovesOfSoul{this, COUNT}, numUsedSpecialMovesOfOverride{this, COUNT};
  TrackedInt numUsedTactics{this, COUNT};
  /// Special moves used to block a shot, to drive one on, and after a pass.
  TrackedInt numShootBlacks{this, COUNT}, numShootChains{this, COUNT};
  TrackedInt numPasses{this, COUNT}, numPassCombos{this, COUNT};
  /// Counted by `Define::GoalType`.
  TrackedIntArray<4> numScores{this, COUNT};
  /// Counted by `Define::GameItem`.
  TrackedIntArray<8> numUsedRecoveryItems{this, COUNT};
  TrackedInt numSendStamps{this, COUNT};

 private:
  static constexpr TrackedRange<int32_t> COUNT{.min = 0, .max = 99999};
  template <size_t N>
  static int32_t Sum(const TrackedIntArray<N>& counts) {
    int32_t sum = 0;
    for (const int32_t count : counts) sum += count;
    return sum;
  }
};

/// The most that one match has brought.
class BestBattleRecordEntity final : public TrackedEntity<BestBattleRecordEntity> {
 public:
  explicit BestBattleRecordEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, numScores, numShootChains, numPasses, numPassCombos, numOverrides, numShootBlacks, maxTotalPowers,
                 maxTotalPowersCharacterIDs, maxTotalPowersSpecialMoveIDs, numUsedSpecialMoves)

  /// Starts from nothing and counts as saved.
  void Init();
  void CopyTo(BestBattleRecordEntity& other) const { CopyNumbers(*this, other); }
  /// Keeps the better of both.
  void Compare(const BestBattleRecordEntity& other);

  TrackedInt ID;
  TrackedInt numScores{this, COUNT}, numShootChains{this, COUNT}, numPasses{this, COUNT}, numPassCombos{this, COUNT},
      numOverrides{this, COUNT}, numShootBlacks{this, COUNT};
  /// The strongest special move of all, and the strongest that did not drive a shot on: with its user and itself.
  TrackedIntArray<2> maxTotalPowers{this, {.min = 0, .max = 99999}};
  TrackedIntArray<2> maxTotalPowersCharacterIDs{this}, maxTotalPowersSpecialMoveIDs{this};
  TrackedInt numUsedSpecialMoves{this, COUNT};

 private:
  static constexpr TrackedRange<int32_t> COUNT{.min = 0, .max = 999};
};

}  // namespace Orvane
