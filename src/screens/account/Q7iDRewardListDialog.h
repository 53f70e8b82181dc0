#pragma once

#include "ui/Dialog.h"

namespace Orvane {

class ItemGetDialog;
struct Q7iDInfo;

/// What each rank of the linked account brings. Rewards that the player has got carry a stamp.
class Q7iDRewardListDialog final : public Dialog {
 public:
  Q7iDRewardListDialog();
  /// Tells that the player has reached a rank, and what it brings.
  static engine::Own<ItemGetDialog> TellOfRank(const Q7iDInfo& rank);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using Dialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  enum : int32_t { CHILD_MENU_DETAIL = 100, CHILD_MENU_CHARACTER = 101 };
};

}  // namespace Orvane
