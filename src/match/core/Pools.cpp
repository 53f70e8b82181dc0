/*
 * Works out how much GP and TP characters lose or regain, and writes the regained amounts into
 * their pools. The damage functions only return a number and leave it to the caller to apply.
 * Recovery by percent and by item goes through Add, which keeps a pool between empty and full,
 * while TP for shots goes through AddTP, which also obeys the match rules. Keepers have their own
 * reductions and recovery rates.
 */
#include "match/core/Pools.h"

#include "framework/Define.h"
#include "framework/Mathf.h"
#include "masterdata/Fields.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Turns.h"

#include <algorithm>

namespace Orvane {

using Define::ParamType;

namespace {

using ValueType = CharacterParam::ValueType;

/// For field players, then for keepers.
using ForBoth = std::array<ParamType, 2>;

// Looked up by TPRecoveryType, so the rows must stay in the order of that enum. The last two have
// no keeper variant and repeat the same define.
constexpr engine::EnumArray<TPRecoveryType, ForBoth> TP_RECOVERY_DEFINES{{{
    {ParamType::TPRecoveryRateOfBallHitFirst, ParamType::TPRecoveryRateOfBallHitFirst_GK},
    {ParamType::TPRecoveryRateOfBallHitSecondAndLater, ParamType::TPRecoveryRateOfBallHitSecondAndLater_GK},
    {ParamType::TPRecoveryRateOfShotMine, ParamType::TPRecoveryRateOfShotMine_GK},
    {ParamType::TPRecoveryRateOfShotOther, ParamType::TPRecoveryRateOfShotOther_GK},
    {ParamType::TPRecoveryRateOfDribbleMyTeamCharacter, ParamType::TPRecoveryRateOfDribbleMyTeamCharacter_GK},
    {ParamType::TPRecoveryRateOfGKThrow, ParamType::TPRecoveryRateOfGKThrow},
    {ParamType::TPRecoveryTurnStart, ParamType::TPRecoveryTurnStart},
}}};

// The define is a percentage taken off: 30 leaves a keeper 70% of the damage. Field players take
// it in full.
float ReducedForKeeper(const MatchState& state, const CharacterState& target, ParamType reduction, float damage) {
  return IsKeeper(target) ? damage * static_cast<float>(100 - (*state.defines)[reduction]) / 100.0f : damage;
}

/// Up to a full pool. True when it has changed.
bool Add(CharacterState& character, ValueType pool, int32_t max, int32_t amount) {
  // A gain is cut to the room left: with 90 of 100, adding 30 adds 10. A loss stops at 0.
  const int32_t current = character.param[pool];
  amount = std::min(amount, max - current);
  character.param.Set(pool, std::max(current + amount, 0));
  return amount != 0;
}

// The rate refers to the full pool, not to what is left: 10 on a maximum of 200 is 20 points.
// Comparing before and after makes a loss return false.
bool Recover(CharacterState& character, ValueType pool, int32_t max, int32_t rate) {
  const int32_t before = character.param[pool];
  Add(character, pool, max, Mathf::RoundToInt(static_cast<float>(rate) / 100.0f * static_cast<float>(max)));
  return character.param[pool] > before;
}

}  // namespace

int32_t Pools::CalcDamage(const MatchState& state, CharacterNo attacker, CharacterNo target, float speed, int32_t skillRate) {
  const CharacterState &a = state.character(attacker), &b = state.character(target);
  // Equal GP gives 1.5. A target without GP gets the bare 0.5, which also avoids dividing by zero.
  const float strength =
      b.param.GP() < 1 ? 0.5f : static_cast<float>(a.param.GP()) / static_cast<float>(b.param.GP()) + 0.5f;
  const float damage = ReducedForKeeper(
      state, b, ParamType::ReduceHitDamage_GK,
      speed / 10 * strength * (a.weight / b.weight) * a.param.damageGivenRate() * b.param.damageTakenRate());
  // Rounded before the skills are added and again after. At speed 20 with equal GP and weight and
  // rates of 1, the damage is 2 * 1.5 = 3, and a skillRate of 100 makes it 6.
  const float rounded = Mathf::Round(damage);
  return std::min(Mathf::RoundToInt(static_cast<float>(skillRate + 100) / 100.0f * rounded), Define::DAMAGE_MAX);
}

int32_t Pools::CalcDamageOfSpecialMove(const MatchState& state, CharacterNo attacker, CharacterNo target,
                                       const UsableMove* move, int32_t skillRate) {
  const CharacterState &a = state.character(attacker), &b = state.character(target);
  // These values stand for a contest without a move. The skillRate has an effect for dribble moves
  // only, which also get a minimum added on top.
  float effort = 1, rate = 1;
  int32_t least = 0;
  if (move != nullptr) {
    effort = static_cast<float>(move->limitBreakCount) * static_cast<float>(move->info->TPCost);
    if (move->info->type == Define::SpecialMoveType::Dribble) {
      least = (*state.defines)[ParamType::SpecialMoveDribbleDamageMinValue];
      rate = state.defines->ToHundredth(ParamType::SpecialMoveDribbleDamageRate) * (static_cast<float>(skillRate + 100) / 100.0f);
    }
  }
  // GP of the attacker counts double against that of the target. With equal weights, an effort of
  // 100 and 100 GP on both sides, this is (100 + 100) / 20 = 10 before rates and keeper reduction.
  const float damage = ReducedForKeeper(
      state, b, ParamType::ReduceSpecialMoveLoseDamage_GK,
      a.param.damageGivenRate() *
          ((a.weight / b.weight * effort - static_cast<float>(b.param.GP() - 2 * a.param.GP())) / 20) *
          b.param.damageTakenRate());
  return std::min(least + Mathf::RoundToInt(rate * Mathf::Round(damage)), Define::DAMAGE_MAX);
}

bool Pools::RecoverGP(CharacterState& character, int32_t rate) {
  return Recover(character, ValueType::GP, character.maxGP, rate);
}
bool Pools::RecoverTP(CharacterState& character, int32_t rate) {
  return Recover(character, ValueType::TP, character.maxTP, rate);
}

bool Pools::GiveItem(CharacterState& character, const GimmickInfo& item, float itemRate) {
  // The item gives points, not a percentage of the pool as in Recover.
  const int32_t amount = Mathf::RoundToInt(static_cast<float>(item.skillParam) * itemRate);
  switch (item.skill) {
    case Define::GimmickSkill::RecoveryGP: return Add(character, ValueType::GP, character.maxGP, amount);
    case Define::GimmickSkill::RecoveryTP: return Add(character, ValueType::TP, character.maxTP, amount);
    default: return false;
  }
}

void Pools::AddTP(const MatchState& state, CharacterState& character, int32_t TP) {
  if (state.rules.IsProhibition(Define::Prohibition::CharacterParamIncOrDec)) return;
  // The inner max keeps the upper bound from falling below 0, since std::clamp needs ordered
  // bounds.
  character.param.SetTP(std::clamp(character.param.TP() + TP, 0, std::max(character.maxTP, 0)));
}

void Pools::AddTPAtShot(MatchState& state, GameTeam team, CharacterNo shot) {
  for (int32_t i = 0; i < state.side(team).characterNum; ++i) {
    // The loop counts within the side, while characters are looked up by their number in the
    // match. The gain depends on the maximum TP of each, so it can differ between teammates.
    const CharacterNo no = Turns::ToNo(team, i);
    AddTP(state, state.character(no), CalcTPAtShot(state, state.character(no), no == shot));
  }
}

int32_t Pools::CalcTPAtShot(const MatchState& state, const CharacterState& character, bool shot) {
  const float rate = GetTPRecoveryRate(state, character, shot ? TPRecoveryType::ShotMine : TPRecoveryType::ShotOther);
  return Mathf::RoundToInt(rate * static_cast<float>(character.maxTP));
}

float Pools::GetTPRecoveryRate(const MatchState& state, const CharacterState& character, TPRecoveryType type) {
  return state.defines->ToHundredth(TP_RECOVERY_DEFINES[type][IsKeeper(character) ? 1 : 0]);
}

int32_t Pools::CalcBallInGoalProbability(const CharacterState& shooter, const CharacterState* keeper) {
  const auto skill = [](const CharacterState& character, int32_t stepPoint) {
    // A character without a GP maximum has no skill, which avoids dividing by zero.
    if (character.maxGP == 0) return 0.0f;
    return static_cast<float>(character.param.GP()) / static_cast<float>(character.maxGP) * static_cast<float>(stepPoint) * 100;
  };
  // No keeper, or one with no GP or no catch points, means a certain goal. Otherwise a shooter at
  // full GP with 3 kick points has 300, a keeper at half GP with 4 catch points has 200, and 300 /
  // 600 gives 50.
  const float keeping = keeper == nullptr ? 0 : skill(*keeper, keeper->param.stepPointCatch());
  // A keeper counts three times.
  return keeping == 0 ? 100 : Mathf::RoundToInt(skill(shooter, shooter.param.stepPointKick()) / (keeping * 3) * 100);
}

}  // namespace Orvane
