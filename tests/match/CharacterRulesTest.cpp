/*
 * Checks the rules for reaches, ailments, damage, dribbles and runs by calling them directly on a
 * small match state, without running a match. The fixture gives the characters and the ball round
 * numbers, so the expected values can be worked out by hand. A test changes a few fields through
 * mine, enemy, defines or state, calls a rule and compares what it returns or writes back. Many
 * tests build on their own earlier steps, so the order of the calls within them matters.
 */
#include <gtest/gtest.h>

#include "match/Pitches.h"

#include "masterdata/Fields.h"
#include "masterdata/Growth.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/AfterMoves.h"
#include "match/core/Conditions.h"
#include "match/core/Dribbles.h"
#include "match/core/Pools.h"
#include "match/core/Reaches.h"

#include <cmath>

namespace Orvane {

using Define::ParamType;
using Define::SpecialMoveType;
using Define::StatusCondition;

/// Two of the left side, one of the right, and the ball.
class CharacterRulesTest : public testing::Test, protected TestPitch {
 protected:
  // The left side starts at 0 and the right side at 5, so the constructor has to add two left
  // characters and one right one for these numbers to fit.
  static constexpr CharacterNo MINE = 0, MATE = 1, ENEMY = 5;

  CharacterRulesTest() {
    // Full pools of 200 and rates of 100 percent are neutral, so a test changes just what it is
    // about. A character's radius of 3 and the ball's of 1.5 make them touch at 4.5.
    for (const GameTeam team : {GameTeam::Left, GameTeam::Left, GameTeam::Right}) {
      CharacterState& character = state->character(AddCharacter(team, {}));
      character.radius = 3;
      character.maxGP = character.maxTP = 200;
      character.param.SetGP(200);
      character.param.SetTP(200);
      character.param.SetDamageGivenRatePercentage(100);
      character.param.SetDamageTakenRatePercentage(100);
    }
    AddBall({});
    state->ball.radius = 1.5f;
  }
  // Writes to the body directly and gives each placed object the same height, so the tests vary
  // only the distance on the ground.
  void Place(ObjectNo no, float x, float z) { state->BodyOf(no)->position = {x, 7, z}; }
  static StatusConditionInfo Condition(StatusCondition type, int32_t turnCount, int32_t param0 = 0, int32_t param1 = 0) {
    StatusConditionInfo info;
    info.ID = 1000 + +type;
    info.effectType = type;
    info.turnCount = turnCount;
    info.typeParams = {param0, param1, 0, 0};
    return info;
  }

