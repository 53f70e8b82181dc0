/*
 * Drives the one web page that lies over the game: it starts loads, decides when the page may be
 * seen, and works out where it stands. OpenURL resets the load state, the page reports back
 * through HandleText, and OnUpdate counts frames until Finish shows the page and runs the finish
 * callback. Each setter of place or size ends in UpdateView, which recomputes the page's geometry
 * from the stored values. Without a page, the calls still work and loads still end.
 */
#include "ui/WebView.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Drawing.h"
#include "engine/RectTransform.h"
#include "engine/WebPage.h"
#include "framework/SystemConfig.h"
#include "graphics/Display.h"
#include "ui/MenuSprite.h"

namespace Orvane {

DEFINE_CLASS(WebView, Object, "WebView")

namespace {
/// Frames from the start of a load until its page may be seen.
int32_t FinishDelay() {
  const SystemConfig* config = Object::systemConfig();
  return config != nullptr ? config->webView.finishDerayTime : 0;
}
}  // namespace

void WebView::OnAwake() {
  // A missing config doesn't switch the page off; only a config with enable false does.
  if (systemConfig() != nullptr && !systemConfig()->webView.enable) return;
  f_page = engine::WebPage::Open(sceneObject()->scene(), std::string(GetName()));
  UpdateView();
}

// Loading

void WebView::OpenURL(std::string_view url, EventCallBack onLoadStart, EventCallBack onLoadFinish) {
  // Hide clears f_showEnabled, so the flag has to be set again further down, or Finish would leave
  // the page hidden.
  Hide();
  f_loadStarted = f_loadFinished = f_loadCountStarted = false;
  f_loadCounter = 0;
  SetEvent(std::move(onLoadStart), std::move(onLoadFinish));
  f_showEnabled = true;
  // Without a page the patience is 1, so the next OnUpdate plays both start and finish, and the
  // callbacks come from a tick rather than from inside OpenURL.
  f_patience = f_page != nullptr ? LOAD_TIME_MAX : 1;
  if (f_page != nullptr) f_page->Load(std::string(url));
}

void WebView::SetEvent(EventCallBack onLoadStart, EventCallBack onLoadFinish) {
  f_onLoadStart = std::move(onLoadStart);
  f_onLoadFinish = std::move(onLoadFinish);
}

void WebView::HandleText(std::string_view method, std::string_view text) {
  if (method == "OnLoadStart") OnLoadStart();
  if (method == "OnLoadFinish") OnLoadFinish();
}

void WebView::OnLoadStart() {
  // A repeated start is dropped until a finish clears the flag, so the counter isn't set back in
  // the middle of a load.
  if (std::exchange(f_loadStarted, true)) return;
  f_loadCountStarted = true;
  f_loadCounter = 0;
  f_loadFinished = false;
  f_onLoadStart();
}

void WebView::OnLoadFinish() {
  if (std::exchange(f_loadFinished, true)) return;
  f_loadStarted = false;
  f_patience = 0;
  // With a delay of 30 and a finish at frame 12, nothing happens here and OnUpdate calls Finish at
  // frame 30; a finish at frame 40 ends the load at once.
  if (f_loadCounter >= FinishDelay()) Finish();
}

void WebView::OnUpdate() {
  // The check for more than 0 keeps a spent patience at 0, so the forced end comes once per
  // OpenURL. OnLoadFinish sets it to 0 to call that end off.
  if (f_patience > 0 && --f_patience == 0) {
    OnLoadStart();
    OnLoadFinish();
  }
  if (!f_loadCountStarted) return;
  ++f_loadCounter;
  if (f_loadFinished && f_loadCounter >= FinishDelay()) Finish();
}

void WebView::Finish() {
  // Stopping the count keeps OnUpdate from finishing the same load again on the next tick.
  f_loadCountStarted = false;
  // A Hide during the load keeps the page out of sight, but the finish callback still runs.
  if (f_showEnabled) Show();
  f_onLoadFinish();
}

void WebView::Show() {
  f_showEnabled = true;
  if (f_page != nullptr) f_page->visible = true;
}

void WebView::Hide() {
  f_showEnabled = false;
  if (f_page != nullptr) f_page->visible = false;
}

// Place

void WebView::SetSprite(MenuSprite* sprite) {
  f_sprite = sprite;
  UpdateView();
}

void WebView::SetCenterPoint(CenterPoint centerPoint) {
  f_centerPoint = centerPoint;
  UpdateView();
}

void WebView::SetPosition(float x, float y) {
  f_position = {x, y};
  UpdateView();
}

void WebView::SetSize(float width, float height) {
  f_size = {width, height};
  UpdateView();
}

void WebView::UpdateView() {
  if (f_page == nullptr) return;
  engine::Vector2 position = f_position, size = f_size;
  const float scale = Display::GetInstance()->GetScreenScale();
  if (f_sprite == nullptr) {
    position = position / scale;
  } else {
    const engine::SceneObject* viewport = f_sprite->GetGameObject("viewport");
    const auto* canvas = f_sprite->sceneObject()->GetComponentInChildren<engine::Canvas>();
    const engine::RectTransform* area = viewport != nullptr ? viewport->rectTransform() : nullptr;
    // Without a usable viewport or camera the page keeps its last place.
    if (area == nullptr || canvas == nullptr || canvas->worldCamera == nullptr) return;
    const engine::Rect rect = area->rect();
    const engine::Vector3 middle = canvas->worldCamera->WorldToScreenPoint(viewport->TransformPoint(rect.center()));
    const auto& screen = engine::Drawing::Current().screen();
    // Screen points count y upwards from the bottom, the page downwards from the middle. On a 1080
    // by 1920 screen, a middle of (540, 1160) becomes (0, -200), above the centre.
    position = {middle.x - static_cast<float>(screen->width()) / 2, static_cast<float>(screen->height()) / 2 - middle.y};
    size = {rect.width, rect.height};
  }
  f_page->size = size / scale;
  // The nine points lie in rows of three, y down.
  const engine::Vector2 fromMiddle(static_cast<float>(+f_centerPoint % 3 - 1) / 2,
                                   static_cast<float>(+f_centerPoint / 3 - 1) / 2);
  // RightBottom is 8, which gives (0.5, 0.5): a 200 by 100 page at (300, 0) has its middle at
  // (200, -50). Center gives (0, 0) and changes nothing.
  f_page->middle = position - engine::Vector2(fromMiddle.x * f_page->size.x, fromMiddle.y * f_page->size.y);
}

// Pages

void WebView::GoToNextPage() {
  if (f_page != nullptr) f_page->GoForward();
}

void WebView::BackToPrevPage() {
  if (f_page != nullptr) f_page->GoBack();
}

bool WebView::CanGoToNextPage() const { return f_page != nullptr && f_page->canGoForward(); }
bool WebView::CanBackToPrevPage() const { return f_page != nullptr && f_page->canGoBack(); }
bool WebView::IsLoading() const { return f_page != nullptr && f_page->loading(); }
int32_t WebView::GetLinkClickCount() const { return f_page != nullptr ? f_page->linkClicks : 0; }

void WebView::LinkClickCountDown() {
  // The count has no floor here; WebViewMenu::GoBack checks that it is above 0 first.
  if (f_page != nullptr) --f_page->linkClicks;
}

void WebView::LinkClickCountReset() {
  if (f_page != nullptr) f_page->linkClicks = 0;
}

}  // namespace Orvane
