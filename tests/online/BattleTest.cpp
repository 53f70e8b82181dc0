#include "TemporaryFolder.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Stages.h"
#include "match/Stand.h"
#include "match/play/Game.h"
#include "online/KeloConnectors.h"
#include "online/KeloManager.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"
#include "player/strength/TeamParam.h"
#include "relay/client/Client.h"
#include "relay/server/RelayServer.h"
#include "rules/GameInfo.h"
#include "scenes/MatchMain.h"

#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <fstream>
#include <sstream>

using namespace Orvane;
using Network::KeloManager;

namespace {

/// Two games in processes of their own keep about the same pace.
struct Pace {
  std::atomic<int32_t> port, finished, ended;
  std::array<std::atomic<int32_t>, 2> ticks;
};

/// Meets the other game at the relay, and plays its side by computer.
class BattleMain final : public MatchMain {
 public:
  static inline int32_t side = 0, port = 0;

 private:
  bool Prepare() override {
    if (!Work().network) {
      Work().serverSaveData->playerID = side + 1;
      Work().network = AddTask(MakeTask<NetworkManager>());
      Work().network->userToken = "token";
      Work().network->gameID = "game";
      using Network::Connector::KeloStageEnter;
      KeloManager& kelo = *Work().network->kelo;
      kelo.Request<KeloStageEnter>([] { return Network::MakeRequest<KeloStageEnter>("1_2", true, KeloManager::Server{"127.0.0.1", port}); },
                                   [this, &kelo](KeloStageEnter&) { f_met = kelo.keloParts().ConnectMatchRoomEnterCheck(side == 0); }, {});
    }
    if (!f_met || !f_met->IsRanToCompletion()) return false;
    if (!Work().network->kelo->CanPlay()) Work().network->kelo->StartGame(2 - side);
    return true;
  }
  void SetStage() override {
    Random::SetSeed(side + 1);
    MatchMain::SetStage();
    StageInfo& stage = *Work().gameInfo->stageInfo();
    stage.category = StageCategory::Friend;
    stage.comIDs.fill(TeamParam::COM_ID_DEFAULT_IMPROVE);
    if (side == 1) std::swap(stage.teamInfo, stage.enemyTeamInfo);
    Work().player = std::make_shared<Network::Player>(*stage.enemyTeamInfo);
    FormMatchInfo& form = Work().gameInfo->formMatchInfo;
    form.firstHalfRealTime = form.secondHalfRealTime = 20;
  }

  Network::KeloParts::Done f_met;
};

class Battle {
 public:
  Battle(int32_t side, Pace& pace) : f_side(static_cast<size_t>(side)), f_pace(pace) {
    BattleMain::side = side;
    BattleMain::port = pace.port;
    StartTrial(world.scene(), []() -> engine::Own<Task> { return MakeTask<BattleMain>(); });
  }

  void Step() {
    const int32_t tick = ++f_pace.ticks[f_side];
    // Each frame may wait for the relay in real time, so a match has few of them.
    world.Step(1, !Work().game || tick % TICKS_A_FRAME == 0 ? 1 : 0);
    // The other one may have come to grief.
    for (int32_t i = 0; i < 1'000'000 && f_pace.ended == 0 && f_pace.ticks[1 - f_side] + 2 < tick; ++i) usleep(20);
  }
  static int32_t Phase() { return Work().game ? Work().game->GetPhase() : -1; }
  /// False when it never comes to that.
  bool StepInto(int32_t phase, int32_t ticks = 6000) {
    while (Phase() == phase) Step();
    for (; ticks > 0 && Phase() != phase; --ticks) {
      if (Phase() == Game::PHASE_RESULT) return false;
      Step();
    }
    return ticks > 0;
  }

  /// What this side has said last may still be on its way.
  void WaitForOther() {
    Work().game->SetPhase(Game::PHASE_WAIT);
    for (++f_pace.finished; f_pace.finished < 2 && f_pace.ended == 0;) Step();
  }

  engine::World world;

 private:
  static constexpr int32_t TICKS_A_FRAME = 8;

