/*
 * Keeps a special move's ID, experience and limit break count in step, and finds the override
 * moves that a character can start with its team. Experience decides the count: SetNumLimitBreaks
 * turns a wanted count into experience and the master table turns it back. The ID must be set
 * before the experience, because it brings the master record and the upper border. The team search
 * fills the character's list of usable override moves, and each entry remembers the members and
 * moves it came from for the partner methods at the end.
 */
#include "engine/Wrap.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "player/CharacterEntity.h"
#include "player/strength/CharacterStatus.h"

#include <algorithm>
#include <numeric>

namespace Orvane {

using SpecialMove = CharacterEntity::SpecialMove;

namespace {

constexpr int32_t LIMIT_BREAK_COUNT_MAX = Define::CHARACTER_SPECIAL_MOVE_LIMIT_BREAK_MAX - 1;

/// What limit breaks and rates, all in percent, make of a value of the master record. Both steps round up.
int32_t Grown(int32_t value, Define::ParamType rateOfLimitBreak, int32_t limitBreakCount, int32_t rate) {
  // With value 33, count 1 and 10 percent per limit break, 110 * 33 = 3630 becomes 36.3 and then
  // 37. A rate of 120 makes that 44.4 and then 45.
  const int32_t grown = engine::Wrap::Mul(limitBreakCount * Data::GetDefineParam(rateOfLimitBreak) + 100, value);
  const int32_t base = Mathf::CeilToInt(static_cast<float>(grown) / 100.0f);
  return Mathf::CeilToInt(static_cast<float>(rate) * static_cast<float>(base) / 100.0f);
}

int32_t RateOf(const SpecialMove::Rates& rates) { return std::accumulate(rates.begin(), rates.end(), 100); }

}  // namespace

// An unregistered move gives its fields no entity to report to, so its changes do not count as
// something to save. The parent is set before the ID because SetID looks at the parent. ID -1
// marks an empty slot.
SpecialMove::SpecialMove(CharacterEntity* parentCharacter, bool registered)
    : grade(registered ? parentCharacter : nullptr, {.min = 0, .max = 6}), f_ID(registered ? parentCharacter : nullptr),
      f_limitBreakExp(registered ? parentCharacter : nullptr,
                      {.min = 0, .max = Define::CHARACTER_SPECIAL_MOVE_LIMIT_BREAK_EXP_MAX}) {
  SetParentCharacter(parentCharacter);
  SetID(-1);
}

SpecialMove::SpecialMove(CharacterEntity* parentCharacter, bool registered, int32_t ID, int32_t limitBreakCount, int32_t grade)
    : SpecialMove(parentCharacter, registered) {
  SetID(ID);
  // Without a master record SetNumLimitBreaks leaves the count alone, so this line is what sets
  // it. With a record the count is worked out again from the experience.
  SetLimitBreakCount(limitBreakCount);
  this->grade = grade;
  SetNumLimitBreaks(limitBreakCount);
}

void SpecialMove::SetParentCharacter(const CharacterEntity* parentCharacter) {
  if (parentCharacter == nullptr) f_parentCharacter = nullptr;
  else f_parentCharacter = parentCharacter->f_self;
}

// Each field reports one last change, unless it already counts as changed, and then lets go of the
// entity.
void SpecialMove::Unregister() {
  EachField([](auto& field) { field.Destroy(); });
}

void SpecialMove::Init(int32_t ID) {
  SetID(ID);
  f_limitBreakCount = 0;
  grade = 0;
}

void SpecialMove::SetID(int32_t ID) {
  f_ID = ID;
  info = Data::GetSpecialMoveInfo(ID);
  if (info == nullptr) return;
  // The range ends at the total for the highest count, so that experience cannot run past it. The
  // new border applies to values that are set from now on.
  if (const auto* table = Data::GetSpecialMoveExpTableInfo(LIMIT_BREAK_COUNT_MAX))
    if (const int32_t* total = table->totaldExp.At(info->rarity)) f_limitBreakExp.maxValue = *total;
  if (CharacterEntity* parent = parentCharacter()) {
    parent->status().CalcCorrectionSkillOfSpecialMove(*this);
    parent->status().CalcCorrectionPowerUpBoardOfSpecialMove(*this, parent->GetPowerUpBoardDictionary().get());
  }
}

void SpecialMove::SetLimitBreakExp(int32_t limitBreakExp) {
  f_limitBreakExp = limitBreakExp;
  // The count follows from the field, not from the argument, because the field may have cut the
  // value to its range.
  if (info != nullptr) SetLimitBreakCount(ToNumLimitBreaks(info->rarity, f_limitBreakExp));
}

void SpecialMove::SetLimitBreakCount(int32_t limitBreakCount) {
  f_limitBreakCount = std::min(limitBreakCount, LIMIT_BREAK_COUNT_MAX);
}

void SpecialMove::SetNumLimitBreaks(int32_t limitBreakCount) {
  SetLimitBreakExp(info == nullptr ? 0 : ToLimitBreakExp(info->rarity, limitBreakCount));
}

void SpecialMove::AddLimitBreakExp(int32_t limitBreakExp, RewardRoute, bool) {
  const CharacterEntity* parent = parentCharacter();
  if (parent != nullptr && parent->playerDataType == PlayerDataType::Mine)
    SetLimitBreakExp(engine::Wrap::Saturated(f_limitBreakExp.value(), limitBreakExp));
}

// A count of -1 stands for the present one; other values ask what the move would be there.
int32_t SpecialMove::CalcPower(int32_t limitBreakCount) const {
  return CalcPower(info, limitBreakCount == -1 ? f_limitBreakCount : limitBreakCount, RateOf(powerRates));
}

int32_t SpecialMove::CalcCost(int32_t limitBreakCount) const {
  return CalcCost(info, limitBreakCount == -1 ? f_limitBreakCount : limitBreakCount, RateOf(TPCostRates));
}

int32_t SpecialMove::CalcPower(const SpecialMoveInfo* info, int32_t limitBreakCount, int32_t rate) {
  return info == nullptr ? 0 : Grown(info->power, Define::ParamType::SpecialMoveLimitBreakRateOfPoewr, limitBreakCount, rate);
}

int32_t SpecialMove::CalcCost(const SpecialMoveInfo* info, int32_t limitBreakCount, int32_t rate) {
  return info == nullptr ? 0 : Grown(info->TPCost, Define::ParamType::SpecialMoveLimitBreakRateOfCost, limitBreakCount, rate);
}

// Rows must come in rising order of total, since the walk stops at the first total above the
// experience. With totals 0, 10 and 30, experience 25 passes 10, stops at 30 and answers with the
// row of 10. Experience above the last total falls through to 0, which is why SetID limits the
// range.
int32_t SpecialMove::ToNumLimitBreaks(Define::SpecialMoveRarity rarity, int32_t limitBreakExp) {
  const SpecialMoveExpTableInfo* reached = nullptr;
  for (const SpecialMoveExpTableInfo* row : Data::GetSpecialMoveExpTableInfoList()) {
    const int32_t* total = row->totaldExp.At(rarity);
    if (total == nullptr || *total > limitBreakExp) return reached == nullptr ? 0 : reached->count;
    if (*total == limitBreakExp) return row->count;
    reached = row;
  }
  return 0;
}

int32_t SpecialMove::ToLimitBreakExp(Define::SpecialMoveRarity rarity, int32_t limitBreakCount) {
  const auto* row = Data::GetSpecialMoveExpTableInfo(limitBreakCount);
  const int32_t* total = row == nullptr ? nullptr : row->totaldExp.At(rarity);
  return total == nullptr ? 0 : *total;
}

// ---- Slots ----

void CharacterEntity::LearnSpecialMove(int32_t specialMoveID, int32_t specialMoveIndex, RewardRoute, bool) {
  if (playerDataType != PlayerDataType::Mine) return;
  auto& slot = f_specialMoves.at(specialMoveIndex);
  // Others may still hold the old move, so it is cut off from the entity first; what they change
  // in it later is not counted.
  slot->Unregister();
  slot = std::make_shared<SpecialMove>(this, true, specialMoveID, 0, 0);
}

std::shared_ptr<SpecialMove> CharacterEntity::GetSpecialMove(int32_t specialMoveID) const {
  const auto slot = std::ranges::find(f_specialMoves, specialMoveID, [](const auto& move) { return move->ID(); });
  return slot == f_specialMoves.end() ? nullptr : *slot;
}

// ---- Override moves ----

namespace {

/// Looks for the moves that a character can start together with its team.
class OverrideSearch {
 public:
  OverrideSearch(CharacterEntity& holder, TeamMembers team, std::vector<std::shared_ptr<SpecialMove>>& found)
      : f_holder(holder), f_found(found) {
    for (const auto& member : team) {
      if (member == nullptr) continue;
      if (member->ID() == holder.ID()) f_members.insert(f_members.begin(), member);
      else f_members.push_back(member);
    }
    // The holder always takes part: conditions that name none of its moves cannot be met.
    for (const SpecialMoveOverrideConditionInfo* condition : Data::GetSpecialMoveOverrideConditionInfoList())
      if (std::ranges::any_of(holder.specialMoves(), [&](const auto& move) { return Names(*condition, *move); }))
        f_conditions.push_back(condition);
    // The holder stays at index 0, which Found relies on, and only the members behind it change
    // places. If the holder is not in the team, nothing is tried.
    if (!f_members.empty() && f_members[0]->ID() == holder.ID() && !f_conditions.empty()) TryOrders(1);
  }

