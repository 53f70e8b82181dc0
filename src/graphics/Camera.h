#pragma once

#include "framework/Color.h"
#include "framework/Task.h"
#include "graphics/TransformableObject.h"

#include <memory>

namespace engine {
class AudioListener;
class Camera;
class Material;
class RenderTexture;
class Texture2D;
enum class RenderTextureFormat : int32_t;
enum class RenderTextureReadWrite : int32_t;
enum class TextureFilter : int32_t;
}  // namespace engine

namespace Orvane {

class BaseCameraEffect;

/// One view of the game: projection, layers, draw order, shakes, aiming, the way from screen to world and back, image
/// effects, and pictures taken of what it sees.
class Camera : public TransformableObject {
 public:
  DECLARE_CLASS()
  using RenderTextureFormat = engine::RenderTextureFormat;
  using RenderTextureReadWrite = engine::RenderTextureReadWrite;
  using MaterialPtr = std::shared_ptr<engine::Material>;
  using RenderTexturePtr = std::shared_ptr<engine::RenderTexture>;
  using PicturePtr = std::shared_ptr<engine::Texture2D>;

  enum class TargetMode : int32_t { Target3D, Target2D, Num };
  enum class ProjectionMode : int32_t { Perspective, Orthographic, Num };
  enum class ClearFlags : int32_t { Skybox, SolidColor, Depth, Nothing };
  enum class RenderingPath : int32_t { UsePlayerSettings = -1, VertexLit, Forward, DeferredLighting, DeferredShading };
  enum class EffectType : int32_t {
    Blur, Bloom, Mosaic, RasterScroll, Outline, TiltShift, DepthOfFieldLegacy, DepthOfField, Blend, MotionBlur, MonoTone,
    Antialiasing, Capture, ColorCorrection, Num
  };

  engine::Camera* GetEngineCamera() const { return f_engineCamera; }
  engine::SceneObject* GetGameObject() const { return f_object; }
  engine::Component* AddComponent(const engine::ClassInfo& type);
  void Show() { SetShown(true); }
  void Hide() { SetShown(false); }
  bool IsShown() const { return f_visible; }
  /// An object that had a camera of its own before stays, as it was then.
  void Exit() override;

  /// What a view of the pitch or of layouts begins with.
  void SetDefaultSetting(TargetMode mode, bool audioListenerEnable);
  void SetClearFlag(ClearFlags clearFlag);
  /// Layers count modulo 32.
  void AddRenderLayer(int32_t layer);
  void RemoveRenderLayer(int32_t layer);
  bool CheckRenderLayer(int32_t layer) const;
  void ClearRenderLayer();
  void SetBackGroundColor(const Color& color);
  void SetProjectionMode(ProjectionMode projectionMode);
  ProjectionMode GetProjectionMode() const;
  void SetRenderingPath(RenderingPath renderingPath);
  /// Vertical, in degrees.
  void SetFieldOfView(float value);
  float GetFieldOfView() const;
  void SetNearClipPlane(float value);
  float GetNearClipPlane() const;
  void SetFarClipPlane(float value);
  float GetFarClipPlane() const;
  /// Higher ones draw later.
  void SetDepth(float depth);
  float GetDepth() const;
  /// Half the height that it sees.
  void SetOrthographicSize(float size);
  float GetOrthographicSize() const;
  /// The part of the screen: of 1, or in pixels.
  void SetRect(const engine::Rect& rect);
  engine::Rect GetRect() const;
  void SetPixelRect(const engine::Rect& rect);
  engine::Rect GetPixelRect() const;
  int32_t GetPixelWidth() const;
  int32_t GetPixelHeight() const;
  /// Null puts it at the scene's root.
  void SetHookGameObject(engine::SceneObject* hookGameObject) { sceneObject()->SetParent(hookGameObject); }
  void EnableAudioListener();
  void DisableAudioListener();
  bool IsAudioListenerEnabled() const;

  void MoveFieldOfView(float value, const MoveTiming& timing);
  bool IsFieldOfViewMoving() const { return f_tweenFieldOfView.IsRunning(); }
  void CancelMoveFieldOfView() { f_tweenFieldOfView.CancelMove(); }
  /// Trembles within a radius that shrinks to nothing over `time` frames; at -1 it stays until it is stopped.
  void PlayShake(float intensity, int32_t time);
  void StopShake();
  bool IsShaking() const { return f_runningShake; }
  /// Goes over to the other projection; what stands as far away as the world's middle keeps its size. Time counts in frames.
  void ProjectionBlend(ProjectionMode projectionMode, const MoveTiming& timing);
  bool IsProjectionBlending() const { return f_tweenProjectionBlend.IsRunning() || f_editedProjectionMatrix; }
  /// The camera stands in the new projection at once.
  void CancelBlendProjection();

  void LookAt(const Vector3& position) { LookAtPosition(position); }
  /// The angles with which it would face the position.
  Vector3 GetLookAtRotation(const Vector3& position);
  /// The angles of `GetLookAtRotation`, each by the shortest way from where it stands now.
  Vector3 GetLookAtRotationWithCorrect(const Vector3& position);
  /// `b`, or a whole turn from it: what lies closest to `a`.
  static float CorrectAngle(float a, float b);

