#pragma once

#include "engine/Bytes.h"
#include "engine/DateTime.h"
#include "engine/Enum.h"
#include "engine/OrderedMap.h"

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace kelo::protocol {
enum class ObjectType : uint8_t;
enum class StageAreaType : uint32_t;
}  // namespace kelo::protocol

/// The relay carries messages between phones. Players log in to one of its servers and meet there in stages.
namespace Kelo {

using ::operator+;
using engine::Bytes;
using Texts = std::vector<std::string>;

/// How a request ended. Those above `ClientFlag` never reached a server.
enum class Status : uint32_t {
  Success, UnknownError, InvalidMessage, Abort, Again, NotFound, AlreadyExists, NotAllowed, Unauthorized,
  ClientFlag = 0x800000, Waiting, Timeout, RejectedByClient, CanceledByClient, ConnectionRefused
};
/// How a question to the directory of servers ended.
enum class ServerDirectoryError : int32_t {
  Success = 200, Waiting = -1, MaxError = -1, Unknown = -2, Timeout = -3, ServerNotFound = -4, BrokenResponse = -5,
  CanceledByClient = -6, CannotConnect = -7
};
enum class AuthProvider : uint32_t { None, Tallisk };
/// Whom a message reaches, as bits.
enum class BroadcastAreaType : uint32_t { Unicast, StageCurrent, StageParent, StageChildren = 4 };
enum class EventChannelType : uint8_t { Unknown, Player, Stage, Topic };
enum class ObjectType : int32_t { Avatar = 2, Stage = 3, Player = 6 };

struct Constants {
  static constexpr const char* Version = "1.2.0";
  static constexpr bool CompressEnabled = true;
};
struct ClientDefaults {
  static constexpr uint32_t GetStagesDefaultLimit = 100;
};

struct ClientConfig {
  engine::TimeSpan HeartbeatInterval = engine::TimeSpan::FromSeconds(5);
  /// Also ends each request that is not answered.
  engine::TimeSpan ConnectionTimeout = engine::TimeSpan::FromSeconds(5);
};
struct ConnectionConfig {
  std::string PlayerId, AppId;
};
struct ServerConfig {
  std::string Address;
  int32_t Port = 0;
  bool operator==(const ServerConfig&) const = default;
  int32_t GetHashCode() const;
};
struct ServerDirectoryConfig {
  std::string BaseUrl, AppId;
  uint64_t RequestTimeout = 0;
};

/// A server's own name for a player, a stage or an avatar.
struct Handle {
  uint64_t Uuid1 = 0, Uuid2 = 0;
  kelo::protocol::ObjectType ObjectType{};
  bool operator==(const Handle&) const = default;
  std::string ToString() const;
};
struct ObjectId {
  Kelo::ObjectType Type{};
  std::string Value;
  static ObjectId Avatar(std::string value) { return {Kelo::ObjectType::Avatar, std::move(value)}; }
  static ObjectId Player(std::string value) { return {Kelo::ObjectType::Player, std::move(value)}; }
  static ObjectId Stage(std::string value) { return {Kelo::ObjectType::Stage, std::move(value)}; }
  static ObjectId CurrentStage() { return Stage({}); }
  std::string ToString() const;
};
/// Objects are addressed by either.
using HandleOrId = std::variant<Handle, ObjectId>;

/// Only what is set travels to the server.
struct StageOption {
  std::optional<bool> Locked;
  std::optional<uint32_t> Capacity;
  std::optional<bool> NotifyPlayerLeave;
  std::optional<std::string> Passphrase;
  std::optional<uint32_t> AvatarEventPublishCycle;
  std::optional<bool> FindableInWorld;
  std::string ToString() const;  ///< keeps the passphrase to itself
};
struct Stage {
  std::string Id;
  std::optional<Kelo::Handle> Handle;
  std::optional<Texts> StagePath;
  std::optional<uint32_t> NumPlayers, NumPlayersInTree;
  std::optional<int32_t> CreatedAt;
  std::optional<StageOption> Option;
  /// Tells whether it is the same stage, whatever has changed in it.
  bool operator==(const Stage& other) const { return Id == other.Id; }
  /// Without its path.
  Stage Clone() const;
  std::string ToString() const;
};
struct StageSet {
  std::vector<Stage> Stages;
  /// How many stages match; the list may be shorter.
  uint32_t Count = 0;
};
struct Server {
  std::string Host;
  uint32_t Port = 0, MaxConnections = 0, NumConnections = 0;
};
struct StageWithServer {
  Kelo::Server Server;
  Kelo::Stage Stage;
};
struct StageWithServerSet {
  std::vector<StageWithServer> StageWithServers;
};
/// A server in the directory.
struct StageServer {
  std::string Host;
  uint32_t Port = 0, UsersCount = 0, MaxConnection = 0;
};
struct ChildStageFilter {
  Kelo::StageOption StageOption;
  std::string StagePattern;
};
/// Who left which stage.
struct StagePlayer {
  std::string StageId, PlayerId;
};

struct PlayerSet {
  Texts Players;
};
struct PlayerOption {
  /// Who is told when this player logs out.
  std::optional<kelo::protocol::StageAreaType> NotifyPlayerLogout;
};
struct TopicPlayer {
  std::string TopicId, PlayerId;
};
struct LoginResult {
  std::optional<Kelo::Handle> Handle;
};

struct Avatar {
  ObjectId Id;
  std::optional<Kelo::Handle> Handle;
  int32_t X = 0, Y = 0;
  std::string ToString() const;
};
struct AvatarSet {
  std::vector<Avatar> Avatars;
};
struct AvatarIdSet {
  Texts AvatarIds;
};
struct AvatarEvents {
  struct ChangeSet {
    std::string AvatarId;
    int32_t X = 0, Y = 0;
    bool Created = false, Deleted = false;
    Texts UpdatedMetadataKeys, DeletedMetadataKeys;
  };
  std::vector<ChangeSet> ChangeSets;
};
/// X and Y tell how far an avatar has moved, not where it is.
struct RawAvatarEvents : AvatarEvents {};

using MetadataMap = engine::OrderedMap<std::string, Bytes>;
/// Metadata by the id of its object.
using ObjectMetadataMap = engine::OrderedMap<std::string, MetadataMap>;

struct MatchRequest {
  static constexpr uint32_t DefaultMatchMaxPlayerAffinity = std::numeric_limits<uint32_t>::max();

