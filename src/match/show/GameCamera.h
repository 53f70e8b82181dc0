#pragma once

#include "engine/Delegate.h"
#include "match/show/FocusCamera.h"

#include <optional>
#include <vector>

namespace Orvane {

class FieldObject;

/// Decides how the match is seen: straight from above to aim, from high up between turns, after the ball while it runs,
/// close to whoever matters, and round the pitch at half-time. Lengths are units of the pitch, times thirtieths of a second.
class GameCamera final : public Task {
 public:
  using Vector3 = engine::Vector3;

  enum class ViewPointType : int32_t { Top, BirdsEye, Place, Tracking, FocusVertical, FocusHorizontal, FocusPenaltyArea, Demo };
  /// A random one costs a draw of the match's generator.
  enum class DemoType : int32_t { Random = -1, Angle1, Angle2, Angle3, Angle4, Num };
  using OpeningType = DemoType;
  /// What a finger does to the free camera.
  enum class ControlMode : int32_t { Roll, Move, Distance };
  using EventCallBack = engine::Delegate<void()>;
  using ProcessCallback = engine::Delegate<void(ViewPointType viewPointType)>;

  static constexpr int32_t PHASE_PLACE = 0, PHASE_BIRDS_EYE = 1, PHASE_TO_BIRDS_EYE = 2, PHASE_TOP = 3, PHASE_TO_TOP = 4,
                           PHASE_ROTATE = 5, PHASE_TRACKING = 6, PHASE_FOCUS_SHOOT = 7, PHASE_DEMO = 8, PHASE_FOCUS_VERTICAL = 9,
                           PHASE_FOCUS_HORIZONTAL = 10, PHASE_FOCUS_PENALTY_AREA = 11, PHASE_STOP = 12, PHASE_CONTROL = 13,
                           PHASE_OPENING = 14, PHASE_CUT = 15, PHASE_LOCKED = -1;
  // For those who call.
  static constexpr int32_t MOVE_TIME_TOP_TO_BIRDS_EYE = 10, MOVE_TIME_BIRDS_EYE_TO_TOP = 10, Move_TIME_TO_BIRDS_EYE = 30,
                           MOVE_TIME_FOCUS = 5, MOVE_TIME_PLACE_TO_BIRDS_EYE = 70, MOVE_TIME_TOP_TO_MORE_TOP = 9;
  static constexpr float HEIGHT_OFFSET_TOP = 0, HEIGHT_OFFSET_MORE_TOP = 45;

  /// Hears each change of view, some twice.
  void SetChangeViewPointCallback(ProcessCallback callback) { f_onViewPointChangedCallback = std::move(callback); }
  void ChangeViewPointType(ViewPointType viewPointType, bool callBackSending);
  ViewPointType GetViewPointType() const { return f_viewPointType; }

  // At once
  void Place();
  void BirdsEye();
  void Top();

  /// In the next tick; the old picture fades over the new one.
  void CutToBirdsEye();

  // With a move
  void ToTop(const MoveTiming& timing);
  void ToBirdsEye(const MoveTiming& timing);

  /// Keeps the targets in the picture, the ball above all.
  void Tracking();
  void ToBirdsEyeAndTracking(const MoveTiming& timing);
  void AddCameraLookTarget(FieldObject* fieldObject);
  void RemoveCameraLookTarget(FieldObject* fieldObject);
  void ResetCameraLookTarget() { f_cameraLookTargetList.clear(); }

  // Close to an object, and after it: along the pitch, from a side line, from beside the penalty area, after a shot. With
  // `keepHeight` the camera does not look up and down after it.
  void FocusVertical(FieldObject* fieldObject, bool keepHeight, float offsetY, const MoveTiming& timing);
  void FocusHorizontal(FieldObject* fieldObject, bool keepHeight, const MoveTiming& timing);
  void FocusPenaltyArea(FieldObject* fieldObject, bool keepHeight, bool keepCameraPosition, const MoveTiming& timing);
  void FocusShoot(const MoveTiming& timing);

  /// One angle after the other, until another view is chosen; the opening stays at its own.
  void Demo(DemoType demoType);
  void Opening(OpeningType openingType);
  /// Half round the pitch, after the direction has changed. The callback turns what stands there, on the way.
  void Rotate(EventCallBack onRotateFinished);
  void Stop() { SetPhase(PHASE_STOP); }
  void Lock() { SetPhase(PHASE_LOCKED); }
  void Control();
  void SetContolMode(ControlMode controlMode) { f_controlMode = controlMode; }
  ControlMode GetContolMode() const { return f_controlMode; }

