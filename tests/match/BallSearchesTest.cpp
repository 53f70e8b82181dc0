/*
 * Places a few characters around a ball at the origin and asks the rules who may shoot, dribble,
 * block, receive or cut a pass. The constructor gives everybody the same four moves, points and
 * ranges, so that in a test only the places and the values it changes decide the answer. The
 * searches read the state and the defines and run no frames, which is why bodies are simply put
 * where they are needed. Whoever a test does not place stays at z 30, and that matters where a way
 * to the goal is judged.
 */
#include <gtest/gtest.h>

#include "match/Pitches.h"

#include "masterdata/SpecialMoves.h"
#include "match/core/ArrowForces.h"
#include "match/core/BallSearches.h"
#include "match/core/MovePower.h"

namespace Orvane {

using Define::ParamType;
using Define::SpecialMoveType;

/// A shooter with a mate on the left, two defenders and a keeper on the right. All can do everything.
class BallSearchesTest : public testing::Test, protected TestPitch {
 protected:
  // The numbers must fit the order in which the constructor adds the characters: the left team
  // counts from 0, the right one from 5.
  static constexpr CharacterNo SHOOTER = 0, MATE = 1, DEFENDER = 5, SECOND = 6, KEEPER = 7;

  BallSearchesTest() {
    for (int32_t type = 0; type < 4; ++type) {
      infos[static_cast<size_t>(type)].ID = 1 + type;
      infos[static_cast<size_t>(type)].type = static_cast<SpecialMoveType>(type);
    }
    for (const GameTeam team : {GameTeam::Left, GameTeam::Left, GameTeam::Right, GameTeam::Right, GameTeam::Right}) {
      CharacterState& character = state->character(AddCharacter(team, {0, 0, 30}));
      character.maxGP = character.maxTP = 100;
      character.param.SetGP(100);
      character.param.SetTP(100);
      for (int32_t type = 0; type < 4; ++type) {
        // Each move keeps a pointer into infos, so that array has to stay in place while the rules
        // run.
        character.moves[static_cast<size_t>(type)] = {
            .ID = 1 + type, .info = &infos[static_cast<size_t>(type)], .power = 50, .TPCost = 10, .stepPower = 1};
        // This counts on the four range values standing next to each other, in the order of the
        // move types.
        character.param.values[static_cast<size_t>(+CharacterParam::ValueType::SpecialMoveRangeShoot + type)] = 1000;
      }
      character.moveNum = 4;
      character.medalScale = 1;
    }
    state->character(KEEPER).fieldPosition = Define::FieldPosition::GK;
    AddBall({});
    // Ranges and speeds are in hundredths of a unit: 500 is 5 units.
    defines.Set(ParamType::SpecialMoveRangeUsableDribbleAndBlock, 500);
    defines.Set(ParamType::PassCatchRange, 300);
    defines.Set(ParamType::PassCatchableSpeed, 1000);
    state->turn.playCount = 2;
    // The shooter is the one who was flicked; the dribble and block search looks at how far the
    // ball is from him.
    state->turn.played = SHOOTER;
    Place(SHOOTER, 0, -8);
  }
  void Place(ObjectNo no, float x, float z) { state->BodyOf(no)->position = {x, 0, z}; }

