/*
 * Checks rankings from entry to reward against a local backend, with tables and a catalogue that
 * the fixture makes up itself. A content layer answers for those names while a test runs, so the
 * Session that each test opens finds them there. Requests go from the session to the backend and
 * come back as changes of the Ranking objects and of the player's ranking records, which the tests
 * compare. Where a season has to end, both the world's virtual clock and the unix time in Work()
 * are moved.
 */
#include "../TemporaryFolder.h"
#include "Session.h"
#include "backend/requests/RankingRequests.h"
#include "backend/service/Backend.h"
#include "engine/ContentFolder.h"
#include "masterdata/SheetWriter.h"
#include "player/ItemEntities.h"
#include "player/MissionEntities.h"
#include "player/RankingEntities.h"
#include "player/records/RecordManager.h"

using namespace Orvane;
using namespace Network::Connector;

namespace {

// In seconds. The catalogue below counts from OPEN: the competition lasts until day 10, rewards
// can be had until day 20, and the next season opens on day 20.
constexpr int64_t OPEN = KvSystem::Backend::FIRST_DAY, DAY = 86400;

/// A league, and a score attack with two levels.
class RankingsTest : public testing::Test {
 protected:
  // The layer is registered with the engine, so it would stay there for later tests if it were not
  // taken out.
  ~RankingsTest() override { engine::RemoveContentLayer(f_layer); }
  const TemporaryFolder folder;
  /// The backend lists the last ranking, and does not find it.
  static inline bool lost = false;

 private:
  static bool Read(std::string_view name, std::string* content) {
    const auto sheet = [&](std::string_view file, const char* csv) {
      if (name != std::string("Excels/") + std::string(file) + ".bytes") return false;
      const SheetEx::Bytes bytes = CompileTable(csv, "Excels/" + std::string(file));
      if (content != nullptr) content->assign(bytes.begin(), bytes.end());
      return true;
    };
    if (name == "Backend/Catalogue.data.json") {
      if (content == nullptr) return true;
      std::string rankings;
      // With lost set, the third id is written as 3.5 instead of 3, while its name stays
      // 500000003. The rewards begin with the lower places, 4 to null before 1 to 3. The game is
      // expected to hold them the other way round, with null as -1.
      for (const int ID : {1, 2, 3})
        rankings += std::string(rankings.empty() ? "" : ",") + R"({"id": )" + std::to_string(ID) + (lost && ID == 3 ? ".5" : "") + R"(, "name_for_api": "50000000)" + std::to_string(ID) +
                    R"(", "opened_at": )" + std::to_string(OPEN) + R"(, "competition_closed_at": )" + std::to_string(OPEN + 10 * DAY) +
                    R"(, "reward_opened_at": )" + std::to_string(OPEN + 10 * DAY) + R"(, "closed_at": )" + std::to_string(OPEN + 20 * DAY) +
                    R"(, "again_after": )" + std::to_string(20 * DAY) + R"(, "neighbour_start": 120, "neighbour_score": 1200, "rewards": [{"high_rank": 4, "low_rank": null, "items": [{"item_value": 360300021, "item_count": 1}]},)" +
                    R"({"high_rank": 1, "low_rank": 3, "items": [{"item_value": 360300021, "item_count": 9}]}]})";
      *content = R"({"currencies": [], "rankings": [)" + rankings + "]}";
      return true;
    }
    // 500000001 belongs to no score attack and is the league; the other two are the levels of
    // 510000000.
    return sheet("ranking_info", "ID,BOSS_LEVEL_MAX\n500000001,5\n500000002,5\n500000003,5\n") ||
           sheet("score_attack_info", "ID,RANKING_ID[0],RANKING_ID[1]\n510000000,500000002,500000003\n");
  }
  const int f_layer = engine::AddContentLayer(Read);
};

TEST_F(RankingsTest, APlayerIsRankedAndRewardedOnce) {
  Network::Session session(folder.path + "backend.db");
  session.Begin(OPEN);
  session.player.playerID = 1;
  ASSERT_TRUE(session.Send<RankingReadyUp>(500000001)->IsSuccess());
  const auto league = Ranking::Find(500000001);
  ASSERT_NE(league, nullptr);
  // The end is exclusive: the last open second is the one before ten days are full.
  EXPECT_TRUE(league->IsOpening(OPEN + 10 * DAY - 1));
  EXPECT_FALSE(league->IsOpening(OPEN + 10 * DAY));
  ASSERT_EQ(league->rankRewardList.size(), 2u);
  EXPECT_EQ(league->rankRewardList[0].lowRank, 3);
  EXPECT_EQ(league->rankRewardList[1].lowRank, -1);

  // This goes straight to the backend. The league in the game is checked for its place after the
  // top ranks were fetched.
  KvSystem::TalliskRanking::UpdateRankingScore(league->serverUniqueKey, 5000).Send();
  const auto top = session.Send<RankingTopRankGet>(500000001, 1);
  ASSERT_GE(top->ranks.size(), 10u);
  EXPECT_EQ(top->ranks.front().playerID, 1);
  EXPECT_EQ(league->rank, 1);
  for (const auto& rank : top->ranks) EXPECT_NE(rank.player, nullptr) << rank.playerID;

  // Lets the days pass in shares, each followed by a request, so that no gap between two requests
  // is longer than six days. The clock counts microseconds, hence the factor of a million.
  const auto pass = [&session](std::initializer_list<int64_t> naps) {
    for (const int64_t days : naps) {
      static_cast<engine::VirtualClock&>(engine::World::Current().clock().source()).Advance(days * DAY * 1'000'000);
      KvSystem::TalliskUserToken::GetPlayerStatus().Send();
      session.world.Step(5, 5);
    }
  };
  pass({6, 5});
  // 6 + 5 = 11 days: the competition ended on day 10, and the rewards are open until day 20.
  Work().SetUnixTime(OPEN + 11 * DAY);
  ASSERT_TRUE(session.Send<RankingRewardSend>(500000001)->IsSuccess());
  EXPECT_EQ(RecordManager::GetRankingRecord(500000001).finalRank, 1);
  EXPECT_EQ(session.Send<RankingRewardSend>(500000001)->GetFailure()->info.textID,
            "NETWORK_ERROR_RANKING_ALREADY_REWARD_RECEIVED");

  // The next season begins at nothing, and has a reward again.
  session.network->CancelConnect();
  RecordManager::GetRankingRecord(500000001).numRandomMatchPlays[0] = 9;
  pass({5, 5});
  Work().SetUnixTime(OPEN + 21 * DAY);
  ASSERT_TRUE(session.Send<RankingGet>(RankingGet::Type::IncludingRewards)->IsSuccess());
  const auto next = Ranking::Find(500000001);
  ASSERT_NE(next, nullptr);
  EXPECT_EQ(next->openDate, OPEN + 20 * DAY);
  EXPECT_EQ(next->score, 0);
  EXPECT_FALSE(next->rankingEntity->IsFlagEnabled(RankingEntity::FlagType::RankRewardSent));
  const RankingRecordEntity& record = RecordManager::GetRankingRecord(500000001);
  EXPECT_EQ(record.numAcquiredPoints, 0);
  EXPECT_EQ(record.numRandomMatchPlays[0], 0);
  EXPECT_EQ(record.finalRank, 1) << "the player's records tell how the last one ended";
  EXPECT_EQ(record.numFinalPoints, 5000);
}

