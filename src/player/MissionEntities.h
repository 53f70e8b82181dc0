#pragma once

#include "player/Entity.h"

#include <array>
#include <cstdint>
#include <utility>

namespace Orvane {

// Missions, and what is counted for them. Dates are Unix seconds, 0 is never.

/// Its goal is met; its reward was taken.
struct MissionProgress {
  explicit MissionProgress(Entity* parentEntity) : achieved(parentEntity), clearDate(parentEntity) {}
  TRACKED_FIELDS(achieved, clearDate)

  TrackedBool achieved;
  TrackedLong clearDate;
};

/// Several missions that belong together.
template <size_t N>
class MissionSheet {
 public:
  explicit MissionSheet(Entity* parentEntity) : MissionSheet(parentEntity, std::make_index_sequence<N>()) {}

  MissionProgress& operator[](size_t index) { return f_missions.at(index); }
  const MissionProgress& operator[](size_t index) const { return f_missions.at(index); }
  static constexpr size_t size() { return N; }
  auto begin() { return f_missions.begin(); }
  auto begin() const { return f_missions.begin(); }
  auto end() { return f_missions.end(); }
  auto end() const { return f_missions.end(); }

 private:
  template <size_t... index>
  MissionSheet(Entity* parentEntity, std::index_sequence<index...>)
      : f_missions{((void)index, MissionProgress(parentEntity))...} {}

  std::array<MissionProgress, N> f_missions;
};

class MissionEntity : public TrackedEntity<MissionEntity>, public MissionProgress {
 public:
  explicit MissionEntity(int32_t ID) : MissionProgress(this), ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, achieved, clearDate)

  TrackedInt ID;
};

class NormalMissionEntity final : public MissionEntity {
 public:
  using MissionEntity::MissionEntity;
};

/// Owning a character fills a page of the book.
class CharacterBookMissionEntity final : public MissionEntity {
 public:
  using MissionEntity::MissionEntity;
};

class EventMissionEntity final : public TrackedEntity<EventMissionEntity>, public MissionProgress {
 public:
  explicit EventMissionEntity(int32_t ID) : MissionProgress(this), ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, achieved, clearDate, createDate)

  TrackedInt ID;
  TrackedLong createDate{this};
};

/// One for each day, whose ID is yyyyMMdd.
class DailyMissionEntity final : public TrackedEntity<DailyMissionEntity> {
 public:
  using Mission = MissionProgress;

  explicit DailyMissionEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, createDate, missions)

  TrackedInt ID;
  TrackedLong createDate{this};
  MissionSheet<10> missions{this};
};

class MissionSheetEntity : public TrackedEntity<MissionSheetEntity> {
 public:
  using Mission = MissionProgress;

  explicit MissionSheetEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, completedDate, missions)

  TrackedInt ID;
  TrackedLong completedDate{this};
  MissionSheet<9> missions{this};
};

class BeginnersGuideEntity final : public MissionSheetEntity {
 public:
  using MissionSheetEntity::MissionSheetEntity;
};

class EventCardMissionEntity final : public MissionSheetEntity {
 public:
  using MissionSheetEntity::MissionSheetEntity;
};

/// What was done on one day, by yyyyMMdd.
class DailyMissionRecordEntity final : public TrackedEntity<DailyMissionRecordEntity> {
 public:
  explicit DailyMissionRecordEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, numScores, numUsedSpecialMoves, numUsedTactics, numWins, numWinsOfDailyStage, numStadiumBattles,
                 numTrainingGroundBattles, numShopPurchases, numBallPresents, numChanceGamePlays)

  void Init();
  void CopyTo(DailyMissionRecordEntity& other) const;

  TrackedInt ID;
  TrackedInt numScores{this, COUNT};
  TrackedInt numUsedSpecialMoves{this, COUNT};
  TrackedInt numUsedTactics{this, COUNT};
  TrackedInt numWins{this, COUNT};
  TrackedInt numWinsOfDailyStage{this, COUNT};
  TrackedInt numStadiumBattles{this, COUNT};
  TrackedInt numTrainingGroundBattles{this, COUNT};
  TrackedInt numShopPurchases{this, COUNT};
  TrackedInt numBallPresents{this, COUNT};
  TrackedInt numChanceGamePlays{this, COUNT};

 private:
  static constexpr TrackedRange<int32_t> COUNT{.min = 0, .max = 999};
};

class CountEntity : public TrackedEntity<CountEntity> {
 public:
  explicit CountEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, count)

  TrackedInt ID;
  TrackedInt count{this, {.min = 0, .max = 99999}};
};

class CountUpRecordEntity final : public CountEntity {
 public:
  using CountEntity::CountEntity;
};

/// Counts within an event.
class LimitedTimeRecordEntity final : public CountEntity {
 public:
  using CountEntity::CountEntity;
};

/// What has happened at least once, by category of missions.
class OneTimeRecordEntity final : public TrackedEntity<OneTimeRecordEntity> {
 public:
  explicit OneTimeRecordEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, flags)

  void SetFlag(int32_t flag) { flags.Set(flag, true); }
  void ResetFlag(int32_t flag) { flags.Set(flag, false); }
  bool IsFlagSet(int32_t flag) const { return flags.IsSet(flag); }

  TrackedInt ID;
  TrackedFlags<32> flags{this};
};

/// The player's place on a ladder: trophies decide the class, and whom the player meets.
class TrophyEntity final : public TrackedEntity<TrophyEntity> {
 public:
  static constexpr int32_t STADIUM_COMMON_ID = 0;
  /// The opponent's class, seen from the player's.
  enum class OpponentDifferenceStatus : int32_t { MoreRankLower, OneRankLower, Same, OneRankHigher, MoreRankHigher };

  explicit TrophyEntity(int32_t ID) : ID(this, {.min = 0, .start = ID}) {}
  TRACKED_FIELDS(ID, num, numLastWonTrophies, numConsecutiveLosses)

  int32_t GetClassNumber() const;
  int32_t GetMatchingSearchNumber() const;
  /// Any count of the classes that are searched together.
  int32_t GetTrophiesInMatchingSearchRange() const;
  /// After three losses in a row within one class, weaker opponents may be searched.
  bool CanTeamPowerGroupDown() const;
  OpponentDifferenceStatus GetOpponentDifferenceStatus(int32_t numOpponentTrophies) const;
  /// Whether the next loss or win changes the class.
  bool CheckNextClassDown() const;
  bool CheckNextClassUp() const;

  TrackedInt ID;
  TrackedInt num{this, {.min = TROPHY_MIN, .max = TROPHY_MAX, .start = TROPHY_MIN}};
  /// Held at the last win.
  TrackedInt numLastWonTrophies{this, {.min = TROPHY_MIN, .max = TROPHY_MAX, .start = TROPHY_MIN}};
  TrackedInt numConsecutiveLosses{this, {.min = 0}};

 private:
  static constexpr int32_t TROPHY_MIN = 50, TROPHY_MAX = 6999;
};

}  // namespace Orvane
