/*
 * Plays a particle effect once and exits as soon as the particles have stopped.
 */
#include "match/clips/KeeperEffects.h"

#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "ui/ParticleSprite.h"

namespace Orvane {

void BaseKeeperEffect::OnAwake() {
  EffectObject::OnAwake();
  f_sprite = graphic()->AddSprite<ParticleSprite>(this);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
}

void BaseKeeperEffect::OnStart() {
  f_sprite->SetData(f_fileName);
  f_sprite->SetPosition(f_position);
  f_sprite->SetRotation(f_rotation);
  f_sprite->PlayParticle();
}

void BaseKeeperEffect::OnUpdate() {
  if (!f_sprite->IsParticlePlaying()) Exit();
}

// Works before and after OnAwake: while there is no sprite yet, the value waits in the field until
// OnStart hands it over; later it moves the running burst at once.
void BaseKeeperEffect::SetPosition(float x, float y, float z) {
  f_position = {x, y, z};
  if (f_sprite != nullptr) f_sprite->SetPosition(f_position);
}
void BaseKeeperEffect::SetRotation(float x, float y, float z) {
  f_rotation = {x, y, z};
  if (f_sprite != nullptr) f_sprite->SetRotation(f_rotation);
}

}  // namespace Orvane
