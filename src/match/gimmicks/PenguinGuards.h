#pragma once

#include "match/core/GridLottery.h"
#include "match/gimmicks/GimmickObject.h"

namespace Orvane {

/// Falls out of the sky and stands in the way until the turn changes.
class GuardGimmick final : public GimmickObject {
 public:
  using GimmickObject::GimmickObject;

  static constexpr int32_t PHASE_FALL = 50;

  /// One of a group is heard.
  void EnableFallSE() { f_playSE = true; }
  /// It shrinks away, and nobody bumps into it any more.
  void Remove();

  void OnAwake() override { SetName("GuardGimmick"); }
  void OnReady() override;
  void OnUpdate() override;
  void OnKill() override;
  void OnKilling() override;
  void OnChangeTurn() override { Remove(); }
  void OnHitBall(Ball&, const Contact& collision) override { Bounce(collision); }
  void OnHitCharacter(Character&, const Contact& collision) override { Bounce(collision); }

 private:
  /// The size of its model.
  float GetSize() const;
  void Fall();
  void Bounce(const Contact& collision);

  bool f_playSE = false, f_bounced = false;
  /// Downwards, in units a tick.
  float f_gravity = 0;
};

/// Drops penguins before a goal, when a side that has saved some up is to be flicked at.
class GameGuardGimmick final : public Task {
 public:
  GameGuardGimmick();

  void OnStart() override;
  void AddPenguinGuard();
  void RemovePenguinGuard();

 private:
  GridLottery f_lottery;
};

}  // namespace Orvane
