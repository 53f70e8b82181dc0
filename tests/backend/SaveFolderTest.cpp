/*
 * Spoils, locks or deletes the save file of the local service between or during starts of the
 * game, and checks that the player comes back whole or that the reason is told. Start runs one
 * game on a folder: it sets the root, makes the service, asks for the player's status, then reads
 * his points and settings. A first start makes the player with 700 points and moves the clock on,
 * so that a copy of the file exists for the later starts to be repaired from. The clock tests at
 * the end need no such start: they call a Backend directly with times of their own and look at the
 * time it keeps.
 */
#include "../TemporaryFolder.h"
#include "backend/data/TransactionSetting.h"
#include "backend/sdk/Services.h"
#include "backend/sdk/TalliskManager.h"
#include "backend/service/BackendFile.h"
#include "backend/service/LocalService.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "framework/WorkArea.h"
#include "player/AccountSaveData.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace KvSystem;
using engine::Json;
namespace Files = engine::Files;
namespace fs = std::filesystem;

namespace {

/// Starts of the game on a save folder that something has happened to in between.
class SaveFolderTest : public testing::Test {
 protected:
  // The root folder belongs to the whole process, so the one in use before is kept here and given
  // back by the destructor. What is kept is the persistent folder, which lies one level below the
  // root; hence the parent_path there.
  SaveFolderTest() : f_rootBefore(Files::PersistentFolder()) { LocalService::SetFile(""); }
  ~SaveFolderTest() override { Files::SetRootFolder(fs::path(f_rootBefore).parent_path()); }

  // What one start sees, as a value that is compared whole: Found{1, 700, "key", true} is the
  // first player with nothing lost.
  struct Found {
    int64_t player = 0, points = 0;  ///< 0: there is nobody, -1: the service does not answer
    std::string accountKey;
    bool agreed = false;  ///< to the terms
    bool operator==(const Found&) const = default;
  };
  // GoogleTest finds this by the argument's type when a comparison fails; without it the message
  // would show bare bytes.
  friend std::ostream& operator<<(std::ostream& out, const Found& found) {
    return out << "player " << found.player << " with " << found.points << " points and the key '" << found.accountKey << "'"
               << (found.agreed ? "" : ", and did not agree to the terms");
  }

