#include <benchmark/benchmark.h>

#include "match/Pitches.h"

namespace Orvane {
namespace {

/// 23 fixed bodies, ten characters, and the ball.
struct FullPitch : TestPitch {
  FullPitch() {
    AddWalls();
    while (state->physics.count < 23) AddWall({0, 0, 60 + static_cast<float>(state->physics.count)}, {4, 10, 1});
    for (int i = 0; i < 5; ++i) {
      AddCharacter(GameTeam::Left, {-16.0f + 8 * static_cast<float>(i), 0, -12});
      AddCharacter(GameTeam::Right, {-16.0f + 8 * static_cast<float>(i), 0, 12});
    }
    ball = AddBall({0, 1.6f, 0});
  }
  BodyNo ball;
};

/// Shots in all directions, each for 60 ticks; time for one sub-step.
void LookAheadSubStep(benchmark::State& state) {
  const FullPitch pitch;
  const auto ahead = std::make_unique<MatchState>();
  const int32_t subSteps = 180;
  float checksum = 0;
  int32_t angle = 0;
  for (auto _ : state) {
    *ahead = *pitch.state;
    const BodyNo shooter = ahead->object(2).body;
    Physics::PrepareLookAhead(*ahead, shooter, pitch.ball);
    const float a = static_cast<float>(angle++ % 24) * 0.2618f;
    Physics::AddForce(*ahead, shooter, {25 * std::sin(a), 0, 25 * std::cos(a)}, 1);
    for (int32_t i = 0; i < subSteps / 3; ++i) Physics::StepTick(*ahead);
    if (angle <= 24) checksum += ahead->physics[shooter].position.x + ahead->physics[pitch.ball].position.z;
  }
  state.counters["checksum"] = checksum;
  state.counters["subStep"] = benchmark::Counter(static_cast<double>(subSteps), benchmark::Counter::kIsIterationInvariantRate |
                                                                                     benchmark::Counter::kInvert);
}
BENCHMARK(LookAheadSubStep);

}  // namespace
}  // namespace Orvane
