/*
 * Checks which analytics records reach the backend, when, and with what contents. The fixture lets
 * the game log into a backend database in the test's own folder, and Logs() steps the world and
 * reads the rows that are new since its last call. Later tests leave the database aside: they look
 * at the events of the attribution service, put a sender under a queue that answers only when
 * told, and count how often a background request is tried.
 */
#include "../repository/NewGame.h"
#include "analytics/AdjustHelper.h"
#include "analytics/GameLog.h"
#include "analytics/HadoopLog.h"
#include "analytics/HadoopLogQueue.h"
#include "backend/requests/AsyncServerConnector.h"
#include "backend/service/Database.h"
#include "player/CharacterEntity.h"
#include "player/MissionEntities.h"
#include "player/Reward.h"
#include "player/TeamEntity.h"
#include "rules/Flags.h"
#include "rules/GameInfo.h"

using namespace Orvane;
using engine::Json;

namespace {

constexpr int32_t POINT = Define::ITEM_ID_POINT, STADIUM = 310000101;

/// A player whose log goes to a backend of its own.
class AnalyticsTest : public NewGame {
 protected:
  AnalyticsTest() {
    session.player.playerID = 7;
    session.player.profile->name = "Zoë\"";
    Flags().tutorialFinished = true;
    session.Save();
    // Throws away what this setup itself has logged, so each test begins with an empty list.
    Logs();
  }

  /// What arrives until nothing more comes.
  std::vector<std::pair<std::string, std::string>> Logs() {
    std::vector<std::pair<std::string, std::string>> logs;
    // SIZE_MAX lets the first pass run; the loop ends after a pass that added nothing. Two rows in
    // the first pass: 0 becomes 2, then 2 stays 2, and it stops.
    for (size_t seen = SIZE_MAX; seen != logs.size();) {
      seen = logs.size();
      session.world.Step(60, 60);
      KvSystem::Database database(folder.path + "backend.db");
      auto rows = database.Ask("SELECT event, json, id FROM event_log WHERE id > ? ORDER BY id", f_seen);
      while (rows.Next()) {
        logs.emplace_back(rows.Text(0), rows.Text(1));
        f_seen = rows.Integer(2);
      }
    }
    return logs;
  }

