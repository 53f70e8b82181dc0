#pragma once

#include "ui/Dialog.h"

namespace Orvane {

/// A dialog around a page of the web: news, help, terms. The dialogs that derive from it write the title, hide the buttons
/// that they do not use, and open it in `OnMenuSpriteSet`.
class WebViewMenu : public Dialog {
 public:
  WebViewMenu();

  /// There is one, open or not.
  static bool IsUsing();
  /// Once it is open: shows the page as soon as it has loaded. Until then nothing can be pressed.
  void OpenURL(std::string_view url);

  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnResume() override;
  void OnClose(int32_t groupNo) override;
  using Dialog::Exit;
  void Exit() override;
  void OnDestroy() override;

 protected:
  static constexpr std::string_view BUTTON_NAME_BACK = "button_back", BUTTON_NAME_CHECK = "button_check";
  static constexpr std::string_view BUTTON_NAME_SHOWMORE = "button_showmore", PARTS_NAME_TEXT_TITLE = "text_title";

  std::string f_url;
  /// The page has been seen.
  bool f_OpenedURL = false;

 private:
  void LoadPage();
  void OnPageLoaded();
};

}  // namespace Orvane
