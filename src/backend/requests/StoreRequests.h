#pragma once

#include "backend/requests/ShopRequests.h"

namespace Orvane {
struct Q7iDInfo;
}

namespace Orvane::Network::Connector {

/// Brings what was paid for in the device's store and has not arrived.
class ShopItemRecover final : public ServerConnector {
 public:
  enum class Type : int32_t {
    ForcedRecovery,           ///< the player asks for it, and is told what came of it
    ProductTransactionExist,  ///< something must arrive before more can be bought
  };
  explicit ShopItemRecover(Type type) : ServerConnector("ShopItemRecover", ApiType::ShopItemRecover), f_type(type) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  enum : int32_t {
    CUSTOM_ERROR_ID_SHOP_RECOVER_ABORTED_TRANSACTION_NO_EXISTS, CUSTOM_ERROR_ID_SHOP_RECOVER_SUCCESSED,
    CUSTOM_ERROR_ID_SHOP_RECOVER_FAILED, CUSTOM_ERROR_ID_SHOP_RECOVER_ABORTED_TRANSACTION_EXISTS
  };
  enum : int32_t {
    HANDRING_SHOP_PRODUCT_TRANSACTION_EXISTS, HANDRING_SHOP_RECOVER_ABORTED_TRANSACTION_NO_EXISTS,
    HANDRING_SHOP_RECOVER_SUCCUSSED
  };

  void OnStartConnect() override;
  void OnInterruptHandling(int32_t handlingNo) override;
  void Recover();

  const Type f_type;
  bool f_recoverableItemExisted = false;
};

/// Buys a pack of coins in the device's store. Whenever the answer gets lost, the store is asked how often the pack was bought
/// before anything is paid again.
class StorePurchase final : public ServerConnector {
 public:
  /// `shop` has listed the pack; what is paid counts there at once.
  StorePurchase(engine::Own<ShopItemGet> shop, std::shared_ptr<ShopListing::ShopItem> shopItem,
                Define::PurchaseAgeType purchaseAgeType);
  static ErrorInfo::Table CustomErrorInfos();

  /// Ranks of the player's account that it has lifted him to. What they bring waits in the present box.
  std::vector<const Q7iDInfo*> q7iDRewardList;

 private:
  enum : int32_t {
    CUSTOM_ERROR_ID_SHOP_AMOUNT_MONEY_OVER = 0, CUSTOM_ERROR_ID_SHOP_MONTH_CHANGED = 1,
    CUSTOM_ERROR_ID_SHOP_ITEM_POSSESSION_OVER = 2, CUSTOM_ERROR_ID_SHOP_RECOVER_SUCCUSSED = 7,
    CUSTOM_ERROR_ID_RESET_DATE_OVER = 9, CUSTOM_ERROR_ID_SHOP_CLOSED = 10, CUSTOM_ERROR_ID_SHOP_ITEM_NO_EXIST = 13
  };
  enum : int32_t { HANDRING_NO_CONFIRMED_RECOVER = 1 };

  void OnStartConnect() override;
  void OnInterruptHandling(int32_t handlingNo) override;
  ErrorCode FindObstacle() const;
  void Purchase();
  void OnPurchaseFailed(Failure& failure);
  void OnPurchased();
  void UpdateRank();

  const engine::Own<ShopItemGet> f_shop;
  const std::shared_ptr<ShopListing::ShopItem> f_shopItem;
  const Define::PurchaseAgeType f_purchaseAgeType;
  /// Before this one.
  const int32_t f_numPurchases;
  bool f_repeated = false;
  engine::Json f_numBeforePossessions;
};

/// The picture of the best that the shop for coins has for this player now. It changes nothing, and is content with answers of
/// the last hour.
class ShopItemIconGet final : public ServerConnector {
 public:
  ShopItemIconGet() : ServerConnector("ShopItemIconGet", ApiType::ShopItemIconGet) {}
  static ErrorInfo::Table CustomErrorInfos();

  /// Null when everything is sold out.
  const ShopItemIconInfo* icon = nullptr;

 private:
  struct Candidate {
    const ShopItemIconInfo* icon;
    ShopListing::ShopItem item;
    std::vector<int64_t> paymentDates;
  };

  void OnStartConnect() override;
  void FindCandidates();
  void GetPurchaseCount(size_t index);
  void GetPaymentHistories(int32_t monthsAgo);
  void Choose();

  /// The best first.
  std::vector<Candidate> f_candidates;
};

}  // namespace Orvane::Network::Connector
