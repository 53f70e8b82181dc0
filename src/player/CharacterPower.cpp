/*
 * Adds up what a character's growth is worth in power, and changes that growth for a time, either
 * down towards another character's power or to a forced level and rarity. Both ways store the
 * growth in the same single copy first and exclude each other through two flags, and each has a
 * method that sets it back. The power limit cuts special moves first, then strengthening, limit
 * breaks and levels, measuring the total power as it goes and handing on what is still owed. The
 * last methods raise a character to its highest values without storing anything.
 */
#include "framework/Mathf.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "masterdata/Growth.h"
#include "player/CharacterEntity.h"
#include "player/strength/BasePower.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"

#include <algorithm>
#include <limits>

namespace Orvane {

// ---- Power ----

int32_t CharacterEntity::CalcTotalPower(const CharacterEntity& character) {
  return TeamParam::CalcCharacterPower(&character, true);
}

// Entry i of CHARACTER_PARAM_CELLS must belong to ValueType i. Values that the character cannot
// update are left out, and a null record gives 0.
int32_t CharacterEntity::CalcCharacterParamInfoPower(const CharacterParamInfo* characterParamInfo) const {
  int32_t power = 0;
  for (size_t i = 0; characterParamInfo != nullptr && i < CHARACTER_PARAM_CELLS.size(); ++i)
    if (f_status->baseParam().CanUpdateValue(static_cast<CharacterParam::ValueType>(i)))
      power += characterParamInfo->*CHARACTER_PARAM_CELLS[i];
  return power;
}

int32_t CharacterEntity::CalcLevelPower(const LevelUpParamInfo* levelUpParamInfo, bool totalParamUsed) const {
  if (levelUpParamInfo == nullptr) return 0;
  return CalcCharacterParamInfoPower(&(totalParamUsed ? levelUpParamInfo->totalParam : levelUpParamInfo->param)[rarity()]);
}

int32_t CharacterEntity::CalcLimitBreakPower(const LimitBreakUpInfo* limitBreakUpInfo, int32_t limitBreakCount,
                                             bool totalParamUsed) const {
  const auto* row = limitBreakUpInfo == nullptr ? nullptr : limitBreakUpInfo->paramInfoDictionary.Find(limitBreakCount);
  return row == nullptr ? 0 : CalcCharacterParamInfoPower(totalParamUsed ? &row->totalParam : &row->param);
}

int32_t CharacterEntity::CalcSpecialMovePower() const {
  int32_t power = 0;
  for (const auto& move : f_specialMoves)
    if (move->ID() != -1) power += CalcBasePowerToInt(*move, *this, true);
  return power;
}

// ---- Power limit ----

int32_t CharacterEntity::CalcPowerLimitReduceValue(const CharacterEntity* limitPowerCharacter, float magnification) const {
  // -1 means that nothing has to be reduced, also once the limit is in force. With a limit
  // character of 1000 and a factor of 1.5, a power of 1700 answers 200 and a power of 1500 answers
  // -1.
  if (limitPowerCharacter == nullptr || limitPowerCharacter->ID() == -1 || ID() == -1 || f_powerLimitUsed) return -1;
  const int32_t power = CalcTotalPower(*this);
  const int32_t limit = Mathf::RoundToInt(static_cast<float>(CalcTotalPower(*limitPowerCharacter)) * magnification);
  return limit < power ? power - limit : -1;
}

bool CharacterEntity::IsCharacterPowerLimitOver(const CharacterEntity* limitPowerCharacter, float magnification) const {
  return CalcPowerLimitReduceValue(limitPowerCharacter, magnification) > 0;
}

void CharacterEntity::CalcCharacterPowerLimit(const CharacterEntity* limitPowerCharacter, float magnification) {
  // Level force stores into the same copy, so limiting on top of it would overwrite the growth to
  // go back to.
  if (f_powerLimitUsed || f_levelForceUsed || CalcPowerLimitReduceValue(limitPowerCharacter, magnification) < 1) return;
  StoreCharacterParams();
  ReduceSpecialMove(*limitPowerCharacter, magnification);
  // Asked again, because the special moves may have given enough already.
  ReduceCharacterPower(CalcPowerLimitReduceValue(limitPowerCharacter, magnification));
  // The flag must come last: once it is set, CalcPowerLimitReduceValue answers -1 and the line
  // above would reduce nothing.
  f_powerLimitUsed = true;
}

// Rarity, level cap and skills are stored too, but the limit does not change them, so they are not
// set back here.
void CharacterEntity::ResetCharacterPowerLimit() {
  if (!f_powerLimitUsed) return;
  SetExp(f_savedGrowth.exp);
  SetLimitBreakExp(f_savedGrowth.limitBreakExp);
  RestoreStrengthening();
  f_powerLimitUsed = false;
}

/// No move may be more than the other's best one, times the factor.
void CharacterEntity::ReduceSpecialMove(const CharacterEntity& limitPowerCharacter, float magnification) {
  int32_t best = 0;
  for (const auto& move : limitPowerCharacter.f_specialMoves)
    if (move->ID() != -1) best = std::max(best, move->limitBreakCount());
  // Counts start at 0 but the factor applies to levels from 1: a best count of 3 and a factor of
  // 1.5 give 4 * 1.5 = 6, so count 5 is still allowed.
  const int32_t most = Mathf::FloorToInt(static_cast<float>(best + 1) * magnification) - 1;
  for (const auto& move : f_specialMoves)
    if (move->ID() != -1 && move->limitBreakCount() > most) move->SetNumLimitBreaks(most);
}

/// Levels, limit breaks and strengthening give in proportion to what they have brought. What strengthening cannot give
/// limit breaks must, and then levels.
void CharacterEntity::ReduceCharacterPower(int32_t reduceValue) {
  if (reduceValue <= 0 || f_info == nullptr) return;
  const auto levelPower = static_cast<float>(
      CalcLevelPower(Data::GetLevelUpParamInfo(f_info->growthType, f_info->growthSpeed, f_level), true));
  const auto limitBreakPower =
      static_cast<float>(CalcLimitBreakPower(Data::GetLimitBreakUpInfo(f_info->fieldPosition), f_limitBreakCount, true));
  const auto strengtheningPower =
      static_cast<float>(CharacterStatus::CalcStrengtheningTotalPower(rarity(), GetStrengtheningExps()));
  const float whole = levelPower + limitBreakPower + strengtheningPower;
  if (whole > 0) {
    const auto share = [&](float power) { return Mathf::CeilToInt(power / whole * static_cast<float>(reduceValue)); };
    // These lines must keep their order, as each goal needs what the part before it gave. Levels
    // worth 400, limit breaks 200 and strengthening 200 share a goal of 100 as 50, 25 and 25. If
    // strengthening gives 20, limit breaks owe 30; if they give 40, levels owe 50 + 30 - 40 = 40.
    const int32_t ofStrengthening = share(strengtheningPower);
    const int32_t ofLimitBreaks = share(limitBreakPower) + ofStrengthening - ReduceStrengthening(ofStrengthening);
    const int32_t ofLevels = share(levelPower) + ofLimitBreaks - ReduceLimitBreak(ofLimitBreaks);
    ReduceCharacterLevel(ofLevels);
  }
  // Runs after the cuts, because they may have lowered the TP that the cost of a move is held
  // against.
  ReduceSpecialMoveTpOver();
}

// These three lower their part step by step until the power has fallen far enough, and answer by how much it has.

int32_t CharacterEntity::ReduceStrengthening(int32_t reduceValue) {
  const RarityInfo* rarityInfo = Data::GetRarityInfo(rarity());
  if (reduceValue < 1 || rarityInfo == nullptr) return 0;
  StrengtheningExps points;
  for (size_t i = 0; i < points.size(); ++i) {
    const bool allowed = f_status->baseParam().CanUpdateValue(static_cast<CharacterParam::ValueType>(i));
    const auto type = static_cast<StrengtheningEXPType>(i);
    // KP and SP take part only when the character can update them; the other kinds do in any case.
    if (allowed || (type != StrengtheningEXPType::KP && type != StrengtheningEXPType::SP))
      points[type] = CharacterStatus::CalcStrengtheningParameter(type, *rarityInfo, f_strengtheningExps[i]);
  }
  const int32_t steps = std::min(std::ranges::max(points), POWERSYNC_STRENGTH_DIV_COUNT);
  const int32_t before = CalcTotalPower(*this);
  int32_t reduced = 0;
  for (int32_t step = 1; step <= steps && reduced < reduceValue; ++step) {
    for (size_t i = 0; i < points.size(); ++i) {
      const float width = static_cast<float>(points.values[i]) / static_cast<float>(steps);
      // Counted from the starting points each time, so that rounding does not pile up: 10 points
      // in 4 steps leave 7, 5, 2 and 0.
      const int32_t left = points.values[i] - Mathf::CeilToInt(width * static_cast<float>(step));
      f_strengtheningExps[i] = ToStrengtheningExp(static_cast<StrengtheningEXPType>(i), left);
    }
    CalcStrengthening();
    reduced = before - CalcTotalPower(*this);
  }
  return reduced;
}

int32_t CharacterEntity::ReduceLimitBreak(int32_t reduceValue) {
  if (reduceValue < 1) return 0;
  const int32_t before = CalcTotalPower(*this);
  int32_t reduced = 0;
  // Only whole limit breaks can go, so the drop may pass the goal; the caller takes the surplus
  // off what levels owe.
  while (f_limitBreakCount > 0 && reduced < reduceValue) {
    SetLimitBreakCount(f_limitBreakCount - 1);
    reduced = before - CalcTotalPower(*this);
  }
  SetLimitBreakExp(ToLimitBreakExp(rarity(), f_limitBreakCount));
  return reduced;
}

/// Stays below the goal: the level that would reach it is given back.
int32_t CharacterEntity::ReduceCharacterLevel(int32_t reduceValue) {
  if (reduceValue < 1) return 0;
  const int32_t before = CalcTotalPower(*this);
  int32_t reduced = 0;
  while (f_level > 1 && reduced < reduceValue) {
    SetLevel(f_level - 1);
    reduced = before - CalcTotalPower(*this);
  }
  // With 15 power per level and a goal of 40, three levels take 45, and giving one back leaves 30.
  // The character may therefore end slightly above the limit.
  if (reduced >= reduceValue) SetLevel(f_level + 1);
  SetExp(ToExp(rarity(), f_level));
  return reduced;
}

/// A move must not cost more than the character can ever have.
void CharacterEntity::ReduceSpecialMoveTpOver() {
  const int32_t TP = f_status->totalParam().TP();
  for (const auto& move : f_specialMoves) {
    if (move->ID() == -1 || move->CalcCost() < TP || move->limitBreakCount() <= 1) continue;
    // Lower counts are tried without changing the move. With 50 TP and costs of 60 at count 3 and
    // 45 at count 2, a move at count 4 ends at 2. Count 1 is the floor, whatever it costs.
    int32_t count = move->limitBreakCount() - 1;
    while (count > 1 && move->CalcCost(count) > TP) --count;
    move->SetNumLimitBreaks(count);
  }
}

void CharacterEntity::StoreCharacterParams() {
  f_savedGrowth = {.rarity = rarity(), .levelCap = f_levelCap, .exp = f_exp, .limitBreakExp = f_limitBreakExp,
                   .strengtheningExps = GetStrengtheningExps(), .skillFlags = SkillFlagsToArray()};
  // Experience is kept by slot, not by move ID, so the slots must hold the same moves until it is
  // set back.
  for (size_t i = 0; i < f_specialMoves.size(); ++i) f_savedGrowth.specialMoveExps[i] = f_specialMoves[i]->limitBreakExp();
}

// Sets back the special moves as well, whose counts follow from their experience. Both ways of
// changing the growth end through here.
void CharacterEntity::RestoreStrengthening() {
  for (size_t i = 0; i < f_strengtheningExps.size(); ++i) f_strengtheningExps[i] = f_savedGrowth.strengtheningExps.values[i];
  CalcStrengthening();
  for (size_t i = 0; i < f_specialMoves.size(); ++i) f_specialMoves[i]->SetLimitBreakExp(f_savedGrowth.specialMoveExps[i]);
}

// ---- Level force ----

void CharacterEntity::LevelForceParam::Setup(const FriendBattleRuleInfo& ruleInfo) {
  Level = ruleInfo.typeParams[0];
  Rarity = static_cast<Define::Rarity>(ruleInfo.typeParams[1]);
  // Rules count from 1.
  LimitBreak = ruleInfo.typeParams[2] - 1;
  SpecialMoveLevel = ruleInfo.typeParams[3] - 1;
}

void CharacterEntity::EnableCharacterLevelForce(const LevelForceParam& levelForceParam) {
  if (f_levelForceUsed || f_powerLimitUsed) return;
  StoreCharacterParams();
  f_levelForceUsed = true;
  SetRarity(levelForceParam.Rarity);
  SetLevelCap(Define::CHARACTER_LEVEL_CAP_MAX);
  SetExp(ToExp(levelForceParam.Rarity, levelForceParam.Level));
  SetLimitBreakExp(ToLimitBreakExp(levelForceParam.Rarity, levelForceParam.LimitBreak));
  for (const auto& move : f_specialMoves) move->SetNumLimitBreaks(levelForceParam.SpecialMoveLevel);
  EnableSkillsOfRarity(true);
  for (size_t i = 0; i < f_strengtheningExps.size(); ++i)
    SetStrengtheningExpValue(static_cast<StrengtheningEXPType>(i), std::numeric_limits<int32_t>::max());
  CalcStrengthening();
  f_status->InitParamCorrection(CharacterStatus::CorrectionType::Kizuna);
  // The total must be worked out before the moves are checked, because ReduceSpecialMoveTpOver
  // reads the TP from it.
  f_status->CalcTotalParam();
  ReduceSpecialMoveTpOver();
}

void CharacterEntity::DisableCharacterLevelForce() {
  if (!f_levelForceUsed) return;
  SetRarity(f_savedGrowth.rarity);
  SetLevelCap(f_savedGrowth.levelCap);
  SetExp(f_savedGrowth.exp);
  SetLimitBreakExp(f_savedGrowth.limitBreakExp);
  RestoreStrengthening();
  for (size_t i = 0; i < skillFlags.size(); ++i) skillFlags[i] = f_savedGrowth.skillFlags[i];
  f_status->CalcCorrectionSkill();
  f_levelForceUsed = false;
}

// ---- All that a character can become ----

void CharacterEntity::SetMaxParameter() {
  // Counts start at 0, hence one below the constant. Nothing is stored beforehand, so this method
  // offers no way back.
  SetLimitBreakExp(ToLimitBreakExp(rarity(), Define::CHARACTER_LIMIT_BREAK_MAX - 1));
  SetLevelCap(Define::CHARACTER_LEVEL_CAP_MAX);
  SetExp(maxExp());
  constexpr int32_t MORE_THAN_ANY_LIMIT = 100000;
  for (size_t i = 0; i < f_strengtheningExps.size(); ++i)
    SetStrengtheningExpValue(static_cast<StrengtheningEXPType>(i), MORE_THAN_ANY_LIMIT);
  CalcStrengthening();
  for (const auto& move : f_specialMoves) move->SetNumLimitBreaks(Define::CHARACTER_SPECIAL_MOVE_LIMIT_BREAK_MAX - 1);
  EnableSkillsOfRarity(false);
  f_maxParameterSet = true;
}

void CharacterEntity::SetAllInMaxParameter() {
  SetMaxParameter();
  UpdateKizunaCorrection(+Define::Rarity::SSS);
  f_status->ResetCorrectionEquipment();
}

}  // namespace Orvane
