#pragma once

#include "ui/Menu.h"

#include <array>

namespace Orvane {

/// The bar at the bottom of home. Its buttons lead to the great parts of the game; the one in the middle opens the ways to
/// play, above the bar.
class HomeFooter final : public Menu {
 public:
  enum class MainButton : int32_t { None = -1, Home, Friend, Game, Shop, Team, Num };

  static constexpr int32_t GROUP_MAIN = 0, GROUP_GAME = 1, GROUP_NUM = 2;

  /// At once.
  void Open() override;
  using Menu::Open;
  void Close() override;
  using Menu::Close;
  bool IsOpened() const override { return f_menuOpened[GROUP_MAIN]; }
  using Menu::IsOpened;
  bool IsGameMenuOpened() const { return f_menuOpened[GROUP_GAME]; }
  bool IsSubMenuOpened() const { return IsGameMenuOpened(); }
  void OpenGameMenu();
  void CloseGameMenu();
  void CloseSub(bool forced);
  /// Out of sight and back.
  void TempHide() { SetPosition(0, 5000); }
  void TempShow() { SetPosition(0, 0); }
  void SetPosition(float x, float y);

  // All buttons by default. They rest from each opening on until a screen enables them.
  void EnableButton(int32_t groupNo = -1) override;
  void DisableButton(int32_t groupNo = -1) override;
  /// Shows where the player is.
  void SelectMainButton(MainButton mainButton);
  /// Greys the bar, or gives it back.
  void InvalidateButton(bool invalidated);
  MainButton GetSelectedMainButton() const { return f_selectedMainButton; }
  /// As if the player had pressed it.
  void ChangeMainButtonStatusToDecided(MainButton mainButton);
  bool IsButtonDecided(MainButton mainButton) const;
  bool IsButtonDecidedEnd(MainButton mainButton) const;
  /// Whether the finger lies on it.
  bool HitTest() const;
  /// How many things are new there: -1 shows "!", 0 nothing.
  void SetNotifyMark(MainButton mainButton, int32_t num);

  void SetRenderLayer(int32_t renderLayer);
  int32_t GetRenderLayer() const { return f_renderLayer; }
  void ResetRenderLayer();
  void ResetDrawPriority();

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouchEnded(const engine::Vector3& touchPosition) override;

 private:
  std::array<engine::Ref<MenuSprite>, GROUP_NUM> f_menuSprites;
  std::array<bool, GROUP_NUM> f_menuOpened{};
  /// During the present touch a button was pressed, or it began on the open menu.
  bool f_menuTouched = false;
  MainButton f_selectedMainButton = MainButton::None;
};

}  // namespace Orvane
