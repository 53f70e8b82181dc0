// The framework's bundles: index, store, updates, loading, and the raw files beside them.
#include "HttpServer.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/GZip.h"
#include "engine/Resources.h"
#include "engine/World.h"
#include "partner/AssetBackend.h"
#include "partner/AssetBundleFileProvider.h"
#include "partner/AssetBundleSetting.h"
#include "partner/HttpDownloadAgent.h"
#include "partner/RawAssetDownloader.h"
#include "partner/RawAssetIndexData_generated.h"
#include "partner/StoredFiles.h"
#include "partner/Viva.h"
#include "repository/local/MasterAccessors.h"

#include <gtest/gtest.h>
#include <mutex>

using namespace KvSystem;
using namespace KvSystem::AssetBundle;
namespace Files = engine::Files;
using engine::AsBytes;
using engine::TextAsset;

namespace {

ByteArray Array(std::string_view text) { return std::make_shared<Bytes>(text.begin(), text.end()); }

class AssetBundleTest : public testing::Test {
 protected:
  void SetUp() override {
    for (const std::string& folder : {AssetBundleIndexInfo::CacheBasePath(), RawAsset::RawAssetStorage::CacheBasePath()})
      Files::DeleteFolder(folder);
    AssetBackend& backend = AssetBackend::GetInstance();
    backend.AskAssetBaseUrl = [this] { return Futures::Return(AssetBackend::BaseUrlReply{server.Url("/cdn"), version}); };
  }

  template <class T> const IFuture<T>& Finish(const IFuture<T>& future) {
    while (!future->IsCompleted()) world.Step(1, 1);
    return future;
  }
  template <class T> static std::string ErrorOf(const IFuture<T>& future) { return future->IsFaulted() ? ErrorText(future->Exception()) : "none"; }

  /// Offers a bundle of text files, all under the prefix "ui".
  AssetBundleInfo& Offer(const std::string& name, const std::string& group, std::vector<engine::AssetBundle::File> files) {
    AssetBundleInfo info{.name = name, .group = group, .checksum = "c1", .pathPrefix = "ui"};
    for (auto& [file, content] : files) {
      info.entryPathList.push_back(file);
      file = "ui/" + file;
    }
    const Bytes bundle = engine::AssetBundle::Pack(files);
    info.size = static_cast<int32_t>(bundle.size());
    info.hash = Zelkor::VIVA::ComputeMD5(bundle).ToString();
    Publish("/cdn/bundles/android/" + name + ".tarvo", bundle);
    return index.assetBundleInfoList.emplace_back(std::move(info));
  }
  void Publish(const std::string& path, const Bytes& bytes) {
    std::lock_guard lock(f_lock);
    f_files[path].assign(bytes.begin(), bytes.end());
  }
  void PublishIndex(bool packed = false) {
    index.groupList = {"first", "later"};
    const Bytes bytes = AssetBundleIndexLoader::Save(index);
    Publish("/cdn/bundles/android/assetbundleindex.tarvo", packed ? engine::GZip::Deflate(bytes) : bytes);
  }
  HttpServer::Reply Answer(const HttpServer::Request& request) {
    std::lock_guard lock(f_lock);
    const auto file = f_files.find(request.path);
    return file == f_files.end() ? HttpServer::Reply{.status = 404} : HttpServer::Reply{.body = file->second};
  }

  engine::World world;
  AssetBundleIndex index;
  std::string version = "v1";
  std::mutex f_lock;
  std::map<std::string, std::string> f_files;
  HttpServer server{[this](const HttpServer::Request& request) { return Answer(request); }};
  std::shared_ptr<TalliskAssetBundleSource> source = std::make_shared<TalliskAssetBundleSource>();
};

}  // namespace

