/*
 * Plays contests of a whole match: shots, dribbles, blocks and goals, with the menu of special
 * moves, the roulette and the manager's half-time help. The fixture builds the trial scene of a
 * match, switches the computer off and sets the players aside. A test then places those it needs,
 * kicks or sets the state of the turn by hand, and lets StepTo() run the game until a phase is
 * reached. StepTo() also answers the menu, so a test that needs the choice left open has to step
 * the world itself. Errors reported by the world are collected and fail the test when it ends.
 */
#include "engine/World.h"
#include "figures/CharacterFigure.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Clocks.h"
#include "match/hud/GameFooter.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GameContests.h"
#include "match/play/GameView.h"
#include "match/play/ManagerEvent.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMove.h"
#include "match/show/BalloonEffects.h"
#include "match/show/FocusCamera.h"
#include "match/show/GameCamera.h"
#include "player/GameSaveData.h"
#include "player/TeamPossessions.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "scenes/Scenes.h"
#include "scenes/Sight.h"
#include "script/ScriptPlayer.h"
#include "script/ScriptText.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <stdexcept>
#include <vector>

using namespace Orvane;

namespace {

using Define::SpecialMoveType;
using engine::Vector3;

/// A match in which nobody acts but the test. The left side has the turn and attacks towards +z.
class ContestsTest : public testing::Test {
 protected:
  // The match is first stepped until its game exists, and only then can the computer be switched
  // off and the first team be chosen. BeginPlay() has to follow that choice, as it runs into the
  // first play.
  ContestsTest() {
    world.reportError = [this](std::string_view error) { errors.append(error).append("\n"); };
    FindTrialScene("match")->build(world.scene());
    for (int32_t frame = 0; frame < 600 && !Playing().game; ++frame) world.Step(1, 1);
    Playing().autoModeEnabled = Playing().enemyCOMEnabled = false;
    Playing().game->ForceFirstTeam(GameTeam::Left);
    BeginPlay();
    for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
      for (int32_t i = 0; i < Match().side(team).characterNum; ++i) {
        Character& character = At(team, i);
        // Full GP and TP mean that no move fails for its cost unless a test takes them away.
        character.state().param.SetGP(character.state().maxGP);
        character.state().param.SetTP(character.state().maxTP);
        // The field players line up at x = 24, the left side from z = -30 upwards and the right
        // from 30 downwards, 7 apart. That leaves the middle at x = 0 clear for the tests, while
        // the keepers stay in their goals.
        if (character.GetFieldPosition() != Define::FieldPosition::GK)
          Place(character, 24, team == GameTeam::Left ? -30.0f + 7 * i : 30.0f - 7 * i);
      }
    }
  }
  // An error does not stop a test midway. It is checked here, so it counts even if all the test's
  // own expectations hold.
  ~ContestsTest() override { EXPECT_EQ(errors, ""); }

  // Also used after a turn change, to get into the next play. The count is set after the steps, so
  // that the start of the play cannot overwrite it.
  void BeginPlay() {
    StepTo({Game::PHASE_PLAY});
    world.Step(2, 0);
    // Special moves, and goals that count, come with the second play.
    Match().turn.playCount = 2;
  }
  /// All phases on the way.
  std::vector<int32_t> StepTo(std::initializer_list<int32_t> phases) {
    // A phase is noted when it differs from the last one noted, so a long one appears once and one
    // that returns appears again. The phase reached is the last entry.
    std::vector<int32_t> passed;
    for (int32_t tick = 0; tick < 3000; ++tick) {
      world.Step(1, tick % 2);
      const int32_t phase = Playing().game->GetPhase();
      if (passed.empty() || passed.back() != phase) passed.push_back(phase);
      // An open menu is answered with its first move, otherwise the run would wait for a choice
      // that nobody makes.
      if (SpecialMoveMenu* menu = Playing().specialMoveMenu; menu != nullptr && menu->IsOpened() && !menu->IsSelected())
        menu->SelectSpecialMoveBySpecialMoveIndex(0);
      // Looked at only after a step, so at least one step passes even if the game is in the wanted
      // phase already.
      if (std::ranges::find(phases, phase) != phases.end()) return passed;
    }
    // This marks the test as failed but does not end it. The caller still gets the phases passed
    // so far, which helps to see where it got stuck.
    ADD_FAILURE() << "still in phase " << Playing().game->GetPhase();
    return passed;
  }
  static bool Has(const std::vector<int32_t>& passed, int32_t phase) { return std::ranges::find(passed, phase) != passed.end(); }

