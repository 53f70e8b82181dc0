#include "relay/server/RelayServer.h"

#include "relay/server/Packets.h"

#include <fcntl.h>
#include <spawn.h>
#include <unistd.h>

namespace Kelo {

namespace {

using namespace kelo::protocol;
namespace Bridge = Native::Protocol;
using Clock = std::chrono::steady_clock;

constexpr size_t MOST_PLAYERS = 64;
constexpr uint32_t PLAYERS_OF_A_MATCH = 2;
/// Without anybody. A game that lets go of the relay for a moment finds it again.
constexpr std::chrono::seconds LONGEST_REST{30};

struct Player {
  ENetPeer* peer;
  /// Its game's own number for this connection. All that is sent to it unasked carries the number.
  int64_t client;
  /// Players of different applications never meet.
  std::string app, id;
  /// Proves that a second login under this name is the same player's.
  std::string token;
  /// This relay, as the player spells it.
  std::string address;
  uint64_t number;
  /// Empty while the player stands in none.
  std::string stage;
};

struct Room {
  StageOptionT option;
  uint64_t number;
  int32_t createdAt;
};

/// Someone who looks for an opponent.
struct Ticket {
  std::string id;
  ENetPeer* peer;
  uint32_t version, matchType, group, affinity, minAffinity, maxAffinity;
  uint32_t seconds;
  Clock::time_point end;
};

/// For tables without lists. Many entries of a list may be one and the same long text, and copies of it have no bound.
template <class Table>
typename Table::NativeTableType Copy(const Table* table) {
  typename Table::NativeTableType copy;
  table->UnPackTo(&copy);
  return copy;
}

class Service {
 public:
  explicit Service(Packets::Host host) : f_host(std::move(host)) {}

  void Run(std::stop_token stop) {
    while (!stop.stop_requested()) Step();
  }
  void RunWhileNeeded() {
    for (auto last = Clock::now(); Clock::now() - last < LONGEST_REST; Step())
      if (f_host->connectedPeers > 0) last = Clock::now();
  }

 private:
  void Step() {
    ENetEvent event;
    if (enet_host_service(f_host.get(), &event, 10) > 0) Handle(event);
    MakeMatches();
    EndTickets();
  }

  using RoomKey = std::pair<std::string, std::string>;

