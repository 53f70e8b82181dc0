#include "Allocations.h"
#include "engine/World.h"
#include "framework/TaskManager.h"

#include <benchmark/benchmark.h>

using namespace Orvane;

namespace {

/// What tasks that have nothing to do cost in every tick, on top of a tick without any.
void IdleTasks(benchmark::State& state) {
  engine::World world;
  TaskManager* manager = TaskManager::GetInstance();
  engine::Own<Task> last;
  for (int64_t i = 0; i < state.range(0); ++i) last = engine::Own<Task>(manager->Add(MakeTask<Task>()));
  world.Step(5, 0);
  const int32_t alive = last ? last->GetAliveTime() : 0;
  const int64_t before = Allocations();
  for (auto _ : state) world.Step(1, 0);
  state.counters["allocations"] = double(Allocations() - before);
  // Each tick has reached the last of them.
  state.counters["checksum"] = last ? double(last->GetAliveTime() - alive) / double(state.iterations()) : 0;
}
BENCHMARK(IdleTasks)->Arg(0)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
