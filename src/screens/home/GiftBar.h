#pragma once

#include "ui/Menu.h"

namespace Orvane {

/// Parcels from the fans: on their way for a while, and then to be opened. What is in them goes to the present box.
class GiftBar final : public Menu {
 public:
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t CHILD_MENU_ITEM_GET = 200;

  void UpdateGifts();
  void Receive(size_t index);

  engine::Ref<MenuSprite> f_sprite;
};

}  // namespace Orvane
