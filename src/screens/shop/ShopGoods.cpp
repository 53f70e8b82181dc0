/*
 * Turns a shop item into what its row on the shelf shows. ShowRow is the way in: it passes the
 * item through helpers that each write their own parts of the row, and asks MoveOf, IsSoldOut and
 * GetArrivalSign for the facts behind them. Nothing is kept between calls; stock, dates and prices
 * come from the item, and possessions from the player's data at that moment. Parts that do not
 * apply are hidden explicitly, since a row may have shown them before.
 */
#include "screens/shop/ShopGoods.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/ShopRequests.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "player/ItemEntities.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "screens/character/SpecialMoveDetail.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Define::MoneyType;
using Network::Connector::ShopItemPurchase;

namespace {
// The first entry stands for the whole item, even when it is a bundle. The list must not be empty.
int32_t GoodsOf(const ShopListing::ShopItem& item) { return item.info->items.front().ID; }

// The reset date goes before the closing date when both are set. Without a price from before the
// sale, or with both dates at 0, the answer is false. The end itself already counts as over: with
// an end of 1000, the sale is over from time 1000 on.
bool IsSaleOver(const ShopListing::ShopItem& item) {
  const int64_t end = item.nextResetDate > 0 ? item.nextResetDate : item.closeDate;
  return item.GetPrice().preSalePrice > 0 && end > 0 && end <= Work().GetUnixTime();
}

/// What has to happen before it is sold to this player.
std::string ConditionOf(const ShopListing::ShopItem& item) {
  // Every condition other than boss wins is told as a purchase that must come first, with the item
  // looked up by NameOfFirst.
  if (item.info->purchaseConditionType != Define::PurchaseCondition::BossWonCount)
    return engine::FormatText(Data::GetText("SHOP_EVENT_ITEM_RELEASE_ITEM_PURCHASE", false), ShopGoods::NameOfFirst(item));
  // A player without a ranking entry for the event counts as having 0 wins. The text gets the wins
  // still to go: 10 needed and 3 won give 7.
  const auto* ranking = Work().serverSaveData->rankingDictionary.Find(item.shopInfo->eventID);
  const int32_t won = ranking != nullptr ? (*ranking)->bossWonCount.value() : 0;
  return engine::FormatText(Data::GetText("SHOP_EVENT_ITEM_RELEASE_CONDITION", false),
                            item.info->purchaseConditionParams[0] - won);
}

void ShowName(MenuSprite& row, const ShopListing::ShopItem& item) {
  const int32_t goodsID = GoodsOf(item), num = item.info->items.front().num;
  // Null both for goods that are no character and for a character without master data; the plain
  // reward name is used then.
  CharacterInfo* character = Reward::GetType(goodsID) == RewardType::Character ? Data::GetCharacterInfo(goodsID) : nullptr;
  // When the player already has a thing that can be owned only once, the row leaves out the " ×3"
  // that would otherwise follow the name for a count of 3.
  const bool once = WorkArea::IsItemOnlyHaveOne(goodsID) && Reward::GetNumPossessions(goodsID) > 0;
  row.SetText((character != nullptr ? character->formalName() : Reward::GetName(goodsID)) +
                  (num > 1 && !once ? " ×" + engine::ToText(num, "N0") : ""),
              "text_item_name");
  // Looked up by the base ID and not by the goods ID, so owning the same base under another ID is
  // enough to drop the sign.
  row.SetShown(character != nullptr && !Work().serverSaveData->characterDictionary.Contains(character->baseID), "guide_notyet");
}

void ShowPrice(MenuSprite& row, const ShopListing::ShopItem& item, Task* owner) {
  const ShopListing::Price& price = item.GetPrice();
  ShopGoods::SetMoney(row, ShopItemPurchase::MoneyIDOf(*item.info, price.moneyType), "texture_item_money", owner);
  // Paid coins will do as well.
  const bool either = item.info->moneyType == MoneyType::FreeGameMoney;
  row.SetShown(either, "texture_item_money_sub");
  if (either) ShopGoods::SetMoney(row, Define::ITEM_ID_CHAGED_GAME_MONEY, "texture_item_money_sub", owner);
  const bool onSale = price.preSalePrice > 0;
  row.SetText(engine::FormatText("{0:N0}", price.price), "text_item_price");
  row.SetColor(onSale ? Color(238, 17, 17) : Color(34, 34, 34), "text_item_price");
  // One part serves two signs: a running sale takes it first, and a closing date uses it only in
  // this one shop.
  const bool leaving = item.shopInfo->ID == Define::SHOP_ID_HIHOUDO && item.closeDate > 0;
  row.SetShown(onSale || leaving, "guide_sale");
  row.SetImage(onSale ? "guide_sale" : "guide_limited", "guide_sale");
  for (const std::string_view part : {"text_item_price_sale", "text_item_percent_sale"}) row.SetShown(onSale, part);
  if (!onSale) return;
  // Despite its name, this part gets the price from before the sale; "text_item_price" has the one
  // to pay.
  row.SetText(engine::FormatText("{0:N0}", price.preSalePrice), "text_item_price_sale");
  // The early return above keeps the divisor over 0. The share is cut down to a whole number
  // before it is subtracted, so a discount that is not whole is rounded up: 300 instead of 400
  // gives 25%OFF, 200 instead of 300 gives 34%OFF.
  row.SetText(engine::FormatText("{0}%OFF", 100 - static_cast<int32_t>(static_cast<float>(price.price) /
                                                                       static_cast<float>(price.preSalePrice) * 100)),
              "text_item_percent_sale");
}

/// Sold out, more to come, or nobody knows.
void ShowStock(MenuSprite& row, const ShopListing::ShopItem& item) {
  // While the total stock still holds some, the plain sold-out sign replaces the item's own
  // choice. An icon type that is neither of the two below leaves just the sold-out base.
  const bool soldOut = ShopGoods::IsSoldOut(item), more = item.info->limitTotalCount >= 0 && item.totalStock > 0;
  const auto icon = more ? Define::SoldOutIconType::SoldOut : item.info->soldOutIconType;
  row.SetShown(!soldOut, "base");
  row.SetShown(soldOut, "base_soldout");
  row.SetShown(soldOut && icon == Define::SoldOutIconType::SoldOut, "guide_soldout");
  row.SetShown(soldOut && icon == Define::SoldOutIconType::ArrivalUndecided, "guide_undecided");
  // -1 stands for goods without a counted stock, so the number is hidden for them.
  row.SetShown(item.stock != -1, "base_stock");
  row.SetText(engine::ToText(item.stock), "text_item_value");
}

void ShowMove(MenuSprite& row, const SpecialMoveInfo* move) {
  row.SetShown(move != nullptr, "contents_1");
  if (move == nullptr) return;
  ShowMoveSigns(row, *move);
  row.SetText(engine::ToText(move->power), "text_power");
  row.SetShown(move->TPCost > 0, "tp");
  row.SetText(engine::ToText(move->TPCost), "text_tp_value");
}
}  // namespace