  Character& At(GameTeam team, int32_t index) { return *ToCharacter(Turns::ToNo(team, index)); }
  /// Its first one on the field who knows such a move.
  Character& FieldPlayer(GameTeam team, SpecialMoveType type) {
    // Keepers are passed over because they stay in goal when the others are set aside. If nobody
    // fits there is no reference to return, so the exception ends the test.
    for (int32_t i = 0; i < Match().side(team).characterNum; ++i) {
      Character& character = At(team, i);
      if (character.GetFieldPosition() != Define::FieldPosition::GK && character.CanUseSpecialMove(type)) return character;
    }
    throw std::runtime_error("nobody knows such a move");
  }
  // Only x and z change. The height is kept, so a ball still lies on the ground and does not sink
  // into it.
  static void Place(FieldObject& object, float x, float z) { object.SetPosition(x, object.GetPosition().y, z); }
  // Takes the steps of a shot in their order: control of the character, the range around the ball,
  // the force, then the shot. The player used is the active one, so the character has to be on the
  // side whose turn it is.
  static void Kick(Character& character, const Vector3& force) {
    Player& player = *Playing().game->GetActivePlayer();
    player.PrepareCharacterControl(&character, false, false);
    player.DisablePassMode(false);
    Playing().ball->ShowEffectRange(EffectRangeType::Shoot, character);
    Playing().arrowShot->SetForce(force);
    player.Shot(&character, false);
  }
  /// Somebody shoots, and the moves lie before him.
  void OpenChoice() {
    Character& shooter = FieldPlayer(GameTeam::Left, SpecialMoveType::Shoot);
    Place(shooter, 0, 10);
    Place(*Playing().ball, 0, 17);
    Kick(shooter, {0, 0, 30});
    const SpecialMoveMenu& menu = *Playing().specialMoveMenu;
    // Steps the world directly, because StepTo() would pick a move as soon as the menu opened. If
    // it never opens, the assertion leaves only this helper and the calling test goes on.
    for (int32_t tick = 0; tick < 600 && !menu.IsOpened(); ++tick) world.Step(1, tick % 2);
    ASSERT_TRUE(menu.IsOpened());
  }

  engine::World world;
  std::string errors;
};

}  // namespace

TEST_F(ContestsTest, SpecialShotsAreSettledByTheRouletteAndPlainOnesByTheirWay) {
  Game& game = *Playing().game;
  Character& shooter = FieldPlayer(GameTeam::Left, SpecialMoveType::Shoot);
  Place(shooter, 0, 10);
  Place(*Playing().ball, 0, 17);
  // The winner is fixed beforehand, so the goal does not hang on the roulette's luck.
  game.contests->SetSpecialMoveRouletteForcedWinTeam(GameTeam::Left);
  Kick(shooter, {0, 0, 30});
  const auto passed = StepTo({Game::PHASE_TURN_CHANGE});
  for (const int32_t phase :
       {Game::PHASE_SPECIAL_MOVE_SELECT, Game::PHASE_BALL_SHOOT, Game::PHASE_SPECIAL_MOVE_PLAY, Game::PHASE_BALL_CATCH})
    EXPECT_TRUE(Has(passed, phase)) << phase;
  EXPECT_EQ(Match().side(GameTeam::Left).points.score(), 1);
  // The side that conceded has the next turn, which is what lets the right side shoot in the
  // second half of this test.
  EXPECT_EQ(game.GetPlayingTeam(), GameTeam::Right);

  BeginPlay();
  Character& answerer = FieldPlayer(GameTeam::Right, SpecialMoveType::Shoot);
  // This moves all of the left side, keeper included, to x = -24. The way to their goal is open,
  // and the shot has to go in by its path alone.
  for (int32_t i = 0; i < Match().side(GameTeam::Left).characterNum; ++i) Place(At(GameTeam::Left, i), -24, 7.0f * i);
  Place(answerer, 0, -20);
  Place(*Playing().ball, 0, -27);
  // The right side attacks towards -z, so the ball lies 7 further down than the shooter, and the
  // force is four times that of the first shot.
  Kick(answerer, {0, 0, -120});
  EXPECT_TRUE(Has(StepTo({Game::PHASE_TURN_CHANGE}), Game::PHASE_GOAL));
  EXPECT_EQ(Match().side(GameTeam::Right).points.score(), 1);
  EXPECT_EQ(game.GetPlayingTeam(), GameTeam::Left);
}

