/*
 * Lists what a shop sells and carries out purchases, both as chains of calls in which one reply
 * starts the next. A listing runs from the save data through coin products, store products,
 * purchase counts and payment histories to a filter that drops what no seller confirmed. A
 * purchase fetches the time, runs its checks, changes the save data in memory and uploads it in
 * one transaction, which for coins also names the product to be paid. The later classes keep that
 * order and replace only the hooks for an extra obstacle, for the hand-over and for what follows
 * the save.
 */
#include "backend/requests/ShopRequests.h"

#include "analytics/HadoopLog.h"
#include "backend/data/Reply.h"
#include "backend/requests/BoostQuestion.h"
#include "backend/requests/CommonRequests.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/ReplyCache.h"
#include "backend/sdk/Services.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "masterdata/Home.h"
#include "masterdata/Items.h"
#include "masterdata/Shops.h"
#include "masterdata/Stages.h"
#include "player/FriendEntities.h"
#include "player/ItemEntities.h"
#include "player/Mail.h"
#include "player/Ranking.h"
#include "player/RankingEntities.h"
#include "player/RewardHoldings.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "player/records/RecordManager.h"
#include "rules/EasierMatch.h"
#include "rules/LeagueProgress.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using namespace KvSystem;
using Define::MoneyType;
using engine::Json;
using Id = TalliskErrorId;

namespace {
// Must differ from the numbers 3, 4, 9 and 10 of ShopItemPurchase, because its table holds the row
// for this one as well.
constexpr int32_t FRIEND_LIMIT_REACHED = 11;

}  // namespace

// What is sold

ErrorInfo::Table ShopItemGet::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    ErrorInfo row{.apiType = ApiType::ShopItemGet, .errorType = ErrorType::Return, .dialogType = DialogType::YesNo};
    // The common rows are made while the row still says YesNo. The rows added below are copies
    // taken after the change to OK.
    std::vector<ErrorInfo> rows = RoadErrors(row);
    row.dialogType = DialogType::OK;
    row.textID = "NETWORK_ERROR_PERMANENT_NONE";
    // The row serves as a template: each push_back copies it, so only the fields that differ are
    // set again.
    for (const Id id : {Id::STORE_SERVER_ERROR, Id::CURRENCY_ID_NOT_FOUND, Id::MASTER_GROUP_NOT_FOUND}) {
      row.code = id;
      rows.push_back(row);
    }
    row.code = ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_CLOSED);
    row.textID = "NETWORK_ERROR_SHOP_CLOSED";
    rows.push_back(row);
    return rows;
  }();
  return ROWS;
}

// Products are kept by shop, so only the entry of this shop goes. Counts and histories are dropped
// whole, since neither call names a shop.
void ShopItemGet::ClearCache(int32_t shopID) {
  ReplyCache::Current().Clear("TalliskPaymentGetProducts", shopID);
  for (const std::string_view entry : {"TalliskPlatformPaymentGetPurchaseCount", "TalliskPlatformPaymentGetPaymentHistories"})
    ReplyCache::Current().Clear(entry);
}

// Counts in months since year 0, so that going back crosses the turn of the year. January 2024 and
// one month ago: 2024 * 12 + 1 - 1 - 1 = 24287, which divides into year 2023 and remainder 11,
// that is December.
KvSystem::TalliskCall ShopItemGet::PaymentHistories(int64_t unixTime, int32_t monthsAgo) {
  const auto today = Date::UnixTimeToDateTime(unixTime);
  const int32_t month = today.year() * 12 + today.month() - 1 - monthsAgo;
  return TalliskPlatformPayment::GetPaymentHistories(month / 12, month % 12 + 1);
}

void ShopItemGet::OnStartConnect() {
  const ShopInfo* shop = Data::GetShopInfo(f_shopID);
  if (shop == nullptr || !shop->CanUse(0)) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_CLOSED));
  if (Data::GetShopItemInfoList(f_shopID) != nullptr) return CreateShopItemList();
  const engine::Ref<ServerConnector> self(this);
  Data::LoadGroupOfShopItem(std::span(&f_shopID, 1), [this, self] {
    // Loading can outlast the request, which may have been cancelled by now; then no listing is
    // made.
    if (self && !IsCanceled()) CreateShopItemList();
  });
}

