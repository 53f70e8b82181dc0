// New content from the server to the cache: whole, cut off, broken, slow and lying downloads.
#include "HttpServer.h"
#include "assets/AssetBundleDecodeStream.h"
#include "assets/AssetBundleDownloader.h"
#include "assets/AssetBundleManager.h"
#include "assets/AssetFile.h"
#include "assets/AssetListSaveData.h"
#include "assets/AssetPacker.h"
#include "assets/RsKinds.h"
#include "engine/Device.h"
#include "engine/Json.h"
#include "engine/SoundSheet.h"
#include "engine/World.h"
#include "framework/GameTime.h"
#include "framework/StartingObject.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "partner/Futures.h"
#include "partner/StoredFiles.h"
#include "ui/MenuSprite.h"

#include <gtest/gtest.h>
#include <mutex>
#include <sys/wait.h>
#include <unistd.h>

using namespace Orvane;
namespace Files = engine::Files;

namespace {

// The server's folder android/1.2/ and the list name assetlist_android_1_2 are written out below,
// so a new value here needs both changed.
constexpr const char* VERSION = "1.2";
using Groups = std::vector<AssetGroup>;
const Groups ALL{AssetGroup::Necessary, AssetGroup::General, AssetGroup::Expansion, AssetGroup::Prioritize, AssetGroup::Unknown};

/// A sound file of one value. Its header leaves the length to the end of the file.
std::string Recording(float seconds, char value) {
  // The header holds zero bytes, so its length of 24 is given outright. After it come two bytes a
  // sample: 0.5 seconds make 22050 samples, or 44100 bytes.
  constexpr char HEADER[] = ".snd\0\0\0\x18\xFF\xFF\xFF\xFF\0\0\0\x03\0\0\xAC\x44\0\0\0\x01";
  return std::string(HEADER, 24) + std::string(static_cast<size_t>(seconds * 44100) * 2, value);
}

/// A game that knows nothing but its asset road.
struct Program {
  explicit Program(AssetListReply reply, std::unique_ptr<engine::ClockSource> clock = nullptr)
      : world(std::move(clock)), list(std::move(reply)) {
    KvSystem::AssetBackend::GetInstance().AskAssetList = [this](const std::string& name, auto) {
      EXPECT_EQ(name, "assetlist_android_1_2");
      ++asked;
      return KvSystem::Futures::Return(list);
    };
    engine::SceneObject* start = world.scene().Create("K4");
    start->AddComponent<SystemConfig>();
    start->AddComponent<StartingObject>();
    world.Step(1, 1);
    Work().assetVersion = VERSION;
    Work().assetBundle = manager = TaskManager::GetInstance()->Add(MakeTask<AssetBundleManager>());
    Work().assetDownloader = downloader = TaskManager::GetInstance()->Add(MakeTask<AssetBundleDownloader>());
    world.Step(2, 1);
  }

  template <class F>
  void StepWhile(F busy, int ticks = 3000) {
    // Fails when the last tick is used up, even if that one ended the work. With ticks at 3,
    // busy() must turn false after at most two steps. The ASSERT leaves only this function, not
    // the test.
    for (; busy() && ticks > 0; --ticks) world.Step(1, 1);
    ASSERT_GT(ticks, 0) << "it does not end";
  }
  /// Answers how many files are missing.
  int32_t Update() {
    manager->AssetListUpdate(false);
    StepWhile([this] { return manager->IsUpdating(); });
    return manager->GetMaxOfUpdateFiles(ALL);
  }
  /// Answers how many dialogs told of a failure. Each is read and then closed.
  int Download(const std::function<void()>& read = nullptr) {
    int dialogs = 0;
    bool reading = false;
    downloader->Download(manager->GetUpdatedAssetInfoList(ALL), -1);
    StepWhile([&] {
      MenuSprite* dialog = FindDialog();
      // read runs before the button is pressed, so a test can check the error and mend its cause
      // ahead of the next try. An empty read throws, which makes an unexpected dialog fail the
      // test.
      if (dialog != nullptr && !std::exchange(reading, true)) ++dialogs, read();
      if (dialog != nullptr) dialog->SetButtonStatus(ButtonStatus::Decided, "button_ok");
      else reading = false;
      return downloader->IsProcessing();
    });
    return dialogs;
  }
  static MenuSprite* FindDialog() {
    for (MenuSprite* sprite : MenuSprite::GetMenuSpriteList())
      if (sprite != nullptr && sprite->GetName() == "SystemOKDialog" && sprite->IsShown()) return sprite;
    return nullptr;
  }

