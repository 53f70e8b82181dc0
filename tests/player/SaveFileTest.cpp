/*
 * Writes save records to real files and reads them back, so that what is compared has passed
 * through the disk. The fixture owns one object for each kind of save, and its destructor deletes
 * their files, so a test starts without what the one before it left. Several tests go behind the
 * objects with `engine::Files` to shorten, move or alter a file, and `Load` then has to decide
 * what still counts. The layout test needs no file: it hashes the bytes that `Fields` puts into an
 * archive. Asynchronous saving and loading advance while the world is stepped.
 */
#include <gtest/gtest.h>

#include "engine/Files.h"
#include "engine/World.h"
#include "framework/Convert.h"
#include "player/AccountSaveData.h"
#include "player/File.h"
#include "player/GameSaveData.h"
#include "player/LocalSaveData.h"

using namespace Orvane;

namespace {

class SaveFileTest : public testing::Test {
 protected:
  ~SaveFileTest() override {
    settings.Delete();
    match.Delete();
    login.Delete();
  }

  static std::string PathOf(std::string_view name) { return File::GetFilePath(name, File::DOCUMENT_DIRECTORY_NAME); }
  // Dereferences the result unchecked, so the file has to exist: call this only behind a `Save`
  // that was asserted.
  static std::vector<uint8_t> Read(std::string_view name) { return *engine::Files::Read(PathOf(name)); }

  static constexpr std::string_view SETTINGS = "sxv2fqa7wc7f8xfy";
  engine::World world;
  LocalSaveData settings;
  GameSaveData match;
  LoginTimeSaveData login;
};

}  // namespace

/// A new field takes its bytes from the `Reserve` behind it. Else the files of the last version are read wrong.
TEST(SaveLayoutTest, FilesOfTheLastVersionAreReadAsTheyWereWritten) {
  // The record is taken by value, so `Fields` runs over a copy. The whole buffer is hashed and not
  // just the part the record fills, so the digests below hold for this buffer size only.
  const auto sum = [](auto record) {
    engine::Bytes image(65536);
    constexpr SaveArchive::Secret NONE{};
    SaveArchive archive(std::span<uint8_t>(image), NONE);
    record.Fields(archive);
    return Convert::BytesToMD5(image);
  };
  GameSnapshot match;
  match.saveVersion = GameSaveData::SAVE_DATA_VERSION;
  // The digest depends on the order, the width and the default value of the fields. A changed
  // default shows here just like a moved field.
  EXPECT_EQ(sum(match), "f218754666cb5ac4336b0ebff3744332");
  EXPECT_EQ(sum(LocalSettings()), "e72b017dddce179901289e9fda6c1464");
}

TEST_F(SaveFileTest, EverySettingComesBack) {
  settings.config.bgmVolume = 35;
  settings.config.frameRate = Define::FrameRate::_60;
  settings.area.selectedSeriesID = 270070100;
  // Assigns through the returned reference. The check below looks for the number in
  // `selectedAreaIDs[1]`, so the slot has to survive as well as the value.
  settings.area.selectedAreaID() = 283010200;
  settings.diorama.cameraX = -1.25f;
  // The last letter takes two bytes in UTF-8, so a length counted in letters would cut the text
  // short.
  settings.cooperation.udKey = "device ü";
  settings.specialMoveSort.filter5[15] = 7;
  ASSERT_TRUE(settings.Save(false));
  const auto first = Read(SETTINGS);
  EXPECT_EQ(first.size(), 4096u);
  // The text must not stand readable in the raw bytes. Just its ASCII part is searched for.
  EXPECT_EQ(std::string(first.begin(), first.end()).find("device"), std::string::npos);

  LocalSaveData loaded;
  ASSERT_TRUE(loaded.Load());
  EXPECT_EQ(loaded.config.bgmVolume, 35);
  EXPECT_EQ(loaded.config.frameRate, Define::FrameRate::_60);
  EXPECT_EQ(loaded.area.selectedAreaIDs[1], 283010200);
  EXPECT_EQ(loaded.diorama.cameraX, -1.25f);
  EXPECT_EQ(loaded.cooperation.udKey, "device ü");
  EXPECT_EQ(loaded.specialMoveSort.filter5[15], 7);

  // Migration keeps the settings but empties `udKey`, which is why the file saved next has to
  // differ from the first.
  loaded.Migration();
  EXPECT_EQ(loaded.config.bgmVolume, 35);
  EXPECT_EQ(loaded.cooperation.udKey, "");
  ASSERT_TRUE(loaded.Save(false));
  EXPECT_NE(Read(SETTINGS), first);

  // More than the file can hold is refused, and the old file stays.
  settings.cooperation.zqKey.assign(5000, 'x');
  // The 5000 letters alone exceed the 4096 bytes of the file.
  EXPECT_FALSE(settings.Save(false));
  EXPECT_TRUE(loaded.Load());
}

