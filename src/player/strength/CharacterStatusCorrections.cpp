/*
 * Keeps the corrections that growth, team place, condition, coach, equipment, bonds, boards and
 * boost items make to one character's parameters. Each source has its own CorrectionType, and the
 * usual course is to clear that source with InitParamCorrection, add fixed or rate entries and
 * rebuild the sums with CalcTotalParam, so that one source can be renewed while the others stay.
 * The field position bonus also looks at entries left by skills, so skills have to be calculated
 * before it. Boards write into the rates of the special moves as well. Flags such as
 * f_captainCorrected and f_equipmentCorrected record what has been applied.
 */
#include "engine/Numbers.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "masterdata/Positions.h"
#include "masterdata/SpecialMoves.h"
#include "match/play/Character.h"
#include "match/play/CharacterEntry.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/BoardEntity.h"
#include "player/ItemEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "player/strength/CharacterStatus.h"

namespace Orvane {

using ValueType = CharacterParam::ValueType;

// ---- Growth ----

void CharacterStatus::CalcCorrectionRarity(const CharacterParamInfo& growthCharacterParamInfo) {
  // The copy concerns the Rarity source alone, and the totals know nothing of it until
  // CalcTotalParam has run, so the two calls belong together. Level and limit break follow the
  // same pair of steps.
  CopyCharacterParamInfoToParamCorrection(CorrectionType::Rarity, growthCharacterParamInfo);
  CalcTotalParam();
}

void CharacterStatus::ResetCorrectionRarity() { ResetCorrection(CorrectionType::Rarity); }

void CharacterStatus::CalcCorrectionLevel(const CharacterParamInfo& levelCharacterParamInfo) {
  CopyCharacterParamInfoToParamCorrection(CorrectionType::Level, levelCharacterParamInfo);
  CalcTotalParam();
}

void CharacterStatus::CalcCorrectionLimitBreak(const CharacterParamInfo& limitBreakCharacterParamInfo) {
  CopyCharacterParamInfoToParamCorrection(CorrectionType::LimitBreak, limitBreakCharacterParamInfo);
  CalcTotalParam();
}

void CharacterStatus::ResetCorrectionLimitBreak() { ResetCorrection(CorrectionType::LimitBreak); }

// Clearing alone would leave the removed source in the totals, so they are rebuilt at once. The
// Reset methods go through here, and those that have a flag of their own also lower it.
void CharacterStatus::ResetCorrection(CorrectionType type) {
  InitParamCorrection(type);
  CalcTotalParam();
}

// The index i addresses the exp values, CHARACTER_PARAM_CELLS and ValueType alike, so the orders
// of these three must agree. Types before Kick use their exp directly as the amount, while from
// Kick on the exp has to be turned into a step count.
void CharacterStatus::CalcCorrectionStrengtheningExp(Define::Rarity rarity, const StrengtheningExps& strengtheningExps) {
  InitParamCorrection(CorrectionType::Strengthening);
  const RarityInfo* rarityInfo = Data::GetRarityInfo(rarity);
  const auto& steps = Data::GetStrengtheningExpInfoList();
  if (rarityInfo == nullptr || steps.empty()) return;
  for (size_t i = 0; i < strengtheningExps.size(); ++i) {
    const int32_t exp = strengtheningExps.values[i];
    int32_t amount = exp;
    if (i >= +StrengtheningEXPType::Kick) {
      // The cell is a pointer to member, so the same parameter is read from the rarity's limits
      // and from the step thresholds.
      const auto cell = CHARACTER_PARAM_CELLS[i];
      amount = 0;
      // The last step whose threshold is reached wins. With thresholds 0, 100 and 250 for counts
      // 0, 1 and 2, an exp of 180 ends with an amount of 1. The size check keeps the index inside
      // a step list that is shorter than the rarity's limit.
      for (int32_t count = 0; count <= rarityInfo->numLimitStrengthenings.*cell && count < std::ssize(steps); ++count)
        if (exp >= steps[count]->totalParamExp.*cell) amount = steps[count]->count;
    }
    AddParamCorrectionFixed(CorrectionType::Strengthening, static_cast<ValueType>(i), amount);
  }
  CalcTotalParam();
}

// Converts the exp of a single type and leaves the corrections alone, so it can be used for a
// preview. Types before Kick come back unchanged.
int32_t CharacterStatus::CalcStrengtheningParameter(StrengtheningEXPType type, const RarityInfo& rarityInfo,
                                                    int32_t strengtheningExp) {
  if (type < StrengtheningEXPType::Kick) return strengtheningExp;
  const auto cell = CHARACTER_PARAM_CELLS[static_cast<size_t>(type)];
  const auto& steps = Data::GetStrengtheningExpInfoList();
  int32_t reached = 0;
  for (int32_t count = 0; count < rarityInfo.numLimitStrengthenings.*cell && count < std::ssize(steps); ++count) {
    // Stopping at the first threshold above the exp relies on thresholds that rise from step to
    // step. An exp equal to the threshold counts as reached.
    if (steps[count]->totalParamExp.*cell > strengtheningExp) break;
    reached = steps[count]->count;
  }
  return reached;
}

// Sums the converted amounts of the types into one figure without changing the status. An exp of
// 40 in a type before Kick and 3 steps in Kick make 43. An unknown rarity or an empty step list
// gives 0.
int32_t CharacterStatus::CalcStrengtheningTotalPower(Define::Rarity rarity, const StrengtheningExps& strengtheningExps) {
  const RarityInfo* rarityInfo = Data::GetRarityInfo(rarity);
  if (rarityInfo == nullptr || Data::GetStrengtheningExpInfoList().empty()) return 0;
  int32_t power = 0;
  for (size_t i = 0; i < strengtheningExps.size(); ++i)
    power += CalcStrengtheningParameter(static_cast<StrengtheningEXPType>(i), *rarityInfo, strengtheningExps.values[i]);
  return power;
}

// ---- Place in the team ----

void CharacterStatus::CalcCorrectionCaptain(bool becameCaptain) {
  // The source is cleared in both cases, so passing false takes an earlier captain bonus away and
  // passing true twice does not add it twice.
  InitParamCorrection(CorrectionType::Captain);
  if (becameCaptain) {
    AddPools(CorrectionType::Captain, Data::GetDefineParam(Define::ParamType::CaptainCorrectionGP),
             Data::GetDefineParam(Define::ParamType::CaptainCorrectionTP));
  }
  CalcTotalParam();
  f_captainCorrected = becameCaptain;
}

// Only two amounts come in, and the GP amount also serves KP and SP. With GP 50 and TP 20 the
// entries are 50 for GP, KP and SP and 20 for TP.
void CharacterStatus::AddPools(CorrectionType type, int32_t GP, int32_t TP) {
  AddParamCorrectionFixed(type, ValueType::GP, GP);
  AddParamCorrectionFixed(type, ValueType::TP, TP);
  AddParamCorrectionFixed(type, ValueType::KP, GP);
  AddParamCorrectionFixed(type, ValueType::SP, GP);
}

// Bonus and penalty share one source and exclude each other, so a change of place replaces the
// former result as a whole.
void CharacterStatus::CalcCorrectionFieldPosition(bool suitable, bool subMemberImproperCheck) {
  InitParamCorrection(CorrectionType::SuitableFieldPosition);
  // A skill entry can grant the bonus to a character that stands out of place. It is searched
  // among the corrections already present, so a change in the skills calls for calculating this
  // source again.
  if (suitable || IsSkillFieldPositionBonusEnabled()) {
    AddPools(CorrectionType::SuitableFieldPosition, Data::GetDefineParam(Define::ParamType::FieldPositionCorrectionGP),
             Data::GetDefineParam(Define::ParamType::FieldPositionCorrectionTP));
    CalcCorrectionPositionBonusUp();
  } else {
    CalcCorrectionImproperFieldPosition(subMemberImproperCheck);
  }
  CalcTotalParam();
  // The flag tells whether the character belongs to the main members, not whether its place suits
  // it. It is therefore also set after a penalty.
  f_fieldPositionCorrected = IsMainMember(f_characterEntity);
}

bool CharacterStatus::IsSkillFieldPositionBonusEnabled() const {
  // The presence of an entry is enough, and neither its source nor its amount matters.
  return std::ranges::any_of(f_paramCorrections, [](const ParamCorrection& correction) {
    return correction.valueType == ValueType::FieldPositionBonusActivate;
  });
}

/// Out of place, a character is worse at what its own position does most.
void CharacterStatus::CalcCorrectionImproperFieldPosition(bool subMemberImproperCheck) {
  if (info() == nullptr) return;
  // With the check switched on, a character without a placement is spared the penalty, because it
  // has no place that could be wrong.
  if (subMemberImproperCheck && f_characterEntity->placementFieldPosition() == Define::FieldPosition::None) return;
  const int32_t fieldPosition = +info()->fieldPosition;
  // The position is used as an offset from StepPointKick, so a value outside the range would hit
  // an unrelated parameter. Position 0 lowers StepPointKick itself, and position 2 the second
  // value after it.
  if (fieldPosition < 0 || fieldPosition >= +Define::FieldPosition::Num) return;
  AddParamCorrectionRate(CorrectionType::SuitableFieldPosition,
                         static_cast<ValueType>(+ValueType::StepPointKick + fieldPosition),
                         Data::GetDefineParam(Define::ParamType::ImproperFieldPositionCorrectionMainParam));
}

/// Skills may add a share of the best step point. Among equals the position's own one counts, which stands last.
void CharacterStatus::CalcCorrectionPositionBonusUp() {
  using enum CharacterParam::ValueType;
  static constexpr ValueType paramTypePriorityTable[4][4] = {
      {StepPointCatch, StepPointBlock, StepPointDribble, StepPointKick},
      {StepPointCatch, StepPointBlock, StepPointKick, StepPointDribble},
      {StepPointCatch, StepPointKick, StepPointDribble, StepPointBlock},
      {StepPointKick, StepPointDribble, StepPointBlock, StepPointCatch}};
  // Without master data the first row is used, and a position outside 0 to 3 is moved to the
  // nearest row so that the table index stays valid.
  const int32_t row = info() == nullptr ? 0 : std::clamp(+info()->fieldPosition, 0, 3);
  const CharacterParam& own = CalcNoCorrecionParam();
  ValueType best = paramTypePriorityTable[row][0];
  int32_t most = 0;
  for (const ValueType stepPoint : paramTypePriorityTable[row]) {
    // Equal values pass this test, so the later column replaces the earlier one. In row 1 with
    // Catch 80, Block 120, Kick 300 and Dribble 300, the choice moves from Kick on to Dribble. A
    // bonus rate of 0.05 then adds 15 to StepPointDribble. Using <= here would give ties to the
    // wrong column.
    if (own[stepPoint] < most) continue;
    best = stepPoint;
    most = own[stepPoint];
  }
  AddParamCorrectionFixed(CorrectionType::SuitableFieldPosition, best,
                          Mathf::RoundToInt(own.fieldPositionBonusUpRate() * static_cast<float>(most)));
}

// Derives both captaincy and suitability from the team, so the caller needs no knowledge of the
// formation. An unknown formation or missing master data leaves the existing corrections as they
// are.
void CharacterStatus::CalcCorrectionFieldPositionAndCaptain(const TeamEntity& teamEntity, int32_t formationID) {
  const FormationPositionInfo* formation = Data::GetFormationPositionInfo(formationID);
  if (formation == nullptr || info() == nullptr) return;
  const int32_t ID = f_characterEntity->ID();
  const int32_t place = teamEntity.GetFieldPositionIndex(ID);
  // A character outside the team has no place to judge, and -1 must not reach the index below.
  if (place == -1) {
    ResetCorrectionFieldPosition();
    return;
  }
  SetBecameCaptain(teamEntity.captainID == ID);
  // Two lookups are chained here: the place in the team's list gives an index into the formation,
  // and the formation tells which field position that index stands for.
  const int32_t position = teamEntity.fieldPositionIndexs[static_cast<size_t>(place)];
  CalcCorrectionFieldPosition(formation->GetFieldPosition(position) == info()->fieldPosition, false);
}

void CharacterStatus::ResetCorrectionFieldPosition() {
  ResetCorrection(CorrectionType::SuitableFieldPosition);
  f_fieldPositionCorrected = false;
}

bool CharacterStatus::IsMainMember(const CharacterEntity* character) {
  if (character == nullptr) return false;
  // While a game is running without a result, the characters found in it decide. Before and after
  // that the stored placement does, so the same character can get different answers at different
  // times.
  if (Playing().game != nullptr && Playing().result == nullptr) return SearchCharacter(character) != nullptr;
  return character->placementFieldPosition() != Define::FieldPosition::None;
}

void CharacterStatus::CalcStatusCondition() {
  InitParamCorrection(CorrectionType::StatusCondition);
  const Character* character = SearchCharacter(f_characterEntity);
  if (character == nullptr) return;
  // One rate is taken from the character's state in the match and applied to all four step points
  // alike.
  const int32_t rate = Conditions::GetCorrection(character->state(), ConditionCorrection::StepPoints);
  for (const ValueType type :
       {ValueType::StepPointKick, ValueType::StepPointDribble, ValueType::StepPointBlock, ValueType::StepPointCatch})
    AddParamCorrectionRate(CorrectionType::StatusCondition, type, rate);
  CalcTotalParam();
}

// Passing no coach removes the coach's share from the totals. A coach whose ID is not in the
// master data adds nothing, but still counts as corrected.
void CharacterStatus::CalcCorrectionCoach(const CoachEntity* coachEntity, const TeamEntity& teamEntity) {
  InitParamCorrection(CorrectionType::Coach);
  if (coachEntity == nullptr) {
    CalcTotalParam();
    return;
  }
  if (const CoachInfo* coachInfo = Data::GetCoachInfo(coachEntity->ID)) {
    for (const CoachInfo::Effect& effect : coachInfo->effects) {
      if (!IsCoachCorrectionConditionSatisfied(effect, teamEntity)) continue;
      for (int32_t i = 0; i < CoachInfo::EFFECT_VALUE_NUM; ++i) {
        // The value grows out of the coach's own limit break count, not the character's. A rate
        // comes with a limit for its result, whereas a fixed amount is added without one.
        const int32_t value = effect.GetValue(i, coachEntity->limitBreakCount());
        if (effect.type == Define::CoachEffectType::ParameterRate)
          AddParamCorrectionRate(CorrectionType::Coach, effect.targetRanges[i], value, effect.valueLimits[i]);
        else if (effect.type == Define::CoachEffectType::ParameterFixed)
          AddParamCorrectionFixed(CorrectionType::Coach, effect.targetRanges[i], value);
      }
    }
  }
  CalcTotalParam();
  f_coachCorrected = true;
}

bool CharacterStatus::IsCoachCorrectionConditionSatisfied(const CoachInfo::Effect& coachEffect,
                                                          const TeamEntity& teamEntity) const {
  // An effect without a condition applies even to a character whose master data is missing, so
  // this test stands before the one for info().
  if (coachEffect.condition == Define::CoachEffectCondition::None) return true;
  if (info() == nullptr) return false;
  switch (coachEffect.condition) {
    case Define::CoachEffectCondition::ProperFormation: {
      const FormationPositionInfo* formation = Data::GetFormationPositionInfo(teamEntity.formationID);
      const int32_t place = teamEntity.GetFieldPositionIndex(f_characterEntity->ID());
      // The test for place -1 has to come before the indexing, and && stops there. The formation
      // must be the one the effect names, and the character must also stand in its own position
      // within it.
      return teamEntity.formationID == coachEffect.conditionValue && formation != nullptr && place != -1 &&
             formation->GetFieldPosition(teamEntity.fieldPositionIndexs[static_cast<size_t>(place)]) == info()->fieldPosition;
    }
    case Define::CoachEffectCondition::FieldPosition: return +info()->fieldPosition == coachEffect.conditionValue;
    case Define::CoachEffectCondition::Sex: return +info()->sex == coachEffect.conditionValue;
    case Define::CoachEffectCondition::Attribute: return +info()->attribute == coachEffect.conditionValue;
    case Define::CoachEffectCondition::Affiliation: return info()->affiliationNo == coachEffect.conditionValue;
    default: return false;
  }
}

void CharacterStatus::ResetCorrectionCoach() {
  ResetCorrection(CorrectionType::Coach);
  f_coachCorrected = false;
}

// ---- Equipment ----

void CharacterStatus::CalcCorrectionEquipment() {
  constexpr CorrectionType type = CorrectionType::Equipment;
  InitParamCorrection(type);
  f_equipmentCorrected = false;
  // Moving after a pass is the normal state, and only a NotMoveAfterPass effect switches it off.
  // It is restored before the early return so that nothing of the previous equipment lingers.
  movedAfterPass = true;
  if (f_characterEntity == nullptr) return;
  for (const EquipmentEffect& effect : f_characterEntity->GetEquipmentEffects()) {
    const int32_t value = effect.value;
    // Any effect with a value other than zero raises the flag, even one that the switch below
    // leaves to the contests.
    if (value != 0) f_equipmentCorrected = true;
    using enum Define::EquipmentEffectType;
    switch (effect.type) {
      case ParameterFixed:
        AddParamCorrectionFixed(type, static_cast<Define::CharacterParameterType>(effect.argument), value);
        break;
      case SpecialMoveRangeRate:
        // Argument -1 stands for every special move type, any other for the one with that number.
        // The addition relies on the range values following SpecialMoveRangeShoot in the order of
        // SpecialMoveType.
        for (int32_t move = 0; move < +Define::SpecialMoveType::Num; ++move)
          if (effect.argument == -1 || effect.argument == move)
            AddParamCorrectionRate(type, static_cast<ValueType>(+ValueType::SpecialMoveRangeShoot + move), value);
        break;
      case BallThrowRangeRate: AddParamCorrectionRate(type, ValueType::BallThrowRange, value); break;
      case PassPowerRate: AddParamCorrectionRate(type, ValueType::PassPowerRate, value); break;
      case MedalFrictionRate: AddParamCorrectionRate(type, ValueType::MedalFriction, value); break;
      // The sign is turned here, so a positive effect of 10 is stored as -10.
      case GKShotSpeedDownRate: AddParamCorrectionFixed(type, ValueType::GKShotSpeedDownRate, -value); break;
      case DamageGivenRate: AddParamCorrectionRate(type, ValueType::DamageGivenRate, value); break;
      case DamageTakenRate: AddParamCorrectionRate(type, ValueType::DamageTakenRate, value); break;
      case DribleSpeedRate: AddParamCorrectionRate(type, ValueType::DribbleSpeedRate, value); break;
      case FirstTPRate: AddParamCorrectionFixed(type, ValueType::FirstTPRate, value); break;
      case TPChargeRate: AddParamCorrectionFixed(type, ValueType::TPChargeRate, value); break;
      case NotMoveAfterPass: movedAfterPass = false; break;
      case FlyPassSuccessRate: AddParamCorrectionFixed(type, ValueType::FlyPassSuccessRate, value); break;
      case EXPGetRate: AddParamCorrectionFixed(type, ValueType::EXPGetRate, value); break;
      case FanGetRate: AddParamCorrectionFixed(type, ValueType::FanGetRate, value); break;
      default: break;  // act in contests
    }
  }
  CalcTotalParam();
}

void CharacterStatus::ResetCorrectionEquipment() {
  movedAfterPass = true;
  ResetCorrection(CorrectionType::Equipment);
  f_equipmentCorrected = false;
}

// Chooses between the special and the normal value row, then reads the column of the limit break
// count. Counts outside the table use its nearest end, so -1 reads column 0.
int32_t CharacterStatus::GetEquipmentValue(const EquipmentInfo::Effect& equipmentEffect, int32_t limitBreakCount) const {
  const auto& values = IsEquipmentSpecialConditionSatisfied(equipmentEffect) ? equipmentEffect.specialValuesTotal
                                                                             : equipmentEffect.normalValuesTotal;
  return values[static_cast<size_t>(std::clamp(limitBreakCount, 0, EquipmentInfo::LIMIT_BREAK_NUM - 1))];
}

bool CharacterStatus::IsEquipmentSpecialConditionSatisfied(const EquipmentInfo::Effect& equipmentEffect) const {
  if (info() == nullptr) return false;
  for (const std::string& argument : equipmentEffect.specialConditionArgument) {
    const int32_t number = engine::ParseNumber<int32_t>(argument).value_or(0);
    // Empty arguments and -1 mark unused slots. Text that is no number is read as 0 and so is not
    // skipped, which lets a subtitle reach its comparison below.
    if (argument.empty() || number == -1) continue;
    using enum Define::EquipmentEffectSpecialCondition;
    switch (equipmentEffect.specialCondition) {
      case Attribute:
        // One matching argument is enough. A mismatch only leaves the switch, so the remaining
        // arguments still get their turn.
        if (+info()->attribute == number) return true;
        break;
      case Affiliation:
        if (info()->affiliationNo == number) return true;
        break;
      case CharacterID:
        if (f_characterEntity->ID() == number) return true;
        break;
      case CharacterSubtitle:
        if (info()->subtitle == argument) return true;
        break;
      // Any argument will do.
      case ScoreDifferenceOfWinner: return Playing().game != nullptr && Playing().game->IsWinTeamCharacter(f_characterEntity);
      case ScoreDifferenceOfLoser: return Playing().game != nullptr && Playing().game->IsLoseTeamCharacter(f_characterEntity);
      default: break;
    }
  }
  return false;
}

// ---- Bonds, power-up boards, boosts ----

void CharacterStatus::CalcCorrectionKizuna(const KizunaRanks& kizunaRanks) {
  if (info() == nullptr) return;
  constexpr CorrectionType type = CorrectionType::Kizuna;
  InitParamCorrection(type);
  // A character without bond data still has its source cleared and its totals rebuilt, so it
  // simply ends up without this correction.
  if (const CharacterKizunaInfo* bonds = info()->kizunaInfo) {
    for (size_t partner = 0; partner < kizunaRanks.size(); ++partner) {
      const KizunaTargetInfo& target = bonds->kizunaTarget[partner];
      // Ranks are cumulative: the effects of the lower steps stay in force next to that of the
      // reached one. EFFECT_NUM bounds the walk when a rank goes beyond the table.
      for (int32_t step = 0; step <= kizunaRanks[partner] && step < KizunaTargetInfo::EFFECT_NUM; ++step) {
        const KizunaInfo* effect = Data::GetKizunaInfo(target.effectIDs[step]);
        if (effect == nullptr) continue;
        const int32_t amount = target.effectParams[step];
        const auto parameterType = static_cast<Define::CharacterParameterType>(effect->effectArgument);
        switch (effect->effectType) {
          case Define::KizunaEffectType::ParameterRate: AddParamCorrectionRate(type, parameterType, amount); break;
          case Define::KizunaEffectType::ParameterFixed: AddParamCorrectionFixed(type, parameterType, amount); break;
          case Define::KizunaEffectType::FirstTPRate: AddParamCorrectionFixed(type, ValueType::FirstTPRate, amount); break;
          case Define::KizunaEffectType::FirstTTPRate: AddParamCorrectionFixed(type, ValueType::FirstTTPRate, amount); break;
          default: break;  // attributes count in contests
        }
      }
    }
  }
  CalcTotalParam();
}

/// Calls `f(effect, value)` for both parts of every gear effect that acts on the character.
template <class F>
void CharacterStatus::EachBoardEffect(const BoardDictionary& boardEntityDictionary, F&& f) const {
  for (const auto& [boardID, board] : boardEntityDictionary) {
    for (const BoardEffect& gear : board->gearEffects()) {
      // The order matters: the second check rejects a gear without info, so the loop below may
      // read gear.info. A gear that fails one check loses both its parts.
      if (!gear.enabled || !IsPowerUpBoardEffectAlwaysEnabled(gear) || !IsBoardCorrectionConditionSatisfied(gear)) continue;
      // Effects and values are parallel lists, so values must not hold more entries than
      // info->effects.
      for (size_t i = 0; i < gear.values.size(); ++i) f(gear.info->effects[i], gear.values[i]);
    }
  }
}

// The character's own part leaves the totals alone, and they are rebuilt once at the end. A null
// dictionary clears the board corrections of the character and its moves.
void CharacterStatus::CalcCorrectionPowerUpBoard(const BoardDictionary* boardEntityDictionary) {
  CalcCorrectionPowerUpBoardOfCharacter(boardEntityDictionary);
  if (f_characterEntity != nullptr)
    for (const auto& specialMove : f_characterEntity->specialMoves())
      CalcCorrectionPowerUpBoardOfSpecialMove(*specialMove, boardEntityDictionary);
  CalcTotalParam();
}

void CharacterStatus::CalcCorrectionPowerUpBoardOfCharacter(const BoardDictionary* boardEntityDictionary) {
  constexpr CorrectionType type = CorrectionType::PowerUpBoard;
  InitParamCorrection(type);
  if (boardEntityDictionary == nullptr || info() == nullptr) return;
  EachBoardEffect(*boardEntityDictionary, [this](const PowerUpBoardEffectInfo::Effect& effect, int32_t value) {
    // The first argument names a parameter only for the two Parameter effects. The other cases
    // have a fixed target and do not use the converted value.
    const auto parameterType = static_cast<Define::CharacterParameterType>(effect.arguments[0]);
    switch (effect.type) {
      case Define::PowerUpBoardEffectType::ParameterRate: AddParamCorrectionRate(type, parameterType, value); break;
      case Define::PowerUpBoardEffectType::ParameterFixed: AddParamCorrectionFixed(type, parameterType, value); break;
      case Define::PowerUpBoardEffectType::DamageGivenRate:
        AddParamCorrectionRate(type, ValueType::DamageGivenRate, value);
        break;
      case Define::PowerUpBoardEffectType::DamageTakenRate:
        AddParamCorrectionRate(type, ValueType::DamageTakenRate, value);
        break;
      case Define::PowerUpBoardEffectType::FirstTTPRate: AddParamCorrectionRate(type, ValueType::FirstTTPRate, value); break;
      default: break;
    }
  });
}

void CharacterStatus::CalcCorrectionPowerUpBoardOfSpecialMove(CharacterEntity::SpecialMove& specialMove,
                                                              const BoardDictionary* boardEntityDictionary) {
  using Correction = CharacterEntity::SpecialMove::CorrectionType;
  const SpecialMoveInfo* move = specialMove.info;
  if (move == nullptr) return;
  int32_t& powerRate = specialMove.powerRates[Correction::PowerUpBoard];
  // All three rates are cleared before the return for missing boards, so taking the boards away
  // also takes their bonus from the move. Afterwards only the power rate is raised here, through
  // the reference.
  powerRate = specialMove.totalPowerRates[Correction::PowerUpBoard] = specialMove.TPCostRates[Correction::PowerUpBoard] = 0;
  if (boardEntityDictionary == nullptr || info() == nullptr) return;
  EachBoardEffect(*boardEntityDictionary, [&](const PowerUpBoardEffectInfo::Effect& effect, int32_t value) {
    // An argument of -1 accepts anything. Type and attribute must both fit, so arguments -1 and 2
    // raise moves of any type whose attribute is 2. Several gears add up: 5 and 10 make 15.
    const auto meets = [](int32_t argument, int32_t own) { return argument == -1 || argument == own; };
    if (effect.type == Define::PowerUpBoardEffectType::SpecialMovePowerRate && meets(effect.arguments[0], +move->type) &&
        meets(effect.arguments[1], +move->attribute))
      powerRate += value;
  });
}

// A single AttributeBonusRate part excludes the whole gear, including its other part, because the
// callers add lasting corrections without knowing an opponent.
bool CharacterStatus::IsPowerUpBoardEffectAlwaysEnabled(const BoardEffect& boardEffect) {
  return boardEffect.info != nullptr &&
         std::ranges::none_of(boardEffect.info->effects, [](const PowerUpBoardEffectInfo::Effect& effect) {
           return effect.type == Define::PowerUpBoardEffectType::AttributeBonusRate;
         });
}

bool CharacterStatus::IsBoardCorrectionConditionSatisfied(const BoardEffect& boardEffect) const {
  if (boardEffect.info == nullptr) return false;
  using enum Define::PowerUpBoardEffectActivateCondition;
  const auto condition = boardEffect.info->activateCondition;
  // This stands before the test for info(), since a gear without a condition needs no character
  // data.
  if (condition == None) return true;
  if (info() == nullptr) return false;
  const int32_t argument = boardEffect.info->activateConditionArgument;
  switch (condition) {
    case CharacterAttribute: return +info()->attribute == argument;
    case Sex: return +info()->sex == argument;
    case FieldPosition: return +info()->fieldPosition == argument;
    case School: return info()->schoolNo == argument;
    default: return false;
  }
}

void CharacterStatus::CalcCorrectionBoostItem(int32_t eventID) {
  InitParamCorrection(CorrectionType::BoostItem);
  const auto& boostItems = Work().serverSaveData->boostItemDictionary;
  // Key -1 holds the boosts that apply everywhere, and the event's own boosts come on top.
  if (const auto* everywhere = boostItems.Find(-1)) CalcCorrectionBoostItem(*everywhere);
  // Without the test for -1 the general list would be found again and counted twice.
  if (const auto* ofEvent = eventID == -1 ? nullptr : boostItems.Find(eventID)) CalcCorrectionBoostItem(*ofEvent);
  CalcTotalParam();
}

// Only adds entries. The caller clears the source beforehand and rebuilds the totals afterwards,
// which is what allows two lists to be combined in one source.
void CharacterStatus::CalcCorrectionBoostItem(std::span<const std::shared_ptr<BoostItemEntity>> boostItemEntityList) {
  constexpr CorrectionType type = CorrectionType::BoostItem;
  for (const auto& boostItem : boostItemEntityList) {
    const ItemInfo* item = boostItem->itemInfo();
    if (item == nullptr || !boostItem->IsInEffect()) continue;
    const int32_t value = item->itemEffectTypeParam[0];
    // Applies the value to four neighbouring parameters, counted from the first one, so it depends
    // on each group of four standing together in ValueType.
    const auto each = [&](ValueType first, bool rate) {
      for (int32_t i = 0; i < 4; ++i) {
        const auto valueType = static_cast<ValueType>(+first + i);
        if (rate) AddParamCorrectionRate(type, valueType, value);
        else AddParamCorrectionFixed(type, valueType, value);
      }
    };
    switch (item->itemEffectType) {
      case Define::ItemEffectType::BoostParamBasicRate: each(ValueType::GP, true); break;
      case Define::ItemEffectType::BoostParamBasicFixed: each(ValueType::GP, false); break;
      case Define::ItemEffectType::BoostParamTechnicalRate: each(ValueType::StepPointKick, true); break;
      case Define::ItemEffectType::BoostParamTechnicalFixed: each(ValueType::StepPointKick, false); break;
      default: break;
    }
  }
}

void CharacterStatus::ResetCorrectionBoostItem() { ResetCorrection(CorrectionType::BoostItem); }

}  // namespace Orvane