void ShopItemGet::CreateShopItemList() {
  // Creating the listing may add entries to this dictionary. The size from before is what shows
  // afterwards that something was added.
  const size_t known = Work().serverSaveData->shopDictionary.size();
  response = ShopListing::Create(*Data::GetShopInfo(f_shopID), startConnectTime);
  // The kept answers may be older than what has arrived.
  if (Work().serverSaveData->shopDictionary.size() != known) OnCacheClear();
  // With nothing listed there is nothing to price, so no products are asked for.
  if (response.empty()) return Finish();
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) {
    // Both must start empty. A price left over from an earlier run would spoil the exact number of
    // prices that ExcludeUnnecessaryShopItem demands.
    f_products.clear();
    f_storeItemIDs.clear();
    // If the shop takes either kind of coin, both are asked for, charged coins first: a thing for
    // free coins needs both prices to stay in the list.
    Sells({MoneyType::FreeGameMoney, MoneyType::ChargedGameMoney}) ? GetProducts(MoneyType::ChargedGameMoney, 1)
                                                                   : GetStoreProducts("");
  });
}

// Looks at the listing before the filter has run. It saves whole rounds of calls: no coin item
// means no coin products, no item for real money means no store products, counts or histories.
bool ShopItemGet::Sells(std::initializer_list<MoneyType> moneyTypes) const {
  return std::ranges::any_of(response.shopItemCategoryList, [&](const auto& category) {
    return std::ranges::any_of(category.shopItemList, [&](const auto& item) {
      return std::ranges::find(moneyTypes, item->info->moneyType) != moneyTypes.end();
    });
  });
}

// Fetches one page for one currency; pages start at 1. The currency travels along in the callback,
// because OnProducts needs it for the price and for choosing the next round. A kept answer will
// do, which is why a purchase with coins clears it.
void ShopItemGet::GetProducts(MoneyType moneyType, int32_t page) {
  Call(
      TalliskPayment::GetProducts({.CurrencyId = GameMoneyGet::CurrencyOf(ItemOfMoney(moneyType)), .Label = f_shopID}, page,
                                  PRODUCTS_A_PAGE),
      [this, moneyType](const Json& reply) { OnProducts(moneyType, reply); }, Cache::Used);
}

void ShopItemGet::OnProducts(MoneyType moneyType, const Json& reply) {
  for (const Json& product : reply["products"].Items()) {
    // It is described by the number of what it sells.
    const auto shopItemID = engine::ParseNumber<int32_t>(ReplyText(product["description"]));
    if (!shopItemID) continue;
    // The first sight of a number creates its entry, with productID still -1.
    Product& found = f_products[*shopItemID];
    // The first round to find a thing sets its productID. Something sold for 100 charged and 100
    // free coins keeps the product of the charged round, and the free round only adds a second
    // price.
    if (found.productID == -1) found.productID = ReplyInteger(product["id"], -1);
    found.priceList.push_back({moneyType, ReplyInteger(product["price"])});
  }
  // A next page of 0 ends a currency. Charged coins are then followed by free ones from page 1,
  // and free ones by the device's store.
  if (const int32_t next = ReplyInteger(reply["next_page"]); next != 0) return GetProducts(moneyType, next);
  if (moneyType == MoneyType::ChargedGameMoney) return GetProducts(MoneyType::FreeGameMoney, 1);
  GetStoreProducts("");
}

// The device's store calls its products by the numbers of what they bring.

void ShopItemGet::GetStoreProducts(const std::string& cursor) {
  // Asked again for each page, but the answer stays the same, as the listing does not change in
  // between. Without things for real money the request ends here.
  if (!Sells({MoneyType::RealMoney})) return Finish();
  Call(TalliskPlatformPayment::GetProducts(cursor), [this](const Json& reply) {
    for (const Json& product : reply["platform_products"].Items()) {
      const auto shopItemID = engine::ParseNumber<int32_t>(ReplyText(product["unique_key"]));
      // Whatever already has an entry, from the coin rounds or an earlier page, keeps it. So no
      // price is doubled, and no number stands twice in f_storeItemIDs.
      if (!shopItemID || f_products.contains(*shopItemID)) continue;
      const Json& sku = product["platform_product_sku"];
      Product& found = f_products[*shopItemID];
      found.productID = ReplyInteger(sku["unique_key"], -1);
      found.sku = ReplyText(sku["platform_sku"]);
      // The number loses its fraction, 4.99 becomes 4; the text keeps the price as the store wrote
      // it.
      found.priceList.push_back({.moneyType = MoneyType::RealMoney,
                                 .price = static_cast<int32_t>(product["price"].AsNumber()),
                                 .priceText = ReplyText(product["formatted_price"])});
      f_storeItemIDs.push_back(*shopItemID);
    }
    const std::string next = ReplyText(reply["cursor"]["next_cursor"]);
    // An empty page ends the round too, even when it brings a cursor, so that the calls cannot go
    // on without bringing products.
    next.empty() || reply["platform_products"].Size() == 0 ? GetPurchaseCount(0) : GetStoreProducts(next);
  });
}