  bool IsTop() const { return GetPhase() == PHASE_TOP; }
  bool IsMovingTop() const { return GetPhase() == PHASE_TO_TOP; }
  bool IsBirdsEye() const { return GetPhase() == PHASE_BIRDS_EYE; }
  bool IsMovingBirdsEye() const { return GetPhase() == PHASE_TO_BIRDS_EYE || GetPhase() == PHASE_CUT; }
  bool IsRotating() const { return GetPhase() == PHASE_ROTATE; }
  bool IsTracking() const { return GetPhase() == PHASE_TRACKING; }
  bool IsControlling() const { return GetPhase() == PHASE_CONTROL; }
  bool IsMoving() const { return f_focusCamera->IsMoving(); }
  Vector3 GetPosition() const { return f_focusCamera->GetPosition(); }
  FocusCamera* GetFocusCamera() const { return f_focusCamera; }
  Camera* GetCamera() const { return f_focusCamera->GetCamera(); }

  // What a view looks like
  float GetAngle(ViewPointType viewPointType) const;
  float GetDistance(ViewPointType viewPointType) const;
  float GetHeight(ViewPointType viewPointType) const;
  float GetFieldOfView(ViewPointType viewPointType) const;
  Vector3 GetFocusPosition(ViewPointType viewPointType) const;

  // Height on top of the view's own; each new view begins without.
  void SetHeightOffset(float heightOffset);
  float GetHeightOffset() const { return f_heightOffset; }
  void MoveHeightOffset(float heightOffset, const MoveTiming& timing);
  bool IsHeightOffsetMoving() const { return f_tweenHeightOffset.IsRunning(); }
  void CancelMoveHeightOffset() { f_tweenHeightOffset.CancelMove(); }

  void PlayShake(float shakeIntencity, int32_t shakeTime) { f_focusCamera->PlayShake(shakeIntencity, shakeTime); }
  void StopShake() { f_focusCamera->StopShake(); }
  bool IsShaking() const { return f_focusCamera->IsShaking(); }
  void BlendStartCapture() { f_focusCamera->BlendStartCapture(); }
  void BlendClearCapture() { f_focusCamera->BlendClearCapture(); }
  void SetBlendPower(float power) { f_focusCamera->SetBlendPower(power); }
  void Blend(float power, int32_t time) { f_focusCamera->Blend(power, time); }
  bool IsBlending() const { return f_focusCamera->IsBlending(); }
  void SetMonoTonePower(float power) { f_focusCamera->SetMonoTonePower(power); }
  void MoveMonoTonePower(float power, const MoveTiming& timing) { f_focusCamera->MoveMonoTonePower(power, timing); }
  bool IsMonoTonePowerMoving() const { return f_focusCamera->IsMonoTonePowerMoving(); }
  void EnableDepthOfFieldEffect() { f_focusCamera->EnableDepthOfFieldEffect(); }
  void DisableDepthOfFieldEffect() { f_focusCamera->DisableDepthOfFieldEffect(); }
  void EnableBloomEffect() { f_focusCamera->EnableBloomEffect(); }
  void DisableBloomEffect() { f_focusCamera->DisableBloomEffect(); }
  void EnableMonoToneEffect() { f_focusCamera->EnableMonoToneEffect(); }
  void DisableMonoToneEffect() { f_focusCamera->DisableMonoToneEffect(); }
  void EnableAntialiasingEffect() { f_focusCamera->EnableAntialiasingEffect(); }
  void DisableAntialiasingEffect() { f_focusCamera->DisableAntialiasingEffect(); }

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;
  using Task::Exit;
  void Exit() override;

 private:
  void Enter(ViewPointType viewPointType, int32_t phase);
  void MoveInto(ViewPointType viewPointType, const Vector3& focusPosition, const MoveTiming& timing);
  void Follow(ViewPointType viewPointType, int32_t phase, FieldObject* fieldObject, bool keepHeight, const Vector3& offset,
              const MoveTiming& timing);
  void ShowDemo(DemoType demoType, int32_t phase);
  void UpdateTracking();
  void UpdateFocusShoot();
  void UpdateFocus();
  void UpdateDemo();
  void UpdateRotation();
  void UpdateControl();
  std::optional<float> CalcHeightOfShoot(const Vector3& focusPosition) const;

  engine::Ref<FocusCamera> f_focusCamera;
  ViewPointType f_viewPointType = ViewPointType::Top;
  /// So narrow that heights hardly show; wider on long screens.
  float f_orthographicFov = 42.9075927734375f;
  EventCallBack f_onRotateFinished;
  ProcessCallback f_onViewPointChangedCallback;
  std::vector<engine::Ref<FieldObject>> f_cameraLookTargetList;
  Vector3 f_focusPosition, f_focusPositionOffset;
  float f_angle = 0;
  engine::Ref<FieldObject> f_focusFieldObject;
  bool f_focusKeptHeightEnabled = false, f_focusKeptPositionEnabled = false;
  float f_focusKeptHeight = 0;
  DemoType f_demoType = DemoType::Random;
  float f_heightOffset = 0;
  Tween f_tweenHeightOffset;

  ControlMode f_controlMode = ControlMode::Roll;
  std::optional<Vector3> f_controlTouchPosition;
  Vector3 f_controlPosition;
  float f_controlAngle = 0, f_controlHeight = 0, f_controlDistance = 0;
};

}  // namespace Orvane