TEST_F(SaveFileTest, TwoWritesInARowMayBeCutOff) {
  settings.config.seVolume = 1;
  ASSERT_TRUE(settings.Save(false));
  const auto whole = Read(SETTINGS);
  // Loads into a fresh object, so the volume can only come from the disk. A failed assertion
  // leaves just this lambda, and the test goes on.
  const auto expectVolume = [](int32_t volume) {
    LocalSaveData loaded;
    ASSERT_TRUE(loaded.Load());
    EXPECT_EQ(loaded.config.seVolume, volume);
  };
  const std::string temp = PathOf("_" + std::string(SETTINGS)), copy = PathOf("__" + std::string(SETTINGS));
  // Both stop while the new content is being written.
  for (const size_t length : {100u, 4000u}) {
    ASSERT_TRUE(engine::Files::Write(temp, std::span(whole).first(length)));
    expectVolume(1);
  }
  // The next stops between the two moves of its swap, the one after it again while writing.
  settings.config.seVolume = 2;
  ASSERT_TRUE(settings.Save(false));
  // Now the place of the file is empty, `temp` holds the new content with volume 2 and `copy` gets
  // the old one with volume 1. The new content has to win.
  ASSERT_TRUE(engine::Files::Move(PathOf(SETTINGS), temp));
  ASSERT_TRUE(engine::Files::Write(copy, whole));
  expectVolume(2);
  // `temp` is now useless and `copy` still says 1, so a 2 can only come from the file itself: the
  // `Load` before must have put it back in its place.
  ASSERT_TRUE(engine::Files::Write(temp, std::span(whole).first(5)));
  expectVolume(2);
  // None of what they leave comes back once the file is deleted.
  ASSERT_TRUE(engine::Files::Write(copy, whole));
  // `copy` holds a complete file at this point, so a `Delete` that removed just the main file
  // would let the next `Load` succeed.
  settings.Delete();
  EXPECT_FALSE(settings.Load());
}

TEST_F(SaveFileTest, DamageIsNoticedAndTheCopyTakesItsPlace) {
  match.gameInfo.gameID = 1234567890;
  ASSERT_TRUE(match.Save(false));
  const std::string path = PathOf("p2mfr70h0u19jz0n"), copy = path + ".copy";
  const auto whole = *engine::Files::Read(path);
  // An empty file, one that lacks its last byte, and one of the right length filled with zeros.
  // The next line adds three copies with a single bit flipped: in the first byte, in byte 7000 and
  // in the last.
  std::vector<std::vector<uint8_t>> damages{{}, {whole.begin(), whole.end() - 1}, std::vector<uint8_t>(whole.size())};
  for (const size_t at : {size_t{0}, size_t{7000}, whole.size() - 1}) damages.emplace_back(whole)[at] ^= 1;
  for (const auto& damage : damages) {
    ASSERT_TRUE(engine::Files::Write(path, damage));
    ASSERT_TRUE(engine::Files::Write(copy, damage));
    // The 5 is a marker. It must outlast the failed `Load`, so nothing may reach the record before
    // the file has been found whole.
    match.gameInfo.gameID = 5;
    EXPECT_FALSE(match.Load());
    EXPECT_EQ(match.gameInfo.gameID, 5);
    ASSERT_TRUE(engine::Files::Write(copy, whole));
    EXPECT_TRUE(match.Load());
    EXPECT_EQ(match.gameInfo.gameID, 1234567890);
    // Loading from the copy also repairs the main file, byte for byte.
    EXPECT_EQ(engine::Files::Read(path), whole);
  }
}

