/*
 * Declares the special moves with their cut scenes, the conditions for learning and using them,
 * and the tables of chances, grades and experience around them. A SpecialMoveInfo is the centre:
 * it refers to partner conditions by ID and is referred to by clips through baseID, and
 * SetReference turns both into pointers once everything is loaded. Those pointers are null or
 * empty before that. Some text is put together on demand and stored in the record, so a few
 * getters change the object they are called on.
 */
#pragma once

#include "masterdata/Clips.h"

namespace Orvane {

// Named ahead because clips and moves hold pointers to these two, which are defined further down.
struct SpecialMoveGradeInfo;
struct SpecialMovePartnerConditionInfo;

/// The cut scene of a special move for the characters of one series.
struct SpecialMoveClipInfo : BaseClipInfo, Table<SpecialMoveClipInfo> {
  TABLE(82, SpecialMoveClipInfo, Common2, "special_move_clip_info")
  static constexpr int ACTOR_NUM = 8;
  // Indexed by the number of the SpecialMoveType, so the order must follow that enum. A type
  // beyond the fourth goes to the dummy directory until it has a name here.
  static constexpr std::array<std::string_view, 4> TypeDirectoryNames = {"Shoots", "Dribbles", "Blocks", "Keepers"};

  // Columns without a field of their own; SetData reads their cells by name and number.
  RULE_COLUMNS(TELOP_RESOURCE_EXISTS, ACTOR_TYPE, ACTOR_CONDITION, ACTOR_SUB_CONDITION_TYPE)
  static void SetReference(const RecordList<SpecialMoveClipInfo>& list);
  void SetData(Rows& row);
  /// Where the clip's resources lie, by its file number or by its ID. Kept from the first call on.
  const std::string& directoryName();
  // Neither getter is const, because the first call stores the name. First calls on the same
  // record must not run on two threads at once.
  const std::string& baseDirectoryName();

  COLUMN(ID) int32_t ID = 0;
  COLUMN(BASE_ID) int32_t baseID = 0;
  COLUMN(MAIN_SERIES) Define::MainSeries mainSeries{};
  COLUMN(NAME) std::string name;
  COLUMN(TYPE) Define::SpecialMoveType type{};
  COLUMN(PARTICIPANTS_NUM) int32_t numOfParticipants = 0;  // the user included
  COLUMN(BRANCH_TYPE) Define::ClipBranchType branchType{};
  COLUMN(ATTRIBUTE_EFFECT) Define::AttributeEffect attributeEffect{};
  COLUMN(HIGH_GREADE_LINE) Define::SpecialMoveHighgradeLine highgradeLine{};
  COLUMN(MOVIE_PLAY) bool playMovie = false;
  // After SetData this is never -1, as the clip's own ID takes the place of that value.
  COLUMN(FILE_ID) int32_t fileID = 0;
  std::array<bool, 4> existsTelopResources{};  // by main series
  COLUMN(MAIN_TEAM_GOAL_SHOWN) bool shownGoalOfMainTeam = false;
  COLUMN(SUB_TEAM_GOAL_SHOWN) bool shownGoalOfSubTeam = false;
  COLUMN(DEBUG_LIST_NAME_HIDDEN) bool hiddenDebugListView = false;
  COLUMN(DUMY_DATA_USED) bool usedDummyData = false;
  COLUMN(ACTORS_NUM) int32_t numOfPlayingActors = 0;
  COLUMN(SE_NAME) std::array<std::string, 10> seSoundNames;
  // Set along with the directory name, so it is 0 before the first call of directoryName. The base
  // number below works the same way with baseDirectoryName.
  int32_t directoryID = 0;
  int32_t baseDirectoryID = 0;
  // Found through highgradeLine by SetReference and null until then.
  const SpecialMoveGradeInfo* specialMoveGradeInfo = nullptr;

 private:
  // Const, yet it changes the record through its reference arguments, for which the getters pass
  // their own members. The directoryID argument hides the member of that name, so the base getter
  // fills its own number.
  const std::string& MakeDirectoryName(int32_t number, int32_t& directoryID, std::string& name) const;

