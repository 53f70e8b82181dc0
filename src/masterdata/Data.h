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

namespace Orvane {

class Task;
struct DataPass;
struct DataTables;
struct EventTimeEntity;

struct AccessoriesInfo;
struct AchievementInfo;
struct AffiliationCategorizeInfo;
struct AffiliationInfo;
struct AnnouncerInfo;
struct AnnouncerVoiceInfo;
struct AreaInfo;
struct AvaliableWordInfo;
struct BallInfo;
struct BallSpeedDownInfo;
struct BannedWordInfo;
struct BannerInfo;
struct BeginnersGuideSheetInfo;
struct BelongingsInfo;
struct COMInfo;
struct ChanceGameCharacterInfo;
struct ChanceGameInfo;
struct CharacterAnimationInfo;
struct CharacterBodyModelInfo;
struct CharacterBookInfo;
struct CharacterEvolutionInfo;
struct CharacterFeatureInfo;
struct CharacterFigureInfo;
struct CharacterInfo;
struct CharacterKizunaInfo;
struct CharacterNameInfo;
struct CharacterPhysicsInfo;
struct CharacterSizeInfo;
struct CharacterSkillInfo;
struct CharacterSpecialSkillInfo;
struct CharacterUniformInfo;
struct CharacterVoiceInfo;
struct CharacterWeightInfo;
struct ClassInfo;
struct ClubFanAddInfo;
struct ClubFanInfo;
struct ClubGiftInfo;
struct CoachExpTableInfo;
struct CoachInfo;
struct CommonMatchTalkInfo;
struct DailyMissionScheduleInfo;
struct DataBattleSearchInfo;
struct DioramaInfo;
struct DummyTeamInfo;
struct EntryGimmickListInfo;
struct EquipmentExpTableInfo;
struct EquipmentInfo;
struct EventCardMissionSheetInfo;
struct EventDateTimeInfo;
struct EventInfo;
struct EventMissionScheduleInfo;
struct ExpTableInfo;
struct FieldInfo;
struct FieldShadowInfo;
struct FineSaveProbabilityInfo;
struct FixedCharacterDifficultyParamInfo;
struct FixedItemListInfo;
struct FormMatchInfo;
struct FormationInfo;
struct FormationPositionInfo;
struct FriendBattleFieldInfo;
struct FriendBattleRuleInfo;
struct FriendLimitInfo;
struct FriendSupportRewardInfo;
struct GachaEffectInfo;
struct GachaInfo;
struct GachaStepUpInfo;
struct GimmickInfo;
struct GlobalDropInfo;
struct GoalClipInfo;
struct GrowthBaseInfo;
struct HomeBgInfo;
struct HomeCharacterInfo;
struct ItemInfo;
struct KizunaInfo;
struct LeagueMatchInfo;
struct LeagueSupportRewardInfo;
struct LevelUpInfo;
struct LevelUpParamInfo;
struct LimitBreakExpTableInfo;
struct LimitBreakUpInfo;
struct LimitedTimeRecordInfo;
struct LineupClipInfo;
struct LoginBonusInfo;
struct LoginBonusRewardTableInfo;
struct MailInfo;
struct ManagerEffectInfo;
struct ManagerExpTableInfo;
struct ManagerInfo;
struct MatchingStickerInfo;
struct MiniConventionEntryInfo;
struct MiniConventionEntryInfoSet;
struct MissionInfo;
struct MonetizeInfo;
struct MultiModeInfo;
struct ParticipationInfo;
struct PlaceInfo;
struct PowerUpBoardEffectInfo;
struct PowerUpBoardGearInfo;
struct PowerUpBoardIconInfo;
struct PowerUpBoardInfo;
struct PreregisterRewardInfo;
struct ProhibitionInfo;
struct ProvisionalContractInfo;
struct PuppetInfo;
struct Q7iDInfo;
struct RangeInfo;
struct RankingInfo;
struct RarityInfo;
struct RecordInfo;
struct SchoolInfo;
struct ScoreAttackInfo;
struct ScoreAttackTypeInfo;
struct ScoreAttackTypeInfoSet;
struct SecretBookInfo;
struct SeriesInfo;
struct ShopInfo;
struct ShopItemCategoryInfo;
struct ShopItemIconInfo;
struct ShopItemInfo;
struct SignInfo;
struct SkillInfo;
struct SoundCueInfo;
struct SoundGroupInfo;
struct SpecialMatchTalkInfo;
struct SpecialMoveExpTableInfo;
struct SpecialMoveGradeInfo;
struct SpecialMoveInfo;
struct SpecialMoveOverrideConditionInfo;
struct SpecialMoveRouletteInfo;
struct SpecialMoveSuccessProbabilityInfo;
struct SpecialRewardConditionInfo;
struct SpecialRewardInfo;
struct SpecialSkillInfo;
struct StageGimmickPositionInfo;
struct StageInfo;
struct StageSettingInfo;
struct StampInfo;
struct StatusConditionInfo;
struct StepPointInfo;
struct StickerInfo;
struct StrengtheningExpInfo;
struct TacticsInfo;
struct TacticsOccurInfo;
struct TacticsPositionInfo;
struct TeamClassInfo;
struct TeamColorInfo;
struct TeamInfo;
struct TeamPowerGroupInfo;
struct TipsInfo;
struct TitleInfo;
struct TrainingPositionInfo;
struct TutorialPositionInfo;
struct URLInfo;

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
  /// Of every event that has missions now, and of the given ones.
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

