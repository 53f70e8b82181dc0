/*
 * Turns numbers into text without asking the locale. AppendText writes texts, non-finite values
 * and hexadecimal directly; other numbers go through Take into decimal Digits, are rounded there
 * where the format asks for it, and are then written in fixed, general or picture form. FormatText
 * walks a pattern, hands each valid placeholder to AppendText and pads what was added. Everything
 * is appended to the caller's string, so earlier content stays.
 */
#include "engine/Numbers.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// Also the widest column FormatText accepts; a wider one leaves its placeholder unfilled.
constexpr int MAX_DECIMALS = 99;

/// The digits of a number without leading and trailing zeros: 0.d1d2d3... times ten to the power of `point`.
struct Digits {
  // The largest 64-bit number needs 20 digits, a real at most 15.
  char digits[24];
  int count = 0;
  int point = 0;
  bool negative = false;

  // Places outside the stored digits read as 0, so writers may ask for leading zeros and for
  // decimals past the end.
  char At(int place) const { return place >= 0 && place < count ? digits[place] : '0'; }

  // Works on decimal digits, not on the binary value: 2.675 is held as 2675 with point 1, so two
  // decimals keep three digits, the dropped 5 rounds up, and 2.68 results.
  void Round(int decimals) {
    const int keep = point + decimals;
    if (keep >= count) return;
    // With a negative `keep` the first dropped place is a zero behind the point, so nothing rounds
    // up: 0.05 without decimals is 0.
    const bool up = keep >= 0 && digits[keep] >= '5';
    count = std::max(keep, 0);
    if (up) {
      while (count > 0 && digits[count - 1] == '9') --count;
      if (count > 0) {
        ++digits[count - 1];
      } else {
        // Only nines were left, or no digit at all: 9.99 to one decimal loses both kept nines and
        // becomes 1 with point 2, which is 10.
        digits[count++] = '1';
        ++point;
      }
    }
    Tidy();
  }

  void Tidy() {
    while (count > 0 && digits[count - 1] == '0') --count;
    // Zero has a single form, without digits or sign, so -0.001 to two decimals gives 0.00 and not
    // -0.00.
    if (count == 0) point = 0, negative = false;
  }
};

Digits Take(const FormatValue& value) {
  Digits result;
  if (value.kind == FormatValue::Kind::Integer || value.kind == FormatValue::Kind::Unsigned) {
    result.negative = value.kind == FormatValue::Kind::Integer && value.integer < 0;
    // Negated as unsigned, because the magnitude of the lowest int64_t does not fit into an
    // int64_t.
    const uint64_t magnitude = result.negative ? 0 - static_cast<uint64_t>(value.integer) : value.integer;
    // All digits stand before the point, so both counts start equal; Tidy then shortens only
    // `count`: 1200 becomes 12 with point 4.
    result.count = result.point = std::to_chars(result.digits, std::end(result.digits), magnitude).ptr - result.digits;
  } else {
    // d.ddde+xx with as many digits as the type can vouch for.
    const int precision = value.kind == FormatValue::Kind::Float ? 7 : 15;
    char text[40];
    const char* end =
        std::to_chars(text, std::end(text), std::fabs(value.real), std::chars_format::scientific, precision - 1).ptr;
    const char* mark = std::find(static_cast<const char*>(text), end, 'e');
    for (const char* c = text; c != mark; ++c) {
      if (*c != '.') result.digits[result.count++] = *c;
    }
    // `from_chars` takes a minus but no plus, so the plus is stepped over.
    const bool plus = mark[1] == '+';
    std::from_chars(mark + 1 + plus, end, result.point);
    // Scientific form has one digit before the point, Digits has none: 1.5e+02 is 0.15 times ten
    // to the power of 3.
    ++result.point;
    result.negative = std::signbit(value.real);
  }
  result.Tidy();
  return result;
}

