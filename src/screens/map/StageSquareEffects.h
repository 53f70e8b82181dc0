#pragma once

#include "engine/Vector.h"
#include "graphics/Effect.h"

namespace Orvane {

class ParticleMenuSprite;
class ParticleSprite;

// What bursts over a square of the map, at a place of the world. Each ends when its last particle has gone.

/// A stage opens.
class StageUnlockEffect final : public EffectObject {
 public:
  static constexpr const char* FILE_NAME = "SpritePrefabs/Effects/Areas/effect_area_open_stage_0";

  explicit StageUnlockEffect(const engine::Vector3& position, std::string_view fileName = FILE_NAME)
      : f_position(position), f_fileName(fileName) {}
  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  const engine::Vector3 f_position;
  const std::string_view f_fileName;
  engine::Ref<ParticleSprite> f_particleSprite;
};

/// The figure of the character to be won lands on its pedestal.
class FigureLandingEffect final : public EffectObject {
 public:
  static constexpr const char* FILE_NAME_EFFECT = "SpritePrefabs/Effects/Areas/effect_area_open_stage_1";

  FigureLandingEffect(const engine::Vector3& position, int32_t renderLayer, int32_t priority)
      : f_position(position), f_renderLayer(renderLayer), f_priority(priority) {}
  void OnAwake() override;
  void OnUpdate() override;

 private:
  const engine::Vector3 f_position;
  const int32_t f_renderLayer, f_priority;
  engine::Ref<ParticleMenuSprite> f_particleSprite;
};

/// A box opens.
class OpenItemEffect final : public EffectObject {
 public:
  static constexpr const char* FILE_NAME = "SpritePrefabs/Effects/Areas/effect_area_open_item_0";

  explicit OpenItemEffect(const engine::Vector3& position) : f_position(position) {}
  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  const engine::Vector3 f_position;
  engine::Ref<ParticleMenuSprite> f_sprite;
};

}  // namespace Orvane
