/*
 * Runs emitters and trails by way of two registries of records. `AddParticleInfo` and
 * `AddTrailInfo` fill them, an address picks a selection, and each operation walks that selection.
 * A pause can come from the game or from the owner. Each record keeps a flag for both, and
 * `stoped` tells what was last done to the emitter or trail itself, so it goes on only when
 * neither side holds it.
 */
#include "graphics/ParticleParts.h"

#include "engine/Particles.h"
#include "framework/Mathf.h"

namespace Orvane {

using engine::ParticleSystem;

namespace {

template <class Record>
const typename PartRegistry<Record>::Selection& Select(const PartRegistry<Record>& registry, const PartAddress& address) {
  // The registry may have to store a new selection in its cache, which the cast allows for const
  // questions too. The records and their order are not changed by it.
  return const_cast<PartRegistry<Record>&>(registry).Select(
      address, address.key(), [](const Record& record) -> const engine::SceneObject* { return record.gameObject; });
}

// Callers whose callback could reach the registry pass their own copy of the shared pointer. The
// extra reference keeps the list alive through a `Clear` and makes `Add` work on a new list
// instead of the one being walked.
template <class List, class F>
void ForEmitters(const List& kept, F f) {
  for (const auto& info : *kept)
    if (ParticleSystem* particles = info->particleSystem) f(*particles, *info);
}

template <class List, class F>
bool AnyEmitter(const List& list, F f) {
  return std::any_of(list->begin(), list->end(),
                     [&](const auto& info) { return info->particleSystem && f(*info->particleSystem); });
}

void Pause(bool paused, GraphicParticleInfo& info) {
  ParticleSystem* particles = info.particleSystem;
  if (particles == nullptr) return;
  // The wish of the game is noted even while the owner holds the emitter, so that `PauseBySystem`
  // finds it when the owner goes on.
  info.particleSystemPaused = paused;
  if (info.systemPaused || info.stoped == paused) return;
  info.stoped = paused;
  // Emitters below it have records of their own, and may have ended already.
  if (paused) {
    // This serves as a mark, not as a speed: 1 if the emitter was playing, else 0. Going on starts
    // only marked emitters and takes the mark away, so one that had ended before the pause stays
    // ended.
    info.pauseKeepSpeed = particles->isPlaying() ? 1 : 0;
    particles->Pause(false);
  } else if (std::exchange(info.pauseKeepSpeed, 0.0f) != 0) {
    particles->Play(false);
  }
}

void Pause(bool paused, GraphicTrailInfo& info) {
  if (!info.trailRenderer) return;
  info.trailPaused = paused;
  if (info.systemPaused || info.stoped == paused) return;
  info.stoped = paused;
  // The value kept is the record's `time`, not what the renderer holds at the moment. With a time
  // of 0.5, a pause keeps 0.5 and gives the renderer `FROZEN`; going on gives it 0.5 back and
  // leaves `FROZEN` in the record.
  if (paused) info.pauseKeepTime = info.time;
  info.trailRenderer->time = paused ? GraphicTrailInfo::FROZEN : std::exchange(info.pauseKeepTime, GraphicTrailInfo::FROZEN);
}

/// The wish of the game stays what it was.
template <class Record>
void PauseBySystem(bool paused, const PartRegistry<Record>& registry, bool Record::*byGame) {
  const auto kept = registry.all();
  for (const auto& info : *kept) {
    if (info->systemPaused == paused) continue;
    // `Pause` writes its argument into this same flag, so the game's wish is saved here and put
    // back at the end.
    const bool wish = (*info).*byGame;
    // `Pause` does nothing to the emitter while this flag is up. It therefore has to go down
    // before going on, and comes up only after a pause has been carried out.
    if (!paused) info->systemPaused = false;
    // What the game has paused is already still and must remain so. If the game lifts its pause
    // while the owner's lasts, only the wish changes, and the owner's going on then starts the
    // emitter from here.
    if (!wish) Pause(paused, *info);
    info->systemPaused = paused;
    (*info).*byGame = wish;
  }
}

}  // namespace

// Records

const ParticleParts::ParticleList& ParticleParts::GetParticleList(const PartAddress& address) const {
  return Select(f_graphicParticleList, address);
}
const ParticleParts::TrailList& ParticleParts::GetTrailList(const PartAddress& address) const {
  return Select(f_graphicTrailList, address);
}

void ParticleParts::AddParticleInfo(const std::shared_ptr<GraphicPartsInfo>& part) {
  if (!part->particleSystem) return;
  const auto info = std::make_shared<GraphicParticleInfo>();
  info->gameObject = part->gameObject;
  info->particleSystem = part->particleSystem;
  info->graphicPartsInfo = part;
  if (auto* renderer = part->gameObject->GetComponent<engine::ParticleRenderer>()) {
    info->renderer = renderer;
    // The order found on the renderer becomes the emitter's own priority, to which that of the
    // drawable is added later.
    info->drawPriority = renderer->sortingOrder;
  }
  f_graphicParticleList.Add(info);
}

void ParticleParts::AddTrailInfo(const std::shared_ptr<GraphicPartsInfo>& part) {
  // Unlike for emitters, the trail is looked up on the object itself, as the part holds none.
  auto* trail = part->gameObject ? part->gameObject->GetComponent<engine::TrailRenderer>() : nullptr;
  if (trail == nullptr) return;
  const auto info = std::make_shared<GraphicTrailInfo>();
  info->gameObject = part->gameObject;
  info->trailRenderer = trail;
  info->time = trail->time;
  f_graphicTrailList.Add(info);
}

void ParticleParts::RemoveParticleInfoAll() {
  f_graphicParticleList.Clear();
  f_graphicTrailList.Clear();
}

// Emitters

void ParticleParts::PlayParticle(const PartAddress& address) {
  ForEmitters(ParticleList(GetParticleList(address)), [](ParticleSystem& particles, auto&) {
    particles.Stop();
    particles.Clear();
    particles.Play();
  });
}
void ParticleParts::ClearParticle(const PartAddress& address) {
  ForEmitters(ParticleList(GetParticleList(address)), [](ParticleSystem& particles, auto&) { particles.Clear(); });
}
void ParticleParts::SetParticleStartRotation(const engine::Vector3& rotation, const PartAddress& address) {
  ForEmitters(ParticleList(GetParticleList(address)), [&](ParticleSystem& particles, auto&) {
    // Callers give degrees and the emitter takes radians, so 90 becomes about 1.57.
    particles.startRotation = rotation * Mathf::Deg2Rad;
  });
}
void ParticleParts::FollowYaw() {
  ForEmitters(f_graphicParticleList.all(), [](ParticleSystem& particles, const GraphicParticleInfo& info) {
    // Only the turn about y follows the object; x and z keep what `SetParticleStartRotation` or
    // the emitter itself gave them.
    particles.startRotation.y = info.gameObject->eulerAngles().y * Mathf::Deg2Rad;
  });
}

bool ParticleParts::IsParticlePlaying(const PartAddress& address) const {
  return AnyEmitter(GetParticleList(address), [](const ParticleSystem& particles) { return particles.isPlaying(); });
}
bool ParticleParts::IsParticleEmitting(const PartAddress& address) const {
  return AnyEmitter(GetParticleList(address), [](const ParticleSystem& particles) { return particles.isEmitting(); });
}
bool ParticleParts::IsParticleAlive(const PartAddress& address) const {
  return AnyEmitter(GetParticleList(address), [](const ParticleSystem& particles) { return particles.IsAlive(); });
}

void ParticleParts::SetParticleMax(int32_t maxParticles, const PartAddress& address) {
  ForEmitters(ParticleList(GetParticleList(address)),
              [&](ParticleSystem& particles, auto&) { particles.maxParticles = maxParticles; });
}
int32_t ParticleParts::GetParticleMax(const PartAddress& address) const {
  int32_t most = 0;
  // The walk ends at the first yes, so the assignment doubles as the test: limits of 0, 50 and 80
  // give 50. Without any emitter the answer is 0.
  AnyEmitter(GetParticleList(address), [&](const ParticleSystem& particles) { return (most = particles.maxParticles) != 0; });
  return most;
}

void ParticleParts::SetParticleDrawPriority(int32_t priority, int32_t drawablePriority, const PartAddress& address) {
  for (const auto& info : *GetParticleList(address)) {
    if (!info->particleSystem || !info->renderer) continue;
    // Without an address the given priority is ignored, and the emitters are only placed anew for
    // the drawable, each keeping its own priority.
    if (!address.all()) info->drawPriority = priority;
    // The sum is held to the range of 16 bits, but the record keeps its own value whole. An own
    // 32000 plus 1000 draws at 32767, and with a drawable priority of 0 it is back at 32000.
    info->renderer->sortingOrder = std::clamp(info->drawPriority + drawablePriority, -32768, 32767);
  }
}
int32_t ParticleParts::GetParticleDrawPriority(const PartAddress& address) const {
  // Priorities of 0 are passed over, so 0 means either that no emitter was selected or that none
  // has another priority.
  for (const auto& info : *GetParticleList(address))
    if (info->drawPriority != 0) return info->drawPriority;
  return 0;
}

// Trails and pauses

void ParticleParts::ClearTrail(const PartAddress& address) {
  for (const auto& info : *GetTrailList(address))
    if (info->trailRenderer) info->trailRenderer->Clear();
}

void ParticleParts::PauseTrail(Switch paused, const PartAddress& address) {
  for (const auto& info : *GetTrailList(address)) Pause(paused, *info);
}
void ParticleParts::PauseParticleSystem(Switch paused, const PartAddress& address) {
  for (const auto& info : *GetParticleList(address)) Pause(paused, *info);
}
void ParticleParts::PauseParticlesBySystem(bool paused) {
  PauseBySystem(paused, f_graphicParticleList, &GraphicParticleInfo::particleSystemPaused);
  PauseBySystem(paused, f_graphicTrailList, &GraphicTrailInfo::trailPaused);
}

}  // namespace Orvane
