/*
 * Runs whole matches and single phases of the trial scene and checks that they end, repeat exactly
 * and react to settings. PlayMatch steps a match between two computers to its end and condenses it
 * into a Course, and two such courses can be compared. The other tests use PlaysOnTo to reach a
 * phase, then change the shared state or the ball and step on with a limit on the ticks. Because
 * of those limits a match that hangs fails a check instead of blocking the run.
 */
#include "match/play/Game.h"
#include "match/play/Playing.h"

#include "engine/World.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "match/hud/GameGuide.h"
#include "match/play/Field.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "player/LocalSaveData.h"
#include "rules/GameInfo.h"
#include "scenes/Scenes.h"
#include "ui/MenuSprite.h"

#include <gtest/gtest.h>

using namespace Orvane;

namespace {

/// Years apart, forward and back.
constexpr int64_t DATES[]{engine::VirtualClock::START_UTC_TICKS * 2, 0, engine::VirtualClock::START_UTC_TICKS};

// Two runs are equal only if all fields agree. The plain counts help to see how far apart two runs
// are, while the checksum catches differences that leave the counts alike.
struct Course {
  int32_t ticks = 0, turns = 0, shots = 0;
  std::array<int32_t, 2> scores{};
  /// Over turns, phases, places and the generator, tick by tick.
  uint64_t checksum = 0;
  bool operator==(const Course&) const = default;
};

/// A match between two computers, from the first tips to the end of the task. The device may know the date or not.
Course PlayMatch(int32_t secondsOfHalf, bool dateJumps) {
  engine::World world;
  std::string errors;
  // Errors are collected during the match and compared with an empty text at the end, so one
  // failure shows them all.
  world.reportError = [&](std::string_view error) { errors.append(error).append("\n"); };
  FindTrialScene("match")->build(world.scene());
  for (int32_t frame = 0; frame < 600 && !Playing().game; ++frame) world.Step(1, 1);
  // If no game starts, the empty course with 0 ticks and 0 turns makes the caller's checks fail.
  if (!Playing().game) return {};
  FormMatchInfo& form = Work().gameInfo->formMatchInfo;
  form.firstHalfRealTime = form.secondHalfRealTime = secondsOfHalf;

  Course course;
  GamePlayTurn turn = GamePlayTurn::First;
  int32_t phase = 0;
  for (; Playing().game && !Playing().game->IsExited() && course.ticks < 60'000; ++course.ticks) {
    const MatchState& match = Match();
    // Every 1000 ticks the clock jumps to the next date and starts over after the third: tick 0
    // takes the first, 1000 the second, 2000 the third, 3000 the first again.
    if (dateJumps && course.ticks % 1000 == 0) world.virtualClock()->SetUtcTicks(DATES[course.ticks / 1000 % std::size(DATES)]);
    // The active side and its pending points are read before the step, because the step may pass
    // the turn to the other team.
    const size_t active = match.turn.activeTeam == GameTeam::Right ? 1 : 0;
    const int32_t pendingTTP = match.sides[active].points.addTTP();
    world.Step(1, course.ticks % 2);
    course.turns += match.turn.playTurn != turn ? 1 : 0;
    turn = match.turn.playTurn;
    // The game may have gone during the step, so it is looked up again before its phase is read.
    const int32_t now = Playing().game ? Playing().game->GetPhase() : 0;
    // Counts the entry into the phase and not its ticks, so a ball that rolls for many ticks is
    // one shot.
    course.shots += now != phase && now == Game::PHASE_BALL_MOVE ? 1 : 0;
    // When a turn ends, the side that had it may gain at most the one recovery value. A larger
    // rise would mean that it was credited more than once.
    if (phase == Game::PHASE_TURN_END_WAIT && now == Game::PHASE_TURN_CHANGE) {
      EXPECT_LE(match.sides[active].points.addTTP() - pendingTTP,
                (*match.defines)[Define::ParamType::TTPRecoveryValueOfBallOnMyCoaAtTurnEnd]);
    }
    phase = now;
    for (size_t side = 0; side < 2; ++side) course.scores[side] = match.sides[side].points.score();
    // Positions go in as whole hundredths, so 1.239 counts as 123. Multiplying after each part
    // makes the order matter: the same values in another sequence give another sum.
    for (const int64_t part : {int64_t{match.turn.playCount}, int64_t{now}, match.random.GetSeed()[0],
                               static_cast<int64_t>(match.object(BALL_NO).position.x * 100),
                               static_cast<int64_t>(match.object(BALL_NO).position.z * 100)}) {
      course.checksum = (course.checksum ^ static_cast<uint64_t>(part)) * 1099511628211u;
    }
  }
  EXPECT_EQ(errors, "");
  return course;
}

bool IsIn(int32_t phase) { return Playing().game && Playing().game->GetPhase() == phase; }
// Returns at once if the game is already in the phase. False means that 3000 ticks were not enough
// or that there is no game.
bool PlaysOnTo(engine::World& world, int32_t phase) {
  for (int32_t tick = 0; tick < 3000 && !IsIn(phase); ++tick) world.Step(1, 1);
  return IsIn(phase);
}

}  // namespace

