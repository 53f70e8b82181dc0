/*
 * Answers game calls over HTTPS and runs the relay on the same port number. `Take` first checks
 * word, version and announced length, then gathers the body and passes the call through `Handle`
 * to the `Desk`. The desk works on the players' file under one lock, but waits for the journal
 * outside it before a reply goes out. Library threads share the state: `Strangers` has its own
 * lock, and the bytes begun are an atomic count.
 */
#include "server/GameServer.h"

#include "backend/sdk/TalliskLibrary.h"
#include "backend/service/BackendFile.h"
#include "backend/service/ServerRoad.h"
#include "backend/service/Sessions.h"
#include "engine/Files.h"
#include "engine/Numbers.h"
#include "relay/LoginToken.h"
#include "relay/server/RelayServer.h"
#include "server/Identity.h"

#include <microhttpd.h>
#include <netinet/in.h>
#include <openssl/crypto.h>
#include <sys/resource.h>

#include <algorithm>
#include <atomic>
#include <ctime>
#include <map>
#include <mutex>

namespace {

using namespace KvSystem;
using engine::Json;
namespace Status = ServerRoad::Status;

/// The fullest player sends a seventh of it.
constexpr size_t LONGEST_BODY = 2 << 20;
/// Of all calls together that are still coming in. Small ones come through whatever others have begun.
constexpr size_t MOST_BEGUN = 256 << 20, SMALL_BODY = 32 << 10;
constexpr int64_t COPY_INTERVAL = 3600;
/// Seconds. A game at home asks every few of them.
constexpr unsigned LONGEST_SILENCE = 120, LONGEST_SILENCE_OF_STRANGERS = 10;
/// Most of them wait for the disk.
constexpr unsigned THREADS = 32;
constexpr rlim_t MOST_LINES = 8192, OTHER_FILES = 100;

/// Each line takes a file, and few systems give a program enough of them unasked.
unsigned RaiseLimits() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  // Asks for 8292 files, but never for fewer than now nor more than the system allows. From 1024
  // with a ceiling of 4096 it goes to 4096; with a ceiling of 1048576 it goes to 8292. The inner
  // maximum keeps the bounds of the clamp in order.
  files.rlim_cur = std::clamp(MOST_LINES + OTHER_FILES, files.rlim_cur, std::max(files.rlim_cur, files.rlim_max));
  setrlimit(RLIMIT_NOFILE, &files);
  // Read back because the request may have been refused, and the number of lines must rest on what
  // was granted.
  getrlimit(RLIMIT_NOFILE, &files);
  // Keeps 100 files back for everything that is not a line, or half of them when there are fewer
  // than 200. So 8292 files give 8192 lines, 4096 give 3996, and 60 give 30.
  return static_cast<unsigned>(std::min(MOST_LINES, files.rlim_cur - std::min(files.rlim_cur / 2, OTHER_FILES)));
}

// As it stands by default it is an error without a body, which `Refuse` and `Handle` use as a
// plain refusal.
struct Reply {
  int32_t status = Status::ERROR;
  std::string body;
};

/// Who takes calls, one after the other.
class Desk {
 public:
  // `f_copies` is still empty here, so `Renew` opens the file for the first time. An exception
  // from it leaves the constructor, and no desk exists.
  explicit Desk(std::string file) : f_file(std::move(file)), f_catalogue(ReadCatalogue()) { Renew(); }

  std::string signingKey() const { return f_backend->signingKey(); }
  /// The server's certificate shows the key to strangers, too.
  std::string gameKey() const { return Kelo::LoginToken::AddGreeting(Kelo::LoginToken::ToGameKey(signingKey()), signingKey()); }
  std::string word() const { return f_sessions->word(); }

  Reply Greet(const std::string& device) {
    std::unique_lock guard(f_lock);
    Renew();
    const Sessions::Greeting greeting = f_sessions->Greet(device);
    Json hello;
    hello.Set("session", greeting.session);
    hello.Set("state", greeting.state);
    hello.Set("gameKey", gameKey());
    Settle(guard);
    return {Status::OK, hello.Write()};
  }

