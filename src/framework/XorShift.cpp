#include "framework/XorShift.h"

#include <algorithm>

#include "engine/Wrap.h"

namespace Orvane {

using namespace engine;

void XorShift::SetSeed(int64_t seed) {
  for (int i = 0; i < SEED_NUM; ++i) {
    seed = Wrap::Add(Wrap::Mul(seed ^ seed >> SEED_PARAM, SEED_BASE), i);
    f_seeds[i] = seed;
  }
}

int32_t XorShift::NextInt(int32_t maxRange, int32_t minRange) {
  minRange = std::max(minRange, 0);
  if (maxRange < minRange) return maxRange;
  int64_t t = f_seeds[0];
  const int64_t w = f_seeds[3];
  std::copy(f_seeds.begin() + 1, f_seeds.end(), f_seeds.begin());
  t ^= Wrap::Shift(t, 11);
  // The shifts copy the sign, so the new word is never negative.
  f_seeds[3] = t ^ t >> 8 ^ w ^ w >> 19;
  // The whole range from 0 on wraps to -2^31, which leaves the same remainder as 2^31.
  const int64_t range = Wrap::Add(maxRange - minRange, 1);
  return static_cast<int32_t>(minRange + f_seeds[3] % range);
}

}  // namespace Orvane
