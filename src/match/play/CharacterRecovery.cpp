// What gives a character strength back: rests, items, and skills that answer to what happens in the match.
#include "masterdata/Skills.h"
#include "match/core/Pools.h"
#include "match/core/Skills.h"
#include "match/play/Character.h"
#include "match/play/ManagerEvent.h"
#include "match/play/Match.h"

namespace Orvane {

bool Character::RecoverGP(int32_t rate) { return Pools::RecoverGP(state(), rate); }
bool Character::RecoverTP(int32_t rate) { return Pools::RecoverTP(state(), rate); }
// The item is dereferenced here, so it must not be null.
bool Character::GiveItem(const GimmickInfo* itemInfo, float itemRate) { return Pools::GiveItem(state(), *itemInfo, itemRate); }
float Character::GetItemEffectRate() {
  const ManagerEvent::Range manager = ManagerEvent::GetItemPowerRate(GetTeam());
  float bonus = 0;
  // Nothing is drawn from the match's random numbers unless there is a range: min 10 with max 0
  // gives 0.1 outright. With a drawn 15 and an itemEffectRate of 0.1 the result is 1 + 0.1 + 0.15
  // = 1.25.
  if (manager.min + manager.max >= 1) {
    bonus = static_cast<float>(manager.max < 1 ? manager.min : Match().random.NextInt(manager.max, manager.min)) / 100.0f;
  }
  return 1 + state().param.itemEffectRate() + bonus;
}

void Character::PlayEvent(GameEvent gameEvent) {
  using Define::SkillActivateCondition;
  // Whatever is neither HitPenguin nor AddPoint counts as a lost point, so a new event needs its
  // own case here.
  const SkillActivateCondition condition = gameEvent == GameEvent::HitPenguin ? SkillActivateCondition::CornerPenguin
                                           : gameEvent == GameEvent::AddPoint ? SkillActivateCondition::AddPoint
                                                                              : SkillActivateCondition::LostPoint;
  ActiveSkillList skills;
  Skills::Search(Match(), no(), skills);
  for (const ActiveSkillList::Entry& skill : skills) {
    // Each fitting effect is applied in turn, so one skill can refill both pools.
    for (const SkillInfo::Effect& effect : skill.skillInfo->effects) {
      if (effect.activateCondition != condition) continue;
      if (effect.type == Define::SkillEffectType::TPRecovery) RecoverTP(effect.value);
      else if (effect.type == Define::SkillEffectType::GPRecovery) RecoverGP(effect.value);
    }
  }
}

int32_t Character::CalcBallInGoalProbability(const Character* enemyGK) const {
  return Pools::CalcBallInGoalProbability(state(), enemyGK == nullptr ? nullptr : &enemyGK->state());
}
// Multiplies the present velocity, so it must run once per start: a rate of 1.2 applied twice
// makes 1.44.
void Character::CorrectDribbleSpeed() { f_rigidBody->body().velocity *= state().param.dribbleSpeedRate(); }

}  // namespace Orvane
