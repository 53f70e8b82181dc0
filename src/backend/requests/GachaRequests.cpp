/*
 * Asks the backend what a gacha sells and at what odds, pays for draws, and turns what comes back
 * into prizes, log entries and saved player data. Each request is a chain: the handler of one
 * reply starts the next call, until SetSuccess or SetError ends it. A draw owns the GachaGet it
 * was offered by and keeps its response current, so the offer must have been read before the draw
 * starts. When a payment's outcome is unknown, the draw looks for prizes already given before it
 * pays again. The tutorial draw only shows its prizes; a separate request gives and saves them.
 */
#include "backend/requests/GachaRequests.h"

#include "analytics/AdjustHelper.h"
#include "analytics/HadoopLog.h"
#include "backend/data/Reply.h"
#include "backend/data/SaveResult.h"
#include "backend/data/ServerTime.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/ReplyCache.h"
#include "backend/sdk/InventoryType.h"
#include "backend/sdk/Services.h"
#include "engine/Numbers.h"
#include "engine/OrderedMap.h"
#include "framework/Define.h"
#include "framework/GameState.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "masterdata/Items.h"
#include "player/Mail.h"
#include "player/records/RecordManager.h"
#include "rules/Flags.h"
#include "screens/home/Badge.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using namespace KvSystem;
using engine::Json;
using Id = TalliskErrorId;

namespace {

// PRODUCTS_MAX bounds two queries: the products of a gacha and, after a lost answer, the
// inventories that may hold its prizes.
constexpr int32_t PRODUCT_TYPE_LOTTERY = 2, PRODUCTS_MAX = 30, RATE_DIGITS = 5;

/// "1.5 %"
float Percent(const Json& text) {
  // "1.5 %" loses its last two characters and gives 1.5. Text without that ending is parsed as it
  // stands, and what is no number counts as 0.
  std::string_view rate = text.AsText();
  if (rate.ends_with(" %")) rate.remove_suffix(2);
  return engine::ParseNumber<float>(rate).value_or(0);
}

// Read both from a listed product and from the reply to a purchase, so the two must nest the flag
// in the same way.
bool IsNextFree(const Json& owner) { return owner["player_normal_lot_free_state"]["is_next_free"].AsBool(); }

/// How often the player has drawn from each gacha, for as long as the game runs.
struct Counts : engine::OrderedMap<int32_t, int32_t> {};
// GameState is asked by type, which is why the map has a type of its own. Whoever reads or changes
// counts here shares this one instance.
Counts& PurchasedCounts() { return GameState<Counts>(); }

/// Home's buttons tell of free draws.
void TellBadge(int32_t gachaID, const GachaGet::Draw& draw) {
  // Without a badge there is nobody to tell, and the draw's own data is unaffected.
  Badge* badge = Work().badge;
  if (badge == nullptr) return;
  badge->UpdateFreeGacha(gachaID, draw.type, draw.free);
  badge->UpdateGachaStock(gachaID, draw.type, draw.stock);
}

void AddRows(std::vector<ErrorInfo>& rows, const std::vector<ErrorInfo>& more) {
  rows.insert(rows.end(), more.begin(), more.end());
}

}  // namespace

// What is sold

GachaGet::Draw* GachaGet::Response::FindDraw(DrawType type) {
  // The pointer leads into drawList, so it must not be kept once the list grows or the response is
  // replaced. Null means that this type is not on offer.
  const auto found = std::ranges::find(drawList, type, &Draw::type);
  return found != drawList.end() ? &*found : nullptr;
}

// The tutorial gacha goes by an API type of its own, because errors are looked up by it and the
// beginner's need other answers.
GachaGet::GachaGet(int32_t gachaID, Type type, bool asyncConnected_)
    : ServerConnector("GachaGet", gachaID == Define::GACHA_ID_TUTORIAL ? ApiType::GachaTutorial : ApiType::GachaGet),
      f_gachaID(gachaID), f_type(type) {
  asyncConnected = asyncConnected_;
}

