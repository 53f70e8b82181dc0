/*
 * Moves the match on from play to play and into the second half. EndPlay either uses up one of the
 * side's remaining plays or hands over through Next, and the flags it leaves in the turn and side
 * states steer later calls, IsHalfOver among them.
 */
#include "match/core/Turns.h"

#include "match/core/Clocks.h"
#include "match/core/Scores.h"

#include <algorithm>

namespace Orvane::Turns {

void Switch(TurnState& turn) {
  turn.playTurn = turn.playTurn == GamePlayTurn::First ? GamePlayTurn::Second : GamePlayTurn::First;
}

void ForgetPasser(TurnState& turn) {
  turn.previousPassed = NO_OBJECT;
  turn.previousPassedTurn = 0;
}

void Next(MatchState& state) {
  for (CharacterState& character : state.characters) character.restCount = std::max(character.restCount - 1, 0);
  TurnState& turn = state.turn;
  // Facing an empty side, the same side plays again, yet the turn is still counted below.
  if (state.side(NotPlayingTeam(turn)).characterNum > 0) Switch(turn);
  if (Clocks::CountsTurns(state.clock)) ++state.clock.gameTurn;
  ForgetPasser(turn);
}

bool EndPlay(MatchState& state) {
  TurnState& turn = state.turn;
  const GameTeam team = turn.activeTeam == GameTeam::None ? PlayingTeam(turn) : turn.activeTeam;
  SideState& side = state.side(team);
  // Takes up the request left by ResetOnceAgain and clears it, so plays granted in between are
  // lost as well.
  if (turn.onceAgainReset) {
    side.remainingPlayCount = 0;
    turn.onceAgainReset = turn.itemTurnContinue = false;
  }
  const bool passes = state.rules.turnChangeEnabled && side.remainingPlayCount == 0;
  if (passes) {
    // Must precede Next, which switches sides and would make this name the wrong team.
    if (side.remainingPlayCountUpdated) ResetRestCounts(state, NotPlayingTeam(turn));
    side.remainingPlayCountUpdated = false;
    side.elapsedPlayTimeMicroseconds += Clocks::PlayedTime(side.playClock);
    turn.itemTurnContinue = false;
    Next(state);
  } else {
    // Else a turn that goes on would still count as the kick-off.
    if (turn.turnChangeCount <= 1) ++turn.turnChangeCount;
    // With 2 plays remaining, two calls keep the turn and the third, finding 0, passes it on.
    side.remainingPlayCount = std::max(side.remainingPlayCount - 1, 0);
    side.remainingPlayCountUpdated = true;
  }
  turn.foulCount = 0;
  // Credits the side that has just played: team was fixed before Next could switch.
  if (Scores::IsBallInOwnHalf(state, team)) {
    side.points.SetAddTTP(side.points.addTTP() + (*state.defines)[Define::ParamType::TTPRecoveryValueOfBallOnMyCoaAtTurnEnd]);
  }
  return passes;
}

void ResetOnceAgain(MatchState& state, GameTeam team) {
  state.side(team).remainingPlayCount = 0;
  state.turn.onceAgainReset = true;
  state.turn.itemTurnContinue = false;
}

void ResetRestCounts(MatchState& state, GameTeam team) {
  for (CharacterState& character : Characters(state, team)) character.restCount = 0;
}

bool IsHalfOver(const MatchState& state) {
  if (Clocks::CountsTurns(state.clock) && Clocks::RemainingTurns(state.clock) == 0) return true;
  // Only the time limit waits for a run of extra plays; running out of turns ends the half
  // regardless.
  return Clocks::IsTimeLimit(state.clock, false) && !state.side(PlayingTeam(state.turn)).remainingPlayCountUpdated;
}

void StartSecondHalf(MatchState& state) {
  state.turn.half = GameHalf::Second;
  state.turn.playTurn = GamePlayTurn::Second;
  state.turn.onceAgainReset = state.turn.itemTurnContinue = false;
  for (SideState& side : state.sides) side.remainingPlayCount = 0;
  for (CharacterState& character : state.characters) character.restCount = 0;
}

}  // namespace Orvane::Turns