  /// What a start finds. The first one on a folder makes a player.
  Found Start(const std::string& root, bool first = false) {
    Files::SetRootFolder(root);
    engine::World world;
    // Keeps the last text reported. It is a member and outlives the start, so a test that counts
    // on it being empty has to clear it first.
    world.reportError = [this](std::string_view text) { told = text; };
    TransactionSetting::Instance().useTallisk = true;
    TalliskManager::CreateInstance();
    // Makes a plain answer out of a call with callbacks, by stepping the world until one of them
    // has filled it. A reply gives its JSON and an error gives its code as a JSON text, which is
    // how the two are told apart below. After 600 steps without either it gives null, so that a
    // test fails and does not hang.
    const auto ask = [&](const TalliskCall& call) {
      std::optional<Json> answer;
      call.Send([&](const std::string& data) { answer = Json::Parse(data); },
                [&](const TalliskError& error) {
                  answer = Json(error.ErrorCode);
                  trouble = Json::Parse(error.ErrorDetailJSON.value_or("")).value_or(nullptr)["storage"].AsText();
                });
      for (int i = 0; i < 600 && !answer; i++) world.Step(1, 1);
      return answer.value_or(nullptr);
    };
    // The Home row holds the points that are read back below, and the MultiBattle row a name that
    // another test looks for in the bytes of the file. An add on a path that is there already
    // replaces the row, so 800 after 700 leaves one row.
    const auto save = [&](int points) {
      ask(TalliskPlayerData::SavePlayerData(
          std::vector<std::string>{"Home", "MultiBattle"},
          R"({"Home":[{"op":"add","path":"/0","value":{"ID":0,"point":)" + std::to_string(points) +
              R"(}}],"MultiBattle":[{"op":"add","path":"/9000","value":{"ID":9000,"friendSearchName":"friend 0 Nell"}}]})",
          false, {}));
    };
    // LoadSettings below has to fill this same object, or what is read after it would be old.
    Orvane::LocalSaveData& settings = *Orvane::Work().localSaveData;
    if (first) {
      ask(TalliskUserToken::CreatePlayer());
      save(700);
      settings.cooperation.udKey = "key";
      settings.systemSetting.SetSaveFlag(1);
      Orvane::SaveAccountKeys();
      // After a while what the player has done is in the copy.
      world.virtualClock()->Advance(11 * 60'000'000);
    }
    Found found;
    const Json status = ask(TalliskUserToken::GetPlayerStatus());
    // Set by whichever start was told and not taken back by a later one, so two starts in a row
    // count as told when either was.
    playerTold |= status["is_restored"].AsInteger() == 1;
    // An error came as a text and becomes -1. This keeps a service that fails apart from one that
    // knows of nobody, which is 0.
    found.player = status.IsText() ? -1 : status["player_id"].AsInteger();
    // Runs after the service has answered once from the file, so the file changes under a running
    // game. The points saved right after it are what must not be lost.
    if (meanwhile) {
      meanwhile();
      save(800);
    }
    if (found.player > 0)
      found.points =
          ask(TalliskPlayerData::LoadPlayerData(std::vector<std::string>{"Home"}))["player"]["Home"]["0"]["point"].AsInteger();
    Orvane::LoadSettings();
    found.accountKey = settings.cooperation.udKey;
    found.agreed = settings.systemSetting.CheckSaveFlag(1);
    // Copied while the world and the service still live, so the folder looks as it would after a
    // kill, with the journal still beside the database.
    if (!killedGame.empty()) fs::copy(root, killedGame, fs::copy_options::recursive);
    return found;
  }

  /// What is told to the player, who reads another text for each.
  std::string trouble;
  std::string told;
  bool playerTold = false;
  /// What becomes of the file while the game runs, which gives him 800 points afterwards.
  std::function<void()> meanwhile;
  /// Where to put what lies on the disk when the game is killed at its end.
  std::string killedGame;