// Asks for one thing at a time: each reply starts the call for the next index, and the end of the
// list leads on to the histories. An empty list goes there at once.
void ShopItemGet::GetPurchaseCount(size_t index) {
  if (index >= f_storeItemIDs.size()) return GetPaymentHistories(0);
  const int32_t shopItemID = f_storeItemIDs[index];
  Call(
      TalliskPlatformPayment::GetPurchaseCount(engine::ToText(shopItemID)),
      [this, index, shopItemID](const Json& reply) {
        f_products[shopItemID].numPurchases = ReplyInteger(reply["purchased_info"]["count"]);
        GetPurchaseCount(index + 1);
      },
      [this, index, shopItemID](Failure& failure) {
        // The store has stopped selling it.
        if (failure.info.code != Id::RESOURCE_NOT_FOUND) return SetError(failure);
        // Without its entry the filter will drop the item. The number stays in f_storeItemIDs, so
        // the indexes do not shift and the next one is simply index + 1.
        f_products.erase(shopItemID);
        GetPurchaseCount(index + 1);
      },
      Cache::Renewed);
}

/// Asks for this month and the last: a week may have begun there. What counts for the limit of the young is this month.
void ShopItemGet::GetPaymentHistories(int32_t monthsAgo) {
  // Only the first round resets the sum and sets the month it belongs to. A repeated request thus
  // starts from 0 again, and the second round leaves the result alone.
  if (monthsAgo == 0) {
    const auto today = Date::UnixTimeToDateTime(startConnectTime);
    response.paidMoney = 0;
    response.historyYear = today.year();
    response.historyMonth = today.month();
  }
  Call(PaymentHistories(startConnectTime, monthsAgo), [this, monthsAgo](const Json& reply) {
    for (const Json& payment : reply["payment_histories"].Items()) {
      const auto shopItemID = engine::ParseNumber<int32_t>(ReplyText(payment["platform_product_unique_key"]));
      // Only things with an entry take a date, from either month. Payments for anything else still
      // count in the sum below, which covers the store and not just this shop.
      if (const auto product = f_products.find(shopItemID.value_or(-1)); product != f_products.end())
        product->second.paymentDates.push_back(ReplyNumber(payment["created_at"]).value_or(0));
      if (monthsAgo == 0) response.paidMoney += static_cast<int64_t>(payment["platform_price"].AsNumber());
    }
    // Two rounds, 0 and then 1; the second one ends the request.
    monthsAgo == 0 ? GetPaymentHistories(1) : Finish();
  }, Cache::Renewed);
}

/// Free coins can always be replaced by paid ones, so such things have two prices.
void ShopItemGet::ExcludeUnnecessaryShopItem() {
  for (ShopListing::Category& category : response.shopItemCategoryList)
    std::erase_if(category.shopItemList, [this](const auto& item) {
      // Things paid in other items need no seller on the backend and stay as they are.
      const MoneyType moneyType = item->info->moneyType;
      if (moneyType != MoneyType::RealMoney && moneyType != MoneyType::FreeGameMoney && moneyType != MoneyType::ChargedGameMoney)
        return false;
      const auto product = f_products.find(item->info->ID);
      // The number of prices must match exactly. A thing for free coins found only in the free
      // round has one price and goes; so does a thing for charged coins that was found in both
      // rounds and has two.
      if (product == f_products.end() || product->second.priceList.size() != (moneyType == MoneyType::FreeGameMoney ? 2u : 1u))
        return true;
      // A purchase with coins later names this product in its transaction.
      item->productID = product->second.productID;
      item->priceList = product->second.priceList;
      if (moneyType != MoneyType::RealMoney) return false;
      item->sku = product->second.sku;
      // Only the store's goods take their counts from there.
      item->SetStorePurchases(product->second.numPurchases, product->second.paymentDates, startConnectTime);
      return false;
    });
}

