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
#include "repository/PlayerData.h"

#include <algorithm>
#include <functional>

namespace Orvane {

namespace {

using Kind = Define::MissionType;

constexpr int32_t SORT_STATE = 80'000'000, SORT_POSITION = 100'000;

ServerSaveData& Player() { return *Work().serverSaveData; }

void Sort(MissionChecker::Missions& missions) { std::ranges::stable_sort(missions, {}, &MissionChecker::MissionData::sortNum); }

/// Of the stages at which a match is played, at every difficulty.
template <class F>
int32_t SumOfStages(int32_t areaID, F count) {
  int32_t sum = 0;
  for (const auto& [ID, levels] : Player().stageDictionary) {
    for (const auto& [level, stage] : levels) {
      const StageInfo* info = stage->info();
      const bool played = info != nullptr && info->category == StageCategory::Normal &&
                          (info->type == Define::StageType::Match || info->type == Define::StageType::Boss || info->type == Define::StageType::Secret);
      if (played && (areaID == -1 || info->areaID == areaID)) sum += count(*stage);
    }
  }
  return sum;
}

int32_t CountFeats(const StageEntity& stage) {
  return static_cast<int32_t>(std::ranges::count_if(stage.clearAchievementDates[0], [](int64_t date) { return date > 0; }));
}

int32_t CountSkills(const CharacterEntity& character) {
  const CharacterSkillInfo* skills = character.info() == nullptr ? nullptr : character.info()->skillInfo;
  const auto released = [&](const CharacterSkillInfo::Skill& skill) { return character.IsSkllEnabled(skill.flagIndex); };
  return skills == nullptr ? 0 : static_cast<int32_t>(std::ranges::count_if(skills->skillList, released));
}

template <class F>
int32_t BestOfCharacters(F value) {
  int32_t best = 0;
  for (const auto& [ID, character] : Player().characterDictionary) best = std::max<int32_t>(best, value(*character));
  return best;
}

}  // namespace

int32_t MissionChecker::CalcRate(int64_t num, int64_t max) { return max == 0 ? 0 : static_cast<int32_t>(std::clamp<int64_t>(num * 100 / max, 0, 100)); }

void MissionChecker::CheckMission() {
  using Records = RecordManager::BattleRecordCategory;
  RecordManager::CalcTotalBattleRecord(f_allTotalBattleRecordEntity, Records::All);
  RecordManager::CalcTotalBattleRecord(f_normalTotalBattleRecordEntity, Records::Trekkal);
  RecordManager::CalcTotalBattleRecord(f_trainingGroundBattleRecordEntity, Records::TrainingGround);
  for (const auto& [teamNo, team] : Player().teamDictionary) {
    if (team->GetNumMainMember() > 0) RecordManager::RecordSetTeam(*team);
  }
  if (Network::Q7iDConnector::Current().linked) RecordManager::RecordOneTime(Define::MissionType::SORELLIDLinked);
  RecordManager::UpdatePlayerData();
  CheckBeginnersGuide();
  CheckEventCards();
  CheckDaily();
  CheckNormal();
  CheckEvents(DataMissionType::Event, f_missionList[static_cast<size_t>(Type::Event)]);
  Missions ofContracts;
  CheckEvents(DataMissionType::Provisional, ofContracts);
  CheckCharacterBookMission();
  Work().network->playerData().Update(Player().normalMissionDictionaey);
  Work().network->playerData().Update(Player().dailyMissionDictionaey);
  Work().network->playerData().Update(Player().eventMissionDictionaey);
}

int32_t MissionChecker::GetClearedMissionNum() {
  CheckMission();
  int64_t num = 0;
  for (const Missions& missions : f_missionList) num += std::ranges::count_if(missions, &MissionData::IsWaiting);
  return static_cast<int32_t>(num);
}

int32_t MissionChecker::GetUnclearedDailyMissionNum() const {
  return static_cast<int32_t>(std::ranges::count(GetMissionDatas(Type::Daily), false, &MissionData::received));
}

void MissionChecker::Apply(MissionData& mission, const Measure& measure) const {
  mission.count = measure.count;
  mission.countMax = measure.countMax;
  mission.clearRate = CalcRate(measure.count, measure.countMax);
}

int32_t MissionChecker::CountStageGoals() { return SumOfStages(-1, CountFeats); }

MissionChecker::MissionData MissionChecker::CheckMissionRate(MissionInfo& missionInfo) const {
  MissionData mission{.ID = missionInfo.ID, .missionInfo = &missionInfo};
  Apply(mission, MeasureNormal(missionInfo));
  return mission;
}

/// Each weekday has its own; a new day begins them anew.
void MissionChecker::CheckDaily() {
  Missions& missions = f_missionList[static_cast<size_t>(Type::Daily)];
  missions.clear();
  const DailyMissionScheduleInfo* schedule = Data::GetDailyMissionSchaduleInfo(Work().GetDayOfWeekToToday());
  if (schedule == nullptr) return;
  const int32_t today = WorkArea::UnixTimeToDateValue(Work().GetUnixTime());
  auto& day = Player().dailyMissionDictionaey[today];
  if (day == nullptr) day = std::make_shared<DailyMissionEntity>(today);
  for (size_t place = 0; place < schedule->missionIDs.size(); ++place) {
    MissionInfo* info = schedule->missionIDs[place] < 1 ? nullptr : Data::GetMissionInfo(DataMissionType::Daily, schedule->missionIDs[place]);
    if (info == nullptr || !info->CanUse(0)) continue;
    info->item = schedule->items[place];
    MissionData mission{.ID = info->ID, .sortNum = SORT_STATE + static_cast<int32_t>(place) * SORT_POSITION, .missionInfo = info};
    Apply(mission, MeasureDaily(*info));
    MissionProgress& progress = day->missions[place];
    mission.received = progress.clearDate > 0;
    if (mission.received) mission.sortNum += SORT_STATE;
    if (mission.IsWaiting()) {
      progress.achieved = true;
      mission.sortNum -= SORT_STATE;
    }
    missions.push_back(mission);
  }
  Sort(missions);
}

bool MissionChecker::IsListed(const MissionInfo& missionInfo) {
  const auto& [first, second] = missionInfo.openConditionParams;
  const auto achieved = [](int32_t ID) {
    const auto* mission = Player().normalMissionDictionaey.Find(ID);
    return mission != nullptr && (*mission)->achieved;
  };
  switch (missionInfo.openCondition) {
    case Define::MissionOpenCondition::MissionClear: return achieved(first) && (second == -1 || achieved(second));
    case Define::MissionOpenCondition::OwnCharacter: return Player().characterDictionary.Contains(first);
    case Define::MissionOpenCondition::FullLinkedBoard: return Player().boardDictionary->Contains(first);
    case Define::MissionOpenCondition::ClearedArea: {
      const auto* area = Player().areaDictionary.Find(first);
      return area != nullptr && (*area)->releaseDate > 0;
    }
    default: return true;
  }
}

void MissionChecker::Enlist(MissionInfo& missionInfo, MissionProgress& progress, Missions& missions) const {
  MissionData mission{.ID = missionInfo.ID, .sortNum = missionInfo.sortNum, .missionInfo = &missionInfo};
  mission.received = progress.clearDate > 0;
  // What was reached once stays reached.
  if (mission.received || progress.achieved) mission.clearRate = 100;
  else Apply(mission, missionInfo.missionType == DataMissionType::Event ? MeasureEvent(missionInfo) : MeasureNormal(missionInfo));
  if (mission.received) mission.sortNum += SORT_STATE;
  if (mission.IsWaiting()) {
    progress.achieved = true;
    mission.sortNum -= SORT_STATE;
  }
  missions.push_back(mission);
}

void MissionChecker::CheckNormal() {
  Missions& missions = f_missionList[static_cast<size_t>(Type::Normal)];
  missions.clear();
  const RecordList<MissionInfo> open = Data::GetMissionInfoList(DataMissionType::Normal, false, 0);
  for (MissionInfo* info : open) {
    if (!IsListed(*info)) continue;
    auto& progress = Player().normalMissionDictionaey[info->ID];
    if (progress == nullptr) progress = std::make_shared<NormalMissionEntity>(info->ID);
    Enlist(*info, *progress, missions);
  }
  Sort(missions);
}

/// Those that the menu shows, and those that decide whether a character on trial stays.
void MissionChecker::CheckEvents(DataMissionType missionType, Missions& missions) {
  missions.clear();
  const RecordList<MissionInfo> open = Data::GetMissionInfoList(missionType, false, 0);
  for (MissionInfo* info : open) {
    auto& progress = Player().eventMissionDictionaey[info->ID];
    if (progress == nullptr) progress = std::make_shared<EventMissionEntity>(info->ID);
    Enlist(*info, *progress, missions);
  }
  Sort(missions);
}

MissionChecker::Measure MissionChecker::MeasureEvent(const MissionInfo& missionInfo) const {
  const bool ofGroup = missionInfo.type == Kind::AllSpecifiedMissionCleared;
  if (!ofGroup && missionInfo.type != Kind::NumEventMissionCleared) return MeasureNormal(missionInfo);
  int32_t num = 0, done = 0;
  for (const MissionData& mission : f_missionList[static_cast<size_t>(Type::Event)]) {
    if (mission.missionInfo->eventID != missionInfo.eventID || (ofGroup && mission.missionInfo->group != missionInfo.typeParams[0])) continue;
    ++num;
    if (mission.clearRate > 99) ++done;
  }
  return {done, ofGroup ? num : missionInfo.typeParams[0]};
}

/// Kinds that nothing in the game counts yet stay as they are.
MissionChecker::Measure MissionChecker::MeasureNormal(const MissionInfo& missionInfo) const {
  const TotalBattleRecordEntity& all = f_allTotalBattleRecordEntity;
  const ServerSaveData& player = Player();
  const auto& [p0, p1, p2] = missionInfo.typeParams;
  if (missionInfo.missionFlagCategory != Define::MissionFlagCategory::None) {
    return {RecordManager::GetOneTimeRecord(missionInfo.missionFlagCategory).IsFlagSet(missionInfo.flagNo) ? 1 : 0, 1};
  }
  switch (missionInfo.type) {
    case Kind::NumScores: return {all.numScoresTotal(), p0};
    case Kind::NumUsedSpecialMoves: return {p0 < 0 || p0 > 3 ? all.numUsedSpecialMovesTotal() : int32_t{all.numUsedSpecialMoves[p0]}, p1};
    case Kind::NumUsedSpcialMovesOfIncarnation: return {all.numUsedSpecialMovesOfIncarnationTotal(), p1};
    case Kind::NumUsedSpcialMovesOfSoul: return {all.numUsedSpecialMovesOfSoulTotal(), p1};
    case Kind::NumUsedTactics: return {all.numUsedTactics, p0};
    case Kind::NumComboShoots: return {all.numPassCombos, p0};
    case Kind::NumShootChains: return {all.numShootChains, p0};
    case Kind::NumOverrides: return {all.numUsedSpecialMovesOfOverrideTotal(), p0};
    case Kind::NumScoresOfNormalShoot: return {all.numScores[0], p0};
    case Kind::NumScoresOfSpecialMoveShoot: return {all.numScores[1], p0};
    case Kind::NumBattlesOfSoccerBattle: return {all.numSoccerBattles(), p0};
    case Kind::NumWinsOfSoccerBatltle: return {all.numSoccerBattleWins, p0};
    case Kind::NumBattlesOfMatch: return {all.numMatches(), p0};
    case Kind::NumWinsOfMatch: return {all.numMatchWins, p0};
    case Kind::NunmBattles: return {f_normalTotalBattleRecordEntity.numGamePlays(), p0};
    case Kind::TotalWins: return {all.numWins(), p0};
    case Kind::NumPlayedTrainingGround: return {f_trainingGroundBattleRecordEntity.numGamePlays(), p0};
    case Kind::AchievementAllCleared: return {SumOfStages(-1, [](const StageEntity& stage) { return CountFeats(stage) == 3; }), p0};
    case Kind::NumTotalAchievementClears: return {CountStageGoals(), p0};
    case Kind::NumAchievementClearsByArea: return {SumOfStages(p0, CountFeats), p1};
    case Kind::NumClearedStages: return {SumOfStages(p0, [](const StageEntity& stage) { return stage.firstClearDate > 0; }), p1};
    case Kind::StageCleared: {
      const auto* levels = player.stageDictionary.Find(p0);
      const auto* stage = levels == nullptr ? nullptr : levels->Find(Define::DifficultyLevel::Lv1);
      return {stage != nullptr && (*stage)->firstClearDate > 0, 1};
    }
    case Kind::MaxTeamPower: return {player.teamRecord->maxPowers, p0};
    case Kind::NumCharacterLevelCapBreaks: return {player.characterRecord->numLevelCapBreaks, p0};
    case Kind::StrengtheningItemUseCount: {
      const CharacterRecordEntity& record = *player.characterRecord;
      if (p0 == 8) return {record.numExpItemUses, p1};
      if (p0 >= 0 && p0 < 8) return {record.numStrengthenParams[p0], p1};
      int32_t sum = p0 == -1 ? record.numExpItemUses.value() : 0;
      if (p0 == -1) for (const int32_t num : record.numStrengthenParams) sum += num;
      return {sum, p1};
    }
    case Kind::NumMasterCharacterSkills: {
      const auto character = player.GetCharacterEntity(p0);
      return {p0 < 1 ? BestOfCharacters(CountSkills) : character == nullptr ? 0 : CountSkills(*character), p1};
    }
    case Kind::NumCharacterLimitBreaks: {
      const auto character = player.GetCharacterEntity(p0);
      const int32_t count = p0 == -1 ? BestOfCharacters(std::mem_fn(&CharacterEntity::limitBreakCount)) : character == nullptr ? 0 : character->limitBreakCount();
      // A beginner who owns somebody of a high rank needs no limit break.
      if (missionInfo.missionType == DataMissionType::BeginnersGuide && character != nullptr && character->rarity() >= Define::Rarity::S) return {1, 1};
      // Missions call a character without a limit break the first.
      return p1 == 1 ? Measure{count > 1, 1} : Measure{count, p1 - 1};
    }
    case Kind::NumStrengthenInPeriod: return {Work().strengthenDone, 1};
    case Kind::NumSkillReleaseInPeriod: return {Work().skillReleaseDone, 1};
    case Kind::NumSpecialMoveStrengthenInPeriod: return {Work().specialMoveStrengthenDone, 1};
    case Kind::NumLimitBreakInPeriod: return {Work().limitBreakDone, 1};
    case Kind::MaxCharacterLevel: return {BestOfCharacters([](const CharacterEntity& character) { return character.level(); }), p0};
    case Kind::NumCharacters: {
      // Who is on trial does not count yet.
      const auto own = [](const auto& entry) { return entry.second->provisionalContractEventID < 1; };
      return {static_cast<int32_t>(std::ranges::count_if(player.characterDictionary, own)), p0};
    }
    case Kind::CharacterLevel: {
      const auto character = player.GetCharacterEntity(p0);
      return {character == nullptr ? 0 : character->level(), p1};
    }
    case Kind::NumAcquiredItems: return {Reward::GetNumPossessions(p0), p1};
    case Kind::NumLogins: return {player.login->total, p0};
    case Kind::ConsecutiveLogin: return {player.login->maxDurations, p0};
    case Kind::LimitedTimeRecord: {
      const auto* record = player.limitedTimeRecordDictionary.Find(p0);
      return {record == nullptr ? 0 : (*record)->count.value(), p1};
    }
    case Kind::NumCaptures: return {RecordManager::GetCountUpRecord(RecordManager::CountUpRecordType::NumCaptures).count, p0};
    case Kind::NumFriendSentBalls: return {RecordManager::GetCountUpRecord(RecordManager::CountUpRecordType::NumSendBall).count, p0};
    case Kind::NumEventMissionCleared: return {CountDoneOnCards(missionInfo.beginnersGuideSheetID), p0};
    case Kind::NumStickers: return {static_cast<int32_t>(player.stickerDictionary.size()), p0};
    default: return {};
  }
}

MissionChecker::Measure MissionChecker::MeasureDaily(const MissionInfo& missionInfo) const {
  using Daily = Define::DailyMissionType;
  const DailyMissionRecordEntity& today = RecordManager::GetDailyMissionRecord();
  const int32_t needed = missionInfo.typeParams[0];
  switch (static_cast<Daily>(+missionInfo.type)) {
    case Daily::NumScores: return {today.numScores, needed};
    case Daily::NumUsedSpecialMoves: return {today.numUsedSpecialMoves, needed};
    case Daily::NumUsedTactics: return {today.numUsedTactics, needed};
    case Daily::NumWins: return {today.numWins, needed};
    case Daily::NumLeagueBattles:
    case Daily::NumStadiumBattles: return {today.numStadiumBattles, needed};
    case Daily::NumPlayTrainingGround: return {today.numTrainingGroundBattles, needed};
    case Daily::NumPresentBall: return {today.numBallPresents, needed};
    case Daily::NumPlayedChanceGame: return {today.numChanceGamePlays, needed};
    case Daily::NumShopPurchased: return {today.numShopPurchases, needed};
    case Daily::NumWinsOfDailyStage: return {today.numWinsOfDailyStage, needed};
    case Daily::LoginTimeElapsed: return {Work().loginTimeSaveData->loginTime / 60, needed};
    default: return {};
  }
}

}  // namespace Orvane
