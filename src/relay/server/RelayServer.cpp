#include "relay/server/RelayServer.h"

#include "relay/server/Objects.h"
#include "relay/server/Packets.h"

#include <fcntl.h>
#include <spawn.h>
#include <unistd.h>

#include <set>

namespace Kelo {

namespace {

using namespace kelo::protocol;
namespace Bridge = Native::Protocol;
using Clock = std::chrono::steady_clock;

constexpr size_t MOST_PLAYERS = 64;
constexpr uint32_t PLAYERS_OF_A_MATCH = 2;
/// Without anybody. A game that lets go of the relay for a moment finds it again.
constexpr std::chrono::seconds LONGEST_REST{30};
/// Where a stage does not say how often its players hear of avatars.
constexpr uint32_t AVATAR_CYCLE_MS = 1000;

struct Player {
  ENetPeer* peer = nullptr;
  /// Its game's own number for this connection. All that is sent to it unasked carries the number.
  int64_t client = 0;
  /// Players of different applications never meet.
  std::string app, id;
  /// Proves that a second login under this name is the same player's.
  std::string token;
  /// This relay, as the player spells it.
  std::string address;
  uint64_t number = 0;
  /// Empty while the player stands in none.
  std::string stage;
  /// Stages that keep a place for the player.
  std::set<std::string> reserved;
  std::set<std::string> topics;
  Relay::Metadata metadata;
  /// Where others are told when this player goes.
  uint32_t logoutArea = 0;
};

struct Room {
  StageOptionT option;
  uint64_t number = 0;
  int32_t createdAt = 0;
  Relay::Metadata metadata;
  Relay::Avatars avatars;
  /// When its players hear of avatars again.
  Clock::time_point nextNews;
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
    TellOfAvatars();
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
    if (Packets::Send(peer, Packets::Pack(answer))) return;
    // An answer may be longer than any question.
    answer.body.Reset();
    answer.status = Bridge::BridgeStatus::UnknownError;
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
    Player& player = f_players[peer];
    player.peer = peer;
    player.client = login.handle;
    player.app = login.app_id;
    player.id = login.player_id;
    player.token = login.auth_token;
    player.address = login.address + ":" + std::to_string(login.port);
    player.number = ++f_lastNumber;
    return Bridge::BridgeStatus::Success;
  }