TEST_F(AssetBundleTest, TheStoreKnowsWhatItHoldsHoweverItEnded) {
  const auto reopen = [] { return AssetBundleStorage::Default(); };
  auto storage = reopen();
  EXPECT_EQ(storage->CurrentAssetVersion(), "0");
  storage->Store("a", "h1", AsBytes("one"));
  storage->Store("deep/b", "h2", AsBytes("two"));
  storage->Complete("v1");

  // Not completed: a start finds what was stored all the same.
  storage->Store("a", "h3", AsBytes("new"));
  storage->Store("c", "h4", AsBytes("three"));
  EXPECT_TRUE(storage->Remove("deep/b"));
  EXPECT_FALSE(storage->Remove("deep/b"));
  storage = reopen();
  EXPECT_EQ(storage->CurrentAssetVersion(), "v1");
  EXPECT_TRUE(storage->HasFor("a", "h3"));
  EXPECT_FALSE(storage->HasFor("a", "h1"));
  EXPECT_EQ(storage->StoredAssetNames(), (std::vector<std::string>{"a", "c"}));
  const std::string journal = AssetBundleIndexInfo::CacheBasePath() + "LocalIndex.journal";
  const std::string text = *Files::ReadText(journal);
  Files::Write(journal, text.substr(0, text.size() - 3));
  storage = reopen();
  EXPECT_FALSE(storage->HasFor("deep/b", "h2")) << "a line cut off costs no more than itself";
  EXPECT_TRUE(storage->HasFor("c", "h4"));
  storage->Complete("v2");
  EXPECT_FALSE(Files::Exists(journal));
  EXPECT_EQ(reopen()->CurrentAssetVersion(), "v2");

  // A disk that takes no line of the journal: the old file stays, as the index says.
  Files::CreateFolder(journal);
  EXPECT_THROW(storage->Store("a", "h5", AsBytes("newer")), std::runtime_error);
  EXPECT_EQ(storage->Get("a").size(), 3u);
  Files::DeleteFolder(journal);
  EXPECT_TRUE(reopen()->HasFor("a", "h3"));

  Files::Delete(storage->PathFor("c"));
  EXPECT_FALSE(storage->HasFor("c", "h4"));
  EXPECT_EQ(storage->HashFor("c"), "h4");
  for (const char* name : {"../x", "/x", "a/../../x", ""}) {
    EXPECT_THROW(storage->Store(name, "h", AsBytes("x")), std::runtime_error) << name;
    EXPECT_FALSE(storage->HasFor(name, "h")) << name;
    EXPECT_EQ(storage->PathFor(name), "") << name;
  }

  storage->StoreIndex("v7", {1, 2});
  EXPECT_EQ(storage->CurrentIndexVersion(), "v7");
  storage->StoreIndex("v\n7", {1, 2});
  EXPECT_EQ(storage->CurrentIndexVersion(), std::nullopt);

  // A damaged local index is made anew.
  const std::string path = AssetBundleIndexInfo::CacheBasePath() + "LocalIndex.raw";
  Bytes bytes = *Files::Read(path);
  EXPECT_EQ(std::string(bytes.begin() + 4, bytes.begin() + 8), "KVAL");
  const auto parsed = LocalIndex::Parse(bytes);
  ASSERT_TRUE(parsed);
  EXPECT_EQ(parsed->Pathes(), (std::vector<std::string>{"deep/b", "a", "c"}));
  for (size_t size : {0u, 7u, 40u, unsigned(bytes.size() / 2)}) {
    Files::Write(path, std::span(bytes).first(size));
    storage = reopen();
    EXPECT_EQ(storage->CurrentAssetVersion(), "0") << size;
    EXPECT_EQ(storage->StoredAssetNames(), (std::vector<std::string>{"a"})) << "else nobody would ever remove it";
    EXPECT_FALSE(storage->HasFor("a", "h3"));
  }
}

