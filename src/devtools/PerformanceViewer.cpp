#include "devtools/PerformanceViewer.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Device.h"
#include "engine/Numbers.h"
#include "engine/Overlay.h"
#include "engine/World.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace Orvane {

namespace {
constexpr float WIDTH = 500, HEIGHT = 122, BORDER = 8;
constexpr std::array<std::string_view, PerformanceViewer::SEGMENT_NUM> COLORS{"cyan", "#ff66ff", "lime", "orange", "yellow"};
constexpr std::array<std::string_view, PerformanceViewer::SEGMENT_NUM> NAMES{"rules", "screens", "moves", "after", "picture"};
}  // namespace

// Behind all others of each pass, so that its mark ends the pass.
DEFINE_CLASS_ORDERED(PerformanceViewer, engine::Component, "PerformanceViewer", std::numeric_limits<int>::max())

void PerformanceViewer::Show(engine::Scene& scene) {
  engine::SceneObject* window = engine::Overlay::Add(scene, "PerformanceViewer", 2);
  window->SetActive(true);
  engine::Overlay::AddPart<engine::RawImageGraphic>(window, {WIDTH, HEIGHT}, {0, 0, 0, 0.6f});
  auto* text = engine::Overlay::AddPart<engine::TextGraphic>(window, {WIDTH - BORDER * 2, HEIGHT - BORDER * 2}, {1, 1, 1, 1});
  text->fontSize = 17;
  text->wrap = false;
  window->parent()->AddComponent<PerformanceViewer>()->f_text = text;
}

std::string PerformanceViewer::MakeGauge(const Times& seconds, float expected) {
  std::string gauge;
  int32_t left = GAUGE_MAX;
  for (size_t i = 0; i < seconds.size(); ++i) {
    const int32_t marks = static_cast<int32_t>(std::clamp(seconds[i] / (expected * 0.03f), 0.0f, static_cast<float>(left)));
    left -= marks;
    gauge.append("<color=").append(COLORS[i]).append(">").append(static_cast<size_t>(marks), '/').append("</color>");
  }
  return gauge;
}

void PerformanceViewer::Mark(Segment segment) {
  const Time::time_point now = Time::now();
  f_times[static_cast<size_t>(segment)] += std::chrono::duration<float>(now - std::exchange(f_last, now)).count();
}

void PerformanceViewer::BeginFrame() {
  f_last = Time::now();
  f_times = {};
}

void PerformanceViewer::EndFrame() {
  Mark(Picture);
  f_lastTimes = f_times;
  for (size_t i = 0; i < f_times.size(); ++i) f_sums[i] += f_times[i];
  f_longest = std::max(f_longest, std::accumulate(f_times.begin(), f_times.end(), 0.0f));
  ++f_frames;
  if (f_last - f_second >= std::chrono::seconds(1)) GotoNextSecond();
}

void PerformanceViewer::GotoNextSecond() {
  const float seconds = std::chrono::duration<float>(f_last - std::exchange(f_second, f_last)).count();
  const auto average = [&](float sum) { return sum * 1000 / static_cast<float>(f_frames); };
  f_numbers = engine::FormatText("\n{0:F0} pictures a second: {1:F1} ms, at most {2:F1}\n", static_cast<float>(f_frames) / seconds,
                                 average(std::accumulate(f_sums.begin(), f_sums.end(), 0.0f)), f_longest * 1000);
  for (size_t i = 0; i < f_sums.size(); ++i)
    f_numbers += engine::FormatText("<color={0}>{1} {2:F1}</color>  ", COLORS[i], NAMES[i], average(f_sums[i]));
  f_numbers += engine::FormatText("\n{0} objects, {1} MB", scene().objectCount(), engine::Device::Current().usedMemory() >> 20);
  f_sums = {};
  f_longest = 0;
  f_frames = 0;
}

void PerformanceViewer::HandleLate() {
  const engine::Rect pixels = GetComponent<engine::Camera>()->pixelRect();
  const float screenWidth = engine::Overlay::HEIGHT * pixels.width / pixels.height;
  f_text->sceneObject()->parent()->SetLocalPosition({(WIDTH - screenWidth) / 2, (engine::Overlay::HEIGHT - HEIGHT) / 2, 0});
  const int32_t rate = std::max(engine::World::Current().clock().targetFrameRate, 1);
  const std::string text = MakeGauge(f_lastTimes, 1 / static_cast<float>(rate)) + f_numbers;
  if (f_text->text() != text) f_text->SetText(text);
  Mark(Late);
}

}  // namespace Orvane
