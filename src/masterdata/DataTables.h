#pragma once

#include "masterdata/Areas.h"
#include "masterdata/Events.h"
#include "masterdata/Fields.h"
#include "masterdata/Figures.h"
#include "masterdata/Friends.h"
#include "masterdata/Gachas.h"
#include "masterdata/Growth.h"
#include "masterdata/Home.h"
#include "masterdata/Items.h"
#include "masterdata/Missions.h"
#include "masterdata/Positions.h"
#include "masterdata/PowerUpBoards.h"
#include "masterdata/Rankings.h"
#include "masterdata/Shops.h"
#include "masterdata/Skills.h"
#include "masterdata/Sounds.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Staff.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "masterdata/Texts.h"

namespace Orvane {

/// The tables behind the look-ups, by the pass that reads them. A pass fills tables of its own, which take the place of
/// the old ones once it has ended: the game goes on looking things up while a worker reads sheets.

/// In lists where several records match, the first row answers.
template <class T, class Matches>
T* First(const RecordList<T>& list, Matches&& matches) {
  const auto record = std::ranges::find_if(list, [&](const T* record) { return matches(*record); });
  return record == list.end() ? nullptr : *record;
}

template <class K, class T>
using MapBy = engine::OrderedMap<K, T*>;

struct ImportantTables {
  std::unordered_map<int32_t, std::unordered_map<int32_t, std::string>> f_listTextDictionary;  // by list and number
  std::unordered_map<uint32_t, std::string> f_textDictionary;                                  // by the hash of the key
  std::unordered_map<uint32_t, ReplaceTextInfo*> f_replaceTextDictionary;
  std::unordered_map<int32_t, int32_t> f_defineParamDictionary;
  std::unordered_map<int32_t, bool> f_functionEnableDictionary;

  RecordList<FriendLimitInfo> f_friendLimitInfoList;
  RecordMap<FriendLimitInfo> f_friendLimitInfoDictionary;
  RecordMap<StickerInfo> f_stickerInfoDictionary;
  engine::OrderedMap<Define::StickerType, RecordList<StickerInfo>> f_stickerInfoListDictionary;
  RecordList<BannedWordInfo> f_bannedWordInfoList;
  RecordList<AvaliableWordInfo> f_avaliableWordInfoList;
  RecordList<TipsInfo> f_tipsNormalInfoList, f_tipsProverbInfoList, f_tipsVictoryInfoList, f_tipsWorldViewInfoList;
  RecordList<TitleInfo> f_titleInfoList;
  RecordList<URLInfo> f_urlInfoList;
};

struct CommonTables {
  // Areas and stages
  RecordList<AchievementInfo> f_achievementInfoList;
  RecordMap<AchievementInfo> f_achievementInfoDictionary;
  RecordList<AreaInfo> f_areaInfoList;
  RecordMap<AreaInfo> f_areaInfoDictionary;
  AreaInfo::DayOfWeekDictionary f_dayOfWeekAreaInfoDictionary;
  RecordList<SeriesInfo> f_seriesInfoList;
  RecordList<CommonMatchTalkInfo> f_commonMatchTalkInfoList;
  RecordList<SpecialMatchTalkInfo> f_specialMatchTalkInfoList;
  RecordList<FormMatchInfo> f_formMatchInfoList;
  RecordMap<ProhibitionInfo> f_prohibitionInfoDictionary;
  StageInfo::Lists f_normalStageInfoLists, f_pickupStageInfoLists;
  StageInfo::Dictionaries f_normalStageInfoDictionaries, f_pickupStageInfoDictionaries;
  StageSettingInfo::DifficultyDictionaries f_normalStageSettingInfoDictionaries, f_pickupStageSettingInfoDictionaries;
  StageSettingInfo::CategoryDictionaries f_stageSettingInfoDictionaries;
  RecordList<StageInfo> f_tutorialStageInfoList, f_eventNoDifficultyStageInfoList, f_trainingGroundStageInfoList;
  RecordList<StageInfo> f_strongEnemyStageInfoList, f_dayOfWeekStageInfoList, f_rankingStageInfoList;
  RecordMap<StageInfo> f_dayOfWeekStageInfoDictionary, f_rankingStageInfoDictionary;
  // Stadium and friend battles
  RecordList<StageInfo> f_multiStageInfoList;
  RecordMap<StageInfo> f_multiStageInfoDictionary;
  RecordList<MultiModeInfo> f_multiModeInfoList;
  RecordMap<ParticipationInfo> f_participationInfoDictionary;
  RecordList<DataBattleSearchInfo> f_dataBattleSearchInfoList;
  RecordList<MatchingStickerInfo> f_matchingStickerInfoList;
  RecordList<ClassInfo> f_classInfoList;
  RecordList<DummyTeamInfo> f_rankingDummyTeamInfoList, f_multiDummyTeamInfoList;
  TeamPowerGroupInfo::Dictionary f_rankingTeamPowerGroupInfoDictionary;
  RecordList<TeamPowerGroupInfo> f_multiTeamPowerGroupInfoList;
  RecordList<FriendBattleFieldInfo> f_friendBattleFieldInfoList;
  RecordList<FriendBattleRuleInfo> f_friendBattleRuleInfoList;
  RecordMap<FriendBattleRuleInfo> f_friendBattleRuleInfoDictionary;
  RecordList<FriendSupportRewardInfo> f_friendSupportRewardInfoList;
  engine::OrderedMap<int32_t, RecordList<FriendSupportRewardInfo>> f_friendSupportRewardInfoDictionary;

