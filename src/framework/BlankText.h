#pragma once

#include "engine/Text.h"

#include <algorithm>

namespace Orvane {

/// Of any width.
constexpr bool IsBlank(char32_t character) {
  return std::u32string_view(U" \t\r\n\v\f\u00A0\u3000").find(character) != std::u32string_view::npos;
}

/// What was typed, without blanks at its ends: phones' keyboards set one behind a word that they have proposed, and it stays
/// when the picture behind that is dropped.
constexpr std::string_view TrimBlanks(std::string_view text) {
  size_t first = text.size(), last = text.size();
  for (size_t position = 0; position < text.size();) {
    const size_t start = position;
    if (IsBlank(engine::NextCharacter(text, position))) continue;
    first = std::min(first, start);
    last = position;
  }
  return text.substr(first, last - first);
}

/// There is nothing to see in it.
constexpr bool IsBlankText(std::string_view text) { return TrimBlanks(text).empty(); }

}  // namespace Orvane
