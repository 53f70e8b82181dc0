/*
 * Works out a league's state from the event's data, the player's ranking entity and the clock.
 * Team power is measured while the event's effects are switched on for that team; CheckError takes
 * the resulting number and returns the first obstacle it meets. MakeGameStart stores the start
 * time, boost rate and boost items before it builds the request. The rivals hang on one timestamp,
 * which OccurreBossBattle sets and the time functions count from. The point functions take the
 * time as a parameter, so the same moment must be passed to those whose answers belong together.
 */
#include "rules/LeagueProgress.h"

#include "backend/requests/GameStart.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "player/ItemEntities.h"
#include "player/Ranking.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"

#include <algorithm>

namespace Orvane::LeagueProgress {

namespace {
/// A team of the player's with what the event adds to its members there.
class TeamInEvent {
 public:
  // The effects last exactly as long as this object: the destructor switches them off again, also
  // when an exception leaves the scope. It cannot be copied, as each copy's end would switch them
  // off once more.
  TeamInEvent(int32_t rankingID, const StageInfo& stage, int32_t teamNo) : param(teamNo) {
    param.EnableSpecialSkill(rankingID, &stage, true);
  }
  ~TeamInEvent() { param.DisableSpecialSkill(); }
  TeamInEvent(const TeamInEvent&) = delete;
  TeamInEvent& operator=(const TeamInEvent&) = delete;

