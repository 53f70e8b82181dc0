// Flyers and comics for the loading screen, from a server that also lies.
#include "HttpServer.h"
#include "assets/AssetFile.h"
#include "assets/PublishedPictures.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "partner/AssetBackend.h"
#include "partner/Futures.h"

#include <gtest/gtest.h>

using namespace Orvane;
namespace Files = engine::Files;

namespace {

/// 2026-02-11 12:00 at UTC+9, a Wednesday in week 7.
constexpr int64_t NOW = 1770778800;

// The texture is encoded just as it was created, so tests tell pictures apart by their size alone.
std::string Picture(int width, int height) {
  const auto png = engine::Texture2D(width, height).EncodeToPng();
  return {png.begin(), png.end()};
}

class PublishedPicturesTest : public testing::Test {
 protected:
  // The cache folder outlives a test, so it is emptied before and after each one; a leftover
  // picture would change the request counts below. The clock is fixed as well, because open dates
  // and the week's page depend on it.
  PublishedPicturesTest() {
    Files::DeleteFolder(Cache());
    Work().SetUnixTime(NOW);
    KvSystem::AssetBackend::GetInstance().AskAssetBaseUrl = [this] {
      return KvSystem::Futures::Return(KvSystem::AssetBackend::BaseUrlReply{server.Url("/assets/1.2"), "1.2"});
    };
  }
  ~PublishedPicturesTest() override { Files::DeleteFolder(Cache()); }

  static std::string Cache() { return AssetFile::GetTemporaryCacheDirectoryName(true); }
  // The query is cut off before the lookup, so pages holds bare paths; without a '?' find gives
  // npos and substr keeps the whole path. Only paths with ".png" get pictureLength, so the JSON
  // lists arrive with their true length even while a test lies about pictures.
  HttpServer::Reply Answer(const HttpServer::Request& request) {
    const auto found = pages.find(request.path.substr(0, request.path.find('?')));
    if (found == pages.end()) return {.status = 404};
    return {.body = found->second, .length = request.path.find(".png") != request.path.npos ? pictureLength : -1};
  }
  // Gives the number of requests this one load has caused, as the difference before and after. It
  // steps the world until the task is done, so a load that never ends would hang here.
  size_t Load(PublishedPictures& task) {
    const size_t before = server.requests().size();
    task.Load();
    while (task.IsLoading()) world.Step(1, 1);
    return server.requests().size() - before;
  }

  engine::World world;
  // The bodies by path, which a test may swap between two loads to play a change on the server.
  std::map<std::string, std::string> pages;
  int64_t pictureLength = -1;  ///< as the server announces it: -1 the truth, -2 not at all
  // Declared last, so it is destroyed before the members its handler reads.
  HttpServer server{[this](const auto& request) { return Answer(request); }};
};

}  // namespace

TEST_F(PublishedPicturesTest, FlyersAreFetchedOnceAndShownInTurn) {
  // Only IDs 1 and 2 may be fetched on the day set by NOW. ID 3 leads out of the folder, ID 4
  // opens nine days later and ID 5 has an empty close date; its picture is served all the same, so
  // only the request count shows that it was left out.
  pages = {{"/assets/static/flyer/revision.json", R"({"datas": [
              {"ID": 1, "openDate": "2026/02/01", "closeDate": "2026/03/01", "path": "a.png", "revision": "1"},
              {"ID": 2, "openDate": "2026/02/01", "closeDate": "2026/03/01", "path": "bold.png", "revision": "1"},
              {"ID": 3, "openDate": "2026/02/01", "closeDate": "2026/03/01", "path": "../../secret.png", "revision": "1"},
              {"ID": 4, "openDate": "2026/02/20", "closeDate": "2026/03/01", "path": "later.png", "revision": "1"},
              {"ID": 5, "openDate": "2026/02/01", "closeDate": "", "path": "old.png", "revision": "1"}]})"},
           {"/assets/static/flyer/a.png", Picture(400, 400)}, {"/assets/static/flyer/bold.png", Picture(400, 500)},
           {"/assets/static/flyer/old.png", Picture(400, 400)}};
  // Planted before the first load, which has to delete it although no entry in the list names it.
  const std::string expired = Cache() + "1543627110/old.dat";
  Files::CreateFolder(Cache() + "1543627110");
  Files::Write(expired, "an old flyer");

  FlyerDownloader* flyers = TaskManager::GetInstance()->Add(MakeTask<FlyerDownloader>());
  world.Step(2, 1);
  EXPECT_EQ(Load(*flyers), 3u) << "the list and two pictures";
  ASSERT_NE(flyers->GetDownloadedTexture(), nullptr);
  EXPECT_EQ(flyers->GetLastSavedTexture(), nullptr);
  EXPECT_FALSE(Files::Exists(expired));
  EXPECT_EQ(Files::List(Cache()).size(), 2u);

  // Cached ones take turns, until all have been seen and the round begins anew.
  for (const auto& seen : {std::vector{1}, std::vector{1, 2}, std::vector<int32_t>()}) {
    // One request is the list itself; the pictures now come from the cache.
    EXPECT_EQ(Load(*flyers), 1u);
    EXPECT_EQ(flyers->GetShownIDList(), seen);
    // The shown list goes back into the save data by hand, so that the next load goes on from it:
    // {1}, then {1, 2}, then an empty list as both have had their turn.
    Work().flyerSaveData->config.shownIDList = flyers->GetShownIDList();
  }
  EXPECT_TRUE(flyers->IsClearShownIDList());
  // A second object reads what was stored, so this does not pass on values that are merely in
  // memory.
  FlyerSaveData saved;
  ASSERT_TRUE(saved.Load());
  EXPECT_EQ(saved.config.saveInfoList.size(), 2u);
}

