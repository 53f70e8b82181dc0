/*
 * Keeps a 3D camera aimed at a look point on the board and works out its place from that point,
 * the tilt and the distance. A tick reads the fingers first, if control is enabled, then applies
 * the timed moves, then the glide, so a running move overrides a finger's pull. Position changes
 * end in one setter, which by default holds the look point to limits read from the model's
 * markers.
 */
#include "screens/map/Board.h"

#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "ui/Menu.h"

namespace Orvane {

using PositionType = TouchPanel::PositionType;

namespace {
constexpr float FORCE_SCROLL_BOARD = 0.03f, FORCE_PINCH = -0.1f;
constexpr float ADD_POSITION_INIT_DECREASE_VALUE = 0.04f, ADD_POSITION_DECREASE_VALUE = 0.8f, ADD_POSITION_STOP_VALUE = 0.1f;
constexpr float FIELD_VIEW_CAMERA = 100, NEAR_CLIP_CAMREA = 0.1f, FAR_CLIP_CAMERA = 400;
}  // namespace

Board::Board() : f_camera(Work().cameras[Define::CAMERA_OBJECT]) {}

void Board::OnAwake() {
  Task::OnAwake();
  SetName("Board");
  f_camera->SetProjectionMode(Camera::ProjectionMode::Perspective);
  f_camera->SetFieldOfView(FIELD_VIEW_CAMERA);
  f_camera->SetNearClipPlane(NEAR_CLIP_CAMREA);
  f_camera->SetFarClipPlane(FAR_CLIP_CAMERA);
  SetRotationCamera({});
  PlaceCamera();
}

void Board::SetData(std::string_view fileName) {
  f_model = graphic()->AddModel(this);
  f_model->SetData(fileName);
  // Marker 3 is the lower left corner and gives both the bottom z and the left x; marker 0 gives
  // the top z, marker 2 the right x.
  const auto marker = [&](int32_t i) { return f_model->GetPositionByAbsolute("gameobject_" + engine::ToText(i)); };
  f_rimitPositionTop = marker(0).z;
  f_rimitPositionBottom = marker(3).z;
  f_rimitPositionLeft = marker(3).x;
  f_rimitPositionRight = marker(2).x;
}

Board::Vector3 Board::ClampPosition(const Vector3& position) const {
  // Without a model the limits are still all -1 and would pin the look point to one spot.
  if (f_model == nullptr) return position;
  return {Mathf::Clamp(position.x, f_rimitPositionLeft, f_rimitPositionRight), position.y,
          Mathf::Clamp(position.z, f_rimitPositionBottom, f_rimitPositionTop)};
}

// Camera

engine::Vector3 Board::CameraPlace(float distance) const {
  // The camera stands on an arc around the look point: a tilt of 90 puts it straight above, a tilt
  // of 0 level with the point, towards -z.
  const float tilt = f_cameraRotation.x;
  return f_cameraPosition + Vector3{0, Mathf::Sin(tilt) * distance, -Mathf::Cos(tilt) * distance};
}
void Board::PlaceCamera() { f_camera->SetPosition(CameraPlace(f_distance)); }

void Board::SetPositionCamera(const Vector3& position) {
  SetPositionCameraForce(f_enabledClamp ? ClampPosition(position) : position);
}
void Board::SetPositionCameraForce(const Vector3& position) {
  f_cameraPosition = position;
  PlaceCamera();
}
void Board::MovePositionCamera(const Vector3& position, int32_t time, Mode mode, bool enabledClamp) {
  f_positionMove.Start(f_cameraPosition, position, time, mode);
  // Clamping turned off here stays off for other calls of SetPositionCamera too, until the move
  // ends or is cancelled.
  f_enabledClamp = enabledClamp;
}
void Board::CancelMovePositionCamera() {
  f_positionMove = {};
  f_enabledClamp = true;
}

// Turns the camera where it stands. Its place follows the new tilt with the next change of
// position or distance, so set the rotation before those.
void Board::SetRotationCamera(const Vector3& rotation) {
  f_cameraRotation = rotation;
  f_camera->SetRotation(rotation);
}
void Board::SetDistanceCamera(float distance) {
  f_distance = distance;
  PlaceCamera();
}

/// True in the tick in which the move is over.
template <class T, class F>
bool Board::Advance(TimedMove<T>& move, F apply) {
  if (!move.IsRunning()) return false;
  // With a time of 10, the values for 0 to 10 go out in eleven ticks; the twelfth clears the move
  // and returns true.
  if (move.passed <= move.time) return apply(move.Next()), false;
  move = {};
  return true;
}

void Board::OnUpdate() {
  Task::OnUpdate();
  if (f_controlEnabled) UpdateTouchStasus();
  if (Advance(f_positionMove, [this](const Vector3& position) { SetPositionCamera(position); })) f_enabledClamp = true;
  Advance(f_rotationMove, [this](const Vector3& rotation) { SetRotationCamera(rotation); });
  Advance(f_distanceMove, [this](float distance) { SetDistanceCamera(distance); });
  if (f_scrolling && !f_pinching) Glide();
}

// Fingers

void Board::UpdateTouchStasus() {
  // A window that lies over the board has all fingers.
  if (input()->IsPinching() && !Menu::ExistsMenuOnTop(Menu::MenuType::FrontSubScreen)) {
    // The distance at the pinch's first tick stays the base. From 35, a pinch distance of 100
    // gives 25, and 200 gives 15, which the default limits hold to 20.
    if (!std::exchange(f_pinching, true)) f_pinchStartDistance = f_distance;
    return SetDistanceCamera(
        Mathf::Clamp(f_pinchStartDistance + input()->GetPinchDistance() * FORCE_PINCH, f_maxCameraDistance, f_minCameraDistance));
  }
  const TouchPanel& panel = *input()->touchPanel();
  // The finger that is left over begins anew: it has moved during the pinch.
  if (std::exchange(f_pinching, false)) {
    f_touchPosition = panel.GetTouchPosition(PositionType::View);
    f_moved = {};
  }
  switch (panel.GetTouchStatus()) {
    case TouchPanel::TouchStatus::Began: return OnTouchBegan();
    case TouchPanel::TouchStatus::Moved: return OnTouchMoved();
    case TouchPanel::TouchStatus::Ended:
      if (!f_spriteTouched) OnTouchEnded();
      return;
    // A resting finger clears its last step, so lifting it afterwards gives no glide.
    default: f_moved = {};
  }
}

void Board::OnTouchBegan() {
  const TouchPanel& panel = *input()->touchPanel();
  const Vector3 point = panel.GetTouchPosition(PositionType::Screen);
  f_spriteTouched = graphic()->IsHitMenuSprite({point.x, point.y});
  f_touchPosition = panel.GetTouchPosition(PositionType::View);
  f_moved = {};
  f_scrolling = false;
}

void Board::OnTouchMoved() {
  if (f_spriteTouched) return;
  const TouchPanel& panel = *input()->touchPanel();
  const Vector3 point = panel.GetTouchPosition(PositionType::View);
  const Vector3 moved = point - std::exchange(f_touchPosition, point);
  // On a slow phone several ticks see the same picture. A finger that only presses harder rests.
  if (moved != Vector3() || panel.GetLastTouchPosition(PositionType::View) == point) f_moved = moved;
  // At the default distance the pace is 0.06, at twice that distance 0.09. The camera goes against
  // the finger, so the board goes with it.
  const float pace = FORCE_SCROLL_BOARD * (1 + f_distance / f_defaultCameraDistance);
  SetPositionCamera(f_cameraPosition - Vector3{moved.x, 0, moved.y} * pace);
}

void Board::OnTouchEnded() {
  // The end of a quick flick only says "up".
  const Vector3 rest = input()->touchPanel()->GetTouchPosition(PositionType::View) - f_touchPosition,
                moved = rest == Vector3() ? f_moved : rest;
  f_addPosition = Vector3{moved.x, 0, moved.y} * ADD_POSITION_INIT_DECREASE_VALUE;
  f_scrolling = true;
}

// A last step of 10 along one axis starts the glide at 0.4 a tick. It loses a fifth each time, and
// after seven ticks it is below 0.1 and ends.
void Board::Glide() {
  SetPositionCamera(f_cameraPosition - f_addPosition);
  f_addPosition = f_addPosition * ADD_POSITION_DECREASE_VALUE;
  f_scrolling = std::abs(f_addPosition.x) >= ADD_POSITION_STOP_VALUE || std::abs(f_addPosition.z) >= ADD_POSITION_STOP_VALUE;
}

}  // namespace Orvane