TEST_F(ContestsTest, WhoeverShootsIsShownFromCloseByUntilTheMoveHasBeenSeen) {
  Character& shooter = FieldPlayer(GameTeam::Left, SpecialMoveType::Shoot);
  Place(shooter, 0, 10);
  Place(*Playing().ball, 0, 17);
  const SpecialMoveMenu& menu = *Playing().specialMoveMenu;
  Kick(shooter, {0, 0, 30});
  // By now StepTo() has chosen the move, and still the menu and the close view have to remain.
  // They go only when the ball moves.
  StepTo({Game::PHASE_BALL_SHOOT});
  EXPECT_TRUE(menu.IsOpened());
  EXPECT_EQ(shooter.GetFigure()->GetRenderLayer(), Define::RENDER_LAYER_CHARACTER_FOCUS);
  StepTo({Game::PHASE_BALL_MOVE});
  EXPECT_FALSE(menu.IsOpened());
  EXPECT_EQ(shooter.GetFigure()->GetRenderLayer(), Define::RENDER_LAYER_CHARACTER);
}

TEST_F(ContestsTest, TheOtherSidesKeeperIsShownFromCloseByAsWell) {
  OpenChoice();
  StepTo({Game::PHASE_BALL_CATCH});
  // Searches the list of things visible in the scene for the mark of the enemy's decision, so it
  // tests what is seen and not a flag.
  const auto isShown = [this] {
    return Sight::Look(world.scene()).ListThings().find("special_decided_enemy") != std::string::npos;
  };
  // The mark may appear a little after the phase begins, so up to 15 more steps are allowed. The
  // loop ends as soon as it is there.
  for (int32_t tick = 0; tick < 15 && !isShown(); ++tick) world.Step(1, 1);
  EXPECT_TRUE(isShown());
}

TEST_F(ContestsTest, WhoeverWinsTheBallFromADribblerHasItInHisTurn) {
  Character &dribbler = FieldPlayer(GameTeam::Left, SpecialMoveType::Dribble),
            &blocker = FieldPlayer(GameTeam::Right, SpecialMoveType::Block);
  // With only 1 GP left the dribbler has next to nothing to set against the block, so the blocker
  // wins without a forced roulette.
  dribbler.state().param.SetGP(1);
  Place(dribbler, 0, -20);
  Place(blocker, 0, 0);
  Place(*Playing().ball, 0, -16);
  // Kick() sets the force but not the kind of line, so this has to come before it. Otherwise the
  // run would be a shot.
  Playing().arrowShot->SetLineType(ArrowShot::LineType::Dribble);
  Kick(dribbler, {0, 0, 60});
  const auto passed = StepTo({Game::PHASE_TURN_CHANGE});
  EXPECT_TRUE(Has(passed, Game::PHASE_SPECIAL_MOVE_PLAY));
  EXPECT_EQ(Playing().game->GetPlayingTeam(), GameTeam::Right);
  BeginPlay();
  // Winning the ball has to outlast the turn change: he still holds it when his own side begins to
  // play.
  EXPECT_TRUE(blocker.IsBallKept());
}

TEST_F(ContestsTest, WhereADribbleMeetsABlockEachSidePaysForItsMove) {
  Character &dribbler = FieldPlayer(GameTeam::Left, SpecialMoveType::Dribble),
            &blocker = FieldPlayer(GameTeam::Right, SpecialMoveType::Block);
  // The players are set to wait, so none of them acts on its own while the meeting is put together
  // by hand.
  for (const engine::Ref<Player>& player : Playing().game->players) player->ChangeScene(PlayerScene::Wait, false);
  // These two numbers say who plays and whom he has met. Setting them replaces the run across the
  // pitch, and the request that follows reads the meeting from here.
  Match().turn.played = dribbler.no();
  Match().turn.tempHit = blocker.no();
  Playing().game->contests->AskForSpecialMove(dribbler.no(), PlayerScene::Dribble);
  EXPECT_TRUE(Has(StepTo({Game::PHASE_SPECIAL_MOVE_PLAY}), Game::PHASE_RIVALRY));
  for (const auto& [character, type] : {std::pair{&dribbler, SpecialMoveType::Dribble}, {&blocker, SpecialMoveType::Block}}) {
    const CharacterState& state = character->state();
    // A place in the list may have no move, so the pointer is checked before its type is read.
    const auto isUsed = [type](const UsableMove& move) { return move.info != nullptr && move.info->type == type; };
    // Both began with full TP, so exactly the cost of the one move must be missing. A second
    // charge, or one paid by the wrong side, would show.
    EXPECT_EQ(state.param.TP(), state.maxTP - std::ranges::find_if(state.moves, isUsed)->TPCost);
  }
}

