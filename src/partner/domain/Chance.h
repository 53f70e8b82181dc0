#pragma once

#include <cstddef>
#include <cstdint>
#include <random>

namespace T3K::Domain {

/// Numbers for what no match replays.
class Chance {
 public:
  explicit Chance(uint64_t seed = std::random_device()()) : f_random(seed) {}

  /// From 0 to below 1.
  double Next() { return static_cast<double>(f_random() >> 11) * 0x1p-53; }
  /// From 0 to below `count`, which must not be 0.
  size_t Below(size_t count) { return static_cast<size_t>(f_random() % count); }

 private:
  std::mt19937_64 f_random;
};

}  // namespace T3K::Domain
