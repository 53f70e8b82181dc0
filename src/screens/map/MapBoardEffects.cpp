// A new place opens before the player's eyes.
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "graphics/DepthOfFieldCameraEffect.h"
#include "graphics/Model.h"
#include "masterdata/Areas.h"
#include "screens/map/MapBoard.h"
#include "screens/map/MapTelop.h"

namespace Orvane {

namespace {

constexpr int32_t MOVE_TIME = 5;
// Where the camera ends when stages open after the box; with that effect disabled it returns to
// the copied distance instead.
constexpr float CAMREA_DISTANCE_DEFAULT = 28;
constexpr float CAMERA_EFFECT_FOCAL_SIZE = 1.65f, CAMERA_EFFECT_APERTURE = 0.7f, CAMERA_EFFECT_MAX_BLUR_DISTANCE = 3;
/// Before the box is opened.
constexpr float NEAR_BOX = 1, FAR_BOX = 1500;
/// What the box's animation reports.
constexpr int32_t ANIMATION_PARAM_BOX_SHAKE = 0, ANIMATION_PARAM_TELOP = 5;
constexpr const char *ANIMATION_NAME_WAIT = "wait", *ANIMATION_NAME_BOX_OPEN = "animation_0";

/// From -180 to 180, so that the camera takes the short way.
engine::Vector3 ShortAngles(engine::Vector3 angles) {
  // One turn is added or taken at most, which is enough from -540 to 540: 350 becomes -10, -200
  // becomes 160, and 180 stays.
  for (float* angle : {&angles.x, &angles.y, &angles.z}) *angle += *angle > 180 ? -360.0f : *angle < -180 ? 360.0f : 0.0f;
  return angles;
}

}  // namespace

void MapBoard::SetAreaOpen(bool disabledStageOpenEffect) {
  if (f_backGround == nullptr) return;
  f_disabledStageOpenEffect = disabledStageOpenEffect;
  Camera& camera = *GetCamera();
  // All four are read before the camera is hooked into the box and gets other clip planes.
  // f_copyNear is also the mark that the camera is still in there: anything but -1 makes OnDestroy
  // release it.
  f_copyDistance = GetDistanceCamera();
  f_copyRotation = camera.GetRotation();
  f_copyNear = camera.GetNearClipPlane();
  f_copyFar = camera.GetFarClipPlane();
  camera.SetHookGameObject(f_backGround->GetGameObject("camera"));
  camera.SetPosition({});
  camera.SetRotation({});
  camera.SetNearClipPlane(NEAR_BOX);
  camera.SetFarClipPlane(FAR_BOX);
  model()->Hook(f_backGround->GetGameObject("null_area"));
  model()->Hide("squares");
  f_backGround->SetAnimationParamReceivedCallback(
      engine::Delegate<void(int32_t)>::Weak(this, [this](int32_t param) { OnRecievedAnimationParam(param); }));
  // Started and stopped at once, so that the box does not open yet; PlayAreaOpen starts the same
  // animation again.
  f_backGround->PlayAnimation(ANIMATION_NAME_BOX_OPEN);
  f_backGround->StopAnimation();
}

void MapBoard::ReleaseCamera() {
  Camera& camera = *GetCamera();
  camera.SetHookGameObject(nullptr);
  // The -1 left behind tells OnDestroy that the camera is free, so that it is not released a
  // second time.
  camera.SetNearClipPlane(std::exchange(f_copyNear, -1));
  camera.SetFarClipPlane(f_copyFar);
}

/// Whoever leaves before the box has opened needs the camera elsewhere.
void MapBoard::OnDestroy() {
  if (f_copyNear != -1 && GetCamera() != nullptr) {
    ReleaseCamera();
    GetCamera()->DisableEffect(Camera::EffectType::DepthOfField);
  }
  StageBoard::OnDestroy();
}

void MapBoard::OnRecievedAnimationParam(int32_t param) {
  if (param == ANIMATION_PARAM_BOX_SHAKE) SOUND::SE().PLAY(Define::SE::AreaOpenBoard);
  // Step 2 of PlayAreaOpen waits for this telop and cannot go on before the animation has reported
  // it.
  if (param == ANIMATION_PARAM_TELOP) f_telop = engine::Own<MapTelop>(AddTask(MakeTask<MapTelop>(MapTelop::Type::AreaOpen)));
}

void MapBoard::PlayAreaOpen() {
  if (f_backGround == nullptr) return EndEffect();
  Camera& camera = *GetCamera();
  // Sets the count to what it already is, so that the same step runs again on the next tick.
  const auto hold = [this] { SetPhaseTime(GetPhaseTime()); };
  switch (GetPhaseTime()) {
    case 0:
      model()->PlayAnimation(ANIMATION_NAME_WAIT);
      if (auto* blur = camera.GetEffect<DepthOfFieldCameraEffect>()) {
        blur->focalSize = CAMERA_EFFECT_FOCAL_SIZE;
        blur->aperture = CAMERA_EFFECT_APERTURE;
        blur->maxBlurSize = CAMERA_EFFECT_MAX_BLUR_DISTANCE;
        blur->BindFocusObject(f_backGround->GetGameObject("null_dof"));
      }
      camera.EnableEffect(Camera::EffectType::DepthOfField);
      return f_backGround->PlayAnimation(ANIMATION_NAME_BOX_OPEN);
    case 1:
      if (f_backGround->IsAnimating()) return hold();
      return f_backGround->PlayAnimation(ANIMATION_NAME_WAIT);
    case 2: {
      // Null here means that the box has not reported yet, not that the telop is over, so both
      // tests are needed.
      if (f_telop == nullptr || !f_telop->IsExited()) return hold();
      f_telop = nullptr;
      // Read while the camera still hangs in the box. Once released, it is put at the same
      // absolute place, so that the move back starts from what the player has just seen.
      const Vector3 position = camera.GetPositionByAbsolute(), rotation = ShortAngles(camera.GetRotationByAbsolute());
      model()->Hook(nullptr);
      model()->SetPosition({});
      model()->SetRotation({});
      model()->SetScale({1, 1, 1});
      model()->Show("squares");
      ReleaseCamera();
      UpdateStage(true);
      camera.SetPosition(position);
      camera.SetRotation(rotation);
      camera.MovePosition(CameraPlace(f_disabledStageOpenEffect ? f_copyDistance : CAMREA_DISTANCE_DEFAULT), {.time = MOVE_TIME});
      return camera.MoveRotation(f_copyRotation, {.time = MOVE_TIME});
    }
    default: break;
  }
  // Reached on each tick after step 2, until both movements are over.
  if (camera.IsPositionMoving() || camera.IsRotationMoving()) return;
  camera.DisableEffect(Camera::EffectType::DepthOfField);
  if (std::exchange(f_disabledStageOpenEffect, false)) {
    SetDistanceCamera(std::exchange(f_copyDistance, -1));
    return EndEffect();
  }
  SetDistanceCamera(CAMREA_DISTANCE_DEFAULT);
  f_effectType = EffectType::StageOpen;
  // The count starts anew, since the stages that open now are an effect with steps of their own.
  SetPhaseTime(0);
}

}  // namespace Orvane
