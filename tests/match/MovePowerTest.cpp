/*
 * Works out the power, success chances and roulette odds of a shot against a keeper and compares
 * them with fixed numbers. The fixture puts both characters on a TestPitch, sets the rates and
 * hands out pointers to its own move, move info and probability table, so a test can change these
 * and calculate again. Give adds skills, which the calculation weighs together with score,
 * attributes and possession. Results land in the same two MovePower objects on each call, so tests
 * that compare a second Calc call power.Init first.
 */
#include <gtest/gtest.h>

#include "Pitches.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/MovePower.h"
#include "match/core/Searches.h"
#include "match/core/Skills.h"

using namespace Orvane;
using Define::Attribute;
using Define::ParamType;
using Define::SkillActivateCondition;
using Define::SkillEffectType;
using Define::SkillTarget;
using Define::SpecialMoveType;
using enum Define::SpecialMoveProbabilityType;
using CorrectionType = MovePower::CorrectionType;

namespace {

// Fills in what the tests leave out: no skill cancels this one, and an effect range of 0 becomes
// -1. The effects are taken by value because they are changed here before they are moved in.
SkillInfo MakeSkill(int32_t ID, SkillTarget target, std::vector<SkillInfo::Effect> effects) {
  SkillInfo skill;
  skill.ID = ID;
  skill.target = target;
  skill.cancelSkillID = -1;
  for (SkillInfo::Effect& effect : effects) effect.targetRange = effect.targetRange == 0 ? -1 : effect.targetRange;
  skill.effects = std::move(effects);
  return skill;
}

/// A shooter of the left side with a move, before a keeper of the right one.
class MovePowerTest : public testing::Test {
 protected:
  MovePowerTest() {
    // The first pair is spelled out so that the braces after it can be deduced as the same pair
    // type.
    for (const auto& [type, value] : {std::pair{ParamType::SpecialMoveAttributeMatchRate, 10}, {ParamType::SpecialMoveAttributeComparisonRate, 20},
                                      {ParamType::SpecialMoveCharacterAttributeComparisonRate, 30}, {ParamType::SpecialMoveKizunaRate, 5},
                                      {ParamType::SpecialMoveShootChainPowerRate, 50}, {ParamType::SpecialMoveNoFailureGPRate, 100},
                                      {ParamType::SpecialMovePowerRateSuccess, 100}, {ParamType::SpecialMovePowerRateGreatSuccess, 120},
                                      {ParamType::SpecialMovePowerRateSuperSuccess, 150}, {ParamType::SpecialMovePowerRateFailure, 50},
                                      {ParamType::SpecialMoveRouletteRateMin, 10}, {ParamType::SpecialMoveRouletteRateMax, 90},
                                      {ParamType::SpecialMoveRouletteBecomeLimitBreakRate, 90}, {ParamType::SpecialMoveRouletteRateLimitBreak, 95},
                                      {ParamType::SpecialMoveRouletteDefaultBonusType, 0}}) {
      pitch.defines.Set(type, value);
    }
    shooter = pitch.AddCharacter(GameTeam::Left, {0, 0, -20});
    keeper = pitch.AddCharacter(GameTeam::Right, {0, 0, 40});
    state.character(keeper).fieldPosition = Define::FieldPosition::GK;
    CharacterState& character = state.character(shooter);
    character.param.SetGP(80);
    character.maxGP = 100;
    character.level = 40;
    character.attribute = Attribute::Fire;
    state.character(keeper).attribute = Attribute::Forest;
    info.type = SpecialMoveType::Shoot;
    info.attribute = Attribute::Fire;
    move.ID = 1;
    move.info = &info;
    move.power = 20;
    move.stepPower = 1.5f;
    probability.FPSuccessProbabilities = {50, 10, 5};
    // The table is held by pointer, so a test that changes probability later changes the chances
    // of the shooter as well.
    character.contest.successProbabilityInfo = &probability;
  }

