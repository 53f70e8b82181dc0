#include "backend/service/LocalService.h"

#include "backend/service/Backend.h"
#include "engine/ContentFolder.h"
#include "engine/Encoding.h"
#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/Keepsake.h"
#include "engine/Numbers.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "partner/UnixTime.h"
#include "relay/LoginToken.h"

#include <fcntl.h>
#include <openssl/rand.h>
#include <sys/file.h>
#include <unistd.h>

#include <deque>
#include <filesystem>
#include <mutex>
#include <optional>

namespace KvSystem {

namespace {

std::string& ChosenFile() {
  static std::string file;
  return file;
}

std::string OwnFile() { return engine::Files::PersistentFolder() + "/backend.db"; }

/// The secret by which the service knows this device again. It lies with the saves, whose folder only the owner may read.
std::string DeviceSecret() {
  const std::string path = engine::Files::PersistentFolder() + "/device";
  uint8_t bytes[32];
  if (const auto known = engine::Keepsake::Read(path, 2 * sizeof(bytes))) return {known->begin(), known->end()};
  if (RAND_bytes(bytes, sizeof(bytes)) != 1) throw std::runtime_error("no random numbers for the device");
  std::string secret = engine::ToHex(bytes);
  if (!engine::Keepsake::Write(path, {reinterpret_cast<const uint8_t*>(secret.data()), secret.size()}))
    throw std::runtime_error("the save folder cannot be written");
  return secret;
}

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

/// A start that was cut off, or a loss of power, may leave a file of no length.
bool IsAny(const std::string& file) {
  std::error_code error;
  const auto size = std::filesystem::file_size(file, error);
  return !error && size > 0;
}

void CheckPages(Database& database) {
  auto check = database.Ask("PRAGMA quick_check(1)");
  if (!check.Next() || check.Text(0) != "ok") throw DatabaseError("its pages do not fit together", DatabaseError::Kind::Damaged);
}

/// Pages know nothing of the texts in them: only its form tells when one was overwritten.
bool AreRowsWhole(Database& database) {
  return database.Number("SELECT COUNT(*) FROM player_row WHERE NOT json_valid(json)") == 0;
}

/// Throws when nothing can be brought back from it.
void CheckCopy(const std::string& copy) {
  // It has no journal of its own: what lies beside it belongs to an older one.
  for (const char* part : {"-wal", "-shm"}) engine::Files::Delete(copy + part);
  Database database(copy);
  CheckPages(database);
}

/// Single rows that were overwritten come back from the copy, and the others stay as new as they are.
int64_t RestoreRows(Database& database, const std::string& copy) {
  if (AreRowsWhole(database)) return 0;
  // Their indexes still have the texts of before, and nobody could write such a row.
  database.Run("REINDEX player_row");
  if (!IsAny(copy)) return 0;
  try {
    CheckCopy(copy);
  } catch (const DatabaseError&) {
    return 0;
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
  return database.Run(
      "UPDATE player_row SET json = c.json FROM copy.player_row AS c WHERE NOT json_valid(player_row.json) AND json_valid(c.json)"
      " AND c.player = player_row.player AND c.name = player_row.name AND c.id = player_row.id");
}

std::unique_ptr<Backend> OpenChecked(const std::string& file, const std::string& device, const Catalogue& catalogue) {
  auto backend = std::make_unique<Backend>(file, device, catalogue);
  CheckPages(backend->database);
  return backend;
}

/// Wherever this is cut off, the next start finds the file damaged or missing, and the copy whole. What was there stays beside.
void Restore(const std::string& file, const std::string& copy) {
  const auto saved = engine::Files::Read(copy);
  if (!saved) throw DatabaseError("the copy cannot be read", DatabaseError::Kind::Damaged);
  if (IsAny(file)) {
    engine::Files::Delete(file + ".damaged");
    engine::Files::Move(file, file + ".damaged");
  }
  // A journal of the old file would be taken for the copy's.
  for (const char* part : {"-wal", "-shm"}) engine::Files::Delete(file + part);
  if (!engine::Files::Replace(file, *saved)) throw DatabaseError("the copy cannot take its place");
}

/// Keeps a copy of a healthy file, to take its place when it is damaged or lost.
void KeepCopy(Backend& backend, const std::string& file) {
  if (file == ":memory:") return;
  const std::string copy = file + ".copy";
  try {
    CheckPages(backend.database);
    if (const int64_t rows = RestoreRows(backend.database, copy); rows > 0) {
      backend.restored = true;
      engine::World::Current().reportError(
          engine::ToText(rows) +
          " rows of what players own could not be read and are back as they were when they were copied last.");
    }
    backend.database.CopyTo(copy);
  } catch (const DatabaseError&) {
    // The player need not wait for it.
  }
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

/// Without a healthy copy a damaged file stays as it is: better no game than an empty player in its place. `backend` may still
/// have the file open that lay there before.
std::unique_ptr<Backend> Open(const std::string& file, const std::string& device, const Catalogue& catalogue,
                              std::unique_ptr<Backend> backend) {
  const std::string copy = file + ".copy";
  std::optional<Turn> turn(file);
  // It was only deleted, and has all that was done since the last copy.
  if (backend != nullptr && !IsAny(file)) KeepCopy(*backend, file);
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
  // A folder of one player is his, whatever has become of the secret beside it.
  if (file == OwnFile()) backend->AdoptOnlyDevice();
  KeepCopy(*backend, file);
  return backend;
}

}  // namespace

/// What calls wait at. Jobs hold it, so it may outlive the service by a call.
struct LocalService::Desk : std::enable_shared_from_this<Desk> {
  struct Request {
    std::string entry, json;
    int32_t callbackId, callId;
    int64_t unixTime;
  };

  void Take(Request request) {
    std::lock_guard guard(lock);
    waiting.push_back(std::move(request));
    if (std::exchange(busy, true)) return;
    engine::World::Current().executor().Run([desk = shared_from_this()] { desk->Work(); });
  }

  void Work() {
    while (const std::optional<Request> request = Next()) {
      const Backend::Answer answer = Handle(*request);
      if (request->callbackId != 0)
        engine::World::Current().scene().SendText(receiver, answer.success ? "NotifyOnSuccess" : "NotifyOnError",
                                                  std::to_string(request->callbackId) + ":" + answer.json);
      if (backend == nullptr || IsAnyWaiting()) continue;
      backend->database.EmptyJournal();
      if (std::abs(request->unixTime - copied) < COPY_INTERVAL) continue;
      copied = request->unixTime;
      KeepCopy(*backend, file);
    }
  }

  std::optional<Request> Next() {
    std::lock_guard guard(lock);
    busy = !waiting.empty();
    if (!busy) return {};
    Request next = std::move(waiting.front());
    waiting.pop_front();
    return next;
  }

  bool IsAnyWaiting() {
    std::lock_guard guard(lock);
    return !waiting.empty();
  }

  Backend::Answer Handle(const Request& request) {
    try {
      // Another game may have repaired the file, or somebody put a copy in its place.
      if (backend == nullptr || backend->database.IsReplaced()) {
        backend = Open(file, device, *catalogue, std::move(backend));
        copied = request.unixTime;
        std::lock_guard guard(lock);
        gameKey = Kelo::LoginToken::ToGameKey(backend->signingKey());
      }
      return backend->Call(request.entry, request.json, request.unixTime);
    } catch (const std::exception& error) {
      return {false, TalliskLibrary::ErrorReply(500, TalliskErrorId::INTERNAL_SERVER_ERROR, FailureDetail(error))};
    }
  }

  /// In seconds. A damaged file costs a player what he has done since the last copy.
  static constexpr int64_t COPY_INTERVAL = 60;

  std::string file, device, receiver;
  std::optional<Catalogue> catalogue;
  std::unique_ptr<Backend> backend;
  /// When, by the device's clock.
  int64_t copied = 0;

  std::mutex lock;
  std::deque<Request> waiting;
  /// Empty before the first call.
  std::string gameKey;
  bool busy = false;
};

void LocalService::SetFile(std::string path) { ChosenFile() = std::move(path); }

LocalService::LocalService() : f_desk(std::make_shared<Desk>()) {}
LocalService::~LocalService() = default;

bool LocalService::Prepare() {
  try {
    f_desk->device = DeviceSecret();
  } catch (const std::exception& error) {
    engine::World::Current().reportError(error.what());
    return false;
  }
  f_desk->file = ChosenFile().empty() ? OwnFile() : ChosenFile();
  f_desk->catalogue = ReadCatalogue();
  return true;
}

std::string LocalService::GetConnectingGameId() const {
  std::lock_guard guard(f_desk->lock);
  return f_gameId + f_desk->gameKey;
}

void LocalService::SetCallbackReceiverName(std::string name) { f_desk->receiver = std::move(name); }

int32_t LocalService::Call(std::string_view entry, int32_t callbackId, const std::string& json) {
  // Without a place for the saves every call fails, until there is one.
  if (!f_desk->catalogue && !Prepare()) {
    const DatabaseError error("the save folder cannot be written", DatabaseError::Kind::Unwritable);
    const std::string answer = std::to_string(callbackId) + ":" +
                               TalliskLibrary::ErrorReply(500, TalliskErrorId::INTERNAL_SERVER_ERROR, FailureDetail(error));
    if (callbackId != 0) engine::World::Current().scene().SendText(f_desk->receiver, "NotifyOnError", answer);
    return 0;
  }
  f_desk->Take({std::string(entry), json, callbackId, ++f_lastCallId, engine::World::Current().clock().unixTime()});
  return f_lastCallId;
}

/// One that is being worked on is not stopped: its answer finds nobody.
void LocalService::CancelAPICall(int32_t callId) {
  std::lock_guard guard(f_desk->lock);
  std::erase_if(f_desk->waiting, [&](const Desk::Request& request) { return request.callId == callId; });
}

}  // namespace KvSystem