ErrorInfo::Table GachaGet::CustomErrorInfos() {
  // Built once, at the first call, and shared from then on.
  static const std::vector<ErrorInfo> ROWS = [] {
    std::vector<ErrorInfo> rows;
    for (const bool tutorial : {false, true}) {
      // The beginner has nowhere to return to.
      ErrorInfo row{.apiType = tutorial ? ApiType::GachaTutorial : ApiType::GachaGet,
                    .errorType = tutorial ? ErrorType::Restart : ErrorType::Return,
                    .dialogType = DialogType::YesNo,
                    .restart = tutorial,
                    .textID = tutorial ? "NETWORK_ERROR_RETRY_TITLE" : ""};
      // The connection errors take the row while it still asks yes or no. After that the same row
      // is changed to a plain OK and reused for the two custom codes, so the order of these steps
      // matters.
      AddRows(rows, RoadErrors(row));
      row.dialogType = DialogType::OK;
      row.code = ErrorCode::Custom(CUSTOM_ERROR_ID_GACHA_NOT_FOUND);
      row.textID = "NETWORK_ERROR_PERMANENT_NONE";
      rows.push_back(row);
      row.code = ErrorCode::Custom(CUSTOM_ERROR_ID_EXPIRED);
      row.textID = "NETWORK_ERROR_GACHA_EXPIRED";
      rows.push_back(row);
    }
    return rows;
  }();
  return ROWS;
}

// Only the products are dropped for this gacha alone. The other entries go as a whole; the item
// set record, for one, is asked for by item set name and not by gacha ID.
void GachaGet::ClearCache(int32_t gachaID) {
  ReplyCache& cache = ReplyCache::Current();
  cache.Clear("TalliskPaymentGetProducts", gachaID);
  for (const char* entry :
       {"TalliskItemSetGetItemSetRecord", "TalliskStepUpLotGetStepUpLotRecords", "TalliskStepUpLotGetStepUpLotDetail"})
    cache.Clear(entry);
}

void GachaGet::OnStartConnect() {
  // Starts from an empty response, since OnProducts appends and a second run would otherwise list
  // each draw twice.
  response = {.ID = f_gachaID};
  const GachaInfo* info = Data::GetGachaInfo(f_gachaID);
  if (info == nullptr) return SetError(Id::UNKNOWN);
  // Set before the check for expiry, so the cost is known even when the gacha turns out to be
  // closed.
  response.costID = info->costID;
  if (!info->CanUse(startConnectTime)) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_EXPIRED));
  Call(TalliskPayment::GetProducts(
           {.CurrencyId = GameMoneyGet::CurrencyOf(response.costID), .Label = f_gachaID, .ProductType = PRODUCT_TYPE_LOTTERY}, 1,
           PRODUCTS_MAX),
       &GachaGet::OnProducts, Cache::Used);
}

void GachaGet::OnProducts(const Json& reply) {
  // OnStartConnect has already turned away an ID without master data, so the pointer is not
  // checked again.
  const GachaInfo& info = *Data::GetGachaInfo(f_gachaID);
  for (const Json& product : reply["products"].Items()) {
    const std::string description = ReplyText(product["description"]);
    // The number before the first comma carries the draw type in its last digit: "12,abc" gives
    // 12, and 12 % 10 gives type 2. Without a comma the whole description is taken as the number.
    const auto kind = engine::ParseNumber<int32_t>(std::string_view(description).substr(0, description.find(',')));
    const Json& sets = product["item_set_name_for_api"];
    // A negative number would leave a negative remainder below, and an empty list has no first
    // name to read. One such product fails the whole request.
    if (!kind || *kind < 0 || sets.Size() == 0) return SetError(Id::INTERNAL_CLIENT_ERROR);
    const auto type = DrawType(*kind % 10);
    const int32_t limit = ReplyInteger(product["buy_limit"]);
    // The count is the number of item sets. A preSalePrice of -1 means there is none, and a stock
    // of -1 means no limit: a buy_limit of 10 with 3 bought leaves 7, while a buy_limit of 0 gives
    // -1. Zero therefore really means sold out.
    response.drawList.push_back({.type = type,
                                 .free = IsNextFree(product),
                                 .price = info.type == Define::GachaType::Tutorial ? 0 : ReplyInteger(product["price"]),
                                 .preSalePrice = info.preSalePrice.At(type) != nullptr ? *info.preSalePrice.At(type) : -1,
                                 .count = static_cast<int32_t>(sets.Size()),
                                 .productID = ReplyInteger(product["id"]),
                                 .stock = limit != 0 ? limit - ReplyInteger(product["bought_quantity"]) : -1});
    // Each product overwrites this, so the rates are asked for by the first item set of the last
    // product.
    response.itemSetName = ReplyText(sets[static_cast<size_t>(0)]);
    TellBadge(f_gachaID, response.drawList.back());
  }
  if (response.drawList.empty()) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_GACHA_NOT_FOUND));
  // A free check needs only the draws and the badge, so it ends here and leaves the probabilities
  // unfilled.
  if (f_type == Type::FreeCheck) return SetSuccess();
  Call(TalliskItemSet::GetItemSetRecord(response.itemSetName, RATE_DIGITS, RATE_DIGITS), &GachaGet::OnRates, Cache::Used);
}

