/*
 * Keeps a table of corrections to a character's master values and sums it into several parameter
 * vectors. The adding methods only enter rows; CalcTotalParam then rebuilds the totals from
 * f_infoParam, fixed amounts first and percentages after, and hands them to the live values
 * through CopyTotalParamToParam. Because each run starts afresh, removing a row and recalculating
 * undoes its effect completely. AddRate depends on f_fixedParam, which CalcTotalParam fills
 * between its two passes. Item drop bonuses share the table but stay out of the sums and are read
 * by CalcItemDropBonus.
 */
#include "player/strength/CharacterStatus.h"

#include "engine/Wrap.h"
#include "framework/Mathf.h"
#include "masterdata/Data.h"

#include <array>

namespace Orvane {

using engine::Wrap::Add;
using engine::Wrap::Mul;
using ValueType = CharacterParam::ValueType;

namespace {

// The order matters: SlotsOf cuts ranges out of this array by position, with the four pools first
// and the four step points from index 4.
constexpr std::array ALL_BASE_VALUES = {ValueType::GP, ValueType::TP, ValueType::KP, ValueType::SP,
                                        ValueType::StepPointKick, ValueType::StepPointDribble, ValueType::StepPointBlock,
                                        ValueType::StepPointCatch};

/// The slots that a kind of parameter stands for; the first eight kinds and slots have the same numbers.
std::span<const ValueType> SlotsOf(Define::CharacterParameterType parameterType) {
  const std::span<const ValueType> all = ALL_BASE_VALUES;
  // None stands for all eight values here, not for nothing. A kind outside the known ones gets an
  // empty span, so the callers' loops enter no rows. Number 5, for example, yields
  // StepPointDribble alone.
  if (parameterType == Define::CharacterParameterType::None) return all;
  if (parameterType == Define::CharacterParameterType::AllStatus) return all.subspan(4);
  if (+parameterType >= 0 && +parameterType < std::ssize(all)) return all.subspan(static_cast<size_t>(+parameterType), 1);
  return {};
}

// Rows of these two kinds hold an item ID in fixedValue, which must not be summed as if it were an
// amount.
bool IsItemDropBonus(ValueType valueType) {
  return valueType == ValueType::DropItemGetRate || valueType == ValueType::DropItemGetFixed;
}

}  // namespace

// Shared by all characters. While it is false, CalcTotalParam returns at once and the sums keep
// their old contents.
bool CharacterStatus::totalParamAutoCalculated = false;

void CharacterStatus::Init(CharacterEntity* characterEntity) {
  f_characterEntity = characterEntity;
  const CharacterInfo* master = info();
  // Without a master record only the pointer has changed; earlier corrections and sums remain.
  if (master == nullptr) return;
  // The masks are set before any sum is made, since AddFixed and AddRate ask them which slots they
  // may change.
  for (CharacterParam* vector : {&*f_param, &f_totalParam, &f_baseParam, &f_infoParam, &f_fixedParam,
                                 &f_stepPointEqualityParam, &f_storedParam, &f_teamParam, &f_noCorrectionParam})
    vector->UpdateValueMask(master);
  f_paramCorrections.clear();

  using Define::ParamType;
  // f_infoParam is the starting point of every recalculation, so values that corrections build on
  // have to be entered here and not in the totals, which are overwritten.
  f_infoParam.CopyBaseParamFromCharacterParamInfo(master->characterParamInfo);
  f_infoParam.SetSpecialMoveRangeShoot(Data::GetDefineParam(ParamType::SpecialMoveRangeBaseShoot));
  f_infoParam.SetSpecialMoveRangeDribble(Data::GetDefineParam(ParamType::SpecialMoveRangeBaseDribble));
  f_infoParam.SetSpecialMoveRangeBlock(Data::GetDefineParam(ParamType::SpecialMoveRangeBaseBlock));
  f_infoParam.SetSpecialMoveRangeKeeper(Data::GetDefineParam(ParamType::SpecialMoveRangeBaseKeeper));
  f_infoParam.SetBallThrowRange(Data::GetDefineParam(ParamType::GKThrowRangeBase));
  f_infoParam.SetPassPowerRatePercentage(Data::GetDefineParam(ParamType::PassPowerPercentage));
  if (master->physicsInfo != nullptr) f_infoParam.SetMedalFriction(master->physicsInfo->dynamicFriction);
  f_infoParam.SetGKShotSpeedDownRatePercentage(100);
  f_infoParam.SetDribbleSpeedRatePercentage(Data::GetDefineParam(ParamType::DribbleShotVelocityPercentage));
  // Percentages start at 100 so that corrections shift them: a fixed 20 gives 120, and so does a
  // rate of 20, being 20 percent of 100.
  f_infoParam.SetDamageGivenRatePercentage(100);
  f_infoParam.SetDamageTakenRatePercentage(100);

  CalcCorrectionAdjustment();
  CalcCorrectionDifficultyLevel();
  CalcCorrectionRankingBossLevel();
  CalcTotalParam();
}

void CharacterStatus::AddFixed(CharacterParam& characterParam, const ParamCorrection& correction) const {
  if (IsItemDropBonus(correction.valueType) || !characterParam.CanUpdateValue(correction.valueType)) return;
  int32_t& value = characterParam[correction.valueType];
  value = Add(value, correction.fixedValue);
}

// The share is taken from f_fixedParam, not from the vector that receives it, so the order of the
// rates has no influence on their amounts.
void CharacterStatus::AddRate(CharacterParam& characterParam, const ParamCorrection& correction) const {
  if (IsItemDropBonus(correction.valueType) || !characterParam.CanUpdateValue(correction.valueType)) return;
  const int32_t product = Mul(f_fixedParam[correction.valueType], correction.rateValue);
  int32_t amount = Mathf::RoundToInt(static_cast<float>(product) / 100.0f);
  // With a fixed value of 240, a rate of 15 adds 36, or 30 if the limit is 30. The limit only caps
  // gains: a rate of -15 still takes off the full 36.
  if (correction.rateValueLimit > 0) amount = std::min(amount, correction.rateValueLimit);
  int32_t& value = characterParam[correction.valueType];
  value = Add(value, amount);
}

void CharacterStatus::CalcTotalParam() {
  if (!totalParamAutoCalculated) return;
  f_totalParam.CopyFrom(f_infoParam);
  f_baseParam.CopyFrom(f_infoParam);
  f_teamParam.Init();
  for (const ParamCorrection& correction : f_paramCorrections) {
    if (correction.type == CorrectionType::Debug) continue;
    AddFixed(f_totalParam, correction);
    // The base values take only these fixed amounts; the second pass adds no rates to them.
    if (correction.type == CorrectionType::Rarity || correction.type == CorrectionType::Level) AddFixed(f_baseParam, correction);
    if (correction.type == CorrectionType::TeamSkill) AddFixed(f_teamParam, correction);
  }
  // Rates never compound: each is a share of what the fixed corrections have made.
  f_fixedParam.CopyFrom(f_totalParam);
  for (const ParamCorrection& correction : f_paramCorrections) {
    if (correction.rateValue == 0) continue;
    AddRate(f_totalParam, correction);
    // A team skill's percentage is also a share of the character's own fixed values, not of the
    // sum in f_teamParam.
    if (correction.type == CorrectionType::TeamSkill) AddRate(f_teamParam, correction);
  }

  // Characters who are good at everything have more to spend.
  const int32_t minimum = f_totalParam.SearchMinimumStepPoint();
  // The lowest step point is read after the rates, but the bonus itself is not raised by them. If
  // it is 30 and the GP factor is 2, then GP, KP and SP gain 60 each.
  const int32_t equalityGP = Mul(minimum, Data::GetDefineParam(Define::ParamType::StepPointEqualityGP));
  const int32_t equalityTP = Mul(minimum, Data::GetDefineParam(Define::ParamType::StepPointEqualityTP));
  f_stepPointEqualityParam.Init();
  f_stepPointEqualityParam.SetGP(equalityGP);
  f_stepPointEqualityParam.SetTP(equalityTP);
  f_stepPointEqualityParam.SetKP(equalityGP);
  f_stepPointEqualityParam.SetSP(equalityGP);
  f_totalParam.SetGP(Add(f_totalParam.GP(), equalityGP));
  f_totalParam.SetTP(Add(f_totalParam.TP(), equalityTP));
  f_totalParam.SetKP(Add(f_totalParam.KP(), equalityGP));
  f_totalParam.SetSP(Add(f_totalParam.SP(), equalityGP));

  // This comes after the step point bonus and therefore scales it as well.
  if (rankingTicketCorrectionEnabled) {
    for (const ValueType valueType : ALL_BASE_VALUES) {
      // The factor is found by offset, so the RankingTicketCorrection entries must follow one
      // another in the order of the value slots.
      const auto factor = static_cast<Define::ParamType>(+Define::ParamType::RankingTicketCorrectionGP + +valueType);
      f_totalParam.Set(valueType, Mathf::RoundToInt(Data::GetDefineParamToHundredth(factor) *
                                                    static_cast<float>(f_totalParam[valueType])));
    }
  }
  // Negative corrections or a small factor can push a value below its floor, so this has to follow
  // all other steps. GP and TP end at 1 or more, the rest at 0 or more.
  for (const ValueType valueType : ALL_BASE_VALUES) {
    const int32_t floor = valueType == ValueType::GP || valueType == ValueType::TP ? 1 : 0;
    if (f_totalParam[valueType] < floor) f_totalParam.Set(valueType, floor);
  }
  CopyTotalParamToParam();
}

void CharacterStatus::CopyTotalParamToParam() {
  if (totalParamLocked) return;
  // When not synced, copying starts behind the pools, which relies on GP, TP, KP and SP lying
  // before StepPointKick. Everything from there on is still overwritten.
  const size_t first = f_totalParamSynced ? 0 : static_cast<size_t>(ValueType::StepPointKick);
  std::copy(f_totalParam.values.begin() + first, f_totalParam.values.end(), param().values.begin() + first);
}

// Sums the fixed amounts of the listed kinds only, without rates, step point bonus or floors. It
// works even while automatic totals are off. The reference points to a member that the next call
// overwrites.
const CharacterParam& CharacterStatus::CalcNoCorrecionParam() {
  f_noCorrectionParam.CopyFrom(f_infoParam);
  for (const ParamCorrection& correction : f_paramCorrections) {
    switch (correction.type) {
      case CorrectionType::Rarity:
      case CorrectionType::Level:
      case CorrectionType::Strengthening:
      case CorrectionType::LimitBreak:
      case CorrectionType::Skill:
      case CorrectionType::SpecialSkill:
      case CorrectionType::Kizuna:
      case CorrectionType::PowerUpBoard: AddFixed(f_noCorrectionParam, correction); break;
      default: break;
    }
  }
  return f_noCorrectionParam;
}

void CharacterStatus::SetBecameCaptain(bool becameCaptain) {
  f_becameCaptain = becameCaptain;
  CalcCorrectionCaptain(becameCaptain);
}

// Switching on refills the pools from the totals at once, unless the live values are locked.
// Switching off changes no value by itself.
void CharacterStatus::SetTotalParamSynced(bool totalParamSynced) {
  f_totalParamSynced = totalParamSynced;
  if (totalParamSynced) CopyTotalParamToParam();
}

void CharacterStatus::EnableRankingTicketCorrection() {
  rankingTicketCorrectionEnabled = true;
  CalcTotalParam();
}

// The factors are worked into the totals, so only a new calculation from the master values takes
// them out again.
void CharacterStatus::DisableRankingTicketCorrection() {
  rankingTicketCorrectionEnabled = false;
  CalcTotalParam();
}

void CharacterStatus::InitParamCorrection(CorrectionType type) {
  std::erase_if(f_paramCorrections, [type](const ParamCorrection& correction) { return correction.type == type; });
}

// Rows of the same kind and slot are not merged but add up, so a caller that wants to replace an
// amount has to clear the kind first.
void CharacterStatus::AddParamCorrectionFixed(CorrectionType type, ValueType valueType, int32_t fixedValue) {
  if (fixedValue != 0) f_paramCorrections.push_back({.type = type, .valueType = valueType, .fixedValue = fixedValue});
}

void CharacterStatus::AddParamCorrectionRate(CorrectionType type, ValueType valueType, int32_t rateValue,
                                             int32_t rateValueLimit) {
  if (rateValue == 0) return;
  f_paramCorrections.push_back(
      {.type = type, .valueType = valueType, .rateValue = rateValue, .rateValueLimit = rateValueLimit});
}

// Enters one row for each slot: AllStatus with 5 makes four rows, one per step point.
void CharacterStatus::AddParamCorrectionFixed(CorrectionType type, Define::CharacterParameterType parameterType,
                                              int32_t fixedValue) {
  for (const ValueType valueType : SlotsOf(parameterType)) AddParamCorrectionFixed(type, valueType, fixedValue);
}

void CharacterStatus::AddParamCorrectionRate(CorrectionType type, Define::CharacterParameterType parameterType,
                                             int32_t rateValue, int32_t rateValueLimit) {
  if (parameterType == Define::CharacterParameterType::AllStatus) return;  // only fixed amounts reach all step points
  for (const ValueType valueType : SlotsOf(parameterType))
    AddParamCorrectionRate(type, valueType, rateValue, rateValueLimit);
}

// Later rows of the same kind and slot are not seen here, though they still count in the sums.
// After changing the returned row, the caller has to work out the totals.
CharacterStatus::ParamCorrection& CharacterStatus::GetParamCorrection(CorrectionType type, ValueType valueType) {
  for (ParamCorrection& correction : f_paramCorrections)
    if (correction.type == type && correction.valueType == valueType) return correction;
  return f_paramCorrections.emplace_back(ParamCorrection{.type = type, .valueType = valueType});
}

void CharacterStatus::CopyCharacterParamInfoToParamCorrection(CorrectionType type,
                                                              const CharacterParamInfo& characterParamInfo) {
  // Clearing first keeps a repeated call from doubling the amounts.
  InitParamCorrection(type);
  // Cell i goes to slot i, so CHARACTER_PARAM_CELLS must list its cells in the order of the value
  // slots.
  for (size_t i = 0; i < CHARACTER_PARAM_CELLS.size(); ++i)
    AddParamCorrectionFixed(type, static_cast<ValueType>(i), characterParamInfo.*CHARACTER_PARAM_CELLS[i]);
}

void CharacterStatus::StoreParamCorrection(CorrectionType type, bool correctionParamReset) {
  for (ParamCorrection& correction : f_paramCorrections) {
    if (correction.type != type) continue;
    correction.storedFixedValue = correction.fixedValue;
    correction.storedRateValue = correction.rateValue;
    correction.storedRateValueLimit = correction.rateValueLimit;
    // The rows stay in the table with amounts of 0, so that the restore can find them. Storing a
    // second time before restoring would replace the saved amounts with these zeros.
    if (correctionParamReset) correction.fixedValue = correction.rateValue = correction.rateValueLimit = 0;
  }
}

// Rows entered since the last store have saved amounts of 0 and lose their effect here.
void CharacterStatus::RestoreParamCorrection(CorrectionType type) {
  for (ParamCorrection& correction : f_paramCorrections) {
    if (correction.type != type) continue;
    correction.fixedValue = correction.storedFixedValue;
    correction.rateValue = correction.storedRateValue;
    correction.rateValueLimit = correction.storedRateValueLimit;
  }
}

void CharacterStatus::CopyStatus(const CharacterStatus& srcStatus, CorrectionType type, bool plusOnly) {
  // Clearing the kind below would otherwise delete the very rows that are to be copied.
  if (&srcStatus == this) return;
  InitParamCorrection(type);
  for (const ParamCorrection& source : srcStatus.f_paramCorrections) {
    // With plusOnly, one negative amount drops the whole row, even if its other amount is
    // positive.
    if (source.type != type || (plusOnly && (source.fixedValue < 0 || source.rateValue < 0))) continue;
    f_paramCorrections.push_back({.type = type, .valueType = source.valueType, .fixedValue = source.fixedValue,
                                  .rateValue = source.rateValue, .rateValueLimit = source.rateValueLimit});
  }
  CalcTotalParam();
}

void CharacterStatus::CopyToCharacterParamOfFixedCorrection(CharacterParam& characterParam, CorrectionType type) const {
  characterParam.Init();
  // The mask is that of this character, so slots it may not change receive nothing.
  characterParam.UpdateValueMask(info());
  for (const ParamCorrection& correction : f_paramCorrections)
    if (correction.type == type) AddFixed(characterParam, correction);
}

// The shares rest on f_fixedParam as the last CalcTotalParam left it, so the totals must be up to
// date for the result to fit the current table.
void CharacterStatus::CopyToCharacterParamOfRateCorrection(CharacterParam& characterParam, CorrectionType type) const {
  characterParam.Init();
  characterParam.UpdateValueMask(info());
  for (const ParamCorrection& correction : f_paramCorrections)
    if (correction.type == type && correction.rateValue != 0) AddRate(characterParam, correction);
}

void CharacterStatus::AddParamCorrectionItemDropBonus(CorrectionType type, ValueType valueType, int32_t itemID,
                                                      int32_t rateValue, int32_t rateValueLimit) {
  if (rateValue == 0) return;
  // The item ID takes the place of the fixed amount, and GetParamCorrectionItemID reads it back
  // from there.
  f_paramCorrections.push_back({.type = type, .valueType = valueType, .fixedValue = itemID, .rateValue = rateValue,
                                .rateValueLimit = rateValueLimit});
}

// Adds up the rates of all kinds of correction for this item: rows of 10 and 5 give 15, and an
// item without rows gives 0.
int32_t CharacterStatus::CalcItemDropBonus(ValueType valueType, int32_t itemID) const {
  int32_t rate = 0;
  for (const ParamCorrection& correction : f_paramCorrections)
    if (correction.valueType == valueType && GetParamCorrectionItemID(correction) == itemID) rate += correction.rateValue;
  return rate;
}

void CharacterStatus::CalcCorrectionAdjustment() {
  if (info() == nullptr) return;
  CopyCharacterParamInfoToParamCorrection(CorrectionType::Adjustment, info()->adjustmentParamInfo);
  CalcTotalParam();
}

void CharacterStatus::CalcCorrectionDifficultyLevel() {
  if (info() == nullptr) return;
  const auto* difficulty = Data::GetFixedCharacterDifficultyParamInfo(info()->difficultyLevel);
  // A level without a record leaves the rows and totals as they are.
  if (difficulty == nullptr) return;
  CopyCharacterParamInfoToParamCorrection(CorrectionType::DifficultyLevel, difficulty->adjustmentParamInfo);
  CalcTotalParam();
}

void CharacterStatus::CalcCorrectionRankingBossLevel() {
  if (info() == nullptr) return;
  const auto* boss = Data::GetFixedCharacterRankingBossParamInfo(info()->bossLevel);
  if (boss == nullptr) return;
  // Boss corrections are entered under the difficulty kind and so replace any that
  // CalcCorrectionDifficultyLevel made. Init calls this one later, so a boss record wins there.
  CopyCharacterParamInfoToParamCorrection(CorrectionType::DifficultyLevel, boss->adjustmentParamInfo);
  CalcTotalParam();
}

}  // namespace Orvane
