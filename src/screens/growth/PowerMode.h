#pragma once

#include "screens/growth/StrengtheningMode.h"

#include <array>

namespace Orvane {

namespace Network {
class ServerConnector;
}

/// Training: materials raise a character's level and its values, and points the highest level that it can reach.
class PowerMode final : public MaterialMode {
 public:
  /// It lies across the character.
  static constexpr std::string_view BUTTON_LEVEL = "button_level";

  explicit PowerMode(CharacterStrengthening& screen);

  void OnLoad() override;
  void OnMenuSpriteSet(MenuSprite& panel) override;
  void Refresh() override;
  void Restock() override;
  void OnUpdate() override;
  bool IsBusy() const override { return f_countTime > 0; }
  void OnScrolling(MenuSprite& row, int32_t index) override;
  void OnButton(std::string_view buttonName) override;
  void Decide() override;

 private:
  /// What the panel shows of a character.
  struct Figures {
    /// The level with the way to the next one as its fraction, then GP, TP and the step points.
    std::array<float, 7> values{};
    /// How much of what can be learnt is learnt.
    std::array<float, 7> shares{};
    float power = 0;
    std::string exp;

    Figures Between(const Figures& other, float rate) const;
  };

  ScrollItemInfo* FindItem(int32_t index) override;
  bool HasRoom(const ScrollItemInfo& item) const override;
  void OnFull(const ScrollItemInfo& item) override;
  void UpdateSelection() override;

  StrengtheningAmounts GetAdditions() const;
  static Figures Read(const CharacterEntity& character);
  void ShowList(StrengtheningType type);
  void ShowFigures(const Figures& before, const Figures& now);
  void Strengthen();
  void ConfirmLevelCapRelease();
  void ReleaseLevelCap();
  /// The panel counts from `f_before` to what has become of the character.
  void CountUp();

  StrengtheningType f_strengtheningItemType = StrengtheningType::All;
  // The panel counts from one to the other.
  Figures f_before, f_after;
  int32_t f_countTime = 0;
  /// One for each figure: it is about to change.
  std::array<bool, 7> f_pulsing{};
};

}  // namespace Orvane