  const size_t f_side;
  Pace& f_pace;
};

std::string Describe(const Stand& stand) {
  std::ostringstream text;
  text << "half " << stand.half << " turn " << stand.turnChangeCount << " play " << stand.playCount << " side " << +stand.playing << " numbers";
  for (const int32_t number : stand.numbers) text << ' ' << number;
  text << " places";
  for (const engine::Vector3& place : stand.places) text << ' ' << std::lround(place.x * 100) << ',' << std::lround(place.z * 100);
  text << " gimmicks";
  for (const auto& [ID, gridNo] : stand.gimmicks) text << ' ' << ID << '@' << gridNo;
  text << " luck " << stand.seeds[0] << (Work().networkPlayed ? "" : " alone");
  return text.str();
}

using Lines = std::vector<std::string>;

/// Runs `play` for both sides, the second one in another process, and answers what each has to say.
std::array<Lines, 2> PlayBoth(Lines (*play)(int32_t side, Pace& pace)) {
  TemporaryFolder folder;
  const std::string path = folder.path + "lines";
  auto* pace = new (mmap(nullptr, sizeof(Pace), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Pace{};
  const pid_t child = fork();
  if (child == 0) {
    alarm(300);
    while (pace->port == 0) usleep(100);
    std::ofstream file(path);
    for (const std::string& line : play(1, *pace)) file << line << '\n';
    file.close();
    pace->ended = 1;
    _exit(0);
  }
  const auto server = Kelo::RelayServer::Open(0);
  pace->port = server->port();
  std::array<Lines, 2> lines{play(0, *pace)};
  pace->ended = 1;
  waitpid(child, nullptr, 0);
  munmap(pace, sizeof(Pace));
  std::ifstream file(path);
  for (std::string line; std::getline(file, line);) lines[1].push_back(line);
  return lines;
}

}  // namespace

TEST(BattleTest, TwoGamesAgreeOnEveryPlayOfAWholeMatch) {
  const auto [first, second] = PlayBoth([](int32_t side, Pace& pace) {
    Battle battle(side, pace);
    Lines lines;
    while (battle.StepInto(Game::PHASE_PLAY)) {
      lines.push_back(Describe(Stand::Now()));
      // For a while one of them has a slow line.
      if (side == 0 || !Work().networkPlayed) continue;
      using Line = Kelo::EmulationProfileConstants;
      Work().network->kelo->keloParts().GetClient()->SetEmulationProfile(lines.size() < 4 ? Line::Domestic3GEmulationProfile
                                                                                          : Line::InitEmulationProfile);
    }
    lines.push_back("phase " + std::to_string(Battle::Phase()));
    battle.WaitForOther();
    return lines;
  });
  EXPECT_GT(first.size(), 8u);
  for (size_t i = 0; i < std::max(first.size(), second.size()); ++i) {
    ASSERT_LT(i, std::min(first.size(), second.size())) << (first.size() > i ? first[i] : second[i]);
    ASSERT_EQ(first[i], second[i]) << i;
  }
  EXPECT_EQ(first.back(), "phase " + std::to_string(+Game::PHASE_RESULT));
}

TEST(BattleTest, WhoLosesTheConnectionLeavesAndTheOtherPlaysOnAgainstTheComputer) {
  const auto [stays, leaves] = PlayBoth([](int32_t side, Pace& pace) {
    Battle battle(side, pace);
    Lines lines;
    for (int32_t i = 0; i < 2; ++i) lines.push_back(battle.StepInto(Game::PHASE_PLAY) && Work().networkPlayed ? "together" : "alone");
    if (side == 1) {
      Work().network->kelo->keloParts().GetClient()->Dispose();
      lines.push_back(battle.StepInto(Game::PHASE_NETWORK_BATTLE_DISCONNECTION, 600) ? "told" : "phase " + std::to_string(Battle::Phase()));
    } else {
      for (int32_t i = 0; i < 2; ++i) lines.push_back(battle.StepInto(Game::PHASE_PLAY) ? "plays on" : "phase " + std::to_string(Battle::Phase()));
      lines.push_back(Work().networkPlayed ? "together" : "alone");
    }
    return lines;
  });
  EXPECT_EQ(stays, (Lines{"together", "together", "plays on", "plays on", "alone"}));
  EXPECT_EQ(leaves, (Lines{"together", "together", "told"}));
}
