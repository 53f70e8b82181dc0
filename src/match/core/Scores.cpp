/*
 * Counts goals and judges from them whether a match is over and won. `AddGoal` changes the state,
 * while the verdicts only read it, so `JudgeGoal` sees a new goal only when it runs afterwards. In
 * a `Verdict`, `finished` ends the match and `cleared` says that `myTeam` has won it.
 */
#include "match/core/Scores.h"

#include "masterdata/Stages.h"
#include "match/core/Turns.h"

namespace Orvane::Scores {

int32_t GetLead(const MatchState& state, GameTeam team) {
  return state.side(team).points.score() - state.side(Turns::Opponent(team)).points.score();
}

bool IsBallInOwnHalf(const MatchState& state, GameTeam team) {
  const float z = state.object(BALL_NO).position.z;
  // Whoever attacks the top plays towards larger z, so its own half lies below 0.
  return AttacksTop(state.turn.half, team) ? z < 0 : z > 0;
}

GameTeam AddGoal(MatchState& state) {
  TurnState& turn = state.turn;
  // The ball must still lie in the goal here, and the half must not have changed: these two alone
  // name the scorer.
  const GameTeam team = ScoringTeam(turn.half, state.object(BALL_NO).position.z);
  const GameTeam conceding = Turns::Opponent(team);
  // `playTurn` is relative to who played first, hence the comparison. A side without characters is
  // given no turn.
  if (state.rules.turnChangeEnabled && state.side(conceding).characterNum > 0) {
    turn.playTurn = turn.firstPlayTeam == conceding ? GamePlayTurn::First : GamePlayTurn::Second;
  }
  turn.lastScoredTeam = team;
  TeamPoints& points = state.side(team).points;
  points.SetScore(points.score() + 1);
  return team;
}

Verdict JudgeGoal(const MatchState& state, const VictoryConditionInfo& condition, GameTeam myTeam) {
  const int32_t mine = state.side(myTeam).points.score();
  const int32_t theirs = state.side(Turns::Opponent(myTeam)).points.score();
  switch (condition.type) {
    case Define::VictoryCondition::PreemptScore:
      // Either side ends it by reaching the number: with 3 to reach, 2 against 3 is finished but
      // not cleared.
      return {mine >= condition.param[0] || theirs >= condition.param[0], mine >= condition.param[0]};
    case Define::VictoryCondition::ScoreDifference: {
      const bool won = mine - theirs >= condition.param[0];
      return {won, won};
    }
    case Define::VictoryCondition::PreemptScoreInTurn: return {mine >= condition.param[1], mine >= condition.param[1]};
    // A goal can only lose this one; it is won when time is up.
    case Define::VictoryCondition::NotScored: return {theirs > 0, false};
    case Define::VictoryCondition::None:
    case Define::VictoryCondition::ManyScoresAtEnd: break;
  }
  return {};
}

Verdict JudgeTimeUp(const MatchState& state, const VictoryConditionInfo& condition, GameTeam myTeam) {
  const int32_t mine = state.side(myTeam).points.score();
  const int32_t theirs = state.side(Turns::Opponent(myTeam)).points.score();
  switch (condition.type) {
    case Define::VictoryCondition::None:
      if (state.turn.half == GameHalf::First) return {};
      return {true, mine > theirs};
    case Define::VictoryCondition::ManyScoresAtEnd: return {true, mine > theirs};
    case Define::VictoryCondition::NotScored: return {true, theirs == 0};
    case Define::VictoryCondition::PreemptScore:
    case Define::VictoryCondition::ScoreDifference:
    case Define::VictoryCondition::PreemptScoreInTurn: break;
  }
  // These three are cleared by a goal, so a target still open at the end is lost.
  return {true, false};
}

bool IsWon(const MatchState& state, const VictoryConditionInfo& condition, GameTeam myTeam) {
  // `JudgeTimeUp` clears nothing in the first half without a condition, so the lead alone decides
  // here.
  if (condition.type == Define::VictoryCondition::None) return GetLead(state, myTeam) > 0;
  // Both are asked because conditions clear at different moments: `NotScored` and
  // `ManyScoresAtEnd` at the end, the others by a goal.
  return JudgeGoal(state, condition, myTeam).cleared || JudgeTimeUp(state, condition, myTeam).cleared;
}

}  // namespace Orvane::Scores
