#pragma once

#include <atomic>
#include <cstdint>
#include <optional>

namespace Orvane {

/// The game clock in Unix seconds, 0 until the server's time is known. The work area moves it; workers that build master
/// data read it too.
inline std::atomic<int64_t> gameUnixTime{0};

/// From an answer of the backend, if that told the time.
void SetGameClock(std::optional<int64_t> unixTime);
/// Between two answers it goes by the device's uptime: whoever sets the device's date forward would save dates that lie ahead, and
/// find closed what they close. Answers the seconds that have passed.
int32_t AdvanceGameClock();

}  // namespace Orvane