  CharacterState& mine = state->character(MINE);
  CharacterState& enemy = state->character(ENEMY);
};

TEST_F(CharacterRulesTest, CirclesThatTouchAreApart) {
  defines.Set(ParamType::PassCatchRange, 200);
  // True only if the check fails at the distance itself and holds 0.1 nearer, for example out at
  // 13.5 and in at 13.4. The ball is left at the nearer place.
  const auto border = [&](auto inRange, float distance) {
    Place(BALL_NO, 0, distance);
    const bool out = !inRange();
    Place(BALL_NO, 0, distance - 0.1f);
    return out && inRange();
  };
  mine.medalScale = 2;
  EXPECT_TRUE(border([&] { return Reaches::IsInRangeOfBallKeep(*state, MINE); }, 13.5f));
  EXPECT_TRUE(border([&] { return Reaches::IsInRangeOfFreeBall(*state, MINE); }, 13.5f));
  EXPECT_TRUE(border([&] { return Reaches::CanPassCatch(*state, MINE); }, 5.5f));
  EXPECT_TRUE(border([&] { return Reaches::IsInRangeOfBallHad(*state, MINE); }, 9));
  EXPECT_TRUE(border([&] { return Reaches::IsInRangeOfBlowOff(*state, MINE, 5, BALL_NO); }, 10));
  mine.fieldPosition = Define::FieldPosition::GK;
  // As a keeper the character keeps the ball from up to 81.5 instead of 13.5, while the reach for
  // a free ball stays the same.
  EXPECT_TRUE(border([&] { return Reaches::IsInRangeOfBallKeep(*state, MINE); }, 81.5f));
  EXPECT_TRUE(border([&] { return Reaches::IsInRangeOfFreeBall(*state, MINE); }, 13.5f));

  mine.param.SetSpecialMoveRangeKeeper(1000);
  // A range of 1000 stands for 10, and the ball's radius of 1.5 makes it 11.5.
  EXPECT_TRUE(border([&] { return Reaches::IsInRangeOfBallSlowDown(*state, MINE); }, 11.5f));
  state->rules.prohibitions[Define::Prohibition::KeeperBallSlowDown] = true;
  // The ball still lies at 11.4, which was within reach, so the prohibition alone makes the
  // difference.
  EXPECT_FALSE(Reaches::IsInRangeOfBallSlowDown(*state, MINE));

  Place(BALL_NO, 0, 40);
  EXPECT_FALSE(Reaches::CanPassCatch(*state, MINE));
  state->ball.AddHitList(MINE);
  EXPECT_TRUE(Reaches::CanPassCatch(*state, MINE)) << "whom the ball has touched catches it anywhere";
  EXPECT_FALSE(Reaches::IsInRangeOfBlowOff(*state, MINE, 100, NO_OBJECT));
}

TEST_F(CharacterRulesTest, PassesReachMatesBeforeTheirCentre) {
  mine.distancePass = mine.distancePassSuccess = mine.distancePassAllowance = 10000;
  Place(MATE, 0, 12);
  // A mate at 12 is in range though a bare point at 10 is not: the pass has to reach only his
  // circle, whose near edge lies at 12 - 3 = 9.
  EXPECT_TRUE(Reaches::IsInRangeOfPass(*state, MINE, MATE));
  EXPECT_FALSE(Reaches::IsInRangeOfPass(*state, MINE, engine::Vector3(0, 0, 10)));
  EXPECT_TRUE(Reaches::IsInRangeOfPassSucceeded(*state, MINE, {0, 0, 10}));
  // This border belongs to the range: 10 is in and 10.1 is out, whereas IsInRangeOfPass turns down
  // a point at exactly 10.
  EXPECT_TRUE(Reaches::IsInRangeOfPassAllowance(*state, MINE, {10, 0, 0}));
  EXPECT_FALSE(Reaches::IsInRangeOfPassAllowance(*state, MINE, {10.1f, 0, 0}));
}

TEST_F(CharacterRulesTest, ReachesFollowFromStepPointsAndAilments) {
  RangeInfo ranges;
  ranges.arrowPullRangePercentages.fill(150);
  ranges.ballThrowRangePercentages.fill(50);
  defines.Set(ParamType::DribbleBallCatchRangeRate, 50);
  defines.Set(ParamType::ArrowShotDistanceMin, 300);
  CharacterParam total;
  total.SetStepPointKick(5000);
  mine.param.SetBallThrowRange(4000);
  mine.param.SetSpecialMoveRangeDribble(800);
  Reaches::Update(mine, total, ranges, defines);
  EXPECT_FLOAT_EQ(Reaches::GetArrowPullRange(mine), 18);
  // 4000 stands for 40, of which 50 percent are left. In the same way 800 becomes 8 and then 4.
  EXPECT_FLOAT_EQ(mine.ballThrowRange, 20);
  EXPECT_FLOAT_EQ(mine.dribbleBallCatchRange, 4);
  const StatusConditionInfo slow = Condition(StatusCondition::Slow, 2, 50);
  Conditions::Set(mine, &slow);
  // Slow with 50 halves 18 to 9 without another Update, so the ailment is counted when the range
  // is read.
  EXPECT_FLOAT_EQ(Reaches::GetArrowPullRange(mine), 9);
  EXPECT_FLOAT_EQ(Reaches::GetArrowPullRangeMin(*state, mine), 1.5f);
}

TEST_F(CharacterRulesTest, BondPartnersComeNearOnce) {
  mine.kizunaCharacters = {MATE};
  Place(MATE, 0, 10);
  EXPECT_FALSE(Reaches::UpdateKizuna(*state, MINE));
  EXPECT_TRUE(Reaches::UpdateSpecialMoveKizuna(*state, MINE, MATE)) << "a dribbler is near wherever it is";
  EXPECT_FALSE(Reaches::UpdateSpecialMoveKizuna(*state, MINE, ENEMY));
  state->character(MATE).captain = true;
  // The distance is still 10, so the mate is near now only because he is captain. The second call
  // returns false because just the moment of coming near is reported. Going out to 13 and back
  // makes it count anew.
  EXPECT_TRUE(Reaches::UpdateKizuna(*state, MINE));
  EXPECT_FALSE(Reaches::UpdateKizuna(*state, MINE));
  EXPECT_TRUE(mine.nearKizunaCharacters == CharacterSet{MATE});
  Place(MATE, 0, 13);
  Reaches::UpdateKizuna(*state, MINE);
  Place(MATE, 0, 10);
  EXPECT_TRUE(Reaches::UpdateKizuna(*state, MINE));
}

TEST_F(CharacterRulesTest, AilmentsReplaceEachOtherBesideTheAvatar) {
  const StatusConditionInfo kavir = Condition(StatusCondition::Kavir, 5, 30, 50),
                            burn = Condition(StatusCondition::Burn, 3, 10, 5),
                            paralysis = Condition(StatusCondition::Paralysis, 2, 15);
  Conditions::Set(mine, &paralysis);
  Conditions::Set(mine, &kavir);
  EXPECT_EQ(Conditions::GetCorrection(mine, ConditionCorrection::SpecialMoveFailure), 15);
  EXPECT_EQ(Conditions::GetCorrection(mine, ConditionCorrection::TotalPower), 30);
  EXPECT_EQ(Conditions::GetCorrection(mine, ConditionCorrection::GPCost), 50);

  // Burn drives out Paralysis, but Kavir has a place of its own and keeps its five turns.
  const ConditionChanges changes = Conditions::Set(mine, &burn);
  EXPECT_EQ(changes.recovered[0], StatusCondition::Paralysis);
  EXPECT_EQ(changes.started, StatusCondition::Burn);
  EXPECT_EQ(Conditions::GetTurn(mine, StatusCondition::Kavir), 5);
  EXPECT_EQ(Conditions::GetTurn(mine, StatusCondition::Paralysis), 0);
  // A rest counts as Stun without having been set as a condition: Kavir, Burn and the rest make
  // three.
  mine.restCount = 2;
  EXPECT_EQ(Conditions::GetCount(mine), 3);
  EXPECT_EQ(Conditions::GetTurn(mine, StatusCondition::Stun), 2);

  for (const int32_t left : {2, 1}) {
    EXPECT_EQ(Conditions::AddTurn(mine).recovered[0], StatusCondition::None);
    EXPECT_EQ(Conditions::GetTurn(mine, StatusCondition::Burn), left);
  }
  EXPECT_EQ(Conditions::AddTurn(mine).recovered[0], StatusCondition::Burn);
  // Each turn costs 10 percent of the maximum of 200, so three turns cost 60 and leave 140. For TP
  // it is 5 percent, three times 10. Percentages of the shrinking GP would not come to 140.
  EXPECT_EQ(mine.param.GP(), 140) << "a burn of three turns hurts three times";
  EXPECT_EQ(mine.param.TP(), 170);
  EXPECT_EQ(Conditions::Reset(mine).recovered[0], StatusCondition::Kavir);
  EXPECT_EQ(mine.conditionNum, 0);
}

TEST_F(CharacterRulesTest, ResistanceCountsAgainstTheDraw) {
  const StatusConditionInfo fear = Condition(StatusCondition::Fear, 1, 20);
  for (const int32_t resistance : {0, 30}) {
    int32_t given = 0;
    for (int32_t seed = 0; seed < 400; ++seed) {
      state->random.SetSeed(seed);
      // The copy draws the same number that Give will draw from the original, so the result can be
      // foretold. With a resistance of 30 the draw has to be below 30 instead of 60.
      XorShift random = state->random;
      const int32_t draw = random.NextInt(100, 1);
      ConditionChanges changes;
      const bool result = Conditions::Give(*state, ENEMY, &fear, resistance, 60, changes);
      EXPECT_EQ(result, draw + resistance < 60);
      given += result;
    }
    // Without this the loop could pass with nothing but refusals.
    EXPECT_GT(given, 0);
  }
  // A chance of 0 or a missing condition must leave the generator where it was, or every later
  // draw would shift.
  const XorShift::Seeds before = state->random.GetSeed();
  ConditionChanges changes;
  EXPECT_FALSE(Conditions::Give(*state, ENEMY, &fear, 0, 0, changes));
  EXPECT_FALSE(Conditions::Give(*state, ENEMY, nullptr, 0, 100, changes));
  EXPECT_EQ(state->random.GetSeed(), before) << "what cannot happen draws nothing";
}

TEST_F(CharacterRulesTest, DamageFollowsFromStrengthWeightAndSpeed) {
  defines.Set(ParamType::ReduceHitDamage_GK, 50);
  mine.weight = 2;
  // The base for the lines below is 6. A last argument of 50 adds half, which gives 9, and the
  // keeper's reduction of 50 percent gives 3.
  EXPECT_EQ(Pools::CalcDamage(*state, MINE, ENEMY, 20, 0), 6);
  EXPECT_EQ(Pools::CalcDamage(*state, MINE, ENEMY, 20, 50), 9);
  enemy.param.SetGP(0);
  // GP of 0 is a case apart: the damage falls to 2, although little GP otherwise raises it, as the
  // 999 at GP 1 shows.
  EXPECT_EQ(Pools::CalcDamage(*state, MINE, ENEMY, 20, 0), 2);
  enemy.param.SetGP(1);
  EXPECT_EQ(Pools::CalcDamage(*state, MINE, ENEMY, 200, 0), 999);
  enemy.param.SetGP(200);
  enemy.fieldPosition = Define::FieldPosition::GK;
  EXPECT_EQ(Pools::CalcDamage(*state, MINE, ENEMY, 20, 0), 3);
}

TEST_F(CharacterRulesTest, WonContestsHurt) {
  defines.Set(ParamType::SpecialMoveDribbleDamageMinValue, 10);
  defines.Set(ParamType::SpecialMoveDribbleDamageRate, 50);
  SpecialMoveInfo info;
  info.type = SpecialMoveType::Shoot;
  info.TPCost = 50;
  UsableMove move;
  move.info = &info;
  move.limitBreakCount = 4;
  EXPECT_EQ(Pools::CalcDamageOfSpecialMove(*state, MINE, ENEMY, &move, 100), 20);
  // Without a move the minimum of 10 is left.
  EXPECT_EQ(Pools::CalcDamageOfSpecialMove(*state, MINE, ENEMY, nullptr, 0), 10);
  info.type = SpecialMoveType::Dribble;
  EXPECT_EQ(Pools::CalcDamageOfSpecialMove(*state, MINE, ENEMY, &move, 0), 20);
  // For a dribble the last argument counts and lifts 20 to 30. The shot above stays at 20 with the
  // same 100.
  EXPECT_EQ(Pools::CalcDamageOfSpecialMove(*state, MINE, ENEMY, &move, 100), 30);
}

TEST_F(CharacterRulesTest, PoolsFillUpToTheirMaximum) {
  mine.param.SetGP(180);
  // The amount is a percentage of the maximum: 50 means 100 GP, cut off at 200, and -10 takes 20
  // and leaves 180. The result is true for a gain and false for a loss.
  EXPECT_TRUE(Pools::RecoverGP(mine, 50));
  EXPECT_EQ(mine.param.GP(), 200);
  EXPECT_FALSE(Pools::RecoverGP(mine, -10));
  EXPECT_EQ(mine.param.GP(), 180);
  Pools::RecoverGP(mine, -100);
  EXPECT_EQ(mine.param.GP(), 0);

  GimmickInfo item;
  item.skill = Define::GimmickSkill::RecoveryTP;
  item.skillParam = 30;
  mine.param.SetTP(160);
  // The item would fill TP beyond the maximum, so it stops at 200. The second one finds a full
  // pool and returns false.
  EXPECT_TRUE(Pools::GiveItem(mine, item, 1.5f));
  EXPECT_EQ(mine.param.TP(), 200);
  EXPECT_FALSE(Pools::GiveItem(mine, item, 1.5f));
}

TEST_F(CharacterRulesTest, TiredKeepersLetBallsIn) {
  EXPECT_EQ(Pools::CalcBallInGoalProbability(mine, nullptr), 100);
  mine.param.SetStepPointKick(60);
  enemy.param.SetStepPointCatch(40);
  // 60 against 40 gives 50. With a quarter of his GP left the keeper lets in four times as much,
  // so the result may exceed 100. At GP 0 it is 100, the same as without a keeper.
  EXPECT_EQ(Pools::CalcBallInGoalProbability(mine, &enemy), 50);
  enemy.param.SetGP(50);
  EXPECT_EQ(Pools::CalcBallInGoalProbability(mine, &enemy), 200);
  enemy.param.SetGP(0);
  EXPECT_EQ(Pools::CalcBallInGoalProbability(mine, &enemy), 100);
}

TEST_F(CharacterRulesTest, ADribblerCarriesTheBallUntilTheLoopEnds) {
  RigidBody &body = *state->BodyOf(MINE), &ball = *state->BodyOf(BALL_NO);
  Dribbles::UpdateBodyGroup(body, false);
  Dribbles::Start(*state, MINE, DribbleType::Normal, 4);
  EXPECT_EQ(body.groupNo, 6);
  EXPECT_EQ(ball.groupNo, 8);
  EXPECT_TRUE(body.IsNotAffectGroup(ball.groupNo));
  // The loop is 4 ticks long, so the fifth tick leaves dribbleTime at 1.
  for (int32_t i = 0; i < 5; ++i) Dribbles::StepTick(*state, MINE);
  EXPECT_EQ(mine.dribbleTime, 1);

  Dribbles::Start(*state, MINE, DribbleType::SpecialMove, 4);
  EXPECT_EQ(mine.dribbleTime, 1) << "only the kind changes";
  EXPECT_EQ(body.groupNo, 7);

  mine.stopedDribble = mine.pausedDribble = true;
  // Nine ticks are more than two loops, so the pause alone keeps the stopped dribble going. Once
  // it is lifted, three ticks are enough to reach the end.
  for (int32_t i = 0; i < 9; ++i) Dribbles::StepTick(*state, MINE);
  EXPECT_TRUE(mine.dribbling);
  mine.pausedDribble = false;
  body.SetRotation({0, 90, 0});
  Place(MINE, 10, 10);
  for (int32_t i = 0; i < 3; ++i) Dribbles::StepTick(*state, MINE);
  EXPECT_FALSE(mine.dribbling);
  EXPECT_FALSE(mine.holdsBall);
  EXPECT_EQ(ball.type, RigidBodyType::Dynamic);
  EXPECT_EQ(ball.groupNo, 2);
  // Turned by 90 degrees, the character faces along x. The ball is put down touching him in front,
  // at 10 + 3 + 1.5 = 14.5, with z unchanged.
  EXPECT_NEAR(ball.position.x, 14.5f, 0.001f);
  EXPECT_NEAR(ball.position.z, 10, 0.001f);
  EXPECT_TRUE(state->object(BALL_NO).synced);
}

TEST_F(CharacterRulesTest, TheBallHasOneHolderAndLooksAheadAlone) {
  Dribbles::HookBall(*state, MINE);
  // Hooking the ball to the enemy takes it from the first holder.
  Dribbles::HookBall(*state, ENEMY);
  EXPECT_FALSE(mine.holdsBall);
  Dribbles::Cancel(*state, ENEMY);
  EXPECT_TRUE(enemy.holdsBall) << "held without a dribble";
  // The ball is let go by a holder that is not synced and must come out not synced either.
  state->object(ENEMY).synced = false;
  Dribbles::ReleaseBall(*state);
  EXPECT_FALSE(state->object(BALL_NO).synced);
}

TEST_F(CharacterRulesTest, SkillsLetACharacterSlideFurther) {
  mine.param.SetMedalFriction(30);
  // A friction of 20 means 0.2, and a rate of -50 halves it. A rate of -200 would make it
  // negative, so it stops at 0.02.
  for (const auto& [rate, friction] : {std::pair{0, 0.2f}, {-50, 0.1f}, {-200, 0.02f}}) {
    mine.param.negativeNumberEnabled = true;
    mine.param.SetMoveFrictionRatePercentage(rate);
    Dribbles::UpdateFrictionAndRestitution(*state->BodyOf(MINE), mine, defines, {20, 80, true});
    EXPECT_FLOAT_EQ(state->BodyOf(MINE)->dynamicFriction, friction);
  }
  // Without the third value the medal's own friction of 30 counts instead of the 20, and the rate
  // of -200 still set on the character is left out.
  Dribbles::UpdateFrictionAndRestitution(*state->BodyOf(MINE), mine, defines, {20, 80});
  EXPECT_FLOAT_EQ(state->BodyOf(MINE)->dynamicFriction, 0.3f);
  EXPECT_FLOAT_EQ(state->BodyOf(MINE)->restitution, 0.8f);
}

TEST_F(CharacterRulesTest, PassersRunOnPastWhoStandsInTheWay) {
  defines.Set(ParamType::PassAfterMoveRate, 50);
  mine.distanceAfterPass = 10000;
  Place(ENEMY, 20, 0);
  Place(MATE, -20, 0);
  Place(BALL_NO, 0, -20);
  // The pass has a length of 50, and 50 percent of that gives the run its speed of 25. Its
  // direction is along z, although the pass goes along x as well.
  const engine::Vector3 free = AfterMoves::CalcVelocityAfterPass(*state, MINE, {30, 0, 40});
  EXPECT_NEAR(free.x, 0, 0.001f);
  EXPECT_NEAR(std::fabs(free.z), 25, 0.001f);
  // The sign is read from the free run, so the enemy stands 8 ahead of the passer whichever way he
  // goes.
  const float ahead = free.z > 0 ? 1 : -1;
  Place(ENEMY, 0, 8 * ahead);
  const engine::Vector3 around = AfterMoves::CalcVelocityAfterPass(*state, MINE, {30, 0, 40});
  EXPECT_GT(std::fabs(around.x), 1);
  // Going round the enemy changes the direction but not the speed.
  EXPECT_NEAR(around.Length(), 25, 0.001f);
}

TEST_F(CharacterRulesTest, KeepersGoBackAfterAThrow) {
  defines.Set(ParamType::GKMoveRateAfterThrow, 50);
  Place(MINE, 5.9f, 0);
  // At 5.9 the keeper is near enough to stay where he is.
  EXPECT_EQ(AfterMoves::CalcVelocityAfterThrow(*state, MINE, 40), engine::Vector3());
  Place(MINE, 10, 0);
  state->object(MINE).position = {10, 0, 0};
  // 50 percent of the throw's 40 gives 20, and the minus sign takes him from x = 10 back towards
  // 0.
  EXPECT_NEAR(AfterMoves::CalcVelocityAfterThrow(*state, MINE, 40).x, -20, 0.001f);
}

}  // namespace Orvane
