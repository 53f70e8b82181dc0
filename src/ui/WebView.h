#pragma once

#include "engine/Delegate.h"
#include "framework/Object.h"

namespace engine {
struct WebPage;
}

namespace Orvane {

class MenuSprite;

/// The one web page that the device can lay over the game, on the place that a layout keeps free for it.
class WebView final : public Object {
 public:
  DECLARE_CLASS()

  using EventCallBack = engine::Delegate<void()>;

  static WebView* GetInstance() { return &Single<WebView>("WebView"); }

  /// The page is seen once it has loaded, and not before the delay of the system settings.
  void OpenURL(std::string_view url, EventCallBack onLoadStart, EventCallBack onLoadFinish);
  void Show();
  void Hide();
  bool IsShown() const { return f_showEnabled; }
  void SetEvent(EventCallBack onLoadStart, EventCallBack onLoadFinish);

  /// On the part "viewport" of a layout; without one, at a place in layout units from the middle of the screen.
  void SetSprite(MenuSprite* sprite);
  void SetPosition(float x, float y);
  void SetSize(float width, float height);
  void UpdateView();

  void GoToNextPage();
  void BackToPrevPage();
  bool CanGoToNextPage() const;
  bool CanBackToPrevPage() const;
  bool IsLoading() const;
  int32_t GetLinkClickCount() const;
  void LinkClickCountDown();
  void LinkClickCountReset();

  void OnAwake() override;
  void OnUpdate() override;
  void HandleText(std::string_view method, std::string_view text) override;

 private:
  void OnLoadStart();
  void OnLoadFinish();
  void Finish();

  /// Null when the settings switch web pages off.
  std::shared_ptr<engine::WebPage> f_page;
  EventCallBack f_onLoadStart, f_onLoadFinish;
  engine::Vector2 f_size{200, 200}, f_position;
  engine::Ref<MenuSprite> f_sprite;
  bool f_showEnabled = false;
  bool f_loadStarted = false, f_loadFinished = false;
  int32_t f_loadCounter = 0;
  bool f_loadCountStarted = false;
};

}  // namespace Orvane
