/*
 * Runs the camera of a match through its views by setting or moving the values of a FocusCamera
 * that it adds as a task. A call such as ToTop picks the view, writes the values and sets a phase;
 * OnUpdate then carries on what that phase needs, such as following an object, turning round or
 * waiting for a move to end. The fixed views take their numbers from VIEWS, and their side and
 * angle from Playing. The tracking and the close views share f_focusPosition, and the side views
 * work out angle and distance from it, so it has to be stored before those are asked.
 */
#include "match/show/GameCamera.h"

#include "engine/Drawing.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/SystemConfig.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "match/core/Ground.h"
#include "match/play/Ball.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/play/ZqRigidBody.h"
#include "player/LocalSaveData.h"

#include <cmath>

namespace Orvane {

using engine::Vector3;
using ViewPointType = GameCamera::ViewPointType;

namespace {

constexpr float ORTHOGRAPHIC_FOV = 42.9075927734375f, ORTHOGRAPHIC_FOV_MIN = 43.85f;
constexpr float TRACKING_LOOK_MOVE_SPEED = 0.1f, TRACKING_FOV_SPEED = 2, TRACKING_FOV_MIN = 30, TRACKING_FOV_MAX = 40;
constexpr float FOCUS_SHOOT_TARGET_HEIGHT = 1.44f, SHOOT_HEIGHT_MAX = 100;
constexpr int32_t DEMO_TIME = 180, ROTATION_TIME = 10;

/// One for each of the views in their order. Distances are negative: the camera stands on its own side's end.
struct View {
  // A fieldOfView of 0 stands for the one that OnAwake works out from the screen. focusZ is for a
  // view that isn't turned; GetFocusPosition flips its sign for the other side.
  float distance, height, fieldOfView, focusZ;
};
/// From the top all of the pitch and the far goal lie between the score board and the bar: nobody stands where a finger cannot
/// reach, and whoever shoots sees where to.
constexpr std::array<View, 8> VIEWS{{{-0.01f, 148, 0, -2.8f}, {-70, 129, 0, -10}, {-522, 218, 0, -522}, {-90, 70, 0, 0},
                                     {-64.5f, 54, 0, 0}, {0, 20, 60, 0}, {0, 20, 50, 0}, {0, 0, 0, 0}}};
const View& Of(ViewPointType viewPointType) { return VIEWS[static_cast<size_t>(+viewPointType)]; }

struct Shot {
  Vector3 focusPosition;
  float distance, angle, height;
};
// Indexed by the number of the DemoType. The last shot looks at (-40, 8.2, -20) with a distance of
// -83, an angle of -77.8 and a height of 7.3.
constexpr std::array<Shot, 4> DEMO_SHOTS{
    {{{0, 0, 0}, 89, 0, 52}, {{0, 4.5f, 0}, 35, 0, 18}, {{-15, 2, 0}, -70, 13, 13}, {{-40, 8.2f, -20}, -83, -77.8f, 7.3f}}};

float Lerp(float a, float b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }
Vector3 Lerp(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }

/// Where the camera of the two side views stands, as seen from the focus.
Vector3 SidePoint(ViewPointType viewPointType, const Vector3& focus) {
  const float side = Playing().isViewTurned() ? -1.0f : 1.0f;
  if (viewPointType == ViewPointType::FocusHorizontal) return {40 * side, 0, 0};
  return {50 * side, 0, focus.z >= 0 ? 19.0f : -19.0f};
}

}  // namespace

void GameCamera::OnAwake() {
  SetName("GameCamera");
  const auto& screen = engine::Drawing::Current().screen();
  const float ratio = static_cast<float>(screen->height()) / static_cast<float>(screen->width());
  // Taller screens get a wider angle. A ratio equal to the maximum gives 42.9, which is lifted to
  // 43.85; one 10 percent above it gives about 47.2.
  f_orthographicFov = std::max(ORTHOGRAPHIC_FOV_MIN, ratio / systemConfig()->display.ratioSafedArea.max * ORTHOGRAPHIC_FOV);
  f_focusCamera = AddTask(MakeTask<FocusCamera>());
  EnableDepthOfFieldEffect();
  if (Work().localSaveData->config.renderQuality != Define::RenderQuality::Low) EnableAntialiasingEffect();
  else DisableAntialiasingEffect();
}

void GameCamera::Exit() {
  f_onViewPointChangedCallback = nullptr;
  if (f_focusCamera != nullptr) BlendClearCapture();
  Task::Exit();
}

void GameCamera::OnDestroy() {
  if (f_focusCamera == nullptr) return;
  // The camera comes from the work area and isn't owned here, so its effects are put back.
  // Antialiasing is switched on as far as the setting allows, also where low quality had kept it
  // off.
  StopShake();
  SetBlendPower(0);
  BlendClearCapture();
  DisableDepthOfFieldEffect();
  EnableAntialiasingEffect();
  DisableBloomEffect();
  DisableMonoToneEffect();
}

void GameCamera::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_TO_BIRDS_EYE:
      // Once the move has ended, entering the view sets its values exactly and tells the callback.
      if (!IsMoving()) BirdsEye();
      break;
    case PHASE_CUT:
      // The frame in between has been kept.
      if (GetPhaseTime() > 0) BirdsEye();
      break;
    case PHASE_TO_TOP:
      if (!IsMoving()) Top();
      break;
    case PHASE_ROTATE: UpdateRotation(); break;
    case PHASE_TRACKING: UpdateTracking(); break;
    case PHASE_FOCUS_SHOOT: UpdateFocusShoot(); break;
    case PHASE_DEMO:
    case PHASE_OPENING: UpdateDemo(); break;
    case PHASE_FOCUS_VERTICAL:
    case PHASE_FOCUS_HORIZONTAL:
    case PHASE_FOCUS_PENALTY_AREA: UpdateFocus(); break;
    case PHASE_CONTROL: UpdateControl(); break;
    default: break;
  }
  // Comes after the phases so that a moving offset has the last word on the height in this tick.
  if (!f_tweenHeightOffset.Update()) return;
  f_heightOffset = f_tweenHeightOffset.GetProgress().x;
  f_focusCamera->SetHeight(GetHeight(f_viewPointType));
}

