#pragma once

#include "ui/Menu.h"

namespace Orvane {

/// The boost that helps the player's team right now, and how long it still works. Without one there is nothing to see.
class BoostTimer final : public Menu {
 public:
  /// Any boost of the kind: each of them stands for what it does.
  explicit BoostTimer(int32_t itemID) : f_itemID(itemID) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;

 private:
  void UpdateTimer();

  const int32_t f_itemID;
  engine::Ref<MenuSprite> f_sprite;
  /// Shown now: the item, and its seconds.
  int32_t f_shownItemID = -1, f_shownTime = -1;
};

}  // namespace Orvane
