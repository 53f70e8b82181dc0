/*
 * Declares the master data records for missions and for the rewards around them, with the macros
 * before a field naming the sheet column that fills it. The kinds of mission share one record
 * type, and masks decide which kind reads which column. Loading runs in passes over lists of
 * pointers: Create fills a list, SetReference links records, and SetEventTime hands their periods
 * over to be moved. The later passes work on the records in place, so a list has to be filled
 * before it is linked or moved, and linked records have to outlive the pointers to them.
 */
#pragma once

#include "masterdata/Rewards.h"

namespace Orvane {

struct EventInfo;

// A field whose mask leaves a kind out gets nothing from that kind's sheet and keeps its initial
// value unless code sets it. Code shared by several kinds has to expect this: a daily mission, for
// example, reads no GROUP column, so its group starts and stays at 0 after a plain read.
struct MissionInfo : Period {
  SHEET(168, DailyMissionInfo, Common, "daily_mission_info")
  SHEET(170, NormalMissionInfo, Common, "normal_mission_info")
  SHEET(171, NormalMissionCharacterLevelInfo, Common, "normal_mission_character_level_info")
  SHEET(172, NormalMissionCharacterRarityInfo, Common, "normal_mission_character_rarity_info")
  SHEET(173, BeginnersGuideMissionInfo, Common, "beginners_guide_mission_info")
  SHEET(175, EventMissionInfo, EventMission, "event_mission_info_{ranking_id}")
  SHEET(178, EventCardMissionInfo, Common, "event_card_mission_info")
  SHEET(179, ProvisionalContractMissionInfo, ProvisionalMission, "provisional_contract_mission_info_{ranking_id}")
  using Item = DataInfo::Item;
  static constexpr int TYPE_PARAM_NUM = 3;
  static constexpr int OPEN_CONDITION_PARAM_NUM = 2;
  static constexpr int REPLACE_PARAM_NUM_MISSION = 3;
  static constexpr int NORMAL_MISSION_CHARACTER_LEVEL_INFO_NUM = 5;
  static constexpr int NORMAL_MISSION_CHARACTER_BOOK_INFO_NUM = 1;
  // Who reads a column: a bit for each `DataMissionType`.
  static constexpr uint32_t NORMAL = 1 << 0, LEVEL = 1 << 1, RARITY = 1 << 2, BOOK = 1 << 3, DAILY = 1 << 4;
  static constexpr uint32_t GUIDE = 1 << 5, EVENT = 1 << 6, CARD = 1 << 7, PROVISIONAL = 1 << 8;
  // The masks are joined with |, so each kind needs a bit of its own. Here 2 | 4 gives 6. BOOK is
  // not part of it, so a mask that means all missions about characters has to name BOOK as well.
  static constexpr uint32_t CHARACTER = LEVEL | RARITY;
  // 64 | 256 gives 320: the two kinds whose sheets are split by ranking_id.
  static constexpr uint32_t TIMED = EVENT | PROVISIONAL;

  using Lists = engine::EnumArray<DataMissionType, RecordList<MissionInfo>>;

  static std::span<const Column> Columns();
  // No field below is marked with these columns. The type, flag and reward fields carry no COLUMN
  // mark, so reading the marked columns alone leaves them at their defaults.
  RULE_COLUMNS(TYPE_ID, TYPE_PARAM, FLAG_CATEGRY, FLAG_NO, FLAG_TYPE_ID, FLAG_PARAM, MISSION_ID, MISSION_LEVEL)
  RULE_COLUMNS(REWARD_ID, REWARD_NUM, REWARD_ACHIEVEMENT_KEY)
  static void CreateNormal(RecordList<MissionInfo>& list);
  static void CreateNormalCharacterLevel(RecordList<MissionInfo>& list);
  static void CreateNormalCharacterRarity(RecordList<MissionInfo>& list);
  static void CreateNormalCharacterBook(RecordList<MissionInfo>& list);
  static void CreateDaily(RecordList<MissionInfo>& list);
  static void CreateBeginnersGuide(RecordList<MissionInfo>& list);
  static void CreateEventCard(RecordList<MissionInfo>& list);
  /// These two add to the list, which holds the missions of every event loaded so far.
  static void CreateEvent(int32_t eventID, RecordList<MissionInfo>& list);
  // Takes the event's ID because the sheet's name has a {ranking_id} to fill, which makes each
  // event a load of its own.
  static void CreateProvisionalContract(int32_t eventID, RecordList<MissionInfo>& list);
  // Nothing to link: a mission declares no pointer to another record. Schedules and guide sheets
  // point at missions instead.
  static void SetReference(const Lists&) {}
  // The list is const but its records are not, since it holds pointers. Periods can therefore be
  // changed in place, and whoever shares a record sees the new times.
  static void SetEventTime(const RecordList<MissionInfo>& list) { OverridePeriods(list, Define::PeriodType::Mission); }
  /// Of missions with one ID in several lists, only the first is moved.
  static void SetEventTime(const Lists& lists);

