/*
 * Moves values from a start to an end, in seconds or in counted updates. A `Move` stores the ends
 * and resets the clock; each update then waits out the delay, computes the value from the time so
 * far, and only afterwards advances that time. `PassEnd` decides for both clocks whether a
 * finished run stops, repeats or turns back. The angle and matrix tweens leave the counting to
 * `CountedTween` and only turn its share into a value.
 */
#include "framework/Tween.h"

#include "engine/World.h"
#include "framework/Mathf.h"

namespace Orvane {

using LoopType = Interpolation::LoopType;

namespace {

/// What happens to the direction and the run of a move that has reached its end; false when it goes on from where it is.
bool PassEnd(LoopType loopType, bool& reverse, bool& running) {
  // `PingPongSingle` turns round at its first end and stops at its second, back at the start.
  switch (loopType) {
    case LoopType::None: running = false; return false;
    case LoopType::Loop: return true;
    case LoopType::PingPong: reverse = !reverse; return true;
    case LoopType::PingPongSingle:
      if (reverse) running = false;
      reverse = !reverse;
      return true;
  }
  return false;
}

}  // namespace

void Tween::Move(const engine::Vector3& start, const engine::Vector3& end, int32_t time, Interpolation::Mode mode,
                 LoopType loopType, int32_t delayTime) {
  // The progress is set here too, so that readers get the start while the delay lasts.
  f_progress = f_start = start;
  f_end = end;
  // By time, 15 becomes 0.5 seconds; by updates it stays 15.
  const float unit = f_rhythm == Rhythm::Time ? TIME_1_30S : 1;
  f_time = static_cast<float>(time) * unit;
  f_mode = mode;
  f_loopType = loopType;
  f_elapsedTime = 0;
  f_delayTime = static_cast<float>(delayTime) * unit;
  f_reverse = false;
  f_running = true;
}

bool Tween::Move(const engine::Vector3& start, const engine::Vector3& end, const MoveTiming& timing) {
  // Leaving before anything is stored lets a move already under way go on.
  if (timing.time < 1) return false;
  Move(start, end, timing.time, timing.mode, timing.loopType, timing.delayTime);
  return true;
}

bool Tween::Update() {
  if (!f_running) return false;
  const float deltaTime = f_rhythm == Rhythm::Time ? engine::World::Current().clock().deltaTime() : 1;
  if (f_delayTime > 0) {
    f_delayTime -= deltaTime;
    return false;
  }
  // Zero time would divide zero by zero, so it counts as finished. The cap is needed because the
  // last delta may overshoot.
  const float v = f_time == 0 ? 1 : std::min(f_elapsedTime / f_time, 1.0f);
  f_progress = f_reverse ? Interpolation::Calc(f_end, f_start, v, f_mode) : Interpolation::Calc(f_start, f_end, v, f_mode);
  if (f_elapsedTime < f_time) f_elapsedTime += deltaTime;
  else if (PassEnd(f_loopType, f_reverse, f_running)) f_elapsedTime = 0;
  return true;
}

void CountedTween::Start(int32_t time, Interpolation::Mode mode, LoopType loopType, int32_t delayTime) {
  f_time = time;
  f_mode = mode;
  f_loopType = loopType;
  f_elapsedTime = 0;
  f_delayTime = delayTime;
  f_reverse = false;
  f_running = true;
}

bool CountedTween::Advance(float& share, bool& reverse) {
  if (!f_running) return false;
  if (f_delayTime > 0) {
    --f_delayTime;
    return false;
  }
  share = f_time == 0 ? 1 : static_cast<float>(f_elapsedTime) / static_cast<float>(f_time);
  reverse = f_reverse;
  // The test uses the count before the increment: a time of 3 gives shares 0, 1/3, 2/3 and 1, four
  // updates in all.
  if (f_elapsedTime++ >= f_time && PassEnd(f_loopType, f_reverse, f_running)) f_elapsedTime = 0;
  return true;
}

void TweenAngle::Move(float start, float diff, int32_t time, Interpolation::Mode mode, LoopType loopType,
                      int32_t delayTime) {
  f_progress = f_base = start;
  f_end = diff;
  Start(time, mode, loopType, delayTime);
}

bool TweenAngle::Update() {
  float v;
  bool reverse;
  // `Advance` fills both variables only when it answers true.
  if (!Advance(v, reverse)) return false;
  // Easing the difference and wrapping only the sum keeps the direction: 350 turned by 20 passes
  // 360 and ends at 10.
  const float turned = reverse ? Interpolation::Calc(f_end, 0.0f, v, f_mode) : Interpolation::Calc(0.0f, f_end, v, f_mode);
  f_progress = Mathf::AdjustAngle(f_base + turned);
  return true;
}

void TweenMatrix4x4::Move(const engine::Matrix4& start, const engine::Matrix4& end, int32_t time, Interpolation::Mode mode,
                          LoopType loopType, int32_t delayTime) {
  f_progress = f_start = start;
  f_end = end;
  Start(time, mode, loopType, delayTime);
}

bool TweenMatrix4x4::Update() {
  float v;
  bool reverse;
  if (!Advance(v, reverse)) return false;
  f_progress = reverse ? Interpolation::Calc(f_end, f_start, v, f_mode) : Interpolation::Calc(f_start, f_end, v, f_mode);
  return true;
}

}  // namespace Orvane