 private:
  const std::string f_rootBefore;
};

// The folder of the first start serves as a pattern and no other start runs on it. Each case
// copies it, damages one file and starts twice.
TEST_F(SaveFolderTest, NoDamagedFileCostsThePlayer) {
  const TemporaryFolder folder;
  const std::string whole = folder.path + "whole";
  const Found owned{1, 700, "key", true};
  ASSERT_EQ(Start(whole, true), owned);

  // A plain function pointer will do, since none of the lambdas captures anything, and it lets the
  // table be constexpr.
  struct Damage {
    const char* name;
    void (*happen)(const std::string& path);
  };
  // The order counts: further down entries 2 and 3 are taken by index, as the two that leave
  // something of the file. Garbage keeps the file's size, so the size alone does not give it away.
  static constexpr Damage DAMAGES[] = {
      {"gone", [](const std::string& path) { Files::Delete(path); }},
      {"empty", [](const std::string& path) { Files::Write(path, std::string_view()); }},
      {"cut in half", [](const std::string& path) { fs::resize_file(path, fs::file_size(path) / 2); }},
      {"garbage", [](const std::string& path) { Files::Write(path, std::string(fs::file_size(path), 'x')); }},
  };
  int cases = 0;
  // Gives back what the first start after the damage finds. The second start must find the same,
  // or the repair would have held for one game only.
  const auto after = [&](std::initializer_list<std::string> files, const Damage& damage) {
    const std::string root = folder.path + "case";
    Files::DeleteFolder(root);
    fs::copy(whole, root, fs::copy_options::recursive);
    for (const std::string& file : files) damage.happen(root + "/" + file);
    cases++;
    const Found found = Start(root);
    EXPECT_EQ(Start(root), found) << "at the second start";
    return found;
  };
  std::vector<std::string> files;
  for (const std::string& path : Files::List(whole)) files.push_back(fs::relative(path, whole));
  // A short list would let the loops below pass with little tested. Nine files with four damages
  // each make 36 cases.
  ASSERT_GE(files.size(), 9u);
  for (const std::string& file : files)
    for (const Damage& damage : DAMAGES) {
      told.clear();
      playerTold = false;
      EXPECT_EQ(after({file}, damage), owned) << file << " is " << damage.name;
      // Damage to the database itself has to be reported; damage to another file has to be mended
      // without a word.
      EXPECT_EQ(told.empty(), file != "persistent/backend.db") << told;
      EXPECT_EQ(playerTold, !told.empty());
    }

  // Without the copy what is left of the file stays as it is, and nobody else takes the player's place.
  for (const Damage& damage : {DAMAGES[2], DAMAGES[3]}) {
    EXPECT_EQ(after({"persistent/backend.db", "persistent/backend.db.copy"}, damage).player, -1) << damage.name;
    // The word is taken out as it is read, so the next damage has to give its own.
    EXPECT_EQ(std::exchange(trouble, ""), "damaged");
  }
  // Both secrets of the device are lost, but only one player has ever lived here.
  for (const Damage& damage : DAMAGES) {
    // As a string_view, since == on two char pointers would compare addresses.
    if (std::string_view(damage.name) == "garbage") continue;  // which is as good a secret as any
    EXPECT_EQ(after({"persistent/device", "persistent/device.copy"}, damage), owned) << damage.name;
  }
  std::cout << cases << " cases" << std::endl;
}

TEST_F(SaveFolderTest, ARowWithAnOverwrittenLetterCanStillBeSaved) {
  const TemporaryFolder folder;
  const std::string file = folder.path + "persistent/backend.db";
  Start(folder.path, true);
  std::string bytes = Files::ReadText(file).value();
  // With at, a name that is not found throws and ends the test, where [] would write outside the
  // text.
  bytes.at(bytes.find("friend 0 Nell")) = 'x';
  Files::Write(file, bytes);
  // It does nothing to the file, but being set it makes Start save 800 points over the damaged
  // rows.
  meanwhile = [] {};
  EXPECT_EQ(Start(folder.path).points, 800);
}

// Three ways in which a save can be closed: by its rights, by a place where no file can lie, and
// by a newer version. Each gives -1 and a word for the reason. Once the rights or the version are
// put back the player is there as before, so the refusal has changed nothing.
TEST_F(SaveFolderTest, ASaveThatIsClosedToTheGameSaysWhy) {
  const TemporaryFolder folder;
  const std::string root = folder.path + "root";
  const Found owned{1, 700, "key", true};
  ASSERT_EQ(Start(root, true), owned);

  // The outer folder stays open to everybody, so that what lies in it can still be reached and
  // given other rights later.
  const auto allow = [&](fs::perms rights) {
    fs::permissions(folder.path, fs::perms::all);
    for (const auto& entry : fs::recursive_directory_iterator(folder.path)) fs::permissions(entry, rights);
  };
  // Who looks after a machine may write everywhere.
  const uid_t self = geteuid();
  constexpr uid_t NOBODY = 65534;
  allow(fs::perms::all & ~(fs::perms::owner_write | fs::perms::group_write | fs::perms::others_write));
  // Rights do not bind root, so root starts the game as another user. For anybody else seteuid
  // changes nothing.
  const uid_t reader = self == 0 ? NOBODY : self;
  ASSERT_EQ(seteuid(reader), 0);
  EXPECT_EQ(Start(root).player, -1);
  // Before the rights are given back, since only the owner or root may change them.
  ASSERT_EQ(seteuid(self), 0);
  EXPECT_EQ(std::exchange(trouble, ""), "unwritable");
  allow(fs::perms::owner_all);
  EXPECT_EQ(Start(root), owned);

  // A folder that is not there, a file where a folder would have to be, and a folder where the
  // file would have to be.
  for (const char* file : {"nowhere/players.db", "root/persistent/device/players.db", "root"}) {
    LocalService::SetFile(folder.path + file);
    EXPECT_EQ(Start(root).player, -1) << file;
    EXPECT_EQ(std::exchange(trouble, ""), "unwritable") << file;
  }
  LocalService::SetFile({});

  const auto setVersion = [&](int64_t change) {
    Database database(root + "/persistent/backend.db");
    database.Run("PRAGMA user_version = " + std::to_string(database.Number("PRAGMA user_version") + change));
  };
  setVersion(1);
  EXPECT_EQ(Start(root).player, -1);
  EXPECT_EQ(trouble, "newer");
  setVersion(-1);
  EXPECT_EQ(Start(root), owned);
}

TEST_F(SaveFolderTest, NothingHangsOnTheJournalOfAKilledGame) {
  const TemporaryFolder folder;
  killedGame = folder.path + "killed";
  const Found owned{1, 700, "key", true};
  ASSERT_EQ(Start(folder.path + "root", true), owned);
  // Emptied by the exchange, or the start on this folder would try to copy it onto itself.
  const std::string root = std::exchange(killedGame, ""), file = root + "/persistent/backend.db";
  ASSERT_TRUE(Files::Exists(file + "-wal"));
  // With the journal overwritten and the copy deleted, the 700 points can come from nothing but
  // the database file, so they must have been in it when the game was killed.
  ASSERT_TRUE(Files::Write(file + "-wal", std::string(5000, 'x')));
  Files::Delete(file + ".copy");
  EXPECT_EQ(Start(root), owned);
  EXPECT_EQ(told, "");
}

TEST_F(SaveFolderTest, AnOverwrittenRowComesBackAlone) {
  const TemporaryFolder folder;
  const std::string root = folder.path + "root", file = root + "/persistent/backend.db";
  const Found owned{1, 700, "key", true};
  ASSERT_EQ(Start(root, true), owned);
  std::string content = Files::ReadText(file).value();
  const size_t place = content.find(R"("point":700)");
  ASSERT_NE(place, content.npos);
  ASSERT_TRUE(Files::Write(file, content.replace(place, 5, "?????")));
  EXPECT_EQ(Start(root), owned);
  EXPECT_TRUE(playerTold) << told;
  // The file itself was sound.
  EXPECT_FALSE(Files::Exists(file + ".damaged"));
}

/// Each state in which a repair can be cut off.
TEST_F(SaveFolderTest, ARepairThatWasCutOffIsFinished) {
  const TemporaryFolder folder;
  const std::string root = folder.path + "root", file = root + "/persistent/backend.db";
  const Found owned{1, 700, "key", true};
  Start(root, true);
  ASSERT_EQ(Start(root), owned);
  const auto copy = Files::Read(file + ".copy");

  // The file was set aside and nothing has taken its place yet. The journal beside it belongs to
  // no file that is left and must not be applied to the one that is brought back.
  ASSERT_TRUE(Files::Move(file, file + ".damaged"));
  ASSERT_TRUE(Files::Write(file + "-wal", "the journal of another file"));
  EXPECT_EQ(Start(root), owned);
  Files::Delete(file);
  // The new file was half written. The start must not take the half for a whole, but begin again
  // from the copy.
  ASSERT_TRUE(Files::Write(file + ".new", std::span(*copy).first(copy->size() / 2)));
  EXPECT_EQ(Start(root), owned);
}

TEST_F(SaveFolderTest, WhateverBecomesOfTheFileWhatIsPlayedAfterwardsStays) {
  const TemporaryFolder folder;
  const std::string root = folder.path + "root", file = root + "/persistent/backend.db";
  Start(root, true);
  // The copy takes the file's place under the running game, as it would when another game had
  // repaired it.
  const auto isRepaired = [&] { ASSERT_TRUE(Files::Replace(file, *Files::Read(file + ".copy"))); };
  // The copy goes as well, so nothing on the disk is left to bring the player back from.
  const auto isDeleted = [&] {
    for (const char* part : {"", "-wal", "-shm", ".copy"}) Files::Delete(file + part);
  };
  for (const std::function<void()>& happens : std::initializer_list<std::function<void()>>{isRepaired, isDeleted}) {
    meanwhile = happens;
    EXPECT_EQ(Start(root).points, 800);
    // The second start only looks: the 800 points have to come from the disk.
    meanwhile = nullptr;
    EXPECT_EQ(Start(root).points, 800);
  }
}

/// Each of them may be the first to miss it. What one has brought back stays for all.
TEST_F(SaveFolderTest, ALostFileComesBackOnceForAllWhoStartAtOnce) {
  constexpr int64_t GAMES = 4;
  const TemporaryFolder folder;
  const std::string file = folder.path + "players.db";
  LocalService::SetFile(file);
  // Each game has a folder of its own but the file is shared. Players get their numbers in the
  // order they are made, so game 3 has to find player 3.
  const auto plays = [&](int64_t game, bool first) {
    return Start(folder.path + std::to_string(game), first) == Found{game, 700, "key", true};
  };
  for (int64_t game = 1; game <= GAMES; ++game) ASSERT_TRUE(plays(game, true));
  for (int round = 0; round < 2; ++round) {
    Files::Delete(file);
    // A fork for each start lets them race for the missing file as separate processes. _exit skips
    // the exit handlers taken over from the parent, and the result travels in the exit code.
    for (int64_t game = 1; game <= GAMES; ++game)
      if (fork() == 0) _exit(plays(game, false) ? 0 : 1);
    int status = 0;
    // Takes the children in whatever order they end. A status of 0 means that one ended by itself
    // with code 0; a crash or a wrong find gives another value.
    for (int64_t game = 1; game <= GAMES; ++game) EXPECT_TRUE(wait(&status) > 0 && status == 0);
    EXPECT_FALSE(Files::Exists(file + ".damaged"));
  }
  LocalService::SetFile({});
}

TEST_F(SaveFolderTest, ACopyIsMadeBesideTheCallsAndNeverANewFile) {
  const TemporaryFolder folder;
  const std::string file = folder.path + "players.db";
  engine::World world;
  Backend backend(file, "device", Catalogue(Json::Object()));
  // 60 is the least time between two copies: after the one at 1000 a call at 1059 makes none, and
  // at 1060 one is due.
  CopyKeeper copies(file, 60);
  const auto has = [&](const char* what) {
    return Database(file + ".copy").Number("SELECT COUNT(*) FROM meta WHERE name = ?", what) != 0;
  };
  // The row goes in before KeepUp, so a copy made for this call has to hold it, and has() can tell
  // how far the copy has got.
  const auto call = [&](const char* what, int64_t time) {
    backend.database.Run("INSERT INTO meta VALUES(?, 1)", what);
    copies.KeepUp(backend, time);
  };
  call("first", 1000);
  {
    // Somebody always calls.
    const Database::Transaction busy(backend.database);
    world.Step(1, 1);
    EXPECT_TRUE(has("first"));
  }
  call("soon", 1059);
  world.Step(1, 1);
  EXPECT_FALSE(has("soon"));
  call("later", 1060);
  // The next call brings back what is lost, unless something lies in its place.
  Files::Delete(file);
  // A copy is due, but its source is gone. The step must make neither an empty file in that place
  // nor a copy of nothing.
  world.Step(1, 1);
  EXPECT_FALSE(Files::Exists(file));
  EXPECT_FALSE(has("later"));
}

// Clocks

constexpr int64_t DAY = 86400, TODAY = 1'800'000'000;

// One ranking whose rounds follow each other without a gap: it is open for 864000 seconds, or 10
// days, gives rewards for 4 more, and again_after is just those 14 days.
Catalogue Seasons() {
  return Catalogue(
      Json::Parse(R"({"rankings": [{"id": 3, "name_for_api": "500", "opened_at": 1598886000, "competition_closed_at": 1599750000,
    "reward_opened_at": 1599750000, "closed_at": 1600095600, "again_after": 1209600}]})")
          .value());
}