// All ways to success end here. The filter runs first, so that the listing is finished with only
// what remains and with its prices in place.
void ShopItemGet::Finish() {
  ExcludeUnnecessaryShopItem();
  response.Finish();
  SetSuccess();
}

// Buying

ShopItemPurchase::ShopItemPurchase(int32_t shopID, std::shared_ptr<ShopListing::ShopItem> shopItem, int32_t numPurchases,
                                   MoneyType moneyType)
    : ServerConnector("ShopItemPurchase", ApiType::ShopItemPurchase), f_numPurchases(numPurchases),
      f_shopItem(std::move(shopItem)),
      f_moneyType(f_shopItem->FindPrice(moneyType) != nullptr ? moneyType : f_shopItem->priceList.front().moneyType),
      f_moneyID(MoneyIDOf(*f_shopItem->info, f_moneyType)), f_shopID(shopID) {}

// The constructor calls this while the object is still being built, so it works from its arguments
// alone. A kind of money without an item of its own gives -1, and then the goods themselves name
// the item that pays.
int32_t ShopItemPurchase::MoneyIDOf(const ShopItemInfo& info, MoneyType moneyType) {
  const int32_t moneyID = ItemOfMoney(moneyType);
  return moneyID != -1 ? moneyID : info.moneyID;
}

ErrorInfo::Table ShopItemPurchase::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    // The derived purchases run under the same ApiType, so their errors have rows here as well.
    std::vector<ErrorInfo> rows = RoadErrors({.apiType = ApiType::ShopItemPurchase});
    const auto add = [&](ErrorCode code, ErrorType errorType, std::string_view text) {
      rows.push_back({.apiType = ApiType::ShopItemPurchase, .code = code, .errorType = errorType, .textID = text});
    };
    // The goods were given before the payment was refused: only a restart takes them back.
    add(Id::RESOURCE_NOT_FOUND, ErrorType::Restart, "NETWORK_ERROR_SHOP_ITEM_NO_EXIST");
    // Changes the row just added, so it has to follow directly.
    rows.back().restart = true;
    add(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_RANKING_MONEY), ErrorType::None, "NETWORK_ERROR_SHORTAGE_RANKING_MONEY");
    add(ErrorCode::Custom(CUSTOM_ERROR_ID_PURCHASE_CONDITION), ErrorType::None, "NETWORK_ERROR_SHOP_PURCHASE_CONDITION");
    add(ErrorCode::Custom(CUSTOM_ERROR_ID_RESET_DATE_OVER), ErrorType::Update, "NETWORK_ERROR_SHOP_RESET_DATE_OVER");
    add(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_CLOSED), ErrorType::Return, "NETWORK_ERROR_SHOP_CLOSED");
    add(ErrorCode::Custom(FRIEND_LIMIT_REACHED), ErrorType::None, "NETWORK_ERROR_SHOP_FRIEMD_LIMIT_EXCEEDED");
    // The handling number given here is the one OnInterruptHandling waits for.
    BoostQuestion::AddRows(rows, ApiType::ShopItemPurchase, HANDRING_NO_CONFIRMED_BOOST_ITEM);
    return rows;
  }();
  return ROWS;
}

// Multiplies in 64 bits: 30000 times 100000 is 3000000000, too much for an int32_t. Without a
// price in the chosen money the result is 0.
int64_t ShopItemPurchase::price() const {
  const ShopListing::Price* price = f_shopItem->FindPrice(f_moneyType);
  return price != nullptr ? static_cast<int64_t>(price->price) * f_numPurchases : 0;
}

void ShopItemPurchase::OnStartConnect() {
  StartChild<ServerDateTimeGet>([this](ServerDateTimeGet&) {
    if (IsRevisionUpdateExist() || IsDateChanged()) return;
    // The checks and the hooks below read this time, so it is set anew once the server's clock has
    // arrived.
    startConnectTime = Work().GetUnixTime();
    if (Check()) Purchase();
  });
}

