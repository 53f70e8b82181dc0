/*
 * Works out the push that a character gets once it has passed or thrown the ball. A passer tries
 * directions around the way ahead and takes the first that no other character bars, while a keeper
 * heads for its first position. Both answers are a direction on the ground times a strength,
 * scaled by a rate from the defines.
 */
#include "match/core/AfterMoves.h"

#include "framework/Mathf.h"
#include "match/core/Ground.h"
#include "match/core/Physics.h"
#include "match/core/PitchAreas.h"
#include "match/core/Reaches.h"
#include "match/core/Turns.h"

#include <limits>

namespace Orvane {

using Define::ParamType;
using engine::Vector3;

Vector3 AfterMoves::CalcVelocityAfterPass(MatchState& state, CharacterNo no, const Vector3& force) {
  const CharacterState& character = state.character(no);
  if (!character.movedAfterPass) return {};
  const float ahead = Areas::GetForwardAngle(state.turn, character.team);
  // Straight on, then further and further to both sides; chance says which side comes first.
  const bool odd = (state.random.NextInt(std::numeric_limits<int32_t>::max(), 0) & 1) != 0;
  const float side = odd ? 1 : -1;
  // An odd draw tries 0, 30, -30, 60, -60 degrees, an even one 0, -30, 30, -60, 60.
  for (const float turn : {0.0f, 30 * side, -30 * side, 60 * side, -60 * side}) {
    const float angle = Mathf::AdjustAngle(ahead + turn);
    const Vector3& position = state.BodyOf(no)->position;
    const Vector3 way = Ground::Way(angle, Ground::FromThousandths(character.distanceAfterPass));
    const BodyNo hit =
        Physics::GetFirstHitRigidBody(state.physics, state.object(no).body, {position.x + way.x, 0, position.z + way.z});
    // Only a character bars the way; any other body hit first is ignored. With all five ways
    // barred, the passer stays.
    if (hit != NO_BODY && IsCharacterNo(state.physics[hit].owner)) continue;
    return CalcVelocityAfterPassFromAngle(state, force * Reaches::GetMoveDistanceCorrection(character), angle);
  }
  return {};
}

// Only the length of `force` counts; its direction is replaced by `angle`.
Vector3 AfterMoves::CalcVelocityAfterPassFromAngle(const MatchState& state, const Vector3& force, float angle) {
  return Ground::Way(angle, Ground::Distance({}, force)) * state.defines->ToHundredth(ParamType::PassAfterMoveRate);
}

Vector3 AfterMoves::CalcVelocityAfterThrow(const MatchState& state, CharacterNo no, float fullForce) {
  const CharacterState& character = state.character(no);
  const Vector3& first = character.positionFirst;
  if (Mathf::IsInRangeByCircle(state.BodyOf(no)->position, character.radius, first, character.radius)) return {};
  return Ground::Way(Ground::Angle(state.object(no).position, first), fullForce) *
         state.defines->ToHundredth(ParamType::GKMoveRateAfterThrow);
}

}  // namespace Orvane
