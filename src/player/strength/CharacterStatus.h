#pragma once

#include "engine/EnumArray.h"
#include "engine/OrderedMap.h"
#include "match/core/CharacterParam.h"
#include "masterdata/Items.h"
#include "masterdata/Skills.h"
#include "masterdata/Staff.h"
#include "match/core/Lent.h"
#include "player/CharacterEntity.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace Orvane {

class BoostItemEntity;
class CoachEntity;
class TeamEntity;
class TeamParam;
struct BoardEffect;
struct RarityInfo;
struct StageInfo;

/// What a character is worth: the values of its master record, all corrections to them by its growth, team, equipment,
/// skills and situation, and the sums of both. Whatever changes a correction works the sums out again.
class CharacterStatus {
 public:
  using ValueType = CharacterParam::ValueType;

  struct ParamCorrection {
    enum class Type : int32_t {
      None = -1, Rarity, Level, Strengthening, LimitBreak, Skill, TeamSkill, TempSkill, SpecialSkill, Equipment, Coach,
      Adjustment, SuitableFieldPosition, Captain, Kizuna, PowerUpBoard, DifficultyLevel, BoostItem, StatusCondition,
      Debug, Num
    };

    Type type = Type::None;
    ValueType valueType = ValueType::None;
    /// An item's ID where the correction is a bonus to its drops.
    int32_t fixedValue = 0;
    /// Percent of the value that all fixed corrections have made; above 0, the limit is the most that it adds.
    int32_t rateValue = 0, rateValueLimit = 0;
    int32_t storedFixedValue = 0, storedRateValue = 0, storedRateValueLimit = 0;
  };
  using CorrectionType = ParamCorrection::Type;

  /// What the skills of a character do to one of its moves, for display.
  struct SpecialMoveSkillData {
    int32_t powerRate = 0, tpCostRate = 0;
    std::vector<int32_t> skillIDs;
  };

  /// Off while the player's characters are loaded, which works each one out once at the end.
  static bool totalParamAutoCalculated;

  CharacterStatus() = default;
  CharacterStatus(const CharacterStatus&) = delete;

  /// Drops all corrections and starts from the master record of the character.
  void Init(CharacterEntity* characterEntity);

  /// The live values: a match spends GP and TP here. They stand in the match's state while it runs.
  CharacterParam& param() { return *f_param; }
  const CharacterParam& param() const { return *f_param; }
  void LendParam(CharacterParam& place) { f_param.LendTo(place); }
  void TakeBackParam() { f_param.TakeBack(); }
  CharacterParam& totalParam() { return f_totalParam; }
  const CharacterParam& totalParam() const { return f_totalParam; }
  /// With rarity and level alone.
  const CharacterParam& baseParam() const { return f_baseParam; }
  const CharacterParam& infoParam() const { return f_infoParam; }
  const CharacterParam& fixedParam() const { return f_fixedParam; }
  const CharacterParam& stepPointEqualityParam() const { return f_stepPointEqualityParam; }
  const CharacterParam& storedParam() const { return f_storedParam; }
  /// What the character gives to its whole team.
  const CharacterParam& teamParam() const { return f_teamParam; }
  const CharacterParam& noCorrectionParam() const { return f_noCorrectionParam; }

  void CalcTotalParam();
  void CopyTotalParamToParam();
  const CharacterParam& CalcNoCorrecionParam();
  // Around a trial change of the live values. There is one stored copy.
  void StoreParam() { f_storedParam.CopyFrom(param()); }
  void RestoreParam() { param().CopyFrom(f_storedParam); }

  bool becameCaptain() const { return f_becameCaptain; }
  void SetBecameCaptain(bool becameCaptain);
  /// While false, the pools keep what play has left of them when the totals change.
  bool totalParamSynced() const { return f_totalParamSynced; }
  void SetTotalParamSynced(bool totalParamSynced);
  void EnableRankingTicketCorrection();
  void DisableRankingTicketCorrection();
  bool IsEquipmentCorrected() const { return f_equipmentCorrected; }
  bool IsCoachCorrected() const { return f_coachCorrected; }
  bool IsFieldPositionCorrected() const { return f_fieldPositionCorrected; }
  bool IsCaptainCorrected() const { return f_captainCorrected; }

  /// Runs on after a pass.
  bool movedAfterPass = true;
  bool rankingTicketCorrectionEnabled = false;
  /// The live values stay as they are when the totals change.
  bool totalParamLocked = false;

