#pragma once

#include "backend/requests/ShopRequests.h"

namespace Orvane::Network::Connector {

/// Buys a line of a character of home.
class HomeCharacterVoiceUnlock final : public ShopItemPurchase {
 public:
  HomeCharacterVoiceUnlock(std::shared_ptr<ShopListing::ShopItem> shopItem, Define::MoneyType moneyType, int32_t unlockVoiceID);

 private:
  void OnPurchaseIngameCurrency() override;

  const int32_t f_unlockVoiceID;
};

}  // namespace Orvane::Network::Connector
