#pragma once

#include "engine/EnumArray.h"
#include "masterdata/Rankings.h"
#include "player/Entity.h"
#include "player/StaminaRecovery.h"

#include <cstdint>
#include <memory>

namespace Orvane {

// Events in which players are ranked. Dates are Unix seconds, 0 is never.

/// The state of one event. Events may share money, stamina and collected items: then the event that owns the item holds
/// them, and with `parentRefer` that one is asked.
class RankingEntity final : public TrackedEntity<RankingEntity>,
                            public StaminaRecovery,
                            public std::enable_shared_from_this<RankingEntity> {
 public:
  enum class FlagType : int32_t {
    RankRewardSent, Empty_1, FirstMoviePlayed, FinishMoviePlayed, DefeatedAllMoviePlayed, BattleContinuing, ResultSaved
  };
  using MoneyType = RankingInfo::MoneyType;

  explicit RankingEntity(int32_t ID);
  TRACKED_FIELDS(f_ID, serverUniqueKey, monies, f_stamina, lastStaminaRecoveryDate, bossWonCount, bossCharacterGPs,
                 bossBattleOccurredDate, freeBossBattleOccurredDate, collections, flags, lastUpdatedScore)

  int32_t ID() const { return f_ID; }
  void SetID(int32_t ID);
  const RankingInfo* info() const { return f_info; }

  int32_t GetMoney(MoneyType moneyType, bool parentRefer);
  void SetMoney(MoneyType moneyType, int32_t money, bool parentRefer);
  void AddMoney(MoneyType moneyType, int32_t money, bool parentRefer);
  int32_t GetStamina(bool parentRefer) { return StaminaOwner(parentRefer)->stamina(); }
  void SetStamina(int32_t stamina, bool parentRefer);
  void AddStamina(int32_t stamina, bool parentRefer) { SetStamina(GetStamina(parentRefer) + stamina, parentRefer); }
  int64_t GetLastStaminaRecoveryDate(bool parentRefer) { return StaminaOwner(parentRefer)->lastStaminaRecoveryDate; }
  void SetLastStaminaRecoveryDate(int64_t date, bool parentRefer) { StaminaOwner(parentRefer)->lastStaminaRecoveryDate = date; }
  int32_t GetStaminaRecoveryRemaningTime(bool parentRefer) { return StaminaOwner(parentRefer)->staminaRecoveryRemaningTime; }
  int32_t GetCollection(int32_t index, bool parentRefer);
  void SetCollection(int32_t index, int32_t value, bool parentRefer);

  void EnableFlag(FlagType flagType) { flags.Set(+flagType, true); }
  void DisableFlag(FlagType flagType) { flags.Set(+flagType, false); }
  bool IsFlagEnabled(FlagType flagType) const { return flags.IsSet(+flagType); }

  /// Forgets the boss, the score and the flags.
  void Reset();
  void UpdateStaminaRecovery(int64_t unixTime) { StaminaOwner(true)->Recover(unixTime); }

  /// The server's number for the event, -1 while it is not known.
  TrackedInt serverUniqueKey{this, {.start = -1}};
  TrackedIntArray<+MoneyType::Num> monies{this, {.min = 0, .max = 999999999}};
  TrackedInt bossWonCount{this, {.min = 0, .max = 999}};
  /// What the boss team has left from one battle to the next.
  TrackedIntArray<Define::TEAM_MEMBER_NUM> bossCharacterGPs{this, {.min = 0}};
  TrackedLong bossBattleOccurredDate{this}, freeBossBattleOccurredDate{this};
  /// 1 for each collected item.
  TrackedIntArray<RankingInfo::COLLECTION_NUM> collections{this, {.min = 0, .max = 369999999}};
  TrackedFlags<2> flags{this};
  TrackedInt lastUpdatedScore{this, {.min = 0}};

 private:
  enum class Shared : int32_t { Money, Stamina, Collection, Num };

  std::shared_ptr<RankingEntity> Owner(Shared shared, int32_t itemID, bool parentRefer);
  std::shared_ptr<RankingEntity> StaminaOwner(bool parentRefer);

  TrackedInt f_ID{this};
  const RankingInfo* f_info = nullptr;
  engine::EnumArray<Shared, std::weak_ptr<RankingEntity>> f_owners;
};

/// What an event has brought in the end, and the matches played for it.
class RankingRecordEntity final : public TrackedEntity<RankingRecordEntity> {
 public:
  explicit RankingRecordEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, numFinalPoints, numAcquiredPoints, finalRank, numEventShopItemPurchases, maxConsecutiveWins,
                 numConsecutiveWins, numRandomMatchPlays, numRandomMatchWins, numBossBattlePlays, numBossBattleWins)

  void Reset() { numFinalPoints = numAcquiredPoints = finalRank = 0; }
  int32_t numRankingMatchPlayesTotal() const { return numRandomMatchPlays[0] + numRandomMatchPlays[1] + numRandomMatchPlays[2]; }
  int32_t numRandomMatchWinsTotal() const { return numRandomMatchWins[0] + numRandomMatchWins[1] + numRandomMatchWins[2]; }

  TrackedInt ID;
  /// Final points are the best match of a race; in a league, how its last season has ended.
  TrackedInt numFinalPoints{this, POINTS}, numAcquiredPoints{this, POINTS}, finalRank{this, POINTS};
  TrackedInt numEventShopItemPurchases{this, COUNT};
  TrackedInt maxConsecutiveWins{this, COUNT}, numConsecutiveWins{this, COUNT};
  /// Counted by `Define::RankingDifficultyLevel`.
  TrackedIntArray<3> numRandomMatchPlays{this, COUNT}, numRandomMatchWins{this, COUNT};
  TrackedInt numBossBattlePlays{this, COUNT}, numBossBattleWins{this, COUNT};

 private:
  static constexpr TrackedRange<int32_t> POINTS{.min = 0, .max = 999999999}, COUNT{.min = 0, .max = 9999};
};

class ScoreAttackEntity final : public TrackedEntity<ScoreAttackEntity> {
 public:
  enum class FlagType : int32_t { FirstMoviePlayed, FinishMoviePlayed };

  explicit ScoreAttackEntity(int32_t ID);
  TRACKED_FIELDS(f_ID, participatedRankingID, flags)

  int32_t ID() const { return f_ID; }
  void SetID(int32_t ID);
  const ScoreAttackInfo* info() const { return f_info; }
  void EnableFlag(FlagType flagType) { flags.Set(+flagType, true); }
  void DisableFlag(FlagType flagType) { flags.Set(+flagType, false); }
  bool IsFlagEnabled(FlagType flagType) const { return flags.IsSet(+flagType); }

  /// Which of its rankings, one for each difficulty, the player has joined; -1 for none.
  TrackedInt participatedRankingID{this, {.start = -1}};
  TrackedFlags<2> flags{this};

 private:
  TrackedInt f_ID{this};
  const ScoreAttackInfo* f_info = nullptr;
};

/// Whom the player cheers in a tournament.
class LeagueWatchEntity final : public TrackedEntity<LeagueWatchEntity> {
 public:
  static constexpr int32_t SUPPORT_PLAYER_NUM = 3;

  explicit LeagueWatchEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, supportPlayerIDs, supportRewardRecievedDates)

  TrackedInt ID;
  TrackedIntArray<SUPPORT_PLAYER_NUM> supportPlayerIDs{this, {.start = -1}};
  TrackedLongArray<2> supportRewardRecievedDates{this};
};

}  // namespace Orvane
