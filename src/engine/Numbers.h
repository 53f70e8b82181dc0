#pragma once

#include <charconv>
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/Text.h"

/// Numbers as text, alike on every device: the locale is never asked.
namespace engine {

/// What a format can take: a number, a text or a truth value.
class FormatValue {
 public:
  enum class Kind : uint8_t { Integer, Unsigned, Float, Double, Text };

  template <std::integral T>
  FormatValue(T value) : kind(std::is_signed_v<T> ? Kind::Integer : Kind::Unsigned), integer(static_cast<int64_t>(value)),
        bits(static_cast<std::make_unsigned_t<T>>(value)) {}
  FormatValue(bool value) : kind(Kind::Text), text(value ? "True" : "False") {}
  FormatValue(char) = delete;
  FormatValue(float value) : kind(Kind::Float), real(value) {}
  FormatValue(double value) : kind(Kind::Double), real(value) {}
  FormatValue(std::string_view value) : kind(Kind::Text), text(value) {}
  FormatValue(const std::string& value) : kind(Kind::Text), text(value) {}
  FormatValue(const char* value) : kind(Kind::Text), text(value ? value : "") {}

  Kind kind;
  int64_t integer = 0;
  uint64_t bits = 0;  // as wide as the value was: hexadecimal shows a negative number so
  double real = 0;
  std::string_view text;
};

/// `format` is one of
///  - nothing: the shortest usual form; a float shows 7 digits, a double 15
///  - D3: whole, at least 3 digits     - X2, x2: hexadecimal
///  - F2: two decimals                 - N0: the same with a comma between thousands
///  - a picture of digits: 000.00, #,##0, 0.##
/// Halves round away from zero. A text is written as it stands.
std::string ToText(const FormatValue& value, std::string_view format = {});
void AppendText(std::string& out, const FormatValue& value, std::string_view format = {});

/// Fills "{0}", "{1:N0}" or "{0,5:D2}" (at least 5 wide; negative: flush left). "{{" and "}}" are single braces.
/// Texts come from translators and servers: a placeholder that is malformed or has no value stays as it stands.
std::string FormatText(std::string_view pattern, std::span<const FormatValue> values);
template <class... Values>
std::string FormatText(std::string_view pattern, const Values&... values) {
  const std::initializer_list<FormatValue> list{FormatValue(values)...};
  return FormatText(pattern, std::span<const FormatValue>(list.begin(), list.size()));
}

/// One of several names that count: "button_" and 3 are "button_3".
inline std::string Numbered(std::string_view stem, int64_t number) { return std::string(stem) + std::to_string(number); }

/// Nothing when the text is not wholly a number, or one that T cannot hold. Blanks around it and a plus are allowed.
template <class T>
  requires std::integral<T> || std::floating_point<T>
std::optional<T> ParseNumber(std::string_view text, int base = 10) {
  text = Trim(text);
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  T value{};
  std::from_chars_result result;
  if constexpr (std::integral<T>) result = std::from_chars(text.data(), text.data() + text.size(), value, base);
  else result = std::from_chars(text.data(), text.data() + text.size(), value);
  if (result.ec != std::errc() || result.ptr != text.data() + text.size()) return std::nullopt;
  return value;
}

}  // namespace engine
