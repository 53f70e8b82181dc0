/*
 * Completes event-related records once their rows are read: periods are overridden or borrowed
 * from events, banners are read from their sheets, and login bonuses are linked to their reward
 * tables. The steps that use Data look-ups need the records they ask for to be in place already.
 */
#include "masterdata/Events.h"

#include "masterdata/Data.h"

namespace Orvane {

// A period with either end set is kept. The event's period is copied as it stands now, so
// overrides of the event have to come first to reach the borrower. An unknown event leaves both
// ends at zero.
void BorrowEventPeriod(Period& period, int32_t eventID) {
  if (period.openUnixTime() != 0 || period.closeUnixTime() != 0) return;
  if (const EventInfo* event = Data::GetEventInfo(eventID)) period = *event;
}

namespace {
template <class T>
void BorrowEventPeriods(const RecordList<T>& list) {
  for (T* record : list) BorrowEventPeriod(*record, record->eventID);
}
}  // namespace

void EventInfo::ChangeEventTimeAtMasterData(const RecordMap<EventInfo>& dictionary) {
  OverridePeriods(dictionary, Define::PeriodType::Event);
}
void EventDateTimeInfo::ChangeEventTimeAtMasterData(
    const engine::OrderedMap<Define::EventDateTimeType, EventDateTimeInfo*>& dictionary) {
  OverridePeriods(dictionary, Define::PeriodType::Event);
}

void EventMissionScheduleInfo::SetEventInfoTime(const RecordList<EventMissionScheduleInfo>& list) {
  BorrowEventPeriods(list);
}
void EventCardMissionSheetInfo::SetEventInfoTime(const RecordList<EventCardMissionSheetInfo>& list) {
  BorrowEventPeriods(list);
}
void LimitedTimeRecordInfo::SetEventInfoTime(const RecordList<LimitedTimeRecordInfo>& list) {
  BorrowEventPeriods(list);
}
void BannerInfo::SetEventInfoTime(const RecordList<BannerInfo>& list) { BorrowEventPeriods(list); }

void BannerInfo::Create(LocationType locationType, RecordList<BannerInfo>& list) {
  const bool news = locationType == LocationType::News;
  list.clear();
  ReadTable(GetSheetName(news ? DataType::NewsBannerInfo : DataType::FooterBannerInfo), Columns(), [&](Rows& row) {
    auto* banner = MakeRecord<BannerInfo>();
    // Both sheets fill the same record type; the flag picks the columns that belong to the sheet
    // being read.
    row.Read(banner, news ? NEWS : FOOTER);
    list.push_back(banner);
  });
}

void LoginBonusRewardTableInfo::SetData(Rows& row) {
  row.Read(this);
  // Has to follow the read. Items with the ID -1 are empty places: 5, 7 and -1 give 2 days.
  maxDays = static_cast<int32_t>(std::ranges::count_if(items, [](const Item& item) { return item.ID != -1; }));
}

void LoginBonusInfo::SetReference(const RecordList<LoginBonusInfo>& list) {
  for (LoginBonusInfo* bonus : list) bonus->rewardTableInfo = Data::GetLoginBonusRewardTableInfo(bonus->rewardTableID);
}

}  // namespace Orvane
