/*
 * Measures three stages of a layout's life: reading it from JSON, making objects from it, and
 * running frames with many of them in the scene. All three use the same screen from MakeScreen, so
 * their times can be set side by side. LayoutFrame leaves the timing to RunFrames and sums up the
 * positions afterwards as a checksum.
 */
#include <benchmark/benchmark.h>

#include "Frames.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Events.h"
#include "engine/Json.h"
#include "engine/Template.h"
#include "engine/World.h"

namespace {

using namespace engine;

/// A screen of 40 parts: 13 rows with a ground, a picture and a text.
std::shared_ptr<Template> MakeScreen() {
  std::string rows;
  for (int i = 0; i < 13; ++i) {
    // Rows go down in steps of 80, from 500 for the first to -460 for the last. Each makes three
    // parts, so 13 of them and the screen itself make 40.
    rows += (i > 0 ? ", " : "") + std::string("\"row_") + std::to_string(i) + "\": {\"at\": [0, " + std::to_string(500 - 80 * i) +
            R"(],
      "size": [500, 60], "engine.Image": {"image": "panel", "type": "sliced", "color": "mist"}, "engine.Toggle": {},
      "parts": {
        "icon": {"size": [50, 50], "at": [-200, 0], "engine.Image": {"image": "ball"}},
        "text": {"engine.Text": {"text": "One more row of this list", "fontSize": "body"}}
      }
    })";
  }
  const auto json = Json::Parse(R"({"size": [640, 1136], "engine.Canvas": {"overrideSorting": true},
                                    "engine.GraphicRaycaster": {}, "parts": {)" + rows + "}}");
  return Template::Read(*json, "bench", "screen");
}

// Adds up x and y of an object and everything below it, so that a part that lands elsewhere shows
// in the checksum.
float Sum(const SceneObject& object) {
  float sum = object.position().x + object.position().y;
  for (const SceneObject* child : object.children()) sum += Sum(*child);
  return sum;
}

void MakeLayout(benchmark::State& state) {
  World world;
  const auto screen = MakeScreen();
  int64_t objects = 0;
  for (auto _ : state) {
    SceneObject* copy = screen->Instantiate();
    objects += copy->GetComponentsInChildren<Component>().size();
    state.PauseTiming();
    // Cleared away with the timer off, so that copies do not pile up from round to round.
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

/// As in a match: 160 layouts are loaded, 20 of them visible, and a finger rests on one. The picture is made up to the last
/// step before the device.
void LayoutFrame(benchmark::State& state) {
  World world;
  Scene& scene = world.scene();
  scene.Create("events")->AddComponent<EventSystem>();
  auto* camera = scene.Create("camera")->AddComponent<Camera>();
  camera->orthographic = true;
  // Half of the 1136 that a screen is high.
  camera->orthographicSize = 568;
  camera->sceneObject()->SetPosition({0, 0, -100});
  const auto screen = MakeScreen();
  for (int i = 0; i < 160; ++i) {
    SceneObject* layout = screen->Instantiate();
    auto* canvas = layout->GetComponent<Canvas>();
    // A different order for each, which the layout's overrideSorting goes with.
    canvas->sortingOrder = i;
    canvas->worldCamera = camera;
    // Every eighth stays active: 20 of 160.
    layout->SetActive(i % 8 == 0);
  }
  // The middle of a 640 by 1136 screen. No end of the touch is posted, so the finger stays down.
  world.touches().Post({0, TouchPhase::Began, {320, 568}});
  RunFrames(state, world);
  float sum = 0;
  for (const SceneObject* root : scene.roots()) sum += Sum(*root);
  state.counters["checksum"] = sum;
}
BENCHMARK(LayoutFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
