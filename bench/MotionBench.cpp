#include "Frames.h"
#include "engine/Animator.h"
#include "engine/World.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

/// 10,000 objects in groups of ten, of which every tenth is moved by the animator at the group's head.
struct Crowd {
  explicit Crowd(int animated) {
    auto controller = std::make_shared<AnimationController>();
    AnimationState& walk = controller->states.emplace_back();
    walk = {"walk", 1, true};
    for (auto target : {AnimationTrack::Target::Position, AnimationTrack::Target::EulerAngles}) {
      AnimationTrack& track = walk.tracks.emplace_back();
      track.path = "body";
      track.target = target;
      track.curves = {Curve::Linear(0, 0, 1, 5), Curve::Linear(0, 1, 1, 3), Curve::Linear(0, 0, 1, 90)};
    }
    walk.events = {{0.5f, "Step"}};
    controller->defaultState = 0;
    for (int group = 0; group < 1000; ++group) {
      SceneObject* head = world.scene().Create("head");
      SceneObject* last = head;
      for (const char* part : {"body", "neck", "skull", "a", "b", "c", "d", "e", "f"}) last = world.scene().Create(part, last);
      last->SetLocalPosition({0, 1, 0});
      tips.push_back(last);
      if (group < animated) head->AddComponent<Animator>()->SetController(controller);
    }
  }

  World world;
  std::vector<SceneObject*> tips;
};

void Frame(benchmark::State& state) {
  Crowd crowd(static_cast<int>(state.range(0)));
  RunFrames(state, crowd.world);
  // A fixed number of frames, so that the sum can be compared between machines and versions.
  Crowd same(static_cast<int>(state.range(0)));
  same.world.Step(0, 10);
  float sum = 0;
  for (SceneObject* tip : same.tips) sum += tip->position().x + tip->position().y;
  state.counters["checksum"] = sum;
}
BENCHMARK(Frame)->Arg(0)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