TEST_F(ContestsTest, EqualPowersGoToWhoeverChoseFirst) {
  Character &dribbler = FieldPlayer(GameTeam::Left, SpecialMoveType::Dribble),
            &blocker = FieldPlayer(GameTeam::Right, SpecialMoveType::Block);
  GameContests& contests = *Playing().game->contests;
  for (const engine::Ref<Player>& player : Playing().game->players) player->ChangeScene(PlayerScene::Wait, false);
  Match().turn.played = dribbler.no();
  Match().turn.tempHit = blocker.no();
  contests.AskForSpecialMove(dribbler.no(), PlayerScene::Dribble);
  StepTo({Game::PHASE_RIVALRY});
  // The powers are worked out as the rivalry begins. Two more steps let that happen, so it does
  // not overwrite the values set next.
  world.Step(2, 0);
  // The function returns a reference, so this assignment changes the power held by the contest
  // itself and makes both sides equal.
  contests.GetSpecialMovePower(SpecialMoveType::Block) = contests.GetSpecialMovePower(SpecialMoveType::Dribble);
  for (int32_t tick = 0; tick < 40; ++tick) world.Step(1, tick % 2);
  // The left side's dribbler was the first to be asked, so the tie goes to his team.
  EXPECT_EQ(contests.GetLastSpecialMoveBattleWinTeam(), GameTeam::Left);
}

TEST_F(ContestsTest, WhoeverWinsABallThatNobodyDefendsShowsHisPower) {
  Character& blocker = FieldPlayer(GameTeam::Right, SpecialMoveType::Block);
  GameContests& contests = *Playing().game->contests;
  Match().turn.blocked = blocker.no();
  // With nobody entered as dribbler the block has no opponent. It must still succeed, and its
  // power must be worked out instead of staying empty.
  Match().turn.dribbled = NO_OBJECT;
  const auto& moves = blocker.GetCharacterEntity()->specialMoves();
  // Places for moves can be empty, and a move can lack its data, so both are checked before the
  // type is read.
  const auto block = std::ranges::find_if(
      moves, [](const auto& move) { return move != nullptr && move->info != nullptr && move->info->type == SpecialMoveType::Block; });
  EXPECT_EQ(contests.CalcSpecialMoveBattleResult(*block), SpecialMoveResult::Success);
  EXPECT_GT(contests.GetSpecialMovePower(SpecialMoveType::Block).CalcTotalPower(true, true), 1);
}

TEST_F(ContestsTest, AMatchThatEndsWhileSomebodyChoosesTakesTheChoiceAway) {
  OpenChoice();
  // The match is ended while the menu is still waiting, with no move chosen.
  Playing().game->TransitionToGameClear();
  StepTo({Game::PHASE_RESULT});
  for (int32_t tick = 0; tick < 60; ++tick) world.Step(1, tick % 2);
  EXPECT_FALSE(Playing().specialMoveMenu->IsOpened());
}

TEST_F(ContestsTest, AScriptEndsTheTurnOnceABlockedShotHasBeenSeen) {
  Character& shooter = FieldPlayer(GameTeam::Left, SpecialMoveType::Shoot);
  // Shooter, ball and blocker share x = 0 at z = -10, -3 and 12, so the shot runs straight into
  // the blocker.
  Place(shooter, 0, -10);
  Place(*Playing().ball, 0, -3);
  Place(FieldPlayer(GameTeam::Right, SpecialMoveType::Block), 0, 12);
  Kick(shooter, {0, 0, 30});
  // Two calls instead of one list of phases: the block must come first and its move only
  // afterwards.
  StepTo({Game::PHASE_BALL_BLOCK});
  StepTo({Game::PHASE_SPECIAL_MOVE_PLAY});
  const engine::Ref<ScriptPlayer> script = Playing().game->AddTask(MakeTask<ScriptPlayer>(-1));
  // The script player needs some steps before it plays. Its script is replaced only then, so that
  // its own start does not undo the replacement.
  for (int32_t tick = 0; tick < 20 && script->GetPhase() != ScriptPlayer::PHASE_PLAY; ++tick) world.Step(1, 0);
  std::vector<std::string> wrong;
  script->slot().script.Read(CompileScript("@GAME_TURN_CHANGE TRUE\n", wrong).script);
  // Makes sure that the move is still being shown when the command arrives, so the turn is ended
  // from within that phase.
  ASSERT_EQ(Playing().game->GetPhase(), Game::PHASE_SPECIAL_MOVE_PLAY);
  StepTo({Game::PHASE_TURN_CHANGE});
  BeginPlay();
  EXPECT_FALSE(Playing().specialMoveMenu->IsOpened());
}

