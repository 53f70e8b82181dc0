#pragma once

#include "player/ShopListing.h"
#include "ui/Dialog.h"

namespace Orvane {

/// The player's coins.
class OwnMoneyDialog final : public Dialog {
 public:
  OwnMoneyDialog();

  void OnMenuSpriteSet() override;
};

/// Something costs more than the player has. "Yes" leads to where it can be had.
class MoneyShortageDialog final : public YesNoDialog {
 public:
  explicit MoneyShortageDialog(Define::MoneyType moneyType);
};

/// Around a question for money or points: what the player has of them stands in the header, which stays clear of the blur.
void RaiseHeader(int32_t renderLayer);
void LowerHeader(Menu& dialog);

/// Free coins or paid ones? Whoever asks checks whether the player has enough: a price out of reach is red, and can be
/// chosen all the same.
class CoinSelectDialog final : public Dialog {
 public:
  /// A negative price takes the choice away. An original price of 1 or more is shown as that before the sale.
  CoinSelectDialog(std::string_view text, int32_t needChargedGameMoney, int32_t needFreeGameMoney,
                   int32_t originalChargedGameMoney = 0, int32_t originalFreeGameMoney = 0, bool rateUp = false,
                   std::string_view supplement = {});
  CoinSelectDialog(std::string_view message, std::string_view title, int32_t needChargedGameMoney, int32_t needFreeGameMoney,
                   int32_t originalChargedGameMoney = 0, int32_t originalFreeGameMoney = 0, bool rateUp = false,
                   std::string_view supplement = {});
  /// `count` pieces of what a shop sells for both.
  CoinSelectDialog(std::string_view text, const ShopListing::ShopItem& item, int32_t count = 1, std::string_view supplement = {});

  /// What the player pays with; `None` before the answer, and for who would not pay.
  Define::MoneyType GetSelectedMoney() const;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnLateDestroy() override;

 private:
  void SetChoice(Button button, int32_t price, int32_t originalPrice, int32_t possession, std::string_view textureName);

  std::string f_supplement;
  int32_t f_needChargedGameMoney, f_needFreeGameMoney;
  int32_t f_originalChargedGameMoney, f_originalFreeGameMoney;
  /// Paid coins bring better chances.
  bool f_rateUp;
};

}  // namespace Orvane
