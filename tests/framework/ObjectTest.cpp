/*
 * Checks how objects are found in a small tree by name or component, downwards and upwards, and
 * how JSON text becomes lists and records and back. The tree holds two objects named "b" at
 * different depths, which makes the search order visible.
 */
#include "framework/Object.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "framework/JsonHelper.h"
#include "framework/SystemConfig.h"

using namespace Orvane;

using engine::SceneObject;

TEST(ObjectTest, Searches) {
  engine::World world;
  SceneObject* root = world.scene().Create("r");
  SceneObject* first = world.scene().Create("a", root);
  SceneObject* deep = world.scene().Create("b", first);
  SceneObject* direct = world.scene().Create("b", root);
  deep->AddComponent<SystemConfig>();

  EXPECT_EQ(deep, Object::FindChildObject("b", root)) << "a child's own tree comes first";
  // A depth of 1 stops at the direct children, so the deeper "b" is passed over; a depth of 0
  // looks at nothing.
  EXPECT_EQ(direct, Object::FindChildObject("b", root, 1));
  EXPECT_EQ(nullptr, Object::FindChildObject("b", root, 0));
  EXPECT_EQ(nullptr, Object::FindChildObject("r", root));
  EXPECT_EQ(deep, Object::FindChildObject<SystemConfig>(root)->sceneObject());
  EXPECT_EQ(nullptr, Object::FindChildObject<SystemConfig>(deep));
  EXPECT_EQ(root, Object::FindParentObject("r", deep));
  EXPECT_EQ(nullptr, Object::FindParentObject("b", deep)) << "never the start itself";
  EXPECT_EQ(nullptr, Object::FindParentObject<SystemConfig>(deep));
  // The path runs from the top down to the object itself and ends in a slash.
  EXPECT_EQ("r/a/b/", Object::FindObjectPath(deep));
}

TEST(JsonHelperTest, ListsAndRecords) {
  EXPECT_EQ((std::vector<int32_t>{1, 2, 3}), JsonHelper::ToList<int32_t>("[1,2,3]"));
  // Unknown keys are skipped, and a field the text leaves out keeps its default, here 100.
  const auto scroll = JsonHelper::ToObject<SystemConfig::Scroll>(R"({"dragThreshold": 9, "unknown": 1})");
  EXPECT_EQ(9, scroll.dragThreshold);
  EXPECT_EQ(100, scroll.fixedVelocity);
  SystemConfig::Layer layer;
  EXPECT_EQ(R"({"default2D":8,"default3D":0,"defaultMenu":9,"defaultLetterBoxMask":5})", JsonHelper::ToJson(layer));
  EXPECT_THROW(JsonHelper::ToObject<SystemConfig::Scroll>("{"), std::invalid_argument);
  // Valid JSON of the wrong shape throws the same exception as broken JSON.
  EXPECT_THROW(JsonHelper::ToList<int32_t>("{}"), std::invalid_argument);
}
