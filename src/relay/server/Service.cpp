/*
 * Answers the requests of the connected games and passes on what they have to tell each other, all
 * on the thread that calls Step. Each step hands what has arrived to Handle and on to Answer,
 * where a login turns a stranger into a player and the calls of players go to Run; then comes the
 * work that depends on time, such as matches and tickets that run out. The tables are keyed by
 * ENet peer or by application, and Forget takes a player out of them again. Answers go through
 * Packets::Send, news for others through Packets::Tell, which may drop them.
 */
#include "relay/server/Service.h"

#include "relay/LoginToken.h"

namespace Kelo::Relay {

using namespace kelo::protocol;

namespace Bridge = Native::Protocol;

constexpr uint32_t PLAYERS_OF_A_MATCH = 2;
constexpr size_t MOST_TOPICS = 16;
constexpr std::chrono::seconds LONGEST_GREETING{10};

namespace {

// Wraps a message for one receiver, marked with his game's own number for the connection. Nothing
// comes back: Packets::Tell leaves the event out when too much already waits for him, and callers
// count it as told.
template <class Message>
void Tell(const Player& receiver, const Player& sender, EventChannelType channel, const std::string& channelId, uint32_t area,
          const Message& message) {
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
  Packets::Tell(receiver.peer, Packets::Pack(told));
}

/// Of the relay at work on this thread: ENet does not tell for whom it asks.
thread_local uint32_t g_greeting = 0;

/// Before anything is made of a packet.
int ENET_CALLBACK IsRefused(ENetHost* host, ENetEvent*) { return Packets::IsBearable(*host, g_greeting) ? 0 : 1; }

}  // namespace

// The greeting is made from f_house, as `house` has been moved from by then. That holds only while
// f_house is declared before f_greeting.
Service::Service(Packets::Host host, RelayHouse house)
    : f_house(std::move(house)), f_greeting(LoginToken::ToGreeting(f_house.gameKey)), f_host(std::move(host)) {
  f_host->intercept = IsRefused;
}

void Service::Step() {
  // Set here and not in the constructor: RelayServer::Open builds the service on one thread and
  // steps it on another, which has a g_greeting of its own.
  g_greeting = f_greeting;
  ENetEvent event;
  // All that has come at once goes on at once.
  for (int32_t got = Packets::Serve(*f_host, event, 10); got > 0; got = enet_host_check_events(f_host.get(), &event)) Handle(event);
  // Whoever has not logged in within 10 seconds goes, even if he has sent other valid requests
  // meanwhile. enet_peer_disconnect_now brings no disconnect event, so the entry has to be erased
  // here.
  std::erase_if(f_strangers, [now = Clock::now()](const auto& stranger) {
    if (now < stranger.second) return false;
    enet_peer_disconnect_now(stranger.first, 0);
    return true;
  });
  // Matches come before the end of tickets: one whose time is just up can still find its opponent
  // in this step.
  MakeMatches();
  EndTickets();
  TellOfAvatars();
}

void Service::Handle(const ENetEvent& event) {
  if (event.type == ENET_EVENT_TYPE_CONNECT) {
    f_strangers[event.peer] = Clock::now() + LONGEST_GREETING;
    // Both bounds are the same, so a peer that leaves reliable packets unanswered is given up
    // after 30 seconds, however short its round trips are. The 0 keeps ENet's default for the
    // limit.
    enet_peer_timeout(event.peer, 0, Packets::SILENCE_MS, Packets::SILENCE_MS);
  } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
    f_strangers.erase(event.peer);
    Forget(event.peer);
  } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
    // The bytes are a copy, and `message` points into it. The packet can therefore be freed at
    // once, before any of the ways out below.
    const engine::Bytes bytes = Packets::Read(*event.packet);
    enet_packet_destroy(event.packet);
    const auto* message = CheckedMessage<Bridge::PluginBundlerMessage>(bytes);
    const auto* request = message ? message->body_as_BridgeRequest() : nullptr;
    // Who talks nonsense is no game of ours.
    if (request) return Answer(event.peer, *request);
    // No disconnect event follows here either, so this does by hand what the branch for
    // disconnects does.
    f_strangers.erase(event.peer);
    Forget(event.peer);
    enet_peer_disconnect_now(event.peer, 0);
  }
}

