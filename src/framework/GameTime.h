#pragma once

#include <atomic>
#include <cstdint>

namespace Orvane {

/// The game clock in Unix seconds, 0 until the server's time is known. The work area moves it; workers that build master
/// data read it too.
inline std::atomic<int64_t> gameUnixTime{0};

}  // namespace Orvane
