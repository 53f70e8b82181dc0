/*
 * Checks that a shown text viewer holds back the updates of tasks in its world, and that a tap at
 * the bottom left hides it and lets them run again.
 */
#include "devtools/DebugTextViewer.h"

#include "../ui/MenuFixture.h"
#include "engine/Camera.h"

namespace {

struct DebugTextViewerTest : MenuTest {};

struct TickCounter final : Task {
  void OnUpdate() override { ++ticks; }
  int ticks = 0;
};

TEST_F(DebugTextViewerTest, ALongTextIsReadWhileAllTasksRest) {
  auto* task = Add<TickCounter>();
  DebugTextViewer* viewer = DebugTextViewer::Add(world.scene());
  viewer->SetText("A long text");
  world.Step(1, 1);
  // Showing twice must not call for two closings: the single tap below has to be enough.
  viewer->Show(), viewer->Show();
  const int before = task->ticks;
  world.Step(3, 3);
  EXPECT_EQ(task->ticks, before);

  // The left half of the foot closes it.
  const engine::Rect screen = viewer->sceneObject()->parent()->parent()->GetComponent<engine::Camera>()->pixelRect();
  for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
    // Taken as shares of the camera's pixels, so the tap lands on the foot at any screen size.
    world.touches().Post({0, phase, {screen.width * 0.25f, screen.height * 0.02f}});
    world.Step(1, 1);
  }
  EXPECT_FALSE(viewer->IsShown());
  world.Step(3, 3);
  EXPECT_GT(task->ticks, before);
}

}  // namespace
