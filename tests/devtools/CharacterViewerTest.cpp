/*
 * Drives a character viewer in a world stepped by hand: prefabs and the pedestal switch are set as
 * fields, and their effect is looked up in the scene after the next Step. The body hangs on
 * null_figure, the head on the body's Head bone, and the head has to outlive a change of body.
 */
#include "devtools/CharacterViewer.h"

#include "engine/Resources.h"
#include "engine/Template.h"
#include "engine/World.h"
#include "framework/Object.h"

#include <gtest/gtest.h>

using namespace Orvane;
using engine::SceneObject;

TEST(CharacterViewerTest, AnotherBodyKeepsWhatHangsOnTheFigure) {
  engine::World world;
  const auto load = [](const char* name) { return engine::Resources::Get().Load<engine::Template>(name); };
  SceneObject* stand = world.scene().Create("stand");
  auto* viewer = stand->AddComponent<CharacterViewer>();
  viewer->bodyPrefab = load("ModelPrefabs/Players/Bodies/body_01");
  viewer->headPrefab = load("ModelPrefabs/Trials/arm");
  world.Step(1, 1);
  const SceneObject* hook = Object::FindChildObject("null_figure", stand);
  ASSERT_NE(hook, nullptr);
  ASSERT_EQ(hook->childCount(), 1);
  SceneObject* body = hook->child(0);
  SceneObject* bone = Object::FindChildObject("Head", body);
  ASSERT_EQ(bone->childCount(), 1);
  SceneObject* head = bone->child(0);
  EXPECT_GT(hook->localPosition().y, 0);

  viewer->bodyPrefab = load("ModelPrefabs/Trials/figure");
  viewer->shownPedestal = false;
  world.Step(1, 1);
  EXPECT_EQ(hook->childCount(), 1);
  EXPECT_NE(hook->child(0), body);
  // head was taken before the swap, so this needs the same object to be kept, not destroyed with
  // the old body.
  EXPECT_TRUE(head->IsChildOf(stand));
  EXPECT_EQ(hook->localPosition().y, 0);
  viewer->bodyPrefab = load("ModelPrefabs/Players/Bodies/body_01");
  world.Step(1, 1);
  EXPECT_EQ(head->parent()->name(), "Head");
}