  // Pitches
  RecordList<BallInfo> f_ballInfoList;
  RecordList<FieldInfo> f_fieldInfoList;
  RecordList<GimmickInfo> f_gimmickInfoList;
  RecordList<EntryGimmickListInfo> f_entryGimmickInfoList;
  RecordList<PlaceInfo> f_placeInfoList;
  RecordList<FieldShadowInfo> f_fieldShadowInfoList;
  RecordList<FixedItemListInfo> f_fixedItemListInfoList;
  RecordMap<SpecialMoveRouletteInfo> f_specialMoveRouletteInfoDictionary;
  RecordMap<StatusConditionInfo> f_statusConditionInfoDictionary;

  // Home
  RecordList<PuppetInfo> f_puppetInfoList;
  RecordList<ClubFanInfo> f_clubFanInfoList;
  RecordList<ClubGiftInfo> f_clubGiftInfoList;
  RecordMap<ClubGiftInfo> f_clubGiftInfoDictionary;
  RecordList<ClubFanAddInfo> f_clubFanAddInfoList;
  RecordList<DioramaInfo> f_dioramaInfoList;
  RecordList<HomeBgInfo> f_homeBgInfoList;
  RecordList<BannerInfo> f_newsBannerInfoList, f_footerBannerInfoList;

  // Events and rankings
  RecordMap<EventInfo> f_eventInfoDictionary;
  MapBy<Define::EventDateTimeType, EventDateTimeInfo> f_eventDateTimeInfoDictionary;
  RecordList<RankingInfo> f_rankingInfoList;
  RecordMap<RankingInfo> f_rankingInfoDictionary;
  RecordList<ScoreAttackInfo> f_scoreAttackInfoList;
  RecordMap<ScoreAttackInfo> f_scoreAttackInfoDictionary;
  engine::OrderedMap<int32_t, int32_t> f_scoreAttackConvertRankingIDDictionary;
  RecordMap<ScoreAttackTypeInfo> f_scoreAttackTypeInfoDictionary;
  RecordMap<ScoreAttackTypeInfoSet> f_scoreAttackTypeInfoSetDictionary;
  RecordMap<MiniConventionEntryInfo> f_miniConventionTypeInfoDictionary;
  RecordMap<MiniConventionEntryInfoSet> f_miniConventionTypeInfoSetDictionary;
  RecordList<LeagueMatchInfo> f_leagueMatchInfoList;
  RecordMap<LeagueMatchInfo> f_leagueMatchInfoDictionary;
  engine::OrderedMap<int32_t, RecordList<LeagueSupportRewardInfo>> f_leagueSupportRewardInfoDictionary;

