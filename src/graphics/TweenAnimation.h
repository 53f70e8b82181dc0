#pragma once

#include "engine/Scene.h"
#include "framework/Tween.h"

#include <array>

namespace Orvane {

/// A small animation that a layout describes without a controller. Alone it moves its own object; when the object becomes
/// a part of a drawable, the drawable plays it with the part's own moves.
class TweenAnimation final : public engine::Component {
 public:
  DECLARE_CLASS()

  struct TransformAnimationInfo {
    static std::span<const engine::Field> Fields();
    bool play = false;
    engine::Vector3 start, end;
    /// Thirtieths of a second.
    int32_t time = 1, delayTime = 0;
    Interpolation::Mode mode = Interpolation::Mode::Linear;
    Interpolation::LoopType loopType = Interpolation::LoopType::None;
  };
  struct ColorAnimationInfo {
    static std::span<const engine::Field> Fields();
    bool play = false;
    engine::Color start{0, 0, 0, 0}, end{0, 0, 0, 0};
    int32_t time = 1, delayTime = 0;
    Interpolation::Mode mode = Interpolation::Mode::Linear;
    Interpolation::LoopType loopType = Interpolation::LoopType::None;
  };

  static constexpr int32_t MOVE_POSITION = 0, MOVE_ROTATION = 1, MOVE_SCALE = 2, MOVE_COLOR = 3, MOVE_ALPHA = 4, MOVE_MAX = 5;

  TransformAnimationInfo position, rotation, scale;
  ColorAnimationInfo color, alpha;
  /// It animates its object by itself.
  bool test = true;

  /// Starts those of the five moves that are set to play. Colours run from 0 to `colorScale`.
  /// `tweenOf` answers the tween of a slot; the answer tells whether any was started.
  template <class TweenOf>
  bool Start(float colorScale, TweenOf tweenOf) const {
    bool started = false;
    const auto move = [&](int32_t slot, const auto& info, const engine::Vector3& start, const engine::Vector3& end) {
      if (!info.play) return;
      tweenOf(slot).Move(start, end, info.time, info.mode, info.loopType, info.delayTime);
      started = true;
    };
    move(MOVE_POSITION, position, position.start, position.end);
    move(MOVE_ROTATION, rotation, rotation.start, rotation.end);
    move(MOVE_SCALE, scale, scale.start, scale.end);
    const auto rgb = [&](const engine::Color& c) { return engine::Vector3{c.r, c.g, c.b} * colorScale; };
    move(MOVE_COLOR, color, rgb(color.start), rgb(color.end));
    move(MOVE_ALPHA, alpha, {alpha.start.a, 0, 0}, {alpha.end.a, 0, 0});
    return started;
  }

  void HandleAwake() override;
  void HandleFrame() override;

 private:
  void Apply(int32_t slot, const engine::Vector3& progress);

  std::array<Tween, MOVE_MAX> f_tweens;
};

}  // namespace Orvane
