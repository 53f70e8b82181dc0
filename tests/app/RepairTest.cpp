// Downloaded tables that cannot be read, from the first word about it to a game that has sound ones.
#include "HttpServer.h"
#include "PlayedGame.h"

#include "assets/AssetFile.h"
#include "assets/AssetInfo.h"
#include "assets/AssetListSaveData.h"
#include "assets/AssetPacker.h"
#include "engine/ContentFolder.h"
#include "engine/Json.h"
#include "masterdata/DataLoad.h"
#include "partner/AssetBackend.h"
#include "partner/Futures.h"
#include "partner/StoredFiles.h"

using namespace Orvane;
namespace Files = engine::Files;

namespace {

/// One of the tables that are read before the title.
constexpr std::string_view TABLE = "Excels/record_text";

// Plays the game against a shop of its own: Publish() packs a table into a folder, f_server hands
// out the packed files, and List() tells the game which there are. Tests publish sound or damaged
// bytes, start the game and look at what is left in its cache.
class RepairTest : public PlayedGame {
 protected:
  void Publish(const std::string& table) {
    // A game that starts anew does not know it yet.
    if (f_version.empty()) f_version = Work().assetVersion;
    // The version stays that of the first call, so a later table takes the place of the earlier
    // one under the same names.
    KvSystem::StoredFiles::Write(f_shop.path + "content/" + std::string(TABLE) + ".bytes", table);
    AssetPacker::Pack(f_shop.path + "content", f_shop.path + "packed", {f_version, f_server.Url(""), 1700000000});
  }
  static std::string CachedPath() {
    return AssetFile::GetTemporaryCacheDirectoryName(AssetFile::AssetBundleType::Necessary, true) +
           AssetFile::AddExtensionOfAssetEncode(AssetFile::MakeHashCodeFileName(TABLE));
  }
  bool IsWhole() const {
    // False without a cached file, even if nothing is published either. Otherwise the bytes must
    // equal the packed file, so a table has to be published first.
    const auto cached = Files::ReadText(CachedPath());
    return cached && cached == Files::ReadText(f_shop.path + "packed/android/" + f_version + "/" +
                                               std::string(AssetFile::HASH_CODE_NECESSARY_DIRECTORY) +
                                               AssetFile::MakeHashCodeFileName(TABLE) + ".zqef");
  }

  void Step() override {
    PlayedGame::Step();
    // Each start of the connection asks the game's own server again.
    if (Work().network) KvSystem::AssetBackend::GetInstance().AskAssetList = [this](const std::string&, auto) { return List(); };
  }
  /// Agrees to whatever is asked, the download too.
  void AwaitAgreeing(std::string_view what, const std::function<bool()>& done) {
    // The answer is given inside the condition, so it is repeated at every check and reaches a
    // dialog whenever it appears.
    Await(what, [&] {
      Answer("DownloadConfirmDialog", "button_yes");
      return done();
    });
  }
  void ReadTheWord() {
    AwaitAgreeing("the word", [] {
      return std::ranges::any_of(Work().menuSpriteList, [](const auto& sprite) { return sprite && sprite->IsShown() && sprite->GetName() == "SystemOKDialog"; });
    });
    // Agreeing leads back to the boot phase, and the caller has to go on from there, as PlayOn()
    // does.
    Press("SystemOKDialog", "button_ok");
    Await("the new start", [] { return Phase() == Main::PHASE_BOOT; });
  }
  /// Its makers have cut it off, and tell the right sum of it.
  void MeetDamagedTable(const std::string& sound) {
    Launch();
    // The player has a name before the damaged table is published, so the game meets it in the
    // course of a download and not on its first way to the title.
    ReachTitle();
    Begin();
    ChooseName("Nell");
    // A table of 1000 bytes goes out as 500. It is packed after the cut, so its sum fits the
    // shortened bytes and only reading it can show the damage.
    Publish(sound.substr(0, sound.size() / 2));
    ReadTheWord();
  }
  void PlayOn() {
    ReachTitle();
    Tap(320, 500);
    AwaitAgreeing("home", [] { return Phase() == Main::PHASE_HOME; });
  }

