/*
 * Extends two sprite classes so that the emitters and trails in a layout are handled along with
 * its ordinary parts. Each override lets its base class work and passes the same event on to the
 * particles: parts are registered as they are added, and pauses and priorities follow later.
 */
#include "ui/ParticleSprite.h"

namespace Orvane {

DEFINE_CLASS(ParticleSprite, Sprite, "ParticleSprite")
DEFINE_CLASS(ParticleMenuSprite, MenuSprite, "ParticleMenuSprite")

void ParticleSprite::OnAwake() {
  Sprite::OnAwake();
  SetName("ParticleSprite");
}

void ParticleSprite::OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) {
  Sprite::OnGraphicPartsInfoToListAdded(part);
  AddParticleInfo(part);
  AddTrailInfo(part);
}

// The reverse of the order of adding: the particle records go before the base class drops its own.
void ParticleSprite::OnRemoveInfoAll() {
  RemoveParticleInfoAll();
  Sprite::OnRemoveInfoAll();
}

void ParticleSprite::OnPause(bool paused) {
  Sprite::OnPause(paused);
  PauseParticlesBySystem(paused);
}

void ParticleSprite::SetDrawPriority(int32_t priority, const PartAddress& address) {
  Sprite::SetDrawPriority(priority, address);
  // Particles get the new priority together with the sprite's own, which is read only after the
  // base class has handled the call.
  SetParticleDrawPriority(priority, Sprite::GetDrawPriority(), address);
}

int32_t ParticleSprite::GetDrawPriority(const PartAddress& address) const {
  const int32_t priority = Sprite::GetDrawPriority(address);
  // For a single part, 0 is taken to mean that the base class has no answer, so the particles are
  // asked. For the whole sprite 0 stands.
  return priority != 0 || address.all() ? priority : GetParticleDrawPriority(address);
}

void ParticleMenuSprite::OnAwake() {
  MenuSprite::OnAwake();
  SetName("ParticleMenuSprite");
}

void ParticleMenuSprite::OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) {
  MenuSprite::OnGraphicPartsInfoToListAdded(part);
  AddTrailInfo(part);
}

void ParticleMenuSprite::SetDrawPriority(int32_t drawPriority, const PartAddress& address) {
  MenuSprite::SetDrawPriority(drawPriority, address);
  SetParticleDrawPriority(drawPriority, f_drawPriority, address);
}

int32_t ParticleMenuSprite::GetDrawPriority(const PartAddress& address) const {
  const int32_t priority = MenuSprite::GetDrawPriority(address);
  return priority != 0 || address.all() ? priority : GetParticleDrawPriority(address);
}

}  // namespace Orvane
