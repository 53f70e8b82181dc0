/*
 * Holds the records for ranked events: rankings with their rewards, score attacks, league matches,
 * stadium classes and the teams that fill in for opponents. Members with a column mark are filled
 * from the cells of a sheet, while unmarked ones keep their defaults until a rule or the linking
 * step sets them. Records that derive from Table get their creator from it, and the others declare
 * a Create of their own. Sets and matches name other records by ID, and pointers such as
 * rankingInfos are filled in a second step, so the tables they point into have to be read first.
 */
#pragma once

#include "masterdata/Items.h"
#include "masterdata/Stages.h"

namespace Orvane {

/// An event in which players are ranked.
struct RankingInfo : Table<RankingInfo> {
  // The dictionary behind the bracketed look-up refuses a second row with the same ID. Enter
  // checks every container before it adds to any, so such a row is missing from the list as well.
  TABLE(99, RankingInfo, Common, "ranking_info", GetRankingInfo[ID], GetRankingInfoList)
  enum class Parent : int32_t { None, ScoreAttack };
  enum class MoneyType : int32_t { Event, Num };
  enum class BannerType : int32_t { EventStart, EventEnd, Top, Logo, Record, Num };
  static constexpr int REPEAR_POINT_UP_NUM = 4;
  static constexpr int COLLECTION_NUM = 5;
  static constexpr int STAGE_NUM = 3;
  static constexpr int TICKET_DISPLAY_NUM = 5;
  static constexpr int APPEAR_SE_NUM = 10;

  /// A window in which matches earn more points: once with both texts, or daily between two hours.
  struct PointUp {
    std::string beginLimitedTime;
    std::string endLimitedTime;
    // Each use of PointUp fills one pair of limits: fixationPointUp reads the two texts,
    // repeatPointUps the two hours. The other pair keeps its default.
    int32_t beginLimitedHour = 0;
    int32_t endLimitedHour = 0;
    int32_t value = 0;
  };

  static void SetReference(const RecordList<RankingInfo>& list, const ItemInfo::CategoryLists& itemInfoLists);
  // Because this method exists, Table::Create calls it in place of row.Read. The marked members
  // are therefore filled only if it reads the row itself.
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(NAME) std::string name;
  COLUMN(BOSS_LEVEL_MAX) int32_t maxBossLevels = 0;
  COLUMN(STAMINA_RECOVERY_TIME) int32_t staminaRecoveryTime = 0;  // minutes
  COLUMN(BOSS_STAY_TIME) int32_t bossStayTime = 0;
  COLUMN(POINT_UP_LIMIT_BEGIN_TIME, beginLimitedTime) COLUMN(POINT_UP_LIMIT_END_TIME, endLimitedTime)
  COLUMN(POINT_UP_VALUE, value) PointUp fixationPointUp;
  // Columns of the same name are matched to the entries by their order in the sheet: the third
  // POINT_UP_REPEAT_VALUE column fills repeatPointUps[2].value, next to the hours from the third
  // column of each limit.
  COLUMN(POINT_UP_REPEAT_LIMIT_BEGIN_TIME, beginLimitedHour) COLUMN(POINT_UP_REPEAT_LIMIT_END_TIME, endLimitedHour)
  COLUMN(POINT_UP_REPEAT_VALUE, value) std::array<PointUp, REPEAR_POINT_UP_NUM> repeatPointUps;
  COLUMN(STAGE_ID) std::array<int32_t, STAGE_NUM> stageIDs{};
  COLUMN(BANNER_TEXTURE_NAME) engine::EnumArray<BannerType, std::string> bannerTextureNames;
  COLUMN(SCRIPT_ID_EVENT_START) int32_t scriptIdOfEventStart = 0;
  COLUMN(SCRIPT_ID_EVENT_FINISHED) int32_t scriptIdOfEventFinished = 0;
  COLUMN(SOUND_SET) int32_t soundSetID = 0;
  COLUMN(APPEAR_JINGLE_CUE_ID) int32_t appearJingleCueID = 0;
  COLUMN(APPEAR_SE_CUE_ID) std::array<int32_t, APPEAR_SE_NUM> appearSECueIDs{};
  COLUMN(TYPE) Define::RankingType type = Define::RankingType::Normal;
  COLUMN(TERMS_SET) int32_t termsSetID = 0;
  COLUMN(ADMISSION_TICKET_ID) int32_t admissionTicketID = 0;
  COLUMN(VERSUS_TYPE) Define::RankingVersusType versusType = Define::RankingVersusType::VsHumanSelect;
  COLUMN(RIVAL_TEAM_ID) int32_t rivalTeamID = 0;
  COLUMN(SHOP_USE_RANKING_ID) int32_t shopUseID = 0;
  COLUMN(COMMON_MAIN) bool commonMain = false;
  COLUMN(COMMON_RIVAL) bool commonRival = false;
  COLUMN(COMMON_ITEM) bool commonItem = false;
  COLUMN(COMMON_APPEAR) bool commonAppear = false;
  COLUMN(COMMON_STUDIO) bool commonStudio = false;
  COLUMN(ENTRY_CONDITION_SET) int32_t entryConditionSetID = 0;

