#pragma once

#include "engine/Vector.h"

#include <cstdint>
#include <string_view>

namespace Orvane {

/// The game's colour: red, green and blue count from 0 to 255 for callers, alpha from 0 to 1.
class Color {
 public:
  /// One step of 255. A little less than 1/255, which the conversions rely on.
  static constexpr double CONVERTED_VALUE = 0.00392156862745;

  static float ConvertColorIntToFloat(int32_t value);
  static int32_t ConvertColorFloatToInt(float value);

  /// Transparent black.
  constexpr Color() = default;
  Color(int32_t r, int32_t g, int32_t b, float a = 1);
  explicit Color(const engine::Color& color);
  /// "#ffa500", with any character in the place of the first; empty and malformed codes are white.
  explicit Color(std::string_view colorCode);

  int32_t r() const { return ConvertColorFloatToInt(f_red); }
  int32_t g() const { return ConvertColorFloatToInt(f_green); }
  int32_t b() const { return ConvertColorFloatToInt(f_blue); }
  float a() const { return f_alpha; }
  void SetR(int32_t value);
  void SetG(int32_t value);
  void SetB(int32_t value);
  void SetA(float value);

  engine::Color ToEngineColor() const { return {f_red, f_green, f_blue, f_alpha}; }
  /// The product, cut to whole steps.
  Color ToMuitiply(const Color& color) const;
  constexpr bool operator==(const Color&) const = default;

  static Color white() { return {255, 255, 255}; }
  static Color black() { return {0, 0, 0}; }
  static Color red() { return {255, 0, 0}; }
  static Color green() { return {0, 255, 0}; }
  static Color blue() { return {0, 0, 255}; }
  static Color cyan() { return {0, 255, 255}; }
  static Color gray() { return {128, 128, 128}; }
  static Color magenta() { return {255, 0, 255}; }
  static Color yellow() { return {255, 234, 4}; }
  static Color orange() { return {230, 121, 40}; }

 private:
  float f_red = 0, f_green = 0, f_blue = 0, f_alpha = 0;
};

}  // namespace Orvane
