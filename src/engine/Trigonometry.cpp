/*
 * Widens each argument to double so that the double overloads of the standard functions are
 * chosen, and narrows the result to float.
 */
#include "engine/Trigonometry.h"

namespace engine::trigonometry {

float Sin(float radians) { return static_cast<float>(std::sin(static_cast<double>(radians))); }
float Cos(float radians) { return static_cast<float>(std::cos(static_cast<double>(radians))); }
float Tan(float radians) { return static_cast<float>(std::tan(static_cast<double>(radians))); }
// Outside -1 to 1 the result is not a number, for Acos too, so clamp values that rounding may have
// pushed over.
float Asin(float value) { return static_cast<float>(std::asin(static_cast<double>(value))); }
float Acos(float value) { return static_cast<float>(std::acos(static_cast<double>(value))); }
float Atan(float value) { return static_cast<float>(std::atan(static_cast<double>(value))); }
// Takes y first: Atan2(1, 0) is a quarter turn, about 1.5708.
float Atan2(float y, float x) { return static_cast<float>(std::atan2(static_cast<double>(y), static_cast<double>(x))); }
float Exp(float value) { return static_cast<float>(std::exp(static_cast<double>(value))); }
// Zero gives minus infinity and a negative value is not a number, as in Log10.
float Log(float value) { return static_cast<float>(std::log(static_cast<double>(value))); }
float Log10(float value) { return static_cast<float>(std::log10(static_cast<double>(value))); }
float Pow(float base, float exponent) {
  return static_cast<float>(std::pow(static_cast<double>(base), static_cast<double>(exponent)));
}

}  // namespace engine::trigonometry
