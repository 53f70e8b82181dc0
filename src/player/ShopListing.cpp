/*
 * Turns the item sheet of a shop into the list that the player sees, with stock, closing dates,
 * sales and order. Create picks the rows on sale, ties each to its purchase record in the save and
 * starts a new count when a limit period has turned over. Finish then puts sales in place of
 * regular offers, works out the stock and sorts. Purchase counts from the store therefore have to
 * be set between the two, or the stock is reckoned without them. The records are shared with the
 * save, so changes to them by either method last beyond the listing.
 */
#include "player/ShopListing.h"

#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Stages.h"
#include "player/ItemEntities.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/Flags.h"

#include <algorithm>

namespace Orvane {

using Define::ArrivalCondition;
using engine::DateTime;

namespace {

constexpr int64_t DAY = 86400, WEEK = 7 * DAY, NO_END = 29'999'999'999;

int64_t UnixTimeOf(const DateTime& time) { return Date::GetUnixTime(time.ticks()); }

// The save keeps ownership of the record; null means that the item has none yet.
ShopEntity* FindEntity(int32_t shopItemID) {
  const auto* entity = Work().serverSaveData->shopDictionary.Find(shopItemID);
  return entity != nullptr ? entity->get() : nullptr;
}

bool IsCleared(int32_t stageID, Define::DifficultyLevel level) {
  const auto stage = StageEntity::Find(stageID, level);
  return stage != nullptr && stage->firstClearDate > 0;
}

/// Boots wait until characters can wear them.
bool IsSold(const ShopItemInfo& info, int64_t unixTime) {
  // One piece of equipment is enough to hold back a whole bundle. Slots with an ID of 0 or less
  // are passed over.
  const bool equipment = std::ranges::any_of(
      info.items, [](const auto& item) { return item.ID > 0 && Reward::GetItemType(item.ID) == Reward::ItemType::Equipment; });
  return (!equipment || Flags().equipmentReleased) && info.CanUse(unixTime) && ShopListing::CheckArrivalCondition(info);
}

/// Things of some weekdays are sold until the last of the days in a row.
int64_t CloseDateOf(const ShopItemInfo& info, int64_t unixTime) {
  // A closing time beyond NO_END is treated as no end at all, which is written as 0.
  const int64_t end = info.closeUnixTime() > NO_END ? 0 : info.closeUnixTime();
  if (info.dayofweek.front() == Define::DayOfWeek::None) return end;
  int64_t close = UnixTimeOf(Date::UnixTimeToDateTime(unixTime, 23, 59, 59));
  const int32_t today = Date::UnixTimeToDateTime(unixTime).dayOfWeek();
  // Starts from the end of today and adds a day for each following day that is also listed, two at
  // most. With days 6 and 0 listed and today being 6, day 0 is found and day 1 is not, so the
  // offer closes at the end of tomorrow. The item's own end still cuts this short.
  for (int32_t ahead = 1; ahead <= 2; ++ahead, close += DAY)
    if (std::ranges::find(info.dayofweek, Define::DayOfWeek((today + ahead) % 7)) == info.dayofweek.end()) break;
  return end != 0 && close >= end ? end : close;
}

/// Books stand by element and price, after those with a place of their own.
int64_t BookOrder(const ShopListing::ShopItem& item) {
  constexpr int64_t GROUP = 100'000'000;
  // The groups are 100,000,000 apart, which keeps them separate while prices and sort numbers stay
  // below that. A sortNumber of 5 gives 100,000,005; a book of attribute 1 at a price of 300 gives
  // 300,000,300. A book without a known move is sorted as attribute 0.
  if (item.info->sortNumber != -1) return item.info->sortNumber + GROUP;
  const SecretBookInfo* book = Data::GetSecretBookInfo(item.info->items.front().ID);
  const int64_t attribute = book != nullptr && book->specialMoveInfo != nullptr ? +book->specialMoveInfo->attribute : 0;
  return item.priceList.front().price + GROUP * (attribute + 2);
}

}  // namespace

// Rules

int64_t ShopListing::GetResetUnixTime(Limit limit, int32_t limitParam, int32_t resetHour, int64_t unixTime) {
  // Most tables name no hour: midnight.
  resetHour = std::clamp(resetHour, 0, 23);
  const DateTime now = Date::UnixTimeToDateTime(unixTime), reset = Date::UnixTimeToDateTime(unixTime, resetHour, 0, 0);
  // While today's reset hour is still to come, the running period is the one that began earlier.
  const bool before = now < reset;
  switch (limit) {
    // With a reset at 5 o'clock, 03:00 still belongs to the period that began yesterday at 05:00.
    case Limit::Day: return UnixTimeOf(reset) - (before ? DAY : 0);
    case Limit::Week: {
      // Counts the days back to the reset weekday; a parameter outside 0 to 6 means day 0. On day
      // 3 with a reset on day 1, passed is 2. On the reset day itself passed is 0, so before the
      // hour a whole week has to come off.
      const int32_t weekday = limitParam >= 0 && limitParam < 7 ? limitParam : 0, passed = (now.dayOfWeek() - weekday + 7) % 7;
      return UnixTimeOf(reset) - passed * DAY - (before && passed == 0 ? WEEK : 0);
    }
    case Limit::Month: {
      DateTime first(now.year(), now.month(), 1, resetHour);
      // On the first of the month before the reset hour, the period began a month earlier; in
      // January that is December of the year before.
      if (now < first)
        first =
            now.month() == 1 ? DateTime(now.year() - 1, 12, 1, resetHour) : DateTime(now.year(), now.month() - 1, 1, resetHour);
      return UnixTimeOf(first);
    }
    // 0 means that there is no period, and callers rely on this to leave the count alone.
    default: return 0;
  }
}

// Takes a result of GetResetUnixTime with the same limit. Months differ in length, so the next one
// is built from the calendar, with the reset hour carried over.
int64_t ShopListing::GetNextResetUnixTime(int64_t resetUnixTime, Limit limit) {
  if (limit == Limit::Day) return resetUnixTime + DAY;
  if (limit == Limit::Week) return resetUnixTime + WEEK;
  if (limit != Limit::Month) return 0;
  const DateTime first = Date::UnixTimeToDateTime(resetUnixTime);
  return UnixTimeOf(first.month() == 12 ? DateTime(first.year() + 1, 1, 1, first.hour())
                                        : DateTime(first.year(), first.month() + 1, 1, first.hour()));
}

bool ShopListing::CheckArrivalCondition(const ShopItemInfo& info) {
  const auto holds = [](const ShopItemInfo::ArrivalCondition& condition) {
    const int32_t ID = condition.param[0];
    // The same parameter is a difficulty for stages and areas but a number of purchases for
    // ItemPurchase, so level has a meaning only in the first two cases.
    const auto level = Define::DifficultyLevel(condition.param[1]);
    switch (condition.type) {
      case ArrivalCondition::StageClear: return IsCleared(ID, level);
      case ArrivalCondition::AreaClear: {
        const AreaInfo* area = Data::GetAreaInfo(ID);
        const RecordList<StageInfo>* stages =
            area != nullptr && Work().serverSaveData->areaDictionary.Contains(ID) ? area->GetStageInfoList(level) : nullptr;
        if (stages == nullptr) return false;
        // The area counts as cleared through its first stage with clearFlag, at the difficulty
        // asked for; an area without such a stage is not cleared.
        const auto last = std::ranges::find_if(*stages, &StageInfo::clearFlag);
        return last != stages->end() && IsCleared((*last)->ID, level);
      }
      case ArrivalCondition::ItemPurchase: {
        const ShopEntity* bought = FindEntity(ID);
        return bought != nullptr && bought->total >= condition.param[1];
      }
      case ArrivalCondition::CharacterPossessed: return Work().serverSaveData->GetCharacterEntity(ID) != nullptr;
      default: return false;
    }
  };
  const bool always =
      std::ranges::all_of(info.arrivalConditions, [](const auto& condition) { return condition.type == ArrivalCondition::None; });
  // One fulfilled condition is enough. Empty entries do not fulfil anything beside a real one:
  // None together with an uncleared stage keeps the item away.
  return always || std::ranges::any_of(info.arrivalConditions, holds);
}

// Create does not ask this, so an item can stand in the list while its purchase condition is still
// unmet.
bool ShopListing::ShopItem::IsPurchasesConditionAchieved() const {
  const auto& params = info->purchaseConditionParams;
  switch (info->purchaseConditionType) {
    case Define::PurchaseCondition::None: return true;
    case Define::PurchaseCondition::ItemPurchase: {
      const ShopEntity* bought = FindEntity(params[0]);
      return bought != nullptr && bought->total >= params[1];
    }
    case Define::PurchaseCondition::BossWonCount: {
      // The wins are those of the ranking event that the shop belongs to, not of one named by the
      // item.
      const auto* ranking = Work().serverSaveData->rankingDictionary.Find(shopInfo->eventID);
      return ranking != nullptr && (*ranking)->bossWonCount >= params[0];
    }
    default: return false;
  }
}

// The result points into priceList and is good only until that list changes.
const ShopListing::Price* ShopListing::ShopItem::FindPrice(Define::MoneyType moneyType) const {
  const auto found = std::ranges::find(priceList, moneyType, &Price::moneyType);
  return found != priceList.end() ? &*found : nullptr;
}

const ShopListing::Price& ShopListing::ShopItem::GetPrice() const {
  const Price* price = FindPrice(info->moneyType);
  // Falls back to the first price, so priceList must not be empty; Create puts one in.
  return price != nullptr ? *price : priceList.front();
}

int32_t ShopListing::ShopItem::PriceIn(Define::MoneyType moneyType) const {
  const Price* price = FindPrice(moneyType);
  return price != nullptr ? price->price : -1;
}

void ShopListing::ShopItem::ConsumeStock(int32_t num) {
  // A negative stock means no limit and has to stay as it is; a limited one stops at 0.
  if (stock >= 0) stock = std::max(stock - num, 0);
  if (totalStock >= 0) totalStock = std::max(totalStock - num, 0);
  ++numPurchases;
  ++numTotalPurchases;
}

void ShopListing::ShopItem::UpdateStock() {
  stock = info->purchaseLimitType != Limit::None ? std::max(info->limitCount - numPurchases, 0) : -1;
  if (info->limitTotalCount == -1) return;
  totalStock = std::max(info->limitTotalCount - numTotalPurchases, 0);
  // The tighter limit wins: 3 left in the period and 1 left overall give a stock of 1. The -1 of
  // an item without a period limit has to be replaced first, since std::min would pick it and make
  // the item unlimited.
  stock = stock == -1 ? totalStock : std::min(stock, totalStock);
}

void ShopListing::ShopItem::SetStorePurchases(int32_t total, const std::vector<int64_t>& paymentDates, int64_t unixTime) {
  // Without a period both counts are the total; with one, only payments from its start onwards
  // count towards numPurchases.
  numTotalPurchases = numPurchases = total;
  // The dates reach back two months, which is enough for any period.
  if (const int64_t reset =
          GetResetUnixTime(info->purchaseLimitType, info->purchaseLimitTypeParam, info->limitResetTime, unixTime);
      reset != 0)
    numPurchases = static_cast<int32_t>(std::ranges::count_if(paymentDates, [reset](int64_t date) { return date >= reset; }));
}

// The listing

ShopListing ShopListing::Create(const ShopInfo& shopInfo, int64_t unixTime) {
  ShopListing listing;
  // A shop of type Other offers every category, whatever its own record lists.
  if (shopInfo.type == Define::ShopType::Other) {
    for (int32_t category = 0; category < +Define::ShopItemCategory::Num; ++category)
      listing.shopItemCategoryList.push_back({{.category = Define::ShopItemCategory(category)}, {}});
  } else {
    for (const ShopInfo::Category& category : shopInfo.categories)
      if (category.category != Define::ShopItemCategory::None) listing.shopItemCategoryList.push_back({category, {}});
  }
  auto& records = Work().serverSaveData->shopDictionary;
  const RecordList<ShopItemInfo>* sheet = Data::GetShopItemInfoList(shopInfo.ID);
  for (const ShopItemInfo* info : sheet != nullptr ? *sheet : RecordList<ShopItemInfo>()) {
    const auto category =
        std::ranges::find(listing.shopItemCategoryList, info->category, [](const Category& each) { return each.info.category; });
    if (category == listing.shopItemCategoryList.end() || !IsSold(*info, unixTime)) continue;

    const auto item = std::make_shared<ShopItem>();
    item->shopInfo = &shopInfo;
    item->info = info;
    if (!records.Contains(info->ID)) {
      const auto entity = std::make_shared<ShopEntity>(info->ID);
      // Items without conditions count as introduced from the start, so only those that the player
      // had to unlock are announced as new.
      entity->firstIntroduced = std::ranges::all_of(
          info->arrivalConditions, [](const auto& condition) { return condition.type == ArrivalCondition::None; });
      records.Add(info->ID, entity);
    }
    ShopEntity& entity = *(item->entity = records[info->ID]);
    if (!entity.firstIntroduced) listing.newShopItemInfoList.push_back(info);
    const int64_t reset = GetResetUnixTime(info->purchaseLimitType, info->purchaseLimitTypeParam, info->limitResetTime, unixTime);
    // A different start means that another period is running, so the count for the period begins
    // again; the total is kept. Without a limit the start is always 0, so once that is stored
    // nothing is reset.
    if (entity.lastResetDate != reset) {
      entity.lastResetDate = reset;
      entity.num = 0;
    }
    item->numPurchases = entity.num;
    item->numTotalPurchases = entity.total;
    item->nextResetDate = GetNextResetUnixTime(reset, info->purchaseLimitType);
    item->closeDate = CloseDateOf(*info, unixTime);
    item->priceList = {{info->moneyType, info->price}};
    category->shopItemList.push_back(item);
  }
  return listing;
}

// Counts without creating records, so asking does not make an item known. A regular offer that a
// running sale replaces is left out; when both are new, only the sale adds to the number.
int32_t ShopListing::CountNew(const ShopInfo& shopInfo, int64_t unixTime) {
  const RecordList<ShopItemInfo>* sheet = Data::GetShopItemInfoList(shopInfo.ID);
  if (sheet == nullptr) return 0;
  return static_cast<int32_t>(std::ranges::count_if(*sheet, [&](const ShopItemInfo* info) {
    const ShopEntity* known = FindEntity(info->ID);
    if (known != nullptr && !known->brandNew) return false;
    const bool listed =
        std::ranges::find(shopInfo.categories, info->category, &ShopInfo::Category::category) != shopInfo.categories.end();
    return listed && IsSold(*info, unixTime) && std::ranges::none_of(*sheet, [&](const ShopItemInfo* sale) {
      return sale->saleTargetID == info->ID && !sale->saleTargetEnabled && IsSold(*sale, unixTime);
    });
  }));
}

void ShopListing::Finish() {
  // Not before there is a list to be seen: without a connection nobody would ever hear of them.
  for (const Category& category : shopItemCategoryList)
    for (const auto& item : category.shopItemList)
      if (item->entity != nullptr) item->entity->firstIntroduced = true;
  // A sale takes the place of the regular offer.
  std::vector<std::shared_ptr<ShopItem>> removed;
  // Offers to drop are only collected here and erased further down, since erasing now would upset
  // the loops and hide targets from Find.
  for (const Category& category : shopItemCategoryList)
    for (const auto& item : category.shopItemList) {
      if (item->info->saleTargetID == -1) continue;
      const auto target = Find(item->info->saleTargetID);
      // A sale cannot stand without its regular offer or with a different number of prices, so the
      // sale itself is dropped.
      if (target == nullptr || target->priceList.size() != item->priceList.size()) {
        removed.push_back(item);
        continue;
      }
      for (Price& price : item->priceList)
        if (const Price* before = target->FindPrice(price.moneyType)) price.preSalePrice = before->price;
      // The regular offer gives way only when it shares the category of the sale; with
      // saleTargetEnabled both stay.
      if (!item->info->saleTargetEnabled && std::ranges::find(category.shopItemList, target) != category.shopItemList.end())
        removed.push_back(target);
    }
  for (Category& category : shopItemCategoryList) {
    std::erase_if(category.shopItemList, [&](const auto& item) { return std::ranges::find(removed, item) != removed.end(); });
    for (const auto& item : category.shopItemList) item->UpdateStock();
    // The sort is stable, so items with equal numbers keep the order of the sheet.
    std::ranges::stable_sort(category.shopItemList, {}, [this](const auto& item) -> int64_t {
      const bool books = item->shopInfo->ID == Define::SHOP_ID_HIHOUDO && shopItemCategoryList.size() > 1;
      return books ? BookOrder(*item) : item->info->sortNumber;
    });
  }
  // Has to follow the erasing, so that dropped offers are no longer found and leave the news too.
  // The loop below runs over a copy because it erases from the list itself.
  std::erase_if(newShopItemInfoList, [this](const ShopItemInfo* info) { return Find(info->ID) == nullptr; });
  // Whoever hears of the sale need not hear of the regular offer.
  for (const ShopItemInfo* sale : std::vector(newShopItemInfoList))
    if (sale->saleTargetID != -1)
      std::erase_if(newShopItemInfoList, [sale](const ShopItemInfo* info) { return info->ID == sale->saleTargetID; });
}

// Looks through all categories; offers that Finish has dropped are no longer found.
std::shared_ptr<ShopListing::ShopItem> ShopListing::Find(int32_t shopItemID) const {
  for (const Category& category : shopItemCategoryList)
    for (const auto& item : category.shopItemList)
      if (item->info->ID == shopItemID) return item;
  return nullptr;
}

std::shared_ptr<ShopListing::ShopItem> ShopListing::FirstOf(Define::ShopItemCategory category) const {
  const auto found = std::ranges::find(shopItemCategoryList, category, [](const Category& each) { return each.info.category; });
  // An absent category and an empty one both give null. The first item is the one with the lowest
  // sort number only after Finish.
  return found == shopItemCategoryList.end() || found->shopItemList.empty() ? nullptr : found->shopItemList.front();
}

int64_t ShopListing::GetAvailableMoney(Define::PurchaseAgeType purchaseAgeType) const {
  using enum Define::PurchaseAgeType;
  // -1 means no limit, unlike 0, which means that nothing more may be spent.
  if (purchaseAgeType != Under16 && purchaseAgeType != Under20) return -1;
  // Under16 with 4,200 already paid leaves 800; with 6,000 paid the result is 0 and not a negative
  // number, which could be mistaken for no limit.
  return std::max<int64_t>((purchaseAgeType == Under16 ? 5'000 : 20'000) - paidMoney, 0);
}

bool ShopListing::empty() const {
  // Categories stay in the list when their items are gone, so the items have to be looked at; a
  // listing without categories is empty as well.
  return std::ranges::all_of(shopItemCategoryList, [](const Category& category) { return category.shopItemList.empty(); });
}

}  // namespace Orvane
