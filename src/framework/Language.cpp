/*
 * Translates Japanese texts by a dictionary that is read from a content file and held as state of
 * the current `World`. `Find` looks for the whole text first, as an exact entry and then as a
 * pattern with places, and after that line by line. What a pattern finds in its places goes
 * through `Translate` again, so `Find`, `Fill` and `Translate` call each other.
 */
#include "framework/Language.h"

#include "engine/ContentFolder.h"
#include "engine/Numbers.h"
#include "engine/World.h"

#include <algorithm>
#include <array>
#include <unordered_map>
#include <vector>

namespace Orvane::Language {

namespace {

constexpr std::string_view FILE_NAME = "Texts/English.txt", EQUALS = " = ", ANY_TEXT = ":text}";
constexpr size_t PLACE_MAX = 10;

/// A text with places for what differs: "あと{0}日" takes a number or a time, "{0:text}の選手" anything.
struct Pattern {
  struct Place {
    size_t number;
    bool anyText;
  };
  /// What stands before, between and behind the places.
  std::vector<std::string> pieces;
  std::vector<Place> places;
  std::string english;
};

// Exact texts are looked up by hash; patterns are tried in the order of the file, and the first
// that fits wins. A narrow pattern therefore has to stand above a wide one.
struct Dictionary {
  Dictionary();
  void Add(std::string_view line);

  std::unordered_map<std::string, std::string> texts;
  std::vector<Pattern> patterns;
};

Dictionary::Dictionary() {
  // Without the file the dictionary stays empty, and texts are shown as they are.
  const std::string file = engine::ReadContentFile(FILE_NAME).value_or("");
  for (const std::string_view line : engine::Split(file, "\n"))
    if (!line.empty() && !line.starts_with("//")) Add(line);
}

void Dictionary::Add(std::string_view line) {
  // Cuts at the first " = ", so the English side may contain another one but the Japanese side may
  // not.
  const size_t equals = line.find(EQUALS);
  if (equals == line.npos) return engine::World::Current().reportError(engine::FormatText("{0}: \"{1}\" has no \" = \"", FILE_NAME, line));
  const std::string japanese = engine::Replace(line.substr(0, equals), "\\n", "\n");
  const std::string english = engine::Replace(line.substr(equals + EQUALS.size()), "\\n", "\n");
  Pattern pattern{.english = english};
  std::string_view rest = japanese;
  // "あと{0}日" becomes the pieces "あと" and "日" around place 0. There is always one piece more than
  // places, and `Fill` counts on that.
  for (size_t open; (open = rest.find('{')) != rest.npos;) {
    const size_t close = rest.find('}', open);
    // Reads one digit. A missing brace, a letter or a sign before '0', which wraps to a huge
    // number, all fail the check below.
    const size_t number = close == rest.npos ? PLACE_MAX : static_cast<size_t>(rest[open + 1] - '0');
    if (number >= PLACE_MAX) return engine::World::Current().reportError(engine::FormatText("{0}: \"{1}\" has a broken place", FILE_NAME, line));
    pattern.pieces.emplace_back(rest.substr(0, open));
    pattern.places.push_back({number, rest.substr(open, close + 1 - open).ends_with(ANY_TEXT)});
    rest.remove_prefix(close + 1);
  }
  if (pattern.places.empty()) {
    // When a text stands in the file twice, the first line is kept.
    texts.emplace(japanese, english);
  } else {
    pattern.pieces.emplace_back(rest);
    patterns.push_back(std::move(pattern));
  }
}

/// In UTF-8, letters from U+3000 to U+9FFF and the wide forms begin with these.
bool HasJapanese(std::string_view text) {
  // Later bytes of a UTF-8 letter lie from 0x80 to 0xBF, so single bytes can be tested without
  // finding letter borders.
  return std::ranges::any_of(text, [](char letter) {
    const auto byte = static_cast<uint8_t>(letter);
    return (byte >= 0xE3 && byte <= 0xE9) || byte == 0xEF;
  });
}

bool IsNumber(std::string_view text) { return !text.empty() && text.find_first_not_of("0123456789.,:/ ") == text.npos; }

std::optional<std::string> Fill(const Pattern& pattern, std::string_view text) {
  if (!text.starts_with(pattern.pieces.front())) return std::nullopt;
  text.remove_prefix(pattern.pieces.front().size());
  std::array<std::string_view, PLACE_MAX> found;
  for (size_t i = 0; i < pattern.places.size(); ++i) {
    const std::string& next = pattern.pieces[i + 1];
    const bool last = i + 1 == pattern.places.size();
    if (last && !text.ends_with(next)) return std::nullopt;
    // The last place reaches to the closing piece at the very end, an earlier one only to the
    // first occurrence of the next piece. Two places with nothing between them never match, since
    // the value of the first comes out empty.
    const size_t end = last ? text.size() - next.size() : text.find(next);
    if (end == text.npos) return std::nullopt;
    const std::string_view value = text.substr(0, end);
    if (pattern.places[i].anyText ? value.empty() : !IsNumber(value)) return std::nullopt;
    found[pattern.places[i].number] = value;
    text.remove_prefix(end + next.size());
  }
  std::array<std::string, PLACE_MAX> values;
  // A found value can be Japanese itself, such as a team's name. Places that the pattern lacks
  // stay empty.
  std::ranges::transform(found, values.begin(), Translate);
  const std::vector<engine::FormatValue> list(values.begin(), values.end());
  return engine::FormatText(pattern.english, std::span<const engine::FormatValue>(list));
}

std::optional<std::string> FindWhole(std::string_view text) {
  const auto& dictionary = engine::World::Current().State<Dictionary>();
  if (const auto known = dictionary.texts.find(std::string(text)); known != dictionary.texts.end()) return known->second;
  for (const Pattern& pattern : dictionary.patterns)
    if (auto filled = Fill(pattern, text)) return filled;
  return std::nullopt;
}

}  // namespace

std::optional<std::string> Find(std::string_view text) {
  if (!HasJapanese(text)) return std::nullopt;
  auto whole = FindWhole(text);
  if (whole || text.find('\n') == text.npos) return whole;
  std::string lines;
  // A single line has no break left, so this goes only one level deep. Unknown lines are kept as
  // they are.
  for (const std::string_view line : engine::Split(text, "\n")) lines.append(Translate(line)).append("\n");
  lines.pop_back();
  return lines;
}

std::optional<std::string> FindName(std::string_view name) {
  constexpr std::string_view PLAYER = "ベルクイン", FIRST_TEAM = "チーム１", TEAM = "チーム";
  // The first team is named apart because its wide digit is not among those that `IsNumber`
  // accepts. "チーム2" passes, "チームA" does not.
  const bool given = name == PLAYER || name == FIRST_TEAM || (name.starts_with(TEAM) && IsNumber(name.substr(TEAM.size())));
  return given ? Find(name) : std::nullopt;
}

std::string Translate(std::string_view text) { return Find(text).value_or(std::string(text)); }

}  // namespace Orvane::Language
