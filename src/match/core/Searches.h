#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

/// Who can do what, in any state.
namespace Rules {

/// Of the first applied condition of that kind; null without one.
const AppliedCondition* FindCondition(const CharacterState& character, Define::StatusCondition type);
/// Stunned or frozen.
bool IsUnableActionState(const CharacterState& character);

/// Whether the moment allows moves of that kind.
bool IsSpecialMoveUsable(const MatchState& state, CharacterNo no, Define::SpecialMoveType type);
int32_t GetGPCost(const MatchState& state, const CharacterState& character, const UsableMove& move);
bool HasCost(const MatchState& state, const CharacterState& character, const UsableMove& move);
int32_t GetNumUsableSpecialMove(const MatchState& state, CharacterNo no, Define::SpecialMoveType type);

/// Draws who receives a fly pass; `NO_OBJECT` when nobody can.
CharacterNo SearchCharacterFlyPass(MatchState& state);

}  // namespace Rules

}  // namespace Orvane