TEST_F(SaveFileTest, AMatchComesBackAsItStood) {
  match.gameInfo.exchange.attackSpecialMoveType = Define::SpecialMoveType::Block;
  match.characterInfos[1][5].position = {1.2346f, -32.76f, 41};
  match.goalHistoryList.push_back(
      {.team = GameTeam::Right, .half = GameHalf::Second, .characterID = 9, .gameTime = 70, .ownGoal = true});
  // The inner lists have 2, 0 and 1 entries. The empty one must keep its place, or the 8 would not
  // be found at index 2.
  match.achievementInfos = {{{true, 3}, {}}, {}, {{false, 8}}};
  TotalBattleRecordEntity total(4), back(0);
  total.numUsedSpecialMovesOfSoul[3] = 12;
  total.numSendStamps = 6;
  match.totalBattleRecord.Store(total);
  match.pointItemInfos[59].gridNo = 77;
  match.gameInfo.weakened = true;
  match.teamInfos[1].captainID = 490000100;
  ASSERT_TRUE(match.Save(false));

  GameSaveData loaded;
  ASSERT_TRUE(loaded.Load());
  EXPECT_EQ(loaded.gameInfo.exchange.attackSpecialMoveType, Define::SpecialMoveType::Block);
  EXPECT_TRUE(loaded.gameInfo.weakened);
  EXPECT_EQ(loaded.teamInfos[1].captainID, 490000100);
  // Positions are kept to three decimals: 1.2346 comes back as 1.235.
  EXPECT_EQ(loaded.characterInfos[1][5].position, engine::Vector3(1.235f, -32.76f, 41));
  ASSERT_EQ(loaded.goalHistoryList.size(), 1u);
  EXPECT_TRUE(loaded.goalHistoryList[0].ownGoal && loaded.goalHistoryList[0].team == GameTeam::Right);
  ASSERT_EQ(loaded.achievementInfos.size(), 3u);
  EXPECT_EQ(loaded.achievementInfos[2][0].value, 8);
  loaded.totalBattleRecord.Restore(back);
  EXPECT_EQ(back.numUsedSpecialMovesOfSoul[3], 12);
  EXPECT_EQ(back.numSendStamps, 6);
  EXPECT_EQ(loaded.pointItemInfos[59].gridNo, 77);

  // A list that would run into the seal is not written.
  match.goalHistoryList.resize(300);
  EXPECT_FALSE(match.Save(false));
  loaded.Delete();
  EXPECT_EQ(loaded.gameInfo.gameID, -1);
  EXPECT_FALSE(loaded.Load());
}

TEST_F(SaveFileTest, TheLoginTimeIsSavedAndLoadedBesideTheGame) {
  login.loginTime = 60;
  login.AsyncSave();
  // Changed after the save has begun. The 60 expected at the end shows that `AsyncSave` took the
  // value when it was called.
  login.loginTime = 61;
  // The bound turns a save that never ends into a failed check below instead of a hang.
  for (int i = 0; login.IsSaving() && i < 1000; ++i) world.Step(1, 1);
  EXPECT_TRUE(login.IsSucceededSave());
  login.AsyncLoad();
  // Loading has begun but no frame has passed, so the record is still untouched.
  EXPECT_EQ(login.loginTime, 61);
  for (int i = 0; login.IsLoading() && i < 1000; ++i) world.Step(1, 1);
  EXPECT_TRUE(login.IsSucceededLoad());
  EXPECT_EQ(login.loginTime, 60);
}
