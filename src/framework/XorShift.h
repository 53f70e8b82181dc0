#pragma once

#include <array>
#include <cstdint>

namespace Orvane {

/// A random generator whose sequence is part of the game: peers exchange its state and interrupted matches keep it,
/// so it must draw the same numbers for ever. A copy draws on by itself: whoever looks ahead, or thinks on another
/// thread, takes one.
class XorShift {
 public:
  static constexpr int SEED_NUM = 4;
  static constexpr int64_t SEED_BASE = 1812433253;
  static constexpr int SEED_PARAM = 30;
  using Seeds = std::array<int64_t, SEED_NUM>;

  explicit XorShift(int64_t seed = 0) { SetSeed(seed); }

  void SetSeed(int64_t seed);
  void SetSeed(const Seeds& seeds) { f_seeds = seeds; }
  /// The live state, which later draws change.
  const Seeds& GetSeed() const { return f_seeds; }

  /// From `minRange` to `maxRange`, both included. A maximum below the minimum is answered without a draw.
  int32_t NextInt(int32_t maxRange, int32_t minRange);

  /// A look-ahead stores the state first and restores it afterwards, and so leaves the sequence as it was.
  void StoreSeed() { f_storeSeeds = f_seeds; }
  void RestoreSeed() { f_seeds = f_storeSeeds; }

 private:
  Seeds f_seeds{};
  Seeds f_storeSeeds{};
};

}  // namespace Orvane
