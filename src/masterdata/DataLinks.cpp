/*
 * Turns freshly loaded tables into records that point at one another. LinkCommon does this for the
 * common tables in one long pass, while LinkTeams does it for a group of the computer's teams and
 * ends by hanging those teams on the stages that name them. Stages find their teams through
 * Data::GetTeamInfo, not through the tables passed in, so the teams must already be where the
 * store's look-ups answer from. The order of calls matters throughout, because later steps follow
 * pointers or read records that earlier ones have set.
 */
#include "masterdata/Data.h"
#include "masterdata/DataLoad.h"

namespace Orvane {

using Level = Define::DifficultyLevel;

/// Records with a table of their own are linked first, by their marks. Of the others, later ones read earlier ones.
void LinkCommon(DataTables& t) {
  // True when the current load carries a list of moved periods. The event tables then change
  // first, ahead of all linking; the other dated records follow at the end.
  const bool timesMoved = !TableLoad::Current().eventTimes.empty();
  if (timesMoved) {
    EventInfo::ChangeEventTimeAtMasterData(t.f_eventInfoDictionary);
    EventDateTimeInfo::ChangeEventTimeAtMasterData(t.f_eventDateTimeInfoDictionary);
  }
  LinkRecords(t);

  AreaInfo::SetReference(t.f_areaInfoList, t.f_normalStageInfoLists, t.f_tutorialStageInfoList,
                         t.f_pickupStageInfoLists, t.f_eventNoDifficultyStageInfoList, t.f_dayOfWeekAreaInfoDictionary,
                         t.f_dayOfWeekStageInfoList, t.f_trainingGroundStageInfoList, t.f_strongEnemyStageInfoList);
  // Takes the area list, so it comes after the areas have been linked.
  SeriesInfo::SetReference(t.f_seriesInfoList, t.f_areaInfoList);
  // For categories whose settings lie in the shared dictionaries. Pickup and normal stages have
  // setting dictionaries of their own and go through SetReferenceDifficulty instead.
  const auto linkSettings = [&](StageCategory category) {
    StageSettingInfo::SetReferenceOther(t.f_stageSettingInfoDictionaries, category);
  };
  StageInfo::SetReferenceTutorial(t.f_tutorialStageInfoList);
  linkSettings(StageCategory::Tutorial);
  StageInfo::SetReferencePickup(t.f_pickupStageInfoLists);
  StageSettingInfo::SetReferenceDifficulty(t.f_pickupStageSettingInfoDictionaries);
  StageInfo::SetReferenceEventNoDifficulty(t.f_eventNoDifficultyStageInfoList);
  linkSettings(StageCategory::EventNoDifficulty);
  StageInfo::SetReferenceDayOfWeek(t.f_dayOfWeekStageInfoList);
  linkSettings(StageCategory::DayOfWeek);
  StageInfo::SetReferenceCommon(t.f_normalStageInfoLists);
  StageSettingInfo::SetReferenceDifficulty(t.f_normalStageSettingInfoDictionaries);
  StageInfo::SetReferenceTrainingGround(t.f_trainingGroundStageInfoList);
  linkSettings(StageCategory::TrainingGround);
  StageInfo::SetReferenceStrongEnemy(t.f_strongEnemyStageInfoList);
  linkSettings(StageCategory::StrongEnemy);

  CharacterInfo::SetReferenceBase(t.f_characterBaseInfoList);
  CharacterInfo::SetReferenceCommon(t.f_characterInfoList);
  // Reads the base characters, which were linked two steps before.
  CharacterNameInfo::SetReference(t.f_characterNameInfoList, t.f_characterBaseInfoList);
  LevelUpInfo::SetReference(t.f_levelUpInfoDictionary);
  SpecialMoveInfo::SetReference(t.f_specialMoveInfoList, t.f_specialMoveClipInfoList,
                                t.f_specialMovePartnerConditionInfoDictionary);
  ClubGiftInfo::SetReference(t.f_clubGiftInfoList, t.f_clubFanInfoList);

  RankingInfo::SetReference(t.f_rankingInfoList, t.f_itemInfoLists);
  StageInfo::SetReferenceRanking(t.f_rankingStageInfoList);
  linkSettings(StageCategory::Ranking);
  DummyTeamInfo::SetReference(t.f_rankingDummyTeamInfoList);
  // Runs whether or not periods were moved, unlike the ChangeEventTimeAtMasterData calls for the
  // same banners at the end.
  BannerInfo::SetEventInfoTime(t.f_newsBannerInfoList);
  BannerInfo::SetEventInfoTime(t.f_footerBannerInfoList);
  ScoreAttackInfo::SetReference(t.f_scoreAttackInfoList);
  GachaStepUpInfo::SetReference(t.f_gachaStepUpInfoList, t.f_gachaInfoLists);
  ItemInfo::SetReference(t.f_itemInfoList);
  SecretBookInfo::SetReference(t.f_secretBookInfoList);
  MissionInfo::SetReference(t.f_missionInfoLists);
  BeginnersGuideSheetInfo::SetReference(t.f_beginnersGuideSheetInfoList,
                                        t.f_missionInfoLists[DataMissionType::BeginnersGuide]);

  StageInfo::SetReferenceMulti(t.f_multiStageInfoList);
  StageInfo::SetEventInfoTimeMulti(t.f_multiStageInfoList);
  // Two categories of settings go with the single list of multi stages.
  linkSettings(StageCategory::Stadium);
  linkSettings(StageCategory::Friend);
  DummyTeamInfo::SetReference(t.f_multiDummyTeamInfoList);
  SpecialRewardInfo::SetReference(t.f_specialRewardInfoDictionary);
  CoachInfo::SetReference(t.f_fixedCoachInfoList);
  ManagerInfo::SetReference(t.f_fixedManagerInfoList);

  // With no moved periods the work ends here. What follows applies the moves to records that are
  // already linked, so it must stay last.
  if (!timesMoved) return;
  MoveRecords(t);
  AreaInfo::SetEventTime(t.f_areaInfoList, t.f_dayOfWeekAreaInfoDictionary);
  GachaInfo::SetEventTime(t.f_gachaInfoDictionary);
  MissionInfo::SetEventTime(t.f_missionInfoLists);
  StageInfo::ChangeEventTimeAtMasterDataMulti(t.f_multiStageInfoList);
  BannerInfo::ChangeEventTimeAtMasterData(t.f_newsBannerInfoList);
  BannerInfo::ChangeEventTimeAtMasterData(t.f_footerBannerInfoList);
  ItemInfo::SetEventTime(t.f_itemInfoList);
}

// Teams of the computer

namespace {
// An ID of -1 means no team and leaves the pointer as it was. Any other ID overwrites it, with
// null if the look-up finds nothing. With enemyTeamID 7, teamID -1 and Lv2, enemyTeamInfo becomes
// team 7 of Lv2 and teamInfo is not touched.
void SetReferenceTeamStageInfo(const RecordList<StageInfo>& stageInfos, Level difficultyLevel) {
  for (StageInfo* stage : stageInfos) {
    if (stage->enemyTeamID != -1) stage->enemyTeamInfo = Data::GetTeamInfo(stage->enemyTeamID, difficultyLevel);
    if (stage->teamID != -1) stage->teamInfo = Data::GetTeamInfo(stage->teamID, difficultyLevel);
  }
}

// The level is both the index of the list and the key of the look-up, so the same team ID can lead
// to a different team on each difficulty.
void SetReferenceTeamStageInfo(const StageInfo::Lists& stageInfos) {
  for (Level level : {Level::Lv1, Level::Lv2, Level::Lv3}) SetReferenceTeamStageInfo(stageInfos[+level], level);
}

// For a lone stage, which may be null. Only the enemy team is set; teamID is not looked at.
void SetReferenceTeamStageInfo(StageInfo* stageInfo) {
  if (stageInfo != nullptr && stageInfo->enemyTeamID != -1)
    stageInfo->enemyTeamInfo = Data::GetTeamInfo(stageInfo->enemyTeamID, Level::Lv1);
}

}  // namespace

// Picks the stages that a group's teams can appear in. The first four groups share the normal
// stages, so loading any of them looks up the teams of all three levels again. Stages without
// difficulties use Lv1.
void LinkStagesOfTeams(DataTables& t, DataGroup group) {
  switch (group) {
    case DataGroup::Team00:
    case DataGroup::Team10:
    case DataGroup::Team20:
    case DataGroup::TeamTest: return SetReferenceTeamStageInfo(t.f_normalStageInfoLists);
    case DataGroup::TeamPickup: return SetReferenceTeamStageInfo(t.f_pickupStageInfoLists);
    case DataGroup::TeamTutorial: return SetReferenceTeamStageInfo(t.f_tutorialStageInfoList, Level::Lv1);
    case DataGroup::TeamEventNoDifficulty:
      return SetReferenceTeamStageInfo(t.f_eventNoDifficultyStageInfoList, Level::Lv1);
    case DataGroup::TeamDayOfWeek: return SetReferenceTeamStageInfo(t.f_dayOfWeekStageInfoList, Level::Lv1);
    case DataGroup::TeamTrainingGround: return SetReferenceTeamStageInfo(t.f_trainingGroundStageInfoList, Level::Lv1);
    case DataGroup::TeamStrongEnemy: return SetReferenceTeamStageInfo(t.f_strongEnemyStageInfoList, Level::Lv1);
    // These teams are reached through dummy team records, so the call LinkCommon made for this
    // list is repeated after the group's teams have been linked.
    case DataGroup::TeamMulti: return DummyTeamInfo::SetReference(t.f_multiDummyTeamInfoList);
    case DataGroup::TeamRanking: return DummyTeamInfo::SetReference(t.f_rankingDummyTeamInfoList);
    case DataGroup::TeamRankingBoss: return SetReferenceTeamStageInfo(t.f_rankingBossStageInfo);
    default: return;
  }
}

// Characters come first, then teams, then stages, except for the ranking boss. Other groups ignore
// the options, which may then be empty.
void LinkTeams(DataTables& t, DataGroup group, std::span<const int32_t> options) {
  if (group != DataGroup::TeamRankingBoss) {
    CharacterInfo::SetReferenceFixed(t.f_fixedCharacterInfoLists);
    TeamInfo::SetReference(t.f_fixedCharacterInfoList);
    return LinkStagesOfTeams(t, group);
  }
  // The ranking boss needs at least three options; the first is not read here.
  const int32_t bossLevel = options[1], rivalTeamID = options[2];
  TeamInfo::SetReference(t.f_fixedCharacterInfoList, rivalTeamID);
  LinkStagesOfTeams(t, group);
  // The boss's characters are reached through the stage's enemy team, so they can be set only
  // after teams and stage are linked. Without a stage or a team found for it, this step is skipped
  // and the rest still runs.
  if (t.f_rankingBossStageInfo != nullptr && t.f_rankingBossStageInfo->enemyTeamInfo != nullptr)
    CharacterInfo::SetReferenceFixedRankingBoss(t.f_rankingBossStageInfo->enemyTeamInfo->memberInfos, bossLevel);
  StageInfo::SetReferenceRankingBoss(t.f_rankingBossStageInfoList);
  StageSettingInfo::SetReferenceRankingBoss(t.f_rankingBossStageSettingDictionary);
}

}  // namespace Orvane