void GachaGet::OnRates(const Json& reply) {
  // The position in RARITY_NAMES is the index of the group: the third name gives 2. A key that is
  // not found gives the number of names, which is the slot behind the last rarity.
  const auto groupOf = [this](std::string_view key) -> Probability& {
    // Behind the rarities are the items.
    return response.probabilityList[static_cast<size_t>(std::ranges::find(RARITY_NAMES, key) - std::begin(RARITY_NAMES))];
  };
  for (const engine::JsonMember& group : reply["probability_per_group_key"].Members())
    groupOf(group.name).probability = Percent(group.value);
  // Items join the same groups by the same lookup, so each list stands beside the total
  // probability of its group.
  for (const Json& item : reply["items"].Items())
    groupOf(ReplyText(item["group_key"]))
        .itemList.push_back({ReplyInteger(item["value"]), ReplyInteger(item["quantity"]), Percent(item["probability"])});
  SetSuccess();
}

// Steps

ErrorInfo::Table GachaPurchasedCountGet::CustomErrorInfos() {
  static const auto ROWS =
      RoadErrors({.apiType = ApiType::GachaPurchaseCountGet, .errorType = ErrorType::Return, .dialogType = DialogType::YesNo});
  return ROWS;
}

void GachaPurchasedCountGet::OnStartConnect() {
  // Counts are overwritten, not added to. A group without a readable key becomes -1 and is dropped
  // unless -1 was asked for; an ID the reply leaves out keeps its earlier count.
  Call(TalliskPayment::GetGroupedProductBoughtCount(f_gachaIDList), [this](const Json& reply) {
    for (const Json& group : reply["product_groups"].Items())
      if (const int32_t ID = ReplyInteger(group["group_key"], -1); std::ranges::find(f_gachaIDList, ID) != f_gachaIDList.end())
        PurchasedCounts()[ID] = ReplyInteger(group["bought_quantity"]);
    SetSuccess();
  });
}

int32_t GachaPurchasedCountGet::GetGachaPurchasedCount(int32_t gachaID) {
  // A gacha whose count was never read looks the same as one never drawn from: both give 0.
  const int32_t* count = PurchasedCounts().Find(gachaID);
  return count != nullptr ? *count : 0;
}

void GachaPurchasedCountGet::AddPurchase(int32_t gachaID) {
  // A count that has not been read is left absent. Starting it at 1 would hide the draws made
  // before.
  if (int32_t* count = PurchasedCounts().Find(gachaID)) ++*count;
}

// The draw

GachaDraw::GachaDraw(engine::Own<GachaGet> offer, DrawType drawType, int32_t drawCount)
    : ServerConnector("GachaDraw", ApiType::GachaDraw), f_offer(std::move(offer)), f_drawType(drawType), f_drawCount(drawCount) {}

