#pragma once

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

}  // namespace Orvane
