/*
 * Runs particle effects frame by frame. HandleAnimate moves the living particles, emits new ones
 * for the time that has passed and then decides whether the system is still alive. Play, Stop,
 * Pause and Clear steer it through three shared flags: `f_emitting` while new particles may come,
 * `f_paused`, and `f_started`, which lasts until emission has ended and the last particle is gone.
 */
#include "engine/Particles.h"

#include "engine/Random.h"
#include "engine/Trigonometry.h"
#include "engine/World.h"

namespace engine {

Random& Random::Get() { return World::Current().State<Random>(); }

std::span<const Field> ParticleRange::Fields() {
  static const Field fields[] = {FIELD(ParticleRange, min), FIELD(ParticleRange, max)};
  return fields;
}

DEFINE_CLASS_ORDERED(ParticleSystem, Component, "engine.ParticleSystem", 20, FIELD(ParticleSystem, duration),
                     FIELD(ParticleSystem, loop), FIELD(ParticleSystem, playOnAwake), FIELD(ParticleSystem, startDelay),
                     FIELD(ParticleSystem, lifetime), FIELD(ParticleSystem, startSpeed), FIELD(ParticleSystem, startSize),
                     FIELD(ParticleSystem, startRotation), FIELD(ParticleSystem, startColor),
                     FIELD(ParticleSystem, endColor), FIELD(ParticleSystem, endSize),
                     FIELD(ParticleSystem, gravity), FIELD(ParticleSystem, spin), FIELD(ParticleSystem, rate),
                     FIELD(ParticleSystem, burst), FIELD(ParticleSystem, maxParticles), FIELD(ParticleSystem, angle),
                     FIELD(ParticleSystem, radius), FIELD(ParticleSystem, worldSpace))
DEFINE_CLASS(ParticleRenderer, Renderer, "engine.ParticleRenderer")

template <class F>
void ParticleSystem::ForEach(bool withChildren, F call) {
  if (!withChildren) return call(*this);
  for (ParticleSystem* system : sceneObject()->GetComponentsInChildren<ParticleSystem>()) call(*system);
}

void ParticleSystem::Play(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& system) {
    // Hidden effects do not move on, so they would never end.
    if (!system.isActiveAndEnabled()) return;
    // The exchange comes first so that the pause is lifted even while emitting. A paused or
    // emitting system goes on from where it was instead of starting anew.
    const bool goesOn = std::exchange(system.f_paused, false) || system.f_emitting;
    if (goesOn) return;
    // Time starts below zero by the delay; nothing is emitted until it passes zero.
    system.f_time = -system.startDelay;
    system.f_debt = 0;
    // Forgets the old place, or the first particles would be strewn along the way from there.
    system.f_lastPlace.reset();
    system.f_started = system.f_emitting = true;
  });
}

void ParticleSystem::Stop(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& system) {
    system.f_emitting = system.f_paused = false;
    // Particles already in flight live out their time, and the system counts as alive until then.
    system.f_started = !system.f_particles.empty();
  });
}

void ParticleSystem::Clear(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& system) {
    system.f_particles.clear();
    // Emission is not stopped here, so a system that still emits stays alive without particles.
    system.f_started = system.f_emitting;
  });
}

void ParticleSystem::Pause(bool withChildren) {
  // Only a started system can pause; otherwise the next Play would take an idle one for paused and
  // not start it.
  ForEach(withChildren, [](ParticleSystem& system) { system.f_paused = system.f_started; });
}

bool ParticleSystem::IsAlive(bool withChildren) const {
  bool alive = false;
  const_cast<ParticleSystem*>(this)->ForEach(withChildren, [&](ParticleSystem& system) { alive |= system.f_started; });
  return alive;
}

void ParticleSystem::HandleEnable() {
  if (playOnAwake) Play(false);
}

void ParticleSystem::HandleDisable() {
  f_particles.clear();
  f_started = f_emitting = f_paused = false;
}

void ParticleSystem::HandleAnimate() {
  if (!isPlaying()) return;
  const float seconds = World::Current().clock().deltaTime();
  // Before emitting, so that new particles begin at age 0 in their starting place.
  Move(seconds);
  // The way since the last frame, zero when no last place is known.
  const Vector3 place = sceneObject()->position(), way = place - std::exchange(f_lastPlace, place).value_or(place);
  if (f_emitting) {
    const float before = f_time;
    f_time += seconds;
    if (before <= 0 && f_time > 0) Emit(burst, {});
    // Only the part of the frame in which the emitter was open counts.
    const float end = loop ? f_time : std::min(f_time, duration);
    // Fractions carry over: at a rate of 10 and frames of 0.25 seconds, 2.5 are due, 2 come out,
    // and the remaining 0.5 makes 3 in the next frame.
    f_debt += rate * std::max(end - std::max(before, 0.0f), 0.0f);
    const float due = std::floor(f_debt);
    f_debt -= due;
    Emit(static_cast<int32_t>(due), way);
    if (f_time >= duration) {
      f_emitting = loop;
      // The overshoot is kept so that loops do not drift: 5.25 of 5 seconds goes on at 0.25. A
      // duration of zero would make `fmod` return NaN.
      if (loop) f_time = duration > 0 ? std::fmod(f_time, duration) : 0;
      if (loop && burst > 0) Emit(burst, {});
    }
  }
  f_started = f_emitting || !f_particles.empty();
}

void ParticleSystem::Move(float seconds) {
  for (Particle& particle : f_particles) {
    particle.age += seconds;
    // Velocity changes before position, so this frame's gravity already counts in the step.
    particle.velocity += gravity * seconds;
    particle.position += particle.velocity * seconds;
    particle.rotation.z += spin * seconds;
  }
  std::erase_if(f_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
}

// `way` is the emitter's path in this frame, along which world-space particles are spread; bursts
// pass none and start together.
void ParticleSystem::Emit(int32_t count, const Vector3& way) {
  Random& random = Random::Get();
  const auto pick = [&](const ParticleRange& range) { return random.Number(range.min, range.max); };
  // May turn out zero or negative when the system is full; the loop then does nothing.
  count = std::min(count, maxParticles - static_cast<int32_t>(f_particles.size()));
  constexpr float RADIANS = 3.14159265f / 180;
  for (int32_t left = count; left > 0; --left) {
    // Even over the cap of a sphere around +z.
    const float turn = random.Number(0, 360) * RADIANS;
    // Slices of a sphere of equal height have equal area, so an even z gives even directions. An
    // angle of 0 points straight along +z, 90 covers half the sphere, 180 all of it.
    const float z = random.Number(trigonometry::Cos(std::clamp(angle, 0.0f, 180.0f) * RADIANS), 1);
    // Rounding could push the difference just below zero, where the root is NaN.
    const float side = std::sqrt(std::max(1 - z * z, 0.0f));
    Vector3 direction{side * trigonometry::Cos(turn), side * trigonometry::Sin(turn), z};
    Vector3 position = radius > 0 ? random.InsideUnitSphere() * radius : Vector3();
    if (worldSpace) {
      // Fills the gap between two frames: four particles start 3/4, 2/4, 1/4 and 0 of the way
      // back, the last at the present place.
      position = sceneObject()->TransformPoint(position) - way * (static_cast<float>(left - 1) / static_cast<float>(count));
      direction = sceneObject()->rotation() * direction;
    }
    // Braces evaluate from left to right, so speed, size and lifetime draw their random numbers in
    // a fixed order.
    f_particles.push_back(
        {position, direction * pick(startSpeed), startRotation, pick(startSize), 0, std::max(pick(lifetime), 0.001f)});
  }
}

}  // namespace engine