// Sends one answer for each request, under the call id of the question. A login or a server list
// is answered at the bridge level; a call of a player has its own result packed inside the bridge
// response, and its status is given in both. The server list needs no login.
void Service::Answer(ENetPeer* peer, const Bridge::BridgeRequest& request) {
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
  // The call id is still set, so the game can tell which of its questions has failed.
  answer.status = Bridge::BridgeStatus::UnknownError;
  Packets::Send(peer, Packets::Pack(answer));
}

StatusCode Service::Run(Player& player, const RpcRequest& request, Result& result) {
  switch (request.op_type()) {
    case Operation::Ping: return StatusCode::Success;
    // This erases the entry that `player` refers to, so nothing may use it afterwards. The
    // connection stays, and Answer still replies through the peer.
    case Operation::Logout: Forget(player.peer); return StatusCode::Success;
    case Operation::EnterStage:
    case Operation::EnterUniqueStage:
    case Operation::ReserveStage:
    case Operation::NewStage:
    case Operation::MoveStage:
    case Operation::LeaveStage:
    case Operation::GetStageOption:
    case Operation::SetStageOption:
    case Operation::GetStages:
    case Operation::GetStagesInWorld: return RunStages(player, request, result);
    case Operation::GetPlayers: {
      const uint32_t area = request.op_as_GetPlayers()->area_type();
      // Someone in stage "a" finds a player in "b" only with the bit for siblings, and one in "a"
      // only with the bit for the current stage. Players who stand in no stage are never found.
      return ListPlayers(
          player, [&](const Player& each) { return IsIn(area, player.stage, each.stage); }, result);
    }
    case Operation::SetPlayerOption: {
      const auto wish = Copy(request.op_as_SetPlayerOption()).player_option;
      // A request without this option leaves the area as it was. The value 0 turns the notices
      // off, because IsIn then finds no bit set.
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
      // Other bits may be set as well, but they widen nothing: the message goes only to the others
      // in the sender's own stage, who are given the area as it was sent.
      if (!(message.area_type & static_cast<uint32_t>(BroadcastAreaType::StageCurrent))) return StatusCode::NotAllowed;
      for (const Player* each : Others(player)) {
        Tell(*each, player, EventChannelType::Stage, player.stage, message.area_type, message);
      }
      return StatusCode::Success;
    }
    case Operation::Unicast: {
      const auto message = Copy(request.op_as_Unicast());
      // The receiver may stand in any stage or in none, and may be the sender himself. He only has
      // to be logged in under the same application.
      const Player* receiver = Find(player.app, message.player_id);
      if (!receiver) return StatusCode::NotFound;
      Tell(*receiver, player, EventChannelType::Player, receiver->id, 0, message);
      return StatusCode::Success;
    }
    case Operation::StartMatchmaking: return Seek(player, *request.op_as_StartMatchmaking(), result);
    case Operation::CancelMatchmaking: {
      const auto id = ToText(request.op_as_CancelMatchmaking()->match_request_id());
      const auto same = [&](const Ticket& each) { return each.peer == player.peer && each.id == id; };
      // NotFound also means that the ticket has already been matched or has run out. Nobody can
      // cancel another player's ticket, since the peer is compared too.
      return std::erase_if(f_tickets, same) ? StatusCode::Success : StatusCode::NotFound;
    }
    case Operation::Subscribe:
    case Operation::Unsubscribe:
    case Operation::Publish:
    case Operation::GetPlayersInTopic: return RunTopics(player, request, result);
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
    // Locks are held under the number of the login, not under the player's id. Whoever logs in
    // again gets a new number and does not inherit them; Forget releases the old ones.
    case Operation::MutexDestroy: return f_locks[player.app].Run(player.number, request);
    default: return StatusCode::NotAllowed;
  }
}

// Players

template <class Notice>
void Service::TellTopic(const Player& player, const std::string& topic) const {
  // The player himself is never among the receivers, so it makes no difference whether his own set
  // has changed before the call or not.
  for (const Player* each : Subscribers(player, topic)) {
    Notice notice;
    notice.topic_id = topic;
    notice.player_id = player.id;
    Notify(*each, std::move(notice));
  }
}

