/*
 * Drives two ends of a data line against each other inside one world, and checks a rating
 * calculation by its numbers. What an end sends lands as text in its queue in the fixture; a test
 * then lets time pass and hands the text to the opposite end, late, twice or not at all. Tick does
 * this for the simple cases, and tests that need delays or shuffling work on the queues
 * themselves. Records go in by Send and come out by Read, separately for each mode.
 */
#include <gmock/gmock.h>

#include "engine/World.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "online/Glicko2Player.h"
#include "online/MultiBattleDataAdmin.h"
#include "relay/Requests.h"

#include <random>

using namespace Orvane;
using namespace Orvane::Network;
using testing::ElementsAre;

namespace {

constexpr ConnectionMode RELIABLE = ConnectionMode::TransmissionControl, LOSSY = ConnectionMode::Datagram,
                         NEWEST = ConnectionMode::PingPong;

/// Two ends of a line that loses what it is told to.
class DataLinkTest : public testing::Test {
 protected:
  void SetUp() override {
    for (const int i : {0, 1}) {
      // While slow is set, the wait object returned here stays pending until a test takes it from
      // underWay and calls Done; otherwise the end gets null.
      const auto send = [this, i](const std::string& text) {
        sent[i].push_back(text);
        return slow ? underWay.emplace_back(std::make_shared<Kelo::WaitObject>()) : nullptr;
      };
      ends[i] = MakeTask<MultiBattleDataAdmin>(send, [this, i] { overruns[i]++; });
      TaskManager::GetInstance()->Add(ends[i]);
      ends[i]->Run();
    }
    world.Step(2, 0);
  }
  // Time passes first, so what the ends send during the step is delivered in the same tick. Each
  // queue is emptied before its texts are handed over, so a lost tick drops them for good.
  void Tick(bool lost = false) {
    world.Step(1, 0);
    for (const int i : {0, 1})
      for (const std::string& text : std::exchange(sent[i], {}))
        if (!lost) ends[1 - i]->Receive(text);
  }
  void Send(int end, uint8_t value, ConnectionMode mode) { ends[end]->Send(std::array{value, uint8_t{0xFF}}, value, mode); }
  // Empties the queue of one mode and returns the types. The type has to be asked before PopBytes
  // takes the record away. A type of -1 marks a gap and comes with no bytes.
  std::vector<int> Read(int end, ConnectionMode mode) {
    std::vector<int> values;
    while (ends[end]->GetNumOfCanReceived(mode) > 0) {
      const int type = ends[end]->GetType(0, mode);
      const engine::Bytes bytes = ends[end]->PopBytes(mode);
      EXPECT_EQ(bytes.size(), type == -1 ? 0 : 2);
      EXPECT_TRUE(bytes.empty() || bytes[0] == type);
      values.push_back(type);
    }
    return values;
  }

  engine::World world;
  std::array<engine::Own<MultiBattleDataAdmin>, 2> ends;
  std::array<std::vector<std::string>, 2> sent;
  std::array<int, 2> overruns{};
  bool slow = false;
  /// What a slow line has not taken yet.
  std::vector<std::shared_ptr<Kelo::WaitObject>> underWay;
};

}  // namespace

TEST_F(DataLinkTest, WhatMustArriveDoesSoOnceAndInOrder) {
  // Ticks 0, 3, 6 and so on get through, 20 of 60; the other 40 drop what both ends sent.
  for (int i = 0; i < 60; ++i) {
    Send(0, static_cast<uint8_t>(i), RELIABLE);
    if (i % 10 == 0) Send(1, static_cast<uint8_t>(i), RELIABLE);
    Tick(i % 3 != 0);
  }
  for (int i = 0; i < 5; ++i) Tick();
  const std::vector<int> values = Read(1, RELIABLE);
  ASSERT_EQ(values.size(), 60u);
  for (int i = 0; i < 60; ++i) EXPECT_EQ(values[i], i);
  EXPECT_THAT(Read(0, RELIABLE), ElementsAre(0, 10, 20, 30, 40, 50));
  // Nothing is repeated once both know that all has arrived.
  world.Step(1, 0);
  EXPECT_LE(sent[0].size() + sent[1].size(), 2u);
  EXPECT_EQ(ends[0]->GetElapsedSecondsFromLastRecieved(), 0);
  world.Step(100, 0);
  EXPECT_GE(ends[0]->GetElapsedSecondsFromLastRecieved(), 3);
}

