#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/requests/MissionClear.h"
#include "masterdata/Missions.h"
#include "match/play/CharacterStatus.h"
#include "match/play/GameInfo.h"
#include "player/GameSaveData.h"
#include "player/HomeEntities.h"
#include "player/NewPlayer.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"

#include <algorithm>

using namespace Orvane;
using Network::Connector::MissionClear;

TEST(MissionsTest, WhatAPlayerDoesIsRewardedOnce) {
  const TemporaryFolder folder;
  {
    Network::Session session(folder.path + "backend.db");
    session.player.EndLoad();
    CharacterStatus::totalParamAutoCalculated = true;
    CreateNewPlayer(Work().GetUnixTime());
    GiveFirstTeam();
    MissionChecker missions;
    EXPECT_EQ(missions.GetClearedMissionNum(), 0);

    // A victory, one to nil.
    const GameInfo game(290070101, Define::DifficultyLevel::Lv1);
    RecordManager records;
    records.RecordGameStarted();
    records.RecordScoreUpdated(game, GameShootType::Normal, false);
    records.RecordGameFinished(game, 1, 0, false);

    // Killed before the result was saved, and shown again twice.
    GameSnapshot snapshot;
    records.Store(game, snapshot);
    RecordManager::Reset();
    EXPECT_EQ(missions.GetClearedMissionNum(), 0);
    for (int resumed = 0; resumed < 2; ++resumed) RecordManager().Restore(game, snapshot);
    EXPECT_EQ(RecordManager::GetTotalBattleRecord(game).numWins(), 1);
    EXPECT_GE(missions.GetClearedMissionNum(), 3) << "played, won, and won today";

    const int32_t points = session.player.home->point;
    std::vector<MissionInfo*> waiting;
    int32_t promised = 0;
    for (const auto type : {MissionChecker::Type::Daily, MissionChecker::Type::Normal}) {
      for (const auto& mission : missions.GetMissionDatas(type)) {
        if (!mission.IsWaiting()) continue;
        waiting.push_back(mission.missionInfo);
        if (mission.missionInfo->item.ID == Define::ITEM_ID_POINT) promised += mission.missionInfo->item.num;
      }
    }
    ASSERT_TRUE(session.Send<MissionClear>(MissionClear::OperationType::Multiple, waiting)->IsSuccess());
    EXPECT_GT(promised, 0);
    EXPECT_EQ(session.player.home->point, points + promised);
    EXPECT_EQ(missions.GetClearedMissionNum(), 0);
    session.Load();
    EXPECT_EQ(session.player.home->point, points + promised);
    EXPECT_EQ(missions.GetClearedMissionNum(), 0) << "and it stays taken";
  }
  CharacterStatus::totalParamAutoCalculated = false;
}
