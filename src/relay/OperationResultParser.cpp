/*
 * Copies what a relay server answers or reports out of FlatBuffers into plain records that no
 * longer depend on the message's bytes. Each public method asks for one type of result or body;
 * Found hands a match to the Read for that table and gives nothing for another type. Read works
 * its way down through List and Optional, where a missing list becomes an empty one and a missing
 * wrapper an unset value. Messages have to be verified before they come here, since their offsets
 * are followed unchecked.
 */
#include "relay/OperationResultParser.h"

#include "relay/Messages.h"

namespace Kelo::Parser {
namespace {

namespace protocol = kelo::protocol;

template <class Element, class Read>
auto List(const flatbuffers::Vector<Element>* elements, Read read) {
  // Get(0) is only looked at for its type and never runs, so a null list does no harm here.
  std::vector<decltype(read(*elements->Get(0)))> result;
  if (elements)
    for (const auto* element : *elements) result.push_back(read(*element));
  return result;
}
Texts List(const flatbuffers::Vector<flatbuffers::Offset<flatbuffers::String>>* texts) {
  return List(texts, [](const flatbuffers::String& text) { return text.str(); });
}

template <class Value, class Wrapper>
std::optional<Value> Optional(const Wrapper* wrapper) {
  // A wrapper holding false gives a set false, which is not the same as unset. The conversion to
  // Value is unchecked: a number without a name in an enum is kept.
  return wrapper ? std::optional(Value(wrapper->value())) : std::nullopt;
}

std::optional<Handle> Read(const protocol::Handle* handle) {
  return handle ? std::optional(Handle{handle->uuid1(), handle->uuid2(), handle->type()}) : std::nullopt;
}

StageOption Read(const protocol::StageOption& option) {
  return {.Locked = Optional<bool>(option.locked()),
          .Capacity = Optional<uint32_t>(option.capacity()),
          .NotifyPlayerLeave = Optional<bool>(option.notify_player_leave()),
          .Passphrase = option.passphrase() ? std::optional(option.passphrase()->str()) : std::nullopt,
          .AvatarEventPublishCycle = Optional<uint32_t>(option.avatar_event_publish_cycle()),
          .FindableInWorld = Optional<bool>(option.findable_in_world())};
}

Stage Read(const protocol::Stage& stage) {
  Stage result{.Id = ToText(stage.stage_id()),
               .Handle = Read(stage.handle()),
               .StagePath = {},
               .NumPlayers = stage.num_players(),
               .NumPlayersInTree = stage.num_players_in_tree(),
               .CreatedAt = stage.created_at(),
               .Option = StageOption()};
  // A path that is missing or empty leaves StagePath unset, so the two cannot be told apart later.
  if (Texts path = List(stage.stage_path()); !path.empty()) result.StagePath = std::move(path);
  if (stage.stage_option()) result.Option = Read(*stage.stage_option());
  return result;
}

StageSet Read(const protocol::StageSet& set) {
  // The total is the server's own number, not the length of this list.
  return {List(set.stages(), [](const protocol::Stage& stage) { return Read(stage); }), set.num_total_stages()};
}

StageWithServerSet Read(const protocol::StageWithServerArray& array) {
  return {List(array.array(), [](const protocol::StageWithServer& each) {
    StageWithServer result;
    // Server or stage may be missing; the record then keeps its default for that part, and the
    // entry still counts.
    if (const auto* server = each.server())
      result.Server = {ToText(server->host()), server->port(), server->max_connections(), server->num_connections()};
    if (each.stage()) result.Stage = Read(*each.stage());
    return result;
  })};
}

MatchRequestResult Read(const protocol::MatchRequestResult& result) { return {ToText(result.match_request_id())}; }

PlayerSet Read(const protocol::PlayerArray& players) { return {List(players.array())}; }

PlayerOption Read(const protocol::PlayerOption& option) { return {Optional<protocol::StageAreaType>(option.notify_logout())}; }

Avatar Read(const protocol::Avatar& avatar) {
  return {ObjectId::Avatar(ToText(avatar.id())), Read(avatar.handle()), avatar.x(), avatar.y()};
}

AvatarSet Read(const protocol::AvatarArray& avatars) {
  return {List(avatars.array(), [](const protocol::Avatar& avatar) {
    Avatar result = Read(avatar);
    result.Handle.reset();  // a list only tells where they are
    return result;
  })};
}

/// Of two entries with one key the first stays.
MetadataMap Read(const flatbuffers::Vector<flatbuffers::Offset<protocol::MetadataPair>>* pairs) {
  MetadataMap map;
  if (pairs)
    for (const auto* pair : *pairs) map.Add(ToText(pair->key()), ToBytes(pair->data()));
  return map;
}
MetadataMap Read(const protocol::MetadataPairArray& pairs) { return Read(pairs.array()); }

ObjectMetadataMap Read(const protocol::ObjectMetadataArray& objects) {
  ObjectMetadataMap map;
  // An object without an ID goes under the empty name, and one without metadata gets an empty map.
  if (objects.array())
    for (const auto* object : *objects.array())
      map.Add(object->id() ? ToText(object->id()->id()) : std::string(), Read(object->metadata()));
  return map;
}

// Both kinds of leaving give the same record, so only the method that was asked tells them apart.
StagePlayer Read(const protocol::PlayerLeftStage& player) { return {ToText(player.stage_id()), ToText(player.player_id())}; }
StagePlayer Read(const protocol::PlayerLogout& player) { return {ToText(player.stage_id()), ToText(player.player_id())}; }
TopicPlayer Read(const protocol::TopicSubscribeNotification& player) {
  return {ToText(player.topic_id()), ToText(player.player_id())};
}
TopicPlayer Read(const protocol::TopicUnsubscribeNotification& player) {
  return {ToText(player.topic_id()), ToText(player.player_id())};
}

MatchingNotification Read(const protocol::MatchmakingNotification& notification) {
  MatchingNotification result{.MatchRequestId = ToText(notification.match_request_id()),
                              .TimeoutSec = notification.timeout_sec(),
                              .MatchId = ToText(notification.match_id()),
                              .Match = {},
                              .MatchServerHostport = ToText(notification.match_server_hostport())};
  if (const auto* match = notification.match()) {
    result.Match = Match{ToText(match->match_id()), match->version(),          match->match_type(),
                         match->player_group(),     List(match->player_ids()), {}};
    // Missing extras stay unset, while extras of no bytes are set and empty.
    if (match->extras()) result.Match->Extras = ToBytes(match->extras());
  }
  return result;
}

/// A short move takes fewer bytes.
bool ReadMove(const Bytes& bytes, AvatarEvents::ChangeSet& change) {
  engine::ByteReader reader(bytes);
  const auto read = [&]<class T>(T) {
    change.X = reader.Read<T>();
    change.Y = reader.Read<T>();
    return true;
  };
  switch (bytes.size()) {
    // No bytes is no move: X and Y keep the 0 that the caller set.
    case 0: return true;
    case 2: return read(int8_t());
    case 4: return read(int16_t());
    case 8: return read(int32_t());
    // Another size has no meaning, and the change is left as it was.
    default: return false;
  }
}

/// Null is a member of another type than was asked for.
template <class Table>
auto Found(const Table* table) {
  // Read is looked up where this template stands, so a new Read for a table has to be put above
  // it.
  return table ? std::optional(Read(*table)) : std::nullopt;
}

}  // namespace

std::optional<StageSet> OperationResultParser::GetStageSet(const Response& response) {
  return Found(response.result_as_StageSet());
}
std::optional<StageOption> OperationResultParser::GetStageOption(const Response& response) {
  return Found(response.result_as_StageOption());
}
std::optional<Stage> OperationResultParser::GetStage(const Response& response) { return Found(response.result_as_Stage()); }
std::optional<StageWithServerSet> OperationResultParser::GetStageWithServerSet(const Response& response) {
  return Found(response.result_as_StageWithServerArray());
}
std::optional<MatchRequestResult> OperationResultParser::GetMatchRequestResult(const Response& response) {
  return Found(response.result_as_MatchRequestResult());
}
std::optional<PlayerSet> OperationResultParser::GetPlayers(const Response& response) {
  return Found(response.result_as_PlayerArray());
}
std::optional<PlayerOption> OperationResultParser::GetPlayerOption(const Response& response) {
  return Found(response.result_as_PlayerOption());
}
std::optional<Avatar> OperationResultParser::GetAvatar(const Response& response) { return Found(response.result_as_Avatar()); }
std::optional<AvatarSet> OperationResultParser::GetAvatars(const Response& response) {
  return Found(response.result_as_AvatarArray());
}
std::optional<MetadataMap> OperationResultParser::GetMetadata(const Response& response) {
  return Found(response.result_as_MetadataPairArray());
}
std::optional<ObjectMetadataMap> OperationResultParser::GetObjectMetadatas(const Response& response) {
  return Found(response.result_as_ObjectMetadataArray());
}
std::optional<LoginResult> OperationResultParser::GetLoginResult(const Response& response) {
  // The answer counts as found even if it brings no handle, which is then unset.
  const auto* result = response.result_as_LoginResult();
  return result ? std::optional(LoginResult{Read(result->player_handle())}) : std::nullopt;
}
// The library's own login answer carries the same kind of handle table, so the same Read serves
// both. Its type is settled before the call, hence no optional.
LoginResult OperationResultParser::GetLoginResult(const Native::Protocol::LoginResponse& response) {
  return {Read(response.player_handle())};
}

// For a notification of another kind the result is empty, so a caller can try one method after the
// other.
std::optional<StagePlayer> OperationResultParser::GetPlayerLeftStageNotification(const Notification& notification) {
  return Found(notification.body_as_PlayerLeftStage());
}
std::optional<StagePlayer> OperationResultParser::GetPlayerLogoutNotification(const Notification& notification) {
  return Found(notification.body_as_PlayerLogout());
}
std::optional<TopicPlayer> OperationResultParser::GetTopicSubscribeNotification(const Notification& notification) {
  return Found(notification.body_as_TopicSubscribeNotification());
}
std::optional<TopicPlayer> OperationResultParser::GetTopicUnsubscribeNotification(const Notification& notification) {
  return Found(notification.body_as_TopicUnsubscribeNotification());
}
std::optional<MatchingNotification> OperationResultParser::GetMatchmakingNotification(const Notification& notification) {
  return Found(notification.body_as_MatchmakingNotification());
}
std::optional<AvatarSet> OperationResultParser::GetAvatars(const Notification& notification) {
  return Found(notification.body_as_AvatarArray());
}

// X and Y in the result are still moves; AvatarEventConverter::OnChanged adds them up.
std::optional<RawAvatarEvents> OperationResultParser::GetAvatarEventsNotification(const Notification& notification) {
  const auto* events = notification.body_as_AvatarEvents();
  if (!events) return std::nullopt;
  RawAvatarEvents result;
  bool sound = true;
  // The lambda cannot stop List, so a bad move is noted in sound and judged after the last set.
  result.ChangeSets = List(events->avatars(), [&sound](const protocol::AvatarChangeSet& set) {
    AvatarEvents::ChangeSet change{.AvatarId = ToText(set.avatar_id()),
                                   .X = 0,
                                   .Y = 0,
                                   .Created = (+set.status() & +protocol::AvatarStatus::Created) != 0,
                                   .Deleted = (+set.status() & +protocol::AvatarStatus::Deleted) != 0,
                                   .UpdatedMetadataKeys = List(set.updated_metadata_keys()),
                                   .DeletedMetadataKeys = List(set.deleted_metadata_keys())};
    sound = ReadMove(ToBytes(set.position_difference()), change) && sound;
    return change;
  });
  // One unreadable move refuses them all: positions are sums of moves, so leaving one out would
  // shift the avatar from then on. With moves of 2, 3 and 4 and the 3 lost, it would stand at 6
  // instead of 9.
  return sound ? std::optional(std::move(result)) : std::nullopt;
}

}  // namespace Kelo::Parser
