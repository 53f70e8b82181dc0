#pragma once

#include "script/PageWindow.h"

#include <array>

namespace Orvane {

/// A lesson's plain window. It shows a page at once; the next one opens in front while the last closes behind it.
class TutorialWindow final : public PageWindow {
 public:
  enum : int32_t { PHASE_IDLE, PHASE_LOAD, PHASE_PLAY, PHASE_CLOSE };
  enum class WindowType : int32_t { Normal, Image };

  using PageWindow::Open;
  /// Only while it is idle.
  void Open(WindowType type);
  using PageWindow::Close;
  void Close() override;
  using PageWindow::IsOpened;
  bool IsOpened() const override { return GetPhase() == PHASE_PLAY; }
  /// While it opens, the script waits.
  bool IsAnimating() const;
  void Play(std::string_view message) override;
  bool OutputtedMessage() const override { return GetPhase() != PHASE_LOAD; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  MenuSprite* front() const { return f_sprites[f_frontIndex]; }
  MenuSprite* behind() const { return f_sprites[1 - f_frontIndex]; }
  void ShowFront();
  /// True when the sprite has closed.
  static bool Put(MenuSprite& sprite);

  std::array<engine::Ref<MenuSprite>, 2> f_sprites;
  size_t f_frontIndex = 0;
};

}  // namespace Orvane