// Each line opens a new Backend, so what it knows of earlier starts comes from the file. On the
// holiday the device goes from day 8 to 50 and the service from 9 to 15: 50 and 15 both leave 1
// over whole weeks, so the weekdays agree again. Ten years ahead, 3701 and 19 both leave 5.
TEST(ServiceClockTest, ADeviceWithAWrongClockCostsNoDays) {
  struct Start {
    const char* what;
    int64_t device, service;  // days of the device's clock and of the service's, from the first start on
  };
  // A start a line. The service's days never go back, and go on whatever has happened.
  static constexpr Start STARTS[] = {
      {"the first start", 0, 0},
      {"the next day", 1, 1},
      {"six days away", 7, 7},
      {"a day back", 6, 7},
      {"and on from there", 8, 9},
      {"a holiday, without its whole weeks", 50, 15},
      {"before the device knows the time", -TODAY / DAY, 15},
      {"now it knows", 51, 16},
      {"ten years ahead", 51 + 3650, 19},
      {"and right again", 52, 19},
      {"the day after", 53, 20},
      {"four days behind", 49, 20},
      {"put right", 54, 21},
      {"behind once more", 50, 21},
      {"and put right", 55, 22},
  };
  const TemporaryFolder folder;
  int64_t first = 0;
  for (const Start& start : STARTS) {
    Backend backend(folder.path + "backend.db", "device", Seasons());
    // -TODAY / DAY is cut to -20833, so that start calls at 28800 seconds after the epoch.
    const Backend::Answer answer = backend.Call("TalliskUserTokenGetPlayerStatus", "", TODAY + start.device * DAY);
    ASSERT_TRUE(answer.success) << answer.json;
    // The service's time need not be the device's, so days are counted from what it said first.
    if (first == 0) first = backend.now;
    EXPECT_EQ((backend.now - first) / DAY, start.service) << start.what;
  }
}

