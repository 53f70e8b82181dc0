#pragma once

#include "ui/Dialog.h"

namespace Orvane {

/// Up to six ways to unlock something: prices, progress towards a goal, or a figure to own. It reports the row that was
/// picked as `Item_1` to `Item_6`; what that means, and whether it is enough, is up to its owner.
class UnlockDialog : public HeaderDialog {
 public:
  enum class ContentType : int32_t { Point, ChargedGameMoney, FreeGameMoney, Ticket, Gauge, Figure, Fan, Achievement, Num };

  struct MenuContent {
    /// Drawn as available.
    bool enabled = false;
    ContentType contentType{};
    std::string label;
    /// The price, the present count, or the character's ID.
    int32_t cost = 0;
    /// The count to reach.
    int32_t max = -1;
    std::string iconTextureName1, iconTextureName2;
    /// That the figure needs.
    int32_t level = 1;
    std::string text;
  };

  UnlockDialog() : UnlockDialog(std::vector<MenuContent>{}) {}
  explicit UnlockDialog(std::vector<MenuContent> menuContentList);

  /// Draws the rows again.
  virtual void UpdateMenuContent();
  void InvalidateMenuContent();
  void EnableMenuContent();
  void DisableMenuContent();

 protected:
  std::vector<MenuContent> f_menuContentList;
};

}  // namespace Orvane
