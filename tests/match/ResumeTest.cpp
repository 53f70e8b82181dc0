/*
 * Checks that a match cut off and resumed from its snapshot goes on like the uninterrupted one.
 * CutMatch runs a match in a world of its own, but the game and its save are reached through the
 * global Playing() and Work(), so one match must be gone before the next begins. The tests play on
 * after the cut, note the Stand at the plays that follow, and compare it with the resumed match.
 */
#include "engine/World.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "match/Stand.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/Playing.h"
#include "player/GameSaveData.h"
#include "player/strength/TeamParam.h"
#include "scenes/Scenes.h"

#include <gtest/gtest.h>

#include <vector>

using namespace Orvane;

namespace {

/// A match between two computers, from its kick-off or from where another one was cut.
class CutMatch {
 public:
  explicit CutMatch(const GameSnapshot* cut = nullptr) {
    FindTrialScene("match")->build(world.scene());
    for (int32_t frame = 0; frame < 600 && !Playing().game; ++frame) {
      // Written anew each frame until the game exists, so that it starts from the cut and not from
      // a fresh save. The cast replaces just the snapshot part of the save data.
      if (cut != nullptr && Work().gameSaveData) {
        static_cast<GameSnapshot&>(*Work().gameSaveData) = *cut;
        Playing().gameRestarted = true;
      }
      world.Step(1, 1);
    }
  }

  // Seeding by phase and time makes both matches draw alike at the same point, whatever was drawn
  // before: phase 12 at time 34 gives 12034.
  void Step() {
    // What no replay needs is drawn anew in a resumed match, and the computers' whims are of that kind.
    if (Playing().game) Random::SetSeed(1000 * Playing().game->GetPhase() + Playing().game->GetPhaseTime());
    world.Step(1, 1);
  }

  // Already being in the phase does not count: it is left first, so repeated calls reach one play
  // after another. A failed assertion returns from here alone, and the caller goes on.
  void StepInto(int32_t phase) {
    const auto isIn = [](int32_t wanted) { return Playing().game && Playing().game->GetPhase() == wanted; };
    while (isIn(phase)) Step();
    for (int32_t tick = 0; tick < 6000 && !isIn(phase); ++tick) Step();
    ASSERT_TRUE(isIn(phase));
  }

  Stand NextPlay() {
    StepInto(Game::PHASE_PLAY);
    return Stand::Now();
  }

  /// At the next save point.
  GameSnapshot Cut() {
    GameSaveData& save = *Work().gameSaveData;
    save.gameInfo.gameID = 7;
    // Stops as soon as the latest save is from the change of turns; the limit of nine ends the
    // loop even if none comes.
    for (int32_t play = 0; play < 9 && save.gameInfo.savePhase != Game::PHASE_TURN_CHANGE_CLOSE; ++play)
      StepInto(Game::PHASE_TELOP_BEFORE_PLAY);
    EXPECT_EQ(save.gameInfo.savePhase, Game::PHASE_TURN_CHANGE_CLOSE);
    return save;
  }

  /// Another formation, two who have changed places, and a substitute, who leads the team.
  void ChangeTeam() {
    const TeamEntity& team = *Playing().game->GetTeamParam(GameTeam::Left)->teamEntity;
    std::array<int32_t, 6> before;
    for (int32_t i = 0; i < 6; ++i) before[static_cast<size_t>(i)] = team.memberIDs[i];
    Playing().oldMyCharacterIDs = before;
    // Places 1 and 2 change over, and so do 3 and 5: the sixth member comes in for the fourth and
    // is made captain below.
    Playing().changedMyCharacterIDs = {before[0], before[2], before[1], before[5], before[4], before[3]};
    Playing().changedFormationID = team.formationID == 200012000 ? 200004000 : 200012000;
    Playing().changedCaptainID = before[5];
  }

