#pragma once

#include "engine/OrderedMap.h"

#include <algorithm>
#include <cstdint>
#include <limits>

namespace kelo::protocol {
enum class Operation : uint8_t;
enum class NotificationBody : uint8_t;
}  // namespace kelo::protocol

namespace Kelo {

enum class EventChannelType : uint8_t;

/// What many measurements have in common: of times in milliseconds, or of sizes in bytes.
struct Measured {
  uint32_t count = 0;
  double max = 0, min = std::numeric_limits<double>::max(), total = 0;

  double avg() const { return count == 0 ? 0 : total / count; }
  void Add(double value) {
    max = std::max(max, value);
    min = std::min(min, value);
    total += value;
    ++count;
  }
};

/// The traffic of one client since its counters were reset.
struct Statistics {
  struct Operation {
    /// On the line, and as the game waited for it.
    Measured rtt, managed_rtt;
    Measured receive_message_size, send_message_size;
  };

  Measured rtt, receive_traffic_size, send_traffic_size;
  engine::OrderedMap<kelo::protocol::Operation, Operation> operations;
  engine::OrderedMap<EventChannelType, Measured> events;
  engine::OrderedMap<kelo::protocol::NotificationBody, Measured> notifications;
};

/// How much messages are held back, to try the game on a slow line.
struct EmulationProfile {
  uint32_t min_ms = 0, max_ms = 0;
};
struct EmulationProfileConstants {
  static constexpr EmulationProfile InitEmulationProfile{0, 0}, DomesticWifiEmulationProfile{10, 15},
      Domestic4GEmulationProfile{20, 60}, Domestic3GEmulationProfile{80, 120}, OverseasFastEmulationProfile{100, 150},
      OverseasSlowEmulationProfile{120, 240};
};

}  // namespace Kelo
