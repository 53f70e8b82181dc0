#include "ui/WebViewMenu.h"

#include "assets/ResourceLoader.h"
#include "engine/World.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "ui/DialogLooks.h"
#include "ui/Loading.h"
#include "ui/MenuSprite.h"
#include "ui/WebView.h"

namespace Orvane {

namespace {
struct Use {
  bool isUsing = false;
};
Use& CurrentUse() { return engine::World::Current().State<Use>(); }

void ShowLoadingIcon(bool shown) {
  Loading* icon = Work().loading;
  if (icon == nullptr) return;
  shown ? icon->Open(Loading::Type::Network, Loading::Size::Large) : icon->Close();
}
}  // namespace

WebViewMenu::WebViewMenu() : Dialog(DialogLooks::WEB_PAGE) {
  WebView::GetInstance()->LinkClickCountReset();
  CurrentUse().isUsing = true;
}

bool WebViewMenu::IsUsing() { return CurrentUse().isUsing; }

void WebViewMenu::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetScrollbarVisibilityMode(ScrollbarVisibilityMode::AutoHide, AxisType::Vertical);
  sprite.SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided, BUTTON_NAME_BACK);
  sprite.SetButtonSound(+Define::SE::Set, ButtonStatus::Decided, BUTTON_NAME_CHECK);
  sprite.SetButtonSound(+Define::SE::Select, ButtonStatus::Decided, BUTTON_NAME_SHOWMORE);
  HideButton(Button::Close);
}

void WebViewMenu::OnOpened(int32_t groupNo) {
  Dialog::OnOpened(groupNo);
  if (groupNo != 0) return;
  ShowButton(Button::Close);
  f_menuSprites[SPRITE_DIALOG]->InvalidateButton(true);
  DisableButton(Button::Close);
}

// The page

void WebViewMenu::OpenURL(std::string_view url) {
  f_url = url;
  WebView::GetInstance()->SetSprite(f_menuSprites[SPRITE_DIALOG]);
  LoadPage();
}

void WebViewMenu::LoadPage() {
  ShowLoadingIcon(true);
  WebView::GetInstance()->OpenURL(f_url, {}, WebView::EventCallBack::Weak(this, [this] { OnPageLoaded(); }));
}

void WebViewMenu::OnPageLoaded() {
  f_menuSprites[SPRITE_DIALOG]->InvalidateButton(false);
  EnableButton(Button::Close);
  ShowLoadingIcon(false);
  f_OpenedURL = true;
}

void WebViewMenu::OnResume() {
  Dialog::OnResume();
  // The device has stopped the load.
  if (!f_OpenedURL && !f_url.empty()) LoadPage();
}

void WebViewMenu::OnClose(int32_t groupNo) {
  Dialog::OnClose(groupNo);
  WebView::GetInstance()->Hide();
}

void WebViewMenu::Exit() {
  WebView::GetInstance()->Hide();
  WebView::GetInstance()->LinkClickCountReset();
  ShowLoadingIcon(false);
  Dialog::Exit();
}

void WebViewMenu::OnDestroy() {
  Dialog::OnDestroy();
  CurrentUse().isUsing = false;
}

}  // namespace Orvane
