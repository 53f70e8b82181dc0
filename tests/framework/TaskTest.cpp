/*
 * Drives tasks through a world that is stepped by hand and compares the hooks they report. A probe
 * writes its name and the hook into one shared list, and a test reads that list after a number of
 * ticks or frames, so both the order and the moment of a call are checked. Ticks and frames are
 * stepped apart, since tasks update on ticks while the back key, touches and the clearing of
 * object records go with frames.
 */
#include "engine/Camera.h"
#include "engine/Scene.h"
#include "engine/Touch.h"
#include "framework/GameObjectManager.h"
#include "framework/Input.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"

using namespace Orvane;
using engine::Own;

namespace {

using Calls = std::vector<std::string>;
// Shared by all probes, so one list shows the order across tasks. SetUp empties it, as it outlives
// the single test.
Calls calls;

class Probe : public Task {
 public:
  explicit Probe(std::string_view name, int32_t priority = DEFAULT_PRIORITY) {
    SetName(name);
    SetPriority(priority);
  }
  void OnAwake() override { Note("awake"); }
  void OnLateAwake() override { Note("lateAwake"); }
  void OnStart() override { Note("start"); }
  void OnLateStart() override { Note("lateStart"); }
  void OnUpdate() override { Note("update"); }
  void OnLateUpdate() override { Note("lateUpdate"); }
  void OnDestroy() override { Note("destroy"); }
  void OnPause(bool paused) override { Note(paused ? "pause" : "unpause"); }
  void OnPausing() override { Note("pausing"); }
  void OnBackKey() override { Note("back"); }
  void OnSignal(int32_t code) override { Note("signal" + std::to_string(code)); }

  // Runs after the hook has been noted and lets a test act from inside it, for example end tasks
  // in the middle of a pass.
  std::function<void(std::string_view)> react;

 private:
  void Note(std::string_view hook) {
    calls.push_back(GetName() + " " + std::string(hook));
    if (react) react(hook);
  }
};

class TaskTest : public testing::Test {
 protected:
  void SetUp() override { calls.clear(); }
  // Steps ticks without frames and returns just the hooks of those ticks. What was noted before is
  // dropped, and the list is left empty.
  Calls Tick(int ticks = 1) {
    calls.clear();
    world.Step(ticks, 0);
    return std::exchange(calls, {});
  }
  TaskManager& manager() { return *TaskManager::GetInstance(); }
  Probe* Add(std::string_view name, int32_t priority = Task::DEFAULT_PRIORITY) {
    return manager().Add(MakeTask<Probe>(name, priority));
  }

  engine::World world;
};

}  // namespace

// Add calls awake at once, the first tick brings lateAwake, the second start and lateStart, and
// the third the first update. That is why other tests begin with Tick(3).
TEST_F(TaskTest, ATaskStepsThroughItsLife) {
  // Holding the task here keeps it readable after the manager has let go of it.
  const Own<Probe> task(Add("a"));
  EXPECT_EQ(calls, Calls{"a awake"});
  EXPECT_EQ(Tick(), Calls{"a lateAwake"});
  EXPECT_EQ(Tick(), (Calls{"a start", "a lateStart"}));
  task->SetPhase(3);
  EXPECT_EQ(Tick(), (Calls{"a update", "a lateUpdate"}));
  EXPECT_EQ(task->GetPhaseTime(), 1);
  task->react = [&](std::string_view hook) {
    if (hook == "lateUpdate") task->SetPhase(4);
    if (hook == "update") {
      // The first of the two ticks is the second in phase 3, so the time is 1. Its lateUpdate
      // switches to phase 4, where the next update finds 0.
      EXPECT_EQ(task->GetPhaseTime(), task->GetPhase() == 3 ? 1 : 0);
    }
  };
  Tick(2);
  task->react = nullptr;
  task->ReturnLast();
  EXPECT_EQ(task->GetPhase(), 3);

  const engine::Ref<Task> handle = task.get();
  task->Exit(5);
  // A second exit changes nothing: the code stays 5.
  task->Exit(7);
  EXPECT_TRUE(task->IsExited());
  // Exit marks the task at once, but the destroy hook and the removal wait for the next tick.
  EXPECT_EQ(Tick(), Calls{"a destroy"});
  EXPECT_EQ(manager().GetNumTasks(), 0);
  // The weak handle is already empty although the task itself is still held.
  EXPECT_FALSE(handle);
  EXPECT_EQ(task->GetExitCode(), 5) << "whoever holds the task reads how it ended";
}

