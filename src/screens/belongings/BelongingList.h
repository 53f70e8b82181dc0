#pragma once

#include "screens/items/SpecialMoveSort.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace Orvane {

class EquipmentEntity;

/// One kind of thing that the player has, or one piece of equipment.
struct BelongingItem {
  int32_t ID = -1, num = 0;
  std::shared_ptr<EquipmentEntity> equipmentEntity;
  int32_t order = 0;
  /// To be exchanged, and how many of it.
  bool seleced = false;
  int32_t numRecycles = 0;
};

/// The player's bag, page by page. What is chosen for the exchange stays chosen on every page, until the exchange.
class BelongingList {
 public:
  using Item = std::shared_ptr<BelongingItem>;
  using Items = std::vector<Item>;

  /// What recycled things turn into.
  static constexpr int32_t COIN_ID = 360300131;
  static constexpr int32_t PAGE_ALL = 0, PAGE_FILTER = 3, PAGE_ITEM = 4, PAGE_NUM = 5;

  /// For an exchange, only what is worth coins.
  void Update(int32_t pageNo, const ListSort& sort, bool exchange);
  const Items& items() const { return f_items; }

  // The exchange
  Items GetSelected() const;
  void ResetSelection();
  /// What the chosen things would bring of one kind.
  int64_t CountCoins(int32_t coinID) const;
  /// Some member of some team wears it.
  static bool IsEquipped(const EquipmentEntity& equipmentEntity);

 private:
  void Add(BelongingItem item);
  void AddItems(int32_t pageNo, const ListSort& sort);
  void AddEquipments();
  void AddTickets();
  void AddEventMoney();

  Items f_items, f_exchangeItems;
  bool f_exchange = false;
};

}  // namespace Orvane
