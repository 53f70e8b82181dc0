/*
 * Plays matches through RecordManager with made-up results and checks what MissionChecker and the
 * stored records report afterwards. The first test follows a win from the match records through a
 * snapshot to the claimed prizes and a reload; the second adds its own time-limited records to the
 * master data and checks which actions each one counts. Progress sits in state shared behind
 * static calls, so a fresh RecordManager object sees what another one recorded. Recording runs
 * from RecordGameStarted through the scores to RecordGameFinished.
 */
#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/requests/MissionClear.h"
#include "masterdata/Data.h"
#include "masterdata/DataTables.h"
#include "masterdata/Events.h"
#include "masterdata/Missions.h"
#include "masterdata/SpecialMoves.h"
#include "player/GameSaveData.h"
#include "player/HomeEntities.h"
#include "player/MissionEntities.h"
#include "player/NewPlayer.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "rules/GameInfo.h"

#include <algorithm>

using namespace Orvane;
using Network::Connector::MissionClear;

TEST(MissionsTest, WhatAPlayerDoesIsRewardedOnce) {
  const TemporaryFolder folder;
  {
    // The session keeps its database inside the folder, so it has to be destroyed before the
    // folder is; the inner block ends its life first.
    Network::Session session(folder.path + "backend.db");
    session.Begin();
    GiveFirstTeam();
    MissionChecker missions;
    EXPECT_EQ(missions.GetClearedMissionNum(), 0);

    // A victory, one to nil.
    const GameInfo game(290070101, Define::DifficultyLevel::Lv1);
    RecordManager records;
    records.RecordGameStarted();
    records.RecordScoreUpdated(game, -1, GameShootType::Normal, false);
    records.RecordGameFinished(game, 1, 0, false);

    // Killed before the result was saved, and shown again twice.
    GameSnapshot snapshot;
    // Store only fills the snapshot. The missions still stand at zero after Reset, so the win can
    // reach them only through Restore.
    records.Store(game, snapshot);
    RecordManager::Reset();
    EXPECT_EQ(missions.GetClearedMissionNum(), 0);
    // Each pass uses a new manager on the same snapshot. The second must change nothing: the total
    // stays at one win, not two.
    for (int resumed = 0; resumed < 2; ++resumed) RecordManager().Restore(game, snapshot);
    EXPECT_EQ(RecordManager::GetTotalBattleRecord(game).numWins(), 1);
    EXPECT_GE(missions.GetClearedMissionNum(), 3) << "played, won, and won today";

    const int32_t points = session.player.home->point;
    std::vector<MissionClear::Prize> waiting;
    int32_t promised = 0;
    for (const auto type : {MissionChecker::Type::Daily, MissionChecker::Type::Normal}) {
      for (const auto& mission : missions.GetMissionDatas(type)) {
        // Only missions that are done and not yet claimed go into the request.
        if (!mission.IsWaiting()) continue;
        waiting.push_back({mission.missionInfo, mission.item});
        // Other items are claimed too, but only points are summed, because the balance is what
        // gets compared below.
        if (mission.item->ID == Define::ITEM_ID_POINT) promised += mission.item->num;
      }
    }
    // The list stands open past midnight.
    const int64_t now = Work().GetUnixTime();
    Work().SetUnixTime(WorkArea::GetUnixTimeOfNextDay(now));
    // The request fails as a whole: the list mixes daily and normal missions, yet not even the
    // normal ones pay out. The failure raises a dialog that must be confirmed before the session
    // goes on.
    EXPECT_FALSE(session.Send<MissionClear>(MissionClear::OperationType::Multiple, waiting)->IsSuccess());
    EXPECT_TRUE(session.Press("button_ok"));
    EXPECT_EQ(session.player.home->point, points);
    Work().SetUnixTime(now);
    // With the clock put back, the very same list is accepted, so the refused attempt has used
    // nothing up.
    ASSERT_TRUE(session.Send<MissionClear>(MissionClear::OperationType::Multiple, waiting)->IsSuccess());
    // Without this, a list holding no point prize would let the balance check pass with nothing
    // paid.
    EXPECT_GT(promised, 0);
    EXPECT_EQ(session.player.home->point, points + promised);
    EXPECT_EQ(missions.GetClearedMissionNum(), 0);
    session.Load();
    EXPECT_EQ(session.player.home->point, points + promised);
    EXPECT_EQ(missions.GetClearedMissionNum(), 0) << "and it stays taken";
  }
}

