#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

/// Who can do what, in any state.
namespace Rules {

/// The first applied condition of that kind; null without one.
const AppliedCondition* FindCondition(const CharacterState& character, Define::StatusCondition type);
/// Stunned or frozen.
bool IsUnableActionState(const CharacterState& character);
/// What lasts longer than this turn.
bool IsUnableActionStateNextTurn(const CharacterState& character);

/// Near the ball, and free to take part in the move of a team-mate.
bool IsReadyToOverride(const MatchState& state, CharacterNo no);
/// Whether the moment allows moves of that kind.
bool IsSpecialMoveUsable(const MatchState& state, CharacterNo no, Define::SpecialMoveType type);
int32_t GetGPCost(const MatchState& state, const CharacterState& character, const UsableMove& move);
/// Nobody may play it in this match.
bool IsProhibited(const MatchRules& rules, const SpecialMoveInfo& move);
/// It is allowed, and so much TP pays for it. Without a number, what the character has.
bool HasCost(const MatchState& state, const CharacterState& character, const UsableMove& move, int32_t TP);
/// It is of that kind, can be paid for with so much TP, and its partners are ready.
bool IsMoveUsable(const MatchState& state, CharacterNo no, const UsableMove& move, Define::SpecialMoveType type, int32_t TP);
int32_t GetNumUsableSpecialMove(const MatchState& state, CharacterNo no, Define::SpecialMoveType type, int32_t TP);
inline bool HasCost(const MatchState& state, const CharacterState& character, const UsableMove& move) {
  return HasCost(state, character, move, character.param.TP());
}
inline int32_t GetNumUsableSpecialMove(const MatchState& state, CharacterNo no, Define::SpecialMoveType type) {
  return GetNumUsableSpecialMove(state, no, type, state.character(no).param.TP());
}
inline bool CanUseSpecialMove(const MatchState& state, CharacterNo no, Define::SpecialMoveType type) {
  return GetNumUsableSpecialMove(state, no, type) > 0;
}

/// Draws who receives a fly pass; `NO_OBJECT` when nobody can.
CharacterNo SearchCharacterFlyPass(MatchState& state);

}  // namespace Rules

}  // namespace Orvane