 private:
  KvSystem::IFuture<KvSystem::AssetBackend::AssetListReply> List() const {
    // The revision is the one the game already has, so publishing alone never changes it.
    KvSystem::AssetBackend::AssetListReply list{f_server.Url(""), {}, Work().assetListSaveData->assetData.assetRevision};
    const auto published =
        engine::Json::ReadFile(f_shop.path + "packed/" + AssetList::GetFileName(f_version) + ".data.json").value_or(engine::Json());
    for (const engine::Json& row : published["files"].Items())
      list.Files.push_back({row["file"].AsText(), row["hash_value"].AsText(), row["last_updated_at"].AsInteger()});
    return KvSystem::Futures::Return(list);
  }

  // Declared before the server, whose replies read from it: members are destroyed in reverse
  // order, so the folder outlives the server.
  const TemporaryFolder f_shop;
  std::string f_version;
  HttpServer f_server{[this](const HttpServer::Request& request) {
    return HttpServer::Reply{.body = Files::ReadText(f_shop.path + "packed" + request.path).value_or("")};
  }};
};

}  // namespace

TEST_F(RepairTest, ADamagedTextTableIsFetchedAnew) {
  const std::string sound = engine::ReadContentFile(std::string(TABLE) + ".bytes").value();
  MeetDamagedTable(sound);
  // The damaged file must not stay in the cache, or the next start would read it again.
  EXPECT_FALSE(Files::Exists(CachedPath()));
  Publish(sound);
  PlayOn();
  EXPECT_TRUE(IsWhole());

  std::string damaged = Files::ReadText(CachedPath()).value();
  // Now the damage is done on the phone. The place is counted from the end: with 1040 bytes in the
  // cache and a table of 1000, byte 40 changes. One bit is flipped and the length stays the same.
  damaged[damaged.size() - sound.size()] ^= 0x40;
  KvSystem::StoredFiles::Write(CachedPath(), damaged);
  Launch();
  ReadTheWord();
  PlayOn();
  EXPECT_TRUE(IsWhole());
}

TEST_F(RepairTest, ATableThatIsPublishedDamagedKeepsNobodyFromHome) {
  const std::string sound = engine::ReadContentFile(std::string(TABLE) + ".bytes").value();
  MeetDamagedTable(sound);
  // The damaged table is still the published one, and the player has to get home all the same.
  PlayOn();
  EXPECT_FALSE(Files::Exists(CachedPath())) << "the one that came with the game has to do";

  // The next one is sound.
  Publish(sound);
  // The shop reports the same revision as before, so the game has to forget that it has downloaded
  // it. This must be saved before the launch, which starts the game anew.
  Work().assetListSaveData->assetData.downloadAssetRevision.clear();
  Work().assetListSaveData->Save(true);
  Launch();
  PlayOn();
  EXPECT_TRUE(IsWhole());
}

TEST_F(RepairTest, FilesThatBreakAPassOffAreFetchedOnceMoreAndThenRest) {
  Launch();
  ReachTitle();
  KvSystem::StoredFiles::Write(CachedPath(), "as it was published");
  const std::vector<std::string> names{std::string(TABLE)};
  // Taken once, before the passes, so that every check below asks about the same content.
  const std::string sum = AssetFile::GetSumsOfAssetFiles(names).at(0);
  // A pass that is damaged without naming an unreadable file, so the blame cannot be put on one of
  // them.
  const auto breakOff = [&] {
    DataPass pass;
    // Of no event at all.
    pass.group = DataGroup::EventMission;
    pass.load.files.emplace(names[0], TableLoad::File(SheetEx::Bytes(1)));
    pass.Read();
    ASSERT_TRUE(pass.IsDamaged() && pass.UnreadableFiles().empty());
    RememberUnreadable(pass);
  };
  AssetListSaveData& known = *Work().assetListSaveData;
  breakOff();
  EXPECT_FALSE(known.IsUnreadable(sum)) << "it may have been damaged here";
  // The same sum for the second time: now the content itself is held to be bad, and not just this
  // copy.
  breakOff();
  EXPECT_TRUE(known.IsUnreadable(sum));
  // Any other revision will do. The mark holds only for the one under which it was made.
  known.assetData.assetRevision += "1";
  EXPECT_FALSE(known.IsUnreadable(sum)) << "the others may fit together again";
}
