#include <benchmark/benchmark.h>

#include <random>

#include "assets/ResourceLoader.h"
#include "engine/ContentFolder.h"
#include "engine/Numbers.h"
#include "engine/World.h"
#include "framework/TaskManager.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/SheetWriter.h"

using namespace Orvane;

namespace {
constexpr int32_t STEP = 30'000;  // wider than the numbers of the characters that the game comes with

/// Characters, their definitions and their puppets get other numbers; what they refer to stays.
std::string Renumber(std::string_view rows, int32_t added) {
  std::string text(rows);
  for (size_t begin = 0; begin < text.size();) {
    size_t end = begin;
    while (end < text.size() && text[end] >= '0' && text[end] <= '9') ++end;
    if (end - begin == 9)
      if (const auto kind = text.substr(begin, 2); kind == "10" || kind == "14" || kind == "49")
        text.replace(begin, 9, engine::ToText(*engine::ParseNumber<int32_t>(text.substr(begin, 9)) + added));
    begin = end + 1;
  }
  return text;
}

/// The game's own tables, with `copies` more of every character before the real ones.
class GrownContent {
 public:
  explicit GrownContent(int copies) {
    if (copies == 0) return;
    for (std::string_view side : {"drovan", "varo"})
      for (std::string_view part : {"", "base_", "book_", "feature_", "figure_", "kizuna_", "skill_"})
        Grow(engine::FormatText("Excels/character_{0}{1}_1_info", part, side), copies);
    Grow("Excels/story_character_info", copies);
    f_layer = engine::AddContentLayer([this](std::string_view name, std::string* content) {
      const auto file = f_files.find(name);
      if (file != f_files.end() && content != nullptr) *content = file->second;
      return file != f_files.end();
    });
  }
  ~GrownContent() {
    if (!f_files.empty()) engine::RemoveContentLayer(f_layer);
  }
  GrownContent(const GrownContent&) = delete;

 private:
  void Grow(const std::string& name, int copies) {
    const std::string csv = engine::ReadContentFile(name + ".csv").value();
    const size_t head = csv.find('\n') + 1;
    std::string grown = csv.substr(0, head);
    for (int copy = copies; copy >= 0; --copy) grown += Renumber(std::string_view(csv).substr(head), copy * STEP);
    const SheetEx::Bytes bytes = CompileTable(grown, name);
    f_files[name + ".bytes"].assign(bytes.begin(), bytes.end());
  }

  std::map<std::string, std::string, std::less<>> f_files;
  int f_layer = 0;
};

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

  engine::World world;
  engine::Ref<Task> owner;
};

/// From the first request to the last link: files, cells, records. Either all on one thread or beside the game.
void LoadTables(benchmark::State& state) {
  const GrownContent content(static_cast<int>(state.range(0)));
  for (auto _ : state) {
    state.PauseTiming();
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
BENCHMARK(LoadTables)->ArgNames({"copies", "threads"})->ArgsProduct({{0, 80}, {0, 1}})->Unit(benchmark::kMillisecond)
    ->UseRealTime();

void FindCharacter(benchmark::State& state) {
  const GrownContent content(80);
  Store store(nullptr);
  store.Load();
  std::vector<int32_t> IDs;
  for (const auto* character : Data::GetCharacterSkillInfoList()) IDs.push_back(character->characterID);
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
