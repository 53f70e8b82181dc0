/*
 * Buys packs for real money, recovers payments that never arrived and picks the shop icon for
 * home. A purchase takes the server's time, looks for obstacles, pays, and then books the result
 * locally; when the answer is unclear, purchase counts decide whether it happened. An unfinished
 * earlier payment leads into the recovery instead, after which the game restarts. The recovery
 * repeats until nothing is left open and reports through custom error codes, its good results
 * included. The icon request narrows its candidates with purchase counts and two months of
 * payments.
 */
#include "backend/requests/StoreRequests.h"

#include "analytics/AdjustHelper.h"
#include "analytics/HadoopLog.h"
#include "backend/data/Reply.h"
#include "backend/requests/AccountRequests.h"
#include "backend/requests/CommonRequests.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/LoginRequests.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/sdk/Services.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/ProfileEntities.h"
#include "player/RewardHoldings.h"
#include "player/ServerSaveData.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using namespace KvSystem;
using engine::Json;
using Id = TalliskErrorId;

namespace {

// Each entry carries a total, not a difference. An entry without an ID is handed on as -1.
void TakeBalances(const Json& balances) {
  for (const Json& balance : balances.Items())
    Work().serverSaveData->SetServerGameMoney(ReplyInteger(balance["client_virtual_currency_id"], -1),
                                              ReplyInteger(balance["total"]));
}

// The number comes back in OnInterruptHandling once the player has confirmed the dialog, and
// decides there how the request goes on.
Behavior Handling(int32_t handlingNo) { return {BehaviorType::InterruptHandling, ErrorType::None, handlingNo}; }

}  // namespace

// What has not arrived

ErrorInfo::Table ShopItemRecover::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    std::vector<ErrorInfo> rows = RoadErrors({.apiType = ApiType::ShopItemRecover});
    const auto tell = [&](int32_t id, std::string_view text, std::optional<Behavior> behavior = {}) {
      rows.push_back(
          {.apiType = ApiType::ShopItemRecover, .code = ErrorCode::Custom(id), .textID = text, .yesBehavior = behavior});
    };
    // Even a successful recovery is told through an error row, since that is what brings up a
    // dialog. The rows with a handling number let the request continue after it; the one for a
    // failed recovery has none.
    tell(CUSTOM_ERROR_ID_SHOP_RECOVER_ABORTED_TRANSACTION_EXISTS, "NETWORK_ERROR_SHOP_PRODUCT_TRANSACTION_EXISTS",
         Handling(HANDRING_SHOP_PRODUCT_TRANSACTION_EXISTS));
    tell(CUSTOM_ERROR_ID_SHOP_RECOVER_FAILED, "NETWORK_ERROR_SHOP_RECOVER_FAILED");
    tell(CUSTOM_ERROR_ID_SHOP_RECOVER_ABORTED_TRANSACTION_NO_EXISTS, "NETWORK_ERROR_SHOP_RECOVER_ABORTED_TRANSACTION_NO_EXISTS",
         Handling(HANDRING_SHOP_RECOVER_ABORTED_TRANSACTION_NO_EXISTS));
    tell(CUSTOM_ERROR_ID_SHOP_RECOVER_SUCCESSED, "NETWORK_ERROR_SHOP_RECOVER_SUCCUSSED",
         Handling(HANDRING_SHOP_RECOVER_SUCCUSSED));
    return rows;
  }();
  return ROWS;
}

void ShopItemRecover::OnStartConnect() {
  // Recover only adds to this flag, so it has to start out false on every connection.
  f_recoverableItemExisted = false;
  // The purchase has already been told that a transaction is open, so there is no need to ask for
  // the status.
  if (f_type == Type::ProductTransactionExist) return Recover();
  Call(TalliskPayment::GetPurchasingStatus(),
       [this](const Json& reply) {
         if (reply["aborted_transaction_exists"].AsBool()) return Recover();
         SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_RECOVER_ABORTED_TRANSACTION_NO_EXISTS));
       },
       [this](Failure& failure) {
         // The store's failure leaves open whether something is waiting. The player is told that a
         // transaction exists, and confirming it starts the recovery.
         if (failure.info.code == Id::STORE_SERVER_ERROR) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_RECOVER_ABORTED_TRANSACTION_EXISTS));
         SetError(failure);
       });
}

