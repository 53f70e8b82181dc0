#pragma once

#include "ui/Dialog.h"

namespace Orvane {

/// Where to look in a ranking: around the player, or at fifty places.
class RankingJumpDialog final : public Dialog {
 public:
  static constexpr int32_t AROUND_SELF = 0, PAGE_NUM = 20;

  /// `placed`: the player has a place there.
  explicit RankingJumpDialog(bool placed);

  /// `AROUND_SELF`, or the page from 1 on. -1 when the player has chosen none.
  int32_t page() const { return f_page; }
  static std::string GetName(int32_t page);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using Dialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  const bool f_placed;
  int32_t f_page = -1;
};

}  // namespace Orvane
