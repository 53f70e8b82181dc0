#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/DateTime.h"
#include "engine/Delegate.h"
#include "framework/Color.h"
#include "framework/DefineTypes.h"
#include "framework/Object.h"
#include "masterdata/DataTypes.h"
#include "masterdata/RecordNames.h"

namespace Orvane {

class Task;
struct DataPass;
struct DataTables;
struct EventTimeEntity;

/// The store of master data: what every rule and screen looks things up in. Records are shared, never copied, and keep
/// their address until the store is deleted, however often their tables are loaded again. A look-up never fails: what is
/// not there is null, -1 or empty.
class Data final : public Object {
 public:
  DECLARE_CLASS()
  using DataType = Orvane::DataType;
  using Group = DataGroup;
  using ItemType = DataItemType;
  using ListType = DataListType;
  using MissionType = DataMissionType;
  using CallbackMethodLoadEnded = engine::Delegate<void()>;

  static constexpr int32_t EMPTY_CELL_VALUE = -2;

  Data();
  ~Data() override;

  /// The store there is, or a new one that belongs to the task of the moment: that task holds the files it reads.
  static Data* CreateInstance();
  static void DeleteInstance();
  /// Null before the store exists. Look-ups find nothing then.
  static Data* GetInstance();
  static Task* GetOwner();
  static void SetOwner(Task* owner);

  // Loads wait in line. Each group is read beside the game and linked when it is complete; the callback follows.
  static void LoadGroupOfImportant();
  static void LoadGroupOfCommon(CallbackMethodLoadEnded callbackMethodLoadEnded);
  /// The computer's teams for the stages of an area. The one that was asked for last is not loaded again.
  static void LoadGroupOfTeam(StageCategory stageCategory, int32_t areaID);
  static void ResetLoadGroupOfTeamCategoryAndAreaID();
  static void LoadGroupOfRankingBossTeam(int32_t rankingID, int32_t bossWonCount);
  /// Loads the missions of every event that has some now, and of the given ones.
  static void LoadGroupOfEventMission(std::span<const int32_t> eventIDList);
  static void LoadGroupOfProvisionalMission(std::span<const int32_t> eventIDList);
  static void LoadGroupOfShopItem(std::span<const int32_t> shopIDList, CallbackMethodLoadEnded callbackMethodLoadEnded);
  static bool ExistsLoadQueueInfo(Group group);
  /// The file that holds a table, with its placeholders.
  static std::string_view GetSheetName(DataType dataType) { return Orvane::GetSheetName(dataType); }
  /// From the moment a load is asked for until its files are released.
  static bool IsLoading();
  static void ClearEventMission();
  static void ClearProvisionalMission();
  static void ClearShopItemInfoList();

  /// The server's list of moved periods. The loads that begin from now on go by it.
  static void SetEventTimeList(std::vector<EventTimeEntity> eventTimeList);
  /// Position files that the records loaded since the last call come with: the match reads them.
  static std::vector<std::string> TakePositionFiles();
  /// Makes the record of such a file, unless it is there already. Lines that cannot be read are left out.
  static void AddPositionFile(std::string_view fileName, std::string_view text);

  /// What the look-ups answer from. Only links between records, and tests, change it.
  static DataTables& tables();

  // Whole tables in the order of their sheets, and records by their key, or null: the marks in the records' headers name them.
#include "masterdata/Lookups.inc"

  // Records that share a sheet, or have several.
  static const RecordList<StageInfo>& GetEventNoDifficultyStageInfoList();
  static const RecordList<StageInfo>& GetTutorialStageInfoList();
  static const RecordList<StageInfo>& GetRankingBossStageInfoList();
  static const RecordList<ScoreAttackInfo>& GetScoreAttackInfoList();
  static const RecordList<FixedCharacterDifficultyParamInfo>& GetFixedCharacterDifficultyParamInfoList();
  static const RecordList<FixedCharacterDifficultyParamInfo>& GetFixedCharacterRankingBossParamInfoList();
  static const RecordList<EquipmentInfo>& GetEquipmentInfoList();
  static const RecordList<SecretBookInfo>& GetSecretBookInfoList();
  static const RecordList<ItemInfo>& GetItemInfoList();
  static const RecordList<TipsInfo>& GetTipsInfoList();
  static const RecordList<TacticsPositionInfo>& GetTacticsPositionInfoList();
  static const RecordList<FormationPositionInfo>& GetFormationPositionInfoList();
  static const RecordList<StageGimmickPositionInfo>& GetStageGimmickPositionInfoList();
  static const RecordList<TutorialPositionInfo>& GetTutorialPositionInfoList();
  static const RecordList<TrainingPositionInfo>& GetTrainingPositionInfoList();

