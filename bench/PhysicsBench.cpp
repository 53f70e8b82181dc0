#include <benchmark/benchmark.h>

#include "match/Pitches.h"
#include "match/core/ShotPaths.h"

#include <algorithm>
#include <ctime>
#include <vector>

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

/// The time of this thread alone: others may want the processor as well.
double Microseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e6 + static_cast<double>(time.tv_nsec) / 1e3;
}

/// Guide lines in all directions, of five lengths, as a shot and as a dribble: the slowest one in a hundred must still fit
/// into a frame beside everything else.
void GuideLine(benchmark::State& state) {
  FullPitch pitch;
  pitch.state->physics[pitch.ball].position = {-12, 1.6f, -4};
  pitch.state->character(2).param.SetDribbleSpeedRatePercentage(100);
  const auto ahead = std::make_unique<MatchState>();
  const auto path = std::make_unique<ShotPath>();
  std::vector<double> microseconds;
  float checksum = 0;
  for (auto _ : state) {
    microseconds.clear();
    checksum = 0;
    for (int32_t angle = 0; angle < 360; ++angle) {
      for (const float size : {8.0f, 16.0f, 24.0f, 32.0f, 40.0f}) {
        for (const bool dribbled : {false, true}) {
          const float a = static_cast<float>(angle) * 0.0174533f;
          const double start = Microseconds();
          *ahead = *pitch.state;
          ShotPaths::Predict(*ahead, {2, {size * std::sin(a), 0, size * std::cos(a)}, 0, dribbled}, *path);
          microseconds.push_back(Microseconds() - start);
          const ShotPath::Line& line = path->ballMoved ? path->ball : path->character;
          checksum += line.points[static_cast<size_t>(line.count - 1)].x + static_cast<float>(path->character.count);
        }
      }
    }
  }
  std::ranges::sort(microseconds);
  state.counters["checksum"] = checksum;
  state.counters["p50us"] = microseconds[microseconds.size() / 2];
  state.counters["p99us"] = microseconds[microseconds.size() * 99 / 100];
}
BENCHMARK(GuideLine)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Orvane
