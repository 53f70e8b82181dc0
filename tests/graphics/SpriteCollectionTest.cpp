/*
 * Rebuilds a sprite collection over a larger texture and checks that the sprites keep their bounds
 * while their rects follow the new texture.
 */
#include "graphics/SpriteCollection.h"

#include "engine/Image.h"
#include "engine/Picture.h"
#include "engine/World.h"

#include <gtest/gtest.h>

using namespace Orvane;
using engine::Rect;

TEST(SpriteCollectionTest, AnotherTextureShowsTheWholePictureAsLargeAsBefore) {
  engine::World world;
  engine::SceneObject* object = world.scene().Create("part");
  auto* collection = object->AddComponent<SpriteCollection>();
  const auto sheet = std::make_shared<engine::Texture2D>(64, 64);
  collection->mainTexture = sheet;
  // This image does not take the sheet as its texture, so its rect is expected to cover the whole
  // new one.
  collection->AddSprite(engine::Picture{.size = {32, 32}}.MakeImage("drawn"));
  collection->AddSprite(std::make_shared<engine::Image>(sheet, Rect{32, 0, 32, 32}));
  collection->sprites.back()->name = "cut";

  const auto texture = std::make_shared<engine::Texture2D>(256, 256);
  const SpriteCollection* rebuilt = RebuildCollection(*object, collection, texture);
  // "cut" scales with the sheet: 256 / 64 is 4, so x 32 becomes 128 and the 32 by 32 size becomes
  // 128 by 128.
  for (const auto& [name, rect] : {std::pair{"drawn", Rect{0, 0, 256, 256}}, {"cut", Rect{128, 0, 128, 128}}}) {
    SCOPED_TRACE(name);
    EXPECT_EQ(rebuilt->GetSprite(name)->texture, texture);
    EXPECT_EQ(rebuilt->GetSprite(name)->rect, rect);
    EXPECT_EQ(rebuilt->GetSprite(name)->bounds(), collection->GetSprite(name)->bounds());
  }
}
