/*
 * Carries requests from `kelo_main` to relays over ENet and hands what comes back to the entry
 * function given to `kelo_set_ptr`. A request finds its line by handle, waits in that line's
 * outbox, and is kept in `calls` until an answer, a deadline or the closing of the line ends it.
 * `kelo_event` moves the network on once a frame: it sends what is due, takes in events, then ends
 * late calls. `Settle` takes over that work for good and blocks until no call is open. All lines
 * share one ENet host, opened by the first connection, and each peer's `data` points back to its
 * line.
 */
#include "relay/client/KELODispatcher.h"

#include "engine/Random.h"
#include "engine/World.h"
#include "framework/GameState.h"
#include "relay/LoginToken.h"
#include "relay/server/Packets.h"
#include "relay/server/RelayServer.h"

namespace KELODispatcher {

namespace {

using namespace Kelo::Native::Protocol;
using namespace std::chrono;
using Clock = steady_clock;
using engine::Bytes;
using kelo::protocol::NotificationBody;
using kelo::protocol::Operation;
namespace Packets = Kelo::Packets;

constexpr size_t MOST_CONNECTIONS = 32;
// Bounds the loop in `kelo_event`, so that a flood of messages cannot hold up a frame. The rest
// waits for the next one.
constexpr int MOST_EVENTS_A_FRAME = 1000;
/// A relay on this machine answers at once, unless it is about to start.
constexpr milliseconds SEARCH_TIMEOUT{3000};
// Without this bound a huge unsigned time would turn negative as `milliseconds`, and the deadline
// would have passed at once.
constexpr uint64_t LONGEST_TIMEOUT_MS = 24 * 3600 * 1000;

namespace DirectoryStatus {
// These travel inside a list whose bridge answer is itself a success, see `Fail`.
constexpr int32_t SUCCESS = 200, TIMEOUT = -3, CANNOT_CONNECT = -7;
}

/// A request whose answer is still due.
struct Call {
  Operation operation;
  size_t size;
  // `start` is when the call was queued, not when it was sent. Connecting and emulated delay
  // therefore count towards both the round trip and the deadline.
  Clock::time_point start, deadline;
};

struct Parcel {
  Bytes bytes;
  Clock::time_point due;
};

/// What a client or a directory has to do with its relay.
struct Line {
  bool isDirectory = false;
  /// Where a directory looks.
  std::string host, appId;
  // 0 stands for a port that could not be read, which `ReadAddress` refuses.
  uint32_t port = 0;

