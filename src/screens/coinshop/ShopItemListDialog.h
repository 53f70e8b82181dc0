#pragma once

#include "backend/requests/GachaRequests.h"
#include "backend/requests/StoreRequests.h"
#include "ui/Dialog.h"

#include <array>

namespace Orvane {

/// The packs of coins on one tab, those for a while on the other. Whoever touches
/// a pack comes to the store, which asks before it takes money.
class ShopItemListDialog final : public Dialog {
 public:
  using ShopItem = std::shared_ptr<ShopListing::ShopItem>;
  /// Where the player goes from here; `None` leaves the shop.
  enum class SelectItem : int32_t {
    None = -1, CommercialOfLaw = 1, OrderOfPayment, OwnMoney = 4, Update, ShopItemDetail, Reward
  };

  ShopItemListDialog(engine::Own<Network::Connector::ShopItemGet> shop, Define::PurchaseAgeType ageType, bool limited);

  SelectItem GetSelectedItem() const { return f_selectedItem; }
  /// The pack of which the player wants to know more.
  const ShopItem& GetDetailItem() const { return f_detailItem; }
  /// Of the two kinds of packs, those that are sold for a while.
  bool IsLimitedShown() const { return f_limited; }
  /// Ranks of the account that the purchase has brought.
  const std::vector<const Q7iDInfo*>& GetReachedRanks() const { return f_reachedRanks; }
  /// "3 days left", or by the second.
  static std::string GetPeriodText(int64_t closeUnixTime, int64_t unixTime);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnUpdate() override;
  using Dialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_BUY_COMPLETE, CHILD_MENU_STORE };

  MenuSprite& sprite() const { return *f_menuSprites[SPRITE_DIALOG]; }
  const std::vector<ShopItem>& packs() const { return f_packs[f_limited]; }
  void ShowPacks(bool limited);
  void UpdateTabs();
  void Leave(SelectItem selectedItem);
  void OpenStore(const ShopItem& shopItem);
  void ConnectShopItemPurchase(const ShopItem& shopItem);
  void OpenBuyComplete(const ShopItemInfo& pack);

  const engine::Own<Network::Connector::ShopItemGet> f_shop;
  const Define::PurchaseAgeType f_ageType;
  /// Always sold, and for a while.
  std::array<std::vector<ShopItem>, 2> f_packs;
  bool f_limited;
  SelectItem f_selectedItem = SelectItem::None;
  ShopItem f_detailItem, f_chosenItem;
  engine::Ref<TopYesNoDialog> f_storeDialog;
  std::vector<const Q7iDInfo*> f_reachedRanks;
};

/// All that is in one pack. Tickets tell what a draw with them can bring.
class MoneyShopDetailDialog final : public Dialog {
 public:
  explicit MoneyShopDetailDialog(std::shared_ptr<ShopListing::ShopItem> shopItem);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  using Dialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  enum : int32_t { CHILD_MENU_GACHA_PROBABILITY = 100, CHILD_MENU_SCOUT_PROBABILITY = 200, CHILD_MENU_REWARD = 300 };

  void OpenProbability(int32_t itemID);

  const std::shared_ptr<ShopListing::ShopItem> f_shopItem;
  std::vector<DataInfo::Item> f_itemList;
  engine::Own<Network::Connector::GachaGet> f_gachaGet;
  /// The rates are there, the rest of the line-up is on its way.
  bool f_gachaSheetLoading = false;
};

}  // namespace Orvane