  engine::World world;
  AssetListReply list;
  int asked = 0;
  AssetBundleManager* manager;
  AssetBundleDownloader* downloader;
};

class AssetRoadTest : public testing::Test {
 protected:
  void SetUp() override {
    Files::DeleteFolder(Cache());
    Files::DeleteFolder(shop);
    // Numbers divisible by 3 go to Generals: 0, 3, 6 and 9, so 4 files there and 8 in Necessaries.
    // Each holds about i * 3000 bytes, so the sizes run from 6 bytes to some 33000.
    for (int i = 0; i < 12; ++i) {
      const std::string name = (i % 3 ? "Necessaries/Texts/t" : "Generals/Texts/t") + std::to_string(i) + ".txt";
      KvSystem::StoredFiles::Write(shop + "content/" + name,
                                   "text " + std::to_string(i) + std::string(static_cast<size_t>(i) * 3000, 'x'));
    }
    KvSystem::StoredFiles::Write(shop + "content/Sounds/BGM_1.acb", R"({"cues": [
      {"id": 1, "name": "Theme", "file": "theme.au"}, {"id": 2, "name": "Tone", "tone": "sine A4"}, {"id": 3, "name": "March", "file": "march.au"}]})");
    KvSystem::StoredFiles::Write(shop + "content/Sounds/theme.au", Recording(0.5f, 'a'));
    KvSystem::StoredFiles::Write(shop + "content/Sounds/march.au", Recording(0.25f, 'b'));
    KvSystem::StoredFiles::Write(shop + "content/Texts/all.json", R"({"first": "Texts/t1", "others": ["Texts/t2", "none"]})");
    // Twelve texts, the JSON file and two files for BGM_1 make 15. The two recordings go into the
    // sound files and are not counted on their own.
    ASSERT_EQ(AssetPacker::Pack(shop + "content", shop + "packed", {VERSION, server.Url(""), 1700000000}), NUM_FILES);
    const auto json = engine::Json::ReadFile(shop + "packed/assetlist_android_1_2.data.json");
    ASSERT_TRUE(json);
    list.BaseUrl = (*json)["base_url"].AsText();
    list.AssetVersion = "r1";
    for (const engine::Json& row : (*json)["files"].Items())
      list.Files.push_back({row["file"].AsText(), row["hash_value"].AsText(), row["last_updated_at"].AsInteger()});
  }
  void TearDown() override {
    Files::DeleteFolder(Cache());
    Files::DeleteFolder(shop);
  }

  HttpServer::Reply Answer(const HttpServer::Request& request) {
    const auto body = Files::ReadText(shop + "packed" + request.path);
    HttpServer::Reply reply = body ? HttpServer::Reply{.body = *body} : HttpServer::Reply{.status = 404};
    // Replies are made while a test may be swapping spoil, so both sides take the lock. It is held
    // during the call, which means that once SetSpoil returns, no reply is still being changed by
    // the old function.
    std::lock_guard lock(f_lock);
    if (spoil) spoil(request, reply);
    return reply;
  }
  void SetSpoil(std::function<void(const HttpServer::Request&, HttpServer::Reply&)> change) {
    std::lock_guard lock(f_lock);
    spoil = std::move(change);
  }

  static std::string Cache() { return AssetFile::GetTemporaryCacheDirectoryName(true); }
  /// The files whose content is that of the server.
  int CountWhole() const {
    int whole = 0;
    for (const std::string& path : Files::List(Cache())) {
      // What is still arriving may have its name only for a moment.
      const auto kept = Files::Read(path);
      // The cache uses the same relative paths as the server's folder. kept is tested first
      // because two failed reads would compare equal, and a vanished file that the server does not
      // have would count.
      whole += kept && kept == Files::Read(shop + "packed/android/1.2/" + path.substr(Cache().size()));
    }
    return whole;
  }

  static constexpr int32_t NUM_FILES = 15;
  const std::string shop = File::GetFilePath("", "shop/");
  AssetListReply list;
  std::function<void(const HttpServer::Request&, HttpServer::Reply&)> spoil;
  std::mutex f_lock;
  // Declared last, so it is built after and destroyed before the lock, the spoil function and the
  // paths its handler uses.
  HttpServer server{[this](const HttpServer::Request& request) { return Answer(request); }};
};

}  // namespace

