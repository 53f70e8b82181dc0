/*
 * Measures the open missions against the player's save and rebuilds the lists that GetMissionDatas
 * hands out. CheckMission refreshes totals and records first, then fills each list: a mission is
 * filtered, tied to its progress entry in the save, judged and finally sorted. Judge also writes
 * to the save, marking what has been achieved, and later checks build on that. IDs of missions met
 * for the first time gather in f_newIDs until ForgetNew.
 */
#include "player/records/MissionChecker.h"

#include "backend/requests/AccountRequests.h"
#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/Stages.h"
#include "player/AccountSaveData.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "player/records/RecordManager.h"

#include <algorithm>

namespace Orvane {

namespace {

/// Waiting rewards stand first, taken ones last.
void Sort(MissionChecker::Missions& missions) {
  // The group outweighs sortNum: a waiting mission with sortNum 9 stands before an unfinished one
  // with sortNum 1. Equal keys keep the order in which they were added.
  std::ranges::stable_sort(missions, {}, [](const MissionChecker::MissionData& mission) {
    return std::pair(mission.received ? 2 : mission.IsWaiting() ? 0 : 1, mission.sortNum);
  });
}

}  // namespace

// Rounds down, so 199 of 200 is 99 and a hundred appears only when the goal is truly reached. A
// goal of 0 gives 0 and avoids the division.
int32_t MissionChecker::CalcRate(int64_t num, int64_t max) {
  return max == 0 ? 0 : static_cast<int32_t>(std::clamp<int64_t>(num * 100 / max, 0, 100));
}

void MissionChecker::CheckMission() {
  using Records = RecordManager::BattleRecordCategory;
  // These totals are members that outlast the check, so CheckMissionRate can be called later
  // without counting again. They must be filled before the lists are measured.
  RecordManager::CalcTotalBattleRecord(f_allTotalBattleRecordEntity, Records::All);
  RecordManager::CalcTotalBattleRecord(f_normalTotalBattleRecordEntity, Records::Trekkal);
  RecordManager::CalcTotalBattleRecord(f_trainingGroundBattleRecordEntity, Records::TrainingGround);
  for (const auto& [teamNo, team] : PlayerSave().teamDictionary) {
    // Teams with nobody on the pitch leave no record, even if the bench is taken.
    if (team->GetNumMainMember() > 0) RecordManager::RecordSetTeam(*team);
  }
  if (Network::Q7iDConnector::Current().linked) RecordManager::RecordOneTime(Define::MissionType::SORELLIDLinked);
  CheckBeginnersGuide();
  CheckEventCards();
  CheckDaily();
  CheckNormal();
  CheckEvents(DataMissionType::Event, f_missionList[static_cast<size_t>(Type::Event)]);
  // Kept apart from f_missionList, so GetClearedMissionNum does not count these.
  CheckEvents(DataMissionType::Provisional, f_contractMissions);
  CheckCharacterBookMission();
}

int32_t MissionChecker::GetClearedMissionNum() {
  // Runs a complete check with its writes to the save, so this is no cheap getter. Only the daily,
  // normal and event lists are summed.
  CheckMission();
  int64_t num = 0;
  for (const Missions& missions : f_missionList) num += std::ranges::count_if(missions, &MissionData::IsWaiting);
  return static_cast<int32_t>(num);
}

int32_t MissionChecker::GetUnclearedDailyMissionNum() const {
  // Reads the list of the last check without a new one. A finished mission still counts while its
  // reward is not taken.
  return static_cast<int32_t>(std::ranges::count(GetMissionDatas(Type::Daily), false, &MissionData::received));
}

void MissionChecker::Apply(MissionData& mission, const Measure& measure) const {
  mission.count = measure.count;
  mission.countMax = measure.countMax;
  // Also covers the -1 of a measure that was never filled in.
  mission.clearRate = measure.countMax < 1 ? 0 : CalcRate(measure.count, measure.countMax);
}

MissionChecker::MissionData MissionChecker::CheckMissionRate(MissionInfo& missionInfo) const {
  // Looks at no progress entry: received stays false, and a goal reached earlier but no longer met
  // shows its present rate.
  MissionData mission{.ID = missionInfo.ID, .missionInfo = &missionInfo, .item = &missionInfo.item};
  Apply(mission, MeasureMission(missionInfo));
  return mission;
}

/// Each weekday has its own; a new day begins them anew.
void MissionChecker::CheckDaily() {
  Missions& missions = f_missionList[static_cast<size_t>(Type::Daily)];
  missions.clear();
  const DailyMissionScheduleInfo* schedule = Data::GetDailyMissionSchaduleInfo(Work().GetDayOfWeekToToday());
  if (schedule == nullptr) return;
  const int32_t today = WorkArea::UnixTimeToDateValue(Work().GetUnixTime());
  // The lookup creates an empty entry for a day not met before, which is how a new day is
  // recognized. The reference lets the new entity go straight into the dictionary.
  auto& day = PlayerSave().dailyMissionDictionaey[today];
  const bool newDay = day == nullptr;
  if (newDay) day = std::make_shared<DailyMissionEntity>(today);
  for (size_t place = 0; place < schedule->missionIDs.size(); ++place) {
    MissionInfo* info =
        schedule->missionIDs[place] < 1 ? nullptr : Data::GetMissionInfo(DataMissionType::Daily, schedule->missionIDs[place]);
    if (info == nullptr || !info->CanUse(0)) continue;
    // Only the first check of a day marks missions as new; later checks find them in f_newIDs
    // until ForgetNew.
    if (newDay) f_newIDs.insert(info->ID);
    // The place serves as sortNum and, further down, as the index into the day's progress, so it
    // must stay the index in the schedule. The reward comes from the same place in the schedule,
    // not from the mission itself.
    missions.push_back({.ID = info->ID, .newAdded = f_newIDs.contains(info->ID), .sortNum = static_cast<int32_t>(place), .missionInfo = info, .item = &schedule->items[place]});
  }
  // One that asks for all the others comes last.
  for (const bool ofOthers : {false, true}) {
    // Two passes over the list, because Judge marks missions as achieved on the way: the first
    // brings the others up to date before the second measures those that depend on them.
    for (MissionData& mission : missions) {
      if ((+mission.missionInfo->type == +Define::DailyMissionType::MissionAllClear) == ofOthers)
        Judge(mission, day->missions[static_cast<size_t>(mission.sortNum)]);
    }
  }
  // Only now, since the order depends on what Judge has set.
  Sort(missions);
}

bool MissionChecker::IsListed(const MissionInfo& missionInfo) {
  if (missionInfo.missionType == DataMissionType::NormalCharacterLevel ||
      missionInfo.missionType == DataMissionType::NormalCharacterRarity) {
    // About one character. What was taken for him stays in the list when he has gone.
    const auto* progress = PlayerSave().normalMissionDictionaey.Find(missionInfo.ID);
    // typeParams[0] is the character's ID for these two types.
    return PlayerSave().characterDictionary.Contains(missionInfo.typeParams[0]) ||
           (progress != nullptr && (*progress)->clearDate > 0);
  }
  // The open conditions below are applied to normal missions only.
  if (missionInfo.missionType != DataMissionType::Normal) return true;
  const auto& [first, second] = missionInfo.openConditionParams;
  const auto achieved = [](int32_t ID) {
    const auto* mission = PlayerSave().normalMissionDictionaey.Find(ID);
    return mission != nullptr && (*mission)->achieved;
  };
  switch (missionInfo.openCondition) {
    // A second ID of -1 means that the first mission is enough. Achieved suffices; the reward need
    // not have been taken.
    case Define::MissionOpenCondition::MissionClear: return achieved(first) && (second == -1 || achieved(second));
    case Define::MissionOpenCondition::OwnCharacter: return PlayerSave().characterDictionary.Contains(first);
    case Define::MissionOpenCondition::FullLinkedBoard: return PlayerSave().boardDictionary->Contains(first);
    case Define::MissionOpenCondition::ClearedArea: {
      const auto* area = PlayerSave().areaDictionary.Find(first);
      return area != nullptr && (*area)->releaseDate > 0;
    }
    default: return true;
  }
}

void MissionChecker::Judge(MissionData& mission, MissionProgress& progress) const {
  // Must be set before IsWaiting is asked below, which reads it.
  mission.received = progress.clearDate > 0;
  // What was reached once stays reached.
  if (mission.received || progress.achieved) mission.clearRate = 100;
  else Apply(mission, MeasureMission(*mission.missionInfo));
  if (mission.IsWaiting()) progress.achieved = true;
}

template <class Progress>
void MissionChecker::Enlist(DataMissionType missionType, engine::OrderedMap<int32_t, std::shared_ptr<Progress>>& dictionary,
                            Missions& missions) {
  const RecordList<MissionInfo> open = Data::GetMissionInfoList(missionType, false, 0);
  for (MissionInfo* info : open) {
    // Stands before the dictionary is touched, so hidden missions get no progress entry and are
    // not marked as new before they open. As Judge sets achieved during this loop, a mission can
    // open another that comes later in the same run; one that came earlier waits for the next
    // check.
    if (!IsListed(*info)) continue;
    auto& progress = dictionary[info->ID];
    // No entry yet means the mission is listed for the first time. Progress and mark are made
    // together.
    if (progress == nullptr) {
      progress = std::make_shared<Progress>(info->ID);
      f_newIDs.insert(info->ID);
    }
    MissionData mission{.ID = info->ID, .newAdded = f_newIDs.contains(info->ID), .sortNum = info->sortNum, .missionInfo = info, .item = &info->item};
    Judge(mission, *progress);
    missions.push_back(mission);
  }
}

void MissionChecker::CheckNormal() {
  Missions& missions = f_missionList[static_cast<size_t>(Type::Normal)];
  missions.clear();
  // The three types share one list and one dictionary keyed by mission ID, so an ID used by two of
  // them would share its progress.
  for (const auto type : {DataMissionType::Normal, DataMissionType::NormalCharacterLevel, DataMissionType::NormalCharacterRarity})
    Enlist(type, PlayerSave().normalMissionDictionaey, missions);
  Sort(missions);
}

/// Those that the menu shows, and those that decide whether a character on trial stays.
void MissionChecker::CheckEvents(DataMissionType missionType, Missions& missions) {
  // Clears only the list it was given. Event and provisional missions have separate lists but keep
  // their progress in the same dictionary.
  missions.clear();
  Enlist(missionType, PlayerSave().eventMissionDictionaey, missions);
  Sort(missions);
}

}  // namespace Orvane
