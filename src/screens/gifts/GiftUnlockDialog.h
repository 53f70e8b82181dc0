#pragma once

#include "backend/requests/ShopRequests.h"
#include "screens/stage/UnlockDialog.h"

namespace Orvane {

/// How long a gift still needs, and what makes it arrive at once. Its owner buys what was picked.
class GiftUnlockDialog final : public UnlockDialog {
 public:
  GiftUnlockDialog(int64_t arrivalTime, bool rare) : f_arrivalTime(arrivalTime), f_rare(rare) {}

  /// Null before a row was picked.
  std::shared_ptr<ShopListing::ShopItem> GetSelectedShopItem() const;
  /// Shows what the player can pay with what he owns now.
  void UpdateMenuContent();

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpened(int32_t groupNo) override;
  void OnBackKey() override;

 private:
  void ShowTickets(int32_t itemID);

  /// In the last seconds nothing can be bought any more.
  static constexpr int32_t GROUP_CAR = 1, TIME_AUTO_CLOSE = 5;

  const int64_t f_arrivalTime;
  const bool f_rare;
  engine::Own<Network::Connector::ShopItemGet> f_shopItemGet;
  /// The shop has not answered yet.
  bool f_asking = true;
  std::vector<std::shared_ptr<ShopListing::ShopItem>> f_shopItemList;
  engine::Ref<MenuSprite> f_car;
};

}  // namespace Orvane
