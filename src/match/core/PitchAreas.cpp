/*
 * Answers where a point, a circle or a moving body lies on the pitch, and which end a side
 * defends. The plane is x and z, with rectangles given by centre and full size. GetGoal turns the
 * half and the team into an end, and the penalty area, forward angle, own half and goal position
 * follow from it. SetBallInGoal is the one function here that changes state: it sets the barrier
 * flag that IsInGoal, and through it IsGoal, later reads.
 */
#include "match/core/PitchAreas.h"

#include "framework/Mathf.h"
#include "match/core/Ground.h"
#include "match/core/Turns.h"

#include <cmath>

namespace Orvane {

using engine::Vector3;

namespace {

// A negative area means either rectangle will do. Other values are used directly as an index, so
// they must be 0 or 1.
template <class Test>
bool InAny(const std::array<PitchRect, 2>& rects, int32_t area, Test test) {
  return area < 0 ? test(rects[0]) || test(rects[1]) : test(rects[static_cast<size_t>(area)]);
}

/// Straight ahead within the mouth, else its middle.
Vector3 AimPoint(const MatchState& state, GameTeam team, const Vector3& position) {
  // Despite its name the value works as half the mouth, since x is compared with both its plus and
  // its minus. With 4, a position at x = 3 aims at x = 3, and one at x = 4 aims at 0.
  const float width = state.pitch.goalWidth;
  return {position.x > -width && position.x < width ? position.x : 0, 0, Areas::CalcPositionOfGoal(state, team).z};
}

}  // namespace

// The edges belong to the rectangle: with a centre of 0 and a width of 10, x = 5 is still inside.
bool Areas::IsInRect(float x, float z, const PitchRect& rect) {
  return x >= rect.x - rect.width / 2 && x <= rect.x + rect.width / 2 && z >= rect.z - rect.height / 2 &&
         z <= rect.z + rect.height / 2;
}

// True when the circle overlaps the rectangle. Two bands widened by the radius cover the sides,
// and a distance test against the four corners covers the rounded rest. Comparisons are strict, so
// a circle that merely touches from outside does not count.
bool Areas::IsInRect(float x, float z, float radius, const PitchRect& rect) {
  const float left = rect.x - rect.width / 2, right = rect.x + rect.width / 2;
  const float bottom = rect.z - rect.height / 2, top = rect.z + rect.height / 2;
  const auto isNear = [&](float cornerX, float cornerZ) {
    return (x - cornerX) * (x - cornerX) + (z - cornerZ) * (z - cornerZ) < radius * radius;
  };
  return (left < x && x < right && bottom - radius < z && z < top + radius) ||
         (left - radius < x && x < right + radius && bottom < z && z < top) || isNear(left, bottom) || isNear(left, top) ||
         isNear(right, bottom) || isNear(right, top);
}

bool Areas::IsInRange(const Pitch& pitch, const Vector3& position) { return IsInRect(position.x, position.z, pitch.rect); }
bool Areas::IsInRangeByCircle(const Pitch& pitch, const Vector3& position, float radius) {
  return IsInRect(position.x, position.z, radius, pitch.rect);
}

FieldGoal Areas::GetGoal(const TurnState& turn, GameTeam team) {
  // Left defends the bottom in the first half and the top in any other; the other side gets the
  // opposite end. Any team but Left is treated like Right, `None` included.
  return (turn.half == GameHalf::First) == (team == GameTeam::Left) ? FieldGoal::Bottom : FieldGoal::Top;
}
FieldPenaltyArea Areas::GetPenaltyArea(const TurnState& turn, GameTeam team) {
  // The number is carried over as it is, so both enums must number their ends alike. The team form
  // of IsInCoat relies on the same for FieldCoat.
  return static_cast<FieldPenaltyArea>(+GetGoal(turn, team));
}
bool Areas::IsOffenceOnTop(const TurnState& turn, GameTeam team) { return GetGoal(turn, team) == FieldGoal::Bottom; }
float Areas::GetForwardAngle(const TurnState& turn, GameTeam team) { return IsOffenceOnTop(turn, team) ? 0 : 180; }

// The halfway line, z = 0, belongs to the top half, so no position is in both halves.
bool Areas::IsInCoat(const Vector3& position, FieldCoat coat) {
  return (coat == FieldCoat::Top && position.z >= 0) || (coat == FieldCoat::Bottom && position.z < 0);
}
bool Areas::IsInCoat(const MatchState& state, const Vector3& position, GameTeam team) {
  return IsInCoat(position, static_cast<FieldCoat>(+GetGoal(state.turn, team)));
}

bool Areas::IsInPenaltyArea(const Pitch& pitch, const Vector3& position, FieldPenaltyArea area) {
  return InAny(pitch.penaltyAreas, +area, [&](const PitchRect& rect) { return IsInRect(position.x, position.z, rect); });
}
bool Areas::IsInPenaltyAreaByCircle(const Pitch& pitch, const Vector3& position, float radius, FieldPenaltyArea area) {
  return InAny(pitch.penaltyAreas, +area, [&](const PitchRect& rect) { return IsInRect(position.x, position.z, radius, rect); });
}
bool Areas::IsInGoalArea(const Pitch& pitch, const Vector3& position, FieldGoalArea area) {
  return InAny(pitch.goalAreas, +area, [&](const PitchRect& rect) { return IsInRect(position.x, position.z, rect); });
}
bool Areas::IsInGoalAreaByCircle(const Pitch& pitch, const Vector3& position, float radius, FieldGoalArea area) {
  return InAny(pitch.goalAreas, +area, [&](const PitchRect& rect) { return IsInRect(position.x, position.z, radius, rect); });
}

// Beyond the end line and strictly between the posts. A position on the line is not in yet, and
// there is no limit on depth. When the barrier is checked, a goal without one never counts.
bool Areas::IsInGoal(const MatchState& state, const Vector3& position, bool checkCollision) {
  const Pitch& pitch = state.pitch;
  if (position.x >= pitch.goalWidth || position.x <= -pitch.goalWidth) return false;
  const BodyNo barrier = pitch.goals[position.z < 0 ? 1 : 0];
  if (checkCollision && (barrier < 0 || !state.physics[barrier].IsNotAffectGroup(BodyGroups::BALL))) return false;
  return std::fabs(position.z) > pitch.rect.height / 2;
}

bool Areas::IsGoal(const MatchState& state, const Vector3& position, GameTeam team) {
  if (!IsInGoal(state, position, true)) return false;
  // A goal below counts for Right in the first half because Left defends the bottom then. This
  // repeats the rule in GetGoal, so the two must change together.
  const bool forRight = state.turn.half == GameHalf::First ? position.z < 0 : position.z > 0;
  return team == GameTeam::None || team == (forRight ? GameTeam::Right : GameTeam::Left);
}

void Areas::SetBallInGoal(MatchState& state, FieldGoal goal, bool enabled) {
  for (const FieldGoal side : {FieldGoal::Top, FieldGoal::Bottom}) {
    const BodyNo barrier = state.pitch.goals[static_cast<size_t>(+side)];
    // `All` handles both ends. A goal without a barrier body is skipped, so it cannot index the
    // bodies.
    if ((goal != FieldGoal::All && goal != side) || barrier == NO_BODY) continue;
    RigidBody& body = state.physics[barrier];
    enabled ? body.SetNotAffectGroup(BodyGroups::BALL) : body.ResetNotAffectGroup(BodyGroups::BALL);
  }
}

Vector3 Areas::CalcPositionOfGoal(const MatchState& state, GameTeam team) {
  // The point lies behind the end line by a tenth of half the pitch: a height of 100 gives 55, not
  // 50. Distances and angles to the goal are measured to it.
  const float z = 1.1f * state.pitch.rect.height / 2;
  return {0, 0, GetGoal(state.turn, team) == FieldGoal::Bottom ? -z : z};
}
float Areas::CalcDistanceToGoal(const MatchState& state, GameTeam team, const Vector3& position) {
  const Vector3 goal = AimPoint(state, team, position);
  return Ground::Distance(position, goal);
}
float Areas::CalcAngleToGoal(const MatchState& state, GameTeam team, const Vector3& position) {
  const Vector3 goal = AimPoint(state, team, position);
  return Ground::Angle(position, goal);
}

bool Areas::IsHitGoalLine(const Pitch& pitch, const Vector3& start, const Vector3& end, FieldGoalArea area) {
  for (int32_t i = 0; i < 2; ++i) {
    if (+area >= 0 && +area != i) continue;
    const PitchRect& rect = pitch.goalAreas[static_cast<size_t>(i)];
    // Takes the edge of the goal area away from the middle of the pitch: the upper one for index
    // 0, the lower one for index 1. The line is shortened by 0.7 at both ends, so a width of 10
    // reaches 4.3 to either side.
    const float half = (rect.width - 1.4f) / 2, z = i == 0 ? rect.z + rect.height / 2 : rect.z - rect.height / 2;
    // Heights are flattened to 0 first. A zero vector is read as no crossing.
    if (Mathf::CalcIntersectionLineAndLine({start.x, 0, start.z}, {end.x, 0, end.z}, {rect.x - half, 0, z},
                                           {rect.x + half, 0, z}) != Vector3()) {
      return true;
    }
  }
  return false;
}

bool Areas::IsRunningAtGoal(const Pitch& pitch, const RigidBody& body) {
  constexpr float SIGHT = 30;
  // Only the direction of the velocity matters. A slow body looks as far ahead as a fast one.
  return IsHitGoalLine(pitch, body.position, body.position + body.velocity.Normalized() * SIGHT, FieldGoalArea::All);
}

}  // namespace Orvane
