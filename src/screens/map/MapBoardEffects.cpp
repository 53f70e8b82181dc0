// How a board shows what has opened.
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/DepthOfFieldCameraEffect.h"
#include "graphics/Model.h"
#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "screens/map/MapBoard.h"
#include "screens/map/MapTelop.h"
#include "screens/map/StageProgress.h"

namespace Orvane {

using Define::TextureSize;

namespace {

constexpr int32_t WAIT_TIME = 10, MOVE_TIME = 5, MOVE_TIME_DISTANCE = 10;
constexpr float CAMREA_DISTANCE_DEFAULT = 28, CAMREA_DISTANCE_UNLOCK = 24, CAMREA_DISTANCE_EVENT = 35;
constexpr float CAMERA_EFFECT_FOCAL_SIZE = 1.65f, CAMERA_EFFECT_APERTURE = 0.7f, CAMERA_EFFECT_MAX_BLUR_DISTANCE = 3;
/// Before the box is opened.
constexpr float NEAR_BOX = 1, FAR_BOX = 1500;
/// What the box's animation reports.
constexpr int32_t ANIMATION_PARAM_BOX_SHAKE = 0, ANIMATION_PARAM_TELOP = 5;
constexpr const char *ANIMATION_NAME_WAIT = "wait", *ANIMATION_NAME_BOX_OPEN = "animation_0";

/// From -180 to 180, so that the camera takes the short way.
engine::Vector3 ShortAngles(engine::Vector3 angles) {
  for (float* angle : {&angles.x, &angles.y, &angles.z}) *angle += *angle > 180 ? -360.0f : *angle < -180 ? 360.0f : 0.0f;
  return angles;
}

}  // namespace

void MapBoard::PlayEffect(EffectType effectType, CallbackPlayEndedEffect callback) {
  f_effectType = effectType;
  f_callBackPlayEndedEffect = std::move(callback);
  if (effectType == EffectType::StageOpen) UpdateStage(Work().stageFirstCleared);
  SetPhase(PHASE_PLAY_EFFECT);
}

void MapBoard::EndEffect() {
  f_effectType = EffectType::None;
  SetPhase(PHASE_IDLE);
  std::exchange(f_callBackPlayEndedEffect, {})();
}

// A new place: its box opens, and the camera flies down to the board

void MapBoard::SetAreaOpen(bool disabledStageOpenEffect) {
  if (f_backGround == nullptr) return;
  f_disabledStageOpenEffect = disabledStageOpenEffect;
  Camera& camera = *GetCamera();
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
  f_backGround->PlayAnimation(ANIMATION_NAME_BOX_OPEN);
  f_backGround->StopAnimation();
}

void MapBoard::OnRecievedAnimationParam(int32_t param) {
  if (param == ANIMATION_PARAM_BOX_SHAKE) SOUND::SE().PLAY(Define::SE::AreaOpenBoard);
  if (param == ANIMATION_PARAM_TELOP) f_telop = engine::Own<MapTelop>(AddTask(MakeTask<MapTelop>(MapTelop::Type::AreaOpen)));
}

void MapBoard::PlayAreaOpen() {
  if (f_backGround == nullptr) return EndEffect();
  Camera& camera = *GetCamera();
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
      if (f_telop == nullptr || !f_telop->IsExited()) return hold();
      f_telop = nullptr;
      const Vector3 position = camera.GetPositionByAbsolute(), rotation = ShortAngles(camera.GetRotationByAbsolute());
      model()->Hook(nullptr);
      model()->SetPosition({});
      model()->SetRotation({});
      model()->SetScale({1, 1, 1});
      model()->Show("squares");
      camera.SetHookGameObject(nullptr);
      UpdateStage(true);
      camera.SetPosition(position);
      camera.SetRotation(rotation);
      camera.SetNearClipPlane(f_copyNear);
      camera.SetFarClipPlane(f_copyFar);
      camera.MovePosition(CameraPlace(f_disabledStageOpenEffect ? f_copyDistance : CAMREA_DISTANCE_DEFAULT), {.time = MOVE_TIME});
      return camera.MoveRotation(f_copyRotation, {.time = MOVE_TIME});
    }
    default: break;
  }
  if (camera.IsPositionMoving() || camera.IsRotationMoving()) return;
  camera.DisableEffect(Camera::EffectType::DepthOfField);
  if (std::exchange(f_disabledStageOpenEffect, false)) {
    SetDistanceCamera(std::exchange(f_copyDistance, -1));
    return EndEffect();
  }
  SetDistanceCamera(CAMREA_DISTANCE_DEFAULT);
  f_effectType = EffectType::StageOpen;
  SetPhaseTime(0);
}

// After a victory: the pictures beside the stage, then each route and the square it reaches

float MapBoard::effectDistance() const { return HasBackGround() ? CAMREA_DISTANCE_DEFAULT : CAMREA_DISTANCE_EVENT; }

void MapBoard::SetOpenPhase(OpenStageInfo::Phase phase) {
  f_openStageInfo.phase = phase;
  SetPhaseTime(0);
}

void MapBoard::NextLine() {
  const bool more = f_openStageInfo.stageCount + 1 < std::ssize(f_openStageInfo.lineSpriteList);
  f_openStageInfo.stageCount += more;
  SetOpenPhase(more ? OpenStageInfo::Phase::MoveCameraLine : OpenStageInfo::Phase::ResetCamera);
}

