#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/Wrap.h"

namespace engine {

/// A length of time in units of 100 nanoseconds. Too long a one stops at the end of the range, some 29,000 years.
struct TimeSpan {
  static constexpr int64_t TICKS_PER_SECOND = 10'000'000;

  int64_t ticks = 0;

  static constexpr TimeSpan FromSeconds(int64_t seconds) { return {Saturate::Mul(seconds, TICKS_PER_SECOND)}; }
  static constexpr TimeSpan FromHours(int64_t hours) { return FromSeconds(Saturate::Mul(hours, 3600)); }
  static constexpr TimeSpan FromDays(int64_t days) { return FromSeconds(Saturate::Mul(days, 86400)); }

  constexpr double totalSeconds() const { return static_cast<double>(ticks) / TICKS_PER_SECOND; }
  constexpr double totalHours() const { return totalSeconds() / 3600; }
  /// The places of the span written as days and hh:mm:ss.
  constexpr int days() const { return static_cast<int>(ticks / (86400 * TICKS_PER_SECOND)); }
  constexpr int hours() const { return static_cast<int>(ticks / (3600 * TICKS_PER_SECOND) % 24); }
  constexpr int minutes() const { return static_cast<int>(ticks / (60 * TICKS_PER_SECOND) % 60); }
  constexpr int seconds() const { return static_cast<int>(ticks / TICKS_PER_SECOND % 60); }

  constexpr TimeSpan operator+(TimeSpan b) const { return {Saturate::Add(ticks, b.ticks)}; }
  constexpr TimeSpan operator-(TimeSpan b) const { return {Saturate::Sub(ticks, b.ticks)}; }
  constexpr TimeSpan operator-() const { return {Saturate::Sub(int64_t{0}, ticks)}; }
  constexpr auto operator<=>(const TimeSpan&) const = default;
};

/// A calendar time without a time zone, in units of 100 nanoseconds since the start of year 1. It never leaves the
/// years 1 to 9999: sums beyond stop at the end.
class DateTime {
 public:
  static constexpr int64_t MAX_TICKS = 3'155'378'975'999'999'999;

  constexpr DateTime() = default;
  explicit constexpr DateTime(int64_t ticks) : f_ticks(ticks < 0 ? 0 : ticks > MAX_TICKS ? MAX_TICKS : ticks) {}
  /// Places beyond their range run over: the 32nd of January is the first of February.
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

  constexpr int64_t ticks() const { return f_ticks; }
  int year() const { return Date().year; }
  int month() const { return Date().month; }
  int day() const { return Date().day; }
  /// 0 is Sunday.
  int dayOfWeek() const;
  constexpr int hour() const { return static_cast<int>(f_ticks / (3600 * TimeSpan::TICKS_PER_SECOND) % 24); }
  constexpr int minute() const { return static_cast<int>(f_ticks / (60 * TimeSpan::TICKS_PER_SECOND) % 60); }
  constexpr int second() const { return static_cast<int>(f_ticks / TimeSpan::TICKS_PER_SECOND % 60); }
  constexpr DateTime StartOfDay() const { return DateTime(f_ticks - f_ticks % TimeSpan::FromDays(1).ticks); }

  constexpr DateTime operator+(TimeSpan span) const {
    if (span.ticks > MAX_TICKS - f_ticks) return DateTime(MAX_TICKS);
    return span.ticks < -f_ticks ? DateTime() : DateTime(f_ticks + span.ticks);
  }
  constexpr DateTime operator-(TimeSpan span) const {
    return *this + TimeSpan{span.ticks < -MAX_TICKS ? MAX_TICKS : -span.ticks};
  }
  constexpr TimeSpan operator-(DateTime other) const { return {f_ticks - other.f_ticks}; }
  constexpr auto operator<=>(const DateTime&) const = default;

  /// "yyyy/MM/dd HH:mm:ss": runs of these letters become numbers of at least that many digits, all else is copied.
  std::string ToText(std::string_view format) const;
  /// Reads "2020/12/01", with a time "9:30" or "09:30:15" or without; "-" may part the date, and "T" the time from it.
  static std::optional<DateTime> Parse(std::string_view text);

 private:
  struct Calendar {
    int year, month, day;
  };
  Calendar Date() const;

  int64_t f_ticks = 0;
};

}  // namespace engine