TEST(ServiceClockTest, ADayBeginsAtNightAndIsCalledAsOnThePlayersCalendar) {
  engine::World world;
  constexpr int64_t HOUR = 3600, WEEK = 7 * DAY;
  for (const int32_t zone : {-11, 0, 9, 14}) {
    world.virtualClock()->utcOffsetSeconds = static_cast<int32_t>(zone * HOUR);
    for (const int64_t start : {TODAY, TODAY + 3 * DAY + 5 * HOUR, int64_t{0}}) {
      Backend backend(":memory:", "device", Seasons());
      // An older version has shown him the title.
      backend.database.Run("INSERT INTO meta VALUES('clock_offset', ?)", Backend::FIRST_DAY - start);
      for (const int64_t time : {start, start + 6 * DAY, start + 30 * DAY + HOUR}) {
        backend.Call("TalliskUserTokenGetPlayerStatus", "", time);
        // Compares the place within the week, so weekday and hour both have to agree; the
        // service's calendar runs nine hours ahead of UTC. One more WEEK keeps the right side from
        // going below zero: a start at 0 in zone -11 gives -39600, and % would keep the sign.
        EXPECT_EQ((backend.now + 9 * HOUR) % WEEK, (time + zone * HOUR + WEEK) % WEEK);
      }
      // Thirty days have gone by, yet the service is less than 21 past its first, since whole
      // weeks of the long absence were left out.
      EXPECT_LT(backend.now - Backend::FIRST_DAY, 3 * WEEK);
    }
  }
}

