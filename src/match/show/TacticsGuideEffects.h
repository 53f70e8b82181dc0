#pragma once

#include "engine/Vector.h"
#include "graphics/Effect.h"

namespace Orvane {

class ParticleSprite;

/// What a tactic has done on the pitch. `Effect::Entry` plays them.
class TacticsGuideEffect : public EffectObject {
 public:
  using Vector3 = engine::Vector3;

  void SetPosition(const Vector3& position);
  void SetRotation(const Vector3& rotation);

  void OnAwake() override;
  void OnStart() override;

 protected:
  explicit TacticsGuideEffect(const char* fileName, const Vector3& position = {}) : f_fileName(fileName), f_position(position) {}

  engine::Ref<ParticleSprite> f_sprite;

 private:
  const char* const f_fileName;
  Vector3 f_position, f_rotation;
};

/// A flash over the whole pitch.
class TacticsGroundGuideEffect final : public TacticsGuideEffect {
 public:
  TacticsGroundGuideEffect();
  void OnStart() override;
  void OnUpdate() override;
};

/// At the feet of a character that was moved, until the tactic is over.
class TacticsMovedGuideEffect final : public TacticsGuideEffect {
 public:
  enum class AnimationState : int32_t { Open, Wait, Close };

  explicit TacticsMovedGuideEffect(const Vector3& position = {});
  void Close();
  void OnStart() override;
  void OnUpdate() override;

 private:
  AnimationState f_animationState = AnimationState::Open;
};

/// A burst at the ball.
class TacticsBallGuideEffect final : public TacticsGuideEffect {
 public:
  explicit TacticsBallGuideEffect(const Vector3& position = {});
  void OnStart() override;
  void OnUpdate() override;
};

}  // namespace Orvane