TEST_F(AssetBundleTest, AnUpdateBringsTheChosenGroups) {
  Offer("a", "first", {{"a.txt", "A"}});
  Offer("b", "first", {{"b.txt", "B"}});
  Offer("c", "later", {{"c.txt", "C"}});
  PublishIndex();
  const auto storage = AssetBundleStorage::Default();
  const auto agent = std::make_shared<HttpDownloadAgent>(source, storage);
  const AssetBundleIndexDownloader indexes(source, storage, agent);
  auto fetched = Finish(indexes.Fetch())->Result();
  EXPECT_EQ(fetched.IndexVersion, "v1");
  EXPECT_EQ(fetched.Index->GetParentAssetBundleName("b.txt"), "b");
  EXPECT_EQ(fetched.Index->GetChildEntryPathes("c"), (std::vector<std::string>{"c.txt"}));
  EXPECT_EQ(fetched.Index->AssetBundleTotalCounts("first"), 2);
  EXPECT_EQ(fetched.Index->AssetBundleTotalBytes(std::regex("irst|later")), fetched.Index->AssetBundleTotalBytes());

  const AssetBundleIndex copy = *fetched.Index;
  EXPECT_EQ(copy.GetParentAssetBundleInfo("b.txt"), &copy.assetBundleInfoList[1]);

  engine::Routine steps = fetched.Index->InitInverseDict();
  steps.Resume();
  EXPECT_EQ(fetched.Index->GetChildEntryPathes("").size(), 1u) << "one path a frame";
  while (!steps.done()) steps.Resume();
  EXPECT_EQ(fetched.Index->GetChildEntryPathes("").size(), 3u);

  // Somebody else answers in the server's place.
  const std::string address = "/cdn/bundles/android/a.tarvo", bundle = f_files[address];
  const auto downloader = std::make_shared<AssetBundleDownloader>("v1", fetched.Index, source, storage, agent);
  for (const std::string& page : {std::string("<html>Log in</html>"), std::string(bundle.size(), ' ')}) {
    Publish(address, Bytes(page.begin(), page.end()));
    EXPECT_EQ(ErrorOf(Finish(downloader->Fetch(std::make_shared<AssetProgress>(), std::regex("first")))), "not the bundle a");
    EXPECT_FALSE(storage->HasFor("a", "c1"));
  }
  Publish(address, Bytes(bundle.begin(), bundle.end()));
  world.Step(10, 10);  // the others of the run are stored

  storage->Store("gone", "c1", AsBytes("x"));
  storage->Store("b", "c0", AsBytes("old"));
  EXPECT_EQ(Finish(downloader->CheckAll())->Result()->TotalAssetBundleCount, 3);
  const auto progress = std::make_shared<AssetProgress>();
  Finish(downloader->Fetch(progress, std::regex("first")));
  EXPECT_EQ(progress->AssetProgressStatus, AssetProgressStatus::Done);
  EXPECT_EQ(progress->SavedAssetBundleCount, 2);
  EXPECT_EQ(progress->DownloadProgress(), 1);
  EXPECT_EQ(storage->StoredAssetNames().size(), 2u);
  EXPECT_EQ(AssetBundleStorage::Default()->CurrentAssetVersion(), "v1");

  engine::Device::Current().freeStorage = -1;
  EXPECT_EQ(ErrorOf(Finish(downloader->CheckAll())), "Disc Size Is -1MB");
  engine::Device::Current().freeStorage.reset();

  // The repairer removes what is not what the index says.
  Files::Write(storage->PathFor("a"), "damaged");
  EXPECT_EQ(AssetBundleStorageRepairer(storage).RepairByLocal(), 1);
  EXPECT_FALSE(storage->HasFor("a", "c1"));

  // The same version comes from the cache, unless that does not open.
  const size_t requests = server.requests().size();
  Finish(indexes.Fetch());
  EXPECT_EQ(server.requests().size(), requests);
  storage->StoreIndex("v1", {1, 2, 3});
  EXPECT_TRUE(Finish(indexes.Fetch())->IsRanToCompletion());
  EXPECT_EQ(server.requests().size(), requests + 1);
  version = "v2";
  Publish("/cdn/bundles/android/assetbundleindex.tarvo", Bytes(100, 7));
  EXPECT_TRUE(Finish(indexes.Fetch())->IsFaulted());
  EXPECT_EQ(storage->CurrentIndexVersion(), "v1") << "a damaged index is not kept";
  PublishIndex(true);
  EXPECT_TRUE(Finish(indexes.Fetch())->IsRanToCompletion());

  Offer("twice", "first", {{"a.txt", "A"}});
  PublishIndex();
  version = "v3";
  world.reportError = [](std::string_view) {};
  EXPECT_EQ(ErrorOf(Finish(indexes.Fetch())), "EntryPath confliced : a.txt(twice)");
  index.assetBundleInfoList.pop_back();
  PublishIndex();
  EXPECT_TRUE(Finish(indexes.Fetch())->IsRanToCompletion()) << "the server may mend it under the same version";
}

