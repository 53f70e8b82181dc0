#include "assets/ResourceLoader.h"

#include "graphics/ModelFixture.h"

using namespace Orvane;

namespace {

using ResourceLoaderTest = DrawablesTest;

// Many screens wait until nothing loads at all, whoever has asked for it.
TEST_F(ResourceLoaderTest, WhatCannotBeLoadedHoldsNobodyUp) {
  using Type = ResourceLoader::RsType;
  SetContent({{"Lost/cut.json", "{"}, {"Lost/empty.png", ""}});
  world.reportError = [](std::string_view) {};
  ResourceLoader* loader = ResourceLoader::GetInstance();
  for (int32_t type = +Type::Prefab; type <= +Type::AssetList; ++type)
    for (const char* name : {"Lost/none", "Lost/cut", "Lost/empty", "http://127.0.0.1:1/lost.png"}) loader->AddRsInfo(Type(type), name, owner);
  EXPECT_TRUE(loader->IsLoading() && loader->IsLoading(owner));
  for (int i = 0; i < 300 && loader->IsLoading(); ++i) world.Step(1, 1);
  EXPECT_FALSE(loader->IsLoading());
  EXPECT_EQ(Resource::GetInstance()->GetNumRsObject(), 0);
}

}  // namespace