TEST_F(DataLinkTest, WhateverTheWayDoesRecordsComeOnceAndInOrder) {
  constexpr int COUNT = 200;
  std::minstd_rand luck(7);
  std::array<std::vector<std::string>, 2> underWay;
  std::array<std::vector<int>, 2> read, newest;
  // Sending stops after 200 of the 600 ticks; the rest is there for repeats to get through.
  for (int tick = 0; tick < 3 * COUNT; ++tick) {
    if (tick < COUNT) for (const int i : {0, 1}) Send(i, static_cast<uint8_t>(tick), RELIABLE), Send(i, static_cast<uint8_t>(tick), NEWEST);
    world.Step(1, 0);
    for (const int i : {0, 1}) {
      for (std::string& text : std::exchange(sent[i], {})) underWay[i].push_back(std::move(text));
      // Some wait, overtake each other, get lost, or come again much later.
      std::ranges::shuffle(underWay[i], luck);
      // Up to seven deliveries a tick. A text stays in with a chance of one in three and can then
      // come a second time, at once or after a later shuffle.
      for (size_t arrives = luck() % 8; arrives > 0 && !underWay[i].empty(); --arrives) {
        ends[1 - i]->Receive(underWay[i].back());
        if (luck() % 3 != 0) underWay[i].pop_back();
      }
      if (underWay[i].size() > 20) underWay[i].resize(20);
      for (const int value : Read(1 - i, RELIABLE)) read[i].push_back(value);
      for (const int value : Read(1 - i, NEWEST)) newest[i].push_back(value);
    }
  }
  for (const int i : {0, 1}) {
    ASSERT_EQ(read[i].size(), size_t{COUNT});
    for (int value = 0; value < COUNT; ++value) EXPECT_EQ(read[i][static_cast<size_t>(value)], value);
    // With less_equal, two equal neighbours count as unsorted, so 3, 3 fails just like 3, 2: a
    // repeated record is caught, while a skipped one is allowed.
    EXPECT_TRUE(std::ranges::is_sorted(newest[i], std::less_equal()));
  }
}

TEST_F(DataLinkTest, ASlowLineCarriesTwoPacketsAtATime) {
  slow = true;
  for (const bool ownLine : {true, false}) {
    for (const auto& end : ends) end->Stop(), end->Run();
    // Measurements go more often than that.
    std::vector<std::vector<std::string>> way(40);
    std::vector<std::vector<std::shared_ptr<Kelo::WaitObject>>> toRelay(ownLine ? way.size() : 1);
    int64_t packets = 0;
    for (size_t i = 0; i < 200; ++i) {
      Send(0, static_cast<uint8_t>(i), RELIABLE);
      world.Step(1, 0);
      for (const std::string& text : sent[0]) packets += text.find("cDatas") != text.npos;
      // The slot swaps what is new for what was put in 40 steps before, so a text sent at step 0
      // reaches end 1 at step 40. Answers go back without that delay.
      for (const std::string& text : std::exchange(way[i % way.size()], std::exchange(sent[0], {}))) ends[1]->Receive(text);
      for (const std::string& text : std::exchange(sent[1], {})) ends[0]->Receive(text);
      // The same swap for the wait objects: with a single slot they are done one step later, with
      // 40 slots 40 steps later.
      for (const auto& each : std::exchange(toRelay[i % toRelay.size()], std::exchange(underWay, {}))) each->Done();
    }
    // Twice as many to the opponent, and one more whenever an answer may have got lost.
    EXPECT_EQ(packets, ownLine ? 5 : 12);
  }

  // What stands alone goes once.
  for (const auto& end : ends) end->Stop(), end->Run();
  sent[0].clear();
  Send(0, 1, RELIABLE);
  // Nothing is handed to end 1, so no answer comes in these 20 steps, and still the record must
  // not be sent a second time.
  for (int i = 0; i < 20; ++i) {
    world.Step(1, 0);
    for (const auto& each : std::exchange(underWay, {})) each->Done();
  }
  EXPECT_EQ(std::ranges::count_if(sent[0], [](const std::string& text) { return text.find("cDatas") != text.npos; }), 1);

  // The last of many finds no place in the first packet, and follows as soon as that is answered.
  for (const auto& end : ends) end->Stop(), end->Run();
  for (uint8_t i = 0; i < 7; ++i) Send(0, i, RELIABLE);
  for (int i = 0; i < 10; ++i) {
    Tick();
    for (const auto& each : std::exchange(underWay, {})) each->Done();
  }
  EXPECT_EQ(Read(1, RELIABLE).size(), 7u);
}

