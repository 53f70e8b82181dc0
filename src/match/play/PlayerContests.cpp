#include "framework/WorkArea.h"
#include "match/core/BallSearches.h"
#include "match/core/Turns.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/GameControl.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"

namespace Orvane {

namespace {

/// Who stands behind the move that has to be answered.
CharacterNo FindUser(const TurnState& turn, const CharacterEntity::SpecialMove* move) {
  if (move == nullptr) return NO_OBJECT;
  switch (move->info->type) {
    case Define::SpecialMoveType::Shoot: return turn.shooted;
    case Define::SpecialMoveType::Dribble: return turn.dribbled;
    default: return turn.blocked;
  }
}

}  // namespace

void Player::OpenSpecialMoveMenu(bool buttonEnabled, bool autoTimeUpdateEnabled, bool menuSkip) {
  const Game& game = *Playing().game;
  MoveChoice& choice = game.contests->choice;
  // Another controller of the side may have asked already.
  if (choice.IsOpen()) return;
  const TurnState& turn = Match().turn;
  // A shot is aimed at the keeper, whatever the side has to answer.
  const bool shoots = f_scene == Scene::Shoot || f_scene == Scene::PassCombo || f_scene == Scene::ShootChain;
  const Game::MovePtr& attack = game.contests->GetAttackSpecialMove();
  const Game::MovePtr answered = shoots ? nullptr : attack != nullptr ? attack : game.contests->GetDefendSpecialMove();
  CharacterNo enemy = shoots ? Rules::GetGoalKeeper(Match(), Turns::Opponent(f_param->team)) : FindUser(turn, answered.get());
  if (enemy == NO_OBJECT) enemy = turn.tempHit;
  choice.Ask({GetSelectedCharacter(), ToCharacter(enemy), f_scene, answered, menuSkip});
  choice.autoUpdateEnabled = autoTimeUpdateEnabled;
  // Whoever reads in one of them would not see the choice. What the computer chooses for him can wait behind it.
  if (buttonEnabled) game.control->CloseFooterScreens();
  Hud().ShowChoice(buttonEnabled);
}

void Player::TakeSpecialMove() {
  MoveChoice& choice = Playing().game->contests->choice;
  if (choice.IsMade()) {
    f_param->useSpecialMove = choice.GetMove();
    f_param->specialMoveSelected = true;
    f_playing = false;
  } else if (choice.IsTimeLimit()) {
    choice.DecidePlain();
  }
}

}  // namespace Orvane
