/*
 * Runs a dialog whose content is the shared WebView. Once group 0 has opened, the buttons are
 * locked and, if a template name is set, the server is asked for the address; OpenURL then loads
 * it and OnPageLoaded unlocks the buttons. While open, OnUpdate fits the page to the buttons below
 * it and keeps the back button in step with the followed links. Closing hides the page first, and
 * Exit clears the address and the link count.
 */
#include "ui/WebViewMenu.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/CommonRequests.h"
#include "backend/requests/NetworkManager.h"
#include "engine/RectTransform.h"
#include "framework/Define.h"
#include "framework/GameState.h"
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
Use& CurrentUse() { return GameState<Use>(); }

void ShowLoadingIcon(bool shown) {
  Loading* icon = Work().loading;
  if (icon == nullptr) return;
  shown ? icon->Open(Loading::Type::Network, Loading::Size::Large) : icon->Close();
}
}  // namespace

// The WebView outlives the dialog, so clicks counted for an earlier one must not offer a way back
// here.
WebViewMenu::WebViewMenu() : Dialog(DialogLooks::WEB_PAGE) {
  WebView::GetInstance()->LinkClickCountReset();
  CurrentUse().isUsing = true;
}

bool WebViewMenu::IsUsing() { return CurrentUse().isUsing; }

bool WebViewMenu::HasHistory() {
  const WebView& view = *WebView::GetInstance();
  // Both are needed: the count tells that a link was followed since the last reset, the page that
  // it can really go back.
  return view.GetLinkClickCount() > 0 && view.CanReturnToPrevPage();
}

void WebViewMenu::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  sprite().SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided, BUTTON_NAME_BACK);
  sprite().SetButtonSound(+Define::SE::Set, ButtonStatus::Decided, BUTTON_NAME_CHECK);
  sprite().SetButtonSound(+Define::SE::Select, ButtonStatus::Decided, BUTTON_NAME_SHOWMORE);
  for (const std::string_view part : {BUTTON_NAME_BACK, BUTTON_NAME_CHECK, BUTTON_NAME_SHOWMORE, PARTS_NAME_SCROLL_VIEW})
    sprite().Hide(part);
  // The close button stays away until OnOpened shows it.
  HideButton(Button::Close);
}

void WebViewMenu::OnOpen(int32_t groupNo) {
  Dialog::OnOpen(groupNo);
  // OnUpdate does nothing until the dialog is open, so the page area has to be fitted here for the
  // opening itself.
  if (groupNo == 0) FitPage();
}

void WebViewMenu::OnOpened(int32_t groupNo) {
  Dialog::OnOpened(groupNo);
  if (groupNo != 0) return;
  ShowButton(Button::Close);
  LockButtons();
  // With no template name the lock stays until a derived dialog calls OpenURL and its page has
  // loaded, or unlocks by itself.
  if (!f_templateName.empty()) AskForURL();
}

void WebViewMenu::AskForURL() {
  using Network::Connector::URLGet;
  const auto request = Network::MakeRequest<URLGet>(URLGet::Page::Template, f_templateName);
  // The callback holds the request because the answer is read from its URL field. A failure with
  // error type None closes the dialog; other failures leave it open here.
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [this, request](bool success, Network::ErrorType errorType, int32_t) {
    if (success) OpenURL(request->URL);
    else if (errorType == Network::ErrorType::None) Close();
  }), -1, Network::IconType::None);
}

void WebViewMenu::LockButtons() {
  sprite().InvalidateButton(true);
  sprite().DisableButton();
}

void WebViewMenu::UnlockButtons() {
  sprite().InvalidateButton(false);
  sprite().EnableButton();
}

// The page

void WebViewMenu::OpenURL(std::string_view url) {
  f_url = url;
  // Cleared so that OnUpdate counts the back button as unusable and doesn't enable it again during
  // the load.
  f_OpenedURL = false;
  LockButtons();
  WebView::GetInstance()->SetSprite(f_menuSprites[SPRITE_DIALOG]);
  LoadPage();
}

void WebViewMenu::LoadPage() {
  ShowLoadingIcon(true);
  WebView::GetInstance()->OpenURL(f_url, {}, WebView::EventCallBack::Weak(this, [this] { OnPageLoaded(); }));
}

