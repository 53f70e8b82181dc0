#pragma once

#include <cstdint>

namespace Orvane {

class BoostItemEntity;

/// Boosts: nobody carries them. They work from the moment they are given, for the minutes that the item says; those of an
/// event in its matches, all others everywhere. Time 0 is now.
struct Item {
  enum class BoostItemStatus : int32_t {
    None,
    UsingSame,
    UsingDifferent,  ///< another item with the same effect, which would end
  };

  /// Does nothing for what is no boost. Whoever uses one saves.
  static void Use(int32_t itemID, int64_t unixTime = 0);
  /// The boost that has the same effect at that moment, null without one.
  static const BoostItemEntity* FindWorking(int32_t itemID, int64_t unixTime = 0);
  static BoostItemStatus GetBoostItemStatus(int32_t itemID, int64_t unixTime = 0);
  /// A boost that works already would go on for more than a day.
  static bool IsEffetTimeExcessOfBoostItem(int32_t itemID, int64_t unixTime = 0);
};

}  // namespace Orvane
