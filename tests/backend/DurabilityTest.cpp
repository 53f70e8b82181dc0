/*
 * Checks that the backend's database survives a kill and a damaged journal. One test cuts or flips
 * the SQLite write-ahead log at many places and counts the saves that are left. The other forks a
 * child that plays random steps and reports them through a pipe, kills it, and compares the file
 * with a model: Call turns a step into a request, After works out its effect on a Purse, and Look
 * reads the same Purse from the database.
 */
#include "../TemporaryFolder.h"
#include "backend/service/Backend.h"
#include "engine/Files.h"

#include <gtest/gtest.h>

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <random>

using engine::Json;
using namespace KvSystem;

namespace {

/// What a player owns, as far as this test moves it.
struct Purse {
  int64_t coins = 1000, bought = 0, gifts = 0, claims = 0, saved = 0;
  bool operator==(const Purse&) const = default;
};
std::ostream& operator<<(std::ostream& out, const Purse& purse) {
  return out << purse.coins << " coins, " << purse.bought << " bought, " << purse.gifts << " gifts, " << purse.claims
             << " claims, saved " << purse.saved;
}

// The order is that of ENTRIES in Call, and Num bounds the random choice in Play.
enum class Action : int32_t { Save, Buy, BuyAndSave, ClaimOnce, ClaimAgain, Receive, Num };
// Sent through the pipe as raw bytes, so it must stay trivially copyable and free of pointers.
struct Step {
  Action action;
  int32_t number;  // grows with every step, so that no two saves are alike
  bool done;
};

constexpr int PRICE = 3, PRIZE = 5;

Catalogue TestCatalogue() {
  return Catalogue(Json::Parse(R"({
    "currencies": [{"id": 2, "name": "Coins", "start": 1000}],
    "products": [{"id": 7, "currency": 2, "price": 3, "items": [{"value": 360300021, "quantity": 1}]}],
    "achievements": [{"key": "again", "items": [{"type": 1, "value": 2, "quantity": 5}]}, {"key": "once", "items": [{"type": 1, "value": 2, "quantity": 5}]}]
  })").value());
}

std::pair<std::string, std::string> Call(const Step& step) {
  const std::string tables =
      R"({"Item":[{"op":"replace","path":"/1","value":{"ID":1,"num":)" + std::to_string(step.number) + "}}]}";
  // One body carries the fields for the different entry points. Receive shares its entry with Save
  // and differs just by the inventoryIds.
  Json json;
  json.Set("names", Json::List()).Append("Item");
  json.Set("playerData", tables);
  json.Set("replace", false);
  json.Set("asReceived", true);
  json.Set("productId", 7);
  json.Set("quantity", 1);
  json.Set("currencyId", 2);
  json.Set("keys", Json::List()).Append(step.action == Action::ClaimOnce ? "once" : "again");
  if (step.action == Action::Receive) json.Set("inventoryIds", Json::List()).Append(step.number % 40);
  static constexpr const char* ENTRIES[] = {"TalliskPlayerDataSavePlayerData",
                                            "TalliskPaymentPurchase",
                                            "TalliskPaymentPurchaseAndSave",
                                            "TalliskAchievementClaimAchievementPrizesAndSave",
                                            "TalliskRepeatedAchievementClaimAchievementPrizesAndSave",
                                            "TalliskPlayerDataSavePlayerData"};
  return {ENTRIES[static_cast<int32_t>(step.action)], json.Write()};
}

Purse After(Purse purse, const Step& step) {
  const bool buys = step.action == Action::Buy || step.action == Action::BuyAndSave;
  // A refused purchase changes nothing, not even the save that came with BuyAndSave.
  if (buys && purse.coins < PRICE) return purse;
  if (buys) purse.coins -= PRICE, purse.bought++, purse.gifts++;
  // A second ClaimOnce pays nothing but still saves its tables, so saved moves on below.
  const bool first = step.action == Action::ClaimOnce && purse.claims == 0;
  purse.claims += first;
  if (first || step.action == Action::ClaimAgain) purse.coins += PRIZE, purse.gifts++;
  if (step.action != Action::Buy) purse.saved = step.number;
  return purse;
}

Purse Look(Backend& backend) {
  Database& d = backend.database;
  // In the order of the fields of Purse. The inventory count takes in received gifts too, which is
  // why Receive leaves gifts alone in After.
  return {d.Number("SELECT free + paid FROM balance WHERE currency = 2"), d.Number("SELECT SUM(quantity) FROM payment"),
          d.Number("SELECT COUNT(*) FROM inventory"), d.Number("SELECT COUNT(*) FROM achievement"),
          d.Number("SELECT json_extract(json, '$.num') FROM player_row")};
}

/// Plays until it is killed. It tells of each step before it begins and when it is confirmed.
[[noreturn]] void Play(const std::string& file, int pipe, int32_t number) {
  Backend backend(file, "device", TestCatalogue());
  std::minstd_rand random(static_cast<uint32_t>(number) + 1);
  for (;; number++) {
    Step step{Action(random() % static_cast<uint32_t>(Action::Num)), number, false};
    const auto [entry, json] = Call(step);
    if (write(pipe, &step, sizeof(step)) < 0) _exit(1);
    // The result is not looked at: a refused purchase is confirmed like the rest, and After
    // refuses it too.
    backend.Call(entry, json, 1'800'000'000 + number);
    step.done = true;
    if (write(pipe, &step, sizeof(step)) < 0) _exit(1);
  }
}

/// Killed before the journal was emptied, and that is damaged as well: whatever was confirmed before the break is there.
TEST(DurabilityTest, ABrokenJournalCostsOnlyWhatFollowsTheBreak) {
  constexpr int32_t SAVES = 6;
  const TemporaryFolder folder;
  const std::string file = folder.path + "backend.db", killed = folder.path + "killed.db";
  std::string whole, journal;
  size_t ends[SAVES + 1]{};
  {
    Backend backend(file, "device", TestCatalogue());
    backend.Call("TalliskUserTokenCreatePlayer", "", 1'800'000'000);
    // Moves the new player into the main file, so that the journal holds nothing but the saves and
    // ends[0] = 0 stands for none of them.
    backend.database.EmptyJournal();
    for (int32_t number = 1; number <= SAVES; ++number) {
      const auto [entry, json] = Call({Action::Save, number, false});
      ASSERT_TRUE(backend.Call(entry, json, 1'800'000'000 + number).success);
      ends[number] = std::filesystem::file_size(file + "-wal");
    }
    // Copied while the backend is open, because SQLite empties and removes the log when the last
    // connection closes.
    whole = engine::Files::ReadText(file).value();
    journal = engine::Files::ReadText(file + "-wal").value();
  }
  const auto expectSaves = [&](const std::string& damaged, size_t soundBytes) {
    // The -shm file indexes the log, and one left from the round before would describe different
    // bytes.
    std::filesystem::remove(killed + "-shm");
    ASSERT_TRUE(engine::Files::Write(killed, whole) && engine::Files::Write(killed + "-wal", damaged));
    // Counts the saves that end at or before the damage. A break between ends[2] and ends[3] finds
    // ends[3] as the first greater one, and 3 - 1 = 2 saves must be left.
    const auto sound = std::upper_bound(std::begin(ends), std::end(ends), soundBytes) - std::begin(ends) - 1;
    Backend backend(killed, "device", TestCatalogue());
    EXPECT_EQ(Look(backend).saved, sound) << soundBytes << " of " << journal.size() << " bytes";
  };
  const size_t pause = journal.size() / 60;
  for (size_t place = 0; place < journal.size(); place += pause) {
    std::string damaged = journal;
    damaged[place] = static_cast<char>(~damaged[place]);
    expectSaves(damaged, place);
    expectSaves(journal.substr(0, place), place);
  }
  expectSaves(journal, journal.size());
  expectSaves(std::string(journal.size(), 0), 0);
}

TEST(DurabilityTest, NothingOwnedIsLostOrDoubledByAKill) {
  // SOCCER_KILLS=1000 for the long run.
  const char* wanted = std::getenv("SOCCER_KILLS");
  const int kills = wanted ? std::atoi(wanted) : 20;
  const TemporaryFolder folder;
  const std::string file = folder.path + "backend.db";
  Backend(file, "device", TestCatalogue()).Call("TalliskUserTokenCreatePlayer", "", 1'800'000'000);

  std::minstd_rand random(7);
  Purse purse;
  int32_t number = 1, steps = 0, repeated = 0;
  for (int kill_ = 0; kill_ < kills; kill_++) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    // No backend is open here in the parent, as a SQLite connection must not be carried over a
    // fork.
    const pid_t child = fork();
    if (child == 0) Play(file, ends[1], number);
    // Without this the parent would hold the pipe open itself, and hear would wait for ever after
    // the child's death.
    close(ends[1]);
    // Mostly while it plays, and now and then while it still opens the file.
    Step step{};
    std::optional<Step> open;
    const auto hear = [&] { return read(ends[0], &step, sizeof(step)) == sizeof(step); };
    bool told = random() % 8 != 0 && hear();
    usleep(useconds_t(random() % 40'000));
    kill(child, SIGKILL);
    // The child must be gone, with its file locks, before the parent opens the database.
    waitpid(child, nullptr, 0);

    // A message heard before the kill is still in step, so the first round works on it without
    // reading another.
    for (; told || hear(); told = false) {
      number = step.number + 1;
      if (!step.done) {
        open = step;
        continue;
      }
      purse = After(purse, step);
      open.reset();
      steps++;
    }
    close(ends[0]);

    Backend backend(file, "device", TestCatalogue());
    const Purse found = Look(backend);
    if (!open) {
      ASSERT_EQ(found, purse) << "after kill " << kill_;
      continue;
    }
    // The last step happened whole or not at all.
    const Purse next = After(purse, *open);
    ASSERT_TRUE(found == purse || found == next)
        << "after kill " << kill_ << " in step " << static_cast<int32_t>(open->action) << ": " << found << "; was " << purse;
    // Nobody heard the answer, so the game asks again. A bare purchase it repeats only after a look at the count.
    const bool again = open->action != Action::Buy || found == purse;
    // A step that took effect is still repeated unless it is a bare purchase, and must not count
    // twice: ClaimAgain at 100 coins ends at 105 whether the first try got through or not.
    if (again) {
      const auto [entry, json] = Call(*open);
      backend.Call(entry, json, 1'800'000'000 + number);
      repeated++;
    }
    purse = next;
    ASSERT_EQ(Look(backend), purse) << "after the repeated step " << static_cast<int32_t>(open->action);
  }
  std::cout << kills << " kills, " << steps << " confirmed steps, " << repeated << " repeated: " << purse << std::endl;
}

}  // namespace
