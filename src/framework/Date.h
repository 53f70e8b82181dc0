#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/DateTime.h"

namespace Orvane {

/// The game's calendar runs at UTC+9 wherever the device is: days begin there, and texts mean that time. Stored times
/// are Unix seconds.
struct Date {
  using DateTime = engine::DateTime;
  using TimeSpan = engine::TimeSpan;

  static constexpr const char* DEFAULT_TIME_TEXT = "yyyy/MM/dd HH:mm:ss";
  static constexpr TimeSpan TIME_ZONE_OFFSET_TOKYO = TimeSpan::FromHours(9);
  static constexpr DateTime START_TIME{621'355'968'000'000'000};  // 1970-01-01

  static DateTime GetDateTime();
  static int64_t GetTicks() { return GetDateTime().ticks(); }
  static int64_t GetTicksToMicroseconds() { return GetTicks() / 10; }
  static int64_t GetTicksToMilliseconds() { return GetTicks() / 10'000; }
  static int64_t GetTicksToSeconds() { return GetTicks() / TimeSpan::TICKS_PER_SECOND; }

  static std::string TimeToString(int64_t ticks, std::string_view format) { return DateTime(ticks).ToText(format); }
  static std::string NowTimeToString(std::string_view format) { return GetDateTime().ToText(format); }

  /// -1 stands for now.
  static int64_t GetUnixTime(int64_t ticks = -1);
  static DateTime UnixTimeToDateTime(int64_t unixTime);
  /// That day at another hour.
  static DateTime UnixTimeToDateTime(int64_t unixTime, int hour, int minute, int second);
  static std::string UnixTimeToString(int64_t unixTime, std::string_view format);
  /// Throws `std::invalid_argument` for a text that is no date.
  static int64_t StringToUnixTime(std::string_view timeString);

  static TimeSpan CalcDiffDateTime(DateTime dayTimeA, DateTime dayTimeB) { return dayTimeA - dayTimeB; }
  static TimeSpan CalcDiffDateTime(int64_t ticksA, int64_t ticksB) { return {ticksA - ticksB}; }
};

}  // namespace Orvane
