/*
 * Declares the records of stages and of the tables that stages refer to, with markers on the
 * fields that tie them to columns of the data sheets. Rows of many sheets become one type,
 * StageInfo, and bit masks say which kinds of stage read which column; StageSettingInfo takes the
 * match part from the same sheets. Loading has two passes: the Create functions fill lists and
 * dictionaries from rows, then the SetReference functions work on the filled containers, so that
 * IDs and name hashes can be matched by pointers. Fields without a column keep their defaults
 * after the first pass, and a pointer among them is null until it is set.
 */
#pragma once

#include "masterdata/Areas.h"
#include "masterdata/Rewards.h"

namespace Orvane {

// StageInfo and StageSettingInfo hold only pointers to these, so declarations are enough here. All
// but TeamInfo are defined further down.
struct DataBattleSearchInfo;
struct FormMatchInfo;
struct ParticipationInfo;
struct TeamInfo;

/// A feat that a stage rewards.
struct AchievementInfo : Table<AchievementInfo> {
  // Records of this table must be reachable without const, because GetReplacedText changes the
  // record it is called on. That is also why stages keep plain pointers to achievements but const
  // pointers to prohibitions.
  TABLE(1, AchievementInfo, Common, "achievement_info", mutable GetAchievementInfo[ID])
  static constexpr int PARAM_NUM = 3;

  /// Fills the placeholders of the text for good.
  const std::string& GetReplacedText();

  COLUMN(ID) int32_t ID = 0;
  COLUMN(TEXT) std::string text;
  COLUMN(TYPE) Define::Achievement type{};
  COLUMN(PARAM) std::array<int32_t, PARAM_NUM> typeParams{};
  // Has no column: it is state of the loaded record, false for a fresh row. The replacement is
  // permanent, so the placeholders are gone from the text afterwards and there is nothing left to
  // fill a second time.
  bool textReplaced = false;
};

/// Something that a stage forbids.
struct ProhibitionInfo : Table<ProhibitionInfo> {
  TABLE(5, ProhibitionInfo, Common, "prohibition_info", GetProhibitionInfo[ID])
  static constexpr int PARAM_NUM = 5;

  // Returns a new string and leaves the record as it is, unlike its namesake in AchievementInfo.
  // It can therefore be called through the const pointers of a stage, at the price of building the
  // text on each call.
  std::string GetReplacedText() const;

  COLUMN(ID) int32_t ID = 0;
  COLUMN(TEXT) std::string text;
  COLUMN(TYPE) Define::Prohibition type{};
  COLUMN(PARAM) std::array<int32_t, PARAM_NUM> typeParams{};
};

// One slot of the conditions that release a stage. The two IDs come from the sheet; the pointer
// has no column and belongs to the achievement that secretAchievementID names.
struct StageReleaseConditionInfo {
  int32_t releaseStageID = 0;  // whose first clear releases the stage
  int32_t secretAchievementID = 0;
  AchievementInfo* secretAchievementInfo = nullptr;
};

/// Keeps a released stage locked until it is met.
struct StageUnlockConditionInfo {
  Define::UnlockCondition type{};
  std::array<int32_t, 2> param{};
};

/// One stage, of whatever kind: a node of the map, a ranking battle, a friend battle. Every kind reads its own columns.
struct StageInfo : Period {
  // The ten normal sheets and the three pick-up sheets hold one difficulty each, so a row does not
  // say its own level. The name of the ranking boss sheet contains a placeholder, so it has no
  // fixed file; CreateRankingBoss is given the file name instead.
  SHEET(8, NormalStage00Lv1Info, Common, "normal_stage00_lv1_info")
  SHEET(9, NormalStage01Lv1Info, Common, "normal_stage01_lv1_info")
  SHEET(10, NormalStage01Lv2Info, Common, "normal_stage01_lv2_info")
  SHEET(11, NormalStage01Lv3Info, Common, "normal_stage01_lv3_info")
  SHEET(12, NormalStage02Lv1Info, Common, "normal_stage02_lv1_info")
  SHEET(13, NormalStage02Lv2Info, Common, "normal_stage02_lv2_info")
  SHEET(14, NormalStage02Lv3Info, Common, "normal_stage02_lv3_info")
  SHEET(15, NormalStage03Lv1Info, Common, "normal_stage03_lv1_info")
  SHEET(16, NormalStage03Lv2Info, Common, "normal_stage03_lv2_info")
  SHEET(17, NormalStage03Lv3Info, Common, "normal_stage03_lv3_info")
  SHEET(18, TutorialStageInfo, Common, "tutorial_stage_info")
  SHEET(19, PickupStageLv1Info, Common, "pickup_stage_lv1_info")
  SHEET(20, PickupStageLv2Info, Common, "pickup_stage_lv2_info")
  SHEET(21, PickupStageLv3Info, Common, "pickup_stage_lv3_info")
  SHEET(22, EventNoDifficultyInfo, Common, "event_no_difficulty_stage_info")
  SHEET(24, DayOfWeekStageInfo, Common, "day_of_week_stage_info")
  SHEET(26, TrainingGroundStageInfo, Common, "training_ground_stage_info")
  SHEET(28, StrongEnemyStageInfo, Common, "strong_enemy_stage_info")
  SHEET(100, RankingStageInfo, Common, "ranking_stage_info")
  SHEET(181, StadiumStageInfo, Common, "stadium_stage_info")
  SHEET(182, FriendStageInfo, Common, "friend_stage_info")
  SHEET(199, RankingBossStageInfo, TeamRankingBoss, "ranking_boss_stage_info_{ranking_id}")
  using Category = StageCategory;
  // Num is the number of categories and sizes the arrays of ByAchievement, so new categories go
  // before it.
  enum class AchievementCategory : int32_t { Normal, Num };
  // The values index rivalTexts, so the order here decides which text belongs to which result. Num
  // must stay last, as it is the count.
  enum class RivalTextType : int32_t { Win, Draw, Lose, Num };