/// True once it has run out.
bool MapBoard::CountDown() { return f_openStageInfo.waitTime-- <= 1; }

void MapBoard::PlayStageOpen() {
  using enum OpenStageInfo::Phase;
  OpenStageInfo& open = f_openStageInfo;
  const bool begins = GetPhaseTime() == 0;
  const auto look = [this](const Vector3& position) { MovePositionCamera(position, MOVE_TIME, Mode::InOutQuad, false); };
  const auto line = [&] { return open.lineSpriteList[static_cast<size_t>(open.stageCount)]; };
  const auto square = [&] { return open.stageSpriteList[static_cast<size_t>(open.stageCount)]; };
  switch (open.phase) {
    case Init:
      if (open.cutSprite == nullptr && open.lineSpriteList.empty()) return EndEffect();
      if (f_copyDistance < 0) f_copyDistance = GetDistanceCamera();
      SetTextureSizeCharacterThumbnail(TextureSize::X512);
      HideArrow();
      return SetOpenPhase(open.cutSprite != nullptr ? MoveCameraCut : MoveCameraLine);
    case MoveCameraCut:
      if (begins) {
        look(open.cutSprite->GetPosition(open.cutCount));
        MoveDistanceCamera(effectDistance(), MOVE_TIME, Mode::InOutQuad);
      } else if (!IsPositionMovingCamera()) {
        SetOpenPhase(AnimationCut);
      }
      return;
    case AnimationCut:
      if (begins) return open.cutSprite->PlayAnimation(MapBoardCut::AnimationType::Unlock, open.cutCount);
      if (open.cutSprite->IsAnimating()) return;
      if (open.cutCount + 1 < open.cutSprite->GetNumCut()) return ++open.cutCount, SetOpenPhase(MoveCameraCut);
      return SetOpenPhase(open.lineSpriteList.empty() ? ResetCamera : MoveCameraLine);
    case MoveCameraLine:
      if (!begins) return SetOpenPhase(AnimationLine);
      look((GetPositionStage(open.ID) + GetPositionStage(line().connectStageInfo->ID)) * 0.5f);
      return MoveDistanceCamera(effectDistance(), MOVE_TIME, Mode::InOutQuad);
    case AnimationLine:
      if (begins) {
        if (line().sprite != nullptr) line().sprite->Play(MapBoardLine::WaitTime::Normal, false);
      } else if ((line().sprite == nullptr || !line().sprite->IsAnimating()) && CountDown()) {
        SetOpenPhase(MovecameraStage);
      }
      return;
    case MovecameraStage:
      if (begins) {
        look(square()->GetPosition());
        if (!square()->IsWaiting()) open.waitTime = WAIT_TIME;
      } else if (!IsPositionMovingCamera() && CountDown()) {
        square()->IsWaiting() ? SetOpenPhase(AnimationStage) : NextLine();
      }
      return;
    case AnimationStage:
      if (begins) {
        square()->Play(false);
        if (open.stageCount + 1 < std::ssize(open.stageSpriteList)) open.waitTime = WAIT_TIME;
      } else if (!square()->IsPlaying() && CountDown()) {
        NextLine();
      }
      return;
    case ResetCamera:
      if (begins) {
        MovePositionCamera(ClampPosition(GetPositionCamera()), MOVE_TIME_DISTANCE, Mode::InOutQuad, false);
        return MoveDistanceCamera(f_copyDistance, MOVE_TIME_DISTANCE, Mode::InOutQuad);
      }
      if (IsPositionMovingCamera()) return;
      SetTextureSizeCharacterThumbnail(TextureSize::X256);
      f_copyDistance = -1;
      return EndEffect();
  }
}

// A single square

void MapBoard::PlayStageUnlock() {
  const bool moving = IsPositionMovingCamera();
  switch (GetPhaseTime()) {
    case 0:
      f_stageSprite = GetStageSprite(Work().selectedTrekkalStageID);
      if (f_stageSprite == nullptr) return EndEffect();
      f_copyDistance = GetDistanceCamera();
      MoveDistanceCamera(CAMREA_DISTANCE_UNLOCK, MOVE_TIME_DISTANCE, Mode::Sub);
      MovePositionCamera(f_stageSprite->GetPosition(), MOVE_TIME, Mode::Sub, true);
      return SetTextureSizeCharacterThumbnail(TextureSize::X512);
    case 1:
      return moving ? SetPhaseTime(1) : f_stageSprite->Play(false);
    case 2:
      if (f_stageSprite->IsPlaying()) return SetPhaseTime(2);
      return MoveDistanceCamera(std::exchange(f_copyDistance, -1), MOVE_TIME, Mode::InOutQuad);
    default:
      if (moving) return SetPhaseTime(3);
      SetTextureSizeCharacterThumbnail(TextureSize::X256);
      return EndEffect();
  }
}

void MapBoard::PlayItemOpen() {
  switch (GetPhaseTime()) {
    case 0:
      f_stageSprite = GetStageSprite(Work().selectedTrekkalStageID);
      if (f_stageSprite == nullptr) return EndEffect();
      return MovePositionCamera(f_stageSprite->GetPosition(), MOVE_TIME, Mode::Sub, true);
    case 1:
      return IsPositionMovingCamera() ? SetPhaseTime(1) : f_stageSprite->Play(false);
    default:
      if (!f_stageSprite->IsPlaying()) EndEffect();
  }
}

}  // namespace Orvane
