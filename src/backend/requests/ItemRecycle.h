#pragma once

#include "backend/requests/ServerConnector.h"

#include <memory>
#include <optional>
#include <vector>

namespace Orvane {
class EquipmentEntity;
}

namespace Orvane::Network::Connector {

/// Turns things that the player has into coins of their kind. Either all of them go, or none.
class ItemRecycle final : public ServerConnector {
 public:
  enum CustomErrorId : int32_t {
    CUSTOM_ERROR_ID_EXCHANGE_ITEM_LIMIT_OVER,
    CUSTOM_ERROR_ID_CAN_NOT_EXCHANGE_ITEM,
    CUSTOM_ERROR_ID_RECYCLE_ITEM_SHORTAGE,
  };
  struct Item {
    int32_t itemID = -1, itemNum = 0;
    /// For equipment, the piece itself.
    std::shared_ptr<EquipmentEntity> equipmentEntity;
  };

  explicit ItemRecycle(std::vector<Item> exchangeItemList)
      : ServerConnector("ItemRecycle", ApiType::ItemRecycle), f_exchangeItemList(std::move(exchangeItemList)) {}
  static ErrorInfo::Table CustomErrorInfos();

  /// What the player has got: an entry for each kind of coin.
  std::vector<Item> exchangedItemList;

 private:
  void OnStartConnect() override;
  std::optional<CustomErrorId> Check() const;
  void Exchange(const Item& item);

  const std::vector<Item> f_exchangeItemList;
};

}  // namespace Orvane::Network::Connector