 private:
  int64_t f_seen = 0;
};

TEST_F(AnalyticsTest, WhatThePlayerGetsIsToldOnceItIsSaved) {
  const int32_t before = Reward::GetNumPossessions(POINT);
  Reward::Add(RewardRoute::Debug, POINT, 30);
  EXPECT_TRUE(Logs().empty());
  session.Save();
  const auto logs = Logs();
  ASSERT_EQ(logs.size(), 1u);
  EXPECT_EQ(logs[0].first, "get_item");
  // The comparison stops inside the time, after its first two digits, as what follows is not known
  // beforehand.
  const std::string expected = R"({"item_id":360300011,"get_item_num":30,"after_item_num":)" + std::to_string(before + 30) +
                               R"(,"route_type":0,"client_time":17)";
  EXPECT_EQ(logs[0].second.substr(0, expected.size()), expected);
  EXPECT_NE(logs[0].second.find(R"("player_name":"Zo\u00eb\"")"), std::string::npos) << logs[0].second;

  // A change that the backend will never hear of.
  Reward::Consume(RewardRoute::Debug, POINT, 1);
  HadoopLog::Current()->RemoveAllLog();
  session.Save();
  EXPECT_TRUE(Logs().empty());
}

TEST_F(AnalyticsTest, ARecordGoesOutWithTheSaveOfWhatItTellsOf) {
  using Change = std::pair<std::string, std::function<void()>>;
  // The new entity makes the save carry a change of just that dictionary, which the waiting
  // MissionClear record belongs to.
  const auto mission = [](auto& dictionary, auto entity) {
    HadoopLog::Add(HadoopLogType::MissionClear, {0, 1});
    dictionary.Add(entity->ID, entity);
    entity->missions[0].clearDate = 1;
  };
  const Change CHANGES[] = {
      {"mission", [&] { mission(session.player.beginnerGuideDictionary, std::make_shared<BeginnersGuideEntity>(9999)); }},
      {"mission", [&] { mission(session.player.eventCardMissionDictionaey, std::make_shared<EventCardMissionEntity>(9999)); }},
      {"get_item", [] { Reward::Add(RewardRoute::Mail, Define::DIORAMA_ID_MIN + 1, 1); }},
      {"get_item", [] { Reward::Add(RewardRoute::Mail, Define::ITEM_ID_STADIUM_TROPHY, 1); }},
  };
  for (const auto& [event, change] : CHANGES) {
    change();
    session.Save();
    const auto logs = Logs();
    ASSERT_EQ(logs.size(), 1u) << event;
    EXPECT_EQ(logs[0].first, event);
  }
}

TEST_F(AnalyticsTest, ManyRecordsGoInLotsAndInTheirOrder) {
  for (int32_t i = 0; i < 25; ++i) HadoopLog::Add(HadoopLogType::TutorialClear, {i});
  const auto logs = Logs();
  ASSERT_EQ(logs.size(), 25u);
  for (size_t i = 0; i < logs.size(); ++i)
    EXPECT_EQ(Json::Parse(logs[i].second)->Find("script_id")->AsInteger(-1), static_cast<int64_t>(i));
}

TEST_F(AnalyticsTest, GrantsOfOneAnswerAddUp) {
  session.player.freeGameMoney = 100;
  session.player.chargedGameMoney = 5;
  HadoopLog::ServerGrants grants;
  grants.Add(Define::ITEM_ID_FREE_GAME_MONEY, 10, RewardRoute::Mail);
  grants.Add(Define::ITEM_ID_FREE_GAME_MONEY, 20, RewardRoute::Mail);
  HadoopLog::Current()->EntryConnectedApi(Network::ApiType::MailReceive, {});
  const auto logs = Logs();
  ASSERT_EQ(logs.size(), 2u);
  // 100 + 10 = 110, then 110 + 20 = 130: the second record counts in the first grant, while the
  // paid 5 stay.
  EXPECT_NE(logs[0].second.find(R"("after_item_num":{"vc_paid":5,"vc_free":110})"), std::string::npos) << logs[0].second;
  EXPECT_NE(logs[1].second.find(R"("after_item_num":{"vc_paid":5,"vc_free":130})"), std::string::npos) << logs[1].second;
}

TEST_F(AnalyticsTest, AMatchIsToldFromItsStartToItsEnd) {
  GameInfo game(STADIUM, Define::DifficultyLevel::Lv1);
  ASSERT_NE(game.stageInfo(), nullptr);
  const TeamEntity& team = *session.player.teamDictionary[0];
  HadoopLog::AddMatch(*MatchRecord::StartTypeOf(game), {.gameInfo = &game, .team = &team});
  GameLog::Current() = {.myScore = 3, .enemyScore = 1, .formationIDList = {1, 2}};
  GameLog::Current().AddLogStampSent(8);
  GameLog::Current().AddLogStampSent(8);
  HadoopLog::AddMatch(*MatchRecord::EndTypeOf(game), {.gameInfo = &game});
  // The answers are entered the other way round, end before start, and the logs below arrive in
  // that order: what sends a match record is the answer of its API, not AddMatch().
  HadoopLog::Current()->EntryConnectedApi(Network::ApiType::GameEnd, {});
  HadoopLog::Current()->EntryConnectedApi(Network::ApiType::GameStart, {});
  const auto logs = Logs();
  ASSERT_EQ(logs.size(), 2u);
  const Json end = *Json::Parse(logs[0].second), start = *Json::Parse(logs[1].second);
  EXPECT_EQ(logs[1].first, "start_stadium_battle");
  EXPECT_EQ(start["stadium_seq_id"].AsInteger(), 1);
  EXPECT_EQ(start["team_information"]["member_ids"].Size(), 6u);
  EXPECT_EQ(logs[0].first, "finish_stadium_battle");
  EXPECT_EQ(end["stadium_seq_id"].AsInteger(), 1);
  EXPECT_EQ(end["score"].Write(), "[3,1]");
  EXPECT_EQ(end["formation_ids"].Write(), "[1,2]");
  EXPECT_EQ(end["use_stamps"].Write(), "[8,2]");
}

TEST_F(AnalyticsTest, AChangedTeamIsTold) {
  TeamEntity& team = *session.player.teamDictionary[0];
  const int32_t before = team.tacticsID;
  // Only the field changes; no record is added by hand. The save itself has to notice the
  // difference and tell both ids.
  team.tacticsID = before + 1;
  session.Save();
  const auto logs = Logs();
  ASSERT_EQ(logs.size(), 1u);
  EXPECT_EQ(logs[0].first, "change_tactics");
  const std::string expected = R"({"team_number":0,"before_tactics_id":)" + std::to_string(before) + R"(,"after_tactics_id":)" +
                               std::to_string(before + 1) + ",";
  EXPECT_EQ(logs[0].second.substr(0, expected.size()), expected);
}

TEST_F(AnalyticsTest, MilestonesAreToldOnceAndPurchasesEachTime) {
  using Event = AdjustHelper::EventType;
  AdjustHelper::Setup();
  // In the second round only EveryCharge gets through, so 3 + 1 = 4 events are expected. The first
  // draw has no currency, hence its bare token.
  for (int i = 0; i < 2; ++i) {
    AdjustHelper::SendEvent(Event::GachaFirstDraw);
    AdjustHelper::SendEvent(Event::InitialCharge, 120);
    AdjustHelper::SendEvent(Event::EveryCharge, 120, true);
  }
  std::string tokens;
  for (const auto& event : AttributionService::Current().events) tokens += event.token + event.currency + " ";
  EXPECT_EQ(tokens, "z6nk1p c7wr5mJPY j2xt9vJPY j2xt9vJPY ");
}

/// Notes how many come at a time, and lets each lot wait for its answer.
struct SlowSender final : KvSystem::HadoopLog::IHadoopLogSender {
  size_t OnceSendMax() const override { return 10; }
  KvSystem::IFuture<KvSystem::Empty> Send(KvSystem::HadoopLog::HadoopLogs logs) override {
    lots += std::to_string(logs.size()) + " ";
    // Left open and kept, so the test decides when and how the lot ends. The next Send() replaces
    // it, so settle it first.
    return answer = std::make_shared<KvSystem::Future<KvSystem::Empty>>();
  }
  KvSystem::IFuture<KvSystem::Empty> Send(std::shared_ptr<const KvSystem::HadoopLog::ITalliskLog>) override {
    lots += "label ";
    return KvSystem::Futures::Return(KvSystem::Empty::Default);
  }

  std::string lots;
  KvSystem::IFuture<KvSystem::Empty> answer;
};

// Being both kinds, one entry goes out at once as a label and also waits in the queue for
// ProcessQueue().
struct BothLogs final : KvSystem::HadoopLog::IHadoopLog, KvSystem::HadoopLog::ITalliskLog {
  Json LogEntry() const override { return Json::Object(); }
  std::string LogId() const override { return "id"; }
  std::string TalliskLogLabel() const override { return "label"; }
};

TEST_F(AnalyticsTest, AQueueSendsOneLotAfterTheOther) {
  const auto sender = std::make_shared<SlowSender>();
  KvSystem::HadoopLog::HadoopLogManager queue(sender);
  queue.Enqueue(std::make_shared<BothLogs>());
  EXPECT_EQ(std::exchange(sender->lots, ""), "label ");
  for (int i = 1; i < 12; ++i) queue.Enqueue(std::make_shared<BothLogs>());
  sender->lots.clear();
  // Takes the 12 waiting entries: one from above and 11 of the loop. They go as 10, then 2; the
  // first lot is sent only in a later step, since the label of the next entry stands before it
  // below.
  const auto sent = queue.ProcessQueue();
  // The thirteenth entry comes too late for the running pass, and ClearQueue() drops it without
  // touching the 12.
  queue.Enqueue(std::make_shared<BothLogs>());
  queue.ClearQueue();
  session.world.Step(5, 5);
  EXPECT_EQ(std::exchange(sender->lots, ""), "label 10 ");
  // A lot that cannot be sent is dropped.
  sender->answer->SetException(std::make_exception_ptr(std::runtime_error("refused")));
  session.world.Step(5, 5);
  EXPECT_EQ(std::exchange(sender->lots, ""), "2 ");
  // While a pass is running, ProcessQueue() returns its future instead of starting another.
  EXPECT_EQ(queue.ProcessQueue(), sent);
  sender->answer->SetResult(KvSystem::Empty::Default);
  session.world.Step(5, 5);
  // Done although the first lot was refused: a lost lot does not fail the pass.
  EXPECT_TRUE(sent->IsRanToCompletion());
  EXPECT_EQ(sender->lots, "");

  const auto other = std::make_shared<SlowSender>();
  queue.EnqueueList({std::make_shared<BothLogs>(), std::make_shared<BothLogs>()});
  queue.SetSender(other);
  queue.ProcessQueue();
  session.world.Step(5, 5);
  // One lot of two and no label: EnqueueList() sends none, and the sender set before
  // ProcessQueue() gets the lot, whose answer is settled below.
  EXPECT_EQ(sender->lots + other->lots, "2 ");
  other->answer->SetResult(KvSystem::Empty::Default);
  session.world.Step(5, 5);
}

/// Succeeds after so many failures.
class Stubborn final : public Network::ServerConnector {
 public:
  Stubborn(int32_t& tries, int32_t failures)
      : ServerConnector("Stubborn", Network::ApiType::Debug), f_tries(tries), f_failures(failures) {}

 private:
  // Counts each try, then compares the count before it: with 3 failures, tries 0, 1 and 2 fail and
  // try 3 succeeds, four in all.
  void OnStartConnect() override { f_tries++ < f_failures ? SetError(KvSystem::TalliskErrorId::NETWORK_ERROR) : SetSuccess(); }

  int32_t& f_tries;
  const int32_t f_failures;
};

TEST_F(AnalyticsTest, RequestsInTheBackgroundAreTriedAgainWithoutAWord) {
  AsyncServerConnector* queue = session.Add<AsyncServerConnector>();
  std::string ends;
  const auto ask = [&](int32_t failures) {
    // The request holds a reference to this local, so the step below must see it through to its
    // end before the lambda returns.
    int32_t tries = 0;
    queue->RequestToServerAsync(Network::MakeRequest<Stubborn>(tries, failures),
                                [&](bool success, Network::ErrorType) { ends += success ? "well " : "failed "; });
    session.world.Step(10, 10);
    return tries;
  };
  EXPECT_EQ(ask(3), 4);
  // Four tries are the limit: a fifth does not come, and the callback hears of the failure once.
  EXPECT_EQ(ask(9), 4);
  EXPECT_EQ(ends, "well failed ");
  EXPECT_FALSE(session.network->IsConnecting());
}

}  // namespace