  void Handle(const ENetEvent& event) {
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
      enet_peer_timeout(event.peer, 0, Packets::SILENCE_MIN_MS, Packets::SILENCE_MAX_MS);
    } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
      Forget(event.peer);
    } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
      const engine::Bytes bytes = Packets::Read(*event.packet);
      enet_packet_destroy(event.packet);
      const auto* message = CheckedMessage<Bridge::PluginBundlerMessage>(bytes);
      const auto* request = message ? message->body_as_BridgeRequest() : nullptr;
      // Who talks nonsense is no game of ours.
      if (request) return Answer(event.peer, *request);
      Forget(event.peer);
      enet_peer_disconnect_now(event.peer, 0);
    }
  }

  void Answer(ENetPeer* peer, const Bridge::BridgeRequest& request) {
    Bridge::BridgeResponseT answer;
    answer.call_id = request.call_id();
    RpcResponseT result;
    if (const auto* login = request.body_as_LoginRequest()) {
      answer.status = Login(peer, Copy(login));
      if (answer.status == Bridge::BridgeStatus::Success) {
        Bridge::LoginResponseT response;
        response.player_handle = Name(ObjectType::Player, f_players.at(peer).number);
        answer.body.Set(std::move(response));
      }
    } else if (request.body_as_StageServerListRequest()) {
      Bridge::StageServerListResponseT response;
      response.status = 200;
      response.servers.push_back(std::make_unique<Bridge::StageServerT>());
      response.servers[0]->num_users = f_players.size();
      response.servers[0]->max_connections = MOST_PLAYERS;
      answer.body.Set(std::move(response));
    } else if (const auto* call = request.body_as_KeloRequest()) {
      const auto player = f_players.find(peer);
      result.status = player == f_players.end()            ? StatusCode::Unauthorized
                      : call->body() && call->body()->op() ? Run(player->second, *call->body(), result.result)
                                                           : StatusCode::InvalidMessage;
      answer.status = Bridge::BridgeStatus(result.status);
      Bridge::KeloResponseT response;
      response.body = Packets::Pack(result);
      answer.body.Set(std::move(response));
    } else {
      answer.status = Bridge::BridgeStatus::NotAllowed;
    }
    Packets::Send(peer, Packets::Pack(answer));
  }

  Bridge::BridgeStatus Login(ENetPeer* peer, const Bridge::LoginRequestT& login) {
    if (login.player_id.empty() || login.app_id.empty()) return Bridge::BridgeStatus::InvalidMessage;
    if (Player* same = Find(login.app_id, login.player_id)) {
      if (same->token != login.auth_token) return Bridge::BridgeStatus::Unauthorized;
      ENetPeer* old = same->peer;
      Forget(old);
      if (old != peer) enet_peer_disconnect(old, 0);
    }
    Forget(peer);
    f_players[peer] = {peer,
                       login.handle,
                       login.app_id,
                       login.player_id,
                       login.auth_token,
                       login.address + ":" + std::to_string(login.port),
                       ++f_lastNumber,
                       {}};
    return Bridge::BridgeStatus::Success;
  }

  StatusCode Run(Player& player, const RpcRequest& request, OperationResultUnion& result) {
    switch (request.op_type()) {
      case Operation::Ping: return StatusCode::Success;
      case Operation::Logout: Forget(player.peer); return StatusCode::Success;
      case Operation::EnterStage: return Enter(player, Copy(request.op_as_EnterStage()), result);
      case Operation::LeaveStage: return Leave(player) ? StatusCode::Success : StatusCode::NotFound;
      case Operation::GetStageOption: {
        if (player.stage.empty()) return StatusCode::NotFound;
        result.Set(StageOptionT(*Describe(player.app, player.stage)->stage_option));
        return StatusCode::Success;
      }
      case Operation::GetStagesInWorld: return FindStages(player, *request.op_as_GetStagesInWorld(), result);
      case Operation::GetPlayers: {
        PlayerArrayT players;
        for (const Player* each : Others(player)) players.array.push_back(each->id);
        if (!player.stage.empty()) players.array.push_back(player.id);
        result.Set(std::move(players));
        return StatusCode::Success;
      }
      case Operation::Broadcast: {
        const auto message = Copy(request.op_as_Broadcast());
        if (player.stage.empty()) return StatusCode::NotFound;
        if (message.stage_id != player.stage) return StatusCode::NotAllowed;
        if (!(message.area_type & uint32_t(BroadcastAreaType::StageCurrent))) return StatusCode::NotAllowed;
        for (const Player* each : Others(player)) {
          Tell(*each, player, EventChannelType::Stage, player.stage, message.area_type, message);
        }
        return StatusCode::Success;
      }
      case Operation::Unicast: {
        const auto message = Copy(request.op_as_Unicast());
        const Player* receiver = Find(player.app, message.player_id);
        if (!receiver) return StatusCode::NotFound;
        Tell(*receiver, player, EventChannelType::Player, receiver->id, 0, message);
        return StatusCode::Success;
      }
      case Operation::StartMatchmaking: return Seek(player, *request.op_as_StartMatchmaking(), result);
      case Operation::CancelMatchmaking: {
        const auto id = ToText(request.op_as_CancelMatchmaking()->match_request_id());
        const auto same = [&](const Ticket& each) { return each.peer == player.peer && each.id == id; };
        return std::erase_if(f_tickets, same) ? StatusCode::Success : StatusCode::NotFound;
      }
      default: return StatusCode::NotAllowed;
    }
  }

  // Stages

  StatusCode Enter(Player& player, const EnterStageT& wish, OperationResultUnion& result) {
    if (wish.stage_id.empty()) return StatusCode::InvalidMessage;
    const RoomKey key(player.app, wish.stage_id);
    if (player.stage != wish.stage_id) {
      if (const auto room = f_rooms.find(key); room != f_rooms.end()) {
        const auto& option = room->second.option;
        if (!option.passphrase.empty() && option.passphrase != wish.passphrase) return StatusCode::Unauthorized;
        const bool full = option.capacity && CountPlayers(key) >= option.capacity->value;
        if (full || (option.locked && option.locked->value)) return StatusCode::NotAllowed;
      } else if (wish.create) {
        f_rooms[key] = {wish.stage_option ? *wish.stage_option : StageOptionT(), ++f_lastNumber, int32_t(std::time(nullptr))};
      } else {
        return StatusCode::NotFound;
      }
      Leave(player);
      player.stage = wish.stage_id;
    }
    result.Set(std::move(*Describe(player.app, player.stage)));
    return StatusCode::Success;
  }

  /// Tells those who stay. False when the player stood in no stage.
  bool Leave(Player& player) {
    if (player.stage.empty()) return false;
    const auto stayed = Others(player);
    const auto room = f_rooms.find({player.app, std::exchange(player.stage, {})});
    const auto& notify = room->second.option.notify_player_leave;
    if (notify && notify->value) {
      for (const Player* each : stayed) {
        PlayerLeftStageT notice;
        notice.player_id = player.id;
        notice.stage_id = room->first.second;
        Notify(*each, std::move(notice));
      }
    }
    if (stayed.empty()) f_rooms.erase(room);
    return true;
  }

  StatusCode FindStages(const Player& player, const GetStagesInWorld& wish, OperationResultUnion& result) const {
    StageWithServerArrayT found;
    if (wish.stage_path() && wish.stage_path()->size() == 1 && wish.limit() > 0) {
      const auto room = f_rooms.find({player.app, wish.stage_path()->Get(0)->str()});
      if (room != f_rooms.end() && room->second.option.findable_in_world && room->second.option.findable_in_world->value) {
        auto entry = std::make_unique<StageWithServerT>();
        entry->stage = Describe(player.app, room->first.second);
        entry->server = std::make_unique<ServerT>();
        entry->server->host = player.address.substr(0, player.address.rfind(':'));
        entry->server->port = f_host->address.port;
        entry->server->max_connections = MOST_PLAYERS;
        entry->server->num_connections = f_players.size();
        entry->server->status = ServerStatus::InService;
        found.array.push_back(std::move(entry));
      }
    }
    result.Set(std::move(found));
    return StatusCode::Success;
  }

  std::unique_ptr<StageT> Describe(const std::string& app, const std::string& id) const {
    const RoomKey key(app, id);
    const Room& room = f_rooms.at(key);
    auto stage = std::make_unique<StageT>();
    stage->stage_id = id;
    stage->stage_option = std::make_unique<StageOptionT>(room.option);
    stage->stage_option->passphrase.clear();
    stage->handle = Name(ObjectType::Stage, room.number);
    stage->num_players = stage->num_players_in_tree = CountPlayers(key);
    stage->stage_path = {id};
    stage->created_at = room.createdAt;
    return stage;
  }

  uint32_t CountPlayers(const RoomKey& room) const {
    return std::ranges::count_if(
        f_players, [&](const auto& each) { return each.second.app == room.first && each.second.stage == room.second; });
  }

  std::vector<const Player*> Others(const Player& player) const {
    std::vector<const Player*> others;
    if (player.stage.empty()) return others;
    for (const auto& [peer, each] : f_players) {
      if (&each != &player && each.app == player.app && each.stage == player.stage) others.push_back(&each);
    }
    return others;
  }

  // Opponents

  StatusCode Seek(const Player& player, const StartMatchmaking& wish, OperationResultUnion& result) {
    if (!wish.match_request()) return StatusCode::InvalidMessage;
    const auto& request = *wish.match_request();
    if (request.match_min_players() > PLAYERS_OF_A_MATCH || request.match_max_players() < PLAYERS_OF_A_MATCH) {
      return StatusCode::NotAllowed;
    }
    std::erase_if(f_tickets, [&](const Ticket& each) { return each.peer == player.peer; });
    MatchRequestResultT answer;
    answer.match_request_id = std::to_string(++f_lastNumber);
    f_tickets.push_back({answer.match_request_id, player.peer, request.version(), request.match_type(), request.player_group(),
                         request.player_affinity(), request.match_min_player_affinity(), request.match_max_player_affinity(),
                         wish.timeout_sec(), Clock::now() + std::chrono::seconds(wish.timeout_sec())});
    result.Set(std::move(answer));
    return StatusCode::Success;
  }

  static bool Accepts(const Ticket& one, const Ticket& other) {
    return one.version == other.version && one.matchType == other.matchType && one.group == other.group &&
           one.minAffinity <= other.affinity && other.affinity <= one.maxAffinity;
  }

  void MakeMatches() {
    for (size_t first = 0; first < f_tickets.size(); first++) {
      for (size_t second = first + 1; second < f_tickets.size(); second++) {
        const Ticket one = f_tickets[first], other = f_tickets[second];
        if (f_players.at(one.peer).app != f_players.at(other.peer).app) continue;
        if (!Accepts(one, other) || !Accepts(other, one)) continue;
        f_tickets.erase(f_tickets.begin() + second);
        f_tickets.erase(f_tickets.begin() + first);
        Announce(one, other);
        return MakeMatches();
      }
    }
  }

  /// Both read the same list: whoever waited longer stands first in it and is the host.
  void Announce(const Ticket& host, const Ticket& guest) {
    MatchT match;
    match.match_id = std::to_string(++f_lastNumber);
    match.version = host.version;
    match.match_type = host.matchType;
    match.player_group = host.group;
    match.player_ids = {f_players.at(host.peer).id, f_players.at(guest.peer).id};
    for (const Ticket* each : {&host, &guest}) {
      const Player& player = f_players.at(each->peer);
      MatchmakingNotificationT notice;
      notice.match_request_id = each->id;
      notice.match_id = match.match_id;
      notice.match = std::make_unique<MatchT>(match);
      notice.match_server_hostport = player.address;
      Notify(player, std::move(notice));
    }
  }

  void EndTickets() {
    std::erase_if(f_tickets, [&, now = Clock::now()](const Ticket& each) {
      if (now < each.end) return false;
      MatchmakingNotificationT notice;
      notice.match_request_id = each.id;
      notice.timeout_sec = std::max(each.seconds, 1u);
      Notify(f_players.at(each.peer), std::move(notice));
      return true;
    });
  }

  // Players

  Player* Find(const std::string& app, const std::string& id) {
    for (auto& [peer, each] : f_players) {
      if (each.app == app && each.id == id) return &each;
    }
    return nullptr;
  }

  void Forget(ENetPeer* peer) {
    const auto player = f_players.find(peer);
    if (player == f_players.end()) return;
    Leave(player->second);
    std::erase_if(f_tickets, [&](const Ticket& each) { return each.peer == peer; });
    f_players.erase(player);
  }

  static std::unique_ptr<HandleT> Name(ObjectType type, uint64_t number) {
    auto handle = std::make_unique<HandleT>();
    handle->type = type;
    handle->uuid1 = number;
    return handle;
  }

  template <class Message>
  static void Tell(const Player& receiver, const Player& sender, EventChannelType channel, const std::string& channelId,
                   uint32_t area, const Message& message) {
    Bridge::BridgeEventT told;
    told.handle = receiver.client;
    auto event = std::make_unique<EventT>();
    event->sender_id = sender.id;
    event->channel_type = channel;
    event->channel_id = channelId;
    event->area_type = area;
    event->body = message.body;
    event->event_type = message.event_type;
    told.events.push_back(std::move(event));
    Packets::Send(receiver.peer, Packets::Pack(told));
  }

  template <class Notice>
  static void Notify(const Player& receiver, Notice notice) {
    NotificationT notification;
    notification.body.Set(std::move(notice));
    Bridge::BridgeMessageT told;
    told.handle = receiver.client;
    told.messages.push_back(std::make_unique<Bridge::KeloMessageT>());
    told.messages[0]->body = Packets::Pack(notification);
    Packets::Send(receiver.peer, Packets::Pack(told));
  }

  std::map<ENetPeer*, Player> f_players;
  std::map<RoomKey, Room> f_rooms;
  std::vector<Ticket> f_tickets;  ///< in the order of their arrival
  uint64_t f_lastNumber = 0;
  Packets::Host f_host;
};

