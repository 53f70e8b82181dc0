/*
 * Wraps an engine camera, either one found on the object or one it adds, and passes settings and
 * questions on to it. Without an engine camera, setters do nothing and most getters answer with
 * zero values. UpdateMove drives the tweens for field of view and projection; the late update
 * moves the shake on and drops the frame's raycast result. Conversions to and from the screen
 * allow for a camera that draws at low resolution. Exit removes what was added here and leaves
 * what was there before.
 */
#include "graphics/Camera.h"

#include "engine/Camera.h"
#include "engine/Colliders.h"
#include "engine/Drawing.h"
#include "engine/Random.h"
#include "engine/SoundComponents.h"
#include "framework/Mathf.h"
#include "framework/SystemConfig.h"
#include "graphics/Display.h"

namespace Orvane {

using engine::Ray;
using engine::Rect;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

DEFINE_CLASS(Camera, TransformableObject, "Camera")

namespace {

/// A value of the engine's camera; nothing when there is none.
template <class Member, class... Arguments>
auto Ask(const engine::Camera* camera, Member member, const Arguments&... arguments) {
  using Value = std::decay_t<std::invoke_result_t<Member, const engine::Camera&, const Arguments&...>>;
  // Value is the plain type behind the reference that invoke gives for a member, so a copy is
  // returned and the empty case yields 0, false or a zero vector.
  return camera != nullptr ? Value(std::invoke(member, *camera, arguments...)) : Value();
}

// The type is deduced from the member alone, so an argument such as 0 converts to the member's own
// type.
template <class Value>
void Set(engine::Camera* camera, Value engine::Camera::*member, const std::type_identity_t<Value>& value) {
  if (camera != nullptr) camera->*member = value;
}

// The remainder keeps the shift below 32, beyond which it would be undefined: layer 33 gives bit
// 1, and -1 gives bit 31.
uint32_t BitOf(int32_t layer) { return 1u << (static_cast<uint32_t>(layer) % 32); }

Vector2 ScreenSize() {
  const auto& screen = engine::Drawing::Current().screen();
  return {static_cast<float>(screen->width()), static_cast<float>(screen->height())};
}

}  // namespace

// Life

void Camera::OnAwake() {
  // Read before the object is renamed below, so that Exit can give the name back.
  f_defaultName = name();
  TransformableObject::OnAwake();
  SetName("Camera");
  f_object = sceneObject();
  f_engineCamera = GetComponent<engine::Camera>();
  f_audioListener = GetComponent<engine::AudioListener>();
  // Decides in Exit between destroying the whole object and removing only what was added.
  f_createdCamera = f_engineCamera == nullptr;
  if (f_createdCamera) {
    f_engineCamera = f_object->AddComponent<engine::Camera>();
    f_defaultName = "Camera";
  } else {
    // Noted before a listener may be added below, so Exit removes such a listener but keeps one
    // that was already there.
    const auto components = f_object->components();
    f_alreayBindComponents.assign(components.begin(), components.end());
  }
  if (f_audioListener == nullptr) f_audioListener = f_object->AddComponent<engine::AudioListener>();
  f_engineCamera->allowHDR = false;
  f_engineCamera->allowMSAA = false;
  FindEffects();
}

void Camera::HandleDestroy() {
  DisableLowResolution();
  DeleteRenderTexture();
}

void Camera::Exit() {
  DisableLowResolution();
  if (!f_object) return;
  if (f_createdCamera) return scene().Destroy(f_object);
  const auto all = f_object->components();
  // Loops over a copy, because destroying components may change the object's own list.
  for (engine::Component* component : std::vector(all.begin(), all.end())) {
    const auto isBound = [component](const auto& bound) { return bound == component; };
    if (std::ranges::none_of(f_alreayBindComponents, isBound)) scene().Destroy(component);
  }
  if (!f_defaultName.empty()) SetName(f_defaultName);
  // Comes last, since the steps before still use this object's fields.
  scene().Destroy(this);
}

void Camera::OnLateUpdate() {
  TransformableObject::OnLateUpdate();
  UpdateShake();
  // Ends the validity of the stored hit, so the next Raycast casts anew.
  if (std::exchange(f_raycastUsed, false)) f_hitGameObject = nullptr;
}

engine::Component* Camera::AddComponent(const engine::ClassInfo& type) {
  return f_object ? f_object->AddComponent(type) : nullptr;
}

void Camera::SetShown(bool shown) {
  f_visible = shown;
  if (f_object) f_object->SetActive(shown);
}

// Settings

void Camera::SetDefaultSetting(TargetMode mode, bool audioListenerEnable) {
  audioListenerEnable ? EnableAudioListener() : DisableAudioListener();
  // Other modes change nothing but the audio listener.
  if (mode != TargetMode::Target3D && mode != TargetMode::Target2D) return;
  const bool deep = mode == TargetMode::Target3D;
  const SystemConfig::Layer layer = systemConfig() != nullptr ? systemConfig()->layer : SystemConfig::Layer();
  SetClearFlag(deep ? ClearFlags::SolidColor : ClearFlags::Depth);
  // AddRenderLayer only adds bits, so without clearing, the earlier layers would stay visible.
  ClearRenderLayer();
  AddRenderLayer(deep ? layer.default3D : layer.default2D);
  SetProjectionMode(deep ? ProjectionMode::Perspective : ProjectionMode::Orthographic);
  if (deep) {
    SetFieldOfView(90);
    SetBackGroundColor({198, 254, 248});
  } else {
    SetOrthographicSize(480);
  }
  SetNearClipPlane(deep ? 0.1f : -1000);
  SetFarClipPlane(1000);
  SetRect({0, 0, 1, 1});
  SetDepth(deep ? -1 : 0);
  SetRenderingPath(RenderingPath::VertexLit);
}

void Camera::SetClearFlag(ClearFlags clearFlag) {
  // Values outside the range leave the flag as it was. The cast needs both enums to number their
  // entries alike.
  if (clearFlag >= ClearFlags::Skybox && clearFlag <= ClearFlags::Nothing)
    Set(GetEngineCamera(), &engine::Camera::clearFlag, static_cast<engine::ClearFlag>(clearFlag));
}

void Camera::AddRenderLayer(int32_t layer) {
  if (engine::Camera* camera = GetEngineCamera()) camera->cullingMask |= BitOf(layer);
}
void Camera::RemoveRenderLayer(int32_t layer) {
  if (engine::Camera* camera = GetEngineCamera()) camera->cullingMask &= ~BitOf(layer);
}
bool Camera::CheckRenderLayer(int32_t layer) const {
  // Without a camera the mask is 0, so the answer is false for every layer.
  return (Ask(GetEngineCamera(), &engine::Camera::cullingMask) & BitOf(layer)) != 0;
}
void Camera::ClearRenderLayer() { Set(GetEngineCamera(), &engine::Camera::cullingMask, 0); }

void Camera::SetBackGroundColor(const Color& color) {
  Set(GetEngineCamera(), &engine::Camera::backgroundColor, color.ToEngineColor());
}

void Camera::SetProjectionMode(ProjectionMode projectionMode) {
  Set(GetEngineCamera(), &engine::Camera::orthographic, projectionMode == ProjectionMode::Orthographic);
}
Camera::ProjectionMode Camera::GetProjectionMode() const {
  return Ask(GetEngineCamera(), &engine::Camera::orthographic) ? ProjectionMode::Orthographic : ProjectionMode::Perspective;
}

void Camera::SetRenderingPath(RenderingPath renderingPath) {
  Set(GetEngineCamera(), &engine::Camera::renderingPath, static_cast<int32_t>(renderingPath));
}

void Camera::SetFieldOfView(float value) { Set(GetEngineCamera(), &engine::Camera::fieldOfView, value); }
// Answers 1 rather than 0 without a camera; CalcFocalLength divides by a tangent of this value,
// which would be zero for 0.
float Camera::GetFieldOfView() const {
  const engine::Camera* camera = GetEngineCamera();
  return camera != nullptr ? camera->fieldOfView : 1;
}
void Camera::SetNearClipPlane(float value) { Set(GetEngineCamera(), &engine::Camera::nearClipPlane, value); }
float Camera::GetNearClipPlane() const { return Ask(GetEngineCamera(), &engine::Camera::nearClipPlane); }
void Camera::SetFarClipPlane(float value) { Set(GetEngineCamera(), &engine::Camera::farClipPlane, value); }
float Camera::GetFarClipPlane() const { return Ask(GetEngineCamera(), &engine::Camera::farClipPlane); }
float Camera::GetDepth() const { return Ask(GetEngineCamera(), &engine::Camera::depth); }
void Camera::SetOrthographicSize(float size) { Set(GetEngineCamera(), &engine::Camera::orthographicSize, size); }
float Camera::GetOrthographicSize() const { return Ask(GetEngineCamera(), &engine::Camera::orthographicSize); }

void Camera::SetRect(const Rect& rect) { Set(GetEngineCamera(), &engine::Camera::rect, rect); }
Rect Camera::GetRect() const { return Ask(GetEngineCamera(), &engine::Camera::rect); }
void Camera::SetPixelRect(const Rect& rect) {
  if (engine::Camera* camera = GetEngineCamera()) camera->SetPixelRect(rect);
}
Rect Camera::GetPixelRect() const { return Ask(GetEngineCamera(), &engine::Camera::pixelRect); }
int32_t Camera::GetPixelWidth() const { return Ask(GetEngineCamera(), &engine::Camera::pixelWidth); }
int32_t Camera::GetPixelHeight() const { return Ask(GetEngineCamera(), &engine::Camera::pixelHeight); }

void Camera::EnableAudioListener() {
  if (f_audioListener) f_audioListener->SetEnabled(true);
}
void Camera::DisableAudioListener() {
  if (f_audioListener) f_audioListener->SetEnabled(false);
}
bool Camera::IsAudioListenerEnabled() const { return f_audioListener && f_audioListener->enabled(); }

// Moves

void Camera::UpdateMove() {
  TransformableObject::UpdateMove();
  if (f_tweenFieldOfView.Update()) SetFieldOfView(f_tweenFieldOfView.GetProgress().x);
  // While the blend runs, its matrix replaces the camera's own. The first update after it ends
  // finds the flag still set and switches the mode once.
  if (f_tweenProjectionBlend.Update()) {
    f_editedProjectionMatrix = true;
    if (engine::Camera* camera = GetEngineCamera()) camera->SetProjectionMatrix(f_tweenProjectionBlend.GetProgress());
  } else if (f_editedProjectionMatrix) {
    SwitchProjection();
  }
}

void Camera::MoveFieldOfView(float value, const MoveTiming& timing) {
  // Times below 1 set the value at once, without a tween.
  if (timing.time < 1) return SetFieldOfView(value);
  // The tween works on vectors; only x carries the angle.
  f_tweenFieldOfView.Move({GetFieldOfView(), 0, 0}, {value, 0, 0}, timing.time, timing.mode, timing.loopType, timing.delayTime);
}

void Camera::UpdatePosition() {
  // The shake is a separate term and does not enter f_position, so setting it to zero brings back
  // the exact resting place.
  sceneObject()->SetLocalPosition(f_position + f_positionOffset + f_positionAttachment + f_shakePosition);
}

// The intensity falls by the same amount each late update: 6 over a time of 3 shakes with 6, 4 and
// 2, and the fourth update ends it. A time of -1 shakes without decay until StopShake.
void Camera::PlayShake(float intensity, int32_t time) {
  f_shakeIntensity = intensity;
  f_shakeTime = time;
  // Without a length it ends with its first frame.
  if (time != -1) f_shakeDecay = time > 0 ? intensity / static_cast<float>(time) : intensity;
  f_runningShake = true;
}

void Camera::UpdateShake() {
  if (!f_runningShake) return;
  // Tested before the offset is drawn, so the update that ends the shake still runs once more with
  // a zero offset and puts the camera back.
  f_runningShake = f_shakeIntensity > 0;
  f_shakePosition = f_runningShake ? engine::Random::Get().InsideUnitSphere() * f_shakeIntensity : Vector3();
  UpdatePosition();
  if (f_runningShake && f_shakeTime != -1) f_shakeIntensity -= f_shakeDecay;
}

void Camera::StopShake() {
  if (!std::exchange(f_runningShake, false)) return;
  f_shakePosition = {};
  UpdatePosition();
}

// Changes between perspective and orthographic by moving from one projection matrix to the other.
// The target's field of view or size is set at once, but the mode keeps its old value until
// SwitchProjection, so GetProjectionMode answers the old one during the blend.
void Camera::ProjectionBlend(ProjectionMode projectionMode, const MoveTiming& timing) {
  engine::Camera* camera = GetEngineCamera();
  if (camera == nullptr || projectionMode == GetProjectionMode()) return;
  // The distance is measured from the world's origin.
  const float distance = sceneObject()->position().Length(), aspect = camera->aspect();
  const float nearPlane = camera->nearClipPlane, farPlane = camera->farClipPlane;
  // Read before the field of view or size changes below, so that the blend begins with the picture
  // now shown.
  const engine::Matrix4 start = camera->projectionMatrix();
  engine::Matrix4 end;
  if (projectionMode == ProjectionMode::Perspective) {
    // The angle that shows the same height at that distance: size 10 at distance 10 gives twice
    // the arc tangent of 1, which is 90 degrees.
    SetFieldOfView(2 * Mathf::Atan(camera->orthographicSize / distance) * Mathf::Rad2Deg);
    end = engine::Matrix4::Perspective(camera->fieldOfView, aspect, nearPlane, farPlane);
  } else {
    const float height = distance * Mathf::Tan(camera->fieldOfView / 2);
    SetOrthographicSize(height);
    end = engine::Matrix4::Orthographic(-aspect * height, aspect * height, -height, height, nearPlane, farPlane);
  }
  f_tweenProjectionBlend.Move(start, end, timing.time, timing.mode, timing.loopType, timing.delayTime);
}

// Flips the mode, so it counts on the old one still being set; a second call would flip it back.
// The callers guard against that with f_editedProjectionMatrix, which is cleared here. After the
// reset the camera's projection follows its own settings again.
void Camera::SwitchProjection() {
  f_editedProjectionMatrix = false;
  const bool deep = GetProjectionMode() == ProjectionMode::Perspective;
  SetProjectionMode(deep ? ProjectionMode::Orthographic : ProjectionMode::Perspective);
  if (engine::Camera* camera = GetEngineCamera()) camera->ResetProjectionMatrix();
}

// A blend that has begun jumps to its target mode. One that has not yet set a matrix leaves the
// mode as it was.
void Camera::CancelBlendProjection() {
  f_tweenProjectionBlend.CancelMove();
  if (f_editedProjectionMatrix) SwitchProjection();
}

// Aiming

Vector3 Camera::GetLookAtRotation(const Vector3& position) {
  // The object is turned only to read the angles; without UpdateRotation afterwards it would stay
  // turned.
  sceneObject()->LookAt(position);
  const Vector3 rotation = sceneObject()->localEulerAngles();
  UpdateRotation();
  return rotation;
}

Vector3 Camera::GetLookAtRotationWithCorrect(const Vector3& position) {
  const Vector3 to = GetLookAtRotation(position);
  return {CorrectAngle(f_rotation.x, to.x), CorrectAngle(f_rotation.y, to.y), CorrectAngle(f_rotation.z, to.z)};
}

// Gives b, moved by one full turn where that makes the way from a shorter. From 350 to 10 it gives
// 370, a turn of 20 instead of 340; from 10 to 350 it gives -10. At exactly half a turn b stays as
// it is.
float Camera::CorrectAngle(float a, float b) {
  if (a > b) return a - b <= b + 360 - a ? b : b + 360;
  if (a < b) return b - a <= a + 360 - b ? b : b - 360;
  return b;
}

// From the world to the screen and back

Vector3 Camera::WorldToViewportPosition(const Vector3& position) const {
  return Ask(GetEngineCamera(), &engine::Camera::WorldToViewportPoint, position);
}
Vector3 Camera::ViewportToWorldPosition(const Vector3& position) const {
  return Ask(GetEngineCamera(), &engine::Camera::ViewportToWorldPoint, position);
}
Vector3 Camera::ViewportToScreenPosition(const Vector3& position) const {
  return Ask(GetEngineCamera(), &engine::Camera::ViewportToScreenPoint, position);
}
Ray Camera::ViewportPositionToRay(const Vector3& position) const {
  return Ask(GetEngineCamera(), &engine::Camera::ViewportPointToRay, position);
}

Vector3 Camera::WorldToScreenPosition(const Vector3& position) const {
  const Vector3 viewport = WorldToViewportPosition(position);
  // At low resolution the engine's answer would be in pixels of the small picture. The viewport
  // share is scaled to the real screen instead: 0.5 on a width of 1920 gives 960.
  if (!IsLowResolution()) return ViewportToScreenPosition(viewport);
  const Vector2 screen = ScreenSize();
  return {viewport.x * screen.x, viewport.y * screen.y, viewport.z};
}

Vector3 Camera::ScreenToViewportPosition(const Vector3& position) const {
  if (!IsLowResolution()) return Ask(GetEngineCamera(), &engine::Camera::ScreenToViewportPoint, position);
  const Vector2 screen = ScreenSize();
  return {position.x / screen.x, position.y / screen.y, position.z};
}

// Leads from the real screen through the viewport to the pixels the engine camera counts in. With
// a screen 1920 wide and a picture of 960, x 960 becomes 0.5 and then 480.
Vector3 Camera::ScreenToOwnPixels(const Vector3& position) const {
  return IsLowResolution() ? ViewportToScreenPosition(ScreenToViewportPosition(position)) : position;
}
Vector3 Camera::ScreenToWorldPosition(const Vector3& position) const {
  return Ask(GetEngineCamera(), &engine::Camera::ScreenToWorldPoint, ScreenToOwnPixels(position));
}
Ray Camera::ScreenPositionToRay(const Vector3& position) const {
  return Ask(GetEngineCamera(), &engine::Camera::ScreenPointToRay, ScreenToOwnPixels(position));
}

SceneObject* Camera::Raycast(const Vector3& position, std::string_view tag) {
  // Only the first call casts. Later ones before the next OnLateUpdate get its answer, whatever
  // position or tag they pass.
  if (std::exchange(f_raycastUsed, true)) return f_hitGameObject;
  SceneObject* hit = engine::physics::Raycast(ScreenPositionToRay(WorldToScreenPosition(position))).object;
  // An empty tag accepts any object; a hit with another tag is stored as null.
  f_hitGameObject = hit != nullptr && (tag.empty() || hit->tag == tag) ? hit : nullptr;
  return f_hitGameObject;
}

SceneObject* Camera::GetGameObjectByScreenPosition(const Vector3& position) const {
  // Only layers this camera draws can be hit. Unlike Raycast, this casts on each call and leaves
  // the stored hit alone.
  const uint32_t layers = Ask(GetEngineCamera(), &engine::Camera::cullingMask);
  SceneObject* hit = engine::physics::Raycast(ScreenPositionToRay(position), layers).object;
  return hit != nullptr && hit->activeInHierarchy() ? hit : nullptr;
}

float Camera::CalcFocalLength(float aperture) const {
  const Vector2 screen = ScreenSize(), range = Display::GetInstance()->GetRangeArea();
  // On an upright screen the height follows from the width: 1000 by 2000 with a range 640 wide
  // gives 1280. Otherwise the height of the range is used as it is.
  const float length = screen.y > screen.x ? screen.y / screen.x * range.x : range.y;
  return length / range.x * 0.5f / (Mathf::Tan(GetFieldOfView() / 2) / aperture);
}

float Camera::CalcFieldOfView(float aperture, float focalLength) {
  const Vector2 screen = ScreenSize();
  // Long side over short side, so it is at least 1 whichever way the screen is turned. On 2000 by
  // 1000 it is 2; with aperture 1 and focal length 1 the arc tangent is taken of 1, which gives 90
  // degrees.
  const float ratio = Mathf::Max(screen.x, screen.y) / Mathf::Min(screen.x, screen.y);
  return 2 * Mathf::Atan(0.5f / (focalLength / ratio) * aperture) * Mathf::Rad2Deg;
}

}  // namespace Orvane