  engine::World world;
};

void ExpectToGoOnAlike(bool changed) {
  GameSnapshot cut;
  std::vector<Stand> turns;
  {
    CutMatch match;
    if (changed) {
      match.StepInto(Game::PHASE_VS);
      match.ChangeTeam();
    }
    // Three plays pass before the cut, so there is a history to restore; the four after it are the
    // measure.
    for (int32_t i = 0; i < 3; ++i) match.NextPlay();
    cut = match.Cut();
    for (int32_t i = 0; i < 4; ++i) turns.push_back(match.NextPlay());
    Work().gameSaveData->Delete();
  }
  CutMatch match(&cut);
  for (const Stand& turn : turns) {
    const Stand resumed = match.NextPlay();
    EXPECT_EQ(resumed.playing, turn.playing);
    EXPECT_EQ(resumed.playCount, turn.playCount);
    EXPECT_EQ(resumed.turnChangeCount, turn.turnChangeCount);
    EXPECT_EQ(resumed.numbers, turn.numbers);
    EXPECT_EQ(resumed.seeds, turn.seeds);
    for (size_t i = 0; i < turn.places.size(); ++i) EXPECT_EQ(resumed.places[i], turn.places[i]) << i;
    // Which kinds of items have already come is forgotten, so later ones may be others.
    if (&turn == &turns.front()) {
      EXPECT_EQ(resumed.gimmicks, turn.gimmicks);
    }
    // After one difference the later turns would differ as well and say nothing new.
    if (testing::Test::HasFailure()) break;
  }
  Work().gameSaveData->Delete();
}

}  // namespace

TEST(ResumeTest, AnInterruptedMatchGoesOnAsItWouldHave) { ExpectToGoOnAlike(false); }
TEST(ResumeTest, SoDoesOneWithAnotherLineUp) { ExpectToGoOnAlike(true); }

TEST(ResumeTest, ThoseWhoTouchStayWhereTheyWere) {
  GameSnapshot cut;
  {
    CutMatch match;
    match.NextPlay();
    cut = match.Cut();
    Work().gameSaveData->Delete();
  }
  // A body is some units wide.
  auto& side = cut.characterInfos[0];
  // One unit apart the two overlap; resuming must not push them away from each other.
  side[1].position = side[0].position + engine::Vector3(1, 0, 0);
  CutMatch match(&cut);
  const Stand resumed = match.NextPlay();
  EXPECT_EQ(resumed.places[0], side[0].position);
  EXPECT_EQ(resumed.places[1], side[1].position);
  Work().gameSaveData->Delete();
}

TEST(ResumeTest, AnExchangeOfSpecialMovesEndsAsItWouldHave) {
  GameSnapshot cut;
  std::vector<Stand> plays;
  {
    CutMatch match;
    match.NextPlay();
    Work().gameSaveData->gameInfo.gameID = 7;
    for (int32_t tick = 0; tick < 20'000 && !Game::IsSpecialMoveRestorePhase(Playing().game->GetPhase()); ++tick) match.Step();
    // Read before the step, because the save is expected to carry this phase one tick later.
    const int32_t phase = Playing().game->GetPhase();
    match.Step();
    cut = *Work().gameSaveData;
    ASSERT_EQ(cut.gameInfo.savePhase, phase);
    for (int32_t i = 0; i < 2; ++i) plays.push_back(match.NextPlay());
    Work().gameSaveData->Delete();
  }
  CutMatch match(&cut);
  match.StepInto(cut.gameInfo.savePhase);
  EXPECT_EQ(Playing().game->contests->shootType, GameShootType::SpecialMove);  // counts as one if it scores
  for (const Stand& play : plays) {
    const Stand resumed = match.NextPlay();
    EXPECT_EQ(resumed.playing, play.playing);
    EXPECT_EQ(resumed.numbers, play.numbers);
    EXPECT_EQ(resumed.seeds, play.seeds);
  }
  Work().gameSaveData->Delete();
}
