/*
 * Offers the easing curves both as enum values and as static functions with one shared signature,
 * so that a caller can turn an EasingType into an EasingDelegate once and then call it for each
 * step. Punch stands apart: it takes an amplitude in place of two ends, so it does not fit the
 * delegate and has no enum value.
 */
#pragma once

#include <cstdint>

namespace KvSystem {

// The numbers are positions in the table of GetFunction, from 0 for Linear to 32 for
// EaseInOutElastic. Adding or moving a name means the same change in that table.
enum class EasingType : int32_t {
  Linear, Clerp, Spring, EaseInQuad, EaseOutQuad, EaseInOutQuad, EaseInCubic, EaseOutCubic, EaseInOutCubic,
  EaseInQuart, EaseOutQuart, EaseInOutQuart, EaseInQuint, EaseOutQuint, EaseInOutQuint, EaseInSine, EaseOutSine,
  EaseInOutSine, EaseInExpo, EaseOutExpo, EaseInOutExpo, EaseInCirc, EaseOutCirc, EaseInOutCirc, EaseInBounce,
  EaseOutBounce, EaseInOutBounce, EaseInBack, EaseOutBack, EaseInOutBack, EaseInElastic, EaseOutElastic,
  EaseInOutElastic,
};

using EasingDelegate = float (*)(float start, float end, float value);

/// The easing curves of the partner framework's toolkit. Only `Linear` and `Spring` hold `value` to 0..1.
struct Easing {
  static float Linear(float start, float end, float value);
  /// Between two angles in degrees, the shorter way.
  static float Clerp(float start, float end, float value);
  static float Spring(float start, float end, float value);
  static float EaseInQuad(float start, float end, float value);
  static float EaseOutQuad(float start, float end, float value);
  static float EaseInOutQuad(float start, float end, float value);
  // In starts slowly, Out ends slowly, InOut does both: at value 0.5 the three cubic curves have
  // covered 1/8, 7/8 and 1/2 of the way.
  static float EaseInCubic(float start, float end, float value);
  static float EaseOutCubic(float start, float end, float value);
  static float EaseInOutCubic(float start, float end, float value);
  static float EaseInQuart(float start, float end, float value);
  static float EaseOutQuart(float start, float end, float value);
  static float EaseInOutQuart(float start, float end, float value);
  static float EaseInQuint(float start, float end, float value);
  static float EaseOutQuint(float start, float end, float value);
  static float EaseInOutQuint(float start, float end, float value);
  static float EaseInSine(float start, float end, float value);
  static float EaseOutSine(float start, float end, float value);
  static float EaseInOutSine(float start, float end, float value);
  static float EaseInExpo(float start, float end, float value);
  static float EaseOutExpo(float start, float end, float value);
  static float EaseInOutExpo(float start, float end, float value);
  // The Circ curves take the root of one minus a square, which becomes NaN once value strays too
  // far outside 0..1.
  static float EaseInCirc(float start, float end, float value);
  static float EaseOutCirc(float start, float end, float value);
  static float EaseInOutCirc(float start, float end, float value);
  static float EaseInBounce(float start, float end, float value);
  static float EaseOutBounce(float start, float end, float value);
  static float EaseInOutBounce(float start, float end, float value);
  static float EaseInBack(float start, float end, float value);
  static float EaseOutBack(float start, float end, float value);
  // Dips below start in the first half and passes end in the second, so the result must not be
  // used where the range is a hard limit.
  static float EaseInOutBack(float start, float end, float value);
  static float EaseInElastic(float start, float end, float value);
  static float EaseOutElastic(float start, float end, float value);
  static float EaseInOutElastic(float start, float end, float value);
  /// Swings around 0 and dies away.
  static float Punch(float amplitude, float value);
};

// The result is a plain function pointer and not null, so it can be kept and called without a
// check.
struct EasingTypeExtension {
  /// `Linear` for an unknown type.
  static EasingDelegate GetFunction(EasingType easingType);
};

}  // namespace KvSystem
