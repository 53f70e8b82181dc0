#pragma once

#include "match/core/MatchState.h"

#include <span>

namespace Orvane {

/// Whose turn it is.
namespace Turns {

constexpr GameTeam Opponent(GameTeam team) { return team == GameTeam::Left ? GameTeam::Right : GameTeam::Left; }
constexpr GameTeam PlayingTeam(const TurnState& turn) {
  return turn.playTurn == GamePlayTurn::First ? turn.firstPlayTeam : Opponent(turn.firstPlayTeam);
}
constexpr GameTeam NotPlayingTeam(const TurnState& turn) { return Opponent(PlayingTeam(turn)); }

/// Its characters, in the order of their places.
inline std::span<CharacterState> Characters(MatchState& state, GameTeam team) {
  return {&state.characters[static_cast<size_t>(+team * SIDE_CHARACTER_NUM)], static_cast<size_t>(state.side(team).characterNum)};
}
inline std::span<const CharacterState> Characters(const MatchState& state, GameTeam team) {
  return {&state.characters[static_cast<size_t>(+team * SIDE_CHARACTER_NUM)], static_cast<size_t>(state.side(team).characterNum)};
}
constexpr CharacterNo ToNo(GameTeam team, int32_t index) { return static_cast<CharacterNo>(+team * SIDE_CHARACTER_NUM + index); }

}  // namespace Turns

}  // namespace Orvane