  // The items of the event, found when the tables are linked.
  int32_t staminaID = -1;
  int32_t trophyID = 0;
  engine::EnumArray<MoneyType, int32_t> moneyIDs{{-1}};
  // Every entry is written out because a shorter list would leave the rest at 0 instead of -1.
  // Raising COLLECTION_NUM to 6 needs a sixth -1 here.
  std::array<int32_t, COLLECTION_NUM> collectionIDs{-1, -1, -1, -1, -1};
  Parent parent = Parent::None;
  // Neither this nor parent has a column, so reading a row leaves them at -1 and None.
  int32_t parentID = -1;
  bool scoreRewardEnabled = false;
};

/// What reaching a score gives. The backend names the sheet.
struct RankingScoreRewardInfo {
  static constexpr int ITEM_NUM = 5;
  using Item = DataInfo::Item;

  // There is no Table base here, since Table::Create finds its sheet by a fixed DATA_TYPE and this
  // type is given the file name with each call.
  static std::span<const Column> Columns();
  RULE_COLUMNS(MISSION_ID)
  static void Create(RecordList<RankingScoreRewardInfo>& list, std::string_view fileName);
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SCORE) int32_t score = 0;
  // One reward is spread over three columns that belong together by position: the second ITEM_ID,
  // ITEM_NUM and ITEM_ACHIEVEMENT_KEY all go into items[1]. Adding one of them to the sheet
  // without the other two shifts the later rewards against each other.
  COLUMN(ITEM_ID, ID) COLUMN(ITEM_NUM, num) COLUMN(ITEM_ACHIEVEMENT_KEY, achievementKey)
  std::array<Item, ITEM_NUM> items;
  bool missionSystemEnabled = false;  // the rewards are those of missions
};

/// A ranking at three levels, whose matches earn points by rules of their own.
struct ScoreAttackInfo {
  // SHEET expands to nothing and serves the table tool alone, so Columns() is declared by hand
  // below, where TABLE would have declared it.
  SHEET(106, ScoreAttackInfo, Common, "score_attack_info")
  static constexpr int APPEAR_SE_NUM = 10;
  template <class T>
  using ByLevel = engine::EnumArray<Define::ScoreAttackDifficultyLevel, T>;

  static std::span<const Column> Columns();
  static void Create(RecordList<ScoreAttackInfo>& list, RecordMap<ScoreAttackInfo>& dictionary,
                     engine::OrderedMap<int32_t, int32_t>& convertRankingIDDictionary);
  static void SetReference(const RecordList<ScoreAttackInfo>& list);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(NAME) std::string name;
  COLUMN(RANKING_ID) ByLevel<int32_t> rankingIDs;
  COLUMN(POINT_MAGNIFICATION) ByLevel<int32_t> scoreMagnifications;  // in percent
  COLUMN(TEAM_POWER_MIN) ByLevel<int32_t> teamPowerMin;
  COLUMN(TEAM_POWER_MAX) ByLevel<int32_t> teamPowerMax;  // no bound when below 1
  COLUMN(SCRIPT_ID_EVENT_START) int32_t scriptIdOfEventStart = 0;
  COLUMN(SCRIPT_ID_EVENT_FINISHED) int32_t scriptIdOfEventFinished = 0;
  COLUMN(SOUND_SET) int32_t soundSetID = 0;
  COLUMN(APPEAR_JINGLE_CUE_ID) int32_t appearJingleCueID = 0;
  COLUMN(APPEAR_SE_CUE_ID) std::array<int32_t, APPEAR_SE_NUM> appearSECueIDs{};
};

