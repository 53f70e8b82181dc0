#pragma once

#include "ui/Dialog.h"

namespace Orvane {

/// Asks before equipment is used up, and shows all of it.
class EquipmentConsumptionDialog final : public Dialog {
 public:
  struct Item {
    int32_t ID = -1, num = 0;
  };

  EquipmentConsumptionDialog(std::vector<Item> items, std::string title, std::string message);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using Dialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;

 private:
  const std::vector<Item> f_items;
};

}  // namespace Orvane