// What a view looks like

float GameCamera::GetAngle(ViewPointType viewPointType) const {
  if (viewPointType != ViewPointType::FocusHorizontal && viewPointType != ViewPointType::FocusPenaltyArea)
    return Playing().viewAngle();
  return Ground::Angle(f_focusPosition, SidePoint(viewPointType, f_focusPosition));
}
float GameCamera::GetDistance(ViewPointType viewPointType) const {
  if (viewPointType != ViewPointType::FocusHorizontal && viewPointType != ViewPointType::FocusPenaltyArea)
    return Of(viewPointType).distance;
  // The x of the side point is mirrored before measuring: with (40, 0, 0) and a focus at (10, 0,
  // 0) the distance is 50. The result is positive, unlike the distances in the table, and the
  // height of the focus counts in it.
  const Vector3 point = SidePoint(viewPointType, f_focusPosition);
  return (Vector3{-point.x, 0, point.z} - f_focusPosition).Length();
}
float GameCamera::GetHeight(ViewPointType viewPointType) const { return Of(viewPointType).height + f_heightOffset; }
float GameCamera::GetFieldOfView(ViewPointType viewPointType) const {
  const float fieldOfView = Of(viewPointType).fieldOfView;
  return fieldOfView > 0 ? fieldOfView : f_orthographicFov;
}
Vector3 GameCamera::GetFocusPosition(ViewPointType viewPointType) const {
  const float z = Of(viewPointType).focusZ;
  return {0, 0, Playing().isViewTurned() ? -z : z};
}

void GameCamera::ChangeViewPointType(ViewPointType viewPointType, bool callBackSending) {
  f_viewPointType = viewPointType;
  if (callBackSending) f_onViewPointChangedCallback(viewPointType);
}

// Views from above