/// One rule of scoring.
struct ScoreAttackTypeInfo : Table<ScoreAttackTypeInfo> {
  TABLE(107, ScoreAttackTypeInfo, Common, "score_attack_type_info", GetScoreAttackTypeInfo[ID])
  static constexpr int PARAM_NUM = 3;


  COLUMN(ID) int32_t ID = 0;
  COLUMN(TEXT) std::string text;
  COLUMN(TEXT_DETAIL) std::string textDetail;
  COLUMN(TYPE) Define::ScorePointType type{};
  COLUMN(CALC_TYPE) Define::ScoreCalcType calcType{};
  COLUMN(PARAM) std::array<int32_t, PARAM_NUM> typeParams{};
};

// Bundles up to 25 scoring rules under one ID. The entries are IDs and not pointers, so each rule
// still has to be looked up in its own table.
struct ScoreAttackTypeInfoSet : Table<ScoreAttackTypeInfoSet> {
  TABLE(108, ScoreAttackTypeInfoSet, Common, "score_attack_type_info_set", GetScoreAttackTypeInfoSet[ID])
  static constexpr int PARAM_NUM = 25;


  COLUMN(ID) int32_t ID = 0;
  COLUMN(SET_NAME) std::string text;
  COLUMN(SCORE_ATTACK_TYPE_ID) std::array<int32_t, PARAM_NUM> typeParams{};
};

/// A condition that a team must meet to enter a mini convention.
struct MiniConventionEntryInfo : Table<MiniConventionEntryInfo> {
  TABLE(111, MiniConventionEntryInfo, Common, "mini_convention_entry_info", GetMiniConventionTypeInfo[ID])
  static constexpr int PARAM_NUM = 3;


  COLUMN(ID) int32_t ID = 0;
  COLUMN(TEXT) std::string text;
  COLUMN(TYPE) Define::MiniConventionType type{};
  // Kept as text, unlike the integer parameters of ScoreAttackTypeInfo, so a numeric parameter has
  // to be parsed where it is used.
  COLUMN(PARAM) std::array<std::string, PARAM_NUM> typeParams;
};

struct MiniConventionEntryInfoSet : Table<MiniConventionEntryInfoSet> {
  TABLE(112, MiniConventionEntryInfoSet, Common, "mini_convention_entry_info_set", GetMiniConventionTypeInfoSet[ID])
  static constexpr int PARAM_NUM = 25;


  COLUMN(ID) int32_t ID = 0;
  COLUMN(SET_NAME) std::string text;
  COLUMN(MINI_CONVENTION_TYPE_ID) std::array<int32_t, PARAM_NUM> typeParams{};
};

/// A match of the tournament.
struct LeagueMatchInfo : Table<LeagueMatchInfo> {
  TABLE(109, LeagueMatchInfo, Common, "league_match_info", GetLeagueMatchInfo[ID], GetLeagueMatchInfoList)
  static constexpr int RANKING_NUM = 1;

  static void SetReference(const RecordList<LeagueMatchInfo>& list);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(TYPE) Define::LeagueMatchType type{};
  COLUMN(NAME) std::string name;
  COLUMN(ADMISSION_TICKET_ID) int32_t admissionTicketID = 0;  // -1: none needed
  COLUMN(RANKING_ID) std::array<int32_t, RANKING_NUM> rankingIDs{};
  COLUMN(QUALIFY_SCORE) int32_t qualifyScore = 0;
  // Runs parallel to rankingIDs and is null until linked. The pointers own nothing: the rankings
  // belong to the arena of their load and must not be used after it is gone.
  std::array<const RankingInfo*, RANKING_NUM> rankingInfos{};
};

/// What cheering for a league earns, by the rank it reached.
struct LeagueSupportRewardInfo : Table<LeagueSupportRewardInfo> {
  TABLE(110, LeagueSupportRewardInfo, Common, "league_support_reward_info",
        GetLeagueSupportRewardInfoList[leagueID...])
  enum class ReawrdType : int32_t { Once, Many, Num };
  static constexpr int REWARD_ITEM_NUM = 5;
  using RewardItem = DataInfo::Item;

