/*
 * Keeps a character's numbers in one flat table indexed by ValueType, next to a mask with one bit
 * per entry that says which may be set. The named accessors are generated by two macros, and their
 * setters run through Set and Validate. Writing through operator[] or CopyFrom bypasses both the
 * mask and the check for negative values.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

namespace Orvane {

struct CharacterInfo;
struct CharacterParamInfo;

/// The numbers of a character: what it has, or what something adds to it. Rates are whole percents, and ranges and
/// friction hundredths. Setters keep locked and negative values at 0; `values` is the plain table behind them.
struct CharacterParam {
  // Each value is both an index into the table and a bit of the mask, so there may be at most 64.
  // The first eight also have to match the order of the master data cells.
  enum class ValueType : int32_t {
    None = -1, GP, TP, KP, SP, StepPointKick, StepPointDribble, StepPointBlock, StepPointCatch, SpecialMoveRangeShoot,
    SpecialMoveRangeDribble, SpecialMoveRangeBlock, SpecialMoveRangeKeeper, BallThrowRange, PassPowerRate,
    MedalFriction, GKShotSpeedDownRate, DribbleSpeedRate, DamageGivenRate, DamageTakenRate, FirstTPRate, TPChargeRate,
    FlyPassSuccessRate, FieldPositionBonusActivate, FieldPositionBonusUp, ItemEffectRate, TacticsReducedTTP,
    ResistParalysis, ResistBurn, ResistFreeze, ResistSlow, ResistFear, ResistConfusion, ResistDarkness,
    MoveFrictionRate, FirstTTPRate, FirstTurnRate, SecondTurnRate, EXPGetRate, TeamEXPGetRate, MoneyGetRate,
    CharacterGatRate, VictoryItemGetRate, FanGetRate, RankingPointRate, RankingBossBattleItemGetRate, DropItemGetRate,
    DropItemGetFixed, ScoreAttackPointRate, ScoreAttackPointFixed, Num
  };
  static constexpr size_t VALUE_NUM = static_cast<size_t>(ValueType::Num);

  // None is -1 and no valid index.
  int32_t& operator[](ValueType valueType) { return values[static_cast<size_t>(valueType)]; }
  int32_t operator[](ValueType valueType) const { return values[static_cast<size_t>(valueType)]; }
  void Set(ValueType valueType, int32_t value) { (*this)[valueType] = Validate(valueType, value); }
  /// What a setter would keep of the value.
  int32_t Validate(ValueType valueType, int32_t value) const {
    // A refused value does not leave the old one standing: if TP holds 80 and is then locked,
    // setting 50 stores 0. Negative values pass only with `negativeNumberEnabled`, and a lock
    // beats that flag.
    return CanUpdateValue(valueType) && (value >= 0 || negativeNumberEnabled) ? value : 0;
  }

  bool CanUpdateValue(ValueType valueType) const { return (updateValueMask & Bit(valueType)) != 0; }
  void EnableUpdateValue(ValueType valueType) { updateValueMask |= Bit(valueType); }
  // The stored number stays until something writes it again.
  void DisableUpdateValue(ValueType valueType) { updateValueMask &= ~Bit(valueType); }
  /// Locks the pools that the character's aura does not draw from. Locks only add up.
  void UpdateValueMask(const CharacterInfo* characterInfo);

  /// Locks stay.
  void Init() { values = {}; }
  // Mask and sign flag remain those of the target, so a locked entry can take over a number other
  // than 0.
  void CopyFrom(const CharacterParam& characterParam) { values = characterParam.values; }
  /// The two main pools, the two of special auras and the step points.
  void CopyBaseParamFromCharacterParamInfo(const CharacterParamInfo& characterParamInfo);
  // The lowest of the four step points, but at least 0.
  int32_t SearchMinimumStepPoint() const;

#define VALUE(property, Name)                                          \
  int32_t property() const { return (*this)[ValueType::Name]; }        \
  void Set##Name(int32_t value) { Set(ValueType::Name, value); }
// The plain getter gives a factor and the Percentage pair the stored number: 150 reads as 1.5.
#define RATE(property, Name)                                                                \
  float property() const { return static_cast<float>((*this)[ValueType::Name]) / 100.0f; }  \
  int32_t property##Percentage() const { return (*this)[ValueType::Name]; }                 \
  void Set##Name##Percentage(int32_t value) { Set(ValueType::Name, value); }
  // Entries without an accessor, such as ResistBurn or MoneyGetRate, are reached through Set and
  // operator[].
  VALUE(GP, GP)
  VALUE(TP, TP)
  VALUE(KP, KP)
  VALUE(SP, SP)
  VALUE(stepPointKick, StepPointKick)
  VALUE(stepPointDribble, StepPointDribble)
  VALUE(stepPointBlock, StepPointBlock)
  VALUE(stepPointCatch, StepPointCatch)
  VALUE(specialMoveRangeShoot, SpecialMoveRangeShoot)
  VALUE(specialMoveRangeDribble, SpecialMoveRangeDribble)
  VALUE(specialMoveRangeBlock, SpecialMoveRangeBlock)
  VALUE(specialMoveRangeKeeper, SpecialMoveRangeKeeper)
  VALUE(ballThrowRange, BallThrowRange)
  RATE(passPowerRate, PassPowerRate)
  VALUE(medalFriction, MedalFriction)
  RATE(gkShotSpeedDownRate, GKShotSpeedDownRate)
  RATE(dribbleSpeedRate, DribbleSpeedRate)
  RATE(damageGivenRate, DamageGivenRate)
  RATE(damageTakenRate, DamageTakenRate)
  RATE(firstTPRate, FirstTPRate)
  RATE(TPChargeRate, TPChargeRate)
  RATE(flyPassSuccessRate, FlyPassSuccessRate)
  RATE(fieldPositionBonusUpRate, FieldPositionBonusUp)
  RATE(itemEffectRate, ItemEffectRate)
  RATE(tacticsReducedTTP, TacticsReducedTTP)
  RATE(MoveFrictionRate, MoveFrictionRate)
  RATE(firstTTPRate, FirstTTPRate)
  RATE(firstTurnRate, FirstTurnRate)
  RATE(secondTurnRate, SecondTurnRate)
  RATE(expGetRate, EXPGetRate)
  RATE(fanGetRate, FanGetRate)
  RATE(rankingPointRate, RankingPointRate)
  RATE(rankingBossBattleItemGetRate, RankingBossBattleItemGetRate)
  RATE(scoreAttackPointRate, ScoreAttackPointRate)
  VALUE(scoreAttackPointFixed, ScoreAttackPointFixed)
#undef VALUE
#undef RATE

  std::array<int32_t, VALUE_NUM> values{};
  // Neither Init nor CopyFrom changes this.
  bool negativeNumberEnabled = false;
  // At first every entry may be set.
  uint64_t updateValueMask = ~uint64_t{0};

 private:
  // The one must be 64 bits wide, since entries go beyond bit 31. None would shift by a negative
  // count, which is undefined.
  static constexpr uint64_t Bit(ValueType valueType) { return uint64_t{1} << static_cast<int32_t>(valueType); }
};

}  // namespace Orvane
