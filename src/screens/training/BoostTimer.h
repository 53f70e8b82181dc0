#pragma once

#include "graphics/TransformableObject.h"
#include "ui/Menu.h"

namespace Orvane {

/// The boost that helps the player's team right now, and how long it still works. Without one there is nothing to see.
class BoostTimer final : public Menu {
 public:
  /// Any boost of the kind: each of them stands for what it does.
  explicit BoostTimer(int32_t itemID, AttachMode side = AttachMode::Left) : f_itemID(itemID), f_side(side) {}

  /// To a boost of another kind.
  void Switch(int32_t itemID);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;

 private:
  void UpdateTimer();

  const char* GetLayout() const;

  int32_t f_itemID;
  const AttachMode f_side;
  engine::Ref<MenuSprite> f_sprite;
  /// Shown now: the item, and its seconds.
  int32_t f_shownItemID = -1, f_shownTime = -1;
};

}  // namespace Orvane
