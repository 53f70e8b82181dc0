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
// Makes use of all above.
#include "masterdata/RecordTables.h"

namespace Orvane {

/// The tables behind the look-ups, by the pass that reads them. A pass fills tables of its own, which take the place of
/// the old ones once it has ended: the game goes on looking things up while a worker reads sheets. Here stand those whose
/// records share a sheet or have several; the others are made of the marks in the records' headers.

/// In lists where several records match, the first row answers.
template <class T, class Matches>
T* First(const RecordList<T>& list, Matches&& matches) {
  const auto record = std::ranges::find_if(list, [&](const T* record) { return matches(*record); });
  return record == list.end() ? nullptr : *record;
}

struct ImportantTables : ImportantRecords {
  std::unordered_map<int32_t, std::unordered_map<int32_t, std::string>> f_listTextDictionary;  // by list and number
  std::unordered_map<uint32_t, std::string> f_textDictionary;                                  // by the hash of the key
  std::unordered_map<uint32_t, ReplaceTextInfo*> f_replaceTextDictionary;
  std::unordered_map<int32_t, int32_t> f_defineParamDictionary;
  std::unordered_map<int32_t, bool> f_functionEnableDictionary;

  RecordMap<StickerInfo> f_stickerInfoDictionary;
  engine::OrderedMap<Define::StickerType, RecordList<StickerInfo>> f_stickerInfoListDictionary;
  RecordList<TipsInfo> f_tipsNormalInfoList, f_tipsProverbInfoList, f_tipsVictoryInfoList, f_tipsWorldViewInfoList;
};

struct CommonTables : CommonRecords {
  // Areas and stages
  RecordList<AreaInfo> f_areaInfoList;
  RecordMap<AreaInfo> f_areaInfoDictionary;
  AreaInfo::DayOfWeekDictionary f_dayOfWeekAreaInfoDictionary;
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
  RecordList<DummyTeamInfo> f_rankingDummyTeamInfoList, f_multiDummyTeamInfoList;
  TeamPowerGroupInfo::Dictionary f_rankingTeamPowerGroupInfoDictionary;
  RecordList<TeamPowerGroupInfo> f_multiTeamPowerGroupInfoList;

  // Events
  RecordList<BannerInfo> f_newsBannerInfoList, f_footerBannerInfoList;
  RecordList<ScoreAttackInfo> f_scoreAttackInfoList;
  RecordMap<ScoreAttackInfo> f_scoreAttackInfoDictionary;
  engine::OrderedMap<int32_t, int32_t> f_scoreAttackConvertRankingIDDictionary;

  // Gachas, items and shops
  GachaInfo::Lists f_gachaInfoLists;
  RecordMap<GachaInfo> f_gachaInfoDictionary;
  GachaEffectInfo::Lists f_gachaEffectInfoLists;
  RecordMap<GachaEffectInfo> f_gachaEffectInfoListDictionary;
  BelongingsInfo* f_belongingsInfo = nullptr;
  RecordList<ItemInfo> f_itemInfoList;
  RecordMap<ItemInfo> f_itemInfoDictionary;
  ItemInfo::CategoryLists f_itemInfoLists;
  RecordList<EquipmentInfo> f_equipmentInfoList;
  RecordMap<EquipmentInfo> f_equipmentInfoDictionary;
  RecordList<SecretBookInfo> f_secretBookInfoList;
  RecordMap<SecretBookInfo> f_secretBookInfoDictionary;

  MissionInfo::Lists f_missionInfoLists;  // those of events and trial contracts come with loads of their own
};

struct Common2Tables : Common2Records {
  RecordList<CharacterInfo> f_characterBaseInfoList, f_characterInfoList;
  RecordMap<CharacterInfo> f_characterBaseInfoDictionary, f_characterInfoDictionary;
  RecordMap<CharacterFeatureInfo> f_characterFeatureInfoDictionary;
  RecordList<FixedCharacterDifficultyParamInfo> f_fixedCharacterDifficultyParamInfoList;

  RecordMap<LevelUpInfo> f_levelUpInfoDictionary;
  RecordList<LimitBreakUpInfo> f_limitBreakUpInfoList;
  engine::OrderedMap<Define::FieldPosition, LimitBreakUpInfo*> f_limitBreakUpInfoDictionary;
  RangeInfo* f_rangeInfo = nullptr;

  RecordList<CoachInfo> f_coachInfoList, f_baseCoachInfoList, f_fixedCoachInfoList;
  RecordList<ManagerInfo> f_managerInfoList, f_baseManagerInfoList, f_fixedManagerInfoList;
  engine::EnumArray<SoundCueType, RecordList<SoundCueInfo>> f_soundCueInfoLists;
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
