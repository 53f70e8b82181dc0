#pragma once

#include "engine/Scene.h"

#include <array>
#include <chrono>
#include <span>
#include <string>

namespace engine {
class TextGraphic;
}

namespace Orvane {

/// Shows in a corner where the time of a picture goes: a bar of five colours, as long as its share of the time that the
/// frame rate allows, and the numbers of the last second.
class PerformanceViewer final : public engine::Component {
 public:
  DECLARE_CLASS()
  static void Show(engine::Scene& scene);

  /// What the main thread does in turn: rules of the game, screens, what comes in and moves, what follows the movement,
  /// and the picture itself.
  enum Segment : int32_t { Ticks, Frame, Animate, Late, Picture, SEGMENT_NUM };
  using Times = std::array<float, SEGMENT_NUM>;
  static constexpr int32_t GAUGE_MAX = 50;

  /// One stroke for each 3 % of `expected`; more than `GAUGE_MAX` are not drawn.
  static std::string MakeGauge(const Times& seconds, float expected);

  // Told by the program around each frame, whose waiting does not count.
  void BeginFrame();
  void EndFrame();

  void HandleTick() override { Mark(Ticks); }
  void HandleFrame() override { Mark(Frame); }
  void HandleAnimate() override { Mark(Animate); }
  void HandleLate() override;

 private:
  using Time = std::chrono::steady_clock;

  void Mark(Segment segment);
  void GotoNextSecond();

  engine::Ref<engine::TextGraphic> f_text;
  Time::time_point f_last = Time::now(), f_second = f_last;
  /// Of the frame that runs, of the last one, and in all of this second.
  Times f_times{}, f_lastTimes{}, f_sums{};
  float f_longest = 0;
  int32_t f_frames = 0;
  std::string f_numbers;
};

}  // namespace Orvane
