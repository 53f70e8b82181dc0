// What decides between a shot and the keeper.
#include "match/play/Playing.h"
#include "match/play/SpecialMove.h"

#include "framework/WorkArea.h"
#include "masterdata/Stages.h"
#include "match/core/Turns.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/KeeperWheel.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/SpecialMovePower.h"
#include "match/show/BalloonEffects.h"
#include "rules/GameInfo.h"

namespace Orvane {

using Define::SpecialMoveType;

// Opens the contest between shot and keeper. Afterwards either f_compare or f_wheel is set, and
// the update method waits on that one. Both powers must already be in the contests, and
// turn.shooted must name a shooter.
void SpecialMove::OnAdditionlEffectStart() {
  Game& game = *Playing().game;
  Hud().StopPowers();
  CloseBalloons<KeeperBalloonEffect>(Work().effect);
  const auto power = [&game](SpecialMoveType type) {
    return game.contests->GetSpecialMovePower(type).CalcTotalPower();
  };
  const int32_t shoot = power(SpecialMoveType::Shoot), keeper = power(SpecialMoveType::Keeper);
  const Character& shooter = *ToCharacter(Match().turn.shooted);
  const GameTeam team = shooter.GetTeam();
  if (game.contests->GetShootVsKeeperType() == Define::KeeperSpecialMoveBattleType::PowerCompare) {
    f_compare = MakeTask<SpecialMovePowerCompare>(shoot, keeper, team);
    AddTask(f_compare, this);
    return;
  }

  const auto points = [&game](const Character& character, SpecialMoveType type) {
    return SpecialMovePower::CalcRouletteCorrection(
        {game.contests->GetSpecialMove(type).get(), &character, &game.contests->GetSpecialMovePower(type), type});
  };
  const int32_t lead =
      points(shooter, SpecialMoveType::Shoot) - points(*f_activePlayer->GetSelectedCharacter(), SpecialMoveType::Keeper);
  // The lead is turned to the view of the own team. With 5 points for the shooter and 3 for the
  // keeper it is 2 when the own team shoots and -2 when it defends. The stage's rate is added
  // after that, whoever shoots.
  const int32_t correction =
      (team == WorkRules::GetMyTeam() ? lead : -lead) + Work().gameInfo->stageInfo()->rouletteCorrectionRate;
  f_wheel = std::make_shared<KeeperWheel>(shoot, keeper, team, correction);
  Hud().ShowWheel(f_wheel);
}

void SpecialMove::OnAdditionlEffectUpdate() {
  // Where nobody sees the wheel, nobody starts it.
  if (f_wheel != nullptr && !Hud().IsWheelShown()) f_wheel->Spin();
  const ISpecialMoveAdditionalEvent* contest =
      f_compare != nullptr ? static_cast<ISpecialMoveAdditionalEvent*>(f_compare.get()) : f_wheel.get();
  if (contest == nullptr || !contest->IsFinished()) return;
  Game& game = *Playing().game;
  const GameTeam shootedTeam = Match().character(Match().turn.shooted).team;
  // Success is meant from the own team's side. If the own team shoots and succeeds, the ball is
  // not kept; if the opponents shoot and the own team succeeds, it is kept.
  const bool kept = contest->IsSuccessed() != (shootedTeam == WorkRules::GetMyTeam());
  f_result = kept ? Result::Success : Result::Failed;
  game.contests->SetLastSpecialMoveBattleWinTeam(kept ? Turns::Opponent(shootedTeam) : shootedTeam);
  game.contests->SetSpecialMoveResult(SpecialMoveType::Keeper, f_result);
  // With both contests gone, later updates return early, and the result is recorded only once.
  f_compare = nullptr;
  f_wheel = nullptr;
}

}  // namespace Orvane
