#pragma once

#include <cstdint>

namespace Orvane {

class Character;
class Player;
enum class GameTeam : int32_t;

/// How scripts name who takes part in a match.
namespace MatchTerms {

/// `None` for a number that is no side.
GameTeam ToTeam(int32_t side);
/// 1 is the other side, everything else the player's own.
GameTeam SelectTeam(int32_t selector);
/// Who steers the side. Null for `None`.
Player* FindPlayer(GameTeam team);
/// Whose turn it is. Null between turns.
Player* FindActivePlayer();
/// Finds a character by the place among those on the pitch; null for a place that the side has not.
Character* FindCharacter(GameTeam team, int32_t index);

}  // namespace MatchTerms

}  // namespace Orvane
