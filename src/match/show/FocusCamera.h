#pragma once

#include "framework/Task.h"
#include "framework/Tween.h"

#include <array>

namespace Orvane {

class AntialiasingCameraEffect;
class BlendCameraEffect;
class BloomCameraEffect;
class Camera;
class CameraParam;
class DepthOfFieldCameraEffect;
class MonoToneCameraEffect;

/// Leads a camera around a point that it looks at. `distance` and `angle` lie on the ground, `height` is that of the camera
/// itself. A value that moves ignores what is set meanwhile.
class FocusCamera final : public Task {
 public:
  using Vector3 = engine::Vector3;

  /// Without one it takes the camera of the match.
  explicit FocusCamera(Camera* camera = nullptr);

  Camera* GetCamera() const { return f_mainCamera; }
  Vector3 GetPosition() const;
  Vector3 GetRotation() const;

  void SetDistance(float distance) { Set(Value::Distance, distance); }
  void SetHeight(float height) { Set(Value::Height, height); }
  void SetFieldOfView(float fieldOfView) { Set(Value::FieldOfView, fieldOfView); }
  void SetAngle(float angle) { Set(Value::Angle, angle); }
  void SetFocusPosition(const Vector3& focusPosition);
  void SetNearClipPlane(float nearClipPlane);
  void SetFarClipPlane(float farClipPlane);
  float GetDistance() const { return Get(Value::Distance); }
  float GetHeight() const { return Get(Value::Height); }
  float GetFieldOfView() const { return Get(Value::FieldOfView); }
  float GetAngle() const { return Get(Value::Angle); }
  const Vector3& GetFocusPosition() const;

  // From the present value on, also when it is moving.
  void MoveDistance(float distance, const MoveTiming& timing) { Move(Value::Distance, distance, timing); }
  void MoveHeight(float height, const MoveTiming& timing) { Move(Value::Height, height, timing); }
  void MoveFieldOfView(float fieldOfView, const MoveTiming& timing) { Move(Value::FieldOfView, fieldOfView, timing); }
  void MoveAngle(float angle, const MoveTiming& timing) { Move(Value::Angle, angle, timing); }
  void MoveFocusPosition(const Vector3& focusPosition, const MoveTiming& timing);
  bool IsDistanceMoving() const { return TweenOf(Value::Distance).IsRunning(); }
  bool IsHeightMoving() const { return TweenOf(Value::Height).IsRunning(); }
  bool IsFieldOfViewMoving() const { return TweenOf(Value::FieldOfView).IsRunning(); }
  bool IsAngleMoving() const { return TweenOf(Value::Angle).IsRunning(); }
  bool IsFocusPositionMoving() const { return TweenOf(Value::FocusPosition).IsRunning(); }
  void CancelMoveDistance() { TweenOf(Value::Distance).CancelMove(); }
  void CancelMoveHeight() { TweenOf(Value::Height).CancelMove(); }
  void CancelMoveFieldOfView() { TweenOf(Value::FieldOfView).CancelMove(); }
  void CancelMoveAngle() { TweenOf(Value::Angle).CancelMove(); }
  void CancelMoveFocusPosition() { TweenOf(Value::FocusPosition).CancelMove(); }
  /// Any of the five.
  bool IsMoving() const;
  void CancelMove();

  void PlayShake(float shakeIntencity, int32_t shakeTime);
  void StopShake();
  bool IsShaking() const;

  // From one picture over to the next: keep the old one, give it full power, jump, and blend it out.
  void BlendStartCapture();
  void BlendClearCapture();
  void SetBlendPower(float power);
  void Blend(float power, int32_t time);
  bool IsBlending() const { return f_tweenBlendPower.IsRunning(); }

  void SetMonoTonePower(float power);
  void MoveMonoTonePower(float power, const MoveTiming& timing);
  bool IsMonoTonePowerMoving() const { return f_tweenMonoTonePower.IsRunning(); }

  // As far as the player's settings allow them.
  void EnableDepthOfFieldEffect();
  void DisableDepthOfFieldEffect();
  void EnableBloomEffect();
  void DisableBloomEffect();
  void EnableMonoToneEffect();
  void DisableMonoToneEffect();
  void EnableAntialiasingEffect();
  void DisableAntialiasingEffect();

  void OnAwake() override;
  void OnUpdate() override;
  /// For a jump that has to show in this tick.
  void ForceUpdate() { OnUpdate(); }
  void OnDestroy() override;

 private:
  enum class Value : int32_t { Distance, Height, FieldOfView, Angle, FocusPosition, Num };

  float& ValueOf(Value value) const;
  Tween& TweenOf(Value value) { return f_tweens[static_cast<size_t>(value)]; }
  const Tween& TweenOf(Value value) const { return f_tweens[static_cast<size_t>(value)]; }
  void Set(Value value, float number) { ValueOf(value) = number; }
  float Get(Value value) const { return ValueOf(value); }
  void Move(Value value, float number, const MoveTiming& timing);
  void PlaceCamera();

  engine::Ref<Camera> f_mainCamera;
  /// On the camera's object, which it outlives.
  engine::Ref<CameraParam> f_cameraParam;
  std::array<Tween, static_cast<size_t>(Value::Num)> f_tweens;
  Tween f_tweenBlendPower, f_tweenMonoTonePower;
  engine::Ref<DepthOfFieldCameraEffect> f_dofEffect;
  engine::Ref<BloomCameraEffect> f_bloomEffect;
  engine::Ref<BlendCameraEffect> f_blendEffect;
  engine::Ref<MonoToneCameraEffect> f_monoToneEffect;
  engine::Ref<AntialiasingCameraEffect> f_antialiasingEffect;
};

}  // namespace Orvane