void GameCamera::Enter(ViewPointType viewPointType, int32_t phase) {
  // Cleared before GetHeight is asked, which adds it. Nothing is cancelled here: a value that the
  // FocusCamera still moves goes on with its move.
  f_heightOffset = 0;
  ChangeViewPointType(viewPointType, true);
  f_focusCamera->SetAngle(GetAngle(viewPointType));
  f_focusCamera->SetDistance(GetDistance(viewPointType));
  f_focusCamera->SetHeight(GetHeight(viewPointType));
  f_focusCamera->SetFieldOfView(GetFieldOfView(viewPointType));
  f_focusCamera->SetNearClipPlane(0.5f);
  f_focusCamera->SetFarClipPlane(Define::GAME_CAMERA_FAR_CLIP_PLANE);
  f_focusCamera->SetFocusPosition(GetFocusPosition(viewPointType));
  SetPhase(phase);
}
void GameCamera::Place() {
  Enter(ViewPointType::Place, PHASE_PLACE);
  f_focusCamera->SetFieldOfView(40);
  f_focusCamera->SetFocusPosition({});
}
void GameCamera::BirdsEye() { Enter(ViewPointType::BirdsEye, PHASE_BIRDS_EYE); }
void GameCamera::Top() { Enter(ViewPointType::Top, PHASE_TOP); }

void GameCamera::CutToBirdsEye() {
  constexpr int32_t FADE_TIME = 5;
  // The old picture is kept at full power and fades to 0 over 5, while PHASE_CUT jumps to the view
  // underneath. The power has to be 1 before Blend, which starts from the present one.
  BlendStartCapture();
  SetBlendPower(1);
  Blend(0, FADE_TIME);
  SetPhase(PHASE_CUT);
}

void GameCamera::MoveInto(ViewPointType viewPointType, const Vector3& focusPosition, const MoveTiming& timing) {
  // For the two side views the distance and angle come from f_focusPosition, so the caller has to
  // store that first.
  f_focusCamera->CancelMove();
  f_focusCamera->MoveDistance(GetDistance(viewPointType), timing);
  f_focusCamera->MoveHeight(GetHeight(viewPointType), timing);
  f_focusCamera->MoveFieldOfView(GetFieldOfView(viewPointType), timing);
  f_focusCamera->MoveFocusPosition(focusPosition, timing);
  f_focusCamera->MoveAngle(GetAngle(viewPointType), timing);
}
void GameCamera::ToTop(const MoveTiming& timing) {
  f_heightOffset = 0;
  ChangeViewPointType(ViewPointType::Top, true);
  MoveInto(ViewPointType::Top, GetFocusPosition(ViewPointType::Top), timing);
  SetPhase(PHASE_TO_TOP);
}
void GameCamera::ToBirdsEye(const MoveTiming& timing) {
  f_heightOffset = 0;
  // The callback is left out here and comes from BirdsEye() at the end of the move. ToTop tells it
  // both at the start and at the end.
  ChangeViewPointType(ViewPointType::BirdsEye, false);
  MoveInto(ViewPointType::BirdsEye, GetFocusPosition(ViewPointType::BirdsEye), timing);
  SetPhase(PHASE_TO_BIRDS_EYE);
}

void GameCamera::SetHeightOffset(float heightOffset) {
  // A running tween would overwrite the new offset at the next update.
  CancelMoveHeightOffset();
  f_heightOffset = heightOffset;
  f_focusCamera->SetHeight(GetHeight(f_viewPointType));
}
void GameCamera::MoveHeightOffset(float heightOffset, const MoveTiming& timing) {
  CancelMoveHeightOffset();
  if (!f_tweenHeightOffset.Move({f_heightOffset, 0, 0}, {heightOffset, 0, 0}, timing)) SetHeightOffset(heightOffset);
}

// After the play