  // The table of corrections. Amounts of 0 are not entered, and none of these works out the totals.
  void InitParamCorrection(CorrectionType type);
  void AddParamCorrectionFixed(CorrectionType type, ValueType valueType, int32_t fixedValue);
  void AddParamCorrectionRate(CorrectionType type, ValueType valueType, int32_t rateValue, int32_t rateValueLimit = 0);
  void AddParamCorrectionFixed(CorrectionType type, Define::CharacterParameterType parameterType, int32_t fixedValue);
  void AddParamCorrectionRate(CorrectionType type, Define::CharacterParameterType parameterType, int32_t rateValue,
                              int32_t rateValueLimit = 0);
  /// The first of the kind, or a new one without amounts. Valid until the next is entered or removed.
  ParamCorrection& GetParamCorrection(CorrectionType type, ValueType valueType);
  void CopyCharacterParamInfoToParamCorrection(CorrectionType type, const CharacterParamInfo& characterParamInfo);
  // To see the totals without some kinds: set these aside, work out, look, restore, and work out again.
  void StoreParamCorrection(CorrectionType type, bool correctionParamReset);
  void RestoreParamCorrection(CorrectionType type);
  void CopyStatus(const CharacterStatus& srcStatus, CorrectionType type, bool plusOnly);
  /// What the kind adds.
  void CopyToCharacterParamOfFixedCorrection(CharacterParam& characterParam, CorrectionType type) const;
  void CopyToCharacterParamOfRateCorrection(CharacterParam& characterParam, CorrectionType type) const;

  // Bonuses to what items drop.
  void AddParamCorrectionItemDropBonus(CorrectionType type, ValueType valueType, int32_t itemID, int32_t rateValue,
                                       int32_t rateValueLimit = 0);
  static int32_t GetParamCorrectionItemID(const ParamCorrection& paramCorrection) { return paramCorrection.fixedValue; }
  int32_t CalcItemDropBonusRate(int32_t itemID) const { return CalcItemDropBonus(ValueType::DropItemGetRate, itemID); }
  int32_t CalcItemDropBonusFixed(int32_t itemID) const { return CalcItemDropBonus(ValueType::DropItemGetFixed, itemID); }

  // The computer's characters.
  void CalcCorrectionAdjustment();
  void CalcCorrectionDifficultyLevel();
  void CalcCorrectionRankingBossLevel();

  // Growth.
  void CalcCorrectionRarity(const CharacterParamInfo& growthCharacterParamInfo);
  void ResetCorrectionRarity();
  void CalcCorrectionLevel(const CharacterParamInfo& levelCharacterParamInfo);
  void CalcCorrectionLimitBreak(const CharacterParamInfo& limitBreakCharacterParamInfo);
  void ResetCorrectionLimitBreak();
  /// Experience by `CharacterEntity::StrengtheningEXPType`.
  void CalcCorrectionStrengtheningExp(Define::Rarity rarity, const StrengtheningExps& strengtheningExps);
  /// What the experience gives: itself for the pools, the count that it reaches for the step points.
  static int32_t CalcStrengtheningParameter(StrengtheningEXPType type, const RarityInfo& rarityInfo,
                                            int32_t strengtheningExp);
  static int32_t CalcStrengtheningTotalPower(Define::Rarity rarity, const StrengtheningExps& strengtheningExps);

  // Place in the team.
  void CalcCorrectionCaptain(bool becameCaptain);
  void CalcCorrectionFieldPosition(bool suitable, bool subMemberImproperCheck);
  void CalcCorrectionFieldPositionAndCaptain(const TeamEntity& teamEntity, int32_t formationID);
  void ResetCorrectionFieldPosition();
  bool IsSkillFieldPositionBonusEnabled() const;
  static bool IsMainMember(const CharacterEntity* character);
  void CalcCorrectionCoach(const CoachEntity* coachEntity, const TeamEntity& teamEntity);
  void ResetCorrectionCoach();

  void CalcCorrectionEquipment();
  void ResetCorrectionEquipment();
  bool IsEquipmentSpecialConditionSatisfied(const EquipmentInfo::Effect& equipmentEffect) const;
  /// What the effect gives to this character.
  int32_t GetEquipmentValue(const EquipmentInfo::Effect& equipmentEffect, int32_t limitBreakCount) const;

