/*
 * Describes the rows of tables that follow the calendar (events, dated labels, missions,
 * limited-time records, banners, login bonuses) and of the mail texts. Fields bound to columns are
 * filled from a sheet row; static passes over a whole list then settle periods and links. A record
 * with an eventID can take its event's period through BorrowEventPeriod, while OverridePeriods
 * works on a list for one PeriodType. Whether something is open is a question for the Period base,
 * so ask it once those passes are done.
 */
#pragma once

#include "masterdata/Rewards.h"

namespace Orvane {

struct EventInfo : Period, Table<EventInfo> {
  TABLE(104, EventInfo, Common, "event_time_info", GetEventInfo[ID])
  static void ChangeEventTimeAtMasterData(const RecordMap<EventInfo>& dictionary);
  // Asks the Period base alone; neither the event's type nor its ranking turn has a say.
  bool IsOpening(int64_t unixTime) const { return CanUse(unixTime); }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(EVENT_TYPE) Define::EventTypeSort eventType{};
  COLUMN(EVENT_NAME) std::string eventName;
  COLUMN(BANNER_FILENAME) std::string bannerFileName;
  COLUMN(TURN) Define::RankingTurn turn{};
};

/// Gives a record without a period of its own that of its event.
void BorrowEventPeriod(Period& period, int32_t eventID);

/// A dated label on a screen.
struct EventDateTimeInfo : Period, Table<EventDateTimeInfo> {
  TABLE(105, EventDateTimeInfo, Common, "event_date_time_info", GetEventDateTimeInfo[eventType])
  static void ChangeEventTimeAtMasterData(const engine::OrderedMap<Define::EventDateTimeType,
                                          EventDateTimeInfo*>& dictionary);
  bool IsOpening(int64_t unixTime) const { return CanUse(unixTime); }
  // The record has no ID of its own, so the label's type is its key and each type should have one
  // row.
  Define::EventDateTimeType Key() const { return eventType; }

  COLUMN(EVENT_TYPE) Define::EventDateTimeType eventType{};
  COLUMN(MESSAGE) std::string message;
};

/// An entry of the server's list as a sheet row.
struct EventTimeInfo {
  static std::span<const Column> Columns();
  // Fills the bound fields and derives nothing, so both times stay text here.
  void SetData(Rows& row) { row.Read(this); }

  // Names the kind of record the entry is about, from the same enumeration that the
  // OverridePeriods calls pass. An ID alone would be ambiguous, since a banner and a login bonus
  // may share a number.
  COLUMN(TYPE) Define::PeriodType periodType{};
  COLUMN(ID) int32_t ID = 0;
  COLUMN(BEGIN_TIME) std::string beginTime;
  COLUMN(END_TIME) std::string endTime;
};

// Holds a number and a text side by side. Zero and empty are also the defaults, so the struct
// cannot tell a value that was set to them from one that was not.
struct ExternalDefineParamEntity {
  Define::ExternalDefineParamType type{};
  int32_t numberValue = 0;
  std::string stringValue;
};

/// Which events have missions, and under which tabs.
struct EventMissionScheduleInfo : Period, Table<EventMissionScheduleInfo> {
  TABLE(176, EventMissionScheduleInfo, Common, "event_mission_schedule_info", GetEventMissionScheduleInfoList)
  static constexpr int TAB_MAX = 5;

  // Takes the whole list because a period that comes from an event can only be settled once the
  // events are loaded.
  static void SetEventInfoTime(const RecordList<EventMissionScheduleInfo>& list);
  static void ChangeEventTimeAtMasterData(const RecordList<EventMissionScheduleInfo>& list) {
    OverridePeriods(list, Define::PeriodType::EventMissionSchedule);
  }
  int64_t GetOpenUnixTime() const { return openUnixTime(); }
  int64_t GetCloseUnixTime() const { return closeUnixTime(); }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(EVENT_ID) int32_t eventID = 0;
  COLUMN(BANNER) std::string banner;
  COLUMN(SORT) int32_t sortNum = 0;
  // Runs parallel to tabName: index n in both describes the same tab, from 0 to TAB_MAX - 1.
  COLUMN(TABNO) std::array<int32_t, TAB_MAX> tabNo{};
  COLUMN(TAB_NAME) std::array<std::string, TAB_MAX> tabName;
  COLUMN(HIDE) bool hide = false;  // its missions count, but no menu lists them
};

/// One card of missions.
struct EventCardMissionSheetInfo : Period, Table<EventCardMissionSheetInfo> {
  TABLE(177, EventCardMissionSheetInfo, Common, "event_card_mission_sheet_info", GetEventCardMissionSheetInfoList)
  static constexpr int MISSION_NUM = 9;
  static constexpr int EVENT_NUM = 5;
  static constexpr int OPEN_CONDITION_PARAM_NUM = 2;
  using Item = DataInfo::Item;

