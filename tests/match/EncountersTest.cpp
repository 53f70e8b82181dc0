/*
 * Checks who meets the ball and what comes of it, on a small pitch built by hand. The fixture
 * lines six characters up along x = 0; each pitch test then moves some with Place(), sets flags
 * straight on the shared match state and asks a search for its pick. Later steps build on the
 * places and flags left by earlier ones, so the order within a test matters. The verdict tests at
 * the end need no pitch and compare plain numbers.
 */
#include <gtest/gtest.h>

#include "match/Pitches.h"

#include "masterdata/SpecialMoves.h"
#include "match/core/Dribbles.h"
#include "match/core/Encounters.h"
#include "match/core/Hits.h"
#include "match/core/Verdicts.h"

#include <array>

namespace Orvane {

using Define::BlowOffLevel;
using Define::ParamType;
using Define::SpecialMoveType;
using engine::Vector3;

/// The left side attacks towards +z. Each side has a keeper and two field players, who can shoot, dribble and block.
class EncountersTest : public testing::Test, protected TestPitch {
 protected:
  static constexpr CharacterNo PASSER = 1, MATE = 2, ENEMY_KEEPER = 5, NEAR = 6, FAR = 7;

  // Along z stand the left keeper at -38, PASSER at 0, MATE at 12, NEAR at 20, FAR at 26 and the
  // enemy keeper at 38, so distances can be read off by subtraction. AddCharacter() hands out the
  // numbers, so the loop order has to agree with the constants above.
  EncountersTest() {
    for (const auto& [no, z] : {std::pair{0, -38}, {1, 0}, {2, 12}, {5, 38}, {6, 20}, {7, 26}}) {
      const CharacterNo added = AddCharacter(no < 5 ? GameTeam::Left : GameTeam::Right, {0, 0, static_cast<float>(z)});
      CharacterState& character = state->character(added);
      EXPECT_EQ(added, no);
      if (no == 0 || no == ENEMY_KEEPER) character.fieldPosition = Define::FieldPosition::GK;
      character.param.SetGP(100);
      character.param.SetTP(100);
      character.param.SetSpecialMoveRangeShoot(500);
      character.param.SetSpecialMoveRangeDribble(300);
      character.param.SetSpecialMoveRangeBlock(500);
      character.param.SetSpecialMoveRangeKeeper(800);
      for (const SpecialMoveType type : {SpecialMoveType::Shoot, SpecialMoveType::Dribble, SpecialMoveType::Block}) {
        // All characters point at these same three infos, so a change to one entry reaches
        // everybody. The type's value is the index and has to stay below 3.
        SpecialMoveInfo& info = infos[static_cast<size_t>(+type)];
        info.type = type;
        character.moves[static_cast<size_t>(character.moveNum++)] = {.ID = 1, .info = &info};
      }
    }
    AddBall({});
    state->pitch.goalPositions = {Vector3(0, 0, 41), Vector3(0, 0, -41)};
    state->turn.playCount = 2;
    state->turn.activeTeam = GameTeam::Left;
    state->turn.played = state->turn.shooted = PASSER;
    defines.Set(ParamType::PassCatchRange, 200);
  }
  // Moves the object and its body together; moving just one would leave the two disagreeing.
  void Place(ObjectNo no, float x, float z) { state->object(no).position = state->BodyOf(no)->position = {x, 0, z}; }
  // The search leaves its answer in the turn, where only the first actableNum entries count.
  std::vector<CharacterNo> Actables() {
    Encounters::SearchCharacterNearestBallCanUseSpecialMove(*state);
    return {state->turn.actables.begin(), state->turn.actables.begin() + state->turn.actableNum};
  }
  CharacterNo Blocker() { return Encounters::SearchCharacterUsableShootBlock(*state, SpecialMoveType::Shoot); }