// The first reason found is the one reported. This runs a second time after the boost question, so
// it must change nothing but the error. The question comes last: nobody is asked to confirm what
// could not be bought anyway.
bool ShopItemPurchase::Check() {
  const auto refuse = [this](ErrorCode code) { return SetError(code), false; };
  const ShopInfo* shop = Data::GetShopInfo(f_shopID);
  if (f_numPurchases < 1) return refuse(Id::ILLEGAL_ARGUMENT);
  if (shop == nullptr || !shop->CanUse(0)) return refuse(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_CLOSED));
  // A stock of -1 means no limit. With 2 left, buying 2 passes and buying 3 is refused.
  if (f_shopItem->stock != -1 && f_shopItem->stock < f_numPurchases)
    return refuse(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_SHORTAGE_STOCK));
  if (!f_shopItem->info->CanUse(startConnectTime)) return refuse(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_EXPIRED));
  if (f_shopItem->IsUpdateResetDate(startConnectTime)) return refuse(ErrorCode::Custom(CUSTOM_ERROR_ID_RESET_DATE_OVER));
  if (!f_shopItem->IsPurchasesConditionAchieved()) return refuse(ErrorCode::Custom(CUSTOM_ERROR_ID_PURCHASE_CONDITION));
  // The derived classes add their own reason here, before the money is looked at.
  if (const ErrorCode obstacle = FindObstacle(); obstacle.kind != ErrorCode::Kind::None) return refuse(obstacle);
  if (!CheckMoney()) return false;
  // Only the first of the goods is looked at, so the list must hold at least one.
  if (const auto question = BoostQuestion::Find(f_shopItem->info->items.front().ID, startConnectTime);
      question && !f_boostItemUseEnabled)
    return refuse(*question);
  return true;
}

void ShopItemPurchase::OnInterruptHandling(int32_t handlingNo) {
  if (handlingNo != HANDRING_NO_CONFIRMED_BOOST_ITEM) return;
  // The answer silences only the question. All other checks run again, as the player's data may
  // have changed while the dialog was open.
  f_boostItemUseEnabled = true;
  if (Check()) Purchase();
}

// Three pieces at 120 need 360, so 300 in hand are refused. A money ID of 0 or less counts as a
// shortage even when the price is 0.
bool ShopItemPurchase::CheckMoney() {
  if (f_moneyID > 0 && Reward::GetNumPossessions(f_moneyID) >= price()) return true;
  // The return type is written out because the numbers come from different enums, which a lambda
  // could not bring to one type by itself.
  const auto errorID = [this]() -> int32_t {
    // The same shortage has a different number in certain shops: points in the first of these,
    // coins in the second.
    const bool main = f_shopID == Define::SHOP_ID_VELQUINMART, paid = f_shopID == Define::SHOP_ID_REAL_MONEY;
    switch (f_moneyType) {
      case MoneyType::Point: return main ? CUSTOM_ERROR_ID_SHORTAGE_POINT_IN_SHOP : CUSTOM_ERROR_ID_SHORTAGE_POINT;
      case MoneyType::FreeGameMoney:
        return paid ? CUSTOM_ERROR_ID_SHORTAGE_FREE_GAME_MONEY_IN_SHOP : CUSTOM_ERROR_ID_SHORTAGE_FREE_GAME_MONEY;
      case MoneyType::ChargedGameMoney:
        return paid ? CUSTOM_ERROR_ID_SHORTAGE_CHARGED_GAME_MONEY_IN_SHOP : CUSTOM_ERROR_ID_SHORTAGE_CHARGED_GAME_MONEY;
      case MoneyType::EventMoney: return CUSTOM_ERROR_ID_SHORTAGE_RANKING_MONEY;
      default: return CUSTOM_ERROR_ID_SHORTAGE_ITEM;
    }
  };
  SetError(ErrorCode::Custom(errorID()));
  return false;
}

// All goods are tried against one RewardRoom, so they are judged together and not each against the
// full space. One that does not fit is enough for false. Nothing is handed over here.
bool ShopItemPurchase::HasRoom() const {
  RewardRoom room;
  return std::ranges::all_of(f_shopItem->info->items, [&](const auto& item) {
    return item.ID <= 0 || room.Take(item.ID, static_cast<int64_t>(item.num) * f_numPurchases);
  });
}

// The pairs lie flat in one list: 5 of item 12 and none of item 40 give 12, 5, 40, 0. It reads the
// present state, so the moment of the call decides what is counted.
Json ShopItemPurchase::CountPossessions(const ShopItemInfo& info) {
  Json counts = Json::List();
  for (const auto& item : info.items) {
    if (item.ID <= 0) continue;
    counts.Append(item.ID);
    counts.Append(Reward::GetNumPossessions(item.ID));
  }
  return counts;
}

