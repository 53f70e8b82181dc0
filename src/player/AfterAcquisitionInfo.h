#pragma once

#include "player/Reward.h"

#include <span>

namespace Orvane {

/// Gives a batch of rewards and keeps what it did to each character, for the screens that show it afterwards.
class AfterAcquisitionInfo {
 public:
  using Item = Reward::ConvertedItem;
  struct Character {
    int32_t ID = -1;
    /// The player did not have it before the batch.
    bool firstGet = false;
    /// What all copies of the batch bring together, and from where it starts.
    int32_t acquiredLimitBreakExp = 0, startLimitBreakExp = 0;
    /// A copy of it turned into items.
    bool itemConverted = false;
    /// Those that came from this copy.
    std::vector<Item> itemList;
    /// Its place in the batch.
    int32_t index = 0;
  };
  struct Entry {
    int32_t itemID = -1;
    int32_t num = 0;
  };

  /// Of a character as many copies as its number says, one at least.
  void SetInfoAndRewardAdd(Reward::Route route, std::span<const Entry> entries);

  std::vector<Character> characterList;
  /// The type of the first entry.
  Reward::Type rewardType = Reward::Type::None;
};

}  // namespace Orvane