ErrorInfo::Table GachaDraw::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    std::vector<ErrorInfo> rows = RoadErrors({.apiType = ApiType::GachaDraw});
    // Update is for an offer that has changed under the player, Return for one that is over.
    const auto add = [&](ErrorCode code, ErrorType errorType, std::string_view text) {
      rows.push_back({.apiType = ApiType::GachaDraw, .code = code, .errorType = errorType, .textID = text});
    };
    add(Id::EXCEEDED_PRODUCT_QUANTITY_LIMIT, ErrorType::Update, "NETWORK_ERROR_GACHA_EXCEEDED_PRODUCT_QUANTITY_LIMIT");
    add(Id::STEP_UP_LOT_NOT_FOUND, ErrorType::Return, "NETWORK_ERROR_GACHA_EXPIRED");
    add(Id::STEP_UP_LOT_TOTAL_COUNT_OVER, ErrorType::Update, "NETWORK_ERROR_GACHA_UPDATE");
    add(Id::WRONG_PURCHASE_HASH, ErrorType::Update, "NETWORK_ERROR_GACHA_UPDATE");
    add(ErrorCode::Custom(CUSTOM_ERROR_ID_EXPIRED), ErrorType::Return, "NETWORK_ERROR_GACHA_EXPIRED");
    return rows;
  }();
  return ROWS;
}

void GachaDraw::OnStartConnect() {
  if (KvSystem::ServerTime::Instance().IsServiceEnded(startConnectTime))
    return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_CHANGED_DATE));
  // CheckError has set the error itself when it returns false, so nothing is left to do here.
  if (CheckError()) Purchase();
}

/// The backend decides; this spares the player a way that leads nowhere.
bool GachaDraw::CheckError() {
  const GachaGet::Response& offer = f_offer->response;
  const GachaInfo* info = Data::GetGachaInfo(offer.ID);
  const GachaGet::Draw* draw = f_offer->response.FindDraw(f_drawType);
  // The comma sets the error and then yields false, so a refusal fits into one return.
  const auto refuse = [this](ErrorCode code) { return SetError(code), false; };
  const bool open = info != nullptr && draw != nullptr && info->CanUse(startConnectTime);
  // Sold out is told first, even if the gacha has closed meanwhile. Only 0 refuses, as -1 stands
  // for no limit.
  if (draw != nullptr && draw->stock == 0) return refuse(Id::EXCEEDED_PRODUCT_QUANTITY_LIMIT);
  // A missing draw stops the condition before its price is read, and a free one needs no money.
  // The cost is multiplied in 64 bits so that a large price times the count cannot overflow. A
  // player who has too little hears of the shortage, even when the gacha is closed as well.
  if (draw == nullptr || draw->free || Reward::GetNumPossessions(offer.costID) >= static_cast<int64_t>(draw->price) * f_drawCount)
    return open || refuse(ErrorCode::Custom(CUSTOM_ERROR_ID_EXPIRED));
  return refuse(ErrorCode::Custom(offer.costID == Define::ITEM_ID_CHAGED_GAME_MONEY ? CUSTOM_ERROR_ID_SHORTAGE_CHARGED_GAME_MONEY
                                  : offer.costID == Define::ITEM_ID_FREE_GAME_MONEY ? CUSTOM_ERROR_ID_SHORTAGE_FREE_GAME_MONEY
                                                                                    : CUSTOM_ERROR_ID_SHORTAGE_ITEM));
}

void GachaDraw::Purchase() {
  // Reached from the first check and again from OnLostPrizes. CheckError must have passed before,
  // as it makes sure that the draw type is on offer.
  Call(TalliskPayment::Purchase(option().productID, f_drawCount, GameMoneyGet::CurrencyOf(f_offer->response.costID)),
       &GachaDraw::OnPurchased, &GachaDraw::OnPurchaseFailed);
}

