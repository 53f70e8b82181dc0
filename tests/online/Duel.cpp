#include "online/Duel.h"

#include "TemporaryFolder.h"
#include "engine/Files.h"
#include "engine/SceneDrawing.h"
#include "engine/Touch.h"
#include "engine/World.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "masterdata/Areas.h"
#include "masterdata/Fields.h"
#include "masterdata/Stages.h"
#include "match/RandomTeams.h"
#include "match/Stand.h"
#include "match/hud/CharacterChange.h"
#include "match/hud/GameFooter.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "online/KeloConnectors.h"
#include "online/KeloManager.h"
#include "partner/PluginBundler.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"
#include "player/TeamSetup.h"
#include "player/strength/TeamParam.h"
#include "relay/client/Client.h"
#include "relay/client/KELODispatcher.h"
#include "relay/server/RelayServer.h"
#include "rules/GameInfo.h"
#include "scenes/MatchMain.h"
#include "screens/team/FormationEdit.h"

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <fstream>
#include <iomanip>
#include <sstream>

using namespace Orvane;
using KvSystem::Native::PluginBundler;
using Network::KeloManager;

namespace {

/// Without any progress, and for the whole match.
constexpr int32_t TICKS_WITHOUT_PROGRESS = 9'000, TICKS_MAX = 200'000;
/// Real time that one process may take. Only a game that hangs needs so long.
constexpr uint32_t SECONDS_MAX = 3'000;
/// On average, between two exchanges over the relay; and by how much a game may be ahead of that.
constexpr int32_t TICKS_A_ROUND = 5, TICKS_AHEAD = 12;

/// Real time that each of two meetings a round may take.
constexpr useconds_t MICROSECONDS_UNTIL_MISSED = TICKS_A_ROUND * 33'333 / 2;

constexpr const char* BROKEN = "told that the line is broken";

using Parting = Duel::Parting;

struct Plan {
  Plan(int32_t number, Parting parting) : number(number), parting(parting) {
    Luck luck(number * 7 + 3);
    leaver = luck.Below(2);
    // Some go while the match loads.
    loads = luck.OneIn(3);
    leavingTick = loads ? luck.Below(600) : 600 + luck.Below(8'000);
    byHand = luck.OneIn(3);
  }

  const int32_t number;
  const Parting parting;
  int32_t leaver, leavingTick;
  /// People play, and not the computer for them.
  bool loads, byHand;
};

/// Shared by the three processes.
struct Pace {
  std::atomic<int32_t> port;
  std::array<std::atomic<int64_t>, 2> meetings;
  std::array<std::atomic<bool>, 2> finished, gone;
};

/// Meets the other game at the relay, and plays its side by computer.
class DuelMain final : public MatchMain {
 public:
  static inline int32_t number = 0, side = 0, port = 0;

  DuelMain() { f_areaID = 280070100; }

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
    Luck luck(number);
    RecordList<StageInfo> stages = *Data::GetAreaInfo(f_areaID)->GetStageInfoList(Define::DifficultyLevel::Lv1);
    std::erase_if(stages, [](const StageInfo* stage) { return stage->enemyTeamInfo == nullptr; });
    Work().gameInfo = std::make_shared<GameInfo>(luck.Of(stages)->ID, Define::DifficultyLevel::Lv1);
    GameInfo& gameInfo = *Work().gameInfo;
    gameInfo.fieldID = luck.Of(Data::GetFieldInfoList())->ID;
    gameInfo.formMatchInfo.firstHalfRealTime = 35 + luck.Below(60);
    gameInfo.formMatchInfo.secondHalfRealTime = 35 + luck.Below(60);
    gameInfo.formMatchInfo.gimmickListID = luck.Below(3);
    StageInfo& stage = *gameInfo.stageInfo();
    stage.category = StageCategory::Friend;
    stage.comIDs.fill(luck.Of(Computers::ALL));
    for (TeamInfo& team : f_teams) DrawTeam(luck, team);
    stage.teamInfo = &f_teams[static_cast<size_t>(side)];
    stage.enemyTeamInfo = &f_teams[static_cast<size_t>(1 - side)];
    Playing().opponent = std::make_shared<Network::Player>(*stage.enemyTeamInfo);
    // What only one device draws is its own affair.
    Random::SetSeed(2 * number + side);
  }