  struct FirstClearItem : DataInfo::Item {
    // A weight counts against the sum of all weights, not against 100: with weights 1 and 3, the
    // second item comes three times as often as the first.
    int32_t probability = -1;  // training ground: the weight by which one of the items is drawn
  };
  // This type and the two after it add nothing to Item. Being distinct types, they keep a list of
  // one kind of reward from being passed where another is expected.
  struct AchievementCompleteItem : DataInfo::Item {};
  struct AchievementClearItem : DataInfo::Item {};
  struct VictoryItem : DataInfo::Item {};
  struct DropItem : DataInfo::Item {
    // Must be spelled out, because the constructor below suppresses the implicit one and a list
    // could then not be resized to hold empty slots.
    DropItem() = default;
    // For drops built in code instead of read from columns. The times arrive as text by value and
    // are moved into place, and the third member of Item stays empty.
    DropItem(int32_t ID, int32_t num, int32_t probability, std::string startTimeText, std::string endTimeText, int32_t eventID,
             int32_t magnitude)
        : Item{ID, num, {}}, probability(probability), magnitude(magnitude), dropStartTimeText(std::move(startTimeText)),
          dropEndTimeText(std::move(endTimeText)), eventID(eventID) {}

    int32_t probability = 0;  // in percent
    // Only the winning drops of the stadium have a column for this; drops read for other kinds,
    // and those for a loss or a draw, keep -1.
    int32_t magnitude = -1;
    TimeText dropStartTimeText;
    TimeText dropEndTimeText;
    int32_t eventID = -1;

    // The period is stored as text and turned into a time through TimeText, so CanUse compares
    // plain numbers. A drop has its own period, apart from that of the stage.
    int64_t dropStartUnixTime() const { return dropStartTimeText.unixTime(); }
    int64_t dropEndUnixTime() const { return dropEndTimeText.unixTime(); }
    bool CanUse(int64_t unixTime) const { return IsInPeriod(unixTime, dropStartUnixTime(), dropEndUnixTime()); }
  };
  struct CorrectionDropRate {
    Define::CorrectionDropRateType type{};
    int32_t param = 0;
  };
  // Each popup inherits a period of its own, so it can appear and vanish while the stage stays
  // open.
  struct StadiumPopup : Period {
    std::string textureName;
  };
  /// One sheet and the difficulty of its rows.
  struct NormaStagelInfo {
    DataType dataType;
    Define::DifficultyLevel difficultyLevel;
  };
  // The sizes match the sheets above: ten normal, three pick-up and one without difficulty. A
  // sheet added there needs an entry here and a larger size.
  static const std::array<NormaStagelInfo, 10> NormalStageInfos;
  static const std::array<NormaStagelInfo, 3> PickupStageInfos;
  static const std::array<NormaStagelInfo, 1> EventNoDifficultyStageInfos;
  // One entry for each AchievementCategory, giving how many achievements it has. The 3 must agree
  // with ACHIEVEMENT_NORMAL_NUM, which sizes the arrays.
  static constexpr std::array<int32_t, 1> AchievementNumbers = {3};

  static constexpr int ACHIEVEMENT_NORMAL_NUM = 3;
  static constexpr int PROHIBITION_NUM = 3;
  // The number of drop and first clear slots depends on the kind of stage, for example 20 or 30
  // drops and 4 or 10 first clear items. That is why those fields are vectors, while lists with
  // one size for every kind are arrays.
  static constexpr int DROP_ITEM_NUM = 20;
  static constexpr int STADIUM_DROP_ITEM_NUM = 30;
  static constexpr int TRAINING_GROUND_LOSE_DROP_ITEM_NUM = 20;
  static constexpr int RANKING_LOSE_DROP_ITEM_NUM = 10;
  static constexpr int FIRST_CLEAR_ITEM_NUM = 4;
  static constexpr int FIRST_CLEAR_ITEM_TRAINING_GROUND_NUM = 10;
  static constexpr int ACHIEVEMENT_COMPLETE_ITEM_NUM = 2;
  static constexpr int UNLOCK_CONDITION_NUM = 5;
  static constexpr int RELEASE_CONDITION_STAGE_NUM = 2;
  static constexpr int COM_NUM = 3;
  static constexpr int STADIUM_POPUP_SETTING_NUM = 5;
  static constexpr int LAYAUT_NUM = 3;
  static constexpr int PROBABILITY_INCREASE_CHARACTER_NUM = 3;
  static constexpr int PARTICIPATION_NUM = 3;
  static constexpr int VICTORY_ITEM_NUM = 5;
  static constexpr int CORRECTION_DROP_RATE_NUM = 2;
  static constexpr int LOCK_DAY_OF_WEEK_NUM = 6;
  static constexpr int STRONG_ENEMY_DROP_CHARACTER_NUM = 5;

  /// One for each achievement, by category and number.
  template <class T>
  using ByAchievement = std::array<std::array<T, ACHIEVEMENT_NORMAL_NUM>, +AchievementCategory::Num>;