  // Gachas, items and shops
  GachaInfo::Lists f_gachaInfoLists;
  RecordMap<GachaInfo> f_gachaInfoDictionary;
  RecordList<GachaStepUpInfo> f_gachaStepUpInfoList;
  RecordList<GachaWeeklyRotationInfo> f_gachaWeeklyRotationInfoList;
  GachaEffectInfo::Lists f_gachaEffectInfoLists;
  RecordMap<GachaEffectInfo> f_gachaEffectInfoListDictionary;
  RecordList<ChanceGameInfo> f_chanceGameInfoList;
  RecordList<ChanceGameCharacterInfo> f_chanceGameCharacterInfoList;
  RecordList<GlobalDropInfo> f_globalDropInfoList;
  BelongingsInfo* f_belongingsInfo = nullptr;
  RecordList<ItemInfo> f_itemInfoList;
  RecordMap<ItemInfo> f_itemInfoDictionary;
  ItemInfo::CategoryLists f_itemInfoLists;
  RecordList<EquipmentInfo> f_equipmentInfoList;
  RecordMap<EquipmentInfo> f_equipmentInfoDictionary;
  RecordMap<EquipmentExpTableInfo> f_equipmentExpTableInfoDictionary;
  RecordList<SecretBookInfo> f_secretBookInfoList;
  RecordMap<SecretBookInfo> f_secretBookInfoDictionary;
  RecordList<StampInfo> f_stampInfoList;
  RecordList<ShopInfo> f_shopInfoList;
  RecordMap<ShopInfo> f_shopInfoDictionary;
  MapBy<Define::ShopItemCategory, ShopItemCategoryInfo> f_shopItemCategoryInfoDictionary;
  RecordList<ShopItemIconInfo> f_shopItemIconInfoList;

  // Missions, mails and records
  MissionInfo::Lists f_missionInfoLists;  // those of events and trial contracts come with loads of their own
  RecordList<DailyMissionScheduleInfo> f_dailyMissionScheduleInfoList;
  RecordList<BeginnersGuideSheetInfo> f_beginnersGuideSheetInfoList;
  RecordList<EventMissionScheduleInfo> f_eventMissionScheduleInfoList;
  RecordList<EventCardMissionSheetInfo> f_eventCardMissionSheetInfoList;
  RecordList<LoginBonusInfo> f_loginBonusInfoList;
  RecordMap<LoginBonusInfo> f_loginBonusInfoLDictionary;
  RecordList<LoginBonusRewardTableInfo> f_loginBonusRewardTableInfoList;
  RecordMap<LoginBonusRewardTableInfo> f_loginBonusRewardTableInfoDictionary;
  RecordList<MailInfo> f_mailInfoList;
  MapBy<Define::MailType, MailInfo> f_mailInfoDictionary;
  RecordList<SpecialRewardConditionInfo> f_specialRewardConditionInfoList;
  RecordMap<SpecialRewardConditionInfo> f_specialRewardConditionInfoDictionary;
  SpecialRewardInfo::Dictionary f_specialRewardInfoDictionary;
  RecordList<Q7iDInfo> f_q7iDInfoList;
  RecordList<PresentCodeInfo> f_presentCodeInfoList;
  RecordList<PreregisterRewardInfo> f_preregisterRewardInfoList;
  RecordList<ProvisionalContractInfo> f_provisionalContactInfoList;
  RecordList<RecordInfo> f_recordInfoList;
  RecordList<LimitedTimeRecordInfo> f_limitedTimeRecordInfoList;
};

struct Common2Tables {
  // Characters
  RecordList<AffiliationInfo> f_affiliationInfoList;
  RecordList<AffiliationCategorizeInfo> f_affiliationCategorizeInfoList;
  RecordList<SchoolInfo> f_schoolInfoList;
  RecordList<CharacterInfo> f_characterBaseInfoList, f_characterInfoList;
  RecordMap<CharacterInfo> f_characterBaseInfoDictionary, f_characterInfoDictionary;
  RecordList<CharacterKizunaInfo> f_characterKizunaInfoList;
  RecordMap<CharacterKizunaInfo> f_characterKizunaInfoDictionary;
  RecordList<CharacterNameInfo> f_characterNameInfoList;
  RecordMap<CharacterNameInfo> f_characterNameInfoDictionary;
  RecordList<CharacterPhysicsInfo> f_characterPhysicsInfoList;
  RecordList<CharacterSizeInfo> f_characterSizeInfoList;
  RecordList<CharacterWeightInfo> f_characterWeightInfoList;
  RecordList<CharacterSkillInfo> f_characterSkillInfoList;
  RecordMap<CharacterSkillInfo> f_characterSkillInfoDictionary;
  RecordList<CharacterSpecialSkillInfo> f_characterSpecialSkillInfoList;
  RecordMap<CharacterSpecialSkillInfo> f_characterSpecialSkillInfoDictionary;
  RecordList<CharacterEvolutionInfo> f_characterEvolutionInfoList;
  RecordList<CharacterSeriesInfo> f_characterSeriesInfoList;
  RecordList<CharacterBookInfo> f_characterBookInfoList;
  RecordList<CharacterFeatureInfo> f_characterFeatureInfoList;
  RecordMap<CharacterFeatureInfo> f_characterFeatureInfoDictionary;
  RecordList<SkillInfo> f_skillInfoList;
  RecordList<SpecialSkillInfo> f_specialSkillInfoList;
  RecordList<KizunaInfo> f_kizunaInfoList;
  RecordList<FixedCharacterDifficultyParamInfo> f_fixedCharacterDifficultyParamInfoList;

