#pragma once

#include "framework/Color.h"
#include "match/gimmicks/GimmickObject.h"

namespace Orvane {

class Sprite;

/// Throws off whatever runs into it. Some close and open again after so many turns: closed, they let everything pass.
class BumperGimmick final : public GimmickObject {
 public:
  using GimmickObject::GimmickObject;

  void OnAwake() override;
  void OnLoad() override;
  void OnReady() override;
  void Show() override;
  void Hide() override;
  void OnChangeTurn() override;
  bool IsTurnChangeEnd() override;
  void OnHitBall(Ball& ball, const Contact& collision) override;
  void OnHitCharacter(Character& character, const Contact& collision) override;

 private:
  void Bounce();
  void PlaySign(const char* animation, const Color& color);

  engine::Ref<Sprite> f_sign;
  bool f_open = true;
  int32_t f_turn = 0, f_changeTurnWaitCount = 0;
};

/// A penguin lives in it. It throws a ball that comes in back onto the pitch.
class CornerHoleGimmick final : public GimmickObject {
 public:
  using GimmickObject::GimmickObject;

  /// The penguin is outside.
  static constexpr int32_t PHASE_MOVE = 30;

  void OnAwake() override { SetName("CornerHoleGimmick"); }
  void OnReady() override;
  void OnUpdate() override;
  bool IsTurnChangeEnd() override { return !IsMoving(); }
  bool IsMoving() const override { return GetPhase() == PHASE_MOVE; }
  void OnHitBall(Ball& ball, const Contact& collision) override;
};

/// A paddle on a pivot, as on a pinball table: it strikes at what touches it and comes back. Those of a pair strike together.
class FlipperGimmick final : public GimmickObject {
 public:
  using GimmickObject::GimmickObject;

  static constexpr int32_t PHASE_MOVE = 30, PHASE_RETURN = 31;

  void OnAwake() override { SetName("FlipperGimmick"); }
  void OnReady() override { f_restAngle = GetRotation().y; }
  void OnUpdate() override;
  void OnUpdateRotation() override;
  void OnChangeTurn() override { f_movable = true; }
  void OnHitBall(Ball& ball, const Contact& collision) override;
  void OnHitCharacter(Character& character, const Contact& collision) override;

 private:
  /// The way it turns: 1, or -1 for its mirror image.
  int32_t GetSide() const;
  void Strike();
  void Kick(FieldObject& piece, const Contact& collision, float power) const;
  /// How far from the pivot the contact is, beyond the part that does not kick.
  float CalcReach(const Contact& collision) const;

  float f_restAngle = 0;
  /// A character may make it strike: once in a turn.
  bool f_movable = true;
};

}  // namespace Orvane
