#include "devtools/DebugTapper.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Events.h"
#include "engine/Overlay.h"
#include "engine/Trigonometry.h"
#include "engine/World.h"
#include "framework/Mathf.h"

#include <algorithm>

namespace Orvane {

using engine::TouchPhase;
using engine::Vector2;

namespace {
/// Half of all pulls are shorter than that share of the longer side, and half of all touches than these seconds.
constexpr float DISTANCE_MEDIAN = 0.01f, DURATION_MEDIAN = 0.1f;
/// Powers of ten by which they spread.
constexpr float DISTANCE_LOG_10_SIGMA = 2, DURATION_LOG_10_SIGMA = 0.5f;
/// Half a minute; a finger that stays longer only keeps the others waiting.
constexpr float DURATION_MAX = 30;
constexpr float MARK_SIZE = 28;

/// Written touches hold whole pixels, and must do the same again.
Vector2 ToPixel(Vector2 position) { return {std::floor(position.x), std::floor(position.y)}; }
}  // namespace

DEFINE_CLASS(DebugTapper, engine::Component, "DebugTapper")

DebugTapper* DebugTapper::Show(engine::Scene& scene, uint32_t seed, std::ostream& log) {
  engine::SceneObject* marks = engine::Overlay::Add(scene, "DebugTapper", 4);
  marks->SetActive(true);
  auto* tapper = marks->parent()->AddComponent<DebugTapper>();
  tapper->f_random = engine::Random(seed);
  tapper->f_log = &log;
  tapper->f_taps.resize(TAP_COUNT);
  for (Tap& tap : tapper->f_taps) {
    tap.mark = engine::Overlay::AddPart<engine::RawImageGraphic>(marks, {MARK_SIZE, MARK_SIZE}, {1, 0.2f, 0.5f, 0.7f})->sceneObject();
    tap.mark->SetLocalEulerAngles({0, 0, 45});
    tap.mark->SetActive(false);
  }
  return tapper;
}

void DebugTapper::HandleFrame() {
  const engine::Rect pixels = GetComponent<engine::Camera>()->pixelRect();
  const Vector2 screen{pixels.width, pixels.height};
  for (int32_t finger = 0; finger < static_cast<int32_t>(f_taps.size()); ++finger) {
    Tap& tap = f_taps[static_cast<size_t>(finger)];
    if (!tap.down) {
      Fire(tap, screen);
      Post(finger, TouchPhase::Began, tap.position);
    } else {
      if (!std::exchange(tap.told, true)) TellTarget(finger);
      tap.time += engine::World::Current().clock().unscaledDeltaTime();
      const float progress = std::min(tap.time / tap.duration, 1.0f);
      const Vector2 position = ToPixel(tap.from + (tap.to - tap.from) * progress);
      const bool moved = position != std::exchange(tap.position, position);
      tap.down = progress < 1;
      if (!tap.down) Post(finger, TouchPhase::Ended, position);
      else if (moved) Post(finger, TouchPhase::Moved, position);
    }
    tap.mark->SetActive(tap.down);
    const float scale = engine::Overlay::HEIGHT / screen.y;
    tap.mark->SetLocalPosition((tap.position - screen * 0.5f) * scale);
  }
}

void DebugTapper::Fire(Tap& tap, Vector2 screen) {
  const Vector2 from{f_random.Number(0, screen.x), f_random.Number(0, screen.y)};
  const float distance = Mathf::Pow(10, DISTANCE_LOG_10_SIGMA * NormalNumber()) * DISTANCE_MEDIAN * std::max(screen.x, screen.y);
  const float angle = f_random.Number(0, 360);
  const Vector2 to = from + Vector2{Mathf::Cos(angle), Mathf::Sin(angle)} * distance;
  tap.from = tap.position = ToPixel(from);
  // A finger stays on the glass.
  tap.to = {Mathf::Clamp(to.x, 0, screen.x - 1), Mathf::Clamp(to.y, 0, screen.y - 1)};
  tap.duration = std::min(Mathf::Pow(10, DURATION_LOG_10_SIGMA * NormalNumber()) * DURATION_MEDIAN, DURATION_MAX);
  tap.time = 0;
  tap.down = true;
  tap.told = false;
}

void DebugTapper::Post(int32_t finger, TouchPhase phase, Vector2 position) {
  engine::World& world = engine::World::Current();
  world.touches().Post({finger, phase, position});
  const std::string_view name = phase == TouchPhase::Began ? "began" : phase == TouchPhase::Moved ? "moved" : "ended";
  // The next frame is the first to see it.
  *f_log << world.clock().frameCount() + 1 << ' ' << finger << ' ' << name << ' ' << static_cast<int32_t>(position.x) << ' '
         << static_cast<int32_t>(position.y) << '\n';
}

void DebugTapper::TellTarget(int32_t finger) {
  const auto* events = scene().FindComponent<engine::EventSystem>();
  const engine::PointerEvent* pointer = events ? events->pointer(finger) : nullptr;
  if (pointer == nullptr || !pointer->pointerPress) return;
  // Flushed, so that the last control is known even when the game dies of it.
  *f_log << "# finger " << finger << " is on " << pointer->pointerPress->name() << std::endl;
}

float DebugTapper::NormalNumber() {
  const float length = Mathf::Sqrt(-2 * engine::trigonometry::Log(1 - f_random.Number()));
  return length * Mathf::Sin(f_random.Number(0, 360));
}

}  // namespace Orvane
