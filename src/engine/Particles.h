#pragma once

#include "engine/Renderers.h"

#include <optional>

namespace engine {

struct ParticleRange {
  static std::span<const Field> Fields();

  float min = 0, max = 0;
};

/// Emits, moves and ends particles on scaled frame time, drawn or not. `ParticleRenderer` on the same object shows them.
class ParticleSystem final : public Component {
 public:
  DECLARE_CLASS()

  // What content tells of it.
  float duration = 1;
  bool loop = false;
  bool playOnAwake = true;
  float startDelay = 0;
  ParticleRange lifetime{1, 1}, startSpeed{1, 1}, startSize{0.2f, 0.2f};
  /// Radians about each axis.
  Vector3 startRotation;
  Color startColor;
  /// Over the life of a particle.
  Color endColor{1, 1, 1, 0};
  float endSize = 1;
  Vector3 gravity;
  float spin = 0;
  /// Particles a second, and so many at once at the start.
  float rate = 10;
  int32_t burst = 0;
  int32_t maxParticles = 1000;
  /// Half angle of the cone along +z in degrees; 180 makes a sphere.
  float angle = 25;
  float radius = 0;
  bool worldSpace = false;

  void Play(bool withChildren = true);
  /// Emits no more; what lives lives on.
  void Stop(bool withChildren = true);
  void Clear(bool withChildren = true);
  void Pause(bool withChildren = true);

  /// Started, with particles or still to emit some; false while paused or hidden.
  bool isPlaying() const { return f_started && !f_paused; }
  bool isEmitting() const { return f_emitting && !f_paused; }
  /// Emitting, or particles are left.
  bool IsAlive(bool withChildren = true) const;

  struct Particle {
    Vector3 position, velocity, rotation;
    float size = 0, age = 0, lifetime = 0;
  };
  const std::vector<Particle>& particles() const { return f_particles; }

  void HandleEnable() override;
  void HandleAnimate() override;
  void HandleDisable() override;

 private:
  template <class F>
  void ForEach(bool withChildren, F call);
  void Move(float seconds);
  /// `way`: what the emitter has moved since the last frame; the particles are spread over it.
  void Emit(int32_t count, const Vector3& way);

  std::vector<Particle> f_particles;
  float f_time = 0, f_debt = 0;
  std::optional<Vector3> f_lastPlace;
  bool f_started = false, f_emitting = false, f_paused = false;
};

class ParticleRenderer final : public Renderer {
 public:
  DECLARE_CLASS()
};

}  // namespace engine
