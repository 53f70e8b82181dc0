#pragma once

#include <cstdint>
#include <vector>

#include "framework/Object.h"
#include "framework/XorShift.h"

namespace Orvane {

/// The game's generators, indexed by `Define::RANDOM_...`: what is replayed draws from its own, all else from the first.
/// Main thread only.
class Random final : public Object {
 public:
  DECLARE_CLASS()
  using XorShift = Orvane::XorShift;

  static Random& GetInstance() { return Single<Random>("Random"); }
  static void SetSeed(int64_t seed) { GetInstance().generators[0].SetSeed(seed); }
  static int32_t NextInt(int32_t maxRange, int32_t minRange) {
    return GetInstance().generators[0].NextInt(maxRange, minRange);
  }

  void OnAwake() override;

  std::vector<XorShift> generators;
};

}  // namespace Orvane
