/*
 * Turns the length and angle of an arrow pull into a force along the ground. Limits come first,
 * from the character's reach for a shot or its pass distance for a pass; CalcForce then places the
 * pull between them and applies one common rate.
 */
#include "match/core/ArrowForces.h"

#include "framework/Interpolation.h"
#include "match/core/Ground.h"
#include "match/core/Reaches.h"

namespace Orvane {

using Define::ParamType;
using engine::Vector3;

ArrowForces::PullLimits ArrowForces::GetShotLimits(const MatchState& state, CharacterNo no) {
  const CharacterState& character = state.character(no);
  const float min = Reaches::GetArrowPullRangeMin(state, character);
  // Without GP a separate range applies, and the keeper rate is left out.
  if (character.param.GP() == 0) return {min, Reaches::GetArrowPullRangeGPZero(state, character)};
  return {min, Reaches::GetArrowPullRange(character) *
                   (IsKeeper(character) ? state.defines->ToHundredth(ParamType::ArrowDistanceGKRate) : 1)};
}

Vector3 ArrowForces::CalcForce(const DefineParams& defines, const PullLimits& limits, float distance, float angle) {
  const float range = limits.max - limits.min;
  // Equal limits would divide by zero, so they give the minimum. With limits 2 and 10, a pull of 6
  // enters as (6 - 2) / 8 = 0.5.
  const float force =
      (range == 0 ? limits.min : Interpolation::CalcAdd(limits.min, limits.max, (distance - limits.min) / range)) *
      defines.ToHundredth(ParamType::ArrowPullForceRate);
  return Ground::Way(angle, force);
}

Vector3 ArrowForces::CalcPassForceMax(const MatchState& state, CharacterNo no, float angle) {
  const PullLimits limits{state.defines->ToHundredth(ParamType::ArrowPassDistanceMin),
                          Ground::FromThousandths(state.character(no).distancePass)};
  return CalcForce(*state.defines, limits, state.defines->ToHundredth(ParamType::ArrowDistanceMax), angle);
}

}  // namespace Orvane