// Expects Check to have passed just before. Counts are taken first, then comes the payment, and
// only after it the entries and the goods; the one refusal in here stands before any of these.
void ShopItemPurchase::Purchase() {
  ServerSaveData& player = *Work().serverSaveData;
  // Check has shown that the price is covered, so it fits into the smaller type: 500 less 3 times
  // 120 leaves 140. The result is calculated, because coins are not yet taken when the log is
  // written.
  const int32_t numBeforeMonies = Reward::GetNumPossessions(f_moneyID),
                numAfterMonies = numBeforeMonies - static_cast<int32_t>(price());
  const Json numBeforePossessions = CountPossessions(*f_shopItem->info);
  // Whoever does not pay gets nothing.
  if (!IsPaidInCoins() && price() != 0 && !Reward::Consume(Reward::Route::Shop, f_moneyID, static_cast<int32_t>(price()))) {
    SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_ITEM));
    return;
  }
  ShopEntity& entity = *f_shopItem->entity;
  entity.num += f_numPurchases;
  entity.total += f_numPurchases;
  player.shopLog->ID = f_shopItem->info->ID;
  player.shopLog->num = f_numPurchases;
  player.shopLog->AddDifference(Entity::SavePriority::High, 1);  // the same again is a purchase, too

  // Has to lie between the two calls of CountPossessions, so that the log shows the goods before
  // and after.
  OnPurchaseIngameCurrency();
  RecordManager::RecordPurchase(f_shopID, *f_shopItem->info, f_numPurchases);
  // Coins do not pass through Reward::Consume here, so their use is logged separately.
  if (IsPaidInCoins())
    HadoopLog::AddGameMoneyConsume(f_moneyType, static_cast<int32_t>(price()), numAfterMonies, f_shopItem->info->ID,
                                   f_numPurchases, Reward::Route::Shop);
  HadoopLog::Add(HadoopLogType::ShopItemPurchase, {f_shopID, f_shopItem->info->ID, f_numPurchases, f_moneyID, numBeforeMonies,
                                                   numAfterMonies, numBeforePossessions, CountPossessions(*f_shopItem->info)});
  // Coins are the backend's to take, in the same step.
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { OnPurchased(); },
                               IsPaidInCoins() ? StorableDaoTransaction::Purchase(f_shopItem->productID, f_numPurchases,
                                                                                  GameMoneyGet::CurrencyOf(f_moneyID))
                                               : StorableDaoTransaction::Action());
}

void ShopItemPurchase::OnPurchaseIngameCurrency() {
  // Asked once, before anything is added, since each item handed over would change the answer.
  // Either all goods go to the bags or all go by mail.
  mailSent = !HasRoom();
  std::vector<AfterAcquisitionInfo::Entry> goods;
  for (const auto& item : f_shopItem->info->items) {
    if (item.ID <= 0) continue;
    // Three purchases of a pack of 5 bring 15.
    const int32_t num = item.num * f_numPurchases;
    if (mailSent) Mail::CreateExceededShopItem(item.ID, num, f_shopID, f_shopItem->info->ID);
    else goods.push_back({item.ID, num});
  }
  // When the goods went by mail the list is empty, and nothing is added a second time.
  afterAcquisitionInfo.SetInfoAndRewardAdd(Reward::Route::Shop, goods);
}

// Runs only once the save has gone through, so the listing keeps its stock if the upload fails.
void ShopItemPurchase::OnPurchased() {
  if (IsPaidInCoins()) OnCacheClear();
  f_shopItem->ConsumeStock(f_numPurchases);
  const auto& known = Work().serverSaveData->shopDictionary;
  // Looks for goods that have a condition, meet it and are not yet known to the player, perhaps
  // through this very purchase. Only the flag is set; the dictionary is left alone. The goods of
  // this shop must be loaded, as the list is used without a check.
  arrived = std::ranges::any_of(*Data::GetShopItemInfoList(f_shopID), [&](const ShopItemInfo* info) {
    return info->arrivalConditions.front().type != Define::ArrivalCondition::None && ShopListing::CheckArrivalCondition(*info) &&
           !known.Contains(info->ID);
  });
  // The request is not over yet: the hook decides when it succeeds.
  OnSold();
}