  // Whole tables, in the order of their sheets.
  static RecordList<EventMissionScheduleInfo>& GetEventMissionScheduleInfoList();
  static RecordList<CommonMatchTalkInfo>& GetCommonMatchTalkInfoList();
  static RecordList<SpecialMatchTalkInfo>& GetSpecialMatchTalkInfoList();
  static RecordList<StageInfo>& GetEventNoDifficultyStageInfoList();
  static RecordList<StageInfo>& GetTutorialStageInfoList();
  static RecordList<StageInfo>& GetRankingBossStageInfoList();
  static RecordList<SchoolInfo>& GetSchoolInfoList();
  static RecordList<AffiliationInfo>& GetAffiliationInfoList();
  static RecordList<AffiliationCategorizeInfo>& GetAffiliationCategorizeInfoList();
  static RecordList<CharacterKizunaInfo>& GetCharacterKizunaInfoList();
  static RecordList<CharacterNameInfo>& GetCharacterNameInfoLIst();
  static RecordList<CharacterPhysicsInfo>& GetCharacterPhysicsInfoList();
  static RecordList<CharacterSizeInfo>& GetCharacterSizeInfoList();
  static RecordList<CharacterSkillInfo>& GetCharacterSkillInfoList();
  static RecordList<CharacterEvolutionInfo>& GetCharacterEvolutionInfoList();
  static RecordList<CharacterWeightInfo>& GetCharacterWeightInfoList();
  static RecordList<RarityInfo>& GetRarityInfoList();
  static RecordList<SkillInfo>& GetSkillInfoList();
  static RecordList<StrengtheningExpInfo>& GetStrengtheningExpInfoList();
  static RecordList<BallSpeedDownInfo>& GetBallSpeedDownInfo();
  static RecordList<CharacterBookInfo>& GetCharacterBookInfoList();
  static RecordList<ExpTableInfo>& GetExpTableInfoList();
  static RecordList<LimitBreakExpTableInfo>& GetLimitBreakExpTableInfoList();
  static RecordList<AccessoriesInfo>& GetAccessoriesInfoList();
  static RecordList<CharacterAnimationInfo>& GetCharacterAnimationInfoList();
  static RecordList<CharacterBodyModelInfo>& GetCharacterBodyModelInfoList();
  static RecordList<CharacterFigureInfo>& GetCharacterFigureInfoList();
  static RecordList<CharacterUniformInfo>& GetCharacterUniformInfoList();
  static RecordList<SignInfo>& GetSignInfoList();
  static RecordList<SpecialMoveExpTableInfo>& GetSpecialMoveExpTableInfoList();
  static RecordList<SpecialMoveGradeInfo>& GetSpecialMoveGradeInfoList();
  static RecordList<SpecialMoveInfo>& GetSpecialMoveInfoList();
  static RecordList<SpecialMoveOverrideConditionInfo>& GetSpecialMoveOverrideConditionInfoList();
  static RecordList<HomeCharacterInfo>& GetHomeCharacterInfoList();
  static RecordList<ClubFanInfo>& GetClubFanInfoList();
  static RecordList<ScoreAttackInfo>& GetScoreAttackInfoList();
  static RecordList<RankingInfo>& GetRankingInfoList();
  static RecordList<LeagueMatchInfo>& GetLeagueMatchInfoList();
  static RecordList<FixedCharacterDifficultyParamInfo>& GetFixedCharacterDifficultyParamInfoList();
  static RecordList<FixedCharacterDifficultyParamInfo>& GetFixedCharacterRankingBossParamInfoList();
  static RecordList<BallInfo>& GetBallInfoList();
  static RecordList<FieldInfo>& GetFieldInfoList();
  static RecordList<GimmickInfo>& GetGimmickInfoList();
  static RecordList<PlaceInfo>& GetPlaceInfoList();
  static RecordList<FieldShadowInfo>& GetFieldShadowInfoList();
  static RecordList<FriendLimitInfo>& GetFriendLimitInfoList();
  static RecordList<FriendBattleFieldInfo>& GetFriendBattleFieldInfoList();
  static RecordList<FriendBattleRuleInfo>& GetFriendBattleRuleInfoList();
  static RecordList<FriendSupportRewardInfo>& GetFriendSupportRewardInfoList();
  static RecordList<GachaStepUpInfo>& GetGachaStepUpInfoList();
  static RecordList<GlobalDropInfo>& GetGlobalDropInfoList();
  static RecordList<EquipmentInfo>& GetEquipmentInfoList();
  static RecordList<SecretBookInfo>& GetSecretBookInfoList();
  static RecordList<ItemInfo>& GetItemInfoList();
  static RecordList<StampInfo>& GetStampList();
  static RecordList<BeginnersGuideSheetInfo>& GetBeginnersGuideSheetInfoList();
  static RecordList<EventCardMissionSheetInfo>& GetEventCardMissionSheetInfoList();
  static RecordList<MatchingStickerInfo>& GetMatchingStickerInfo();
  static RecordList<ClassInfo>& GetClassInfoList();
  static RecordList<BannedWordInfo>& GetBannedWordInfoList();
  static RecordList<AvaliableWordInfo>& GetAvaliableWordInfoList();
  static RecordList<Q7iDInfo>& GetQ7iDInfoList();
  static RecordList<PreregisterRewardInfo>& GetPreregisterRewardInfoList();
  static RecordList<ProvisionalContractInfo>& GetProvisionalContractInfoList();
  static RecordList<RecordInfo>& GetRecordInfoList();
  static RecordList<LimitedTimeRecordInfo>& GetLimitedTimeRecordInfoList();
  static RecordList<PuppetInfo>& GetPuppetInfoList();
  static RecordList<ShopItemIconInfo>& GetShopItemIconInfoList();
  static RecordList<SoundGroupInfo>& GetSoundGroupInfoList();
  static RecordList<CharacterVoiceInfo>& GetCharacterVoiceInfoList();
  static RecordList<AnnouncerVoiceInfo>& GetAnnouncerVoiceInfoList();
  static RecordList<GoalClipInfo>& GetGoalClipInfoList();
  static RecordList<LineupClipInfo>& GetLineupClipInfoList();
  static RecordList<AnnouncerInfo>& GetAnnouncerInfoList();
  static RecordList<FormationInfo>& GetFormationInfoList();
  static RecordList<TacticsInfo>& GetTacticsInfoList();
  static RecordList<TeamClassInfo>& GetTeamClassInfoList();
  static RecordList<TipsInfo>& GetTipsInfoList();
  static RecordList<TitleInfo>& GetTitleInfoList();
  static RecordList<URLInfo>& GetURLInfoList();
  static RecordList<PowerUpBoardIconInfo>& GetPowerUpBoardIconInfoList();
  static RecordList<TacticsPositionInfo>& GetTacticsPositionInfoList();
  static RecordList<FormationPositionInfo>& GetFormationPositionInfoList();
  static RecordList<StageGimmickPositionInfo>& GetStageGimmickPositionInfoList();
  static RecordList<TutorialPositionInfo>& GetTutorialPositionInfoList();
  static RecordList<TrainingPositionInfo>& GetTrainingPositionInfoList();

