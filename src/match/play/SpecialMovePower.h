#pragma once

#include "engine/EnumArray.h"
#include "framework/GameTypes.h"
#include "player/CharacterEntity.h"

#include <memory>
#include <vector>

namespace Orvane {

class Character;

/// How strong a special move is in one contact, and what has made it so.
class SpecialMovePower {
 public:
  using SpecialMove = CharacterEntity::SpecialMove;
  using Situation = PowerSituation;
  enum class CorrectionType : int32_t {
    None = -1, AttributeMatch, AttributeComparisonOfSpecialMove, AttributeComparisonOfCharacter, NearbyKizunaCharacter,
    Skill, EnemySkill, KizunaEffect, PowerUpBoard, SpecialSkill, StatusCondition, Num
  };
  struct SkillDetail {
    int32_t ID = 0, value = 0;
    bool targetEnemy = false;
  };
  /// One party of a contact. The power and, without a special move, the move may be missing.
  struct Party {
    SpecialMove* specialMove = nullptr;
    Character* character = nullptr;
    SpecialMovePower* power = nullptr;
    Define::SpecialMoveType type = Define::SpecialMoveType::None;
  };

  static constexpr int32_t NORMAL_BASE_POWER = 5;

  float baseValue = 0;
  /// Percent lost for each unit that the ball has moved, and what skills make of it.
  float attenuationRate = 1, attenuationRateOfSkill = 1;
  /// Hundredths.
  int32_t moveDistance = 0;
  /// Percent.
  engine::EnumArray<CorrectionType, int32_t> correctionRates;
  std::vector<SkillDetail> skillDetailList;
  bool shootChained = false;
  /// Of the shot that goes on with this one.
  std::shared_ptr<SpecialMovePower> shootChainPower;
  float successPowerRate = 1;
  Define::SpecialMoveProbabilityType specialMoveProbabilityType = Define::SpecialMoveProbabilityType::None;
  int32_t rouletteSuccessRate = 0, rouletteSuccessFixed = 0;
  bool counterShootMode = false;
  int32_t counterBasePower = 0, counterShootCount = 0;

  void Init() { *this = SpecialMovePower(); }
  float CalcAttenuationRate() const;
  /// At least 1.
  int32_t CalcTotalPower(bool successCorrectionEnabled, bool calcShootChain, bool enemySkillEnabled = true) const;
  int32_t CalcPowerOfSpecialMoveCard() const;
  int32_t GetTotalAttributeBonus() const;
  int32_t CalcTotalSkillValue() const;

  /// The whole calculation, draws included.
  static void CalcPower(const Party& mine, const Party& enemy, bool resetSucceszEvari, Situation situation,
                        bool successCorrectionEnabled, bool randomSkillEnabled);
  /// Without a special move.
  static void CalcNormalPower(const Party& mine, const Party& enemy, bool resetSucceszEvari, Situation situation);
  /// What the computer expects.
  static void CalcPowerComPreparation(const Party& mine, const Party& enemy, Situation situation);
  static void RecalculationVsSkill(const Party& mine, const Party& enemy, Situation situation);
};

}  // namespace Orvane
