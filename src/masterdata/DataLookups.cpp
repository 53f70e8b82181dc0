#include "masterdata/Data.h"
#include "masterdata/DataTables.h"

namespace Orvane {

namespace {
template <class Map>
auto Find(Map& map, const typename Map::value_type::first_type& key) {
  auto* entry = map.Find(key);
  return entry != nullptr ? *entry : nullptr;
}
}  // namespace

// Whole tables

#define ALL(Getter, field) \
  auto Data::Getter()->decltype(DataTables::field)& { return tables().field; }
ALL(GetEventMissionScheduleInfoList, f_eventMissionScheduleInfoList)
ALL(GetCommonMatchTalkInfoList, f_commonMatchTalkInfoList)
ALL(GetSpecialMatchTalkInfoList, f_specialMatchTalkInfoList)
ALL(GetEventNoDifficultyStageInfoList, f_eventNoDifficultyStageInfoList)
ALL(GetTutorialStageInfoList, f_tutorialStageInfoList)
ALL(GetRankingBossStageInfoList, f_rankingBossStageInfoList)
ALL(GetSchoolInfoList, f_schoolInfoList)
ALL(GetAffiliationInfoList, f_affiliationInfoList)
ALL(GetAffiliationCategorizeInfoList, f_affiliationCategorizeInfoList)
ALL(GetCharacterKizunaInfoList, f_characterKizunaInfoList)
ALL(GetCharacterNameInfoLIst, f_characterNameInfoList)
ALL(GetCharacterPhysicsInfoList, f_characterPhysicsInfoList)
ALL(GetCharacterSizeInfoList, f_characterSizeInfoList)
ALL(GetCharacterSkillInfoList, f_characterSkillInfoList)
ALL(GetCharacterEvolutionInfoList, f_characterEvolutionInfoList)
ALL(GetCharacterWeightInfoList, f_characterWeightInfoList)
ALL(GetRarityInfoList, f_rarityInfoList)
ALL(GetSkillInfoList, f_skillInfoList)
ALL(GetStrengtheningExpInfoList, f_strengtheningExpInfoList)
ALL(GetBallSpeedDownInfo, f_ballSpeedDownInfoList)
ALL(GetCharacterBookInfoList, f_characterBookInfoList)
ALL(GetExpTableInfoList, f_expTableInfoList)
ALL(GetLimitBreakExpTableInfoList, f_limitBreakExpTableInfoList)
ALL(GetAccessoriesInfoList, f_accessoriesInfoList)
ALL(GetCharacterAnimationInfoList, f_characterAnimationInfoList)
ALL(GetCharacterBodyModelInfoList, f_characterBodyModelInfoList)
ALL(GetCharacterFigureInfoList, f_characterFigureInfoList)
ALL(GetCharacterUniformInfoList, f_characterUniformInfoList)
ALL(GetSignInfoList, f_signInfoList)
ALL(GetSpecialMoveExpTableInfoList, f_specialMoveExpTableInfoList)
ALL(GetSpecialMoveGradeInfoList, f_specialMoveGradeInfoList)
ALL(GetSpecialMoveInfoList, f_specialMoveInfoList)
ALL(GetSpecialMoveOverrideConditionInfoList, f_specialMoveOverrideConditionInfoList)
ALL(GetHomeCharacterInfoList, f_homeCharacterInfoList)
ALL(GetClubFanInfoList, f_clubFanInfoList)
ALL(GetScoreAttackInfoList, f_scoreAttackInfoList)
ALL(GetRankingInfoList, f_rankingInfoList)
ALL(GetLeagueMatchInfoList, f_leagueMatchInfoList)
ALL(GetFixedCharacterDifficultyParamInfoList, f_fixedCharacterDifficultyParamInfoList)
ALL(GetFixedCharacterRankingBossParamInfoList, f_fixedCharacterRankingBossParamInfoList)
ALL(GetBallInfoList, f_ballInfoList)
ALL(GetFieldInfoList, f_fieldInfoList)
ALL(GetGimmickInfoList, f_gimmickInfoList)
ALL(GetPlaceInfoList, f_placeInfoList)
ALL(GetFieldShadowInfoList, f_fieldShadowInfoList)
ALL(GetFriendLimitInfoList, f_friendLimitInfoList)
ALL(GetFriendBattleFieldInfoList, f_friendBattleFieldInfoList)
ALL(GetFriendBattleRuleInfoList, f_friendBattleRuleInfoList)
ALL(GetFriendSupportRewardInfoList, f_friendSupportRewardInfoList)
ALL(GetGachaStepUpInfoList, f_gachaStepUpInfoList)
ALL(GetGlobalDropInfoList, f_globalDropInfoList)
ALL(GetEquipmentInfoList, f_equipmentInfoList)
ALL(GetSecretBookInfoList, f_secretBookInfoList)
ALL(GetItemInfoList, f_itemInfoList)
ALL(GetStampList, f_stampInfoList)
ALL(GetBeginnersGuideSheetInfoList, f_beginnersGuideSheetInfoList)
ALL(GetEventCardMissionSheetInfoList, f_eventCardMissionSheetInfoList)
ALL(GetMatchingStickerInfo, f_matchingStickerInfoList)
ALL(GetClassInfoList, f_classInfoList)
ALL(GetBannedWordInfoList, f_bannedWordInfoList)
ALL(GetAvaliableWordInfoList, f_avaliableWordInfoList)
ALL(GetQ7iDInfoList, f_q7iDInfoList)
ALL(GetPreregisterRewardInfoList, f_preregisterRewardInfoList)
ALL(GetProvisionalContractInfoList, f_provisionalContactInfoList)
ALL(GetRecordInfoList, f_recordInfoList)
ALL(GetLimitedTimeRecordInfoList, f_limitedTimeRecordInfoList)
ALL(GetPuppetInfoList, f_puppetInfoList)
ALL(GetShopItemIconInfoList, f_shopItemIconInfoList)
ALL(GetSoundGroupInfoList, f_soundGroupInfoList)
ALL(GetCharacterVoiceInfoList, f_characterVoiceInfoList)
ALL(GetAnnouncerVoiceInfoList, f_announcerVoiceInfoList)
ALL(GetGoalClipInfoList, f_goalClipInfoList)
ALL(GetLineupClipInfoList, f_lineupClipInfoList)
ALL(GetAnnouncerInfoList, f_announcerInfoList)
ALL(GetFormationInfoList, f_formationInfoList)
ALL(GetTacticsInfoList, f_tacticsInfoList)
ALL(GetTeamClassInfoList, f_teamClassInfoList)
ALL(GetTipsInfoList, f_tipsNormalInfoList)
ALL(GetTitleInfoList, f_titleInfoList)
ALL(GetURLInfoList, f_urlInfoList)
ALL(GetPowerUpBoardIconInfoList, f_powerUpBoardIconInfoList)
ALL(GetTacticsPositionInfoList, f_tacticsPositionInfoList)
ALL(GetFormationPositionInfoList, f_formationPositionInfoList)
ALL(GetStageGimmickPositionInfoList, f_stageGimmickPositionInfoList)
ALL(GetTutorialPositionInfoList, f_tutorialPositionInfoList)
ALL(GetTrainingPositionInfoList, f_trainingPositionInfoList)
ALL(GetStatusConditionInfoList, f_statusConditionInfoDictionary)
ALL(GetHomeCharacterInfoDictionary, f_homeCharacterInfoDictionary)
ALL(GetEventInfoDictionary, f_eventInfoDictionary)
ALL(GetEventDateTimeInfoDictionary, f_eventDateTimeInfoDictionary)
#undef ALL

// Records by their key

#define BY_KEY(Getter, Key, field) \
  auto Data::Getter(Key key)->decltype(DataTables::field)::value_type::second_type { return Find(tables().field, key); }
BY_KEY(GetItemInfo, int32_t, f_itemInfoDictionary)
BY_KEY(GetAreaInfo, int32_t, f_areaInfoDictionary)
BY_KEY(GetRankingInfo, int32_t, f_rankingInfoDictionary)
BY_KEY(GetAchievementInfo, int32_t, f_achievementInfoDictionary)
BY_KEY(GetProhibitionInfo, int32_t, f_prohibitionInfoDictionary)
BY_KEY(GetCharacterKizunaInfo, int32_t, f_characterKizunaInfoDictionary)
BY_KEY(GetCharacterNameInfo, int32_t, f_characterNameInfoDictionary)
BY_KEY(GetCharacterFeatureInfo, int32_t, f_characterFeatureInfoDictionary)
BY_KEY(GetCharacterSkillInfo, int32_t, f_characterSkillInfoDictionary)
BY_KEY(GetCharacterSpecialSkillInfo, int32_t, f_characterSpecialSkillInfoDictionary)
BY_KEY(GetLimitBreakExpTableInfo, int32_t, f_limitBreakExpTableInfoDictionary)
BY_KEY(GetLimitBreakUpInfo, Define::FieldPosition, f_limitBreakUpInfoDictionary)
BY_KEY(GetCharacterFigureInfo, int32_t, f_characterFigureInfoDictionary)
BY_KEY(GetSpecialMoveExpTableInfo, int32_t, f_specialMoveExpTableInfoDictionary)
BY_KEY(GetSpecialMoveInfo, int32_t, f_specialMoveInfoDictionary)
BY_KEY(GetHomeCharacterInfo, int32_t, f_homeCharacterInfoDictionary)
BY_KEY(GetClubGiftInfo, int32_t, f_clubGiftInfoDictionary)
BY_KEY(GetScoreAttackInfo, int32_t, f_scoreAttackInfoDictionary)
BY_KEY(GetEventInfo, int32_t, f_eventInfoDictionary)
BY_KEY(GetEventDateTimeInfo, Define::EventDateTimeType, f_eventDateTimeInfoDictionary)
BY_KEY(GetScoreAttackTypeInfo, int32_t, f_scoreAttackTypeInfoDictionary)
BY_KEY(GetMiniConventionTypeInfo, int32_t, f_miniConventionTypeInfoDictionary)
BY_KEY(GetScoreAttackTypeInfoSet, int32_t, f_scoreAttackTypeInfoSetDictionary)
BY_KEY(GetMiniConventionTypeInfoSet, int32_t, f_miniConventionTypeInfoSetDictionary)
BY_KEY(GetLeagueMatchInfo, int32_t, f_leagueMatchInfoDictionary)
BY_KEY(GetFriendLimitInfo, int32_t, f_friendLimitInfoDictionary)
BY_KEY(GetFriendBattleRuleInfo, int32_t, f_friendBattleRuleInfoDictionary)
BY_KEY(GetSpecialmoveRouletteInfo, int32_t, f_specialMoveRouletteInfoDictionary)
BY_KEY(GetGachaInfo, int32_t, f_gachaInfoDictionary)
BY_KEY(GetGachaEffectInfo, int32_t, f_gachaEffectInfoListDictionary)
BY_KEY(GetEquipmentInfo, int32_t, f_equipmentInfoDictionary)
BY_KEY(GetSecretBookInfo, int32_t, f_secretBookInfoDictionary)
BY_KEY(GetEquipmentExpTableInfo, int32_t, f_equipmentExpTableInfoDictionary)
BY_KEY(GetStickerInfo, int32_t, f_stickerInfoDictionary)
BY_KEY(GetLoginBonusInfo, int32_t, f_loginBonusInfoLDictionary)
BY_KEY(GetLoginBonusRewardTableInfo, int32_t, f_loginBonusRewardTableInfoDictionary)
BY_KEY(GetMailInfo, Define::MailType, f_mailInfoDictionary)
BY_KEY(GetParticipationInfo, int32_t, f_participationInfoDictionary)
BY_KEY(GetSpecialRewardConditionInfo, int32_t, f_specialRewardConditionInfoDictionary)
BY_KEY(GetShopInfo, int32_t, f_shopInfoDictionary)
BY_KEY(GetShopItemCategoryInfo, Define::ShopItemCategory, f_shopItemCategoryInfoDictionary)
BY_KEY(GetCoachExpTableInfo, int32_t, f_coachExpTableInfoDictionary)
BY_KEY(GetManagerExpTableInfo, int32_t, f_managerExpTableInfoDictionary)
BY_KEY(GetCharacterUniformInfo, int32_t, f_characterUniformInfoDictionary)
BY_KEY(GetStatusConditionInfo, int32_t, f_statusConditionInfoDictionary)
#undef BY_KEY

#define FIRST(Getter, Key, field, member)                                                           \
  auto Data::Getter(Key key)->decltype(DataTables::field)::value_type {                             \
    return First(tables().field, [&](const auto& record) { return record.member == key; }); \
  }
FIRST(GetCommonMatchTalkInfo, int32_t, f_commonMatchTalkInfoList, ID)
FIRST(GetSpecialMatchTalkInfo, int32_t, f_specialMatchTalkInfoList, ID)
FIRST(GetFormMatchInfo, uint32_t, f_formMatchInfoList, name)
FIRST(GetSeriesInfo, int32_t, f_seriesInfoList, ID)
FIRST(GetChanceGameInfo, int32_t, f_chanceGameInfoList, ID)
FIRST(GetChanceGameCharacterInfo, Define::DayOfWeek, f_chanceGameCharacterInfoList, dayOfWeek)
FIRST(GetSchoolInfo, int32_t, f_schoolInfoList, no)
FIRST(GetAffiliationInfo, int32_t, f_affiliationInfoList, no)
FIRST(GetPuppetInfo, int32_t, f_puppetInfoList, ID)
FIRST(GetCharacterPhysicsInfo, std::string_view, f_characterPhysicsInfoList, name)
FIRST(GetCharacterSizeInfo, Define::CharacterSizeType, f_characterSizeInfoList, type)
FIRST(GetCharacterEvolutionInfo, int32_t, f_characterEvolutionInfoList, ID)
FIRST(GetCharacterWeightInfo, std::string_view, f_characterWeightInfoList, name)
FIRST(GetGrowthBaseInfo, std::string_view, f_growthBaseInfoList, name)
FIRST(GetRarityInfo, Define::Rarity, f_rarityInfoList, rarity)
FIRST(GetSkillInfo, int32_t, f_skillInfoList, ID)
FIRST(GetSpecialSkillInfo, int32_t, f_specialSkillInfoList, ID)
FIRST(GetKizunaInfo, int32_t, f_kizunaInfoList, ID)
FIRST(GetStepPointInfo, int32_t, f_stepPointInfoList, step)
FIRST(GetStrengtheningExpInfo, int32_t, f_strengtheningExpInfoList, count)
FIRST(GetCharacterBookInfo, int32_t, f_characterBookInfoList, characterID)
FIRST(GetExpTableInfo, int32_t, f_expTableInfoList, level)
FIRST(GetAccessoriesInfo, int32_t, f_accessoriesInfoList, ID)
FIRST(GetAccessoriesInfo, std::string_view, f_accessoriesInfoList, name)
FIRST(GetCharacterAnimationInfo, int32_t, f_characterAnimationInfoList, ID)
FIRST(GetCharacterBodyModelInfo, int32_t, f_characterBodyModelInfoList, ID)
FIRST(GetSignInfo, int32_t, f_signInfoList, ID)
FIRST(GetSpecialMoveGradeInfo, Define::SpecialMoveHighgradeLine, f_specialMoveGradeInfoList, line)
FIRST(GetClubFanInfo, int32_t, f_clubFanInfoList, ID)
FIRST(GetClubFanAddInfo, Define::Rarity, f_clubFanAddInfoList, rarity)
FIRST(GetDioramaInfo, int32_t, f_dioramaInfoList, ID)
FIRST(GetHomeBgInfo, int32_t, f_homeBgInfoList, ID)
FIRST(GetFixedCharacterDifficultyParamInfo, Define::DifficultyLevel, f_fixedCharacterDifficultyParamInfoList,
      difficultyLevel)
FIRST(GetFixedCharacterRankingBossParamInfo, int32_t, f_fixedCharacterRankingBossParamInfoList, bossLevel)
FIRST(GetBallInfo, int32_t, f_ballInfoList, ID)
FIRST(GetFieldInfo, int32_t, f_fieldInfoList, ID)
FIRST(GetGimmickInfo, int32_t, f_gimmickInfoList, ID)
FIRST(GetEntryGimmickListInfo, int32_t, f_entryGimmickInfoList, ID)
FIRST(GetPlaceInfo, int32_t, f_placeInfoList, ID)
FIRST(GetFieldShadowInfo, int32_t, f_fieldShadowInfoList, ID)
FIRST(GetFixedItemListInfo, int32_t, f_fixedItemListInfoList, ID)
FIRST(GetStampInfo, int32_t, f_stampInfoList, ID)
FIRST(GetDailyMissionSchaduleInfo, Define::DayOfWeek, f_dailyMissionScheduleInfoList, dayOfWeek)
FIRST(GetMultiModeInfo, int32_t, f_multiModeInfoList, ID)
FIRST(GetDataBattleSearchInfo, uint32_t, f_dataBattleSearchInfoList, nameHashCode)
FIRST(GetQ7iDInfo, int32_t, f_q7iDInfoList, statusPoint)
FIRST(GetProvisionalContractInfo, int32_t, f_provisionalContactInfoList, characterID)
FIRST(GetLimitedTimeRecordInfo, int32_t, f_limitedTimeRecordInfoList, ID)
FIRST(GetSoundGroupInfo, int32_t, f_soundGroupInfoList, ID)
FIRST(GetCharacterVoiceInfo, int32_t, f_characterVoiceInfoList, ID)
FIRST(GetAnnouncerVoiceInfo, int32_t, f_announcerVoiceInfoList, ID)
FIRST(GetGoalClipInfo, int32_t, f_goalClipInfoList, ID)
FIRST(GetLineupClipInfo, int32_t, f_lineupClipInfoList, ID)
FIRST(GetManagerEffectInfo, int32_t, f_managerEffectInfoList, ID)
FIRST(GetAnnouncerInfo, int32_t, f_announcerInfoList, ID)
FIRST(GetCOMInfo, int32_t, f_COMInfoList, ID)
FIRST(GetFormationInfo, int32_t, f_formationInfoList, ID)
FIRST(GetTacticsInfo, int32_t, f_tacticsInfoList, ID)
FIRST(GetTacticsOccurInfo, Define::InvocationCondition, f_tacticsOccurInfoList, invocationCondition)
FIRST(GetTeamColorInfo, int32_t, f_teamColorInfoList, ID)
FIRST(GetTeamClassInfo, int32_t, f_teamClassInfoList, ID)
FIRST(GetTitleInfo, int32_t, f_titleInfoList, ID)
FIRST(GetPowerUpBoardInfo, int32_t, f_powerUpBoardInfoList, ID)
FIRST(GetPowerUpBoardEffectInfo, int32_t, f_powerUpBoardEffectInfoList, ID)
FIRST(GetTacticsPositionInfo, int32_t, f_tacticsPositionInfoList, ID)
FIRST(GetFormationPositionInfo, int32_t, f_formationPositionInfoList, ID)
FIRST(GetStageGimmickPositionInfo, int32_t, f_stageGimmickPositionInfoList, ID)
FIRST(GetTutorialPositionInfo, int32_t, f_tutorialPositionInfoList, ID)
FIRST(GetTrainingPositionInfo, int32_t, f_trainingPositionInfoList, ID)
#undef FIRST

FineSaveProbabilityInfo* Data::GetFineSaveProbabilityInfo(int32_t diffPower) {
  return First(tables().f_fineSaveProbabilityInfoList,
               [&](const auto& record) { return record.powerMin <= diffPower && diffPower <= record.powerMax; });
}
PowerUpBoardGearInfo* Data::GetPowerUpBoardGearInfo(int32_t powerUpBoardID, int32_t gearNo) {
  return First(tables().f_powerUpBoardGearInfoList,
               [&](const auto& record) { return record.boardID == powerUpBoardID && record.gearNo == gearNo; });
}
PowerUpBoardIconInfo* Data::GetPowerUpBoardIconInfo(Define::CharacterFeatureType characterFeatureType,
                                                    int32_t characterFeatureArgument) {
  return First(tables().f_powerUpBoardIconInfoList, [&](const auto& record) {
    return record.characterFeatureType == characterFeatureType &&
           record.characterFeatureArgument == characterFeatureArgument;
  });
}

// One table or record of a family

namespace {
/// Null outside the levels, and for one that has no sheet.
template <class T>
T* AtLevel(std::array<T, 3>& levels, Define::DifficultyLevel level) {
  const auto index = static_cast<size_t>(+level);
  return index < levels.size() ? &levels[index] : nullptr;
}
template <class T>
T* AtLevel(std::array<std::optional<T>, 3>& levels, Define::DifficultyLevel level) {
  const auto index = static_cast<size_t>(+level);
  return index < levels.size() && levels[index] ? &*levels[index] : nullptr;
}
template <class Map>
auto FindIn(Map* map, int32_t key) {
  return map != nullptr ? Find(*map, key) : nullptr;
}
}  // namespace

#define ONE_OF(Record, Getter, Key, list) \
  RecordList<Record>* Data::Getter(Key key) { return list; }
ONE_OF(StageInfo, GetNormalStageInfoList, Define::DifficultyLevel, AtLevel(tables().f_normalStageInfoLists, key))
ONE_OF(StageInfo, GetPickupStageInfoList, Define::DifficultyLevel, AtLevel(tables().f_pickupStageInfoLists, key))
ONE_OF(TeamInfo, GetTeamInfoList, Define::DifficultyLevel, AtLevel(tables().f_teamInfoList, key))
ONE_OF(GachaEffectInfo, GetGachaEffectInfoList, Define::GachaDrawCount, tables().f_gachaEffectInfoLists.At(key))
ONE_OF(SoundCueInfo, GetSoundCueInfoList, SoundCueType, tables().f_soundCueInfoLists.At(key))
ONE_OF(AreaInfo, GetDayOfWeekAreaInfoList, Define::DayOfWeek, tables().f_dayOfWeekAreaInfoDictionary.Find(key))
ONE_OF(StickerInfo, GetStickerInfoList, Define::StickerType, tables().f_stickerInfoListDictionary.Find(key))
ONE_OF(LeagueSupportRewardInfo, GetLeagueSupportRewardInfoList, int32_t,
       tables().f_leagueSupportRewardInfoDictionary.Find(key))
ONE_OF(FriendSupportRewardInfo, GetFriendSupportRewardInfoList, int32_t,
       tables().f_friendSupportRewardInfoDictionary.Find(key))
ONE_OF(SpecialRewardInfo, GetSpecialRewardInfoList, int32_t, tables().f_specialRewardInfoDictionary.Find(key))
ONE_OF(ShopItemInfo, GetShopItemInfoList, int32_t, tables().f_shopItemInfoList.Find(key))
#undef ONE_OF

#define ITEMS(Type) \
  RecordList<ItemInfo>* Data::Get##Type##InfoList() { return &tables().f_itemInfoLists[ItemType::Type]; }
ITEMS(EvolutionMaterial)
ITEMS(StrengtheningMaterial)
ITEMS(GachaTicket)
ITEMS(BoostItem)
ITEMS(OtherItem)
#undef ITEMS

RecordList<MissionInfo>* Data::GetEventCardMissionInfoList() {
  return &tables().f_missionInfoLists[MissionType::EventCard];
}
MissionInfo* Data::GetMissionInfo(MissionType missionType, int32_t missionID) {
  const auto* missions = tables().f_missionInfoLists.At(missionType);
  return missions != nullptr ? records::Find(*missions, missionID) : nullptr;
}
SoundCueInfo* Data::GetSoundCueInfo(SoundCueType soundType, int32_t cueID) {
  const auto* cues = tables().f_soundCueInfoLists.At(soundType);
  return cues != nullptr ? First(*cues, [&](const auto& cue) { return cue.cueID == cueID; }) : nullptr;
}
TeamInfo* Data::GetTeamInfo(int32_t teamID, Define::DifficultyLevel difficultyLevel) {
  return FindIn(AtLevel(tables().f_teamInfoDictionary, difficultyLevel), teamID);
}
ShopItemInfo* Data::GetShopItemInfo(int32_t shopID, int32_t shopItemID) {
  return FindIn(tables().f_shopItemInfoDictionary.Find(shopID), shopItemID);
}
int32_t Data::GetScoreAttackID(int32_t rankingID) {
  const int32_t* ID = tables().f_scoreAttackConvertRankingIDDictionary.Find(rankingID);
  return ID != nullptr ? *ID : -1;
}
StageInfo* Data::GetRankingBossStageInfo() { return tables().f_rankingBossStageInfo; }
BelongingsInfo* Data::GetBelongingsInfo() { return tables().f_belongingsInfo; }
RangeInfo* Data::GetRangeInfo() { return tables().f_rangeInfo; }
RecordList<MonetizeInfo> Data::GetMonetizeInfoList() { return {}; }
MonetizeInfo* Data::GetMonetizeInfo(int32_t) { return nullptr; }

// Stages and characters, whose ID tells where they stand

StageInfo* Data::GetStageInfo(int32_t stageID, Define::DifficultyLevel difficultyLevel) {
  DataTables& t = tables();
  switch (StageInfo::GetCategory(stageID)) {
    case StageCategory::Normal: return FindIn(AtLevel(t.f_normalStageInfoDictionaries, difficultyLevel), stageID);
    case StageCategory::Pickup: return FindIn(AtLevel(t.f_pickupStageInfoDictionaries, difficultyLevel), stageID);
    case StageCategory::Tutorial: return records::Find(t.f_tutorialStageInfoList, stageID);
    case StageCategory::Stadium:
    case StageCategory::Friend: return Find(t.f_multiStageInfoDictionary, stageID);
    case StageCategory::Ranking: return Find(t.f_rankingStageInfoDictionary, stageID);
    case StageCategory::RankingBoss: return records::Find(t.f_rankingBossStageInfoList, stageID);
    case StageCategory::DayOfWeek: return Find(t.f_dayOfWeekStageInfoDictionary, stageID);
    case StageCategory::TrainingGround: return records::Find(t.f_trainingGroundStageInfoList, stageID);
    case StageCategory::StrongEnemy: return records::Find(t.f_strongEnemyStageInfoList, stageID);
    case StageCategory::EventNoDifficulty: return records::Find(t.f_eventNoDifficultyStageInfoList, stageID);
    default: return nullptr;
  }
}

StageSettingInfo* Data::GetStageSettingInfo(int32_t stageID, Define::DifficultyLevel difficultyLevel) {
  DataTables& t = tables();
  const StageCategory category = StageInfo::GetCategory(stageID);
  switch (category) {
    case StageCategory::RankingBoss: return Find(t.f_rankingBossStageSettingDictionary, stageID);
    case StageCategory::Normal:
      return FindIn(AtLevel(t.f_normalStageSettingInfoDictionaries, difficultyLevel), stageID);
    case StageCategory::Pickup:
      return FindIn(AtLevel(t.f_pickupStageSettingInfoDictionaries, difficultyLevel), stageID);
    default: return FindIn(t.f_stageSettingInfoDictionaries.At(category), stageID);
  }
}

CharacterInfo* Data::GetCharacterInfo(int32_t characterID, CharacterInfoType type,
                                      Define::DifficultyLevel difficultyLevel) {
  using enum CharacterInfoType;
  if (type == None) {
    const int32_t kind = characterID / 10'000'000;
    type = kind == 10 ? Definition : kind == 13 ? Fixation : kind == 49 ? Base : None;
  }
  DataTables& t = tables();
  switch (type) {
    case Base: return Find(t.f_characterBaseInfoDictionary, characterID);
    case Definition: return Find(t.f_characterInfoDictionary, characterID);
    case Fixation:
      if (difficultyLevel == Define::DifficultyLevel::None) return Find(t.f_fixedCharacterInfoDictionary, characterID);
      return FindIn(AtLevel(t.f_fixedCharacterInfoDictionaries, difficultyLevel), characterID);
    default: return nullptr;
  }
}

RecordList<CharacterInfo>* Data::GetCharacterInfoList(CharacterInfoType type, Define::DifficultyLevel difficultyLevel) {
  DataTables& t = tables();
  switch (type) {
    case CharacterInfoType::Base: return &t.f_characterBaseInfoList;
    case CharacterInfoType::Definition: return &t.f_characterInfoList;
    case CharacterInfoType::Fixation:
      return difficultyLevel == Define::DifficultyLevel::None ? &t.f_fixedCharacterInfoList
                                                              : AtLevel(t.f_fixedCharacterInfoLists, difficultyLevel);
    default: return nullptr;
  }
}

}  // namespace Orvane