  // Screen positions are pixels of the whole screen with y up, viewport positions run from 0 to 1; z is the distance from
  // the camera.
  Vector3 WorldToViewportPosition(const Vector3& position) const;
  Vector3 ViewportToWorldPosition(const Vector3& position) const;
  Vector3 ViewportToScreenPosition(const Vector3& position) const;
  engine::Ray ViewportPositionToRay(const Vector3& position) const;
  Vector3 WorldToScreenPosition(const Vector3& position) const;
  Vector3 ScreenToViewportPosition(const Vector3& position) const;
  Vector3 ScreenToWorldPosition(const Vector3& position) const;
  engine::Ray ScreenPositionToRay(const Vector3& position) const;
  /// What lies on the way to a world position, if it has the tag. The first answer holds for the whole frame, whatever is
  /// asked next.
  engine::SceneObject* Raycast(const Vector3& position, std::string_view tag = {});
  engine::SceneObject* GetGameObjectByScreenPosition(const Vector3& position) const;
  // For lenses as photographers know them.
  float CalcFocalLength(float aperture) const;
  static float CalcFieldOfView(float aperture, float focalLength);

  // Image effects, one of each type. They work in the order in which they were added.
  BaseCameraEffect* AddEffect(EffectType effectType);
  BaseCameraEffect* GetEffect(EffectType effectType) const;
  template <class T>
  T* AddEffect() { return static_cast<T*>(AddEffect(TypeOf(T::Class()))); }
  template <class T>
  T* GetEffect() const { return static_cast<T*>(GetEffect(TypeOf(T::Class()))); }
  void RemoveEffect(EffectType effectType);
  /// Its one strength control.
  void SetEffectVolume(EffectType effectType, float volume);
  /// With `updateFlag` a screen or the player wants the effect, or wants it no more. Without it the render quality asks:
  /// depth of field and antialiasing come back only where they are wanted.
  void EnableEffect(EffectType effectType, bool updateFlag = true);
  void DisableEffect(EffectType effectType, bool updateFlag = true);
  void SetCameraEffectFlag(EffectType effectType, bool flag);
  bool GetCameraEffectFlag(EffectType effectType) const;

  /// A picture of its own to draw into instead of the screen; a second call changes the first one.
  RenderTexturePtr CreateRenderTexture(int32_t width, int32_t height, int32_t antiAliasing, int32_t depth,
                                       RenderTextureFormat format, RenderTextureReadWrite readWrite);
  void DeleteRenderTexture();
  /// The caller's picture, or null for the screen.
  void SetRenderTexture(RenderTexturePtr renderTexture);
  RenderTexturePtr GetRenderTexture() const;

  /// Draws into a smaller picture, which is then stretched over the screen. A height of -1 is half the screen's.
  void EnableLowResolution(int32_t lowHeight, engine::TextureFilter filterMode);
  void DisableLowResolution();
  bool IsLowResolution() const { return f_lowResolutionRenderTexture != nullptr; }

  // Stills; the caller owns them. The logo's material draws over them.
  /// Draws once.
  PicturePtr Capture(int32_t resolutionWidth, int32_t resolutionHeight, int32_t antiAliasing);
  PicturePtr Capture(int32_t resolutionWidth, int32_t resolutionHeight, int32_t pixelWidth, int32_t pixelHeight,
                     int32_t antiAliasing, bool dither4444, bool alphaTrimming, int32_t rotateAngle);
  PicturePtr Capture(int32_t resolutionWidth, int32_t resolutionHeight, int32_t antiAliasing, const MaterialPtr& logoMaterial);
  /// A picture of what it has drawn already.
  PicturePtr Capture(const MaterialPtr& logoMaterial) const { return Capture(GetRenderTexture(), logoMaterial); }
  static PicturePtr Capture(const RenderTexturePtr& renderTexture, const MaterialPtr& logoMaterial);

  void OnAwake() override;
  void OnLateUpdate() override;
  void UpdateMove() override;
  void UpdatePosition() override;
  void HandleDestroy() override;

 private:
  struct EffectInfo {
    EffectType effectType;
    engine::Ref<BaseCameraEffect> component;
  };

  static const engine::ClassInfo* ClassOf(EffectType effectType);
  static EffectType TypeOf(const engine::ClassInfo& componentType);
  /// Those that the object has already.
  void FindEffects();
  /// Whether depth of field or antialiasing is wanted; null for all others.
  bool* WantedFlag(EffectType effectType);
  void SetShown(bool shown);
  void UpdateShake();
  void SwitchProjection();
  /// In low resolution the engine's camera counts fewer pixels than the screen.
  Vector3 ScreenToOwnPixels(const Vector3& position) const;
  RenderTexturePtr Draw(int32_t width, int32_t height, int32_t antiAliasing, int32_t depth);

  engine::Ref<engine::SceneObject> f_object;
  bool f_visible = true;
  engine::Ref<engine::Camera> f_engineCamera;
  engine::Ref<engine::AudioListener> f_audioListener;
  engine::Ref<engine::SceneObject> f_hitGameObject;
  bool f_raycastUsed = false;
  std::vector<EffectInfo> f_effectList;
  Tween f_tweenFieldOfView;
  Vector3 f_shakePosition;
  bool f_runningShake = false;
  float f_shakeIntensity = 0;
  int32_t f_shakeTime = 0;
  float f_shakeDecay = 0;
  TweenMatrix4x4 f_tweenProjectionBlend;
  bool f_editedProjectionMatrix = false;
  RenderTexturePtr f_lowResolutionRenderTexture;
  engine::Ref<engine::SceneObject> f_lowResolutionCameraObject;
  RenderTexturePtr f_renderTexture;
  bool f_lowResolutionDepthOfField = false, f_lowResolutionAntiAliasing = false;
  bool f_createdCamera = false;
  std::vector<engine::Ref<engine::Component>> f_alreayBindComponents;
  std::string f_defaultName;
};

}  // namespace Orvane
