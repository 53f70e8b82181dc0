#pragma once

#include "framework/Define.h"
#include "framework/TouchPanel.h"
#include "ui/MenuSprite.h"
#include "ui/MessageWindow.h"

namespace Orvane {

/// A window that shows a text page by page. Whoever turns the pages asks whether the present one stands there as a whole.
class PageWindow : public MessageWindow {
 public:
  virtual void Play(std::string_view message) = 0;
  virtual bool OutputtedMessage() const = 0;
  /// The next page follows, or something else.
  virtual void CloseFeedPageIcon() {}
};

/// A balloon that types its page to the sound of a voice, and then shows a sign that there is more to come. A tap shows the
/// rest of the page at once.
class SpeechBalloon : public PageWindow {
 public:
  explicit SpeechBalloon(std::string_view textPart);

  void Play(std::string_view message) override;
  virtual void Stop();
  bool OutputtedMessage() const override { return !f_updateMessage; }
  void InitVariable() override;
  void OpenFeedPageIcon();
  void CloseFeedPageIcon() override;
  virtual void UpdateTouchStatus();
  /// Whose taps it follows.
  void SetTouchPanel(TouchPanel* touchPanel) { f_touchPanel = touchPanel; }

  void OnUpdate() override;

 protected:
  /// The balloon that is shown; null before it has loaded.
  virtual MenuSprite* GetBalloon() const = 0;
  virtual Define::SE GetTalkSound() const { return Define::SE::MessageBoy; }
  /// Opens what has to stand before a page is typed, and types it then.
  virtual void Begin() { f_updateMessage = true; }
  virtual bool CanUpdate() const { return true; }
  virtual bool CanType() const { return true; }
  void ClearText(std::string_view text = {});
  void ResetTyping();
  void SetFeedPageIcon(MenuSprite& icon);

  /// A page is being typed.
  bool f_updateMessage = false;
  engine::Ref<MenuSprite> f_feedPageIcon;

 private:
  void UpdateText(MenuSprite& balloon);

  const std::string_view f_textPart;
  engine::Ref<TouchPanel> f_touchPanel;
  /// Ticks of the page, and of its letters.
  int32_t f_timer = 0, f_counter = 0;
};

}  // namespace Orvane
