#pragma once

#include "engine/Ref.h"
#include "framework/Services.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {
class SceneObject;
}

namespace Orvane {

/// The unit of game logic: awake, start, update, exit, destroy. `TaskManager` calls it; its own phase and tick counters
/// order its work. When it exits it takes along its children and everything that was made for it.
/// The task table holds a task by `engine::Own`, whoever reads its exit code does the same, all others by `engine::Ref`.
class Task : public engine::RefTarget, public Services {
 public:
  /// The mask of tasks that no pause group reaches.
  static constexpr uint32_t PAUSE_MASK_SYSTEM = 0;
  static constexpr uint32_t PAUSE_MASK_DEFAULT = 1;
  static constexpr int32_t DEFAULT_PRIORITY = 0x10000000;

  enum class Process : int32_t { Awake, LateAwake, Start, LateStart, Update, Exit, Destroy };

  Task() = default;

  // Hooks, in the order of a task's life.
  /// At once when the task is added, before its parent is known.
  virtual void OnAwake() {}
  virtual void OnAwaked() {}
  virtual void OnLateAwake() {}
  virtual void OnStart() {}
  virtual void OnLateStart() {}
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  virtual void OnUpdateBeforeRender() {}
  virtual void OnUpdateAfterRender() {}
  /// In the late pass after the exit, unless it was forced.
  virtual void OnDestroy() {}
  virtual void OnLateDestroy() {}
  virtual void OnSuspend() {}
  virtual void OnResume() {}
  virtual void OnPause(bool paused) {}
  /// In place of `OnUpdate` while paused.
  virtual void OnPausing() {}
  virtual void OnBackKey() {}
  virtual void OnSignal(int32_t signalCode) {}
  virtual void OnApplicationPause(bool pause);

  // The steps that `TaskManager` calls.
  virtual void ProcessUpdate();
  virtual void ProcessLateUpdate();
  virtual void ProcessUpdateBeforeRender();
  virtual void ProcessUpdateAfterRender();
  virtual void ProcessBackKey();

  virtual void Exit();
  /// The first exit code stays.
  virtual void Exit(int32_t exitCode);
  virtual void PauseOthers(uint32_t pauseMask, bool paused);

  // Family. A task's children are those in the table that name it as their parent.
  /// Adds a new task below `parentTask`, or below this one. Null for null.
  template <class T>
  T* AddTask(const engine::Own<T>& task, Task* parentTask = nullptr) {
    Add(task.get(), parentTask);
    return task.get();
  }
  void RemoveTask(Task* task) {
    if (task != nullptr) task->Exit();
  }
  void SetParentTask(Task* parentTask) { f_parentTask = parentTask; }
  Task* GetParentTask() const { return f_parentTask; }

  void SetName(std::string_view name) { f_name = name; }
  const std::string& GetName() const { return f_name; }
  /// Past every rule: no hook runs.
  void SetProcess(Process value) { process = value; }
  Process GetProcess() const { return process; }
  /// Higher priorities run first; a change shows from the next pass after the table's sort.
  void SetPriority(int32_t priority);
  int32_t GetPriority() const { return f_priority; }

  // Phases. The first update after a change of phase reads phase time 0.
  void SetPhase(int32_t phase, bool forced = false);
  /// The next update reads it.
  void SetPhaseTime(int32_t phaseTime);
  /// Back to the phase before, with the time it had.
  void ReturnLast();
  int32_t GetPhase() const { return f_phase; }
  int32_t GetLastPhase() const { return f_lastPhase; }
  int32_t GetPhaseTime() const { return f_phaseTime; }
  int32_t GetLastPhaseTime() const { return f_lastPhaseTime; }
  int32_t GetAliveTime() const { return f_aliveTime; }

  /// Ends it without its destroy hooks.
  void ForceExit();
  bool IsExited() const { return process >= Process::Exit; }
  void SetExitCode(int32_t exitCode) { f_exitCode = exitCode; }
  int32_t GetExitCode() const { return f_exitCode; }

  // Pause groups, a bit each. Only groups that a task belongs to can pause it; any group's end unpauses it from that group.
  void Pause(uint32_t pauseMask, bool paused);
  void UpdatePause(uint32_t pauseMask, bool paused);
  void StorePauseStatus();
  void RestorePauseStatus();
  bool IsPausing() const { return f_paused; }
  void SetPauseMask(uint32_t pauseMask, bool alsoChild = false);
  uint32_t GetPauseMask() const { return f_pauseMask; }

  // Switches. Of the children only the nearest generation follows.
  void EnableUpdate(bool alsoChild = false);
  void DisableUpdate(bool alsoChild = false);
  void EnableBackKey(bool alsoChild = false);
  void DisableBackKey(bool alsoChild = false);

  /// This task, then every descendant, each before its own children.
  void Signal(int32_t signalCode);

  /// A named object that is deleted with its owner: `parentTask`, or the task that is being called now.
  engine::SceneObject* CreateGameObject(std::string_view name, Task* parentTask = nullptr);
  void DeleteGameObject(engine::SceneObject* gameObject);

  /// False: no pass calls it, and it is not removed either.
  bool updateEnabled = true;
  bool backKeyEnabled = true;
  Process process = Process::Awake;

 protected:
  /// Its `Ref`s outlast its end until `TakeAnswer`: for owners that read the answer in a later tick.
  void AwaitAnswer() { f_answerAwaited = true; }
  void TakeAnswer() {
    f_answerAwaited = false;
    if (process == Process::Destroy) EndRefs();
  }

 private:
  friend class TaskManager;

  void Add(Task* task, Task* parentTask);

  std::string f_name = "Task";
  bool f_paused = false;
  uint32_t f_pauseMask = PAUSE_MASK_DEFAULT;
  /// The groups that pause it at present.
  uint32_t f_appliedPauseMask = 0;
  bool f_storedPaused = false;
  uint32_t f_storedPauseMask = 0;
  int32_t f_priority = DEFAULT_PRIORITY;
  bool f_phaseTimeUpdatable = false;
  bool f_aliveTimeUpdatable = true;
  bool f_answerAwaited = false;
  engine::Ref<Task> f_parentTask;
  int32_t f_phase = 0;
  int32_t f_lastPhase = 0;
  int32_t f_phaseTime = 0;
  int32_t f_lastPhaseTime = 0;
  int32_t f_aliveTime = 0;
  int32_t f_exitCode = 0;
  bool f_forceExited = false;
};

/// `AddTask(MakeTask<Title>(...))`.
template <class T, class... Args>
engine::Own<T> MakeTask(Args&&... args) {
  return engine::Own<T>(new T(std::forward<Args>(args)...));
}

}  // namespace Orvane
