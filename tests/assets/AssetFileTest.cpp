// Names, wrappers and the save file of downloaded content.
#include "assets/AssetBundleDecodeStream.h"
#include "assets/AssetFile.h"
#include "assets/AssetListSaveData.h"
#include "engine/Device.h"
#include "engine/World.h"
#include "framework/HashCode.h"

#include <gtest/gtest.h>

#include <sys/resource.h>

#include <csignal>

using namespace Orvane;
namespace Files = engine::Files;

namespace {

class AssetFileTest : public testing::Test {
 protected:
  void SetUp() override { Files::DeleteFolder(Root()); }
  void TearDown() override { Files::DeleteFolder(Root()); }
  static std::string Root() { return AssetFile::GetTemporaryCacheDirectoryName(true); }

  static std::string Group(size_t index, std::string_view name) {
    return Root() + std::string(AssetFile::GROUP_DIRECTORIES[index]) + AssetFile::MakeHashCodeFileName(name);
  }
  static void Put(const std::string& path) {
    Files::CreateFolder(path.substr(0, path.rfind('/')));
    ASSERT_TRUE(Files::Write(path, "x"));
  }

  // Built before SetUp and destroyed after TearDown, as a member of the fixture, so both deletions
  // run while a world exists.
  engine::World world;
};

}  // namespace

TEST_F(AssetFileTest, NamesFoldersByTheHashOfTheirWords) {
  constexpr std::string_view words[] = {"Necessaries", "Generals", "Expansions", "Prioritizes"};
  for (size_t i = 0; i < std::size(words); ++i)
    EXPECT_EQ(AssetFile::GROUP_DIRECTORIES[i], std::to_string(HashCode::Make(words[i])) + "/");
  // The folder part hashes to ten digits, so eleven characters take it with its slash.
  EXPECT_EQ(AssetFile::MakeHashCodeFileName("Excels/a").substr(0, 11), std::string(AssetFile::HASH_CODE_EXCELS) + "/");
  EXPECT_EQ(AssetFile::MakeHashCodeFileName(""), "0");
  EXPECT_EQ(AssetFile::AddExtensionOfAssetEncode(AssetFile::AddExtensionOfAssetEncode("a.acb")), "a.acb.zqef");
  EXPECT_TRUE(Root().ends_with("/../files/data/"));
}

TEST_F(AssetFileTest, DeletesByResourceNameInEveryGroup) {
  for (size_t group = 0; group < 4; ++group)
    for (const char* name : {"Excels/a", "Excels/b", "Excels/deep/c", "Menus/d"}) Put(Group(group, name) + ".zqef");
  EXPECT_TRUE(AssetFile::IsExistsExcelDirectries());
  // The star takes the files directly in Excels but not those deeper, and the empty and the
  // missing name are passed over without harm to the rest.
  AssetFile::DeleteAssetFiles(std::vector<std::string>{"Excels/*", "", "Menus/d", "Menus/missing"});
  for (size_t group = 0; group < 4; ++group) {
    EXPECT_FALSE(Files::Exists(Group(group, "Excels/a") + ".zqef"));
    EXPECT_TRUE(Files::Exists(Group(group, "Excels/deep/c") + ".zqef"));
    EXPECT_FALSE(Files::Exists(Group(group, "Menus/d") + ".zqef"));
  }
  AssetFile::DeleteAssetDirectories("Excels");
  EXPECT_FALSE(AssetFile::IsExistsExcelDirectries());
}

TEST_F(AssetFileTest, UnwrapsABundleUnderItsOwnNameOnly) {
  std::vector<uint8_t> bundle(3000);
  for (size_t i = 0; i < bundle.size(); ++i) bundle[i] = static_cast<uint8_t>(i * 7);
  // Group word and extension are cut off: the first two both become Menus/a and count once, so
  // three needs leave two names.
  const std::vector<std::string> needs{"Necessaries/Menus/a.prefab", "Generals/Menus/a", "Menus/b"};
  const auto file = AssetBundleDecodeStream::Wrap("Menus/shop", 1234567890123, needs, bundle);
  const std::string path = Root() + "shop";
  Files::CreateFolder(Root());
  ASSERT_TRUE(Files::Write(path, file));

  // Only the last part of the name, without its extension, has to fit: shop opens the file wrapped
  // as Menus/shop, while home is refused below.
  AssetBundleDecodeStream stream(path, "Other/shop.prefab");
  EXPECT_EQ(stream.DependencyNames(), (std::vector<std::string>{"Menus/a", "Menus/b"}));
  EXPECT_EQ(stream.length(), 3000);
  std::vector<uint8_t> read(3000);
  // Pieces that end before, across and behind the scrambled part.
  size_t start = 0;
  for (size_t piece : {1000u, 500u, 1500u}) {
    EXPECT_EQ(stream.Read(std::span(read).subspan(start, piece)), piece);
    start += piece;
  }
  EXPECT_EQ(read, bundle);
  EXPECT_TRUE(stream.Seek(-10));
  EXPECT_EQ(stream.position(), 0);

  EXPECT_THROW(AssetBundleDecodeStream(path, "Menus/home"), std::runtime_error);
  EXPECT_THROW(AssetBundleDecodeStream(path + "missing", "Menus/shop"), std::runtime_error);
  // No length of a damaged header may be followed out of the file.
  for (size_t end = 0; end < 60; ++end) {
    ASSERT_TRUE(Files::Write(path, std::span(file).first(end)));
    EXPECT_THROW(AssetBundleDecodeStream(path, "Menus/shop"), std::runtime_error) << end;
  }
  auto damaged = file;
  for (size_t at : {15u, 19u}) {
    // One byte is spoiled at a time and the whole copy put back afterwards, so each refusal has a
    // single cause.
    damaged[at] = 0x7F;
    ASSERT_TRUE(Files::Write(path, damaged));
    EXPECT_THROW(AssetBundleDecodeStream(path, "Menus/shop"), std::runtime_error) << at;
    damaged = file;
  }
}

