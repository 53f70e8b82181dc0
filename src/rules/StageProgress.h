#pragma once

#include "framework/DefineTypes.h"
#include "masterdata/Record.h"

#include <deque>

namespace Orvane {

struct AreaInfo;
struct StageInfo;

/// How far the player has come in an area of the map, and which stage comes next. No screen is needed to ask.
namespace StageProgress {

using Difficulty = Define::DifficultyLevel;

/// None when the area has no stage of the difficulty.
const RecordList<StageInfo>& GetStages(const AreaInfo& area, Difficulty difficulty = Difficulty::Lv1);
/// The stage at the first difficulty; null for none of this area.
StageInfo* FindStage(const AreaInfo& area, int32_t stageID);
// A stage is released by the one before it, and unlocked by what it asks for besides.
bool IsReleased(const StageInfo& stage);
bool IsUnlocked(const StageInfo& stage);
bool IsCleared(const StageInfo& stage);
/// Stages that are played, not passed through.
bool IsPlayed(const StageInfo& stage);
/// A secret that the player has not come upon yet. Nobody misses it: without it an area is won all the same.
bool IsToFind(const StageInfo& stage);
/// Character events, which tell their stories beside the main one.
bool IsEventSeries(Define::Series series);
/// All its stages are open from the start.
bool IsFullyOpen(const AreaInfo& area);
/// The first match is won, and no story has begun: nothing on the map of the first steps leads there.
bool IsStoryNext();
/// A match of a story beyond the first steps is won. Whoever has only looked at its map is still a beginner.
bool IsAnyStoryWon();
/// The map tells what else opens with the first victory there.
void AnnounceUnlocks(const StageInfo& stage);
/// Until the map has told of this first victory, it does so at the next visit, even after a new start. Events know by
/// themselves which stories were heard.
void RememberUntold(const StageInfo& stage);
void RememberUntoldWay(int32_t wayID, const StageInfo& from);
void ForgetUntold(const AreaInfo& area);
/// Remembers the stories of an event: they are not told again.
void RememberStories(const std::deque<int32_t>& scriptIDs);

/// A stage of the area is open, and was won at a harder difficulty only.
bool IsOnlyWonHarder(const AreaInfo& area);
/// An earlier stage of the area was left open and won at a harder difficulty instead: then this one is not offered again.
bool CleaerdDifficulyLevel(const StageInfo& selectedStageInfo);
/// Where the map points; -1 for an area without stages.
int32_t GetLatestStageID(const AreaInfo& area, Difficulty difficulty);
/// Finds a stage by its number on the board; -1 for none.
int32_t GetStageID(const AreaInfo& area, int32_t number);
/// An earlier area of the first series in which a stage is open and won at a harder difficulty only: the map goes back there.
AreaInfo* FindEarlierArea(const AreaInfo& area);

struct Entry {
  /// A character on trial came along.
  bool characterAdded = false;
  /// A released stage waits to be unlocked.
  bool unlockWaits = false;
};
/// The player enters the area: whatever is missing of its progress is made up for, the first stages open, and the selected
/// stage is one of this area.
Entry Enter(const AreaInfo& area);

}  // namespace StageProgress
}  // namespace Orvane
