#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

/// What ailments and the avatar state bend. All are percent.
enum class ConditionCorrection : int32_t { SpecialMoveFailure, MoveDistance, StepPoints, TotalPower, GPCost };

/// What an operation has begun and ended, for those who show it: first the ends, then the start.
struct ConditionChanges {
  std::array<Define::StatusCondition, 2> recovered{Define::StatusCondition::None, Define::StatusCondition::None};
  Define::StatusCondition started = Define::StatusCondition::None;
};

/// Status conditions that lie on a character: one ailment, and beside it the avatar state. A stun is none of them, but a
/// number of turns to rest.
namespace Conditions {

/// Takes the place of what excludes it. Nothing happens without a record; a negative number of turns means the record's.
ConditionChanges Set(CharacterState& character, const StatusConditionInfo* info, int32_t turnCount = -1);
/// Draws whether it takes hold. `resistance` is the sum of what character, team and equipment have against the kind.
bool Give(MatchState& state, CharacterNo no, const StatusConditionInfo* info, int32_t resistance, int32_t probability,
          ConditionChanges& changes);
/// A turn begins: burns hurt, and what has lasted long enough ends.
ConditionChanges AddTurn(CharacterState& character);
ConditionChanges Reset(CharacterState& character);

/// Turns left; 0 without the condition.
int32_t GetTurn(const CharacterState& character, Define::StatusCondition type);
/// The stun included.
int32_t GetCount(const CharacterState& character);
/// Displays have room for one: this is number `index` of those with turns left. `None` past the last.
Define::StatusCondition GetShown(const CharacterState& character, int32_t index);
int32_t GetCorrection(const CharacterState& character, ConditionCorrection correction);

}  // namespace Conditions

}  // namespace Orvane
