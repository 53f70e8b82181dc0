#pragma once

#include "framework/XorShift.h"

#include <vector>

namespace Orvane {

/// The wheel that decides between a shot and the keeper: parts of both in turn, in degrees clockwise from its top. The keeper's
/// come first whoever looks at it, so that both phones of a battle draw the same wheel.
struct RouletteWheel {
  static constexpr int32_t CIRCLE_ANGLE = 360, CIRCLE_PARTS_MIN = 2, CIRCLE_PARTS_MAX = 8, RATE_SPLIT_MIN = 4,
                           PARTS_SIZE_SHUFFLE_COUNT = 32;

  struct Part {
    int32_t width = 0;
    bool keeper = false;
  };

  std::vector<Part> parts;
  /// How far the whole wheel is turned.
  int32_t offset = 0;

  static RouletteWheel Make(int32_t keeperRate, XorShift& random);
  /// The last part where none holds the angle.
  size_t Find(int32_t angle) const;
  /// Anywhere on the wheel.
  static int32_t DrawStop(XorShift& random) { return random.NextInt(CIRCLE_ANGLE - 1, 0); }
  /// On a part of the side that has to win.
  int32_t DrawStop(XorShift& random, bool keeperWins) const;
};

}  // namespace Orvane