void ShopItemRecover::Recover() {
  Call(TalliskPlatformPayment::Recover(),
       [this](const Json& reply) {
         TakeBalances(reply["balances"]);
         // Recovery may take several rounds. If the first brings one pack and reports more open,
         // and the second brings none, the flag still says that something came.
         f_recoverableItemExisted |= reply["recovered_inventories"].Size() > 0;
         if (reply["exist_uncompleted_transactions"].AsBool()) return Recover();
         // Started from a purchase, the recovery ends without a word, because StorePurchase tells
         // the result itself.
         if (f_type == Type::ProductTransactionExist) return SetSuccess();
         SetError(ErrorCode::Custom(f_recoverableItemExisted ? CUSTOM_ERROR_ID_SHOP_RECOVER_SUCCESSED
                                                             : CUSTOM_ERROR_ID_SHOP_RECOVER_ABORTED_TRANSACTION_NO_EXISTS));
       },
       [this](Failure& failure) {
         // Only a forced recovery gives the store's failure a message of its own; the other types
         // leave it to the general handling.
         if (f_type == Type::ForcedRecovery && failure.info.code == Id::STORE_SERVER_ERROR) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_RECOVER_FAILED));
         SetError(failure);
       });
}

void ShopItemRecover::OnInterruptHandling(int32_t handlingNo) {
  // Confirming that a transaction exists starts the recovery. The other numbers belong to messages
  // that close the matter, so the request ends as a success.
  if (handlingNo == HANDRING_SHOP_PRODUCT_TRANSACTION_EXISTS) return Recover();
  SetSuccess();
}

// Buying

ErrorInfo::Table StorePurchase::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    std::vector<ErrorInfo> rows;
    // Returns the new row so that single fields can be added to it. The reference holds only until
    // the next add, which may move the rows.
    const auto add = [&](ErrorCode code, ErrorType errorType, std::string_view text) -> ErrorInfo& {
      return rows.emplace_back(
          ErrorInfo{.apiType = ApiType::ShopItemPurchase, .code = code, .errorType = errorType, .textID = text});
    };
    add(Id::STORE_SERVER_ERROR, ErrorType::None, "NETWORK_ERROR_PERMANENT_NONE");
    add(Id::CANNOT_MAKE_PAYMENTS, ErrorType::None, "NETWORK_ERROR_SHOP_CANNOT_MAKE_PAYMENTS");
    // Confirming this message leads through OnInterruptHandling into the recovery.
    add(Id::PRODUCT_TRANSACTION_EXISTS, ErrorType::None, "NETWORK_ERROR_SHOP_PRODUCT_TRANSACTION_EXISTS").yesBehavior =
        Handling(HANDRING_NO_CONFIRMED_RECOVER);
    add(Id::ANOTHER_PROCESS_IN_PROGRESS, ErrorType::Restart, "NETWORK_ERROR_PERMANENT_FINISH").forcedTermination = true;
    add(Id::PURCHASING_CANCELLED, ErrorType::None, "NETWORK_ERROR_SHOP_PURCHASING_CANCELLED");
    add(Id::PURCHASING_DEFERRED, ErrorType::None, "NETWORK_ERROR_SHOP_FAMILY_FUNCTION");
    add(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_ITEM_NO_EXIST), ErrorType::Update, "NETWORK_ERROR_SHOP_ITEM_NO_EXIST");
    add(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_AMOUNT_MONEY_OVER), ErrorType::None, "NETWORK_ERROR_SHOP_AMOUNT_MONEY_OVER");
    add(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_MONTH_CHANGED), ErrorType::Update, "NETWORK_ERROR_SHOP_MONTH_CHANGED");
    add(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_ITEM_POSSESSION_OVER), ErrorType::None, "NETWORK_ERROR_SHOP_ITEM_POSSESSION_OVER");
    add(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_RECOVER_SUCCUSSED), ErrorType::Return,
        "NETWORK_ERROR_SHOP_RECOVER_SUCCUSSED_TITLE_RETURN")
        .restart = true;
    return rows;
  }();
  return ROWS;
}

