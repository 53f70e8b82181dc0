#pragma once

#include "match/gimmicks/ItemLottery.h"
#include "rules/MatchRewardsTypes.h"

#include <array>
#include <vector>

namespace Orvane {

struct FixedItemListInfo;
struct GameSnapshot;

/// Brings what a stage gives away onto the pitch: of each thing so many between two turns, so many at once, and so many in a
/// whole match. Who wins keeps what the side has picked up.
class GameFixedItemGimmick final : public ItemLottery {
 public:
  using ItemData = FixedItem;

  GameFixedItemGimmick() : ItemLottery({GridLottery::Area::All, {}}) {}

  /// Without such a list nothing ever comes.
  void Initialize(int32_t fixedItemListID);
  bool IsFixedItemEnabled() const { return f_list != nullptr; }
  void AddItem();

  const std::vector<ItemData>& items() const { return f_items; }
  void AddGainCount(int32_t itemID);

  void Store(GameSnapshot& snapshot) const;
  void Restore(const GameSnapshot& snapshot);

 private:
  void EntryItems(ItemData& item, int32_t entryCount);

  const FixedItemListInfo* f_list = nullptr;
  std::vector<ItemData> f_items;
};

}  // namespace Orvane
