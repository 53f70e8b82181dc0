/*
 * Measures how long the master tables take to load and how long it takes to look up one character.
 * Each benchmark sets up GrownContent before the Store, so that the tables it adds are still there
 * while the Store reads them. Store::Load asks for both groups and then runs frames until Data
 * reports that nothing is loading.
 */
#include "GrownContent.h"

#include <benchmark/benchmark.h>

#include <random>

#include "assets/ResourceLoader.h"
#include "engine/World.h"
#include "framework/TaskManager.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"

using namespace Orvane;

namespace {
struct Store {
  explicit Store(std::unique_ptr<engine::ClockSource> clock) : world(std::move(clock)) {
    Data::CreateInstance();
    Data::SetOwner(owner = TaskManager::GetInstance()->Add(MakeTask<Task>()));
    ResourceLoader::GetInstance()->SetNumParallelLoadingFiles(200);
  }
  void Load() {
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    while (Data::IsLoading()) world.RunFrame(1.0f / 30);
  }

  // Declared before the owner, so it is made first and goes last.
  engine::World world;
  engine::Ref<Task> owner;
};

/// From the first request to the last link: files, cells, records. Either all on one thread or beside the game.
void LoadTables(benchmark::State& state) {
  const GrownContent content(static_cast<int>(state.range(0)));
  for (auto _ : state) {
    state.PauseTiming();
    // The second argument picks the clock: 1 gives the world a device clock, 0 gives it none.
    auto store = std::make_unique<Store>(state.range(1) != 0 ? engine::MakeDeviceClock() : nullptr);
    state.ResumeTiming();
    store->Load();
    state.PauseTiming();
    state.counters["characters"] = static_cast<double>(
        Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None)->size());
    store.reset();
    state.ResumeTiming();
  }
}
// Real time, because work on other threads would be missing from this thread's own.
BENCHMARK(LoadTables)->ArgNames({"copies", "threads"})->ArgsProduct({{0, 80}, {0, 1}})->Unit(benchmark::kMillisecond)
    ->UseRealTime();

void FindCharacter(benchmark::State& state) {
  const GrownContent content(80);
  Store store(nullptr);
  store.Load();
  std::vector<int32_t> IDs;
  for (const auto* character : Data::GetCharacterSkillInfoList()) IDs.push_back(character->characterID);
  // Shuffled, so that neighbours in the list are not asked for in turn; the fixed seed repeats the
  // order.
  std::ranges::shuffle(IDs, std::mt19937(1));
  int64_t sum = 0;
  for (int32_t ID : IDs) sum += Data::GetCharacterInfo(ID)->uniformNumber;
  state.counters["checksum"] = static_cast<double>(sum);
  size_t next = 0;
  for (auto _ : state) {
    benchmark::DoNotOptimize(Data::GetCharacterInfo(IDs[next]));
    if (++next == IDs.size()) next = 0;
  }
}
BENCHMARK(FindCharacter);
}  // namespace
