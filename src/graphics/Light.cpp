/*
 * Wraps an engine light as a scene object with its own layers, colour and a range that can move
 * over time. It also works out the colour of a second light from the angle between that light and
 * the main one.
 */
#include "graphics/Light.h"

#include "assets/Resource.h"
#include "engine/Texture.h"
#include "framework/SystemConfig.h"

namespace Orvane {

using engine::Vector3;

DEFINE_CLASS(Light, TransformableObject, "Light")

void Light::OnAwake() {
  TransformableObject::OnAwake();
  f_engineLight = GetComponent<engine::Light>();
  // A light that is already on the object is used as it is; only a new one brings the name with
  // it.
  if (f_engineLight) return;
  SetName("LightObject");
  f_engineLight = sceneObject()->AddComponent<engine::Light>();
}

void Light::OnRegistered() {
  // The mask is emptied first, so just the default 3D layer is lit. Without a configuration no
  // layer is.
  ClearRenderLayer();
  if (const SystemConfig* config = systemConfig()) AddRenderLayer(config->layer.default3D);
}

void Light::Exit() {
  if (alive()) scene().Destroy(sceneObject());
}

void Light::SetShown(bool shown) {
  f_visible = shown;
  f_engineLight->SetEnabled(shown);
}

void Light::MoveRange(float range, const MoveTiming& timing) {
  // The range travels in x of the tween's vector. If no move starts, the value is set at once.
  if (!f_tweenRange.Move({GetRange(), 0, 0}, {range, 0, 0}, timing)) SetRange(range);
}

void Light::UpdateMove() {
  TransformableObject::UpdateMove();
  if (f_tweenRange.Update()) SetRange(f_tweenRange.GetProgress().x);
}

void Light::SetTexture(std::string_view textureName) {
  if (textureName.empty()) return SetTexture(std::shared_ptr<engine::Texture>());
  if (const auto resource = Resource::GetInstance()->GetRsTexture(textureName)) SetTexture(resource->GetTexture());
}

void Light::SetColor(const Color& color) {
  // The alpha that the light already has is kept.
  f_color = Color(color.r(), color.g(), color.b(), f_color.a());
  f_engineLight->color = f_color.ToEngineColor();
}

void Light::LookAt(const Vector3& target) {
  sceneObject()->LookAt(target);
  // The stored rotation has to follow, since the scene object was turned directly.
  f_rotation = sceneObject()->localEulerAngles();
}

namespace {

/// How bright a surface is by its angle to the light, out of 255. From here on it is fully lit.
constexpr uint8_t LIGHT_RAMP[]{
    102, 103, 104, 105, 106, 107, 108, 109, 111, 112, 113, 115, 116, 117, 119, 121, 122, 124, 125, 127, 129, 131, 132, 134, 136,
    138, 140, 142, 144, 146, 148, 150, 152, 154, 156, 158, 160, 162, 164, 166, 168, 171, 173, 175, 177, 179, 181, 183, 186, 188,
    190, 192, 194, 196, 198, 200, 202, 204, 206, 208, 210, 212, 214, 216, 218, 220, 222, 224, 226, 227, 229, 231, 232, 234, 236,
    237, 239, 240, 242, 243, 245, 246, 247, 248, 250, 251, 252, 253, 254, 255};
constexpr float LIGHT_RAMP_END = 127;

float Saturate(float value) { return std::clamp(value, 0.0f, 1.0f); }

}  // namespace

void ZqStandardSimple::SetLightColor(const Light& light0, Light& light1, const Shading& s) {
  const float color = Saturate((1 - s.filterContrastMidPoint) * s.filterContrast + s.filterContrastMidPoint) * s.color;
  const float lighting = Vector3::Dot(light1.GetForward(), light0.GetForward()) * 0.5f + 0.5f;
  // The index can reach 127, beyond the end of the table, so it is cut to the last entry below.
  const auto index = static_cast<size_t>(Saturate(lighting + s.lightRampOffset) * LIGHT_RAMP_END);
  const float ramp = static_cast<float>(LIGHT_RAMP[std::min(index, std::size(LIGHT_RAMP) - 1)]) / 255;
  const float lit = Saturate((ramp * s.shadowModIntensity - (s.shadowModIntensity - 1)) * s.lightColor0);
  // With default shading, two lights facing the same way give a ramp of 1, miss nothing and leave
  // `light1` black. Facing each other, the index is 0 and the ramp 102 / 255 = 0.4; then 1 - (0.2
  // + 0.8 * 0.4) = 0.48 is missed, and each channel becomes 122.
  const float missed = 1 - Saturate(s.shadowModColor + (color - s.shadowModColor) * lit);
  const auto channel = [missed](float full) { return static_cast<int32_t>(missed * full); };
  light1.SetColor(Color(channel(s.lightColor1.x), channel(s.lightColor1.y), channel(s.lightColor1.z)));
}

}  // namespace Orvane