  // Each call gets `timeout` to be answered. A heartbeat of 0 leaves ENet's own ping interval in
  // place.
  milliseconds timeout{0}, heartbeat{0};
  /// Null while nobody is logged in.
  ENetPeer* peer = nullptr;
  // A peer exists from the start of connecting, but this is true only once ENet has told of the
  // connection. Until then the outbox holds everything back.
  bool connected = false;
  /// Others may speak first: in a stage, or when an opponent is found.
  bool listens = false;
  // Sorted by `due`, since `Send` never queues a parcel earlier than the one before it.
  std::deque<Parcel> outbox;
  std::map<uint64_t, Call> calls;
  // Outlives logins and lost connections, as `Close` does not touch it.
  Kelo::Statistics traffic;
  Kelo::EmulationProfile emulation;
};

struct Library {
  EntryFunction main = nullptr;
  /// Opened by the first game that looks for one here, where it cannot have a process of its own.
  std::unique_ptr<Kelo::RelayServer> server;
  Packets::Host host;
  // Peers keep raw pointers to these lines, so the container must not move its elements, which a
  // map does not. A line has to be closed before it is erased.
  std::map<int64_t, Line> lines;
  // Raised before use, so the first handle is 1 and 0 belongs to no line. `TakeNews` relies on
  // that. Clients and directories share the count.
  int64_t lastHandle = 0;
  /// Others have spoken, and may wait for a reply.
  bool heard = false;
  /// The network is served by `Settle` alone.
  bool inStep = false;
  /// When the lines were served last, in microseconds since the device started.
  int64_t served = 0;
};
Library& Current() { return Orvane::ProgramState<Library>(); }

// A handle of the wrong kind is treated like an unknown one, so a client's request cannot reach a
// directory's line.
Line* Find(int64_t handle, bool isDirectory = false) {
  const auto line = Current().lines.find(handle);
  return line != Current().lines.end() && line->second.isDirectory == isDirectory ? &line->second : nullptr;
}

template <class Body>
void Report(Body body) {
  BundleDispatcher::Report(Current().main, Packets::Pack(body));
}

// Such an error belongs to no call. Where a call fails as well, it needs its own `Answer`.
template <class Body>
void ReportError(Body body, std::string what) {
  body.what = std::move(what);
  BridgeErrorT error;
  error.body.Set(std::move(body));
  Report(std::move(error));
}

template <class Body = VoidResponseT>
void Answer(uint64_t call, BridgeStatus status, Body body = {}) {
  BridgeResponseT response;
  response.call_id = call;
  response.status = status;
  response.body.Set(std::move(body));
  Report(std::move(response));
}

/// The relay has not answered, and will not.
void Fail(const Line& line, uint64_t call, BridgeStatus status) {
  // A client gets the status as it is. A directory gets a successful answer with an empty list,
  // whose own status is -3 for a timeout and -7 for everything else.
  if (!line.isDirectory) return Answer(call, status);
  StageServerListResponseT list;
  list.status = status == BridgeStatus::Timeout ? DirectoryStatus::TIMEOUT : DirectoryStatus::CANNOT_CONNECT;
  Answer(call, BridgeStatus::Success, std::move(list));
}

// Ends the connection and every open call, but keeps the line, which can connect again. Parcels
// not sent yet are dropped.
void Close(Line& line, BridgeStatus status) {
  if (line.peer) {
    // ENet may still deliver events for this peer while it disconnects. With no line attached,
    // `Handle` passes over them.
    line.peer->data = nullptr;
    if (line.connected) enet_peer_disconnect(line.peer, 0);
    else enet_peer_reset(line.peer);
  }
  line.peer = nullptr;
  line.connected = line.listens = false;
  line.outbox.clear();
  // The calls are taken out before the first is failed, so that the line is already empty and
  // closed when the answers go out.
  for (const auto& [id, call] : std::exchange(line.calls, {})) Fail(line, id, status);
}

/// Knows this machine, and addresses in numbers: names are not looked up, which could take seconds.
std::optional<ENetAddress> ReadAddress(const std::string& host, uint32_t port) {
  ENetAddress address{};
  if (port == 0 || port > 65535) return {};
  if (enet_address_set_host_ip(&address, host == "localhost" ? "127.0.0.1" : host.c_str()) != 0) return {};
  address.port = port;
  return address;
}

bool IsHere(const ENetAddress& address) { return (ENET_NET_TO_HOST_32(address.host) >> 24) == 127; }

// Only starts to connect: true means that an attempt is under way, and `Handle` learns how it
// ends. False means there is no host or no free peer.
bool Connect(Line& line, const ENetAddress& address, const std::string& appId) {
  auto& host = Current().host;
  if (!host) host = Packets::Open(nullptr, MOST_CONNECTIONS);
  line.peer = host ? enet_host_connect(host.get(), &address, 1, Kelo::LoginToken::ToGreeting(appId)) : nullptr;
  if (!line.peer) return false;
  line.peer->data = &line;
  // With the shortest and the longest time equal, ENet gives up after exactly this much silence,
  // however quick the connection was before.
  enet_peer_timeout(line.peer, 0, Packets::SILENCE_MS, Packets::SILENCE_MS);
  if (line.heartbeat.count() > 0) enet_peer_ping_interval(line.peer, line.heartbeat.count());
  return true;
}

// Stops at the first parcel that is not due, which keeps the order. Before the connection stands
// it does nothing, so `Handle` calls it again then.
void Flush(Line& line) {
  while (line.connected && !line.outbox.empty() && line.outbox.front().due <= Clock::now()) {
    Packets::Send(line.peer, line.outbox.front().bytes);
    line.outbox.pop_front();
  }
}

void Send(Line& line, uint64_t call, Operation operation, const Bytes& bytes, milliseconds timeout) {
  // The call is answered here and never enters `calls`, so nothing waits for it.
  if (bytes.size() > Packets::SIZE_MAX_BYTES) {
    KeloTooLargeMessageErrorT error;
    error.message_length = static_cast<int32_t>(bytes.size());
    ReportError(std::move(error), "The relay takes no message of this size");
    return Answer(call, BridgeStatus::InvalidMessage);
  }
  const auto now = Clock::now();
  const auto& delay = line.emulation;
  // A `max_ms` of 0 turns the delay off.
  const milliseconds wait(delay.max_ms ? engine::Random::Get().Integer(delay.min_ms, delay.max_ms) : 0);
  // Messages never overtake each other.
  const auto due = std::max(now + wait, line.outbox.empty() ? now : line.outbox.back().due);
  // If the last parcel is due at 80 ms and this one, queued at 20 ms, draws a delay of 30, it is
  // due at 80 and not at 50.
  line.outbox.push_back({bytes, due});
  line.calls[call] = {operation, bytes.size(), now, now + timeout};
  line.traffic.send_traffic_size.Add(bytes.size());
  Flush(line);
}

// Requests

milliseconds Timeout(uint64_t time) { return milliseconds(std::min(time, LONGEST_TIMEOUT_MS)); }

// A second login on the same handle first ends the old connection, and its open calls end as
// `CanceledByClient`.
void Login(uint64_t call, const LoginRequest& asked) {
  LoginRequestT login;
  asked.UnPackTo(&login);
  Line* line = Find(login.handle);
  if (!line) return Answer(call, BridgeStatus::NotFound);
  Close(*line, BridgeStatus::CanceledByClient);
  const auto address = ReadAddress(login.address, login.port);
  if (!address || !Connect(*line, *address, login.app_id)) return Answer(call, BridgeStatus::ConnectionRefused);
  // Packed anew under the same call number, by which `TakeAnswer` later finds the call. It waits
  // in the outbox until the connection stands.
  BridgeRequestT request;
  request.call_id = call;
  request.body.Set(std::move(login));
  Send(*line, call, Operation::Login, Packets::Pack(request), line->timeout);
}

void Operate(uint64_t call, const KeloRequest& request, const Bytes& bytes) {
  Line* line = Find(request.handle());
  if (!line || !request.body()) return Answer(call, line ? BridgeStatus::InvalidMessage : BridgeStatus::NotFound);
  // Asks for a peer and not for `connected`, so calls made while the login is under way queue up
  // behind it.
  if (!line->peer) return Answer(call, BridgeStatus::RejectedByClient);
  const Operation operation = request.body()->op_type();
  for (const auto each : {Operation::EnterStage, Operation::EnterUniqueStage, Operation::StartMatchmaking, Operation::Subscribe})
    if (operation == each) line->listens = true;
  // `listens` only decides whether a frame waits for the network, see `IsWaiting`. News is
  // delivered either way.
  if (operation == Operation::LeaveStage || operation == Operation::CancelMatchmaking) line->listens = false;
  Send(*line, call, operation, bytes, line->timeout);
}

/// "enet://127.0.0.1:47000"
void CreateDirectory(uint64_t call, const CreateServerDirectoryRequest& request) {
  const std::string baseUrl = Kelo::ToText(request.base_url());
  std::string_view url = baseUrl;
  if (const auto scheme = url.find("://"); scheme != url.npos) url.remove_prefix(scheme + 3);
  url = url.substr(0, url.find('/'));
  const auto colon = url.find(':');
  CreateServerDirectoryResponseT answer;
  answer.handle = ++Current().lastHandle;
  Line& line = Current().lines[answer.handle];
  line.isDirectory = true;
  line.appId = Kelo::ToText(request.app_id());
  line.host = url.substr(0, colon);
  line.port = Kelo::RelayServer::DEFAULT_PORT;
  if (colon != url.npos) {
    // `from_chars` leaves the value alone when it finds no number, so "host:" and "host:abc" end
    // with port 0 and are refused later, rather than falling back to the default port.
    line.port = 0;
    std::from_chars(url.data() + colon + 1, url.data() + url.size(), line.port);
  }
  line.timeout = Timeout(request.request_timeout());
  // A timeout of 10000 ms becomes 3000 here, while one of 1000 stays.
  if (const auto address = ReadAddress(line.host, line.port); !address || IsHere(*address)) line.timeout = std::min(line.timeout, SEARCH_TIMEOUT);
  Answer(call, BridgeStatus::Success, std::move(answer));
}

void ListServers(uint64_t call, int64_t handle, const Bytes& bytes) {
  Line* line = Find(handle, true);
  // There is no line to fail, so a temporary one gives the answer the form a directory expects.
  if (!line) return Fail({.isDirectory = true}, call, BridgeStatus::NotFound);
  const auto address = ReadAddress(line->host, line->port);
  if (!address) return Fail(*line, call, BridgeStatus::NotFound);
  auto& server = Current().server;
  // Tried only for an address on this machine and while this program holds no relay of its own.
  // One is opened in here only if `Launch` fails.
  if (IsHere(*address) && !server && !Kelo::RelayServer::Launch(address->port)) server = Kelo::RelayServer::Open(address->port);
  if (!line->peer && !Connect(*line, *address, line->appId)) return Fail(*line, call, BridgeStatus::ConnectionRefused);
  Send(*line, call, Operation::NONE, bytes, line->timeout);
}

void Remove(int64_t handle, bool isDirectory) {
  if (Line* line = Find(handle, isDirectory)) {
    // Must come before the erasing: it answers the open calls and detaches the peer, which would
    // otherwise point to a line that is gone.
    Close(*line, BridgeStatus::CanceledByClient);
    Current().lines.erase(handle);
  }
}

// The relay's messages

void TakeAnswer(Line& line, const BridgeResponse& answer, const Bytes& bytes) {
  const uint64_t id = answer.call_id();
  const auto found = line.calls.find(id);
  // The call has already ended, for instance by its deadline. It was answered then, and must not
  // be answered twice.
  if (found == line.calls.end()) return;
  // A copy, because erasing the entry would leave a reference dangling.
  const Call call = found->second;
  line.calls.erase(found);

  const double time = duration<double, std::milli>(Clock::now() - call.start).count();
  line.traffic.rtt.Add(time);
  auto& operation = line.traffic.operations[call.operation];
  operation.rtt.Add(time);
  operation.receive_message_size.Add(bytes.size());
  operation.send_message_size.Add(call.size);

  if (line.isDirectory) {
    const auto* list = answer.body_as_StageServerListResponse();
    if (!list || !list->servers() || list->servers()->size() != 1) return Fail(line, id, BridgeStatus::InvalidMessage);
    // The relay tells of itself, but not under which name others find it.
    StageServerListResponseT servers;
    servers.status = DirectoryStatus::SUCCESS;
    servers.servers.emplace_back(list->servers()->Get(0)->UnPack());
    servers.servers[0]->host = line.host;
    servers.servers[0]->port = line.port;
    Answer(id, BridgeStatus::Success, std::move(servers));
    // A directory stays connected only while lists are due. The next request connects again.
    if (line.calls.empty()) Close(line, BridgeStatus::Success);
    return;
  }
  BundleDispatcher::Report(Current().main, bytes);
  const bool refused = call.operation == Operation::Login && answer.status() != BridgeStatus::Success;
  // The answer has been passed on before this. Other calls still open end as `Abort`.
  if (refused || call.operation == Operation::Logout) Close(line, BridgeStatus::Abort);
}

/// What others say, and what has become of them. Only under this client's own number.
void TakeNews(Line& line, const PluginBundlerMessage& message, const Bytes& bytes) {
  const auto* events = message.body_as_BridgeEvent();
  const auto* notices = message.body_as_BridgeMessage();
  // A message that is neither kind yields handle 0 and is dropped. So is all news on a directory's
  // line, as `Find` looks for clients here.
  if (Find(events ? events->handle() : notices ? notices->handle() : 0) != &line) return;
  if (events)
    Kelo::ForEach(events->events(), [&](const kelo::protocol::Event& event) {
      line.traffic.events[Kelo::EventChannelType(event.channel_type())].Add(event.body() ? event.body()->size() : 0);
    });
  if (notices)
    Kelo::ForEach(notices->messages(), [&](const KeloMessage& notice) {
      // Each notice wraps another packed message, which is checked before it is read. One that
      // cannot be read is merely not counted, and the whole still goes to the client.
      const Bytes inner = Kelo::ToBytes(notice.body());
      const auto* message = Kelo::CheckedMessage<kelo::protocol::Message>(inner);
      const auto* notification = message ? message->body_as_Notification() : nullptr;
      if (notification && notification->body_type() == NotificationBody::MatchmakingNotification) line.listens = false;
      if (notification) line.traffic.notifications[notification->body_type()].Add(inner.size());
    });
  Current().heard = true;
  BundleDispatcher::Report(Current().main, bytes);
}

void Take(Line& line, const Bytes& bytes) {
  // Counted before the check, so unreadable messages are part of the traffic too.
  line.traffic.receive_traffic_size.Add(bytes.size());
  const auto* message = Kelo::CheckedMessage<PluginBundlerMessage>(bytes);
  if (!message) {
    KeloMessageContentVerifyErrorT error;
    error.view = bytes;
    return ReportError(std::move(error), "The relay sent a message that cannot be read");
  }
  if (const auto* answer = message->body_as_BridgeResponse()) TakeAnswer(line, *answer, bytes);
  else TakeNews(line, *message, bytes);
}

void Handle(const ENetEvent& event) {
  auto* line = static_cast<Line*>(event.peer->data);
  if (event.type == ENET_EVENT_TYPE_RECEIVE) {
    if (line) Take(*line, Packets::Read(*event.packet));
    // ENet leaves a received packet to its receiver, so it is destroyed even when no line wants
    // it.
    enet_packet_destroy(event.packet);
  } else if (event.type == ENET_EVENT_TYPE_CONNECT && line) {
    line->connected = true;
    Flush(*line);
  } else if (event.type == ENET_EVENT_TYPE_DISCONNECT && line) {
    const bool wasConnected = std::exchange(line->connected, false);
    // ENet has already let go of the peer, so it is cleared first and `Close` does not disconnect
    // it again.
    line->peer = nullptr;
    event.peer->data = nullptr;
    // A connection that once stood is lost, one that never did was refused. Only the loss is
    // reported as an error besides.
    Close(*line, wasConnected ? BridgeStatus::Abort : BridgeStatus::ConnectionRefused);
    if (wasConnected) ReportError(KeloSocketTimeoutErrorT(), "The connection to the relay is lost");
  }
}

/// A relay has given up whoever slept for so long, and answers him no more.
void LoseAfterSleep() {
  auto& library = Current();
  const int64_t now = engine::World::Current().clock().source().UptimeMicroseconds();
  // At the first call `served` is still 0 and the whole uptime may look like sleep. That does no
  // harm, as no line is connected before the network has been served.
  if (now - std::exchange(library.served, now) < Packets::SILENCE_MS * 1000ll) return;
  for (auto& [handle, line] : library.lines) {
    if (!line.connected) continue;
    enet_peer_reset(line.peer);
    // Resetting a peer raises no event, so one is made up to take the usual path of a lost
    // connection.
    Handle({.type = ENET_EVENT_TYPE_DISCONNECT, .peer = line.peer});
  }
}

void EndLateCalls(Line& line) {
  const auto now = Clock::now();
  const auto late = [&](const auto& each) { return each.second.deadline <= now; };
  if (std::ranges::none_of(line.calls, late)) return;
  // Whether a relay is busy or not there at all, nobody can tell.
  if (!line.connected) return Close(line, line.isDirectory ? BridgeStatus::Timeout : BridgeStatus::ConnectionRefused);
  std::erase_if(line.calls, [&](const auto& each) {
    if (late(each)) Fail(line, each.first, BridgeStatus::Timeout);
    return late(each);
  });
}

/// A virtual clock passes its frame's length while something is due from the network, lest it outrun the others. News end
/// the wait, and the frame after them goes at once, so that the reply does.
milliseconds Patience() {
  auto& world = engine::World::Current();
  // Clears the mark, so this must run once a frame and before `IsWaiting` is asked.
  const bool replies = std::exchange(Current().heard, false);
  const float seconds = world.virtualClock() && !replies ? world.clock().unscaledDeltaTime() : 0;
  // A virtual frame of 1/60 s gives 16 ms, as the fraction is cut off. On a real clock the result
  // is 0 and the network is only polled.
  return milliseconds(static_cast<int64_t>(seconds * 1000));
}

bool IsWaiting() {
  const auto expects = [](const auto& each) { return each.second.listens || !each.second.calls.empty(); };
  return !Current().heard && std::ranges::any_of(Current().lines, expects);
}

}  // namespace

void kelo_set_ptr(EntryFunction main, EntryFunction, EntryFunction event) {
  Current().main = main;
  BundleDispatcher::CallEachFrame(event);
}

int32_t kelo_main(const void* data, int32_t size) {
  const auto* begin = static_cast<const uint8_t*>(data);
  const Bytes bytes(begin, begin + size);
  const auto* message = Kelo::CheckedMessage<PluginBundlerMessage>(bytes);
  const auto* request = message ? message->body_as_BridgeRequest() : nullptr;
  // The only failure told by the return value. All others reach the caller as an answer to the
  // call.
  if (!request) return -1;
  const uint64_t call = request->call_id();
  if (const auto* create = request->body_as_CreateRequest()) {
    CreateResponseT answer;
    answer.handle = ++Current().lastHandle;
    // Only a line is set up here; `Login` connects it.
    Line& line = Current().lines[answer.handle];
    line.timeout = Timeout(create->operation_timeout());
    line.heartbeat = Timeout(create->heartbeat_cycle());
    Answer(call, BridgeStatus::Success, std::move(answer));
  } else if (const auto* login = request->body_as_LoginRequest()) {
    Login(call, *login);
  } else if (const auto* operation = request->body_as_KeloRequest()) {
    Operate(call, *operation, bytes);
  } else if (const auto* directory = request->body_as_CreateServerDirectoryRequest()) {
    CreateDirectory(call, *directory);
  } else if (const auto* list = request->body_as_StageServerListRequest()) {
    ListServers(call, list->handle(), bytes);
  } else {
    if (const auto* dispose = request->body_as_DisposeRequest()) Remove(dispose->handle(), false);
    if (const auto* dispose = request->body_as_DisposeServerDirectoryRequest()) Remove(dispose->handle(), true);
    Answer(call, BridgeStatus::Success);
  }
  return 0;
}

int32_t kelo_event(const void*, int32_t) {
  auto& library = Current();
  // Without a host nobody has connected yet, and there is nothing to serve.
  if (!library.host || library.inStep) return 0;
  LoseAfterSleep();
  for (auto& [handle, line] : library.lines) Flush(line);
  const auto end = Clock::now() + Patience();
  ENetEvent event;
  for (int i = 0; i < MOST_EVENTS_A_FRAME; i++) {
    // The end is fixed for the frame: of 16 ms, an event after 10 leaves 6. News turns the rest
    // into 0, so that what has already arrived is still taken, without waiting. A negative rest is
    // raised to 0, since as an unsigned number it would be a very long wait.
    const auto left = IsWaiting() ? ceil<milliseconds>(end - Clock::now()).count() : 0;
    if (Packets::Serve(*library.host, event, static_cast<uint32_t>(std::max<int64_t>(left, 0))) <= 0) break;
    Handle(event);
  }
  // Comes after the events, so that an answer which arrived this frame still counts.
  for (auto& [handle, line] : library.lines) EndLateCalls(line);
  return 0;
}

void Settle() {
  auto& library = Current();
  // Nothing in here sets this back, so `kelo_event` leaves the network alone from now on.
  library.inStep = true;
  if (!library.host) return;
  const auto waits = [&] {
    return std::ranges::any_of(library.lines, [](const auto& each) { return !each.second.calls.empty(); });
  };
  // Runs at least once, so events are taken in even when no call is open. Deadlines are not
  // checked: the loop ends when each call is answered or its line closed. Serving for 10 ms at a
  // time lets delayed parcels be flushed in between.
  do {
    for (auto& [handle, line] : library.lines) Flush(line);
    ENetEvent event;
    while (Packets::Serve(*library.host, event, waits() ? 10 : 0) > 0) Handle(event);
  } while (waits());
}

int32_t kelo_done(const void*, int32_t) {
  // Open calls get no answer here, unlike in `LeaveConnections`.
  Current().lines.clear();
  Current().host.reset();
  return 0;
}

void LeaveConnections() {
  // The relay must not hear of it.
  for (auto& [handle, line] : Current().lines) {
    // The peer is reset and cleared first, since `Close` would send a disconnect to a connected
    // one. The lines stay, and a later login opens a new host.
    if (line.peer) enet_peer_reset(std::exchange(line.peer, nullptr));
    Close(line, BridgeStatus::Abort);
  }
  Current().host.reset();
}

Kelo::Statistics GetStatistics(int64_t client) {
  const Line* line = Find(client);
  // A copy, so the empty entries added below do not end up in the line's own record. An unknown
  // client gets zeros throughout.
  Kelo::Statistics statistics = line ? line->traffic : Kelo::Statistics();
  // Also of what there has been none.
  for (const auto operation : kelo::protocol::EnumValuesOperation()) statistics.operations[operation];
  for (const auto channel : kelo::protocol::EnumValuesEventChannelType()) statistics.events[Kelo::EventChannelType(channel)];
  for (const auto body : kelo::protocol::EnumValuesNotificationBody()) statistics.notifications[body];
  return statistics;
}

void ResetStatistics(int64_t client) {
  // Calls still open are counted in the new record once they are answered.
  if (Line* line = Find(client)) line->traffic = {};
}

Kelo::EmulationProfile GetEmulationProfile(int64_t client) {
  const Line* line = Find(client);
  return line ? line->emulation : Kelo::EmulationProfile();
}

int32_t SetEmulationProfile(int64_t client, Kelo::EmulationProfile profile) {
  Line* line = Find(client);
  // A range such as 50 to 20 is refused with 0, and the old profile stays.
  if (!line || profile.min_ms > profile.max_ms) return 0;
  // Parcels already queued keep their due times, and later ones still wait behind them.
  line->emulation = profile;
  return 1;
}

}  // namespace KELODispatcher