TEST_F(PublishedPicturesTest, TheyLieBesideTheFolderOfTheAssetsOrOnTheHostItself) {
  // The last segment of the base address gives way to "static": "/assets/1.2" leads to
  // "/assets/static/flyer/", while "/1.2" and an empty path both lead to "/static/flyer/".
  for (const auto& [address, folder] : {std::pair<std::string, std::string>{"/assets/1.2", "/assets/"}, {"/1.2", "/"}, {"", "/"}}) {
    KvSystem::AssetBackend::GetInstance().AskAssetBaseUrl = [&] {
      return KvSystem::Futures::Return(KvSystem::AssetBackend::BaseUrlReply{server.Url(address), "1.2"});
    };
    PublishedPictures* flyers = TaskManager::GetInstance()->Add(MakeTask<FlyerDownloader>());
    world.Step(2, 1);
    // No pages are set in this test, so the list is answered with 404 and the load ends after that
    // single request.
    ASSERT_EQ(Load(*flyers), 1u) << address;
    // Only the start is compared, since a query may follow the file name.
    EXPECT_TRUE(server.requests().back().path.starts_with(folder + "static/flyer/revision.json")) << address;
    flyers->Exit();
  }
}

TEST_F(PublishedPicturesTest, AGameThatStartsAnewKeepsWhatHasBeenSeen) {
  // The address stays unanswered until the task has left and the work area is new. A load that
  // resumed then and saved from the new work area would replace the stored {7}.
  const KvSystem::FutureCompletionSource<KvSystem::AssetBackend::BaseUrlReply> told;
  KvSystem::AssetBackend::GetInstance().AskAssetBaseUrl = [&] { return told.Future; };
  Work().flyerSaveData->config.shownIDList = {7};
  ASSERT_TRUE(Work().flyerSaveData->Save(false));
  PublishedPictures* flyers = TaskManager::GetInstance()->Add(MakeTask<FlyerDownloader>());
  world.Step(2, 1);
  flyers->Load();
  world.Step(3, 3);
  flyers->Exit();
  RenewWork();
  told.SetResult({server.Url("/assets/1.2"), "1.2"});
  world.Step(10, 10);
  FlyerSaveData saved;
  ASSERT_TRUE(saved.Load());
  EXPECT_EQ(saved.config.shownIDList, std::vector<int32_t>{7});
}

TEST_F(PublishedPicturesTest, TheComicOfTheWeekIsFetchedAgainWhenItHasChanged) {
  // Weeks start on Monday and the one holding January 1 is week 1, however short. 2023 began on a
  // Sunday, so January 2 is already week 2; 2012 was a leap year that also began on a Sunday, so
  // its last day, a Monday, falls in week 54.
  const struct { int32_t date, week; } weeks[] = {
      {20180101, 1}, {20180108, 2}, {20230101, 1}, {20230102, 2}, {20260211, 7}, {20121231, 54}};
  for (const auto& c : weeks) EXPECT_EQ(MangaDownloader::GetWeekNo(c.date), c.week) << c.date;

  pages = {{"/assets/static/manga/revision.json", R"({"revision": "r1"})"},
           {"/assets/static/manga/2026/2026_07.png", Picture(400, 400)}};
  MangaDownloader* manga = TaskManager::GetInstance()->Add(MakeTask<MangaDownloader>());
  world.Step(2, 1);
  EXPECT_EQ(Load(*manga), 2u);
  ASSERT_NE(manga->GetDownloadedTexture(), nullptr);
  // The revision is still "r1", so just the revision file is asked for and the page comes from the
  // cache.
  EXPECT_EQ(Load(*manga), 1u);
  EXPECT_NE(manga->GetDownloadedTexture(), nullptr);
  pages["/assets/static/manga/revision.json"] = R"({"revision": "r2"})";
  EXPECT_EQ(Load(*manga), 2u);
  EXPECT_EQ(Work().mangaSaveData->mangaRevision, "r2");

  // Without its length nobody knows whether a page is whole, and one of 300 MB has no place anywhere.
  pages["/assets/static/manga/revision.json"] = R"({"revision": "r3"})";
  // Both times the page is refused: the earlier one remains as the last saved and the stored
  // revision stays "r2", so "r3" still counts as new at the next load.
  for (const int64_t length : {-2, 300'000'000}) {
    pictureLength = length;
    Load(*manga);
    EXPECT_EQ(manga->GetDownloadedTexture(), nullptr);
    EXPECT_NE(manga->GetLastSavedTexture(), nullptr);
    EXPECT_EQ(Work().mangaSaveData->mangaRevision, "r2");
  }
  pictureLength = -1;

  // A file that shows nothing is no comic, and an unreachable page leaves the one that is there.
  pages["/assets/static/manga/2026/2026_07.png"] = Picture(100, 100);
  pages["/assets/static/manga/revision.json"] = R"({"revision": "r3"})";
  Load(*manga);
  EXPECT_EQ(manga->GetDownloadedTexture(), nullptr);
  // This page arrives whole, but at 100 by 100 instead of 400 by 400. Unlike a refused length, it
  // costs the saved page too, and the cache ends up empty.
  EXPECT_TRUE(Files::List(Cache()).empty());
}