  // Who reads a column. NORMAL_1 and PICKUP_1 are the rows of the first difficulty: the others take its map data over.
  static constexpr uint32_t NORMAL = 1 << 0, NORMAL_1 = 1 << 1, PICKUP = 1 << 2, PICKUP_1 = 1 << 3, TUTORIAL = 1 << 4;
  // Each kind has one bit, so masks are combined with | and a kind is left out with ~.
  static constexpr uint32_t STADIUM = 1 << 5, RANKING = 1 << 6, BOSS = 1 << 7, DAY = 1 << 8, FRIEND = 1 << 9;
  static constexpr uint32_t TRAINING = 1 << 10, ENEMY = 1 << 11;
  // Stages that share the columns for teams, achievements and rewards, at every difficulty.
  static constexpr uint32_t STORY = NORMAL | PICKUP | TUTORIAL | ENEMY;
  // The same kinds, but of normal and pick-up only the first difficulty. It is 2 + 8 + 16 + 2048 =
  // 2074, without the bits 1 and 4 of NORMAL and PICKUP, so columns marked with it are not read
  // for the higher difficulties.
  static constexpr uint32_t STORY_1 = NORMAL_1 | PICKUP_1 | TUTORIAL | ENEMY;
  // Adds training to STORY_1: 2074 + 1024 = 3098. The bit 256 of DAY is not in it, so day of week
  // stages get no map data such as number or type.
  static constexpr uint32_t BOARD = STORY_1 | TRAINING;
  static constexpr uint32_t LOSABLE = STADIUM | RANKING | TRAINING | ENEMY;
  static constexpr uint32_t WINNABLE = STADIUM | RANKING | BOSS | TRAINING;

  // The span does not own the column descriptions, so what it points to must outlive its use.
  static std::span<const Column> Columns();
  RULE_COLUMNS(LOCK_WEEK)
  using Lists = std::array<RecordList<StageInfo>, 3>;
  using Dictionaries = std::array<RecordMap<StageInfo>, 3>;
  // The containers come in threes here, since normal and pick-up stages exist in up to three
  // difficulties. The other kinds fill a single list, some with a dictionary as well.
  static void CreateCommon(Lists& lists, Dictionaries& dictionaries);
  static void CreatePickup(Lists& lists, Dictionaries& dictionaries);
  static void CreateTutorial(RecordList<StageInfo>& list);
  static void CreateEventNoDifficulty(RecordList<StageInfo>& list);
  static void CreateDayOfWeek(RecordList<StageInfo>& list, RecordMap<StageInfo>& dictionary);
  static void CreateTrainingGround(RecordList<StageInfo>& list);
  static void CreateStrongEnemy(RecordList<StageInfo>& list);
  static void CreateRanking(RecordList<StageInfo>& list, RecordMap<StageInfo>& dictionary);
  /// These two share their containers, which the store has cleared.
  static void CreateStadium(RecordList<StageInfo>& list, RecordMap<StageInfo>& dictionary);
  static void CreateFriend(RecordList<StageInfo>& list, RecordMap<StageInfo>& dictionary);
  // The pointer is passed by reference, so the function can hand a record back through it besides
  // filling the list. The level and the file are arguments because they vary with the ranking.
  static void CreateRankingBoss(int32_t bossLevel, std::string_view fileName, StageInfo*& rankingBossStageInfo,
                                RecordList<StageInfo>& list);

  // Belongs to the second pass: the lists must be filled before this or any of its variants runs,
  // as a stage may refer to another one that stands later in its sheet.
  static void SetReference(const RecordList<StageInfo>& list);
  static void SetReleaseCondition(StageInfo& releasedStageInfo, const RecordList<StageInfo>* stageInfoList);
  // Rows of the higher difficulties do not read the columns marked NORMAL_1 or PICKUP_1. Fields
  // such as name, number and scriptID hold defaults there until the values of the first difficulty
  // are taken over.
  static void CopyDifficultyLevel1StageInfo(const RecordList<StageInfo>& list);
  static void SetReferenceCommon(const Lists& lists);
  static void SetReferencePickup(const Lists& lists) { SetReferenceCommon(lists); }
  static void SetReferenceTutorial(const RecordList<StageInfo>& list);
  static void SetReferenceEventNoDifficulty(const RecordList<StageInfo>& list);
  // Does nothing, like the variant for the ranking boss. Such stages keep null pointers as far as
  // this pass goes, although their rows do have an enemyTeamID.
  static void SetReferenceDayOfWeek(const RecordList<StageInfo>&) {}
  static void SetReferenceRanking(const RecordList<StageInfo>& list);
  static void SetReferenceRankingBoss(const RecordList<StageInfo>&) {}
  static void SetReferenceMulti(const RecordList<StageInfo>& list);
  static void SetReferenceTrainingGround(const RecordList<StageInfo>& list);
  static void SetReferenceStrongEnemy(const RecordList<StageInfo>& list);
  static void SetEventInfoTimeMulti(const RecordList<StageInfo>& list);
  static void SetEventInfoToDropItems(std::vector<DropItem>& dropItems);
  // Replaces the periods of the given stages by those kept for the stadium battle, so the times
  // read from the sheet do not have the last word.
  static void ChangeEventTimeAtMasterDataMulti(const RecordList<StageInfo>& list) {
    OverridePeriods(list, Define::PeriodType::StadiumBattle);
  }