TEST_F(ContestsTest, TheComputerChoosesThoughALessonHasStoppedTheClock) {
  Playing().autoModeEnabled = true;
  OpenChoice();
  const MoveChoice& choice = Playing().game->contests->choice;
  // Time is stopped after the menu has opened, so the computer cannot rely on the menu's clock
  // running out.
  Playing().specialMoveMenu->StopTime();
  // Stepped by hand, because StepTo() would choose in the computer's place and the test would
  // prove nothing.
  for (int32_t tick = 0; tick < 900 && !choice.IsDecided(); ++tick) world.Step(1, tick % 2);
  EXPECT_TRUE(choice.IsDecided());
}

TEST_F(ContestsTest, AManagerCheersOnWhoeverIsTired) {
  TeamParam& team = *Playing().game->GetTeamParam(GameTeam::Left);
  // The manager is set in two places, the team's record and the entity that goes with it, and both
  // carry the same number.
  team.teamEntity->managerID = 120010000;
  team.managerEntity = std::make_shared<ManagerEntity>(120010000, 0);
  Character &tired = At(GameTeam::Left, 2), &rival = At(GameTeam::Right, 2);
  // Both are equally tired, so the rival shows that the help reaches only the manager's own side.
  for (Character* character : {&tired, &rival}) character->state().param.SetGP(1);
  team.points().maxTTP = 40;
  ManagerEvent::OnHalfTimeManagerEffect();
  // He started with 1, so taking that away leaves what the manager gave, which may lie anywhere
  // from 20 to 30.
  const int32_t gained = tired.state().param.GP() - 1;
  EXPECT_TRUE(gained >= 20 && gained <= 30) << gained;
  EXPECT_GT(team.points().TTP(), 0);
  EXPECT_EQ(rival.state().param.GP(), 1);
  // One number, over the one face.
  EXPECT_EQ(Work().effect->GetEffectObjects<GPRecoverBalloonEffect>().size(), 1u);
  EXPECT_FALSE(Work().effect->IsPlaying<TPRecoverBalloonEffect>());
}

TEST_F(ContestsTest, WhatAGoalInterruptsIsToldOnceTheCardsAreBack) {
  Character& shooter = At(GameTeam::Left, 2);
  // The item is taken shortly before the goal, so its message is still to come when the goal's
  // clip begins.
  Hud().OnItemTaken(*Data::GetGimmickInfo(240010101), shooter.GetPosition(), shooter, 1);
  world.Step(5, 0);
  // A goal is staged without a shot: who shot, where the ball is and how fast it went in are
  // entered first, because the phase set below works from them.
  Match().turn.shooted = Match().turn.played = shooter.no();
  Playing().ball->SetPosition(0, Playing().ball->GetPosition().y, 36);
  Playing().game->ballPlay->speedWhenBallEntersGoal = 40;
  Playing().game->SetPhase(Game::PHASE_GOAL);
  int32_t clipTicks = 0;
  // The loop ends in the very tick in which the balloon appears, so the cards are checked at that
  // moment and not some time later.
  for (int32_t tick = 0; tick < 3000 && !Work().effect->IsPlaying<GPRecoverBalloonEffect>(); ++tick) {
    world.Step(1, tick % 2);
    // The flag counts as 0 or 1, so the sum tells for how many steps a clip was playing. Without
    // one, nothing would have been interrupted.
    clipTicks += Playing().game->view->clipPlaying;
  }
  EXPECT_TRUE(Work().effect->IsPlaying<GPRecoverBalloonEffect>());
  EXPECT_GT(clipTicks, 0);
  EXPECT_TRUE(Playing().gameFooter->AreCardsThere());
}

