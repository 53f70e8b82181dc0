/*
 * Guards against memory being allocated in frames that only repeat what earlier ones did. It
 * builds a canvas with a looping animation, a masked scrolling list, a scrollbar and two kinds of
 * tagged text, then moves a held finger and compares the allocation count before and after the
 * later moves.
 */
#include "Allocations.h"
#include "engine/Animator.h"
#include "engine/CanvasFixture.h"

using namespace engine;

/// A hall full of layouts, with a finger that scrolls a list, is played for minutes.
TEST_F(CanvasTest, AFrameThatRepeatsAllocatesNothing) {
  auto controller = std::make_shared<AnimationController>();
  controller->states.push_back({"wait", 0.2f, true, 1, {}, {}});
  controller->states[0].tracks.push_back({"list", AnimationTrack::Target::Alpha, "", "", {Curve::Linear(0, 0, 0.2f, 1)}});
  controller->defaultState = 0;
  canvas->AddComponent<Animator>()->SetController(controller);
  SceneObject* list = Add<ImageGraphic>("list", canvas, {}, {200, 200})->sceneObject();
  list->AddComponent<Mask>();
  auto* scroll = list->AddComponent<ScrollRect>();
  scroll->content = Add<RectTransform>("content", list, {}, {200, 1000});
  scroll->verticalScrollbar = Add<Scrollbar>("bar", canvas, {110, 0}, {20, 200});
  scroll->verticalScrollbar->handleRect = Add<RectTransform>("handle", scroll->verticalScrollbar->sceneObject(), {}, {20, 0});
  Add<TextGraphic>("text", scroll->content->sceneObject(), {}, {100, 40})->SetText("Kick-off <b>開始</b>");
  Add<TextMesh>("mesh", canvas, {}, {100, 40})->SetText("Kick-off <color=#ff0000>開始</color>");

  Vector2 at = Drag({0, -50}, {0, 1}, 20);
  int64_t before = 0;
  for (int i = 0; i < 40; i++) {
    // The lists have their room after the first time.
    if (i == 20) before = Allocations();
    // Ten moves up and ten down bring the finger back, so rounds 20 to 39 repeat the path of
    // rounds 0 to 19 and need no room those did not.
    Touch(TouchPhase::Moved, at += {0, i % 20 < 10 ? 1.0f : -1.0f});
  }
  EXPECT_EQ(Allocations() - before, 0);
}