  /// The kind that an ID belongs to.
  static Category GetCategory(int32_t stageID);
  // Needs no record, so together with GetCategory it can answer for a bare ID. The member below
  // asks it about its own category.
  static bool IsNetworkBattle(Category stageCategory);
  bool IsNetworkBattle() const { return IsNetworkBattle(category); }
  /// Whether the stage is closed on that day.
  bool LockStage(Define::DayOfWeek dayOfWeek) const;
  // The value of the enumerator is the number of the flag. The flags are kept apart from
  // achievementIDs, so switching one changes nothing in the achievements that the sheet lists.
  void EnableAchievement(Define::Achievement achievement) { SetFlag(achievementEnableFlags, +achievement, true); }
  void DisableAchievement(Define::Achievement achievement) { SetFlag(achievementEnableFlags, +achievement, false); }
  bool IsAchievementEnabled(Define::Achievement achievement) const {
    return HasFlag(achievementEnableFlags, +achievement);
  }
  // Clears every flag at once; call it before enabling a new selection, or flags from the last one
  // remain.
  void InitAchievement() { achievementEnableFlags = {}; }
  void EnableProhibition(Define::Prohibition prohibition) { SetFlag(prohibitionEnableFlags, +prohibition, true); }
  void DisableProhibition(Define::Prohibition prohibition) { SetFlag(prohibitionEnableFlags, +prohibition, false); }
  bool IsProhibitionEnabled(Define::Prohibition prohibition) const {
    return HasFlag(prohibitionEnableFlags, +prohibition);
  }
  void InitProhibition() { prohibitionEnableFlags = {}; }
  // Category and difficulty are passed in, because they follow from the sheet and no column holds
  // them.
  void SetData(Rows& row, Category category, Define::DifficultyLevel difficultyLevel);