bool Service::IsProof(const Bridge::LoginRequestT& login) {
  const int64_t now = std::time(nullptr);
  if (!login.app_id.ends_with(f_house.gameKey) || !LoginToken::IsValid(login.auth_token, login.app_id, login.player_id, now)) return false;
  if (f_house.gameKey.empty()) return true;
  std::erase_if(f_usedLogins, [now](const std::string& used) { return LoginToken::HasEnded(used, now); });
  // Keeps the token up to its first dot, followed by the player: one that begins with "1000." is
  // stored for player "7" as "1000.7". A second insert of the same text fails, and with it the
  // login. Two tokens of one player that share this beginning therefore count as one.
  return f_usedLogins.insert(login.auth_token.substr(0, login.auth_token.find('.') + 1) + login.player_id).second;
}

// Lets a connection in as a player and keeps each id unique within its application. With signed
// tokens a newcomer who proves himself replaces the earlier connection; without them he needs the
// very token that the first one gave. All refusals come before anything is changed for the old
// player.
Bridge::BridgeStatus Service::Login(ENetPeer* peer, const Bridge::LoginRequestT& login) {
  if (login.player_id.empty() || login.app_id.empty()) return Bridge::BridgeStatus::InvalidMessage;
  const bool signs = !f_house.gameKey.empty() || LoginToken::IsNeeded(login.app_id);
  if (signs && !IsProof(login)) return Bridge::BridgeStatus::Unauthorized;
  if (Player* same = Find(login.app_id, login.player_id)) {
    if (!signs && same->token != login.auth_token) return Bridge::BridgeStatus::Unauthorized;
    // Copied first, because Forget erases the entry that `same` points to.
    ENetPeer* old = same->peer;
    Forget(old);
    if (old != peer) enet_peer_disconnect(old, 0);
  }
  // This connection may have been a different player until now. Otherwise his stage, topics and
  // metadata would stay on the entry that f_players[peer] gives back.
  Forget(peer);
  f_strangers.erase(peer);
  Player& player = f_players[peer];
  player.peer = peer;
  player.client = login.handle;
  player.app = login.app_id;
  player.id = login.player_id;
  player.token = login.auth_token;
  player.address = login.address + ":" + std::to_string(login.port);
  player.number = ++f_lastNumber;
  TellHouse(RelayHouse::News::Came, player.id);
  return Bridge::BridgeStatus::Success;
}

Player* Service::Find(const std::string& app, const std::string& id) {
  for (auto& [peer, each] : f_players) {
    if (each.app == app && each.id == id) return &each;
  }
  return nullptr;
}

// Undoes all that a login has built up, and does nothing for a peer that is no player. The entry
// itself goes last, since `player` refers to it until then. ENet uses its peers again, so an entry
// left behind would pass to the next caller.
void Service::Forget(ENetPeer* peer) {
  const auto entry = f_players.find(peer);
  if (entry == f_players.end()) return;
  Player& player = entry->second;
  TellHouse(RelayHouse::News::Went, player.id);
  // The area is that of the one who goes, not of those who hear it. The notice names his stage, so
  // it must be sent before Leave.
  for (const Player* each :
       Others(player, [&](const Player& other) { return IsIn(player.logoutArea, player.stage, other.stage); })) {
    PlayerLogoutT notice;
    notice.player_id = player.id;
    notice.stage_id = player.stage;
    Notify(*each, std::move(notice));
  }
  Leave(player);
  for (const std::string& topic : player.topics) TellTopic<TopicUnsubscribeNotificationT>(player, topic);
  // The set is emptied before the first stage is looked at, so DropIfEmpty no longer finds a place
  // kept for him.
  for (const std::string& stage : std::exchange(player.reserved, {})) DropIfEmpty({player.app, stage});
  // No ticket may outlive its player: matching and running out look him up with f_players.at,
  // which throws when he is missing.
  std::erase_if(f_tickets, [&](const Ticket& each) { return each.peer == peer; });
  // The last player of an application takes all its locks along; otherwise only his own are
  // released.
  if (Others(player, [](const Player&) { return true; }).empty()) f_locks.erase(player.app);
  else f_locks[player.app].Release(player.number);
  f_players.erase(entry);
}

template <class Condition>
StatusCode Service::ListPlayers(const Player& player, const Condition& matches, Result& result) const {
  PlayerArrayT players;
  for (const Player* each : Others(player, matches)) players.array.push_back(each->id);
  if (matches(player)) players.array.push_back(player.id);
  result.Set(std::move(players));
  return StatusCode::Success;
}

std::unique_ptr<HandleT> Service::Name(ObjectType type, uint64_t number) {
  auto handle = std::make_unique<HandleT>();
  handle->type = type;
  handle->uuid1 = number;
  return handle;
}

