#pragma once

#include "engine/Vector.h"
#include "ui/Menu.h"

namespace Orvane {

/// What can be done with a figure, in a balloon over its head. Whoever opens it hears of its buttons as of those of any
/// child menu.
class BalloonMenu final : public Menu {
 public:
  enum class BalloonType : int32_t { WithoutUse, WithMiniStory };
  static constexpr std::string_view STRENGTHENING = "button_box_1", PROFILE = "button_box_2", MINI_STORY = "button_box_3";

  using Menu::Open;
  void Open(BalloonType balloonType);
  /// Where the figure stands. The balloon stays within the screen, its nozzle stays with the figure.
  void SetPosition(const engine::Vector3& position);
  engine::Vector3 GetNozzlePosition() const;
  /// For a point of the screen.
  bool HitTest(const engine::Vector2& position) const;
  /// Something has become possible for the character.
  void SetNotice(bool shown);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;

 private:
  engine::Ref<MenuSprite> f_menuSprite;
  BalloonType f_balloonType = BalloonType::WithoutUse;
};

}  // namespace Orvane
