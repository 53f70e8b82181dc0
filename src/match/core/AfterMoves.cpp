#include "match/core/AfterMoves.h"

#include "framework/Mathf.h"
#include "match/core/Physics.h"
#include "match/core/PitchAreas.h"
#include "match/core/Reaches.h"
#include "match/core/Turns.h"

#include <limits>

namespace Orvane {

using Define::ParamType;
using engine::Vector3;

namespace {

Vector3 Towards(float angle, float length) { return {length * Mathf::Sin(angle), 0, length * Mathf::Cos(angle)}; }

}  // namespace

Vector3 AfterMoves::CalcVelocityAfterPass(MatchState& state, CharacterNo no, const Vector3& force) {
  const CharacterState& character = state.character(no);
  if (!character.movedAfterPass) return {};
  const float ahead = Areas::GetGoal(state.turn, Turns::Opponent(character.team)) == FieldGoal::Bottom ? 180 : 0;
  // Straight on, then further and further to both sides; chance says which side comes first.
  const bool odd = (state.random.NextInt(std::numeric_limits<int32_t>::max(), 0) & 1) != 0;
  const float side = odd ? 1 : -1;
  for (const float turn : {0.0f, 30 * side, -30 * side, 60 * side, -60 * side}) {
    const float angle = Mathf::AdjustAngle(ahead + turn);
    const Vector3& position = state.BodyOf(no)->position;
    const Vector3 way = Towards(angle, static_cast<float>(character.distanceAfterPass) / 1000.0f);
    const BodyNo hit =
        Physics::GetFirstHitRigidBody(state.physics, state.object(no).body, {position.x + way.x, 0, position.z + way.z});
    if (hit != NO_BODY && IsCharacterNo(state.physics[hit].owner)) continue;
    return CalcVelocityAfterPassFromAngle(state, force * Reaches::GetMoveDistanceCorrection(character), angle);
  }
  return {};
}

Vector3 AfterMoves::CalcVelocityAfterPassFromAngle(const MatchState& state, const Vector3& force, float angle) {
  return Towards(angle, Mathf::CalcDistance(0, 0, force.x, force.z)) * state.defines->ToHundredth(ParamType::PassAfterMoveRate);
}

Vector3 AfterMoves::CalcVelocityAfterThrow(const MatchState& state, CharacterNo no, float fullForce) {
  const CharacterState& character = state.character(no);
  const Vector3& first = character.positionFirst;
  if (Mathf::IsInRangeByCircle(state.BodyOf(no)->position, character.radius, first, character.radius)) return {};
  const Vector3& position = state.object(no).position;
  return Towards(Mathf::CalcAngle(position.z, position.x, first.z, first.x), fullForce) *
         state.defines->ToHundredth(ParamType::GKMoveRateAfterThrow);
}

}  // namespace Orvane
