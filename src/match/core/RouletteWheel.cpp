/*
 * Builds a wheel from the keeper's chance in percent, and finds or draws places on it. `Make`
 * turns the chance into degrees, cuts both shares into equally many parts and lays them in turn,
 * so that the widths add up to 360. `Find` and `DrawStop` count those widths from the first part
 * on and leave `offset` out.
 */
#include "match/core/RouletteWheel.h"

#include "framework/Mathf.h"

#include <algorithm>

namespace Orvane {

namespace {

/// A share, cut into parts of different sizes.
std::vector<int32_t> Cut(int32_t share, int32_t num, XorShift& random) {
  std::vector<int32_t> sizes(static_cast<size_t>(num), share / num);
  sizes.back() += share % num;
  for (int32_t i = 0; i < RouletteWheel::PARTS_SIZE_SHUFFLE_COUNT; ++i) {
    int32_t& from = sizes[static_cast<size_t>(random.NextInt(num - 1, 0))];
    int32_t& to = sizes[static_cast<size_t>(random.NextInt(num - 1, 0))];
    if (&from == &to || from <= RouletteWheel::RATE_SPLIT_MIN) continue;
    // At least 5 degrees stay behind: of 33, at most 28 move. What one part loses another gains,
    // so the share keeps its sum.
    const int32_t moved = random.NextInt(from - RouletteWheel::RATE_SPLIT_MIN - 1, 0);
    from -= moved;
    to += moved;
  }
  return sizes;
}

}  // namespace

RouletteWheel RouletteWheel::Make(int32_t keeperRate, XorShift& random) {
  const int32_t share = Mathf::RoundToInt(static_cast<float>(keeperRate) / 100.0f * static_cast<float>(CIRCLE_ANGLE));
  const int32_t smaller = std::min(share, CIRCLE_ANGLE - share);
  // From 20 degrees on, a tenth of the smaller share is at least 2, so the draw's upper bound
  // never falls below its lower one. A chance of 5 gives 18 degrees and a single part each.
  const bool splits = smaller >= 20;
  const int32_t num = random.NextInt(splits ? std::min(smaller / 10, CIRCLE_PARTS_MAX) : 1, splits ? CIRCLE_PARTS_MIN : 1);
  const std::vector<int32_t> keeper = Cut(share, num, random), shooter = Cut(CIRCLE_ANGLE - share, num, random);
  RouletteWheel wheel;
  for (size_t i = 0; i < keeper.size(); ++i) {
    wheel.parts.push_back({keeper[i], true});
    wheel.parts.push_back({shooter[i], false});
  }
  wheel.offset = random.NextInt(CIRCLE_ANGLE, 0);
  return wheel;
}

size_t RouletteWheel::Find(int32_t angle) const {
  int32_t end = 0;
  for (size_t i = 0; i < parts.size(); ++i) {
    end += parts[i].width;
    if (angle < end) return i;
  }
  return parts.size() - 1;
}

int32_t RouletteWheel::DrawStop(XorShift& random, bool keeperWins) const {
  int32_t start = 0;
  for (const Part& part : parts) {
    // The first part of that side, without its first degree: a part of 80 after one of 90 gives 91
    // to 169, where `Find` answers the same part.
    if (part.keeper == keeperWins && part.width > 0) return random.NextInt(start + part.width - 1, start + 1);
    start += part.width;
  }
  return 0;
}

}  // namespace Orvane
