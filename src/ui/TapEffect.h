#pragma once

#include "framework/Task.h"

#include <array>

namespace Orvane {

class Sprite;
class TouchPanel;

/// A ripple where the screen is touched.
class TapEffect final : public Task {
 public:
  static constexpr int32_t SPRITE_NUM = 5;
  static constexpr std::string_view FILE_NAME = "SpritePrefabs/Commons/effect_tap";

  void Show() { f_showed = true; }
  /// Ripples that play go on to their end.
  void Hide() { f_showed = false; }
  /// A script follows its own panel while it runs.
  void SetTouchPanel(TouchPanel* touchPanel);

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  struct Ripple {
    engine::Ref<Sprite> sprite;
    bool playing = false;
  };

  std::array<Ripple, SPRITE_NUM> f_ripples;
  bool f_showed = false;
  engine::Ref<TouchPanel> f_touchPanel;
  float f_prevTimeScale = 1;
};

}  // namespace Orvane