 private:
  static bool Names(const SpecialMoveOverrideConditionInfo& condition, const SpecialMove& move) {
    return move.ID() != -1 &&
           std::ranges::find(condition.conditions, move.ID(), &SpecialMoveOverrideConditionInfo::Condition::specialMoveID) !=
               condition.conditions.end();
  }

  // Puts the members from depth on into every order by swapping and swapping back: three partners
  // give 6 orders. The order matters because a condition uses only the first numRequiredMember
  // members.
  void TryOrders(size_t depth) {
    if (depth >= f_members.size()) {
      for (const SpecialMoveOverrideConditionInfo* condition : f_conditions) Choose(*condition);
      return;
    }
    for (size_t i = depth; i < f_members.size(); ++i) {
      std::swap(f_members[depth], f_members[i]);
      TryOrders(depth + 1);
      std::swap(f_members[depth], f_members[i]);
    }
  }

  /// The next member brings one of its moves.
  void Choose(const SpecialMoveOverrideConditionInfo& condition) {
    const size_t chosen = f_chosen.size();
    if (chosen == static_cast<size_t>(condition.numRequiredMember)) {
      Found(condition);
      return;
    }
    if (chosen >= f_members.size()) return;
    for (const auto& move : f_members[chosen]->specialMoves()) {
      if (!Names(condition, *move)) continue;
      f_chosen.push_back(move);
      Choose(condition);
      f_chosen.pop_back();
    }
  }

