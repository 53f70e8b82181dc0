/*
 * Keeps each channel as a float while callers speak in steps of 255. Integers are clamped on the
 * way in, so 300 is stored as 1.0, and reading a channel divides by the constant that storing it
 * multiplied by.
 */
#include "framework/Color.h"

#include "engine/Text.h"
#include "engine/Wrap.h"

namespace Orvane {

namespace {

float Hold01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }
float StepToFloat(int32_t value) { return Color::ConvertColorIntToFloat(std::clamp(value, 0, 255)); }

/// Two hexadecimal digits, or nothing.
std::optional<int32_t> ReadPair(std::string_view text) {
  int32_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
  // from_chars accepts a minus sign and stops quietly at a bad character, so "-5" and "f!" need
  // these extra tests.
  if (error != std::errc() || end != text.data() + text.size() || text[0] == '-') return std::nullopt;
  return value;
}

}  // namespace

float Color::ConvertColorIntToFloat(int32_t value) { return Hold01(static_cast<float>(CONVERTED_VALUE * value)); }
// 255 is stored as 1.0, and 1.0 divided by the constant is just above 255.
int32_t Color::ConvertColorFloatToInt(float value) {
  return engine::Wrap::To(static_cast<double>(value) / CONVERTED_VALUE);
}

Color::Color(int32_t r, int32_t g, int32_t b, float a)
    : f_red(StepToFloat(r)), f_green(StepToFloat(g)), f_blue(StepToFloat(b)), f_alpha(Hold01(a)) {}

Color::Color(const engine::Color& color)
    : f_red(Hold01(color.r)), f_green(Hold01(color.g)), f_blue(Hold01(color.b)), f_alpha(Hold01(color.a)) {}

// White is set first, so each failure simply leaves it. Characters after the six digits are
// ignored.
Color::Color(std::string_view colorCode) : Color(255, 255, 255) {
  size_t start = 0;
  if (!colorCode.empty()) engine::NextCharacter(colorCode, start);
  if (colorCode.size() < start + 6) return;
  colorCode.remove_prefix(start);
  const auto red = ReadPair(colorCode.substr(0, 2)), green = ReadPair(colorCode.substr(2, 2));
  const auto blue = ReadPair(colorCode.substr(4, 2));
  if (red && green && blue) *this = Color(*red, *green, *blue);
}

void Color::SetR(int32_t value) { f_red = StepToFloat(value); }
void Color::SetG(int32_t value) { f_green = StepToFloat(value); }
void Color::SetB(int32_t value) { f_blue = StepToFloat(value); }
void Color::SetA(float value) { f_alpha = Hold01(value); }

Color Color::ToMuitiply(const Color& color) const {
  // 128 times 128 gives about 64.25 steps, stored as 64.
  const auto product = [](float mine, int32_t other) { return ConvertColorFloatToInt(mine * ConvertColorIntToFloat(other)); };
  return {product(f_red, color.r()), product(f_green, color.g()), product(f_blue, color.b()), f_alpha * color.f_alpha};
}

}  // namespace Orvane