TEST_F(AssetRoadTest, BringsEveryFileAndAsksForNoneAgain) {
  {
    Program game(list);
    EXPECT_EQ(game.Update(), NUM_FILES);
    EXPECT_EQ(game.manager->updateTime, 1700000000);
    EXPECT_EQ(game.manager->GetMaxOfUpdateFiles({AssetGroup::General}), 4);
    // Without the words in front, the texts alone have 3000 times the sum of 0 to 11, which is
    // 3000 * 66 = 198000 bytes.
    EXPECT_GT(game.manager->GetSizeOfUpdateFiles(ALL), 12 * 13 / 2 * 3000 - 12 * 3000);
    AssetListSaveData& saved = *Work().assetListSaveData;
    saved.assetData.downloadAssetRevision = "r0";
    EXPECT_EQ(game.Download(), 0);
    EXPECT_EQ(saved.assetData.downloadAssetRevision, "") << "should the server go back to it, it must be looked through";
    // Takes the save file away, so that the next Program cannot find the revision this one saved.
    saved.Delete();
    EXPECT_EQ(game.downloader->GetTotalProgress(), 100);
    EXPECT_EQ(game.downloader->GetNumOfDownloadedFiles(), NUM_FILES);
    EXPECT_EQ(game.manager->GetMaxOfUpdateFiles(ALL), 0);
    EXPECT_EQ(game.manager->GetUpdatedAssetInfoList(AssetGroup::All).size(), static_cast<size_t>(NUM_FILES));
    EXPECT_EQ(CountWhole(), NUM_FILES);
    EXPECT_TRUE(game.manager->IsFileDownloaded("Texts/t3"));
    EXPECT_TRUE(game.manager->IsFileDownloaded("Sounds/BGM_1"));
    EXPECT_TRUE(RsSound::ExistsSoundFile("Sounds/BGM_1", LoadMode::ExternalOnly)) << "music has a second file";
    EXPECT_FALSE(game.manager->IsFileDownloaded("Texts/t13"));
    std::vector<std::string> errors;
    const auto sheet = engine::SoundSheet::Read(Cache() + std::string(AssetFile::HASH_CODE_NECESSARY_DIRECTORY) +
                                                    AssetFile::MakeHashCodeFileName("Sounds/BGM_1") + ".acb",
                                                errors);
    ASSERT_TRUE(sheet && sheet->cues().size() == 3) << testing::PrintToString(errors);
    EXPECT_EQ(sheet->Find("Theme")->length, 0.5f);
    EXPECT_EQ(sheet->Find("March")->length, 0.25f);
    const std::vector<int16_t> march = engine::SoundSamples::Of(*sheet->Find("March")).data;
    // 0.25 seconds at 44100 are 11025 samples. Both bytes of each are 'b', and 'b' * 257 puts 98
    // in the high and the low byte, so the byte order does not matter.
    EXPECT_EQ(march, std::vector<int16_t>(11025, 'b' * 257));

    // A revision is checked once in a run.
    EXPECT_EQ(game.Update(), 0);
    EXPECT_EQ(game.manager->GetMaxOfCheckFiles(), 0);

    const std::string path =
        Cache() + std::string(AssetFile::HASH_CODE_NECESSARY_DIRECTORY) + AssetFile::MakeHashCodeFileName("Texts/all") + ".zqef";
    auto stream = std::make_unique<AssetBundleDecodeStream>(path, "Texts/all");
    EXPECT_EQ(stream->DependencyNames(), (std::vector<std::string>{"Texts/t1", "Texts/t2"}));
    const auto bundle = engine::AssetBundle::LoadFromStream(std::move(stream));
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->GetAllAssetNames(), (std::vector<std::string>{"Texts/all"}));
  }
  // The next start finds everything whole, and one file that nobody listed. Flyers are none of its business.
  KvSystem::StoredFiles::Write(Cache() + "1/old.zqef", "old");
  const std::string flyer = Cache() + "1543627110/a.dat";
  KvSystem::StoredFiles::Write(flyer, "a flyer");
  Program game(list);
  EXPECT_EQ(game.Update(), 0);
  EXPECT_EQ(game.manager->GetNumOfRemoveFiles(), 1);
  game.manager->AssetFileDelete();
  game.StepWhile([&] { return game.manager->IsUpdating(); });
  // A true answer proves that the clean-up left the flyer in place, and with it gone the next
  // count holds listed files only.
  EXPECT_TRUE(Files::Delete(flyer));
  EXPECT_EQ(Files::List(Cache()).size(), static_cast<size_t>(NUM_FILES));
  EXPECT_EQ(server.requests().size(), static_cast<size_t>(NUM_FILES));

  // A revision known to be complete is not even checked.
  Work().assetListSaveData->assetData.downloadAssetRevision = "r1";
  // With the check memory and the cache emptied, a check would report 15 missing files. An answer
  // of 0 shows that the saved revision alone was enough.
  AssetBundleManager::assetCheckRevision().clear();
  Files::DeleteFolder(Cache());
  EXPECT_EQ(game.Update(), 0);
}