  StatusCode Run(Player& player, const RpcRequest& request, OperationResultUnion& result) {
    switch (request.op_type()) {
      case Operation::Ping: return StatusCode::Success;
      case Operation::Logout: Forget(player.peer); return StatusCode::Success;
      // Their tables are alike. There is one relay, so each stage is unique.
      case Operation::EnterStage:
      case Operation::EnterUniqueStage: return Enter(player, Copy(static_cast<const EnterStage*>(request.op())), result);
      case Operation::ReserveStage: return Reserve(player, Copy(static_cast<const EnterStage*>(request.op())), result);
      case Operation::NewStage: {
        auto wish = Copy(request.op_as_NewStage());
        if (f_rooms.contains({player.app, wish.stage_id})) return StatusCode::AlreadyExists;
        EnterStageT place;
        place.stage_id = wish.stage_id;
        place.stage_option = std::move(wish.stage_option);
        return Reserve(player, place, result);
      }
      case Operation::MoveStage: {
        auto wish = Copy(request.op_as_MoveStage());
        if (player.stage.empty()) return StatusCode::NotFound;
        EnterStageT place;
        place.stage_id = wish.stage_id;
        place.create = wish.create;
        place.passphrase = wish.passphrase;
        place.stage_option = std::move(wish.stage_option);
        return Enter(player, place, result);
      }
      case Operation::LeaveStage: return Leave(player) ? StatusCode::Success : StatusCode::NotFound;
      case Operation::SetStageOption: {
        auto wish = Copy(request.op_as_SetStageOption()).stage_option;
        if (player.stage.empty()) return StatusCode::NotFound;
        if (wish) Change(f_rooms.at({player.app, player.stage}).option, std::move(*wish));
        return StatusCode::Success;
      }
      case Operation::GetStages: return ListStages(player, *request.op_as_GetStages(), result);
      case Operation::GetStageOption: {
        if (player.stage.empty()) return StatusCode::NotFound;
        result.Set(StageOptionT(*Describe(player.app, player.stage)->stage_option));
        return StatusCode::Success;
      }
      case Operation::GetStagesInWorld: return FindStages(player, *request.op_as_GetStagesInWorld(), result);
      case Operation::GetPlayers: {
        const uint32_t area = request.op_as_GetPlayers()->area_type();
        return ListPlayers(
            player, [&](const Player& each) { return IsIn(area, player.stage, each.stage); }, result);
      }
      case Operation::SetPlayerOption: {
        const auto wish = Copy(request.op_as_SetPlayerOption()).player_option;
        if (wish && wish->notify_logout) player.logoutArea = wish->notify_logout->value;
        return StatusCode::Success;
      }
      case Operation::GetPlayerOption: {
        PlayerOptionT option;
        if (player.logoutArea != 0) {
          option.notify_logout = std::make_unique<OptionalUintT>();
          option.notify_logout->value = player.logoutArea;
        }
        result.Set(std::move(option));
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
      case Operation::Subscribe: {
        const std::string topic = ToText(request.op_as_Subscribe()->topic_id());
        if (topic.empty()) return StatusCode::InvalidMessage;
        if (!player.topics.insert(topic).second) return StatusCode::AlreadyExists;
        TellTopic<TopicSubscribeNotificationT>(player, topic);
        return StatusCode::Success;
      }
      case Operation::Unsubscribe: {
        const std::string topic = ToText(request.op_as_Unsubscribe()->topic_id());
        if (!player.topics.erase(topic)) return StatusCode::NotFound;
        TellTopic<TopicUnsubscribeNotificationT>(player, topic);
        return StatusCode::Success;
      }
      case Operation::Publish: {
        const auto message = Copy(request.op_as_Publish());
        const auto readers = Subscribers(player, message.topic_id);
        if (readers.empty() && !player.topics.contains(message.topic_id)) return StatusCode::NotFound;
        UnicastT event;
        event.body = message.event_body;
        event.event_type = message.event_type;
        for (const Player* each : readers) Tell(*each, player, EventChannelType::Topic, message.topic_id, 0, event);
        return StatusCode::Success;
      }
      case Operation::GetPlayersInTopic: {
        const std::string topic = ToText(request.op_as_GetPlayersInTopic()->topic_id());
        return ListPlayers(
            player, [&](const Player& each) { return each.topics.contains(topic); }, result);
      }
      case Operation::NewAvatar:
      case Operation::DeleteAvatar:
      case Operation::MoveAvatar:
      case Operation::GetAvatar:
      case Operation::GetAvatars: return player.stage.empty() ? StatusCode::NotFound : RunAvatars(player, request, result);
      case Operation::GetObjectMetadata:
      case Operation::GetObjectMetadatas:
      case Operation::SetObjectMetadata:
      case Operation::DeleteObjectMetadata: return RunMetadata(player, request, result);
      case Operation::SemOpen:
      case Operation::SemClose:
      case Operation::SemPost:
      case Operation::SemTryWait:
      case Operation::MutexInit:
      case Operation::MutexTryLock:
      case Operation::MutexUnlock:
      case Operation::MutexDestroy: return f_locks[player.app].Run(player.number, request);
      default: return StatusCode::NotAllowed;
    }
  }

  // Stages

  /// Finds the stage, or makes it. A place that is kept stays open whatever has become of the stage.
  StatusCode Admit(const Player& player, const EnterStageT& wish) {
    if (wish.stage_id.empty()) return StatusCode::InvalidMessage;
    if (player.stage == wish.stage_id || player.reserved.contains(wish.stage_id)) return StatusCode::Success;
    const RoomKey key(player.app, wish.stage_id);
    if (const auto room = f_rooms.find(key); room != f_rooms.end()) {
      const auto& option = room->second.option;
      if (!option.passphrase.empty() && option.passphrase != wish.passphrase) return StatusCode::Unauthorized;
      const bool full = option.capacity && CountPlayers(key, true) >= option.capacity->value;
      if (full || (option.locked && option.locked->value)) return StatusCode::NotAllowed;
      return StatusCode::Success;
    }
    if (!wish.create) return StatusCode::NotFound;
    Room& room = f_rooms[key];
    if (wish.stage_option) room.option = *wish.stage_option;
    room.number = ++f_lastNumber;
    room.createdAt = int32_t(std::time(nullptr));
    return StatusCode::Success;
  }

  StatusCode Enter(Player& player, const EnterStageT& wish, OperationResultUnion& result) {
    const StatusCode status = Admit(player, wish);
    if (status != StatusCode::Success) return status;
    if (player.stage != wish.stage_id) {
      Leave(player);
      player.stage = wish.stage_id;
      player.reserved.erase(wish.stage_id);
      auto avatars = f_rooms.at({player.app, player.stage}).avatars.Told();
      if (!avatars.array.empty()) Notify(player, std::move(avatars));
    }
    result.Set(std::move(*Describe(player.app, player.stage)));
    return StatusCode::Success;
  }

  StatusCode Reserve(Player& player, const EnterStageT& wish, OperationResultUnion& result) {
    const StatusCode status = Admit(player, wish);
    if (status != StatusCode::Success) return status;
    if (player.stage != wish.stage_id) player.reserved.insert(wish.stage_id);
    result.Set(std::move(*Describe(player.app, wish.stage_id)));
    return StatusCode::Success;
  }

  /// Only what is set in the wish.
  static void Change(StageOptionT& option, StageOptionT wish) {
    const auto change = [](auto& old, auto& value) {
      if (value) old = std::move(value);
    };
    change(option.notify_player_leave, wish.notify_player_leave);
    change(option.locked, wish.locked);
    change(option.capacity, wish.capacity);
    change(option.avatar_event_publish_cycle, wish.avatar_event_publish_cycle);
    change(option.findable_in_world, wish.findable_in_world);
    if (!wish.passphrase.empty()) option.passphrase = wish.passphrase;
  }
  static bool Fits(const StageOptionT& option, const StageOption* wish) {
    const auto same = [](const auto& value, const auto* wanted) {
      return !wanted || wanted->value() == (value ? value->value : 0);
    };
    return !wish || (same(option.notify_player_leave, wish->notify_player_leave()) && same(option.locked, wish->locked()) &&
                     same(option.capacity, wish->capacity()) && same(option.findable_in_world, wish->findable_in_world()));
  }

  /// Tells those who stay. False when the player stood in no stage.
  bool Leave(Player& player) {
    if (player.stage.empty()) return false;
    const auto stayed = Others(player);
    const auto room = f_rooms.find({player.app, std::exchange(player.stage, {})});
    room->second.avatars.RemoveAllOf(player.number);
    const auto& notify = room->second.option.notify_player_leave;
    if (notify && notify->value) {
      for (const Player* each : stayed) {
        PlayerLeftStageT notice;
        notice.player_id = player.id;
        notice.stage_id = room->first.second;
        Notify(*each, std::move(notice));
      }
    }
    DropIfEmpty(room->first);
    return true;
  }
  void DropIfEmpty(const RoomKey& key) {
    if (CountPlayers(key, true) == 0) f_rooms.erase(RoomKey(key));
  }

  StatusCode FindStages(const Player& player, const GetStagesInWorld& wish, OperationResultUnion& result) const {
    StageWithServerArrayT found;
    if (wish.stage_path() && wish.stage_path()->size() == 1 && wish.limit() > 0) {
      const auto room = f_rooms.find({player.app, wish.stage_path()->Get(0)->str()});
      const auto* findable = room == f_rooms.end() ? nullptr : room->second.option.findable_in_world.get();
      if (findable && findable->value && Fits(room->second.option, wish.stage_option())) {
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

  /// All stages stand side by side: none lies above or below another.
  static bool IsIn(uint32_t area, const std::string& place, const std::string& stage) {
    return !stage.empty() && (area & uint32_t(stage == place ? StageAreaType::Current : StageAreaType::Siblings)) != 0;
  }

  StatusCode ListStages(const Player& player, const GetStages& wish, OperationResultUnion& result) const {
    const std::string place = wish.stage_id() ? wish.stage_id()->str() : player.stage;
    StageSetT set;
    for (const auto& [key, room] : f_rooms) {
      if (key.first != player.app || !IsIn(uint32_t(wish.area_type()), place, key.second)) continue;
      if (!Fits(room.option, wish.stage_option())) continue;
      if (set.num_total_stages++ < wish.limit()) set.stages.push_back(Describe(key.first, key.second));
    }
    result.Set(std::move(set));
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

  uint32_t CountPlayers(const RoomKey& room, bool withReserved = false) const {
    return std::ranges::count_if(f_players, [&](const auto& entry) {
      const Player& each = entry.second;
      return each.app == room.first && (each.stage == room.second || (withReserved && each.reserved.contains(room.second)));
    });
  }

  template <class Condition>
  std::vector<const Player*> Others(const Player& player, const Condition& matches) const {
    std::vector<const Player*> others;
    for (const auto& [peer, each] : f_players) {
      if (&each != &player && each.app == player.app && matches(each)) others.push_back(&each);
    }
    return others;
  }
  /// In the same stage.
  std::vector<const Player*> Others(const Player& player) const {
    return Others(player, [&](const Player& each) { return !player.stage.empty() && each.stage == player.stage; });
  }
  std::vector<const Player*> Subscribers(const Player& player, const std::string& topic) const {
    return Others(player, [&](const Player& each) { return each.topics.contains(topic); });
  }

  template <class Condition>
  StatusCode ListPlayers(const Player& player, const Condition& matches, OperationResultUnion& result) const {
    PlayerArrayT players;
    for (const Player* each : Others(player, matches)) players.array.push_back(each->id);
    if (matches(player)) players.array.push_back(player.id);
    result.Set(std::move(players));
    return StatusCode::Success;
  }

  // Avatars, and what is noted on objects

  StatusCode RunAvatars(Player& player, const RpcRequest& request, OperationResultUnion& result) {
    Relay::Avatars& avatars = f_rooms.at({player.app, player.stage}).avatars;
    const auto describe = [](const auto& entry) {
      AvatarT avatar;
      avatar.id = entry.first;
      avatar.x = entry.second.state.x;
      avatar.y = entry.second.state.y;
      avatar.handle = Name(ObjectType::Avatar, entry.second.number);
      return avatar;
    };
    if (const auto* wish = request.op_as_NewAvatar()) {
      const std::string id = ToText(wish->avatar_id());
      if (id.empty()) return StatusCode::InvalidMessage;
      const auto [avatar, isNew] = avatars.all.try_emplace(id);
      if (!isNew) return StatusCode::AlreadyExists;
      avatar->second.number = ++f_lastNumber;
      avatar->second.owner = player.number;
      avatar->second.state = {wish->x(), wish->y(), {}};
      result.Set(describe(*avatar));
      return StatusCode::Success;
    }
    if (const auto* wish = request.op_as_GetAvatars()) {
      AvatarArrayT array;
      for (const auto& entry : avatars.all) {
        if (array.array.size() < wish->limit()) array.array.push_back(std::make_unique<AvatarT>(describe(entry)));
      }
      result.Set(std::move(array));
      return StatusCode::Success;
    }
    if (const auto* wish = request.op_as_GetAvatar()) {
      const auto avatar = wish->ava_as_Handle()     ? avatars.Find(wish->ava_as_Handle()->uuid1())
                          : wish->ava_as_ObjectId() ? avatars.all.find(ToText(wish->ava_as_ObjectId()->id()))
                                                    : avatars.all.end();
      if (avatar == avatars.all.end()) return StatusCode::NotFound;
      result.Set(describe(*avatar));
      return StatusCode::Success;
    }
    const auto* move = request.op_as_MoveAvatar();
    const auto* handle = move ? move->avatar() : request.op_as_DeleteAvatar()->avatar();
    const auto avatar = handle ? avatars.Find(handle->uuid1()) : avatars.all.end();
    if (avatar == avatars.all.end()) return StatusCode::NotFound;
    if (avatar->second.owner != player.number) return StatusCode::NotAllowed;
    if (move) std::tie(avatar->second.state.x, avatar->second.state.y) = std::pair(move->x(), move->y());
    else avatars.Remove(avatar);
    return StatusCode::Success;
  }

  void TellOfAvatars() {
    for (auto& [key, room] : f_rooms) {
      const auto now = Clock::now();
      if (now < room.nextNews) continue;
      const auto& cycle = room.option.avatar_event_publish_cycle;
      room.nextNews = now + std::chrono::milliseconds(cycle ? cycle->value : AVATAR_CYCLE_MS);
      const AvatarEventsT events = room.avatars.TakeChanges();
      if (events.avatars.empty()) continue;
      for (const auto& [peer, player] : f_players) {
        if (player.app == key.first && player.stage == key.second) Notify(player, AvatarEventsT(events));
      }
    }
  }

  struct Object {
    Relay::Metadata* metadata = nullptr;
    /// One writes on oneself, one's avatars and the stage one stands in; and reads on all others there are.
    bool isOwn = false;
  };
  /// `matches` takes the number and the id of an object.
  template <class Matches>
  Object FindObject(const Player& player, ObjectType type, const Matches& matches) {
    if (type == ObjectType::Player) {
      for (auto& [peer, each] : f_players)
        if (each.app == player.app && matches(each.number, each.id)) return {&each.metadata, &each == &player};
    } else if (type == ObjectType::Stage) {
      for (auto& [key, room] : f_rooms)
        if (key.first == player.app && matches(room.number, key.second)) return {&room.metadata, key.second == player.stage};
    } else if (type == ObjectType::Avatar && !player.stage.empty()) {
      for (auto& [id, avatar] : f_rooms.at({player.app, player.stage}).avatars.all)
        if (matches(avatar.number, id)) return {&avatar.state.metadata, avatar.owner == player.number};
    }
    return {};
  }
  Object FindObject(const Player& player, ObjectType type, const std::string& id) {
    const std::string& name = type == ObjectType::Stage && id.empty() ? player.stage : id;
    return FindObject(player, type, [&](uint64_t, const std::string& each) { return each == name; });
  }
  template <class Wish>
  Object FindObject(const Player& player, const Wish& wish) {
    if (const ObjectId* id = wish.obj_as_ObjectId()) return FindObject(player, id->type(), ToText(id->id()));
    const auto* handle = wish.obj_as_Handle();
    if (!handle) return {};
    return FindObject(player, handle->type(), [&](uint64_t number, const std::string&) { return number == handle->uuid1(); });
  }

  StatusCode RunMetadata(const Player& player, const RpcRequest& request, OperationResultUnion& result) {
    if (const auto* wish = request.op_as_GetObjectMetadatas()) {
      std::set<std::string> ids;
      for (uint32_t i = 0; wish->id_array() && i < wish->id_array()->size(); i++) ids.insert(wish->id_array()->Get(i)->str());
      ObjectMetadataArrayT found;
      for (const std::string& id : ids) {
        const Object object = FindObject(player, wish->type(), id);
        if (!object.metadata) continue;
        auto& entry = *found.array.emplace_back(std::make_unique<ObjectMetadataT>());
        entry.id = std::make_unique<ObjectIdT>();
        entry.id->type = wish->type();
        entry.id->id = id;
        entry.metadata = Relay::Get(*object.metadata, wish->key_array());
      }
      result.Set(std::move(found));
      return StatusCode::Success;
    }
    if (const auto* wish = request.op_as_GetObjectMetadata()) {
      const Object object = FindObject(player, *wish);
      if (!object.metadata) return StatusCode::NotFound;
      MetadataPairArrayT pairs;
      pairs.array = Relay::Get(*object.metadata, wish->key_array());
      result.Set(std::move(pairs));
      return StatusCode::Success;
    }
    const auto* set = request.op_as_SetObjectMetadata();
    const Object object = set ? FindObject(player, *set) : FindObject(player, *request.op_as_DeleteObjectMetadata());
    if (!object.metadata) return StatusCode::NotFound;
    if (!object.isOwn) return StatusCode::NotAllowed;
    if (set) return Relay::Set(*object.metadata, *set);
    Relay::Delete(*object.metadata, request.op_as_DeleteObjectMetadata()->key_array());
    return StatusCode::Success;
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
    const auto entry = f_players.find(peer);
    if (entry == f_players.end()) return;
    Player& player = entry->second;
    for (const Player* each :
         Others(player, [&](const Player& other) { return IsIn(player.logoutArea, player.stage, other.stage); })) {
      PlayerLogoutT notice;
      notice.player_id = player.id;
      notice.stage_id = player.stage;
      Notify(*each, std::move(notice));
    }
    Leave(player);
    for (const std::string& topic : player.topics) TellTopic<TopicUnsubscribeNotificationT>(player, topic);
    for (const std::string& stage : std::exchange(player.reserved, {})) DropIfEmpty({player.app, stage});
    f_locks[player.app].Release(player.number);
    std::erase_if(f_tickets, [&](const Ticket& each) { return each.peer == peer; });
    f_players.erase(entry);
  }

  template <class Notice>
  void TellTopic(const Player& player, const std::string& topic) const {
    for (const Player* each : Subscribers(player, topic)) {
      Notice notice;
      notice.topic_id = topic;
      notice.player_id = player.id;
      Notify(*each, std::move(notice));
    }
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
  std::map<std::string, Relay::Locks> f_locks;  ///< by application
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
