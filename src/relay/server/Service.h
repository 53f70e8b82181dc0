#pragma once
#include "relay/server/Objects.h"
#include "relay/server/Packets.h"
#include "relay/server/RelayServer.h"

#include <chrono>
#include <set>

namespace Kelo::Relay {

namespace protocol = kelo::protocol;
using Clock = std::chrono::steady_clock;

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
  Metadata metadata;
  /// Where others are told when this player goes.
  uint32_t logoutArea = 0;
};

struct Room {
  protocol::StageOptionT option;
  /// Who may change them.
  std::string maker;
  uint64_t number = 0;
  int32_t createdAt = 0;
  Metadata metadata;
  Avatars avatars;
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

/// What a relay does for the games that are connected to it.
class Service {
 public:
  static constexpr size_t MOST_PLAYERS = 2000;

  explicit Service(Packets::Host host, RelayHouse house = {});

  /// Waits a moment for the next message.
  void Step();
  bool IsConnected() const { return f_host->connectedPeers > 0; }

 private:
  using StatusCode = protocol::StatusCode;
  using Result = protocol::OperationResultUnion;
  /// The application and the id of a stage.
  using RoomKey = std::pair<std::string, std::string>;

  void Handle(const ENetEvent& event);
  void Answer(ENetPeer* peer, const Native::Protocol::BridgeRequest& request);
  StatusCode Run(Player& player, const protocol::RpcRequest& request, Result& result);

  Native::Protocol::BridgeStatus Login(ENetPeer* peer, const Native::Protocol::LoginRequestT& login);
  /// Whether it proves who comes. What travelled over a network is good once: others may have read it.
  bool IsProof(const Native::Protocol::LoginRequestT& login);
  void TellHouse(RelayHouse::News news, const std::string& player, const std::string& other = {}) const {
    if (f_house.tell) f_house.tell(news, player, other);
  }
  void Forget(ENetPeer* peer);
  Player* Find(const std::string& app, const std::string& id);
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
  template <class Condition>
  StatusCode ListPlayers(const Player& player, const Condition& matches, Result& result) const;

  StatusCode RunStages(Player& player, const protocol::RpcRequest& request, Result& result);
  /// Finds the stage, or makes it. A place that is kept stays open whatever has become of the stage.
  StatusCode Admit(const Player& player, const protocol::EnterStageT& wish);
  StatusCode Enter(Player& player, const protocol::EnterStageT& wish, Result& result);
  StatusCode Reserve(Player& player, const protocol::EnterStageT& wish, Result& result);
  /// Tells those who stay. False when the player stood in no stage.
  bool Leave(Player& player);
  void DropIfEmpty(const RoomKey& key);
  StatusCode FindStages(const Player& player, const protocol::GetStagesInWorld& wish, Result& result) const;
  StatusCode ListStages(const Player& player, const protocol::GetStages& wish, Result& result) const;
  std::unique_ptr<protocol::StageT> Describe(const std::string& app, const std::string& id) const;
  uint32_t CountPlayers(const RoomKey& room, bool withReserved = false) const;
  /// All stages stand side by side: none lies above or below another.
  static bool IsIn(uint32_t area, const std::string& place, const std::string& stage) {
    using Area = protocol::StageAreaType;
    return !stage.empty() && (area & static_cast<uint32_t>(stage == place ? Area::Current : Area::Siblings)) != 0;
  }

  StatusCode RunAvatars(Player& player, const protocol::RpcRequest& request, Result& result);
  void TellOfAvatars();
  struct Object {
    Metadata* metadata = nullptr;
    /// One writes on oneself, one's avatars and the stage one stands in; and reads on all others there are.
    bool isOwn = false;
  };
  /// `matches` takes the number and the id of an object.
  template <class Matches>
  Object FindObject(const Player& player, protocol::ObjectType type, const Matches& matches);
  Object FindObject(const Player& player, protocol::ObjectType type, const std::string& id);
  template <class Wish>
  Object FindObject(const Player& player, const Wish& wish);
  StatusCode RunMetadata(const Player& player, const protocol::RpcRequest& request, Result& result);

  StatusCode Seek(const Player& player, const protocol::StartMatchmaking& wish, Result& result);
  void MakeMatches();
  /// Both read the same list: whoever waited longer stands first in it and is the host.
  void Announce(const Ticket& host, const Ticket& guest);
  void EndTickets();

  StatusCode RunTopics(Player& player, const protocol::RpcRequest& request, Result& result);
  std::vector<const Player*> Subscribers(const Player& player, const std::string& topic) const {
    return Others(player, [&](const Player& each) { return each.topics.contains(topic); });
  }
  template <class Notice>
  void TellTopic(const Player& player, const std::string& topic) const;

  static std::unique_ptr<protocol::HandleT> Name(protocol::ObjectType type, uint64_t number);
  template <class Notice>
  static void Notify(const Player& receiver, Notice notice) {
    protocol::NotificationT notification;
    notification.body.Set(std::move(notice));
    Native::Protocol::BridgeMessageT told;
    told.handle = receiver.client;
    told.messages.push_back(std::make_unique<Native::Protocol::KeloMessageT>());
    told.messages[0]->body = Packets::Pack(notification);
    Packets::Tell(receiver.peer, Packets::Pack(told));
  }

  const RelayHouse f_house;
  const uint32_t f_greeting;
  std::map<ENetPeer*, Player> f_players;
  /// Until when a login would still be good, and whose it was: "1798675200.7".
  std::set<std::string> f_usedLogins;
  /// Who has not said yet who he is, and until when he may take his time: there are only so many places.
  std::map<ENetPeer*, Clock::time_point> f_strangers;
  std::map<RoomKey, Room> f_rooms;
  std::map<std::string, Locks> f_locks;  ///< by application
  std::vector<Ticket> f_tickets;         ///< in the order of their arrival
  uint64_t f_lastNumber = 0;
  Packets::Host f_host;
};

}  // namespace Kelo::Relay
