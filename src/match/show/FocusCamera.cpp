/*
 * Steers a camera around a focus point and switches its picture effects. The setters and moves for
 * distance, height, angles, focus and clip planes write into a CameraParam component. OnUpdate
 * lets the running tweens write their progress there and then places the camera from it, so a set
 * value shows at the next update, or at once through ForceUpdate. OnAwake has to run first, since
 * those setters use the component without a check. An effect that the camera lacks stays null, and
 * its methods then do nothing.
 */
#include "match/show/FocusCamera.h"

#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/CameraEffects.h"
#include "graphics/DepthOfFieldCameraEffect.h"
#include "graphics/ObjectHelpers.h"
#include "match/core/Ground.h"
#include "player/LocalSaveData.h"

namespace Orvane {

using engine::Vector3;
using EffectType = Camera::EffectType;

FocusCamera::FocusCamera(Camera* camera) : f_mainCamera(camera) {}

void FocusCamera::OnAwake() {
  SetName("FocusCamera");
  // A camera that was passed in keeps its clear flag and visibility; only the one from the work
  // area is prepared here.
  if (f_mainCamera == nullptr) {
    f_mainCamera = Work().cameras[Define::CAMERA_OBJECT];
    f_mainCamera->SetClearFlag(Camera::ClearFlags::Skybox);
    f_mainCamera->SetFarClipPlane(Define::GAME_CAMERA_FAR_CLIP_PLANE);
    f_mainCamera->Show();
  }
  f_cameraParam = static_cast<CameraParam*>(f_mainCamera->AddComponent(CameraParam::Class()));
  // These four are looked up and may be missing, while antialiasing is added. Only blending is
  // switched on here; the others wait for their Enable methods.
  f_dofEffect = f_mainCamera->GetEffect<DepthOfFieldCameraEffect>();
  f_bloomEffect = f_mainCamera->GetEffect<BloomCameraEffect>();
  f_blendEffect = f_mainCamera->GetEffect<BlendCameraEffect>();
  f_monoToneEffect = f_mainCamera->GetEffect<MonoToneCameraEffect>();
  f_antialiasingEffect = f_mainCamera->AddEffect<AntialiasingCameraEffect>();
  if (f_blendEffect != nullptr) f_mainCamera->EnableEffect(EffectType::Blend);
  if (f_dofEffect != nullptr) f_dofEffect->BindFocusObject();
}

void FocusCamera::OnDestroy() {
  // The component sits on the camera's object, which this task does not destroy, so it is removed
  // by hand. With the pointer cleared, a later OnUpdate returns at its first line.
  if (f_cameraParam != nullptr) f_cameraParam->scene().Destroy(f_cameraParam);
  f_cameraParam = nullptr;
}

void FocusCamera::OnUpdate() {
  if (f_cameraParam == nullptr) return;
  // The focus position is a vector and is handled below; these four travel in the x of their
  // tween.
  for (const Value value : {Value::Distance, Value::Height, Value::FieldOfView, Value::Angle})
    if (TweenOf(value).Update()) Set(value, TweenOf(value).GetProgress().x);
  if (Tween& tween = TweenOf(Value::FocusPosition); tween.Update()) f_cameraParam->focusPosition = tween.GetProgress();
  // A captured picture is dropped once no blend runs and the power is 0, so after a capture the
  // power has to be raised before the next update.
  if (f_blendEffect != nullptr) {
    if (f_tweenBlendPower.Update()) f_blendEffect->power = f_tweenBlendPower.GetProgress().x;
    else if (f_blendEffect->power == 0) f_blendEffect->ClearCapture();
  }
  if (f_tweenMonoTonePower.Update()) SetMonoTonePower(f_tweenMonoTonePower.GetProgress().x);
  PlaceCamera();
}

void FocusCamera::PlaceCamera() {
  if (f_mainCamera == nullptr) return;
  const CameraParam& param = *f_cameraParam;
  const Vector3& focus = param.focusPosition;
  f_mainCamera->SetFieldOfView(param.fieldOfView);
  f_mainCamera->SetNearClipPlane(param.nearClipPlane);
  f_mainCamera->SetFarClipPlane(param.farClipPlane);
  f_mainCamera->SetPosition(Ground::Point(focus, param.angle, param.distance, param.height));
  f_mainCamera->LookAt(focus);
  if (f_dofEffect != nullptr) f_dofEffect->SetFocusObjectPositon(focus, false);
}

Vector3 FocusCamera::GetPosition() const { return f_mainCamera->GetPosition(); }
Vector3 FocusCamera::GetRotation() const { return f_mainCamera->GetRotation(); }

// Values

float& FocusCamera::ValueOf(Value value) const {
  // In the order of Value, which is the index. FocusPosition has no entry here and must not be
  // passed in.
  static constexpr float CameraParam::*FIELDS[] = {&CameraParam::distance, &CameraParam::height, &CameraParam::fieldOfView,
                                                   &CameraParam::angle};
  return f_cameraParam.get()->*FIELDS[static_cast<size_t>(value)];
}
void FocusCamera::SetFocusPosition(const Vector3& focusPosition) { f_cameraParam->focusPosition = focusPosition; }
const Vector3& FocusCamera::GetFocusPosition() const { return f_cameraParam->focusPosition; }
void FocusCamera::SetNearClipPlane(float nearClipPlane) { f_cameraParam->nearClipPlane = nearClipPlane; }
void FocusCamera::SetFarClipPlane(float farClipPlane) { f_cameraParam->farClipPlane = farClipPlane; }

void FocusCamera::Move(Value value, float number, const MoveTiming& timing) {
  Tween& tween = TweenOf(value);
  // Cancelled first, so that the old move can't write any more and the new one starts from the
  // present value. Where the tween's Move returns false, the target is set at once.
  tween.CancelMove();
  if (!tween.Move({Get(value), 0, 0}, {number, 0, 0}, timing)) Set(value, number);
}
void FocusCamera::MoveFocusPosition(const Vector3& focusPosition, const MoveTiming& timing) {
  Tween& tween = TweenOf(Value::FocusPosition);
  tween.CancelMove();
  if (!tween.Move(GetFocusPosition(), focusPosition, timing)) SetFocusPosition(focusPosition);
}
// Blending and monotone run on tweens of their own: they don't count here, and CancelMove leaves
// them going.
bool FocusCamera::IsMoving() const { return std::ranges::any_of(f_tweens, &Tween::IsRunning); }
void FocusCamera::CancelMove() {
  for (Tween& tween : f_tweens) tween.CancelMove();
}

// Effects

void FocusCamera::PlayShake(float shakeIntencity, int32_t shakeTime) { f_mainCamera->PlayShake(shakeIntencity, shakeTime); }
void FocusCamera::StopShake() {
  // IsShaking also answers false without a camera, so the pointer needs no check of its own.
  if (IsShaking()) f_mainCamera->StopShake();
}
bool FocusCamera::IsShaking() const { return f_mainCamera != nullptr && f_mainCamera->IsShaking(); }

void FocusCamera::BlendStartCapture() {
  if (f_blendEffect != nullptr) f_blendEffect->StartCapture();
}
void FocusCamera::BlendClearCapture() {
  if (f_blendEffect != nullptr) f_blendEffect->ClearCapture();
}
void FocusCamera::SetBlendPower(float power) {
  if (f_blendEffect != nullptr) f_blendEffect->SetVolume(power);
}
void FocusCamera::Blend(float power, int32_t time) {
  // Starts from the power the effect has now, so SetBlendPower has to come before it.
  if (f_blendEffect != nullptr) f_tweenBlendPower.Move({f_blendEffect->power, 0, 0}, {power, 0, 0}, {time});
}

void FocusCamera::SetMonoTonePower(float power) {
  if (f_monoToneEffect != nullptr) f_monoToneEffect->power = power;
}
void FocusCamera::MoveMonoTonePower(float power, const MoveTiming& timing) {
  if (f_monoToneEffect != nullptr) f_tweenMonoTonePower.Move({f_monoToneEffect->power, 0, 0}, {power, 0, 0}, timing);
}

void FocusCamera::EnableDepthOfFieldEffect() {
  if (f_dofEffect == nullptr) return;
  const LocalSaveData::Config& config = Work().localSaveData->config;
  // Called again after the setting was switched off, this turns the effect off too.
  if (!config.visualEffectEnabled) return DisableDepthOfFieldEffect();
  f_mainCamera->EnableEffect(EffectType::DepthOfField);
  // Low and Middle quality share the coarse values with a blur of 1; any other quality takes the
  // finer focus and a blur of 2.
  const bool coarse = config.renderQuality == Define::RenderQuality::Low || config.renderQuality == Define::RenderQuality::Middle;
  f_dofEffect->focalSize = coarse ? 0.5f : 0.145f;
  f_dofEffect->aperture = coarse ? 0.8f : 0.802f;
  f_dofEffect->maxBlurSize = coarse ? 1 : 2;
  f_dofEffect->blurSampleCount = DepthOfFieldCameraEffect::BlurSampleCount::Low;
  f_dofEffect->nearBlur = false;
  f_dofEffect->BindFocusObject();
}
void FocusCamera::DisableDepthOfFieldEffect() {
  if (f_dofEffect != nullptr) f_mainCamera->DisableEffect(EffectType::DepthOfField);
}

void FocusCamera::EnableBloomEffect() {
  if (f_bloomEffect == nullptr) return;
  if (!Work().localSaveData->systemSetting.camera.enabledBloom) return DisableBloomEffect();
  f_mainCamera->EnableEffect(EffectType::Bloom);
  f_bloomEffect->threshold = 0.4f;
  f_bloomEffect->intensity = 0.5f;
  f_bloomEffect->blurSize = 3;
  f_bloomEffect->blurIterations = 2;
  f_bloomEffect->resolution = BaseCameraEffect::Resolution::Eighth;
}
void FocusCamera::DisableBloomEffect() {
  if (f_bloomEffect != nullptr) f_mainCamera->DisableEffect(EffectType::Bloom);
}

void FocusCamera::EnableMonoToneEffect() {
  // No setting is asked here, unlike for depth of field, bloom and antialiasing.
  if (f_monoToneEffect != nullptr) f_mainCamera->EnableEffect(EffectType::MonoTone);
}
void FocusCamera::DisableMonoToneEffect() {
  if (f_monoToneEffect != nullptr) f_mainCamera->DisableEffect(EffectType::MonoTone);
}

void FocusCamera::EnableAntialiasingEffect() {
  if (f_antialiasingEffect == nullptr) return;
  if (Work().localSaveData->systemSetting.camera.enabledAntialiasing) f_mainCamera->EnableEffect(EffectType::Antialiasing);
  else DisableAntialiasingEffect();
}
void FocusCamera::DisableAntialiasingEffect() {
  if (f_antialiasingEffect != nullptr) f_mainCamera->DisableEffect(EffectType::Antialiasing);
}

}  // namespace Orvane