  Reply Answer(const Sessions::Caller& caller, std::string_view entry, const std::string& json) {
    std::unique_lock guard(f_lock);
    Renew();
    // The prepared work runs without the lock, so that others can call meanwhile. The file may be
    // replaced during that time, which is why `Renew` runs a second time once the lock is held
    // again.
    Backend::Hashes prepared;
    if (const auto prepare = f_backend->Prepare(entry, json)) {
      guard.unlock();
      prepared = prepare();
      guard.lock();
      Renew();
    }
    const int64_t now = std::time(nullptr);
    Backend::Answer answer;
    const Sessions::Outcome outcome = f_sessions->Call(caller, entry, json, now, std::move(prepared), answer);
    f_copies->KeepUp(*f_backend, now);
    Settle(guard);
    if (outcome == Sessions::Outcome::TooLate) return {Status::TOO_LATE, {}};
    if (outcome == Sessions::Outcome::OutOfDate) return {Status::OUT_OF_DATE, {}};
    if (answer.success) return {Status::OK, std::move(answer.json)};
    const auto error = TalliskError::FromReply(answer.json);
    // An internal error is thrown, so that `Handle` reports its detail to the keeper and sends the
    // game a general reply. Other errors are part of the game's rules and go back with their own
    // JSON.
    if (error.getErrorId() == TalliskErrorId::INTERNAL_SERVER_ERROR) throw std::runtime_error(error.ErrorDetailJSON.value_or(""));
    return {Status::ERROR, std::move(answer.json)};
  }

 private:
  /// Before each call: somebody may have put a copy in the file's place. What failed then is tried again.
  void Renew() {
    const bool replaced = f_backend != nullptr && f_backend->database.IsReplaced();
    // Where the disk has refused something, nothing more is begun.
    if (f_copies && !replaced) return f_journal->Settle(0);
    // The sessions were made on the current backend, so they go before it is handed over for a new
    // one.
    f_copies.reset();
    f_sessions.reset();
    // The old file's journal would be taken for the new one's.
    if (replaced)
      for (const char* part : {"-wal", "-shm"}) engine::Files::Delete(f_file + part);
    f_backend = OpenBackend(f_file, "", f_catalogue, std::move(f_backend));
    f_sessions.emplace(*f_backend);
    f_journal = std::make_shared<Journal>(f_backend->database);
    // Has to stay last. A filled `f_copies` is the sign that everything before it succeeded; after
    // an exception it is empty, and the next call opens everything anew.
    f_copies.emplace(f_file, COPY_INTERVAL);
  }

  /// Lets the next one call. Nobody hears of what could still be lost.
  void Settle(std::unique_lock<std::mutex>& guard) {
    // Both values are taken under the lock: another call may exchange `f_journal` as soon as it is
    // released, and the count must include the changes of this call. Waiting happens after the
    // unlock, so a slow disk does not hold up the next caller.
    const auto journal = f_journal;
    const int64_t changes = f_backend->database.TotalChanges();
    guard.unlock();
    journal->Settle(changes);
  }

  const std::string f_file;
  const Catalogue f_catalogue;
  std::mutex f_lock;
  std::unique_ptr<Backend> f_backend;
  std::optional<Sessions> f_sessions;
  std::shared_ptr<Journal> f_journal;
  std::optional<CopyKeeper> f_copies;
};

/// Lines that have not brought the word yet. One address may hold an eighth of all places with them, and no more: behind one a whole
/// school may play.
class Strangers {
 public:
  explicit Strangers(unsigned most) : f_most(most) {}

  // This only asks. The place is taken in `Come`, once the connection has really started.
  bool MayCome(uint32_t address) {
    const std::lock_guard guard(f_lock);
    const auto known = f_lines.find(address);
    return known == f_lines.end() || known->second < f_most;
  }
  void Come(uint32_t address) {
    const std::lock_guard guard(f_lock);
    ++f_lines[address];
  }
  void Go(uint32_t address) {
    const std::lock_guard guard(f_lock);
    // Needs an earlier `Come` for the same address, since an unsigned count would wrap below zero.
    // Removing the entry at zero keeps the map as small as the set of addresses that have
    // strangers now.
    if (--f_lines[address] == 0) f_lines.erase(address);
  }

