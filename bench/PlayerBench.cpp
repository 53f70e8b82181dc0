// What a player with many characters waits for: the start of the game, each save, and lists in another order.
#include "Allocations.h"
#include "GrownContent.h"
#include "TemporaryFolder.h"
#include "backend/data/TransactionSetting.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/sdk/Services.h"
#include "backend/sdk/TalliskManager.h"
#include "backend/service/LocalService.h"
#include "engine/World.h"
#include "framework/BannedWord.h"
#include "framework/StartingObject.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "masterdata/SpecialMoves.h"
#include "match/play/PositionInfoData.h"
#include "player/CharacterEntity.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"
#include "repository/PlayerData.h"
#include "rules/GameInfo.h"
#include "scenes/MasterData.h"
#include "screens/team/CharacterList.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

using namespace Orvane;

namespace {

/// The game without its screens. What is counted is the main thread's own time: it sleeps while others work.
class Run {
 public:
  // Builds the surroundings in order of need: the configuration and the main task first, then what
  // hangs on the work area, then the backend's file, and only then the network task that talks to
  // it. Runs on the same file see what earlier ones have saved.
  explicit Run(const std::string& backend) {
    engine::SceneObject* start = f_world.scene().Create("K4");
    start->AddComponent<SystemConfig>();
    start->AddComponent<StartingObject>();
    f_main = TaskManager::GetInstance()->Add(MakeTask<Task>());
    Work().main = f_main;
    Work().bannedWord = std::make_shared<BannedWord>();
    Work().recordManager = std::make_shared<RecordManager>();
    KvSystem::LocalService::SetFile(backend);
    KvSystem::TransactionSetting::Instance().useTallisk = true;
    KvSystem::TalliskManager::CreateInstance();
    Work().network = f_main->AddTask(MakeTask<NetworkManager>());
    KvSystem::TalliskUserToken::CreatePlayer().Send();
    // The lambda counts its own calls and is true four times, which gives the new player's request
    // four steps.
    StepWhile([tick = 0]() mutable { return ++tick < 5; });
  }
  ~Run() { KvSystem::LocalService::SetFile(""); }

  /// All tables, and all that the player has.
  void Load() {
    // The tables must be complete before the player's data is asked for, hence the stepping in
    // between. Both groups are synchronized only after the request has succeeded.
    LoadMasterData(*f_main);
    StepWhile([] { return Data::IsLoading(); });
    Ask<Network::Connector::PlayerDataSync>();
    Work().network->playerData().SyncData(SyncDataType::Important);
    Work().network->playerData().SyncData(SyncDataType::Common);
  }
  void Save() { Ask<Network::Connector::PlayerDataUpdate>(); }

 private:
  template <class F>
  void StepWhile(F waits) {
    // The condition is asked before each step, so nothing runs if there is nothing to wait for.
    // The short sleep leaves the processor to other threads.
    while (waits()) {
      f_world.Step(1, 1);
      std::this_thread::sleep_for(std::chrono::milliseconds(4));
    }
  }
  template <class Request>
  void Ask() {
    // Waits until the request is no longer connecting. A refusal throws, so that a benchmark does
    // not go on to time work that was never done.
    const auto request = Work().network->RequestToServer(Network::MakeRequest<Request>(), Network::IconType::None, true);
    StepWhile([&] { return request->IsConnecting(); });
    if (!request->IsSuccess()) throw std::runtime_error("the backend refuses");
  }

  engine::World f_world{engine::MakeDeviceClock()};
  // A plain pointer: the task was handed to the TaskManager, and Run does not delete it.
  Task* f_main;
};

/// Somebody who has that many characters, and the tables that it takes.
class Collector {
 public:
  // One copy of the tables for each fifty characters: 500 takes ten copies, 1000 takes twenty, and
  // 0 leaves the tables as they are. The Run in here ends with the constructor, so the benchmark
  // opens its own on the saved file.
  explicit Collector(int64_t characters) : f_content(static_cast<int>(characters / 50)) {
    Run run(backend);
    run.Load();
    ServerSaveData& player = *Work().serverSaveData;
    for (const CharacterInfo* info : *Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None)) {
      // Stops at the number wanted, or earlier if the tables have no more to give.
      if (std::ssize(player.characterDictionary) == characters) break;
      player.AddCharacter(std::make_shared<CharacterEntity>(info->ID, CharacterGrowth(), CharacterEntity::PlayerDataType::Mine));
    }
    run.Save();
  }