  Category category{};
  Define::DifficultyLevel difficultyLevel{};
  COLUMN(ID) int32_t ID = 0;
  COLUMN_FOR(STORY_1 | STADIUM | RANKING | DAY | TRAINING, NAME) std::string name;
  // Normal and pick-up rows have no such column, so for them a 0 here means that the sheet says
  // nothing, not that the area is 0.
  COLUMN_FOR(TUTORIAL | DAY | TRAINING | ENEMY, AREA_ID) int32_t areaID = 0;
  // Mind the names: this is the INDEX column, while the NUMBER column goes to drawNumber.
  COLUMN_FOR(BOARD, INDEX) int32_t number = 0;
  COLUMN_FOR(BOARD, NUMBER) int32_t drawNumber = 0;
  COLUMN_FOR(BOARD, TYPE) Define::StageType type{};
  COLUMN_FOR(BOARD, AREA_MOVEMENT_ID) int32_t areaMovementID = 0;
  COLUMN_FOR(BOARD, HIDE) bool hide = false;
  COLUMN_FOR(STORY_1, CLEAR_FLAG) bool clearFlag = false;  // clearing this stage clears its area
  // Several columns fill one element: slot i of each goes to item i. Day of week stages have no
  // achievement key, and outside the training ground the probability stays -1.
  COLUMN_FOR(STORY | DAY | TRAINING, FIRST_REWARD, ID) COLUMN_FOR(STORY | DAY | TRAINING, FIRST_REWARD_NUM, num)
  COLUMN_FOR(STORY | TRAINING, FIRST_REWARD_ACHIEVEMENT_KEY, achievementKey)
  COLUMN_FOR(TRAINING, FIRST_REWARD_PROBABILITY, probability) std::vector<FirstClearItem> firstClearItems;
  COLUMN_FOR(STORY, COMPLETE_REWARD, ID) COLUMN_FOR(STORY, COMPLETE_REWARD_NUM, num)
  COLUMN_FOR(STORY, COMPLETE_REWARD_ACHIEVEMENT_KEY, achievementKey)
  std::array<AchievementCompleteItem, ACHIEVEMENT_COMPLETE_ITEM_NUM> achievementCompleteItems;
  // For stadium stages only the stage ID is read, so secretAchievementID stays 0 there.
  COLUMN_FOR(BOARD | STADIUM, UNLOCK_STAGE_ID, releaseStageID)
  COLUMN_FOR(BOARD, SECRET_CONDITION, secretAchievementID)
  std::array<StageReleaseConditionInfo, RELEASE_CONDITION_STAGE_NUM> releaseConditionInfos;
  // Each of the five conditions has two parameters, so the parameter column supplies ten values
  // for the whole array.
  COLUMN_FOR(BOARD | STADIUM, UNLOCK_CONDITION_TYPE, type) COLUMN_FOR(BOARD | STADIUM, UNLOCK_CONDITION_PARAM, param)
  std::array<StageUnlockConditionInfo, UNLOCK_CONDITION_NUM> unlockConditionInfos;
  // The reverse of releaseConditionInfos: if stage 12 has 11 as its releaseStageID, stage 12
  // belongs in the list of stage 11. It has no column and depends on the other stages being
  // loaded.
  RecordList<StageInfo> unlockStageInfoList;  // what clearing this stage releases
  // Stadium, ranking and friend stages have no fixed enemy team and read comIDs instead; no kind
  // reads both.
  COLUMN_FOR(STORY | BOSS | DAY | TRAINING, ENEMY_TEAM_ID) int32_t enemyTeamID = 0;
  COLUMN_FOR(TUTORIAL, ENEMY_COM_ENABLED) bool enemyCOMEnabled = false;
  // Kinds without this column hold 0, which is not the same as -1.
  COLUMN_FOR(STORY | TRAINING, MY_TEAM_ID) int32_t teamID = 0;  // -1: the player's own team
  TeamInfo* enemyTeamInfo = nullptr;
  TeamInfo* teamInfo = nullptr;
  COLUMN_FOR(STADIUM | RANKING | FRIEND, COM_ID) std::array<int32_t, COM_NUM> comIDs{};
  COLUMN_FOR(NORMAL_1 | PICKUP_1 | TUTORIAL | DAY, SCRIPT_ID) int32_t scriptID = 0;
  COLUMN_FOR(NORMAL | PICKUP | STADIUM | DAY | ENEMY, COST_TYPE) Define::CostType costType{};
  // The complement makes every kind but these two read the column, so a kind added later reads it
  // too unless it is excluded here. The same holds for the other masks with ~.
  COLUMN_FOR(~(BOSS | FRIEND), COST) int32_t cost = 0;
  COLUMN_FOR(~(TUTORIAL | FRIEND), EXP_RATE) int32_t expRateForEnemyTeamPower = 0;
  COLUMN_FOR(STORY | STADIUM | DAY | TRAINING, ADD_EXP) int32_t getCharacterExperiencePoint = 0;
  COLUMN_FOR(STORY | DAY, PRIZE_POINT) int32_t getMoney = 0;
  COLUMN_FOR(~(NORMAL | PICKUP), FIELD_BGM_ID) int32_t fieldBGMID = 0;
  // Indexed by category, then by number: achievementIDs[0][2] is the third normal achievement, and
  // achievementInfos has its record at the same place.
  COLUMN_FOR(STORY, ACHIEVEMENT_ID) ByAchievement<int32_t> achievementIDs{};
  ByAchievement<AchievementInfo*> achievementInfos{};
  // Has one dimension, by number only, which fits as long as there is one category. A second would
  // double achievementIDs to six entries but leave three rewards here.
  COLUMN_FOR(STORY, ACHIEVEMENT_REWARD_ID, ID) COLUMN_FOR(STORY, ACHIEVEMENT_REWARD_NUM, num)
  std::array<AchievementClearItem, ACHIEVEMENT_NORMAL_NUM> achievementClearItems;
  // Two words of 32 bits have room for 64 flags, so the enumerators used as flag numbers must stay
  // below 64.
  std::array<uint32_t, 2> achievementEnableFlags{};
  COLUMN_FOR(STORY | STADIUM | TRAINING, PROHIBITION_ID) std::array<int32_t, PROHIBITION_NUM> prohibitionIDs{};
  // Parallel to prohibitionIDs: slot i is the record of ID i. Const is enough, since nothing
  // writes to a prohibition when its text is built.
  std::array<const ProhibitionInfo*, PROHIBITION_NUM> prohibitionInfos{};
  std::array<uint32_t, 2> prohibitionEnableFlags{};
  COLUMN_FOR(STORY | BOSS, REWARD_CHARACTER_ID) int32_t getCharacterID = 0;
  COLUMN_FOR(STORY | BOSS, REWARD_CHARACTER_PROBABILITY) int32_t getCharacterProbability = 0;
  COLUMN_FOR(STORY | BOSS, REWARD_CHARACTER_NUM) int32_t numLimitGetCharacters = 0;
  COLUMN_FOR(TUTORIAL | PICKUP_1, REWARD_CHARACTER_ICON_TEXTURE_NAME) std::string getCharacterIconTextureName;
  COLUMN_FOR(NORMAL | PICKUP, PROBABILITY_INCREASE_CHARACTER_ID)
  std::array<int32_t, PROBABILITY_INCREASE_CHARACTER_NUM> probabilityIncreaseCharacterIDs{};
  // Parallel to probabilityIncreaseCharacterIDs: the value in slot i applies to the character in
  // slot i.
  COLUMN_FOR(NORMAL | PICKUP, PROBABILITY_INCREASE_VALUE)
  std::array<int32_t, PROBABILITY_INCREASE_CHARACTER_NUM> probabilityIncreaseValues{};
  COLUMN_FOR(~FRIEND, DROP_ITEM_ID, ID) COLUMN_FOR(~FRIEND, DROP_PROBABILITY, probability)
  COLUMN_FOR(~FRIEND, DROP_ITEM_NUM, num) COLUMN_FOR(~FRIEND, DROP_START_TIME_TEXT, dropStartTimeText)
  COLUMN_FOR(~FRIEND, DROP_END_TIME_TEXT, dropEndTimeText)
  COLUMN_FOR(STADIUM, DROP_EVENT_ID, eventID) COLUMN_FOR(STADIUM, DROP_ITEM_MAG, magnitude)
  std::vector<DropItem> dropItems;
  // Has no column for magnitude, and eventID is read for stadium and strong enemy stages only;
  // otherwise both stay at -1.
  COLUMN_FOR(LOSABLE, LOSE_DROP_ITEM_ID, ID) COLUMN_FOR(LOSABLE, LOSE_DROP_PROBABILITY, probability)
  COLUMN_FOR(LOSABLE, LOSE_DROP_ITEM_NUM, num) COLUMN_FOR(LOSABLE, LOSE_DROP_START_TIME_TEXT, dropStartTimeText)
  COLUMN_FOR(LOSABLE, LOSE_DROP_END_TIME_TEXT, dropEndTimeText)
  COLUMN_FOR(STADIUM | ENEMY, LOSE_DROP_EVENT_ID, eventID) std::vector<DropItem> loseDropItems;
  COLUMN_FOR(RANKING, DRAW_DROP_ITEM_ID, ID) COLUMN_FOR(RANKING, DRAW_DROP_PROBABILITY, probability)
  COLUMN_FOR(RANKING, DRAW_DROP_ITEM_NUM, num) COLUMN_FOR(RANKING, DRAW_DROP_START_TIME_TEXT, dropStartTimeText)
  COLUMN_FOR(RANKING, DRAW_DROP_END_TIME_TEXT, dropEndTimeText) std::vector<DropItem> drawDropItems;
  COLUMN_FOR(WINNABLE, VICTORY_REWARD_ID, ID) COLUMN_FOR(WINNABLE, VICTORY_REWARD_NUM, num)
  std::array<VictoryItem, VICTORY_ITEM_NUM> victoryRewardInfos;
  COLUMN_FOR(NORMAL | TRAINING | ENEMY, ROULETTE_CORRECTION) int32_t rouletteCorrectionRate = 0;
  COLUMN_FOR(NORMAL_1 | PICKUP_1 | ENEMY, STAGE_CLEAR_STORY_ID) int32_t storyIdOfstageClear = 0;
  COLUMN_FOR(NORMAL_1 | PICKUP_1 | ENEMY, STAGE_CLEAR_STORY_NAME) std::string storyNameOfstageClear;
  COLUMN_FOR(NORMAL_1 | PICKUP_1 | ENEMY, STAGE_RELEASE_STORY_ID) int32_t storyIdOfstageRelease = 0;
  COLUMN_FOR(NORMAL_1 | PICKUP_1 | ENEMY, STAGE_RELEASE_STORY_NAME) std::string storyNameOfstageRelease;
  COLUMN_FOR(NORMAL_1 | PICKUP_1, DIFFICULTY_RELEASE_STAGE_ID) int32_t difficultyReleaseStageID = 0;