  std::array<TeamInfo, 2> f_teams;
  Network::KeloParts::Done f_met;
};

class Side {
 public:
  Side(int32_t side, const Plan& plan, Pace& pace, const std::string& path)
      : f_side(static_cast<size_t>(side)), f_plan(plan), f_pace(pace),
        f_leaves(plan.parting != Parting::None && plan.leaver == side), f_seen(path), f_luck(plan.number * 31 + side) {
    world.reportError = [this](std::string_view error) { Tell("error: " + std::string(error)); };
    DuelMain::number = plan.number;
    DuelMain::side = side;
    DuelMain::port = pace.port;
    StartTrial(world.scene(), []() -> engine::Own<Task> { return MakeTask<DuelMain>(); });
  }

  void Play() {
    while (!f_ended) Round();
    f_pace.finished[f_side] = true;
    // What this side has said last may still be on its way.
    constexpr int32_t LAST_WORDS = 20;
    for (int32_t i = 0; f_leaves ? i < LAST_WORDS : !f_pace.finished[1 - f_side] && !f_pace.gone[1 - f_side]; ++i) Round();
  }

  engine::World world;

 private:
  /// Neither phone is always ahead, and records come in bursts.
  void Round() {
    ++f_rounds;
    for (const int32_t goal = f_rounds * TICKS_A_ROUND + f_luck.Below(TICKS_AHEAD); f_ticks < goal; ++f_ticks) {
      // Clips need a picture now and then.
      engine::SetSceneSeen(f_ticks % 20 == 0);
      world.Step(1, 1);
      if (!f_ended) Look();
    }
    Exchange();
  }

  // The line

  /// Whatever has been said before, the other one hears now.
  void Exchange() {
    Meet();
    Carry();
    Meet();
    // Its answer comes after all that the relay had for this game.
    Kelo::Client* client = Work().network ? Work().network->kelo->keloParts().GetClient() : nullptr;
    if (client != nullptr && client->IsConnected()) client->Ping();
    Carry();
    if (PluginBundler::IsInstanceExist()) PluginBundler::Instance().HandleFrame();
  }

  static void Carry() {
    if (!PluginBundler::IsInstanceExist()) return;
    PluginBundler::Instance().HandleLate();
    PluginBundler::Instance().HandleFrame();
    KELODispatcher::Settle();
  }

  void Meet() {
    const int64_t meeting = ++f_pace.meetings[f_side];
    while (f_pace.meetings[1 - f_side] < meeting && !f_pace.gone[1 - f_side]) usleep(20);
    // The relay misses a game that has vanished after seconds by the wall clock, in which this one must not play for minutes.
    if (f_pace.gone[1 - f_side] && Playing().networkPlayed) usleep(MICROSECONDS_UNTIL_MISSED);
  }

  // The match

  void Tell(const std::string& line) { f_seen << line << std::endl; }
  void End(const std::string& line) {
    Tell(line);
    f_ended = true;
    if (Playing().game) Playing().game->SetPhase(Game::PHASE_WAIT);
  }

  void Look() {
    if (!Playing().game) return f_ticks > TICKS_WITHOUT_PROGRESS ? End("never met") : void();
    ++f_gameTicks;
    const int32_t phase = Playing().game->GetPhase();
    if (phase != f_phase) {
      f_phase = phase;
      f_idleTicks = 0;
      if (phase == Game::PHASE_PLAY) BeginPlay();
      if (phase == Game::PHASE_RESULT) return End(DescribeResult());
      if (phase == Game::PHASE_NETWORK_BATTLE_DISCONNECTION) return End(BROKEN);
    }
    if (++f_idleTicks == TICKS_WITHOUT_PROGRESS || f_ticks > TICKS_MAX) return End("hangs in phase " + std::to_string(phase));
    if (f_leaves && f_gameTicks == f_plan.leavingTick) Leave();
    else if (phase == Game::PHASE_PLAY || Playing().characterChange) Rearrange();
    if (!f_ended) Touch();
  }

