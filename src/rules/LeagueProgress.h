#pragma once

#include "engine/Ref.h"
#include "framework/DefineTypes.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Orvane {

class Ranking;
class RankingEntity;
class TeamEntity;
struct RankingInfo;
struct StageInfo;

namespace Network {
class ServerConnector;
}

/// The rules of a league outside its matches: who may play, when its rivals come and go, and when points count more. No
/// screen is needed to ask.
namespace LeagueProgress {

/// Tickets for which a team plays at full power against the rivals.
inline constexpr int32_t FULLPOWER_TICKET_NUM = 3;

enum class PlayError { None, ShortageMainTeam, ProhibitionOver, ProhibitionUnder, ShortageTicket, BossBattleClosed };

/// With what the event adds to its members.
int32_t CalcTeamPower(int32_t rankingID, const StageInfo& stage, int32_t teamNo, bool withBench = false);
/// Whose presence brings more points, in the order of the team.
std::vector<int32_t> FindBonusMembers(int32_t rankingID, const StageInfo& stage, int32_t teamNo);
/// `teamPower`: as `CalcTeamPower` has it.
PlayError CheckError(RankingEntity& ranking, const StageInfo& stage, const TeamEntity& team, int32_t teamPower);
/// The team alone. No bound holds where `maxPower` is below 1.
PlayError CheckTeam(const TeamEntity& team, int32_t teamPower, int32_t minPower, int32_t maxPower);
/// None for `None`. `ranking` tells when tickets come; `event` begins the names of its own texts.
std::string GetErrorText(PlayError error, RankingEntity* ranking, std::string_view event = "RANKING_BATTLE");
/// Begins the match that `gameInfo` tells of. What counts for its points is what holds now.
engine::Own<Network::ServerConnector> MakeGameStart(int32_t rankingID, int32_t teamNo, int32_t numTickets);
/// Where its coins are worth something: the numbers of events lead to their shops.
int32_t GetShopID(const RankingInfo& info);
/// Until there is one more ticket; "--:--" while none is coming.
std::string GetTicketTimeText(RankingEntity& ranking);

// The rivals. They come for five collected things, once a day for nothing, or for coins, and stay for a while. What a match
// has taken from them stays taken.
enum class BossCall { Collected, Free, Bought };

bool IsBossPresent(const RankingEntity& ranking);
/// Seconds; below 0 when they should have left.
int64_t GetBossTimeLeft(const RankingEntity& ranking);
/// What their clock shows: nobody stays longer than the league.
std::string GetBossTimeText(const Ranking& ranking);
bool HoldsCollections(RankingEntity& ranking);
/// There is one on each day of the game's calendar.
bool IsFreeCallUsed(const RankingEntity& ranking);
void OccurreBossBattle(RankingEntity& ranking, BossCall call, const StageInfo& bossStage, int64_t now);

/// Percent that are added to the points of a match begun then.
int32_t GetPointUpRate(const RankingInfo& info, int64_t unixTime);
/// Seconds for which they still are.
int64_t GetPointUpTimeLeft(const RankingInfo& info, int64_t unixTime);
/// Where they come from: one time of the event, or hours of the day, by their numbers.
bool IsPointUpDay(const RankingInfo& info, int64_t unixTime);
std::vector<int32_t> GetPointUpHours(const RankingInfo& info, int64_t unixTime);

}  // namespace LeagueProgress
}  // namespace Orvane
