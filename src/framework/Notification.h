#pragma once

#include <cstdint>
#include <string>

#include "engine/DateTime.h"
#include "framework/Object.h"

namespace Orvane {

/// Notes that the phone shows by itself while the game is closed, in 64 numbered slots.
class Notification : public Object {
 public:
  DECLARE_CLASS()
  static constexpr int32_t POST_MAX = 64;
  enum class IntervalType : int32_t { None = -1, Year, Month, Day, Hour, Minute };

  static Notification* GetInstance() { return &Single<Notification>("Notification"); }
  void OnAwake() override;

  void Setup();
  /// The player is here: what was meant to call him is taken back.
  void CancelToPlaying();

  /// What absolute times are measured from. Without one, or in year 0, that is the device's local time.
  void SetNowTime(int64_t unixTime);
  void SetNowTime(int32_t year, int32_t month, int32_t day, int32_t hour, int32_t minute, int32_t second) {
    f_now = {year, month, day, hour, minute, second};
  }

  bool Exists(int32_t index) const;
  int32_t GetEmptyIndex() const;
  int32_t Count() const;
  /// The slot, or -1 when the delay is negative or no slot is free.
  int32_t Post(const std::string& message, int64_t addSecond, IntervalType intervalType = IntervalType::None,
               const std::string& soundName = "", int32_t badgeNumber = 0);
  int32_t Post(const std::string& message, int32_t year, int32_t month, int32_t day, int32_t hour, int32_t minute,
               int32_t second, IntervalType intervalType, const std::string& soundName);
  void Cancel(int32_t index);
  void CancelAll();
  int32_t ConvertAndroidInterval(IntervalType intervalType) const { return static_cast<int32_t>(intervalType); }
  void ClearBadge() {}

 private:
  engine::DateTime f_now;
  bool f_pushPlugin = false;
};

}  // namespace Orvane