  // Growth
  RecordList<GrowthBaseInfo> f_growthBaseInfoList;
  RecordList<RarityInfo> f_rarityInfoList;
  RecordList<StepPointInfo> f_stepPointInfoList;
  RecordList<StrengtheningExpInfo> f_strengtheningExpInfoList;
  RecordList<BallSpeedDownInfo> f_ballSpeedDownInfoList;
  RecordList<ExpTableInfo> f_expTableInfoList;
  RecordMap<LevelUpInfo> f_levelUpInfoDictionary;
  RecordList<LimitBreakExpTableInfo> f_limitBreakExpTableInfoList;
  RecordMap<LimitBreakExpTableInfo> f_limitBreakExpTableInfoDictionary;
  RecordList<LimitBreakUpInfo> f_limitBreakUpInfoList;
  MapBy<Define::FieldPosition, LimitBreakUpInfo> f_limitBreakUpInfoDictionary;
  RangeInfo* f_rangeInfo = nullptr;

  // Figures
  RecordList<AccessoriesInfo> f_accessoriesInfoList;
  RecordList<CharacterAnimationInfo> f_characterAnimationInfoList;
  RecordList<CharacterBodyModelInfo> f_characterBodyModelInfoList;
  RecordList<CharacterFigureInfo> f_characterFigureInfoList;
  RecordMap<CharacterFigureInfo> f_characterFigureInfoDictionary;
  RecordList<CharacterUniformInfo> f_characterUniformInfoList;
  RecordMap<CharacterUniformInfo> f_characterUniformInfoDictionary;
  RecordList<SignInfo> f_signInfoList;

  // Special moves
  RecordList<SpecialMoveExpTableInfo> f_specialMoveExpTableInfoList;
  RecordMap<SpecialMoveExpTableInfo> f_specialMoveExpTableInfoDictionary;
  RecordList<SpecialMoveGradeInfo> f_specialMoveGradeInfoList;
  RecordList<SpecialMoveClipInfo> f_specialMoveClipInfoList;
  RecordList<SpecialMoveInfo> f_specialMoveInfoList;
  RecordMap<SpecialMoveInfo> f_specialMoveInfoDictionary;
  RecordMap<SpecialMovePartnerConditionInfo> f_specialMovePartnerConditionInfoDictionary;
  RecordList<SpecialMoveOverrideConditionInfo> f_specialMoveOverrideConditionInfoList;
  RecordList<SpecialMoveActorConditionInfo> f_specialMoveActorConditionInfoList;
  RecordList<SpecialMoveSuccessProbabilityInfo> f_specialMoveSuccessProbabilityInfoList;
  RecordList<FineSaveProbabilityInfo> f_fineSaveProbabilityInfoList;

  // Home
  RecordList<HomeCharacterInfo> f_homeCharacterInfoList;
  RecordMap<HomeCharacterInfo> f_homeCharacterInfoDictionary;
  RecordList<HomeCharacterVoiceInfo> f_homeCharacterVoiceInfoList;

