#pragma once

#include "graphics/GraphicInfo.h"
#include "graphics/PartAddress.h"

namespace Orvane {

/// The emitters and trails among a drawable's parts. What the game has paused stays paused when the owner goes on.
/// Operations reach all selected parts; questions are answered by the first that says yes.
class ParticleParts {
 public:
  using ParticleList = PartRegistry<GraphicParticleInfo>::Selection;
  using TrailList = PartRegistry<GraphicTrailInfo>::Selection;

  virtual const ParticleList& GetParticleList(const PartAddress& address = {}) const;
  const TrailList& GetTrailList(const PartAddress& address = {}) const;

  /// Anew, from nothing.
  void PlayParticle(const PartAddress& address = {});
  void ClearParticle(const PartAddress& address = {});
  /// Degrees about each axis.
  void SetParticleStartRotation(const engine::Vector3& rotation, const PartAddress& address = {});
  void PauseParticleSystem(Switch paused, const PartAddress& address = {});
  bool IsParticlePlaying(const PartAddress& address = {}) const;
  bool IsParticleEmitting(const PartAddress& address = {}) const;
  /// Emitting, or particles are left.
  bool IsParticleAlive(const PartAddress& address = {}) const;
  /// How many may live at once; the first answer other than 0.
  void SetParticleMax(int32_t maxParticles, const PartAddress& address = {});
  int32_t GetParticleMax(const PartAddress& address = {}) const;
  void ClearTrail(const PartAddress& address = {});
  /// Paused, a trail keeps its points.
  void PauseTrail(Switch paused, const PartAddress& address = {});

 protected:
  ~ParticleParts() = default;

  /// Parts without an emitter or a trail are passed over.
  void AddParticleInfo(const std::shared_ptr<GraphicPartsInfo>& part);
  void AddTrailInfo(const std::shared_ptr<GraphicPartsInfo>& part);
  void RemoveParticleInfoAll();
  void PauseParticlesBySystem(bool paused);
  /// Emitters draw by their own priority plus that of the whole drawable.
  void SetParticleDrawPriority(int32_t priority, int32_t drawablePriority, const PartAddress& address);
  int32_t GetParticleDrawPriority(const PartAddress& address) const;
  /// Particles begin turned as their emitter is turned now.
  void FollowYaw();

  PartRegistry<GraphicParticleInfo> f_graphicParticleList;
  PartRegistry<GraphicTrailInfo> f_graphicTrailList;
};

}  // namespace Orvane
