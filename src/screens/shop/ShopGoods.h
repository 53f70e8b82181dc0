#pragma once

#include "graphics/PartAddress.h"
#include "player/ShopListing.h"

namespace Orvane {

class MenuSprite;
class Task;
struct SpecialMoveInfo;

/// What a shop's shelf tells about its goods.
struct ShopGoods {
  /// What has to be bought here before it, where its condition is such a thing.
  static std::string NameOfFirst(const ShopListing::ShopItem& item);
  /// Which move a book teaches; null for anything else.
  static const SpecialMoveInfo* MoveOf(const ShopListing::ShopItem& item);
  /// Paid with coins of an event or with things that the player carries.
  static bool IsTraded(const ShopItemInfo& info);
  /// What the first such thing of a page is traded for; -1 without one.
  static int32_t FindTradedMoney(const ShopListing::Category& page);
  /// Nothing of it can be bought now.
  static bool IsSoldOut(const ShopListing::ShopItem& item);
  /// The sign of when more of it comes, or of how long it stays. Empty for what is always there.
  static std::string_view GetArrivalSign(const ShopListing::ShopItem& item);

  /// All but its picture.
  static void ShowRow(MenuSprite& row, const ShopListing::ShopItem& item, Task* owner);
  static void SetMoney(MenuSprite& sprite, int32_t moneyID, const PartAddress& part, Task* owner);
};

}  // namespace Orvane
