#include "engine/Touch.h"

namespace engine {

namespace {
/// In pixels. A finger that slips by less has tapped.
constexpr float SHORTEST_PULL = 20;
/// In seconds. Whoever lets go within a shorter frame slips further, but not as far as a quick pull goes.
constexpr float LONG_FRAME = 0.05f, SHORTEST_FLICK = 60;
bool IsPull(const Touch& from, const Touch& to, float shortest = SHORTEST_PULL) {
  return (to.position - from.position).Length() >= shortest;
}
}  // namespace

void TouchInput::PostFinger(int64_t deviceId, TouchPhase phase, Vector2 position) {
  auto place = std::ranges::find(f_fingers, std::optional(deviceId));
  if (place == f_fingers.end()) {
    if (phase != TouchPhase::Began) return;
    place = std::find(f_fingers.begin(), f_fingers.end(), std::nullopt);
  }
  if (place == f_fingers.end()) {
    // Nobody has that many: their releases got lost.
    CancelAll();
    place = f_fingers.begin();
  }
  *place = phase >= TouchPhase::Ended ? std::nullopt : std::optional(deviceId);
  Post({static_cast<int32_t>(place - f_fingers.begin()), phase, position});
}

void TouchInput::CancelAll() {
  f_fingers = {};
  f_posted.clear();
  for (const Touch& touch : f_current)
    if (touch.phase < TouchPhase::Ended) f_posted.push_back({touch.fingerId, TouchPhase::Cancelled, touch.position});
}

void TouchInput::BeginFrame(float time) {
  const bool isLong = time - std::exchange(f_frameBegan, time) > LONG_FRAME || f_waitsSinceLongFrame;
  f_backKey = std::exchange(f_postedBackKey, false);
  f_wheel = std::exchange(f_postedWheel, 0);

  // Fingers that ended leave; the others rest where they are until something is told of them.
  std::erase_if(f_current, [](const Touch& t) { return t.phase >= TouchPhase::Ended; });
  std::erase_if(f_begun, [this](const Touch& begun) {
    return std::ranges::none_of(f_current, [&](const Touch& t) { return t.fingerId == begun.fingerId && !IsPull(begun, t); });
  });
  for (Touch& touch : f_current)
    if (std::exchange(touch.phase, TouchPhase::Stationary) == TouchPhase::Began) f_begun.push_back(touch);
  if (f_heldUntil && (time < *f_heldUntil || isBusy())) return;
  f_heldUntil.reset();

  const auto hasPulled = [&](const Touch& ended) {
    const float shortest = isLong ? SHORTEST_PULL : SHORTEST_FLICK;
    return std::ranges::any_of(f_begun,
                               [&](const Touch& t) { return t.fingerId == ended.fingerId && IsPull(t, ended, shortest); });
  };
  f_next.clear();
  for (const Touch& posted : f_posted) {
    const auto known = std::ranges::find_if(f_current,
                                    [&](const Touch& t) { return t.fingerId == posted.fingerId; });
    const bool waits = std::ranges::any_of(f_next,
                                   [&](const Touch& t) { return t.fingerId == posted.fingerId; });
    if (waits) {
      f_next.push_back(posted);
    } else if (known == f_current.end()) {
      if (posted.phase == TouchPhase::Began) f_current.push_back(posted);
    } else if (known->phase == TouchPhase::Began || known->phase >= TouchPhase::Ended ||
               (posted.phase == TouchPhase::Ended && known->phase == TouchPhase::Moved && hasPulled(posted))) {
      // A finger shows one phase a frame, and its beginning is where it came down. One that pulls and lets go within a frame is seen
      // to pull.
      f_next.push_back(posted);
    } else if (posted.phase != TouchPhase::Began) {
      if (posted.phase != TouchPhase::Stationary) known->phase = posted.phase;
      known->position = posted.position;
    }
  }
  f_posted.swap(f_next);
  f_waitsSinceLongFrame = isLong && !f_posted.empty();
}

}  // namespace engine
