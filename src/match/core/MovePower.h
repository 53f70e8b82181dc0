#pragma once

#include "match/core/MatchState.h"

#include <memory>
#include <vector>

namespace Orvane {

struct SpecialMoveRouletteInfo;

/// How strong one side of a contest is, and what has made it so. Starts anew only by `Init`: calculations add to it.
struct MovePower {
  enum class CorrectionType : int32_t {
    None = -1, AttributeMatch, AttributeComparisonOfSpecialMove, AttributeComparisonOfCharacter, NearbyKizunaCharacter,
    Skill, EnemySkill, KizunaEffect, PowerUpBoard, SpecialSkill, StatusCondition, Num
  };
  struct SkillDetail {
    int32_t ID = 0, value = 0;
    bool targetEnemy = false;
  };

  static constexpr int32_t NORMAL_BASE_POWER = 5;
  static constexpr float FIXED_SCALE_MOVE_DISTANCE = 100;

  float baseValue = 0;
  /// Percent lost for each unit that the ball has moved, and what skills make of it.
  float attenuationRate = 1, attenuationRateOfSkill = 1;
  /// Hundredths.
  int32_t moveDistance = 0;
  /// Percent.
  engine::EnumArray<CorrectionType, int32_t> correctionRates;
  std::vector<SkillDetail> skillDetailList;
  bool shootChained = false;
  /// The power of the shot that goes on with this one.
  std::shared_ptr<MovePower> shootChainPower;
  float successPowerRate = 1;
  Define::SpecialMoveProbabilityType specialMoveProbabilityType = Define::SpecialMoveProbabilityType::None;
  int32_t rouletteSuccessRate = 0, rouletteSuccessFixed = 0;
  bool counterShootMode = false;
  int32_t counterBasePower = 0, counterShootCount = 0;

  void Init();
  /// What is calculated anew; who shoots back, and with what, stays.
  void ResetPower();
  /// Without what has happened to it since: the way of the ball, luck, and the list of skills.
  void CopyTo(MovePower& movePower) const;
  int32_t CalcBaseRateValue(int32_t value) const;
  /// What the opponent's skills leave of it.
  int32_t CalcAfterRateValue(int32_t value) const;
  int32_t CalcTotalRateValue(int32_t value, bool addEnemySkillEffect) const;
  float CalcAttenuationRate() const;
  // Totals are at least 1.
  int32_t CalcTotalPower(const DefineParams& defines, bool successCorrectionEnabled, bool enemySkillEnabled,
                         bool calcShootChain) const;
  /// With the opponent's skills, those against a chained shot included.
  int32_t CalcTotalPower(const DefineParams& defines, bool successCorrectionEnabled = true, bool calcShootChain = true) const;
  int32_t CalcPowerOfSpecialMoveCard() const;
  int32_t GetTotalAttributeBonus() const;
  int32_t CalcTotalSkillValue() const;
};

/// One party of a contest. The power and, for an action without a special move, the move may be missing.
struct MoveParty {
  const UsableMove* move = nullptr;
  CharacterNo character = NO_OBJECT;
  MovePower* power = nullptr;
  /// Counts where there is no move.
  Define::SpecialMoveType type = Define::SpecialMoveType::None;

