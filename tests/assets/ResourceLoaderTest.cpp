/*
 * Checks that loads come to an end, whether they succeed, fail or change owner on the way, and
 * that only finished objects can be fetched. Tests ask for a file through ResourceLoader or
 * straight from the Resource store on behalf of an owner task, step the world until loading is
 * over, and then look the object up in the store. Both are singletons that count loads from every
 * side, so a single one that hangs would show in the overall IsLoading. Content comes from the
 * fixture's folder, from the download cache or from a local server.
 */
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"

#include "HttpServer.h"
#include "assets/AssetBundleDecodeStream.h"
#include "assets/AssetFile.h"
#include "engine/Encoding.h"
#include "engine/Texture.h"
#include "graphics/ModelFixture.h"
#include "partner/StoredFiles.h"

using namespace Orvane;

namespace {

using ResourceLoaderTest = DrawablesTest;

/// In pieces, so that it loads for some frames.
HttpServer::Reply SendPicture(const HttpServer::Request&) {
  const engine::Bytes png = *engine::FromBase64(
      "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==");
  // The pauses keep the answer open for some 40 ms or more, time enough for the web tests below to
  // change or add owners while it is still under way.
  return {.body = std::string(png.begin(), png.end()), .pieces = 5, .pauseMilliseconds = 10};
}

// Many screens wait until nothing loads at all, whoever has asked for it.
TEST_F(ResourceLoaderTest, WhatCannotBeLoadedHoldsNobodyUp) {
  using Type = ResourceLoader::RsType;
  // These are two of four ways to fail: a JSON file cut short and an empty image. "Lost/none" does
  // not exist, and the web address is one where no server is expected.
  SetContent({{"Lost/cut.json", "{"}, {"Lost/empty.png", ""}});
  world.reportError = [](std::string_view) {};
  ResourceLoader* loader = ResourceLoader::GetInstance();
  // Walks the enum by number, so the types between Prefab and AssetList have to follow one another
  // without gaps.
  for (int32_t type = +Type::Prefab; type <= +Type::AssetList; ++type)
    for (const char* name : {"Lost/none", "Lost/cut", "Lost/empty", "http://127.0.0.1:1/lost.png"})
      loader->AddRsInfo(Type(type), name, owner);
  EXPECT_TRUE(loader->IsLoading() && loader->IsLoading(owner));
  // The limit of 300 steps turns a load that never ends into a failed check instead of a hanging
  // test.
  for (int i = 0; i < 300 && loader->IsLoading(); ++i) world.Step(1, 1);
  EXPECT_FALSE(loader->IsLoading());
  // Failed loads must not leave empty entries behind in the store.
  EXPECT_EQ(Resource::GetInstance()->GetNumRsObject(), 0);
}

// Workers draw pictures while the game goes on; nobody gets one that is not whole.
TEST_F(ResourceLoaderTest, APictureHasLoadedOnceItIsDrawn) {
  const std::string picture = R"({"size": [600, 20], "shapes": [{"color": "#FF0000"}]})";
  SetContent({{"Textures/kept.picture.json", picture}, {"Textures/left.picture.json", picture}});
  Resource* store = Resource::GetInstance();
  const auto kept = store->LoadRsTextureAsync("Textures/kept", owner), left = store->LoadRsTextureAsync("Textures/left", owner);
  ASSERT_TRUE(kept != nullptr && left != nullptr);
  EXPECT_TRUE(kept->IsLoading());
  // The object exists and is loading, yet the lookup gives null until the drawing is complete.
  EXPECT_EQ(store->GetRsTexture("Textures/kept"), nullptr);
  // Let go while its drawing may still be running; the result must not bring the entry back.
  store->UnloadRsObject("Textures/left", owner);
  world.Step(2, 2);
  ASSERT_NE(store->GetRsTexture("Textures/kept"), nullptr);
  EXPECT_EQ(store->GetRsTexture("Textures/kept")->GetTexture()->GetPixel(600, 20), engine::Color(1, 0, 0, 1));
  EXPECT_EQ(store->GetNumRsObject(), 1) << "who has let go of it meanwhile keeps nothing";
}

TEST_F(ResourceLoaderTest, ADownloadedPictureIsATextureToo) {
  constexpr std::string_view NAME = "Textures/fetched";
  const engine::AssetBundle::File file("Textures/fetched.picture.json",
                                       R"({"size": [20, 20], "shapes": [{"color": "#FF0000"}]})");
  // This has to be the very path the loader derives from NAME: the cache folder for expansions,
  // the hashed name and the extension for encoded files. The picture is not in the content folder,
  // so it can only come from here.
  const std::string path = AssetFile::GetTemporaryCacheDirectoryName(AssetFile::AssetBundleType::Expansion, true) +
                           AssetFile::AddExtensionOfAssetEncode(AssetFile::MakeHashCodeFileName(NAME));
  KvSystem::StoredFiles::Write(path, AssetBundleDecodeStream::Wrap(NAME, 1, {}, engine::AssetBundle::Pack({&file, 1})));
  ResourceLoader::GetInstance()->LoadRsTexture(NAME, owner);
  for (int i = 0; i < 300 && ResourceLoader::GetInstance()->IsLoading(); ++i) world.Step(1, 1);
  // Deleted before the assertions, as a failing ASSERT returns at once and would leave the file to
  // later tests.
  engine::Files::Delete(path);
  const auto loaded = Resource::GetInstance()->GetRsTexture(NAME);
  ASSERT_TRUE(loaded != nullptr && loaded->GetTexture() != nullptr);
  EXPECT_EQ(loaded->GetTexture()->GetPixel(10, 10), engine::Color(1, 0, 0, 1));
}

TEST_F(ResourceLoaderTest, AWebPictureIsFetchedForWhoeverComesAsTheLastOwnerGoes) {
  HttpServer server(SendPicture);
  const std::string address = server.Url("/banner.png");
  Resource* store = Resource::GetInstance();
  ResourceLoader* loader = ResourceLoader::GetInstance();
  Task* next = TaskManager::GetInstance()->Add(MakeTask<Task>());
  loader->LoadRsExternalTexture(address, owner);
  while (server.requests().empty()) world.Step(1, 1);
  store->UnloadRsObject(address, owner);
  // The request has already reached the server, and no step lies between the old owner's leaving
  // and the new one's coming. The picture must still arrive, and the dropped load must not mark
  // the address as failed.
  loader->LoadRsExternalTexture(address, next);
  while (loader->IsLoading()) world.Step(1, 1);
  ASSERT_NE(store->GetRsExternalTexture(address), nullptr);
  EXPECT_NE(store->GetRsExternalTexture(address)->GetTexture(), nullptr);
  EXPECT_FALSE(store->HasFailed(address));
}

// A bundle may load for others, as what theirs need.
TEST_F(ResourceLoaderTest, WhoeverAsksForWhatLoadsForOthersWaitsToo) {
  HttpServer server(SendPicture);
  const std::string address = server.Url("/banner.png");
  Resource* store = Resource::GetInstance();
  ResourceLoader* loader = ResourceLoader::GetInstance();
  store->LoadRsExternalTextureAsync(address, TaskManager::GetInstance()->Add(MakeTask<Task>()));
  // The load was started at the store for another task, not through the loader. If joining it did
  // not count as loading for this owner, the loop below would end at once and the picture would be
  // missing.
  loader->LoadRsExternalTexture(address, owner);
  while (loader->IsLoading(owner)) world.Step(1, 1);
  EXPECT_NE(store->GetRsExternalTexture(address), nullptr);
}

}  // namespace