  std::string f_directoryName;
  std::string f_baseDirectoryName;
};

struct SpecialMoveInfo : Table<SpecialMoveInfo> {
  TABLE(83, SpecialMoveInfo, Common2, "special_move_info", GetSpecialMoveInfo[ID], GetSpecialMoveInfoList)
  static constexpr int ACQUISITION_CONDITION_BODY_HEIGHT_NUM = 3;
  static constexpr int ACQUISITION_CONDITION_BODY_SHAPE_NUM = 3;

  // Replaces the clip list of each move, so a repeated call does not double the clips. It has to
  // run again when clips or partner conditions are loaded anew.
  static void SetReference(const RecordList<SpecialMoveInfo>& list, const RecordList<SpecialMoveClipInfo>& clipInfoList,
                           const RecordMap<SpecialMovePartnerConditionInfo>& partnerConditionInfoDictionary);

  /// The clip of the series, else the common one, else any.
  SpecialMoveClipInfo* GetSpecialMoveClipInfo(Define::MainSeries mainSeries) const;
  bool CanFilterOn(int64_t unixTime) const;
  /// Whether a character must meet something to learn the move.
  bool IsAcquisitionCondition() const;
  /// Whether something must hold on the pitch to use it.
  bool IsExistenceCondition() const;
  bool IsSpecialMoveDetailType(Define::SpecialMoveDetailType detailType) const;
  static bool IsSpecialMoveDetailType(Define::SpecialMoveType specialMoveType,
                                      Define::SpecialMoveDetailType detailType);
  // These four give the same number the type of a different enum, without checking it. Look at the
  // type of the move first: keeperEffect of a shot is a valid call with a meaningless result.
  Define::SpecialMoveShootEffect shootEffect() const { return static_cast<Define::SpecialMoveShootEffect>(effect); }
  Define::SpecialMoveDribbleEffect dribbleEffect() const {
    return static_cast<Define::SpecialMoveDribbleEffect>(effect);
  }
  Define::SpecialMoveBlockEffect blockEffect() const { return static_cast<Define::SpecialMoveBlockEffect>(effect); }
  Define::SpecialMoveKeeperEffect keeperEffect() const { return static_cast<Define::SpecialMoveKeeperEffect>(effect); }
  int64_t filterOnUnixTime() const { return filterOnStartDate.unixTime(); }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(RELEASE_VERSION) std::string releaseVersion;
  COLUMN(NAME) std::string name;
  COLUMN(PHONETIC) std::string phonetic;
  COLUMN(DETAIL) std::string detail;
  COLUMN(CATEGORY) Define::SpecialMoveCategory category{};
  COLUMN(TYPE) Define::SpecialMoveType type{};
  COLUMN(EFFECT) int32_t effect = 0;  // what it means depends on the type
  COLUMN(RARITY) Define::SpecialMoveRarity rarity{};
  COLUMN(COMSUME_TP) int32_t TPCost = 0;
  COLUMN(POWER) int32_t power = 0;
  COLUMN(ATTRIBUTE) Define::Attribute attribute{};
  COLUMN(ENEMY_COAT_ONLY) bool enemyCoatOnly = false;
  COLUMN(LONG_SHOOT) bool longShoot = false;
  // What a character must be to learn it; `None` asks for nothing.
  COLUMN(ACQUISITION_CONDITION_ATTRIBUTE) Define::Attribute acquisitionConditionAttribute{};
  COLUMN(ACQUISITION_CONDITION_SEX) Define::Sex acquisitionConditionSex{};
  COLUMN(ACQUISITION_CONDITION_BODY_HEIGHT)
  std::array<Define::BodyHeight, ACQUISITION_CONDITION_BODY_HEIGHT_NUM> acquisitionConditionBodyHeights{};
  COLUMN(ACQUISITION_CONDITION_BODY_SHAPE)
  std::array<Define::BodyShape, ACQUISITION_CONDITION_BODY_SHAPE_NUM> acquisitionConditionBodyShapes{};
  COLUMN(ACQUISITION_CONDITION_TEXT) std::string acquisitionConditionText;
  // The key for the pointer specialMovePartnerConditionInfo, which SetReference sets.
  COLUMN(PARTNER_CONDITION_ID) int32_t partnerConditionID = 0;
  COLUMN(ICON_FILE_NAME) std::string iconFileName;
  COLUMN(STATUS_CONDITION) int32_t statusCondition = 0;
  COLUMN(STATUS_CONDITION_PROBABILITY) int32_t statusConditionProbability = 0;
  COLUMN(FILTER_ON_START_DATE) TimeText filterOnStartDate;
  // The clips whose baseID is the ID of this move, in the order in which they were loaded.
  RecordList<SpecialMoveClipInfo> specialMoveClipInfos;
  SpecialMovePartnerConditionInfo* specialMovePartnerConditionInfo = nullptr;
  bool counterShootMode = false;  // only the match's own counter shoot
};

struct SpecialMoveActorConditionInfo : Table<SpecialMoveActorConditionInfo> {
  TABLE(86, SpecialMoveActorConditionInfo, Common2, "special_move_actor_condition_info")
  static constexpr int ACTOR_CONDITION_MAX = 5;
  // One fewer than the conditions: five conditions in a row have four gaps between them.
  static constexpr int LOGICAL_OPERATION_MAX = 4;


