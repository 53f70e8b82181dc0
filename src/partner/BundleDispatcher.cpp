/*
 * Queues calls to plug-in entry functions and runs them later. dispatch() unpacks records into
 * tasks; pull_results() runs those, then the per-frame events, and last passes what Report() has
 * gathered to the reporter. All of it shares the State of the current world, so started() has to
 * follow initialized(), which wipes the reporter too. Without a reporter dispatch() refuses and
 * pull_results() does nothing.
 */
#include "partner/BundleDispatcher.h"

#include "engine/Executor.h"
#include "engine/World.h"
#include "partner/Bytes.h"

namespace BundleDispatcher {

namespace {

struct Block {
  PluginMain pluginMain;
  std::vector<uint8_t> data;
};
struct State {
  Reporter reporter = nullptr;
  bool suspended = false;
  std::vector<Block> tasks, results;
  std::vector<PluginMain> events;
};
State& Current() { return engine::World::Current().State<State>(); }

constexpr int32_t HEADER_SIZE = 16;

}  // namespace

void initialized() { Current() = State(); }

int32_t started(Reporter reporter) {
  Current().reporter = reporter;
  return 0;
}

int32_t terminated() {
  Current() = State();
  return 0;
}

int32_t dispatch(const uint8_t* jobData, int32_t jobDataSize) {
  if (!Current().reporter || jobDataSize < HEADER_SIZE) return -1;
  KvSystem::Native::BytesReader reader({jobData, static_cast<size_t>(jobDataSize)});
  const int32_t count = reader.ReadInt32();
  reader.ReadBytes(HEADER_SIZE - 4);
  // Gathered apart, so that a damaged record far down the buffer leaves the shared queue as it
  // was.
  std::vector<Block> tasks;
  // A record's size includes its own head of 16 bytes: 48 bytes left may be a record of 32, with
  // 16 bytes of data, and a bare one of 16.
  for (int32_t left = jobDataSize - HEADER_SIZE; left > 0;) {
    const int32_t size = left < HEADER_SIZE ? 0 : reader.ReadInt32();
    if (size < HEADER_SIZE || size > left || size % HEADER_SIZE != 0) return -1;
    reader.ReadInt32();
    const auto pluginMain = reinterpret_cast<PluginMain>(reader.ReadInt64());
    tasks.push_back({pluginMain, reader.ReadBytes(size - HEADER_SIZE)});
    left -= size;
  }
  if (static_cast<int32_t>(tasks.size()) != count) return -1;
  std::ranges::move(tasks, std::back_inserter(Current().tasks));
  return 0;
}

void pull_results() {
  auto& state = Current();
  if (!state.reporter) return;
  // Emptied before the first call, so a task that dispatches more adds to the next pull and not to
  // the list being walked.
  for (const auto& task : std::exchange(state.tasks, {})) {
    task.pluginMain(task.data.data(), static_cast<int32_t>(task.data.size()));
  }
  for (const auto event : state.events) event(nullptr, 0);
  for (const auto& result : std::exchange(state.results, {})) {
    state.reporter(result.pluginMain, result.data.data(), static_cast<int32_t>(result.data.size()));
  }
}

void change_application_running(int32_t suspended) { Current().suspended = suspended != 0; }

bool IsSuspended() { return Current().suspended; }

void CallEachFrame(PluginMain pluginEvent) {
  auto& events = Current().events;
  if (std::ranges::find(events, pluginEvent) == events.end()) events.push_back(pluginEvent);
}

void Report(PluginMain pluginMain, std::span<const uint8_t> result) {
  // Copies the bytes at once, since the caller's span may be gone by the time the executor runs
  // this.
  const auto add = [block = Block{pluginMain, {result.begin(), result.end()}}] { Current().results.push_back(block); };
  if (engine::OnMainThread()) add();
  else engine::World::Current().executor().Post(add);
}

}  // namespace BundleDispatcher
