/*
 * Puts status conditions on a character, counts down their turns and reads what they change. The
 * first `conditionNum` entries of `conditions` are in use, in the order they were given. Set,
 * AddTurn and Reset take entries out through Remove, which also reports what ended. A stun lives
 * apart in `restCount`: GetTurn and GetCount look there, and Reset leaves it alone. Entries point
 * to their records, which must outlive them.
 */
#include "match/core/Conditions.h"

#include "masterdata/Skills.h"
#include "match/core/Pools.h"
#include "match/core/Searches.h"

namespace Orvane {

using Define::StatusCondition;

namespace {

/// Conditions of one layer exclude each other.
int32_t GetLayer(StatusCondition type) {
  if (type == StatusCondition::Kavir) return 1;
  // Relies on the numeric order of the enum: whatever lies from Paralysis to Darkness is of one
  // layer. The remaining kinds share -1, so they exclude each other too.
  return type >= StatusCondition::Paralysis && type <= StatusCondition::Darkness ? 0 : -1;
}

/// Which parameter of a condition's record bends what.
struct Correction {
  ConditionCorrection correction;
  StatusCondition type;
  size_t param;
  int32_t sign;
};
constexpr Correction CORRECTIONS[] = {
    {ConditionCorrection::SpecialMoveFailure, StatusCondition::Paralysis, 0, 1},
    {ConditionCorrection::MoveDistance, StatusCondition::Slow, 0, -1},
    {ConditionCorrection::StepPoints, StatusCondition::Fear, 0, -1},
    {ConditionCorrection::TotalPower, StatusCondition::Kavir, 0, 1},
    {ConditionCorrection::GPCost, StatusCondition::Kavir, 1, 1},
};

// Closes the gaps in place: `left` never passes `i`, so nothing unread is overwritten and the
// order stays. `recovered` has two places, so `test` must not match more than two entries.
template <class Test>
ConditionChanges Remove(CharacterState& character, Test test) {
  ConditionChanges changes;
  size_t recovered = 0;
  int32_t left = 0;
  for (int32_t i = 0; i < character.conditionNum; ++i) {
    const AppliedCondition condition = character.conditions[static_cast<size_t>(i)];
    if (test(condition)) changes.recovered[recovered++] = condition.effectType;
    else character.conditions[static_cast<size_t>(left++)] = condition;
  }
  character.conditionNum = left;
  return changes;
}

}  // namespace

ConditionChanges Conditions::Set(CharacterState& character, const StatusConditionInfo* info, int32_t turnCount) {
  if (info == nullptr) return {};
  const int32_t layer = GetLayer(info->effectType);
  ConditionChanges changes =
      Remove(character, [&](const AppliedCondition& condition) { return GetLayer(condition.effectType) == layer; });
  // If the array is still full, the step above took nothing out, so overwriting `changes` loses
  // nothing. Entry 0 is the oldest because new ones are appended.
  if (character.conditionNum == static_cast<int32_t>(character.conditions.size())) {
    const int32_t oldest = character.conditions[0].ID;
    changes = Remove(character, [&](const AppliedCondition& condition) { return condition.ID == oldest; });
  }
  character.conditions[static_cast<size_t>(character.conditionNum++)] = {
      info->ID, turnCount < 0 ? info->turnCount : turnCount, info->effectType, info};
  changes.started = info->effectType;
  return changes;
}

bool Conditions::Give(MatchState& state, CharacterNo no, const StatusConditionInfo* info, int32_t resistance,
                      int32_t probability, ConditionChanges& changes) {
  if (probability <= 0 || info == nullptr) return false;
  // With resistance 20 and probability 50, a draw of 29 takes hold (49), one of 30 does not (50).
  if (resistance + state.random.NextInt(100, 1) >= probability) return false;
  changes = Set(state.character(no), info);
  return true;
}

ConditionChanges Conditions::AddTurn(CharacterState& character) {
  for (int32_t i = 0; i < character.conditionNum; ++i) {
    AppliedCondition& condition = character.conditions[static_cast<size_t>(i)];
    // Burns are charged before Remove runs, so they also cost GP and TP in their last turn. A
    // count of 2 ends at the second call.
    --condition.turnCount;
    if (condition.effectType == StatusCondition::Burn) {
      Pools::RecoverGP(character, -condition.info->typeParams[0]);
      Pools::RecoverTP(character, -condition.info->typeParams[1]);
    }
  }
  return Remove(character, [](const AppliedCondition& condition) { return condition.turnCount < 1; });
}

ConditionChanges Conditions::Reset(CharacterState& character) {
  return Remove(character, [](const AppliedCondition&) { return true; });
}

int32_t Conditions::GetTurn(const CharacterState& character, StatusCondition type) {
  if (type == StatusCondition::Stun) return character.restCount;
  const AppliedCondition* condition = Rules::FindCondition(character, type);
  return condition == nullptr ? 0 : condition->turnCount;
}

int32_t Conditions::GetCount(const CharacterState& character) {
  return character.conditionNum + (character.restCount > 0 ? 1 : 0);
}

StatusCondition Conditions::GetShown(const CharacterState& character, int32_t index) {
  using enum StatusCondition;
  // `index` goes down only at a kind with turns left: with Burn and Kavir, 0 gives Burn, 1 gives
  // Kavir and 2 gives None.
  for (const StatusCondition type : {Paralysis, Burn, Freeze, Slow, Fear, Confusion, Darkness, Stun, Kavir})
    if (GetTurn(character, type) > 0 && index-- == 0) return type;
  return None;
}

int32_t Conditions::GetCorrection(const CharacterState& character, ConditionCorrection correction) {
  int32_t sum = 0;
  for (int32_t i = 0; i < character.conditionNum; ++i) {
    const AppliedCondition& condition = character.conditions[static_cast<size_t>(i)];
    for (const Correction& row : CORRECTIONS) {
      if (row.correction == correction && row.type == condition.effectType)
        sum += row.sign * condition.info->typeParams[row.param];
    }
  }
  return sum;
}

}  // namespace Orvane
