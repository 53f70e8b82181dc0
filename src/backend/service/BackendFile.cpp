#include "backend/service/BackendFile.h"

#include "engine/ContentFolder.h"
#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/Numbers.h"
#include "engine/World.h"
#include "partner/UnixTime.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <mutex>
#include <optional>
#include <vector>

namespace KvSystem {

namespace {

engine::Json ReadFile(const std::string& path) {
  const auto text = engine::ReadContentFile(path);
  engine::JsonError error;
  auto json = text ? engine::Json::Parse(*text, &error, path) : engine::Json::Object();
  if (!json) engine::World::Current().reportError(error.Message());
  return json.value_or(engine::Json::Object());
}

/// What PackAssets has listed, by the names under which builds of the game ask for it.
engine::Json ReadAssetLists() {
  constexpr std::string_view ENDING = ".data.json";
  engine::Json lists = engine::Json::Object();
  for (const std::string& path : engine::Files::List(engine::ContentFolder() + "Backend")) {
    const std::string name = path.substr(path.rfind('/') + 1);
    if (name.starts_with("assetlist_") && name.ends_with(ENDING))
      lists.Set(name.substr(0, name.size() - ENDING.size()), ReadFile("Backend/" + name));
  }
  return lists;
}

}  // namespace

Catalogue ReadCatalogue() {
  engine::Json json = ReadFile("Backend/Catalogue.data.json");
  json.Set("neighbours", ReadFile("Backend/Neighbours.data.json"));
  json.Set("assetLists", ReadAssetLists());
  // Games look for new files when the revision changes. A new list is a new one, whoever forgets the number.
  int64_t newest = 0;
  for (const engine::JsonMember& list : json["assetLists"].Members())
    newest = std::max(newest, list.value["files"][size_t{0}]["last_updated_at"].AsInteger());
  if (newest > 0) json.Set("assetRevision", UnixTime(newest).ToDateTime().ToText("yyyyMMddHHmmss"));
  return Catalogue(std::move(json));
}

namespace {

/// A start that was cut off, or a loss of power, may leave a file of no length.
bool IsAny(const std::string& file) {
  std::error_code error;
  const auto size = std::filesystem::file_size(file, error);
  return !error && size > 0;
}

void CheckPages(Database& database) {
  const auto isWhole = [&](const char* check) {
    auto found = database.Ask(check);
    return found.Next() && found.Text(0) == "ok";
  };
  if (isWhole("PRAGMA integrity_check(1)")) return;
  if (!isWhole("PRAGMA quick_check(1)")) throw DatabaseError("its pages do not fit together", DatabaseError::Kind::Damaged);
  // What was overwritten no longer fits its index, and could never be written again.
  database.Run("REINDEX");
}

/// Throws when nothing can be brought back from it.
void CheckCopy(const std::string& copy) {
  // It has no journal of its own: what lies beside it belongs to an older one.
  for (const char* part : {"-wal", "-shm"}) engine::Files::Delete(copy + part);
  Database database(copy);
  CheckPages(database);
}

/// Games that go on from what is lost now must not save over what has come back: see `Sessions`.
void RenewState(Database& database) { database.Run("UPDATE meta SET value = random() WHERE name = 'state'"); }
/// Of a copy, which may take the file's place more than once: each time `Sessions` begins another one.
void ForgetState(Database& copy) { copy.Run("DELETE FROM meta WHERE name = 'state'"); }

/// Single rows that were overwritten come back from the copy, and the others stay as new as they are. Answers whether any did.
bool RestoreRows(Database& database, const std::string& copy) {
  struct Row {
    int64_t player;
    std::string name;
    int64_t id;
  };
  // Pages know nothing of the texts in them: only its form tells when one was overwritten. Nobody waits while they are read.
  std::vector<Row> damaged;
  for (auto rows = database.Ask("SELECT player, name, id FROM player_row WHERE NOT json_valid(json)"); rows.Next();)
    damaged.push_back({rows.Integer(0), rows.Text(1), rows.Integer(2)});
  if (damaged.empty() || !IsAny(copy)) return false;
  try {
    CheckCopy(copy);
  } catch (const DatabaseError&) {
    return false;
  }
  // Whatever happens it is let go, or no later copy could be made.
  struct Attached {
    Attached(Database& database, const std::string& copy) : database(database) { database.Run("ATTACH ? AS copy", copy); }
    ~Attached() {
      try {
        database.Run("DETACH copy");
      } catch (const DatabaseError&) {
        // The next start lets it go.
      }
    }
    Database& database;
  } const attached(database, copy);
  Database::Transaction transaction(database);
  int64_t rows = 0;
  for (const Row& row : damaged)
    rows += database.Run(
        "UPDATE player_row SET json = c.json FROM copy.player_row AS c WHERE NOT json_valid(player_row.json) AND json_valid(c.json)"
        " AND c.player = player_row.player AND c.name = player_row.name AND c.id = player_row.id"
        " AND player_row.player = ? AND player_row.name = ? AND player_row.id = ?",
        row.player, row.name, row.id);
  if (rows == 0) return false;
  RenewState(database);
  transaction.Commit();
  engine::World::Current().reportError(
      engine::ToText(rows) + " rows of what players own could not be read and are back as they were when they were copied last.");
  return true;
}

/// Only of a healthy file. `restored` becomes true when rows of that have come back from the last one.
void KeepCopy(Database& database, const std::string& copy, std::atomic<bool>& restored) {
  CheckPages(database);
  if (RestoreRows(database, copy)) restored = true;
  database.CopyTo(copy);
  // Somebody may put it in the file's place by hand.
  if (database.Number("SELECT COUNT(*) FROM meta WHERE name = 'state'") == 0) return;
  for (const char* part : {"-wal", "-shm"}) engine::Files::Delete(copy + part);
  Database made(copy);
  ForgetState(made);
}

std::unique_ptr<Backend> OpenChecked(const std::string& file, const std::string& device, const Catalogue& catalogue) {
  auto backend = std::make_unique<Backend>(file, device, catalogue);
  CheckPages(backend->database);
  return backend;
}

/// Wherever this is cut off, the next start finds the file damaged or missing, and the copy whole. What was there stays beside.
void Restore(const std::string& file, const std::string& copy) {
  {
    Database database(copy);
    ForgetState(database);
  }
  if (IsAny(file)) {
    engine::Files::Delete(file + ".damaged");
    engine::Files::Move(file, file + ".damaged");
  }
  // A journal of the old file would be taken for the copy's.
  for (const char* part : {"-wal", "-shm"}) engine::Files::Delete(file + part);
  Database(copy).CopyTo(file);
  if (!IsAny(file)) throw DatabaseError("the copy cannot take its place");
}

/// Games that share a file open it one after the other, though they start at once: what one of them has just made or brought
/// back is neither missing nor damaged for the next one.
class Turn {
 public:
  explicit Turn(const std::string& file) {
    if (file == ":memory:") return;
    f_folder = open(std::filesystem::absolute(file).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (f_folder >= 0) flock(f_folder, LOCK_EX);
  }
  Turn(const Turn&) = delete;
  ~Turn() {
    if (f_folder >= 0) close(f_folder);
  }

 private:
  int f_folder = -1;
};

}  // namespace

std::unique_ptr<Backend> OpenBackend(const std::string& file, const std::string& device, const Catalogue& catalogue,
                                     std::unique_ptr<Backend> backend) {
  const std::string copy = file + ".copy";
  std::optional<Turn> turn(file);
  try {
    // It was only deleted, and has all that was done since the last copy.
    std::atomic<bool> restored = false;
    if (backend != nullptr && !IsAny(file)) KeepCopy(backend->database, copy, restored);
  } catch (const DatabaseError&) {
    // The last copy has to do.
  }
  backend = nullptr;
  try {
    if (!IsAny(file) && IsAny(copy)) throw DatabaseError("it is lost", DatabaseError::Kind::Damaged);
    backend = OpenChecked(file, device, catalogue);
  } catch (const DatabaseError& error) {
    if (error.kind != DatabaseError::Kind::Damaged || !IsAny(copy)) throw;
    CheckCopy(copy);
    Restore(file, copy);
    backend = OpenChecked(file, device, catalogue);
    backend->restored = true;
    engine::World::Current().reportError("What players own could not be read (" + std::string(error.what()) +
                                         ") and is back as it was when it was copied last.");
  }
  turn.reset();
  try {
    backend->restored |= RestoreRows(backend->database, copy);
  } catch (const DatabaseError&) {
    // The rest can be played with.
  }
  return backend;
}

/// What the job shares with whoever waits for its end.
struct CopyKeeper::Work {
  void Run() {
    {
      std::lock_guard guard(lock);
      if (ended) return;
      try {
        // Whoever has deleted the file meanwhile finds none in its place: the next call brings it back.
        Database database(file, true);
        database.EndWhen(ended);
        KeepCopy(database, file + ".copy", restored);
        database.EmptyJournal();
      } catch (const std::exception& error) {
        // Nobody waits for it, but whoever looks after the file has to know.
        if (!ended && IsAny(file))
          engine::World::Current().reportError("No copy of what players own could be made: " + std::string(error.what()));
      }
    }
    busy = false;
  }

  const std::string file;
  std::mutex lock;  ///< held while a copy is being made
  std::atomic<bool> busy = false, ended = false, restored = false;
};

CopyKeeper::CopyKeeper(std::string file, int64_t interval) : f_work(new Work{std::move(file)}), f_interval(interval) {}

CopyKeeper::~CopyKeeper() {
  f_work->ended = true;
  std::lock_guard guard(f_work->lock);
}

void CopyKeeper::KeepUp(Backend& backend, int64_t unixTime) {
  if (f_work->restored.exchange(false)) backend.restored = true;
  if (f_work->file == ":memory:" || std::abs(unixTime - f_last) < f_interval || f_work->busy.exchange(true)) return;
  f_last = unixTime;
  engine::World::Current().executor().Run([work = f_work] { work->Run(); });
}

}  // namespace KvSystem