TEST_F(AssetBundleTest, AssetsShareTheirBundleUntilTheLastLetsGo) {
  AssetBundleSetting& settings = AssetBundleSetting::Instance();
  settings.simpleEncryptionKey = 77;
  settings.fullEncryptionKey.assign(16, 5);
  Offer("a", "first", {{"one.txt", "1"}, {"two.txt", "2"}});
  Offer("b", "first", {{"simple.txt", "S"}}).encryptionMode = EncryptionModes::Simple;
  Offer("c", "first", {{"full.txt", "F"}}).encryptionMode = EncryptionModes::Full;
  Offer("missing", "first", {{"missing.txt", ""}});
  {
    std::lock_guard lock(f_lock);
    std::string& simple = f_files["/cdn/bundles/android/b.tarvo"];
    simple[0] = static_cast<char>(simple[0] ^ 77);
    std::string& full = f_files["/cdn/bundles/android/c.tarvo"];
    const Bytes key(16, 5), iv(16, 9);
    Bytes enciphered(full.size() + 16);
    enciphered.resize(static_cast<size_t>(Zelkor::VIVA::viva_em(AsBytes(full), key, iv, enciphered)));
    full.assign(iv.begin(), iv.end()).append(enciphered.begin(), enciphered.end());
    // The index tells of the files as they lie on the server.
    for (AssetBundleInfo& info : index.assetBundleInfoList) {
      const std::string& file = f_files["/cdn/bundles/android/" + info.name + ".tarvo"];
      info.size = static_cast<int32_t>(file.size());
      info.hash = Zelkor::VIVA::ComputeMD5(AsBytes(file)).ToString();
    }
    f_files.erase("/cdn/bundles/android/missing.tarvo");
  }
  const auto shared = std::make_shared<AssetBundleIndex>(index);
  Finish(shared->InitInverseDictAsFuture());
  Finish(source->FetchAssetVersion());
  const auto storage = AssetBundleStorage::Default();
  const auto agent = std::make_shared<HttpDownloadAgent>(source, storage);
  const auto loader = std::make_shared<AssetLoader>(shared, storage,
                                                    std::make_shared<AssetBundleDownloader>("v1", shared, source, storage, agent),
                                                    std::make_shared<Crypter>());
  const auto context = std::make_shared<LoadingContext>(), other = std::make_shared<LoadingContext>();

  for (const char* path : {"one.txt", "simple.txt", "full.txt"}) {
    const auto loaded = Finish(loader->FetchAndLoadAsync<TextAsset>(path, context));
    ASSERT_EQ(ErrorOf(loaded), "none") << path;
    EXPECT_EQ(loaded->Result()->text, std::string(1, static_cast<char>(path[0] == 'o' ? '1' : std::toupper(path[0]))));
    EXPECT_EQ(loaded->Result()->name + ".txt", path);
  }
  const auto two = loader->LoadAsync<TextAsset>("two.txt", other);
  EXPECT_EQ(Finish(two)->Result()->text, "2");
  EXPECT_EQ(context->AssetBundleFor("a"), other->AssetBundleFor("a"));
  EXPECT_EQ(loader->LoadAll<TextAsset>("one", context).size(), 0u) << "no bundle holds that path";
  EXPECT_EQ(loader->LoadAll<TextAsset>("two.txt", context).size(), 1u);
  const auto bundle = context->AssetBundleFor("a");
  context->Dispose();
  EXPECT_EQ(bundle->fileNames().size(), 2u);
  EXPECT_EQ(loader->Load<TextAsset>("one.txt", other)->text, "1");
  other->Dispose();
  EXPECT_TRUE(bundle->fileNames().empty()) << "closed";

  // While a bundle is opening nobody opens it again, and who gives up leaves it to the others.
  const std::shared_ptr<LoadingContext> contexts[] = {std::make_shared<LoadingContext>(), std::make_shared<LoadingContext>(),
                                                      std::make_shared<LoadingContext>()};
  const auto givenUp = loader->LoadAsync<TextAsset>("one.txt", contexts[0]),
             wanted = loader->LoadAsync<TextAsset>("two.txt", contexts[1]);
  EXPECT_EQ(loader->Load<TextAsset>("one.txt", contexts[2]), nullptr);
  EXPECT_FALSE(contexts[2]->HasAssetBundleFor("a"));
  givenUp->DisposeRecursive();
  contexts[0]->Dispose();
  EXPECT_TRUE(contexts[0]->IsDisposed());
  ASSERT_EQ(ErrorOf(Finish(wanted)), "none");
  ASSERT_TRUE(wanted->IsRanToCompletion());
  EXPECT_EQ(wanted->Result()->text, "2");
  contexts[1]->Dispose();

  const auto last = std::make_shared<LoadingContext>();
  EXPECT_EQ(ErrorOf(Finish(loader->LoadAsync<TextAsset>("two.txt", other))), "LoadingContext is disposed");
  EXPECT_EQ(ErrorOf(Finish(loader->LoadAsync<TextAsset>("none", last))), "AssetEntry not found. Path: none");
  EXPECT_EQ(ErrorOf(Finish(loader->TemporaryFetchAndLoadAsync<TextAsset>("missing.txt", last))), "AssetBundle is null");
  EXPECT_FALSE(last->HasAssetBundleFor("missing"));
  T3K::Repository::ScriptableObjectAccessor<TextAsset> table("{VARIANT}.txt");
  EXPECT_FALSE(table.IsDaoLoaded());
  EXPECT_EQ(Finish(table.LoadAsync(*loader, "two"))->Result()->text, "2");
  EXPECT_EQ(table.LoadAsync(*loader, "one")->Result()->text, "2") << "what is loaded stays";
  loader->ClearDustReferences();
  const auto running = loader->LoadAsync<TextAsset>("two.txt", last);
  last->Dispose();
  EXPECT_EQ(Finish(running)->Result()->text, "2") << "a running load holds its context";
  EXPECT_TRUE(last->IsDisposed());

  // Copies go out once for each version of their bundle.
  const std::string folder = Files::PersistentFolder() + "/copies";
  const auto sums = std::make_shared<AssetBundleCheckSumAccessor>(folder);
  Finish(AssetBundleFileProvider::SaveFilesFromAssetBundle(loader, "t", sums));
  EXPECT_EQ(Files::ReadText(folder + "/two"), "2");
  EXPECT_FALSE(Finish(AssetBundleFileProvider::IsSaveFilesFromAssetBundleRequired(loader, "t", sums))->Result());
  Files::DeleteFolder(folder);
}

