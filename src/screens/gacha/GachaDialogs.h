#pragma once

#include "screens/gacha/AcquiredCharacterInfo.h"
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

}  // namespace Orvane