TEST_F(ContestsTest, TheLuckOfTheBreakIsTheSameOnBothDevices) {
  // The two sides get different managers, so that handling them in another order would hand the
  // random numbers out differently and change the result.
  for (const auto& [side, managerID] : {std::pair{GameTeam::Left, 120010000}, {GameTeam::Right, 120020000}}) {
    TeamParam& team = *Playing().game->GetTeamParam(side);
    team.teamEntity->managerID = managerID;
    team.managerEntity = std::make_shared<ManagerEntity>(managerID, 0);
    team.points().maxTTP = 100;
  }
  // Plays the half-time help as seen from one device. Seed and points are reset each time, so the
  // side called mine is all that differs between two calls. The list holds both points of each
  // side in the fixed order of the match, not with one's own side first.
  const auto cheer = [](GameTeam mine) {
    Playing().myTeam = mine;
    Match().random.SetSeed(5);
    for (SideState& side : Match().sides) side.points.SetTTP(0), side.points.SetOhajikiPoint(0);
    ManagerEvent::OnHalfTimeManagerEffect();
    std::vector<int32_t> points;
    for (const SideState& side : Match().sides) points.insert(points.end(), {side.points.TTP(), side.points.ohajikiPoint()});
    return points;
  };
  const auto right = cheer(GameTeam::Right);
  EXPECT_EQ(cheer(GameTeam::Left), right);
}

TEST_F(ContestsTest, APlayHasItsWholeTimeThoughTheLastHalfCutTheSidesLastOne) {
  MatchState& match = Match();
  // Who plays second kicks off after the break.
  match.turn.playTurn = GamePlayTurn::Second;
  // Sets the game clock so that two seconds of the half remain, 2'000'000 microseconds. The play
  // that begins next cannot be given more than that.
  match.clock.gameTimeMicroseconds = Clocks::TimeLimit(match.clock, true) - 2'000'000;
  Playing().game->ToTurnChange();
  BeginPlay();
  // A reference, so the two checks read the same clock, first shortened and then after the break.
  const PlayClock& clock = match.side(GameTeam::Right).playClock;
  EXPECT_LE(Clocks::TimeLimit(clock), 2'000'000);
  StepTo({Game::PHASE_HALF_TIME});
  // Nobody has to leave the table of the break.
  Playing().autoModeEnabled = true;
  BeginPlay();
  EXPECT_EQ(match.turn.half, GameHalf::Second);
  EXPECT_EQ(Playing().game->GetPlayingTeam(), GameTeam::Right);
  // PlayTime is in seconds and the clock in microseconds. The factor is a 64-bit number, so the
  // product is not formed in 32 bits.
  EXPECT_EQ(Clocks::TimeLimit(clock), (*match.defines)[Define::ParamType::PlayTime] * int64_t{1'000'000});
}

TEST_F(ContestsTest, WhoeverIsAfraidIsWeakerInEveryContest) {
  constexpr int32_t FEAR = 5;
  Character& character = At(GameTeam::Right, 2);
  // Copied before the fear begins. No step is taken in this test, so the power has to change the
  // moment the condition is set or reset.
  const float power = character.state().contest.stepPowers[SpecialMoveType::Block];
  character.GetStatusCondition().SetStatusCondition(FEAR);
  EXPECT_LT(character.state().contest.stepPowers[SpecialMoveType::Block], power);
  character.GetStatusCondition().Reset();
  // Compared exactly: lifting the fear must bring back the very same number, with no remainder
  // from rounding.
  EXPECT_EQ(character.state().contest.stepPowers[SpecialMoveType::Block], power);
}

