#pragma once

#include "backend/requests/StoreRequests.h"
#include "ui/Dialog.h"

#include <deque>

namespace Orvane {

class MoneyShopDetailDialog;
class ShopItemListDialog;

/// The shop for paid coins. It has no picture of its own: one dialog leads to the next, from the question of how old the
/// player is to the packs and what belongs to them. `Header::CallRealMoneyShop` opens it, in front of anything.
class RealMoneyShop final : public Menu {
 public:
  /// `openLimit`: the packs that are not always there come first.
  explicit RealMoneyShop(bool openLimit) : f_openLimit(openLimit) {}

  void OnAwake() override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t {
    CHILD_MENU_AGE, CHILD_MENU_PERMISSION, CHILD_MENU_ITEM_LIST, CHILD_MENU_PAGE, CHILD_MENU_RANK, CHILD_MENU_NOTICE
  };

  void OnAgeConfirmed();
  void ConnectShopItemGet();
  void ConfirmPermission();
  void OpenItemList();
  void OnItemListClosed();
  /// One after the other, then the way out.
  void TellOfRanks();
  void Notify(std::string_view textID);
  void End();
  /// Between two dialogs the first gives the header back.
  void Continue(void (RealMoneyShop::*next)());

  bool f_openLimit;
  /// Kept nowhere: the next visit asks again.
  Define::PurchaseAgeType f_ageType = Define::PurchaseAgeType::Under16;
  engine::Own<Network::Connector::ShopItemGet> f_shopItemGet;
  engine::Ref<Dialog> f_dialog;
  engine::Ref<ShopItemListDialog> f_itemList;
  std::deque<const Q7iDInfo*> f_reachedRanks;
};

/// How old is whoever pays? `Item_1` under 16, `Item_2` under 20, `Item_3` older.
class AgeVerificationDialog final : public Dialog {
 public:
  AgeVerificationDialog();

  void OnAwake() override;
  void OnMenuSpriteSet() override;
};

/// Tells the young what they may still spend this month.
class BuyPermissionDialog final : public Dialog {
 public:
  explicit BuyPermissionDialog(int64_t limit);

  void OnMenuSpriteSet() override;

 private:
  const int64_t f_limit;
};

}  // namespace Orvane