void GameCamera::Tracking() {
  f_heightOffset = 0;
  ChangeViewPointType(ViewPointType::Tracking, true);
  // Taken from where the camera is now, so that the smoothing in UpdateTracking starts without a
  // jump.
  f_focusPosition = f_focusCamera->GetFocusPosition();
  f_angle = f_focusCamera->GetAngle();
  f_focusCamera->MoveHeight(GetHeight(ViewPointType::Tracking), {40, Interpolation::Mode::OutQuad});
  SetPhase(PHASE_TRACKING);
}
void GameCamera::ToBirdsEyeAndTracking(const MoveTiming& timing) {
  f_focusCamera->CancelMove();
  f_heightOffset = 0;
  ChangeViewPointType(ViewPointType::BirdsEye, true);
  // Set before Tracking(), which takes its starting angle from here. The callback hears of
  // BirdsEye once and of Tracking twice.
  f_focusCamera->SetAngle(GetAngle(ViewPointType::BirdsEye));
  ChangeViewPointType(ViewPointType::Tracking, true);
  f_focusCamera->MoveDistance(GetDistance(ViewPointType::Tracking), timing);
  Tracking();
}

void GameCamera::AddCameraLookTarget(FieldObject* fieldObject) {
  if (fieldObject != nullptr && std::ranges::count(f_cameraLookTargetList, fieldObject, &engine::Ref<FieldObject>::get) == 0)
    f_cameraLookTargetList.emplace_back(fieldObject);
}
void GameCamera::RemoveCameraLookTarget(FieldObject* fieldObject) {
  std::erase_if(f_cameraLookTargetList, [=](const engine::Ref<FieldObject>& target) { return target.get() == fieldObject; });
}

void GameCamera::UpdateTracking() {
  // Targets that no longer exist go first, because the rest reads through each pointer. With none
  // left the camera keeps its focus, angle and field of view.
  std::erase_if(f_cameraLookTargetList, [](const engine::Ref<FieldObject>& target) { return target == nullptr; });
  if (f_cameraLookTargetList.empty()) return;
  Vector3 low = f_cameraLookTargetList[0]->body().position, high = low;
  const Ball* ball = nullptr;
  for (const engine::Ref<FieldObject>& target : f_cameraLookTargetList) {
    const Vector3& position = target->body().position;
    low = {std::min(low.x, position.x), 0, std::min(low.z, position.z)};
    high = {std::max(high.x, position.x), 0, std::max(high.z, position.z)};
    if (const auto* found = dynamic_cast<const Ball*>(target.get())) ball = found;
  }
  Vector3 center{(low.x + high.x) / 2, 0, (low.z + high.z) / 2};
  // The ball pulls the centre 30 percent its way, and the focus then covers a tenth of its gap per
  // update. A box from x -10 to 30 has its centre at 10; a ball at x 20 makes it 13, and a focus
  // at 0 moves to 1.3.
  if (ball != nullptr) center = Lerp(center, ball->GetPosition(), 0.3f);
  f_focusPosition = Lerp(f_focusPosition, center, TRACKING_LOOK_MOVE_SPEED);
  f_focusCamera->SetFocusPosition(f_focusPosition);

  // It swings a little when the play is far away.
  const float way = center.z / (Match().pitch.rect.height / 2) * 70;
  const float angle =
      Playing().isViewTurned() ? 180 - 10 * Mathf::Sin(std::clamp(way, -70.0f, 0.0f)) : 10 * Mathf::Sin(std::clamp(way, 0.0f, 70.0f));
  f_angle = Lerp(f_angle, angle, TRACKING_LOOK_MOVE_SPEED);
  f_focusCamera->SetAngle(f_angle);

  const float extent = std::max(high.x - low.x, high.z - low.z), distance = (GetPosition() - center).Length();
  const float fieldOfView = std::clamp(Mathf::CalcAngle(0, 0, distance, extent) * 2.3f, TRACKING_FOV_MIN, TRACKING_FOV_MAX);
  const float seconds = engine::World::Current().clock().deltaTime();
  // Unlike the focus this depends on time: a frame of 0.02 seconds closes 4 percent of the gap to
  // the wanted angle.
  f_focusCamera->SetFieldOfView(Lerp(f_focusCamera->GetFieldOfView(), fieldOfView, TRACKING_FOV_SPEED * seconds));
}

// Close to an object

