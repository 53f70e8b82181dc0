/*
 * Reads the device's clocks and derives real-time answers for the world from them. Clock keeps the
 * uptime at its construction and subtracts it from later readings.
 */
#include "engine/Clock.h"

#include <ctime>

namespace engine {

namespace {

/// Ticks of 100 ns from the start of year 1 to 1970.
constexpr int64_t UNIX_EPOCH_TICKS = 621'355'968'000'000'000;

class DeviceClock final : public ClockSource {
 public:
  int64_t UptimeMicroseconds() override {
    timespec now{};
    if (clock_gettime(CLOCK_BOOTTIME, &now) != 0) return -1;
    return int64_t{now.tv_sec} * 1'000'000 + now.tv_nsec / 1000;
  }
  int64_t UtcTicks() override {
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    return UNIX_EPOCH_TICKS + int64_t{now.tv_sec} * 10'000'000 + now.tv_nsec / 100;
  }
  int32_t UtcOffsetSeconds() override {
    const time_t now = time(nullptr);
    tm local{};
    localtime_r(&now, &local);
    return static_cast<int32_t>(local.tm_gmtoff);
  }
};

}  // namespace

std::unique_ptr<ClockSource> MakeDeviceClock() { return std::make_unique<DeviceClock>(); }

Clock::Clock(std::unique_ptr<ClockSource> source) : f_source(std::move(source)) {
  f_started = f_source->UptimeMicroseconds();
}

float Clock::realtimeSinceStartup() {
  // Subtracted as integers and divided as double; float comes last, so a long device uptime costs
  // no precision.
  return static_cast<float>(static_cast<double>(f_source->UptimeMicroseconds() - f_started) / 1e6);
}

// A failed reading of -1 becomes -0.000001, still negative for the caller.
float Clock::uptimeSeconds() { return static_cast<float>(static_cast<double>(f_source->UptimeMicroseconds()) / 1e6); }

// Whole seconds: 637'450'560'000'000'000 ticks, the start of 2021, give 1'609'459'200.
int64_t Clock::unixTime() { return (f_source->UtcTicks() - UNIX_EPOCH_TICKS) / 10'000'000; }

}  // namespace engine
