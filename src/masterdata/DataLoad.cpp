#include "masterdata/DataLoad.h"

#include "engine/Numbers.h"

namespace Orvane {

void DataPass::Read() {
  const TableLoad::Use use(load);
  try {
    switch (group) {
      case DataGroup::Important: return ReadImportant();
      case DataGroup::Common: return ReadCommon();
      case DataGroup::Common2: return ReadCommon2();
      case DataGroup::EventMission:
        return MissionInfo::CreateEvent(options.at(0), tables.f_missionInfoLists[DataMissionType::Event]);
      case DataGroup::ProvisionalMission:
        return MissionInfo::CreateProvisionalContract(options.at(0),
                                                      tables.f_missionInfoLists[DataMissionType::Provisional]);
      case DataGroup::ShopItem:
        return ShopItemInfo::Create(options.at(0), shopType, tables.f_shopItemInfoDictionary,
                                    tables.f_shopItemInfoList);
      case DataGroup::TeamRankingBoss: return ReadRankingBoss();
      default: return ReadTeams();
    }
  } catch (const std::exception& error) {
    load.Report(error.what());
  }
}

// Texts and parameters

namespace {
/// Texts by list and number lie in a file of their own form.
void LoadListText(ImportantTables& tables) {
  const std::string_view name = GetSheetName(DataType::ListText);
  auto file = TableLoad::Current().CopyFile(name);
  if (!file) return;
  try {
    int32_t cursor = 0;
    SheetEx::DecryptBuffer(*file);
    for (int32_t lists = SheetEx::ReadInt(*file, cursor); lists > 0; --lists) {
      const int32_t type = SheetEx::ReadInt(*file, cursor);
      auto [list, isNew] = tables.f_listTextDictionary.try_emplace(type);
      if (!isNew) throw SheetError(engine::FormatText("list {0} occurs twice", type));
      for (int32_t entries = SheetEx::ReadInt(*file, cursor); entries > 0; --entries) {
        const int32_t no = SheetEx::ReadInt(*file, cursor), size = SheetEx::ReadInt(*file, cursor);
        if (!list->second.emplace(no, SheetEx::ReadString(*file, size, cursor)).second)
          throw SheetError(engine::FormatText("entry {0} of list {1} occurs twice", no, type));
      }
    }
  } catch (const SheetError& error) {
    TableLoad::Current().Report(std::string(name) + ": " + error.what());
  }
}

template <class T>
void LoadParameters(DataType dataType, std::unordered_map<int32_t, T>& dictionary, T (*valueOf)(const SheetEx::Cell&)) {
  ReadTable(GetSheetName(dataType), ParameterRow::Columns(), [&](Rows& row) {
    if (!dictionary.emplace(row.Integer("ID"), valueOf(row.Cell("PARAM"))).second)
      row.Fail("ID", "another row has the same key");
  });
}

void LoadDefineParamInfo(ImportantTables& tables) {
  LoadParameters<int32_t>(DataType::DefineParamInfo, tables.f_defineParamDictionary,
                          [](const SheetEx::Cell& cell) { return cell.ToInteger(); });
}
/// Whatever the cell holds switches the function on.
void LoadFunctionInfo(ImportantTables& tables) {
  LoadParameters<bool>(DataType::FunctionInfo, tables.f_functionEnableDictionary,
                       [](const SheetEx::Cell& cell) { return !cell.IsEmpty(); });
}

void LoadReplaceText(ImportantTables& tables) {
  ReadTable(GetSheetName(DataType::ReplaceText), ReplaceTextInfo::Columns(), [&](Rows& row) {
    auto* record = MakeRecord<ReplaceTextInfo>();
    record->SetData(row);
    tables.f_replaceTextDictionary[HashCode::Make(record->category)] = record;
  });
}

void LoadText(DataType dataType, ImportantTables& tables) {
  ReadTable(GetSheetName(dataType), ScreenTextRow::Columns(), [&](Rows& row) {
    tables.f_textDictionary[HashCode::Make(row.Cell("DEFINE").View())] = row.Text("TEXT");
  });
}
}  // namespace

void DataPass::ReadImportant() {
  ImportantTables& t = tables;
  LoadListText(t);
  LoadDefineParamInfo(t);
  LoadFunctionInfo(t);
  FriendLimitInfo::Create(t.f_friendLimitInfoList, t.f_friendLimitInfoDictionary);
  StickerInfo::Create(t.f_stickerInfoDictionary, t.f_stickerInfoListDictionary);
  BannedWordInfo::Create(t.f_bannedWordInfoList);
  AvaliableWordInfo::Create(t.f_avaliableWordInfoList);
  LoadReplaceText(t);
  for (int32_t type = +DataType::GameText; type <= +DataType::ProvisionalContractText; ++type)
    LoadText(static_cast<DataType>(type), t);
  TipsInfo::Create(t.f_tipsNormalInfoList, DataType::TipsNormalInfo, TipsType::Normal);
  TipsInfo::Create(t.f_tipsProverbInfoList, DataType::TipsProverbInfo, TipsType::Proverb);
  TipsInfo::Create(t.f_tipsVictoryInfoList, DataType::TipsVictoryInfo, TipsType::Victory);
  TipsInfo::Create(t.f_tipsWorldViewInfoList, DataType::TipsWorldViewInfo, TipsType::WorldView);
  TitleInfo::Create(t.f_titleInfoList);
  URLInfo::Create(t.f_urlInfoList);
}

// The common tables, in two passes of about the same length

void DataPass::ReadCommon() {
  CommonTables& t = tables;
  AchievementInfo::Create(t.f_achievementInfoList, t.f_achievementInfoDictionary);
  AreaInfo::CreateCommon(t.f_areaInfoList, t.f_areaInfoDictionary);
  CommonMatchTalkInfo::Create(t.f_commonMatchTalkInfoList);
  FormMatchInfo::Create(t.f_formMatchInfoList);
  ProhibitionInfo::Create(t.f_prohibitionInfoDictionary);
  SeriesInfo::Create(t.f_seriesInfoList);
  SpecialMatchTalkInfo::Create(t.f_specialMatchTalkInfoList);

  StageInfo::CreateTutorial(t.f_tutorialStageInfoList);
  StageSettingInfo::CreateTutorial(t.f_stageSettingInfoDictionaries);
  StageInfo::CreatePickup(t.f_pickupStageInfoLists, t.f_pickupStageInfoDictionaries);
  StageSettingInfo::CreatePickup(t.f_pickupStageSettingInfoDictionaries);
  StageInfo::CreateEventNoDifficulty(t.f_eventNoDifficultyStageInfoList);
  StageSettingInfo::CreateEventNoDifficulty(t.f_stageSettingInfoDictionaries);
  AreaInfo::CreateDayOfWeek(t.f_dayOfWeekAreaInfoDictionary);
  StageInfo::CreateDayOfWeek(t.f_dayOfWeekStageInfoList, t.f_dayOfWeekStageInfoDictionary);
  StageSettingInfo::CreateDayOfWeek(t.f_stageSettingInfoDictionaries);
  StageInfo::CreateCommon(t.f_normalStageInfoLists, t.f_normalStageInfoDictionaries);
  StageSettingInfo::CreateCommon(t.f_normalStageSettingInfoDictionaries);
  StageInfo::CreateTrainingGround(t.f_trainingGroundStageInfoList);
  StageSettingInfo::CreateTrainingGround(t.f_stageSettingInfoDictionaries);
  StageInfo::CreateStrongEnemy(t.f_strongEnemyStageInfoList);
  StageSettingInfo::CreateStrongEnemy(t.f_stageSettingInfoDictionaries);

  ChanceGameInfo::Create(t.f_chanceGameInfoList);
  ChanceGameCharacterInfo::Create(t.f_chanceGameCharacterInfoList);
  PuppetInfo::Create(t.f_puppetInfoList);
  ClubFanInfo::Create(t.f_clubFanInfoList);
  ClubGiftInfo::Create(t.f_clubGiftInfoList, t.f_clubGiftInfoDictionary);
  ClubFanAddInfo::Create(t.f_clubFanAddInfoList);
  DioramaInfo::Create(t.f_dioramaInfoList);
  HomeBgInfo::Create(t.f_homeBgInfoList);

  RankingInfo::Create(t.f_rankingInfoList, t.f_rankingInfoDictionary);
  StageInfo::CreateRanking(t.f_rankingStageInfoList, t.f_rankingStageInfoDictionary);
  StageSettingInfo::CreateRanking(t.f_stageSettingInfoDictionaries);
  DummyTeamInfo::Create(t.f_rankingDummyTeamInfoList, DataType::RankingDummyTeamInfo);
  TeamPowerGroupInfo::Create(t.f_rankingTeamPowerGroupInfoDictionary);
  EventInfo::Create(t.f_eventInfoDictionary);
  EventDateTimeInfo::Create(t.f_eventDateTimeInfoDictionary);
  ScoreAttackTypeInfo::Create(t.f_scoreAttackTypeInfoDictionary);
  ScoreAttackTypeInfoSet::Create(t.f_scoreAttackTypeInfoSetDictionary);
  ScoreAttackInfo::Create(t.f_scoreAttackInfoList, t.f_scoreAttackInfoDictionary,
                          t.f_scoreAttackConvertRankingIDDictionary);
  LeagueMatchInfo::Create(t.f_leagueMatchInfoList, t.f_leagueMatchInfoDictionary);
  LeagueSupportRewardInfo::Create(t.f_leagueSupportRewardInfoDictionary);
  MiniConventionEntryInfo::Create(t.f_miniConventionTypeInfoDictionary);
  MiniConventionEntryInfoSet::Create(t.f_miniConventionTypeInfoSetDictionary);

  BallInfo::Create(t.f_ballInfoList);
  FieldInfo::Create(t.f_fieldInfoList);
  GimmickInfo::Create(t.f_gimmickInfoList);
  EntryGimmickListInfo::Create(t.f_entryGimmickInfoList);
  PlaceInfo::Create(t.f_placeInfoList);
  FieldShadowInfo::Create(t.f_fieldShadowInfoList);
  FixedItemListInfo::Create(t.f_fixedItemListInfoList);
  FriendBattleFieldInfo::Create(t.f_friendBattleFieldInfoList);
  FriendBattleRuleInfo::Create(t.f_friendBattleRuleInfoList, t.f_friendBattleRuleInfoDictionary);
  FriendSupportRewardInfo::Create(t.f_friendSupportRewardInfoList, t.f_friendSupportRewardInfoDictionary);
  SpecialMoveRouletteInfo::Create(t.f_specialMoveRouletteInfoDictionary);
  StatusConditionInfo::Create(t.f_statusConditionInfoDictionary);

  GachaInfo::Create(t.f_gachaInfoLists, t.f_gachaInfoDictionary);
  GachaStepUpInfo::Create(t.f_gachaStepUpInfoList);
  GachaWeeklyRotationInfo::Create(t.f_gachaWeeklyRotationInfoList);
  GachaEffectInfo::Create(t.f_gachaEffectInfoLists, t.f_gachaEffectInfoListDictionary);
  GlobalDropInfo::Create(t.f_globalDropInfoList);
  BelongingsInfo::Create(t.f_belongingsInfo);
  // Equipment and secret books lead the list of items.
  EquipmentInfo::CreateEquipment(t.f_equipmentInfoList, t.f_equipmentInfoDictionary, t.f_itemInfoList,
                                 t.f_itemInfoDictionary);
  SecretBookInfo::CreateSecretBook(t.f_secretBookInfoList, t.f_secretBookInfoDictionary, t.f_itemInfoList,
                                   t.f_itemInfoDictionary);
  ItemInfo::Create(t.f_itemInfoLists, t.f_itemInfoList, t.f_itemInfoDictionary);
  EquipmentExpTableInfo::Create(t.f_equipmentExpTableInfoDictionary);
  StampInfo::Create(t.f_stampInfoList);

  LoginBonusInfo::Create(t.f_loginBonusInfoList, t.f_loginBonusInfoLDictionary);
  LoginBonusRewardTableInfo::Create(t.f_loginBonusRewardTableInfoList, t.f_loginBonusRewardTableInfoDictionary);
  MailInfo::Create(t.f_mailInfoList, t.f_mailInfoDictionary);
  MissionInfo::CreateNormal(t.f_missionInfoLists[DataMissionType::Normal]);
  MissionInfo::CreateNormalCharacterLevel(t.f_missionInfoLists[DataMissionType::NormalCharacterLevel]);
  MissionInfo::CreateNormalCharacterRarity(t.f_missionInfoLists[DataMissionType::NormalCharacterRarity]);
  MissionInfo::CreateNormalCharacterBook(t.f_missionInfoLists[DataMissionType::NormalCharacterBook]);
  MissionInfo::CreateDaily(t.f_missionInfoLists[DataMissionType::Daily]);
  DailyMissionScheduleInfo::Create(t.f_dailyMissionScheduleInfoList);
  MissionInfo::CreateBeginnersGuide(t.f_missionInfoLists[DataMissionType::BeginnersGuide]);
  BeginnersGuideSheetInfo::Create(t.f_beginnersGuideSheetInfoList);
  EventMissionScheduleInfo::Create(t.f_eventMissionScheduleInfoList);
  EventCardMissionSheetInfo::Create(t.f_eventCardMissionSheetInfoList);
  MissionInfo::CreateEventCard(t.f_missionInfoLists[DataMissionType::EventCard]);

  MultiModeInfo::Create(t.f_multiModeInfoList);
  StageInfo::CreateStadium(t.f_multiStageInfoList, t.f_multiStageInfoDictionary);
  StageSettingInfo::CreateStadium(t.f_stageSettingInfoDictionaries);
  StageInfo::CreateFriend(t.f_multiStageInfoList, t.f_multiStageInfoDictionary);
  StageSettingInfo::CreateFriend(t.f_stageSettingInfoDictionaries);
  DummyTeamInfo::Create(t.f_multiDummyTeamInfoList, DataType::MultiDummyTeamInfo);
  TeamPowerGroupInfo::Create(t.f_multiTeamPowerGroupInfoList, DataType::MultiTeamPowerGroupInfo, 0);
  ParticipationInfo::Create(t.f_participationInfoDictionary);
  SpecialRewardConditionInfo::Create(t.f_specialRewardConditionInfoList, t.f_specialRewardConditionInfoDictionary);
  SpecialRewardInfo::Create(t.f_specialRewardInfoDictionary);
  DataBattleSearchInfo::Create(t.f_dataBattleSearchInfoList);
  MatchingStickerInfo::Create(t.f_matchingStickerInfoList);
  ClassInfo::Create(t.f_classInfoList);
  BannerInfo::Create(BannerInfo::LocationType::News, t.f_newsBannerInfoList);
  BannerInfo::Create(BannerInfo::LocationType::Footer, t.f_footerBannerInfoList);
  Q7iDInfo::Create(t.f_q7iDInfoList);
  PresentCodeInfo::Create(t.f_presentCodeInfoList);
  PreregisterRewardInfo::Create(t.f_preregisterRewardInfoList);
  ProvisionalContractInfo::Create(t.f_provisionalContactInfoList);
  ProvisionalContractInfo::SetEventInfoTime(t.f_provisionalContactInfoList, t.f_eventInfoDictionary);
  RecordInfo::Create(t.f_recordInfoList);
  LimitedTimeRecordInfo::Create(t.f_limitedTimeRecordInfoList);
  ShopInfo::Create(t.f_shopInfoList, t.f_shopInfoDictionary);
  ShopItemCategoryInfo::Create(t.f_shopItemCategoryInfoDictionary);
  ShopItemIconInfo::Create(t.f_shopItemIconInfoList);
}

void DataPass::ReadCommon2() {
  Common2Tables& t = tables;
  AffiliationInfo::Create(t.f_affiliationInfoList);
  AffiliationCategorizeInfo::Create(t.f_affiliationCategorizeInfoList);
  SchoolInfo::Create(t.f_schoolInfoList);
  CharacterInfo::CreateBase(t.f_characterBaseInfoList, t.f_characterBaseInfoDictionary);
  CharacterInfo::CreateCommon(t.f_characterInfoList, t.f_characterInfoDictionary);
  CharacterKizunaInfo::Create(t.f_characterKizunaInfoList, t.f_characterKizunaInfoDictionary);
  CharacterNameInfo::Create(t.f_characterNameInfoList, t.f_characterNameInfoDictionary);
  CharacterPhysicsInfo::Create(t.f_characterPhysicsInfoList);
  CharacterSizeInfo::Create(t.f_characterSizeInfoList);
  CharacterSkillInfo::Create(t.f_characterSkillInfoList, t.f_characterSkillInfoDictionary);
  CharacterSpecialSkillInfo::Create(t.f_characterSpecialSkillInfoList, t.f_characterSpecialSkillInfoDictionary);
  CharacterWeightInfo::Create(t.f_characterWeightInfoList);
  GrowthBaseInfo::Create(t.f_growthBaseInfoList);
  RarityInfo::Create(t.f_rarityInfoList);
  SkillInfo::Create(t.f_skillInfoList);
  SpecialSkillInfo::Create(t.f_specialSkillInfoList);
  KizunaInfo::Create(t.f_kizunaInfoList);
  StepPointInfo::Create(t.f_stepPointInfoList);
  StrengtheningExpInfo::Create(t.f_strengtheningExpInfoList);
  BallSpeedDownInfo::Create(t.f_ballSpeedDownInfoList);
  CharacterEvolutionInfo::Create(t.f_characterEvolutionInfoList);
  CharacterSeriesInfo::Create(t.f_characterSeriesInfoList);
  CharacterBookInfo::Create(t.f_characterBookInfoList);
  ExpTableInfo::Create(t.f_expTableInfoList);
  LevelUpInfo::Create(t.f_levelUpInfoDictionary);
  LimitBreakExpTableInfo::Create(t.f_limitBreakExpTableInfoList, t.f_limitBreakExpTableInfoDictionary);
  LimitBreakUpInfo::Create(t.f_limitBreakUpInfoList, t.f_limitBreakUpInfoDictionary);

  AccessoriesInfo::Create(t.f_accessoriesInfoList);
  CharacterAnimationInfo::Create(t.f_characterAnimationInfoList);
  CharacterBodyModelInfo::Create(t.f_characterBodyModelInfoList);
  CharacterFigureInfo::Create(t.f_characterFigureInfoList, t.f_characterFigureInfoDictionary);
  CharacterUniformInfo::Create(t.f_characterUniformInfoList, t.f_characterUniformInfoDictionary);
  SignInfo::Create(t.f_signInfoList);

  SpecialMoveExpTableInfo::Create(t.f_specialMoveExpTableInfoList, t.f_specialMoveExpTableInfoDictionary);
  SpecialMoveGradeInfo::Create(t.f_specialMoveGradeInfoList);
  SpecialMoveClipInfo::Create(t.f_specialMoveClipInfoList);
  SpecialMoveInfo::Create(t.f_specialMoveInfoList, t.f_specialMoveInfoDictionary);
  SpecialMovePartnerConditionInfo::Create(t.f_specialMovePartnerConditionInfoDictionary);
  SpecialMoveOverrideConditionInfo::Create(t.f_specialMoveOverrideConditionInfoList);
  SpecialMoveActorConditionInfo::Create(t.f_specialMoveActorConditionInfoList);
  SpecialMoveSuccessProbabilityInfo::Create(t.f_specialMoveSuccessProbabilityInfoList);
  FineSaveProbabilityInfo::Create(t.f_fineSaveProbabilityInfoList);
  CharacterFeatureInfo::Create(t.f_characterFeatureInfoList);
  for (CharacterFeatureInfo* feature : t.f_characterFeatureInfoList)
    t.f_characterFeatureInfoDictionary.Add(feature->characterID, feature);
  HomeCharacterInfo::Create(t.f_homeCharacterInfoList, t.f_homeCharacterInfoDictionary);
  HomeCharacterVoiceInfo::Create(t.f_homeCharacterVoiceInfoList);
  FixedCharacterDifficultyParamInfo::Create(t.f_fixedCharacterDifficultyParamInfoList);

  CoachInfo::CreateBase(t.f_baseCoachInfoList, t.f_coachInfoList);
  CoachInfo::CreateFixed(t.f_fixedCoachInfoList, t.f_coachInfoList);
  CoachExpTableInfo::Create(t.f_coachExpTableInfoDictionary);
  GoalClipInfo::Create(t.f_goalClipInfoList);
  LineupClipInfo::Create(t.f_lineupClipInfoList);
  ManagerInfo::CreateBase(t.f_baseManagerInfoList, t.f_managerInfoList);
  ManagerInfo::CreateFixed(t.f_fixedManagerInfoList, t.f_managerInfoList);
  ManagerExpTableInfo::Create(t.f_managerExpTableInfoDictionary);
  ManagerEffectInfo::Create(t.f_managerEffectInfoList);
  t.f_rangeInfo = RangeInfo::Create();
  AnnouncerInfo::Create(t.f_announcerInfoList);
  COMInfo::Create(t.f_COMInfoList);
  FormationInfo::Create(t.f_formationInfoList);
  TacticsInfo::Create(t.f_tacticsInfoList);
  TacticsOccurInfo::Create(t.f_tacticsOccurInfoList);
  TeamColorInfo::Create(t.f_teamColorInfoList);
  TeamClassInfo::Create(t.f_teamClassInfoList);
  constexpr DataType CUES[] = {DataType::BGMCueInfo,       DataType::CommonSECueInfo, DataType::SpecialMoveSECueInfo,
                               DataType::TacticsSECueInfo, DataType::JingleCueInfo,   DataType::VoiceCueInfo};
  for (size_t n = 0; n < std::size(CUES); ++n) SoundCueInfo::Create(CUES[n], t.f_soundCueInfoLists.values[n]);
  SoundGroupInfo::Create(t.f_soundGroupInfoList);
  CharacterVoiceInfo::Create(t.f_characterVoiceInfoList);
  AnnouncerVoiceInfo::Create(t.f_announcerVoiceInfoList);
  PowerUpBoardInfo::Create(t.f_powerUpBoardInfoList);
  PowerUpBoardGearInfo::Create(t.f_powerUpBoardGearInfoList);
  PowerUpBoardEffectInfo::Create(t.f_powerUpBoardEffectInfoList);
  PowerUpBoardIconInfo::Create(t.f_powerUpBoardIconInfoList);
}

// Teams of the computer

void DataPass::ReadTeams() {
  TeamTables& t = tables;
  CharacterInfo::CreateFixed(group, t.f_fixedCharacterInfoList, t.f_fixedCharacterInfoDictionary,
                             t.f_fixedCharacterInfoLists, t.f_fixedCharacterInfoDictionaries);
  TeamInfo::Create(group, t.f_teamInfoList, t.f_teamInfoDictionary, t.f_fixedCharacterInfoDictionaries);
}

/// The options are the ranking, the boss's level and its team.
void DataPass::ReadRankingBoss() {
  TeamTables& t = tables;
  const int32_t rankingID = options.at(0), bossLevel = options.at(1), rivalTeamID = options.at(2);
  CharacterInfo::CreateFixedRankingBoss(bossLevel, rivalTeamID, t.f_fixedCharacterInfoList,
                                        t.f_fixedCharacterInfoDictionary, t.f_fixedCharacterInfoLists,
                                        t.f_fixedCharacterInfoDictionaries);
  TeamInfo::Create(group, t.f_teamInfoList, t.f_teamInfoDictionary, t.f_fixedCharacterInfoDictionaries);
  FixedCharacterDifficultyParamInfo::CreateRankingBoss(rankingID, t.f_fixedCharacterRankingBossParamInfoList);
  const std::string stages = engine::Replace(GetSheetName(DataType::RankingBossStageInfo), REPLACE_LABEL_RANKING_ID,
                                             engine::ToText(rankingID));
  StageInfo::CreateRankingBoss(bossLevel, stages, t.f_rankingBossStageInfo, t.f_rankingBossStageInfoList);
  StageSettingInfo::CreateRankingBoss(bossLevel, stages, t.f_rankingBossStageSettingDictionary);
}

}  // namespace Orvane