// For the story

OpponentWeakening::OpponentWeakening(std::shared_ptr<ShopListing::ShopItem> shopItem, MoneyType moneyType, const StageInfo& stage)
    : ShopItemPurchase(Define::SHOP_ID_OTHER, std::move(shopItem), 1, moneyType), f_stage(stage) {}

// Takes the place of the usual hand-over, so the goods of the shop item are not added and mailSent
// stays false. The stage is held by reference and must outlive the request.
void OpponentWeakening::OnPurchaseIngameCurrency() { EasierMatch::Wait(f_stage); }

// For the training ground

TrainingGroundChallengeAdd::TrainingGroundChallengeAdd(std::shared_ptr<ShopListing::ShopItem> shopItem, MoneyType moneyType,
                                                       int32_t areaID, int32_t numPurchases)
    : ShopItemPurchase(Define::SHOP_ID_OTHER, std::move(shopItem), numPurchases, moneyType), f_areaID(areaID) {}

// Gives one of the area's stamina item for each purchase, so 3 purchases add 3, whatever number
// the shop item itself names.
void TrainingGroundChallengeAdd::OnPurchaseIngameCurrency() {
  if (const AreaInfo* area = Data::GetAreaInfo(f_areaID))
    Reward::Add(Reward::Route::TrainingGroundChallengeAdd, area->staminaItemID, f_numPurchases);
}

TrainingGroundStageUnlock::TrainingGroundStageUnlock(std::shared_ptr<ShopListing::ShopItem> shopItem, MoneyType moneyType,
                                                     int32_t unlockStageID)
    : ShopItemPurchase(Define::SHOP_ID_OTHER, std::move(shopItem), 1, moneyType), f_unlockStageID(unlockStageID) {}

void TrainingGroundStageUnlock::OnPurchaseIngameCurrency() {
  ServerSaveData& player = *Work().serverSaveData;
  // Opens the stage on all its levels at once.
  for (const auto& [level, stage] : player.stageDictionary[f_unlockStageID]) stage->unlockDate = Work().GetUnixTime();
  // Level 1 serves only to find the area, which in turn leads to the ground's entry by its stamina
  // item. If a link is missing, only the dates above are set.
  const StageInfo* stage = Data::GetStageInfo(f_unlockStageID, Define::DifficultyLevel::Lv1);
  const AreaInfo* area = stage == nullptr ? nullptr : Data::GetAreaInfo(stage->areaID);
  if (const auto* ground = area == nullptr ? nullptr : player.trainingGroundDictionary.Find(area->staminaItemID)) {
    auto& slots = (*ground)->unlockStageIDs;
    // Stops at the first free slot, which holds 0, or at the one that has this stage already. With
    // 7, 9, 0 stage 9 stays in the second slot and stage 4 goes into the third.
    int32_t slot = 0;
    while (slot < TrainingGroundEntity::UNLOCK_STAGE_ID_MAX && slots[slot] != 0 && slots[slot] != f_unlockStageID) ++slot;
    // When all slots hold other stages, none is overwritten.
    if (slot < TrainingGroundEntity::UNLOCK_STAGE_ID_MAX) slots[slot] = f_unlockStageID;
  }
}

// For the map

MapStageUnlock::MapStageUnlock(std::shared_ptr<ShopListing::ShopItem> shopItem, int32_t cost, MoneyType moneyType,
                               std::shared_ptr<StageEntity> stage)
    : ShopItemPurchase(Define::SHOP_ID_OTHER, std::move(shopItem), cost, moneyType), f_stage(std::move(stage)) {}

// The cost went to the base class as the number of purchases: a cost of 50 at 1 coin each makes a
// price of 50 and counts as 50 purchases. The way still opens just once.
void MapStageUnlock::OnPurchaseIngameCurrency() { f_stage->unlockDate = Work().GetUnixTime(); }

// For friends

FriendLimitRelease::FriendLimitRelease(std::shared_ptr<ShopListing::ShopItem> shopItem, MoneyType moneyType)
    : ShopItemPurchase(Define::SHOP_ID_OTHER, std::move(shopItem), 1, moneyType) {}

