#pragma once

#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"
#include "player/BattleRecords.h"

#include <cstdint>
#include <functional>
#include <span>

namespace Orvane {

class CountUpRecordEntity;
class DailyMissionRecordEntity;
class GameInfo;
class LimitedTimeRecordEntity;
class OneTimeRecordEntity;
class RankingRecordEntity;
class TeamEntity;
struct GameSnapshot;
struct MissionInfo;
struct ShopItemInfo;
struct SpecialMoveInfo;

/// Keeps count of what the player does, for missions and for the book of records. Whoever lets something happen tells it here.
/// The numbers are the player's, and are saved with the rest.
class RecordManager {
 public:
  enum class BattleRecordCategory : int32_t { None = -1, Trekkal, Friend, Stadium, Ranking, Event, TrainingGround, All };
  enum class CountUpRecordType : int32_t {
    NumCaptures, NumGachaPlaySingles, NumGachaPlayMultiples, NumPurchaseBalls, NumPurchaseEquipments, NumPurchaseItems,
    NumPurchaseSecretBooks, NumPurchaseStrengtheningMaterial, NumPurchaseEvolutionMaterial, NumReceivePresentFromFan,
    NumExchangeAtRankingShop, NumSendBall, NumBattleWithFriend
  };
  static constexpr int32_t ONE_TIME_RECORD_BASE_ID_MISSION = 10000, BATTLE_RECORD_ID_TREKKAL = 0, BATTLE_RECORD_ID_FRIEND = 1;

  // Records, made when they are asked for the first time.
  /// The whole story has one, and so have friends; every other stage keeps its own.
  static int32_t ToBattleRecordID(const GameInfo& gameInfo);
  static TotalBattleRecordEntity& GetTotalBattleRecord(const GameInfo& gameInfo);
  static BestBattleRecordEntity& GetBestBattleRecord(int32_t ID);
  static OneTimeRecordEntity& GetOneTimeRecord(Define::MissionFlagCategory missionFlagCategory);
  static CountUpRecordEntity& GetCountUpRecord(CountUpRecordType countUpRecordType);
  /// The record of today.
  static DailyMissionRecordEntity& GetDailyMissionRecord();
  static LimitedTimeRecordEntity& GetLimitedTimeRecord(int32_t ID);
  static RankingRecordEntity& GetRankingRecord(int32_t rankingID);
  /// All battles of the category in one.
  static void CalcTotalBattleRecord(TotalBattleRecordEntity& sum, BattleRecordCategory category);
  /// The highest value of each kind in any of them.
  static void CalcBestBattleRecord(BestBattleRecordEntity& best, BattleRecordCategory category);

  /// Back to what was saved last.
  static void Reset();

  // A match: what the player's own side does.
  void RecordGameStarted() { f_best.Init(); }
  void RecordPassSucceeded(const GameInfo& gameInfo);
  void RecordTacticsUsed(const GameInfo& gameInfo);
  void RecordRecoveryItemGotInGame(const GameInfo& gameInfo, Define::GimmickSkill skill);
  void RecordSpecialMoveUsed(const GameInfo& gameInfo, const SpecialMoveInfo& specialMoveInfo,
                             SpecialMoveUseTiming specialMoveUseTiming);
  static void RecordSpecialMoveSucceeded(const GameInfo& gameInfo, int32_t characterID, const SpecialMoveInfo& specialMoveInfo);
  /// The strength of a move, which may drive on the shot of another.
  void RecordSpecialMovePowerCalculated(int32_t characterID, int32_t specialMoveID, int32_t power, bool shootChained);
  void RecordScoreUpdated(const GameInfo& gameInfo, int32_t shooterID, GameShootType shootType, bool ownGoal);
  /// `team`: the one that has played, where the stage has lent it; otherwise the selected one.
  void RecordGameFinished(const GameInfo& gameInfo, int32_t myScore, int32_t enemyScore, bool autoModeEnabled,
                          const TeamEntity* team = nullptr);
  /// A match that was cut short in its result is there again. What no save had taken along is counted now.
  void RecordResultResumed(const GameInfo& gameInfo, int32_t myScore, int32_t enemyScore);
  void RecordGameRetired(const GameInfo& gameInfo);
  /// Whoever played in that position has gone.
  static void RecordCharacterChangedInGame(Define::FieldPosition fieldPosition);
  static void RecordFieldPositionChangedInGame() { RecordOneTime(Define::MissionType::PositionChangedInGame); }
  static void RecordChangedFormationInGame() { RecordOneTime(Define::MissionType::FormationChangedInGame); }
  static void RecordEnemyTeamInfoConfirmed() { RecordOneTime(Define::MissionType::EnemyTeamInfoConfirmed); }
  /// What the match has brought so far, for one that is cut short.
  void Store(const GameInfo& gameInfo, GameSnapshot& snapshot) const;
  void Restore(const GameInfo& gameInfo, const GameSnapshot& snapshot);