  // One table of a family, or null when nothing has the key.
  static const RecordList<StageInfo>* GetNormalStageInfoList(Define::DifficultyLevel difficultyLevel);
  static const RecordList<StageInfo>* GetPickupStageInfoList(Define::DifficultyLevel difficultyLevel);
  static const RecordList<TeamInfo>* GetTeamInfoList(Define::DifficultyLevel difficultyLevel);
  static const RecordList<GachaEffectInfo>* GetGachaEffectInfoList(Define::GachaDrawCount gachaDrawCount);
  static const RecordList<SoundCueInfo>* GetSoundCueInfoList(SoundCueType soundType);
  static const RecordList<MissionInfo>* GetEventCardMissionInfoList();
  static const RecordList<ItemInfo>* GetEvolutionMaterialInfoList();
  static const RecordList<ItemInfo>* GetStrengtheningMaterialInfoList();
  static const RecordList<ItemInfo>* GetGachaTicketInfoList();
  static const RecordList<ItemInfo>* GetBoostItemInfoList();
  static const RecordList<ItemInfo>* GetOtherItemInfoList();
  static const RecordList<AreaInfo>* GetDayOfWeekAreaInfoList(Define::DayOfWeek dayOfWeek);
  static const RecordList<StickerInfo>* GetStickerInfoList(Define::StickerType stickerType);
  static const RecordList<ShopItemInfo>* GetShopItemInfoList(int32_t shopID);

  // The record of a key, or null. In tables where a key may repeat, the first row answers.
  static ItemInfo* GetItemInfo(int32_t itemID);
  static AreaInfo* GetAreaInfo(int32_t areaID);
  static const LimitBreakUpInfo* GetLimitBreakUpInfo(Define::FieldPosition fieldPosition);
  static const ScoreAttackInfo* GetScoreAttackInfo(int32_t scoreAttackID);
  static GachaInfo* GetGachaInfo(int32_t gachaID);
  static const GachaEffectInfo* GetGachaEffectInfo(int32_t gachaEffectID);
  static EquipmentInfo* GetEquipmentInfo(int32_t equipmentID);
  static SecretBookInfo* GetSecretBookInfo(int32_t secretBookID);
  static const StickerInfo* GetStickerInfo(int32_t stickerID);
  static MissionInfo* GetMissionInfo(MissionType missionType, int32_t missionID);
  static const FineSaveProbabilityInfo* GetFineSaveProbabilityInfo(int32_t diffPower);
  static const FixedCharacterDifficultyParamInfo* GetFixedCharacterDifficultyParamInfo(
      Define::DifficultyLevel difficultyLevel);
  static const FixedCharacterDifficultyParamInfo* GetFixedCharacterRankingBossParamInfo(int32_t bossLevel);
  static const CharacterFeatureInfo* GetCharacterFeatureInfo(int32_t characterID);
  static const SoundCueInfo* GetSoundCueInfo(SoundCueType soundType, int32_t cueID);
  static const PowerUpBoardGearInfo* GetPowerUpBoardGearInfo(int32_t powerUpBoardID, int32_t gearNo);
  static const PowerUpBoardIconInfo* GetPowerUpBoardIconInfo(Define::CharacterFeatureType characterFeatureType,
                                                       int32_t characterFeatureArgument);
  static const TacticsPositionInfo* GetTacticsPositionInfo(int32_t tacticsPositionID);
  static const FormationPositionInfo* GetFormationPositionInfo(int32_t formationPositionID);
  static StageGimmickPositionInfo* GetStageGimmickPositionInfo(int32_t stageID);
  static TutorialPositionInfo* GetTutorialPositionInfo(int32_t tutorialStageID);
  static TrainingPositionInfo* GetTrainingPositionInfo(int32_t trainingStageID);

