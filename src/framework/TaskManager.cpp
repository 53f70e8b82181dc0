/*
 * Keeps all tasks in one table, sorted by falling priority with the empty slots last, so that the
 * first `f_numTasks` slots are the ones to call. A tick reads the touch panels, runs the update
 * pass and then the late pass, which also takes out ended tasks and is the one place where the
 * table is sorted. The frame's hooks run the passes around rendering and hand out the back key.
 * Hooks may add, exit or remove tasks during a pass, so the loops hold the task they call and look
 * slots up by index.
 */
#include "framework/TaskManager.h"

#include "engine/Device.h"
#include "engine/Touch.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"

#include <algorithm>
#include <ranges>

namespace Orvane {

using engine::Own;

// Ahead of all other ticks: a button's pulse lasts until its own tick, and tasks must see it first.
DEFINE_CLASS_ORDERED(TaskManager, Object, "TaskManager", -500'000)

namespace {
/// What an empty slot has.
constexpr int32_t NO_PRIORITY = INT32_MIN;
// A task given this same lowest priority would rank with the empty slots and could end up behind
// the counted ones.
int32_t PriorityOf(const Own<Task>& slot) { return slot ? slot->GetPriority() : NO_PRIORITY; }
}  // namespace

template <class F>
void TaskManager::Guard(Task* task, F step) {
  // A count rather than a flag, because calls nest: a hook that adds a task runs that task's awake
  // step inside its own. A start hook that throws leaves `process` as it was, so it is called
  // again on the next tick.
  ++f_numCalls;
  try {
    step(*task);
  } catch (const std::exception& error) {
    // The task that failed keeps its place; the others of this pass are called all the same.
    engine::World::Current().ReportHookError(task->GetName(), error.what());
  }
  --f_numCalls;
}

template <class F>
void TaskManager::ForEach(F step) {
  for (int32_t i = 0, count = f_numTasks; i < count; i++) {
    // A copy, since the step may empty this slot or make the table grow and move. The count is
    // read once, so a task added behind the counted slots waits for the next pass.
    const Own<Task> task = f_tasks[static_cast<size_t>(i)];
    if (task) step(*task);
  }
}

template <class F>
void TaskManager::ForAll(F step) {
  // Goes over the whole table, because a task still in its awake hook has a slot beyond the count
  // and must be reached as well.
  for (size_t i = 0, count = f_tasks.size(); i < count; i++) {
    const Own<Task> task = f_tasks[i];
    if (task) step(*task);
  }
}

template <class F>
void TaskManager::ForEachChild(Task* parentTask, F step) {
  // Each task of a match that ends looks for its children among all.
  for (size_t i = 0, count = f_tasks.size(); i < count; i++)
    if (f_tasks[i] && f_tasks[i]->f_parentTask == parentTask) {
      const Own<Task> task = f_tasks[i];
      step(*task);
    }
}

// The table

void TaskManager::Add(Task* task) {
  if (task == nullptr) return;
  // The first free slot is normally the one behind the counted tasks: with 5 tasks in slots 0 to 4
  // the new one gets 5. The table has to start with some size, as doubling 0 gives no room.
  const auto slot = static_cast<size_t>(std::ranges::find(f_tasks, nullptr) - f_tasks.begin());
  // A task whose awake hook adds this one holds a slot, but is not counted yet.
  if (static_cast<size_t>(f_numTasks) + 1 >= f_tasks.size() || slot == f_tasks.size()) f_tasks.resize(f_tasks.size() * 2);
  f_tasks[slot] = Own<Task>(task);
  {
    // What the awake hook creates without naming an owner belongs to the new task, not to the one
    // that adds it.
    const CurrentTaskScope scope(task);
    Guard(task, [](Task& t) { t.ProcessUpdate(); });
  }
  // True asks for a sort: the next late pass reads and clears it.
  f_sorted = true;
  ++f_numTasks;
}

void TaskManager::Remove(Task* task) {
  const auto slot = std::ranges::find_if(f_tasks, [&](const Own<Task>& t) { return t && t.get() == task; });
  if (task == nullptr || slot == f_tasks.end()) return;
  const Own<Task> kept = *slot;
  // Only the children exit. The removed task leaves the table at once, without its own exit or
  // destroy hooks.
  ExitChildrenAll(task);
  // The table may have grown meanwhile.
  *std::ranges::find_if(f_tasks, [&](const Own<Task>& t) { return t && t.get() == task; }) = nullptr;
  --f_numTasks;
  f_sorted = true;
}

// A quicksort, highest priority first; tasks of equal priority may change places. Slots with 1, 3,
// empty, 2 become 3, 2, 1, empty. The test of `at(i)` stops the left scan at an empty slot before
// its priority is read.
void TaskManager::Sort(std::vector<Own<Task>>& tasks, int32_t first, int32_t last) {
  const auto at = [&](int32_t i) -> Own<Task>& { return tasks[static_cast<size_t>(i)]; };
  const int32_t pivot = PriorityOf(at((first + last) / 2));
  int32_t i = first, j = last;
  while (i <= j) {
    while (at(i) && i < last && at(i)->GetPriority() > pivot) ++i;
    while (j > first && PriorityOf(at(j)) < pivot) --j;
    if (i <= j) std::swap(at(i++), at(j--));
  }
  if (first < j) Sort(tasks, first, j);
  if (i < last) Sort(tasks, i, last);
}

// The tick

void TaskManager::HandleTick() {
  f_touchPanelUsedList.clear();
  const auto use = [&](TouchPanel* panel) {
    // A panel may be known from several places, but must be analysed only once a tick.
    if (panel != nullptr &&
        std::find(f_touchPanelUsedList.begin(), f_touchPanelUsedList.end(), panel) == f_touchPanelUsedList.end())
      f_touchPanelUsedList.emplace_back(panel);
  };
  use(f_rendererTouchPanel);
  for (const auto& panel : f_touchPanelList) use(panel);
  Input* input = Input::GetInstance();
  for (const auto& panel : input->touchPanels) use(panel);

  for (const auto& panel : f_touchPanelUsedList)
    if (panel) panel->AnalysisTouchStatus();
  input->UpdatePinching();
  CallUpdate();
  CallLateUpdate();
  // Comes after both passes, so that tasks see the same touches in each. A panel may have ended
  // meanwhile, hence the second check.
  for (const auto& panel : f_touchPanelUsedList)
    if (panel) panel->CleanupTouchStatusPool();
}

void TaskManager::CallUpdate() {
  ForEach([this](Task& task) {
    if (!task.updateEnabled) return;
    SetCurrentTask(&task);
    Guard(&task, [](Task& t) { t.ProcessUpdate(); });
  });
  // Counted in ticks, though it is set in the frame's pass.
  if (f_backKeyDisableTime > 0) --f_backKeyDisableTime;
}

void TaskManager::CallLateUpdate() {
  // A child comes after its parent, and its destroy hook still finds it.
  std::vector<Own<Task>> ended;
  for (size_t i = 0, count = static_cast<size_t>(f_numTasks); i < count; i++) {
    const Own<Task> task = f_tasks[i];
    // One that is switched off still ends, or it would keep its place for ever.
    if (!task || !(task->updateEnabled || task->IsExited())) continue;
    SetCurrentTask(task);
    Guard(task, [](Task& t) { t.ProcessLateUpdate(); });
    // If the slot no longer holds this task, it was removed during the step and the count is
    // already right.
    if (task->GetProcess() != Task::Process::Destroy || f_tasks[i].get() != task.get()) continue;
    f_tasks[i] = nullptr;
    --f_numTasks;
    f_sorted = true;
    ended.push_back(task);
  }
  // A task whose answer is awaited keeps its `Ref`s until `TakeAnswer` ends them.
  for (const auto& task : ended)
    if (!task->f_answerAwaited) task->EndRefs();
  if (!std::exchange(f_sorted, false)) return;
  // Sorting waits until the loop is over, as moving tasks during it would skip some and call
  // others twice.
  Sort(f_tasks, 0, static_cast<int32_t>(f_tasks.size()) - 1);
}

// The frame

void TaskManager::OnUpdate() {
  ForEach([this](Task& task) {
    if (!task.updateEnabled) return;
    SetCurrentTask(&task);
    Guard(&task, [](Task& t) { t.ProcessUpdateBeforeRender(); });
  });

  const TouchPanel* panel = Input::GetInstance()->touchPanel();
  // While a finger is down the back key is ignored, and for `BACK_KEY_DISABLE_TIME` ticks after it
  // lifts.
  if (panel != nullptr && panel->IsTouching()) {
    f_backKeyDisableTime = BACK_KEY_DISABLE_TIME;
    return;
  }
  if (f_backKeyDisableTime != 0 || !f_backKeyEnabled || engine::Device::Current().platform != "Android" ||
      !engine::World::Current().touches().backKeyPressed())
    return;
  // The key goes to every task that accepts it, not just the first; the wait set afterwards keeps
  // one press from counting again in the next frames.
  ForEach([this](Task& task) {
    if (!task.updateEnabled || !task.backKeyEnabled) return;
    SetCurrentTask(&task);
    Guard(&task, [](Task& t) { t.ProcessBackKey(); });
  });
  f_backKeyDisableTime = BACK_KEY_DISABLE_TIME;
}

void TaskManager::OnLateUpdate() {
  ForEach([this](Task& task) {
    if (!task.updateEnabled) return;
    SetCurrentTask(&task);
    Guard(&task, [](Task& t) { t.ProcessUpdateAfterRender(); });
  });
}

void TaskManager::HandlePause(bool paused) {
  // Tasks that are switched off hear of it too.
  ForEach([&](Task& task) {
    SetCurrentTask(&task);
    Guard(&task, [&](Task& t) { t.OnApplicationPause(paused); });
  });
}

// Families and groups

void TaskManager::ExitChildrenAll(Task* parentTask) {
  // Each child's `Exit` calls this for its own children, so the whole family goes; those already
  // exited return at once.
  ForEachChild(parentTask, [](Task& task) { task.Exit(); });
}

bool TaskManager::ExitLastChild(const Task* parentTask) {
  const auto left = [parentTask](const Own<Task>& t) { return t && t->f_parentTask == parentTask && !t->IsExited(); };
  // Searched from the back, so of children with priorities 30, 20 and 10 the one with 10 goes
  // first. Repeated calls end them one by one until none is left and false comes back.
  const auto last = std::ranges::find_if(f_tasks | std::views::reverse, left);
  if (last == f_tasks.rend()) return false;
  const Own<Task> task = *last;
  task->Exit();
  return true;
}

void TaskManager::ForceExitAll() {
  ForAll([](Task& task) {
    // One that is switched off must go as well.
    task.updateEnabled = true;
    // Children that an earlier parent has already made exit are reached here as well and lose
    // their destroy hooks too.
    task.ForceExit();
  });
}

void TaskManager::Pause(uint32_t pauseMask, bool paused) {
  ForAll([&](Task& task) { task.UpdatePause(pauseMask, paused); });
}
void TaskManager::StorePauseStatus() {
  ForAll([](Task& task) { task.StorePauseStatus(); });
}
void TaskManager::RestorePauseStatus() {
  ForAll([](Task& task) { task.RestorePauseStatus(); });
}
void TaskManager::SetPauseMaskOfChildrenAll(Task* parentTask, uint32_t pauseMask) {
  // Passes true on, so every generation follows; the switches below leave it out and stop at the
  // children.
  ForEachChild(parentTask, [&](Task& task) { task.SetPauseMask(pauseMask, true); });
}
void TaskManager::EnableUpdate(Task* parentTask) {
  ForEachChild(parentTask, [](Task& task) { task.EnableUpdate(); });
}
void TaskManager::DisableUpdate(Task* parentTask) {
  ForEachChild(parentTask, [](Task& task) { task.DisableUpdate(); });
}
void TaskManager::EnableBackKey(Task* parentTask) {
  ForEachChild(parentTask, [](Task& task) { task.EnableBackKey(); });
}
void TaskManager::DisableBackKey(Task* parentTask) {
  ForEachChild(parentTask, [](Task& task) { task.DisableBackKey(); });
}
void TaskManager::SendSignal(Task* parentTask, int32_t signalCode) {
  ForEachChild(parentTask, [&](Task& task) { task.Signal(signalCode); });
}

void TaskManager::AddTouchPanel(TouchPanel* touchPanel) {
  if (std::find(f_touchPanelList.begin(), f_touchPanelList.end(), touchPanel) == f_touchPanelList.end())
    f_touchPanelList.emplace_back(touchPanel);
}
void TaskManager::RemoveTouchPanel(TouchPanel* touchPanel) {
  std::erase_if(f_touchPanelList, [&](const engine::Ref<TouchPanel>& p) { return p == touchPanel; });
}

void TaskManager::SetRendererTouchPanel(TouchPanel* touchPanel) { f_rendererTouchPanel = touchPanel; }

void TaskManager::Release(Task* owner) {
  // Called for children before their parent, since `Exit` ends the children first. Places without
  // a releaser are null.
  for (const auto release : f_releasers)
    if (release != nullptr) release(owner);
}
void TaskManager::PauseRenderers(bool paused, Task* owner) {
  if (f_pauseRenderers != nullptr) f_pauseRenderers(paused, owner);
}

}  // namespace Orvane
