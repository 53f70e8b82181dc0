#pragma once

#include "ui/Dialog.h"

namespace Orvane {

/// Asks whether a character may reach higher levels for that many points, which the header shows beside it.
class LevelCapReleaseDialog final : public HeaderDialog {
 public:
  LevelCapReleaseDialog(int32_t nowLevel, int32_t newLevel, int32_t cost);

  void OnMenuSpriteSet() override;

 private:
  const int32_t f_nowLevel, f_newLevel, f_cost;
};

}  // namespace Orvane