  // Stores the address and not a copy, so the skill has to outlive the calculations. Giving the
  // same skill twice makes it count twice.
  void Give(CharacterNo no, const SkillInfo& skill) {
    ContestTraits& traits = state.character(no).contest;
    traits.skills[traits.skillNum++] = &skill;
  }
  MoveParty Mine() { return {&move, shooter, &power, SpecialMoveType::Shoot}; }
  // The keeper answers without a move, so what is compared on this side is the character's own
  // attribute.
  MoveParty Enemy() { return {nullptr, keeper, &enemyPower, SpecialMoveType::Keeper}; }
  // Skills of chance stay off unless asked for, which keeps the results the same on each run. The
  // failure count of the side is cleared as part of the calculation.
  void Calc(bool random = false) { Powers::CalcPower(state, Mine(), Enemy(), PowerSituation::None, {.randomSkillEnabled = random, .resetSuccessCount = true}); }

  TestPitch pitch;
  MatchState& state = *pitch.state;
  CharacterNo shooter = NO_OBJECT, keeper = NO_OBJECT;
  SpecialMoveInfo info;
  SpecialMoveSuccessProbabilityInfo probability;
  UsableMove move;
  MovePower power, enemyPower;
};

}  // namespace

TEST_F(MovePowerTest, TotalsFollowTheirRatesInOrder) {
  const DefineParams& defines = pitch.defines;
  power.baseValue = 100;
  power.correctionRates[CorrectionType::Skill] = 20;
  power.correctionRates[CorrectionType::EnemySkill] = -10;
  EXPECT_EQ(power.CalcTotalPower(defines, false, false, false), 120);
  // The enemy's skills act on the total that is already raised: 100 * 1.2 * 0.9 is 108, where
  // adding the rates up first would give 110.
  EXPECT_EQ(power.CalcTotalPower(defines, false, true, false), 108);

  power.attenuationRate = 2;
  power.moveDistance = 2500;
  EXPECT_FLOAT_EQ(power.CalcAttenuationRate(), 0.5f);
  // Distance 2500 at a rate of 2 takes away half, and half of 120 is 60.
  EXPECT_EQ(power.CalcTotalPower(defines, false, false, false), 60);
  power.moveDistance = 100'000;
  EXPECT_EQ(power.CalcTotalPower(defines, true, false), 1) << "never below 1";

  MovePower first;
  first.baseValue = 7;
  first.successPowerRate = 1.5f;
  EXPECT_EQ(first.CalcTotalPower(defines, true, false), 10) << "luck is cut, not rounded";
  first.shootChained = true;
  first.shootChainPower = std::make_shared<MovePower>();
  first.shootChainPower->baseValue = 100;
  first.shootChainPower->correctionRates[CorrectionType::EnemySkill] = 100;
  // Half of the chained 100 joins the 7, which makes 57; the rate of 1.5 is left out because the
  // first flag is false. With the last flag set, the enemy skill rate of the chained move is not
  // applied. In the next call it is, and its 100 percent doubles the whole sum to 114, not just
  // the chained part.
  EXPECT_EQ(first.CalcTotalPower(defines, false, true, true), 57);
  EXPECT_EQ(first.CalcTotalPower(defines, false, true), 114);
}

TEST_F(MovePowerTest, AttributesBeatEachOtherInACircle) {
  // Rows are mine, columns the enemy's. Each of the first four beats one neighbour and loses to
  // the other: 0 beats 3, 3 beats 2, 2 beats 1 and 1 beats 0. Those opposite each other are even,
  // as is the fifth against everyone. The rate of 7 comes back with the sign from the table.
  constexpr int32_t expected[5][5] = {{0, -1, 0, 1, 0}, {1, 0, -1, 0, 0}, {0, 1, 0, -1, 0}, {-1, 0, 1, 0, 0}, {0, 0, 0, 0, 0}};
  for (int32_t mine = 0; mine < 5; ++mine)
    for (int32_t enemy = 0; enemy < 5; ++enemy)
      EXPECT_EQ(Powers::CompareAttribute(7, static_cast<Attribute>(mine), static_cast<Attribute>(enemy)),
                7 * expected[mine][enemy]);
}