  /// Takes a rank for each bond target; -1 where the partner is missing.
  void CalcCorrectionKizuna(const KizunaRanks& kizunaRanks);
  void CalcCorrectionPowerUpBoard(const BoardDictionary* boardEntityDictionary);
  void CalcCorrectionPowerUpBoardOfCharacter(const BoardDictionary* boardEntityDictionary);
  void CalcCorrectionPowerUpBoardOfSpecialMove(CharacterEntity::SpecialMove& specialMove,
                                               const BoardDictionary* boardEntityDictionary);
  static bool IsPowerUpBoardEffectAlwaysEnabled(const BoardEffect& boardEffect);
  bool IsBoardCorrectionConditionSatisfied(const BoardEffect& boardEffect) const;
  /// Items that act everywhere, and those of the event.
  void CalcCorrectionBoostItem(int32_t eventID);
  void CalcCorrectionBoostItem(std::span<const std::shared_ptr<BoostItemEntity>> boostItemEntityList);
  void ResetCorrectionBoostItem();
  /// What ails the character on the pitch.
  void CalcStatusCondition();

  // Skills. The team matters for those that look at its affiliations.
  void CalcCorrectionSkill(TeamMembers teamCharacters = {});
  void CalcCorrectionSkill(const TeamParam& teamParam);
  void CalcCorrectionSkillOfCharacter(TeamMembers teamCharacters);
  void CalcCorrectionTempSkillOfCharacter();
  void CalcCorrectionSkillOfSpecialMove(CharacterEntity::SpecialMove& specialMove);
  SpecialMoveSkillData SearchSpecialMoveSkills(const CharacterEntity::SpecialMove& specialMove) const;
  /// Event -1 switches special skills off. Without `initParamCorrection` the effects add to those of earlier calls.
  void CalcCorrectionSpecialSkill(int32_t eventID, const StageInfo* stageInfo, bool initParamCorrection);
  bool CanUseSpecialSkill(int32_t eventID, bool rarityChecked) const;
  static bool IsSpecialSkillConditionSatisfied(const SpecialSkillInfo* specialSkillInfo, const StageInfo* stageInfo);
  /// Its effects hold at every moment, so they are part of the status. The rest acts in play.
  static bool IsSkillAlwaysEnabled(const SkillInfo* skillInfo);

 private:
  const CharacterInfo* info() const { return f_characterEntity == nullptr ? nullptr : f_characterEntity->info(); }
  int32_t CalcItemDropBonus(ValueType valueType, int32_t itemID) const;
  void AddFixed(CharacterParam& characterParam, const ParamCorrection& correction) const;
  void AddRate(CharacterParam& characterParam, const ParamCorrection& correction) const;
  void ResetCorrection(CorrectionType type);
  /// The special pools get as much as GP.
  void AddPools(CorrectionType type, int32_t GP, int32_t TP);
  template <class F>
  void EachBoardEffect(const BoardDictionary& boardEntityDictionary, F&& f) const;
  void CalcCorrectionImproperFieldPosition(bool subMemberImproperCheck);
  void CalcCorrectionPositionBonusUp();
  bool IsCoachCorrectionConditionSatisfied(const CoachInfo::Effect& coachEffect, const TeamEntity& teamEntity) const;
  void CalcSkillEffectOfCharacter(CorrectionType type, const SkillInfo& skillInfo, TeamMembers teamCharacters);
  void CalcSkillAddParams(CorrectionType type, const SkillInfo::Effect& effect, Define::SkillTarget target);
  void CalcUniqueSkillEffectOfCharacter(CorrectionType type, const SkillInfo& skillInfo);
  bool CheckSkillEffectConditionCleard(const SkillInfo::Effect& skillEffect, TeamMembers teamCharacters) const;
  template <class F>
  void EachEnabledSkill(F&& f) const;
  template <class F>
  void EachSpecialSkill(const StageInfo* stageInfo, F&& f) const;

  CharacterEntity* f_characterEntity = nullptr;
  Lent<CharacterParam> f_param;
  CharacterParam f_totalParam, f_baseParam, f_infoParam, f_fixedParam, f_stepPointEqualityParam, f_storedParam,
      f_teamParam, f_noCorrectionParam;
  std::vector<ParamCorrection> f_paramCorrections;
  bool f_becameCaptain = false;
  bool f_totalParamSynced = true;
  bool f_equipmentCorrected = false;
  bool f_coachCorrected = false;
  bool f_fieldPositionCorrected = false;
  bool f_captainCorrected = false;
};

}  // namespace Orvane
