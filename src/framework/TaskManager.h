#pragma once

#include "engine/Enum.h"
#include "framework/Object.h"
#include "framework/Task.h"

#include <array>
#include <vector>

namespace Orvane {

class CurrentTaskScope;
class TouchPanel;

/// The one table of live tasks and the passes over it: a tick updates them by priority, then updates them late, ends and
/// sorts them; each rendered frame has a pass before and one after the frame's own updates.
class TaskManager final : public Object {
 public:
  DECLARE_CLASS()

  static constexpr int32_t INIT_TASK_NUM = 256;
  /// Ticks in which the back key is ignored after a touch and after a delivery.
  static constexpr int32_t BACK_KEY_DISABLE_TIME = 20;

  static TaskManager* GetInstance() { return &Single<TaskManager>("TaskManager"); }

  /// The awake hooks run at once, with the new task as the current one.
  void Add(Task* task);
  template <class T>
  T* Add(const engine::Own<T>& task) {
    Add(static_cast<Task*>(task.get()));
    return task.get();
  }
  /// Takes it out without ending it; its children end.
  void Remove(Task* task);
  void ReserveSort() { f_sorted = true; }
  int32_t GetNumTasks() const { return f_numTasks; }
  /// The task whose hook runs. Between passes the last one called, so that widget callbacks have an owner as well.
  Task* GetCurrentTask() const { return f_currentTask; }
  /// Null between the passes, where `GetCurrentTask` still answers the last one.
  Task* GetCalledTask() const { return f_numCalls > 0 ? f_currentTask.get() : nullptr; }
  /// Things that are made for nobody in particular belong to the task whose hook runs.
  static Task* OwnerOr(Task* owner) { return owner != nullptr ? owner : GetInstance()->GetCurrentTask(); }
  void SetCurrentTask(Task* task) { f_currentTask = engine::Own<Task>(task); }

  void CallUpdate();
  void CallLateUpdate();

  void ExitChildrenAll(Task* parentTask);
  /// The one that runs last. False once none is left.
  bool ExitLastChild(const Task* parentTask);
  /// The soft restart: everything ends in this tick, without destroy hooks.
  void ForceExitAll();
  void Pause(uint32_t pauseMask, bool paused);
  void StorePauseStatus();
  void RestorePauseStatus();
  void SetPauseMaskOfChildrenAll(Task* parentTask, uint32_t pauseMask);
  void EnableUpdate(Task* parentTask);
  void DisableUpdate(Task* parentTask);
  void EnableBackKey(Task* parentTask);
  void DisableBackKey(Task* parentTask);
  void SendSignal(Task* parentTask, int32_t signalCode);
  void EnableBackKey() { f_backKeyEnabled = true; }
  void DisableBackKey() { f_backKeyEnabled = false; }

  /// Every panel that is listed, that of the drawables first, turns its touches into one status a tick.
  void AddTouchPanel(TouchPanel* touchPanel);
  void RemoveTouchPanel(TouchPanel* touchPanel);
  void SetRendererTouchPanel(TouchPanel* touchPanel);

  /// What a task's exit releases, in this order. Each registry brings its own.
  enum class Owned : int32_t { SceneObjects, Renderers, Sounds, Loads, Resources, Num };
  void SetReleaser(Owned kind, void (*release)(Task* owner)) { f_releasers[+kind] = release; }
  void SetRendererPauser(void (*pause)(bool paused, Task* owner)) { f_pauseRenderers = pause; }
  void Release(Task* owner);
  void PauseRenderers(bool paused, Task* owner);

  /// Higher priorities first. Its exact steps settle the order of equal ones, which every peer must share.
  static void Sort(std::vector<engine::Own<Task>>& tasks, int32_t first, int32_t last);

  void OnUpdate() override;
  void OnLateUpdate() override;
  void HandleTick() override;
  void HandlePause(bool paused) override;

 private:
  friend class CurrentTaskScope;

  /// A pass: calls `step` on the first `f_numTasks` slots, as many as there are now.
  template <class F>
  void ForEach(F step);
  /// Every live task, wherever additions and removals since the last sort have left it.
  template <class F>
  void ForAll(F step);
  template <class F>
  void ForEachChild(Task* parentTask, F step);
  template <class F>
  void Guard(Task* task, F step);

  std::vector<engine::Own<Task>> f_tasks = std::vector<engine::Own<Task>>(INIT_TASK_NUM);
  engine::Own<Task> f_currentTask;
  int32_t f_numCalls = 0;
  int32_t f_numTasks = 0;
  bool f_sorted = false;
  bool f_backKeyEnabled = true;
  int32_t f_backKeyDisableTime = 0;
  engine::Ref<TouchPanel> f_rendererTouchPanel;
  std::vector<engine::Ref<TouchPanel>> f_touchPanelList;
  std::vector<engine::Ref<TouchPanel>> f_touchPanelUsedList;
  std::array<void (*)(Task*), +Owned::Num> f_releasers{};
  void (*f_pauseRenderers)(bool, Task*) = nullptr;
};

/// Makes a task the current one for a while: what a widget's callback creates belongs to the widget's menu.
class CurrentTaskScope {
 public:
  explicit CurrentTaskScope(Task* task) : f_calls(task != nullptr), f_before(TaskManager::GetInstance()->GetCurrentTask()) {
    TaskManager::GetInstance()->f_numCalls += f_calls;
    if (task != nullptr) TaskManager::GetInstance()->SetCurrentTask(task);
  }
  ~CurrentTaskScope() {
    TaskManager::GetInstance()->f_numCalls -= f_calls;
    TaskManager::GetInstance()->SetCurrentTask(f_before);
  }
  CurrentTaskScope(const CurrentTaskScope&) = delete;

 private:
  const bool f_calls;
  const engine::Own<Task> f_before;
};

}  // namespace Orvane
