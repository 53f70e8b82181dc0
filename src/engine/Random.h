#pragma once

#include "engine/Vector.h"

#include <cstdint>

namespace engine {

/// For what nobody replays: shakes, particles, shuffles. Matches draw from the game's own generators.
class Random {
 public:
  explicit Random(uint32_t seed = 2463534242u) : f_state(seed != 0 ? seed : 1) {}
  /// The one of the running world.
  static Random& Get();

  uint32_t Next() {
    f_state ^= f_state << 13;
    f_state ^= f_state >> 17;
    return f_state ^= f_state << 5;
  }
  /// Both ends included.
  int32_t Integer(int32_t min, int32_t max) {
    return max <= min ? min : min + static_cast<int32_t>(Next() % (static_cast<uint32_t>(max - min) + 1));
  }
  /// From 0 up to 1.
  float Number() { return static_cast<float>(Next() >> 8) * 0x1p-24f; }
  float Number(float min, float max) { return min + (max - min) * Number(); }
  Vector3 InsideUnitSphere() {
    Vector3 point;
    do point = {Number(-1, 1), Number(-1, 1), Number(-1, 1)};
    while (point.LengthSquared() > 1);
    return point;
  }

 private:
  uint32_t f_state;
};

}  // namespace engine
