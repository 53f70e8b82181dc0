/*
 * Packs two texts in memory and takes them through one loader, from the asynchronous load of the
 * bundle to its unload. Later loads by the same name share the first one's bundle, and each adds a
 * user. The assets are read while the bundle lives, and once the last user has gone the asset and
 * the bundle must both be dead.
 */
#include "assets/AssetBundleLoader.h"

#include "engine/Resources.h"
#include "engine/World.h"

#include <gtest/gtest.h>

using namespace Orvane::AssetBundle;

TEST(AssetBundleLoaderTest, BundlesAreSharedAndGoWithTheirLastUser) {
  engine::World world;
  EXPECT_EQ(AssetBundleLoader::Instance(), nullptr);
  engine::SceneObject* object = world.scene().Create("loader");
  AssetBundleLoader* loader = object->AddComponent<AssetBundleLoader>();
  ASSERT_EQ(AssetBundleLoader::Instance(), loader);
  const engine::AssetBundle::File files[] = {{"texts/a.txt", "A"}, {"texts/b.txt", "B"}};
  const auto bytes = engine::AssetBundle::Pack(files);

  const auto first = loader->LoadFromBinaryAsync("x", bytes);
  EXPECT_EQ(loader->LoadFromBinaryAsync("x", bytes), first) << "the same load";
  EXPECT_FALSE(first->isDone);
  world.Step(0, 2);
  ASSERT_TRUE(first->isDone);
  const AssetBundleResource x = first->assetBundleResource();
  EXPECT_EQ(loader->LoadFromFile("x"), x);
  EXPECT_EQ(loader->LoadFromBinary("broken", {1, 2, 3}), nullptr);
  EXPECT_EQ(loader->LoadFromBinary("wrong sum", bytes, 1), nullptr);

  const auto asset = loader->LoadAssetAsync(x, "a");
  EXPECT_LT(asset->progress(), 1);
  world.Step(0, 2);
  ASSERT_TRUE(asset->isDone);
  EXPECT_EQ(asset->progress(), 1);
  EXPECT_EQ(std::dynamic_pointer_cast<engine::TextAsset>(asset->asset())->text, "A");
  EXPECT_EQ(loader->LoadAsset(x, "a"), asset->asset());
  EXPECT_EQ(loader->LoadAsset(x, "none"), nullptr);
  EXPECT_EQ(loader->LoadAllAssets(x).size(), 2u);
  EXPECT_EQ(loader->LoadAllAssetsAsync(nullptr)->assets().size(), 0u);

  // Three users. Calls within one wait take one user away.
  for (int user = 3; user > 0; --user) {
    EXPECT_TRUE(x->isValid());
    // The wait ends at the second step after the latest Unload. The second call comes one step
    // into the first call's wait, so the bundle is still valid after two steps and the user goes
    // at the third.
    loader->Unload(x);
    world.Step(0, 1);
    loader->Unload(x);
    world.Step(0, 1);
    EXPECT_TRUE(x->isValid()) << "the wait began anew";
    world.Step(0, 1);
  }
  EXPECT_FALSE(x->isValid());
  EXPECT_TRUE(asset->asset()->destroyed());
  EXPECT_EQ(loader->LoadAsset(x, "a"), nullptr);
}
