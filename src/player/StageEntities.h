#pragma once

#include "framework/DefineTypes.h"
#include "player/Entity.h"

#include <array>
#include <cstdint>
#include <memory>

namespace Orvane {

class GameInfo;
struct AreaInfo;
struct StageInfo;

// How far the player has come on the map, and the match that runs. Dates are Unix seconds, 0 is never.

class StageEntity final : public TrackedEntity<StageEntity> {
 public:
  StageEntity(int32_t ID, Define::DifficultyLevel difficultyLevel);
  /// Null for a stage that the player has not met.
  static std::shared_ptr<StageEntity> Find(int32_t ID, Define::DifficultyLevel difficultyLevel = Define::DifficultyLevel::Lv1);
  static std::shared_ptr<StageEntity> Find(const StageInfo& stage);
  TRACKED_FIELDS(f_ID, firstClearDate, releaseDate, unlockDate, numGetCharacters, clearAchievementDates,
                 clearSecretAchievementStageIDs, specialRewardID, specialRewardCount, specialRewardReceiveDate, numWins,
                 boostDate)

  int32_t ID() const { return f_ID; }
  void SetID(int32_t ID);
  StageInfo* info() const { return f_info; }
  AreaInfo* areaInfo() const { return f_areaInfo; }

  const Define::DifficultyLevel difficultyLevel;
  TrackedLong firstClearDate{this};
  /// From when on it can be reached, and be played.
  TrackedLong releaseDate{this}, unlockDate{this};
  TrackedInt numGetCharacters{this, {.min = 0, .max = 999}};
  std::array<TrackedLongArray<3>, 1> clearAchievementDates{TrackedLongArray<3>(this)};
  TrackedIntArray<2> clearSecretAchievementStageIDs{this};
  TrackedInt specialRewardID{this};
  TrackedInt specialRewardCount{this, {.min = 0, .max = 999999}};
  TrackedLong specialRewardReceiveDate{this};
  /// For the boost of stadium battles.
  TrackedInt numWins{this, {.min = 0, .max = 999999999}};
  TrackedLong boostDate{this};

 private:
  TrackedInt f_ID{this};
  StageInfo* f_info = nullptr;
  AreaInfo* f_areaInfo = nullptr;
};

class AreaEntity final : public TrackedEntity<AreaEntity> {
 public:
  explicit AreaEntity(int32_t ID);
  TRACKED_FIELDS(f_ID, releaseDate, createDate, clearDate)

  int32_t ID() const { return f_ID; }
  void SetID(int32_t ID);
  AreaInfo* info() const { return f_info; }

  TrackedLong releaseDate{this}, createDate{this}, clearDate{this};

 private:
  TrackedInt f_ID{this};
  AreaInfo* f_info = nullptr;
};

/// The challenges that are left today, by the item that is their ticket.
class TrainingGroundEntity final : public TrackedEntity<TrainingGroundEntity> {
 public:
  static constexpr int32_t UNLOCK_STAGE_ID_MAX = 4;

  explicit TrainingGroundEntity(int32_t ID);
  TRACKED_FIELDS(ID, freeChallenges, paidChallenges, firstWipePlayed, unlockStageIDs, lastChallengeDate, lastResetDate)

  int32_t remainingChallenges() const { return freeChallenges + paidChallenges; }

  TrackedInt ID;
  TrackedInt freeChallenges{this}, paidChallenges{this};
  TrackedBool firstWipePlayed{this};
  /// Unlocked for today; 0 is a free place.
  TrackedIntArray<UNLOCK_STAGE_ID_MAX> unlockStageIDs{this};
  TrackedLong lastChallengeDate{this}, lastResetDate{this};
};

/// The match that the server believes to run: it is resumed after an interruption.
class BattleEntity final : public TrackedEntity<BattleEntity> {
 public:
  TRACKED_FIELDS(gameID, stageID, stageDifficultyLevel, eventID, rankingPowerCorrectionType, startDate)

  std::unique_ptr<GameInfo> CreateGameInfo() const;

  /// -1: none.
  TrackedInt gameID{this, {.min = -1, .start = -1}};
  TrackedInt stageID{this, {.min = -1}};
  TrackedInt stageDifficultyLevel{this, {.min = +Define::DifficultyLevel::Lv1, .max = +Define::DifficultyLevel::Lv3}};
  /// The ranking event, -1 for other matches.
  TrackedInt eventID{this, {.min = -1}};
  TrackedInt rankingPowerCorrectionType{this};
  TrackedLong startDate{this};
};

}  // namespace Orvane
