#pragma once

#include "framework/Tween.h"
#include "match/show/BalloonEffects.h"

#include <functional>

namespace Orvane {

class Character;
class ParticleMenuSprite;

/// An item that was picked up pops out of the pitch and flies to whoever has it: to the card, or out over the score board. A goal
/// takes the cards away and a clip the pitch: what the own side has taken flies on once they are back.
class ItemGotEffect final : public EffectObject {
 public:
  using Vector3 = engine::Vector3;

  static constexpr int32_t PHASE_GOT = 0, PHASE_FALL = 1, PHASE_KILL_WAIT = 2;

  /// The callback comes when it has arrived with the player's own side.
  ItemGotEffect(int32_t itemID, const Vector3& position, Character* character, std::function<void()> onCompleted);

  void OnAwake() override { SetName("ItemGotEffect"); }
  void OnStart() override;
  void OnUpdate() override;
  void OnClipBegan() override { SetShown(false); }

 private:
  bool IsMine() const;
  void SetShown(bool shown);
  void Pop();
  void Fly();
  /// The card or the board may be on their way.
  Vector3 GetTargetPosition() const;

  const int32_t f_itemID;
  const Vector3 f_position;
  const engine::Ref<Character> f_character;
  const std::function<void()> f_onCompleted;
  engine::Ref<MenuSprite> f_icon;
  engine::Ref<ParticleMenuSprite> f_trail;
  Tween f_tween;
};

/// Where it arrives.
class ItemStackBurstEffect final : public BalloonEffect {
 public:
  explicit ItemStackBurstEffect(const engine::Vector3& position);

 private:
  void OnBuilt() override;

  const engine::Vector3 f_position;
};

/// Sparks over a point of the pitch, carried off by a wind.
class TTPGotEffect final : public EffectObject {
 public:
  explicit TTPGotEffect(const engine::Vector3& position) : f_position(position) {}

  void OnAwake() override { SetName("TTPGotEffect"); }
  void OnStart() override;
  void OnUpdate() override;

 private:
  void Follow();

  const engine::Vector3 f_position;
  engine::Ref<MenuSprite> f_sprite;
};

/// Sparks about a gauge of TTP that has grown.
class TTPRecoverEffect final : public EffectObject {
 public:
  explicit TTPRecoverEffect(engine::SceneObject* hookObject) : f_hookObject(hookObject) {}

  void OnAwake() override { SetName("TTPRecoverEffect"); }
  void OnStart() override;
  void OnUpdate() override;

 private:
  const engine::Ref<engine::SceneObject> f_hookObject;
  engine::Ref<ParticleMenuSprite> f_sprite;
};

}  // namespace Orvane