/// One of two games that share the file has waited for its turn.
TEST(ServiceClockTest, CallsThatOvertakeEachOtherMoveNoClock) {
  const TemporaryFolder folder;
  Backend one(folder.path + "backend.db", "one", Seasons()), other(folder.path + "backend.db", "other", Seasons());
  one.Call("TalliskUserTokenGetPlayerStatus", "", TODAY);
  const int64_t first = one.now;
  // The other game always comes a second late. If its calls counted as a clock put back, and the
  // next ones as time gone by, a turn would add more than its one second.
  for (int64_t second = 1; second <= 100; ++second) {
    one.Call("TalliskUserTokenGetPlayerStatus", "", TODAY + second);
    other.Call("TalliskUserTokenGetPlayerStatus", "", TODAY + second - 1);
  }
  EXPECT_EQ(other.now - first, 100);
}

TEST(ServiceClockTest, WhoeverWasAwayForAMonthComesBackAlsoOverAnUpdate) {
  const TemporaryFolder folder;
  const std::string file = folder.path + "backend.db";
  // Opens the file anew for each day, as a start would, and gives the time of return together with
  // the service's own time, since the two are equal just when the return is now.
  const auto returnedAt = [&](int64_t day) {
    Backend backend(file, "device", Seasons());
    const Json reply = Json::Parse(backend.Call("TalliskUserTokenGetPlayerStatus", "", TODAY + day * DAY).json).value_or(nullptr);
    return std::pair(reply["returned_at"].AsInteger(), backend.now);
  };
  Backend(file, "device", Seasons()).Call("TalliskUserTokenCreatePlayer", "", TODAY);
  EXPECT_EQ(returnedAt(20).first, 0);
  // Twenty days were no return, but the thirty from day 20 to day 50 are. A day later the same
  // time is still given.
  const auto [returned, now] = returnedAt(50);
  EXPECT_EQ(returned, now);
  EXPECT_EQ(returnedAt(51).first, returned);
  {
    // A version that did not know when somebody was there.
    Database database(file);
    // Takes the file back to an older form that the next Backend has to bring up to date.
    // updated_at gets the service's clock, as if the player had just saved.
    for (const char* column : {"seen_at", "returned_at"}) database.Run("ALTER TABLE player DROP COLUMN " + std::string(column));
    database.Run("PRAGMA user_version = " + std::to_string(database.Number("PRAGMA user_version") - 3));
    database.Run("UPDATE player SET updated_at = (SELECT value FROM meta WHERE name = 'clock')");
  }
  const auto [again, later] = returnedAt(90);
  EXPECT_EQ(again, later);
}

