/*
 * Works on UTF-8 texts while keeping to the 16-bit units by which the game counts. Cutting and
 * comparing decode one character after another with NextCharacter and reckon in units, without
 * building a UTF-16 copy; the two conversions do build one. The other functions split, replace,
 * trim, change case and match patterns byte by byte.
 */
#include "engine/Text.h"

namespace engine {

std::string_view CutUnits(std::string_view text, size_t start, size_t count) {
  size_t unit = 0, begin = text.size(), end = text.size();
  // `start + count` would overflow for the default count, so the end is capped at npos.
  const size_t last = count > std::string_view::npos - start ? std::string_view::npos : start + count;
  for (size_t position = 0; position < text.size();) {
    const size_t here = position;
    const size_t width = NextCharacter(text, position) < 0x10000 ? 1 : 2;
    if (unit >= start && begin == text.size()) begin = here;
    // With a character of two units behind "a", a cut of two units ends after "a", as the third
    // unit would lie outside.
    if (unit + width > last) {
      end = here;
      break;
    }
    unit += width;
  }
  return begin < end ? text.substr(begin, end - begin) : std::string_view();
}

int CompareUnits(std::string_view a, std::string_view b) {
  // The first half of a pair lies between 0xD800 and 0xDBFF. U+1F600 starts with 0xD83D and so
  // sorts below U+FF01, unlike by code point.
  const auto firstUnit = [](char32_t c) { return c < 0x10000 ? c : 0xD7C0 + (c >> 10); };
  for (size_t i = 0, k = 0;;) {
    if (i >= a.size() || k >= b.size()) return (i < a.size()) - (k < b.size());
    const char32_t x = NextCharacter(a, i), y = NextCharacter(b, k);
    if (x == y) continue;
    const char32_t unitX = firstUnit(x), unitY = firstUnit(y);
    if (unitX != unitY) return unitX < unitY ? -1 : 1;
    // Equal first units mean two pairs with the same first half, where the code points order like
    // the second halves.
    return x < y ? -1 : 1;
  }
}

void AppendCharacter(std::string& text, char32_t c) {
  // Halves of pairs and values past the last character have no UTF-8 form.
  if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = 0xFFFD;
  const auto tail = [&](int shift) { text += static_cast<char>(0x80 | (c >> shift & 0x3F)); };
  if (c < 0x80) {
    text += static_cast<char>(c);
  } else if (c < 0x800) {
    text += static_cast<char>(0xC0 | c >> 6);
    tail(0);
  } else if (c < 0x10000) {
    text += static_cast<char>(0xE0 | c >> 12);
    tail(6), tail(0);
  } else {
    text += static_cast<char>(0xF0 | c >> 18);
    tail(12), tail(6), tail(0);
  }
}

std::u16string ToUtf16(std::string_view text) {
  std::u16string units;
  // Enough room, since no character has more units than bytes.
  units.reserve(text.size());
  ForEachUnit(text, [&](char16_t unit) { units += unit; });
  return units;
}

std::string ToUtf8(std::u16string_view units) {
  std::string text;
  text.reserve(units.size());
  for (size_t i = 0; i < units.size(); ++i) {
    char32_t c = units[i];
    const bool pair = c >= 0xD800 && c < 0xDC00 && i + 1 < units.size() && (units[i + 1] & 0xFC00) == 0xDC00;
    // 0xD83D and 0xDE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600. The `++i` consumes the second
    // half.
    if (pair) c = 0x10000 + ((c - 0xD800) << 10) + (units[++i] - 0xDC00);
    AppendCharacter(text, c);
  }
  return text;
}

std::vector<std::string_view> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string_view> pieces;
  // An empty separator leaves the text whole. "a,,b" gives "a", "" and "b".
  while (!separator.empty()) {
    const size_t at = text.find(separator);
    if (at == std::string_view::npos) break;
    pieces.push_back(text.substr(0, at));
    text.remove_prefix(at + separator.size());
  }
  pieces.push_back(text);
  return pieces;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
  std::string result;
  for (size_t at; !from.empty() && (at = text.find(from)) != std::string_view::npos;) {
    result.append(text.substr(0, at)).append(to);
    // Goes on behind the match, so `to` may contain `from` without being replaced again.
    text.remove_prefix(at + from.size());
  }
  return result.append(text);
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view blank = " \t\r\n\v\f";
  const size_t first = text.find_first_not_of(blank);
  return first == std::string_view::npos ? std::string_view()
                                         : text.substr(first, text.find_last_not_of(blank) - first + 1);
}

std::string ToLower(std::string_view text) {
  std::string result(text);
  for (char& c : result) {
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  }
  return result;
}

std::string ToUpper(std::string_view text) {
  std::string result(text);
  for (char& c : result) {
    if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
  }
  return result;
}

bool MatchesPattern(std::string_view text, std::string_view pattern) {
  // On a mismatch the latest star takes one character more; earlier stars never need to.
  size_t t = 0, p = 0, star = std::string_view::npos, starText = 0;
  while (t < text.size()) {
    if (p < pattern.size() && pattern[p] == '*') {
      star = p++;
      starText = t;
    } else if (p < pattern.size() && pattern[p] == text[t]) {
      ++p, ++t;
    } else if (star != std::string_view::npos) {
      p = star + 1;
      t = ++starText;
    } else {
      return false;
    }
  }
  // Once the text is used up, only stars may be left in the pattern.
  return pattern.find_first_not_of('*', p) == std::string_view::npos;
}

}  // namespace engine
