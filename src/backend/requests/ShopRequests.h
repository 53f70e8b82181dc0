#pragma once

#include "backend/requests/ServerConnector.h"
#include "player/AfterAcquisitionInfo.h"
#include "player/ShopListing.h"

#include <map>

namespace Orvane {
class StageEntity;
struct StageInfo;
}

namespace Orvane::Network::Connector {

/// What a shop sells now. Things for coins are only listed when the backend sells them too, at its price, and things for real
/// money when the device's store does.
class ShopItemGet final : public ServerConnector {
 public:
  explicit ShopItemGet(int32_t shopID) : ServerConnector("ShopItemGet", ApiType::ShopItemGet), f_shopID(shopID) {}
  static ErrorInfo::Table CustomErrorInfos();
  /// After a purchase the kept answers are old.
  static void ClearCache(int32_t shopID);
  /// What the player has paid in the device's store in the month of `unixTime`, or in one before it.
  static KvSystem::TalliskCall PaymentHistories(int64_t unixTime, int32_t monthsAgo);

  ShopListing response;

 private:
  enum : int32_t { CUSTOM_ERROR_ID_SHOP_CLOSED = 0, PRODUCTS_A_PAGE = 30 };
  struct Product {
    int32_t productID = -1;
    std::vector<ShopListing::Price> priceList;
    // As the store knows it.
    std::string sku;
    int32_t numPurchases = 0;
    std::vector<int64_t> paymentDates;
  };

  void OnStartConnect() override;
  void OnCacheClear() override { ClearCache(f_shopID); }
  void CreateShopItemList();
  bool Sells(std::initializer_list<Define::MoneyType> moneyTypes) const;
  void GetProducts(Define::MoneyType moneyType, int32_t page);
  void OnProducts(Define::MoneyType moneyType, const engine::Json& reply);
  void GetStoreProducts(const std::string& cursor);
  void GetPurchaseCount(size_t index);
  void GetPaymentHistories(int32_t monthsAgo);
  void ExcludeUnnecessaryShopItem();
  void Finish();

  const int32_t f_shopID;
  std::map<int32_t, Product> f_products;
  std::vector<int32_t> f_storeItemIDs;
};

/// Buys something in a shop: checks by the backend's clock, pays, hands over and saves, all in one step. What does not fit into
/// the player's bags waits in the present box.
class ShopItemPurchase : public ServerConnector {
 public:
  ShopItemPurchase(int32_t shopID, std::shared_ptr<ShopListing::ShopItem> shopItem, int32_t numPurchases,
                   Define::MoneyType moneyType);
  static ErrorInfo::Table CustomErrorInfos();
  /// The item that pays in such money.
  static int32_t MoneyIDOf(const ShopItemInfo& info, Define::MoneyType moneyType);
  /// What the player has of everything in it, in pairs, for the log.
  static engine::Json CountPossessions(const ShopItemInfo& info);

  /// The goods went to the present box.
  bool mailSent = false;
  /// Something new has come into the shop.
  bool arrived = false;
  AfterAcquisitionInfo afterAcquisitionInfo;

 protected:
  /// What else speaks against the purchase, or no error.
  virtual ErrorCode FindObstacle() const { return {}; }
  /// It can be paid for: hands over what it is.
  virtual void OnPurchaseIngameCurrency();
  /// All is saved.
  virtual void OnSold() { SetSuccess(); }

  int64_t price() const;

  const int32_t f_numPurchases;
  const std::shared_ptr<ShopListing::ShopItem> f_shopItem;
  const Define::MoneyType f_moneyType;
  const int32_t f_moneyID;

 private:
  enum : int32_t {
    CUSTOM_ERROR_ID_SHORTAGE_RANKING_MONEY = 3, CUSTOM_ERROR_ID_PURCHASE_CONDITION = 4, CUSTOM_ERROR_ID_RESET_DATE_OVER = 9,
    CUSTOM_ERROR_ID_SHOP_CLOSED = 10
  };
  enum : int32_t { HANDRING_NO_CONFIRMED_BOOST_ITEM = 0 };

  void OnStartConnect() override;
  void OnInterruptHandling(int32_t handlingNo) override;
  void OnCacheClear() override { ShopItemGet::ClearCache(f_shopID); }
  /// Nothing has changed yet when it fails.
  bool Check();
  bool CheckMoney();
  void Purchase();
  bool HasRoom() const;
  void OnPurchased();
  bool IsPaidInCoins() const {
    return f_moneyType == Define::MoneyType::FreeGameMoney || f_moneyType == Define::MoneyType::ChargedGameMoney;
  }

  const int32_t f_shopID;
  /// The player knows that one of the kind works already.
  bool f_boostItemUseEnabled = false;
};

/// The next match on a stage is against a weaker opponent.
class OpponentWeakening final : public ShopItemPurchase {
 public:
  OpponentWeakening(std::shared_ptr<ShopListing::ShopItem> shopItem, Define::MoneyType moneyType, const StageInfo& stage);

 private:
  void OnPurchaseIngameCurrency() override;

  const StageInfo& f_stage;
};

/// More matches on a training ground. They do not end with the day.
class TrainingGroundChallengeAdd final : public ShopItemPurchase {
 public:
  TrainingGroundChallengeAdd(std::shared_ptr<ShopListing::ShopItem> shopItem, Define::MoneyType moneyType, int32_t areaID,
                             int32_t numPurchases);

 private:
  void OnPurchaseIngameCurrency() override;

  const int32_t f_areaID;
};

/// A stage of a training ground that is closed today. Its match costs no ticket then.
class TrainingGroundStageUnlock final : public ShopItemPurchase {
 public:
  TrainingGroundStageUnlock(std::shared_ptr<ShopListing::ShopItem> shopItem, Define::MoneyType moneyType, int32_t unlockStageID);

 private:
  void OnPurchaseIngameCurrency() override;

  const int32_t f_unlockStageID;
};

/// A closed way on the map: as many of one product as it costs coins.
class MapStageUnlock final : public ShopItemPurchase {
 public:
  MapStageUnlock(std::shared_ptr<ShopListing::ShopItem> shopItem, int32_t cost, Define::MoneyType moneyType,
                 std::shared_ptr<StageEntity> stage);

 private:
  void OnPurchaseIngameCurrency() override;

  const std::shared_ptr<StageEntity> f_stage;
};

/// Room for more friends.
class FriendLimitRelease final : public ShopItemPurchase {
 public:
  FriendLimitRelease(std::shared_ptr<ShopListing::ShopItem> shopItem, Define::MoneyType moneyType);

 private:
  ErrorCode FindObstacle() const override;
  void OnPurchaseIngameCurrency() override;
  void OnSold() override;
};

/// The rivals of a league come once more today.
class RankingBossCall final : public ShopItemPurchase {
 public:
  RankingBossCall(std::shared_ptr<ShopListing::ShopItem> shopItem, int32_t rankingID, const StageInfo& rankingBossStageInfo,
                  Define::MoneyType moneyType);

 private:
  ErrorCode FindObstacle() const override;
  void OnPurchaseIngameCurrency() override;

  const int32_t f_rankingID;
  const StageInfo& f_rankingBossStageInfo;
};

/// A parcel of the fans arrives at once.
class GiftExpressChange final : public ShopItemPurchase {
 public:
  GiftExpressChange(std::shared_ptr<ShopListing::ShopItem> shopItem, int32_t giftIndex, Define::MoneyType moneyType);

 private:
  void OnPurchaseIngameCurrency() override;

  const int32_t f_giftIndex;
};

}  // namespace Orvane::Network::Connector