TEST_F(MovePowerTest, ACalculationFillsItsRates) {
  CharacterState& character = state.character(shooter);
  character.nearKizunaCharacters = {1, 2};
  character.contest.boardAttributeBonus = 4;
  character.contest.bondBonuses[ContestTraits::BondBonus::Attribute][Attribute::Fire] = 3;
  character.contest.bondBonuses[ContestTraits::BondBonus::Disadvantage][Attribute::Forest] = 100;
  move.totalPowerRate = 6;
  Calc();
  EXPECT_FLOAT_EQ(power.baseValue, (80 * 0.5f + 20 + 40) * 1.5f);
  using Rates = std::array<int32_t, 10>;
  // In order: 10 because move and shooter are both Fire, 20 for the move's advantage over Forest,
  // 30 for the character's plus 4 from the board, and 5 for each of the two characters nearby. The
  // 3 is the bond's bonus for that advantage, and the 6 is the move's own rate. The 100 against
  // Forest stays out, since Forest does not beat Fire.
  EXPECT_EQ(power.correctionRates.values, (Rates{10, 20, 34, 10, 0, 0, 3, 0, 6, 0}));

  power.Init();
  Powers::CalcPower(state, Mine(), {}, PowerSituation::None);
  // What depends on an opponent falls away: the 20, the bond's 3, and 30 of the 34, which leaves
  // the 4 from the board.
  EXPECT_EQ(power.correctionRates.values, (Rates{10, 0, 4, 10, 0, 0, 0, 0, 6, 0})) << "nobody opposite";

  // Bonds shield from whoever has the advantage, and from nobody else.
  for (const auto& [enemy, shield] : {std::pair{Attribute::Wind, 0}, {Attribute::Fire, 0}, {Attribute::Mountain, 7}}) {
    state.character(keeper).attribute = enemy;
    character.contest.bondBonuses[ContestTraits::BondBonus::Disadvantage][enemy] = 7;
    power.Init();
    Calc();
    EXPECT_EQ(power.correctionRates[CorrectionType::KizunaEffect], shield) << +enemy;
  }
}

TEST_F(MovePowerTest, SkillsActOnTheSideThatTheyAreFor) {
  const SkillInfo weaken = MakeSkill(1, SkillTarget::Enemy, {{.type = SkillEffectType::SpecialMovePowerRate, .value = -20}});
  const SkillInfo winning = MakeSkill(2, SkillTarget::Mine, {{.type = SkillEffectType::SpecialMovePowerRate,
      .activateCondition = SkillActivateCondition::ScoreDifferenceOfWinner, .value = 15}});
  const SkillInfo failures = MakeSkill(3, SkillTarget::MyTeam, {{.type = SkillEffectType::SpecialMovePowerRate,
      .activateCondition = SkillActivateCondition::FailureCount, .activateConditionValue = 2, .value = 30}});
  for (const SkillInfo* skill : {&weaken, &weaken, &winning, &failures}) Give(shooter, *skill);
  Calc();
  // 0.8 * 0.8 leaves 0.64 of the power, so two skills of -20 make -36 and not -40.
  EXPECT_EQ(enemyPower.correctionRates[CorrectionType::EnemySkill], -36) << "a fifth, and a fifth of the rest";
  EXPECT_EQ(power.correctionRates[CorrectionType::Skill], 0) << "a draw is no lead";

  state.side(GameTeam::Left).points.SetScore(1);
  state.side(GameTeam::Left).points.failureCount = 2;
  power.Init();
  Calc();
  // Raising skills are added up, unlike the weakening ones: 15 for the lead and 30 for the two
  // failures give 45.
  EXPECT_EQ(power.correctionRates[CorrectionType::Skill], 45);
  EXPECT_EQ(power.CalcTotalSkillValue(), 45);
  EXPECT_EQ(state.side(GameTeam::Left).points.failureCount, 0) << "failures count once";
}

