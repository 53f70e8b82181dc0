/*
 * Converts between engine dates, which count ticks, and whole Unix seconds, with sums and
 * differences of seconds that saturate instead of overflowing.
 */
#pragma once
#include "engine/DateTime.h"

namespace KvSystem {

/// Whole seconds since 1970-01-01 00:00:00 UTC.
struct UnixTime {
  static constexpr engine::DateTime UnixEpoch{621'355'968'000'000'000};

  constexpr UnixTime() = default;
  explicit constexpr UnixTime(int64_t time) : Value(time) {}
  explicit constexpr UnixTime(engine::DateTime utc) : Value(Seconds(utc - UnixEpoch)) {}
  constexpr engine::DateTime ToDateTime() const { return UnixEpoch + engine::TimeSpan::FromSeconds(Value); }

  constexpr auto operator<=>(const UnixTime&) const = default;
  constexpr engine::TimeSpan operator-(UnixTime other) const {
    return engine::TimeSpan::FromSeconds(engine::Saturate::Sub(Value, other.Value));
  }
  // The span is cut to whole seconds before it is added, so adding 1.9 seconds moves the time by
  // 1.
  constexpr UnixTime operator+(engine::TimeSpan span) const { return UnixTime(engine::Saturate::Add(Value, Seconds(span))); }
  constexpr UnixTime operator-(engine::TimeSpan span) const { return UnixTime(engine::Saturate::Sub(Value, Seconds(span))); }

  int64_t Value = 0;

 private:
  // Integer division cuts toward zero: 1.5 seconds become 1 and -1.5 become -1. A date half a
  // second before the epoch therefore yields 0.
  static constexpr int64_t Seconds(engine::TimeSpan span) { return span.ticks / engine::TimeSpan::TICKS_PER_SECOND; }
};

}  // namespace KvSystem
