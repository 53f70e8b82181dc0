#pragma once

#include "masterdata/Rewards.h"

#include <cstdint>
#include <vector>

namespace Orvane {

/// A thing that a stage gives away on the pitch.
struct FixedItem {
  int32_t itemID = -1;
  /// Brought onto the pitch, and picked up by the player's side.
  int32_t entryCount = 0, gainCount = 0;
};

/// What is left to the request that ends the match.
struct MatchEarnings {
  using Rewards = std::vector<DataInfo::Item>;
  struct Item {
    int32_t ID = -1;
    int32_t num = 0;
  };

  /// What the first victory gives, and the third feat of the stage: shown, but not given yet.
  Rewards firstClearItems, achievementCompleteItems;
  /// What the player had no room for.
  std::vector<Item> exceededDropItemList;
};

}  // namespace Orvane