TEST_F(RankingsTest, PointsThatTheRankingHasNotHeardOfAreToldTheNextTime) {
  Network::Session session(folder.path + "backend.db");
  session.Begin(OPEN);
  session.player.playerID = 1;
  ASSERT_TRUE(session.Send<RankingReadyUp>(500000001)->IsSuccess());
  RecordManager::GetRankingRecord(500000001).numAcquiredPoints = 5000;
  // So far the 5000 points stand only in the player's records. Entering a second time hands them
  // on, and the answer carries the new score.
  const auto ready = session.Send<RankingReadyUp>(500000001);
  ASSERT_TRUE(ready->IsSuccess() && ready->rank);
  EXPECT_EQ(ready->rank->score, 5000);
  EXPECT_EQ(Ranking::Find(500000001)->rank, 1);

  // Once the season is over, they no longer count.
  RecordManager::GetRankingRecord(500000001).numAcquiredPoints = 6000;
  static_cast<engine::VirtualClock&>(engine::World::Current().clock().source()).Advance(11 * DAY * 1'000'000);
  Work().SetUnixTime(OPEN + 11 * DAY);
  const auto late = session.Send<RankingReadyUp>(500000001);
  ASSERT_TRUE(late->IsSuccess() && late->rank);
  EXPECT_EQ(late->rank->score, 5000);
}

TEST_F(RankingsTest, ALostRankingIsNotAskedForWithoutEnd) {
  // Set before the session starts, so that it never sees the whole catalogue, and taken back
  // before the first assertion, which could leave the test early and spoil the next one.
  lost = true;
  Network::Session session(folder.path + "backend.db");
  session.Begin(OPEN);
  const auto ready = session.Send<RankingReadyUp>(500000001);
  lost = false;
  // Send gives up after 900 steps, so a request that kept asking would arrive here without a
  // failure.
  ASSERT_NE(ready->GetFailure(), nullptr);
  EXPECT_TRUE(ready->GetFailure()->info.code == KvSystem::TalliskErrorId::RANKING_NOT_FOUND);
}

TEST_F(RankingsTest, AChangeOfLevelThatWasCutShortIsFinished) {
  Network::Session session(folder.path + "backend.db");
  session.Begin(OPEN);
  ASSERT_TRUE(session.Send<RankingGet>(RankingGet::Type::RankingOnly)->IsSuccess());
  EXPECT_EQ(Ranking::Find(500000002)->rankingEntity, nullptr) << "not entered";
  ASSERT_TRUE(session.Send<RankingParticipation>(510000000, 500000002, RankingParticipation::Type::Normal)->IsSuccess());
  RecordManager::GetRankingRecord(500000002).numAcquiredPoints = 70;
  Ranking::Find(500000002)->score = 3000;

  // The game ends after the change was written down.
  const auto reset = std::make_shared<TransactionEntity>(0);
  // This is what a change under way leaves behind: the mark, the score attack, and the level to
  // change to.
  reset->processing = true;
  reset->intValues[0] = 510000000;
  reset->intValues[1] = 500000003;
  session.player.transactionDictionary.Add(0, reset);
  // The ids come from the stored transaction, so -1 is passed for both.
  ASSERT_TRUE(session.Send<RankingParticipation>(-1, -1, RankingParticipation::Type::Recovery)->IsSuccess());
  EXPECT_FALSE(RankingParticipation::IsPending());
  EXPECT_EQ(session.player.scoreAttackDictionary[510000000]->participatedRankingID, 500000003);
  EXPECT_EQ(RecordManager::GetRankingRecord(500000003).numAcquiredPoints, 70);
  EXPECT_EQ(RecordManager::GetRankingRecord(500000002).numAcquiredPoints, 0);
  EXPECT_EQ(Ranking::Find(500000002)->score, 0) << "the backend has forgotten it, too";
}

}  // namespace
