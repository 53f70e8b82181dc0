#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

/// Lines, areas, halves and goals. Heights do not matter. Forms with a side mean what that side defends in this half.
namespace Areas {

using engine::Vector3;

bool IsInRect(float x, float z, const PitchRect& rect);
bool IsInRect(float x, float z, float radius, const PitchRect& rect);
bool IsInRange(const Pitch& pitch, const Vector3& position);
bool IsInRangeByCircle(const Pitch& pitch, const Vector3& position, float radius);

/// Top or bottom.
FieldGoal GetGoal(const TurnState& turn, GameTeam team);
/// The one in front of it.
FieldPenaltyArea GetPenaltyArea(const TurnState& turn, GameTeam team);
bool IsOffenceOnTop(const TurnState& turn, GameTeam team);
/// Where the side plays to: 0 for the top, 180 for the bottom.
float GetForwardAngle(const TurnState& turn, GameTeam team);
bool IsInCoat(const Vector3& position, FieldCoat coat);
bool IsInCoat(const MatchState& state, const Vector3& position, GameTeam team);
bool IsInPenaltyArea(const Pitch& pitch, const Vector3& position, FieldPenaltyArea area);
bool IsInPenaltyAreaByCircle(const Pitch& pitch, const Vector3& position, float radius, FieldPenaltyArea area);
bool IsInGoalArea(const Pitch& pitch, const Vector3& position, FieldGoalArea area);
bool IsInGoalAreaByCircle(const Pitch& pitch, const Vector3& position, float radius, FieldGoalArea area);

/// With `checkCollision`, only where the barrier lets the ball in.
bool IsInGoal(const MatchState& state, const Vector3& position, bool checkCollision);
/// A goal for that side; any goal for `None`.
bool IsGoal(const MatchState& state, const Vector3& position, GameTeam team);
/// Opens a goal to the ball, or closes it.
void SetBallInGoal(MatchState& state, FieldGoal goal, bool enabled);
Vector3 CalcPositionOfGoal(const MatchState& state, GameTeam team);
float CalcDistanceToGoal(const MatchState& state, GameTeam team, const Vector3& position);
float CalcAngleToGoal(const MatchState& state, GameTeam team, const Vector3& position);
bool IsHitGoalLine(const Pitch& pitch, const Vector3& start, const Vector3& end, FieldGoalArea area);
/// Straight and near enough for a dribbler to shoot.
bool IsRunningAtGoal(const Pitch& pitch, const RigidBody& body);

}  // namespace Areas

}  // namespace Orvane