TEST_F(TaskTest, ExitTakesTheFamilyAndWhatItOwns) {
  Probe* parent = Add("parent");
  Probe* child = parent->AddTask(MakeTask<Probe>("child"));
  child->AddTask(MakeTask<Probe>("grandchild"));
  const engine::Ref<engine::SceneObject> owned = parent->CreateGameObject("thing", child);
  engine::Ref<engine::SceneObject> made;
  child->react = [&](std::string_view hook) {
    if (hook == "start") made = child->CreateGameObject("made");
  };
  Probe* other = Add("other");
  Tick(3);
  EXPECT_TRUE(owned && made);
  calls.clear();
  // A signal goes from the parent down through all its descendants, parent first.
  parent->Signal(9);
  EXPECT_EQ(calls, (Calls{"parent signal9", "child signal9", "grandchild signal9"}));
  parent->Exit();
  EXPECT_TRUE(child->IsExited());
  // Scene objects vanish with the call to Exit, including one made later inside a hook; the tasks
  // themselves are counted until the next tick.
  EXPECT_FALSE(owned || made);
  Tick();
  EXPECT_EQ(manager().GetNumTasks(), 1);
  Probe* idle = Add("idle");
  idle->DisableUpdate();
  idle->Exit();
  Tick();
  EXPECT_EQ(manager().GetNumTasks(), 1) << "what is switched off ends as well";
  other->DisableUpdate();
  manager().ForceExitAll();
  EXPECT_EQ(Tick(), Calls{}) << "a soft restart calls no destroy hook";
  EXPECT_EQ(manager().GetNumTasks(), 0);
}

TEST_F(TaskTest, SceneObjectsBelongToTasks) {
  GameObjectManager* objects = GameObjectManager::GetInstance();
  Probe *a = Add("a"), *b = Add("b");
  const engine::Ref<engine::SceneObject> first = objects->CreateGameObject("first", a),
                                         second = objects->CreateGameObject("second", b);
  const engine::Ref<engine::SceneObject> third = objects->CreateGameObject("third", a), foreign = world.scene().Create("foreign");
  objects->DeleteGameObject(foreign);
  EXPECT_TRUE(foreign) << "it was made elsewhere";
  objects->DeleteGameObject(first);
  EXPECT_FALSE(first);
  EXPECT_EQ(objects->GetNumOfGameObject(), 3) << "its record stays until the next frame";
  world.Step(0, 1);
  EXPECT_EQ(objects->GetNumOfGameObject(), 2);
  // Given a task, this deletes the objects that task owns. Their records go at once, without
  // waiting for a frame as above.
  objects->DeleteGameObject(a);
  EXPECT_TRUE(second && !third);
  EXPECT_EQ(objects->GetNumOfGameObject(), 1);
}

// The higher priority runs first, so the first task can end the second before its update comes in
// the same pass. The 300 new ones have a lower priority and are still reached by it, each once.
TEST_F(TaskTest, TasksMayEndAndBeginInTheMiddleOfAPass) {
  Probe* first = Add("first", 10);
  Probe* second = Add("second", 5);
  Tick(3);
  int added = 0;
  first->react = [&](std::string_view hook) {
    if (hook != "update") return;
    second->Exit();
    for (; added < 300; added++) Add("new" + std::to_string(added), 1);  // the table grows under the pass
    first->Exit();
  };
  const Calls seen = Tick();
  EXPECT_EQ(std::ranges::count(seen, "new0 lateAwake"), 1);
  EXPECT_EQ(std::ranges::count(seen, "second update"), 0);
  EXPECT_EQ(manager().GetNumTasks(), 300);
}

TEST_F(TaskTest, AwakeHooksAddTasksToAFullTable) {
  struct Nest : Task {
    explicit Nest(int depth) : depth(depth) {}
    void OnAwake() override {
      // Adds a child while the add of its parent is still under way, so the calls nest.
      if (depth > 0) AddTask(MakeTask<Nest>(depth - 1));
    }
    const int depth;
  };
  while (manager().GetNumTasks() < TaskManager::INIT_TASK_NUM - 2) manager().Add(MakeTask<Task>());
  manager().Add(MakeTask<Nest>(3));
  EXPECT_EQ(manager().GetNumTasks(), TaskManager::INIT_TASK_NUM + 2);
}

// Higher priorities come first, but the sort does not keep equal ones in the order they were
// added. Their order also depends on the number of slots, empty ones included, and is pinned here:
// another algorithm, even a stable one, would break it.
TEST_F(TaskTest, EqualPrioritiesKeepTheSharedOrder) {
  const auto sorted = [](std::vector<std::pair<const char*, int32_t>> in, size_t slots) {
    std::vector<Own<Task>> tasks(slots);
    for (size_t i = 0; i < in.size(); i++) tasks[i] = MakeTask<Probe>(in[i].first, in[i].second);
    TaskManager::Sort(tasks, 0, static_cast<int32_t>(slots) - 1);
    std::string names;
    for (const auto& task : tasks) names += task ? task->GetName() : "";
    return names;
  };
  EXPECT_EQ(sorted({{"A", 5}, {"B", 5}, {"C", 5}, {"D", 5}}, 8), "CDAB");
  EXPECT_EQ(sorted({{"A", 5}, {"B", 5}, {"C", 7}}, 6), "CAB");
  EXPECT_EQ(sorted({{"A", 1}, {"B", 3}, {"C", 2}}, 256), "BCA");
}