TEST_F(ContestsTest, NobodyIsAPartnerOfHimself) {
  Character& keeper = *Playing().game->GetGoalKeeper(GameTeam::Left);
  const CharacterEntity::SpecialMove& move = *keeper.GetCharacterEntity()->specialMoves()[0];
  SpecialMoveClipInfo* clip = move.info->GetSpecialMoveClipInfo(keeper.GetCharacterInfo()->mainSeries);
  ASSERT_NE(clip, nullptr);
  ClipActorInfo role{.type = Define::ActorType::Main, .conditionType = Define::ActorConditionType::KeeperPlayer};
  // Both roles ask for the keeper, who is the user of the move himself. He may not fill either, so
  // two different teammates have to step in.
  clip->clipActorInfoList = {&role, &role};
  const auto cast = SpecialMove::GetCharacterListThatMatchedCondition(&keeper, move, {&keeper}, Define::ActorType::Main);
  ASSERT_EQ(cast.size(), 2u);
  EXPECT_TRUE(cast[0] != &keeper && cast[1] != &keeper && cast[0] != cast[1]);
  // Nor does anybody join who has no strength left for it.
  for (int32_t i = 0; i < Match().side(GameTeam::Left).characterNum; ++i) At(GameTeam::Left, i).state().param.SetGP(0);
  // Both entries point to this one role, so the demand for 10 GP holds for each of them. With
  // everybody at 0 the cast stays empty.
  role.GP = 10;
  EXPECT_TRUE(SpecialMove::GetCharacterListThatMatchedCondition(&keeper, move, {&keeper}, Define::ActorType::Main).empty());
}

TEST_F(ContestsTest, WhatAMatchLendsToThePlayersCharactersEndsWithItHoweverItEnds) {
  Game& game = *Playing().game;
  TeamParam& team = *game.GetTeamParam(WorkArea::GetMyTeam());
  // A shared pointer, so the member can still be looked at however much of the match is cleared
  // away.
  const std::shared_ptr<CharacterEntity> member = team.characterEntities[0];
  team.EnableRankingTicketCorrection();
  // Chosen while the match is running, so the -1 found at the end can only come from the match's
  // own ending.
  Choices().selectedEventID = 500010100;
  game.SetPhase(Game::PHASE_END_CONNECT);
  world.Step(3, 1);
  EXPECT_FALSE(member->status().rankingTicketCorrectionEnabled);
  EXPECT_EQ(Choices().selectedEventID, -1) << "and so does what its event adds";
}

TEST_F(ContestsTest, TheMatchTellsWhoLeadsWhatWasUsedAndWhichGoalIsInTheWay) {
  Game& game = *Playing().game;
  // The left side leads 2 to 1, so its characters are winners and the others losers. A null is no
  // winner either.
  Match().side(GameTeam::Left).points.SetScore(2);
  Match().side(GameTeam::Right).points.SetScore(1);
  const CharacterEntity *mine = At(GameTeam::Left, 1).GetCharacterEntity().get(),
                        *theirs = At(GameTeam::Right, 1).GetCharacterEntity().get();
  EXPECT_TRUE(game.IsWinTeamCharacter(mine) && game.IsLoseTeamCharacter(theirs));
  EXPECT_FALSE(game.IsLoseTeamCharacter(mine) || game.IsWinTeamCharacter(theirs) || game.IsWinTeamCharacter(nullptr));

  Work().gameSaveData->gameInfo.numUsedItems[Define::GameItem::RecoveryTP] = 3;
  EXPECT_EQ(Game::GetUsedItemCount(Define::GameItem::RecoveryTP), 3);
  // Num lies one past the last item and -5 below the first. Both give -1, which keeps an unknown
  // item apart from one used 0 times.
  EXPECT_EQ(Game::GetUsedItemCount(Define::GameItem::Num), -1);
  EXPECT_EQ(Game::GetUsedItemCount(-5), -1);

  // From behind a goal, that one is in the way; from above the pitch, none.
  Camera& camera = *Playing().gameCamera->GetFocusCamera()->GetCamera();
  // Ten beyond the goal line, since the pitch is centred on 0 and reaches half its height to each
  // side.
  const float behind = Match().pitch.rect.height / 2 + 10;
  camera.SetPosition({0, 10, behind});
  // With the camera there, 20 and -20 give opposite directions, and a value one further out than
  // the camera gives none.
  EXPECT_EQ(GameView::GetDirectionOfEnabledGoalDitherMask(20), Define::Direction::TopToBottom);
  EXPECT_EQ(GameView::GetDirectionOfEnabledGoalDitherMask(-20), Define::Direction::BottomToTop);
  EXPECT_EQ(GameView::GetDirectionOfEnabledGoalDitherMask(behind + 1), Define::Direction::None);
  // At z = 5 the camera is above the pitch with both goals away from it, so no goal needs to be
  // masked.
  camera.SetPosition({0, 10, 5});
  EXPECT_EQ(GameView::GetDirectionOfEnabledGoalDitherMask(1), Define::Direction::None);
}
