#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

/// How characters move on once the ball has left them. The answers are forces along the ground; zero for standing still.
namespace AfterMoves {

/// Towards the other side's half, past whoever stands in the way. `force` is that of the pass. Draws once, unless it never moves on.
engine::Vector3 CalcVelocityAfterPass(MatchState& state, CharacterNo no, const engine::Vector3& force);
/// Foresees it, without a look at who stands there.
engine::Vector3 CalcVelocityAfterPassFromAngle(const MatchState& state, const engine::Vector3& force, float angle);
/// A keeper goes back to its place. `fullForce` is that of the longest pull of its arrow.
engine::Vector3 CalcVelocityAfterThrow(const MatchState& state, CharacterNo no, float fullForce);

}  // namespace AfterMoves

}  // namespace Orvane
