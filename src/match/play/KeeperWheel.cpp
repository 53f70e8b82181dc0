/*
 * Settles a contest between a shot and the keeper on a wheel whose shares come from both powers.
 * The constructor fixes rates, chance and wheel for good; `Spin` then draws the one stop that the
 * questions in the class answer from.
 */
#include "match/play/KeeperWheel.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/Match.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"

#include <algorithm>

namespace Orvane {

namespace {

// The table is read by the larger share, so a keeper with 30 and one with 70 both get the entry
// for 70.
RouletteRates RatesOf(int32_t shootPower, int32_t keeperPower, GameTeam shootedTeam, int32_t winningCorrectionRate) {
  const int32_t share = Powers::CalcKeeperShare(shootPower, keeperPower);
  return Powers::CalcRouletteRates(Match(), shootPower, keeperPower, shootedTeam, winningCorrectionRate,
                                   Data::GetSpecialmoveRouletteInfo(std::max(share, 100 - share)));
}

}  // namespace

// Each member needs the ones before it, so their order in the class matters. `Make` takes the
// keeper's share: with a chance of 30 it gets 30 if the player keeps, else 70.
KeeperWheel::KeeperWheel(int32_t shootPower, int32_t keeperPower, GameTeam shootedTeam, int32_t winningCorrectionRate)
    : keeps(shootedTeam != WorkRules::GetMyTeam()),
      rates(RatesOf(shootPower, keeperPower, shootedTeam, winningCorrectionRate)),
      chance(rates.successRate + rates.bonusRate),
      wheel(RouletteWheel::Make(keeps ? chance : 100 - chance, Match().random)) {}

void KeeperWheel::Spin() {
  if (IsSpun()) return;
  const GameTeam winner = Playing().game ? Playing().game->contests->GetSpecialMoveRouletteForcedWinTeam() : GameTeam::None;
  // The last argument says whether the keeper has to win. That is so when the player's side is
  // forced and keeps, and also when the other side is forced and the player shoots.
  f_stopAngle = winner == GameTeam::None ? RouletteWheel::DrawStop(Match().random)
                                         : wheel.DrawStop(Match().random, (winner == WorkRules::GetMyTeam()) == keeps);
}

bool KeeperWheel::IsFinished() const { return IsSpun() && !Hud().IsWheelShown(); }

}  // namespace Orvane