  // Teams and their staff
  RecordList<CoachInfo> f_coachInfoList, f_baseCoachInfoList, f_fixedCoachInfoList;
  RecordMap<CoachExpTableInfo> f_coachExpTableInfoDictionary;
  RecordList<ManagerInfo> f_managerInfoList, f_baseManagerInfoList, f_fixedManagerInfoList;
  RecordMap<ManagerExpTableInfo> f_managerExpTableInfoDictionary;
  RecordList<ManagerEffectInfo> f_managerEffectInfoList;
  RecordList<COMInfo> f_COMInfoList;
  RecordList<FormationInfo> f_formationInfoList;
  RecordList<TacticsInfo> f_tacticsInfoList;
  RecordList<TacticsOccurInfo> f_tacticsOccurInfoList;
  RecordList<TeamColorInfo> f_teamColorInfoList;
  RecordList<TeamClassInfo> f_teamClassInfoList;
  RecordList<PowerUpBoardInfo> f_powerUpBoardInfoList;
  RecordList<PowerUpBoardGearInfo> f_powerUpBoardGearInfoList;
  RecordList<PowerUpBoardEffectInfo> f_powerUpBoardEffectInfoList;
  RecordList<PowerUpBoardIconInfo> f_powerUpBoardIconInfoList;

  // Clips and sounds
  RecordList<GoalClipInfo> f_goalClipInfoList;
  RecordList<LineupClipInfo> f_lineupClipInfoList;
  RecordList<AnnouncerInfo> f_announcerInfoList;
  engine::EnumArray<SoundCueType, RecordList<SoundCueInfo>> f_soundCueInfoLists;
  RecordList<SoundGroupInfo> f_soundGroupInfoList;
  RecordList<CharacterVoiceInfo> f_characterVoiceInfoList;
  RecordList<AnnouncerVoiceInfo> f_announcerVoiceInfoList;
};

/// The computer's teams of the last team group.
struct OpponentTables {
  RecordList<CharacterInfo> f_fixedCharacterInfoList;
  RecordMap<CharacterInfo> f_fixedCharacterInfoDictionary;
  CharacterInfo::FixedLists f_fixedCharacterInfoLists;
  CharacterInfo::FixedDictionaries f_fixedCharacterInfoDictionaries;
  TeamInfo::Lists f_teamInfoList;
  TeamInfo::Dictionaries f_teamInfoDictionary;
};

/// With the ranking boss that has joined them.
struct TeamTables : OpponentTables {
  RecordList<FixedCharacterDifficultyParamInfo> f_fixedCharacterRankingBossParamInfoList;
  RecordList<StageInfo> f_rankingBossStageInfoList;
  StageInfo* f_rankingBossStageInfo = nullptr;
  StageSettingInfo::Dictionary f_rankingBossStageSettingDictionary;
};

struct ShopItemTables {
  ShopItemInfo::Dictionaries f_shopItemInfoDictionary;
  ShopItemInfo::Lists f_shopItemInfoList;
};

struct DataTables : ImportantTables, CommonTables, Common2Tables, TeamTables, ShopItemTables {
  // The match reads these out of position files.
  RecordList<FormationPositionInfo> f_formationPositionInfoList;
  RecordList<StageGimmickPositionInfo> f_stageGimmickPositionInfoList;
  RecordList<TutorialPositionInfo> f_tutorialPositionInfoList;
  RecordList<TrainingPositionInfo> f_trainingPositionInfoList;
  RecordList<TacticsPositionInfo> f_tacticsPositionInfoList;
  RecordArena positionInfos;

  // What filtering look-ups answer, until the next call.
  RecordList<AreaInfo> f_tempAreaInfoList;
  RecordList<SeriesInfo> f_tempSeriesInfoList;
  RecordList<ChanceGameInfo> f_tempChanceGameInfoList;
  RecordList<StampInfo> f_tempStampInfoList;
  RecordList<LoginBonusInfo> f_tempLoginBonusInfoList;
  RecordList<MissionInfo> f_tempMissionInfoList;
  RecordList<TeamPowerGroupInfo> f_tempTeamPowerGroupInfoList;
  RecordList<BannerInfo> f_tempNewsBannerInfoList, f_tempFooterBannerInfoList;
  RecordList<LimitedTimeRecordInfo> f_tempLimitedTimeRecordInfoList;
  RecordList<ShopInfo> f_tempShopInfoList;
  RecordList<PowerUpBoardInfo> f_tempPowerUpBoardInfoList;
  std::vector<int32_t> f_weeklyRotationGachaIDList;
};

}  // namespace Orvane