// Digits beyond `decimals` are cut, not rounded, so callers round first or ask for as many
// decimals as there are.
void AppendFixed(std::string& out, const Digits& number, int decimals, bool commas) {
  if (number.negative) out += '-';
  // At least one place, so that 0.5 gets its leading zero.
  const int whole = std::max(number.point, 1);
  for (int left = whole; left > 0; --left) {
    out += number.At(number.point - left);
    // `left` still counts the digit just written: in 1234567 commas follow at 7 and 4, giving
    // 1,234,567.
    if (commas && left > 1 && left % 3 == 1) out += ',';
  }
  if (decimals > 0) out += '.';
  for (int i = 0; i < decimals; ++i) out += number.At(number.point + i);
}

// Plain from 0.0001 up to `precision` whole digits, otherwise with an exponent: 0.00001 is 1E-05,
// and a float of ten million is 1E+07.
void AppendGeneral(std::string& out, const Digits& number, int precision) {
  const int exponent = number.point - 1;
  if (number.count == 0 || (exponent > -5 && exponent < precision)) {
    AppendFixed(out, number, std::max(number.count - number.point, 0), false);
    return;
  }
  Digits mantissa = number;
  mantissa.point = 1;
  AppendFixed(out, mantissa, number.count - 1, false);
  out += exponent < 0 ? "E-" : "E+";
  if (std::abs(exponent) < 10) out += '0';
  // This call ends at once, since a small whole number takes the plain branch.
  AppendText(out, std::abs(exponent));
}

/// 0 shows a digit always, # only where the number has one; other characters are copied.
void AppendPicture(std::string& out, Digits number, std::string_view picture) {
  const auto isPlace = [](char c) { return c == '0' || c == '#'; };
  const size_t dot = std::min(picture.find('.'), picture.size());
  const std::string_view before = picture.substr(0, dot), after = picture.substr(dot);
  // Rounded before the whole places are counted, because a carry can add one: 9.99 in 0.0 is 10.0.
  number.Round(static_cast<int>(std::ranges::count_if(after, isPlace)));

  const int places = static_cast<int>(std::ranges::count_if(before, isPlace));
  const size_t firstPlace = before.find_first_of("0#"), lastPlace = before.find_last_of("0#");
  const size_t comma = before.find(',');
  // A comma groups only when it stands between two places.
  const bool commas = comma != std::string_view::npos && comma > firstPlace && comma < lastPlace;
  const size_t firstZero = before.find('0');
  // From the first 0 on, # places count too: 0# shows at least two digits.
  const int least = firstZero == std::string_view::npos
                        ? 0
                        : static_cast<int>(std::count_if(before.begin() + firstZero, before.end(), isPlace));

  if (number.negative) out += '-';
  // Whole digits still to be written. For 5 in 000 that is three, and the first two read as 0.
  int left = std::max({number.point, least, 0});
  const auto show = [&] {
    out += number.At(number.point - left);
    --left;
    if (commas && left > 0 && left % 3 == 0) out += ',';
  };
  // Places left in the picture, this one included. For 1234567 in #,##0 the first # writes four
  // digits, and the other three places one each.
  int place = places;
  for (char c : before) {
    if (isPlace(c)) {
      // The first place also takes the digits for which the picture has no room.
      while (left >= place && left > 0) show();
      --place;
    } else if (c != ',') {
      out += c;
    }
  }
  const size_t lastZero = after.find_last_of('0');
  int decimal = 0;
  for (size_t i = 0; i < after.size(); ++i) {
    if (isPlace(after[i])) {
      const bool needed = lastZero != std::string_view::npos && i <= lastZero;
      // # stops after the last digit that is not zero: 1.5 in 0.## is 1.5, while 0.05 still shows
      // its inner zero.
      if (needed || number.point + decimal < number.count) out += number.At(number.point + decimal);
      ++decimal;
    } else if (after[i] != '.') {
      out += after[i];
    } else if (i == 0 && (lastZero != std::string_view::npos || number.count > number.point)) {
      // The point is left out when no decimal follows: 2 in 0.## is 2. Further points in the
      // picture are dropped.
      out += '.';
    }
  }
}

}  // namespace

