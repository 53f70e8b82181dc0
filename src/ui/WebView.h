#pragma once

#include "engine/Delegate.h"
#include "engine/Ref.h"
#include "engine/Vector.h"
#include "framework/Object.h"

namespace engine {
class WebPage;
}

namespace Orvane {

class MenuSprite;

/// The one web page that the device can lay over the game, on the place that a layout keeps free for it.
class WebView final : public Object {
 public:
  DECLARE_CLASS()

  using EventCallBack = engine::Delegate<void()>;
  /// Which point of the page lies at its position.
  enum class CenterPoint : int32_t { LeftTop, Top, RightTop, Left, Center, Right, LeftBottom, Bottom, RightBottom };

  static WebView* GetInstance() { return &Single<WebView>("WebView"); }

  /// The page is seen once it has loaded, and not before the delay of the system settings. The end always comes: without
  /// a web page on this device, and after `LOAD_TIME_MAX`, as if it had loaded.
  void OpenURL(std::string_view url, EventCallBack onLoadStart, EventCallBack onLoadFinish);
  void Show();
  void Hide();
  bool IsShown() const { return f_showEnabled; }
  void SetEvent(EventCallBack onLoadStart, EventCallBack onLoadFinish);

  /// On the part "viewport" of a layout; without one, at a place in layout units from the middle of the screen.
  void SetSprite(MenuSprite* sprite);
  void SetCenterPoint(CenterPoint centerPoint);
  void SetPosition(float x, float y);
  void SetSize(float width, float height);
  void UpdateView();

  void GoToNextPage();
  void BackToPrevPage();
  bool CanGoToNextPage() const;
  bool CanBackToPrevPage() const;
  bool CanReturnToPrevPage() const { return CanBackToPrevPage(); }
  bool IsLoading() const;
  int32_t GetLinkClickCount() const;
  void LinkClickCountDown();
  void LinkClickCountReset();

  void OnAwake() override;
  void OnUpdate() override;
  void HandleText(std::string_view method, std::string_view text) override;

 private:
  /// Frames.
  static constexpr int32_t LOAD_TIME_MAX = 1800;

  void OnLoadStart();
  void OnLoadFinish();
  void Finish();

  /// Null when the settings switch web pages off.
  engine::Ref<engine::WebPage> f_page;
  EventCallBack f_onLoadStart, f_onLoadFinish;
  engine::Vector2 f_size{200, 200}, f_position;
  CenterPoint f_centerPoint = CenterPoint::Center;
  engine::Ref<MenuSprite> f_sprite;
  bool f_showEnabled = false;
  bool f_loadStarted = false, f_loadFinished = false;
  int32_t f_loadCounter = 0;
  bool f_loadCountStarted = false;
  /// Until nobody waits for the page any more.
  int32_t f_patience = 0;
};

}  // namespace Orvane