  // The record has no ID member, so Enter relies on this method for its key. Several rows may
  // share a league, as a dictionary of lists appends them instead of refusing the second.
  int32_t Key() const { return leagueID; }

  COLUMN(LEAGUE_ID) int32_t leagueID = 0;
  COLUMN(RANK_LIMIT_UPPER) int32_t rankLimitUpper = 0;
  COLUMN(RANK_LIMIT_LOWER) int32_t rankLimitLower = 0;
  COLUMN(REWARD_TYPE) ReawrdType rewardType{};
  COLUMN(REWARD, ID) COLUMN(REWARD_NUM, num) COLUMN(REWARD_ACHIEVEMENT_KEY, achievementKey)
  std::array<RewardItem, REWARD_ITEM_NUM> rewardItems;
};

/// A class of the stadium battle, by trophies.
struct ClassInfo : Table<ClassInfo> {
  // With a list as the only container there is no key check, so two rows with the same number are
  // both kept.
  TABLE(190, ClassInfo, Common, "class_info", GetClassInfoList)
  bool CanUseByClassNumber(int32_t classNumber) const { return number == classNumber; }
  // Both ends belong to the class: with 100 to 199, a team at 199 is in and one at 200 is not.
  // Neighbouring classes should therefore meet as 199 and 200, since a shared limit would match
  // two classes.
  bool CanUseByNumTrophy(int32_t numTrophy) const { return trophyNumMin <= numTrophy && numTrophy <= trophyNumMax; }

  COLUMN(NUMBER) int32_t number = 0;
  COLUMN(TEXT) std::string text;
  COLUMN(TEXTURE_NAME) std::string textureName;
  COLUMN(TROPHY_NUM_MIN) int32_t trophyNumMin = 0;
  COLUMN(TROPHY_NUM_MAX) int32_t trophyNumMax = 0;
  COLUMN(MATCHING_SEARCH_NUMBER) int32_t matchingSearchNumber = 0;
  COLUMN(DOWN_STOPPED) bool downStopped = false;  // nobody falls out of this class
};

/// A band of team power in which opponents are searched.
struct TeamPowerGroupInfo {
  SHEET(102, RankingTeamPowerGroupInfo, Common, "ranking_team_power_group_info")
  SHEET(184, MultiTeamPowerGroupInfo, Common, "multi_team_power_group_info")
  static std::span<const Column> Columns();
  // The members below bear no column marks, so Rows::Read does not fill them; these names are for
  // the rules that build the bands.
  RULE_COLUMNS(GROUP_NUMBER, TEAM_POWER_MIN, TEAM_POWER_MAX)
  static constexpr int32_t UNBOUNDED = 100000000;

  using Dictionary = engine::OrderedMap<Define::RankingDifficultyLevel, RecordList<TeamPowerGroupInfo>>;
  static void Create(Dictionary& dictionary);
  static void Create(RecordList<TeamPowerGroupInfo>& list, DataType dataType, int32_t columnNo);

  int32_t groupNumber = 0;
  int32_t minTeamPowers = 0;
  int32_t maxTeamPowers = 0;
};

/// Teams that stand in for other players on a stage. Each column of the sheet is a record.
struct DummyTeamInfo {
  SHEET(101, RankingDummyTeamInfo, Common, "ranking_dummy_team_info")
  SHEET(183, MultiDummyTeamInfo, Common, "multi_dummy_team_info")
  static std::span<const Column> Columns();
  RULE_COLUMNS(DUMMY_TEAM)
  static constexpr int DUMMY_TEAM_MAX = 100;

  // Two sheets share this record, so the caller chooses one by its DataType. Table::Create would
  // not fit, because it makes a record for each row and not for each column.
  static void Create(RecordList<DummyTeamInfo>& list, DataType dataType);
  static void SetReference(const RecordList<DummyTeamInfo>& list);

  int32_t stageID = -1;  // -1: for every stage that has no record
  std::array<int32_t, DUMMY_TEAM_MAX> teamIDs{};
  // Holds one slot for each entry of teamIDs, null until the link is made. The teams are not owned
  // here.
  std::array<TeamInfo*, DUMMY_TEAM_MAX> teamInfos{};
};

}  // namespace Orvane