TEST_F(AssetRoadTest, AListWithoutSizesServesAsWell) {
  // Cuts each value behind its first underscore. One without an underscore stays whole, since npos
  // + 1 wraps to 0 and nothing is erased.
  for (auto& row : list.Files) row.HashValue.erase(0, row.HashValue.find('_') + 1);
  {
    Program game(list);
    EXPECT_EQ(game.Update(), NUM_FILES);
    EXPECT_EQ(game.Download(), 0);
    EXPECT_EQ(CountWhole(), NUM_FILES);
  }
  Program game(list);
  EXPECT_EQ(game.Update(), 0);
}

TEST_F(AssetRoadTest, WorksOnThreadsAsWell) {
  Program game(list, engine::MakeDeviceClock());
  game.manager->AssetListUpdate(false);
  const auto wait = [&](auto busy) {
    while (busy()) {
      // Frames run against real time here, with a short sleep that leaves the other threads time
      // to work, so StepWhile and its count of ticks are not used.
      game.world.RunFrame(1 / 30.0f);
      usleep(500);
    }
  };
  wait([&] { return game.manager->IsUpdating(); });
  game.downloader->Download(game.manager->GetUpdatedAssetInfoList(ALL), -1);
  wait([&] { return game.downloader->IsProcessing(); });
  EXPECT_EQ(CountWhole(), NUM_FILES);
}

