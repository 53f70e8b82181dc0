/*
 * Runs one tick of the phase in which the match stands while ball and characters meet. Most phases
 * are handed on to the objects for ball play, contests and goals, which set the following phase
 * themselves or stay. Gimmicks and tactics are led from here: each is started at tick 0 and left
 * when it has finished.
 */
#include "match/play/Game.h"

#include "framework/WorkArea.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GameContests.h"
#include "match/play/GameGoals.h"
#include "match/play/GameSavePoints.h"
#include "match/play/Playing.h"
#include "match/play/Tactics.h"

namespace Orvane {

void Game::RunContactPhase() {
  // Saved before the phase does its first work, so the seeds are those from before anything it
  // draws.
  if (GetPhaseTime() == 0 && IsSpecialMoveRestorePhase(GetPhase())) savePoints->SaveGameRandomSeeds();
  switch (GetPhase()) {
    case PHASE_BALL_MOVE: return ballPlay->BallMove();
    case PHASE_BALL_PASS: return ballPlay->BallPass();
    case PHASE_BALL_SHOOT: return contests->BallShoot();
    case PHASE_BALL_DRIBBLE: return contests->BallDribble();
    case PHASE_BALL_BLOCK: return contests->BallBlock();
    case PHASE_BALL_CATCH: return contests->BallCatch();
    case PHASE_RIVALRY: return contests->Rivalry();
    case PHASE_PASS: return ballPlay->Pass();
    case PHASE_PASS_COMBO: return contests->PassCombo();
    case PHASE_PASS_CUT: return ballPlay->PassCut();
    case PHASE_SHOOT_CHAIN: return contests->ShootChain();
    case PHASE_BLOWOFF_END_WAIT: return ballPlay->BlowoffEndWait();
    case PHASE_POSITION_CORRECT: return ballPlay->PositionCorrect();
    case PHASE_PASS_COURSE_SEARCH: return ballPlay->PassCourseSearch();
    case PHASE_EFFECT_END_WAIT: return ballPlay->EffectEndWait();
    case PHASE_SPECIAL_MOVE_PLAY: return contests->SpecialMovePlay();
    case PHASE_TACTICS_PLAY: return TacticsPlay();
    case PHASE_SPECIAL_MOVE_SELECT: return contests->SpecialMoveSelect();
    case PHASE_COUNTER_SHOOT: return contests->CounterShoot();
    case PHASE_GIMMICK_MOVE:
      // Started once, then asked at each tick, the first one included.
      if (GetPhaseTime() == 0) Playing().gimmick->ChangeTurn();
      if (Playing().gimmick->IsAllTurnChangeEnd()) SetPhase(PHASE_TURN_END_WAIT);
      return;
    case PHASE_GOAL_PERFORMANCE_PLAY: return goals->GoalPerformancePlay();
    case PHASE_TUTORIAL: return TeachAutoMode();
    default: return;
  }
}

void Game::TacticsPlay() {
  if (GetPhaseTime() == 0) {
    Match().turn.previousPassed = NO_OBJECT;
    f_tactics->Play(tacticsID, GetPlayingTeam(), GetActivePlayer());
  } else if (f_tactics->IsPlaying()) {
    // The time is held at the start as long as the tactics play, so TACTICS_WAIT_TIME counts from
    // their end and not from their beginning.
    SetPhaseTime(1);
  } else if (GetPhaseTime() > TACTICS_WAIT_TIME) {
    SetPhase(PHASE_BLOWOFF_END_WAIT);
  }
}

}  // namespace Orvane
