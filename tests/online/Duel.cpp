/*
 * Plays one side of a match over the relay. PlayDuel puts number, side and port into DuelMain's
 * statics, starts DuelMain as the scene's trial, then steps the line and the seat until the seat
 * has ended. DuelMain's Prepare holds the match back until the room check is complete, and
 * SetStage then draws stage, field, times and both teams from the number alone, so that both sides
 * hold the same match without sending it to each other.
 */
#include "online/Duel.h"

#include "engine/Files.h"
#include "engine/World.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Fields.h"
#include "masterdata/Stages.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "online/KeloConnectors.h"
#include "online/KeloManager.h"
#include "online/Seat.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"
#include "relay/client/Client.h"
#include "rules/GameInfo.h"
#include "scenes/MatchMain.h"

using namespace Orvane;
using Network::KeloManager;

namespace {

/// Meets the other game at the relay, and plays its side by computer.
class DuelMain final : public MatchMain {
 public:
  // PlayDuel sets these before it starts the trial, because the factory it hands over takes no
  // arguments.
  static inline int32_t number = 0, side = 0, port = 0;

  DuelMain() { f_areaID = 280070100; }

 private:
  // The first call sets up the network and asks for the stage; later calls find the network there
  // and only look at f_met, which stays null until the stage has been entered and the callback has
  // run.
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
    // Player IDs are side + 1, so 2 - side names the other one: side 0 is player 1 and plays
    // against 2, side 1 is player 2 and plays against 1.
    if (!Work().network->kelo->CanPlay()) Work().network->kelo->StartGame(2 - side);
    return true;
  }

  void SetStage() override {
    // Both sides start from the same seed, so the order of all draws below is part of what they
    // agree on: a draw made on one side only would shift every later one.
    Luck luck(number);
    RecordList<StageInfo> stages = *Data::GetAreaInfo(f_areaID)->GetStageInfoList(Define::DifficultyLevel::Lv1);
    std::erase_if(stages, [](const StageInfo* stage) { return stage->enemyTeamInfo == nullptr; });
    Work().gameInfo = std::make_shared<GameInfo>(luck.Of(stages)->ID, Define::DifficultyLevel::Lv1);
    GameInfo& gameInfo = *Work().gameInfo;
    gameInfo.fieldID = luck.Of(Data::GetFieldInfoList())->ID;
    // Below(60) gives 0 to 59, so a half gets 35 to 94.
    gameInfo.formMatchInfo.firstHalfRealTime = 35 + luck.Below(60);
    gameInfo.formMatchInfo.secondHalfRealTime = 35 + luck.Below(60);
    gameInfo.formMatchInfo.gimmickListID = luck.Below(3);
    StageInfo& stage = *gameInfo.stageInfo();
    stage.category = StageCategory::Friend;
    stage.comIDs.fill(luck.Of(Computers::ALL));
    for (TeamInfo& team : f_teams) DrawTeam(luck, team);
    // The stage points into f_teams, which therefore has to be a member and not a local. Side 0
    // takes team 0 as its own and team 1 as the enemy, side 1 the other way round.
    stage.teamInfo = &f_teams[static_cast<size_t>(side)];
    stage.enemyTeamInfo = &f_teams[static_cast<size_t>(1 - side)];
    Playing().opponent = std::make_shared<Network::Player>(*stage.enemyTeamInfo);
    // What only one device draws is its own affair.
    Random::SetSeed(2 * number + side);
  }

  std::array<TeamInfo, 2> f_teams;
  Network::KeloParts::Done f_met;
};

void PlayDuel(Pair::Line& line, const Pair::Plan& plan, const std::string& folder, const std::string& seen) {
  engine::Files::SetRootFolder(folder);
  engine::World world;
  Seat seat(line, plan, seen);
  world.reportError = [&seat](std::string_view error) { seat.Tell("error: " + std::string(error)); };
  DuelMain::number = plan.number;
  DuelMain::side = static_cast<int32_t>(line.side);
  DuelMain::port = line.port();
  StartTrial(world.scene(), []() -> engine::Own<Task> { return MakeTask<DuelMain>(); });
  line.Start();
  while (!seat.ended()) line.Step(), seat.Look();
  if (Playing().game) Playing().game->SetPhase(Game::PHASE_WAIT);
  line.Finish(seat.leaves() && !plan.IsWhole());
}

}  // namespace

Trouble Duel::DrawTrouble(int32_t number) {
  // With n kinds of trouble the draw runs from 0 to 3n - 1, and the 2n values from n upwards
  // become None.
  const int32_t drawn = Luck(number * 13 + 5).Below(3 * static_cast<size_t>(Trouble::Num));
  return drawn < static_cast<int32_t>(Trouble::Num) ? static_cast<Trouble>(drawn) : Trouble::None;
}

Duel::Duel(int32_t number, Trouble trouble) : Pair(Plan(number, trouble), PlayDuel) {}