  // Tutorial
  COLUMN_FOR(TUTORIAL, TUTORIAL_ID_STAGE_DETAIL) int32_t tutorialIdOfStageDetail = 0;
  COLUMN_FOR(TUTORIAL, TUTORIAL_ID_GAME) int32_t tutorialIdOfGame = 0;
  COLUMN_FOR(TUTORIAL, TUTORIAL_ID_STAGE_CLEAR) int32_t tutorialIdOfStageClear = 0;
  COLUMN_FOR(TUTORIAL, TUTORIAL_ID_STAGE_RELEASE) int32_t tutorialIdOfStageRelease = 0;
  COLUMN_FOR(TUTORIAL, TUTORIAL_TELOP) std::string tutorialTelop;
  COLUMN_FOR(TUTORIAL, LAYOUT_ID) std::array<int32_t, LAYAUT_NUM> layoutIDs{};

  // Stadium and ranking
  COLUMN_FOR(STADIUM, MODE_ID) int32_t modeID = 0;
  COLUMN_FOR(STADIUM, SORT) int32_t sort = 0;
  COLUMN_FOR(STADIUM, PARENT_STAGE_ID) int32_t parentStageID = 0;
  // Defaults to 0, while the eventID of a drop defaults to -1, so the two need different tests for
  // a missing event.
  COLUMN_FOR(STADIUM, EVENT_ID) int32_t eventID = 0;
  COLUMN_FOR(STADIUM, SPECIAL_REWARD_ID) int32_t specialRewardID = 0;
  COLUMN_FOR(STADIUM | RANKING, TEAM_POWER_MIN) int32_t minTeamPowers = 0;
  COLUMN_FOR(STADIUM | RANKING, TEAM_POWER_MAX) int32_t maxTeamPowers = 0;
  // The hash of a name, matched with nameHashCode of DataBattleSearchInfo; the pointer below is
  // for the record found.
  COLUMN_FOR(STADIUM | RANKING, SEARCH_NAME) uint32_t searchNameHashCode = 0;
  const DataBattleSearchInfo* dataBattleSearchInfo = nullptr;
  COLUMN_FOR(STADIUM, PARTICIPATION) std::array<int32_t, PARTICIPATION_NUM> participationIDs{};
  // Slot i belongs to participationIDs[i]. The records are not const, because replacing their text
  // changes them.
  std::array<ParticipationInfo*, PARTICIPATION_NUM> participationInfos{};
  COLUMN_FOR(STADIUM, ICON_NAME) std::string iconName;
  // Names the inherited member instead of declaring a second one, so the column fills the field
  // that the functions of Period use. First difficulty pick-up rows read this opening time but
  // have no column for a closing time.
  COLUMN_FOR(STADIUM | PICKUP_1, OPEN_TIME_TEXT) using Period::openTimeText;
  COLUMN_FOR(STADIUM, CLOSE_TIME_TEXT) using Period::closeTimeText;
  COLUMN_FOR(STADIUM, POPUP_TEXTURE_L, textureName) COLUMN_FOR(STADIUM, POPUP_OPEN_TIME_TEXT_L, openTimeText)
  COLUMN_FOR(STADIUM, POPUP_CLOSE_TIME_TEXT_L, closeTimeText) std::vector<StadiumPopup> stadiumPopup_L;
  COLUMN_FOR(STADIUM, POPUP_TEXTURE_R, textureName) COLUMN_FOR(STADIUM, POPUP_OPEN_TIME_TEXT_R, openTimeText)
  COLUMN_FOR(STADIUM, POPUP_CLOSE_TIME_TEXT_R, closeTimeText) std::vector<StadiumPopup> stadiumPopup_R;
  COLUMN_FOR(STADIUM, EXP_RATE_ADD_BEGINNER) int32_t expRateAddBeginner = 0;
  COLUMN_FOR(STADIUM, EXP_RATE_ADD_ADVANCED) int32_t expRateAddAdvanced = 0;
  COLUMN_FOR(STADIUM, EXP_RATE_ADD_EFFECTIVE_DAYS) int32_t expRateAddEffectiveDays = 0;
  COLUMN_FOR(RANKING, POINT_MAGNIFICATION) int32_t pointMagnification = 0;
  COLUMN_FOR(RANKING, RANKING_DIFFICULTY_LEVEL) Define::RankingDifficultyLevel rankingDifficultyLevel{};
  // Ranking stages carry this second pair of limits beside minTeamPowers and maxTeamPowers; the
  // two pairs come from separate columns.
  COLUMN_FOR(RANKING, REAL_SEARCH_TEAM_POWER_MIN) int32_t minRealSearchTeamPowers = 0;
  COLUMN_FOR(RANKING, REAL_SEARCH_TEAM_POWER_MAX) int32_t maxRealSearchTeamPowers = 0;
  COLUMN_FOR(BOSS, VICTORY_REWARD_POINT) int32_t victoryRewardPoint = 0;
  COLUMN_FOR(BOSS, RIVAL_POSE_NO) int32_t rivalPoseNo = 0;
  COLUMN_FOR(BOSS, RIVAL_TEXT) engine::EnumArray<RivalTextType, std::string> rivalTexts;

