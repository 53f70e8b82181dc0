#pragma once

#include "screens/gacha/AcquiredCharacterInfo.h"
#include "ui/SubScreen.h"

#include <vector>

namespace Orvane {

class GachaClipDirector;
class GachaMenu;
class GachaResult;

/// The part of the game where new characters come from: the menu of one gacha, the show of a draw, what came out, and back
/// to the menu.
class Gacha final : public SubScreen {
 public:
  using DrawType = GachaDrawType;
  using BoxDesign = GachaBoxDesign;

  /// The beginner's gacha needs content that is not here yet.
  static constexpr int32_t EXIT_CODE_DOWNLOAD = 5;

  explicit Gacha(int32_t gachaID) : f_initGachaID(gachaID) {}

  /// The show of the present draw, if there is one.
  const GachaClipDirector* GetClipDirector() const { return f_gachaClipDirector; }

  // With its menu.
  using SubScreen::Show;
  void Show(int32_t groupNo = -1) override;
  using SubScreen::Hide;
  void Hide(int32_t groupNo = -1) override;
  bool IsBusy() const override;
  using SubScreen::IsOpened;
  bool IsOpened() const override;

  void OnAwake() override;
  void OnDestroy() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnWipeOutFinished() override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_GACHA_MENU = 1100, CHILD_MENU_GACHA_RESULT = 1200 };

  void OpenGachaMenu();
  // Something was drawn: the show begins, covers the menu, and makes room for what came out.
  void OnDemoStart();
  void OnDemoStarted();
  void OnDemoEnded();
  void OnResultEnded();

  const int32_t f_initGachaID;
  engine::Ref<MenuSprite> f_background;
  engine::Ref<GachaMenu> f_gachaMenu;
  engine::Ref<GachaClipDirector> f_gachaClipDirector;
  engine::Ref<GachaResult> f_gachaResult;
  /// The music before the draw.
  int32_t f_bgmNo = -1;
  /// Once the menu has gone a new one comes: the next step looks different.
  bool f_restartRequest = false;
};

}  // namespace Orvane
