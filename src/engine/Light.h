#pragma once

#include "engine/Scene.h"

#include <memory>

namespace engine {

class Material;
class Texture;

enum class LightType : int32_t { Spot = 0, Directional = 1, Point = 2, Area = 3 };
std::span<const EnumName> NamesOf(LightType);
enum class LightShadows : int32_t { None = 0, Hard = 1, Soft = 2 };

/// Lights only the objects on the layers of its own mask.
class Light final : public Component {
 public:
  DECLARE_CLASS()

  LightType type = LightType::Point;
  Color color;
  float intensity = 1;
  float bounceIntensity = 1;
  float range = 10;
  /// The width of a spot light, in degrees.
  float spotAngle = 30;
  LightShadows shadows = LightShadows::None;
  float shadowStrength = 1;
  float shadowBias = 0.05f;
  int32_t renderMode = 0;
  std::shared_ptr<Texture> cookie;
  float cookieSize = 10;
  uint32_t cullingMask = 0xFFFFFFFF;
};

/// Throws the picture of its material onto what lies before it: the shadow under a figure.
class Projector final : public Component {
 public:
  DECLARE_CLASS()

  float nearClipPlane = 0.1f;
  float farClipPlane = 100;
  float fieldOfView = 60;
  float aspectRatio = 1;
  bool orthographic = true;
  float orthographicSize = 1;
  uint32_t ignoreLayers = 0;
  std::shared_ptr<Material> material;
};

/// The scene's own light and sky.
struct SceneLook {
  Color ambientLight{0.35f, 0.37f, 0.42f, 1};
  std::shared_ptr<Material> skybox;

  /// The look of the running world.
  static SceneLook& Current();
};

}  // namespace engine