  std::array<SpecialMoveInfo, 4> infos;
};

TEST_F(BallSearchesTest, DefendersShadowTheBall) {
  EXPECT_EQ(Rules::SearchUsableShoot(*state, false), SHOOTER);
  EXPECT_EQ(Rules::SearchUsableShoot(*state, true), NO_OBJECT) << "the ball takes no such shots";
  // Radius 3.3 at 5 units covers some 33 degrees to either side.
  for (const auto& [angle, free] : {std::pair{0.0f, false}, {32.0f, false}, {35.0f, true}, {180.0f, true}}) {
    const float a = angle * 0.0174533f;
    // The defender walks a circle of 5 around the ball. At 0 degrees he stands between ball and
    // shooter, at 180 on the far side.
    Place(SECOND, 5 * std::sin(a), -5 * std::cos(a));
    EXPECT_EQ(Rules::IsShootRange(*state, SHOOTER), free) << angle;
  }
  Place(SECOND, 0, -14);
  // He is 14 from the ball and his circle begins at 14 - 3.3 = 10.7, so a range of 11 reaches it
  // and 10 does not.
  EXPECT_TRUE(Rules::IsShadowed(*state, SHOOTER, 11)) << "behind the shooter, but within the circle";
  EXPECT_FALSE(Rules::IsShadowed(*state, SHOOTER, 10));
}

TEST_F(BallSearchesTest, TheLargerRangeAnswers) {
  using ValueType = CharacterParam::ValueType;
  // The search writes this even when it finds nobody, as the last case checks.
  SpecialMoveType type;
  // Exactly at the limit of 5 units, which still counts.
  Place(SHOOTER, 0, -5);
  Place(SECOND, 9, 0);
  struct Case {
    int32_t dribbleRange, blockRange;
    CharacterNo shooter;
    SpecialMoveType expected;
  };
  // Equal ranges go to the dribble. Naming the shooter rules the block out, so the shorter dribble
  // answers, unless its range of 1 unit cannot reach the 9 to the defender; then there is nothing.
  for (const Case& c : {Case{1000, 1000, NO_OBJECT, SpecialMoveType::Dribble}, {1000, 1100, NO_OBJECT, SpecialMoveType::Block},
                        {1000, 1100, SHOOTER, SpecialMoveType::Dribble}, {100, 1100, NO_OBJECT, SpecialMoveType::Block},
                        {100, 1100, SHOOTER, SpecialMoveType::None}}) {
    state->character(SECOND).param.Set(ValueType::SpecialMoveRangeDribble, c.dribbleRange);
    state->character(SECOND).param.Set(ValueType::SpecialMoveRangeBlock, c.blockRange);
    EXPECT_EQ(Rules::SearchUsableDribbleOrBlock(*state, type, c.shooter),
              c.expected == SpecialMoveType::None ? NO_OBJECT : SECOND);
    EXPECT_EQ(type, c.expected);
  }
  Place(SHOOTER, 0, -8);
  EXPECT_EQ(Rules::SearchUsableDribbleOrBlock(*state, type, NO_OBJECT), NO_OBJECT) << "the ball is too far from who was flicked";
  EXPECT_EQ(Rules::SearchUsableDribbleBlock(*state, true), NO_OBJECT);
  // Sent away first, so that he cannot answer in the keeper's stead.
  Place(SECOND, 20, 20);
  Place(KEEPER, 8, -8);
  EXPECT_EQ(Rules::SearchUsableDribbleBlock(*state, false), NO_OBJECT) << "keepers have no use for blocks";
  Place(SECOND, 8, -8);
  EXPECT_EQ(Rules::SearchUsableDribbleBlock(*state, false), SECOND);
}

TEST_F(BallSearchesTest, ASlowBallIsReceived) {
  Place(MATE, 4, 0);
  EXPECT_EQ(Rules::SearchSucceededInNearPass(*state, false), NO_OBJECT) << "nobody has passed";
  state->ball.passed = true;
  // Exactly the catchable speed of 1000 hundredths; 10.1 below is already too fast.
  state->BodyOf(BALL_NO)->velocity = {0, 0, 10};
  EXPECT_EQ(Rules::SearchSucceededInNearPass(*state, false), MATE);
  state->character(MATE).ballKept = true;
  EXPECT_EQ(Rules::SearchSucceededInNearPass(*state, true), NO_OBJECT);
  state->BodyOf(BALL_NO)->velocity = {0, 0, 10.1f};
  EXPECT_EQ(Rules::SearchSucceededInNearPass(*state, false), NO_OBJECT);
  Place(KEEPER, 0, 4);
  EXPECT_EQ(Rules::SearchPassCut(*state), NO_OBJECT);
  // On the keeper's very spot, a field player does cut the pass. The ball still goes at 10.1, so
  // the speed limit for receiving does not hold for cuts.
  Place(DEFENDER, 0, 4);
  EXPECT_EQ(Rules::SearchPassCut(*state), DEFENDER);
}

TEST_F(BallSearchesTest, AStrongerDefenderOnTheWayIsTheBetterBlock) {
  state->pitch.goalPositions = {engine::Vector3(0, 0, 41), engine::Vector3(0, 0, -41)};
  MovePower block, shoot;
  // The moves are indexed by type, so 2 is the block and 0 the shot.
  const MoveParty mine{&state->character(DEFENDER).moves[2], DEFENDER, &block},
      theirs{&state->character(SHOOTER).moves[0], SHOOTER, &shoot};
  // Both defenders stand at z 30 on the way to the goal at 41. With 1000 this one is the stronger,
  // with 1 the other is.
  block.baseValue = 1000;
  EXPECT_TRUE(Rules::IsBestBlock(*state, mine, theirs));
  block.baseValue = 1;
  EXPECT_FALSE(Rules::IsBestBlock(*state, mine, theirs));
  // The keeper is still on the way at z 30 and does not count as a rival.
  Place(SECOND, 20, 30);
  EXPECT_TRUE(Rules::IsBestBlock(*state, mine, theirs)) << "nobody else on the way";
}

TEST_F(BallSearchesTest, PullsGrowWithTheirSquare) {
  defines.Set(ParamType::ArrowPullForceRate, 200);
  // The rate of 200 means 2. At 22 the square goes on growing: (2 + 10 * (20 / 10)^2) * 2 = 84.
  const auto force = [&](float distance) { return ArrowForces::CalcForce(defines, {2, 12}, distance, 90).x; };
  EXPECT_FLOAT_EQ(force(2), 4);
  EXPECT_FLOAT_EQ(force(7), 9);
  EXPECT_FLOAT_EQ(force(12), 24);
  EXPECT_FLOAT_EQ(force(22), 84) << "and go on beyond the end";
}

}  // namespace Orvane
