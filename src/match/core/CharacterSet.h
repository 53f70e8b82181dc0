#pragma once

#include "match/core/RigidBody.h"

#include <bit>
#include <initializer_list>

namespace Orvane {

/// Some of the characters on the pitch, from whatever side.
class CharacterSet {
 public:
  constexpr CharacterSet() = default;
  constexpr CharacterSet(std::initializer_list<CharacterNo> characters) {
    for (const CharacterNo no : characters) Add(no);
  }

  constexpr void Add(CharacterNo no) { f_bits = static_cast<uint16_t>(f_bits | 1u << no); }
  /// Never for `NO_OBJECT`.
  constexpr bool Has(CharacterNo no) const { return no >= 0 && (f_bits >> no & 1u) != 0; }
  constexpr bool IsEmpty() const { return f_bits == 0; }
  constexpr int32_t Count() const { return std::popcount(f_bits); }
  friend constexpr bool operator==(CharacterSet, CharacterSet) = default;

 private:
  uint16_t f_bits = 0;
};

}  // namespace Orvane