 private:
  const unsigned f_most;
  std::mutex f_lock;
  std::map<uint32_t, unsigned> f_lines;
};

// Whatever is not IPv4 gets address 0, so such lines share the places of one address.
uint32_t AddressOf(const sockaddr* address) {
  return address != nullptr && address->sa_family == AF_INET ? reinterpret_cast<const sockaddr_in*>(address)->sin_addr.s_addr : 0;
}

/// What is known of a line as long as it stands.
struct Line {
  uint32_t address;
  // Tells who gives the stranger's place back: `Refuse` when the word arrives, or `Watch` when the
  // line ends without it. Clearing it keeps the place from being returned twice.
  bool isStranger = true;
};

/// A call while it comes in.
struct Incoming {
  std::string entry, body;
};

// A missing header reads like an empty one, so callers need no separate check: an empty device
// fails `IsSecret`, and an empty version differs from the current one.
std::string Header(MHD_Connection* connection, const char* name) {
  const char* value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
  return value == nullptr ? "" : value;
}

MHD_Result Send(MHD_Connection* connection, const Reply& reply) {
  // The library may send after this function has returned and the reply is gone, so it has to make
  // its own copy of the body.
  MHD_Response* response = MHD_create_response_from_buffer(reply.body.size(), const_cast<char*>(reply.body.data()), MHD_RESPMEM_MUST_COPY);
  if (response == nullptr) return MHD_NO;
  MHD_add_response_header(response, MHD_HTTP_HEADER_CONTENT_TYPE, "application/json");
  const MHD_Result queued = MHD_queue_response(connection, static_cast<unsigned>(reply.status), response);
  // Queueing takes a reference of its own. This one is given back whether or not the queueing
  // worked.
  MHD_destroy_response(response);
  return queued;
}

/// The secret of a device is 32 random bytes. All who sent less would be the same player.
bool IsSecret(const std::string& device) {
  // Two digits for a byte make 64 for the 32 bytes. Capital letters are refused, so one secret has
  // exactly one spelling.
  const auto isDigit = [](char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f'); };
  return device.size() == 64 && std::ranges::all_of(device, isDigit);
}

}  // namespace

struct GameServer::State {
  // `desk` is declared first, because the word and the identity are read from it. With 8192 lines,
  // one address may hold 1024 strangers.
  State(const std::string& file, unsigned mostLines) : desk(file), word(desk.word()), identity(desk.signingKey()), strangers(mostLines / 8) {}
  // The daemon's threads use nearly every member, so they must have ended before the members are
  // destroyed.
  ~State() {
    if (daemon != nullptr) MHD_stop_daemon(daemon);
  }

