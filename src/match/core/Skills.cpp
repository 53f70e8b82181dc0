/*
 * Works out which skills act on a character, and which of them hold at every moment. Search fills
 * the list in two parts: first the character's own skills in stored order, then those of its side,
 * which are gathered per owner, sorted by ID and thinned where they must not add up. The later
 * steps rest on the earlier ones, as duplicates are found by comparing neighbours.
 */
#include "match/core/Skills.h"

#include "masterdata/Skills.h"
#include "match/core/Turns.h"

#include <algorithm>
#include <span>

namespace Orvane {

using Define::SkillEffectType;
using Define::SkillTarget;

namespace {

std::span<const SkillInfo* const> SkillsOf(const CharacterState& character) {
  return std::span(character.contest.skills).first(static_cast<size_t>(character.contest.skillNum));
}

/// Whether the effect depends on the moment of play.
bool IsSituational(SkillEffectType effectType) {
  using enum SkillEffectType;
  // Relies on the order of the enum: a value inserted between these two counts as situational as
  // well.
  if (effectType >= FixSuccess && effectType <= NoSuperSuccess) return true;
  switch (effectType) {
    case SpecialMovePowerRateMultiPliedByScore:
    case SpecialMovePowerFixedMultiPliedByScore:
    case SpecialMovePowerRateMultiPliedByShotCount:
    case SpecialMovePowerRateMultiPliedByPointCount:
    case ShootBlockPowerRate:
    case ShootBlockPowerFixed:
    case ShootChainPowerRate:
    case ShootChainPowerFixed:
    case FreeBallShootPowerRate:
    case FreeBallShootPowerFixed:
    case ShootSpeedDownerRate:
    case AttributeBonusRate:
    case GPRecovery:
    case TPRecovery:
    case ItemEffectRate:
    case HitDamageRate:
    case FailureRateMultiPliedByScore:
    case GreatSuccessRateMultiPliedByScore:
    case SuperSuccessRateMultiPliedByScore:
    case Random:
    case RemainingGPRate: return true;
    default: return false;
  }
}

}  // namespace

bool Skills::IsAlwaysEnabled(const SkillInfo& skillInfo) {
  // Every effect must pass, so a single one that depends on play moves the whole skill out. A
  // target range other than -1 is accepted only for effects on parameters.
  return skillInfo.target == SkillTarget::Mine && std::ranges::all_of(skillInfo.effects, [](const SkillInfo::Effect& effect) {
           const bool onParameters =
               effect.type == SkillEffectType::ParameterRate || effect.type == SkillEffectType::ParameterFixed;
           return effect.activateCondition == Define::SkillActivateCondition::None &&
                  (effect.targetRange == -1 || onParameters) && !IsSituational(effect.type);
         });
}

bool Skills::Has(const CharacterState& character, int32_t skillID) {
  return std::ranges::any_of(SkillsOf(character), [&](const SkillInfo* skill) { return skill->ID == skillID; });
}

void Skills::Search(const MatchState& state, CharacterNo no, ActiveSkillList& list) {
  list.count = 0;
  // A negative number, such as for nobody, leaves an empty list.
  if (no < 0) return;
  for (const SkillInfo* skill : SkillsOf(state.character(no)))
    if (skill->target == SkillTarget::Mine || skill->target == SkillTarget::Enemy) list.Add(no, skill);

  struct TeamSkill {
    const SkillInfo* info = nullptr;
    int32_t count = 0;
    CharacterNo character = NO_OBJECT;
  };
  // Large enough for a side in which no member carries a skill twice.
  std::array<TeamSkill, SIDE_CHARACTER_NUM * ContestTraits::SKILL_MAX> merged;
  size_t mergedNum = 0;
  const GameTeam team = state.character(no).team;
  for (int32_t i = 0; i < state.side(team).characterNum; ++i) {
    const CharacterNo owner = Turns::ToNo(team, i);
    const size_t first = mergedNum;
    for (const SkillInfo* skill : SkillsOf(state.character(owner))) {
      // A team skill also acts on its owner; an ally skill acts on everyone but its owner.
      if (skill->target != SkillTarget::MyTeam && (skill->target != SkillTarget::MyAlly || owner == no)) continue;
      // Looks only among this owner's entries, so count says how often one member carries the
      // skill. If the first member carries skill 7 twice and the second once, that makes two
      // entries, with counts 2 and 1.
      const auto same = std::find_if(merged.begin() + first, merged.begin() + mergedNum,
                                     [&](const TeamSkill& other) { return other.info->ID == skill->ID; });
      if (same != merged.begin() + mergedNum) ++same->count;
      else merged[mergedNum++] = {skill, 1, owner};
    }
  }
  const std::span<TeamSkill> skills = std::span(merged).first(mergedNum);
  // Few, and mostly in order: equal ones keep the order of their owners.
  for (size_t i = 1; i < skills.size(); ++i)
    for (size_t k = i; k > 0 && skills[k].info->ID < skills[k - 1].info->ID; --k) std::swap(skills[k], skills[k - 1]);
  for (size_t i = 0; i < skills.size(); ++i) {
    // Of one that does not add up, the member who carries it most often stands for all.
    if (i + 1 < skills.size() && skills[i + 1].info->noOverlap && skills[i].info->ID == skills[i + 1].info->ID) {
      // Hands the stronger entry on to the next neighbour, and on equal counts the later owner
      // stays. Counts 2 and 1 therefore end as two list entries under the first member; a skill
      // that adds up would give three.
      if (skills[i + 1].count < skills[i].count) skills[i + 1] = skills[i];
      continue;
    }
    for (int32_t k = 0; k < skills[i].count; ++k) list.Add(skills[i].character, skills[i].info);
  }
}

}  // namespace Orvane
