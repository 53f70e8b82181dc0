#pragma once

#include "masterdata/Characters.h"

#include <array>
#include <cstdint>
#include <vector>

namespace Orvane {

class CharacterEntity;
struct ItemInfo;
struct LevelCapInfo;
enum class StrengtheningEXPType : int32_t;

/// What materials raise: a character's level, or one of its values.
enum class StrengtheningType : int32_t { None = -1, CharacterExp, GP, TP, KP, SP, Kick, Dribble, Block, Catch, All, Num };
/// Experience of each type but `All`. Sums over many materials need the width.
using StrengtheningAmounts = std::array<int64_t, static_cast<size_t>(StrengtheningType::All)>;

struct StrengtheningMaterial {
  int32_t itemID = -1;
  int64_t num = 0;

  bool operator==(const StrengtheningMaterial&) const = default;
};
using StrengtheningMaterials = std::vector<StrengtheningMaterial>;

/// `None` for what is no such material.
StrengtheningType GetStrengthenType(Define::ItemEffectType itemEffectType);
/// Some materials are meant for one position, attribute, club, event or character.
bool CanStrengthen(const CharacterEntity& character, const ItemInfo& material);

/// As much of a value as the rarity lets a character learn.
int32_t GetStrengtheningLimit(Define::Rarity rarity, StrengtheningEXPType type);
StrengtheningAmounts GetStrengthening(const CharacterEntity& character);
/// As far as its rarity and its level cap let it come.
StrengtheningAmounts GetStrengtheningLimits(const CharacterEntity& character);
/// What goes beyond the limits is lost.
void SetStrengthening(CharacterEntity& character, const StrengtheningAmounts& amounts);
void AddStrengthening(CharacterEntity& character, const StrengtheningAmounts& gains);

/// It has learnt all that its level cap allows, and the cap can still be raised.
bool CanReleaseLevelCap(const CharacterEntity& character);
/// What raises the cap next. Null while it cannot be raised.
const LevelCapInfo* GetLevelCapRelease(const CharacterEntity& character);

/// An event, a character or a club that something is meant for. Below 1 it is for everybody.
bool BelongsTo(const CharacterEntity& character, int32_t owner);

/// Materials for a limit break can be meant for one rank, position, club, event or character.
bool CanBreakLimit(const CharacterEntity& character, const ItemInfo& material);
/// What goes beyond the last limit break is lost.
void AddLimitBreakExp(CharacterEntity& character, int64_t exp);

/// In the order in which a character learns them. Those of the two highest ranks are nothing that a player releases.
using CharacterSkills = std::vector<const CharacterSkillInfo::Skill*>;
CharacterSkills GetReleasableSkills(const CharacterEntity& character);
/// What keeps a skill from being released. Of several things the first counts.
enum class SkillObstacle : int32_t { None, Released, Rarity, SkillBefore, Item };
SkillObstacle GetSkillObstacle(const CharacterEntity& character, const CharacterSkills& skills, size_t index);

}  // namespace Orvane
