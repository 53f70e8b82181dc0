#pragma once

namespace Orvane {

class CharacterEntity;

/// How far a character has come in everything that can grow, as shares of what is possible.
struct GrowthRates {
  explicit GrowthRates(const CharacterEntity& character);

  float power, limitBreak, skill, specialMove, rank;
  /// How far the effects of bonds have come; -1 for who has none.
  float kizuna;
};

}  // namespace Orvane