void AppendText(std::string& out, const FormatValue& value, std::string_view format) {
  using Kind = FormatValue::Kind;
  if (value.kind == Kind::Text) {
    out += value.text;
    return;
  }
  const bool whole = value.kind == Kind::Integer || value.kind == Kind::Unsigned;
  // Handled before Take, which relies on finding digits and an exponent.
  if (!whole && !std::isfinite(value.real)) {
    out += std::isnan(value.real) ? "NaN" : value.real < 0 ? "-Infinity" : "Infinity";
    return;
  }
  // Clearing this bit makes small letters capital; 0 and # turn into characters that match none of
  // the letters below.
  const char letter = format.empty() ? 'G' : format[0] & ~0x20;
  const std::optional<int> given = format.size() > 1 ? ParseNumber<int>(format.substr(1)) : std::nullopt;
  const int count = std::clamp(given.value_or(letter == 'N' || letter == 'F' ? 2 : 0), 0, MAX_DECIMALS);
  // A single character, or one followed by a whole number. 0.00 is neither and goes on as a
  // picture.
  const bool standard = format.size() < 2 || given;

  if (standard && letter == 'X' && whole) {
    char text[20];
    const std::string_view digits(text, std::to_chars(text, std::end(text), value.bits, 16).ptr - text);
    out.append(std::max<int>(count - static_cast<int>(digits.size()), 0), '0');
    out += format[0] == 'X' ? ToUpper(digits) : std::string(digits);
    return;
  }
  Digits number = Take(value);
  if (standard && (letter == 'D' || letter == 'N' || letter == 'F')) {
    const int decimals = letter == 'D' ? 0 : count;
    number.Round(decimals);
    // The sign must precede the filling zeros and is then cleared so that it is not written twice:
    // -5 with D3 is -005. Zero has point 0 but still takes one digit, hence the maximum.
    if (letter == 'D' && count > std::max(number.point, 1)) {
      if (number.negative) out += '-';
      number.negative = false;
      out.append(count - std::max(number.point, 1), '0');
    }
    AppendFixed(out, number, decimals, letter == 'N');
  } else if (format.find_first_of("0#") != std::string_view::npos && !(standard && letter == 'G')) {
    AppendPicture(out, number, format);
  } else {
    // A 64-bit whole number has at most 20 digits, so with this precision it never gets an
    // exponent.
    AppendGeneral(out, number, whole ? 20 : value.kind == Kind::Float ? 7 : 15);
  }
}

std::string ToText(const FormatValue& value, std::string_view format) {
  std::string text;
  AppendText(text, value, format);
  return text;
}

std::string FormatText(std::string_view pattern, std::span<const FormatValue> values) {
  std::string out;
  out.reserve(pattern.size() + 16);
  for (size_t i = 0; i < pattern.size(); ++i) {
    const char c = pattern[i];
    const size_t close = c == '{' ? pattern.find('}', i) : std::string_view::npos;
    // Doubled braces are tested before placeholders, so {{0}} gives {0} and not a value.
    if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
      out += c;
      ++i;
      continue;
    }
    if (close != std::string_view::npos) {
      std::string_view inside = pattern.substr(i + 1, close - i - 1), format, width;
      // The colon is split off before the comma, so the comma in {0:#,##0} stays with the format
      // and is not read as a width.
      if (const size_t colon = inside.find(':'); colon != std::string_view::npos) {
        format = inside.substr(colon + 1);
        inside = inside.substr(0, colon);
      }
      if (const size_t comma = inside.find(','); comma != std::string_view::npos) {
        width = inside.substr(comma + 1);
        inside = inside.substr(0, comma);
      }
      const auto index = ParseNumber<uint32_t>(inside);
      const auto columns = width.empty() ? 0 : ParseNumber<int>(width);
      if (index && *index < values.size() && columns && std::abs(*columns) <= MAX_DECIMALS) {
        const size_t start = out.size();
        AppendText(out, values[*index], format);
        const size_t length = CountUnits(std::string_view(out).substr(start));
        const size_t least = std::abs(*columns);
        // Blanks go in front for a positive width, behind for a negative one: 7 in {0,5:D2}
        // becomes three blanks and 07.
        if (length < least) out.insert(*columns > 0 ? start : out.size(), least - length, ' ');
        i = close;
        continue;
      }
    }
    // Of a placeholder that cannot be filled only the brace is copied here; the scan goes on right
    // behind it, so {a{0} still fills its inner part.
    out += c;
  }
  return out;
}

}  // namespace engine
