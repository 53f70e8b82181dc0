#pragma once

#include "engine/World.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Orvane {

/// Adds up real time, from each start to the next stop.
class Stopwatch {
 public:
  void Start() {
    if (!f_start) f_start = Now();
  }
  void Stop() {
    f_elapsed = GetElapsedTime();
    f_start.reset();
  }
  void Reset() { *this = {}; }
  void Restart() { Reset(), Start(); }

  bool IsRunning() const { return f_start.has_value(); }
  /// Microseconds.
  int64_t GetElapsedTime() const { return f_elapsed + (f_start ? Now() - *f_start : 0); }

 private:
  static int64_t Now() { return engine::World::Current().clock().source().UptimeMicroseconds(); }

  int64_t f_elapsed = 0;
  std::optional<int64_t> f_start;
};

/// Readouts with two decimals that are cut, so that a full number is only shown once it is reached.
struct StringBuilderExtention {
  static std::string& AddMsecFromSecond(std::string& builder, float second) {
    return AddThousandths(builder, static_cast<int64_t>(second * 1000 * 1000));
  }
  static std::string& AddMsecFromNanosec(std::string& builder, int64_t nanosecond) {
    return AddMsecFromSecond(builder, static_cast<float>(nanosecond) / 1e9f);
  }
  static std::string& AddMByte(std::string& builder, float mByte) {
    return AddThousandths(builder, static_cast<int64_t>(mByte * 1000));
  }
  static int64_t GetPow10(int32_t num) {
    int64_t power = 1;
    for (; num > 0; --num) power *= 10;
    return power;
  }

 private:
  static std::string& AddThousandths(std::string& builder, int64_t number) {
    const auto digit = [number](int32_t place) { return static_cast<char>('0' + number / GetPow10(place) % 10); };
    return builder.append(std::to_string(number / GetPow10(3))).append({'.', digit(2), digit(1)});
  }
};

}  // namespace Orvane
