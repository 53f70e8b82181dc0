/*
 * Applies strengthening materials to a character: experience, parameter values, limit breaks,
 * level caps and skills. Amounts travel as arrays indexed by StrengtheningType, and current
 * values, limits and gains share that layout, so they can be added and clamped entry by entry. The
 * Can functions test whether a material fits, while SetStrengthening and AddLimitBreakExp write to
 * the character and cap what they write.
 */
#include "player/Strengthening.h"

#include "framework/Define.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "masterdata/Items.h"
#include "player/CharacterEntity.h"
#include "player/Reward.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr size_t EXP = static_cast<size_t>(StrengtheningType::CharacterExp),
                 FIRST_VALUE = static_cast<size_t>(StrengtheningType::GP);
/// From here on a number names a character, below it a club.
constexpr int32_t FIRST_CHARACTER_ID = 400000001;

// Shifts the index so that GP becomes 0. This relies on both enums listing the values in the same
// order from GP on.
StrengtheningEXPType ValueOf(size_t type) { return static_cast<StrengtheningEXPType>(type - FIRST_VALUE); }
}  // namespace

StrengtheningType GetStrengthenType(Define::ItemEffectType itemEffectType) {
  using enum Define::ItemEffectType;
  switch (itemEffectType) {
    case StrengtheningOfCharacterEXP: return StrengtheningType::CharacterExp;
    case StrengtheningOfKick: return StrengtheningType::Kick;
    case StrengtheningOfDribble: return StrengtheningType::Dribble;
    case StrengtheningOfBlock: return StrengtheningType::Block;
    case StrengtheningOfCatch: return StrengtheningType::Catch;
    case StrengtheningOfGP: return StrengtheningType::GP;
    case StrengtheningOfTP: return StrengtheningType::TP;
    case StrengtheningOfKP: return StrengtheningType::KP;
    case StrengtheningOfSP: return StrengtheningType::SP;
    // Limit break materials end up here too, so CanStrengthen refuses them; CanBreakLimit handles
    // them.
    default: return StrengtheningType::None;
  }
}

bool CanStrengthen(const CharacterEntity& character, const ItemInfo& material) {
  const CharacterInfo* info = character.info();
  if (info == nullptr || GetStrengthenType(material.itemEffectType) == StrengtheningType::None) return false;
  // For attribute and position, -1 means that any will do. The amount must be positive.
  const auto& [amount, attribute, fieldPosition, owner, unused4, unused5] = material.itemEffectTypeParam;
  if (amount <= 0 || (attribute != -1 && attribute != +info->attribute) ||
      (fieldPosition != -1 && fieldPosition != +info->fieldPosition))
    return false;
  return BelongsTo(character, owner);
}

int32_t GetStrengtheningLimit(Define::Rarity rarity, StrengtheningEXPType type) {
  const RarityInfo* rarityInfo = Data::GetRarityInfo(rarity);
  if (rarityInfo == nullptr) return Define::CHARACTER_STRENGTHENING_EXP_MAX;
  const auto cell = CHARACTER_PARAM_CELLS[static_cast<size_t>(type)];
  // Below Kick this number is the limit itself. From Kick on it counts steps and serves as an
  // index: 10 picks steps[10], whose total experience is the limit. An index outside the table
  // falls back to the general maximum, as does a rarity without a row.
  const int32_t limit = rarityInfo->numLimitStrengthenings.*cell;
  if (type < StrengtheningEXPType::Kick) return limit;
  const auto& steps = Data::GetStrengtheningExpInfoList();
  return limit >= 0 && limit < std::ssize(steps) ? steps[limit]->totalParamExp.*cell : Define::CHARACTER_STRENGTHENING_EXP_MAX;
}

StrengtheningAmounts GetStrengthening(const CharacterEntity& character) {
  StrengtheningAmounts amounts{};
  amounts[EXP] = character.exp();
  // Entries that are neither EXP nor from FIRST_VALUE on keep their 0.
  for (size_t type = FIRST_VALUE; type < amounts.size(); ++type) amounts[type] = character.GetStrengtheningExps(ValueOf(type));
  return amounts;
}

StrengtheningAmounts GetStrengtheningLimits(const CharacterEntity& character) {
  StrengtheningAmounts limits{};
  limits[EXP] = character.maxExp();
  for (size_t type = FIRST_VALUE; type < limits.size(); ++type)
    limits[type] = GetStrengtheningLimit(character.rarity(), ValueOf(type));
  return limits;
}

