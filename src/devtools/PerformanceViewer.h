#pragma once

#include "devtools/Stopwatch.h"
#include "engine/Events.h"
#include "engine/Scene.h"

#include <array>
#include <chrono>
#include <optional>
#include <string>

namespace engine {
class RawImageGraphic;
class TextGraphic;
}  // namespace engine

namespace Orvane {

class DebugButton;

/// Shows where the time of a picture goes: a bar of five colours, as long as its share of the time that the frame rate
/// allows, and the numbers of the last second. Below it runs a stopwatch. The window follows a finger that rests on it.
class PerformanceViewer final : public engine::Component, public engine::PointerHandler {
 public:
  DECLARE_CLASS()
  static PerformanceViewer* Show(engine::Scene& scene);

  /// What the main thread does in turn: rules of the game, screens, what comes in and moves, what follows the movement,
  /// and the picture itself.
  enum Segment : int32_t { Ticks, Frame, Animate, Late, Picture, SEGMENT_NUM };
  using Times = std::array<float, SEGMENT_NUM>;

  struct Gauge {
    static constexpr int32_t MAX = 50;
    /// One stroke for each 3 % of `expected`; more than `MAX` are not drawn.
    Gauge(const Times& seconds, float expected);

    std::string text;
    int32_t count = 0;
  };

  // Told by the program around each frame, whose waiting does not count.
  void BeginFrame();
  void EndFrame();

  void HandleTick() override { Mark(Ticks); }
  void HandleFrame() override { Mark(Frame); }
  void HandleAnimate() override { Mark(Animate); }
  void HandleLate() override;

  uint32_t pointerWants() const override { return Press | Drag; }
  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent& event) override;
  void OnInitializePotentialDrag(engine::PointerEvent& event) override { event.useDragThreshold = false; }
  void OnDrag(const engine::PointerEvent& event) override { f_touch = event.position; }

 private:
  using Time = std::chrono::steady_clock;

  void Mark(Segment segment);
  void GotoNextSecond();
  void UpdateWindow(bool full);
  void UpdateTimerTime();

  engine::Ref<engine::TextGraphic> f_text, f_timerText;
  engine::Ref<engine::RawImageGraphic> f_ground;
  engine::Ref<DebugButton> f_timerButton;
  Stopwatch f_timer;

  Time::time_point f_last = Time::now(), f_second = f_last;
  /// What the running frame took, the last one, and all frames of this second.
  Times f_times{}, f_lastTimes{}, f_sums{};
  float f_longest = 0;
  int32_t f_frames = 0;
  std::string f_numbers;

  /// How far the window was moved, on the scale of the overlay.
  engine::Vector2 f_moved;
  /// In pixels: where the finger is, and where it was when the window began to follow.
  engine::Vector2 f_touch;
  std::optional<engine::Vector2> f_moveStart;
  /// Since the finger has come.
  Stopwatch f_touchTime;
};

}  // namespace Orvane