// The purchase count is read from the member, since the parameter is empty after the move;
// f_shopItem must therefore be declared before f_numPurchases. It keeps the count from before the
// purchase, against which OnPurchaseFailed compares.
StorePurchase::StorePurchase(engine::Own<ShopItemGet> shop, std::shared_ptr<ShopListing::ShopItem> shopItem,
                             Define::PurchaseAgeType purchaseAgeType)
    : ServerConnector("ShopItemPurchase", ApiType::ShopItemPurchase), f_shop(std::move(shop)), f_shopItem(std::move(shopItem)),
      f_purchaseAgeType(purchaseAgeType), f_numPurchases(f_shopItem->numTotalPurchases) {}

void StorePurchase::OnStartConnect() {
  StartChild<ServerDateTimeGet>([this](ServerDateTimeGet&) {
    if (IsRevisionUpdateExist() || IsDateChanged()) return;
    // The time is taken again after the server's answer, so that the checks below judge by the
    // moment of buying and not by when the request was made.
    startConnectTime = Work().GetUnixTime();
    const ErrorCode obstacle = FindObstacle();
    if (obstacle.kind != ErrorCode::Kind::None) return SetError(obstacle);
    // Has to be counted before the payment, because the log entry in OnPurchased sets the holdings
    // before and after side by side.
    f_numBeforePossessions = ShopItemPurchase::CountPossessions(*f_shopItem->info);
    HadoopLog::ServerGrants grants;
    for (const auto& item : f_shopItem->info->items)
      if (const ItemInfo* currency = Data::GetItemInfo(item.ID); currency != nullptr && currency->serverUniqueID != -1)
        grants.Add(item.ID, item.num, RewardRoute::Shop);
    Purchase();
  });
}

// The first obstacle found is the one that is told, so the order matters: shop, month, item,
// stock, reset, money, room. An empty code means that nothing stands in the way.
ErrorCode StorePurchase::FindObstacle() const {
  const ShopListing& shop = f_shop->response;
  const ShopItemInfo& info = *f_shopItem->info;
  const auto today = Date::UnixTimeToDateTime(startConnectTime);
  if (!f_shopItem->shopInfo->CanUse(0)) return ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_CLOSED);
  // The sum paid belongs to the month in which the history was read. With 500 paid in March and
  // today in April, the limit would be measured against the wrong month. With nothing paid, an old
  // month does no harm.
  if (shop.paidMoney > 0 && (shop.historyYear != today.year() || shop.historyMonth != today.month()))
    return ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_MONTH_CHANGED);
  if (!info.CanUse(startConnectTime)) return ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_EXPIRED);
  if (f_shopItem->stock == 0) return ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_SHORTAGE_STOCK);
  if (f_shopItem->IsUpdateResetDate(startConnectTime)) return ErrorCode::Custom(CUSTOM_ERROR_ID_RESET_DATE_OVER);
  // -1 means no limit. With 1000 left a price of 1200 is refused, while a price of exactly 1000
  // goes through.
  const int64_t available = shop.GetAvailableMoney(f_purchaseAgeType);
  if (available != -1 && available < f_shopItem->priceList.front().price)
    return ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_AMOUNT_MONEY_OVER);
  // Everything else waits in the present box.
  RewardRoom room;
  // Only currencies that the server keeps are checked. One room serves all the items instead of a
  // new one for each, and the first that does not fit ends the search.
  const bool fits = std::ranges::all_of(info.items, [&room](const auto& item) {
    const ItemInfo* currency = Data::GetItemInfo(item.ID);
    return currency == nullptr || currency->serverUniqueID == -1 || room.Take(item.ID, item.num);
  });
  return fits ? ErrorCode() : ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_ITEM_POSSESSION_OVER);
}

