#pragma once

#include "engine/EnumArray.h"
#include "framework/Define.h"
#include "framework/GameTypes.h"
#include "player/BattleRecords.h"
#include "player/MissionEntities.h"
#include "player/SealedSaveData.h"

#include <array>
#include <cstdint>
#include <vector>

namespace Orvane {

/// The numbers of an entity, kept beside it.
template <class E, size_t N>
struct StoredNumbers {
  void Store(const E& entity) {
    const auto numbers = NumbersOf(entity);
    for (size_t i = 0; i < N; ++i) values[i] = *numbers.at(i);
  }
  void Restore(E& entity) const {
    const auto numbers = NumbersOf(entity);
    for (size_t i = 0; i < N; ++i) *numbers.at(i) = values[i];
  }

  std::array<int32_t, N> values{};
};

/// A match as it stood at its last save point. -1 and `None` mean that there is nothing.
struct GameSnapshot {
  static constexpr int32_t SAVE_DATA_VERSION = 14;
  static constexpr size_t SIDE_NUM = static_cast<size_t>(GameTeam::Num);
  template <class T>
  using BySide = std::array<T, SIDE_NUM>;
  /// Five on the pitch, then the substitute.
  template <class T>
  using ByMember = std::array<T, Define::TEAM_MEMBER_NUM>;

  /// A contest that was under way, with the clock of the side that plays.
  struct SpecialMoveExchange {
    GameTeam specialMoveUsedTeam = GameTeam::None;
    int32_t specialMoveUsedCharacterID = -1;
    GameTeam attackSpecialMoveTeam = GameTeam::None;
    int32_t attackCharacterID = -1;
    DribbleType attackCharacterDribbleType = DribbleType::None;
    int32_t attackSpecialMoveID = -1;
    Define::SpecialMoveType attackSpecialMoveType = Define::SpecialMoveType::None;
    int32_t defendCharacterID = -1, defendSpecialMoveID = -1;
    Define::SpecialMoveType defendSpecialMoveType = Define::SpecialMoveType::None;
    bool shootChained = false, specialMovePlayed = false, passComboPlayed = false;
    int32_t playedCharacterID = -1;
    bool playTimerExtraTime = false;
    int64_t playTimeMicroseconds = 0, timeLimitMicroseconds = 0, timeLimitMicrosecondOffset = 0;
    int32_t turnContinueCount = 0, turnContinueCountMax = 0;
    bool remainingPlayCountUpdated = false;
    /// An item has granted one more play.
    bool itemTurnContinue = false;
  };

  struct GameInfo {
    /// The server knows the match by it.
    int32_t gameID = -1;
    /// It has begun; a save point has stored how it stood.
    bool gameStarted = false, playing = false;
    int32_t gameTime = 0, gameTurn = 0;
    GameHalf half = GameHalf::First;
    GameTeam firstPlayTeam = GameTeam::Left;
    GamePlayTurn playTurn = GamePlayTurn::First;
    int32_t playCount = 0, turnChangeCount = 0, teamNo = 0;
    int32_t nextItemEntryTurn = 0, itemEntryElapsedTurn = 0, lastItemEnteredGridNo = 0;
    int32_t savePhase = 0;
    GameTeam teamWhereSpecialItemAppeared = GameTeam::None;
    int32_t lastEntryGimmickID = 0;
    GameTeam myTeam = GameTeam::Left;
    engine::EnumArray<Define::GameItem, int32_t> numUsedItems;
    int64_t rankingGameStartTime = 0;
    int32_t rankingGameBoostItemRate = 0;
    /// The seeds of the generators that the match replays; all 0 when none is stored.
    std::array<int64_t, 4> gameRandomSeeds{}, gimmickRandomSeeds{};
    SpecialMoveExchange exchange;
    int32_t tempHitCharacterID = -1;
    Define::SpecialMoveType firstAttackedSpecialMoveType = Define::SpecialMoveType::None;
    int32_t mySpecialMoveTotalPower = 0;
    int32_t previousPassedCharacterID = 0;
    uint8_t previousPassedCharacterTurn = 0;
    /// The player has paid for an easier opponent.
    bool weakened = false;
  };

  struct TeamInfo {
    int32_t score = 0, TTP = 0, remainingPlayCount = 0, ohajikiPoint = 0, formationID = -1;
    ByMember<int32_t> memberIDs{-1, -1, -1, -1, -1, -1};
    ByMember<bool> memberChanges{};
    /// A change of players that was decided, but not made yet.
    ByMember<int32_t> reserveChangeIDs{-1, -1, -1, -1, -1, -1};
    int32_t reserveFormationID = -1, reserveCaptainID = -1;
    int64_t elapsedPlayTimeMicroseconds = 0;
    int32_t lastSuccessType = 0, failureCount = 0, penguinGuard = 0;
    std::array<int32_t, 2> collectItemCounts{-1, -1};
    /// Who leads now; 0 in a save that does not tell yet.
    int32_t captainID = 0;
  };

  struct CharacterInfo {
    int32_t ID = -1;
    /// GP, TP, KP, SP and the step points.
    std::array<int32_t, 8> param{};
    engine::Vector3 position, rotation;
    int32_t restCount = 0, shotCount = 0;
    bool playEnded = false, overrideEnabled = true, specialMoveUsed = false, blowOff = false;
    /// One for each `Define::SpecialMoveType`.
    std::array<bool, 4> specialMoveSelecteds{};
    engine::Vector3 velocity;
    int32_t reduceCount = 0;
    float powCount = 0;
  };

