#pragma once

#include <cstdint>
#include <memory>

namespace engine {

/// Where time comes from: the device, or a test that moves it on by hand.
class ClockSource {
 public:
  virtual ~ClockSource() = default;
  /// Since the device started, sleep included; never goes back. Negative when the device does not tell.
  virtual int64_t UptimeMicroseconds() = 0;
  /// 100-nanosecond units since the start of year 1, UTC. May jump.
  virtual int64_t UtcTicks() = 0;
  /// What local time adds to UTC.
  virtual int32_t UtcOffsetSeconds() = 0;
};

std::unique_ptr<ClockSource> MakeDeviceClock();

/// Stands still until it is moved.
class VirtualClock : public ClockSource {
 public:
  static constexpr int64_t START_UTC_TICKS = 637'450'560'000'000'000;  // 2021-01-01 00:00:00

  void Advance(int64_t microseconds) { f_uptime += microseconds, f_utcTicks += microseconds * 10; }
  void SetUtcTicks(int64_t ticks) { f_utcTicks = ticks; }
  int64_t UptimeMicroseconds() override { return f_uptime; }
  int64_t UtcTicks() override { return f_utcTicks; }
  int32_t UtcOffsetSeconds() override { return utcOffsetSeconds; }

  int32_t utcOffsetSeconds = 9 * 3600;

 private:
  int64_t f_uptime = 100'000'000;
  int64_t f_utcTicks = START_UTC_TICKS;
};

/// The time of the running world. Ticks are 1/30 s of scaled time, whatever the frame rate.
class Clock {
 public:
  static constexpr float TICK_SECONDS = 1.0f / 30.0f;

  explicit Clock(std::unique_ptr<ClockSource> source);

  ClockSource& source() { return *f_source; }
  /// Scaled: the frame's delta in frame hooks, the fixed step inside a tick.
  float deltaTime() const { return f_inTick ? TICK_SECONDS : f_frameDelta; }
  float unscaledDeltaTime() const { return f_unscaledDelta; }
  /// Scaled seconds since the world started.
  double time() const { return f_time; }
  /// Real seconds since the world started, read now.
  float realtimeSinceStartup();
  /// Seconds since the device started, sleep included; negative when it does not tell.
  float uptimeSeconds();
  int64_t utcTicks() { return f_source->UtcTicks(); }
  int64_t unixTime();
  int64_t frameCount() const { return f_frames; }
  int64_t tickCount() const { return f_ticks; }

  /// May be fractional; at 0 no tick runs.
  float timeScale = 1;
  /// Frames a second that the window loop aims at; the tick never follows it.
  int targetFrameRate = 60;

 private:
  friend class World;

  std::unique_ptr<ClockSource> f_source;
  int64_t f_started;
  double f_time = 0;
  double f_tickDebt = 0;
  float f_frameDelta = 0;
  float f_unscaledDelta = 0;
  int64_t f_frames = 0;
  int64_t f_ticks = 0;
  bool f_inTick = false;
};

}  // namespace engine