// The side's ballKept flag is set in both rounds and is not enough by itself; the skill acts once
// a character of that side holds the ball.
TEST_F(MovePowerTest, ASkillAgainstWhoeverHasTheBallAsksWhoHoldsIt) {
  const SkillInfo grudge = MakeSkill(1, SkillTarget::Mine, {{.type = SkillEffectType::SpecialMovePowerRate,
      .activateCondition = SkillActivateCondition::EnemyTeamKeptBall, .value = 20}});
  Give(shooter, grudge);
  state.side(GameTeam::Right).ballKept = true;
  for (const bool holds : {false, true}) {
    state.character(keeper).ballPossession = holds;
    power.Init();
    Calc();
    EXPECT_EQ(power.correctionRates[CorrectionType::Skill], holds ? 20 : 0);
  }
}

// Left has just the shooter, while Right stands at -10, 10 and 40 and so on both sides of the
// middle. Judging the condition by myTeam instead of the skill's owner would make the result
// change with the watching player.
TEST_F(MovePowerTest, ASkillOfASideActsAlikeForBothPlayers) {
  const SkillInfo together = MakeSkill(1, SkillTarget::Mine, {{.type = SkillEffectType::SpecialMovePowerRate,
      .activateCondition = SkillActivateCondition::MyCharactersOnOneSideCoat, .value = 20}});
  Give(shooter, together);
  for (const float z : {-10.0f, 10.0f}) pitch.AddCharacter(GameTeam::Right, {5, 0, z});
  for (const GameTeam watching : {GameTeam::Left, GameTeam::Right}) {
    state.myTeam = watching;
    power.Init();
    Calc();
    EXPECT_EQ(power.correctionRates[CorrectionType::Skill], 20);
  }
}

TEST_F(MovePowerTest, SkillsWaitForTheirMoment) {
  const auto canAct = [&](const SkillInfo& skill) {
    return Powers::CheckSkillConditionCleard(state, skill, shooter, keeper, true);
  };
  const SkillInfo tired = MakeSkill(1, SkillTarget::Mine, {{.type = SkillEffectType::RemainingGPRate, .value = 50}});
  // With a maximum of 100 the skill acts at half or less, but not at 0.
  for (const auto& [GP, expected] : {std::pair{50, true}, {51, false}, {0, false}}) {
    state.character(shooter).param.SetGP(GP);
    EXPECT_EQ(canAct(tired), expected) << GP;
  }
  const SkillInfo lucky = MakeSkill(2, SkillTarget::Mine, {{.type = SkillEffectType::Random, .value = 100}});
  const MatchState before = state;
  EXPECT_TRUE(canAct(lucky));
  // The draw happens even at a chance of 100, so the generator moves on whether or not the outcome
  // is open. With the random flag off, the same skill does not act at all.
  EXPECT_NE(state.random.GetSeed(), before.random.GetSeed()) << "a sure one draws too";
  EXPECT_FALSE(Powers::CheckSkillConditionCleard(state, lucky, shooter, keeper, false));
  const SkillInfo canceller = MakeSkill(9, SkillTarget::Mine, {});
  SkillInfo cancelled = lucky;
  cancelled.cancelSkillID = 9;
  EXPECT_TRUE(canAct(cancelled));
  // Holding skill 9 is enough to cancel, even without effects and from the other side.
  Give(keeper, canceller);
  EXPECT_FALSE(canAct(cancelled));
}