  /// A row of a character sheet holds several missions.
  void SetData(Rows& row, DataMissionType missionType, int32_t missionIndex = 0);
  // Not const, since filling the placeholders writes to the record; a caller needs a mutable
  // mission even just to show it.
  const std::string& GetReplacedTitle();
  const std::string& GetReplacedText();
  /// Fills the placeholders of title and text once and for good.
  void ReplaceText();
  void ReplaceText(std::string_view oldString, std::string_view newString);
  void ReplaceText(int32_t replaceNumber, std::string_view newString);
  void ReplaceText(int32_t replaceNumber, DataListType listType, int32_t listNo);
  void ReplaceText(std::string_view replaceString, std::string_view defineName, int32_t defineID);
  void ReplaceText(int32_t replaceNumber, std::string_view defineName, int32_t defineID);

  // Tells the kinds apart once they are loaded. The ID alone is not enough, because lists of
  // different kinds can hold the same one.
  DataMissionType missionType{};
  // The mask clears bits 1 to 3, so normal, daily, guide, event, card and provisional missions
  // read the column. A row of a character sheet stands for several missions, which one ID cell
  // could not tell apart.
  COLUMN_FOR(~(CHARACTER | BOOK), ID) int32_t ID = 0;
  COLUMN_FOR(~BOOK, TITLE) std::string title;
  COLUMN_FOR(~BOOK, TEXT) std::string text;
  COLUMN_FOR(NORMAL | CHARACTER | TIMED, GROUP) int32_t group = 0;
  Define::MissionType type{};
  std::array<int32_t, TYPE_PARAM_NUM> typeParams{};
  COLUMN_FOR(NORMAL, CATEGORY) Define::MissionCategory category{};
  COLUMN_FOR(NORMAL | TIMED, SORTNUM) int32_t sortNum = 0;
  Item item;
  // Period's own field, declared again to give it a mask. Guide and card missions then do without
  // the column, while CanUse and the period overrides still work on the same field.
  COLUMN_FOR(~(GUIDE | CARD), OPEN_TIME_TEXT) using Period::openTimeText;
  // The mask differs from the one above by BOOK: such a mission reads an opening time from its
  // sheet but no closing time.
  COLUMN_FOR(~(GUIDE | CARD | BOOK), CLOSE_TIME_TEXT) using Period::closeTimeText;
  Define::MissionFlagCategory missionFlagCategory{};  // `None` for a mission that counts something
  int32_t flagNo = 0;
  COLUMN_FOR(NORMAL, OPEN_CONDITION) Define::MissionOpenCondition openCondition{};
  COLUMN_FOR(NORMAL, OPEN_CONDITION_PARAM) std::array<int32_t, OPEN_CONDITION_PARAM_NUM> openConditionParams{};
  // Together with the place below, this says where the mission sits. The guide sheet's own row
  // lists no missions, so the link can only be made from this side.
  COLUMN_FOR(GUIDE | CARD, SHEET_ID) int32_t beginnersGuideSheetID = 0;
  COLUMN_FOR(GUIDE | CARD, SHEET_PUT_INDEX) int32_t beginnersGuideSheetPutIndex = 0;
  COLUMN_FOR(DAILY | GUIDE, ACTION) Define::TransitionDestination action{};
  COLUMN_FOR(DAILY | GUIDE, ACTION_OPTION) int32_t actionOption = 0;
  // Has no column, as the sheets of events carry the ID in their names and not in their rows.
  int32_t eventID = 0;
  COLUMN_FOR(TIMED, TABNO) int32_t tabNo = 0;
  // Replacing overwrites title and text themselves, so no template is left to fill again with
  // other values. The flag keeps the work from being repeated.
  bool textReplaced = false;

 private:
  void ReadType(const Rows& row);
  void ReplaceTextDaily();
  void ReplaceTextCommon();
  void ReplaceTextOfRecord();
};

// One weekday's missions, looked up by dayOfWeek and not by ID. The arrays run in parallel:
// missionIDs[3], items[3] and missionInfos[3] belong to the same slot.
struct DailyMissionScheduleInfo : Period {
  TABLE(169, DailyMissionScheduleInfo, Common, "daily_mission_schedule_info", GetDailyMissionSchaduleInfo(dayOfWeek))
  static constexpr int MISSION_NUM = 10;
  using Item = DataInfo::Item;

