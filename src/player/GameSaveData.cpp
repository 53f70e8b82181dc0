/*
 * Lays out a stored match field by field and brings older saves up to the current version. Fields
 * reads the version first and hands it to GameFields and RecordFields, since it decides which
 * fields are present and how much reserved space follows them. The order of the archive calls is
 * the file format, so a new field may only take reserved space, which shrinks by as many bytes.
 * ConvertData then resets what an older save could not have filled, and Init empties the match but
 * keeps the record manager's two lists.
 */
#include "player/GameSaveData.h"

#include <utility>

namespace Orvane {

// Later versions took their fields from the space that earlier ones had left, so every version has the same length.

void GameSnapshot::GameFields(SaveArchive& archive, int32_t version) {
  GameInfo& game = gameInfo;
  archive(game.gameID, game.gameStarted, game.playing, game.gameTime, game.gameTurn, game.half, game.firstPlayTeam,
          game.playTurn, game.playCount, game.turnChangeCount, game.teamNo, game.nextItemEntryTurn, game.itemEntryElapsedTurn,
          game.lastItemEnteredGridNo, game.savePhase, game.teamWhereSpecialItemAppeared, game.lastEntryGimmickID, game.myTeam);
  // The eighth item came with version 7 and took its 4 bytes from the reserve below: 7 * 4 + 52
  // and 8 * 4 + 48 are both 80.
  for (size_t item = 0; item < (version < 7 ? 7u : 8u); ++item) archive(game.numUsedItems.values[item]);
  archive(game.rankingGameStartTime, game.rankingGameBoostItemRate, game.gameRandomSeeds);
  SpecialMoveExchange& exchange = game.exchange;
  archive(exchange.specialMoveUsedTeam, exchange.specialMoveUsedCharacterID, exchange.attackSpecialMoveTeam,
          exchange.attackCharacterID, exchange.attackCharacterDribbleType, exchange.attackSpecialMoveID,
          exchange.attackSpecialMoveType, exchange.defendCharacterID, exchange.defendSpecialMoveID,
          exchange.defendSpecialMoveType, exchange.shootChained, exchange.specialMovePlayed, exchange.passComboPlayed,
          exchange.playedCharacterID, exchange.playTimerExtraTime, exchange.playTimeMicroseconds,
          exchange.timeLimitMicroseconds, exchange.timeLimitMicrosecondOffset, exchange.turnContinueCount,
          exchange.turnContinueCountMax, exchange.remainingPlayCountUpdated);
  // itemTurnContinue belongs to the exchange but is stored here, apart from its other fields.
  // Moving it up to them would shift everything after it.
  archive(game.tempHitCharacterID, game.firstAttackedSpecialMoveType, game.mySpecialMoveTotalPower, game.gimmickRandomSeeds,
          game.previousPassedCharacterID, game.previousPassedCharacterTurn, exchange.itemTurnContinue,
          game.weakened)
      .Reserve(version < 7 ? 52 : 48);

  for (TeamInfo& team : teamInfos)
    archive(team.score, team.TTP, team.remainingPlayCount, team.ohajikiPoint, team.formationID, team.memberIDs,
            team.memberChanges, team.reserveChangeIDs, team.reserveFormationID, team.reserveCaptainID,
            team.elapsedPlayTimeMicroseconds, team.lastSuccessType, team.failureCount, team.penguinGuard,
            team.collectItemCounts, team.captainID)
        .Reserve(104);
  for (auto& side : characterInfos) {
    for (CharacterInfo& character : side) {
      archive(character.ID, character.param).Reserve(60).Vector(character.position).Vector(character.rotation);
      archive(character.restCount, character.shotCount, character.playEnded, character.overrideEnabled, character.specialMoveUsed,
              character.blowOff, character.specialMoveSelecteds)
          .Vector(character.velocity);
      archive(character.reduceCount).Float(character.powCount).Reserve(36);
    }
  }
  archive.Vector(ballInfo.position).Vector(ballInfo.rotation).Vector(ballInfo.shootPosition).Reserve(52);
  const bool fewItems = version < 5;
  // Both layouts fill 288 bytes. Before version 5 these are 4 entries of 8 + 32 bytes and 128 at
  // the end, from then on 9 entries of 8 + 20 bytes and 36 at the end.
  for (size_t i = 0; i < (fewItems ? 4 : recoveryItemInfos.size()); ++i)
    archive(recoveryItemInfos[i].gimmickID, recoveryItemInfos[i].gridNo).Reserve(fewItems ? 32 : 20);
  archive.Reserve(fewItems ? 128 : 36);
}

void GameSnapshot::RecordFields(SaveArchive& archive, int32_t version) {
  constexpr int32_t GOAL_SIZE = 11;
  archive.Count(goalHistoryList, GOAL_SIZE);
  for (GoalHistory& goal : goalHistoryList) {
    // The file holds side and half as one byte each, so they pass through local bytes. Writing
    // them back matters when loading and changes nothing when storing.
    auto team = static_cast<uint8_t>(goal.team), half = static_cast<uint8_t>(goal.half);
    archive(team, half, goal.characterID, goal.gameTime, goal.ownGoal);
    goal.team = static_cast<GameTeam>(team);
    goal.half = static_cast<GameHalf>(half);
  }

  // Where arrays of a record belong together, the file has them entry by entry.
  const auto interleaved = [&archive](auto& values, size_t first, size_t arrays, size_t size) {
    // For first 7, 3 arrays and size 2 the order is 7, 9, 11, then 8, 10, 12: the first entry of
    // each array, then the second.
    for (size_t entry = 0; entry < size; ++entry)
      for (size_t array = 0; array < arrays; ++array) archive(values[first + array * size + entry]);
  };
  const auto plain = [&archive](auto& values, size_t first, size_t end) {
    for (size_t i = first; i < end; ++i) archive(values[i]);
  };
  auto& best = bestBattleRecord.values;
  plain(best, 0, 7);
  interleaved(best, 7, 3, 2);
  plain(best, 13, 14);
  archive.Reserve(64);
  auto& total = totalBattleRecord.values;
  plain(total, 0, 9);
  interleaved(total, 9, 4, 4);
  plain(total, 25, 30);
  // Entry 33 exists from version 10 and entry 41 from version 7. An older file has no place for
  // them at this point, so they are skipped and the values after them still land on their own
  // index.
  plain(total, 30, version < 10 ? 33 : 34);
  plain(total, 34, version < 7 ? 41 : 42);
  plain(total, 42, 43);
  // Keeps the total at 228 bytes: 41 numbers and 64, 42 and 60, or 43 and 56.
  archive.Reserve(version < 7 ? 64 : version < 10 ? 60 : 56);
  archive(dailyMissionRecord.values).Reserve(48);
}

void GameSnapshot::Fields(SaveArchive& archive) {
  // This has to come first: when loading, the version is known only after this call, and
  // everything below depends on it.
  archive(saveVersion);
  const int32_t version = saveVersion;
  GameFields(archive, version);
  RecordFields(archive, version);

  archive.Count(storeOneTimeRecordInfoList, 8);
  for (OneTimeRecord& record : storeOneTimeRecordInfoList) archive(record.missionFlagCategory, record.flagNo);

  constexpr int32_t ACHIEVEMENT_SIZE = 13;
  archive.Count(achievementInfos, 4);
  // The sizes of all rows come before the first entry of any row, so this loop cannot be merged
  // with the next.
  for (auto& row : achievementInfos) archive.Count(row, ACHIEVEMENT_SIZE);
  for (auto& row : achievementInfos)
    for (AchievementInfo& achievement : row) archive(achievement.cleared, achievement.value).Reserve(8);

  archive(specialRewardCount).Reserve(16);
  // An older save has nothing at this place, not even reserved space, so reading the block would
  // take the bytes of the special moves for scores.
  if (version >= 4) {
    ScoreAttackInfo& score = scoreAttackInfo;
    archive(score.maxTotalPower, score.teamTotalPower, score.bestAttributeBonus, score.specialMoveCount, score.passCount,
            score.shootCount, score.shootChainCount, score.ohajikiPointCount, score.ohajikiShootCount, score.ohajikiCount,
            score.shootBlockCount, score.flyPassSuccessCount, score.flyPassCount, score.offensivePoint, score.defensivePoint,
            score.superSuccessCount, score.totalGPDamage, score.normalShootCount, score.dribbleMoveCount, score.passCutCount,
            score.tacticsCount, score.itemGetCount, score.ballkeepCount, score.playCount, score.specialMoveDribbleCount,
            score.specialMoveBlockCount, score.comboShoot, score.teamAllTotalPower)
        .Reserve(60);
  }
  for (UsedSpecialMoveInfo& move : usedSpecialMoveInfos) {
    archive(move.type).Float(move.baseValue).Float(move.attenuationRate).Float(move.attenuationRateOfSkill);
    archive(move.moveDistance, move.correctionRates, move.shootChained).Float(move.successPowerRate);
    archive(move.specialMoveProbabilityType, move.rouletteSuccessRate, move.rouletteSuccessFixed, move.counterShootCount)
        .Reserve(60);
  }
  for (MotionInfo& motion : motionInfos)
    archive(motion.characterID).Vector(motion.blowRotation).Float(motion.blowElapsedTime).Float(motion.blowLaunchAngle).Reserve(32);
  for (auto& side : statusConditionInfos)
    for (StatusConditionInfo& condition : side)
      archive(condition.statusConditionIDs, condition.statusConditionTurnCounts).Reserve(65);
  if (version >= 8) {
    archive.Count(storeLimitedTimeRecordInfoList, 8);
    for (LimitedTimeRecord& record : storeLimitedTimeRecordInfoList)
      archive(record.limitedTimeRecordID, record.limitedTimeRecordCount);
  }
  archive(fixedItemEntryCounts, fixedItemGainCounts).Reserve(8);
  for (ItemInfo& item : pointItemInfos) archive(item.gimmickID, item.gridNo).Reserve(20);
  archive.Reserve(128);
}

bool GameSaveData::Init() {
  GameSnapshot fresh;
  // The lists are moved out before the assignment below, which would otherwise replace them with
  // empty ones.
  fresh.storeOneTimeRecordInfoList = std::move(storeOneTimeRecordInfoList);
  fresh.storeLimitedTimeRecordInfoList = std::move(storeLimitedTimeRecordInfoList);
  // The cast limits the assignment to the match data, so what the record itself holds stays
  // untouched. saveVersion falls back to 0 until Write sets it again.
  static_cast<GameSnapshot&>(*this) = std::move(fresh);
  return true;
}

bool GameSaveData::ConvertData() {
  // False means that nothing had to change, true that the data was converted.
  if (saveVersion >= SAVE_DATA_VERSION) return false;
  const GameSnapshot fresh;
  // Reads saveVersion at each call, so the version may only be raised after the last test. A save
  // of version 9 passes the tests for 10 to 13 and skips those up to 9.
  const auto isBefore = [this](int32_t version) { return saveVersion < version; };
  // Space that a version had not used yet holds anything: the fields that later ones put there start anew.
  GameInfo& game = gameInfo;
  if (isBefore(2)) game.rankingGameStartTime = game.rankingGameBoostItemRate = 0;
  if (isBefore(3)) dailyMissionRecord.values[7] = 0;
  if (isBefore(4)) std::fill_n(dailyMissionRecord.values.begin() + 8, 3, 0);
  if (isBefore(5)) {
    game.gameRandomSeeds = {};
    game.exchange = {};
    game.tempHitCharacterID = 0;
    game.firstAttackedSpecialMoveType = Define::SpecialMoveType::None;
    // Taken from a fresh snapshot because the empty state is not all zeros: the rates start at 1
    // and the character in a motion at -1.
    usedSpecialMoveInfos = fresh.usedSpecialMoveInfos;
    motionInfos = fresh.motionInfos;
    ballInfo.shootPosition = {};
    for (auto& side : characterInfos) {
      for (CharacterInfo& character : side) {
        character.playEnded = character.specialMoveUsed = character.blowOff = false;
        // The one flag here whose starting value is true.
        character.overrideEnabled = true;
        character.specialMoveSelecteds = {};
        character.velocity = {};
        character.reduceCount = 0;
        character.powCount = 0;
      }
    }
  }
  if (isBefore(6)) game.mySpecialMoveTotalPower = 0, statusConditionInfos = fresh.statusConditionInfos;
  // These are the two numbers that GameFields and RecordFields skip before version 7.
  if (isBefore(7)) game.numUsedItems[Define::GameItem::FrostWall] = totalBattleRecord.values[41] = 0;
  // The empty braces give an item its defaults, so both numbers become -1 and not 0.
  if (isBefore(9)) recoveryItemInfos[8] = {}, game.gimmickRandomSeeds = {};
  if (isBefore(10)) {
    totalBattleRecord.values[33] = 0;
    for (UsedSpecialMoveInfo& move : usedSpecialMoveInfos) move.counterShootCount = 0;
  }
  if (isBefore(11)) game.previousPassedCharacterID = -1, game.previousPassedCharacterTurn = 0;
  if (isBefore(12)) {
    scoreAttackInfo.specialMoveDribbleCount = scoreAttackInfo.specialMoveBlockCount = scoreAttackInfo.comboShoot = 0;
    // Only the second slot is reset, so a save from version 6 on keeps its first condition.
    for (auto& side : statusConditionInfos)
      for (StatusConditionInfo& condition : side)
        condition.statusConditionIDs[1] = -1, condition.statusConditionTurnCounts[1] = 0;
  }
  if (isBefore(13)) scoreAttackInfo.teamAllTotalPower = 0;
  // From here on most resets need no test, since every save that gets this far is older than
  // version 14.
  game.weakened = game.exchange.itemTurnContinue = false;
  fixedItemEntryCounts = fixedItemGainCounts = {};
  pointItemInfos = fresh.pointItemInfos;
  for (TeamInfo& team : teamInfos) {
    team.collectItemCounts = {-1, -1};
    team.captainID = 0;
    if (isBefore(9)) team.penguinGuard = 0;
    if (isBefore(4)) team.lastSuccessType = -1, team.failureCount = 0;
  }
  // Must stay last, because the tests above compare against the old number.
  saveVersion = SAVE_DATA_VERSION;
  return true;
}

}  // namespace Orvane