void WebViewMenu::FitPage() {
  constexpr float BUTTONS = 96;
  bool whole = true;
  for (const std::string_view button : {BUTTON_NAME_BACK, BUTTON_NAME_CHECK, BUTTON_NAME_SHOWMORE})
    if (const engine::SceneObject* part = sprite().GetGameObject(button)) whole = whole && !part->activeSelf();
  // The changes below are relative to the current size, so they may be applied only when the state
  // flips. f_whole starts as false, which takes the layout as drawn with room for the buttons.
  if (std::exchange(f_whole, whole) == whole) return;
  engine::RectTransform* page = sprite().GetGameObject("viewport")->rectTransform();
  const engine::Vector2 lower(0, whole ? BUTTONS : -BUTTONS);
  page->SetSizeDelta(page->sizeDelta() + lower);
  // Growing by 96 around a centred pivot adds 48 at each end; moving down by 48 keeps the top edge
  // still and gives all 96 to the bottom.
  page->SetAnchoredPosition(page->anchoredPosition() - lower / 2);
  WebView::GetInstance()->UpdateView();
}

void WebViewMenu::OnPageLoaded() {
  // A load may end while the dialog closes; its buttons must stay locked then, but the icon goes
  // away in both cases.
  if (!IsClosing() && !IsClosed()) UnlockButtons();
  ShowLoadingIcon(false);
  f_OpenedURL = true;
}

void WebViewMenu::HidePage() {
  // An empty address keeps OnResume from loading the page again.
  f_url.clear();
  f_OpenedURL = false;
  WebView::GetInstance()->Hide();
  WebView::GetInstance()->LinkClickCountReset();
  // Undoes the DisableConnect of OnUpdate. Hide has to come first, since OnUpdate blocks requests
  // for as long as the view counts as shown.
  if (NetworkManager* network = Work().network) network->EnableConnect();
}

void WebViewMenu::OnUpdate() {
  Dialog::OnUpdate();
  if (!IsOpened()) return;
  FitPage();
  const WebView& view = *WebView::GetInstance();
  // What a request tells the player would stay behind the page.
  if (NetworkManager* network = view.IsShown() ? Work().network : nullptr) network->DisableConnect();
  const bool shown = HasWayBack(), usable = shown && f_OpenedURL && !view.IsLoading();
  if (std::exchange(f_backShown, shown) != shown) sprite().SetShown(shown, BUTTON_NAME_BACK);
  // Asks the button itself rather than a remembered flag, because LockButtons and UnlockButtons
  // change the back button along with the others.
  if (sprite().IsButtonEnabled(BUTTON_NAME_BACK) == usable) return;
  sprite().InvalidateButton(!usable, BUTTON_NAME_BACK);
  usable ? sprite().EnableButton(BUTTON_NAME_BACK) : sprite().DisableButton(BUTTON_NAME_BACK);
}

void WebViewMenu::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (buttonName == BUTTON_NAME_BACK && !WebView::GetInstance()->IsLoading()) GoBack();
}

/// The key goes the way that the button offers, and closes where there is none.
void WebViewMenu::OnBackKey() {
  if (!IsOpened()) return;
  if (!HasWayBack()) Dialog::OnBackKey();
  else if (CanMenuTouch() && !IsLocked() && sprite().IsButtonEnabled(BUTTON_NAME_BACK))
    sprite().SetButtonStatus(ButtonStatus::Decided, BUTTON_NAME_BACK);
}

void WebViewMenu::GoBack() {
  if (!HasHistory()) return;
  // One count is given back for each step, so after two followed links the button works twice and
  // then disappears.
  WebView::GetInstance()->LinkClickCountDown();
  WebView::GetInstance()->BackToPrevPage();
}

void WebViewMenu::OnResume() {
  Dialog::OnResume();
  // The device has stopped the load.
  if (!f_OpenedURL && !f_url.empty()) LoadPage();
}

void WebViewMenu::OnClose(int32_t groupNo) {
  Dialog::OnClose(groupNo);
  // Hiding also keeps a load that is still running from showing its page over the closing dialog.
  WebView::GetInstance()->Hide();
}

void WebViewMenu::Exit() {
  HidePage();
  ShowLoadingIcon(false);
  Dialog::Exit();
}

void WebViewMenu::OnDestroy() {
  Dialog::OnDestroy();
  CurrentUse().isUsing = false;
}

}  // namespace Orvane