  std::array<SpecialMoveInfo, 3> infos;
};

// Seen from the ball at z = 0 the four are 12, 20, 26 and 38 away, and are listed in that order.
// With the ball at 15, MATE is 3 away and NEAR 5, so Blocker() names nobody until MATE has played.
TEST_F(EncountersTest, OnlyTheClosestOnTheWayMeetsASpecialShot) {
  state->character(PASSER).playEnded = true;
  EXPECT_EQ(Actables(), (std::vector<CharacterNo>{MATE, NEAR, FAR, ENEMY_KEEPER}));
  Place(BALL_NO, 0, 15);
  EXPECT_EQ(Actables().front(), MATE);
  EXPECT_EQ(Blocker(), NO_OBJECT) << "in reach, but somebody is closer";
  EXPECT_EQ(Encounters::SearchShootBlocker(*state, SpecialMoveType::Shoot), NEAR);
  EXPECT_EQ(Encounters::SearchCharacterUsableShootChain(*state), MATE);

  state->character(MATE).playEnded = true;
  EXPECT_EQ(Actables().front(), NEAR);
  EXPECT_EQ(Blocker(), NEAR);
  state->turn.shooted = NO_OBJECT;
  EXPECT_EQ(Blocker(), NO_OBJECT);
  state->turn.shooted = PASSER;

  // Still 5 further up the pitch than the ball, but now 20 to the side of its way to the goal at z
  // = 41.
  Place(NEAR, 20, 20);
  EXPECT_EQ(Actables().front(), FAR) << "too far from the way";
  state->character(FAR).blowOff = true;
  EXPECT_EQ(Actables().front(), ENEMY_KEEPER);
  Place(ENEMY_KEEPER, 0, 22);
  EXPECT_EQ(Encounters::SearchCharacterUsableBallCatch(*state), NO_OBJECT) << "the ball is outside of both areas";
  Place(BALL_NO, 0, 26);
  // Called to refill the turn's list, which still dates from before the keeper and the ball were
  // moved.
  Actables();
  EXPECT_EQ(Encounters::SearchCharacterUsableBallCatch(*state), ENEMY_KEEPER);
}

// With the three opponents done the list is empty, although MATE has not played: the chain has to
// be added on top. Of the two entries added, only the first is checked by number.
TEST_F(EncountersTest, BehindABeatenKeeperTheLastMateOnTheWayShootsOn) {
  state->character(ENEMY_KEEPER).playEnded = true;
  state->character(NEAR).playEnded = state->character(FAR).playEnded = true;
  EXPECT_TRUE(Actables().empty());
  Encounters::AddShootChainActableCharacter(*state, true);
  EXPECT_EQ(state->turn.actableNum, 0) << "the keeper has tried a special move";
  Encounters::AddShootChainActableCharacter(*state, false);
  EXPECT_EQ(state->turn.actableNum, 2);
  EXPECT_EQ(state->turn.actables[0], MATE);
  Encounters::AddShootChainActableCharacter(*state, false);
  EXPECT_EQ(state->turn.actableNum, 2) << "nobody twice";
}

// Both defenders are 3 from the ball, 20 and 26 against 23, and the lower number goes first.
// Setting blowOff takes one out, so repeated calls work through them.
TEST_F(EncountersTest, AShotKnocksOverOneAfterAnother) {
  Place(BALL_NO, 0, 23);
  EXPECT_EQ(Encounters::GetFeildPlayerBlowOffByBall(*state, 4), NEAR);
  state->character(NEAR).blowOff = true;
  EXPECT_EQ(Encounters::GetFeildPlayerBlowOffByBall(*state, 4), FAR);
  state->character(FAR).blowOff = true;
  Place(ENEMY_KEEPER, 0, 23);
  EXPECT_EQ(Encounters::GetFeildPlayerBlowOffByBall(*state, 4), NO_OBJECT) << "keepers fall in the penalty area alone";
  // Measured from PASSER at z = 0 the keeper is 23 away. MATE is closer at 12, but is on PASSER's
  // own side.
  EXPECT_EQ(Encounters::GetFeildPlayerBlowOffByCharacter(*state, 30, PASSER), ENEMY_KEEPER);
}

TEST_F(EncountersTest, DefendersDrawForAPassInTheirOrder) {
  SideState& side = state->side(GameTeam::Left);
  side.passModeEnabled = true;
  side.passReceivedCharacter = MATE;
  Place(BALL_NO, 0, 23);
  // Counts the random draws of one search: a copy of the generator, taken beforehand, is stepped
  // until its seed equals the real one. This works only while the search goes on with the same
  // generator and a draw moves the seed alike whatever its bounds; otherwise the loop would run
  // on.
  const auto drawn = [&] {
    XorShift random = state->random;
    int32_t count = 0;
    const CharacterNo cutter = Encounters::SearchCharacterUsablePassCut(*state);
    for (; random.GetSeed() != state->random.GetSeed(); ++count) random.NextInt(99, 0);
    return std::pair{cutter, count};
  };
  defines.Set(ParamType::PassCutRate, 100);
  EXPECT_EQ(drawn(), std::pair(NEAR, 1));
  state->turn.playCount = 1;
  EXPECT_EQ(drawn(), std::pair(CharacterNo{NO_OBJECT}, 0)) << "the first play after a kick-off is safe";
  state->turn.playCount = 2;
  defines.Set(ParamType::PassCutRate, 0);
  EXPECT_EQ(drawn(), std::pair(CharacterNo{NO_OBJECT}, 2));
  // A failed draw uses a defender up, so neither could try again.
  EXPECT_TRUE(state->character(NEAR).playEnded && state->character(FAR).playEnded);

  state->ball.passed = true;
  EXPECT_EQ(Encounters::SearchCharacterSucceeded(*state, false), NO_OBJECT);
  // Brings MATE from 11 away, 12 against 23, to 2 away from the ball.
  Place(MATE, 2, 23);
  EXPECT_EQ(Encounters::SearchCharacterSucceeded(*state, false), MATE);
  state->ball.hitPenguin = true;
  EXPECT_EQ(Encounters::SearchCharacterSucceeded(*state, false), NO_OBJECT);
}

// At x = 3 and x = -3 the two are equally far from the ball, and the lower number wins; at -2 FAR
// is closer. PASSER is then put on the ball's spot, so the search around a character sees the same
// distances.
TEST_F(EncountersTest, TheClosestBlockerStandsAgainstADribbler) {
  Place(BALL_NO, 0, 17);
  Place(NEAR, 3, 17);
  Place(FAR, -3, 17);
  EXPECT_EQ(Encounters::SearchCharacterRivalryBlockInBallRange(*state, PASSER), NEAR) << "the earlier of two";
  Place(FAR, -2, 17);
  EXPECT_EQ(Encounters::SearchCharacterRivalryBlockInBallRange(*state, PASSER), FAR);
  Place(PASSER, 0, 17);
  EXPECT_EQ(Encounters::SearchCharacterRivalryBlock(*state, PASSER), FAR);
  EXPECT_TRUE(Encounters::CanBlock(*state, GameTeam::Left, PASSER));

  state->character(PASSER).dribbling = true;
  // The answer is NEAR at 3 and not FAR at 2, so do not expect the closest one here.
  EXPECT_EQ(Encounters::SearchHitCharacterByDribbleShot(*state), NEAR);
  state->ball.positionTurnStart = {0, 0, 17};
  EXPECT_EQ(Encounters::SearchCharacterUsableDribbleOrBlockByDribbleShot(*state), NEAR);
  state->character(PASSER).dribbling = false;
  EXPECT_EQ(Encounters::SearchHitCharacterByDribbleShot(*state), NO_OBJECT);
}

// The contact is made up by hand and is the same both times. Only the runner's velocity differs,
// first sideways and then towards the goal at z = 41, so it is the heading that turns the dribble
// into a shot.
TEST_F(EncountersTest, ADribbleThatRunsAtTheGoalEndsInAShot) {
  const BodyNo sensor = Add(CollisionShapeKind::Box, {0, 0, 27}), runner = state->object(PASSER).body;
  Pitch::Add(state->pitch.penaltySensors, sensor);
  Place(PASSER, 0, 26);
  state->character(PASSER).dribbleShootRate = 2;
  Dribbles::Start(*state, PASSER, DribbleType::Normal, 20);
  RigidBody &body = *state->BodyOf(PASSER), &ball = *state->BodyOf(BALL_NO);
  body.velocity = {20, 0, 0};
  Hits::LookAhead(*state, {.opponent = sensor, .myself = runner});
  EXPECT_TRUE(state->character(PASSER).dribbling) << "past the goal";
  body.velocity = {0, 0, 20};
  Hits::LookAhead(*state, {.opponent = sensor, .myself = runner});
  EXPECT_FALSE(state->character(PASSER).dribbling || state->character(PASSER).holdsBall);
  EXPECT_EQ(body.velocity, Vector3());
  EXPECT_GT(ball.velocity.z, 20);
}

// PASSER is 24 from the ball and holds it through its own ballKept flag, while NEAR, at (22, 3),
// is about 3.6 away and holds it by being close. Each way is enough for a side.
TEST_F(EncountersTest, BothSidesMayHoldTheBallAndNobodyAFreeOne) {
  Place(BALL_NO, 24, 0);
  Encounters::UpdateFreeBallStatus(*state);
  EXPECT_TRUE(state->turn.freeBall);
  state->character(PASSER).ballKept = true;
  Place(NEAR, 22, 3);
  Encounters::UpdateFreeBallStatus(*state);
  EXPECT_FALSE(state->turn.freeBall);
  EXPECT_TRUE(state->side(GameTeam::Left).ballKept && state->side(GameTeam::Right).ballKept);
  EXPECT_TRUE(state->character(PASSER).ballPossession && state->character(NEAR).ballPossession);

  state->character(PASSER).ballKept = false;
  // The rest takes NEAR out, which leaves keeper 0, 2 away, as the one beside the ball.
  state->character(NEAR).restCount = 1;
  Place(0, 24, 2);
  Encounters::UpdateFreeBallStatus(*state);
  EXPECT_TRUE(state->turn.freeBall) << "a keeper holds it once it is selected";
  state->side(GameTeam::Left).selectedCharacter = 0;
  Encounters::UpdateFreeBallStatus(*state);
  EXPECT_TRUE(state->side(GameTeam::Left).ballKept);

  state->character(PASSER).restCount = state->character(MATE).restCount = 1;
  EXPECT_FALSE(Encounters::IsUnableActionTeam(*state, GameTeam::Left, false));
  EXPECT_TRUE(Encounters::IsUnableActionTeam(*state, GameTeam::Left, true)) << "the keeper may not open the play";
}

// The keeper is 8 from the ball at first and about 14.4 once the ball is at x = 12. An open goal
// or a resting keeper leaves the goal unguarded even at 8.
TEST_F(EncountersTest, AKeeperThatWasNotOutplayedClosesTheGoalWhereItReaches) {
  Place(BALL_NO, 0, 30);
  state->turn.ballInGoalEnabled = true;
  EXPECT_FALSE(Encounters::IsGoalGuarded(*state));
  state->turn.ballInGoalEnabled = false;
  EXPECT_TRUE(Encounters::IsGoalGuarded(*state));
  Place(BALL_NO, 12, 30);
  EXPECT_FALSE(Encounters::IsGoalGuarded(*state));
  Place(BALL_NO, 0, 30);
  state->character(ENEMY_KEEPER).restCount = 1;
  EXPECT_FALSE(Encounters::IsGoalGuarded(*state));
}

// Both weakened powers fit 1000 * (1 - block / 400): a block of 129 leaves 1000 * 0.6775 and one
// of 50 leaves 1000 * 0.875.
TEST(VerdictsTest, ABlockStopsAShotWeakensItOrIsTooWeak) {
  const auto judge = [](int32_t block) { return Verdicts::JudgeShootBlock(100, block, 1000); };
  EXPECT_EQ(judge(130).result, SpecialMoveResult::Success);
  EXPECT_EQ(judge(129).result, SpecialMoveResult::PowerDown);
  EXPECT_FLOAT_EQ(judge(129).shootPower, 677.5f);
  EXPECT_FLOAT_EQ(judge(50).shootPower, 875);
  EXPECT_EQ(judge(49).result, SpecialMoveResult::Failed);
}

// Level and effect size have limits of their own: from 5 to 9 only the size changes, from 9 to 10
// and from 39 to 40 only the level.
TEST(VerdictsTest, DamageSaysHowFarSomebodyFlies) {
  struct Case {
    int32_t damage;
    BlowOffLevel level;
    CollisionEffectSize size;
  };
  for (const Case& c : {Case{0, BlowOffLevel::None, CollisionEffectSize::Small}, {5, BlowOffLevel::Level1, CollisionEffectSize::Small},
                        {9, BlowOffLevel::Level1, CollisionEffectSize::Medium}, {10, BlowOffLevel::Level2, CollisionEffectSize::Medium},
                        {20, BlowOffLevel::Level3, CollisionEffectSize::Large}, {39, BlowOffLevel::Level4, CollisionEffectSize::OverLarge},
                        {40, BlowOffLevel::Level5, CollisionEffectSize::OverLarge}}) {
    EXPECT_EQ(Verdicts::GetBlowOffLevel(c.damage), c.level) << c.damage;
    EXPECT_EQ(Verdicts::GetCollisionEffectSize(c.damage), c.size) << c.damage;
  }
  EXPECT_EQ(Verdicts::GetBlowOffForce(BlowOffLevel::Level1), 30);
  EXPECT_EQ(Verdicts::GetBlowOffForce(BlowOffLevel::Level5), 110);
}

}  // namespace Orvane
