#include "match/core/ArrowForces.h"

#include "framework/Interpolation.h"
#include "framework/Mathf.h"
#include "match/core/Reaches.h"

namespace Orvane {

using Define::ParamType;
using engine::Vector3;

ArrowForces::PullLimits ArrowForces::GetShotLimits(const MatchState& state, CharacterNo no) {
  const CharacterState& character = state.character(no);
  const float min = Reaches::GetArrowPullRangeMin(state, character);
  if (character.param.GP() == 0) return {min, Reaches::GetArrowPullRangeGPZero(state, character)};
  const bool keeper = character.fieldPosition == Define::FieldPosition::GK;
  return {min, Reaches::GetArrowPullRange(character) * (keeper ? state.defines->ToHundredth(ParamType::ArrowDistanceGKRate) : 1)};
}

Vector3 ArrowForces::CalcForce(const DefineParams& defines, const PullLimits& limits, float distance, float angle) {
  const float range = limits.max - limits.min;
  const float force =
      (range == 0 ? limits.min : Interpolation::CalcAdd(limits.min, limits.max, (distance - limits.min) / range)) *
      defines.ToHundredth(ParamType::ArrowPullForceRate);
  return {force * Mathf::Sin(angle), 0, force * Mathf::Cos(angle)};
}

Vector3 ArrowForces::CalcPassForceMax(const MatchState& state, CharacterNo no, float angle) {
  const PullLimits limits{state.defines->ToHundredth(ParamType::ArrowPassDistanceMin),
                          static_cast<float>(state.character(no).distancePass) / 1000.0f};
  return CalcForce(*state.defines, limits, state.defines->ToHundredth(ParamType::ArrowDistanceMax), angle);
}

}  // namespace Orvane