  // Day of week
  COLUMN_FOR(DAY, TEAM_POWER) int32_t teamPower = 0;
  COLUMN_FOR(DAY, EXP_CORRECTION_ATTRIBUTE) std::array<int32_t, 5> attributeCorrectionExps{};
  COLUMN_FOR(DAY, EXP_CORRECTION_POSITION) std::array<int32_t, 4> fieldPositionCorrectionExps{};
  COLUMN_FOR(DAY, CORRECTION_DROP_RATE_TYPE, type) COLUMN_FOR(DAY, CORRECTION_DROP_PATE_PARAM, param)
  std::array<CorrectionDropRate, CORRECTION_DROP_RATE_NUM> correctionDropRates;

  // Pick-up, training ground and strong enemies
  COLUMN_FOR(PICKUP, EXP_ADD_AFFILIATION) int32_t expAddAffiliationNo = 0;
  COLUMN_FOR(PICKUP, EXP_ADD_RATE) int32_t addExp = 0;
  COLUMN_FOR(PICKUP, SP_ITEM_LIST_ID) int32_t fixedItemListID = -1;
  // With Saturday and Sunday in the list, LockStage is true for Monday. An empty list therefore
  // closes the stage on no day, not on all.
  std::vector<Define::DayOfWeek> lockDayOfWeekList;  // the days on which the stage is open; none: every day
  COLUMN_FOR(ENEMY, DROP_CHARACTER_RATE) int32_t dropCharacterRate = 0;
  COLUMN_FOR(ENEMY, DROP_CHARACTER_ID) std::array<int32_t, STRONG_ENEMY_DROP_CHARACTER_NUM> dropCharacterIDs{};
  // Parallel to dropCharacterIDs: slot i is the weight of character i, so both arrays must keep
  // the same size and order.
  COLUMN_FOR(ENEMY, DROP_CHARACTER_WEIGHT) std::array<int32_t, STRONG_ENEMY_DROP_CHARACTER_NUM> dropCharacterWeights{};

  // This and matchTurn have no column, so reading a row leaves them at zero.
  Define::Theme theme{};
  int32_t matchTurn = 0;

 private:
  // Shared by achievements and prohibitions, which is why the kind arrives as a plain number and
  // the caller chooses the words to change.
  static void SetFlag(std::array<uint32_t, 2>& flags, int32_t kind, bool enabled);
  static bool HasFlag(const std::array<uint32_t, 2>& flags, int32_t kind);
};

struct VictoryConditionInfo {
  static constexpr int PARAM_MAX = 2;

  // Set explicitly, so a condition that was never read counts as none whatever number that
  // enumerator has.
  Define::VictoryCondition type = Define::VictoryCondition::None;
  std::array<int32_t, PARAM_MAX> param{};
};

/// The match of a stage: field, format and what ends it. Read from the same sheets as the stage.
struct StageSettingInfo {
  // These bits are separate from the masks of StageInfo: 1 means NORMAL there and the first
  // difficulty here. Never mix the two sets.
  static constexpr uint32_t LV1 = 1;
  static constexpr uint32_t HIGHER = 2;  // takes field and format over from the first difficulty

  static std::span<const Column> Columns();
  using Dictionary = RecordMap<StageSettingInfo>;
  using DifficultyDictionaries = std::array<Dictionary, 3>;
  using CategoryDictionaries = engine::EnumArray<StageCategory, Dictionary>;
  // Normal and pick-up settings are kept by difficulty, the other kinds by category, which is why
  // the functions below take the whole array of categories.
  static void CreateCommon(DifficultyDictionaries& dictionaries);
  static void CreatePickup(DifficultyDictionaries& dictionaries);
  static void CreateTutorial(CategoryDictionaries& dictionaries);
  static void CreateEventNoDifficulty(CategoryDictionaries& dictionaries);
  static void CreateDayOfWeek(CategoryDictionaries& dictionaries);
  static void CreateRanking(CategoryDictionaries& dictionaries);
  static void CreateStadium(CategoryDictionaries& dictionaries);
  static void CreateFriend(CategoryDictionaries& dictionaries);
  static void CreateTrainingGround(CategoryDictionaries& dictionaries);
  static void CreateStrongEnemy(CategoryDictionaries& dictionaries);
  static void CreateRankingBoss(int32_t bossLevel, std::string_view fileName, Dictionary& dictionary);
  static void SetReferenceDifficulty(const DifficultyDictionaries& dictionaries);
  static void SetReferenceOther(const CategoryDictionaries& dictionaries, StageCategory stageCategory);
  static void SetReferenceRankingBoss(const Dictionary& dictionary) { SetReference(dictionary); }
  // Works on one dictionary, whatever it is keyed by; the ranking boss variant passes straight
  // through to it. The formats must be loaded first, as formMatch is only a hash until then.
  static void SetReference(const Dictionary& dictionary);

