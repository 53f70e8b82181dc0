// What a character brings to contacts and contests, and what they cost it.
#include "figures/CharacterFigure.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/AfterMoves.h"
#include "match/core/ArrowForces.h"
#include "match/core/Pools.h"
#include "match/core/Searches.h"
#include "match/core/Skills.h"
#include "match/core/Turns.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMovePower.h"
#include "player/strength/TeamParam.h"

#include <algorithm>

namespace Orvane {

// The pose is remembered even while there is no figure to show it. Force passes an unchanged pose
// to the figure again.
void Character::SetPose(int32_t poseTypeInGame, bool force) {
  if (f_poseType == poseTypeInGame && !force) return;
  f_poseType = poseTypeInGame;
  if (f_characterFigure) f_characterFigure->SetPose(static_cast<CharacterFigure::PoseTypeInGame>(poseTypeInGame));
}

// Special moves

std::shared_ptr<Character::SpecialMove> Character::SearchSpecialMove(int32_t specialMoveID) const {
  // The character's own moves come before the overrides, so they win if both hold the same ID. The
  // result is null when neither does.
  if (auto own = f_characterEntity->GetSpecialMove(specialMoveID)) return own;
  const auto& overrides = f_characterEntity->usableOverrideSpecialMoveList();
  const auto found = std::ranges::find_if(overrides, [&](const auto& specialMove) { return specialMove->ID() == specialMoveID; });
  return found == overrides.end() ? nullptr : *found;
}

// Takes the price of a move from GP and TP and shows the change; a null move costs nothing.
void Character::ConsumeCostOfSpecialMove(const SpecialMove* specialMove, GaugeDisplayPosition gaugeDisplayPosition,
                                         bool gaugeAutoClose) {
  if (specialMove == nullptr) return;
  const UsableMove move = ToUsableMove(*specialMove, *f_characterEntity);
  CharacterParam& param = state().param;
  // The old values are kept because ShowPoints gets them after the new ones are set.
  const int32_t GP = param.GP(), TP = param.TP();
  // The GP price depends on the match and the character's state, so it goes through the rules,
  // while the TP price is read from the move. With 500 GP and a price of 120, SetGP gets 380.
  param.SetGP(GP - Rules::GetGPCost(Match(), state(), move));
  param.SetTP(TP - move.TPCost);
  ShowPoints(GP, TP, gaugeDisplayPosition, gaugeAutoClose);
}

void Character::SetSpecialMoveSelected(SpecialMoveType type, bool selected) { state().specialMoveSelecteds[type] = selected; }

// True just for a move of the Incarnation category whose condition could be set. It uses the
// variant of GiveStatusCondition that asks neither resistance nor probability.
bool Character::SetSpecialMoveStatusCondition(const SpecialMove* specialMove) {
  return specialMove != nullptr && specialMove->info->category == Define::SpecialMoveCategory::Incarnation &&
         GiveStatusCondition(KAVIR_STATUS_CONDITION_ID);
}

// Damage and speed

float Character::GetTPRecoveryRate(TPRecoveryType type) const { return Pools::GetTPRecoveryRate(Match(), state(), type); }
// The two rates multiply: 0.8 from the state and 0.5 from the parameters leave 0.4.
float Character::SearchBallSpeedDownRate() const { return state().ballSpeedDownRate * state().param.gkShotSpeedDownRate(); }
// Works from the force of a shot pulled to its limit; just the length of that force is handed on.
engine::Vector3 Character::CalcVelocityAfterThrow() const {
  const ArrowForces::PullLimits limits = ArrowForces::GetShotLimits(Match(), no());
  return AfterMoves::CalcVelocityAfterThrow(Match(), no(),
                                            ArrowForces::CalcForce(*Match().defines, limits, limits.max, 0).Length());
}
// Scales the present velocity, so it has to be asked before the body is stopped. A velocity of (0,
// 0, 10) and a rate of 1.5 give (0, 0, 15).
engine::Vector3 Character::CalcDribbleShootPower() const { return f_rigidBody->body().velocity * state().dribbleShootRate; }

int32_t Character::CalcSkillDamageRate(DamageType damageType) const {
  // Skills raise the damage of body contacts, and just for the team whose turn it is. Everything
  // else gets a rate of 0.
  if (damageType != DamageType::HitCharacter || GetTeam() != Turns::PlayingTeam(Match().turn)) return 0;
  ActiveSkillList list;
  Skills::Search(Match(), no(), list);
  int32_t rate = 0;
  for (const auto& [owner, skill] : list) {
    // The avatar state is looked up on the owner of the skill, who need not be the one who hits.
    const bool avatar = Rules::FindCondition(Match().character(owner), Define::StatusCondition::Kavir) != nullptr;
    for (const SkillInfo::Effect& effect : skill->effects) {
      if (effect.type != Define::SkillEffectType::HitDamageRate) continue;
      // Effects add up. With 10 unconditional and 20 for KavirMode, an owner in the avatar state
      // brings 30, any other 10.
      if (avatar || effect.activateCondition != Define::SkillActivateCondition::KavirMode) rate += effect.value;
    }
  }
  return rate;
}

// This character is the one who hits and the target the one who is hit. The result is a number;
// taking it from the target is left to the caller.
int32_t Character::CalcDamage(const Character& target, float speed, DamageType damageType) const {
  return Pools::CalcDamage(Match(), no(), target.no(), speed, CalcSkillDamageRate(damageType));
}

int32_t Character::CalcDamageOfSpecialMove(const Character& target, const SpecialMove* specialMove) const {
  UsableMove move;
  // Without a move this stays at its defaults and a null pointer is passed below instead. Skill
  // rates count as for a body contact in both cases.
  if (specialMove != nullptr) move = ToUsableMove(*specialMove, *f_characterEntity);
  return Pools::CalcDamageOfSpecialMove(Match(), no(), target.no(), specialMove == nullptr ? nullptr : &move,
                                        CalcSkillDamageRate(DamageType::HitCharacter));
}

// Ailments

int32_t Character::GetStatusConditionResist(Define::StatusCondition type) const {
  // Conditions outside this span have no resistance value, and the sums below would pick unrelated
  // parameters for them.
  if (type < Define::StatusCondition::Paralysis || type > Define::StatusCondition::Darkness) return 0;
  // The resistances are found by offset, so they must stand in the same order as the conditions.
  const auto value = static_cast<CharacterParam::ValueType>(+CharacterParam::ValueType::ResistParalysis + +type);
  const TeamParam* teamParam = Playing().game == nullptr ? nullptr : Playing().game->GetTeamParam(GetTeam());
  // Own value, team total and equipment are added: 5, 3 and 2 make 10. Without a game or team
  // parameters the team's share is 0.
  return state().param[value] +
         (teamParam == nullptr ? 0 : teamParam->CalcMainMemberTeamParamValueTotal(value, f_characterEntity.get())) +
         f_characterEntity->GetEquipmentValue(Define::EquipmentEffectType::StatusConditionResist, +type);
}

bool Character::GiveStatusCondition(int32_t statusConditionID, int32_t probability) {
  const StatusConditionInfo* info = Data::GetStatusConditionInfo(statusConditionID);
  if (info == nullptr) return false;
  ConditionChanges changes;
  // Resistance and probability decide here. The display is touched only after success, with the
  // changes that the rules filled in.
  if (!Conditions::Give(Match(), no(), info, GetStatusConditionResist(info->effectType), probability, changes)) return false;
  f_statusCondition.Show(changes);
  return true;
}

// The certain way: neither resistance nor probability is asked, and a known ID is enough for true.
bool Character::GiveStatusCondition(int32_t statusConditionID) {
  if (Data::GetStatusConditionInfo(statusConditionID) == nullptr) return false;
  f_statusCondition.SetStatusCondition(statusConditionID);
  return true;
}

/// The skills of whoever has hit it decide.
Define::StatusCondition Character::GiveStatusCondition(Character& hitCharacter) {
  // Searched for the character that hits, while the condition is given to this one.
  ActiveSkillList list;
  Skills::Search(Match(), hitCharacter.no(), list);
  for (const auto& [owner, skill] : list) {
    for (const SkillInfo::Effect& effect : skill->effects) {
      // For this kind of effect targetRange holds the ID of the condition, with -1 for none, and
      // value holds the probability.
      if (effect.type == Define::SkillEffectType::StatusConditionGrant && effect.targetRange != -1 &&
          GiveStatusCondition(effect.targetRange, effect.value)) {
        // The first condition that takes hold ends the search; one that fails lets the next effect
        // try. The info exists here, since giving fails for an unknown ID.
        return Data::GetStatusConditionInfo(effect.targetRange)->effectType;
      }
    }
  }
  return Define::StatusCondition::None;
}

}  // namespace Orvane