TEST_F(AssetRoadTest, AKilledGameGoesOnWithWhatItHad) {
  // Each file takes its time, so that the kill meets requests, writes and moves.
  SetSpoil([](const auto&, HttpServer::Reply& reply) { reply.pieces = 2, reply.pauseMilliseconds = 3; });
  int whole = 0;
  // Kills go on until at least 12 files are whole, which leaves the last start no more than three
  // to fetch. Each round must add one, so 12 rounds are enough and the bound of 15 is not met.
  for (int round = 0; whole < NUM_FILES - 3; ++round) {
    ASSERT_LT(round, NUM_FILES) << "each start brings some more";
    // The child gets only the thread that forks, so the server goes on in the parent and answers
    // the child from there.
    const pid_t child = fork();
    if (child == 0) {
      Program game(list);
      if (game.Update() > 0) game.Download();
      // Leaves without destructors and without TearDown, which would delete the cache and the shop
      // that the parent still uses.
      _exit(0);
    }
    ASSERT_GT(child, 0);
    // WNOWAIT leaves an ended child for waitpid below, so its id cannot pass to another process
    // before the kill. With WNOHANG, an si_pid of 0 says that it still runs.
    const auto runs = [child] {
      siginfo_t ended{};
      return waitid(P_PID, static_cast<id_t>(child), &ended, WEXITED | WNOHANG | WNOWAIT) == 0 && ended.si_pid == 0;
    };
    while (CountWhole() <= whole && runs()) usleep(300);
    // Each round waits a little longer, 300 microseconds in round 3, so that the kills strike at
    // different points of the work.
    usleep(useconds_t(round) * 100);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    EXPECT_GT(CountWhole(), whole) << "what was whole stays";
    whole = CountWhole();
  }
  SetSpoil(nullptr);
  const size_t before = server.requests().size();
  Program game(list);
  EXPECT_EQ(game.Update(), NUM_FILES - whole) << "what was whole is not fetched again";
  game.Download();
  EXPECT_EQ(server.requests().size() - before, static_cast<size_t>(NUM_FILES - whole));
  game.manager->AssetFileDelete();
  game.StepWhile([&] { return game.manager->IsUpdating(); });
  EXPECT_EQ(CountWhole(), NUM_FILES);
  EXPECT_EQ(Files::List(Cache()).size(), static_cast<size_t>(NUM_FILES)) << "nothing half-written stays";
}

TEST_F(AssetRoadTest, ABrokenServerIsOutlasted) {
  using ErrorCode = AssetBundleDownloader::ErrorCode;
  const struct {
    const char* what;
    std::function<void(HttpServer::Reply&)> spoil;
    // Bytes that arrive but fail the check give FileBroken. A reply that does not come to its
    // announced end counts as FileNotFound, like a 404.
    ErrorCode expected;
  } cases[] = {
      {"missing", [](HttpServer::Reply& reply) { reply = {.status = 404}; }, ErrorCode::FileNotFound},
      {"other bytes", [](HttpServer::Reply& reply) { reply.body[reply.body.size() / 2] ^= 1; }, ErrorCode::FileBroken},
      {"too short", [](HttpServer::Reply& reply) { reply.body.resize(5); }, ErrorCode::FileBroken},
      {"announces more", [](HttpServer::Reply& reply) { reply.length = static_cast<int64_t>(reply.body.size()) + 100; },
       ErrorCode::FileNotFound},
      {"announces an absurd length", [](HttpServer::Reply& reply) { reply.length = static_cast<int64_t>(1) << 50; },
       ErrorCode::FileNotFound},
  };
  for (const auto& [what, change, expected] : cases) {
    SCOPED_TRACE(what);
    Files::DeleteFolder(Cache());
    bool awake = false;
    int lit = 0;
    Program game(list);
    ASSERT_EQ(game.Update(), NUM_FILES);
    SetSpoil([change = change](const HttpServer::Request& request, HttpServer::Reply& reply) { change(reply); });
    using Action = engine::Device::Action;
    engine::Device::Current().onAction = [&](Action action, const std::string&) {
      if (action == Action::KeepAwake || action == Action::AllowSleep) awake = action == Action::KeepAwake;
      // Counts each KeepAwake, even when the phone is awake already. One alone by the time of the
      // dialog means that the silent tries did not ask for it again.
      lit += action == Action::KeepAwake;
    };
    const int dialogs = game.Download([&, expected = expected] {
      EXPECT_EQ(game.downloader->GetErrorCode(), expected);
      EXPECT_TRUE(lit == 1 && !awake) << "a phone goes to sleep while nothing comes, however often that is tried";
      // The server is mended before Download presses the button, so the try that follows succeeds.
      SetSpoil(nullptr);
    });
    EXPECT_EQ(dialogs, 1) << "two tries that got no further are silent, the third asks";
    EXPECT_TRUE(lit > 1 && !awake) << "it stays awake while something comes";
    EXPECT_EQ(CountWhole(), NUM_FILES);
  }
}

