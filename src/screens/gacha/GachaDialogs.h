#pragma once

#include "screens/gacha/AcquiredCharacterInfo.h"
#include "screens/items/RewardDetail.h"
#include "ui/CounterDialogs.h"

namespace Orvane {

/// How many tickets to draw with.
class GachaTicketPaymentConfirmDialog final : public NumericInputDialog {
 public:
  GachaTicketPaymentConfirmDialog(int32_t maxTickets, int32_t ticketItemID);

  int32_t GetNumTicket() const { return GetCount(); }

  void OnLoad() override;
  void OnLoaded() override;

 protected:
  void OnCountUpdate(int32_t count) override;

 private:
  const int32_t f_ticketItemID, f_numTickets;
  std::string f_textureName;
};

/// Coins of one kind pay for a draw. `Item_A` says yes, too.
class GachaMoneyPaymentConfirmDialog final : public HeaderDialog {
 public:
  GachaMoneyPaymentConfirmDialog(GachaDrawType drawType, Define::MoneyType moneyType, int32_t needMoney, int32_t haveMoney);

  void OnLoad() override;
  void OnMenuSpriteSet() override;

 private:
  const Define::MoneyType f_moneyType;
  const int32_t f_needMoney, f_haveMoney;
};

/// Whether to pay for a draw. Whoever asks brings the layout.
class GachaPayConfirmDialog : public Dialog {
 public:
  using Dialog::Dialog;
  void OnAwake() override;
};

/// Whether a new player keeps the first three, who are seen above it.
class TutorialGachaYesNoDialog final : public TextDialog<Dialog> {
 public:
  TutorialGachaYesNoDialog();
  void OnAwake() override;
  void OnMenuSpriteSet() override;
};

/// Who it is that comes more often than usual.
class RateUpCharacterDetail final : public RewardDetailDialog {
 public:
  explicit RateUpCharacterDetail(int32_t characterID) : RewardDetailDialog(characterID, RANK_HIDDEN) {}
  void OnAwake() override;
};

}  // namespace Orvane