TEST_F(TaskTest, PauseGroupsHoldTheirMembers) {
  Probe* task = Add("a");
  Probe* system = Add("system");
  system->SetPauseMask(Task::PAUSE_MASK_SYSTEM);
  // Mask 3 puts the task in groups 1 and 2. It stays paused while one of them holds it, so pausing
  // the second and releasing it again calls no hook.
  task->SetPauseMask(3);
  Tick(3);
  calls.clear();
  task->Pause(1, true);
  task->Pause(2, true);
  task->Pause(2, false);
  EXPECT_EQ(calls, Calls{"a pause"});
  const int32_t alive = task->GetAliveTime();
  const Calls seen = Tick();
  // While paused, a task gets pausing instead of update and its alive time stands still.
  EXPECT_EQ(std::ranges::count(seen, "a pausing"), 1);
  EXPECT_EQ(std::ranges::count(seen, "system update"), 1);
  EXPECT_EQ(task->GetAliveTime(), alive);
  manager().StorePauseStatus();
  calls.clear();
  task->Pause(0xFFFFFFFF, false);
  // The stored state still had group 1 held, so restoring it pauses the task anew and calls the
  // hook.
  manager().RestorePauseStatus();
  EXPECT_EQ(calls, (Calls{"a unpause", "a pause"}));
}

TEST_F(TaskTest, TheBackKeyComesOnceAndNotBesideAFinger) {
  auto* camera = world.scene().Create("camera")->AddComponent<engine::Camera>();
  camera->orthographic = true;
  camera->orthographicSize = 568;
  Input::GetInstance()->touchPanel()->SetTargetCamera(camera);
  Add("a");
  Tick(3);
  // Steps one frame and no tick, so presses in a row fall within the same waiting time, which is
  // counted in ticks.
  const auto press = [&] {
    world.touches().PostBackKey();
    calls.clear();
    world.Step(0, 1);
    return std::ranges::count(calls, "a back");
  };
  EXPECT_EQ(press(), 1);
  EXPECT_EQ(press(), 0);
  Tick(TaskManager::BACK_KEY_DISABLE_TIME);
  // The waiting time is over by now, so it is the finger on the panel that holds back the next
  // press.
  world.touches().Post({0, engine::TouchPhase::Began, {300, 500}});
  world.Step(1, 1);
  world.Step(1, 1);
  EXPECT_EQ(press(), 0);
  world.touches().Post({0, engine::TouchPhase::Ended, {300, 500}});
  world.Step(1, 1);
  world.Step(1, 1);
  // Waits again after the finger has left, so neither the finger nor the earlier press can block
  // the last one.
  Tick(TaskManager::BACK_KEY_DISABLE_TIME + 1);
  EXPECT_EQ(press(), 1);
}

TEST_F(TaskTest, APanelGivesEachTickOneStatus) {
  using Status = TouchPanel::TouchStatus;
  auto* camera = world.scene().Create("camera")->AddComponent<engine::Camera>();
  camera->orthographic = true;
  camera->orthographicSize = 568;
  TouchPanel* panel = Input::GetInstance()->touchPanel();
  panel->SetTargetCamera(camera);
  const auto post = [&](engine::TouchPhase phase, engine::Vector2 position) { world.touches().Post({0, phase, position}); };
  // The world's origin is seen in the middle of the screen, so twice its position is the screen's
  // size.
  const auto size = panel->ToScreenPosition({0, 0, 0}) * 2;
  const engine::Vector2 middle = size * 0.5f;
  Status seen = Status::None;
  auto* task = Add("reader");
  task->react = [&](std::string_view hook) {
    // Read inside update, as a task would see it during a tick.
    if (hook == "update") seen = panel->GetTouchStatus();
  };
  Tick(3);
  // Frames run first and take in the touches, then the ticks read them; with 0 frames a tick sees
  // no new input.
  const auto step = [&](int ticks, int frames) {
    if (frames > 0) world.Step(0, frames);
    world.Step(ticks, 0);
    return seen;
  };
  post(engine::TouchPhase::Began, middle);
  // Both events arrive before a frame has run. The first tick reports the start and the end is
  // kept for the next, so no tap is lost.
  post(engine::TouchPhase::Ended, middle);
  EXPECT_EQ(step(1, 2), Status::Began) << "a tap between two ticks is still seen";
  EXPECT_EQ(step(1, 1), Status::Ended) << "and lets go of what it took";
  EXPECT_EQ(step(1, 1), Status::None);
  post(engine::TouchPhase::Began, middle);
  EXPECT_EQ(step(1, 1), Status::Began);
  EXPECT_EQ(step(1, 0), Status::Stationary) << "a tick without a frame begins nothing anew";
  post(engine::TouchPhase::Moved, middle + engine::Vector2{9, 0});
  EXPECT_EQ(step(1, 3), Status::Moved);
  // One pixel from the right border counts as the edge, so this end is reported as canceled.
  post(engine::TouchPhase::Ended, {size.x - 1, middle.y});
  EXPECT_EQ(step(1, 1), Status::Canceled) << "a finger that leaves over the edge decides nothing";
  EXPECT_EQ(step(1, 0), Status::None);
}
