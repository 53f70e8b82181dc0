#pragma once

#include "ui/Menu.h"

namespace Orvane {

/// Below the card of one of the player's characters: the ways to where he gets better. It keeps what was pressed; whoever has
/// opened it leads there.
class TeamFooter final : public Menu {
 public:
  enum class Button : int32_t { None = -1, Back, Equipment, Strengthen, Rankup, Kizuna };

  Button GetSelectedButton() const { return f_selectedButton; }
  /// The way that is taken looks so.
  void SetButtonPushed(Button button);
  // Both may be said before the bar is there.
  void SetEquipmentShown(bool shown);
  void SetNotice(bool canRankup);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using Menu::OnButtonDecided;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  engine::Ref<MenuSprite> f_bar;
  Button f_selectedButton = Button::None;
  bool f_equipmentShown = true, f_notice = false;
};

}  // namespace Orvane
