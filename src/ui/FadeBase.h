#pragma once

#include "framework/Task.h"

namespace Orvane {

class MenuSprite;

/// Darkens everything below a layer, under the menu that has opened.
class FadeBase final : public Task {
 public:
  enum class Mode : int32_t { Unset = -1, In, Out, Blank };
  enum class Depth : int32_t { Light, Normal, Dark };

  static constexpr int32_t TIME_RUN = 5;

  /// `existed`: it goes aside with the sprites of its screen.
  FadeBase(int32_t renderLayer, int32_t drawPriority, bool existed)
      : f_renderLayer(renderLayer), f_drawPriority(drawPriority), f_existed(existed) {}

  void Show(int32_t runTime, Depth depth);
  void Hide(int32_t runTime);
  /// Until it has faded away.
  bool IsShown() const { return f_shown; }
  bool IsBusy() const { return GetPhase() == PHASE_PLAY; }
  Mode GetMode() const { return f_mode; }
  void SetRenderLayer(int32_t renderLayer);
  void SetDrawPriority(int32_t drawPriority);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_PLAY = 1;

  engine::Ref<MenuSprite> f_menuSprite;
  Mode f_mode = Mode::Blank;
  Depth f_depth = Depth::Normal;
  bool f_shown = false;
  int32_t f_renderLayer, f_drawPriority;
  int32_t f_runTime = 0;
  bool f_existed;
};

}  // namespace Orvane
