/*
 * Works out how well a special move succeeds, and how the roulette between shot and keeper stands.
 * The chances start from the character's table, or from certain success, and are shifted by GP,
 * equipment, skills and paralysis. A shift gives to one result what it takes from another, so the
 * sum stays while single chances may leave their range; `CalcSuccessCorrectionParams` settles that
 * at the end, and `ChooseSuccess` relies on the sum. The roulette turns two powers into a share in
 * percent, adds a bonus and keeps both within limits.
 */
#include "framework/Mathf.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/MovePower.h"
#include "match/core/PitchAreas.h"
#include "match/core/Scores.h"
#include "match/core/Searches.h"
#include "match/core/Skills.h"
#include "match/core/Turns.h"

#include <cstdlib>

namespace Orvane {

using Define::EquipmentEffectType;
using Define::ParamType;
using Define::SkillEffectType;
using Define::SpecialMoveDetailType;
using Define::SpecialMoveProbabilityType;
using enum Define::SpecialMoveProbabilityType;

namespace {

// Nothing is clamped here, and a negative amount moves the other way. As calls only add and
// subtract, the shifts by equipment and skills come to the same in whatever order they are made.
void Move(SuccessChances& chances, SpecialMoveProbabilityType from, SpecialMoveProbabilityType to, int32_t amount) {
  chances[to].Probability += amount;
  chances[from].Probability -= amount;
}

// Works for a negative chance too: moving -30 sets the first result to 0 and takes 30 from the
// second. The final correction fills its gaps in this way.
void MoveAll(SuccessChances& chances, SpecialMoveProbabilityType from, SpecialMoveProbabilityType to) {
  Move(chances, from, to, chances[from].Probability);
}

/// The special moves that the effect is for; `None` stands for all.
SpecialMoveDetailType MovesOf(const EquipmentEffect& effect) { return static_cast<SpecialMoveDetailType>(effect.argument); }

void ApplyEquipment(SuccessChances& chances, const EquipmentEffect& effect) {
  const int32_t value = effect.value * 10;
  switch (effect.type) {
    case EquipmentEffectType::SpecialMoveSuccessRate: return Move(chances, Failure, Success, value);
    case EquipmentEffectType::SpecialMoveGreatSuccessRate: return Move(chances, Success, GreatSuccess, value);
    case EquipmentEffectType::SpecialMoveSuperSuccessRate: return Move(chances, Success, SuperSuccess, value);
    case EquipmentEffectType::SpecialMoveFailerRate: return Move(chances, Success, Failure, value);
    default: return;
  }
}

/// False for an effect that does not touch the success.
bool ApplySkill(SuccessChances& chances, const SkillInfo::Effect& effect, int32_t scoreDifference) {
  const int32_t value = effect.value * 10;
  // Being behind counts like being ahead: a value of 3 at a lead of -2 gives 60 thousandths.
  const int32_t byScore = std::abs(scoreDifference * value);
  switch (effect.type) {
    // Fixing and forbidding only set flags, which are read after all the shifts. Where such a
    // skill stands in the list therefore makes no difference.
    case SkillEffectType::FixSuccess: chances[Success].Fixed = true; break;
    case SkillEffectType::FixFailure: chances[Failure].Fixed = true; break;
    case SkillEffectType::FixGreatSuccess: chances[GreatSuccess].Fixed = true; break;
    case SkillEffectType::FixSuperSuccess: chances[SuperSuccess].Fixed = true; break;
    case SkillEffectType::NoSuccess: chances[Success].Enabled = false; break;
    case SkillEffectType::NoFailure: chances[Failure].Enabled = false; break;
    case SkillEffectType::NoGreatSuccess: chances[GreatSuccess].Enabled = false; break;
    case SkillEffectType::NoSuperSuccess: chances[SuperSuccess].Enabled = false; break;
    case SkillEffectType::SuccessRate: Move(chances, Failure, Success, value); break;
    case SkillEffectType::FailureRate: Move(chances, Success, Failure, value); break;
    case SkillEffectType::GreatSuccessRate: Move(chances, Success, GreatSuccess, value); break;
    case SkillEffectType::SuperSuccessRate: Move(chances, Success, SuperSuccess, value); break;
    case SkillEffectType::FailureRateMultiPliedByScore: Move(chances, Success, Failure, byScore); break;
    case SkillEffectType::GreatSuccessRateMultiPliedByScore: Move(chances, Success, GreatSuccess, byScore); break;
    case SkillEffectType::SuperSuccessRateMultiPliedByScore: Move(chances, Success, SuperSuccess, byScore); break;
    default: return false;
  }
  return true;
}

}  // namespace

SuccessChances Powers::CalcSuccessChances(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation,
                                          bool& usedFailureCount) {
  const CharacterState& character = state.character(mine.character);
  const SpecialMoveSuccessProbabilityInfo* info = character.contest.successProbabilityInfo;
  const auto passes = [&](SpecialMoveDetailType detailType) {
    return detailType == SpecialMoveDetailType::None || IsCheckSpecialMoveDetailType(detailType, mine, situation);
  };
  SuccessChances chances;
  chances[Success].Probability = 1000;
  if (info != nullptr) {
    const auto& percents = IsKeeper(character) ? info->GKSuccessProbabilities : info->FPSuccessProbabilities;
    for (size_t i = 0; i < percents.size(); ++i) chances.values[i].Probability = percents[i] * 10;
    // The level counts in thousandths, not in percent. With 60, 20 and 5 percent and level 50,
    // success has 650, great success 200 and super success 50. Failure gets the remaining 100,
    // whatever the table says of it, and falls below 0 when the others exceed 1000.
    chances[Success].Probability += character.level;
    chances[Failure].Probability =
        1000 - (chances[Success].Probability + chances[GreatSuccess].Probability + chances[SuperSuccess].Probability);
  }
  const float restGP = character.maxGP == 0 ? 0 : static_cast<float>(character.param.GP()) / static_cast<float>(character.maxGP);
  // Done before equipment and skills, so that these can bring failure back even when there is
  // plenty of GP.
  if (state.defines->ToHundredth(ParamType::SpecialMoveNoFailureGPRate) <= restGP) MoveAll(chances, Failure, Success);

  for (const EquipmentEffect& effect : character.contest.equipmentEffects)
    if (passes(MovesOf(effect))) ApplyEquipment(chances, effect);

  const int32_t scoreDifference = Scores::GetLead(state, character.team);
  ActiveSkillList list;
  Skills::Search(state, mine.character, list);
  for (const auto& [skillUser, skill] : list) {
    // Chance is allowed here in any case, so each call may use up numbers of the generator, apart
    // from those drawn for the power.
    if (!CheckSkillConditionCleard(state, *skill, mine.character, enemy.character, true)) continue;
    bool acted = false;
    for (size_t i = 0; i < skill->effects.size(); ++i) {
      const SkillInfo::Effect& effect = skill->effects[i];
      // `ApplySkill` has to come last: it changes the chances while it answers, and may do so only
      // when the condition holds and the kind of move fits.
      if (!CheckSkillEffectConditionCleard(state, *skill, i, mine, enemy, situation, skillUser) ||
          !passes(static_cast<SpecialMoveDetailType>(effect.targetRange)) || !ApplySkill(chances, effect, scoreDifference)) {
        continue;
      }
      // One entry for each skill, however many of its effects have acted; the 1 is no percentage.
      if (!acted) mine.power->skillDetailList.push_back({skill->ID, 1, false});
      acted = true;
      usedFailureCount |= effect.activateCondition == Define::SkillActivateCondition::FailureCount;
    }
  }

  const AppliedCondition* paralysis = Rules::FindCondition(character, Define::StatusCondition::Paralysis);
  // Taken before the correction, so a fixed result or a forbidden failure still overrides it.
  if (paralysis != nullptr && paralysis->info != nullptr) Move(chances, Success, Failure, paralysis->info->typeParams[0] * 10);
  CalcSuccessCorrectionParams(chances);
  return chances;
}

void Powers::CalcSuccessCorrectionParams(SuccessChances& chances) {
  // Of several fixed results the best wins and takes the whole thousand. The return then leaves
  // forbidden results unheeded.
  for (const auto type : {SuperSuccess, GreatSuccess, Success, Failure}) {
    if (!chances[type].Fixed) continue;
    for (SuccessParams& params : chances) params.Probability = 0;
    chances[type].Probability = 1000;
    return;
  }
  // Has to come before the next loop, which hands on what success lacks. With success 20, great
  // success -50 and super success 100, success falls to -30 here; the next loop passes that on
  // through great success, and super success ends at 70.
  for (const auto type : {GreatSuccess, SuperSuccess})
    if (chances[type].Probability < 0) MoveAll(chances, type, Success);
  // What is missing is taken from the next better result.
  for (const auto& [from, to] : {std::pair{Failure, Success}, {Success, GreatSuccess}, {GreatSuccess, SuperSuccess}})
    if (chances[from].Probability < 0) MoveAll(chances, from, to);
  // Last, so that no later step can give a forbidden result a new chance.
  for (const auto type : {Failure, GreatSuccess, SuperSuccess})
    if (!chances[type].Enabled) MoveAll(chances, type, Success);
}

SpecialMoveProbabilityType Powers::ChooseSuccess(const SuccessChances& chances, int32_t drawn) {
  int32_t sum = 0;
  // With 650, 200, 50 and 100, numbers up to 649 mean success, up to 849 great success, up to 899
  // super success, and the rest failure.
  for (const auto type : {Success, GreatSuccess, SuperSuccess, Failure}) {
    sum += chances[type].Probability;
    if (sum > drawn) return type;
  }
  return Failure;
}

float Powers::GetSuccessPowerRate(const MatchState& state, const CharacterState& character, SpecialMoveProbabilityType type) {
  const ParamType first =
      IsKeeper(character) ? ParamType::SpecialMovePowerRateSuccess_GK : ParamType::SpecialMovePowerRateSuccess;
  // Counts on from the first parameter, so the rates must stand side by side in the order of
  // `SpecialMoveProbabilityType`.
  return state.defines->ToHundredth(static_cast<ParamType>(+first + +type));
}

int32_t Powers::CalcRouletteCorrection(const CharacterState& character, const MoveParty& party) {
  const MovePower& power = *party.power;
  // A chained shot takes its points from the record of the shot that goes on.
  int32_t points = (power.shootChained && power.shootChainPower != nullptr ? *power.shootChainPower : power).rouletteSuccessFixed;
  for (const EquipmentEffect& effect : character.contest.equipmentEffects) {
    if (effect.type != EquipmentEffectType::RouletteSuccessRate) continue;
    // Here a block counts as both kinds of block.
    const bool fits = MovesOf(effect) == SpecialMoveDetailType::None ||
                      (party.move != nullptr && party.move->info != nullptr
                           ? party.move->info->IsSpecialMoveDetailType(MovesOf(effect))
                           : SpecialMoveInfo::IsSpecialMoveDetailType(party.type, MovesOf(effect)));
    if (fits) points += effect.value;
  }
  return points;
}

int32_t Powers::CalcKeeperShare(int32_t shootPower, int32_t keeperPower) {
  // 300 against a shot of 100 gives 75. Both are converted before they are added, so the sum
  // cannot overflow an integer. One of them must be above 0, which totals of at least 1 ensure.
  return Mathf::RoundToInt(static_cast<float>(keeperPower) / (static_cast<float>(keeperPower) + static_cast<float>(shootPower)) *
                           100.0f);
}

RouletteRates Powers::CalcRouletteRates(const MatchState& state, int32_t shootPower, int32_t keeperPower, GameTeam shootedTeam,
                                        int32_t winningCorrectionRate, const SpecialMoveRouletteInfo* rouletteInfo) {
  const DefineParams& defines = *state.defines;
  const int32_t limitBreak = defines[ParamType::SpecialMoveRouletteRateLimitBreak];
  const int32_t bonusType = defines[ParamType::SpecialMoveRouletteDefaultBonusType];
  const SpecialMoveRouletteInfo::Bonus* bonus =
      rouletteInfo == nullptr || bonusType < 1 || bonusType >= SpecialMoveRouletteInfo::ROULETTE_BONUS_TYPE_MAX
          ? nullptr
          : &rouletteInfo->bonuses[static_cast<size_t>(bonusType)];

  RouletteRates rates;
  const auto setRange = [&](int32_t min, int32_t max) {
    rates.successRateMin = min;
    rates.successRateMax = max;
  };
  if (bonus == nullptr) setRange(defines[ParamType::SpecialMoveRouletteRateMin], defines[ParamType::SpecialMoveRouletteRateMax]);
  else setRange(100 - bonus->correctionRateWinMax, bonus->correctionRateWinMax);

  // Clamped from the keeper's side, then turned to the player's: a share of 75 within the range
  // means 25 when the player's team has shot.
  const int32_t keeperRate = Mathf::Clamp(CalcKeeperShare(shootPower, keeperPower), rates.successRateMin, rates.successRateMax);
  const int32_t rate = shootedTeam == state.myTeam ? 100 - keeperRate : keeperRate;
  rates.successRate = rate;

  const CharacterNo shooter = state.turn.shooted;
  const FieldPenaltyArea area = Areas::GetPenaltyArea(state.turn, Turns::Opponent(shootedTeam));
  const bool fromPenaltyArea = Areas::IsInPenaltyArea(state.pitch, state.ball.positionShoot, area) ||
                               (shooter >= 0 && Areas::IsInPenaltyAreaByCircle(state.pitch, state.object(shooter).position,
                                                                               state.character(shooter).radius, area));

  int32_t bonusRate = 0;
  if (bonus != nullptr) {
    bonusRate = bonus->correctionBonus;
    rates.bonusTelop = +bonus->correctionBonusTelop;
    if (fromPenaltyArea) {
      // Only the bonus can use the wider range, since the success rate has already been clamped to
      // the narrower one.
      setRange(100 - limitBreak, limitBreak);
      rates.bonusTelop = +RouletteBonusTelop::LimitBreak;
    }
  } else {
    const int32_t becomeLimitBreak = defines[ParamType::SpecialMoveRouletteBecomeLimitBreakRate];
    const bool bySum = bonusType == 0;
    const bool high = bySum && rate >= becomeLimitBreak, low = bySum && !high && rate <= 100 - becomeLimitBreak;
    if (high) rates.successRate = limitBreak;
    else if (low) rates.successRate = 100 - limitBreak;
    if (high || low || fromPenaltyArea) setRange(100 - limitBreak, limitBreak);
    // For a rate of 70, 40 / 120 + 1 is 1.333; times 70 that makes 93, so the bonus is 23. A rate
    // of 30 gives the same size, with the sign set below, and 50 gives 0.
    const int32_t larger = std::max(rate, 100 - rate);
    if (bySum)
      bonusRate =
          Mathf::RoundToInt((static_cast<float>(larger - (100 - larger)) / 120.0f + 1.0f) * static_cast<float>(larger)) - larger;
  }

  rates.bonusRate = rate > 50 ? bonusRate : -bonusRate;
  if (rate > 50) rates.visibleBonusRate = bonusRate;
  const auto keepInRange = [&] {
    // Keeps just the part of the bonus that fits: 70 and 23 with a maximum of 80 leave 10. The
    // visible bonus stays at 23.
    rates.bonusRate =
        Mathf::Clamp(rates.successRate + rates.bonusRate, rates.successRateMin, rates.successRateMax) - rates.successRate;
  };
  keepInRange();
  if (winningCorrectionRate != 0) {
    // Comes on top of the bonus already cut: -5 turns the 10 into 5, while without the first cut
    // 23 - 5 would still be cut to 10. The sum may leave the range again, hence the second call.
    rates.bonusRate += winningCorrectionRate;
    rates.visibleBonusRate += winningCorrectionRate;
    keepInRange();
  }
  return rates;
}

}  // namespace Orvane
