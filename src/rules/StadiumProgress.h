#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Orvane {
class StageEntity;
class TeamEntity;
class TeamParam;
struct StageInfo;
}

/// The stadiums and the player's way through them, without a screen.
namespace Orvane::StadiumProgress {

/// Seconds after a victory in which the next one counts for more.
constexpr int32_t BOOST_TIME = 300;
/// The longest chain that still does.
constexpr int32_t POWER_UP_MAX_RATE = 2;

/// One of the stadiums that can be seen now.
struct Info {
  std::shared_ptr<StageEntity> stageEntity;
  StageInfo* multiStageInfo = nullptr;
  /// The player's fans have just opened it.
  bool unlocked = false;
};

struct Listing {
  std::vector<Info> infoList;
  /// Those whose opening has still to be shown.
  std::vector<int32_t> unlockStageIDs;
};

enum class TeamError : int32_t { None = -1, ShortageMainTeam, Prohibition, ShortageTeamPower };

struct PowerRange {
  int32_t min = 0, max = 0;
};

/// In the order of the table. Whatever asks for nothing opens at once; the others wait for `Unlock`.
Listing CreateList();
/// Fans who have come since then may have opened more of them.
void FindUnlocked(Listing& list);
/// From now on it can be played, and so can the one whose place it takes.
void Unlock(const Info& info);

/// Ends a chain of victories whose time is over.
void UpdateBoost(StageEntity& stage);
/// What the next victory counts.
int32_t GetMagnification(const StageEntity& stage);
/// Seconds, below 1 when there is nothing to hurry for.
int32_t GetBoostTimeLeft(const StageEntity& stage);

/// Only the five on the pitch count there.
bool IsSoccerBattle(const StageInfo& stage);
/// The power that it is meant for; empty for any.
std::string GetPowerText(const StageInfo& stage);
int32_t CalcTeamPower(const StageInfo& stage, const TeamParam& team);
TeamError CheckTeam(const StageInfo& stage, const TeamEntity& team, int32_t teamPower);
/// How strong the opponents are whom a team of that power meets. Nobody when `max` is below `min`.
PowerRange GetMatchingRange(const StageInfo& stage, int32_t teamPower);

}  // namespace Orvane::StadiumProgress
