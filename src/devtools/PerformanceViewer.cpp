/*
 * Measures how long the parts of a frame take and shows them in a movable window with a stopwatch.
 * BeginFrame starts the clock, the handlers each book the time since the last mark to their
 * segment, and EndFrame closes the frame and adds it to the sums. Once a second has passed the
 * sums become the lines of numbers. HandleLate draws the gauge from the frame before, as the
 * running one is not finished by then.
 */
#include "devtools/PerformanceViewer.h"

#include "devtools/DebugTextViewer.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Numbers.h"
#include "engine/Overlay.h"
#include "engine/World.h"
#include "framework/Device.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace Orvane {

namespace {
constexpr float WIDTH = 508, HEIGHT = 178, BORDER = 8;
constexpr engine::Vector2 BUTTON{130, 48};
// Indexed by Segment, as are the names below, so both must follow the order of that enum.
constexpr std::array<std::string_view, PerformanceViewer::SEGMENT_NUM> COLORS{"cyan", "#ff66ff", "lime", "orange", "yellow"};
constexpr std::array<std::string_view, PerformanceViewer::SEGMENT_NUM> NAMES{"rules", "screens", "moves", "after", "picture"};
constexpr engine::Color CALM{0, 0, 0, 0.6f}, BUSY{0.6f, 0, 0, 0.6f}, MOVING{0, 0.5f, 0, 0.6f};
// Microseconds: a finger must rest for 0.3 seconds, and the timer stops one microsecond short of
// an hour, so that it shows at most 59'59''999.
constexpr int64_t SECOND = 1'000'000, TOUCH_TIME = SECOND * 3 / 10, TIMER_MAX = 3600 * SECOND - 1;
}  // namespace

// Behind all others of each pass, so that its mark ends the pass.
DEFINE_CLASS_ORDERED(PerformanceViewer, engine::Component, "PerformanceViewer", std::numeric_limits<int>::max())

PerformanceViewer* PerformanceViewer::Show(engine::Scene& scene) {
  engine::SceneObject* window = engine::Overlay::Add(scene, "PerformanceViewer", 2);
  window->SetActive(true);
  // Sits on the window's parent, where the camera is that the moving code asks for.
  auto* viewer = window->parent()->AddComponent<PerformanceViewer>();
  viewer->f_ground = engine::Overlay::AddPart<engine::RawImageGraphic>(window, {WIDTH, HEIGHT}, CALM);
  const auto addText = [window](engine::Vector2 size, int32_t fontSize) {
    auto* text = engine::Overlay::AddPart<engine::TextGraphic>(window, size, {1, 1, 1, 1});
    text->fontSize = fontSize;
    text->wrap = text->raycastTarget = false;
    return text;
  };
  viewer->f_text = addText({WIDTH - BORDER * 2, HEIGHT - BORDER * 2}, 16);

  // Places count from the window's centre: the row lies at (48 - 178) / 2 + 8 = -57, and the three
  // columns at -181, -43 and 95.
  const float row = (BUTTON.y - HEIGHT) / 2 + BORDER;
  viewer->f_timerText = addText(BUTTON, 22);
  viewer->f_timerText->alignment = engine::TextAnchor::MiddleCenter;
  viewer->f_timerText->sceneObject()->SetLocalPosition({(BUTTON.x - WIDTH) / 2 + BORDER, row, 0});
  const auto addButton = [&](float place, std::string_view label, std::function<void()> onClick) {
    return DebugButton::Add(window, {(BUTTON.x - WIDTH) / 2 + BORDER + place * (BUTTON.x + BORDER), row, 0}, BUTTON, label,
                            std::move(onClick));
  };
  viewer->f_timerButton = addButton(1, "start", [viewer] {
    viewer->f_timer.IsRunning() ? viewer->f_timer.Stop() : viewer->f_timer.Start();
    viewer->f_timerButton->SetText(viewer->f_timer.IsRunning() ? "stop" : "start");
  });
  // Keeps the timer running or stopped as it was, so the label of the other button stays right.
  addButton(2, "reset", [viewer] { viewer->f_timer.IsRunning() ? viewer->f_timer.Restart() : viewer->f_timer.Reset(); });
  return viewer;
}

// At 60 frames a second a stroke stands for 0.5 ms, so 4.2 ms give 8 strokes and the rest is
// dropped. The clamp leaves later segments just the room that earlier ones have not used.
PerformanceViewer::Gauge::Gauge(const Times& seconds, float expected) {
  for (size_t i = 0; i < seconds.size(); ++i) {
    const int32_t marks =
        static_cast<int32_t>(std::clamp(seconds[i] / (expected * 0.03f), 0.0f, static_cast<float>(MAX - count)));
    count += marks;
    text.append("<color=").append(COLORS[i]).append(">").append(static_cast<size_t>(marks), '/').append("</color>");
  }
}

