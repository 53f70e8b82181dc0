/*
 * Plays one particle burst per effect object and ends the object when its particles have died. The
 * kind and size given at construction choose the layout in GetFileName, and OnStart sets and plays
 * it on the sprite that OnAwake made. A position or rotation set before the sprite exists is kept
 * and used in OnStart.
 */
#include "match/show/CollisionEffects.h"

#include "engine/EnumArray.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "ui/ParticleSprite.h"

#include <algorithm>
#include <string_view>

namespace Orvane {

namespace {

/// How its layouts are named, and how many sizes there are.
struct Burst {
  std::string_view name;
  int32_t sizeNum;
};
// Indexed by CollisionKind, so the rows must keep the order of that enum.
constexpr engine::EnumArray<CollisionKind, Burst> BURSTS{{{{"ball", 3}, {"team", 4}, {"wall", 3}, {"shot", 3}, {"smoke", 3}, {"shock", 4},
                                                           {"impact", 3}, {"onomatope", 4}, {"fire", 3}, {"water", 3}, {"wind", 3}, {"soil", 3},
                                                           {"thunder", 3}, {"ice", 3}, {"light", 3}, {"dark", 3}}}};

}  // namespace

// Each limit belongs to the smaller size: 50 is still Medium, 51 is Large.
CollisionEffectSize ToSizeOfWallHit(float speed) {
  using enum CollisionEffectSize;
  return speed <= 30 ? Small : speed <= 50 ? Medium : speed <= 80 ? Large : OverLarge;
}

std::string BaseCollisionEffect::GetFileName() const {
  const Burst& burst = BURSTS[f_kind];
  // A size of 3 for "ball", which has three layouts, becomes 2 and gives the name ending in
  // "ball_3". The single digit allows up to nine sizes.
  const int32_t size = std::clamp(+f_size, 0, burst.sizeNum - 1);
  if (f_kind == CollisionKind::Onomatope && size == 0) return {};
  return std::string("SpritePrefabs/Effects/Collisions/effect_collision_").append(burst.name).append("_").append(1, static_cast<char>('1' + size));
}

void BaseCollisionEffect::OnAwake() {
  EffectObject::OnAwake();
  f_sprite = graphic()->AddSprite<ParticleSprite>(this);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
}

void BaseCollisionEffect::OnStart() {
  const std::string fileName = GetFileName();
  // Nothing is played then, so OnUpdate finds no living particles to wait for.
  if (fileName.empty()) return;
  f_sprite->SetData(fileName);
  f_sprite->SetPosition({f_position.x, 0, f_position.z});
  f_sprite->SetRotation(f_rotation);
  f_sprite->PlayParticle();
}

void BaseCollisionEffect::OnUpdate() {
  if (!f_sprite->IsParticleAlive()) Exit();
}

void BaseCollisionEffect::SetPosition(float x, float y, float z) {
  f_position = {x, y, z};
  if (f_sprite != nullptr) f_sprite->SetPosition(f_position);
}
void BaseCollisionEffect::SetRotation(const Vector3& rotation) {
  f_rotation = rotation;
  if (f_sprite != nullptr) f_sprite->SetRotation(rotation);
}

}  // namespace Orvane