TEST_F(AssetRoadTest, NamesFromTheServerStayInsideTheCache) {
  const std::string outside = File::GetFilePath("victim", "files/");
  KvSystem::StoredFiles::Write(outside, "mine");
  const std::string hash = list.Files.back().HashValue;
  // Four bad names: climbing, an absolute path, climbing from inside a folder, and none at all. In
  // the third, the first .. leads back to files/data/ and the second to files/, where victim lies.
  list.Files = {{"../victim", hash, 0}, {File::GetFilePath("victim", "files/"), hash, 0}, {"2252378999/../../victim", hash, 0}, {"", hash, 0}};
  SetSpoil([](const auto&, HttpServer::Reply& reply) { reply = {.body = "theirs"}; });
  Program game(list);
  EXPECT_EQ(game.Update(), 4);
  // In this mode it tries again without a dialog, so it does not end by itself here and is still
  // busy after 200 ticks, until Cancel.
  game.downloader->SetErrorMode(AssetBundleDownloader::ErrorMode::RetryAuto);
  game.downloader->Download(game.manager->GetUpdatedAssetInfoList(ALL), -1);
  for (int i = 0; i < 200; ++i) game.world.Step(1, 1);
  EXPECT_TRUE(game.downloader->IsProcessing()) << "a refused name fails like a broken file";
  game.downloader->Cancel();
  game.StepWhile([&] { return game.downloader->IsProcessing(); });
  game.manager->DeleteAssetFile("../victim");
  EXPECT_EQ(Files::ReadText(outside), "mine");
  EXPECT_EQ(Files::List(Cache()).size(), 0u);
  Files::Delete(outside);
}

TEST_F(AssetRoadTest, WatchesTheStorageAndCanBeCancelled) {
  Program game(list);
  ASSERT_EQ(game.Update(), NUM_FILES);
  engine::Device::Current().freeStorage = 50;
  const int dialogs = game.Download([&] {
    EXPECT_EQ(game.downloader->GetErrorCode(), AssetBundleDownloader::ErrorCode::InsufficientStorage);
    engine::Device::Current().freeStorage = 1000;
  });
  EXPECT_EQ(dialogs, 1);
  EXPECT_EQ(CountWhole(), NUM_FILES);

  Files::DeleteFolder(Cache());
  // Without this the revision counts as checked, and Update would answer 0 despite the empty
  // cache.
  AssetBundleManager::assetCheckRevision().clear();
  ASSERT_EQ(game.Update(), NUM_FILES);
  // Fifty pieces with 20 milliseconds between them make about a second for a reply, long enough
  // for the Cancel to fall into the middle of one.
  SetSpoil([](const auto&, HttpServer::Reply& reply) { reply.pieces = 50, reply.pauseMilliseconds = 20; });
  game.downloader->Download(game.manager->GetUpdatedAssetInfoList(ALL), -1);
  game.world.Step(3, 3);
  game.downloader->Cancel();
  game.StepWhile([&] { return game.downloader->IsProcessing(); }, 10);
}

