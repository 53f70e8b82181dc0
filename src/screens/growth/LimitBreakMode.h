#pragma once

#include "screens/growth/GrowthValues.h"
#include "screens/growth/StrengtheningMode.h"

namespace Orvane {

class LimitBreakDemo;

/// Materials bring a character beyond its limits, nine times at most, and each time it gets better at everything.
class LimitBreakMode final : public MaterialMode {
 public:
  explicit LimitBreakMode(CharacterStrengthening& screen);

  void OnLoad() override;
  void OnMenuSpriteSet(MenuSprite& panel) override;
  void Refresh() override;
  void OnUpdate() override;
  bool IsBusy() const override { return f_limitBreak != nullptr; }
  std::string_view GetDecideLabel() const override { return "BUTTON_OK"; }
  void Decide() override;

 private:
  /// Where a character stands.
  struct Stage {
    int32_t count = 0, exp = 0;
    GrowthValues values{};
  };

  bool HasRoom(const ScrollItemInfo& item) const override;
  void OnFull(const ScrollItemInfo& item) override;
  void UpdateSelection() override;

  Stage GetStage() const;
  /// The bright part of the gauge is what was there before.
  void ShowStage(int32_t count, float exp, float expBefore);
  void BreakLimit();
  void BeginDemo(const Stage& before);
  void EndDemo();

  engine::Ref<LimitBreakDemo> f_limitBreak;
};

}  // namespace Orvane