TEST_F(DataLinkTest, OtherRecordsMayBeLost) {
  // The tick of record 2 is lost. The lossy mode shows -1 in its place, while the newest mode has
  // 4 alone, since nothing was read in between.
  for (int i = 1; i <= 4; ++i) {
    Send(0, static_cast<uint8_t>(i), LOSSY);
    Send(0, static_cast<uint8_t>(i), NEWEST);
    Tick(i == 2);
  }
  EXPECT_THAT(Read(1, LOSSY), ElementsAre(1, -1, 3, 4));
  EXPECT_THAT(Read(1, NEWEST), ElementsAre(4));
}

TEST_F(DataLinkTest, ASilentOpponentEndsIt) {
  // 999 records without an answer are still borne; the next one makes it 1000 and calls the
  // overrun handler once.
  for (int i = 0; i < 999; ++i) Send(0, 1, RELIABLE);
  Tick(true);
  EXPECT_EQ(overruns[0], 0);
  Send(0, 1, RELIABLE);
  Tick(true);
  EXPECT_EQ(overruns[0], 1);
  ends[0]->Stop();
  Tick();
  EXPECT_EQ(ends[1]->GetNumOfCanReceived(RELIABLE), 0);
}

TEST_F(DataLinkTest, NonsenseChangesNothing) {
  // This record is outstanding during the nonsense. The made-up acknowledgements must not count
  // for it, or the Tick below would not bring it to the other end.
  Send(0, 1, RELIABLE);
  for (const char* text : {
           "", "{", "[]", "null", R"({"times":[{"index":1,"time":-9000000000000000000}]})", R"({"seqNo":2000000000,"data":"X","type":1})",
           R"({"ackNos":[2000000000,-1,-1],"cDatas":[{"seqNo":0,"data":"00","type":9}],"dDatas":[]})",
           R"({"ackNos":[],"cDatas":[{"seqNo":5,"data":"00","type":9},{}],"dDatas":[{"seqNo":2000000000,"data":"00","type":9}]})"}) {
    ends[0]->Receive(text);
    for (const ConnectionMode mode : {RELIABLE, LOSSY, NEWEST}) EXPECT_EQ(ends[0]->GetNumOfCanReceived(mode), 0) << text;
  }
  EXPECT_EQ(ends[0]->GetAverageOfRoundTripTimeToMicroSecond(), 0);
  Tick();
  EXPECT_THAT(Read(1, RELIABLE), ElementsAre(1));
}

TEST(Glicko2PlayerTest, ResultsMoveTheRating) {
  Glicko2Player player(1500, 200);
  player.AddWin(Glicko2Player(1400, 30));
  player.AddLose(Glicko2Player(1550, 100));
  player.AddLose(Glicko2Player(1700, 300));
  player.CalcNewRating();
  EXPECT_NEAR(player.rating, 1464.05, 0.01);
  EXPECT_NEAR(player.RD, 151.52, 0.01);
  EXPECT_NEAR(player.sigma, 0.059996, 1e-6);

  Glicko2Player beginner;
  beginner.AddDraw(Glicko2Player());
  beginner.CalcNewRating();
  EXPECT_DOUBLE_EQ(beginner.rating, 1500);
  EXPECT_NEAR(beginner.RD, 290.32, 0.01);
  const double before = beginner.RD;
  // The draw was used up by the first calculation. Without new results the rating stays and RD
  // grows; had the draw counted again, RD would have shrunk.
  beginner.CalcNewRating();
  EXPECT_GT(beginner.RD, before);
  EXPECT_DOUBLE_EQ(beginner.rating, 1500);
  EXPECT_DOUBLE_EQ(Glicko2Player::CalcNewRD(100, 101), 350);
}