  uint32_t Version = 0, MatchType = 0;
  uint16_t MatchMinPlayers = 0, MatchMaxPlayers = 0;
  uint32_t PlayerGroup = 0, PlayerAttrs = 0;
  /// Players meet when the affinity of each lies between the bounds of the other.
  uint32_t PlayerAffinity = 0, MatchMinPlayerAffinity = 0, MatchMaxPlayerAffinity = DefaultMatchMaxPlayerAffinity;
  std::optional<Texts> PartyPlayerIds;
  std::optional<Bytes> Extras;
};
struct MatchRequestResult {
  std::string MatchRequestId;
};
struct Match {
  std::string MatchId;
  uint32_t Version = 0, MatchType = 0, PlayerGroup = 0;
  Texts PlayerIds;
  std::optional<Bytes> Extras;
};
struct MatchingNotification {
  std::string MatchRequestId;
  uint32_t TimeoutSec = 0;
  std::string MatchId;
  /// Missing when nobody was found in time.
  std::optional<Kelo::Match> Match;
  std::string MatchServerHostport;
};

/// What another player has sent.
struct Event {
  Bytes Body;
  std::string SenderId;
  BroadcastAreaType AreaType{};
  std::string ChannelId;
  EventChannelType ChannelType{};
  int32_t EventType = 0;
};

/// The answer of a request that has nothing to tell but its status.
struct EmptyResponse {};

namespace Internal {

/// Each byte from its place.
template <class Indexer>
Bytes& FillBy(Bytes& dest, Indexer indexer) {
  for (size_t i = 0; i < dest.size(); ++i) dest[i] = indexer(static_cast<int32_t>(i));
  return dest;
}

}  // namespace Internal

}  // namespace Kelo