  struct BallInfo {
    engine::Vector3 position, rotation, shootPosition;
  };

  /// A thing on the pitch, by the cell that it stands on.
  struct ItemInfo {
    int32_t gimmickID = -1, gridNo = -1;
  };

  struct GoalHistory {
    /// The shooter's side, which has conceded an own goal.
    GameTeam team{};
    GameHalf half{};
    int32_t characterID = -1, gameTime = -1;
    bool ownGoal = false;
  };

  struct OneTimeRecord {
    int32_t missionFlagCategory = 0, flagNo = 0;
  };
  struct LimitedTimeRecord {
    int32_t limitedTimeRecordID = 0, limitedTimeRecordCount = 0;
  };
  struct AchievementInfo {
    bool cleared = false;
    int32_t value = 0;
  };

  struct ScoreAttackInfo {
    int32_t maxTotalPower = 0, teamTotalPower = 0, bestAttributeBonus = 0, specialMoveCount = 0, passCount = 0, shootCount = 0,
            shootChainCount = 0, ohajikiPointCount = 0, ohajikiShootCount = 0, ohajikiCount = 0, shootBlockCount = 0,
            flyPassSuccessCount = 0, flyPassCount = 0, offensivePoint = 0, defensivePoint = 0, superSuccessCount = 0,
            totalGPDamage = 0, normalShootCount = 0, dribbleMoveCount = 0, passCutCount = 0, tacticsCount = 0, itemGetCount = 0,
            ballkeepCount = 0, playCount = 0, specialMoveDribbleCount = 0, specialMoveBlockCount = 0, comboShoot = 0,
            teamAllTotalPower = 0;
  };

  /// The power of a move that is being played.
  struct UsedSpecialMoveInfo {
    enum class SpecialMoveType : int32_t { None = -1, Shoot, ShootChain, Block, Dribble, Num };

    SpecialMoveType type{};
    float baseValue = 0, attenuationRate = 1, attenuationRateOfSkill = 1;
    int32_t moveDistance = 0;
    std::array<int32_t, 10> correctionRates{};
    bool shootChained = false;
    float successPowerRate = 1;
    Define::SpecialMoveProbabilityType specialMoveProbabilityType = Define::SpecialMoveProbabilityType::None;
    int32_t rouletteSuccessRate = 0, rouletteSuccessFixed = 0, counterShootCount = 0;
  };

  /// A character in flight.
  struct MotionInfo {
    int32_t characterID = -1;
    engine::Vector3 blowRotation;
    float blowElapsedTime = 0, blowLaunchAngle = 0;
  };

  struct StatusConditionInfo {
    std::array<int32_t, 2> statusConditionIDs{-1, -1};
    std::array<uint8_t, 2> statusConditionTurnCounts{};
  };

  void Fields(SaveArchive& archive);

  int32_t saveVersion = 0;
  GameInfo gameInfo;
  BySide<TeamInfo> teamInfos;
  BySide<ByMember<CharacterInfo>> characterInfos;
  BallInfo ballInfo;
  std::array<ItemInfo, 9> recoveryItemInfos;
  std::vector<GoalHistory> goalHistoryList;
  StoredNumbers<BestBattleRecordEntity, 14> bestBattleRecord;
  StoredNumbers<TotalBattleRecordEntity, 43> totalBattleRecord;
  StoredNumbers<DailyMissionRecordEntity, 11> dailyMissionRecord;
  /// These two mirror what the record manager has noted since the game was started.
  std::vector<OneTimeRecord> storeOneTimeRecordInfoList;
  std::vector<LimitedTimeRecord> storeLimitedTimeRecordInfoList;
  /// In the rows of the match's achievement checker.
  std::vector<std::vector<AchievementInfo>> achievementInfos;
  /// Special rewards earned, but not granted yet.
  int32_t specialRewardCount = 0;
  ScoreAttackInfo scoreAttackInfo;
  /// One for each `UsedSpecialMoveInfo::SpecialMoveType`.
  std::array<UsedSpecialMoveInfo, 4> usedSpecialMoveInfos;
  std::array<MotionInfo, 5> motionInfos;
  BySide<ByMember<StatusConditionInfo>> statusConditionInfos;
  std::array<ItemInfo, 60> pointItemInfos;
  /// How often each fixed item has come.
  std::array<int32_t, 4> fixedItemEntryCounts{};
  /// How many of each fixed item the player's side has got.
  std::array<int32_t, 4> fixedItemGainCounts{};

 private:
  void GameFields(SaveArchive& archive, int32_t version);
  void RecordFields(SaveArchive& archive, int32_t version);
};

/// The match that an interruption must not cost the player: it is written at every save point and goes with the end.
class GameSaveData final : public SealedRecord<GameSnapshot> {
 public:
  GameSaveData()
      : SealedRecord({.fileName = "p2mfr70h0u19jz0n", .size = 10496, .blockSize = 64, .swapCount = 256, .number = 4}) {}
  /// The lists of the record manager stay.
  bool Init() override;
  bool Delete() override {
    Init();
    return SealedRecord::Delete();
  }

 protected:
  void Write(SaveArchive& archive) override {
    saveVersion = SAVE_DATA_VERSION;
    SealedRecord::Write(archive);
  }
  bool ConvertData() override;
};

}  // namespace Orvane
