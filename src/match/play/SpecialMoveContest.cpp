// What decides between a shot and the keeper.
#include "match/play/Playing.h"
#include "match/play/SpecialMove.h"

#include "framework/WorkArea.h"
#include "masterdata/Stages.h"
#include "match/hud/GamePowerMenu.h"
#include "match/hud/SpecialMoveRoulette.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/Player.h"
#include "match/play/SpecialMovePower.h"
#include "match/show/BalloonEffects.h"
#include "rules/GameInfo.h"

namespace Orvane {

using Define::SpecialMoveType;

void SpecialMove::OnAdditionlEffectStart() {
  Game& game = *Playing().game;
  GamePowerMenu* menu = Playing().gamePowerMenu;
  if (menu != nullptr) menu->StopDrumRoll(GameTeam::None);
  CloseBalloons<KeeperBalloonEffect>(Work().effect);
  const auto power = [&game](SpecialMoveType type) { return game.contests->GetSpecialMovePower(type).CalcTotalPower(true, true); };
  const int32_t shoot = power(SpecialMoveType::Shoot), keeper = power(SpecialMoveType::Keeper);
  const Character& shooter = *ToCharacter(Match().turn.shooted);
  const GameTeam team = shooter.GetTeam();
  const auto start = [this](const auto& contest) {
    f_additionalEvent = AddTask(contest, this);
    f_contest = contest;
  };
  if (game.contests->GetShootVsKeeperType() == Define::KeeperSpecialMoveBattleType::PowerCompare)
    return start(MakeTask<SpecialMovePowerCompare>(shoot, keeper, team));

  const auto points = [&game](const Character& character, SpecialMoveType type) {
    return SpecialMovePower::CalcRouletteCorrection({game.contests->GetSpecialMove(type).get(), &character, &game.contests->GetSpecialMovePower(type), type});
  };
  const int32_t lead = points(shooter, SpecialMoveType::Shoot) - points(*f_activePlayer->GetSelectedCharacter(), SpecialMoveType::Keeper);
  const int32_t correction = (team == WorkRules::GetMyTeam() ? lead : -lead) + Work().gameInfo->stageInfo()->rouletteCorrectionRate;
  const int32_t layer = menu != nullptr ? menu->GetRenderLayer(team) : GamePowerMenu::RENDER_LAYER_DEFAULT;
  start(MakeTask<SpecialMoveRoulette>(shoot, keeper, team, layer, correction));
}

void SpecialMove::OnAdditionlEffectUpdate() {
  if (f_additionalEvent == nullptr || !f_additionalEvent->IsFinished()) return;
  Game& game = *Playing().game;
  const GameTeam shootedTeam = Match().character(Match().turn.shooted).team;
  const bool kept = f_additionalEvent->IsSuccessed() != (shootedTeam == WorkRules::GetMyTeam());
  f_result = kept ? Result::Success : Result::Failed;
  game.contests->SetLastSpecialMoveBattleWinTeam(kept ? WorkRules::ToReverse(shootedTeam) : shootedTeam);
  game.contests->SetSpecialMoveResult(SpecialMoveType::Keeper, f_result);
  f_additionalEvent = nullptr;
  f_contest = nullptr;
}

}  // namespace Orvane
