/*
 * Turns the skills of a character into parameter corrections and into power and TP cost rates for
 * its special moves. Ordinary skills are taken from the released slots, temporary ones from the
 * running match, and special skills depend on the event and the stage. These paths meet in
 * CalcSkillAddParams, which picks the value and the source to correct, while AddRates does the
 * same work for moves. Skills that raise item drops take a path of their own, because their
 * effects are read in groups. Results are stored per source, so one kind can be renewed without
 * the others.
 */
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Stages.h"
#include "match/core/Skills.h"
#include "match/play/Character.h"
#include "match/play/CharacterEntry.h"
#include "match/play/Match.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"

namespace Orvane {

using Define::SkillEffectType;
using ValueType = CharacterParam::ValueType;
using MoveCorrection = CharacterEntity::SpecialMove::CorrectionType;

namespace {

/// Effects that raise one value by a fixed amount.
ValueType ConvertEffectTypeToValueType(SkillEffectType effectType) {
  // None tells the caller that the effect is no plain fixed value. A new effect of that kind needs
  // a line here, or CalcSkillAddParams passes over it silently.
  switch (effectType) {
    case SkillEffectType::ItemEffectRate: return ValueType::ItemEffectRate;
    case SkillEffectType::MoneyGetRate: return ValueType::MoneyGetRate;
    case SkillEffectType::CharacterGatRate: return ValueType::CharacterGatRate;
    case SkillEffectType::VictoryItemGetRate: return ValueType::VictoryItemGetRate;
    case SkillEffectType::FirstTurnRate: return ValueType::FirstTurnRate;
    case SkillEffectType::SecondTurnRate: return ValueType::SecondTurnRate;
    case SkillEffectType::FieldPositionBonusUp: return ValueType::FieldPositionBonusUp;
    case SkillEffectType::TacticsReducedTTP: return ValueType::TacticsReducedTTP;
    case SkillEffectType::MoveFrictionRate: return ValueType::MoveFrictionRate;
    case SkillEffectType::RankingPointRate: return ValueType::RankingPointRate;
    case SkillEffectType::RankingBossBattleItemGetRate: return ValueType::RankingBossBattleItemGetRate;
    case SkillEffectType::ScoreAttackPointRate: return ValueType::ScoreAttackPointRate;
    case SkillEffectType::ScoreAttackPointFixed: return ValueType::ScoreAttackPointFixed;
    case SkillEffectType::DropItemGetRate: return ValueType::DropItemGetRate;
    case SkillEffectType::DropItemGetFixed: return ValueType::DropItemGetFixed;
    default: return ValueType::None;
  }
}

bool IsItemDropBonus(const SkillInfo::Effect& effect) {
  return effect.type == SkillEffectType::DropItemGetRate || effect.type == SkillEffectType::DropItemGetFixed;
}

// The additions in AddRates start from these zeros, so leaving this out would make the rates grow
// with each recalculation.
void InitRates(CharacterEntity::SpecialMove& specialMove, MoveCorrection type) {
  specialMove.powerRates[type] = specialMove.totalPowerRates[type] = specialMove.TPCostRates[type] = 0;
}

bool ActsOn(const SkillInfo::Effect& effect, const SpecialMoveInfo& specialMoveInfo) {
  // A target range of -1 fits moves of any attribute.
  return effect.targetRange == -1 || effect.targetRange == +specialMoveInfo.attribute;
}

void AddRates(CharacterEntity::SpecialMove& specialMove, MoveCorrection type, const SkillInfo& skillInfo) {
  if (specialMove.info == nullptr) return;
  for (const SkillInfo::Effect& effect : skillInfo.effects) {
    if (!ActsOn(effect, *specialMove.info)) continue;
    // Rates of the same kind add up, so skills with 10 and 15 give a move 25.
    if (effect.type == SkillEffectType::TPCostRate) specialMove.TPCostRates[type] += effect.value;
    else if (effect.type == SkillEffectType::SpecialMoveTotalPowerRate) specialMove.totalPowerRates[type] += effect.value;
    else if (effect.type == SkillEffectType::SpecialMovePowerRate) specialMove.powerRates[type] += effect.value;
  }
}

}  // namespace

/// Calls `f(skill)` for the skills that the character has released.
template <class F>
void CharacterStatus::EachEnabledSkill(F&& f) const {
  if (info() == nullptr || info()->skillInfo == nullptr) return;
  for (const CharacterSkillInfo::Skill& slot : info()->skillInfo->skillList) {
    // The flag belongs to the slot and not to the skill, so it is looked up by flagIndex. A slot
    // whose effect has no master data is passed over.
    if (!f_characterEntity->IsSkllEnabled(slot.flagIndex)) continue;
    if (const SkillInfo* skillInfo = Data::GetSkillInfo(slot.effectID)) f(*skillInfo);
  }
}

// The character's corrections come first and the rates of its moves last. The temporary skills are
// renewed too, so a call during a match reflects the current state.
void CharacterStatus::CalcCorrectionSkill(TeamMembers teamCharacters) {
  CalcCorrectionSkillOfCharacter(teamCharacters);
  CalcCorrectionTempSkillOfCharacter();
  if (f_characterEntity == nullptr) return;
  for (const auto& specialMove : f_characterEntity->specialMoves()) CalcCorrectionSkillOfSpecialMove(*specialMove);
}

void CharacterStatus::CalcCorrectionSkill(const TeamParam& teamParam) { CalcCorrectionSkill(teamParam.characterEntities); }

void CharacterStatus::CalcCorrectionSkillOfCharacter(TeamMembers teamCharacters) {
  // One pass over the skills can fill both sources, since CalcSkillAddParams sorts them by target.
  // Clearing only one would let the other pile up.
  InitParamCorrection(CorrectionType::Skill);
  InitParamCorrection(CorrectionType::TeamSkill);
  if (info() == nullptr) return;
  EachEnabledSkill([&](const SkillInfo& skillInfo) {
    CalcSkillEffectOfCharacter(CorrectionType::Skill, skillInfo, teamCharacters);
  });
  CalcTotalParam();
}

void CharacterStatus::CalcSkillEffectOfCharacter(CorrectionType type, const SkillInfo& skillInfo, TeamMembers teamCharacters) {
  // One drop effect makes the whole skill a grouped one. Its entries then hold item IDs and rates,
  // which must not be taken for ordinary effects.
  if (std::ranges::any_of(skillInfo.effects, IsItemDropBonus)) {
    CalcUniqueSkillEffectOfCharacter(type, skillInfo);
    return;
  }
  for (const SkillInfo::Effect& effect : skillInfo.effects)
    if (CheckSkillEffectConditionCleard(effect, teamCharacters)) CalcSkillAddParams(type, effect, skillInfo.target);
}

/// Each group of four names one rate and the items whose drops it raises.
void CharacterStatus::CalcUniqueSkillEffectOfCharacter(CorrectionType type, const SkillInfo& skillInfo) {
  const std::span<const SkillInfo::Effect> effects = skillInfo.effects;
  constexpr size_t SIZE = SpecialSkillInfo::EFFECT_VALUE_NUM;
  // An incomplete group at the end is ignored. The kind of bonus is read from the first entry of
  // the group, so that one has to be a drop effect.
  for (size_t first = 0; first + SIZE <= effects.size(); first += SIZE) {
    const auto group = effects.subspan(first, SIZE);
    if (!IsItemDropBonus(group[0])) continue;
    // The entry marked Value holds the rate for the whole group. With a Value of 20 and ItemID
    // entries 101 and 102, both items get 20. A group without such an entry, or with a negative
    // rate, adds nothing.
    const auto rate = std::ranges::find(group, +Define::SpecialSkillRange::Value, &SkillInfo::Effect::targetRange);
    if (rate == group.end() || rate->value < 0) continue;
    for (const SkillInfo::Effect& effect : group)
      if (effect.targetRange == +Define::SpecialSkillRange::ItemID)
        AddParamCorrectionItemDropBonus(type, ConvertEffectTypeToValueType(group[0].type), effect.value, rate->value);
  }
}

/// Most conditions are met in play; the status only looks at who belongs to the team.
bool CharacterStatus::CheckSkillEffectConditionCleard(const SkillInfo::Effect& skillEffect, TeamMembers teamCharacters) const {
  using enum Define::SkillActivateCondition;
  // Gaps in the list and members without master data do not break the match, but an empty list
  // never counts as one. That is why special skills, which are checked with an empty team, cannot
  // meet an affiliation condition.
  const auto shareAffiliation = [this](TeamMembers members, bool mainOnly) {
    return !members.empty() && std::ranges::all_of(members, [&](const std::shared_ptr<CharacterEntity>& member) {
      return member == nullptr || member->info() == nullptr || (mainOnly && !IsMainMember(member.get())) ||
             member->info()->affiliationNo == info()->affiliationNo;
    });
  };
  switch (skillEffect.activateCondition) {
    case KavirMode: return false;
    case AffiliationMatchTeam: return shareAffiliation(teamCharacters, false);
    case AffiliationMatchMainMember:
      // The main members are expected at the front of the list. The cut is limited to the list's
      // size because first() must not ask for more entries than there are.
      return shareAffiliation(teamCharacters.first(std::min<size_t>(teamCharacters.size(), Define::TEAM_MEMBER_NUM_MAIN)), true);
    default: return true;
  }
}

void CharacterStatus::CalcSkillAddParams(CorrectionType type, const SkillInfo::Effect& effect, Define::SkillTarget target) {
  // What a skill gives to the team reaches the owner's totals and, through the team's sums, everybody else.
  const bool forTeam = target == Define::SkillTarget::MyTeam;
  // Only ordinary skills are moved to TeamSkill. Special and temporary skills keep their own
  // source even when they target the team.
  const CorrectionType ownType = forTeam && type == CorrectionType::Skill ? CorrectionType::TeamSkill : type;
  switch (effect.type) {
    case SkillEffectType::ParameterRate:
      AddParamCorrectionRate(ownType, static_cast<Define::CharacterParameterType>(effect.targetRange), effect.value);
      break;
    case SkillEffectType::ParameterFixed:
      AddParamCorrectionFixed(ownType, static_cast<Define::CharacterParameterType>(effect.targetRange), effect.value);
      break;
    case SkillEffectType::EXPGetRate:
      // Experience has a separate value for the team, so the target is told apart by the value and
      // the source stays as given.
      AddParamCorrectionFixed(type, forTeam ? ValueType::TeamEXPGetRate : ValueType::EXPGetRate, effect.value);
      break;
    case SkillEffectType::FieldPositionBonusActivate:
      AddParamCorrectionFixed(ownType, ValueType::FieldPositionBonusActivate, 1);
      break;
    case SkillEffectType::StatusConditionResist:
      // The range counts from ResistParalysis, so 0 means that one, 2 the second after it, and -1
      // the whole row up to ResistDarkness.
      for (int32_t i = +ValueType::ResistParalysis; i <= +ValueType::ResistDarkness; ++i)
        if (effect.targetRange == -1 || effect.targetRange == i - +ValueType::ResistParalysis)
          AddParamCorrectionFixed(ownType, static_cast<ValueType>(i), effect.value);
      break;
    default:
      if (const ValueType valueType = ConvertEffectTypeToValueType(effect.type); valueType != ValueType::None)
        AddParamCorrectionFixed(ownType, valueType, effect.value);
  }
}

/// Those of its side that act while their owner is in the avatar state.
void CharacterStatus::CalcCorrectionTempSkillOfCharacter() {
  InitParamCorrection(CorrectionType::TempSkill);
  const Character* character = SearchCharacter(f_characterEntity);
  // Outside a match there is no character to search for, so no temporary skill can act.
  if (character == nullptr) return;
  ActiveSkillList skills;
  Skills::Search(Match(), character->no(), skills);
  for (const ActiveSkillList::Entry& skill : skills) {
    const SkillInfo& skillInfo = *skill.skillInfo;
    // Skills that are always enabled, and those with drop bonuses, are left out here. The last
    // test asks for at least one remaining turn of the state on the skill's owner, who need not be
    // the character being calculated.
    if (Skills::IsAlwaysEnabled(skillInfo) || std::ranges::any_of(skillInfo.effects, IsItemDropBonus) ||
        Conditions::GetTurn(Match().character(skill.skillCharacter), Define::StatusCondition::Kavir) < 1) {
      continue;
    }
    // A skill may mix conditions, so the effects are filtered once more. They go directly to
    // CalcSkillAddParams, because CheckSkillEffectConditionCleard turns KavirMode down.
    for (const SkillInfo::Effect& effect : skillInfo.effects)
      if (effect.activateCondition == Define::SkillActivateCondition::KavirMode)
        CalcSkillAddParams(CorrectionType::TempSkill, effect, skillInfo.target);
  }
  CalcTotalParam();
}

void CharacterStatus::CalcCorrectionSkillOfSpecialMove(CharacterEntity::SpecialMove& specialMove) {
  InitRates(specialMove, MoveCorrection::Skill);
  EachEnabledSkill([&](const SkillInfo& skillInfo) {
    // The stored rates have no notion of a condition that comes and goes, so only lasting skills
    // may enter them.
    if (IsSkillAlwaysEnabled(&skillInfo)) AddRates(specialMove, MoveCorrection::Skill, skillInfo);
  });
}

// Collects the sums together with the IDs of the skills behind them and changes nothing in the
// move. A move without info gives empty data.
CharacterStatus::SpecialMoveSkillData CharacterStatus::SearchSpecialMoveSkills(
    const CharacterEntity::SpecialMove& specialMove) const {
  SpecialMoveSkillData data;
  if (specialMove.info == nullptr) return data;
  EachEnabledSkill([&](const SkillInfo& skillInfo) {
    if (!IsSkillAlwaysEnabled(&skillInfo)) return;
    bool acts = false;
    for (const SkillInfo::Effect& effect : skillInfo.effects) {
      if (!ActsOn(effect, *specialMove.info)) continue;
      if (effect.type == SkillEffectType::TPCostRate) data.tpCostRate += effect.value;
      else if (effect.type == SkillEffectType::SpecialMovePowerRate) data.powerRate += effect.value;
      else continue;
      acts = true;
    }
    // Recorded after the loop, so a skill with several fitting effects appears once.
    if (acts) data.skillIDs.push_back(skillInfo.ID);
  });
  return data;
}

/// Calls `f(skill)` for the special skills that act on the stage.
template <class F>
void CharacterStatus::EachSpecialSkill(const StageInfo* stageInfo, F&& f) const {
  // Requires info() and its specialSkillInfo, which callers establish through CanUseSpecialSkill.
  // An ID of -1 is an empty slot; it becomes a null pointer, which the condition check turns down
  // before f is called.
  for (const int32_t ID : info()->specialSkillInfo->specialSkillIDs) {
    const SpecialSkillInfo* skillInfo = ID == -1 ? nullptr : Data::GetSpecialSkillInfo(ID);
    if (IsSpecialSkillConditionSatisfied(skillInfo, stageInfo)) f(*skillInfo);
  }
}

void CharacterStatus::CalcCorrectionSpecialSkill(int32_t eventID, const StageInfo* stageInfo, bool initParamCorrection) {
  // Passing false keeps the parameter entries and adds to them. The rates of the moves are not
  // covered by this switch and start from zero in any case.
  if (initParamCorrection) InitParamCorrection(CorrectionType::SpecialSkill);
  if (f_characterEntity == nullptr) return;
  const bool usable = eventID != -1 && CanUseSpecialSkill(eventID, true);
  if (usable) {
    EachSpecialSkill(stageInfo, [this](const SpecialSkillInfo& skillInfo) {
      CalcSkillEffectOfCharacter(CorrectionType::SpecialSkill, skillInfo, {});
    });
    CalcTotalParam();
  }
  const auto calcMove = [&](CharacterEntity::SpecialMove& specialMove) {
    // Runs before the test for usable, so a move loses its former special skill rates once the
    // event no longer allows them.
    InitRates(specialMove, MoveCorrection::SpecialSkill);
    if (!usable) return;
    EachSpecialSkill(stageInfo, [&](const SpecialSkillInfo& skillInfo) {
      AddRates(specialMove, MoveCorrection::SpecialSkill, skillInfo);
    });
  };
  for (const auto& specialMove : f_characterEntity->specialMoves()) calcMove(*specialMove);
  // Override moves are kept in a list of their own and would miss the rates if only specialMoves()
  // were walked.
  for (const auto& specialMove : f_characterEntity->usableOverrideSpecialMoveList()) calcMove(*specialMove);
}

// The rarity test is optional, so a caller can ask whether the event alone would permit the
// skills. The list of events is consulted only for a real event ID.
bool CharacterStatus::CanUseSpecialSkill(int32_t eventID, bool rarityChecked) const {
  const CharacterSpecialSkillInfo* skills = info() == nullptr ? nullptr : info()->specialSkillInfo;
  if (skills == nullptr) return false;
  if (rarityChecked && f_characterEntity->rarity() < skills->activateCharacterRarity) return false;
  if (eventID != -1 && std::ranges::find(skills->eventIDs, eventID) == skills->eventIDs.end()) return false;
  return Work().IsEventOpening(eventID);
}

// Without a stage nothing is satisfied, not even a skill that has no condition.
bool CharacterStatus::IsSpecialSkillConditionSatisfied(const SpecialSkillInfo* specialSkillInfo, const StageInfo* stageInfo) {
  if (specialSkillInfo == nullptr || stageInfo == nullptr) return false;
  const StageCategory category = stageInfo->category;
  switch (specialSkillInfo->activateCondition) {
    case Define::SpecialSkillActivateCondition::RankingRandomMatch: return category == StageCategory::Ranking;
    case Define::SpecialSkillActivateCondition::RankingBossBattle: return category == StageCategory::RankingBoss;
    case Define::SpecialSkillActivateCondition::StoryMap: return category == StageCategory::Normal;
    case Define::SpecialSkillActivateCondition::StadiumBattle: return category == StageCategory::Stadium;
    case Define::SpecialSkillActivateCondition::RankingBattle:
      return category == StageCategory::Ranking || category == StageCategory::RankingBoss;
    case Define::SpecialSkillActivateCondition::TeamStory: return category == StageCategory::Pickup;
    case Define::SpecialSkillActivateCondition::TrainingGround: return category == StageCategory::TrainingGround;
    case Define::SpecialSkillActivateCondition::StrongEnemy: return category == StageCategory::StrongEnemy;
    case Define::SpecialSkillActivateCondition::EventNoDifficulty: return category == StageCategory::EventNoDifficulty;
    // Conditions that do not name a stage category hold on any stage.
    default: return true;
  }
}

bool CharacterStatus::IsSkillAlwaysEnabled(const SkillInfo* skillInfo) {
  return skillInfo != nullptr && Skills::IsAlwaysEnabled(*skillInfo);
}

}  // namespace Orvane