TEST_F(MovePowerTest, TeamSkillsReachWhomTheyShould) {
  const CharacterNo mate = pitch.AddCharacter(GameTeam::Left, {10, 0, -20});
  SkillInfo team = MakeSkill(5, SkillTarget::MyTeam, {}), once = MakeSkill(4, SkillTarget::MyTeam, {});
  const SkillInfo ally = MakeSkill(3, SkillTarget::MyAlly, {}), mine = MakeSkill(8, SkillTarget::Mine, {});
  once.noOverlap = true;
  // The references matter because Give keeps addresses. Listing the skills themselves would copy
  // them into a temporary array, and the stored pointers would dangle after the loop.
  for (const SkillInfo& skill : {std::cref(team), std::cref(once), std::cref(ally), std::cref(mine)}) Give(shooter, skill);
  for (const SkillInfo& skill : {std::cref(team), std::cref(once), std::cref(once)}) Give(mate, skill);
  const auto idsOf = [&](CharacterNo no) {
    ActiveSkillList list;
    Skills::Search(state, no, list);
    std::vector<std::pair<int32_t, int32_t>> ids;
    for (const auto& [owner, skill] : list) ids.emplace_back(skill->ID, owner);
    return ids;
  };
  using Found = std::vector<std::pair<int32_t, int32_t>>;
  // Skill 8 stays with its owner and skill 3 goes to the mate alone. Skill 4 does not overlap, so
  // it is taken from one owner, here the mate, but with both copies that the mate holds; skill 5
  // comes from both. The comparison covers the order of the list too.
  EXPECT_EQ(idsOf(shooter), (Found{{8, shooter}, {4, mate}, {4, mate}, {5, shooter}, {5, mate}}));
  EXPECT_EQ(idsOf(mate), (Found{{3, shooter}, {4, mate}, {4, mate}, {5, shooter}, {5, mate}}));
  EXPECT_TRUE(idsOf(NO_OBJECT).empty());
}

TEST_F(MovePowerTest, ChancesAddUpToAThousand) {
  const auto chances = [&] {
    bool used = false;
    std::array<int32_t, 4> result;
    const SuccessChances all = Powers::CalcSuccessChances(state, Mine(), Enemy(), PowerSituation::None, used);
    for (size_t i = 0; i < 4; ++i) result[i] = all.values[i].Probability;
    return result;
  };
  using Chances = std::array<int32_t, 4>;
  // The table's 50 percent and 4 more from level 40 make 540. Great success and super success
  // follow with 100 and 50, and failure takes the 310 that are left.
  EXPECT_EQ(chances(), (Chances{540, 100, 50, 310}));
  pitch.defines.Set(ParamType::SpecialMoveNoFailureGPRate, 80);
  // GP at 80 of 100 now reaches the no-failure rate, so the 310 pass to plain success.
  EXPECT_EQ(chances(), (Chances{850, 100, 50, 0}));
  state.character(shooter).contest.equipmentEffects[0] = {Define::EquipmentEffectType::SpecialMoveSuccessRate,
                                                          +Define::SpecialMoveDetailType::None, 3};
  EXPECT_EQ(chances(), (Chances{850, 100, 50, 0})) << "no chance is negative";
  const SkillInfo plain = MakeSkill(1, SkillTarget::Mine, {{.type = SkillEffectType::NoGreatSuccess}});
  Give(shooter, plain);
  // The 100 of the great success are not lost but go to plain success.
  EXPECT_EQ(chances(), (Chances{950, 0, 50, 0}));
  const SkillInfo fixes =
      MakeSkill(2, SkillTarget::Mine, {{.type = SkillEffectType::FixSuperSuccess}, {.type = SkillEffectType::FixFailure}});
  Give(shooter, fixes);
  // Where two skills fix different results, the super success wins over the failure.
  EXPECT_EQ(chances(), (Chances{0, 0, 1000, 0}));
  state.character(shooter).contest = {};
  EXPECT_EQ(chances(), (Chances{1000, 0, 0, 0})) << "without a table moves succeed";

  SuccessChances drawn;
  drawn.values = {{{540}, {100}, {50}, {310}}};
  // The chances are laid end to end: 0 to 539 is a success, 540 to 639 a great one, 640 to 689 a
  // super one, and the rest up to 999 a failure. The numbers test the edges.
  for (const auto& [number, type] : {std::pair{539, Success}, {540, GreatSuccess}, {640, SuperSuccess}, {999, Failure}})
    EXPECT_EQ(Powers::ChooseSuccess(drawn, number), type) << number;
}

