#include "match/play/Game.h"

#include "framework/WorkArea.h"
#include "match/core/Clocks.h"
#include "match/core/Scores.h"
#include "match/play/GameInfo.h"

namespace Orvane {

void Game::TurnChange() {
  MatchState& match = Match();
  TurnState& turn = match.turn;
  const Team team = GetPlayingTeam();
  SideState& side = match.side(team);
  if (GetPhaseTime() == 0) {
    match.clock.started = false;
    turn.played = turn.shooted = turn.dribbled = turn.blocked = NO_OBJECT;
    if (Turns::IsHalfOver(match)) return FinishGame();
    for (SideState& each : match.sides) {
      each.points.SetTTP(each.points.TTP() + each.points.addTTP());
      each.points.SetAddTTP(0);
    }
    turn.activeTeam = team;
    turn.turnStarted = false;
    Clocks::SetMode(side.playClock, PlayTimerMode::PlayTime);
  } else if (GetPhaseTime() == 15) {
    if (!IsProhibition(Define::Prohibition::OhajikiMode)) {
      for (SideState& each : match.sides) {
        each.points.SetOhajikiPoint(each.points.ohajikiPoint() + each.points.addOhajikiPoint());
        each.points.SetAddOhajikiPoint(0);
      }
    }
    SetPhase(PHASE_TURN_CHANGE_CLOSE);
  }
}

void Game::Play() {
  MatchState& match = Match();
  TurnState& turn = match.turn;
  PlayClock& play = match.side(turn.activeTeam).playClock;
  if (GetPhaseTime() == 0) {
    ++turn.playCount;
    if (!turn.turnStarted) {
      match.clock.startGameTimeMicroseconds = match.clock.gameTimeMicroseconds;
      ++turn.turnChangeCount;
    }
    turn.turnStarted = turn.ballInGoalEnabled = true;
    turn.onceAgainReset = false;
    turn.passed = NO_OBJECT;
    if (--turn.previousPassedTurn < 0) {
      turn.previousPassed = NO_OBJECT;
      turn.previousPassedTurn = 0;
    }
    // A story waits for the player, above all at the kick-off.
    const bool story = Work().gameInfo->IsPlayingStory();
    if (!story || turn.playCount > 1) match.clock.started = true;
    Clocks::CapByHalf(play, match.clock);
    play.started = !story;
    return;
  }
  if (Clocks::IsTimeLimit(match.clock, true)) return FinishGame();
  if (!Clocks::IsTimeLimit(play)) return;
  f_lastSpecialMoveBattleWinTeam = Team::None;
  if (!Clocks::IsTimeLimit(match.clock, false)) return SetPhase(PHASE_TIME_OVER);
  FinishGame();
  match.clock.gameTimeMicroseconds -= match.clock.gameTimeMicroseconds % 100'000;
}

/// The side has let its time pass, or nobody of it can act.
void Game::TimeOver() {
  if (GetPhaseTime() != 30) return;
  Match().side(Match().turn.activeTeam).playClock.started = false;
  SetPhase(PHASE_POSITION_CORRECT);
}

void Game::TurnEndWait() {
  if (GetPhaseTime() != 2) return;
  Turns::EndPlay(Match());
  SetPhase(PHASE_TURN_CHANGE);
}

void Game::FinishGame() {
  f_lastSpecialMoveBattleWinTeam = Team::None;
  for (SideState& side : Match().sides) side.playClock.started = false;
  const Scores::Verdict verdict = Scores::JudgeTimeUp(Match(), Work().gameInfo->victoryConditionInfo, Work().myTeam);
  f_gameCleared |= verdict.cleared;
  SetPhase(verdict.finished ? PHASE_GAME_SET : PHASE_HALF_TIME);
}

void Game::HalfTimeResultClose() {
  Turns::StartSecondHalf(Match());
  Match().clock.started = false;
  Work().cameraDirection = Work().cameraDirection == Define::Direction::BottomToTop ? Define::Direction::TopToBottom
                                                                                     : Define::Direction::BottomToTop;
  Work().cameraFirstDirection = Work().cameraDirection;
  Reset();
  SetPhase(PHASE_VS);
}

}  // namespace Orvane
