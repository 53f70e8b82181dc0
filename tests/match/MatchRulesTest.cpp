/*
 * Plays out the rules of a match on a bare MatchState, without a scene. The fixture fills the
 * form, starts the clock of the first half and leaves the tests to drive clocks, turns, goals and
 * prohibitions on that one state. For a play the side is chosen, its clock is set and capped by
 * the half, and both clocks advance until the play's limit; Turns::EndPlay then settles it.
 * StartHalf reads the half from the state, so the state must be moved on before it is called
 * again.
 */
#include <gtest/gtest.h>

#include "masterdata/SpecialMoves.h"
#include "masterdata/Stages.h"
#include "match/core/Clocks.h"
#include "match/core/Scores.h"
#include "match/core/Searches.h"
#include "match/core/Turns.h"

namespace Orvane {
namespace {

// Both are in microseconds. 300 ticks make 9,999,900, so a play of ten seconds takes 301 of them.
constexpr int64_t SECOND = 1'000'000, TICK = 33'333;

/// Two full sides, halves of three minutes that read 45:00, and ten seconds for each play.
struct MatchRulesTest : ::testing::Test {
  MatchRulesTest() {
    form.firstHalfRealTime = form.secondHalfRealTime = 180;
    form.firstHalfDisplayTime = form.secondHalfDisplayTime = 2700;
    state.defines = &defines;
    defines.Set(Define::ParamType::TTPRecoveryValueOfBallOnMyCoaAtTurnEnd, 5);
    for (SideState& side : state.sides) {
      side.characterNum = SIDE_CHARACTER_NUM;
      side.points.maxTTP = 100;
      side.playClock.timeLimitMicroseconds[PlayTimerMode::PlayTime] = 10 * SECOND;
      side.playClock.started = true;
    }
    StartHalf();
  }

  void StartHalf() { Clocks::StartHalf(state.clock, state.turn.half, form, condition); }
  void PlaceBall(float z) { state.object(BALL_NO).position.z = z; }

  /// Lets every play run out until the half is over, and counts them.
  int32_t PlayHalfIdly() {
    int32_t plays = 0;
    for (; !Turns::IsHalfOver(state); ++plays) {
      state.turn.activeTeam = Turns::PlayingTeam(state.turn);
      PlayClock& play = state.side(state.turn.activeTeam).playClock;
      Clocks::SetMode(play, PlayTimerMode::PlayTime);
      // Shortens the last play to what the half has left. Seventeen plays of 301 ticks take about
      // 170.6 seconds, so the eighteenth gets about 9.4 instead of 10.
      Clocks::CapByHalf(play, state.clock);
      state.clock.started = true;
      while (!Clocks::IsTimeLimit(play)) {
        Clocks::Advance(state.clock, TICK, 1);
        Clocks::Advance(play, TICK);
      }
      state.clock.started = false;
      Turns::EndPlay(state);
      // Keeps a half that does not end from hanging the test. The break skips the increment, so
      // the caller gets 1000 and its expectation fails.
      if (plays == 1000) break;
    }
    return plays;
  }