namespace {

void TellOfPrizes(Define::GachaType type, int32_t gachaID, size_t numDraws, Json used, const std::vector<int32_t>& itemIDs) {
  // Runs parallel to itemIDs, one entry for each. What is not a character, or has no master data,
  // gets -1 so that the positions still match.
  std::vector<int32_t> rarities;
  for (const int32_t ID : itemIDs) {
    const CharacterInfo* character = Reward::GetType(ID) == Reward::Type::Character ? Data::GetCharacterInfo(ID) : nullptr;
    rarities.push_back(character == nullptr ? -1 : character->rarity);
  }
  HadoopLog::Add(HadoopLogType::GachaDraw, {static_cast<int32_t>(type), gachaID, static_cast<int32_t>(numDraws), std::move(used),
                                            HadoopLog::List(itemIDs), HadoopLog::List(rarities), Json::List()});
}

/// A draw that is paid, while the player still counts what it has taken.
void TellOfDraw(const GachaGet::Response& offer, const GachaGet::Draw& draw, int32_t drawCount,
                const std::vector<int32_t>& itemIDs) {
  using Define::MoneyType;
  const MoneyType moneyType = offer.costID == Define::ITEM_ID_CHAGED_GAME_MONEY ? MoneyType::ChargedGameMoney
                              : offer.costID == Define::ITEM_ID_FREE_GAME_MONEY ? MoneyType::FreeGameMoney
                                                                                : MoneyType::Item;
  // What is left is worked out from the old balance: with 500 owned and 3 draws at 50, the price
  // is 150 and 350 remain. Called after the balance is updated, this would subtract the price
  // twice.
  const int32_t price = draw.free ? 0 : draw.price * drawCount, left = Reward::GetNumPossessions(offer.costID) - price;
  if (moneyType == MoneyType::Item)
    HadoopLog::Add(HadoopLogType::ItemConsume, {offer.costID, price, left, static_cast<int32_t>(Reward::Route::Gacha)});
  else HadoopLog::AddGameMoneyConsume(moneyType, price, left, draw.productID, drawCount, Reward::Route::Gacha);
  // Only one of the three amounts can differ from 0, namely that of the currency paid with.
  Json used =
      HadoopLog::Coins(moneyType == MoneyType::ChargedGameMoney ? price : 0, moneyType == MoneyType::FreeGameMoney ? price : 0);
  used.Set("ticket", moneyType == MoneyType::Item ? price : 0);
  using enum Define::GachaType;
  const Define::GachaType type = Data::GetGachaInfo(offer.ID)->type;
  // Types other than Event and Ticket are logged as Normal. For tickets the number of draws is how
  // many were bought, for the others how many items one purchase holds.
  TellOfPrizes(type == Event || type == Ticket ? type : Normal, offer.ID,
               static_cast<size_t>(type == Ticket ? drawCount : draw.count), std::move(used), itemIDs);
  // True only for a single item: 1 item bought once, but not 10 items bought once or 1 item bought
  // 10 times.
  RecordManager::RecordRolledGacha(draw.count * drawCount == 1);
}

}  // namespace

void GachaDraw::OnPurchased(const Json& reply) {
  std::vector<int32_t> itemIDs;
  std::vector<Inventory> inventories;
  for (const Json& gift : reply["inventories"].Items())
    inventories.push_back(
        {ReplyNumber(gift["id"]).value_or(-1), ReplyInteger(gift["item_value"]), ReplyInteger(gift["item_count"])});
  for (const Inventory& gift : inventories) itemIDs.push_back(gift.itemID);
  GachaGet::Draw& draw = option();
  // Must come before the free flag and the balances change: the log needs to know whether this
  // draw was free and what the player had before it.
  TellOfDraw(f_offer->response, draw, f_drawCount, itemIDs);
  draw.free = IsNextFree(reply);
  // Only a positive stock goes down; -1 has to stay, or an unlimited draw would lose its mark.
  if (draw.stock > 0) draw.stock--;
  TellBadge(f_offer->response.ID, draw);
  const GachaInfo& info = *Data::GetGachaInfo(f_offer->response.ID);
  // Steps are counted under the parent gacha, not under the ID of the step just drawn.
  if (info.type == Define::GachaType::StepUpDetail) GachaPurchasedCountGet::AddPurchase(info.parentID);
  GameMoneyGet::Take(reply["balances"]);
  Receive(inventories);
}

