#pragma once

#include "framework/DefineTypes.h"

#include <cstdint>
#include <string>

namespace Orvane {

class RankingEntity;
class TeamEntity;
struct RankingInfo;
struct StageInfo;

/// The rules of a league outside its matches: who may play, when its rivals come and go, and when points count more. No
/// screen is needed to ask.
namespace LeagueProgress {

/// Tickets for which a team plays at full power against the rivals.
inline constexpr int32_t FULLPOWER_TICKET_NUM = 3;

enum class PlayError { None, ShortageMainTeam, ProhibitionOver, ProhibitionUnder, ShortageTicket, BossBattleClosed };

/// Of the five on the pitch, with what the event adds to them.
int32_t CalcTeamPower(int32_t rankingID, const StageInfo& stage, int32_t teamNo);
/// `teamPower`: as `CalcTeamPower` has it.
PlayError CheckError(RankingEntity& ranking, const StageInfo& stage, const TeamEntity& team, int32_t teamPower);
/// None for `None`.
std::string GetErrorText(PlayError error);
/// Until there is one more ticket; "--:--" while none is coming.
std::string GetTicketTimeText(RankingEntity& ranking);

// The rivals. They come for five collected things, once a day for nothing, or for coins, and stay for a while. What a match
// has taken from them stays taken.
enum class BossCall { Collected, Free, Bought };

bool IsBossPresent(const RankingEntity& ranking);
/// Seconds; below 0 when they should have left.
int64_t GetBossTimeLeft(const RankingEntity& ranking);
bool HoldsCollections(RankingEntity& ranking);
/// By the game's calendar.
bool IsFreeCallUsed(const RankingEntity& ranking);
void OccurreBossBattle(RankingEntity& ranking, BossCall call, const StageInfo& bossStage, int64_t now);

/// Percent that are added to the points of a match begun then.
int32_t GetPointUpRate(const RankingInfo& info, int64_t unixTime);

}  // namespace LeagueProgress
}  // namespace Orvane