  // Look-ups with rules of their own.
  /// The category follows from the ID.
  static StageInfo* GetStageInfo(int32_t stageID, Define::DifficultyLevel difficultyLevel);
  static StageSettingInfo* GetStageSettingInfo(int32_t stageID, Define::DifficultyLevel difficultyLevel);
  static StageInfo* GetRankingBossStageInfo();
  static TeamInfo* GetTeamInfo(int32_t teamID, Define::DifficultyLevel difficultyLevel);
  static AreaInfo* GetAreaInfoByStaminaItemID(int32_t staminaItemID, int64_t unixTime);
  static std::string GetSeriesTextureName(Define::Series series);
  static MissionInfo* GetMissionInfo(int32_t missionID);
  static const EventMissionScheduleInfo* GetEventMissionScheduleInfo(int32_t eventID, bool hide);
  /// `None` stands for any kind or level: the ID tells the kind.
  static CharacterInfo* GetCharacterInfo(int32_t characterID, CharacterInfoType type = CharacterInfoType::None,
                                         Define::DifficultyLevel difficultyLevel = Define::DifficultyLevel::None);
  static const RecordList<CharacterInfo>* GetCharacterInfoList(CharacterInfoType type,
                                                         Define::DifficultyLevel difficultyLevel);
  static const PuppetInfo* GetPuppetInfo(int32_t ID, Define::Clothes clothes);
  static RecordList<PuppetInfo> GetPuppetInfoList(int32_t puppetBaseID);
  static Define::BodySize GetPuppetBodySize(int32_t puppetBaseID);
  static const LevelUpInfo* GetLevelUpInfo(Define::GrowthType growthType, Define::GrowthSpeed growthSpeed);
  static const LevelUpParamInfo* GetLevelUpParamInfo(Define::GrowthType growthType, Define::GrowthSpeed growthSpeed,
                                               int32_t level);
  static const SpecialMoveSuccessProbabilityInfo* GetSpecialMoveSuccessProbabilityInfo(Define::SpecialMoveSuccessTable type,
                                                                                 int32_t typeArgument,
                                                                                 Define::Rarity rarity);
  static const RecordMap<StatusConditionInfo>& GetStatusConditionInfoList();
  static const StatusConditionInfo* GetStatusConditionInfo(Define::StatusCondition type, int32_t index);
  static const RecordList<CoachInfo>* GetCoachInfoList(CoachInfoType coachType);
  static CoachInfo* GetCoachInfo(int32_t coachID, CoachInfoType coachType = CoachInfoType::None);
  static const RecordList<ManagerInfo>* GetManagerInfoList(ManagerInfoType managerType);
  static ManagerInfo* GetManagerInfo(int32_t managerID, ManagerInfoType managerType = ManagerInfoType::None);
  static DummyTeamInfo* GetRankingDummyTeamInfo(int32_t stageID);
  static DummyTeamInfo* GetMultiDummyTeamInfo(int32_t stageID);
  static const ClassInfo* GetClassInfoByClassNumber(int32_t classNumber);
  static const ClassInfo* GetClassInfoByNumTrophy(int32_t numTrophy);
  static ShopItemInfo* GetShopItemInfo(int32_t shopID, int32_t shopItemID);
  /// -1 when no score attack has the ranking.
  static int32_t GetScoreAttackID(int32_t rankingID);
  static GachaInfo* GetTutorialGachaInfo();
  /// All but the beginner's, the highest `sort` first; open ones, unless all are asked for. With `possessionTicketOnly` those for
  /// tickets only come while the player has one.
  static RecordList<GachaInfo> GetGachaInfoList(bool possessionTicketOnly, bool all, int64_t unixTime);
  static const SpecialRewardInfo* GetSpecialRewardInfo(int32_t specialRewardUniqueID);
  static const SpecialRewardInfo* GetCanUsedSpecialRewardInfo(int32_t stageID);
  static const StampInfo* GetStampInfoAtRandom(Define::StampAttribute stampAttribute);
  static int32_t GetPowerUpBoardInfoIndex(int32_t powerUpBoardID);
  static const BelongingsInfo* GetBelongingsInfo();
  static const RangeInfo* GetRangeInfo();
  static const RecordMap<HomeCharacterInfo>& GetHomeCharacterInfoDictionary();
  static const RecordMap<EventInfo>& GetEventInfoDictionary();
  static const engine::OrderedMap<Define::EventDateTimeType, EventDateTimeInfo*>& GetEventDateTimeInfoDictionary();