void SetStrengthening(CharacterEntity& character, const StrengtheningAmounts& amounts) {
  const StrengtheningAmounts limits = GetStrengtheningLimits(character);
  const auto within = [&](size_t type) {
    // The upper bound is raised to at least 0, because std::clamp is undefined when it lies below
    // the lower one. With a limit of 500, 620 becomes 500 and -20 becomes 0.
    return static_cast<int32_t>(std::clamp<int64_t>(amounts[type], 0, std::max<int64_t>(limits[type], 0)));
  };
  character.SetExp(within(EXP));
  for (size_t type = FIRST_VALUE; type < amounts.size(); ++type) character.SetStrengtheningExps(ValueOf(type), within(type));
}

// Gains above a limit are lost: 480 plus 140 under a limit of 500 leaves 500.
void AddStrengthening(CharacterEntity& character, const StrengtheningAmounts& gains) {
  StrengtheningAmounts amounts = GetStrengthening(character);
  std::ranges::transform(amounts, gains, amounts.begin(), std::plus());
  SetStrengthening(character, amounts);
}

bool CanReleaseLevelCap(const CharacterEntity& character) {
  return character.exp() == character.maxExp() && character.levelCap() < Define::CHARACTER_LEVEL_CAP_MAX;
}

const LevelCapInfo* GetLevelCapRelease(const CharacterEntity& character) {
  const RarityInfo* rarityInfo = Data::GetRarityInfo(character.rarity());
  // The present cap is the index of its next release, so a cap of 0 reads the first entry.
  // CanReleaseLevelCap has to pass before the access, as it keeps the index below
  // CHARACTER_LEVEL_CAP_MAX. The pointer leads into master data and is not the caller's to free.
  return rarityInfo != nullptr && CanReleaseLevelCap(character)
             ? &rarityInfo->levelCapInfos[static_cast<size_t>(character.levelCap())]
             : nullptr;
}

// An owner below 1 means everybody. Events are tried before the number ranges, so a number that
// names an event is never taken for a club or character. Otherwise 400000007 fits only the
// character with that ID, and 12 only members of club 12. With an owner of 1 or more, info() must
// not be null.
bool BelongsTo(const CharacterEntity& character, int32_t owner) {
  if (owner < 1) return true;
  if (Data::GetEventInfo(owner) != nullptr) return owner == character.info()->eventID;
  return owner == (owner >= FIRST_CHARACTER_ID ? character.ID() : character.info()->affiliationNo);
}

bool CanBreakLimit(const CharacterEntity& character, const ItemInfo& material) {
  if (character.info() == nullptr || material.itemEffectType != Define::ItemEffectType::StrengtheningOfLimitBreakEXP)
    return false;
  // The second parameter is a rarity here, whereas CanStrengthen reads it as an attribute.
  const auto& [amount, rarity, fieldPosition, owner, unused4, unused5] = material.itemEffectTypeParam;
  return amount > 0 && (rarity == -1 || rarity == +character.rarity()) &&
         (fieldPosition == -1 || fieldPosition == +character.info()->fieldPosition) && BelongsTo(character, owner);
}

// The sum is formed in 64 bits and capped before the cast, so a large gain cannot overflow.
void AddLimitBreakExp(CharacterEntity& character, int64_t exp) {
  character.SetLimitBreakExp(
      static_cast<int32_t>(std::min<int64_t>(character.limitBreakExp() + exp, character.maxLimitBreakExp())));
}

// Keeps the order of the master data, on which GetSkillObstacle depends. The pointers refer to
// that data and own nothing.
CharacterSkills GetReleasableSkills(const CharacterEntity& character) {
  CharacterSkills skills;
  if (character.info() == nullptr || character.info()->skillInfo == nullptr) return skills;
  for (const CharacterSkillInfo::Skill& skill : character.info()->skillInfo->skillList)
    if (skill.rarity <= Define::Rarity::S && Data::GetSkillInfo(skill.effectID) != nullptr) skills.push_back(&skill);
  return skills;
}

// The first obstacle in this order is the one reported, so a missing item shows up only once
// rarity and the skill before are settled. The index must lie within the list.
SkillObstacle GetSkillObstacle(const CharacterEntity& character, const CharacterSkills& skills, size_t index) {
  const CharacterSkillInfo::Skill& skill = *skills[index];
  if (character.IsSkllEnabled(skill.flagIndex)) return SkillObstacle::Released;
  if (character.rarity() < skill.rarity) return SkillObstacle::Rarity;
  // The predecessor is taken from the filtered list, so a skill left out by GetReleasableSkills
  // blocks nothing.
  if (index > 0 && !character.IsSkllEnabled(skills[index - 1]->flagIndex)) return SkillObstacle::SkillBefore;
  const auto& [itemID, count] = skill.needItems.front();
  // Only the first needed item counts. An ID of -1 always reports Item; needing 3 and having 2
  // does as well.
  return itemID == -1 || Reward::GetNumPossessions(itemID) < count ? SkillObstacle::Item : SkillObstacle::None;
}

}  // namespace Orvane