  void BeginPlay() {
    Tell(DescribeStand());
    // Now and then nobody sits at the screen.
    WorkArea::SetGamePlayMode(f_luck.OneIn(f_plan.byHand ? 2 : 12) ? GamePlayMode::AutoPlayOff : GamePlayMode::AutoPlayOn);
  }

  void Leave() {
    if (f_plan.parting == Parting::LineBreaks) return Work().network->kelo->keloParts().GetClient()->Dispose();
    if (f_plan.parting == Parting::Vanishes) _exit(0);
    Playing().game->Exit();
    Tell("gave up");
    f_ended = true;
  }

  // Who sits at the screen

  /// A finger that pulls somebody, passes, taps, or thinks again.
  void Touch() {
    const auto post = [this](engine::TouchPhase phase) {
      const engine::Vector3 place =
          f_touched + (f_lifted - f_touched) * (static_cast<float>(f_touchTicks) / static_cast<float>(f_touchLength));
      const engine::Vector3 screen = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition(place);
      world.touches().Post({0, phase, {screen.x, screen.y}});
    };
    if (f_touchTicks >= 0) {
      if (++f_touchTicks < f_touchLength) return post(engine::TouchPhase::Moved);
      post(engine::TouchPhase::Ended);
      f_touchTicks = -1;
    }
    if (!f_plan.byHand || Playing().autoModeEnabled || Playing().characterChange || !f_luck.OneIn(20)) return;
    const GameTeam mine = WorkArea::GetMyTeam();
    const Player* player = Playing().game->GetPlayer(mine);
    if (player == nullptr || !player->IsPlaying()) return;
    if (f_phase == Game::PHASE_SPECIAL_MOVE_SELECT) return Choose(*Playing().specialMoveMenu);
    if (f_phase != Game::PHASE_PLAY) return;
    const auto& members = Playing().game->GetCharacters(f_luck.OneIn(8) ? WorkArea::GetEnemyTeam() : mine);
    const auto anybody = [&] { return members[static_cast<size_t>(f_luck.Below(members.size()))]->GetPosition(); };
    const auto anywhere = [this] { return static_cast<float>(f_luck.Below(41) - 20); };
    f_touched = f_lifted = f_luck.OneIn(6) ? Playing().ball->GetPosition() : anybody();
    if (f_luck.OneIn(5)) f_lifted = anybody();
    else if (!f_luck.OneIn(4)) f_lifted += engine::Vector3(anywhere(), 0, anywhere());
    f_touchLength = 2 + f_luck.Below(50);
    f_touchTicks = 0;
    post(engine::TouchPhase::Began);
  }

  void Choose(SpecialMoveMenu& menu) {
    if (!menu.IsOpened() || menu.IsButtonDecided()) return;
    const auto& moves = menu.GetUsableSpecialMoveList();
    const size_t chosen = static_cast<size_t>(f_luck.Below(moves.size() + 1));
    menu.SelectSpecialMoveBySpecialMoveID(chosen < moves.size() && moves[chosen].buttonEnabled ? moves[chosen].specialMove->ID()
                                                                                               : -1);
  }

  void Rearrange() {
    CharacterChange* screen = Playing().characterChange.get();
    if (screen == nullptr) {
      f_thinkingTicks = -1;
      if (f_luck.OneIn(250)) Playing().gameFooter->OnButtonDecided("button_menu_3", 0, GameFooter::MENU_GROUP_BASE);
    } else if (screen->GetPhase() == CharacterChange::PHASE_WAIT) {
      if (f_thinkingTicks < 0) {
        Decide(*screen->GetFormationEdit());
        f_thinkingTicks = f_luck.Below(100);
      } else if (f_thinkingTicks-- == 0) {
        screen->OnButtonDecidedEndOfFooter(Footer::Button::Back, 0);
      }
    } else if (screen->GetPhase() == CharacterChange::PHASE_CLOSE && --f_thinkingTicks < -60) {
      // It has told that the change comes later.
      screen->Exit(CharacterChange::EXIT_CODE_CHANGED);
    }
  }