  // Moves that are not required may fill places, but each required one must be among the chosen.
  void Found(const SpecialMoveOverrideConditionInfo& condition) {
    const bool complete = std::ranges::all_of(condition.conditions, [this](const auto& entry) {
      return !entry.required ||
             std::ranges::any_of(f_chosen, [&](const auto& move) { return move->ID() == entry.specialMoveID; });
    });
    if (!complete || f_chosen.empty()) return;
    // Index 0 is the holder, so the override move takes over the count of the holder's own move.
    const int32_t limitBreakCount = f_chosen[0]->limitBreakCount();
    const auto same = std::ranges::find_if(f_found, [&](const std::shared_ptr<SpecialMove>& move) {
      return move->ID() == condition.overrideSpecialMoveID && HasChosenMembers(*move);
    });
    // Different orders reach the same group more than once. Only the entry with the highest count
    // is kept: 4 replaces 2, and on a tie the earlier one stays.
    if (same != f_found.end()) {
      if ((*same)->limitBreakCount() >= limitBreakCount) return;
      f_found.erase(same);
    }
    // Unregistered, since this move is worked out from the team and must not count as a change to
    // save.
    auto move = std::make_shared<SpecialMove>(&f_holder, false, condition.overrideSpecialMoveID, limitBreakCount, 0);
    move->overrideCharacterEntityList.assign(f_members.begin(), f_members.begin() + static_cast<ptrdiff_t>(f_chosen.size()));
    move->overrideSpecialMoveList.assign(f_chosen.begin(), f_chosen.end());
    f_found.push_back(std::move(move));
  }

