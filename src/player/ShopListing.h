#pragma once

#include "masterdata/Shops.h"

#include <memory>
#include <vector>

namespace Orvane {

class ShopEntity;

/// What one shop sells to this player at a moment: its pages, with prices, stocks and ends.
struct ShopListing {
  struct Price {
    Define::MoneyType moneyType = Define::MoneyType::None;
    int32_t price = 0;
    /// -1 without a sale.
    int32_t preSalePrice = -1;
    /// As the device's store writes it; empty elsewhere.
    std::string priceText;
  };
  struct ShopItem {
    /// A new period has begun since.
    bool IsUpdateResetDate(int64_t unixTime) const { return nextResetDate != 0 && unixTime >= nextResetDate; }
    bool IsPurchasesConditionAchieved() const;
    const Price* FindPrice(Define::MoneyType moneyType) const;
    /// In the money whose sign stands beside it. What costs free coins has another price, in paid ones.
    const Price& GetPrice() const;
    /// -1 where such money does not buy it.
    int32_t PriceIn(Define::MoneyType moneyType) const;
    /// `num` pieces are gone.
    void ConsumeStock(int32_t num);
    /// What the limits leave of it after the purchases.
    void UpdateStock();
    /// Takes what the device's store tells: purchases in all, and when the last ones were paid.
    void SetStorePurchases(int32_t total, const std::vector<int64_t>& paymentDates, int64_t unixTime);

    const ShopInfo* shopInfo = nullptr;
    const ShopItemInfo* info = nullptr;
    std::shared_ptr<ShopEntity> entity;
    int32_t numPurchases = 0, numTotalPurchases = 0;
    /// What can be bought now, and ever; -1 without a limit.
    int32_t stock = -1, totalStock = -1;
    /// 0 for never.
    int64_t nextResetDate = 0, closeDate = 0;
    std::vector<Price> priceList;
    /// The backend's number of what is paid in coins.
    int32_t productID = -1;
    /// The store's name of what is paid in real money.
    std::string sku;
  };
  struct Category {
    ShopInfo::Category info;
    std::vector<std::shared_ptr<ShopItem>> shopItemList;
  };
  using Limit = Define::PurchaseLimitType;

  /// The sheet of the shop is loaded. Items that the player has never seen get their entry.
  static ShopListing Create(const ShopInfo& shopInfo, int64_t unixTime);
  /// What is sold there and has not been looked at. Nothing as long as the sheet of the shop has not been read.
  static int32_t CountNew(const ShopInfo& shopInfo, int64_t unixTime);
  /// After the backend's prices: sales, stocks and order.
  void Finish();
  std::shared_ptr<ShopItem> Find(int32_t shopItemID) const;
  /// The first of a category, which other screens sell: a boss that comes at once, room for more friends. Null without any.
  std::shared_ptr<ShopItem> FirstOf(Define::ShopItemCategory category) const;
  bool empty() const;

  /// When the present period of a limit began; 0 for those without one.
  static int64_t GetResetUnixTime(Limit limit, int32_t limitParam, int32_t resetHour, int64_t unixTime);
  static int64_t GetNextResetUnixTime(int64_t resetUnixTime, Limit limit);
  /// Some things come only to those who have won, bought or met something.
  static bool CheckArrivalCondition(const ShopItemInfo& info);

  /// What somebody of that age may still spend this month, in yen; -1 without a limit.
  int64_t GetAvailableMoney(Define::PurchaseAgeType purchaseAgeType) const;

  std::vector<Category> shopItemCategoryList;
  /// Arrived since the last visit.
  std::vector<const ShopItemInfo*> newShopItemInfoList;
  /// Real money that the player has paid in `historyYear` and `historyMonth`, in any shop.
  int64_t paidMoney = 0;
  int32_t historyYear = 0, historyMonth = 0;
};

}  // namespace Orvane