void GameCamera::Follow(ViewPointType viewPointType, int32_t phase, FieldObject* fieldObject, bool keepHeight,
                        const Vector3& offset, const MoveTiming& timing) {
  ChangeViewPointType(viewPointType, true);
  f_focusFieldObject = fieldObject;
  f_focusPosition = fieldObject->GetPosition();
  f_focusPositionOffset = offset;
  f_focusKeptHeightEnabled = keepHeight;
  f_focusKeptHeight = f_focusPosition.y + offset.y;
  MoveInto(viewPointType, f_focusPosition + offset, timing);
  SetPhase(phase);
}
void GameCamera::FocusVertical(FieldObject* fieldObject, bool keepHeight, float offsetY, const MoveTiming& timing) {
  // Raises the camera and the point it looks at alike, with that point 6 lower: an offsetY of 4
  // adds 4 to the height and puts the focus 2 below the object.
  f_heightOffset = offsetY;
  Follow(ViewPointType::FocusVertical, PHASE_FOCUS_VERTICAL, fieldObject, keepHeight, {0, offsetY - 6, 0}, timing);
}
void GameCamera::FocusHorizontal(FieldObject* fieldObject, bool keepHeight, const MoveTiming& timing) {
  f_heightOffset = 0;
  Follow(ViewPointType::FocusHorizontal, PHASE_FOCUS_HORIZONTAL, fieldObject, keepHeight, {}, timing);
}
void GameCamera::FocusPenaltyArea(FieldObject* fieldObject, bool keepHeight, bool keepCameraPosition, const MoveTiming& timing) {
  f_heightOffset = 0;
  f_focusKeptPositionEnabled = keepCameraPosition;
  Follow(ViewPointType::FocusPenaltyArea, PHASE_FOCUS_PENALTY_AREA, fieldObject, keepHeight, {}, timing);
}

void GameCamera::UpdateFocus() {
  if (f_focusFieldObject == nullptr) return;
  const bool fromSide = f_viewPointType != ViewPointType::FocusVertical, still = !f_focusCamera->IsFocusPositionMoving();
  if (fromSide || still) f_focusPosition = f_focusFieldObject->GetPosition();
  if (still) {
    Vector3 focus = f_focusPosition + f_focusPositionOffset;
    // keepHeight counts for the side views only: the focus follows over the ground and keeps the
    // height it had at the start, so a jump doesn't lift the view.
    if (fromSide && f_focusKeptHeightEnabled) focus.y = f_focusKeptHeight;
    // Distance and angle below are then measured from the adjusted focus.
    if (f_viewPointType == ViewPointType::FocusPenaltyArea) f_focusPosition = focus;
    f_focusCamera->SetFocusPosition(focus);
  }
  if (!fromSide) return;
  const bool distanceKept = f_viewPointType == ViewPointType::FocusPenaltyArea && f_focusKeptPositionEnabled;
  if (!distanceKept && !f_focusCamera->IsDistanceMoving()) f_focusCamera->SetDistance(GetDistance(f_viewPointType));
  if (!f_focusCamera->IsAngleMoving()) f_focusCamera->SetAngle(GetAngle(f_viewPointType));
}