void StorePurchase::Purchase() {
  Call(TalliskPlatformPayment::Purchase(f_shopItem->sku),
       [this](const Json& reply) {
         TakeBalances(reply["balances"]);
         OnPurchased();
       },
       &StorePurchase::OnPurchaseFailed);
}

void StorePurchase::OnPurchaseFailed(Failure& failure) {
  if (failure.info.code == Id::RESOURCE_NOT_FOUND) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_ITEM_NO_EXIST));
  // A clear failure is final. Only where the outcome is unknown is it worth asking whether the
  // payment went through.
  if (!IsUncertain(failure.info.code)) return SetError(failure);
  // Never out of the kept answers: they are older than the purchase.
  Call(TalliskPlatformPayment::GetPurchaseCount(engine::ToText(f_shopItem->info->ID)), [this, failure](const Json& reply) {
    // With 2 purchases known before, a count of 3 means that this one went through after all. Its
    // reply with the balances is lost, so they are fetched before the purchase is booked. A reply
    // without a count is read as 0.
    if (ReplyNumber(reply["purchased_info"]["count"]).value_or(0) != f_numPurchases)
      return StartChild<GameMoneyGet>([this](GameMoneyGet&) { OnPurchased(); });
    // It has not happened. Once more without a word, then the player decides.
    if (std::exchange(f_repeated, true)) return SetError(failure);
    Purchase();
  });
}

// Expects the new balances to be in place already, from the reply or from GameMoneyGet, or the
// holdings logged as after the purchase would be the old ones. It may run only once, as it moves
// the earlier holdings away.
void StorePurchase::OnPurchased() {
  f_shopItem->ConsumeStock(1);
  const int32_t price = f_shopItem->priceList.front().price;
  // FindObstacle reads the same shop data for the month's limit, so the price is added here by
  // hand.
  f_shop->response.paidMoney += price;
  AdjustHelper::SendEvent(AdjustHelper::EventType::InitialCharge, price);
  AdjustHelper::SendEvent(AdjustHelper::EventType::EveryCharge, price, true);
  constexpr int32_t NO_MONEY = -1;
  HadoopLog::Add(HadoopLogType::ShopItemPurchase,
                 {f_shopItem->shopInfo->ID, f_shopItem->info->ID, 1, NO_MONEY, 0, 0, std::move(f_numBeforePossessions),
                  ShopItemPurchase::CountPossessions(*f_shopItem->info)});
  // The kept answers for this shop still show the stock and the sum from before the purchase.
  ShopItemGet::ClearCache(f_shopItem->shopInfo->ID);
  UpdateRank();
}

/// The pack is there, whatever becomes of this; the next login makes up for it.
void StorePurchase::UpdateRank() {
  const auto& account = Work().serverSaveData->q7iD;
  if (account == nullptr) return SetSuccess();
  TryChild<Q7iDStatusUpdate>(
      [this, before = account->statusName.value()](Q7iDStatusUpdate&) {
        if (Work().serverSaveData->q7iD->statusName.value() == before) return SetSuccess();
        std::vector<AchievementClaim> claims;
        q7iDRewardList = Login::UpdateQ7iDStatusPoint(claims);
        StartChild<AchievementReceive>([this](AchievementReceive&) { SetSuccess(); }, AchievementReceive::Type::Normal,
                                       std::move(claims), false);
      },
      [this](Failure&) { SetSuccess(); }, true);
}

void StorePurchase::OnInterruptHandling(int32_t handlingNo) {
  if (handlingNo != HANDRING_NO_CONFIRMED_RECOVER) return;
  // The interrupted purchase is not taken up again. Once the open payment is recovered, the code
  // set here tells the player so and restarts the game.
  StartChild<ShopItemRecover>([this](ShopItemRecover&) { SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHOP_RECOVER_SUCCUSSED)); },
                              ShopItemRecover::Type::ProductTransactionExist);
}

// What home shows of it

ErrorInfo::Table ShopItemIconGet::CustomErrorInfos() {
  static const auto ROWS =
      RoadErrors({.apiType = ApiType::ShopItemIconGet, .errorType = ErrorType::Return, .dialogType = DialogType::YesNo});
  return ROWS;
}