  bool HasChosenMembers(const SpecialMove& move) const {
    const auto isIn = [&](const std::shared_ptr<CharacterEntity>& member) {
      return std::ranges::any_of(move.overrideCharacterEntityList,
                                 [&](const auto& other) { return other.lock()->ID() == member->ID(); });
    };
    return std::all_of(f_members.begin(), f_members.begin() + static_cast<ptrdiff_t>(f_chosen.size()), isIn);
  }

  CharacterEntity& f_holder;
  std::vector<std::shared_ptr<SpecialMove>>& f_found;
  std::vector<std::shared_ptr<CharacterEntity>> f_members;  // the holder first
  std::vector<const SpecialMoveOverrideConditionInfo*> f_conditions;
  // Entry i is the move of f_members[i]; the size tells how deep Choose has gone.
  std::vector<std::shared_ptr<SpecialMove>> f_chosen;
};

}  // namespace

void CharacterEntity::UpdateOverrideSpecialMove(TeamMembers teamCharacterEntities) {
  // The search compares with what the list already holds, so the results of an earlier team must
  // go first.
  f_usableOverrideSpecialMoveList.clear();
  OverrideSearch(*this, teamCharacterEntities, f_usableOverrideSpecialMoveList);
}

void CharacterEntity::UpdateTeamCorrection(TeamMembers teamCharacterEntities) {
  UpdateOverrideSpecialMove(teamCharacterEntities);
  f_status->CalcCorrectionSkill(teamCharacterEntities);
}

// The holder is in the list as well and is left out by ID. Members that no longer exist are
// skipped, and without a parent the answer is empty.
std::vector<std::shared_ptr<CharacterEntity>> SpecialMove::SearchOverridePartnerCharacters() const {
  std::vector<std::shared_ptr<CharacterEntity>> partners;
  for (const auto& entry : overrideCharacterEntityList) {
    auto member = entry.lock();
    if (member != nullptr && parentCharacter() != nullptr && member->ID() != parentCharacter()->ID())
      partners.push_back(std::move(member));
  }
  return partners;
}

int32_t SpecialMove::CalcTotalStepPointMainOfOverrideCharacter() const {
  if (info == nullptr || parentCharacter() == nullptr || info->type == Define::SpecialMoveType::None) return 0;
  const auto valueType = static_cast<CharacterParam::ValueType>(+CharacterParam::ValueType::StepPointKick + +info->type);
  std::vector<int32_t> values;
  for (const auto& partner : SearchOverridePartnerCharacters()) values.push_back(partner->status().param()[valueType]);
  std::ranges::sort(values, std::greater());
  int32_t sum = parentCharacter()->status().param()[valueType];
  for (size_t i = 0; i < values.size(); ++i) {
    // The strongest partner gets the first rate, the next one the second: values 200 and 80 at
    // rates 0.5 and 0.25 add 100 and 20. The rate parameters must therefore follow each other
    // without gaps.
    const auto rate =
        static_cast<Define::ParamType>(+Define::ParamType::OverrideSpecialMoveCorrectionRate1 + static_cast<int32_t>(i));
    sum += std::max(1, Mathf::RoundToInt(Data::GetDefineParamToHundredth(rate) * static_cast<float>(values[i])));
  }
  return sum;
}

}  // namespace Orvane
