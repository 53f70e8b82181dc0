/*
 * Moves a task through its life, one step per pass: the update pass runs awake and start, the late
 * pass their late halves, and after that both serve the running task. Exit may come at any point;
 * it marks the task and its children at once, but the destroy hooks wait for a late pass. Phase
 * and alive times count up at the end of the late pass, and pausing stops them. Whatever concerns
 * more than one task goes through `TaskManager`.
 */
#include "framework/Task.h"

#include "framework/GameObjectManager.h"
#include "framework/TaskManager.h"

namespace Orvane {

void Task::Add(Task* task, Task* parentTask) {
  if (task == nullptr) return;
  // The awake hook runs inside this call, so the parent set on the next line is not there for it
  // yet.
  TaskManager::GetInstance()->Add(task);
  task->f_parentTask = parentTask != nullptr ? parentTask : this;
}

void Task::SetPriority(int32_t priority) {
  if (f_priority == priority) return;
  f_priority = priority;
  TaskManager::GetInstance()->ReserveSort();
}

// Phases

void Task::SetPhase(int32_t phase, bool forced) {
  if (phase == f_phase && !forced) return;
  // From phase 2 at time 30, a change to 5 keeps 2 and 30 as the last ones and starts 5 at 0;
  // `ReturnLast` swaps the pairs back. Forcing the same phase makes it its own last phase.
  f_lastPhase = std::exchange(f_phase, phase);
  SetPhaseTime(0);
}

void Task::SetPhaseTime(int32_t phaseTime) {
  f_lastPhaseTime = std::exchange(f_phaseTime, phaseTime);
  // Keeps this tick's late pass from counting, so the next update reads exactly the time set here.
  f_phaseTimeUpdatable = false;
}

void Task::ReturnLast() {
  std::swap(f_phase, f_lastPhase);
  std::swap(f_phaseTime, f_lastPhaseTime);
}

// Steps

void Task::ProcessUpdate() {
  switch (process) {
    case Process::Update:
      if (f_paused) {
        OnPausing();
      } else {
        // Set before the hook, so that a change of phase inside it can clear the phase flag again.
        f_phaseTimeUpdatable = f_aliveTimeUpdatable = true;
        OnUpdate();
      }
      break;
    case Process::Awake:
      OnAwake();
      OnAwaked();
      // The hook may have called `Exit`; moving on regardless would bring the task back to life.
      if (!IsExited()) process = Process::LateAwake;
      break;
    case Process::Start:
      OnStart();
      if (!IsExited()) process = Process::LateStart;
      break;
    default: break;
  }
}

void Task::ProcessLateUpdate() {
  switch (process) {
    case Process::LateAwake:
      OnLateAwake();
      if (!IsExited()) process = Process::Start;
      break;
    case Process::LateStart:
      OnLateStart();
      if (!IsExited()) process = Process::Update;
      break;
    case Process::Update:
      if (f_paused) break;
      OnLateUpdate();
      if (f_aliveTimeUpdatable) ++f_aliveTime;
      if (f_phaseTimeUpdatable) ++f_phaseTime;
      break;
    case Process::Exit:
      if (!f_forceExited) {
        OnDestroy();
        OnLateDestroy();
      }
      process = Process::Destroy;
      break;
    default: break;
  }
}

void Task::ProcessUpdateBeforeRender() {
  if (process == Process::Update && !f_paused) OnUpdateBeforeRender();
}
void Task::ProcessUpdateAfterRender() {
  if (process == Process::Update && !f_paused) OnUpdateAfterRender();
}
void Task::ProcessBackKey() {
  if (process == Process::Update && !f_paused) OnBackKey();
}

void Task::OnApplicationPause(bool pause) {
  if (process != Process::Update) return;
  if (!pause) return OnResume();
  // No late pass counts time until an update has set the flags again.
  f_phaseTimeUpdatable = f_aliveTimeUpdatable = false;
  OnSuspend();
}

// Exit

void Task::Exit() {
  if (IsExited()) return;
  // Marked first, so that a child which exits its parent in turn finds it exited and the calls end
  // there. The releasers run here too, thus before this task's `OnDestroy`.
  process = Process::Exit;
  TaskManager* manager = TaskManager::GetInstance();
  manager->ExitChildrenAll(this);
  manager->Release(this);
}

void Task::Exit(int32_t exitCode) {
  if (IsExited()) return;
  f_exitCode = exitCode;
  Exit();
}

void Task::ForceExit() {
  // Set even when the task is exiting already, which still cancels destroy hooks that have not
  // run. Children get a plain `Exit` and keep theirs.
  f_forceExited = true;
  Exit();
}

// Pause groups

void Task::Pause(uint32_t pauseMask, bool paused) { TaskManager::GetInstance()->Pause(pauseMask, paused); }

void Task::PauseOthers(uint32_t pauseMask, bool paused) {
  // The loop ends when the bit is shifted out. A task in groups 1 and 2 is paused through bit 2
  // even if `pauseMask` spares bit 1.
  for (uint32_t bit = 1; bit != 0; bit <<= 1)
    if ((pauseMask & bit) == 0) Pause(bit, paused);
}

void Task::UpdatePause(uint32_t pauseMask, bool paused) {
  // With mask 3, pausing groups 1 and 2 and ending 1 leaves 2 applied, so the task stays paused
  // and no hook runs until 2 ends too. The end is not limited to `f_pauseMask`, which may have
  // changed since the pause.
  if (paused) f_appliedPauseMask |= pauseMask & f_pauseMask;
  else f_appliedPauseMask &= ~pauseMask;
  const bool now = f_appliedPauseMask != 0;
  if (now == f_paused) return;
  f_paused = now;
  OnPause(now);
  TaskManager::GetInstance()->PauseRenderers(now, this);
}

void Task::StorePauseStatus() {
  f_storedPaused = f_paused;
  f_storedPauseMask = f_appliedPauseMask;
}

void Task::RestorePauseStatus() {
  if (f_paused == f_storedPaused) {
    f_appliedPauseMask = f_storedPauseMask;
    return;
  }
  // A stored running state has mask 0, which would lift no group by itself, so the present ones
  // are cleared first.
  f_appliedPauseMask = 0;
  UpdatePause(f_storedPauseMask, f_storedPaused);
}

void Task::SetPauseMask(uint32_t pauseMask, bool alsoChild) {
  // Groups already applied stay so until they end. With `alsoChild` the mask reaches all
  // descendants, not just the children.
  f_pauseMask = pauseMask;
  if (alsoChild) TaskManager::GetInstance()->SetPauseMaskOfChildrenAll(this, pauseMask);
}

// Switches

void Task::EnableUpdate(bool alsoChild) {
  updateEnabled = true;
  if (alsoChild) TaskManager::GetInstance()->EnableUpdate(this);
}
void Task::DisableUpdate(bool alsoChild) {
  updateEnabled = false;
  if (alsoChild) TaskManager::GetInstance()->DisableUpdate(this);
}
void Task::EnableBackKey(bool alsoChild) {
  backKeyEnabled = true;
  if (alsoChild) TaskManager::GetInstance()->EnableBackKey(this);
}
void Task::DisableBackKey(bool alsoChild) {
  backKeyEnabled = false;
  if (alsoChild) TaskManager::GetInstance()->DisableBackKey(this);
}

void Task::Signal(int32_t signalCode) {
  {
    // A screen answers with its own bars, whoever sends the signal.
    const CurrentTaskScope scope(this);
    OnSignal(signalCode);
  }
  // Children are reached even if the hook has just made this task exit, as they stay in the table
  // until a late pass.
  TaskManager::GetInstance()->SendSignal(this, signalCode);
}

engine::SceneObject* Task::CreateGameObject(std::string_view name, Task* parentTask) {
  return GameObjectManager::GetInstance()->CreateGameObject(name, parentTask);
}
void Task::DeleteGameObject(engine::SceneObject* gameObject) {
  GameObjectManager::GetInstance()->DeleteGameObject(gameObject);
}

}  // namespace Orvane
