#pragma once

#include "match/core/MovePower.h"
#include "match/play/SpecialMove.h"
#include "player/GameSaveData.h"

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
  int32_t CalcTotalPower(bool successCorrectionEnabled = true, bool calcShootChain = true) const;

  static void CalcPower(const Party& mine, const Party& enemy, Situation situation, const Powers::PowerOptions& options = {});
  static void CalcNormalPower(const Party& mine, const Party& enemy, bool resetSuccessCount, Situation situation);
  static void CalcPowerComPreparation(const Party& mine, const Party& enemy, Situation situation);
  static void RecalculationVsSkill(const Party& mine, const Party& enemy, Situation situation);
  /// Points that the party's equipment and skills add to its chance on the roulette.
  static int32_t CalcRouletteCorrection(const Party& party);

  // Without the chained shot, which has a place of its own.
  void Store(GameSnapshot::UsedSpecialMoveInfo& usedSpecialMoveInfo) const;
  void Restore(const GameSnapshot::UsedSpecialMoveInfo& usedSpecialMoveInfo);
};

/// Settles a shot against the keeper by power alone.
class SpecialMovePowerCompare final : public Task, public ISpecialMoveAdditionalEvent {
 public:
  SpecialMovePowerCompare(int32_t shootPower, int32_t keeperPower, GameTeam shootedTeam);

  bool IsFinished() const override { return IsExited(); }
  bool IsSuccessed() const override { return f_successed; }
  bool IsFailed() const override { return !f_successed; }
  void OnUpdate() override;

 private:
  /// A tie goes to the shot.
  const bool f_successed;
};

/// The power of all special moves of the player's own side in a match. A shot counts once it has met the keeper.
class SpecialMoveTotalPowerCounter {
 public:
  void OnSpecialMovePowerCalculated(const Character* character, const SpecialMoveInfo& specialMove,
                                    const SpecialMovePower& power);
  void OnShootPowerRealculated(const Character* character, const SpecialMoveInfo& specialMove, const SpecialMovePower& power);

  int32_t totalPower = 0;

 private:
  void Add(const Character* character, const SpecialMovePower& power);
};

/// The move with all that its user makes of it now.
UsableMove ToUsableMove(const CharacterEntity::SpecialMove& specialMove, const CharacterEntity& user);
/// What contests ask of a member of the team. To be taken again when skills, equipment or live step points change.
ContestTraits ToContestTraits(const CharacterEntity& characterEntity, TeamMembers teamMembers, bool enemySide,
                              const StageInfo* stageInfo);

/// Brings moves and traits of a side's characters up to date, once all have joined and whenever a status or the line-up
/// changes.
void UpdateContests(MatchState& state, const TeamParam& teamParam, const StageInfo* stageInfo);

}  // namespace Orvane
