/*
 * Eases a value from a start to an end for a progress `v`. The scalar `Calc` picks a curve by the
 * number of the mode, and the vector and matrix forms run that same path once per component. The
 * curves keep no state, so equal arguments give equal results. The enum, the table of curves and
 * the table of names share one numbering, so a new mode has to be entered in all three at the same
 * place.
 */
#include "framework/Interpolation.h"

#include <iterator>

#include "engine/Trigonometry.h"
#include "framework/Mathf.h"

namespace Orvane {

using engine::trigonometry::Cos;
using engine::trigonometry::Pow;
using engine::trigonometry::Sin;

namespace {

constexpr float PI = Mathf::PI;
constexpr float HALF_PI = 1.5707964f;

float Clamp01(float v) { return Mathf::Clamp(v, 0, 1); }
float Power2(float exponent) { return Pow(2, exponent); }

/// One swing takes 0.3 of the way and starts a quarter late.
float Swing(float v) { return Sin((v - 0.075f) * 6.2831855f / 0.3f); }

// Four arcs of one parabola, each moved sideways to its own low point and lifted so that
// neighbours meet at 1. At v = 0.36363637 the first arc reaches 1, and the second starts there
// with 7.5625 * 0.1818² + 0.75 = 1. At v = 1 the last gives 0.015625 + 0.984375 = 1.
float Bounce(float v) {
  if (v < 0.36363637f) return 7.5625f * v * v;
  if (v < 0.72727275f) {
    v -= 0.54545456f;
    return 7.5625f * v * v + 0.75f;
  }
  if (v < 0.90909094f) {
    v -= 0.8181818f;
    return 7.5625f * v * v + 0.9375f;
  }
  v -= 0.95454544f;
  return 7.5625f * v * v + 0.984375f;
}

}  // namespace

// Clamps `v`, so 1.2 still answers the end, where `CalcInQuad` would go on to 1.44 of the way.
float Interpolation::CalcLinear(float start, float end, float v) { return start + (end - start) * Clamp01(v); }

float Interpolation::CalcAdd(float start, float end, float v) { return CalcInQuad(start, end, v); }

float Interpolation::CalcSub(float start, float end, float v) { return CalcOutQuad(start, end, v); }

// The clamp is needed here: above 1, `Pow` would get a negative base with a broken exponent, which
// has no real result. At c = 1 the swing is multiplied by 0 and the last factor is 1, which leaves
// exactly the end.
float Interpolation::CalcSpring(float start, float end, float v) {
  const float c = Clamp01(v);
  const float f = (Sin(c * PI * (2.5f * c * c * c + 0.2f)) * Pow(1 - c, 2.2f) + c) * (1 + 1.2f * (1 - c));
  return start + (end - start) * f;
}

float Interpolation::CalcInSine(float start, float end, float v) {
  const float d = end - start;
  return d - d * Cos(v * HALF_PI) + start;
}

float Interpolation::CalcOutSine(float start, float end, float v) { return (end - start) * Sin(v * HALF_PI) + start; }

float Interpolation::CalcInOutSine(float start, float end, float v) {
  return -0.5f * (end - start) * (Cos(v * PI) - 1) + start;
}

// The out curve played backwards and turned over. It runs from 0 to `d`, so that `start` is added
// only once.
float Interpolation::CalcInBounce(float start, float end, float v) {
  const float d = end - start;
  return d - CalcOutBounce(0, d, 1 - v) + start;
}

float Interpolation::CalcOutBounce(float start, float end, float v) { return Bounce(v) * (end - start) + start; }

// Each half runs a whole bounce at half the height. From 0 to 1 with v = 0.25, Bounce(0.5) is
// 0.765625, and (1 - 0.765625) * 0.5 gives about 0.117.
float Interpolation::CalcInOutBounce(float start, float end, float v) {
  const float d = end - start;
  if (v < 0.5f) return (d - CalcOutBounce(0, d, 1 - 2 * v)) * 0.5f + start;
  return d * 0.5f + CalcOutBounce(0, d, 2 * v - 1) * 0.5f + start;
}

// The last factor is negative until v is about 0.63, so the value first backs away from the start:
// at v = 0.5 it stands at -0.088 of the way. Callers must bear values outside start and end.
float Interpolation::CalcInBack(float start, float end, float v) {
  return (end - start) * v * v * (2.70158f * v - 1.70158f) + start;
}

float Interpolation::CalcOutBack(float start, float end, float v) {
  const float u = v - 1;
  return (end - start) * (u * u * (2.70158f * u + 1.70158f) + 1) + start;
}

float Interpolation::CalcInOutBack(float start, float end, float v) {
  const float half = 0.5f * (end - start), a = 2 * v, u = a - 2;
  if (a < 1) return half * a * a * (3.5949094f * a - 2.5949094f) + start;
  return half * (u * u * (3.5949094f * u + 2.5949094f) + 2) + start;
}

float Interpolation::CalcInQuad(float start, float end, float v) { return (end - start) * v * v + start; }

float Interpolation::CalcOutQuad(float start, float end, float v) { return start - (end - start) * v * (v - 2); }

// Both halves meet in the middle, at a = 1. From 0 to 1 with v = 0.75, a is 1.5 and u is 0.5, so
// the result is 0.5 * 1.75 = 0.875.
float Interpolation::CalcInOutQuad(float start, float end, float v) {
  const float half = 0.5f * (end - start), a = 2 * v, u = a - 1;
  if (a < 1) return half * a * a + start;
  return -half * (u * (u - 2) - 1) + start;
}

// Compares exactly: 0.999 and 1.001 both answer the start, so the caller has to bring `v` to 1
// itself.
float Interpolation::CalcSwitch(float start, float end, float v) { return v == 1 ? end : start; }

float Interpolation::CalcInElastic(float start, float end, float v) {
  const float d = end - start, u = v - 1;
  // The ends are answered apart because the swing does not vanish there: at v = 0 the formula
  // would be off by about 0.0005 of the way.
  if (v == 0) return start;
  if (v == 1) return d + start;
  return start - d * Power2(10 * u) * Swing(u);
}

float Interpolation::CalcOutElastic(float start, float end, float v) {
  const float d = end - start;
  if (v == 0) return start;
  if (v == 1) return d + start;
  return d * Power2(-10 * v) * Swing(v) + d + start;
}

// `a` runs from -1 to 1 over the whole move. At a = 0 the swing is -1 and the power is 1, so both
// branches give the half way and join without a jump.
float Interpolation::CalcInOutElastic(float start, float end, float v) {
  const float d = end - start, a = 2 * v - 1;
  if (v == 0) return start;
  if (2 * v == 2) return d + start;
  if (2 * v < 1) return start - 0.5f * d * Power2(10 * a) * Swing(a);
  return 0.5f * d * Power2(-10 * a) * Swing(a) + d + start;
}

float Interpolation::CalcInQuart(float start, float end, float v) { return (end - start) * v * v * v * v + start; }

float Interpolation::CalcOutQuart(float start, float end, float v) {
  const float u = v - 1;
  return start - (end - start) * (u * u * u * u - 1);
}

float Interpolation::CalcInOutQuart(float start, float end, float v) {
  const float half = 0.5f * (end - start), a = 2 * v, u = a - 2;
  if (a < 1) return half * a * a * a * a + start;
  return -half * (u * u * u * u - 2) + start;
}

// Nears the start without reaching it: at v = 0 the power is 2^-10, about 0.001 of the way.
// `CalcOutExpo` likewise stops at about 0.999 for v = 1.
float Interpolation::CalcInExpo(float start, float end, float v) {
  return (end - start) * Power2(10 * (v - 1)) + start;
}

float Interpolation::CalcOutExpo(float start, float end, float v) {
  return (end - start) * (1 - Power2(-10 * v)) + start;
}

float Interpolation::CalcInOutExpo(float start, float end, float v) {
  const float a = 2 * v - 1;
  return 0.5f * (end - start) * (2 * v < 1 ? Power2(10 * a) : 2 - Power2(-10 * a)) + start;
}

float Interpolation::Calc(float start, float end, float v, Mode mode) {
  using Curve = float (*)(float, float, float);
  // The order must be that of `Mode`, since the number of the mode is the index.
  static constexpr Curve curves[] = {
      CalcLinear, CalcAdd,     CalcSub,    CalcSpring,    CalcInSine,    CalcOutSine,    CalcInOutSine,
      CalcInBounce, CalcOutBounce, CalcInOutBounce, CalcInBack, CalcOutBack, CalcInOutBack, CalcInQuad,
      CalcOutQuad, CalcInOutQuad, CalcSwitch, CalcInElastic, CalcOutElastic, CalcInOutElastic, CalcInQuart,
      CalcOutQuart, CalcInOutQuart, CalcInExpo, CalcOutExpo, CalcInOutExpo};
  // As an unsigned number a negative mode becomes a huge one, so the single comparison below
  // catches both sides.
  const auto index = static_cast<uint32_t>(mode);
  return index < std::size(curves) ? curves[index](start, end, v) : end;
}

engine::Vector2 Interpolation::Calc(const engine::Vector2& start, const engine::Vector2& end, float v, Mode mode) {
  return {Calc(start.x, end.x, v, mode), Calc(start.y, end.y, v, mode)};
}

engine::Vector3 Interpolation::Calc(const engine::Vector3& start, const engine::Vector3& end, float v, Mode mode) {
  return {Calc(start.x, end.x, v, mode), Calc(start.y, end.y, v, mode), Calc(start.z, end.z, v, mode)};
}

// Eases each element by itself, so a matrix between two rotations is in general no pure rotation.
engine::Matrix4 Interpolation::Calc(const engine::Matrix4& start, const engine::Matrix4& end, float v, Mode mode) {
  engine::Matrix4 result;
  for (size_t i = 0; i < std::size(result.m); ++i) result.m[i] = Calc(start.m[i], end.m[i], v, mode);
  return result;
}

namespace {
constexpr engine::EnumName MODES[] = {
    {"Linear", 0},     {"Add", 1},        {"Sub", 2},       {"Spring", 3},     {"InSine", 4},      {"OutSine", 5},
    {"InOutSine", 6},  {"InBounce", 7},   {"OutBounce", 8}, {"InOutBounce", 9}, {"InBack", 10},     {"OutBack", 11},
    {"InOutBack", 12}, {"InQuad", 13},    {"OutQuad", 14},  {"InOutQuad", 15}, {"Switch", 16},     {"InElastic", 17},
    {"OutElastic", 18}, {"InOutElastic", 19}, {"InQuart", 20}, {"OutQuart", 21}, {"InOutQuart", 22}, {"InExpo", 23},
    {"OutExpo", 24},   {"InOutExpo", 25}};
constexpr engine::EnumName LOOPS[] = {{"None", 0}, {"Loop", 1}, {"PingPong", 2}, {"PingPongSingle", 3}};
}  // namespace

// The argument only selects the overload; its value is not used.
std::span<const engine::EnumName> NamesOf(Interpolation::Mode) { return MODES; }
std::span<const engine::EnumName> NamesOf(Interpolation::LoopType) { return LOOPS; }

}  // namespace Orvane
