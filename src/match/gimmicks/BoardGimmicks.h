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
  bool IsTurnChangeEnd() override { return GetPhase() != PHASE_MOVE; }
  void OnHitBall(Ball& ball, const Contact& collision) override;
};

}  // namespace Orvane
