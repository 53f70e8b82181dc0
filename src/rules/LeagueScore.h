#pragma once

#include <array>
#include <cstdint>

namespace Orvane {

class Game;

/// The power of the rivals together: at the end of a match, what it has left them, and what they came with.
struct RivalPower {
  int32_t before = 0, left = 0, max = 0;
};

/// What a match of a league is worth, by its parts.
struct LeagueScore {
  /// The strength of the others, the goals, and the special moves that were used.
  int32_t base = 0, goals = 0, specialMoves = 0;
  int32_t items = 0, time = 0;
  /// For what the player has picked up on the pitch: an event may pay for some of it.
  int32_t pickedUp = 0;
  /// The last one of those; -1 for none.
  int32_t pickedUpItemID = -1;
  /// Some members bring more, by their place in the team.
  std::array<int32_t, 6> members{};

  int32_t match() const { return base + goals + specialMoves; }
  int32_t total() const;

  /// At the end of a match. False for one that belongs to no league.
  static bool IsLeague();
  static LeagueScore Count(const Game& game);
  /// What the rivals have lost in the match; a victory drives them away.
  static RivalPower SaveBossDamage(const Game& game);
};

}  // namespace Orvane