/// Characters are the player's at once; all else waits in the present box.
void GachaDraw::Receive(const std::vector<Inventory>& inventories) {
  prizes = {};
  // The IDs of all gifts, characters and items alike, go along with the save at the end.
  std::vector<int64_t> received;
  std::vector<AfterAcquisitionInfo::Entry> characters;
  for (const Inventory& gift : inventories) {
    received.push_back(gift.ID);
    prizes.itemList.push_back({gift.itemID, gift.num, {}});
    if (Reward::GetType(gift.itemID) == Reward::Type::Character) characters.push_back({gift.itemID, gift.num});
    else Mail::CreateGachaItem(gift.itemID, gift.num, f_offer->response.ID);
  }
  AfterAcquisitionInfo given;
  given.SetInfoAndRewardAdd(Reward::Route::Gacha, characters);
  // Walks both lists in step, relying on the characters coming back in the order they were given.
  // With the prizes item, A, B and the characters A, B, the item is passed over, then A and B each
  // find their own. The items of a character are copied out before it is moved into the prize.
  auto next = given.characterList.begin();
  for (GachaPrizes::Item& prize : prizes.itemList) {
    if (next == given.characterList.end() || prize.ID != next->ID) continue;
    prizes.limitBreakMaxItemList.insert(prizes.limitBreakMaxItemList.end(), next->itemList.begin(), next->itemList.end());
    prize.num = 1;
    prize.character = std::move(*next++);
  }
  // Success waits for the save, so whoever started the draw sees prizes only once they are stored.
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) {
    if (Flags().tutorialFinished) AdjustHelper::SendEvent(AdjustHelper::EventType::GachaFirstDraw);
    OnCacheClear();
    SetSuccess();
  }, StorableDaoTransaction::Inventories(std::move(received)));
}

// When the answer got lost

void GachaDraw::OnPurchaseFailed(Failure& failure) {
  // These four codes leave open whether the payment got through. Any other is a plain refusal and
  // goes to the player as it is.
  const ErrorCode code = failure.info.code;
  if (code != Id::INTERNAL_SERVER_ERROR && code != Id::NETWORK_ERROR && code != Id::INTERNAL_CLIENT_ERROR &&
      code != Id::SESSION_NOT_FOUND)
    return SetError(std::move(failure));
  OnCacheClear();
  // The first doubtful failure is looked into without asking. From the second on the player
  // decides, and the retry still begins with the search, because paying straight away could charge
  // twice.
  if (!std::exchange(f_repeated, true)) return FindLostPrizes();
  // A backend that answers but cannot sell is not asked for ever; this payment may have got through as well.
  failure.retry = [this] { FindLostPrizes(); };
  SetError(std::move(failure));
}

void GachaDraw::FindLostPrizes() {
  Call(TalliskInventory::GetInventories(1, PRODUCTS_MAX,
                                        {.OnlyUnreceived = true, .Types = std::vector{InventoryType::PURCHASED_WITH_VC}}),
       &GachaDraw::OnLostPrizes);
}

void GachaDraw::OnLostPrizes(const Json& reply) {
  std::vector<Inventory> characters, items;
  for (const Json& gift : reply["inventories"].Items()) {
    // The query narrows by inventory type only; the message must also show that the gift comes
    // from a draw.
    if (!InventoryType::IsFromDraw(ReplyInteger(gift["type"], -1), ReplyText(gift["message"]))) continue;
    const Inventory found{ReplyNumber(gift["id"]).value_or(-1), ReplyInteger(gift["item_value"]),
                          ReplyInteger(gift["item_count"])};
    (Reward::GetType(found.itemID) == Reward::Type::Character ? characters : items).push_back(found);
  }
  // With nothing there, nothing was paid. Items beside characters find their own way from the backend to the present box.
  std::vector<Inventory>& lost = characters.empty() ? items : characters;
  // Paying again is right only here, once the search has answered. If that payment fails too,
  // OnPurchaseFailed finds f_repeated set and asks the player.
  if (lost.empty()) return Purchase();
  std::vector<int32_t> itemIDs;
  for (const Inventory& gift : lost) itemIDs.push_back(gift.itemID);
  // Logged before GameMoneyGet, for the same reason as in OnPurchased: the price is subtracted
  // from the old balance.
  TellOfDraw(f_offer->response, option(), f_drawCount, itemIDs);
  // The lost answer would have brought balances, free flag and stock. Two requests fetch them
  // instead, one after the other, and the prizes are handed out only when both are done.
  StartChild<GameMoneyGet>([this, lost = std::move(lost)](GameMoneyGet&) {
    StartChild<GachaGet>([this, lost](GachaGet& fresh) {
      f_offer->response = fresh.response;
      Receive(lost);
    }, f_offer->response.ID, GachaGet::Type::GachaGet);
  });
}

