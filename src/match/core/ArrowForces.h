#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

/// What a pull of an arrow gives to whoever it moves. Angles are degrees: 0 along +z, 90 along +x.
namespace ArrowForces {

using engine::Vector3;

/// Between them the force grows with the square of the pull.
struct PullLimits {
  float min = 0, max = 0;
};

/// How far that character can pull the shot arrow now.
PullLimits GetShotLimits(const MatchState& state, CharacterNo no);
Vector3 CalcForce(const DefineParams& defines, const PullLimits& limits, float distance, float angle);
/// The force of the longest pull of the pass arrow. The passer moves on by a part of it.
Vector3 CalcPassForceMax(const MatchState& state, CharacterNo no, float angle);

}  // namespace ArrowForces

}  // namespace Orvane