TEST(MissionsTest, SomeCountsBelongToATime) {
  const TemporaryFolder folder;
  Network::Session session(folder.path + "backend.db");
  using Type = Define::LimitedTimeRecordType;
  // An option of -1 sets no restriction. The two options narrow the count by move type, or by
  // character and then move type.
  const auto open = [](int32_t ID, Type type, int32_t option, int32_t secondOption) {
    LimitedTimeRecordInfo record;
    record.ID = ID;
    record.limitedTimeRecordType = type;
    record.limitedTimeRecordOptions = {option, secondOption, -1};
    return record;
  };
  SpecialMoveInfo shot, block;
  // Both moves share one ID, so only their type can tell them apart in the counts.
  shot.ID = block.ID = 1;
  shot.type = Define::SpecialMoveType::Shoot;
  block.type = Define::SpecialMoveType::Block;
  // The unary plus turns the move type into the plain integer that the option field holds.
  LimitedTimeRecordInfo records[] = {open(1, Type::NumUsedSpecialMoves, -1, -1), open(2, Type::NumUsedSpecialMoves, +shot.type, -1),
                                     open(3, Type::NumTimesCharacterUsedSpecialMoves, 77, +block.type), open(4, Type::NumTimesCharacterScores, 77, -1),
                                     open(5, Type::NumScores, -1, -1), open(6, Type::NumStoryPlays, -1, -1)};
  auto& all = Data::tables().f_limitedTimeRecordInfoList;
  const auto before = all;
  // The global table now points at local objects, so it must get its old content back before this
  // test returns.
  for (LimitedTimeRecordInfo& record : records) all.push_back(&record);

  const GameInfo game(290070101, Define::DifficultyLevel::Lv1);
  RecordManager manager;
  manager.RecordGameStarted();
  for (const int32_t character : {77, 78}) {
    for (const SpecialMoveInfo* move : {&shot, &block}) RecordManager::RecordSpecialMoveSucceeded(game, character, *move);
    manager.RecordScoreUpdated(game, character, GameShootType::Normal, false);
  }
  // The last argument keeps this goal out of both score counts: character 77 stays at 1 and the
  // total at 2.
  manager.RecordScoreUpdated(game, 77, GameShootType::Normal, true);
  // The strongest of all drove on the shot of another.
  manager.RecordSpecialMovePowerCalculated(77, 1, 900, true);
  manager.RecordSpecialMovePowerCalculated(78, 2, 400, false);
  manager.RecordGameFinished(game, 2, 1, false);
  all = before;

  // Two characters using two moves each give 4 uses, 2 of them shots and 1 a block by 77. Then
  // come one goal by 77, two goals in all and one story match.
  const int32_t counts[] = {4, 2, 1, 1, 2, 1};
  for (int32_t i = 0; i < 6; ++i) EXPECT_EQ(RecordManager::GetLimitedTimeRecord(i + 1).count, counts[i]) << i + 1;
  const BestBattleRecordEntity& best = RecordManager::GetBestBattleRecord(RecordManager::ToBattleRecordID(game));
  EXPECT_EQ(best.maxTotalPowers[0], 900);
  // The 900 reaches the first slot but not the second, which keeps 400 and the character who made
  // it.
  EXPECT_EQ(best.maxTotalPowers[1], 400);
  EXPECT_EQ(best.maxTotalPowersCharacterIDs[1], 78);
}
