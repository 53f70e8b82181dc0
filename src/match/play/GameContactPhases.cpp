#include "match/play/Game.h"
#include "match/play/Playing.h"

#include "framework/WorkArea.h"
#include "match/clips/GoalScenes.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/Character.h"
#include "match/play/Tactics.h"

namespace Orvane {

void Game::RunContactPhase() {
  if (GetPhaseTime() == 0 && IsSpecialMoveRestorePhase(GetPhase())) SaveGameRandomSeeds();
  switch (GetPhase()) {
    case PHASE_BALL_MOVE: return BallMove();
    case PHASE_BALL_PASS: return BallPass();
    case PHASE_BALL_SHOOT: return BallShoot();
    case PHASE_BALL_DRIBBLE: return BallDribble();
    case PHASE_BALL_BLOCK: return BallBlock();
    case PHASE_BALL_CATCH: return BallCatch();
    case PHASE_RIVALRY: return Rivalry();
    case PHASE_PASS: return Pass();
    case PHASE_PASS_COMBO: return PassCombo();
    case PHASE_PASS_CUT: return PassCut();
    case PHASE_SHOOT_CHAIN: return ShootChain();
    case PHASE_BLOWOFF_END_WAIT: return BlowoffEndWait();
    case PHASE_POSITION_CORRECT: return PositionCorrect();
    case PHASE_PASS_COURSE_SEARCH: return PassCourseSearch();
    case PHASE_EFFECT_END_WAIT: return EffectEndWait();
    case PHASE_SPECIAL_MOVE_PLAY: return SpecialMovePlay();
    case PHASE_TACTICS_PLAY: return TacticsPlay();
    case PHASE_SPECIAL_MOVE_SELECT: return SpecialMoveSelect();
    case PHASE_COUNTER_SHOOT: return CounterShoot();
    case PHASE_GIMMICK_MOVE:
      if (GetPhaseTime() == 0) Playing().gimmick->ChangeTurn();
      if (Playing().gimmick->IsAllTurnChangeEnd()) SetPhase(PHASE_TURN_END_WAIT);
      return;
    case PHASE_GOAL_PERFORMANCE_PLAY: return GoalPerformancePlay();
    case PHASE_TUTORIAL: return TeachAutoMode();
    default: return;
  }
}

void Game::TacticsPlay() {
  if (GetPhaseTime() == 0) {
    Match().turn.previousPassed = NO_OBJECT;
    f_tactics->Play(f_tacticsID, GetPlayingTeam(), GetActivePlayer());
  } else if (f_tactics->IsPlaying()) {
    SetPhaseTime(1);
  } else if (GetPhaseTime() > TACTICS_WAIT_TIME) {
    SetPhase(PHASE_BLOWOFF_END_WAIT);
  }
}

/// A goal has been counted. Once its banner stands, everybody sees how it is taken; the clip's end puts all in their places.
void Game::GoalPerformancePlay() {
  constexpr int32_t BANNER_TIME = 40;
  if (GetPhaseTime() == 0) {
    for (CharacterState& character : Match().characters) character.restCount = std::max(character.restCount - 1, 0);
    ConsumeNormalShotGP();
    ChangeItemGetCharacter(GetPlayingTeam());
    SaveGameData();
    return PlayTelop(IsOwnGoal() ? TelopType::OwnGoal : TelopType::Goal);
  }
  if (GetPhaseTime() == BANNER_TIME) {
    if (const Character* shooter = GetLastShootedCharacter()) return f_goalPerformance->Play(*shooter, GetLastScoredTeam());
    ResetFieldGoalAfter();
  }
  if (GetPhaseTime() < BANNER_TIME || f_goalPerformance->IsPlaying()) return;
  if (IsGameFinished()) return SetPhase(PHASE_GAME_SET);
  Notes().OnGameTurnEnd();
  SetPhase(PHASE_TURN_CHANGE);
}

}  // namespace Orvane