TEST_F(AssetFileTest, RemembersTheStateOfTheAssets) {
  AssetListSaveData data;
  // The save lies in files/, outside the folder that SetUp clears, so one left by an earlier run
  // has to go first.
  data.Delete();
  EXPECT_FALSE(data.Load());
  data.assetData = {"rev \xE3\x81\x82", "1.0.5.20_id", 1700000000, "rev", 0};
  data.SetRepairFlag(AssetListSaveData::RepairFlag::IssueRankingRemoveExcels_1_0_5);
  EXPECT_EQ(data.assetData.assetRepair, 2);
  ASSERT_TRUE(data.Save(true));
  const auto first = File::Read(AssetListSaveData::SAVE_DATA_FILE_NAME, "files/");
  ASSERT_TRUE(data.Save(false));
  EXPECT_NE(first, File::Read(AssetListSaveData::SAVE_DATA_FILE_NAME, "files/")) << "each save has a key of its own";

  AssetListSaveData loaded;
  ASSERT_TRUE(loaded.Load());
  EXPECT_EQ(loaded.assetData.assetRevision, data.assetData.assetRevision);
  EXPECT_EQ(loaded.assetData.updateTime, 1700000000);
  loaded.Init();
  EXPECT_EQ(loaded.assetData.downloadAssetRevision, "");
  EXPECT_TRUE(loaded.IsRepairFlag(AssetListSaveData::RepairFlag::IssueRankingRemoveExcels_1_0_5));

  engine::Device::Current().freeStorage = 50;
  EXPECT_FALSE(loaded.Save(true));
  ASSERT_TRUE(loaded.Load());
  EXPECT_EQ(loaded.assetData.versionCode, "1.0.5.20_id") << "the refused save left the file alone";

  for (size_t size : {1u, 6u, 40u, 90u}) {
    // first() may not reach past the end, so the save has to be longer than 90 bytes for these
    // cuts.
    ASSERT_TRUE(File::Write(AssetListSaveData::SAVE_DATA_FILE_NAME, "files/", std::span(*first).first(size)));
    EXPECT_FALSE(loaded.Load()) << size;
  }
  for (size_t byte = 0; byte < first->size(); ++byte) {
    auto damaged = *first;
    // Flips one bit in a fresh copy, so a single changed bit in whichever byte must be enough for
    // Load to refuse.
    damaged[byte] ^= 4;
    ASSERT_TRUE(File::Write(AssetListSaveData::SAVE_DATA_FILE_NAME, "files/", damaged));
    EXPECT_FALSE(loaded.Load()) << byte;
  }
  // None of the failed loads touched the data already in memory.
  EXPECT_EQ(loaded.assetData.versionCode, "1.0.5.20_id");
}

/// Writes "next" to a disk that takes no more than two bytes.
bool WriteToFullDisk() {
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  // A write past the limit raises SIGXFSZ, which would end the process. Ignored, it lets the write
  // fail with an error instead: only two of the four bytes of "next" fit.
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  // Only the soft limit is lowered. An unprivileged process could not raise the hard one again.
  const rlimit full{2, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  const bool written = File::WriteText("a", "files/test/", "next");
  // The limit goes before the old handler returns, so no write meets the limit with the signal
  // active.
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, handler);
  return written;
}

TEST_F(AssetFileTest, ASwapCutOffAnywhereLeavesAWholeFile) {
  const std::string folder = File::GetFilePath("", "files/test/");
  // What lies there when the write is cut off, and what the next read must find.
  const struct {
    // Read from top to bottom, the cases follow the swap: _a holds the new text, a moves aside to
    // __a, _a becomes a. Once a has moved aside and _a is there, the new text counts; with __a
    // alone, the old one does.
    std::vector<std::pair<std::string, std::string>> files;
    std::string expected;
  } cases[] = {{{{"a", "old"}, {"_a", "new"}}, "old"},
               {{{"__a", "old"}, {"_a", "new"}}, "new"},
               {{{"__a", "old"}, {"a", "new"}}, "new"},
               {{{"__a", "old"}}, "old"}};
  for (const auto& [files, expected] : cases) {
    Files::DeleteFolder(folder);
    Files::CreateFolder(folder);
    for (const auto& [name, text] : files) ASSERT_TRUE(Files::Write(folder + name, text));
    // The failed write starts from the leftovers, so it must not cost the one whole copy among
    // them.
    EXPECT_FALSE(WriteToFullDisk());
    EXPECT_EQ(File::ReadText("a", "files/test/"), expected);
    EXPECT_TRUE(File::WriteText("a", "files/test/", "next"));
    EXPECT_EQ(File::ReadText("a", "files/test/"), "next");
    // A finished write clears the leftovers, so only a itself remains.
    EXPECT_EQ(Files::List(folder).size(), 1u);
  }
  Files::DeleteFolder(folder);
}