TEST_F(AssetRoadTest, ACancelStopsWhateverItDoesAndANewListIsFetched) {
  Program game(list);
  ASSERT_EQ(game.Update(), NUM_FILES);
  const auto start = [&] { game.downloader->Download(game.manager->GetUpdatedAssetInfoList(ALL), -1); };
  SetSpoil([](const auto&, HttpServer::Reply& reply) { reply = {.status = 404}; });
  // While it pauses after a failure, and while it asks the player.
  for (const bool asks : {false, true}) {
    start();
    // In the first round it stops in PHASE_SLEEP, in the second at the dialog, which stays open
    // because nothing here presses its button.
    game.StepWhile([&] { return asks ? !game.FindDialog() : game.downloader->GetPhase() != AssetBundleDownloader::PHASE_SLEEP; });
    game.downloader->Cancel();
    game.StepWhile([&] { return game.downloader->IsProcessing(); }, 3);
    game.StepWhile([&] { return game.FindDialog() != nullptr; });
  }

  SetSpoil([](const auto&, HttpServer::Reply& reply) { reply.pieces = 50, reply.pauseMilliseconds = 20; });
  start();
  game.world.Step(3, 3);
  SetSpoil(nullptr);
  game.downloader->Cancel();
  // Called right after Cancel, while slow replies may still be under way, and again two steps
  // later on top of the new download. The files of the last call must still arrive whole.
  start();
  game.world.Step(2, 2);
  start();
  game.StepWhile([&] { return game.downloader->IsProcessing(); });
  EXPECT_EQ(CountWhole(), NUM_FILES);
}

TEST_F(AssetRoadTest, AGameThatStartsAnewEndsTheDownloadOfTheOldOne) {
  Program game(list);
  ASSERT_EQ(game.Update(), NUM_FILES);
  game.downloader->Download(game.manager->GetUpdatedAssetInfoList(ALL), -1);
  game.StepWhile([&] { return server.requests().empty(); });
  game.downloader->Exit();
  const size_t begun = server.requests().size();
  for (int i = 0; i < 300; ++i) {
    game.world.Step(1, 1);
    // Gives the server's threads real time, about 0.3 seconds in all, so that a request begun
    // after Exit would show.
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  // Requests already sent can reach the server after begun was read, so a smaller count is raised
  // to 6.
  EXPECT_LE(server.requests().size(), std::max<size_t>(begun, 6)) << "at most those that were under way";
  EXPECT_LT(CountWhole(), NUM_FILES);
}

TEST_F(AssetRoadTest, CarriesAnOlderCacheOver) {
  const std::string old = AssetFile::GetOldTemporaryCacheDirectoryName(true);
  const std::string packed = shop + "packed/android/1.2/";
  for (const std::string& path : Files::List(packed)) {
    // The comparison adds 1 when the listed path has a second slash after the folder, and so drops
    // that slash from the name.
    const std::string name = path.substr(packed.size() + (path[packed.size()] == '/'));
    KvSystem::StoredFiles::Write(old + name, *Files::Read(path));
  }
  KvSystem::StoredFiles::Write(old + "unlisted", "x");
  Program game(list);
  EXPECT_EQ(game.Update(), 0);
  EXPECT_EQ(CountWhole(), NUM_FILES);
  EXPECT_FALSE(Files::ExistsFolder(old));
  EXPECT_TRUE(server.requests().empty());
}

TEST_F(AssetRoadTest, DeletesTheWholeCacheAndFetchesTheListAhead) {
  Program game(list);
  KvSystem::StoredFiles::Write(Cache() + "1/a", "x");
  int called = 0;
  game.manager->AssetBundleDeleteAll([&](bool success) { called += success; });
  for (int i = 0; i < 15; ++i) game.world.Step(1, 1);
  EXPECT_TRUE(game.manager->IsUpdating()) << "the icon stays long enough to be seen";
  // After the 15 ticks above, a limit of 5 lets it run at most four more.
  game.StepWhile([&] { return game.manager->IsUpdating(); }, 5);
  EXPECT_EQ(called, 1);
  EXPECT_FALSE(Files::ExistsFolder(Cache()));

  gameUnixTime = 1700000000;
  // Three calls at 0, 300 and 600 seconds, and then a full update. asked stays at 1, so all four
  // live on one fetched list.
  for (int i = 0; i < 3; ++i) {
    game.manager->AssetListUpdateAsync();
    game.world.Step(3, 1);
    gameUnixTime += 300;
  }
  gameUnixTime = 0;
  game.manager->AssetListUpdate(true);
  game.StepWhile([&] { return game.manager->IsUpdating(); });
  EXPECT_EQ(game.asked, 1);
  EXPECT_EQ(game.manager->GetMaxOfUpdateFiles(ALL), NUM_FILES);
}