TEST(ServiceClockTest, SeasonsBeginAnewInAnyYear) {
  const TemporaryFolder folder;
  Backend backend(folder.path + "backend.db", "device", Seasons());
  const auto call = [&](std::string_view entry, const char* json, int64_t day) {
    const Backend::Answer answer = backend.Call(entry, json, TODAY + day * DAY);
    return Json::Parse(answer.json).value_or(nullptr);
  };
  call("TalliskUserTokenCreatePlayer", "", 0);
  EXPECT_EQ(call("TalliskRankingUpdateRankingScore", R"({"id":3,"score":50})", 1)["rank"].AsInteger(), 1);
  // 130 seasons of 14 days and 3 more make day 1823, early in season 130.
  constexpr int64_t LENGTH = 14, SEASON = 130, day = SEASON * LENGTH + 3;
  // Steps of six days are short enough to be counted in full. In one leap the service would leave
  // out whole weeks and never reach that season.
  for (int64_t before = 1; before < day; before += 6) call("TalliskUserTokenGetPlayerStatus", "", before);
  // The season of that day, with its own number, dates and scores.
  const Json list = call("TalliskRankingGetRankings", "{}", day);
  ASSERT_EQ(list["rankings"].Size(), 1u) << list.Write();
  const Json& season = list["rankings"].Items()[0];
  // Each round adds 1000 to the id, so this one is 130003.
  EXPECT_EQ(season["id"].AsInteger(), 3 + SEASON * 1000);
  EXPECT_EQ(season["opened_at"].AsInteger(), Backend::FIRST_DAY + SEASON * LENGTH * DAY);
  const Json own = call("TalliskRankingGetMyRanks", R"({"uniqueKeys":["500"]})", day);
  EXPECT_EQ(own["ranks"].Items()[0]["ranking_player_not_found"].AsText(), "true");
  // A match that has lasted over the end counts for nobody.
  const Json late = call("TalliskRankingUpdateRankingScore", R"({"id":3,"score":90})", day);
  // The score was sent with id 3, which is the first season's and long closed.
  EXPECT_NE(late.Write().find("RANKING_SAVE_CLOSED"), std::string::npos) << late.Write();
}

}  // namespace
