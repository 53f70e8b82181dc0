#include "backend/service/LocalService.h"

#include "backend/service/BackendFile.h"
#include "backend/service/DeviceSecret.h"
#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "relay/LoginToken.h"

#include <deque>
#include <mutex>
#include <optional>

namespace KvSystem {

namespace {

std::string& ChosenFile() {
  static std::string file;
  return file;
}

std::string OwnFile() { return engine::Files::PersistentFolder() + "/backend.db"; }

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
      copies->KeepUp(*backend, request->unixTime);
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
        copies.reset();
        auto opened = OpenBackend(file, device, *catalogue, std::move(backend));
        // A folder of one player is his, whatever has become of the secret beside it. Where that fails, the next call tries again.
        if (file == OwnFile()) opened->AdoptOnlyDevice();
        backend = std::move(opened);
        copies.emplace(file, COPY_INTERVAL);
        std::lock_guard guard(lock);
        gameKey = Kelo::LoginToken::ToGameKey(backend->signingKey());
      }
      return backend->Call(request.entry, request.json, request.unixTime);
    } catch (const std::exception& error) {
      return {false, TalliskLibrary::ErrorReply(500, TalliskErrorId::INTERNAL_SERVER_ERROR, FailureDetail(error))};
    }
  }

  static constexpr int64_t COPY_INTERVAL = 60;

  std::string file, device, receiver;
  std::optional<Catalogue> catalogue;
  std::unique_ptr<Backend> backend;
  std::optional<CopyKeeper> copies;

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
