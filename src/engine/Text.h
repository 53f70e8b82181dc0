#pragma once

#include <array>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Texts are UTF-8. The game's rules, though, count them in 16-bit units: name lengths, hashes and stored positions.
/// A character beyond the first 65536 is two units. Bytes that are no UTF-8 read as U+FFFD.
namespace engine {

/// Reads the character at `position` and moves on behind it.
constexpr char32_t NextCharacter(std::string_view text, size_t& position) {
  const auto byte = [&](size_t at) { return at < text.size() ? static_cast<uint8_t>(text[at]) : 0u; };
  const uint32_t first = byte(position++);
  if (first < 0x80) return first;
  const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC2 || first > 0xF4) return 0xFFFD;
  uint32_t character = first & (0x3Fu >> more);
  for (int i = 0; i < more; ++i) {
    const uint32_t next = byte(position + i);
    if ((next & 0xC0) != 0x80) return 0xFFFD;
    character = character << 6 | (next & 0x3F);
  }
  constexpr uint32_t smallest[] = {0, 0x80, 0x800, 0x10000};
  if (character < smallest[more] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) return 0xFFFD;
  position += more;
  return character;
}

/// Calls `f(char16_t)` for each unit.
template <std::invocable<char16_t> F>
constexpr void ForEachUnit(std::string_view text, F&& f) {
  for (size_t position = 0; position < text.size();) {
    const char32_t character = NextCharacter(text, position);
    if (character < 0x10000) {
      f(static_cast<char16_t>(character));
    } else {
      f(static_cast<char16_t>(0xD7C0 + (character >> 10)));
      f(static_cast<char16_t>(0xDC00 + (character & 0x3FF)));
    }
  }
}

constexpr size_t CountUnits(std::string_view text) {
  size_t count = 0;
  ForEachUnit(text, [&](char16_t) { ++count; });
  return count;
}

/// `count` units from unit `start` on, as far as the text goes. A character that a border would halve is left out.
std::string_view CutUnits(std::string_view text, size_t start, size_t count = std::string_view::npos);

/// Below, at or above 0, by the first unit that differs.
int CompareUnits(std::string_view a, std::string_view b);

inline constexpr std::array<uint32_t, 256> CRC32_TABLE = [] {
  std::array<uint32_t, 256> table{};
  for (uint32_t i = 0; i < 256; ++i) {
    uint32_t crc = i;
    for (int bit = 0; bit < 8; ++bit) crc = crc & 1 ? crc >> 1 ^ 0xEDB88320u : crc >> 1;
    table[i] = crc;
  }
  return table;
}();

/// Folds the low byte of each unit into a running CRC-32.
constexpr void HashUnits(uint32_t& crc, std::string_view text) {
  ForEachUnit(text, [&](char16_t unit) { crc = CRC32_TABLE[(crc ^ unit) & 0xFF] ^ crc >> 8; });
}

/// The key by which texts are known all over the game and in its stored files.
constexpr uint32_t HashUnits(std::string_view text) {
  uint32_t crc = 0xFFFFFFFFu;
  HashUnits(crc, text);
  return crc ^ 0xFFFFFFFFu;
}

void AppendCharacter(std::string& text, char32_t character);
std::u16string ToUtf16(std::string_view text);
/// A unit that is half of a missing pair becomes U+FFFD.
std::string ToUtf8(std::u16string_view units);

/// The pieces view `text`, which must outlive them; an empty text is one empty piece.
std::vector<std::string_view> Split(std::string_view text, std::string_view separator);
template <std::same_as<std::string> S>
std::vector<std::string_view> Split(S&& temporary, std::string_view separator) = delete;

std::string Replace(std::string_view text, std::string_view from, std::string_view to);

/// Without the spaces, tabs and line breaks at both ends.
std::string_view Trim(std::string_view text);

/// Latin letters only: for file names, digests and keys.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);

/// Whether the whole text matches; each `*` stands for any run of characters, also none.
bool MatchesPattern(std::string_view text, std::string_view pattern);

}  // namespace engine