 private:
  // The order of members matters: the folder comes first because the path of the backend is made
  // from it. The content stays in place as long as the Collector, which therefore has to outlive
  // each Run that loads from it.
  const TemporaryFolder f_folder;
  const GrownContent f_content;

 public:
  const std::string backend = f_folder.path + "backend.db";
};

void LoadPlayer(benchmark::State& state) {
  const Collector collector(state.range(0));
  for (auto _ : state) {
    state.PauseTiming();
    // Making and ending a Run is not timed, only its Load. A new one each round starts without the
    // data of the last.
    auto run = std::make_unique<Run>(collector.backend);
    state.ResumeTiming();
    run->Load();
    state.PauseTiming();
    state.counters["characters"] = static_cast<double>(Work().serverSaveData->characterDictionary.size());
    run.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(LoadPlayer)->Arg(500)->Unit(benchmark::kMillisecond)->Iterations(10);

/// One character has learned something.
void SaveOneChange(benchmark::State& state) {
  const Collector collector(state.range(0));
  Run run(collector.backend);
  run.Load();
  CharacterEntity& character = *Work().serverSaveData->characterDictionary.begin()->second;
  for (auto _ : state) {
    // Switches between 2 and 3, so each save has a change to send. A character that starts at
    // level 1 goes to 2, 3, 2 and so on, and stands at 3 after 100 rounds.
    character.SetLevel(character.level() == 2 ? 3 : 2);
    run.Save();
  }
  state.counters["checksum"] = character.level();
}
BENCHMARK(SaveOneChange)->Arg(500)->Unit(benchmark::kMillisecond)->Iterations(100);

/// Sorts by each of the orders in turn.
void SortCharacters(benchmark::State& state) {
  const Collector collector(state.range(0));
  Run run(collector.backend);
  run.Load();
  const CharacterSortInfoList characters = GetOwnedCharacters();
  // A copy, so that the player's own setting stays as it was.
  CharacterSort sort = Work().localSaveData->sort;
  size_t sum = 0;
  for (auto _ : state) {
    // One order per round, wrapping at Num, so the time reported is a mean over the orders.
    sort.sortType = (sort.sortType + 1) % +CharacterSortType::Num;
    sum += GetListSort(sort, Work().localSaveData->specialMoveSort, characters, false).size();
  }
  state.counters["characters"] = static_cast<double>(sum) / static_cast<double>(state.iterations());
}
BENCHMARK(SortCharacters)->Arg(1000)->Unit(benchmark::kMillisecond);

/// What a match tells the book of records in a lively turn.
void RecordTurn(benchmark::State& state) {
  const Collector collector(0);
  Run run(collector.backend);
  run.Load();
  const GameInfo game(290000101, Define::DifficultyLevel::Lv1);
  // Needs at least one special move in the tables.
  const SpecialMoveInfo& move = *Data::GetSpecialMoveInfoList().front();
  RecordManager& records = *Work().recordManager;
  // One round is all five messages together.
  const auto tell = [&] {
    records.RecordPassSucceeded(game);
    records.RecordTacticsUsed(game);
    records.RecordRecoveryItemGotInGame(game, Define::GimmickSkill::RecoveryGP);
    records.RecordSpecialMoveUsed(game, move, SpecialMoveUseTiming::PassCombo);
    records.RecordScoreUpdated(game, -1, GameShootType::SpecialMove, false);
  };
  // Told once before counting, so that entries made on first use do not show up as allocations of
  // every turn.
  tell();
  const int64_t before = Allocations();
  for (auto _ : state) tell();
  state.counters["allocations"] = static_cast<double>(Allocations() - before) / static_cast<double>(state.iterations());
}
BENCHMARK(RecordTurn);

}  // namespace
