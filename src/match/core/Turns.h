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
/// The first of the side, by place; `NO_OBJECT` when none passes.
template <class Test>
CharacterNo FindFirst(const MatchState& state, GameTeam team, Test test) {
  for (int32_t i = 0; i < state.side(team).characterNum; ++i) {
    const CharacterNo no = ToNo(team, i);
    if (state.character(no).ID != -1 && test(no)) return no;
  }
  return NO_OBJECT;
}

/// The other side is in turn now, whatever came before.
void Switch(TurnState& turn);
/// Nobody has passed the ball to who has it.
void ForgetPasser(TurnState& turn);
/// The other side plays, if it has anybody on the pitch. Everybody has rested for one turn more.
void Next(MatchState& state);
/// Ends a play. The side in turn goes on while it has plays left; true when the turn has passed.
bool EndPlay(MatchState& state);
void ResetOnceAgain(MatchState& state, GameTeam team);
void ResetRestCounts(MatchState& state, GameTeam team);
/// Asked at the start of a turn: time is up, or no turn is left. A side in a run of extra plays may finish it.
bool IsHalfOver(const MatchState& state);
/// Ends change, and who played second begins.
void StartSecondHalf(MatchState& state);

}  // namespace Turns

}  // namespace Orvane
