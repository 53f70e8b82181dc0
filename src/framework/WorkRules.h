#pragma once

#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace Orvane {

class CharacterEntity;
struct AreaInfo;
struct SeriesInfo;

/// The questions that many screens and the match ask through the work area. Their answers need the master data and what the
/// player owns, so they stand in `rules/`.
class WorkRules {
 public:
  // Sides.
  static GameTeam GetMyTeam();
  static GameTeam GetEnemyTeam() { return ToReverse(GetMyTeam()); }
  /// `None` turns into the left side.
  static GameTeam ToReverse(GameTeam team) { return team == GameTeam::Left ? GameTeam::Right : GameTeam::Left; }
  static Define::Direction ReverseDirection(Define::Direction direction);
  /// The player's side stands on the left.
  static Define::TeamMenuDirection ToTeamMenuDirection(GameTeam team);

  // Changes of players.
  static bool WasBenchCharacter(int32_t characterID, GameTeam team);
  /// Who has made room for the substitute, or -1.
  static int32_t GetExchangedCharacter(int32_t oldBenchCharacterID, int32_t changeIndex, GameTeam team);

  // The player's teams.
  using CharacterEntityList = std::vector<std::shared_ptr<CharacterEntity>>;
  static void SelectTeam(int32_t teamNo);
  static bool ExistsCharacterInTeams(int32_t characterID);
  static void AddTeamCharacterEntityToList(CharacterEntityList& teamCharacterEntityList,
                                           std::span<const int32_t> removeCharacterIDList, int32_t teamNo);
  static void AddDefaultCharacterEntityToList(CharacterEntityList& teamCharacterEntityList,
                                              std::span<const int32_t> removeCharacterIDList, bool hasCharacter);
  static int32_t GetTotalFanNum();

  // Who plays, and how fast.
  static void SetGamePlayMode(GamePlayMode playMode);
  /// The next one: off, by itself, and if allowed at double speed.
  static void ChangePlayMode(bool doublePlayEnabled);

  // The map. Each story line remembers its difficulty.
  static bool IsDifficultyReleaseConditionStage(int32_t stageID);
  static bool CanPlayHardMode(int32_t stageID);
  static void CheckStadiumUnlock();
  static void SetDifficultyLevel(int32_t stageID, Define::DifficultyLevel difficultyLevel);
  static void SetDifficultyLevel(Define::Series series, Define::DifficultyLevel difficultyLevel);
  static Define::DifficultyLevel GetDifficultyLevel(int32_t stageID);
  static Define::DifficultyLevel GetDifficultyLevel(Define::Series series);
  /// `None` stands for all levels.
  static Define::MapProgress GetAreaProgress(const AreaInfo& areaInfo, Define::DifficultyLevel difficulty);
  static Define::MapProgress GetSeriesProgress(const SeriesInfo& seriesInfo, Define::DifficultyLevel difficulty);
  static bool IsSeriesPlayed(const SeriesInfo* seriesInfo);
  static bool IsSeriesPlaying(const SeriesInfo* seriesInfo);
  /// Every stage that counts has given a character.
  static bool IsSeriesCharacterCompleted(const SeriesInfo* seriesInfo, Define::DifficultyLevel difficultyLevel);

  // Events.
  static bool IsEventOpening(int32_t eventID);
  static Define::EventType GetEventType(int32_t eventID);
  static std::string_view GetEventTypeSortImageName(Define::EventTypeSort eventTypeSort);
  /// Now, when `unixTime` is 0. Without dates always.
  static bool CanUse(int64_t unixTime, int64_t openDate, int64_t closeDate);

  // Items.
  static int32_t GetMaxItem(int32_t itemID);
  static bool IsDioramaItem(int32_t itemID);
  static bool IsHomeBgItem(int32_t itemID);
  static bool IsManager(int32_t itemID);
  static bool IsItemOnlyHaveOne(int32_t itemID) { return IsDioramaItem(itemID) || IsHomeBgItem(itemID); }
  static bool IsEventCoin(int32_t itemID) { return itemID >= 360000000 && itemID <= 369999999; }
  static int32_t GetPlayableCountOfChanceGame();
  /// How many items of the settings the player has not been shown.
  static int32_t GetAddedItemsOfConfig();
};

}  // namespace Orvane
