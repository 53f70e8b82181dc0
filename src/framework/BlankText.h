#pragma once

#include "engine/Text.h"

namespace Orvane {

/// There is nothing to see in it: blanks of all widths.
inline bool IsBlankText(std::string_view text) {
  constexpr std::u32string_view BLANKS = U" \t\r\n\v\f\u00A0\u3000";
  for (size_t position = 0; position < text.size();)
    if (BLANKS.find(engine::NextCharacter(text, position)) == BLANKS.npos) return false;
  return true;
}

}  // namespace Orvane