  /// Only schedules that are open now.
  static void Create(RecordList<DailyMissionScheduleInfo>& list);
  static void SetReference(const RecordList<DailyMissionScheduleInfo>& list);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(DAY_OF_WEEK) Define::DayOfWeek dayOfWeek{};
  COLUMN(MISSION_ID) std::array<int32_t, MISSION_NUM> missionIDs{};
  COLUMN(REWARD_ID, ID) COLUMN(REWARD_NUM, num) COLUMN(REWARD_ACHIEVEMENT_KEY, achievementKey)
  std::array<Item, MISSION_NUM> items;
  // Null until the references are set, and a slot without a mission has nothing to point at, so
  // check before use.
  std::array<MissionInfo*, MISSION_NUM> missionInfos{};
};

struct BeginnersGuideSheetInfo : Period, Table<BeginnersGuideSheetInfo> {
  TABLE(174, BeginnersGuideMissionSheetInfo, Common, "beginners_guide_mission_sheet_info",
        GetBeginnersGuideSheetInfoList)
  static constexpr int MISSION_NUM = 9;
  static constexpr int OPEN_CONDITION_PARAM_NUM = 2;
  using Item = DataInfo::Item;

  // Takes the missions as well, because a sheet's row names none of them: each mission brings its
  // sheet's ID and its place. That list has to be loaded first.
  static void SetReference(const RecordList<BeginnersGuideSheetInfo>& list,
                           const RecordList<MissionInfo>& beginnersGuideMissionInfoList);
  static void SetEventTime(const RecordList<BeginnersGuideSheetInfo>& list) {
    OverridePeriods(list, Define::PeriodType::BeginnersGuide);
  }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(NAME) std::string name;
  COLUMN(REWARD_ID, ID) COLUMN(REWARD_NUM, num) COLUMN(REWARD_ACHIEVEMENT_KEY, achievementKey) Item item;
  COLUMN(OPEN_CONDITION) Define::MissionOpenCondition openCondition{};
  COLUMN(OPEN_CONDITION_PARAM) std::array<int32_t, OPEN_CONDITION_PARAM_NUM> openConditionParams{};
  std::array<MissionInfo*, MISSION_NUM> missionInfos{};  // by their place on the sheet
};

/// The reward of one rank of the linked account.
struct Q7iDInfo : Table<Q7iDInfo> {
  // Looked up by statusPoint; the record has no ID of its own.
  TABLE(195, Q7iDInfo, Common, "q7id_info", GetQ7iDInfo(statusPoint), GetQ7iDInfoList)
  using Item = DataInfo::Item;


  COLUMN(STATUS_POINT) int32_t statusPoint = 0;
  COLUMN(STATUS_CODE) std::string statusCode;
  COLUMN(ITEM_ID, ID) COLUMN(ITEM_NUM, num) COLUMN(ITEM_UNIQUE_KEY, achievementKey) Item item;
};

/// A character on trial: who clears all its missions in time keeps it.
struct ProvisionalContractInfo : Period, Table<ProvisionalContractInfo> {
  TABLE(198, ProvisionalContractInfo, Common, "provisional_contract_character_info",
        GetProvisionalContractInfo(characterID), GetProvisionalContractInfoList)
  enum class ScriptType : int32_t {
    // These values index scriptIDs, so their order is part of the data's layout. The three named
    // scripts are 0 to 2, Common_1 is 3 and Common_10 is 12, which makes Num 13. A new value has
    // to stand before Num.
    ProvisionalContract, Contract, Forfeit, Common_1, Common_2, Common_3, Common_4, Common_5, Common_6, Common_7,
    Common_8, Common_9, Common_10, Num
  };
  // Has to match the number of Common_ values in ScriptType, or an index within this limit could
  // run past them.
  static constexpr int MAX_SCRIPT_COMMON = 10;
  static constexpr int MAX_MISSION_ID = 10;

  /// Each missing time is the event's own, as the sheets give it: the server does not move contracts.
  static void SetEventInfoTime(const RecordList<ProvisionalContractInfo>& list,
                               const RecordMap<EventInfo>& eventInfoDictionary);
  // Returned by value: the caller gets a list of its own, but the missions in it are the shared
  // records.
  RecordList<MissionInfo> GetMissionInfoList() const;
  int32_t GetScriptCommonID(int32_t index) const;
  static constexpr int32_t GetNumScriptCommon() { return MAX_SCRIPT_COMMON; }

