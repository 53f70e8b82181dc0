#include "engine/World.h"

#include "engine/Classes.h"
#include "engine/Executor.h"
#include "engine/Motion.h"
#include "engine/Scene.h"
#include "engine/SceneDrawing.h"
#include "engine/Touch.h"
#include "engine/WebRequest.h"

#include <iostream>

namespace engine {

World* World::f_current = nullptr;
std::function<void(std::string_view)> World::defaultReport = [](std::string_view text) { std::cerr << text << std::endl; };
int World::f_numStates = 0;

namespace {
/// Room for every state from the start: other threads may look one up while the main thread makes another.
constexpr size_t MOST_STATES = 1024;
/// Slow devices may show 15 pictures a second at triple speed and still play on in time; nothing older is caught up, neither by
/// ticks nor by what moves with the frames.
constexpr double MOST_TICKS_A_FRAME = 6;
}  // namespace

World::World(std::unique_ptr<ClockSource> clock)
    : reportError(defaultReport),
      f_clock(clock != nullptr ? std::move(clock) : std::make_unique<VirtualClock>()),
      f_executor(std::make_unique<Executor>(virtualClock() ? Executor::Mode::Deterministic : Executor::Mode::Threaded)),
      f_touches(std::make_unique<TouchInput>()),
      f_scene(std::make_unique<Scene>()) {
  f_states.resize(MOST_STATES);
  f_current = this;
  classes::Add(EngineClasses());
}

World::~World() {
  f_scene->TellQuit();
  f_executor->Finish();
  // Hooks of the end still find the scene, as a button does that lets go of its finger.
  delete f_scene.get();
  static_cast<void>(f_scene.release());
  // The youngest state may lean on the older ones.
  while (!f_stateOrder.empty()) {
    StateSlot& slot = f_states[f_stateOrder.back()];
    f_stateOrder.pop_back();
    slot.destroy(std::exchange(slot.value, nullptr));
  }
  f_current = nullptr;
}

void World::ReportHookError(std::string_view className, std::string_view what) {
  reportError("A hook of " + std::string(className) + " failed: " + std::string(what));
}

void World::Tick() {
  f_clock.f_inTick = true;
  f_executor->RunJobs();
  f_scene->RunTick();
  f_clock.f_inTick = false;
  ++f_clock.f_ticks;
}

void World::Frame(float seconds) {
  f_clock.f_unscaledDelta = seconds;
  f_clock.f_frameDelta = std::min(seconds * f_clock.timeScale, static_cast<float>(MOST_TICKS_A_FRAME) * Clock::TICK_SECONDS);
  f_clock.f_time += f_clock.f_frameDelta;
  f_scene->RunFrame();
  Receive(seconds);
  f_scene->RunRoutines(f_clock.f_frameDelta);
  AnimateScene(*f_scene, f_clock.f_frameDelta);
  f_scene->RunLate();
  // What has ended is not seen once more, beside whatever took its place.
  f_scene->RunDestructions();
  DrawScene(*f_scene);
  EvaluateTimelines(*f_scene);
  f_scene->RunDestructions();
  ++f_clock.f_frames;
}

void World::Receive(float seconds) {
  f_executor->RunJobs();
  WebRequest::Advance(virtualClock() ? seconds : 0);
  try {
    f_executor->RunPosts();
  } catch (const std::exception& error) {
    reportError(std::string("Work for the main thread failed: ") + error.what());
  }
}

void World::RunFrame(float seconds) {
  f_touches->BeginFrame(f_clock.realtimeSinceStartup());
  f_scene->RunStarts();
  // The debt is kept in ticks: a changed time scale counts from now on.
  f_clock.f_tickDebt = std::min(f_clock.f_tickDebt + double{seconds} * f_clock.timeScale * 30, MOST_TICKS_A_FRAME);
  while (f_clock.f_tickDebt >= 1 - 1e-6 && f_clock.timeScale > 0) {
    f_clock.f_tickDebt -= 1;
    Tick();
  }
  Frame(seconds);
}

void World::Step(int ticks, int frames) {
  auto* clock = virtualClock();
  const int64_t ticksBefore = f_clock.f_ticks;
  f_scene->RunStarts();
  for (int i = 0; i < ticks && f_clock.timeScale > 0; i++) {
    if (clock != nullptr) clock->Advance(static_cast<int64_t>(33'333 / f_clock.timeScale));
    Tick();
  }
  // Real time goes on while the game's stands still.
  const bool ticked = f_clock.f_ticks != ticksBefore;
  for (int i = 0; i < frames; i++) {
    if (clock != nullptr && !ticked) clock->Advance(33'333);
    f_touches->BeginFrame(f_clock.realtimeSinceStartup());
    if (i > 0) f_scene->RunStarts();
    Frame(Clock::TICK_SECONDS);
  }
}

void World::SetPaused(bool paused) {
  if (f_paused == paused) return;
  f_paused = paused;
  if (!paused) f_touches->CancelAll();
  f_scene->TellPause(paused);
}

}  // namespace engine