// The beginner's

void GachaDrawTutorial::OnStartConnect() {
  if (KvSystem::ServerTime::Instance().IsServiceEnded(startConnectTime))
    return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_CHANGED_DATE));
  // Set here and not in Lottery, which calls itself again and must keep counting.
  f_tries = 0;
  Lottery();
}

void GachaDrawTutorial::Lottery() {
  const GachaGet::Draw* draw = f_offer->response.FindDraw(GachaInfo::DrawType::Multiple);
  // The count is compared before it goes up, so exactly TRIES_MAX lotteries are made and the next
  // call fails.
  if (draw == nullptr || f_tries++ == TRIES_MAX) return SetError(Id::INTERNAL_CLIENT_ERROR);
  Call(TalliskNormalLotProduct::GetNormalLotItems(draw->productID, 1), [this](const Json& reply) {
    prizes = {};
    for (const Json& item : reply["items"].Items()) {
      const int32_t ID = ReplyInteger(item["item_value"]);
      // Keeps the first TUTORIAL_GACHA_DRAW_NUM different characters and passes over repeats and
      // surplus.
      if (prizes.itemList.size() == TUTORIAL_GACHA_DRAW_NUM ||
          std::ranges::find(prizes.itemList, ID, &GachaPrizes::Item::ID) != prizes.itemList.end())
        continue;
      prizes.itemList.push_back({ID, 0, AfterAcquisitionInfo::Character{.ID = ID, .firstGet = true}});
    }
    // Repeats can leave too few. The whole lottery is then made anew, and what this try found is
    // thrown away.
    if (prizes.itemList.size() < TUTORIAL_GACHA_DRAW_NUM) return Lottery();
    std::vector<int32_t> characterIDs;
    for (const GachaPrizes::Item& prize : prizes.itemList) characterIDs.push_back(prize.ID);
    // The beginner pays nothing, but the log entry keeps the same shape with all amounts at 0.
    Json used = HadoopLog::Coins(0, 0);
    used.Set("ticket", 0);
    TellOfPrizes(Define::GachaType::Tutorial, f_offer->response.ID, characterIDs.size(), std::move(used), characterIDs);
    SetSuccess();
  });
}

GachaDrawTutorialCharacterSave::GachaDrawTutorialCharacterSave(const GachaPrizes& prizes)
    : ServerConnector("GachaDrawTutorialCharacterSave", ApiType::GachaDraw) {
  // Only the IDs are copied, so the request does not depend on the prizes living on.
  for (const GachaPrizes::Item& prize : prizes.itemList) f_characterIDs.push_back(prize.ID);
}

void GachaDrawTutorialCharacterSave::OnStartConnect() {
  // A retry of the save finds them given already.
  for (const int32_t ID : std::exchange(f_characterIDs, {})) Reward::Add(Reward::Route::Gacha, ID, 1);
  // Outside a running tutorial there is no step to clear, and the characters are saved all the
  // same.
  if (TutorialPlayer* tutorial = Screens().tutorialPlayer) tutorial->ClearTutorial(TUTORIAL::TYPE::GACHA_3, false);
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); });
}

}  // namespace Orvane::Network::Connector