  // One table of a family, or null when nothing has the key.
  static RecordList<StageInfo>* GetNormalStageInfoList(Define::DifficultyLevel difficultyLevel);
  static RecordList<StageInfo>* GetPickupStageInfoList(Define::DifficultyLevel difficultyLevel);
  static RecordList<TeamInfo>* GetTeamInfoList(Define::DifficultyLevel difficultyLevel);
  static RecordList<GachaEffectInfo>* GetGachaEffectInfoList(Define::GachaDrawCount gachaDrawCount);
  static RecordList<SoundCueInfo>* GetSoundCueInfoList(SoundCueType soundType);
  static RecordList<MissionInfo>* GetEventCardMissionInfoList();
  static RecordList<ItemInfo>* GetEvolutionMaterialInfoList();
  static RecordList<ItemInfo>* GetStrengtheningMaterialInfoList();
  static RecordList<ItemInfo>* GetGachaTicketInfoList();
  static RecordList<ItemInfo>* GetBoostItemInfoList();
  static RecordList<ItemInfo>* GetOtherItemInfoList();
  static RecordList<AreaInfo>* GetDayOfWeekAreaInfoList(Define::DayOfWeek dayOfWeek);
  static RecordList<StickerInfo>* GetStickerInfoList(Define::StickerType stickerType);
  static RecordList<LeagueSupportRewardInfo>* GetLeagueSupportRewardInfoList(int32_t leagueID);
  static RecordList<FriendSupportRewardInfo>* GetFriendSupportRewardInfoList(int32_t supportNum);
  static RecordList<SpecialRewardInfo>* GetSpecialRewardInfoList(int32_t specialRewardID);
  static RecordList<ShopItemInfo>* GetShopItemInfoList(int32_t shopID);

