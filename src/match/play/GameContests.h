#pragma once

#include "engine/EnumArray.h"
#include "match/play/GameTopic.h"
#include "match/play/MoveChoice.h"
#include "match/play/SpecialMovePower.h"

#include <array>
#include <memory>
#include <utility>

namespace Orvane {

class GameSaveData;
class SpecialMove;
struct StageInfo;

/// Special moves: a side chooses one, both meet, and the stronger one goes on.
class GameContests final : public GameTopic {
 public:
  using GameTopic::GameTopic;

  void CreateSpecialMove();
  /// For the play that begins.
  void Reset();
  /// A figure has been flicked.
  void BeginShot();

  // A phase each, called once a tick.
  void SpecialMoveSelect();
  void BallShoot();
  void PassCombo();
  void ShootChain();
  void CounterShoot();
  void BallDribble();
  void BallBlock();
  void Rivalry();
  void BallCatch();
  void SpecialMovePlay();

  void AskForSpecialMove(CharacterNo no, PlayerScene scene);
  void RemindOfSpecialMoves();

  /// What the side in turn is asked for, and what it answers.
  MoveChoice choice;

  // Moves, powers and results
  void SetSpecialMove(SpecialMoveType type, MovePtr specialMove) { f_specialMoves[type] = std::move(specialMove); }
  const MovePtr& GetSpecialMove(SpecialMoveType type) const { return f_specialMoves[type]; }
  const MovePtr& GetAttackSpecialMove() const { return f_attackSpecialMove; }
  const MovePtr& GetDefendSpecialMove() const { return f_defendSpecialMove; }
  /// `Shoot` to `Keeper`.
  SpecialMovePower& GetSpecialMovePower(SpecialMoveType type) { return f_specialMovePowers[type]; }
  /// The shot has met its real opponent: now its power counts.
  void RecalculateShootPower();
  float GetSpecialMoveShootPowerAfterBlock() const { return f_specialMoveShootPowerAfterBlock; }
  void SetCounterBasePower(int32_t power) { f_counterBasePower = power; }
  SpecialMoveResult CalcSpecialMoveBattleResult(const MovePtr& specialMove);
  void SetSpecialMoveResult(SpecialMoveType type, SpecialMoveResult result) { f_specialMoveResults[type] = result; }
  SpecialMoveResult GetSpecialMoveResult(SpecialMoveType type) const { return f_specialMoveResults[type]; }
  void ResetSpecialMoveResults() { f_specialMoveResults.values.fill(SpecialMoveResult::None); }
  void PlayJudgeEffect(BlockType type, const Character& defender, SpecialMoveResult result);

  // Who takes part
  /// From now on the side's controller acts, with that character if there is one.
  Player& ActivatePlayer(Team team, const Character* selected = nullptr);
  Character* GetCounterDamagedCharacter() const { return ToCharacter(f_counterDamagedCharacter); }
  void SetCounterDamagedCharacter(const Character* character);
  Team GetLastSpecialMoveBattleWinTeam() const { return f_lastSpecialMoveBattleWinTeam; }
  void SetLastSpecialMoveBattleWinTeam(Team team);
  Team GetSpecialMoveRouletteForcedWinTeam() const { return f_specialMoveRouletteForcedWinTeam; }
  void SetSpecialMoveRouletteForcedWinTeam(Team team) { f_specialMoveRouletteForcedWinTeam = team; }
  Define::KeeperSpecialMoveBattleType GetShootVsKeeperType() const;
  SpecialMoveUseTiming GetCharacterSpecialMoveUseTiming(const Character* character) const;
  /// With what a ranking adds to it.
  int32_t GetMySpecialMoveTotalPower(const StageInfo& stageInfo) const;

  // An exchange that an interruption cuts
  void StoreUsedSpecialMove(GameSaveData& saveData);
  void RestoreUsedSpecialMove(const GameSaveData& saveData);

