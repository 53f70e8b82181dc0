/*
 * Steps one frame: the scene's animation first, then physics bodies, then contacts, and last the
 * sounds, which follow unscaled time.
 */
#include "engine/Motion.h"

#include "engine/Colliders.h"
#include "engine/Scene.h"
#include "engine/SoundComponents.h"
#include "engine/World.h"

namespace engine {

void AnimateScene(Scene& scene, float seconds) {
  scene.RunAnimate();
  physics::MoveBodies(seconds);
  physics::UpdateContacts();
  Sounds().Advance(World::Current().clock().unscaledDeltaTime());
}

}  // namespace engine