  // What is open at the moment, or everything. The next call of the same look-up refills the list.
  static const RecordList<AreaInfo>& GetAreaInfoList(bool all, int64_t unixTime);
  static const RecordList<ChanceGameInfo>& GetChanceGameInfoList(bool all, int64_t unixTime);
  static const RecordList<BannerInfo>& GetNewsBannerInfoList(bool all, int64_t unixTime);
  static const RecordList<BannerInfo>& GetFooterBannerInfoList(bool all, int64_t unixTime);
  static const RecordList<PowerUpBoardInfo>& GetPowerUpBoardInfoList(bool all, int64_t unixTime);
  static const RecordList<SeriesInfo>& GetSeriesInfoList(Define::Series series, bool all, int64_t unixTime);
  static const RecordList<MissionInfo>& GetMissionInfoList(MissionType missionType, bool includedAll, int64_t unixTime);
  static const RecordList<MissionInfo>& GetMissionInfoList(std::span<const Define::MissionType> missionTypes);
  static const RecordList<LimitedTimeRecordInfo>& GetLimitedTimeRecordInfoList(
      Define::LimitedTimeRecordType limitedTimeRecordType, int64_t unixTime);
  static const RecordList<TeamPowerGroupInfo>& GetTeamPowerGroupInfoList(
      const RecordList<TeamPowerGroupInfo>& teamPowerGroupInfoList, int32_t teamPower, bool rankDownEnabled);
  static const RecordList<TeamPowerGroupInfo>& GetRankingTeamPowerGroupInfoList(
      int32_t teamPower, Define::RankingDifficultyLevel rankingDifficultyLevel, bool rankDownEnabled);
  static const RecordList<TeamPowerGroupInfo>& GetMultiTeamPowerGroupInfoList(int32_t teamPower, bool rankDownEnabled);
  static const std::vector<int32_t>& GetWeeklyRotationGachaIDList();
  static const RecordList<LoginBonusInfo>& GetLoginBonusInfoList(bool all, int64_t unixTime);
  static const RecordList<ShopInfo>& GetShopInfoList(bool all, int64_t unixTime);
  static RecordList<TipsInfo> GetTipsInfoList(TipsType tipsType, int32_t index);

  // The products of the stores lie elsewhere.
  static RecordList<MonetizeInfo> GetMonetizeInfoList();
  static MonetizeInfo* GetMonetizeInfo(int32_t monetizeID);

  // Texts. A placeholder is a number or a name in "${}".
  static std::string GetText(std::string_view textName, bool removeRuby);
  static std::string GetListText(ListType listType, int32_t listNo);
  static int32_t GetListTextNum(ListType listType);
  static std::string ReplaceText(std::string_view text, std::string_view oldString, std::string_view newString);
  static std::string ReplaceText(std::string_view text, int32_t replaceNumber, std::string_view replaceString);
  static std::string ReplaceText(std::string_view text, int32_t replaceNumber, ListType listType, int32_t listNo);
  /// Puts the name there that the definition gives for the ID; without one the text stays as it is.
  static std::string ReplaceText(std::string_view text, std::string_view replaceString, std::string_view defineName,
                                 int32_t defineID);
  static std::string ReplaceText(std::string_view text, int32_t replaceNumber, std::string_view defineName,
                                 int32_t defineID);
  static std::string REPLACE_NUMBER_STRING_GET(int32_t number);
  static int32_t GetDefineParam(Define::ParamType paramType);
  /// Null for a parameter that the game's tuning lacks.
  static const int32_t* GetDefineParamByDataInt(Define::ParamType paramType);
  static float GetDefineParamToHundredth(Define::ParamType paramType);
  static bool IsFunctionEnabled(Define::FunctionType functionType);
  static bool IsInBetweenTime(int64_t nowUnixTime, int64_t beginUnixTime, int64_t endUnixTime);
  /// So late that it counts as no end.
  static bool IsIndefinitePeriod(int64_t endUnixTime);

