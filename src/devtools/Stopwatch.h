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
  static std::string& AddMByte(std::string& builder, float mByte) {
    return AddThousandths(builder, static_cast<int64_t>(mByte * 1000));
  }

 private:
  static std::string& AddThousandths(std::string& builder, int64_t number) {
    const auto digit = [number](int64_t place) { return static_cast<char>('0' + number / place % 10); };
    return builder.append(std::to_string(number / 1000)).append({'.', digit(100), digit(10)});
  }
};

}  // namespace Orvane
