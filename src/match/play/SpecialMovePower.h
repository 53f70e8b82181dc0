#pragma once

#include "match/core/MovePower.h"
#include "player/CharacterEntity.h"

namespace Orvane {

class Character;
class TeamParam;
struct StageInfo;

/// The power of one side of a contest in the match that runs.
class SpecialMovePower : public MovePower {
 public:
  using SpecialMove = CharacterEntity::SpecialMove;
  using Situation = PowerSituation;
  /// As `MoveParty`.
  struct Party {
    const SpecialMove* specialMove = nullptr;
    const Character* character = nullptr;
    MovePower* power = nullptr;
    Define::SpecialMoveType type = Define::SpecialMoveType::None;
  };

  int32_t CalcTotalPower(bool successCorrectionEnabled, bool enemySkillEnabled, bool calcShootChain) const;
  int32_t CalcTotalPower(bool successCorrectionEnabled, bool calcShootChain) const;

  /// True when the success was rolled: `Game::OnSpecialMoveCalcSuccess` follows.
  static bool CalcPower(const Party& mine, const Party& enemy, bool resetSucceszEvari, Situation situation,
                        bool successCorrectionEnabled, bool randomSkillEnabled);
  static void CalcNormalPower(const Party& mine, const Party& enemy, bool resetSucceszEvari, Situation situation);
  static void CalcPowerComPreparation(const Party& mine, const Party& enemy, Situation situation);
  static void RecalculationVsSkill(const Party& mine, const Party& enemy, Situation situation);
};

/// The move with all that its user makes of it now.
UsableMove ToUsableMove(const CharacterEntity::SpecialMove& specialMove, const CharacterEntity& user);
/// What contests ask of a member of the team. To be taken again when skills, equipment or live step points change.
ContestTraits ToContestTraits(const CharacterEntity& characterEntity, TeamMembers teamMembers, bool enemySide, const StageInfo* stageInfo);

}  // namespace Orvane
