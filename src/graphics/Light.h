#pragma once

#include "engine/Light.h"
#include "framework/Color.h"
#include "graphics/TransformableObject.h"

namespace Orvane {

/// One light of the scene, with the layers that it lights. It begins with the layer of three-dimensional things.
class Light : public TransformableObject {
 public:
  DECLARE_CLASS()

  enum class LightType : int32_t { Spot, Directional, Point, Area };
  enum class ShadowType : int32_t { None, Hard, Soft };
  enum class RenderMode : int32_t { Auto, ForcePixel, ForceVertex };

  engine::Light* GetEngineLight() const { return f_engineLight ? f_engineLight.get() : GetComponent<engine::Light>(); }
  void Exit() override;
  engine::SceneObject* GetGameObject() const { return sceneObject(); }
  void Show() { SetShown(true); }
  void Hide() { SetShown(false); }
  bool IsShown() const { return f_visible; }

  void SetRange(float range) { f_engineLight->range = range; }
  float GetRange() const { return f_engineLight->range; }
  void MoveRange(float range, const MoveTiming& timing);
  bool IsRangeMoving() const { return f_tweenRange.IsRunning(); }
  void CancelMoveRange() { f_tweenRange.CancelMove(); }

  /// A picture that the light throws; one that is not loaded changes nothing, an empty name takes it away.
  void SetTexture(std::string_view textureName);
  void SetTexture(std::shared_ptr<engine::Texture> texture) { f_engineLight->cookie = std::move(texture); }
  void SetTextureSize(float size) { f_engineLight->cookieSize = size; }
  /// Without its alpha.
  void SetColor(const Color& color);
  const Color& GetColor() const { return f_color; }
  void SetLightType(LightType type) { f_engineLight->type = static_cast<engine::LightType>(type); }
  LightType GetLightType() const { return static_cast<LightType>(f_engineLight->type); }
  void SetIntensity(float intensity) { f_engineLight->intensity = intensity; }
  float GetIntensity() const { return f_engineLight->intensity; }
  void SetBounceIntensity(float intensity) { f_engineLight->bounceIntensity = intensity; }
  float GetBounceIntensity() const { return f_engineLight->bounceIntensity; }
  void SetShadowType(ShadowType type) { f_engineLight->shadows = static_cast<engine::LightShadows>(type); }
  ShadowType GetShadowType() const { return static_cast<ShadowType>(f_engineLight->shadows); }
  void SetShadowStrength(float strength) { f_engineLight->shadowStrength = strength; }
  float GetShadowStrength() const { return f_engineLight->shadowStrength; }
  void SetShadowBias(float bias) { f_engineLight->shadowBias = bias; }
  float GetShadowBias() const { return f_engineLight->shadowBias; }
  void SetRenderMode(RenderMode mode) { f_engineLight->renderMode = static_cast<int32_t>(mode); }
  RenderMode GetRenderMode() const { return static_cast<RenderMode>(f_engineLight->renderMode); }

  /// The layer of its own object. What it lights is told by the other three.
  void SetRenderLayer(int32_t layer) { sceneObject()->layer = layer; }
  int32_t GetRenderLayer() const { return sceneObject()->layer; }
  void AddRenderLayer(int32_t layer) { if (f_engineLight) f_engineLight->cullingMask |= BitOf(layer); }
  void RemoveRenderLayer(int32_t layer) { if (f_engineLight) f_engineLight->cullingMask &= ~BitOf(layer); }
  void ClearRenderLayer() { if (f_engineLight) f_engineLight->cullingMask = 0; }
  void LookAt(const Vector3& target);

  void UpdateMove() override;
  void OnRegistered() override;
  void OnAwake() override;

 private:
  static uint32_t BitOf(int32_t layer) { return 1u << (static_cast<uint32_t>(layer) % 32); }
  void SetShown(bool shown);

  bool f_visible = true;
  engine::Ref<engine::Light> f_engineLight;
  Color f_color = Color::white();
  Tween f_tweenRange;
};

/// Lights a face from the other side: the more the main light `light0` misses of it, the brighter `light1` shines.
struct ZqStandardSimple {
  /// How the character's materials are shaded.
  struct Shading {
    float color = 1, filterContrast = 1.25f, filterContrastMidPoint = 0.9f, lightRampOffset = -0.05f, lightColor0 = 1;
    float shadowModColor = 0.2f, shadowModIntensity = 1;
    engine::Vector3 lightColor1{255, 255, 255};
  };

  static void SetLightColor(const Light& light0, Light& light1, const Shading& shading);
  static void SetLightColorCharacter(const Light& light0, Light& light1) { SetLightColor(light0, light1, {}); }
};

}  // namespace Orvane
