/*
 * Steps a world under the timer, then times the drawing of its scene by itself. The five steps in
 * front keep the cost of the first frames out of the count.
 */
#include "Frames.h"

#include "Allocations.h"
#include "engine/Drawing.h"
#include "engine/SceneDrawing.h"

void RunFrames(benchmark::State& state, engine::World& world) {
  world.Step(5, 5);
  const int64_t before = Allocations();
  for (auto _ : state) world.Step(1, 1);
  const auto average = [&](double sum) { return benchmark::Counter(sum, benchmark::Counter::kAvgIterations); };
  state.counters["allocations"] = average(double(Allocations() - before));
  state.counters["drawCalls"] = engine::Drawing::Current().counts().drawCalls;

  // Drawn after the timed loop, so these pictures do not count towards the frame time.
  constexpr int PICTURES = 200;
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < PICTURES; ++i) engine::DrawScene(world.scene());
  const std::chrono::duration<double, std::micro> spent = std::chrono::steady_clock::now() - start;
  state.counters["drawing_us"] = spent.count() / PICTURES;
}