// The first condition parameter is read as an item ID within the same shop. An unknown ID gives an
// empty name.
std::string ShopGoods::NameOfFirst(const ShopListing::ShopItem& item) {
  const ShopItemInfo* first = Data::GetShopItemInfo(item.shopInfo->ID, item.info->purchaseConditionParams[0]);
  return first != nullptr ? Reward::GetName(first->items.front().ID) : "";
}

const SpecialMoveInfo* ShopGoods::MoveOf(const ShopListing::ShopItem& item) {
  const SecretBookInfo* book = Data::GetSecretBookInfo(GoodsOf(item));
  return book != nullptr ? book->specialMoveInfo : nullptr;
}

bool ShopGoods::IsTraded(const ShopItemInfo& info) {
  return info.moneyType == MoneyType::Item || info.moneyType == MoneyType::EventMoney;
}

int32_t ShopGoods::FindTradedMoney(const ShopListing::Category& page) {
  const auto traded = std::ranges::find_if(page.shopItemList, [](const auto& item) { return IsTraded(*item->info); });
  return traded != page.shopItemList.end() ? (*traded)->info->moneyID : -1;
}

// Three separate reasons: no stock, a sale that has ended, or a thing that can be owned once and
// already is. A stock of -1 does not count as sold out.
bool ShopGoods::IsSoldOut(const ShopListing::ShopItem& item) {
  return item.stock == 0 || IsSaleOver(item) ||
         (WorkArea::IsItemOnlyHaveOne(GoodsOf(item)) && Reward::GetNumPossessions(GoodsOf(item)) > 0);
}

