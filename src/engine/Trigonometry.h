#pragma once

namespace engine {

/// The one place where the engine and the game take transcendental functions from, so that matches replay alike on
/// every processor: computed in double precision and rounded once.
namespace trigonometry {
float Sin(float radians);
float Cos(float radians);
float Tan(float radians);
float Asin(float value);
float Acos(float value);
float Atan(float value);
float Atan2(float y, float x);
float Exp(float value);
float Log(float value);
float Log10(float value);
float Pow(float base, float exponent);
}  // namespace trigonometry

}  // namespace engine