  ShootType shootType = ShootType::None;
  PlayerScene playerScene = PlayerScene::Num;
  /// The one whose clip was shown last.
  MovePtr playSpecialMove;
  bool specialMovePlayed = false, specialMoveSucceeded = false, passComboPlayed = false;
  bool realculatedShootPower = false;
  /// Turn changes since the last special shot.
  int32_t freeCountOfSpecialMove = 0;
  SpecialMoveTotalPowerCounter specialMoveTotalPowerCounter;

 private:
  // Choices
  void BeginSpecialMoveSelect(Character& character);
  void UseSpecialMove(Character& character, const MovePtr& specialMove);
  void DeclineSpecialMove(Character& character, bool wasEnded);
  void BeginExchange(SpecialMoveType type);
  void MarkSpecialMoveSelected(Team team, SpecialMoveType type);
  void SetSpecialMoveSelected(Team team, SpecialMoveType type, bool selected);
  void SetSpecialMoveUseTiming(Team team, SpecialMoveUseTiming useTiming) {
    f_specialMoveUseTimings[static_cast<size_t>(+team)] = useTiming;
  }

  // Clips
  void PlaySpecialMoveClip(const MovePtr& specialMove, const Character& user);
  void PlaySpecialMoveClip(MovePtr specialMove, SpecialMovePlayMode playMode);
  void PlaySpecialShoot();
  void PlayDribbleBlock();
  void BeginCounterShoot(Character& blocker);
  void GoOnWithDribble();

  // Who is stronger
  void CalcPartyPower(const SpecialMovePower::Party& mine, const SpecialMovePower::Party& enemy, PowerSituation situation,
                      bool successCorrectionEnabled);
  void CalcSpecialMovePowerOfShoot(const MovePtr& specialMove, Character& shooter);
  void CalcSpecialMovePowerOfShootDefence(const MovePtr& specialMove, Character& defender, SpecialMoveType type);
  void CalcSpecialMovePowerOfDribbleVSBlock();
  SpecialMoveResult JudgeShootBlock(const MovePtr& specialMove);
  SpecialMoveResult JudgeDribbleBlock(SpecialMoveType type);
  Team GetDribbleBlockWinner();

  // Plain actions and counter shots
  MovePtr GetNomralSpecialMove(SpecialMoveType type, Character* parentCharacter);
  MovePtr GetCounterShootSpecialMove(const Move& counterSpecialMove, Character* character);
  const MovePtr& MakePlaceholder(SpecialMoveType type, const Character& character);

  MovePtr RestoreMove(Team team, int32_t characterID, int32_t specialMoveID, SpecialMoveType type);
  void RestoreShot();

  engine::Ref<SpecialMove> f_specialMove;
  SpecialMovePlayMode f_specialMovePlayMode = SpecialMovePlayMode::Movie;
  MovePtr f_attackSpecialMove, f_defendSpecialMove;
  engine::EnumArray<SpecialMoveType, MovePtr> f_specialMoves, f_dummySpecialMoves;
  engine::EnumArray<SpecialMoveType, std::shared_ptr<SpecialMoveInfo>> f_dummySpecialMoveInfos;
  engine::EnumArray<SpecialMoveType, SpecialMoveResult> f_specialMoveResults;
  engine::EnumArray<SpecialMoveType, SpecialMovePower> f_specialMovePowers;
  std::array<SpecialMoveUseTiming, 2> f_specialMoveUseTimings{};
  bool f_shootChained = false, f_specialMoveSynced = false, f_blockFirst = false;
  Team f_lastSpecialMoveBattleWinTeam = Team::None, f_specialMoveRouletteForcedWinTeam = Team::None;
  int32_t f_counterBasePower = 0;
  float f_specialMoveShootPowerAfterBlock = 0;
  CharacterNo f_counterDamagedCharacter = NO_OBJECT;
};

}  // namespace Orvane
