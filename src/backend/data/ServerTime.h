#pragma once

#include "partner/Setting.h"
#include "partner/Singleton.h"
#include "partner/UnixTime.h"

namespace KvSystem {

struct ServerTimeSetting : Setting<ServerTimeSetting> {
  static constexpr const char* NAME = "ServerTimeSetting";
  static std::span<const engine::Field> Fields();

  /// Seconds in the background after which a return counts as a new start.
  int32_t resumeTimeout = 86400;
  /// Seconds by which an answer's clock may differ from the time that its request took.
  int32_t maxUpdateDiff = 10000;
};

/// The backend's clock as far as the game knows it: the last time that an answer told, and what has passed on the device
/// since, sleep included. The device's date has no part in it, and it never goes back.
class ServerTime : public Singleton<ServerTime> {
 public:
  DECLARE_CLASS()

  /// Unix seconds. Before the first answer the device's uptime.
  int64_t Timestamp() const { return TimestampToMilliseconds() / 1000; }
  int64_t TimestampToMilliseconds() const;
  /// Holds from the next tick on, unless it lies behind.
  void SetTimestamp(int64_t timestamp);

  /// As the backend's calendar writes it.
  engine::DateTime ServerDateTime() const { return UnixTime(Timestamp()).ToDateTime(); }

  /// For trials: the clock stands still, and no answer moves it.
  void LockDebugTime(bool locked);
  /// A request leaves. With the validation on, its answer's clock has to fit the time that went by since.
  void UpdateRequested();
  bool IsEnableRequestedRealTimeValidation = false;

  /// After this second nothing but refunds is left. The backend may move it.
  int64_t serviceEnd = 1606748399;
  bool IsServiceEnded(int64_t unixTime) const { return unixTime > serviceEnd; }

  std::function<void()> OnResumeTimeout;

  void HandleTick() override;
  void HandlePause(bool paused) override;

 private:
  struct Reading {
    int64_t timestamp = 0;
    int64_t uptime = 0;  // microseconds, when it was told
  };
  static int64_t Uptime();
  int64_t Now() const { return f_locked ? *f_locked : Uptime(); }
  bool IsValidUpdate(const Reading& offered) const;
  static int64_t Milliseconds(const Reading& reading, int64_t uptime) {
    return reading.timestamp * 1000 + (uptime - reading.uptime) / 1000;
  }

  Reading f_accepted;
  /// When the last request left.
  Reading f_requested;
  std::optional<Reading> f_offered;
  std::optional<int64_t> f_locked;
  int64_t f_paused = 0;
};

}  // namespace KvSystem
