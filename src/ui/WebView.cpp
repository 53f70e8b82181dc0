#include "ui/WebView.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Device.h"
#include "engine/Drawing.h"
#include "engine/RectTransform.h"
#include "framework/SystemConfig.h"
#include "graphics/Display.h"
#include "ui/MenuSprite.h"

namespace Orvane {

DEFINE_CLASS(WebView, Object, "WebView")

void WebView::OnAwake() {
  if (systemConfig() != nullptr && !systemConfig()->webView.enable) return;
  f_page = std::make_shared<engine::WebPage>();
  f_page->receiver = GetName();
  UpdateView();
}

// Loading

void WebView::OpenURL(std::string_view url, EventCallBack onLoadStart, EventCallBack onLoadFinish) {
  Hide();
  f_loadStarted = f_loadFinished = f_loadCountStarted = false;
  f_loadCounter = 0;
  SetEvent(std::move(onLoadStart), std::move(onLoadFinish));
  f_showEnabled = true;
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
  if (std::exchange(f_loadStarted, true)) return;
  f_loadCountStarted = true;
  f_loadCounter = 0;
  f_loadFinished = false;
  f_onLoadStart();
}

void WebView::OnLoadFinish() {
  if (std::exchange(f_loadFinished, true)) return;
  f_loadStarted = false;
  if (systemConfig() == nullptr || f_loadCounter >= systemConfig()->webView.finishDerayTime) Finish();
}

void WebView::OnUpdate() {
  if (!f_loadCountStarted) return;
  ++f_loadCounter;
  if (f_loadFinished && (systemConfig() == nullptr || f_loadCounter >= systemConfig()->webView.finishDerayTime)) Finish();
}

void WebView::Finish() {
  f_loadCountStarted = false;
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
  const float scale = Display::GetInstance()->GetScreenScale();
  if (f_sprite == nullptr) {
    f_page->x = f_position.x / scale;
    f_page->y = f_position.y / scale;
    f_page->width = f_size.x / scale;
    f_page->height = f_size.y / scale;
    return;
  }
  const engine::SceneObject* viewport = f_sprite->GetGameObject("viewport");
  const auto* canvas = f_sprite->sceneObject()->GetComponentInChildren<engine::Canvas>();
  const engine::RectTransform* area = viewport != nullptr ? viewport->rectTransform() : nullptr;
  if (area == nullptr || canvas == nullptr || canvas->worldCamera == nullptr) return;
  const engine::Rect size = area->rect();
  const engine::Vector3 middle = canvas->worldCamera->WorldToScreenPoint(viewport->TransformPoint({size.width / 2, -size.height / 2, 0}));
  const auto& screen = engine::Drawing::Current().screen();
  f_page->x = middle.x - static_cast<float>(screen->width()) / 2;
  f_page->y = static_cast<float>(screen->height()) / 2 - middle.y;
  f_page->width = size.width / scale;
  f_page->height = size.height / scale;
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
bool WebView::IsLoading() const { return f_page != nullptr && f_page->loading; }
int32_t WebView::GetLinkClickCount() const { return f_page != nullptr ? f_page->linkClicks : 0; }

void WebView::LinkClickCountDown() {
  if (f_page != nullptr) --f_page->linkClicks;
}

void WebView::LinkClickCountReset() {
  if (f_page != nullptr) f_page->linkClicks = 0;
}

}  // namespace Orvane