  // Growth
  static void RecordLevelUPCharacter(int32_t level);
  /// That many materials were used for one value, or for experience.
  static void RecordStrengthen(int32_t characterID, Define::CharacterParameterType paramType, int32_t num);
  static void RecordCharacterLevelCapBreak();
  /// A special move of that type has reached a further limit break.
  static void RecordLevelUpSpecialMovePower(Define::SpecialMoveType type, int32_t level);
  /// With the rank that was reached.
  static void RecordRankUpCharacter(int32_t characterID, Define::Rarity rarity);
  /// A team as it stands now, if none had more power or more fans.
  static void RecordSetTeam(const TeamEntity& team);
  static void RecordEquippedItem(int32_t itemID);

  // A match that is won
  static void RecordBattleWinWithCoach(int32_t coachID) { RecordOneTimeOf(Define::MissionType::WinOfSpecifiedCoach, coachID); }
  static void RecordBattleWinWithManager(int32_t managerID) {
    RecordOneTimeOf(Define::MissionType::WinOfSpecifiedManager, managerID);
  }
  /// Whether all members had something in common.
  static void RecordGameCleared(int32_t stageID, const TeamEntity& team);

  // Power-up boards: one gear is full, all four are, and their lines shine as well.
  static void RecordSetBoardGear() { RecordOneTime(Define::MissionType::FilledBoardGear); }
  static void RecordLinkedBoard(int32_t ID);
  static void RecordFullLinkedBoard() { RecordOneTime(Define::MissionType::FullLinkedBoard); }

  // Home. Each belongs to the same save as what it counts.
  static void RecordChangedDiorama() { RecordOneTime(Define::MissionType::DioramaChanged); }
  static void RecordChangedHomeBG() { RecordOneTime(Define::MissionType::HomeBGChanged); }
  static void RecordChangedFigurePosition() { RecordOneTime(Define::MissionType::HomeCharacterPositionChanged); }
  /// A photo was taken.
  static void RecordCaptured();
  /// The first of a day, for every record of logins or for one.
  static void RecordLogin(int32_t recordID = -1);
  /// That many times one thing of a shop.
  static void RecordPurchase(int32_t shopID, const ShopItemInfo& shopItemInfo, int32_t num);
  /// One character, or several at once.
  static void RecordRolledGacha(bool single);
  /// Once for each friend who gets stamina.
  static void RecordSendBallToFriend();
  static void RecordBattleWithFriend();
  static void RecordPlayedChanceGame();
  static void RecordReceivedPresentFromFan();

  /// It has happened at least once, for every open mission of that type that the filter lets pass.
  static void RecordOneTime(Define::MissionType missionType, const std::function<bool(const MissionInfo&)>& filter = {});

 private:
  /// For those about one character, coach or the like.
  static void RecordOneTimeOf(Define::MissionType missionType, int32_t ID);
  /// One more for every record of that kind that is open when the match begins and whose options the filter lets pass.
  static void RecordLimitedTime(Define::LimitedTimeRecordType type, const GameInfo& gameInfo,
                                const std::function<bool(std::span<const int32_t>)>& filter = {});
  static void RecordLimitedTimeOfGame(const GameInfo& gameInfo, bool won, const TeamEntity& team);

  /// The record of the match that runs.
  BestBattleRecordEntity f_best{0};
  /// The snapshot has counted the match, the player's data had not.
  bool f_gameRestored = false;
};

}  // namespace Orvane
