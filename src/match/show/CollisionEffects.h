#pragma once

#include "engine/Vector.h"
#include "framework/GameTypes.h"
#include "graphics/Effect.h"

#include <string>

namespace Orvane {

class ParticleSprite;

enum class CollisionKind : int32_t {
  Ball, Team, Wall, Shot, Smoke, Shock, Impact, Onomatope, Fire, Water, Wind, Soil, Thunder, Ice, Light, Dark, Num
};

/// A short burst on the ground where something has struck something. `Effect::Entry` plays it, and nobody waits for it.
/// Its layouts have been loaded with the match.
class BaseCollisionEffect : public EffectObject {
 public:
  using Vector3 = engine::Vector3;

  void SetPosition(float x, float y, float z);
  /// On the ground.
  void SetPosition(const Vector3& position) { SetPosition(position.x, 0, position.z); }
  void SetRotation(const Vector3& rotation);
  /// The file for its size, or for the largest there is. Empty for noises too small to be seen.
  std::string GetFileName() const;

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnClipBegan() override { Exit(); }

 protected:
  BaseCollisionEffect(CollisionKind kind, CollisionEffectSize size, const Vector3& position, const Vector3& rotation)
      : f_kind(kind), f_size(size), f_position(position), f_rotation(rotation) {}

 private:
  const CollisionKind f_kind;
  const CollisionEffectSize f_size;
  Vector3 f_position, f_rotation;
  engine::Ref<ParticleSprite> f_sprite;
};

template <CollisionKind KIND>
class CollisionEffect final : public BaseCollisionEffect {
 public:
  explicit CollisionEffect(CollisionEffectSize size = CollisionEffectSize::Small, const Vector3& position = {},
                           const Vector3& rotation = {})
      : BaseCollisionEffect(KIND, size, position, rotation) {}
};

/// What a body that meets a line raises.
CollisionEffectSize ToSizeOfWallHit(float speed);

using BallCollisionEffect = CollisionEffect<CollisionKind::Ball>;
using TeamCollisionEffect = CollisionEffect<CollisionKind::Team>;
using WallCollisionEffect = CollisionEffect<CollisionKind::Wall>;
using ShotCollisionEffect = CollisionEffect<CollisionKind::Shot>;
using SmokeCollisionEffect = CollisionEffect<CollisionKind::Smoke>;
using ShockCollisionEffect = CollisionEffect<CollisionKind::Shock>;
using ImpactCollisionEffect = CollisionEffect<CollisionKind::Impact>;
using OnomatopeCollisionEffect = CollisionEffect<CollisionKind::Onomatope>;
using FireCollisionEffect = CollisionEffect<CollisionKind::Fire>;
using WaterCollisionEffect = CollisionEffect<CollisionKind::Water>;
using WindCollisionEffect = CollisionEffect<CollisionKind::Wind>;
using SoilCollisionEffect = CollisionEffect<CollisionKind::Soil>;
using ThunderCollisionEffect = CollisionEffect<CollisionKind::Thunder>;
using IceCollisionEffect = CollisionEffect<CollisionKind::Ice>;
using LightCollisionEffect = CollisionEffect<CollisionKind::Light>;
using DarkCollisionEffect = CollisionEffect<CollisionKind::Dark>;

}  // namespace Orvane