  // Pictures by the number of what they stand for.
  static constexpr std::string_view AttributeImageNames[] = {"attribute_wind", "attribute_wood", "attribute_fire",
                                                             "attribute_mountain", "attribute_none"};
  static constexpr std::string_view FieldPositionImageNames[] = {"position_fw", "position_mf", "position_df",
                                                                 "position_gk"};
  static constexpr std::string_view SpecialMoveTypeImageNames[] = {"special_type_shoot", "special_type_dribble",
                                                                   "special_type_block", "special_type_catch"};
  static constexpr std::string_view SexImageNames[] = {"icon_sex_male", "icon_sex_female", "icon_sex_unknown"};
  static constexpr std::string_view RarityImageNames[] = {"rank_e", "rank_d", "rank_c",  "rank_b",
                                                          "rank_a", "rank_s", "rank_ss", "rank_sss"};
  static constexpr std::string_view CategoryImageNames[] = {"rank_e", "rank_d",  "rank_c",   "rank_b",   "rank_a",
                                                            "rank_s", "rank_ss", "rank_sss", "rank_item"};
  static constexpr std::string_view ItemCategoryNames[] = {"player",  "coach",   "formation", "homebackground",
                                                           "item",    "manager", "sticker",   "tactics",
                                                           "stamp",   "player",  "diorama"};
  static constexpr std::string_view ItemImageTextureNames[] = {
      "texture_player",  "texture_coach",   "texture_formation", "texture_homebackground",
      "texture_item",    "texture_manager", "texture_sticker",   "texture_tactics",
      "texture_stamp",   "texture_player",  "texture_diorama"};
  static constexpr std::string_view FormationImageNames[] = {"formation_card_icon_fw", "formation_card_icon_mf",
                                                             "formation_card_icon_df", "formation_card_icon_gk"};
  static constexpr std::string_view SpecialMoveImageNames[] = {"game_special_icon_wind", "game_special_icon_wood",
                                                               "game_special_icon_fire", "game_special_icon_mountain"};
  static constexpr auto& SeriesNames = SERIES_NAMES;
  /// Minutes and seconds of a clock: "00" to "59".
  static const std::array<std::string, 60> TimeTexts;
  /// One for each `EquipmentCategory`: the fifth and sixth digits from the right of an equipment's ID.
  static constexpr int32_t EquipmentCategoryIDs[] = {11, 13, 12, 14};
  static constexpr int32_t StatusConditionIDs[] = {2051000, 2061000, 2071000, 2081000,
                                                   2091000, 2101000, 2111000, 2041000};
  /// Characters stand on the home screen from 2020-09-01 on, in the game's calendar.
  static constexpr engine::DateTime HomeCharacterReleaseDateTime{637'345'152'000'000'000};
  static Color TTP_REDUCED_COLOR() { return {255, 32, 32}; }
  /// Downloaded sheets that a new version of the game does not take over.
  static constexpr std::string_view VersionupRemoveFiles[] = {
      "Excels/*",
      "Excels/Match/Common/match_talk_info",
      "Excels/Match/Special/match_talk_special_info",
      "Excels/Gachas/gacha_normal_info",
      "Excels/Gachas/gacha_event_info",
      "Excels/Gachas/gacha_step_up_info",
      "Excels/Gachas/gacha_step_up_detail_info",
      "Excels/Gachas/gacha_ticket_info",
      "Excels/Gachas/gacha_tutorial_info",
      "Excels/Gachas/gacha_weekly_info",
      "Excels/Gachas/gacha_weekly_rotation_info",
      "Excels/Gachas/gacha_effect_info"};

  void OnAwake() override;
  void OnUpdate() override;

 private:
  struct LoadQueueInfo;
  struct Shared;

  static constexpr int32_t STATUS_BINARY_LOAD = 0, STATUS_BINARY_LOADING = 1, STATUS_BINARY_LOAD_SLEEP = 2;
  static constexpr int32_t STATUS_BUFFER_LOAD = 3, STATUS_BUFFER_LOADING = 4, STATUS_BINARY_UNLOAD = 5;

  static Shared& shared();
  static void Queue(std::vector<Group> groups, std::vector<int32_t> optionList = {},
                    CallbackMethodLoadEnded callbackMethodLoadEnded = {});
  static void LoadGroupOfMission(Group group, bool hide, std::span<const int32_t> eventIDList);

  void MakeFileNames();
  void LoadData(Group group);
  void TakeOver(const std::shared_ptr<DataPass>& pass);
  void Unload();

  engine::Ref<Task> f_owner;
  std::deque<std::shared_ptr<LoadQueueInfo>> f_loadQueueInfoList;
  std::shared_ptr<LoadQueueInfo> f_loadQueueInfo;  // the first of the line, once it is being worked on
  std::vector<std::string> f_loadQueueFileNameList;
  StageCategory f_lastStageCategory = StageCategory::None;
  int32_t f_lastAreaID = -1;
};

}  // namespace Orvane