/// It rises as the ball comes towards it. None while the ball is far away: then it keeps its height.
std::optional<float> GameCamera::CalcHeightOfShoot(const Vector3& focusPosition) const {
  // With the camera at z -60, a height of 20 and the focus at z -25, half of the remaining 80 is
  // added and gives 60; at z -50 it is the full 100. A focus at z 10 is 70 away, more than 60, and
  // gives none.
  const float cameraZ = GetPosition().z, height = GetHeight(ViewPointType::FocusVertical);
  if (std::fabs(focusPosition.z - cameraZ) > std::fabs(cameraZ)) return std::nullopt;
  return Lerp(0, SHOOT_HEIGHT_MAX - height, std::fabs(focusPosition.z) / 50) + height;
}
void GameCamera::FocusShoot(const MoveTiming& timing) {
  ChangeViewPointType(ViewPointType::FocusVertical, true);
  f_focusFieldObject = Playing().ball;
  const Vector3 focus = f_focusPosition + f_focusPositionOffset;
  const std::optional<float> height = CalcHeightOfShoot(focus);
  MoveInto(ViewPointType::FocusVertical, focus, timing);
  // Replaces the height move that MoveInto has just started. ForceUpdate then places the camera in
  // this tick.
  if (height) f_focusCamera->MoveHeight(*height, timing);
  f_focusCamera->ForceUpdate();
  SetPhase(PHASE_FOCUS_SHOOT);
}
void GameCamera::UpdateFocusShoot() {
  if (f_focusFieldObject == nullptr) return;
  const Vector3& position = f_focusFieldObject->GetPosition();
  // The ball leads over the ground only; its own height is left out, so a bounce doesn't move the
  // view up and down.
  f_focusPosition = {position.x, FOCUS_SHOOT_TARGET_HEIGHT, position.z};
  const Vector3 focus = f_focusPosition + f_focusPositionOffset;
  // While the opening moves run, what is set here is overwritten; it takes over once they have
  // ended.
  if (const std::optional<float> height = CalcHeightOfShoot(focus)) f_focusCamera->SetHeight(*height);
  f_focusCamera->SetFocusPosition(focus);
}

// Round the pitch

void GameCamera::Demo(DemoType demoType) { ShowDemo(demoType, PHASE_DEMO); }
void GameCamera::Opening(OpeningType openingType) { ShowDemo(openingType, PHASE_OPENING); }

void GameCamera::ShowDemo(DemoType demoType, int32_t phase) {
  // Resolved before it is stored, because UpdateDemo counts on from the stored shot.
  if (demoType == DemoType::Random) demoType = static_cast<DemoType>(Match().random.NextInt(2147483647, 0) % +DemoType::Num);
  f_heightOffset = 0;
  ChangeViewPointType(ViewPointType::Demo, true);
  f_demoType = demoType;
  if (const auto index = static_cast<size_t>(+demoType); index < DEMO_SHOTS.size()) {
    const Shot& shot = DEMO_SHOTS[index];
    f_focusCamera->SetFocusPosition(shot.focusPosition);
    f_focusCamera->SetHeight(shot.height);
    f_focusCamera->SetDistance(shot.distance);
    f_focusCamera->SetAngle(shot.angle);
    f_focusCamera->SetFieldOfView(40);
    f_focusCamera->SetFarClipPlane(Define::GAME_CAMERA_FAR_CLIP_PLANE);
  }
  SetPhase(phase, true);
}

void GameCamera::UpdateDemo() {
  constexpr float DRIFT = 0.1f;
  const Vector3 focus = f_focusCamera->GetFocusPosition();
  const float angle = f_focusCamera->GetAngle() + DRIFT;
  if (f_demoType == DemoType::Angle1 || f_demoType == DemoType::Angle2)
    f_focusCamera->SetAngle(angle > 360 ? angle - 360 : angle);
  if (f_demoType == DemoType::Angle3) f_focusCamera->SetFocusPosition({focus.x + DRIFT, focus.y, focus.z});
  if (f_demoType == DemoType::Angle4) f_focusCamera->SetFocusPosition({focus.x, focus.y, focus.z + DRIFT});
  // An opening drifts on in its one shot; only the demo cuts to the next.
  if (GetPhase() == PHASE_OPENING) return;
  // The old picture is captured one update ahead of the jump, so that it covers the change of
  // shot.
  if (GetPhaseTime() == DEMO_TIME - 1) {
    BlendStartCapture();
    SetBlendPower(1);
    Blend(0, 8);
  }
  if (GetPhaseTime() >= DEMO_TIME)
    Demo(f_demoType < DemoType::Angle4 ? static_cast<DemoType>(+f_demoType + 1) : DemoType::Angle1);
}

