#pragma once

#include "engine/EnumArray.h"
#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"
#include "player/CharacterEntity.h"

#include <cstdint>

namespace Orvane {

class Character;
class SpecialMovePower;
struct MovePower;
class TeamParam;
struct GameSnapshot;
struct ScoreAttackTypeInfo;

/// Counts what the player's side does in a match of a score attack or a mini convention, and tells what that is worth by the
/// event's rules. All feats are counted all the time: the rules only choose among them.
class GameScoreAttack {
 public:
  using PointType = Define::ScorePointType;
  using SpecialMove = CharacterEntity::SpecialMove;

  /// -1, or an unknown set: nothing is worth anything.
  explicit GameScoreAttack(int32_t pointTypeSetID);

  // One feat. -1 for none of them.
  /// Some may have a rule, and still do not count.
  bool IsEnabled(PointType type) const;
  /// Worth a percentage of all that is worth points.
  bool IsRateScore(PointType type) const;
  int32_t GetRateScorePercentage(PointType type) const;
  int32_t GetScoreTotalPoint(PointType type) const { return GetScoreTotalPoint(type, CalcAddScoreTotalPoints()); }
  int32_t GetScoreTotalPoint(PointType type, int32_t sumPoint) const;
  int32_t GetScoreCount(PointType type) const;
  void SetScoreCount(PointType type, int32_t value);
  /// Its count is a share, not a number.
  static bool IsPercentCount(PointType type);
  /// Nothing has been done yet.
  void Reset();

  // The match
  int32_t CalcAddScoreTotalPoints() const;
  int32_t CalcRateScoreTotalPercentage() const;
  int32_t CalcRateScoreTotalPoints() const;
  /// What the members add, some of whom have a skill for it.
  int32_t CalcSkillBonusPoints() const;
  /// 0 for no character.
  int32_t CalcCharacterSkillBonusPoints(const CharacterEntity* characterEntity) const;
  /// Percent of what the match is worth: what one has a skill for, what a team has, and what an item adds. 0 for nobody.
  static int32_t GetCharacterSkillBonusRate(const CharacterEntity* characterEntity);
  static int32_t GetSkillBonusRate(const TeamParam* teamParam);
  static int32_t GetSkillBonusRate();
  static int32_t GetItemBoostRatePercentage();
  int32_t CalcNoItemTotalScorePoints() const;
  int32_t GetItemBoostPoint() const;
  int32_t CalcTotalScorePoints() const;

  // What happens in the match
  void EventSpecialMoveUsed(const Character* character, const SpecialMove* specialMove, SpecialMoveUseTiming useTiming);
  void EventSpecialMovePowerCalculated(const Character* character, const SpecialMove* specialMove,
                                       const SpecialMovePower& specialMovePower);
  /// The shot has met the last who could stop it.
  void EventShootPowerRealculated(const Character* character, const SpecialMove* specialMove,
                                  const SpecialMovePower& specialMovePower);
  void EventSpecialMoveCalcSuccess(const Character* character, const SpecialMove* specialMove, const MovePower& movePower);
  void EventTurnChanged(bool myTurnStarted, bool offenceOnTop);
  void EventFlyPassUsed(GameTeam team);
  void EventPassSucceeded(const Character* character, bool flyPass);
  void EventPassCut(const Character* character);
  void EventScoreUpdated(GameTeam team, GameShootType shootType, bool flickShotShoot);
  void EventStartFlickShot(GameTeam team);
  void EventAddedFlickShotPoint(GameTeam team, int32_t addPoint);
  void EventDamagedGP(GameTeam damagedCharacterTeam, int32_t damageValue);
  void EventPenaltyAreaShoot(const Character* character);
  void EventKeeperShotBlocked(const Character* gkCharacter);
  void EventPlayStart();
  void EventPlayActionShot(const Character* character, bool dribble);
  void EventTacticsUsed(GameTeam team);
  void EventItemGot(const Character* character);
  /// The match is won.
  void EventGameFinished(const TeamParam& teamParam, bool soccerBattle);

  void StoreGameSaveData(GameSnapshot& snapshot) const;
  void RestoreGameSaveData(const GameSnapshot& snapshot);

 private:
  struct ScorePointData {
    /// Null: the event does not ask for it.
    const ScoreAttackTypeInfo* rule = nullptr;
    /// Points, powers or times; the live score is asked for instead.
    int32_t count = 0;
  };

  void SetupPointTypes(int32_t pointTypeSetID);
  int32_t CalcPoint(PointType type) const;
  int32_t Sum(bool rates) const;
  void Add(PointType type, int32_t num = 1);
  void AddPower(const SpecialMove& specialMove, const SpecialMovePower& specialMovePower);
  void AddNormalShoot();

  engine::EnumArray<PointType, ScorePointData> f_scorePointDataList;
  /// Plays of either side. `BallPossession` counts those that began with the ball at a member's feet.
  int32_t f_playCount = 0;
  /// Some of them did not arrive.
  int32_t f_flyPassCount = 0;
  /// A play makes one plain shot at the most.
  int32_t f_lastCheckPlayCount = -1;
};

}  // namespace Orvane
