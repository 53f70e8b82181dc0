#include <benchmark/benchmark.h>

#include "engine/Json.h"
#include "engine/Template.h"
#include "engine/World.h"

namespace {

using namespace engine;

/// A screen of 40 parts: ten rows with a ground, a picture and a text.
std::shared_ptr<Template> MakeScreen() {
  std::string rows;
  for (int i = 0; i < 13; ++i) {
    rows += (i > 0 ? ", " : "") + std::string("\"row_") + std::to_string(i) + R"(": {
      "size": [500, 60], "at": [0, 10], "engine.Image": {"image": "panel", "type": "sliced", "color": "mist"},
      "parts": {
        "icon": {"size": [50, 50], "at": [-200, 0], "engine.Image": {"image": "ball"}},
        "text": {"engine.Text": {"text": "One more row of this list", "fontSize": "body"}}
      }
    })";
  }
  const auto json = Json::Parse(R"({"size": [640, 1136], "engine.Canvas": {}, "parts": {)" + rows + "}}");
  return Template::Read(*json, "bench", "screen");
}

void MakeLayout(benchmark::State& state) {
  World world;
  const auto screen = MakeScreen();
  int64_t objects = 0;
  for (auto _ : state) {
    SceneObject* copy = screen->Instantiate();
    objects += copy->GetComponentsInChildren<Component>().size();
    state.PauseTiming();
    world.scene().DestroyNow(copy);
    world.Step(0, 1);
    state.ResumeTiming();
  }
  state.counters["components"] = double(objects) / double(state.iterations());
}
BENCHMARK(MakeLayout)->Unit(benchmark::kMicrosecond);

void ReadLayout(benchmark::State& state) {
  World world;
  for (auto _ : state) benchmark::DoNotOptimize(MakeScreen());
}
BENCHMARK(ReadLayout)->Unit(benchmark::kMicrosecond);

}  // namespace
