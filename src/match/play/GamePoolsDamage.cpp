/*
 * Takes GP from characters that are struck or have shot, knocks them over, and refills the GP and
 * TP of a side. A hit comes in through StrikeBySpecialMove or AddDamageOfCharacter, which work out
 * the damage and hand a positive amount to AddDamageGP; there the GP falls, the display is told
 * and the number and burst are played. Falling is a separate step in BlowOffCharacter, so a
 * special move without damage can still fell its target. The price of a plain shot hangs on
 * tempPlayerControlCharacter, which has to be set before ConsumeNormalShotGP and is cleared by it.
 */
#include "match/play/GamePools.h"

#include "assets/SoundPlayers.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Conditions.h"
#include "match/core/Verdicts.h"
#include "match/hud/CharacterGauge.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/MatchDisplay.h"
#include "match/play/MotionDirector.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMove.h"
#include "match/show/BalloonEffects.h"
#include "match/show/CollisionEffects.h"
#include "match/show/PlayEffect.h"

#include <limits>

namespace Orvane {

using Define::ParamType;

namespace {

/// To the attacker.
float CalcBlowOffAngle(const engine::Vector3& position, const engine::Vector3& attackPosition) {
  const float x = attackPosition.x - position.x, z = attackPosition.z - position.z;
  // The same x and z leave no direction, so the marker goes back and BlowOffCharacter pushes with
  // zero force. Otherwise the result is in degrees: an attacker 2 away along +z gives Atan2(2, 0),
  // which is 90.
  return x == 0 && z == 0 ? GamePools::NO_BLOW_OFF_ANGLE : Mathf::Atan2(z, x) * Mathf::Rad2Deg;
}

}  // namespace

/// Hurts, knocks over, and may bring an ailment: the move's own, or with `skillsIncluded` one of the attacker's skills.
void GamePools::StrikeBySpecialMove(Character& attacker, Character& target, const Move& specialMove, const BlowOff& blowOff,
                                    bool skillsIncluded) {
  Define::StatusCondition condition = Define::StatusCondition::None;
  // The move's own ailment goes first. The attacker's skills get their chance only if it did not
  // take and the caller asked for them.
  if (SpecialMove::GiveStatusCondition(target, specialMove)) {
    condition = Data::GetStatusConditionInfo(specialMove.info->statusCondition)->effectType;
  } else if (skillsIncluded) {
    condition = target.GiveStatusCondition(attacker);
  }
  const int32_t damage = attacker.CalcDamageOfSpecialMove(target, &specialMove);
  // The plain shock burst is turned off here, because the next line asks for the burst of the
  // move's element.
  if (damage > 0) AddDamageGP(&target, damage, false, condition);
  if (damage > 0) PlayAttributeEffect(specialMove, attacker, target.GetPosition(), Verdicts::GetCollisionEffectSize(damage));
  target.body().type = RigidBodyType::Dynamic;
  // Whoever is struck falls.
  const Define::BlowOffLevel level = std::max(Verdicts::GetBlowOffLevel(damage), Define::BlowOffLevel::Level1);
  // A given position wins, and blowOff.angle is then not read. Either way the angle has to point
  // to the attacker, since BlowOffCharacter pushes the opposite way.
  const float angle = blowOff.position == nullptr ? blowOff.angle : CalcBlowOffAngle(target.GetPosition(), *blowOff.position);
  BlowOffCharacter(&target, angle, level, true, blowOff.motionPlayed, 0);
}

void GamePools::PlayAttributeEffect(const Move& specialMove, const Character& user, const Vector3& position,
                                    CollisionEffectSize size) {
  const SpecialMoveClipInfo* clipInfo = specialMove.info->GetSpecialMoveClipInfo(user.GetCharacterInfo()->mainSeries);
  // Without clip info for the user's main series there is no burst at all, not even the plain
  // shock.
  if (clipInfo != nullptr) PlayAttributeEffect(clipInfo->attributeEffect, position, size);
}

void GamePools::PlayAttributeEffect(Define::AttributeEffect attribute, const Vector3& position, CollisionEffectSize size) {
  // None still has a burst, the plain shock. There is no default, so a new element needs a case of
  // its own or nothing is played for it.
  switch (attribute) {
    case Define::AttributeEffect::None: return PlayEffect<ShockCollisionEffect>(size, position);
    case Define::AttributeEffect::Fire: return PlayEffect<FireCollisionEffect>(size, position);
    case Define::AttributeEffect::Water: return PlayEffect<WaterCollisionEffect>(size, position);
    case Define::AttributeEffect::Wind: return PlayEffect<WindCollisionEffect>(size, position);
    case Define::AttributeEffect::Soil: return PlayEffect<SoilCollisionEffect>(size, position);
    case Define::AttributeEffect::Thunder: return PlayEffect<ThunderCollisionEffect>(size, position);
    case Define::AttributeEffect::Ice: return PlayEffect<IceCollisionEffect>(size, position);
    case Define::AttributeEffect::Light: return PlayEffect<LightCollisionEffect>(size, position);
    case Define::AttributeEffect::Dark: return PlayEffect<DarkCollisionEffect>(size, position);
  }
}

int32_t GamePools::AddDamageOfCharacter(Character* attackCharacter, Character* targetCharacter, const Vector3& velocity,
                                   CharacterDamageType damageType, Define::StatusCondition statusConditionIcon) {
  // Only the speed along the ground counts. The height is dropped, so a velocity of (3, 9, 4) hits
  // with 5.
  const int32_t damage = attackCharacter->CalcDamage(*targetCharacter, Vector3(velocity.x, 0, velocity.z).Length(), damageType);
  if (damage > 0) AddDamageGP(targetCharacter, damage, true, statusConditionIcon);
  // This is the calculated damage and not the GP lost: a hit of 50 on a target with 30 GP takes 30
  // but returns 50. It is returned even when a prohibition keeps AddDamageGP from taking anything.
  return damage;
}

void GamePools::AddDamageGP(Character* targetCharacter, int32_t damageGP, bool shownShockEffect,
                            Define::StatusCondition statusCondition) {
  if (IsProhibition(Define::Prohibition::CharacterParamIncOrDec)) return;
  CharacterParam& param = targetCharacter->state().param;
  // No more is taken than is left: 30 GP and a damage of 50 make a loss of 30 and end at 0. The
  // loss is also what is shown and what f_game is told.
  const int32_t before = param.GP(), loss = std::min(before, damageGP);
  if (loss == 0) return;
  param.SetGP(before - loss);
  const bool mine = targetCharacter->GetTeam() == WorkArea::GetMyTeam();
  Hud().OnGPChanged(*targetCharacter, mine);
  // In the goal phase the GP has still fallen and the display knows it, but the gauge, the number,
  // the bursts and the report to f_game are left out.
  if (GetPhase() == PHASE_GOAL) return;
  targetCharacter->GetCharacterGuage()->Open(CharacterGauge::StatusType::GP, before, param.GP(),
                                             GaugeDisplayPosition::CharacterCenter, true);
  if (mine) Hud().OnDamaged(*targetCharacter);
  PlayEffect<DamagesNumberEffect>(targetCharacter, -loss, statusCondition);
  f_game.OnDamagedGP(*targetCharacter, loss);
  // Sized by what was really lost, so a heavy hit on a nearly empty target can look small.
  // StrikeBySpecialMove sizes its element burst by the full damage instead.
  const CollisionEffectSize size = Verdicts::GetCollisionEffectSize(loss);
  PlayEffect<OnomatopeCollisionEffect>(size, targetCharacter->GetPosition());
  if (shownShockEffect) PlayEffect<ShockCollisionEffect>(size, targetCharacter->GetPosition());
}

void GamePools::BlowOffCharacter(Character* targetCharacter, float angle, Define::BlowOffLevel level, bool sePlayed,
                                 bool motionPlayed, float forceOffsetZ) {
  // Every refusal comes before the first change, so a target that stays on its feet is left
  // untouched.
  if (targetCharacter == nullptr || level == Define::BlowOffLevel::None || !Playing().characterBlowoffEnabled) return;
  MotionDirector& director = *Playing().motionDirector;
  targetCharacter->DisableStatusConditionEffect();
  // The minus turns the angle to the attacker into a push away from it: at angle 0 the attacker
  // stands towards +x and the force goes to -x. The marker has to be caught before Cos and Sin, as
  // it is no real angle.
  const Vector3 force = angle == NO_BLOW_OFF_ANGLE
                            ? Vector3()
                            : Vector3(Mathf::Cos(angle), 0, Mathf::Sin(angle)) * -Verdicts::GetBlowOffForce(level);
  // The offset comes on top even without a direction, so a target that falls where it stands can
  // still be pushed along z.
  director.AddCharacterMotion(Define::CharacterMotionType::BlowOff, targetCharacter, 0,
                              {force.x, force.y, force.z + forceOffsetZ});
  motionPlayed ? director.Play() : director.Stop();
  targetCharacter->SetBlowOff(true);
  if (sePlayed) SOUND::SE().PLAY(Define::SE::BlowOff);
}

/// Whoever has shot pays for it once the play has ended.
void GamePools::ConsumeNormalShotGP() {
  Character* character = tempPlayerControlCharacter;
  if (character == nullptr) return;
  // Cleared before the prohibition is checked, so a shot is paid for at most once and a free one
  // is not charged later.
  tempPlayerControlCharacter = nullptr;
  if (IsProhibition(Define::Prohibition::CharacterParamIncOrDec)) return;
  const DefineParams& defines = *Match().defines;
  const int32_t correction = Conditions::GetCorrection(character->state(), ConditionCorrection::GPCost);
  // The correction is a percentage on top: 50 with a base cost of 10 gives 1.5 * 10 = 15, and -50
  // gives 5.
  int32_t cost =
      Mathf::RoundToInt((static_cast<float>(correction) / 100 + 1) * static_cast<float>(defines[ParamType::NormalShotUseGP]));
  // The keeper's discount comes after the rounding and cuts off the fraction: a cost of 15 with a
  // reduction of 30 is 10.5, so 10 is paid.
  if (IsKeeper(*character))
    cost = static_cast<int32_t>(static_cast<float>(100 - defines[ParamType::ReduceShotGPConsume_GK]) / 100 *
                                static_cast<float>(cost));
  CharacterParam& param = character->state().param;
  param.SetGP(param.GP() - cost);
  Hud().OnGPChanged(*character, character->GetTeam() == WorkArea::GetMyTeam());
}

bool GamePools::IsEmptyGPOrTP(Team team) const {
  // One character with either pool at exactly 0 is enough. A side without characters gives false.
  return std::ranges::any_of(Turns::Characters(Match(), team), [](const CharacterState& character) {
    return character.param.GP() == 0 || character.param.TP() == 0;
  });
}

void GamePools::RecoveryGPAndTP(Team team) {
  for (CharacterState& character : Turns::Characters(Match(), team)) {
    character.param.SetGP(character.maxGP);
    character.param.SetTP(character.maxTP);
  }
  // Told once, when the whole side is full, and not for each character.
  Hud().OnAllPointsChanged(false);
}

}  // namespace Orvane