// Asked during Check, so a player at the limit is refused before anything is paid.
ErrorCode FriendLimitRelease::FindObstacle() const {
  const bool possible = Work().serverSaveData->friend_->CanFriendMaxLimitReleaseByPurchase(f_shopItem->numTotalPurchases);
  return possible ? ErrorCode() : ErrorCode::Custom(FRIEND_LIMIT_REACHED);
}

void FriendLimitRelease::OnPurchaseIngameCurrency() {
  const auto& friends = Work().serverSaveData->friend_;
  friends->limitLevel += 1;
  // Saved together with the payment. Should the game stop before OnSold is through, the stored
  // flag still says that the backend has to be told.
  friends->update = true;
}

/// The backend counts friends by itself. Should this fail, the next start of the game makes up for it.
void FriendLimitRelease::OnSold() {
  const auto& friends = Work().serverSaveData->friend_;
  const FriendLimitInfo* limit = Data::GetFriendLimitInfo(friends->limitLevel);
  // Without a row for the new level there is no number to send. The purchase still succeeds, and
  // the flag stays set.
  if (limit == nullptr) return SetSuccess();
  // Cleared before the second save, so that the same upload carries both the cleared flag and the
  // new limit. If it fails, the flag from the first save remains.
  friends->update = false;
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); }, StorableDaoTransaction::FriendsLimit(limit->num));
}

RankingBossCall::RankingBossCall(std::shared_ptr<ShopListing::ShopItem> shopItem, int32_t rankingID,
                                 const StageInfo& rankingBossStageInfo, MoneyType moneyType)
    : ShopItemPurchase(Define::SHOP_ID_OTHER, std::move(shopItem), 1, moneyType), f_rankingID(rankingID),
      f_rankingBossStageInfo(rankingBossStageInfo) {}

/// The season may end while the player thinks about it.
ErrorCode RankingBossCall::FindObstacle() const {
  const auto ranking = Ranking::Find(f_rankingID);
  // The last condition also guards the hand-over, which uses the player's entry for this ranking
  // without looking again.
  const bool open = ranking != nullptr && ranking->IsOpening(startConnectTime) &&
                    Work().serverSaveData->rankingDictionary.Contains(f_rankingID);
  return open ? ErrorCode() : ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_EXPIRED);
}

void RankingBossCall::OnPurchaseIngameCurrency() {
  // Works with the same startConnectTime as FindObstacle, so the season judged open there is the
  // one the battle is entered in.
  auto& rankings = Work().serverSaveData->rankingDictionary;
  LeagueProgress::OccurreBossBattle(*rankings[f_rankingID], LeagueProgress::BossCall::Bought, f_rankingBossStageInfo,
                                    startConnectTime);
}

GiftExpressChange::GiftExpressChange(std::shared_ptr<ShopListing::ShopItem> shopItem, int32_t giftIndex, MoneyType moneyType)
    : ShopItemPurchase(Define::SHOP_ID_OTHER, std::move(shopItem), 1, moneyType), f_giftIndex(giftIndex) {}

void GiftExpressChange::OnPurchaseIngameCurrency() {
  const auto& club = Work().serverSaveData->club;
  // The index is used as it is, so the caller must give one that exists.
  ClubEntity::Gift& hurried = club->gifts[static_cast<size_t>(f_giftIndex)];
  const auto isOnItsWay = [&](const ClubEntity::Gift& gift) {
    // Counts the other parcels still under way; empty places and those already arrived are left
    // out. At time 1000, with others due at 900 and 1500 and this one at 2000, the log gets 1
    // parcel and 1000 seconds left.
    return &gift != &hurried && gift.ID() != -1 && gift.GetArrivalTime() > startConnectTime;
  };
  Json items = Json::List();
  if (hurried.clubGiftInfo() != nullptr) {
    for (const ClubGiftInfo::Item& item : hurried.clubGiftInfo()->items) {
      if (item.ID < 1) continue;
      items.Append(item.ID);
      items.Append(item.num);
    }
  }
  HadoopLog::Add(HadoopLogType::FanPresentExpressed,
                 {static_cast<int32_t>(std::ranges::count_if(club->gifts, isOnItsWay)),
                  std::max<int64_t>(hurried.GetArrivalTime() - startConnectTime, 0),
                  HadoopLog::List(std::array<int64_t, 2>{f_moneyID, price()}), std::move(items)});
  // Set after the log, which needs the waiting time as it was before the parcel was hurried.
  hurried.expressed = true;
}

}  // namespace Orvane::Network::Connector