  void SetData(Rows& row, Define::DifficultyLevel difficultyLevel);
  std::string GetVictoryConditionText() const;
  // Takes format and condition separately, so the text can also be made for a format that no stage
  // points to, such as the changed copy of a match.
  static std::string GetVictoryConditionText(const FormMatchInfo* formMatchInfo,
                                             const VictoryConditionInfo& victoryConditionInfo);

  Define::DifficultyLevel difficultyLevel{};
  COLUMN(ID) int32_t ID = 0;
  COLUMN_FOR(LV1, FIELD_ID) int32_t fieldID = 0;
  // Equals the name hash of a FormMatchInfo, whose record goes into formMatchInfo. Rows of higher
  // difficulties do not read it and hold 0 until it is taken over.
  COLUMN_FOR(LV1, FORM_MATCH) uint32_t formMatch = 0;
  const FormMatchInfo* formMatchInfo = nullptr;
  // Read for every difficulty, unlike field and format: a higher level is played on the same field
  // but can end by another condition.
  COLUMN(VICTORY_CONDITION, type) COLUMN(VICTORY_CONDITION_PARAM, param) VictoryConditionInfo victoryConditionInfo;
};

/// Clock, turns and rules of a kind of match.
struct FormMatchInfo : Table<FormMatchInfo> {
  TABLE(4, FormMatchInfo, Common, "form_match_info", GetFormMatchInfo(name))
  FormMatchInfo() = default;
  /// A match changes its own copy, which no stage may find.
  FormMatchInfo(const FormMatchInfo& other);
  // Only copying into a new object has a body of its own; assignment copies member by member. As
  // the copy constructor is declared, there is no move constructor, and moving a format copies it.
  FormMatchInfo& operator=(const FormMatchInfo&) = default;


  COLUMN(NAME) uint32_t name = 0;  // stages name the format by this hash
  COLUMN(TYPE) Define::FormMatchType type{};
  // The time shown on the clock is separate from the time really played, so changing the length of
  // a half means looking at both columns.
  COLUMN(FIRST_HALF_TIME_DISPLAY) int32_t firstHalfDisplayTime = 0;
  COLUMN(FIRST_HALF_ADDITIONAL_TIME_DISPLAY) int32_t firstHalfAdditionalDisplayTime = 0;
  COLUMN(FIRST_HALF_TIME_PLAY) int32_t firstHalfRealTime = 0;  // seconds
  COLUMN(FIRST_HALF_TIME_TURN_COUNT) int32_t firstHalfTurnCount = 0;  // none when below 1
  COLUMN(SECOND_HALF_TIME_DISPLAY) int32_t secondHalfDisplayTime = 0;
  COLUMN(SECOND_HALF_ADDITIONAL_TIME_DISPLAY) int32_t secondHalfAdditionalDisplayTime = 0;
  COLUMN(SECOND_HALF_TIME_PLAY) int32_t secondHalfRealTime = 0;
  COLUMN(SECOND_HALF_TIME_TURN_COUNT) int32_t secondHalfTurnCount = 0;
  COLUMN(NETWORK_BATTLE_ALLOTTED_TIME) int32_t networkBattleAllottedTime = 0;
  COLUMN(NETWORK_BATTLE_TIME_PLAY_MIN) int32_t networkBattlePlayTimeMin = 0;
  COLUMN(KEEPER_BATTLE_TYPE) Define::KeeperSpecialMoveBattleType keeperBattleType{};
  COLUMN(GIMMICK_LIST_ID) int32_t gimmickListID = 0;
};

/// One mode of the stadium battle.
struct MultiModeInfo : Period, Table<MultiModeInfo> {
  TABLE(180, MultiModeInfo, Common, "multi_mode_info", GetMultiModeInfo(ID))

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  // Not from this table: stages name their mode through modeID, so the list can be filled only
  // when modes and stages are both loaded.
  RecordList<StageInfo> stageInfoList;
};

/// What a team must be like to play a stage of the stadium.
struct ParticipationInfo : Table<ParticipationInfo> {
  TABLE(185, ParticipationInfo, Common, "participation_info", mutable GetParticipationInfo[ID])
  static constexpr int PARAM_NUM = 3;

  // Changes the record and returns a reference into it, so the reference is good only as long as
  // the record lives. Like the achievement version, it cannot be called through a const pointer.
  const std::string& GetReplacedText();

  COLUMN(ID) int32_t ID = 0;
  COLUMN(TEXT) std::string text;
  COLUMN(TYPE) Define::Participation type{};
  COLUMN(PARAM) std::array<int32_t, PARAM_NUM> typeParams{};
  bool textReplaced = false;
};

struct DataBattleSearchInfo : Table<DataBattleSearchInfo> {
  TABLE(188, DataBattleSearchInfo, Common, "data_battle_serach_info", GetDataBattleSearchInfo(nameHashCode))
  static constexpr int SEARCH_KEY_MAX = 3;


  COLUMN(NAME) uint32_t nameHashCode = 0;
  COLUMN(SEARCH_KEY_NAME) std::array<std::string, SEARCH_KEY_MAX> searchKeyNames;
  // Parallel to searchKeyNames: slot i holds the value that goes with key name i, in up to three
  // pairs.
  COLUMN(PRIMARY_KEY) std::array<int32_t, SEARCH_KEY_MAX> searchPrimaryKey{};
};

}  // namespace Orvane
