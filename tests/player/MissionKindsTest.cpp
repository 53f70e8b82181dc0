// What each kind of mission counts.
#include "../repository/NewGame.h"
#include "backend/requests/MissionClear.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/CharacterEntity.h"
#include "player/GameSaveData.h"
#include "player/MissionEntities.h"
#include "player/NewPlayer.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "rules/GameInfo.h"
#include "rules/TrainingProgress.h"

#include <algorithm>

namespace Orvane {

using Kind = Define::MissionType;

// A session whose player already has a first team, with a checker that looks at this player's
// records.
struct MissionKindsTest : NewGame {
  MissionKindsTest() { GiveFirstTeam(); }

  // Checks all missions again first, so that changes made to the records since the last call show.
  // Returns null if the mission is not listed. The pointer leads into the checker's own list,
  // which the next check may rebuild, so look the mission up again after a change.
  const MissionChecker::MissionData* Find(MissionChecker::Type type, int32_t ID) {
    missions.CheckMission();
    const auto& list = missions.GetMissionDatas(type);
    const auto found = std::ranges::find(list, ID, &MissionChecker::MissionData::ID);
    return found == list.end() ? nullptr : &*found;
  }

  MissionChecker missions;
};

TEST_F(MissionKindsTest, EachCountsItsOwn) {
  ServerSaveData& player = session.player;
  constexpr int32_t RANKING = 500'000'000, LEAGUE = 500'010'100, STADIUM = 310'000'000;
  // More than the wanted 201 points, but in a league. The cases below expect that these do not
  // count as points of a ranking.
  RecordManager::GetRankingRecord(LEAGUE).numFinalPoints = 5000;
  // The three rankings get 4 random matches each, 1, 2 and 3 boss battles, and 0, 100 and 200
  // points. The three stadiums get 1, 2 and 3 wins. The different numbers let a case tell which
  // records were added up.
  for (int32_t i = 0; i < 3; ++i) {
    RankingRecordEntity& ranking = RecordManager::GetRankingRecord(RANKING + 10 * i);
    ranking.numRandomMatchPlays[1] = 4;
    ranking.numBossBattlePlays = 1 + i;
    ranking.numFinalPoints = 100 * i;
    const auto stadium = std::make_shared<TotalBattleRecordEntity>(STADIUM + i);
    stadium->numMatchWins = 1 + i;
    player.totalBattleRecordDictionary[STADIUM + i] = stadium;
  }
  // Whatever its kind, a special move is one.
  TotalBattleRecordEntity& moves = *player.totalBattleRecordDictionary[STADIUM];
  moves.numUsedSpecialMoves[0] = 1;
  moves.numUsedSpecialMovesOfIncarnation[0] = 2;
  moves.numUsedSpecialMovesOfSoul[3] = 4;
  const auto [captainID, captain] = *player.characterDictionary.begin();
  player.characterRecord->maxSpecialMoveLevels[2] = 3;
  // Whoever looks at a training ground has cleared no place.
  TrainingProgress::Enter(*Data::GetAreaInfo(530'000'100));
  // A place of an event counts for those who ask for it.
  constexpr int32_t HILL = 282'010'100, SOUP = 292'010'101;
  player.stageDictionary[SOUP][Define::DifficultyLevel::Lv1] = std::make_shared<StageEntity>(SOUP, Define::DifficultyLevel::Lv1);
  player.stageDictionary[SOUP][Define::DifficultyLevel::Lv1]->firstClearDate = 1;

  // The rate is a percentage and stops at 100. Without a rank the count is -1 but the rate is 0.
  // For rankings, {8, -1} takes the 4 random matches of one ranking, half of 8, while {6, 10} adds
  // the boss battles of three, 1 + 2 + 3. For special moves, -1 adds 1 + 2 + 4 = 7, and kind 0
  // alone gives 1 + 2 = 3. Two named stadiums give 2 + 3 = 5 wins.
  struct Case {
    Kind kind;
    std::array<int32_t, 3> params;
    int32_t count, rate;
  };
  const Case cases[] = {
      {Kind::HighestRankOfRanking, {1, -1, -1}, -1, 0},
      {Kind::NumPlayedRanking, {8, -1, RANKING}, 4, 50},
      {Kind::NumPlayedRanking, {6, 10, RANKING}, 6, 100},
      {Kind::NumHighPointOfRanking, {200, 10, RANKING}, 1, 100},
      {Kind::NumHighPointOfRanking, {201, 10, RANKING}, 0, 0},
      {Kind::NumHighPointOfRanking, {201, 10, LEAGUE}, 0, 0},
      {Kind::NumUsedSpecialMoves, {-1, 14, -1}, 7, 50},
      {Kind::NumUsedSpecialMoves, {0, 3, -1}, 3, 100},
      {Kind::NumWinsOfStadium, {12, -1, -1}, 6, 50},
      {Kind::NumWinsOfStadium, {10, STADIUM + 1, STADIUM + 2}, 5, 50},
      {Kind::AreaCleared, {280070100, -1, -1}, 0, 0},
      {Kind::NumClearedAreas, {2, -1, -1}, 0, 0},
      {Kind::NumClearedStages, {HILL, 2, -1}, 1, 50},
      {Kind::NumClearedStages, {-1, 2, -1}, 0, 0},
      {Kind::MaxSpecialMoveLevel, {-1, 4, -1}, 3, 100},
      {Kind::CharacterGet, {captainID, +captain->rarity(), -1}, 1, 100},
      {Kind::CharacterGet, {captainID, +captain->rarity() + 1, -1}, 0, 0},
      {Kind::NumCharacterOfAffiliation, {-7, 1, -1}, 0, 0},
      {Kind::NumTrophy, {60, -1, -1}, 0, 0},
      {Kind::NumLoginInPeriod, {1, -1, -1}, 0, 0},
  };
  missions.CheckMission();
  for (const Case& each : cases) {
    // The mission is made up on the spot, so the case does not depend on what the master data
    // happens to ask for.
    MissionInfo info;
    info.missionType = DataMissionType::Normal;
    info.missionFlagCategory = Define::MissionFlagCategory::None;
    info.type = each.kind;
    info.typeParams = each.params;
    const MissionChecker::MissionData mission = missions.CheckMissionRate(info);
    EXPECT_EQ(mission.count, each.count) << +each.kind;
    EXPECT_EQ(mission.clearRate, each.rate) << +each.kind;
  }
}

TEST_F(MissionKindsTest, EachCharacterHasHisOwn) {
  const auto [ID, character] = *session.player.characterDictionary.begin();
  const auto& levels = Data::GetMissionInfoList(DataMissionType::NormalCharacterLevel, false, 0);
  // The first parameter of these missions is the character's ID and the second the wanted level.
  const auto first = std::ranges::find(levels, ID, [](const MissionInfo* mission) { return mission->typeParams[0]; });
  ASSERT_NE(first, levels.end());
  MissionInfo& mission = **first;
  const MissionChecker::MissionData* listed = Find(MissionChecker::Type::Normal, mission.ID);
  ASSERT_NE(listed, nullptr);
  EXPECT_TRUE(listed->newAdded);
  EXPECT_EQ(listed->count, character->level());
  // Asking for the level he already has makes the mission achieved, and the next check must move
  // it to the front of the list.
  mission.typeParams[1] = character->level();
  listed = Find(MissionChecker::Type::Normal, mission.ID);
  EXPECT_EQ(listed, missions.GetMissionDatas(MissionChecker::Type::Normal).data()) << "what waits stands first";
  missions.ForgetNew();
  // Without the character his mission is no longer listed, rather than standing there with a count
  // of zero.
  session.player.characterDictionary.Remove(ID);
  EXPECT_EQ(Find(MissionChecker::Type::Normal, mission.ID), nullptr);
}

TEST_F(MissionKindsTest, SomeBringACharacter) {
  using Network::Connector::MissionClear;
  constexpr int32_t MISSION = 100100114;
  // Called for its effect: the check gives the mission the record that the next line marks as
  // achieved.
  Find(MissionChecker::Type::Normal, MISSION);
  session.player.normalMissionDictionaey[MISSION]->achieved = true;
  const MissionChecker::MissionData* mission = Find(MissionChecker::Type::Normal, MISSION);
  ASSERT_NE(mission, nullptr);
  // Mission and item are taken out of the list before the request is sent, so the request does not
  // depend on the list staying as it is.
  const std::vector<MissionClear::Prize> wanted{{mission->missionInfo, mission->item}};
  const size_t before = session.player.characterDictionary.size();
  const auto alone = session.Send<MissionClear>(MissionClear::OperationType::Single, wanted);
  ASSERT_TRUE(alone->IsSuccess());
  EXPECT_EQ(session.player.characterDictionary.size(), before + 1);
  ASSERT_EQ(alone->afterAcquisitionInfo.characterList.size(), 1u);
  EXPECT_TRUE(alone->afterAcquisitionInfo.characterList.front().firstGet);
}

TEST_F(MissionKindsTest, TheWholeDayAsksForAllOthers) {
  constexpr int32_t WHOLE_DAY = 100000000;
  const MissionChecker::MissionData* day = Find(MissionChecker::Type::Daily, WHOLE_DAY);
  ASSERT_NE(day, nullptr);
  EXPECT_EQ(day->count, 0);
  DailyMissionRecordEntity& today = RecordManager::GetDailyMissionRecord();
  // 99 is enough for whatever the other daily missions ask. The ID is left out because it says
  // which record this is and counts nothing.
  today.EachField([&](TrackedInt& field) { if (&field != &today.ID) field = 99; });
  EXPECT_TRUE(Find(MissionChecker::Type::Daily, WHOLE_DAY)->IsWaiting());
}

TEST_F(MissionKindsTest, AMatchThatIsCutShortKeepsWhatHappenedOnce) {
  const GameInfo game(290070101, Define::DifficultyLevel::Lv1);
  RecordManager records;
  records.RecordGameStarted();
  records.RecordGameFinished(game, 1, 0, true);
  // RecordGameFinished set this flag through its last argument. The lambda asks for the record
  // anew, since Reset and Restore change what is found there.
  const auto playedByItself = [] { return RecordManager::GetOneTimeRecord(Define::MissionFlagCategory::Battle).IsFlagSet(1); };
  RecordManager::GetLimitedTimeRecord(7).count = 3;
  ASSERT_TRUE(playedByItself());
  GameSnapshot snapshot;
  // The snapshot has to be taken before Reset, which drops the flag of the unfinished match but
  // leaves the event count alone.
  records.Store(game, snapshot);
  RecordManager::Reset();
  EXPECT_FALSE(playedByItself());
  EXPECT_EQ(RecordManager::GetLimitedTimeRecord(7).count, 3) << "events count what was given up, too";
  // Removed so that the 3 expected below can come from nowhere but the snapshot.
  session.player.limitedTimeRecordDictionary.Remove(7);
  RecordManager().Restore(game, snapshot);
  EXPECT_TRUE(playedByItself());
  EXPECT_EQ(RecordManager::GetLimitedTimeRecord(7).count, 3);
}

TEST_F(MissionKindsTest, AMatchOfALeagueCountsOnceWhereverItIsCutShort) {
  constexpr int32_t LEAGUE = 500010100;
  GameInfo game(510000101, Define::DifficultyLevel::Lv1);
  // This ties the match to the league, so that its result also goes into the league's records.
  game.rankingID = LEAGUE;
  RecordManager records;
  records.RecordGameStarted();
  records.RecordScoreUpdated(game, -1, GameShootType::Normal, false);
  records.RecordGameFinished(game, 1, 0, true);
  GameSnapshot snapshot;
  records.Store(game, snapshot);
  RecordManager::Reset();
  // Storing and resetting leave the win uncounted; it comes with the resumed result.
  EXPECT_EQ(RecordManager::GetRankingRecord(LEAGUE).numRandomMatchWinsTotal(), 0);
  // Both rounds start from the same snapshot, the second on top of what the first left behind. The
  // sums must stay at 1, so restoring has to replace the match's share instead of adding it again.
  // The goal was recorded before the snapshot, so it comes from there.
  for (const char* killed : {"before anything was saved", "and again, after it"}) {
    RecordManager resumed;
    resumed.Restore(game, snapshot);
    resumed.RecordResultResumed(game, 1, 0);
    EXPECT_EQ(RecordManager::GetRankingRecord(LEAGUE).numRandomMatchWinsTotal(), 1) << killed;
    EXPECT_EQ(RecordManager::GetRankingRecord(LEAGUE).numConsecutiveWins, 1) << killed;
    EXPECT_EQ(RecordManager::GetBestBattleRecord(LEAGUE).numScores, 1) << killed;
  }
}

}  // namespace Orvane