TEST_F(MovePowerTest, ARollIsRememberedByTheSide) {
  // With -4 + 4 = 0 for success and nothing for the better results, failure takes the full
  // thousand and the roll is certain without a fixed seed.
  probability.FPSuccessProbabilities = {-4, 0, 0};  // level 40 makes it even
  EXPECT_TRUE(Powers::CalcPower(state, Mine(), Enemy(), PowerSituation::None, {.successCorrectionEnabled = true}));
  EXPECT_EQ(power.specialMoveProbabilityType, Failure);
  EXPECT_FLOAT_EQ(power.successPowerRate, 0.5f);
  EXPECT_EQ(state.side(GameTeam::Left).points.failureCount, 1);
  state.rules.prohibitions[Define::Prohibition::SpecialMoveSuccess] = true;
  // The return value tells whether a roll took place. Under this prohibition there is none, and
  // the type is set back to None.
  EXPECT_FALSE(Powers::CalcPower(state, Mine(), Enemy(), PowerSituation::None, {.successCorrectionEnabled = true}));
  EXPECT_EQ(power.specialMoveProbabilityType, None);
}

TEST_F(MovePowerTest, TheRouletteFavoursTheStrongerSide) {
  struct Case {
    int32_t shoot, keep, correction;
    int32_t rate, bonus, visible;
  };
  // The rate is the shooter's share: 300 of 400 is 75. The bonus then carries it to the limit on
  // its side, 75 + 15 = 90 or 25 - 15 = 10. A share of 99 lies beyond the 90 for a limit break and
  // is set to 95 with no bonus. The correction goes into the bonus and leaves the rate alone.
  for (const Case& c : {Case{100, 100, 0, 50, 0, 0}, {300, 100, 0, 75, 15, 31}, {100, 300, 0, 25, -15, 0}, {100, 100, 7, 50, 7, 7}, {990, 10, 0, 95, 0, 60}}) {
    SCOPED_TRACE(c.shoot);
    const RouletteRates rates = Powers::CalcRouletteRates(state, c.shoot, c.keep, GameTeam::Left, c.correction, nullptr);
    EXPECT_EQ(rates.successRate, c.rate);
    EXPECT_EQ(rates.bonusRate, c.bonus);
    EXPECT_EQ(rates.visibleBonusRate, c.visible);
  }

  pitch.defines.Set(ParamType::SpecialMoveRouletteDefaultBonusType, 1);
  SpecialMoveRouletteInfo row;
  // The row offers 8 but stops at 80, so a rate of 75 gets 5 while the visible bonus still shows
  // 8. From close to the goal the full 8 fit.
  row.bonuses[1] = {8, 80, RouletteBonusTelop::Max};
  const auto rates = [&](const SpecialMoveRouletteInfo* info) {
    return Powers::CalcRouletteRates(state, 300, 100, GameTeam::Left, 0, info);
  };
  EXPECT_EQ(rates(&row).bonusRate, 5) << "up to the row's limit";
  EXPECT_EQ(rates(&row).visibleBonusRate, 8);
  EXPECT_EQ(rates(nullptr).bonusRate, 0) << "a missing row gives nothing";
  state.ball.positionShoot = {0, 0, 34};
  EXPECT_EQ(rates(&row).bonusRate, 8) << "from close, the limit is wider";
}

TEST_F(MovePowerTest, MovesCanBeCountedWithOtherTP) {
  CharacterState& character = state.character(shooter);
  move.TPCost = 30;
  character.moves[0] = move;
  character.moveNum = 1;
  character.param.SetTP(10);
  state.turn.playCount = 2;
  EXPECT_EQ(Rules::GetNumUsableSpecialMove(state, shooter, SpecialMoveType::Shoot), 0);
  // The last argument stands in for the character's own TP: 10 do not pay for a cost of 30, but 30
  // do. The state itself is left as it was.
  EXPECT_EQ(Rules::GetNumUsableSpecialMove(state, shooter, SpecialMoveType::Shoot, 30), 1);
  EXPECT_EQ(character.param.TP(), 10);
}
