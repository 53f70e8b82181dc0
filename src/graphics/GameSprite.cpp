/*
 * Makes animations and moves keep their real duration while the engine's clock runs slowly or
 * fast. The time scale is read once at each call, so a later change of it needs a new call.
 */
#include "graphics/GameSprite.h"

#include "engine/World.h"
#include "framework/Mathf.h"
#include "ui/BaseMenuSprite.h"

namespace Orvane {

namespace {

float TimeScale() { return engine::World::Current().clock().timeScale; }

/// Moves count scaled time, so that they last as long as ever.
MoveTiming Fixed(MoveTiming timing) {
  // At scale 0.5 a time of 30 becomes 15, which takes as long as 30 at full speed. At scale 0 it
  // becomes 0.
  timing.time = Mathf::RoundToInt(TimeScale() * static_cast<float>(timing.time));
  return timing;
}

}  // namespace

void GameSprite::SetFixedAnimationSpeed(BaseMenuSprite* sprite, const PartAddress& address) {
  // Scale 0.5 gives speed 2. Scale 0 has no inverse, so the sprite keeps the speed it has.
  if (const float scale = TimeScale(); scale != 0) sprite->SetAnimationSpeed(1 / scale, address);
}

void GameSprite::MovePositionFixedSpeed(TransformableObject* transformableObject, const engine::Vector3& position,
                                        MoveTiming timing) {
  transformableObject->MovePosition(position, Fixed(timing));
}

void GameSprite::MovePositionFixedSpeed(GraphicObject* graphicObject, const engine::Vector3& position, MoveTiming timing,
                                        const PartAddress& address) {
  graphicObject->MovePosition(position, Fixed(timing), address);
}

}  // namespace Orvane