  TeamParam param;
};
}  // namespace

int32_t CalcTeamPower(int32_t rankingID, const StageInfo& stage, int32_t teamNo, bool withBench) {
  // The temporary lives until the end of the return statement, so the power is calculated before
  // the effects go.
  return TeamInEvent(rankingID, stage, teamNo)
      .param.CalcTeamPower(withBench ? TeamParam::MemberCategory::All : TeamParam::MemberCategory::Main, true);
}

std::vector<int32_t> FindBonusMembers(int32_t rankingID, const StageInfo& stage, int32_t teamNo) {
  const TeamInEvent team(rankingID, stage, teamNo);
  std::vector<int32_t> members;
  // Empty places in the team are null and are skipped, so the result can be shorter than the team.
  for (const auto& member : team.param.characterEntities)
    if (member != nullptr && member->status().param().rankingPointRatePercentage() > 0) members.push_back(member->ID());
  return members;
}

// An empty place, -1, is reported before power is looked at. Both bounds are inclusive: with 1000
// to 2000, a power of 1000 or 2000 passes and 2001 is ProhibitionOver.
PlayError CheckTeam(const TeamEntity& team, int32_t teamPower, int32_t minPower, int32_t maxPower) {
  for (const TrackedInt& member : team.memberIDs)
    if (member == -1) return PlayError::ShortageMainTeam;
  if (teamPower < minPower) return PlayError::ProhibitionUnder;
  return maxPower > 0 && teamPower > maxPower ? PlayError::ProhibitionOver : PlayError::None;
}

// The order decides which error the player sees: team first, then the rivals' time, then tickets.
// Matches against the rivals have no power bounds, which is what the two zeros mean to CheckTeam.
// At exactly 0 seconds left they can still be played.
PlayError CheckError(RankingEntity& ranking, const StageInfo& stage, const TeamEntity& team, int32_t teamPower) {
  const bool boss = stage.category == StageCategory::RankingBoss;
  const PlayError error = CheckTeam(team, teamPower, boss ? 0 : stage.minTeamPowers, boss ? 0 : stage.maxTeamPowers);
  if (error != PlayError::None) return error;
  if (boss && GetBossTimeLeft(ranking) < 0) return PlayError::BossBattleClosed;
  return ranking.GetStamina(true) < 1 ? PlayError::ShortageTicket : PlayError::None;
}

std::string GetErrorText(PlayError error, RankingEntity* ranking, std::string_view event) {
  switch (error) {
    case PlayError::ShortageMainTeam: return Data::GetText("GAME_DIALOG_ERROR_TEXT_SHORTAGE_MAIN_TEAM", true);
    case PlayError::ProhibitionOver: return Data::GetText(std::string(event) + "_DIALOG_ERROR_PROHIBITION_OVER", true);
    case PlayError::ProhibitionUnder: return Data::GetText(std::string(event) + "_DIALOG_ERROR_PROHIBITION_UNDER", true);
    case PlayError::ShortageTicket:
      // The only case that reads `ranking`, which must not be null here; the others never touch
      // it.
      return engine::FormatText(Data::GetText("RANKING_BATTLE_DIALOG_SHORTAGE_TICKET", true), GetTicketTimeText(*ranking));
    case PlayError::BossBattleClosed: return Data::GetText("RANKING_BATTLE_DIALOG_ERROR_BOSS_LEFT", true);
    default: return {};
  }
}

namespace {

/// Those of the event that bring more points at present.
std::vector<int32_t> FindBoostItems(int32_t rankingID) {
  // Items without master data are passed over, and so are those whose effect is another one or is
  // not running now.
  std::vector<int32_t> items;
  if (const auto* uses = Work().serverSaveData->boostItemDictionary.Find(rankingID))
    for (const auto& use : *uses)
      if (use->itemInfo() != nullptr && use->itemInfo()->itemEffectType == Define::ItemEffectType::BoostRankingPointRate &&
          use->IsInEffect())
        items.push_back(use->itemID());
  return items;
}

}  // namespace

// The team is selected and gameInfo is filled first, because the request and its team are made
// from gameInfo in the last line. Start time, rate and item list are taken together, so that they
// describe the same moment.
engine::Own<Network::ServerConnector> MakeGameStart(int32_t rankingID, int32_t teamNo, int32_t numTickets) {
  WorkArea& work = Work();
  WorkArea::SelectTeam(teamNo);
  Choices().rankingGameStartTime = work.GetUnixTime();
  Choices().rankingGameBoostItemRate =
      TeamParam::CalcBoostItemEffectValueTotal(Define::ItemEffectType::BoostRankingPointRate, rankingID);
  Choices().rankingBattleBoostItemIDLists = FindBoostItems(rankingID);
  work.gameInfo->rankingID = rankingID;
  work.gameInfo->cost = numTickets;
  using Correction = Define::RankingPowerCorrectionType;
  work.gameInfo->rankingPowerCorrectionType = numTickets > 1 ? Correction::Full : Correction::Default;
  using Network::Connector::GameStartRanking;
  return Network::MakeRequest<GameStartRanking>(work.gameInfo, GameStartRanking::TeamOf(*work.gameInfo));
}

int32_t GetShopID(const RankingInfo& info) { return info.shopUseID < 1 ? info.ID : info.shopUseID; }

// A recovery date of 0 means that no ticket is on its way. Otherwise 125 seconds left become
// "02:05".
std::string GetTicketTimeText(RankingEntity& ranking) {
  if (ranking.GetLastStaminaRecoveryDate(true) == 0) return "--:--";
  const int32_t left = ranking.GetStaminaRecoveryRemaningTime(true);
  return engine::FormatText("{0:D2}:{1:D2}", left / 60 % 60, left % 60);
}

// The rivals

bool IsBossPresent(const RankingEntity& ranking) { return ranking.bossBattleOccurredDate > 0; }

// Arrival plus stay minus now: arrived at 1000 with 30 minutes to stay, they have 1000 + 1800 -
// 2200 = 600 seconds left at 2200. Without master data the stay is 0 minutes.
int64_t GetBossTimeLeft(const RankingEntity& ranking) {
  const int32_t minutes = ranking.info() == nullptr ? 0 : ranking.info()->bossStayTime;
  return ranking.bossBattleOccurredDate + int64_t{60} * minutes - Work().GetUnixTime();
}

std::string GetBossTimeText(const Ranking& ranking) {
  // The earlier of the rivals' leaving and the league's closing counts, and a time already past
  // shows as "00:00". Minutes are not wrapped into hours, so 3900 seconds read "65:00".
  const int64_t left =
      std::max<int64_t>(std::min(GetBossTimeLeft(*ranking.rankingEntity), ranking.closeDate - Work().GetUnixTime()), 0);
  return engine::FormatText("{0:D2}:{1:D2}", left / 60, left % 60);
}

bool HoldsCollections(RankingEntity& ranking) {
  for (int32_t i = 0; i < RankingInfo::COLLECTION_NUM; ++i)
    if (ranking.GetCollection(i, true) < 1) return false;
  return true;
}

// Compares calendar days, not elapsed time: a call late in the evening leaves the next one free
// just after midnight.
bool IsFreeCallUsed(const RankingEntity& ranking) {
  constexpr std::string_view DAY = "yyyyMMdd";
  return Date::UnixTimeToString(ranking.freeBossBattleOccurredDate, DAY) == Date::UnixTimeToString(Work().GetUnixTime(), DAY);
}

// Only a free call uses up the day's free one, and only a collected call sets the collections back
// to 0. The caller has to check beforehand that the call is allowed, as nothing is tested here.
void OccurreBossBattle(RankingEntity& ranking, BossCall call, const StageInfo& bossStage, int64_t now) {
  ranking.bossBattleOccurredDate = now;
  if (call == BossCall::Free) ranking.freeBossBattleOccurredDate = now;
  if (call == BossCall::Collected)
    for (int32_t i = 0; i < RankingInfo::COLLECTION_NUM; ++i) ranking.SetCollection(i, 0, true);
  // The rivals' strength is noted by slot, at the full value of their status, so a new call
  // overwrites what earlier matches had left of them.
  const TeamParam rivals(TeamParam::Owner::Enemy, &bossStage);
  for (size_t slot = 0; slot < rivals.characterEntities.size(); ++slot) {
    const auto& member = rivals.characterEntities[slot];
    if (member != nullptr) ranking.bossCharacterGPs[static_cast<int32_t>(slot)] = member->status().totalParam().GP();
  }
}

// Points

bool IsPointUpDay(const RankingInfo& info, int64_t unixTime) {
  // A value of 0 or a missing begin turns the single period off. Both of its ends belong to it.
  const RankingInfo::PointUp& once = info.fixationPointUp;
  const int64_t begin = TimeText(once.beginLimitedTime).unixTime(), end = TimeText(once.endLimitedTime).unixTime();
  return once.value != 0 && begin != 0 && begin <= unixTime && unixTime <= end;
}

std::vector<int32_t> GetPointUpHours(const RankingInfo& info, int64_t unixTime) {
  const int32_t hour = Date::UnixTimeToDateTime(unixTime).hour();
  std::vector<int32_t> numbers;
  for (size_t i = 0; i < info.repeatPointUps.size(); ++i) {
    const RankingInfo::PointUp& daily = info.repeatPointUps[i];
    // A negative begin turns an entry off. The last hour counts in full: 18 to 20 holds until
    // 20:59:59. Several entries can hold at once.
    if (daily.beginLimitedHour >= 0 && daily.beginLimitedHour <= hour && hour <= daily.endLimitedHour)
      numbers.push_back(static_cast<int32_t>(i));
  }
  return numbers;
}

int64_t GetPointUpTimeLeft(const RankingInfo& info, int64_t unixTime) {
  if (IsPointUpDay(info, unixTime)) return TimeText(info.fixationPointUp.endLimitedTime).unixTime() - unixTime;
  const std::vector<int32_t> hours = GetPointUpHours(info, unixTime);
  if (hours.empty()) return 0;
  const engine::DateTime now = Date::UnixTimeToDateTime(unixTime);
  // Counts to the last second of the closing hour, for the first entry that holds. At 19:30:15
  // with a last hour of 20 that is 3600 + 29 * 60 + 44 = 5384 seconds.
  return (info.repeatPointUps[static_cast<size_t>(hours.front())].endLimitedHour - now.hour()) * 3600 + (59 - now.minute()) * 60 +
         59 - now.second();
}

// The single period replaces the daily hours instead of adding to them. Daily entries that overlap
// are summed: 20 and 30 give 50.
int32_t GetPointUpRate(const RankingInfo& info, int64_t unixTime) {
  if (IsPointUpDay(info, unixTime)) return info.fixationPointUp.value;
  int32_t rate = 0;
  for (const int32_t number : GetPointUpHours(info, unixTime)) rate += info.repeatPointUps[static_cast<size_t>(number)].value;
  return rate;
}

}  // namespace Orvane::LeagueProgress