  MatchState state;
  DefineParams defines;
  FormMatchInfo form;
  VictoryConditionInfo condition;
};

TEST_F(MatchRulesTest, AMatchInWhichNobodyMovesEndsByItself) {
  EXPECT_EQ(PlayHalfIdly(), 18);
  EXPECT_EQ(Clocks::DisplayTime(state.clock), 4500);
  EXPECT_FALSE(Scores::JudgeTimeUp(state, condition, GameTeam::Left).finished);
  Turns::StartSecondHalf(state);
  StartHalf();
  // Eighteen plays have brought the turn back to Left, so it is the new half that gives Right the
  // first play.
  EXPECT_EQ(Turns::PlayingTeam(state.turn), GameTeam::Right);
  EXPECT_EQ(PlayHalfIdly(), 18);
  const Scores::Verdict verdict = Scores::JudgeTimeUp(state, condition, GameTeam::Left);
  EXPECT_TRUE(verdict.finished);
  EXPECT_FALSE(verdict.cleared);
  // Nine turns a half, ten seconds each, at a tick's precision.
  for (const SideState& side : state.sides) {
    EXPECT_NEAR(static_cast<double>(side.elapsedPlayTimeMicroseconds), 180.0 * SECOND, 20.0 * TICK);
  }
}

// 300 seconds over ten turns are 30 a turn, so four turns put the clock at 120 without a call to
// Advance. StartHalf runs again because the fixture started the clock with the old form.
TEST_F(MatchRulesTest, TurnsMakeTheTimeWhereBothAreShown) {
  form.firstHalfTurnCount = 10;
  form.firstHalfRealTime = 300;
  state.clock.mode = Clocks::ToMode(form, condition.type, ScoreBoardMode::Timer);
  StartHalf();
  for (int32_t i = 0; i < 4; ++i) Turns::Next(state);
  EXPECT_EQ(Clocks::GameTime(state.clock), 120 * SECOND);
  EXPECT_FALSE(Turns::IsHalfOver(state));
  for (int32_t i = 0; i < 6; ++i) Turns::Next(state);
  EXPECT_TRUE(Turns::IsHalfOver(state));
}

// 600 ticks are nearly 20 seconds, yet the clock stops at the allowed 10, give or take a tick.
TEST_F(MatchRulesTest, ATurnTakesNoMoreFromTheClockThanAllowed) {
  state.clock.started = true;
  state.clock.maxAdvancePlayingTime = 10;
  for (int32_t i = 0; i < 600; ++i) Clocks::Advance(state.clock, TICK, 1);
  EXPECT_NEAR(static_cast<double>(state.clock.gameTimeMicroseconds), 10.0 * SECOND, TICK);
}

// The cap is worked out anew from the play's own limit and what the half has left: 180 - 176 gives
// 4 seconds, and with the clock back at 0 the full 10 return.
TEST_F(MatchRulesTest, APlayEndsWithItsHalf) {
  Clocks::SetGameTime(state.clock, 176 * SECOND);
  PlayClock& play = state.sides[0].playClock;
  Clocks::CapByHalf(play, state.clock);
  EXPECT_EQ(Clocks::RemainingTime(play), 4 * SECOND);
  Clocks::SetGameTime(state.clock, 0);
  Clocks::CapByHalf(play, state.clock);
  EXPECT_EQ(Clocks::RemainingTime(play), 10 * SECOND);
  // Turns may take longer than the half would have.
  state.clock.mode = ScoreBoardMode::Turn;
  Clocks::SetGameTime(state.clock, 180 * SECOND);
  Clocks::CapByHalf(play, state.clock);
  EXPECT_EQ(Clocks::RemainingTime(play), 10 * SECOND);
}

// EndPlay returns true when the turn passes to the other side. With plays in hand it returns false
// and the half cannot end, even at 180 of 180 seconds. Once ResetOnceAgain has dropped the run,
// the next EndPlay hands over and the half is over.
TEST_F(MatchRulesTest, ExtraPlaysKeepTheTurnUntilTheyAreLost) {
  state.sides[0].remainingPlayCount = 2;
  EXPECT_FALSE(Turns::EndPlay(state));
  // Time is up, but the run may be finished.
  Clocks::SetGameTime(state.clock, 180 * SECOND);
  EXPECT_FALSE(Turns::IsHalfOver(state));
  state.characters[5].restCount = 3;
  Turns::ResetOnceAgain(state, GameTeam::Left);
  EXPECT_TRUE(Turns::EndPlay(state));
  EXPECT_EQ(state.characters[5].restCount, 0);
  EXPECT_EQ(Turns::PlayingTeam(state.turn), GameTeam::Right);
  EXPECT_TRUE(Turns::IsHalfOver(state));
}

TEST_F(MatchRulesTest, ASideWithoutFiguresNeverPlays) {
  state.sides[1].characterNum = 0;
  Turns::Next(state);
  EXPECT_EQ(Turns::PlayingTeam(state.turn), GameTeam::Left);
}

// Left defends the negative z in the first half, so its play earns the 5 set in the fixture. The
// second EndPlay closes a play of Right, for whom -3 is the opponent's half, and adds nothing.
TEST_F(MatchRulesTest, ABallLeftInTheOwnHalfCharges) {
  PlaceBall(-3);
  Turns::EndPlay(state);
  EXPECT_EQ(state.sides[0].points.addTTP(), 5);
  Turns::EndPlay(state);
  EXPECT_EQ(state.sides[1].points.addTTP(), 0);
}

// The ends swap at half-time: z -60 counts for Right in the first half and for Left in the second.
// Eight goals fall on one state, four for a side, and after each the side that conceded is at
// play, whichever team opened.
TEST_F(MatchRulesTest, GoalsAreCreditedByTheEndAndTheOtherSideKicksOff) {
  const struct {
    GameHalf half;
    float z;
    GameTeam scorer;
  } cases[] = {{GameHalf::First, -60, GameTeam::Right}, {GameHalf::First, 60, GameTeam::Left},
               {GameHalf::Second, -60, GameTeam::Left}, {GameHalf::Second, 60, GameTeam::Right}};
  for (const GameTeam first : {GameTeam::Left, GameTeam::Right}) {
    state.turn.firstPlayTeam = first;
    for (const auto& goal : cases) {
      state.turn.half = goal.half;
      PlaceBall(goal.z);
      EXPECT_EQ(Scores::AddGoal(state), goal.scorer);
      EXPECT_EQ(Turns::NotPlayingTeam(state.turn), goal.scorer);
    }
  }
  EXPECT_EQ(state.sides[0].points.score(), 4);
  EXPECT_EQ(state.sides[1].points.score(), 4);
}

// With the parameters 2 and 1, PreemptScore asks for two goals and ScoreDifference for a lead of
// two, while PreemptScoreInTurn is met by one goal even at 1:3. Falling two behind does not finish
// ScoreDifference.
TEST_F(MatchRulesTest, VictoryConditionsEndTheMatch) {
  using Condition = Define::VictoryCondition;
  const struct {
    Condition type;
    int32_t mine, theirs;
    bool finishedByGoal, clearedByGoal, clearedByTime;
  } cases[] = {{Condition::PreemptScore, 2, 1, true, true, false},    {Condition::PreemptScore, 1, 2, true, false, false},
               {Condition::ScoreDifference, 3, 1, true, true, false}, {Condition::ScoreDifference, 1, 3, false, false, false},
               {Condition::NotScored, 0, 0, false, false, true},      {Condition::NotScored, 1, 1, true, false, false},
               {Condition::ManyScoresAtEnd, 2, 1, false, false, true},
               {Condition::PreemptScoreInTurn, 0, 3, false, false, false},
               {Condition::PreemptScoreInTurn, 1, 3, true, true, false}};
  condition.param = {2, 1};
  for (const auto& match : cases) {
    condition.type = match.type;
    state.sides[0].points.SetScore(match.mine);
    state.sides[1].points.SetScore(match.theirs);
    const Scores::Verdict goal = Scores::JudgeGoal(state, condition, GameTeam::Left);
    EXPECT_EQ(goal.finished, match.finishedByGoal) << +match.type;
    EXPECT_EQ(goal.cleared, match.clearedByGoal) << +match.type;
    // A lead of 3:1 clears ScoreDifference when the goal is judged, not when time is up, which is
    // why IsWon has to accept either route.
    const Scores::Verdict time = Scores::JudgeTimeUp(state, condition, GameTeam::Left);
    EXPECT_TRUE(time.finished);
    EXPECT_EQ(time.cleared, match.clearedByTime) << +match.type;
    EXPECT_EQ(Scores::IsWon(state, condition, GameTeam::Left), match.clearedByGoal || match.clearedByTime) << +match.type;
  }
}

// The masks name shots and wind moves but need their rule to take effect: under Tactics nothing is
// forbidden although both bits are set. SpecialMove goes by the type mask and stops both shots;
// SpecialMoveAttribute goes by the attribute mask and stops just the block.
TEST_F(MatchRulesTest, AStageForbidsTheMovesThatItNames) {
  using enum Define::Prohibition;
  SpecialMoveInfo shot, longShot, block;
  shot.type = longShot.type = Define::SpecialMoveType::Shoot;
  block.type = Define::SpecialMoveType::Block;
  longShot.longShoot = true;
  shot.attribute = longShot.attribute = Define::Attribute::Fire;
  block.attribute = Define::Attribute::Wind;
  MatchRules& rules = state.rules;
  rules.prohibitedMoveTypes = 1U << +Define::SpecialMoveType::Shoot;
  rules.prohibitedMoveAttributes = 1U << +Define::Attribute::Wind;
  const struct {
    Define::Prohibition rule;
    bool shot, longShot, block;
  } cases[] = {{Tactics, false, false, false}, {SpecialMoveAll, true, true, true},  {SpecialMove, true, true, false},
               {LongShoot, false, true, false}, {SpecialMoveAttribute, false, false, true}};
  for (const auto& stage : cases) {
    rules.prohibitions = {};
    rules.prohibitions[stage.rule] = true;
    EXPECT_EQ(Rules::IsProhibited(rules, shot), stage.shot) << +stage.rule;
    EXPECT_EQ(Rules::IsProhibited(rules, longShot), stage.longShot) << +stage.rule;
    EXPECT_EQ(Rules::IsProhibited(rules, block), stage.block) << +stage.rule;
  }
}

}  // namespace
}  // namespace Orvane
