/*
 * Plays several fingers that press, pull and let go at random places, and records what the
 * controls make of it. ManualStart lays out a mark for each finger and hooks OnEvent into the
 * world's pointer observer. HandleFrame then takes each finger from Fire through its moves to its
 * end, and Fire draws a new touch in the frame after. Posts go both to the world's touches and to
 * the log, while the events that come back fill a ring that LogItems reads.
 */
#include "devtools/DebugTapper.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Enum.h"
#include "engine/Events.h"
#include "engine/Numbers.h"
#include "engine/Overlay.h"
#include "engine/Trigonometry.h"
#include "engine/World.h"
#include "framework/Date.h"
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

bool IsToolAt(const engine::Scene& scene, Vector2 position) {
  const auto* events = scene.FindComponent<engine::EventSystem>();
  if (events == nullptr) return false;
  std::vector<engine::RaycastHit2> hits;
  events->RaycastAll(position, hits);
  // Only the first hit counts; its parents are searched too, since the name may stand on the
  // canvas above the part that was hit.
  for (const engine::SceneObject* object = hits.empty() ? nullptr : hits[0].object.get(); object != nullptr;
       object = object->parent())
    if (object->name().find("debug_") != std::string::npos) return true;
  return false;
}
}  // namespace

DEFINE_CLASS(DebugTapper, engine::Component, "DebugTapper", FIELD(DebugTapper, autoStartEnabled), FIELD(DebugTapper, tapCount),
             FIELD(DebugTapper, logSize))

DebugTapper* DebugTapper::Show(engine::Scene& scene, uint32_t seed, std::ostream& log) {
  engine::SceneObject* object = scene.Create("DebugTapper");
  object->survivesSceneChange = true;
  auto* tapper = object->AddComponent<DebugTapper>();
  tapper->f_random = engine::Random(seed);
  // Only the address is kept, so the stream has to outlive the tapper.
  tapper->f_log = &log;
  tapper->ManualStart();
  return tapper;
}

void DebugTapper::HandleStart() {
  if (autoStartEnabled) ManualStart();
}

void DebugTapper::ManualStart() {
  engine::SceneObject* marks = engine::Overlay::Add(scene(), "TapMarks", 4);
  marks->parent()->SetParent(sceneObject(), true);
  marks->SetActive(true);
  f_taps.resize(static_cast<size_t>(std::max(tapCount, 0)));
  for (Tap& tap : f_taps) {
    tap.mark =
        engine::Overlay::AddPart<engine::RawImageGraphic>(marks, {MARK_SIZE, MARK_SIZE}, {1, 0.2f, 0.5f, 0.7f})->sceneObject();
    tap.mark->SetLocalEulerAngles({0, 0, 45});
    tap.mark->SetActive(false);
  }
  // At least one slot, since OnEvent takes the remainder by the size.
  f_logItems.resize(static_cast<size_t>(std::max(logSize, 1)));
  // The observer belongs to the world and may outlive the tapper; the check of `self` makes later
  // events do nothing.
  engine::World::Current().State<engine::PointerObserver>().onEvent =
      [self = engine::Ref(this)](EventType type, const engine::PointerEvent& event, engine::SceneObject& object) {
        if (self) self->OnEvent({Date::GetTicks(), event.pointerId, type, event.position, &object});
      };
}

void DebugTapper::HandleFrame() {
  if (f_taps.empty()) return;
  const engine::Rect pixels = f_taps[0].mark->GetComponentInParent<engine::Camera>()->pixelRect();
  const Vector2 screen{pixels.width, pixels.height};
  for (int32_t finger = 0; finger < static_cast<int32_t>(f_taps.size()); ++finger) {
    Tap& tap = f_taps[static_cast<size_t>(finger)];
    if (!tap.down) {
      if (Fire(tap, screen)) Post(finger, TouchPhase::Began, tap.position);
    } else {
      tap.time += engine::World::Current().clock().unscaledDeltaTime();
      const float progress = std::min(tap.time / tap.duration, 1.0f);
      const Vector2 position = ToPixel(tap.from + (tap.to - tap.from) * progress);
      // Compared in whole pixels, so a slow finger posts nothing while it stays within one.
      const bool moved = position != std::exchange(tap.position, position);
      // The touch ends in the frame that reaches its duration, which is at least one frame after
      // Began.
      tap.down = progress < 1;
      if (!tap.down) Post(finger, TouchPhase::Ended, position);
      else if (moved) Post(finger, TouchPhase::Moved, position);
    }
    tap.mark->SetActive(tap.down);
    const float scale = engine::Overlay::HEIGHT / screen.y;
    tap.mark->SetLocalPosition((tap.position - screen * 0.5f) * scale);
  }
}

