#pragma once

#include "player/ShopListing.h"
#include "ui/Menu.h"

namespace Orvane {

class CoinSelectDialog;
class YesNoDialog;

/// An opponent that has won again and again would play below its strength, for some coins. The exit code tells what came of it.
class WeakenOffer final : public Menu {
 public:
  enum : int32_t { EXIT_CODE_DECLINED, EXIT_CODE_NOT_PAID, EXIT_CODE_WEAKENED };

  void OnAwake() override;
  void OnStart() override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_QUESTION, CHILD_MENU_COINS };

  void ConnectShopItemGet();
  void SelectMoney();
  void ConnectShopItemPurchase(Define::MoneyType moneyType);

  engine::Ref<YesNoDialog> f_yesNoDialog;
  engine::Ref<CoinSelectDialog> f_coinSelectDialog;
  std::shared_ptr<ShopListing::ShopItem> f_shopItem;
};

}  // namespace Orvane
