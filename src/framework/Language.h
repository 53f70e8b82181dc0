#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Many of the game's own words are Japanese. content/Texts/English.txt says how players read them; layouts look there by
/// themselves whenever a text is set.
namespace Orvane::Language {

/// Nothing for texts that players read as they are.
std::optional<std::string> Find(std::string_view text);
/// The same for names of players and teams: only those that the game has given are translated, never what somebody typed.
std::optional<std::string> FindName(std::string_view name);
/// For a Japanese piece within a longer text that has other languages in it.
std::string Translate(std::string_view text);

}  // namespace Orvane::Language