  RULE_COLUMNS(BANNER)
  static void SetEventInfoTime(const RecordList<EventCardMissionSheetInfo>& list);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(EVENT_IDS) std::array<int32_t, EVENT_NUM> eventIDs{};
  // Three columns feed the one item: REWARD_ID goes to its ID, REWARD_NUM to its num and
  // REWARD_ACHIEVEMENT_KEY to its achievementKey.
  COLUMN(REWARD_ID, ID) COLUMN(REWARD_NUM, num) COLUMN(REWARD_ACHIEVEMENT_KEY, achievementKey) Item item;
  COLUMN(OPEN_CONDITION) Define::MissionOpenCondition openCondition{};
  // Two numbers that go with openCondition and have to be read together with it.
  COLUMN(OPEN_CONDITION_PARAM) std::array<int32_t, OPEN_CONDITION_PARAM_NUM> openConditionParams{};
  COLUMN(SHEET_NAME) std::string sheetName;
  COLUMN(MISSION_FILEID) int32_t missionFileID = 0;
  // Read from a column of its own, EVENT_ID, and independent of the EVENT_IDS list above.
  COLUMN(EVENT_ID) int32_t eventID = 0;
  std::string bammer;  // no sheet fills it
};

/// Something counted only within a period.
struct LimitedTimeRecordInfo : Period, Table<LimitedTimeRecordInfo> {
  TABLE(202, LimitedTimeRecordInfo, Common, "limited_time_record_info", GetLimitedTimeRecordInfo(ID),
        GetLimitedTimeRecordInfoList)
  static constexpr int RECORD_OPTION_NUM = 3;

  static void SetEventInfoTime(const RecordList<LimitedTimeRecordInfo>& list);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(EVENT_ID) int32_t eventID = 0;
  COLUMN(RECORD_TYPE_NO) Define::LimitedTimeRecordType limitedTimeRecordType{};
  COLUMN(RECORD_OPTION) std::array<int32_t, RECORD_OPTION_NUM> limitedTimeRecordOptions{};
};

/// A banner of the home screen.
struct BannerInfo : Period {
  SHEET(191, NewsBannerInfo, Common, "news_banner_info")
  SHEET(192, FooterBannerInfo, Common, "footer_banner_info")
  enum class LocationType : int32_t { News, Footer };
  // Bit masks for COLUMN_FOR, one bit for each location: 1 << News is 1 and 1 << Footer is 2. A
  // new location needs the next free bit, not the next number.
  static constexpr uint32_t NEWS = 1;
  static constexpr uint32_t FOOTER = 2;

  static std::span<const Column> Columns();
  // One struct serves two sheets, so the location has to say which of them fills the list.
  static void Create(LocationType locationType, RecordList<BannerInfo>& list);
  static void SetEventInfoTime(const RecordList<BannerInfo>& list);
  // The kind is NewsBanner whatever list comes in, so the IDs in the list are matched as those of
  // news banners.
  static void ChangeEventTimeAtMasterData(const RecordList<BannerInfo>& list) {
    OverridePeriods(list, Define::PeriodType::NewsBanner);
  }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(EVENT_ID) int32_t eventID = 0;
  // Bound for the footer sheet only; on a news banner it stays empty, as do the other footer
  // fields.
  COLUMN_FOR(FOOTER, PERIOD_TEXT) std::string periodText;
  COLUMN(ACTION) Define::BannerClickAction action{};
  COLUMN(TRANSITION) Define::TransitionDestination transition{};
  COLUMN(TRANSITION_ID) int32_t transitionID = 0;
  // Bound for the news sheet only, like the two web view fields after it.
  COLUMN_FOR(NEWS, URL) std::string url;
  COLUMN_FOR(NEWS, WEBVIEW_URL_GET_TYPE) int32_t webViewUrlGetType = 0;
  COLUMN_FOR(NEWS, WEBVIEW_KEY_NAME) std::string webViewKeyName;
  COLUMN(ICON_FILENAME) std::string iconFileName;
  COLUMN_FOR(FOOTER, WEEK_BANNER) engine::EnumArray<Define::DayOfWeek, std::string> weekBanners;
  COLUMN_FOR(FOOTER, HOME_CHARA_BANNER) std::string homeCharaBanner;
};

struct LoginBonusRewardTableInfo : Table<LoginBonusRewardTableInfo> {
  TABLE(166, LoginBonusRewardTableInfo, Common, "login_bonus_reward_table_info", GetLoginBonusRewardTableInfo[ID])
  static constexpr int REWARD_NUM = 31;
  using Item = DataInfo::Item;

  // Nothing to link: the items are held by value and the record points to no other table.
  static void SetReference(const RecordList<LoginBonusRewardTableInfo>&) {}
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  // Each slot gathers an ID, a number and an achievement key from three columns. All 31 slots
  // exist even when a table is shorter, so go by maxDays and not by the size of the array.
  COLUMN(ITEM_ID, ID) COLUMN(ITEM_NUM, num) COLUMN(ITEM_ACHIEVEMENT_KEY, achievementKey)
  std::array<Item, REWARD_NUM> items;
  // Bound to no column, so it stays 0 until code sets it.
  int32_t maxDays = 0;  // days that have a reward
};

struct LoginBonusInfo : Period, Table<LoginBonusInfo> {
  TABLE(165, LoginBonusInfo, Common, "login_bonus_info", GetLoginBonusInfo[ID])
  static void SetReference(const RecordList<LoginBonusInfo>& list);
  static void SetEventTime(const RecordList<LoginBonusInfo>& list) {
    OverridePeriods(list, Define::PeriodType::LoginBonus);
  }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(NAME) std::string name;
  COLUMN(TYPE) Define::LoginBonusType type{};
  COLUMN(REWARD_TABLE_ID) int32_t rewardTableID = 0;
  COLUMN(FILE_NAME) std::string fileName;
  // Not owned, and null until it is linked by rewardTableID; a reader has to allow for null before
  // that.
  const LoginBonusRewardTableInfo* rewardTableInfo = nullptr;
};

// Keyed by its type instead of an ID, so each mail type has one text.
struct MailInfo : Table<MailInfo> {
  TABLE(167, MailInfo, Common, "mail_info", GetMailInfo[type])
  Define::MailType Key() const { return type; }

  COLUMN(TYPE) Define::MailType type{};
  COLUMN(DETAIL) std::string detail;
};

}  // namespace Orvane