  COLUMN(ID) int32_t ID = 0;
  COLUMN(ACTOR_CONDITION_PARAM) std::array<int32_t, ACTOR_CONDITION_MAX> actorConditionTypes{};
  COLUMN(ACTOR_CONDITION_OPTION) std::array<int32_t, ACTOR_CONDITION_MAX> actorConditionOptions{};
  COLUMN(LOGICAL_OPERATION) std::array<int32_t, LOGICAL_OPERATION_MAX> logicalOperations{};
};

/// What a partner must be: one value of every kind that the record names.
struct SpecialMovePartnerConditionInfo : Table<SpecialMovePartnerConditionInfo> {
  // Filed by ID, the number that SpecialMoveInfo holds as partnerConditionID.
  TABLE(84, SpecialMovePartnerConditionInfo, Common2, "special_move_partner_condition_info", [ID])
  static constexpr int PARTNER_CONDITION_PARAM_NUM = 5;

  /// All values of one kind.
  struct ConditionInfo {
    /// A sixth value is dropped.
    void AddParam(int32_t param);

    Define::SpecialMovePartnerCondition specialMovePartnerCondition{};
    std::array<int32_t, PARTNER_CONDITION_PARAM_NUM> specialMovePartnerConditionParams{};
    // Only this many of the values above count. The rest are 0, which cannot be told from a real
    // value of 0 by looking at the array.
    int32_t numSpecialMovePartnerConditionParams = 0;
  };

  void SetData(Rows& row);
  // Puts the values into the text in place, so the text with its gaps is gone afterwards. Reading
  // detail directly before the first call still shows the gaps.
  const std::string& GetReplacedDetail();

  COLUMN(ID) int32_t ID = 0;
  COLUMN(DETAIL) std::string detail;
  // Kind and value are split over this array and the next, paired by index; conditionInfoList
  // holds the same data grouped by kind.
  COLUMN(PARTNER_CONDITION)
  std::array<Define::SpecialMovePartnerCondition, PARTNER_CONDITION_PARAM_NUM> specialMovePartnerConditions{};
  COLUMN(PARTNER_CONDITION_PARAM) std::array<int32_t, PARTNER_CONDITION_PARAM_NUM> specialMovePartnerConditionParams{};
  std::vector<ConditionInfo> conditionInfoList;  // in order of first appearance
  bool textReplaced = false;
};

/// Several characters who each bring a listed move may use the override move together.
struct SpecialMoveOverrideConditionInfo : Table<SpecialMoveOverrideConditionInfo> {
  TABLE(85, SpecialMoveOverrideConditionInfo, Common2, "special_move_override_condition_info",
        GetSpecialMoveOverrideConditionInfoList)
  static constexpr int CONDITION_NUM = 5;

  // The mark belongs to one listed move, while numRequiredMember applies to the record as a whole.
  struct Condition {
    int32_t specialMoveID = 0;
    bool required = false;
  };


  COLUMN(ID) int32_t ID = 0;
  COLUMN(OVERRIDE_SPECIAL_MOVE_ID) int32_t overrideSpecialMoveID = 0;
  COLUMN(REQUIRED_MEMBER_NUM) int32_t numRequiredMember = 0;
  // Both columns fill one array, so move and mark with the same index form one condition.
  COLUMN(CONDITION_SPECIAL_MOVE_ID, specialMoveID) COLUMN(CONDITION_REQUIRED, required)
  std::array<Condition, CONDITION_NUM> conditions;
  COLUMN(CONDITION_TEXT) std::string conditionText;
};

/// Chances in percent of success, great and super success.
struct SpecialMoveSuccessProbabilityInfo : Table<SpecialMoveSuccessProbabilityInfo> {
  TABLE(87, SpecialMoveSuccessProbabilityInfo, Common2, "special_move_success_probability_info")