  Define::SpecialMoveType moveType() const;
};

/// Chances per thousand.
struct SuccessParams {
  int32_t Probability = 0;
  bool Enabled = true, Fixed = false;
};
using SuccessChances = engine::EnumArray<Define::SpecialMoveProbabilityType, SuccessParams>;

/// What a roulette gives to the player's own side, in percent.
struct RouletteRates {
  int32_t successRate = 0, bonusRate = 0, visibleBonusRate = 0;
  int32_t successRateMin = 0, successRateMax = 0;
  /// A `RouletteBonusTelop`.
  int32_t bonusTelop = -1;
};

/// The sums behind contests of special moves. They draw from the state's first generator, in the order in which they
/// stand: a copy of the state rolls by itself.
namespace Powers {

using Situation = PowerSituation;

/// What a calculation draws and uses up. Without any of it, it can be repeated.
struct PowerOptions {
  /// Draws how well the move succeeds.
  bool successCorrectionEnabled = false;
  /// Skills that act by chance may act.
  bool randomSkillEnabled = false;
  /// A skill that has waited for failures begins to count anew.
  bool resetSuccessCount = false;
};

/// Wind beats mountain, mountain fire, fire forest, and forest wind.
int32_t CompareAttribute(int32_t correctionRate, Define::Attribute myAttribute, Define::Attribute enemyAttribute);
float CalcBasePower(const CharacterState& character, const UsableMove& move);
float CalcNormalBasePower(const CharacterState& character, Define::SpecialMoveType type);

/// The whole calculation. True when the success was rolled.
bool CalcPower(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation,
               const PowerOptions& options = {});
/// What helps and hinders a move against an opponent, item by item; and all of it together, on top of what its record holds.
const engine::EnumArray<MovePower::CorrectionType, int32_t>& CalcCorrectionRates(MatchState& state, const MoveParty& mine,
                                                                                 const MoveParty& enemy, Situation situation,
                                                                                 bool successCorrectionEnabled);
int32_t CalcCorrectionRateTotal(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation);
/// Without a special move: for menus, and in a contest.
void CalcNormalPower(const MatchState& state, const MoveParty& mine);
void CalcNormalPower(MatchState& state, const MoveParty& mine, const MoveParty& enemy, bool resetSuccessCount,
                     Situation situation);
/// What the computer expects: nothing is drawn, and `Kavir` counts as if it had begun.
void CalcPowerComPreparation(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation);
/// The power of the strongest of its own moves that it can pay for; without one, that of a plain action.
int32_t GetMaxSpecialMovePower(MatchState& state, CharacterNo no, Define::SpecialMoveType type, CharacterNo enemy);
/// A shot has met its real opponent: adds what depends on that one.
void RecalculationVsSkill(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation);

// Skills in contests. The answers say whether a row of failures has made one act.
bool CalcCorrectionRateOfSkill(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation,
                               bool vsRecalculation, bool randomSkillEnabled);
bool CheckSkillConditionCleard(MatchState& state, const SkillInfo& skillInfo, CharacterNo mine, CharacterNo enemy,
                               bool randomSkillEnabled);
/// Finds the effect by its place among the skill's.
bool CheckSkillEffectConditionCleard(const MatchState& state, const SkillInfo& skillInfo, size_t effectIndex,
                                     const MoveParty& mine, const MoveParty& enemy, Situation situation, CharacterNo skillUser);
bool IsCheckSpecialMoveDetailType(Define::SpecialMoveDetailType detailType, const MoveParty& party, Situation situation);

// Success. The chances add up to a thousand.
SuccessChances CalcSuccessChances(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation,
                                  bool& usedFailureCount);
void CalcSuccessCorrectionParams(SuccessChances& chances);
/// Draws by a number below a thousand.
Define::SpecialMoveProbabilityType ChooseSuccess(const SuccessChances& chances, int32_t drawn);
float GetSuccessPowerRate(const MatchState& state, const CharacterState& character, Define::SpecialMoveProbabilityType type);

// The roulette between shot and keeper.
int32_t CalcRouletteCorrection(const CharacterState& character, const MoveParty& party);
/// The row is that of the stronger side's share; without one there is no bonus, and the old range.
RouletteRates CalcRouletteRates(const MatchState& state, int32_t shootPower, int32_t keeperPower, GameTeam shootedTeam,
                                int32_t winningCorrectionRate, const SpecialMoveRouletteInfo* rouletteInfo);
/// The keeper's share of both powers, in percent.
int32_t CalcKeeperShare(int32_t shootPower, int32_t keeperPower);

}  // namespace Powers

}  // namespace Orvane
