#pragma once

#include "ui/WebViewMenu.h"

namespace Orvane {

/// Before the first game on a device: yes, no, or `Item_0` to read what it is about.
class TermsOfServiceConfirmDialog final : public Dialog {
 public:
  TermsOfServiceConfirmDialog();

  void OnMenuSpriteSet() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
};

/// The terms themselves.
class TermOfService final : public WebViewMenu {
 public:
  TermOfService();

  void OnAwake() override;
  void OnMenuSpriteSet() override;
};

}  // namespace Orvane