  void Decide(FormationEdit& edit) {
    const TeamParam& teamParam = *Playing().game->GetTeamParam(WorkArea::GetMyTeam());
    const TeamEntity& onPitch = *teamParam.teamEntity;
    auto team = std::make_shared<TeamEntity>(onPitch.teamNo);
    CopyTeamSetup(onPitch, *team);
    auto memberIDs = edit.GetMemberIDs();
    team->formationID = edit.GetFormationID();
    team->captainID = edit.GetCaptainID();
    constexpr size_t BENCH = Define::TEAM_MEMBER_NUM_MAIN;
    const auto anybody = [this] { return static_cast<size_t>(f_luck.Below(BENCH)); };
    switch (f_luck.Below(6)) {
      case 0: return;
      case 1:  // takes back what has been decided
        for (size_t place = 0; place < memberIDs.size(); ++place)
          memberIDs[place] = onPitch.memberIDs[static_cast<int32_t>(place)];
        team->formationID = onPitch.formationID.value();
        team->captainID = onPitch.captainID.value();
        break;
      case 2: std::swap(memberIDs[anybody()], memberIDs[anybody()]); break;
      case 3: {
        const auto left = [&](const auto& member) {
          return member != nullptr && member->ID() == memberIDs[BENCH] && member->memberChanged;
        };
        if (std::ranges::none_of(teamParam.characterEntities, left)) std::swap(memberIDs[anybody()], memberIDs[BENCH]);
        break;
      }
      case 4: team->formationID = f_luck.Of(Data::GetFormationInfoList())->ID; break;
      default: team->captainID = memberIDs[anybody()]; break;
    }
    for (size_t place = 0; place < memberIDs.size(); ++place) team->memberIDs[static_cast<int32_t>(place)] = memberIDs[place];
    edit.SetTeam(team);
  }

  // What is seen

  static std::string DescribeStand() {
    const Stand stand = Stand::Now();
    std::ostringstream text;
    // To the last digit.
    text << std::setprecision(9) << (Playing().networkPlayed ? "" : "alone, ") << "half " << stand.half << " turn "
         << stand.turnChangeCount << " play " << stand.playCount << " side " << +stand.playing << " numbers";
    for (const int32_t value : stand.numbers) text << ' ' << value;
    text << " places";
    for (const engine::Vector3& place : stand.places) text << ' ' << place.x << ',' << place.y << ',' << place.z;
    text << " gimmicks";
    for (const auto& [ID, gridNo] : stand.gimmicks) text << ' ' << ID << '@' << gridNo;
    text << " luck " << stand.seeds[0];
    for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
      const TeamEntity& entity = *Playing().game->GetTeamParam(team)->teamEntity;
      text << " formation " << entity.formationID.value() << " captain " << entity.captainID.value() << " time "
           << Match().side(team).elapsedPlayTimeMicroseconds;
    }
    text << " clock " << Match().clock.gameTimeMicroseconds;
    return text.str();
  }

  static std::string DescribeResult() {
    const int32_t left = Match().side(GameTeam::Left).points.score(), right = Match().side(GameTeam::Right).points.score();
    const GameTeam winner = Playing().game->IsGameCleared() ? WorkArea::GetMyTeam()
                            : left == right                 ? GameTeam::None
                                                            : WorkArea::GetEnemyTeam();
    return (Playing().networkPlayed ? "result " : "alone, result ") + std::to_string(left) + ":" + std::to_string(right) +
           ", winner " + std::to_string(+winner);
  }

  const size_t f_side;
  const Plan& f_plan;
  Pace& f_pace;
  const bool f_leaves;
  std::ofstream f_seen;
  Luck f_luck;
  bool f_ended = false;
  int32_t f_rounds = 0, f_ticks = 0, f_gameTicks = 0, f_phase = -1, f_idleTicks = 0, f_thinkingTicks = -1;
  /// Where a finger has come down and will go up; -1 for none.
  engine::Vector3 f_touched, f_lifted;
  int32_t f_touchTicks = -1, f_touchLength = 1;
};

