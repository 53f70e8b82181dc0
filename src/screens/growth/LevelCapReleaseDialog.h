#pragma once

#include "ui/Dialog.h"

namespace Orvane {

struct LevelCapInfo;

/// What the player lacks for it, as a question whether to buy that. Empty when nothing is missing.
std::string GetLevelCapShortage(const LevelCapInfo& step);
/// The page of the main shop that has it. Without points nothing else can be bought there.
int32_t GetShopPageFor(const LevelCapInfo& step);

/// Asks whether a character may reach higher levels for that many points.
class LevelCapReleaseDialog final : public TopDialog {
 public:
  LevelCapReleaseDialog(int32_t nowLevel, int32_t newLevel, int32_t cost);

  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnLateDestroy() override;

 private:
  const int32_t f_nowLevel, f_newLevel, f_cost;
};

}  // namespace Orvane