// Adds to the segment, so several marks for it in one frame are summed. The exchange makes this
// mark the start of the next stretch, leaving no gap between them.
void PerformanceViewer::Mark(Segment segment) {
  const Time::time_point now = Time::now();
  f_times[static_cast<size_t>(segment)] += std::chrono::duration<float>(now - std::exchange(f_last, now)).count();
}

void PerformanceViewer::BeginFrame() {
  f_last = Time::now();
  f_times = {};
}

// Mark comes first because it books the last stretch and sets f_last, which the test for the full
// second then uses as the present time.
void PerformanceViewer::EndFrame() {
  Mark(Picture);
  f_lastTimes = f_times;
  for (size_t i = 0; i < f_times.size(); ++i) f_sums[i] += f_times[i];
  f_longest = std::max(f_longest, std::accumulate(f_times.begin(), f_times.end(), 0.0f));
  ++f_frames;
  if (f_last - f_second >= std::chrono::seconds(1)) GotoNextSecond();
}

void PerformanceViewer::GotoNextSecond() {
  using Text = StringBuilderExtention;
  // Divides by the time that really passed, which may exceed a second: 61 frames in 1.02 seconds
  // show as 60. EndFrame has counted its frame before, so the averages do not divide by zero.
  const float seconds = std::chrono::duration<float>(f_last - std::exchange(f_second, f_last)).count();
  const auto average = [&](float sum) { return sum / static_cast<float>(f_frames); };
  f_numbers = engine::FormatText("\n{0:F0} pictures a second: ", static_cast<float>(f_frames) / seconds);
  Text::AddMsecFromSecond(f_numbers, average(std::accumulate(f_sums.begin(), f_sums.end(), 0.0f))) += " ms, at most ";
  Text::AddMsecFromSecond(f_numbers, f_longest) += "\n";
  for (size_t i = 0; i < f_sums.size(); ++i) {
    f_numbers.append("<color=").append(COLORS[i]).append(">").append(NAMES[i]).append(" ");
    Text::AddMsecFromSecond(f_numbers, average(f_sums[i])) += "</color>  ";
  }
  f_numbers += engine::FormatText("\n{0} objects, ", scene().objectCount());
  Text::AddMByte(f_numbers, Device::GetUsedMemorySize()) += " MB";
  f_sums = {};
  f_longest = 0;
  f_frames = 0;
}

void PerformanceViewer::HandleLate() {
  // A rate of zero or less counts as 1, which keeps the division below valid.
  const int32_t rate = std::max(engine::World::Current().clock().targetFrameRate, 1);
  const Gauge gauge(f_lastTimes, 1 / static_cast<float>(rate));
  const std::string text = gauge.text + f_numbers;
  if (f_text->text() != text) f_text->SetText(text);
  UpdateWindow(gauge.count == Gauge::MAX);
  UpdateTimerTime();
  // Comes last, so the viewer's own work is counted too.
  Mark(Late);
}

void PerformanceViewer::OnPointerDown(const engine::PointerEvent& event) {
  f_touch = event.position;
  f_touchTime.Restart();
}

void PerformanceViewer::OnPointerUp(const engine::PointerEvent&) {
  f_touchTime.Reset();
  // Adds the finished move to the lasting offset, turned from pixels into overlay units. A short
  // tap has no start and moves nothing.
  if (f_moveStart)
    f_moved += (f_touch - *f_moveStart) * (engine::Overlay::HEIGHT / GetComponent<engine::Camera>()->pixelRect().height);
  f_moveStart.reset();
}

void PerformanceViewer::UpdateWindow(bool full) {
  // The start is where the finger is now, not where it came down, so the window does not jump when
  // it begins to follow.
  if (!f_moveStart && f_touchTime.GetElapsedTime() >= TOUCH_TIME) f_moveStart = f_touch;
  const engine::Rect pixels = GetComponent<engine::Camera>()->pixelRect();
  const float scale = engine::Overlay::HEIGHT / pixels.height;
  const engine::Vector2 moved = f_moved + (f_moveStart ? f_touch - *f_moveStart : engine::Vector2()) * scale;
  // Places the window in the upper left corner: on a view 1280 overlay units wide, its centre lies
  // at (508 - 1280) / 2 = -386.
  const engine::Vector2 corner{(WIDTH - pixels.width * scale) / 2, (engine::Overlay::HEIGHT - HEIGHT) / 2};
  f_ground->sceneObject()->parent()->SetLocalPosition({corner.x + moved.x, corner.y + moved.y, 0});
  f_ground->SetColor(f_moveStart ? MOVING : full ? BUSY : CALM);
}

void PerformanceViewer::UpdateTimerTime() {
  // Milliseconds from here on: 83456 becomes 01'23''456.
  const int64_t time = std::min(f_timer.GetElapsedTime(), TIMER_MAX) / 1000;
  const std::string text = engine::FormatText("{0:D2}'{1:D2}''{2:D3}", time / 60'000, time / 1000 % 60, time % 1000);
  if (f_timerText->text() != text) f_timerText->SetText(text);
}

}  // namespace Orvane