void ShopItemIconGet::OnStartConnect() {
  static constexpr int32_t SHOP = Define::SHOP_ID_REAL_MONEY;
  if (Data::GetShopItemInfoList(SHOP) != nullptr) return FindCandidates();
  const engine::Ref<ServerConnector> self(this);
  Data::LoadGroupOfShopItem(std::span(&SHOP, 1), [this, self] {
    // The goods may arrive after this request is gone or canceled, so both are tested first.
    if (self && !IsCanceled()) FindCandidates();
  });
}

void ShopItemIconGet::FindCandidates() {
  f_candidates.clear();
  for (const ShopItemIconInfo* each : Data::GetShopItemIconInfoList()) {
    const ShopItemInfo* info = Data::GetShopItemInfo(Define::SHOP_ID_REAL_MONEY, each->shopItemID);
    if (info != nullptr && info->CanUse(startConnectTime)) f_candidates.push_back({each, {.info = info}, {}});
  }
  // Highest sort first. The sort is stable, so icons with 10, 30 and 30 come out as the two 30s in
  // their listed order, then the 10. Choose relies on this order.
  std::ranges::stable_sort(f_candidates, std::greater(), [](const Candidate& each) { return each.icon->sort; });
  GetPurchaseCount(0);
}

// Asks for one candidate at a time, each reply starting the next. When none is left, the request
// succeeds without an icon.
void ShopItemIconGet::GetPurchaseCount(size_t index) {
  if (f_candidates.empty()) return SetSuccess();
  if (index >= f_candidates.size()) return GetPaymentHistories(0);
  Call(
      TalliskPlatformPayment::GetPurchaseCount(engine::ToText(f_candidates[index].item.info->ID)),
      [this, index](const Json& reply) {
        f_candidates[index].item.numTotalPurchases = ReplyInteger(reply["purchased_info"]["count"]);
        GetPurchaseCount(index + 1);
      },
      [this, index](Failure& failure) {
        // An unclear failure ends the request; a clear one only costs this candidate its place.
        // After erasing index 1 of three, the former third stands at index 1, so the same index is
        // asked again.
        if (IsUncertain(failure.info.code)) return SetError(failure);
        f_candidates.erase(f_candidates.begin() + static_cast<std::ptrdiff_t>(index));
        GetPurchaseCount(index);
      },
      Cache::Used);
}

void ShopItemIconGet::GetPaymentHistories(int32_t monthsAgo) {
  // Runs for 0 and 1, the current month and the one before, then chooses.
  if (monthsAgo > 1) return Choose();
  Call(ShopItemGet::PaymentHistories(startConnectTime, monthsAgo),
       [this, monthsAgo](const Json& reply) {
         for (const Json& payment : reply["payment_histories"].Items())
           for (Candidate& each : f_candidates)
             if (ReplyText(payment["platform_product_unique_key"]) == engine::ToText(each.item.info->ID))
               each.paymentDates.push_back(ReplyNumber(payment["created_at"]).value_or(0));
         // The dates of both months gather in the same list, since nothing clears it in between.
         GetPaymentHistories(monthsAgo + 1);
       },
       [this](Failure& failure) { IsUncertain(failure.info.code) ? SetError(failure) : Choose(); }, Cache::Used);
}

void ShopItemIconGet::Choose() {
  // The search does the work as it goes: it enters the purchases, then works out the stock from
  // them, and stops at the first candidate that is not sold out. Those behind it are never
  // updated, so their stock must not be read afterwards.
  const auto best = std::ranges::find_if(f_candidates, [this](Candidate& each) {
    each.item.SetStorePurchases(each.item.numTotalPurchases, each.paymentDates, startConnectTime);
    each.item.UpdateStock();
    return each.item.stock != 0;
  });
  // If everything is sold out, icon stays as it was and the request still succeeds.
  if (best != f_candidates.end()) icon = best->icon;
  SetSuccess();
}

}  // namespace Orvane::Network::Connector
