#pragma once

#include "engine/Vector.h"
#include "framework/Interpolation.h"

namespace Orvane {

/// How a move goes on: duration and delay in thirtieths of a second.
struct MoveTiming {
  int32_t time = 0;
  Interpolation::Mode mode = Interpolation::Mode::Linear;
  Interpolation::LoopType loopType = Interpolation::LoopType::None;
  int32_t delayTime = 0;
};

/// Eases three numbers over time. Callers give durations and delays in thirtieths of a second; it moves on by the delta
/// of whoever updates it, tick or frame. Or they give a number of updates, whatever time these take.
class Tween {
 public:
  enum class Rhythm : uint8_t { Time, Updates };
  static constexpr float TIME_1_30S = 1.0f / 30.0f;

  explicit Tween(Rhythm rhythm = Rhythm::Time) : f_rhythm(rhythm) {}
  void Init() { *this = Tween(f_rhythm); }
  void Move(const engine::Vector3& start, const engine::Vector3& end, int32_t time, Interpolation::Mode mode,
            Interpolation::LoopType loopType, int32_t delayTime);
  /// Without a duration it answers false and leaves the tween alone: the value is set at once.
  bool Move(const engine::Vector3& start, const engine::Vector3& end, const MoveTiming& timing);
  /// True when the value was computed anew, the last one included. The first call after the delay gives the start.
  bool Update();
  void CancelMove() { Init(); }
  /// Starts an idle tween too.
  void PauseMove(bool paused) { f_running = !paused; }

  const engine::Vector3& GetProgress() const { return f_progress; }
  bool IsRunning() const { return f_running; }
  void SetEnd(const engine::Vector3& end) { f_end = end; }
  void SetElapsedTime(float seconds) { f_elapsedTime = seconds; }
  float GetElapsedTime() const { return f_elapsedTime; }

 private:
  engine::Vector3 f_progress, f_start, f_end;
  float f_time = 0;
  Interpolation::Mode f_mode = Interpolation::Mode::Linear;
  Interpolation::LoopType f_loopType = Interpolation::LoopType::None;
  float f_elapsedTime = 0;
  float f_delayTime = 0;
  bool f_reverse = false;
  bool f_running = false;
  Rhythm f_rhythm;
};

/// Time as a number of updates, whatever the rhythm of the one who calls.
class CountedTween {
 public:
  void CancelMove() { f_running = false; }
  bool IsRunning() const { return f_running; }

 protected:
  void Start(int32_t time, Interpolation::Mode mode, Interpolation::LoopType loopType, int32_t delayTime);
  /// False while the delay lasts. Otherwise answers how far it is, and moves on.
  bool Advance(float& share, bool& reverse);

  Interpolation::Mode f_mode = Interpolation::Mode::Linear;

 private:
  int32_t f_time = 0;
  Interpolation::LoopType f_loopType = Interpolation::LoopType::None;
  int32_t f_elapsedTime = 0;
  int32_t f_delayTime = 0;
  bool f_reverse = false;
  bool f_running = false;
};

/// Turns an angle by a signed difference; the result stays from 0 up to 360.
class TweenAngle : public CountedTween {
 public:
  void Move(float start, float diff, int32_t time, Interpolation::Mode mode, Interpolation::LoopType loopType,
            int32_t delayTime);
  bool Update();
  float GetProgress() const { return f_progress; }

 private:
  float f_progress = 0, f_base = 0, f_end = 0;
};

/// From one projection to another.
class TweenMatrix4x4 : public CountedTween {
 public:
  void Move(const engine::Matrix4& start, const engine::Matrix4& end, int32_t time, Interpolation::Mode mode,
            Interpolation::LoopType loopType, int32_t delayTime);
  bool Update();
  const engine::Matrix4& GetProgress() const { return f_progress; }

 private:
  engine::Matrix4 f_progress, f_start, f_end;
};

}  // namespace Orvane