void GameCamera::Rotate(EventCallBack onRotateFinished) {
  if (IsRotating()) return;
  f_onRotateFinished = std::move(onRotateFinished);
  SetPhase(PHASE_ROTATE);
}
void GameCamera::UpdateRotation() {
  const int32_t time = std::min(GetPhaseTime(), ROTATION_TIME);
  // This is already the angle at the end, so the sweep begins 180 before it: for an end of 180 it
  // goes from 0 to 180.
  const float end = GetAngle(f_viewPointType);
  const float angle = Interpolation::Calc(end - 180, end, static_cast<float>(time) / ROTATION_TIME, Interpolation::Mode::Sub);
  const float radius = std::fabs(GetFocusPosition(f_viewPointType).z);
  f_focusCamera->SetAngle(angle);
  // Leads the focus round the centre. With a focusZ of -10 an angle of 0 gives z -10 and one of
  // 180 gives z 10, the same as GetFocusPosition for the unturned and the turned view.
  f_focusCamera->SetFocusPosition({-radius * Mathf::Sin(angle), 0, -radius * Mathf::Cos(angle)});
  // Reached in each update from half the turn on, but exchange empties the member before the call,
  // so the callback given to Rotate runs once.
  if (time >= ROTATION_TIME / 2) std::exchange(f_onRotateFinished, {})();
  if (time < ROTATION_TIME) return;
  // Entering a view clears the offset, so it is kept aside and put back after the turn.
  const float heightOffset = f_heightOffset;
  switch (f_viewPointType) {
    case ViewPointType::Top: Top(); break;
    case ViewPointType::Place: Place(); break;
    case ViewPointType::BirdsEye: BirdsEye(); break;
    default: Stop(); break;
  }
  SetHeightOffset(heightOffset);
}

// The free camera

void GameCamera::Control() {
  f_controlAngle = f_focusCamera->GetAngle();
  f_controlHeight = f_focusCamera->GetHeight();
  // Kept with the sign turned round, so that the pitch goes along with the drag.
  f_controlPosition = f_focusCamera->GetFocusPosition() * -1;
  f_controlDistance = f_focusCamera->GetDistance();
  SetPhase(PHASE_CONTROL);
}

void GameCamera::UpdateControl() {
  using enum TouchPanel::TouchStatus;
  const TouchPanel* panel = input()->touchPanel();
  const TouchPanel::TouchStatus status = panel->GetTouchStatus();
  const Vector3 touched = panel->GetTouchPosition(TouchPanel::PositionType::View);
  Vector3 drag;
  if (status == Began) {
    const Vector3 screen = panel->GetTouchPosition(TouchPanel::PositionType::Screen);
    // A touch that begins on the menu leaves no start position, so its later moves don't drag.
    f_controlTouchPosition.reset();
    if (graphic()->IsHitMenuSprite({screen.x, screen.y})) return;
    f_controlTouchPosition = touched;
  } else if (status != Moved && status != Stationary) {
    f_controlTouchPosition.reset();
  } else if (f_controlTouchPosition) {
    // The drag is a fifth of the step since the last update: 10 gives 2.
    drag = (touched - *f_controlTouchPosition) * 0.2f;
    f_controlTouchPosition = touched;
  }
  switch (f_controlMode) {
    case ControlMode::Roll:
      f_controlAngle += drag.x;
      f_controlHeight -= drag.y;
      f_focusCamera->SetHeight(f_controlHeight);
      f_focusCamera->SetAngle(f_controlAngle);
      break;
    case ControlMode::Move:
      // The drag is turned into the direction of the view. At an angle of 0 a drag of (2, 1) adds
      // 2 to x and 1 to z, and the focus moves by -2 and -1.
      f_controlPosition.x += drag.x * Mathf::Cos(f_controlAngle) + drag.y * Mathf::Cos(f_controlAngle - 90);
      f_controlPosition.z -= drag.x * Mathf::Sin(f_controlAngle) + drag.y * Mathf::Sin(f_controlAngle - 90);
      if (f_controlTouchPosition && status != Began) f_focusCamera->SetFocusPosition(f_controlPosition * -1);
      break;
    case ControlMode::Distance:
      // From a distance of -70 a drag.y of 2 leads to -72, farther away.
      f_controlDistance -= drag.y;
      f_focusCamera->SetDistance(f_controlDistance);
      break;
  }
}

}  // namespace Orvane
