/*
 * Loads the goods of a shop and decides by time and day what is on offer. ShopItemInfo::Create
 * fills the dictionary and list of one shop from its own sheet, with SetData choosing the columns
 * by shop type. SetReference then works on that list and fills in which item serves as payment, so
 * it must come after the load.
 */
#include "masterdata/Shops.h"

#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/GameTime.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"

namespace Orvane {

bool ShopInfo::CanUse(int64_t unixTime) const {
  // The later of the two closing times counts: 100 and 200 give a period that ends at 200.
  return IsInPeriod(unixTime, openUnixTime(), std::max(closeUnixTime(), haveItemCloseUnixTime()));
}

bool ShopInfo::CanUsehaveItemDate(int64_t unixTime) const {
  return IsInPeriod(unixTime, haveItemOpenUnixTime(), haveItemCloseUnixTime());
}

void ShopItemInfo::Create(int32_t shopID, Define::ShopType shopType, Dictionaries& dictionaries, Lists& lists) {
  RecordMap<ShopItemInfo>& dictionary = dictionaries[shopID];
  RecordList<ShopItemInfo>& list = lists[shopID];
  // Emptied first, so that loading a shop again does not mix old and new entries.
  dictionary.clear();
  list.clear();
  const std::string sheetName =
      engine::Replace(GetSheetName(DataType::ShopItemInfo), REPLACE_LABEL_SHOP_ID, engine::ToText(shopID));
  ReadTable(sheetName, Columns(), [&](Rows& row) {
    auto* item = MakeRecord<ShopItemInfo>();
    item->SetData(row, shopType);
    Enter(row, item, list, dictionary);
  });
}

int32_t ItemOfMoney(Define::MoneyType moneyType) {
  switch (moneyType) {
    case Define::MoneyType::Point: return Define::ITEM_ID_POINT;
    case Define::MoneyType::FreeGameMoney: return Define::ITEM_ID_FREE_GAME_MONEY;
    case Define::MoneyType::ChargedGameMoney: return Define::ITEM_ID_CHAGED_GAME_MONEY;
    // Other kinds have no fixed item; SetReference looks up event money through the event.
    default: return -1;
  }
}

void ShopItemInfo::SetData(Rows& row, Define::ShopType shopType) {
  dayofweek.fill(Define::DayOfWeek::None);
  // CanUse knows an unused entry by the value -1.
  availableDays.fill(-1);
  switch (shopType) {
    case Define::ShopType::Normal: row.Read(this, NORMAL); break;
    case Define::ShopType::Event: row.Read(this, EVENT); break;
    case Define::ShopType::RealMoney:
      row.Read(this, REAL_MONEY);
      // Set after the read, so it holds whatever the sheet says.
      moneyType = Define::MoneyType::RealMoney;
      break;
    default: row.Read(this, OTHER); break;
  }
  // Only packs for real money hold more than one thing.
  if (shopType != Define::ShopType::RealMoney) std::fill(items.begin() + 1, items.end(), Item());
}

void ShopItemInfo::SetReference(const RecordList<ShopItemInfo>& list, int32_t eventID) {
  const RankingInfo* event = Data::GetRankingInfo(eventID);
  for (ShopItemInfo* item : list) {
    // Without a known event, items for event money keep the moneyID they had.
    if (const int32_t moneyID = ItemOfMoney(item->moneyType); moneyID != -1) item->moneyID = moneyID;
    else if (item->moneyType == Define::MoneyType::EventMoney && event != nullptr) item->moneyID = event->moneyIDs.values.front();
  }
}

bool ShopItemInfo::CanUse(int64_t unixTime) const {
  // 0 stands for the current game time.
  if (unixTime == 0) unixTime = gameUnixTime;
  const Date::DateTime date = Date::UnixTimeToDateTime(unixTime);
  // Without any day in its list it is sold on every day.
  const auto sold = [](const auto& days, auto today) {
    using Day = decltype(today);
    // With 1, 15 and -1 in the list, it is sold on the 1st and 15th only.
    return std::ranges::count(days, static_cast<Day>(-1)) == std::ssize(days) ||
           std::ranges::find(days, today) != days.end();
  };
  // Both lists must allow the day: 15 together with Monday means only a 15th that is a Monday.
  return sold(availableDays, date.day()) && sold(dayofweek, static_cast<Define::DayOfWeek>(date.dayOfWeek())) &&
         IsInPeriod(unixTime, openUnixTime(), closeUnixTime());
}

bool ShopItemInfo::IsIndefinitePeriod() const { return Data::IsIndefinitePeriod(closeUnixTime()); }

bool RealMoneyShopItemInfo::CanUsed() const {
  const int64_t now = gameUnixTime;
  // Both ends belong to the period, and a game time of 0 allows nothing.
  return now != 0 && beginLimitedTime.unixTime() <= now && now <= endLimitedTime.unixTime();
}

void MonetizeInfo::SetData(Rows& row) {
  row.Read(this);
  price1 = row.Integer("PRICE", 0);
  price2 = row.Integer("PRICE", 1);
  // The sheet states both flags the other way round, so they are turned after the read.
  sale = !sale;
  consume = !consume;
}

}  // namespace Orvane