  /// Before its body. What is refused here has cost nothing.
  std::optional<Reply> Refuse(MHD_Connection* connection, std::string_view method, std::string_view url, Incoming& call) {
    // The path is a slash, the word, a slash and the entry. With a word of 4 characters the second
    // slash is at index 5 and the entry starts at 6, so 7 characters are the least. The length is
    // tested first to keep the index and the comparison inside the text. `CRYPTO_memcmp` takes
    // equally long wherever the words differ.
    const bool known = url.size() > word.size() + 2 && url[word.size() + 1] == '/' &&
                       CRYPTO_memcmp(url.data() + 1, word.data(), word.size()) == 0;
    if (!known) return Reply{Status::UNKNOWN_WORD, {}};
    const auto* context = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_SOCKET_CONTEXT);
    if (auto* line = context == nullptr ? nullptr : static_cast<Line*>(context->socket_context); line != nullptr && line->isStranger) {
      // A line can carry many calls, but its place is given back with the first one that brings
      // the word. From then on it may also be silent for 120 seconds instead of 10.
      line->isStranger = false;
      strangers.Go(line->address);
      MHD_set_connection_option(connection, MHD_CONNECTION_OPTION_TIMEOUT, LONGEST_SILENCE);
    }
    // Comes before the checks of method and length, so that a game of another version learns this
    // first, whatever else differs in its calls.
    if (Header(connection, ServerRoad::Header::VERSION) != engine::ToText(ServerRoad::VERSION)) {
      Json told;
      told.Set("version", ServerRoad::VERSION);
      return Reply{Status::OTHER_VERSION, told.Write()};
    }
    if (method != MHD_HTTP_METHOD_POST) return Reply{};
    // A missing or unreadable length counts as 0 and passes. `Take` therefore measures again what
    // really arrives.
    if (engine::ParseNumber<size_t>(Header(connection, MHD_HTTP_HEADER_CONTENT_LENGTH)).value_or(0) > LONGEST_BODY) return Reply{Status::TOO_LONG, {}};
    call.entry = url.substr(word.size() + 2);
    return {};
  }

  Reply Handle(MHD_Connection* connection, const Incoming& call) {
    // Needs no device and no session, so a game can ask for the key before it has greeted.
    if (call.entry == ServerRoad::KEY) {
      Json told;
      told.Set("key", identity.key);
      return {Status::OK, told.Write()};
    }
    Sessions::Caller caller{Header(connection, ServerRoad::Header::DEVICE), Header(connection, ServerRoad::Header::SESSION),
                            Header(connection, ServerRoad::Header::STATE)};
    // A missing or unreadable number becomes 0.
    caller.number = engine::ParseNumber<int64_t>(Header(connection, ServerRoad::Header::NUMBER)).value_or(0);
    if (!IsSecret(caller.device)) return {};
    try {
      return call.entry == ServerRoad::HELLO ? desk.Greet(caller.device) : desk.Answer(caller, call.entry, call.body);
    } catch (const std::exception& error) {
      // What is wrong with the players' file is for its keeper to know.
      Tell(std::string("A call failed: ") + error.what());
      return {Status::ERROR, TalliskLibrary::ErrorReply(500, TalliskErrorId::INTERNAL_SERVER_ERROR)};
    }
  }

  // The library calls this several times for one call: first with `*incoming` null, when just the
  // headers are known, then for each piece of the body, and at last with size 0. The `Incoming`
  // made in the first round belongs to the library's pointer until `Drop` deletes it.
  static MHD_Result Take(void* self, MHD_Connection* connection, const char* url, const char* method, const char*, const char* data,
                         size_t* size, void** incoming) {
    auto& state = *static_cast<State*>(self);
    if (*incoming == nullptr) {
      auto call = std::make_unique<Incoming>();
      if (const auto refusal = state.Refuse(connection, method, url, *call)) return Send(connection, *refusal);
      *incoming = call.release();
      return MHD_YES;
    }
    auto& call = *static_cast<Incoming*>(*incoming);
    if (*size == 0) return Send(connection, state.Handle(connection, call));
    const size_t length = call.body.size() + *size;
    // A body of up to 32 KiB passes even when 256 MiB have begun; a longer one has to fit under
    // the common limit. `MHD_NO` closes the line without a reply.
    if (length > LONGEST_BODY || (length > SMALL_BODY && state.begun + *size > MOST_BEGUN)) return MHD_NO;
    state.begun += *size;
    // Setting the size to 0 tells the library that the whole piece was taken. Otherwise it would
    // offer the rest again.
    call.body.append(data, std::exchange(*size, 0));
    return MHD_YES;
  }
  // Runs for refused calls as well, which have no `Incoming`. Otherwise the size of the body is
  // just what `Take` has added to `begun` for it.
  static void Drop(void* self, MHD_Connection*, void** incoming, MHD_RequestTerminationCode) {
    const std::unique_ptr<Incoming> call(static_cast<Incoming*>(std::exchange(*incoming, nullptr)));
    if (call) static_cast<State*>(self)->begun -= call->body.size();
  }

  static MHD_Result MayCome(void* self, const sockaddr* address, socklen_t) {
    return static_cast<State*>(self)->strangers.MayCome(AddressOf(address)) ? MHD_YES : MHD_NO;
  }
  static void Watch(void* self, MHD_Connection* connection, void** line, MHD_ConnectionNotificationCode code) {
    Strangers& strangers = static_cast<State*>(self)->strangers;
    if (code == MHD_CONNECTION_NOTIFY_STARTED) {
      const auto* info = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS);
      // Owned by the line's socket context, where `Refuse` finds it again, and deleted when the
      // library reports the end of the line.
      auto* come = new Line{AddressOf(info == nullptr ? nullptr : info->client_addr)};
      strangers.Come(come->address);
      *line = come;
    } else if (const std::unique_ptr<Line> gone(static_cast<Line*>(std::exchange(*line, nullptr))); gone && gone->isStranger) {
      strangers.Go(gone->address);
    }
  }

  bool Listen(uint16_t port, unsigned mostLines) {
    using News = Kelo::RelayHouse::News;
    // Keeping `this` is possible because the state lives on the heap: `Open` moves the pointer to
    // it and never the state itself.
    const auto tell = [this](News news, const std::string& player, const std::string& other) {
      Tell("Player " + player + (news == News::Came ? " has come." : news == News::Went ? " has gone." : " meets player " + other + "."));
    };
    // The relay comes first, since with port 0 only an opened one knows its real number, and the
    // daemon must then take the same. If the daemon fails, the next try puts a new relay in this
    // one's place.
    relay = Kelo::RelayServer::Open(port, Kelo::RelayHouse{desk.gameKey(), tell});
    if (relay == nullptr) return false;
    // With epoll its threads never rest while somebody has only begun to speak TLS.
    daemon = MHD_start_daemon(MHD_USE_POLL_INTERNAL_THREAD | MHD_USE_TLS, relay->port(), MayCome, this, Take, this,
                              MHD_OPTION_HTTPS_MEM_KEY, identity.secret.c_str(), MHD_OPTION_HTTPS_MEM_CERT, identity.certificate.c_str(),
                              MHD_OPTION_THREAD_POOL_SIZE, THREADS, MHD_OPTION_CONNECTION_LIMIT, mostLines,
                              MHD_OPTION_CONNECTION_TIMEOUT, LONGEST_SILENCE_OF_STRANGERS,
                              MHD_OPTION_NOTIFY_COMPLETED, Drop, this, MHD_OPTION_NOTIFY_CONNECTION, Watch, this, MHD_OPTION_END);
    return daemon != nullptr;
  }

  void Tell(const std::string& line) const {
    if (report) report(line);
  }

  Desk desk;
  const std::string word;
  const Identity identity;
  Strangers strangers;
  std::atomic<size_t> begun = 0;
  Report report;
  // Declared after `report` and so destroyed before it, because the relay's news go through
  // `Tell`.
  std::unique_ptr<Kelo::RelayServer> relay;
  MHD_Daemon* daemon = nullptr;
};

GameServer::GameServer(std::unique_ptr<State> state) : f_state(std::move(state)) {}
GameServer::~GameServer() = default;
uint16_t GameServer::port() const { return f_state->relay->port(); }
const std::string& GameServer::word() const { return f_state->word; }

std::unique_ptr<GameServer> GameServer::Open(const std::string& file, uint16_t port, Report report) {
  // Runs before the state is made, as the limit on strangers is derived from the number of lines.
  const unsigned mostLines = RaiseLimits();
  auto state = std::make_unique<State>(file, mostLines);
  // Must be set before `Listen`, which starts the threads that read it without a lock.
  state->report = std::move(report);
  // A port that is free for the relay may be taken for calls.
  for (int tries = port == 0 ? 10 : 1; tries > 0; --tries)
    if (state->Listen(port, mostLines)) return std::unique_ptr<GameServer>(new GameServer(std::move(state)));
  // Reached after ten failed tries with port 0, or after one with a given port, where a second try
  // would ask for the same number.
  return nullptr;
}