// Topics

StatusCode Service::RunTopics(Player& player, const RpcRequest& request, Result& result) {
  switch (request.op_type()) {
    case Operation::Subscribe: {
      const std::string topic = ToText(request.op_as_Subscribe()->topic_id());
      if (topic.empty() || topic.size() > LONGEST_NAME) return StatusCode::InvalidMessage;
      // Tested before duplicates: with 16 topics, even a topic he already has gives NotAllowed and
      // not AlreadyExists.
      if (player.topics.size() >= MOST_TOPICS) return StatusCode::NotAllowed;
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
      // One may publish without subscribing as long as somebody else reads. The only subscriber of
      // a topic gets Success, though nobody receives the message.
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
    default: return StatusCode::NotAllowed;
  }
}

// Opponents

namespace {

// Only the view of `one`, with both bounds included. If he has affinity 10 and takes 5 to 15, he
// accepts a 12; but if that one takes 11 to 20, the 10 is refused. Hence MakeMatches asks both
// ways.
bool Accepts(const Ticket& one, const Ticket& other) {
  return one.version == other.version && one.matchType == other.matchType && one.group == other.group &&
         one.minAffinity <= other.affinity && other.affinity <= one.maxAffinity;
}

}  // namespace

StatusCode Service::Seek(const Player& player, const StartMatchmaking& wish, Result& result) {
  if (!wish.match_request()) return StatusCode::InvalidMessage;
  const auto& request = *wish.match_request();
  // The range has to include two: 1 to 4 passes, while 3 to 4 and 1 to 1 do not.
  if (request.match_min_players() > PLAYERS_OF_A_MATCH || request.match_max_players() < PLAYERS_OF_A_MATCH) {
    return StatusCode::NotAllowed;
  }
  // A new search replaces the old one. With one ticket at most for each player, nobody can be
  // matched with himself.
  std::erase_if(f_tickets, [&](const Ticket& each) { return each.peer == player.peer; });
  MatchRequestResultT answer;
  answer.match_request_id = std::to_string(++f_lastNumber);
  f_tickets.push_back({answer.match_request_id, player.peer, request.version(), request.match_type(), request.player_group(),
                       request.player_affinity(), request.match_min_player_affinity(), request.match_max_player_affinity(),
                       wish.timeout_sec(), Clock::now() + std::chrono::seconds(wish.timeout_sec())});
  result.Set(std::move(answer));
  return StatusCode::Success;
}

// Takes the earliest ticket that has a fitting partner, and the earliest such partner. If A suits
// only C while B suits C too, A gets him. After each pair it starts over, because the positions
// have changed.
void Service::MakeMatches() {
  for (size_t first = 0; first < f_tickets.size(); first++) {
    for (size_t second = first + 1; second < f_tickets.size(); second++) {
      // Copies, as Announce needs both after they have left the list.
      const Ticket one = f_tickets[first], other = f_tickets[second];
      if (f_players.at(one.peer).app != f_players.at(other.peer).app) continue;
      if (!Accepts(one, other) || !Accepts(other, one)) continue;
      // The later one goes first, or erasing the other would move it down by one.
      f_tickets.erase(f_tickets.begin() + second);
      f_tickets.erase(f_tickets.begin() + first);
      Announce(one, other);
      return MakeMatches();
    }
  }
}

void Service::Announce(const Ticket& host, const Ticket& guest) {
  MatchT match;
  match.match_id = std::to_string(++f_lastNumber);
  match.version = host.version;
  match.match_type = host.matchType;
  match.player_group = host.group;
  match.player_ids = {f_players.at(host.peer).id, f_players.at(guest.peer).id};
  // Both get the same match with the host's id in front. Only the request id and the address
  // differ, which is the one that each gave at his own login.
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

void Service::EndTickets() {
  // The notice is sent while the list is being rewritten, so Notify must not touch f_tickets.
  std::erase_if(f_tickets, [&, now = Clock::now()](const Ticket& each) {
    if (now < each.end) return false;
    MatchmakingNotificationT notice;
    notice.match_request_id = each.id;
    // At least 1, even for a search of 0 seconds, which has had one round of matching by now: 0
    // becomes 1, and 30 stays 30.
    notice.timeout_sec = std::max(each.seconds, 1u);
    Notify(f_players.at(each.peer), std::move(notice));
    return true;
  });
}

}  // namespace Kelo::Relay