TEST_F(AssetBundleTest, RawFilesArriveCheckedAndAreServedPlain) {
  using namespace KvSystem::RawAsset;
  const auto crypter = std::make_shared<RawAsset::Crypter>(Bytes(16, 3));
  const auto encipher = [](const Bytes& bytes) {
    return Zelkor::VIVA::EncryptMessage(bytes, Bytes(16, 3), RawAsset::Crypter::CONTENT_TIME);
  };
  const Bytes secret = encipher(engine::GZip::Deflate(AsBytes("secret"))), open = engine::GZip::Deflate(AsBytes("open"));
  Publish("/raw/v1/tables/secret", secret);
  Publish("/raw/v1/open", open);

  flatbuffers::FlatBufferBuilder builder;
  std::vector<flatbuffers::Offset<flatbuffers::String>> pathes{builder.CreateString("tables/secret"),
                                                               builder.CreateString("open")};
  std::vector<flatbuffers::Offset<flatbuffers::String>> hashes{builder.CreateString(crypter->HashFor(secret)),
                                                               builder.CreateString(crypter->HashFor(open))};
  builder.Finish(CreateRawAssetIndexData(builder, builder.CreateString("1"), builder.CreateVector(pathes),
                                         builder.CreateVector(hashes), builder.CreateVector(std::vector<uint8_t>{1, 0})));
  const Bytes buffer(builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize());
  for (size_t size = 0; size < buffer.size() - 8; size += 5)
    EXPECT_THROW(RawAssetIndex(std::span(buffer).first(size)), std::exception) << size;
  const Bytes file = encipher(engine::GZip::Deflate(buffer));
  Publish("/raw/v1/index", file);
  AssetBackend::GetInstance().AskAssetList = [&](const std::string&, auto) {
    return Futures::Return(AssetBackend::AssetListReply{.BaseUrl = server.Url("/raw/"),
                                                        .Files = {{"other", "", 0}, {"v1/index", crypter->HashFor(file), 0}}});
  };

  const auto found = Finish(
      RawAssetIndexDownloader("index", "list", crypter, std::make_shared<TalliskRawAssetIndexSource>()).Download()->Start());
  ASSERT_EQ(ErrorOf(found), "none");
  const auto index = found->Result().RawAssetIndex;
  const auto storage = std::make_shared<RawAssetStorage>(crypter);
  auto downloader = std::make_shared<RawAssetDownloader>(index, storage, crypter, found->Result().BaseUrl);
  const auto all = downloader->DownloadAll()->Start();
  downloader = nullptr;
  ASSERT_EQ(ErrorOf(Finish(all)), "none") << "the downloads hold what they need";
  downloader = std::make_shared<RawAssetDownloader>(index, storage, crypter, found->Result().BaseUrl);
  const RawAssetLoader loader(storage, index, crypter);
  EXPECT_EQ(loader.Get("tables/secret"), Bytes({'s', 'e', 'c', 'r', 'e', 't'}));
  EXPECT_EQ(loader.Get("open"), Bytes({'o', 'p', 'e', 'n'}));
  EXPECT_THROW(loader.Get("none"), KvSystemException);

  // Only what is damaged comes again.
  const size_t requests = server.requests().size();
  Files::Delete(RawAssetStorage::PathFor("open"));
  Finish(downloader->DownloadAll()->Start());
  EXPECT_EQ(server.requests().size(), requests + 1);
  Files::Write(RawAssetStorage::PathFor("open"), "damaged");
  EXPECT_THROW(loader.Get("open"), KvSystemException);
  EXPECT_TRUE(Finish(storage->Store("../outside", Array("x"), "h"))->IsFaulted());
  EXPECT_FALSE(storage->Contains("../RawAssets/open"));
  EXPECT_THROW(RawAssetIndex({"a", "a"}, {"1", "2"}), std::invalid_argument);
  storage->Clear();
  EXPECT_FALSE(storage->Contains("tables/secret"));
}

