#pragma once

#include "engine/Clock.h"
#include "engine/Ref.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

namespace engine {

class Executor;
class Scene;
class TouchInput;

/// Everything that runs: the scene, the clock, the touches, and the state behind every `GetInstance()`. One world lives
/// at a time; a test builds one and drops it, and nothing of it stays.
class World {
 public:
  /// Runs on a virtual clock unless it is given one, as tests and headless runs want it.
  explicit World(std::unique_ptr<ClockSource> clock = nullptr);
  ~World();
  World(const World&) = delete;

  static World& Current() { return *f_current; }
  static bool exists() { return f_current != nullptr; }

  Scene& scene() { return *f_scene; }
  Clock& clock() { return f_clock; }
  /// Null on a device clock.
  VirtualClock* virtualClock() { return dynamic_cast<VirtualClock*>(&f_clock.source()); }
  TouchInput& touches() { return *f_touches; }
  /// Threads beside a device clock; on a virtual clock jobs run in ticks and frames, so that a run repeats exactly.
  /// From any thread.
  Executor& executor() { return *f_executor; }

  /// The one `T` of this world, made when first asked for. What would be a static of a class lives here.
  template <class T>
  T& State() {
    static const int index = f_numStates++;
    if (index >= static_cast<int>(f_states.size())) f_states.resize(index + 1);
    if (f_states[index].value == nullptr) {
      T* made = new T();  // may ask for another state, and so move the slots
      f_states[index] = {made, [](void* value) { delete static_cast<T*>(value); }};
      f_stateOrder.push_back(index);
    }
    return *static_cast<T*>(f_states[index].value);
  }

  /// One rendered frame after `seconds` of real time: as many ticks as are due, then the frame.
  void RunFrame(float seconds);
  /// For tests: just so many ticks, then so many frames of 1/30 s. The virtual clock moves with them.
  void Step(int ticks, int frames);

  void SetPaused(bool paused);
  bool paused() const { return f_paused; }
  /// Asks the program to end after this frame.
  void Quit() { f_quit = true; }
  bool quitting() const { return f_quit; }

  /// The game starts only then. A platform that shows a picture of its own first says so here.
  bool splashFinished = true;

  /// Where caught errors of hooks and broken content files are told; the error stream by default.
  std::function<void(std::string_view)> reportError;
  void ReportHookError(std::string_view className, std::string_view what);
  /// What `reportError` is in every new world.
  static std::function<void(std::string_view)> defaultReport;

 private:
  struct StateSlot {
    void* value = nullptr;
    void (*destroy)(void*) = nullptr;
  };

  void Tick();
  void Frame(float seconds);
  /// What other threads and the network have for the main thread.
  void Receive(float seconds);

  static World* f_current;
  static int f_numStates;

  Clock f_clock;
  std::unique_ptr<Executor> f_executor;
  std::unique_ptr<TouchInput> f_touches;
  std::unique_ptr<Scene> f_scene;
  std::vector<StateSlot> f_states;
  std::vector<int> f_stateOrder;
  bool f_paused = false;
  bool f_quit = false;
};

}  // namespace engine
