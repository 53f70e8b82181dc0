/*
 * Works out how strong a move or a plain action is against an opponent, as a base value, a set of
 * percent corrections and a success factor. The functions of `Powers` fill a `MovePower` record
 * from the match state; the methods of the record then turn it into one number and leave the state
 * alone. Filling can draw from `state.random` and change the team's points, so the number and
 * order of calls matter wherever two copies of a match must stay alike. Some corrections are added
 * to what the record already holds, so a record that is used again has to be cleared first.
 */
#include "match/core/MovePower.h"

#include "engine/Wrap.h"
#include "framework/Mathf.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Searches.h"

#include <numeric>

namespace Orvane {

namespace Wrap = engine::Wrap;
using Define::Attribute;
using Define::ParamType;
using Define::SpecialMoveType;
using CorrectionType = MovePower::CorrectionType;

namespace {

// The increase is rounded, not the sum: 250 with 30 percent gives 250 + 75 = 325, and a negative
// percent takes away. `Wrap` stands in for plain operators, where an overflow of `int32_t` would
// be undefined.
int32_t AddPercent(int32_t value, int32_t percent) {
  return Wrap::Add(value, Mathf::RoundToInt(static_cast<float>(Wrap::Mul(value, percent)) / 100.0f));
}

// Follows the GP that the character has now, so the same move weakens as they go down. With 400
// GP, move power 100, level 20 and step power 1.5: (200 + 100 + 20) * 1.5 = 480.
float BasePower(const CharacterState& character, float movePower, float stepPower) {
  return (static_cast<float>(character.param.GP()) * 0.5f + movePower + static_cast<float>(character.level)) * stepPower;
}

// Percent that grow with each partner nearby: three of them at a rate of 5 make 15.
int32_t CalcNearKizunaRate(const MatchState& state, const CharacterState& character) {
  return character.nearKizunaCharacters.Count() * (*state.defines)[ParamType::SpecialMoveKizunaRate];
}

// A percentage of `counterBasePower`: a rate of 120 on 300 gives 360. Equal limits draw nothing,
// so the generator moves on just when they differ; drawing regardless would shift all later
// numbers of the match.
int32_t CalcCounterPower(MatchState& state, const MovePower& power) {
  const int32_t min = (*state.defines)[ParamType::CounterShootBasePowerRateMin];
  const int32_t max = (*state.defines)[ParamType::CounterShootBasePowerRateMax];
  const int32_t rate = min == max ? min : state.random.NextInt(max, min);
  return Mathf::RoundToInt(static_cast<float>(Wrap::Mul(rate, power.counterBasePower)) / 100.0f);
}

/// Bonds strengthen an attribute where it has the advantage, and shield from one where it has not.
int32_t CalcKizunaEffectRate(const CharacterState& character, Attribute moveAttribute, Attribute enemyAttribute) {
  using BondBonus = ContestTraits::BondBonus;
  // An attribute without an entry counts as 0.
  const auto bonus = [&](BondBonus type, Attribute attribute) {
    const int32_t* value = character.contest.bondBonuses[type].At(attribute);
    return value == nullptr ? 0 : *value;
  };
  // With a rate of 1 the comparison yields a mere sign. The character and its move are judged
  // apart, and both can count: a Wind character with a Fire move against Forest gets the
  // `Disadvantage` bonus for Forest and the `SpecialMoveAttribute` bonus for Fire.
  const int32_t ofCharacter = Powers::CompareAttribute(1, character.attribute, enemyAttribute);
  int32_t rate = 0;
  if (ofCharacter > 0) rate += bonus(BondBonus::Attribute, character.attribute);
  if (Powers::CompareAttribute(1, moveAttribute, enemyAttribute) > 0)
    rate += bonus(BondBonus::SpecialMoveAttribute, moveAttribute);
  // Looked up by the enemy's attribute, unlike the two above. A move at a disadvantage gets no
  // such shield, only the character does.
  if (ofCharacter < 0) rate += bonus(BondBonus::Disadvantage, enemyAttribute);
  return rate;
}

}  // namespace

// ---- The record ----

void MovePower::Init() {
  // The list keeps its memory.
  std::vector<SkillDetail> details = std::move(skillDetailList);
  // Clearing keeps the capacity. The list is moved out first because the assignment below would
  // replace it, and its memory, with that of a fresh record.
  details.clear();
  *this = MovePower();
  skillDetailList = std::move(details);
}

// Less than `Init`: distance, success factor, shoot chain and skill details stay as they are.
void MovePower::ResetPower() {
  baseValue = 0;
  attenuationRateOfSkill = 1;
  correctionRates = {};
}

// What is not listed here, such as `moveDistance`, `successPowerRate` and the skill details, stays
// as the target had it. The chained record is not duplicated: both refer to the same one
// afterwards.
void MovePower::CopyTo(MovePower& movePower) const {
  movePower.baseValue = baseValue;
  movePower.attenuationRate = attenuationRate;
  movePower.correctionRates = correctionRates;
  movePower.shootChained = shootChained;
  movePower.shootChainPower = shootChainPower;
  movePower.rouletteSuccessRate = rouletteSuccessRate;
  movePower.rouletteSuccessFixed = rouletteSuccessFixed;
}

// All rates are summed before they are applied once, but for `EnemySkill`, which is taken out
// again because it forms a step of its own. Rates of 20, 10 and an `EnemySkill` of -30 make 100
// into 130 here.
int32_t MovePower::CalcBaseRateValue(int32_t value) const {
  return AddPercent(
      value, std::accumulate(correctionRates.begin(), correctionRates.end(), 0) - correctionRates[CorrectionType::EnemySkill]);
}

// Second step, on the result of the first: 130 with -30 percent becomes 91, whereas one common sum
// would have left 100.
int32_t MovePower::CalcAfterRateValue(int32_t value) const {
  return AddPercent(value, correctionRates[CorrectionType::EnemySkill]);
}

int32_t MovePower::CalcTotalRateValue(int32_t value, bool addEnemySkillEffect) const {
  value = CalcBaseRateValue(value);
  return addEnemySkillEffect ? CalcAfterRateValue(value) : value;
}

// `attenuationRate` is the percentage lost per `FIXED_SCALE_MOVE_DISTANCE`, and the skill factor
// scales that loss. A rate of 10 over twice that distance leaves 0.8, or 0.9 with a skill factor
// of 0.5. Nothing stops the result from falling below 0; `CalcTotalPower` raises the final power
// to 1.
float MovePower::CalcAttenuationRate() const {
  return 1.0f -
         attenuationRateOfSkill * (attenuationRate * (static_cast<float>(moveDistance) / FIXED_SCALE_MOVE_DISTANCE)) / 100.0f;
}

// The order decides the result: distance, rates, success, then the chained shot. A base of 250 at
// 0.8 is 200, 30 percent more is 260, and a success factor of 1.5 makes 390.
int32_t MovePower::CalcTotalPower(const DefineParams& defines, bool successCorrectionEnabled, bool enemySkillEnabled,
                                  bool calcShootChain) const {
  int32_t power = Mathf::RoundToInt(CalcAttenuationRate() * static_cast<float>(Mathf::RoundToInt(baseValue)));
  power = CalcTotalRateValue(power, enemySkillEnabled);
  if (successCorrectionEnabled) power = Wrap::To(successPowerRate * static_cast<float>(power));
  if (shootChained && calcShootChain && shootChainPower != nullptr) {
    // Goes down the whole chain, so a chain must not lead back to itself. Earlier shots count
    // without their success factor and without `EnemySkill`, which the overload below brings in
    // for the directly chained record.
    const int32_t chained = shootChainPower->CalcTotalPower(defines, false, false, true);
    power = Wrap::Add(
        power, Mathf::RoundToInt(defines.ToHundredth(ParamType::SpecialMoveShootChainPowerRate) * static_cast<float>(chained)));
  }
  return std::max(power, 1);
}

// With a chain, the `EnemySkill` rate of the chained record falls on the whole sum, not just on
// its share: 200 plus a share of 50 at -10 percent gives 225.
int32_t MovePower::CalcTotalPower(const DefineParams& defines, bool successCorrectionEnabled, bool calcShootChain) const {
  const int32_t power = CalcTotalPower(defines, successCorrectionEnabled, true, calcShootChain);
  const bool chained = shootChained && calcShootChain && shootChainPower != nullptr;
  return std::max(chained ? shootChainPower->CalcAfterRateValue(power) : power, 1);
}

// Leaves out distance, success, the shoot chain and the remaining rates, such as those of partners
// and of `EnemySkill`.
int32_t MovePower::CalcPowerOfSpecialMoveCard() const {
  return std::max(
      AddPercent(Mathf::RoundToInt(baseValue), GetTotalAttributeBonus() + correctionRates[CorrectionType::SpecialSkill] +
                                                   correctionRates[CorrectionType::StatusCondition]),
      1);
}

// Contains the board's attribute bonus too, since `CalcPower` adds it to
// `AttributeComparisonOfCharacter`.
int32_t MovePower::GetTotalAttributeBonus() const {
  return correctionRates[CorrectionType::AttributeMatch] + correctionRates[CorrectionType::AttributeComparisonOfSpecialMove] +
         correctionRates[CorrectionType::AttributeComparisonOfCharacter];
}

int32_t MovePower::CalcTotalSkillValue() const {
  int32_t value = 0;
  for (const SkillDetail& detail : skillDetailList) value += detail.value;
  return value;
}

// A party without a move, as in a plain action, is known by its `type` alone.
SpecialMoveType MoveParty::moveType() const { return move != nullptr && move->info != nullptr ? move->info->type : type; }

// ---- The calculation ----

int32_t Powers::CompareAttribute(int32_t correctionRate, Attribute myAttribute, Attribute enemyAttribute) {
  // A ring: Wind beats Mountain, Mountain beats Fire, Fire beats Forest, Forest beats Wind. Equal
  // attributes and those opposite in the ring, such as Wind and Fire, give 0.
  const auto beats = [](Attribute a, Attribute b) {
    return (a == Attribute::Wind && b == Attribute::Mountain) || (a == Attribute::Mountain && b == Attribute::Fire) ||
           (a == Attribute::Fire && b == Attribute::Forest) || (a == Attribute::Forest && b == Attribute::Wind);
  };
  return beats(myAttribute, enemyAttribute) ? correctionRate : beats(enemyAttribute, myAttribute) ? -correctionRate : 0;
}

float Powers::CalcBasePower(const CharacterState& character, const UsableMove& move) {
  return BasePower(character, static_cast<float>(move.power), move.stepPower);
}

// Without step points for this type the factor is 0, and so is the whole base, whatever GP and
// level are.
float Powers::CalcNormalBasePower(const CharacterState& character, SpecialMoveType type) {
  const float* stepPower = character.contest.stepPowers.At(type);
  return BasePower(character, MovePower::NORMAL_BASE_POWER, stepPower == nullptr ? 0 : *stepPower);
}

// Needs a move with its `info` and a record in `mine`; the enemy may be missing. Returns whether
// success was rolled, which also means that the team's points have been told of the outcome.
bool Powers::CalcPower(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation,
                       const PowerOptions& options) {
  const DefineParams& defines = *state.defines;
  const CharacterState& character = state.character(mine.character);
  const Attribute moveAttribute = mine.move->info->attribute;
  MovePower& power = *mine.power;
  auto& rates = power.correctionRates;
  bool usedFailureCount = false;

  power.baseValue =
      power.counterShootMode ? static_cast<float>(CalcCounterPower(state, power)) : CalcBasePower(character, *mine.move);
  rates[CorrectionType::AttributeMatch] =
      character.attribute == moveAttribute ? defines[ParamType::SpecialMoveAttributeMatchRate] : 0;
  // Without an enemy the two comparisons and the skills are skipped, and their rates stay as the
  // record had them.
  if (enemy.character >= 0) {
    const Attribute enemyAttribute = state.character(enemy.character).attribute;
    rates[CorrectionType::AttributeComparisonOfCharacter] =
        CompareAttribute(defines[ParamType::SpecialMoveCharacterAttributeComparisonRate], character.attribute, enemyAttribute);
    rates[CorrectionType::AttributeComparisonOfSpecialMove] =
        CompareAttribute(defines[ParamType::SpecialMoveAttributeComparisonRate], moveAttribute, enemyAttribute);
    usedFailureCount = CalcCorrectionRateOfSkill(state, mine, enemy, situation, false, options.randomSkillEnabled);
    rates[CorrectionType::KizunaEffect] += CalcKizunaEffectRate(character, moveAttribute, enemyAttribute);
  }
  // Added, not assigned, so that earlier entries in the record survive. The board bonus below has
  // to follow the comparison above for the same reason: that one assigns and would wipe it out.
  rates[CorrectionType::SpecialSkill] += mine.move->totalPowerRate;
  rates[CorrectionType::NearbyKizunaCharacter] = CalcNearKizunaRate(state, character);
  rates[CorrectionType::AttributeComparisonOfCharacter] += character.contest.boardAttributeBonus;
  const AppliedCondition* kavir = Rules::FindCondition(character, Define::StatusCondition::Kavir);
  if (kavir != nullptr && kavir->info != nullptr) rates[CorrectionType::StatusCondition] += kavir->info->typeParams[0];

  // The neutral factor stands when nothing is rolled, so the total is the same with and without
  // success correction.
  power.successPowerRate = 1;
  power.specialMoveProbabilityType = Define::SpecialMoveProbabilityType::None;
  TeamPoints& points = state.side(character.team).points;
  // In `Kavir` no move fails.
  const bool rolled =
      options.successCorrectionEnabled && !state.rules.IsProhibition(Define::Prohibition::SpecialMoveSuccess) && kavir == nullptr;
  // Draws one number from the match's generator. Peers must therefore agree on the options and the
  // prohibition, or their later draws part.
  if (rolled) {
    const SuccessChances chances = CalcSuccessChances(state, mine, enemy, situation, usedFailureCount);
    power.specialMoveProbabilityType = ChooseSuccess(chances, state.random.NextInt(999, 0));
    power.successPowerRate = GetSuccessPowerRate(state, character, power.specialMoveProbabilityType);
    points.ApplySpecialMoveSuccess(power.specialMoveProbabilityType);
  }
  // Comes last, so that the count is still there for the skills and the chances, and the zero
  // stands whatever the roll has entered.
  if (options.resetSuccessCount && usedFailureCount) points.failureCount = 0;
  return rolled;
}

// Starts from a cleared record, so anything set in it before, such as `counterShootMode`, is lost.
// The reference points into `mine.power` and lasts no longer than that record.
const engine::EnumArray<CorrectionType, int32_t>& Powers::CalcCorrectionRates(MatchState& state, const MoveParty& mine,
                                                                              const MoveParty& enemy, Situation situation,
                                                                              bool successCorrectionEnabled) {
  mine.power->Init();
  CalcPower(state, mine, enemy, situation, {.successCorrectionEnabled = successCorrectionEnabled});
  return mine.power->correctionRates;
}

// Does not clear the record first. The plain sum includes `EnemySkill`, which `CalcTotalRateValue`
// applies separately.
int32_t Powers::CalcCorrectionRateTotal(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation) {
  CalcPower(state, mine, enemy, situation);
  const auto& rates = mine.power->correctionRates;
  return std::accumulate(rates.begin(), rates.end(), 0);
}

// Touches these two entries only; the other rates keep what they held.
void Powers::CalcNormalPower(const MatchState& state, const MoveParty& mine) {
  const CharacterState& character = state.character(mine.character);
  mine.power->baseValue = CalcNormalBasePower(character, mine.type);
  mine.power->correctionRates[CorrectionType::NearbyKizunaCharacter] = CalcNearKizunaRate(state, character);
}

// Passes on a party without a move, so the skills go by `type`. There is no success roll, and
// random skills are off.
void Powers::CalcNormalPower(MatchState& state, const MoveParty& mine, const MoveParty& enemy, bool resetSuccessCount,
                             Situation situation) {
  CalcNormalPower(state, mine);
  const bool usedFailureCount =
      CalcCorrectionRateOfSkill(state, {nullptr, mine.character, mine.power, mine.type}, enemy, situation, false, false);
  if (resetSuccessCount && usedFailureCount) state.side(state.character(mine.character).team).points.failureCount = 0;
}

// An `Incarnation` move is rated with the bonus of `Kavir` while that condition is absent or has
// no turns left. With turns left, only what `CalcPower` has added for it counts.
void Powers::CalcPowerComPreparation(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation) {
  CalcPower(state, mine, enemy, situation);
  const CharacterState& character = state.character(mine.character);
  const AppliedCondition* kavir = Rules::FindCondition(character, Define::StatusCondition::Kavir);
  if (mine.move->info->category == Define::SpecialMoveCategory::Incarnation && (kavir == nullptr || kavir->turnCount < 1))
    mine.power->correctionRates[CorrectionType::StatusCondition] += character.contest.kavirTotalPowerRate;
}

// Looks at the character's own moves, not at the override moves behind them, and passes over those
// it cannot pay for.
int32_t Powers::GetMaxSpecialMovePower(MatchState& state, CharacterNo no, SpecialMoveType type, CharacterNo enemy) {
  const CharacterState& character = state.character(no);
  MovePower power;
  int32_t most = 0;
  for (int32_t i = 0; i < std::min(character.moveNum, CharacterState::OWN_MOVE_NUM); ++i) {
    const UsableMove& move = character.moves[static_cast<size_t>(i)];
    if (move.ID == -1 || move.info == nullptr || move.info->type != type || !Rules::HasCost(state, character, move)) continue;
    // The one record serves all moves; without this the rates of the first would be added to those
    // of the second.
    power.Init();
    CalcPower(state, {&move, no, &power}, {nullptr, enemy}, Situation::None);
    most = std::max(most, power.CalcTotalPower(*state.defines));
  }
  // A total is at least 1, so 0 means that no move qualified. The plain action then counts with
  // its bare base, without any rates.
  return most > 0 ? most : Mathf::RoundToInt(CalcNormalBasePower(character, type));
}

// Renews just what the skills contribute; base value and success roll stay. The result is dropped,
// so `failureCount` is not cleared here.
void Powers::RecalculationVsSkill(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation) {
  CalcCorrectionRateOfSkill(state, mine, enemy, situation, true, true);
}

}  // namespace Orvane
