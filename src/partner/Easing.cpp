/*
 * Computes eased values between two ends from a progress value, and picks a curve by its enum
 * number. Many curves forward to Orvane::Interpolation, so a change there reaches them too; the
 * cubic, quint, circ and in-out back curves, the angle blend and the punch are worked out here. No
 * state is kept in this code, so calls need no order. The formulas written out here do not clamp:
 * keeping the value in 0..1 is the caller's part.
 */
#include "partner/Easing.h"

#include <cmath>
#include <iterator>

#include "engine/Trigonometry.h"
#include "framework/Interpolation.h"

namespace KvSystem {

// The curves that the game's own moves know too.
float Easing::Linear(float s, float e, float v) { return Orvane::Interpolation::CalcLinear(s, e, v); }
float Easing::Spring(float s, float e, float v) { return Orvane::Interpolation::CalcSpring(s, e, v); }
float Easing::EaseInQuad(float s, float e, float v) { return Orvane::Interpolation::CalcInQuad(s, e, v); }
float Easing::EaseOutQuad(float s, float e, float v) { return Orvane::Interpolation::CalcOutQuad(s, e, v); }
float Easing::EaseInOutQuad(float s, float e, float v) { return Orvane::Interpolation::CalcInOutQuad(s, e, v); }
float Easing::EaseInQuart(float s, float e, float v) { return Orvane::Interpolation::CalcInQuart(s, e, v); }
float Easing::EaseOutQuart(float s, float e, float v) { return Orvane::Interpolation::CalcOutQuart(s, e, v); }
float Easing::EaseInOutQuart(float s, float e, float v) { return Orvane::Interpolation::CalcInOutQuart(s, e, v); }
float Easing::EaseInSine(float s, float e, float v) { return Orvane::Interpolation::CalcInSine(s, e, v); }
float Easing::EaseOutSine(float s, float e, float v) { return Orvane::Interpolation::CalcOutSine(s, e, v); }
float Easing::EaseInOutSine(float s, float e, float v) { return Orvane::Interpolation::CalcInOutSine(s, e, v); }
float Easing::EaseInExpo(float s, float e, float v) { return Orvane::Interpolation::CalcInExpo(s, e, v); }
float Easing::EaseOutExpo(float s, float e, float v) { return Orvane::Interpolation::CalcOutExpo(s, e, v); }
float Easing::EaseInOutExpo(float s, float e, float v) { return Orvane::Interpolation::CalcInOutExpo(s, e, v); }
float Easing::EaseInBounce(float s, float e, float v) { return Orvane::Interpolation::CalcInBounce(s, e, v); }
float Easing::EaseOutBounce(float s, float e, float v) { return Orvane::Interpolation::CalcOutBounce(s, e, v); }
float Easing::EaseInOutBounce(float s, float e, float v) { return Orvane::Interpolation::CalcInOutBounce(s, e, v); }
float Easing::EaseInBack(float s, float e, float v) { return Orvane::Interpolation::CalcInBack(s, e, v); }
float Easing::EaseOutBack(float s, float e, float v) { return Orvane::Interpolation::CalcOutBack(s, e, v); }
float Easing::EaseInElastic(float s, float e, float v) { return Orvane::Interpolation::CalcInElastic(s, e, v); }
float Easing::EaseOutElastic(float s, float e, float v) { return Orvane::Interpolation::CalcOutElastic(s, e, v); }
float Easing::EaseInOutElastic(float s, float e, float v) { return Orvane::Interpolation::CalcInOutElastic(s, e, v); }

// A gap of more than 180 degrees is crossed through 0/360 instead. From 350 to 10 the gap is -340,
// so the walk is 20 degrees upward and ends at 370; from 10 to 350 it ends at -10. The result is
// not wrapped back into 0..360, and the formula expects both angles to lie there.
float Easing::Clerp(float start, float end, float value) {
  const float d = end - start;
  if (d < -180) return start + ((360 - start) + end) * value;
  if (d > 180) return start - ((360 - end) + start) * value;
  return start + d * value;
}

namespace {

// Multiplies exponent - 1 times, so 3 gives v * v * v; an exponent of 1 or less returns v
// unchanged.
float Power(float v, int exponent) {
  float result = v;
  while (--exponent > 0) result *= v;
  return result;
}

// Needs an odd exponent: at value 0 the power of -1 must be -1 to cancel the + 1 and give start.
// From 0 to 10 with exponent 3, value 0.5 gives 10 * (-0.125 + 1) = 8.75.
float EaseOutPower(float start, float end, float value, int exponent) {
  return (end - start) * (Power(value - 1, exponent) + 1) + start;
}

// Each half of the time covers half of the distance. With an odd exponent both branches meet at t
// = 1, where the second gives -1 + 2 = 1. From 0 to 10 with exponent 3, value 0.25 gives 0.625 and
// 0.75 gives 9.375.
float EaseInOutPower(float start, float end, float value, int exponent) {
  const float half = (end - start) / 2, t = value * 2;
  return half * (t < 1 ? Power(t, exponent) : Power(t - 2, exponent) + 2) + start;
}

}  // namespace

float Easing::EaseInCubic(float start, float end, float value) { return (end - start) * Power(value, 3) + start; }
float Easing::EaseOutCubic(float start, float end, float value) { return EaseOutPower(start, end, value, 3); }
float Easing::EaseInOutCubic(float start, float end, float value) { return EaseInOutPower(start, end, value, 3); }
float Easing::EaseInQuint(float start, float end, float value) { return (end - start) * Power(value, 5) + start; }
float Easing::EaseOutQuint(float start, float end, float value) { return EaseOutPower(start, end, value, 5); }
float Easing::EaseInOutQuint(float start, float end, float value) { return EaseInOutPower(start, end, value, 5); }

// Follows a quarter circle: value 0.6 gives a root of 0.8, so 0.2 of the way is done. Above 1 the
// root's argument turns negative and the result is NaN.
float Easing::EaseInCirc(float start, float end, float value) {
  return -(end - start) * (std::sqrt(1 - value * value) - 1) + start;
}

float Easing::EaseOutCirc(float start, float end, float value) {
  const float u = value - 1;
  return (end - start) * std::sqrt(1 - u * u) + start;
}

// Joins two quarter circles at t = 1, where both branches give half. From 0 to 10, value 0.3 gives
// 1 and 0.7 gives 9.
float Easing::EaseInOutCirc(float start, float end, float value) {
  const float half = (end - start) / 2, t = value * 2, u = t - 2;
  if (t < 1) return -half * (std::sqrt(1 - t * t) - 1) + start;
  return half * (std::sqrt(1 - u * u) + 1) + start;
}

// Leaves the range on both sides: from 0 to 10, value 0.25 gives about -1 and 0.75 about 11.
// Callers must accept results outside start..end.
float Easing::EaseInOutBack(float start, float end, float value) {
  constexpr float overshoot = 2.5949094f;
  const float half = (end - start) / 2, t = value * 2, u = t - 2;
  if (t < 1) return half * (t * t * ((overshoot + 1) * t - overshoot)) + start;
  return half * (u * u * ((overshoot + 1) * u + overshoot) + 2) + start;
}

float Easing::Punch(float amplitude, float value) {
  using namespace engine::trigonometry;
  // At 1 the formula would still leave a small remainder, since 2^-10 is not 0 and the sine is not
  // at a zero there; this makes the swing end exactly at rest.
  if (value == 0 || value == 1) return 0;
  // One full swing takes 0.3 of value, while the strength halves with every 0.1.
  return amplitude * Pow(2, -10 * value) * Sin(value * 6.2831855f / 0.3f);
}

EasingDelegate EasingTypeExtension::GetFunction(EasingType easingType) {
  // Indexed by the enum's number, so the order must match EasingType entry for entry; a curve
  // inserted in one list alone shifts the ones after it.
  static constexpr EasingDelegate functions[] = {
      Easing::Linear, Easing::Clerp, Easing::Spring, Easing::EaseInQuad, Easing::EaseOutQuad, Easing::EaseInOutQuad,
      Easing::EaseInCubic, Easing::EaseOutCubic, Easing::EaseInOutCubic, Easing::EaseInQuart, Easing::EaseOutQuart,
      Easing::EaseInOutQuart, Easing::EaseInQuint, Easing::EaseOutQuint, Easing::EaseInOutQuint, Easing::EaseInSine,
      Easing::EaseOutSine, Easing::EaseInOutSine, Easing::EaseInExpo, Easing::EaseOutExpo, Easing::EaseInOutExpo,
      Easing::EaseInCirc, Easing::EaseOutCirc, Easing::EaseInOutCirc, Easing::EaseInBounce, Easing::EaseOutBounce,
      Easing::EaseInOutBounce, Easing::EaseInBack, Easing::EaseOutBack, Easing::EaseInOutBack, Easing::EaseInElastic,
      Easing::EaseOutElastic, Easing::EaseInOutElastic};
  // The unsigned cast turns a negative number into a huge one, so a single comparison catches both
  // ends.
  const auto index = static_cast<uint32_t>(easingType);
  return index < std::size(functions) ? functions[index] : Easing::Linear;
}

}  // namespace KvSystem
