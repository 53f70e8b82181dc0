#pragma once

#include "match/core/MovePower.h"
#include "match/core/RouletteWheel.h"
#include "match/play/SpecialMove.h"

namespace Orvane {

/// The wheel of chance between a shot and the keeper. Both powers decide how large the shares are, and the match's own luck where
/// it stops. `SpecialMoveRoulette` shows it.
class KeeperWheel final : public ISpecialMoveAdditionalEvent {
 public:
  KeeperWheel(int32_t shootPower, int32_t keeperPower, GameTeam shootedTeam, int32_t winningCorrectionRate);

  /// Once. Until then a script may still say who has to win.
  void Spin();
  bool IsSpun() const { return f_stopAngle != -1; }
  int32_t GetStopAngle() const { return f_stopAngle; }
  size_t GetDecidedPart() const { return wheel.Find(f_stopAngle); }
  /// Whether the player's own side would win there.
  bool IsWon(const RouletteWheel::Part& part) const { return part.keeper == keeps; }

  bool IsFinished() const override;
  bool IsSuccessed() const override { return IsSpun() && IsWon(wheel.parts[GetDecidedPart()]); }
  bool IsFailed() const override { return IsSpun() && !IsSuccessed(); }

  /// It is the player's own keeper who stands there.
  const bool keeps;
  const RouletteRates rates;
  /// What the player's own side has of the wheel, in hundredths.
  const int32_t chance;
  const RouletteWheel wheel;

 private:
  int32_t f_stopAngle = -1;
};

}  // namespace Orvane
