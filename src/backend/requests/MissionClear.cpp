/*
 * Gives out mission rewards in two ways. MissionClear first sorts out which prizes it can accept,
 * then marks those with the connect time and adds or claims their items in up to two rounds, daily
 * missions last. MissionSheetClear dates its prizes and gathers claims through the two mail
 * functions its subclass hands in. Both refuse the whole request when one prize has expired,
 * before anything is marked, and both report success from the callback of an AchievementReceive
 * child.
 */
#include "backend/requests/MissionClear.h"

#include "analytics/HadoopLog.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "engine/Text.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/MissionEntities.h"
#include "player/RewardHoldings.h"
#include "player/ServerSaveData.h"

#include <algorithm>

namespace Orvane::Network::Connector {

ErrorInfo::Table MissionClear::CustomErrorInfos() {
  static constexpr auto row = [](int32_t id, ErrorType errorType, std::string_view text) {
    return ErrorInfo{.apiType = ApiType::MissionClear, .code = ErrorCode::Custom(id), .errorType = errorType, .textID = text};
  };
  static const ErrorInfo ROWS[] = {
      row(CUSTOM_ERROR_MISSION_NO_EXIST_ALL, ErrorType::None, "NETWORK_ERROR_MISSION_NO_EXIST_ALL"),
      row(CUSTOM_ERROR_MISSION_NO_EXIST, ErrorType::Update, "NETWORK_ERROR_MISSION_NO_EXIST"),
      row(CUSTOM_ERROR_MISSION_EXPIRED, ErrorType::Update, "NETWORK_ERROR_MISSION_EXPIRED"),
      row(CUSTOM_ERROR_MISSION_ITEM_POSSESSION_OVER, ErrorType::None, "NETWORK_ERROR_MISSION_ITEM_POSSESSION_OVER"),
  };
  return ROWS;
}

bool MissionClear::IsDaily(const Prize& prize) { return prize.mission->missionType == DataMissionType::Daily; }

/// Null when another day has it.
MissionProgress* MissionClear::FindOfToday(const MissionInfo& mission) const {
  // The progress is found by position, not by ID: a mission that stands third in the schedule's
  // missionIDs has its progress in missions[2]. Both lists therefore have to keep the same order
  // and length.
  const auto* day = Work().serverSaveData->dailyMissionDictionaey.Find(WorkArea::UnixTimeToDateValue(startConnectTime));
  const DailyMissionScheduleInfo* schedule = Data::GetDailyMissionSchaduleInfo(Work().GetDayOfWeekToToday());
  if (day == nullptr || schedule == nullptr) return nullptr;
  const auto place = std::ranges::find(schedule->missionIDs, mission.ID);
  return place == schedule->missionIDs.end() ? nullptr
                                             : &(*day)->missions[static_cast<size_t>(place - schedule->missionIDs.begin())];
}

/// A list may stand open past midnight, and the new day has the same mission again.
bool MissionClear::IsOver(const Prize& prize) const {
  // A close time of 0 means no end. The comparison is strict, so a mission that closes in the very
  // second of the connect is still accepted.
  if (prize.mission->closeUnixTime() != 0 && prize.mission->closeUnixTime() < startConnectTime) return true;
  const MissionProgress* today = IsDaily(prize) ? FindOfToday(*prize.mission) : nullptr;
  return IsDaily(prize) && (today == nullptr || !today->achieved);
}

void MissionClear::OnStartConnect() {
  // A request can be started more than once, and the prizes of an earlier start must not be
  // counted twice.
  f_accepted.clear();
  const bool several = f_operationType == OperationType::Multiple;
  RewardRoom room;
  bool full = false;
  for (const Prize& prize : f_prizes) {
    if (IsOver(prize)) return SetError(ErrorCode::Custom(CUSTOM_ERROR_MISSION_EXPIRED));
    const DataInfo::Item& item = *prize.item;
    if (item.ID != -1) {
      // Skipping here leaves full untouched, so this case and a lack of room can be told apart
      // below. An item ID of -1 means no item, and such a prize is accepted without either check.
      if (several && !MultipleReceive::CanReceived(MultipleReceive::Type::Mission, item.ID)) continue;
      if (!room.Take(item.ID, item.num)) {
        full = true;
        continue;
      }
    }
    f_accepted.push_back(prize);
  }
  // A Multiple request that skipped two prizes at CanReceived and found no room for a third
  // reports the possession limit. Had it skipped all three at CanReceived, it would report that
  // nothing is there to receive.
  if (f_accepted.empty())
    return SetError(
        ErrorCode::Custom(!several || full ? CUSTOM_ERROR_MISSION_ITEM_POSSESSION_OVER : CUSTOM_ERROR_MISSION_NO_EXIST_ALL));
  // Purely daily prizes go straight to the daily round. A mixed list starts with the others, and
  // the callback in Receive starts the daily round.
  Receive(std::ranges::all_of(f_accepted, IsDaily));
}

void MissionClear::Receive(bool daily) {
  std::vector<AchievementClaim> claims;
  HadoopLog::ServerGrants grants;
  const int32_t dayOfWeek = +Work().GetDayOfWeekToToday();
  for (const Prize& prize : f_accepted) {
    if (IsDaily(prize) != daily) continue;
    MarkReceived(*prize.mission);
    HadoopLog::Add(HadoopLogType::MissionClear, {static_cast<int32_t>(prize.mission->missionType), prize.mission->ID});
    const DataInfo::Item& item = *prize.item;
    if (item.ID == -1) continue;
    // Without an achievement key the item is added to the player's holdings here. With one it
    // becomes a claim for the child request.
    if (item.achievementKey.empty()) {
      const AfterAcquisitionInfo::Entry entry{item.ID, item.num};
      afterAcquisitionInfo.SetInfoAndRewardAdd(RewardRoute::Mission, {&entry, 1});
    } else {
      grants.Add(item.ID, item.num, RewardRoute::Mission);
      // A daily key carries the day in its place {0}: on the day numbered 3, a key ending in {0}
      // is claimed with 3 at its end.
      claims.push_back(
          {.achievementKey = daily ? engine::Replace(item.achievementKey, "{0}", std::to_string(dayOfWeek)) : item.achievementKey,
           .route = RewardRoute::Mission});
    }
  }
  const auto type = daily ? AchievementReceive::Type::Repeat : AchievementReceive::Type::Normal;
  // The child is started even when claims is empty, because its callback is the way on to the
  // daily round or to success. With one normal and two daily prizes this runs twice, and
  // receivedItems is filled in the second callback, once for the three.
  StartChild<AchievementReceive>([this, daily](AchievementReceive&) {
    if (!daily && std::ranges::any_of(f_accepted, IsDaily)) return Receive(true);
    // In the order of the lists, whatever had to be claimed first.
    for (const Prize& prize : f_accepted)
      if (prize.item->ID != -1) receivedItems.push_back(*prize.item);
    SetSuccess();
  }, type, std::move(claims), true);
}

void MissionClear::MarkReceived(const MissionInfo& mission) const {
  ServerSaveData& player = *Work().serverSaveData;
  if (mission.missionType == DataMissionType::NormalCharacterBook) {
    if (const auto* page = player.characterBookMissionDictionary.Find(mission.ID)) (*page)->clearDate = startConnectTime;
    return;
  }
  if (mission.missionType == DataMissionType::Event) {
    if (const auto* progress = player.eventMissionDictionaey.Find(mission.ID)) (*progress)->clearDate = startConnectTime;
    return;
  }
  // Whatever type was not handled above shares the normal dictionary. As in the other branches, a
  // mission without an entry is passed over.
  if (mission.missionType != DataMissionType::Daily) {
    if (const auto* progress = player.normalMissionDictionaey.Find(mission.ID)) (*progress)->clearDate = startConnectTime;
    return;
  }
  if (MissionProgress* today = FindOfToday(mission)) today->clearDate = startConnectTime;
}

// Cards

void MissionSheetClear::OnStartConnect() {
  const auto expired = [this](const Prize& prize) { return prize.closeUnixTime != 0 && prize.closeUnixTime < startConnectTime; };
  if (std::ranges::any_of(f_prizes, expired)) return SetError(ErrorCode::Custom(MissionClear::CUSTOM_ERROR_MISSION_EXPIRED));
  std::vector<AchievementClaim> claims;
  for (const Prize& prize : f_prizes) {
    *prize.date = startConnectTime;
    // The kind of card is told by the mail function itself. A subclass that hands in another
    // function for its missions is logged as BeginnersGuide.
    const bool event = f_ofMission == Mail::CreateEventCardMissonReward;
    HadoopLog::Add(HadoopLogType::MissionClear,
                   {static_cast<int32_t>(event ? DataMissionType::EventCard : DataMissionType::BeginnersGuide), prize.ID});
    const DataInfo::Item& item = *prize.item;
    if (item.ID == -1) continue;
    if (Mail::Claim claim = (prize.ofSheet ? f_ofSheet : f_ofMission)(item.achievementKey, item.ID, item.num, prize.ID))
      claims.push_back(std::move(*claim));
  }
  StartChild<AchievementReceive>([this](AchievementReceive&) { SetSuccess(); }, AchievementReceive::Type::Normal,
                                 std::move(claims), false);
}

// Sets back the dates that OnStartConnect wrote, for items with an achievement key. The others
// keep theirs, or the same reward could be taken again beside its mail.
void MissionSheetClear::TakeBack() const {
  for (const Prize& prize : f_prizes) {
    if (!prize.item->achievementKey.empty()) *prize.date = 0;
  }
}

}  // namespace Orvane::Network::Connector