bool DebugTapper::Fire(Tap& tap, Vector2 screen) {
  const Vector2 from{f_random.Number(0, screen.x), f_random.Number(0, screen.y)};
  // A normal number is the power of ten: 0 gives the median, 19.2 pixels on a longer side of 1920,
  // and 1 gives 100 times that, the whole side.
  const float distance = Mathf::Pow(10, DISTANCE_LOG_10_SIGMA * NormalNumber()) * DISTANCE_MEDIAN * std::max(screen.x, screen.y);
  const float angle = f_random.Number(0, 360);
  const Vector2 to = from + Vector2{Mathf::Cos(angle), Mathf::Sin(angle)} * distance;
  tap.from = tap.position = ToPixel(from);
  // A finger stays on the glass.
  tap.to = {Mathf::Clamp(to.x, 0, screen.x - 1), Mathf::Clamp(to.y, 0, screen.y - 1)};
  // Here 1 gives about 0.32 seconds and 3 about 3.2, so the upper bound is seldom reached.
  tap.duration = std::min(Mathf::Pow(10, DURATION_LOG_10_SIGMA * NormalNumber()) * DURATION_MEDIAN, DURATION_MAX);
  tap.time = 0;
  // On a tool the finger stays up, and HandleFrame tries another place in the next frame.
  return tap.down = !IsToolAt(scene(), tap.from);
}

// When frameCount is 120, finger 3 touching pixel 640, 360 writes "121 3 began 640 360".
void DebugTapper::Post(int32_t finger, TouchPhase phase, Vector2 position) {
  engine::World& world = engine::World::Current();
  world.touches().Post({finger, phase, position});
  const std::string_view name = phase == TouchPhase::Began ? "began" : phase == TouchPhase::Moved ? "moved" : "ended";
  // The next frame is the first to see it.
  *f_log << world.clock().frameCount() + 1 << ' ' << finger << ' ' << name << ' ' << static_cast<int32_t>(position.x) << ' '
         << static_cast<int32_t>(position.y) << '\n';
}

void DebugTapper::OnEvent(const LogItem& item) {
  f_logItems[f_nextLogPosition] = item;
  f_nextLogPosition = (f_nextLogPosition + 1) % f_logItems.size();
  // Flushed, so that the last control is known even when the game dies of it.
  if (f_log && item.type != EventType::Drag) *f_log << "# " << item.ToString() << std::endl;
}

std::vector<DebugTapper::LogItem> DebugTapper::LogItems() const {
  std::vector<LogItem> items;
  // The next position to write holds the oldest item: in a ring of 3 after 4 events it is 1, and
  // the order is 1, 2, 0. Slots not yet written have no object and are left out too.
  for (size_t i = 0; i < f_logItems.size(); ++i)
    if (const LogItem& item = f_logItems[(f_nextLogPosition + i) % f_logItems.size()]; item.object) items.push_back(item);
  return items;
}

std::string DebugTapper::LogText() const {
  std::string text;
  for (const LogItem& item : LogItems()) text += item.ToString() + "\n";
  return text;
}

std::string DebugTapper::LogItem::ToString() const {
  // Indexed by the type, so the order must be that of EventType.
  static constexpr std::string_view NAMES[] = {"Down", "Up", "Click", "BeginDrag", "Drag", "EndDrag"};
  // 10,000 ticks are a millisecond, so 51,234,567 of them show as .123 after the seconds.
  return engine::FormatText("{0}.{1:D3}\t{2}\t{3}\t({4:F1}, {5:F1})\t{6}", Date::TimeToString(ticks, "HH:mm:ss"),
                            ticks / 10'000 % 1000, pointerId, NAMES[+type], position.x, position.y, object ? object->name() : "");
}

float DebugTapper::NormalNumber() {
  // The Box-Muller method. Subtracting from 1 keeps a drawn 0 from becoming the logarithm of 0.
  const float length = Mathf::Sqrt(-2 * engine::trigonometry::Log(1 - f_random.Number()));
  return length * Mathf::Sin(f_random.Number(0, 360));
}

}  // namespace Orvane
