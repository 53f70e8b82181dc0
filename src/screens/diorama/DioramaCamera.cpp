/*
 * Drives the shared object camera for the scene: turning by finger, zoom by pinch or button, a
 * slow sway when nobody touches, and set moves to fixed views. The player's own view lives in
 * f_cameraRotate and f_cameraZoomRate, which the set moves leave alone, so RestoreCameraPosition
 * can come back to it. On each tick Update reads the fingers first, lets the sway add its part if
 * no finger turns, and applies the rotation last. The constructor takes over camera and light, and
 * Leave has to be called to give them back and to save the view.
 */
#include "screens/diorama/DioramaCamera.h"

#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/CameraEffects.h"
#include "graphics/DepthOfFieldCameraEffect.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "player/LocalSaveData.h"

#include <array>
#include <utility>

namespace Orvane {

using engine::Vector2;
using engine::Vector3;
using Mode = Interpolation::Mode;
using PositionType = TouchPanel::PositionType;
using TouchStatus = TouchPanel::TouchStatus;

namespace {

// Indexed by Zoom. CalcPosition blends between the two: a rate of 0.5 gives (0, 22.5, -133).
constexpr std::array<Vector3, 2> CameraPositions{{{0, 17, -100}, {0, 28, -166}}};
constexpr float CAMERA_ROTATION_X_FIGURE_SWAP = 48;
constexpr float DRAG_REDUCTION = 40, PINCH_FORCE = 0.003f;
/// Above it a drag was no turn but a jump.
constexpr float TURN_MAX = 10;
/// Ticks in which a turn comes to rest.
constexpr float REST_TIME = 30;
/// From there on the lower edge of the view counts, not the upper one.
constexpr float LEVEL = 6;
/// How edges are smoothed on phones that draw one sample a pixel.
constexpr float ANTIALIASING_EDGE_THRESHOLD = 0.25f, ANTIALIASING_EDGE_SHARPNESS = 4;

// A reference into the live save data: writing to it changes the settings at once, but they are
// stored just when Save is called.
LocalSaveData::Diorama& Settings() { return Work().localSaveData->diorama; }

}  // namespace

// The ambient colour is read here, before the body replaces it, so that Leave can put it back.
DioramaCamera::DioramaCamera() : f_ambientColor(graphic()->GetAmbientColor()), f_camera(Work().cameras[Define::CAMERA_OBJECT]) {
  const LocalSaveData::Diorama& settings = Settings();
  const Vector2 screen = display()->GetScreenSize();
  // Taller screens get a wider angle: 1080 by 1920 gives 16 + 11 = 27 degrees, 1080 by 2160 gives
  // 29.
  f_fieldOfView = screen.y / screen.x * 9 + 11;
  f_cameraRotate = {settings.cameraX, settings.cameraY, 0};
  // Whatever was saved, the result is one of the two ends, so it can index CameraPositions.
  f_cameraZoomCount = settings.cameraZoomCount == Near ? Near : Far;
  f_cameraZoomRate = static_cast<float>(f_cameraZoomCount);

  f_camera->SetProjectionMode(Camera::ProjectionMode::Perspective);
  f_camera->SetFieldOfView(f_fieldOfView);
  f_camera->SetPosition(CalcPosition(f_cameraZoomRate));
  f_camera->SetRotation(f_cameraRotate);
  f_camera->SetNearClipPlane(0.1f);
  f_camera->SetFarClipPlane(2000);
  graphic()->SetAmbientColor({205, 205, 205});

  f_dofCameraEffect = f_camera->GetEffect<DepthOfFieldCameraEffect>();
  f_camera->EnableEffect(Camera::EffectType::DepthOfField);
  f_antialiasingCameraEffect = f_camera->GetEffect<AntialiasingCameraEffect>();
  // Not every setup has this effect. It is handled last because of this return, and Leave checks
  // for null as well.
  if (f_antialiasingCameraEffect == nullptr) return;
  f_camera->EnableEffect(Camera::EffectType::Antialiasing);
  f_antialiasingEdgeThresholdOriginal = std::exchange(f_antialiasingCameraEffect->edgeThreshold, ANTIALIASING_EDGE_THRESHOLD);
  f_antialiasingEdgeSharpnessOriginal = std::exchange(f_antialiasingCameraEffect->edgeSharpness, ANTIALIASING_EDGE_SHARPNESS);
}

void DioramaCamera::Leave() const {
  graphic()->SetAmbientColor(f_ambientColor);
  if (f_dofCameraEffect != nullptr) f_dofCameraEffect->RemoveFocusObject();
  f_camera->DisableEffect(Camera::EffectType::DepthOfField);
  if (f_antialiasingCameraEffect != nullptr) {
    f_antialiasingCameraEffect->edgeThreshold = f_antialiasingEdgeThresholdOriginal;
    f_antialiasingCameraEffect->edgeSharpness = f_antialiasingEdgeSharpnessOriginal;
  }
  LocalSaveData::Diorama& settings = Settings();
  // Just the end is saved, not the rate, so a view pinched to half way starts at Near or Far next
  // time.
  settings.cameraZoomCount = f_cameraZoomCount;
  settings.cameraX = f_cameraRotate.x;
  settings.cameraY = f_cameraRotate.y;
  Work().localSaveData->Save(true);
}

void DioramaCamera::FocusOn(const Model& stand) const {
  engine::SceneObject* focus = stand.GetGameObject("focus");
  // A stand without this object keeps the focus as it was.
  if (f_dofCameraEffect == nullptr || focus == nullptr) return;
  f_dofCameraEffect->SetFocusObjectPositon(focus->localPosition(), true);
  f_dofCameraEffect->BindFocusObject(focus);
  f_dofCameraEffect->visualizeFocus = f_dofCameraEffect->nearBlur = false;
  f_dofCameraEffect->focalSize = 1.8f;
  f_dofCameraEffect->aperture = 0.6f;
  f_dofCameraEffect->blurSampleCount = DepthOfFieldCameraEffect::BlurSampleCount::Low;
  f_dofCameraEffect->maxBlurSize = 3;
}

Vector3 DioramaCamera::CalcPosition(float zoomRate) {
  return CameraPositions[Near] + (CameraPositions[Far] - CameraPositions[Near]) * zoomRate;
}

// Moves

void DioramaCamera::MoveCamera(const View& view) const {
  // Neither the saved angle nor the zoom rate changes here, which is what makes the way back
  // possible.
  f_camera->MovePosition(view.position, {TIME_MODE_CAMERA});
  f_camera->MoveRotation(view.rotation, {TIME_MODE_CAMERA});
  f_camera->MoveFieldOfView(view.fieldOfView, {TIME_MODE_CAMERA});
}

void DioramaCamera::LookDown(float width) const {
  // The distance at which the given width fills the view. The camera goes that far from the origin
  // along a line tilted by 48 degrees, and the same tilt turns it back to the origin: a length of
  // 100 gives y 74.3 and z -66.9.
  const float length = f_camera->CalcFocalLength(width);
  constexpr float TILT = CAMERA_ROTATION_X_FIGURE_SWAP;
  f_camera->MovePosition({0, length * Mathf::Sin(TILT), -length * Mathf::Cos(TILT)}, {TIME_MODE_CAMERA, Mode::InOutSine});
  f_camera->MoveRotation({TILT, 0, 0}, {TIME_MODE_CAMERA, Mode::InOutSine});
}

void DioramaCamera::RestoreCameraPosition() const {
  constexpr MoveTiming TIMING{TIME_MODE_CAMERA, Mode::InOutSine};
  f_camera->MovePosition(CalcPosition(f_cameraZoomRate), TIMING);
  f_camera->MoveRotation(f_cameraRotate, TIMING);
  f_camera->MoveFieldOfView(f_fieldOfView, TIMING);
}

void DioramaCamera::MoveZoom(Zoom zoom) {
  f_cameraZoomCount = zoom;
  // Set at once, not when the move ends, so a restore in the middle of the zoom already heads for
  // the new end.
  f_cameraZoomRate = static_cast<float>(zoom);
  f_camera->MovePosition(CameraPositions[zoom], {TIME_CAMERA_ZOOM});
}

// An exact comparison works because CalcPosition meets both ends: at rate 1, -100 + -66 is -166.
bool DioramaCamera::IsAt(Zoom zoom) const { return f_camera->GetPosition().z == CameraPositions[zoom].z; }
bool DioramaCamera::IsMoving() const {
  return f_camera->IsPositionMoving() || f_camera->IsRotationMoving() || f_camera->IsFieldOfViewMoving();
}

engine::Ray DioramaCamera::ScreenPositionToRay(const Vector3& position) const { return f_camera->ScreenPositionToRay(position); }

// Fingers

void DioramaCamera::Update() {
  // A new touch may mean a figure, until UpdateCameraPosition sees the view turn. That tells a tap
  // from the end of a drag.
  if (input()->touchPanel()->GetTouchStatus() == TouchStatus::Began) f_figureSelectable = true;
  if (!UpdateUserCameraControl()) UpdateAutoCameraControl();
  UpdateCameraPosition();
}

/// True while a finger turns it.
bool DioramaCamera::UpdateUserCameraControl() {
  const TouchPanel& panel = *input()->touchPanel();
  const TouchStatus status = panel.GetTouchStatus();
  if (input()->IsPinching()) Pinch();
  else f_lastPinchDistance = 0;
  if (status == TouchStatus::Began) {
    const Vector3 screen = panel.GetTouchPosition(PositionType::Screen);
    // A finger that comes down on a menu sprite turns nothing for as long as it stays down.
    f_touchStarted = !graphic()->IsHitMenuSprite({screen.x, screen.y});
    if (!f_touchStarted) return false;
    // A touch stops a turn that is still running out.
    f_cameraMoveSpeed = {};
    f_lastTouchPosition = panel.GetTouchPosition(PositionType::View);
    return false;
  }
  // When the finger goes up the speed is kept, and UpdateCameraPosition lets it run out.
  if (status != TouchStatus::Moved && status != TouchStatus::Stationary) f_touchStarted = false;
  if (!f_touchStarted) return false;
  const Vector3 position = panel.GetTouchPosition(PositionType::View),
                moved = position - std::exchange(f_lastTouchPosition, position);
  const auto threshold = static_cast<float>(graphic()->GetDragThreshold());
  // Measured from tick to tick, not from where the touch began. A finger that rests or creeps sets
  // the speed to zero.
  const bool turned = Mathf::Abs(moved.x) > threshold || Mathf::Abs(moved.y) > threshold;
  // Dragging 80 to the right gives -2 degrees a tick, so the scene follows the finger.
  f_cameraMoveSpeed = turned ? Vector2{-moved.x, moved.y} / DRAG_REDUCTION : Vector2();
  f_reduceCount = 0;
  return turned;
}

void DioramaCamera::Pinch() {
  const float distance = input()->GetPinchDistance();
  // Fingers that part by 100 between two ticks lower the rate by 0.3, which brings the camera 19.8
  // nearer along z.
  f_cameraZoomRate =
      Mathf::Clamp(f_cameraZoomRate + (std::exchange(f_lastPinchDistance, distance) - distance) * PINCH_FORCE, 0, 1);
  if (f_cameraZoomRate <= 0) f_cameraZoomCount = Near;
  // A zoom started by a button would otherwise go on and overwrite the position set here.
  f_camera->CancelMovePosition();
  f_camera->SetPosition(CalcPosition(f_cameraZoomRate));
}

// Ticks

void DioramaCamera::UpdateCameraPosition() {
  // A set move owns the rotation until it ends. The ticks without touch are not counted meanwhile
  // either.
  if (IsMoving()) return;
  if (f_cameraMoveSpeed != Vector2()) {
    f_figureSelectable = false;
    // The brake grows with the ticks since the last drag: it takes about 7 percent at tick 1, 25
    // at tick 15 and all at tick 30. The speed is then exactly zero, which ends this branch.
    const float rest = Mathf::Clamp(Mathf::Pow(2, (static_cast<float>(++f_reduceCount) / REST_TIME - 1) * 4), 0, 1);
    f_cameraMoveSpeed *= 1 - rest;
    // The names cross: the speed's x turns the camera about its y axis, and the other way round.
    // Each direction stops by itself, so the view can slide along a limit.
    if (IsCameraLimitY(f_cameraMoveSpeed.x)) f_cameraMoveSpeed.x = 0;
    if (IsCameraLimitX(f_cameraMoveSpeed.y)) f_cameraMoveSpeed.y = 0;
  }
  // With the reduction of 40 and the first brake, a drag of about 430 in one tick reaches this
  // bound and is dropped.
  if (Mathf::Abs(f_cameraMoveSpeed.x) < TURN_MAX) f_cameraRotate.y += f_cameraMoveSpeed.x;
  if (Mathf::Abs(f_cameraMoveSpeed.y) < TURN_MAX) f_cameraRotate.x += f_cameraMoveSpeed.y;
  f_camera->SetRotation(f_cameraRotate);
  f_noTouchCount = input()->touchPanel()->IsTouching() ? 0 : f_noTouchCount + 1;
}

/// From side to side, with a rest at each.
void DioramaCamera::UpdateAutoCameraControl() {
  if (f_noTouchCount < TIME_AUTO_CAMER_DEMO_START || !Settings().autoCameraDemoEnabled) return;
  const float move = f_moveLeft ? -CAMERA_AUTO_MOVE_SPEED : CAMERA_AUTO_MOVE_SPEED;
  // Just changes the angle; UpdateCameraPosition hands it to the camera in the same tick.
  f_cameraRotate.y += move;
  if (!IsCameraLimitY(move)) return;
  f_moveLeft = !f_moveLeft;
  // Starting the count again makes the rest at each side as long as the wait before the sway
  // begins.
  f_noTouchCount = 0;
}

// How far it turns

void DioramaCamera::SetLimits(const Model* marks) { f_marks = marks; }

// Needs marks to be set, which both callers check. Turns the viewport's 0 to 1 into -1 to 1, so
// 0.75 becomes 0.5.
Vector2 DioramaCamera::CalcNormalizedDevicePosition(std::string_view mark) const {
  const Vector3 viewport = f_camera->WorldToViewportPosition(f_marks->GetPositionByAbsolute(mark));
  return {viewport.x * 2 - 1, viewport.y * 2 - 1};
}

bool DioramaCamera::IsCameraLimitY(float moveY) const {
  if (f_marks == nullptr) return false;
  // Just a move farther out is stopped, so the way back stays free. Turned to the right, the limit
  // is reached when the right mark has come in to three quarters of the width.
  if (f_cameraRotate.y > 0) return moveY >= 0 && CalcNormalizedDevicePosition("null_r_max").x <= 0.5f;
  return moveY <= 0 && CalcNormalizedDevicePosition("null_l_max").x >= -0.5f;
}

bool DioramaCamera::IsCameraLimitX(float moveX) const {
  if (f_marks == nullptr) return false;
  // A positive angle looks down. Below LEVEL a move upwards is checked against the top mark, and
  // from LEVEL on a move downwards against the bottom one.
  if (f_cameraRotate.x < LEVEL) return moveX <= 0 && CalcNormalizedDevicePosition("null_t_max").y <= -0.5f;
  return moveX >= 0 && CalcNormalizedDevicePosition("null_b_max").y > 0.5f;
}

}  // namespace Orvane