  COLUMN(RARITY) Define::Rarity rarity{};
  COLUMN(SUCCESS_PROBABILITY) std::array<int32_t, 3> FPSuccessProbabilities{};
  COLUMN(SUCCESS_PROBABILITY) std::array<int32_t, 3> GKSuccessProbabilities{};
  // The kind of table and its argument below qualify the rarity, so a rarity alone need not lead
  // to a single record.
  COLUMN(TABLE_TYPE) Define::SpecialMoveSuccessTable tableType{};
  COLUMN(TABLE_TYPE_PARAM) int32_t tableTypeArgument = 0;  // -1: any
};

/// Texture numbers of the six grade stages of a line.
struct SpecialMoveGradeInfo : Table<SpecialMoveGradeInfo> {
  TABLE(81, SpecialMoveGradeInfo, Common2, "special_move_grade_info", GetSpecialMoveGradeInfo(line),
        GetSpecialMoveGradeInfoList)

  COLUMN(LINE) Define::SpecialMoveHighgradeLine line{};
  COLUMN(GRADE) std::array<int32_t, 6> stages{};
};

/// Experience for one limit break more, by the rarity of the move. Every record is made of the whole sheet.
struct SpecialMoveExpTableInfo {
  // The count is the key, although the sheet has no such column: Create makes the counts 0 to 9
  // itself.
  TABLE(80, SpecialMoveLimitBreakExpTableInfo, Common2, "special_move_limit_break_exp_table_info",
        GetSpecialMoveExpTableInfo[count], GetSpecialMoveExpTableInfoList)
  RULE_COLUMNS(RARITY, EXP)
  static void Create(RecordList<SpecialMoveExpTableInfo>& list, RecordMap<SpecialMoveExpTableInfo>& dictionary);
  int32_t Key() const { return count; }

  int32_t count = 0;
  // The cost of going from this count to the next, whereas totaldExp is the sum of all steps
  // before it. At count 0 the total is therefore 0, but the required value is not.
  engine::EnumArray<Define::SpecialMoveRarity, int32_t> requiredExp;
  engine::EnumArray<Define::SpecialMoveRarity, int32_t> totaldExp;
};

// None is -1, so a value that is only zero-initialised means Max and not None.
enum class RouletteBonusTelop : int32_t { None = -1, Max, LimitBreak };

/// How the roulette favours the stronger side, by that side's share in percent.
struct SpecialMoveRouletteInfo : Table<SpecialMoveRouletteInfo> {
  TABLE(145, SpecialMoveRoulette, Common, "special_move_roulette_info", GetSpecialmoveRouletteInfo[rateWin])
  static constexpr int ROULETTE_BONUS_TYPE_MAX = 3;

  struct Bonus {
    int32_t correctionBonus = 0;
    int32_t correctionRateWinMax = 0;
    RouletteBonusTelop correctionBonusTelop{};
  };

  // Records are filed by the share itself, so a lookup finds only shares for which the sheet has a
  // row.
  int32_t Key() const { return rateWin; }

  COLUMN(RATE_WIN) int32_t rateWin = 0;
  COLUMN(CORRECTION_BONUS, correctionBonus) COLUMN(CORRECTION_RATE_WIN_MAX, correctionRateWinMax)
  COLUMN(CORRECTION_BONUS_TELOP, correctionBonusTelop) std::array<Bonus, ROULETTE_BONUS_TYPE_MAX> bonuses;
};

// Gives the chance for a band of power, not for single values, so the bands must not overlap if a
// power is to have one clear answer.
struct FineSaveProbabilityInfo : Table<FineSaveProbabilityInfo> {
  TABLE(88, FineSaveProbabilityInfo, Common2, "fine_save_probability_info")

  COLUMN(POWER_MIN) int32_t powerMin = 0;
  COLUMN(POWER_MAX) int32_t powerMax = 0;
  COLUMN(PROBABILITY) int32_t probability = 0;
};

}  // namespace Orvane
