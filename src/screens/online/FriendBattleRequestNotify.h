#pragma once

#include "ui/Menu.h"

namespace Orvane {

/// Tells the player on every screen that friends want to play: in the middle for a moment when an invitation comes, and by
/// a small sign for as long as one waits.
class FriendBattleRequestNotify final : public Menu {
 public:
  /// To where the sign points.
  enum class Direction : int32_t { Up, Down };

  /// Without a hook the sign stands above the bar of home.
  explicit FriendBattleRequestNotify(Direction direction, engine::SceneObject* hookObject = nullptr, Menu* hookMenu = nullptr);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;

 private:
  static bool CanCenterNotifyDisplay();
  bool CanFooterNotifyDisplay() const;
  void UpdateCenterNotify();
  void SetFooterNotify(bool opened);

  const Direction f_direction;
  const engine::Ref<engine::SceneObject> f_hookObject;
  const engine::Ref<Menu> f_hookMenu;
  engine::Ref<MenuSprite> f_footerSprite, f_centerSprite;
  /// That the player has been told of.
  int32_t f_lastRequestCount = 0;
  int32_t f_footerLayer = -1;
  bool f_footerOpened = false;
  /// Ticks since it opened, or -1.
  int32_t f_centerOpenTime = -1;
};

}  // namespace Orvane
