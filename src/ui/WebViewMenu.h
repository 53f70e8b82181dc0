#pragma once

#include "ui/Dialog.h"

namespace Orvane {

/// A dialog around a page of the web: news, help, terms. The dialogs that derive from it name their page, write the title
/// and open it in `OnMenuSpriteSet`.
class WebViewMenu : public Dialog {
 public:
  WebViewMenu();

  /// There is one, open or not.
  static bool IsUsing();
  /// Once it is open: shows the page as soon as it has loaded. Until then nothing can be pressed.
  void OpenURL(std::string_view url);

  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnUpdate() override;
  void OnResume() override;
  void OnBackKey() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  using Dialog::Exit;
  void Exit() override;
  void OnDestroy() override;

 protected:
  static constexpr std::string_view BUTTON_NAME_BACK = "button_back", BUTTON_NAME_CHECK = "button_check";
  static constexpr std::string_view BUTTON_NAME_SHOWMORE = "button_showmore", PARTS_NAME_TEXT_TITLE = "text_title";
  /// For a list in place of a page.
  static constexpr std::string_view PARTS_NAME_SCROLL_VIEW = "scroll_view";

  MenuSprite& sprite() const { return *f_menuSprites[SPRITE_DIALOG]; }
  /// Nothing can be pressed while something is on its way.
  void LockButtons();
  void UnlockButtons();
  /// Takes the page away.
  void HidePage();
  virtual void OnPageLoaded();

  /// Whether "back" is offered: after a link there is a way.
  virtual bool HasWayBack() const { return HasHistory(); }
  virtual void GoBack();
  /// The reader has followed a link.
  static bool HasHistory();

  /// The page that it shows once it is open.
  std::string f_templateName;
  std::string f_url;
  /// The page has been seen.
  bool f_OpenedURL = false;

 private:
  void AskForURL();
  void LoadPage();
  /// The page reaches down to the window's end where no button stands below it.
  void FitPage();

  bool f_backShown = false, f_whole = false;
};

}  // namespace Orvane