bool IsAlone(const std::string& line) { return line.starts_with("alone"); }

/// The words that two lines do not share.
std::string TellApart(const std::string& a, const std::string& b) {
  std::istringstream first(a), second(b);
  std::string text, topic;
  for (std::string x, y; first >> x && second >> y;) {
    if (x != y) text += " " + topic + " " + x + "/" + y;
    else if (std::isalpha(static_cast<unsigned char>(x[0])) != 0) topic = x;
  }
  return text;
}

}  // namespace

Parting Duel::DrawParting(int32_t number) {
  const int32_t drawn = Luck(number * 13 + 5).Below(10);
  return drawn <= static_cast<int32_t>(Parting::Vanishes) ? static_cast<Parting>(drawn) : Parting::None;
}

Duel::Duel(int32_t number, Parting parting) {
  const Plan plan(number, parting);
  const TemporaryFolder folder;
  auto* pace = new (mmap(nullptr, sizeof(Pace), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Pace{};
  std::array<pid_t, 2> games{};
  for (int32_t side = 0; side < 2; ++side) {
    const pid_t game = fork();
    games[static_cast<size_t>(side)] = game;
    if (game != 0) continue;
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    alarm(SECONDS_MAX);
    while (pace->port == 0) usleep(100);
    engine::Files::SetRootFolder(folder.path + std::to_string(side));
    {
      Side player(side, plan, *pace, folder.path + "seen" + std::to_string(side));
      player.Play();
    }
    _exit(0);
  }
  const auto server = Kelo::RelayServer::Open(0);
  pace->port = server->port();
  while (!pace->gone[0] || !pace->gone[1]) {
    for (size_t side = 0; side < 2; ++side) {
      int status = 0;
      if (pace->gone[side] || waitpid(games[side], &status, WNOHANG) == 0) continue;
      // The other one does not wait for it any more.
      pace->gone[side] = true;
      if (status != 0) faults.push_back("side " + std::to_string(side) + " ended with status " + std::to_string(status));
    }
    usleep(1000);
  }
  munmap(pace, sizeof(Pace));
  for (size_t side = 0; side < 2; ++side) {
    std::ifstream file(folder.path + "seen" + std::to_string(side));
    for (std::string line; std::getline(file, line);) seen[side].push_back(line);
    for (const std::string& line : seen[side])
      if (line.starts_with("error") || line.starts_with("hangs") || line.starts_with("never"))
        faults.push_back("side " + std::to_string(side) + " " + line);
    if (seen[side].empty()) seen[side].emplace_back("nothing");
  }

  const size_t common = std::min(seen[0].size(), seen[1].size());
  for (size_t i = 0; i < common; ++i) {
    const std::string &a = seen[0][i], &b = seen[1][i];
    if (plan.parting != Parting::None && (IsAlone(a) || IsAlone(b) || i + 1 == common)) break;
    if (a == b) continue;
    faults.push_back("differ at line " + std::to_string(i) + " of " + std::to_string(seen[0].size()) + " and " +
                     std::to_string(seen[1].size()) + ":" + TellApart(a, b) + "\n    " + a + "\n    " + b);
    break;
  }
  const std::string& last = seen[static_cast<size_t>(plan.leaver)].back();
  if (parting == Parting::LineBreaks && !plan.loads && last != BROKEN)
    faults.push_back("who lost the line was not told: " + last);
  const auto reachesResult = [](const std::string& line) { return line.find("result") != std::string::npos; };
  for (size_t side = 0; side < 2; ++side) {
    const bool leaves = plan.parting != Parting::None && static_cast<size_t>(plan.leaver) == side;
    if (!leaves && !reachesResult(seen[side].back()))
      faults.push_back("side " + std::to_string(side) + " has no result: " + seen[side].back());
    if (plan.parting == Parting::None && IsAlone(seen[side].back()))
      faults.push_back("side " + std::to_string(side) + " ended alone: " + seen[side].back());
  }
}