TEST_F(AssetBundleTest, SettingsAndProgress) {
  AssetBundleSetting& settings = AssetBundleSetting::Instance();
  EXPECT_EQ(AssetBundleSetting::BaseUrl(), settings.baseUrl + "android/");
  settings.assetListPrefix = "p";
  settings.useHttpBasicAuthentication = true;
  settings.username = "me", settings.password = "secret";
  EXPECT_EQ(AssetBundleSetting::BaseUrl(), "http://me:secret@127.0.0.1/p_android/");
  EXPECT_EQ(WithoutUser(AssetBundleSetting::BaseUrl() + "a@b"), "http://127.0.0.1/p_android/a@b");
  EXPECT_EQ(TalliskAssetBundleSource::ParseBaseUrl("http://h/cdn/"), "http://h/cdn/bundles/p_p_android/");
  const char* urls[][2] = {{"http://h/a/b/c", "http://h/a/b"}, {"http://h/a?q=/x", "http://h/?q=/x"}, {"http://h", "http://h"}};
  for (const auto& [url, expected] : urls) EXPECT_EQ(Tallisk::StaticAssets::ParseBaseUrl(url), expected);

  AssetProgress progress;
  EXPECT_EQ(progress.DownloadProgress(), 0);
  progress.DownloadByteCounter->SetTotalBytes(0);
  EXPECT_EQ(progress.DownloadProgress(), 1);
  DownloadProgress file(progress.DownloadByteCounter, 1000);
  for (float part : {0.5f, 0.4f, 0.6f}) file.Report(part);
  EXPECT_EQ(progress.DownloadedBytes(), 600u);
}

TEST_F(AssetBundleTest, TheDiskEstimateFollowsWhatIsWritten) {
  using KvSystem::DiskSpaceChecker::DiskFullChecker;
  auto& free = engine::Device::Current().freeStorage;
  free = 100;
  DiskFullChecker unmeasured("/", 1.1f, false);
  EXPECT_TRUE(unmeasured.IsDiskFullFor(0));
  EXPECT_EQ(unmeasured.FreeDiskSpaceSizeAsMb(), -1);
  DiskFullChecker checker("/none/such", 2, true);
  EXPECT_FALSE(checker.IsDiskFullFor(50 << 20)) << "exactly enough";
  checker.DecrementFreeDiskSpaceSizeAsByte(1 << 20);
  EXPECT_EQ(checker.FreeDiskSpaceSizeAsMb(), 99);
  EXPECT_FALSE(checker.IsDiskFullFor(50 << 20)) << "measured again";
  free = 10;
  EXPECT_TRUE(checker.IsDiskFullFor(51 << 20));
}