  // The record of a key, or null. In tables where a key may repeat, the first row answers.
  static ItemInfo* GetItemInfo(int32_t itemID);
  static AreaInfo* GetAreaInfo(int32_t areaID);
  static RankingInfo* GetRankingInfo(int32_t rankingID);
  static AchievementInfo* GetAchievementInfo(int32_t achievementID);
  static ProhibitionInfo* GetProhibitionInfo(int32_t prohibitionID);
  static CharacterKizunaInfo* GetCharacterKizunaInfo(int32_t characterID);
  static CharacterNameInfo* GetCharacterNameInfo(int32_t shortID);
  static CharacterSkillInfo* GetCharacterSkillInfo(int32_t characterID);
  static CharacterSpecialSkillInfo* GetCharacterSpecialSkillInfo(int32_t characterID);
  static LimitBreakExpTableInfo* GetLimitBreakExpTableInfo(int32_t limitBreakCount);
  static LimitBreakUpInfo* GetLimitBreakUpInfo(Define::FieldPosition fieldPosition);
  static CharacterFigureInfo* GetCharacterFigureInfo(int32_t baseID);
  static SpecialMoveExpTableInfo* GetSpecialMoveExpTableInfo(int32_t limitBreakCount);
  static SpecialMoveInfo* GetSpecialMoveInfo(int32_t specialMoveID);
  static HomeCharacterInfo* GetHomeCharacterInfo(int32_t homeCharacterID);
  static ClubGiftInfo* GetClubGiftInfo(int32_t clubGiftID);
  static ScoreAttackInfo* GetScoreAttackInfo(int32_t scoreAttackID);
  static EventInfo* GetEventInfo(int32_t eventID);
  static EventDateTimeInfo* GetEventDateTimeInfo(Define::EventDateTimeType eventDateTimeType);
  static ScoreAttackTypeInfo* GetScoreAttackTypeInfo(int32_t scoreAttackID);
  static MiniConventionEntryInfo* GetMiniConventionTypeInfo(int32_t scoreAttackID);
  static ScoreAttackTypeInfoSet* GetScoreAttackTypeInfoSet(int32_t scoreAttackSetID);
  static MiniConventionEntryInfoSet* GetMiniConventionTypeInfoSet(int32_t scoreAttackSetID);
  static LeagueMatchInfo* GetLeagueMatchInfo(int32_t leagueMatchID);
  static FriendLimitInfo* GetFriendLimitInfo(int32_t level);
  static FriendBattleRuleInfo* GetFriendBattleRuleInfo(int32_t friendBattleRuleID);
  static SpecialMoveRouletteInfo* GetSpecialmoveRouletteInfo(int32_t rateWin);
  static StatusConditionInfo* GetStatusConditionInfo(int32_t ID);
  static GachaInfo* GetGachaInfo(int32_t gachaID);
  static GachaEffectInfo* GetGachaEffectInfo(int32_t gachaEffectID);
  static EquipmentInfo* GetEquipmentInfo(int32_t equipmentID);
  static SecretBookInfo* GetSecretBookInfo(int32_t secretBookID);
  static EquipmentExpTableInfo* GetEquipmentExpTableInfo(int32_t limitBreakCount);
  static StickerInfo* GetStickerInfo(int32_t stickerID);
  static LoginBonusInfo* GetLoginBonusInfo(int32_t loginBonusID);
  static LoginBonusRewardTableInfo* GetLoginBonusRewardTableInfo(int32_t loginBonusRewardTableID);
  static MailInfo* GetMailInfo(Define::MailType mailType);
  static ParticipationInfo* GetParticipationInfo(int32_t participationID);
  static SpecialRewardConditionInfo* GetSpecialRewardConditionInfo(int32_t specialRewardConditionID);
  static ShopInfo* GetShopInfo(int32_t shopID);
  static ShopItemCategoryInfo* GetShopItemCategoryInfo(Define::ShopItemCategory shopItemCategory);
  static CoachExpTableInfo* GetCoachExpTableInfo(int32_t limitBreakCount);
  static ManagerExpTableInfo* GetManagerExpTableInfo(int32_t limitBreakCount);
  static MissionInfo* GetMissionInfo(MissionType missionType, int32_t missionID);
  static CommonMatchTalkInfo* GetCommonMatchTalkInfo(int32_t matchTalkID);
  static SpecialMatchTalkInfo* GetSpecialMatchTalkInfo(int32_t matchTalkID);
  static FormMatchInfo* GetFormMatchInfo(uint32_t formMatchNameHashCode);
  static SeriesInfo* GetSeriesInfo(int32_t seriesID);
  static ChanceGameInfo* GetChanceGameInfo(int32_t chanceGameID);
  static ChanceGameCharacterInfo* GetChanceGameCharacterInfo(Define::DayOfWeek dayOfWeek);
  static SchoolInfo* GetSchoolInfo(int32_t SchoolNo);
  static AffiliationInfo* GetAffiliationInfo(int32_t affiliationNo);
  static PuppetInfo* GetPuppetInfo(int32_t puppetID);
  static CharacterPhysicsInfo* GetCharacterPhysicsInfo(std::string_view characterPhysicsName);
  static CharacterSizeInfo* GetCharacterSizeInfo(Define::CharacterSizeType characterSizeType);
  static CharacterEvolutionInfo* GetCharacterEvolutionInfo(int32_t evolutionTableID);
  static CharacterWeightInfo* GetCharacterWeightInfo(std::string_view characterWeightName);
  static GrowthBaseInfo* GetGrowthBaseInfo(std::string_view growthBaseName);
  static RarityInfo* GetRarityInfo(Define::Rarity rarity);
  static SkillInfo* GetSkillInfo(int32_t skillID);
  static SpecialSkillInfo* GetSpecialSkillInfo(int32_t specialSkillID);
  static KizunaInfo* GetKizunaInfo(int32_t kizunaID);
  static StepPointInfo* GetStepPointInfo(int32_t stepPoint);
  static StrengtheningExpInfo* GetStrengtheningExpInfo(int32_t level);
  static CharacterBookInfo* GetCharacterBookInfo(int32_t characterID);
  static ExpTableInfo* GetExpTableInfo(int32_t level);
  static AccessoriesInfo* GetAccessoriesInfo(int32_t accessoriesID);
  static AccessoriesInfo* GetAccessoriesInfo(std::string_view accessoriesName);
  static CharacterAnimationInfo* GetCharacterAnimationInfo(int32_t characterAnimationID);
  static CharacterBodyModelInfo* GetCharacterBodyModelInfo(int32_t characterBodyModelID);
  static SignInfo* GetSignInfo(int32_t signID);
  static SpecialMoveGradeInfo* GetSpecialMoveGradeInfo(Define::SpecialMoveHighgradeLine highgradeLine);
  static FineSaveProbabilityInfo* GetFineSaveProbabilityInfo(int32_t diffPower);
  static ClubFanInfo* GetClubFanInfo(int32_t clubFanID);
  static ClubFanAddInfo* GetClubFanAddInfo(Define::Rarity rarity);
  static DioramaInfo* GetDioramaInfo(int32_t dioramaID);
  static HomeBgInfo* GetHomeBgInfo(int32_t bgID);
  static FixedCharacterDifficultyParamInfo* GetFixedCharacterDifficultyParamInfo(
      Define::DifficultyLevel difficultyLevel);
  static FixedCharacterDifficultyParamInfo* GetFixedCharacterRankingBossParamInfo(int32_t bossLevel);
  static BallInfo* GetBallInfo(int32_t ballID);
  static FieldInfo* GetFieldInfo(int32_t fieldID);
  static GimmickInfo* GetGimmickInfo(int32_t gimmckID);
  static EntryGimmickListInfo* GetEntryGimmickListInfo(int32_t entryGimmckListID);
  static PlaceInfo* GetPlaceInfo(int32_t placeID);
  static FieldShadowInfo* GetFieldShadowInfo(int32_t fieldShadowID);
  static FixedItemListInfo* GetFixedItemListInfo(int32_t fixedItemListID);
  static StampInfo* GetStampInfo(int32_t stampID);
  static DailyMissionScheduleInfo* GetDailyMissionSchaduleInfo(Define::DayOfWeek dayOfWeek);
  static MultiModeInfo* GetMultiModeInfo(int32_t multiModeID);
  static DataBattleSearchInfo* GetDataBattleSearchInfo(uint32_t dataBattleSearchNameHashCode);
  static Q7iDInfo* GetQ7iDInfo(int32_t statusPoint);
  static ProvisionalContractInfo* GetProvisionalContractInfo(int32_t characterID);
  static LimitedTimeRecordInfo* GetLimitedTimeRecordInfo(int32_t ID);
  static SoundGroupInfo* GetSoundGroupInfo(int32_t soundGroupID);
  static CharacterVoiceInfo* GetCharacterVoiceInfo(int32_t characterVoiceSetID);
  static CharacterFeatureInfo* GetCharacterFeatureInfo(int32_t characterID);
  static AnnouncerVoiceInfo* GetAnnouncerVoiceInfo(int32_t announcerVoiceSetID);
  static SoundCueInfo* GetSoundCueInfo(SoundCueType soundType, int32_t cueID);
  static GoalClipInfo* GetGoalClipInfo(int32_t goalClipID);
  static LineupClipInfo* GetLineupClipInfo(int32_t lineupClipID);
  static ManagerEffectInfo* GetManagerEffectInfo(int32_t effectID);
  static AnnouncerInfo* GetAnnouncerInfo(int32_t announcerID);
  static COMInfo* GetCOMInfo(int32_t COMID);
  static FormationInfo* GetFormationInfo(int32_t formationID);
  static TacticsInfo* GetTacticsInfo(int32_t tacticsID);
  static TacticsOccurInfo* GetTacticsOccurInfo(Define::InvocationCondition condition);
  static TeamColorInfo* GetTeamColorInfo(int32_t teamColorID);
  static TeamClassInfo* GetTeamClassInfo(int32_t teamClassID);
  static TitleInfo* GetTitleInfo(int32_t eventID);
  static PowerUpBoardInfo* GetPowerUpBoardInfo(int32_t powerUpBoardID);
  static PowerUpBoardGearInfo* GetPowerUpBoardGearInfo(int32_t powerUpBoardID, int32_t gearNo);
  static PowerUpBoardEffectInfo* GetPowerUpBoardEffectInfo(int32_t powerUpBoardEffectID);
  static PowerUpBoardIconInfo* GetPowerUpBoardIconInfo(Define::CharacterFeatureType characterFeatureType,
                                                       int32_t characterFeatureArgument);
  static TacticsPositionInfo* GetTacticsPositionInfo(int32_t tacticsPositionID);
  static FormationPositionInfo* GetFormationPositionInfo(int32_t formationPositionID);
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
  static EventMissionScheduleInfo* GetEventMissionScheduleInfo(int32_t eventID, bool hide);
  /// `None` stands for any kind or level: the ID tells the kind.
  static CharacterInfo* GetCharacterInfo(int32_t characterID, CharacterInfoType type = CharacterInfoType::None,
                                         Define::DifficultyLevel difficultyLevel = Define::DifficultyLevel::None);
  static RecordList<CharacterInfo>* GetCharacterInfoList(CharacterInfoType type,
                                                         Define::DifficultyLevel difficultyLevel);
  static PuppetInfo* GetPuppetInfo(int32_t ID, Define::Clothes clothes);
  static RecordList<PuppetInfo> GetPuppetInfoList(int32_t puppetBaseID);
  static Define::BodySize GetPuppetBodySize(int32_t puppetBaseID);
  static LevelUpInfo* GetLevelUpInfo(Define::GrowthType growthType, Define::GrowthSpeed growthSpeed);
  static LevelUpParamInfo* GetLevelUpParamInfo(Define::GrowthType growthType, Define::GrowthSpeed growthSpeed,
                                               int32_t level);
  static SpecialMoveSuccessProbabilityInfo* GetSpecialMoveSuccessProbabilityInfo(Define::SpecialMoveSuccessTable type,
                                                                                 int32_t typeArgument,
                                                                                 Define::Rarity rarity);
  static RecordMap<StatusConditionInfo>& GetStatusConditionInfoList();
  static StatusConditionInfo* GetStatusConditionInfo(Define::StatusCondition type, int32_t index);
  static RecordList<CoachInfo>* GetCoachInfoList(CoachInfoType coachType);
  static CoachInfo* GetCoachInfo(int32_t coachID, CoachInfoType coachType = CoachInfoType::None);
  static RecordList<ManagerInfo>* GetManagerInfoList(ManagerInfoType managerType);
  static ManagerInfo* GetManagerInfo(int32_t managerID, ManagerInfoType managerType = ManagerInfoType::None);
  static DummyTeamInfo* GetRankingDummyTeamInfo(int32_t stageID);
  static DummyTeamInfo* GetMultiDummyTeamInfo(int32_t stageID);
  static ClassInfo* GetClassInfoByClassNumber(int32_t classNumber);
  static ClassInfo* GetClassInfoByNumTrophy(int32_t numTrophy);
  static CharacterUniformInfo* GetCharacterUniformInfo(int32_t characterUniformID);
  static ShopItemInfo* GetShopItemInfo(int32_t shopID, int32_t shopItemID);
  /// -1 when no score attack has the ranking.
  static int32_t GetScoreAttackID(int32_t rankingID);
  static GachaInfo* GetTutorialGachaInfo();
  /// All but the beginner's, the highest `sort` first; open ones, unless all are asked for. With `possessionTicketOnly` those for
  /// tickets only come while the player has one.
  static RecordList<GachaInfo> GetGachaInfoList(bool possessionTicketOnly, bool all, int64_t unixTime);
  static SpecialRewardInfo* GetSpecialRewardInfo(int32_t specialRewardUniqueID);
  static SpecialRewardInfo* GetCanUsedSpecialRewardInfo(int32_t stageID);
  static StampInfo* GetStampInfoAtRandom(Define::StampAttribute stampAttribute);
  static int32_t GetPowerUpBoardInfoIndex(int32_t powerUpBoardID);
  static BelongingsInfo* GetBelongingsInfo();
  static RangeInfo* GetRangeInfo();
  static RecordMap<HomeCharacterInfo>& GetHomeCharacterInfoDictionary();
  static RecordMap<EventInfo>& GetEventInfoDictionary();
  static engine::OrderedMap<Define::EventDateTimeType, EventDateTimeInfo*>& GetEventDateTimeInfoDictionary();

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
  /// By the name that the definition gives for the ID; without one the text stays as it is.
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
  /// By `EquipmentCategory`: the fifth and sixth digits from the right of an equipment's ID.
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
  static DataTables& tables();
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