  COLUMN(CHARACTER_ID) int32_t characterID = 0;
  COLUMN(EVENT_ID) int32_t eventID = 0;
  COLUMN(AREA_ID) int32_t areaID = 0;
  COLUMN(SCRIPT_ID) engine::EnumArray<ScriptType, int32_t> scriptIDs;
  COLUMN(MISSION_ID) std::array<int32_t, MAX_MISSION_ID> missionIDs{};
};

struct PreregisterRewardInfo : Period, Table<PreregisterRewardInfo> {
  TABLE(197, PreregisterRewardInfo, Common, "preregister_reward_info", GetPreregisterRewardInfoList)
  using Item = DataInfo::Item;

  static void SetEventTime(const RecordList<PreregisterRewardInfo>& list) {
    OverridePeriods(list, Define::PeriodType::PreregisterReward);
  }
  bool CanDistribute(int64_t unixTime) const { return CanUse(unixTime); }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(REWARD_ID, ID) COLUMN(REWARD_NUM, num) COLUMN(REWARD_KEY, achievementKey) Item item;
  // The sheet has its own names for the two times. Reading them into Period's fields lets CanUse
  // and OverridePeriods treat a reward like other records with a period.
  COLUMN(LIMIT_BEGIN_TIME) using Period::openTimeText;
  COLUMN(LIMIT_END_TIME) using Period::closeTimeText;
};

struct PresentCodeInfo : Table<PresentCodeInfo> {
  TABLE(196, PresentCodeInfo, Common, "present_code_info")
  using Item = DataInfo::Item;


  COLUMN(ID) int32_t ID = 0;
  COLUMN(CODE) std::string code;
  COLUMN(ITEM_ID, ID) COLUMN(ITEM_NUM, num) Item item;
  // Both limits stay plain text here, not TimeText, and the record has no Period, so it offers no
  // check against a clock.
  COLUMN(LIMIT_BEGIN_TIME) std::string beginLimitedTime;
  COLUMN(LIMIT_END_TIME) std::string endLimitedTime;
};

/// A line of the screen of play records.
struct RecordInfo : Table<RecordInfo> {
  TABLE(201, RecordInfo, Common, "record_info", GetRecordInfoList)

  COLUMN(ID) int32_t ID = 0;
  COLUMN(HEAD_LINE) bool isCategory = false;
  COLUMN(TITLE) std::string title;
  COLUMN(FORMAT) std::string description;
};

struct SpecialRewardConditionInfo : Table<SpecialRewardConditionInfo> {
  // Handed out as mutable because GetReplacedText is not const: it works on the record's own text,
  // and textReplaced marks that as done.
  TABLE(187, SpecialRewardConditionInfo, Common, "special_reward_condition_info", mutable GetSpecialRewardConditionInfo[ID])
  const std::string& GetReplacedText();

  COLUMN(ID) int32_t ID = 0;
  COLUMN(TEXT) std::string text;
  COLUMN(TYPE) Define::SpecialRewardCondition type{};
  COLUMN(PARAM) std::array<int32_t, 3> typeParams{};
  bool textReplaced = false;
};

/// A reward of a stage for a limited time.
struct SpecialRewardInfo : Table<SpecialRewardInfo> {
  // Several rows may share an ID and are gathered into one list under it; uniqueID is what tells
  // them apart.
  TABLE(186, SpecialRewardInfo, Common, "special_reward_info", GetSpecialRewardInfoList[ID...])
  using Item = DataInfo::Item;
  using Dictionary = engine::OrderedMap<int32_t, RecordList<SpecialRewardInfo>>;

  static void SetReference(const Dictionary& dictionary);
  /// Never without both its times, nor before the server's time is known.
  bool CanUsed() const;

  COLUMN(UNIQUE_ID) int32_t uniqueID = 0;
  COLUMN(ID) int32_t ID = 0;
  COLUMN(LIMIT_BEGIN_TIME) TimeText beginLimitedTime;
  COLUMN(LIMIT_END_TIME) TimeText endLimitedTime;
  COLUMN(CONDITION_ID) int32_t conditionID = 0;
  COLUMN(REWARD_ID, ID) COLUMN(REWARD_NUM, num) Item item;
  // Null until the references are set. Not const, so that the condition's text can be filled in
  // through it.
  SpecialRewardConditionInfo* conditionInfo = nullptr;
};

}  // namespace Orvane
