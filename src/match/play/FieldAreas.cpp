/*
 * Answers where something lies on the pitch of the running match. The questions mostly pass
 * Match() or its pitch on to Areas, so they are only as good as the rects and positions that the
 * build has written there. Questions about a team first need its side, which depends on the
 * current turn. Screen touches become points on the ground by a ray from the object camera and can
 * then be tested like other positions.
 */
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Model.h"
#include "match/play/Ball.h"
#include "match/play/Field.h"
#include "match/play/Match.h"

namespace Orvane {

using engine::Vector2;
using engine::Vector3;

Field::Goal Field::GetGoal(GameTeam team) const { return Areas::GetGoal(Match().turn, team); }
bool Field::IsInRange(const Vector3& position) const { return Areas::IsInRange(Match().pitch, position); }
bool Field::IsInTouchLimitRange(const Vector3& position) const {
  // Dividing x by 0.8 makes the range narrower by a fifth while z keeps its full length. With a
  // half width of 20, x = 16 lands just on the edge and x = 17 becomes 21.25, which is outside.
  return Areas::IsInRange(Match().pitch, {position.x / 0.8f, position.y, position.z});
}
bool Field::IsInPenaltyArea(const Vector3& position, PenaltyArea area) const {
  return Areas::IsInPenaltyArea(Match().pitch, position, area);
}
bool Field::IsInPenaltyArea(const Ball& ball, PenaltyArea area) const {
  // Tests the ball as a circle around its body, so its radius counts and not just its centre.
  return IsInPenaltyAreaByCircle(ball.GetBodyPosition(), ball.GetRadius(), area);
}
bool Field::IsInPenaltyAreaByCircle(const Vector3& position, float radius, PenaltyArea area) const {
  return Areas::IsInPenaltyAreaByCircle(Match().pitch, position, radius, area);
}
bool Field::IsInGoalArea(const Vector3& position, GoalArea area) const {
  return Areas::IsInGoalArea(Match().pitch, position, area);
}
bool Field::IsInCoat(const Vector3& position, GameTeam team) const { return Areas::IsInCoat(Match(), position, team); }
Vector3 Field::GetCoatCenterPosition(GameTeam team) const {
  // The centres are stored top first, and the number of the coat serves as the index.
  return Match().pitch.coatCenters[static_cast<size_t>(+GetCoat(team))];
}

bool Field::IsInGoal(const Vector3& position, bool checkCollision) const {
  return Areas::IsInGoal(Match(), position, checkCollision);
}
bool Field::IsGoal(const Vector3& position, GameTeam team) const { return Areas::IsGoal(Match(), position, team); }
bool Field::IsGameGoalCheck(const Vector3& position, GameTeam playingTeam) const {
  // Being in a goal is not enough, it must be the one on the attacked half: z from 0 upwards if
  // the offence is on top, otherwise z down to 0.
  return IsInGoal(position, false) &&
         (Areas::IsOffenceOnTop(Match().turn, playingTeam) ? position.z >= 0 : position.z <= 0);
}
Vector3 Field::CalcPositionOfGoal(GameTeam team) const { return Areas::CalcPositionOfGoal(Match(), team); }
float Field::CalcDistanceToGoal(GameTeam team, const Vector3& position) const {
  return Areas::CalcDistanceToGoal(Match(), team, position);
}
float Field::CalcAngleToGoal(GameTeam team, const Vector3& position) const {
  return Areas::CalcAngleToGoal(Match(), team, position);
}
// Reads the node of the model at the time of the call. The goalPositions in the pitch are copies
// taken during the build and do not follow a later SetPosition.
Vector3 Field::GetGoalPositionOfBottom() const { return f_fieldModel->GetPosition("null_b_goal"); }
Vector3 Field::GetGoalPositionOfTop() const { return f_fieldModel->GetPosition("null_t_goal"); }
bool Field::IsHitGoalLine(const Vector3& start, const Vector3& end, GoalArea area) const {
  return Areas::IsHitGoalLine(Match().pitch, start, end, area);
}

Vector3 Field::TouchPointToGroundTouchPosition(const Vector2& touchPoint) const {
  const Camera* camera = Work().cameras[Define::CAMERA_OBJECT];
  if (camera == nullptr) return {};
  const engine::Ray ray = camera->ScreenPositionToRay({touchPoint.x, touchPoint.y, 0});
  // The shift makes a mask with a single bit, so figures and goals on other layers cannot catch
  // the touch.
  return engine::physics::Raycast(ray, 1u << Define::RENDER_LAYER_GROUND).point;
}
bool Field::IsPutBall(const Vector3& worldPosition) const {
  const float radius = Match().ball.radius;
  // Moves each coordinate away from the middle by the radius, so that the whole ball has to fit.
  // With a half width of 20 and a radius of 0.5, x = 19.6 becomes 20.1 and is refused, and -19.6
  // likewise. Height is ignored.
  const auto outermost = [radius](float value) { return value > 0 ? value + radius : value - radius; };
  return IsInRange({outermost(worldPosition.x), 0, outermost(worldPosition.z)});
}
Vector3 Field::ToWorldPosition2D(const Vector3& worldPosition3D) const {
  const Camera *camera = Work().cameras[Define::CAMERA_OBJECT], *screen = Work().cameras[Define::CAMERA_UI];
  if (camera == nullptr || screen == nullptr) return {};
  // The viewport links the two cameras: a point seen at some share of the object camera's picture
  // is placed at the same share of the UI camera's picture.
  return screen->ViewportToWorldPosition(camera->WorldToViewportPosition(worldPosition3D));
}

}  // namespace Orvane