// The kind of purchase limit is looked at first, then weekdays, boost and closing date in that
// order. A daily item without weekdays that is no boost item gets "guide_arrive_limited" with a
// closing date and "guide_arrive_daily" without one. In the default case the same item without a
// closing date gets no sign at all, and ShowRow hides the part.
std::string_view ShopGoods::GetArrivalSign(const ShopListing::ShopItem& item) {
  const ShopItemInfo& info = *item.info;
  const bool someDays = std::ranges::any_of(info.dayofweek, [](Define::DayOfWeek day) { return day != Define::DayOfWeek::None; });
  // Boost items that are traded are treated like other goods here.
  const bool boost = Reward::GetItemType(GoodsOf(item)) == Reward::ItemType::BoostItem && !IsTraded(info);
  using Limit = Define::PurchaseLimitType;
  switch (info.purchaseLimitType) {
    case Limit::Month: return "guide_arrive_monthly";
    case Limit::Week:
      return MoveOf(item) != nullptr && info.limitTotalCount >= 1 ? "guide_arrive_limited_2" : "guide_arrive_weekly";
    case Limit::Day:
      return someDays ? "guide_today_only" : boost || item.closeDate <= 0 ? "guide_arrive_daily" : "guide_arrive_limited";
    case Limit::Limited: return "guide_arrive_limited";
    default:
      return someDays ? "guide_today_only" : boost ? "guide_arrive_daily" : item.closeDate > 0 ? "guide_arrive_limited" : "";
  }
}

void ShopGoods::ShowRow(MenuSprite& row, const ShopListing::ShopItem& item, Task* owner) {
  ShowMove(row, MoveOf(item));
  ShowName(row, item);
  ShowPrice(row, item, owner);
  ShowStock(row, item);
  const std::string_view sign = GetArrivalSign(item);
  row.SetShown(!sign.empty(), "guide_arrive");
  if (!sign.empty()) row.SetImage(sign, "guide_arrive");
  // With nothing below it, the name stands beside its price.
  const bool alone = sign.empty() && item.stock == -1 && MoveOf(item) == nullptr;
  // The 0 matters as much as the offset: it puts the name back when the row is filled with an item
  // that has a sign, a stock or a move.
  row.SetPositionOffset({0, alone ? -16.0F : 0, 0}, "text_item_name");
  // An unmet condition is told on the row for traded goods alone; OnBuyButton checks it for
  // whatever is selected.
  const bool waits = IsTraded(*item.info) && !item.IsPurchasesConditionAchieved();
  row.SetShown(waits, "guide_condition");
  if (waits) row.SetText(ConditionOf(item), {"text_condition", "guide_condition"});
  row.SetShown(item.entity->brandNew.value(), "notice");
}

// Money without an icon leaves the part as it was. Otherwise the texture is requested for `owner`
// before it is set on the sprite.
void ShopGoods::SetMoney(MenuSprite& sprite, int32_t moneyID, const PartAddress& part, Task* owner) {
  const std::string texture = IconOf(moneyID);
  if (texture.empty()) return;
  Task::resourceLoader()->LoadRsTexture(texture, owner);
  sprite.SetTexture(texture, part);
}

}  // namespace Orvane
