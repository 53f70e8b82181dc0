#pragma once

#include "engine/Delegate.h"
#include "engine/Vector.h"
#include "graphics/Effect.h"

namespace Orvane {

class ParticleMenuSprite;

/// A trophy that was won flies to the others in a bow, and bursts there.
class TrophyEffect final : public EffectObject {
 public:
  using CallbackMethodExit = engine::Delegate<void()>;

  struct Flight {
    engine::Vector3 from, to;
    /// To which side it swings out.
    bool direction = false;
    /// In ticks.
    int32_t waitTime = 0;
    int32_t renderLayer = 0;
    bool seON = true;
  };
  /// The class decides its light.
  TrophyEffect(int32_t classNumber, const Flight& flight, CallbackMethodExit callbackMethodExit)
      : f_classNumber(classNumber), f_flight(flight), f_callbackMethodExit(std::move(callbackMethodExit)) {}

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Start();
  void Arrive();

  const int32_t f_classNumber;
  Flight f_flight;
  CallbackMethodExit f_callbackMethodExit;
  engine::Ref<ParticleMenuSprite> f_particleMenuSprite;
  bool f_played = false;
};

}  // namespace Orvane
