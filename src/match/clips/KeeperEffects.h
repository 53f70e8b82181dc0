#pragma once

#include "engine/Vector.h"
#include "graphics/Effect.h"

#include <string_view>

namespace Orvane {

class ParticleSprite;

/// A burst where a keeper's special move has stopped a shot, at the height of its hands. `Effect::Entry` plays it, and nobody
/// waits for it. Its layouts have been loaded with the match.
class BaseKeeperEffect : public EffectObject {
 public:
  using Vector3 = engine::Vector3;

  void SetPosition(float x, float y, float z);
  void SetRotation(float x, float y, float z);

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;

 protected:
  BaseKeeperEffect(std::string_view fileName, const Vector3& position, const Vector3& rotation)
      : f_fileName(fileName), f_position(position), f_rotation(rotation) {}

 private:
  const std::string_view f_fileName;
  Vector3 f_position, f_rotation;
  engine::Ref<ParticleSprite> f_sprite;
};

class KeeperCatchEffect final : public BaseKeeperEffect {
 public:
  explicit KeeperCatchEffect(const Vector3& position = {}, const Vector3& rotation = {})
      : BaseKeeperEffect("SpritePrefabs/Effects/Games/effect_game_keeper_catch_0", position, rotation) {}
};
class KeeperPunchingEffect final : public BaseKeeperEffect {
 public:
  explicit KeeperPunchingEffect(const Vector3& position = {}, const Vector3& rotation = {})
      : BaseKeeperEffect("SpritePrefabs/Effects/Games/effect_game_keeper_punching_0", position, rotation) {}
};

}  // namespace Orvane