/// Null when the port is taken.
Packets::Host Listen(uint16_t port) {
  ENetAddress address{};
  enet_address_set_host_ip(&address, "127.0.0.1");
  address.port = port;
  return Packets::Open(&address, MOST_PLAYERS);
}

std::string& Program() {
  static std::string path;
  return path;
}

}  // namespace

std::unique_ptr<RelayServer> RelayServer::Open(uint16_t port) {
  auto host = Listen(port);
  if (!host) return nullptr;
  std::unique_ptr<RelayServer> server(new RelayServer());
  server->f_port = host->address.port;
  server->f_thread =
      std::jthread([service = std::make_shared<Service>(std::move(host))](std::stop_token stop) { service->Run(stop); });
  return server;
}

RelayServer::~RelayServer() = default;

void RelayServer::SetProgram(std::string path) { Program() = std::move(path); }

bool RelayServer::Launch(uint16_t port) {
  if (Program().empty()) return false;
  if (!Listen(port)) return true;  // it is there already
  std::string name = "relay", option = "--relay", number = std::to_string(port);
  char* const arguments[] = {name.data(), option.data(), number.data(), nullptr};
  posix_spawn_file_actions_t files;
  posix_spawnattr_t manner;
  posix_spawn_file_actions_init(&files);
  posix_spawnattr_init(&manner);
  // It keeps neither the terminal nor anything else of the game.
  for (const int file : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) posix_spawn_file_actions_addopen(&files, file, "/dev/null", O_RDWR, 0);
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  posix_spawnattr_setflags(&manner, POSIX_SPAWN_SETSID);
  pid_t process;
  const bool started = posix_spawn(&process, Program().c_str(), &files, &manner, arguments, environ) == 0;
  posix_spawnattr_destroy(&manner);
  posix_spawn_file_actions_destroy(&files);
  return started;
}

bool RelayServer::Serve(uint16_t port) {
  auto host = Listen(port);
  if (!host) return false;
  Service(std::move(host)).RunWhileNeeded();
  return true;
}

}  // namespace Kelo