TEST(GameTest, TwoComputersPlayAWholeMatchAndPlayItAlikeAgain) {
  const Course first = PlayMatch(60, false);
  EXPECT_LT(first.ticks, 60'000);
  EXPECT_GT(first.turns, 4);
  EXPECT_GT(first.shots, 4);
  // The second match runs in a new world with a jumping clock. Equality down to the checksum shows
  // that neither the date nor anything left from the first match affects play.
  EXPECT_EQ(PlayMatch(60, true), first);
}

TEST(GameTest, AStageWithoutPassesBeginsWithoutOne) {
  for (const bool forbidden : {false, true}) {
    engine::World world;
    FindTrialScene("match")->build(world.scene());
    for (int32_t tick = 0; tick < 600 && !Playing().game; ++tick) world.Step(1, 1);
    ASSERT_TRUE(Playing().game);
    // The prohibition is set once the game exists but before play begins, as the first pass is
    // settled by the time the play phase is reached.
    if (forbidden) Work().gameInfo->stageInfo()->EnableProhibition(Define::Prohibition::Pass);
    ASSERT_TRUE(PlaysOnTo(world, Game::PHASE_PLAY));
    EXPECT_EQ(Playing().game->GetActivePlayer()->GetParam()->firstPassEnabled, !forbidden);
  }
}

TEST(GameTest, ABallThatNeverComesToRestDoesNotHoldUpTheMatch) {
  engine::World world;
  FindTrialScene("match")->build(world.scene());
  ASSERT_TRUE(PlaysOnTo(world, Game::PHASE_PLAY));
  for (const int32_t phase : {Game::PHASE_BLOWOFF_END_WAIT, Game::PHASE_BALL_MOVE}) {
    Match().turn.played = 9;
    Playing().game->SetPhase(phase);
    for (int32_t tick = 0; tick < 900 && IsIn(phase); ++tick) {
      // The speed is renewed on every tick, so the ball cannot come to rest and the phase has to
      // end by some other condition.
      Match().BodyOf(BALL_NO)->velocity = {3, 0, 0};
      world.Step(1, 1);
    }
    EXPECT_FALSE(IsIn(phase)) << phase;
  }
}

TEST(GameTest, ABallThatFliesOnAfterAContestStaysOnThePitch) {
  engine::World world;
  FindTrialScene("match")->build(world.scene());
  ASSERT_TRUE(PlaysOnTo(world, Game::PHASE_PLAY));
  // Both goals are opened to the ball, so they do not stop it at the line. The ball starts 3
  // before that line at speed 40 and has to be held back during this phase.
  Playing().field->EnableBallInGoal(FieldGoal::All);
  Playing().game->ballPlay->EnableWorld(true);
  Playing().game->SetPhase(Game::PHASE_BLOWOFF_END_WAIT);
  RigidBody& ball = *Match().BodyOf(BALL_NO);
  const float line = Match().pitch.rect.height / 2;
  // Past the keeper.
  ball.position = {9, ball.position.y, line - 3};
  ball.velocity = {0, 0, 40};
  for (int32_t tick = 0; tick < 900 && IsIn(Game::PHASE_BLOWOFF_END_WAIT); ++tick) world.Step(1, 1);
  EXPECT_LT(ball.position.z, line);
}

TEST(GameTest, InAFastMatchAClipKeepsItsPaceAfterAPauseAsWell) {
  engine::World world;
  FindTrialScene("match")->build(world.scene());
  ASSERT_TRUE(PlaysOnTo(world, Game::PHASE_PLAY));
  Game& game = *Playing().game;
  Playing().gameSpeed = GameSpeed::Fast;
  for (const bool moviesFast : {false, true}) {
    Work().localSaveData->config.movieSpeedUpEnabled = moviesFast;
    // Sets the fast speed anew for each round, after the setting for clips has changed.
    game.SetGameSpeed(Playing().gameSpeed);
    // While a clip hides the objects, the pace follows the setting for clips. A pause takes the
    // speed away, and its end must bring back the pace of the clip and not that of the match,
    // which returns only when the objects are shown again.
    game.view->HideUnnecessaryObjectsForClipPlayback(GameClipType::Tactics);
    game.ResetMovieGameSpeed();
    game.Pause(Task::PAUSE_MASK_DEFAULT, true);
    EXPECT_FALSE(game.IsGameSpeedUpped());
    game.Pause(Task::PAUSE_MASK_DEFAULT, false);
    EXPECT_EQ(game.IsGameSpeedUpped(), moviesFast);
    game.view->ShowUnnecessaryObjectsForClipPlayback(GameClipType::Tactics);
    EXPECT_TRUE(game.IsGameSpeedUpped());
  }
}

TEST(GameTest, WhateverIsShownAMatchCanBeCutOff) {
  for (const int32_t phase : {Game::PHASE_MATCH_TALK, Game::PHASE_SPECIAL_MOVE_SELECT, Game::PHASE_SPECIAL_MOVE_PLAY}) {
    engine::World world;
    FindTrialScene("match")->build(world.scene());
    ASSERT_TRUE(PlaysOnTo(world, phase));
    // The reference becomes empty when the game is destroyed, which is how the loop below notices
    // the end.
    const engine::Ref<Game> game = Playing().game;
    // Lets the talk or special move get under way, so that the match is cut off in the middle of
    // it.
    world.Step(40, 40);
    game->EndResult(Game::EXIT_CODE_PLAYEND);
    for (int32_t tick = 0; tick < 900 && game; ++tick) world.Step(1, 1);
    EXPECT_FALSE(game) << phase;
  }
}

TEST(GameTest, AHintOpensOverTheButtonThatCannotBeUsed) {
  engine::World world;
  FindTrialScene("match")->build(world.scene());
  ASSERT_TRUE(PlaysOnTo(world, Game::PHASE_PLAY) && Playing().buttonGuide);
  // Nobody kicks.
  Playing().autoModeEnabled = Playing().enemyCOMEnabled = false;
  Playing().buttonGuide->Open({}, "Too tired", true);
  // Looks for the hint among all menu sprites by layout, visibility and text. The list can hold
  // empty entries.
  const auto isRead = [] {
    return std::ranges::any_of(Work().menuSpriteList, [](const auto& sprite) {
      return sprite && sprite->GetFileName() == ButtonGuide::LAYOUT && sprite->IsShown() &&
             sprite->GetText("text_message") == "Too tired";
    });
  };
  // Long enough to be read.
  for (int32_t tick = 0; tick < 40; ++tick) world.Step(1, 1);
  EXPECT_TRUE(isRead());
  // What it tells of leaves with the play.
  Hud().OnPlayEnded();
  for (int32_t tick = 0; tick < 10; ++tick) world.Step(1, 1);
  EXPECT_FALSE(isRead());
}
