/*
 * Writes relay calls as FlatBuffers tables into a builder shared with the caller. A table cannot
 * be begun while another is open, so texts, lists and inner tables are written first, then the
 * table of the call, then the request around it with f_xid. An offset of 0 stands for a field left
 * out, which is how an unset optional travels. The request goes to CreateRpcMessage, which
 * finishes the buffer, so a builder serves one message until it is cleared.
 */
#include "relay/OperationBuilder.h"

#include "relay/Messages.h"

namespace Kelo::Parser {
namespace {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;
namespace protocol = kelo::protocol;

// Null makes the generated Direct functions leave the field out. The pointer leads into the
// optional, which has to live until the text is written.
const char* Text(const std::optional<std::string>& text) { return text ? text->c_str() : nullptr; }

// An empty span is written as a list of length 0, not left out.
auto WriteBytes(FlatBufferBuilder& builder, std::span<const uint8_t> bytes) {
  return builder.CreateVector(bytes.data(), bytes.size());
}

/// An empty list is not the same as none.
Offset<flatbuffers::Vector<Offset<flatbuffers::String>>> WriteTexts(FlatBufferBuilder& builder,
                                                                    const std::optional<Texts>& texts) {
  return texts ? builder.CreateVectorOfStrings(*texts) : 0;
}
auto WriteKeys(FlatBufferBuilder& builder, const std::optional<Texts>& keys) {
  return WriteTexts(builder, keys && !keys->empty() ? keys : std::nullopt);
}

// A table around a single value keeps three cases apart: no table for unset, and a table holding
// false or true. A bare field would make unset and false look the same.
Offset<protocol::OptionalBool> Write(FlatBufferBuilder& builder, std::optional<bool> value) {
  return value ? protocol::CreateOptionalBool(builder, *value) : 0;
}
Offset<protocol::OptionalUint> Write(FlatBufferBuilder& builder, std::optional<uint32_t> value) {
  return value ? protocol::CreateOptionalUint(builder, *value) : 0;
}
Offset<protocol::StageOption> Write(FlatBufferBuilder& builder, const std::optional<StageOption>& option) {
  if (!option) return 0;
  const auto notify = Write(builder, option->NotifyPlayerLeave), locked = Write(builder, option->Locked);
  const auto capacity = Write(builder, option->Capacity), cycle = Write(builder, option->AvatarEventPublishCycle);
  const auto findable = Write(builder, option->FindableInWorld);
  return protocol::CreateStageOptionDirect(builder, notify, locked, capacity, Text(option->Passphrase), cycle, findable);
}
Offset<protocol::Handle> Write(FlatBufferBuilder& builder, const Handle& handle) {
  return protocol::CreateHandle(builder, handle.ObjectType, handle.Uuid1, handle.Uuid2);
}
Offset<protocol::ObjectId> Write(FlatBufferBuilder& builder, const ObjectId& id) {
  // The cast keeps the number, so both enums have to number the types alike.
  return protocol::CreateObjectIdDirect(builder, protocol::ObjectType(id.Type), id.Value.c_str());
}

// A union takes two fields, its type and its offset. The offset has lost its type, so the two stay
// together; a wrong pair would make the reader take one table for the other.
struct Address {
  protocol::HandleOrId type;
  Offset<void> object;
};
Address Write(FlatBufferBuilder& builder, const HandleOrId& object) {
  if (const Handle* handle = std::get_if<Handle>(&object)) return {protocol::HandleOrId::Handle, Write(builder, *handle).Union()};
  return {protocol::HandleOrId::ObjectId, Write(builder, std::get<ObjectId>(object)).Union()};
}

}  // namespace

// The operation follows from the type of the table, so the two cannot disagree. Methods that are
// given an operation go round this, because there one table serves several calls.
template <class Table>
OperationBuilder::Request OperationBuilder::CreateRpcRequest(Offset<Table> operation) {
  return protocol::CreateRpcRequest(f_builder, f_xid, protocol::OperationTraits<Table>::enum_value, operation.Union());
}

using Request = OperationBuilder::Request;

Request OperationBuilder::CreateLogin(const ConnectionConfig& connectionConfig, AuthProvider authProvider,
                                      const std::optional<std::string>& authToken) {
  return CreateRpcRequest(protocol::CreateLoginDirect(f_builder, connectionConfig.AppId.c_str(),
                                                      connectionConfig.PlayerId.c_str(), protocol::AuthProvider(authProvider),
                                                      Text(authToken)));
}

// A request of 0, as CreateSetObjectMetadata gives for an empty map, has to be caught before: the
// message would come out without a body.
Bytes OperationBuilder::CreateRpcMessage(Request request) { return FinishMessage(f_builder, request); }

// The body is a Ping with nothing set, whatever the call: a table without fields looks alike for
// each type, and the operation tells which call it is.
Request OperationBuilder::Create(protocol::Operation operation) {
  return protocol::CreateRpcRequest(f_builder, f_xid, operation, protocol::CreatePing(f_builder).Union());
}

// Borrows the table of Subscribe for each of these calls. That holds only while their own tables
// have one text in the same place, which the compiler does not check.
Request OperationBuilder::Create(protocol::Operation operation, const std::string& name) {
  return protocol::CreateRpcRequest(f_builder, f_xid, operation,
                                    protocol::CreateSubscribeDirect(f_builder, name.c_str()).Union());
}

// The three calls share the EnterStage table, so the operation has to come from the caller.
Request OperationBuilder::CreateEnterStage(protocol::Operation operation, const std::string& stageId,
                                           const std::optional<StageOption>& stageOption,
                                           const std::optional<std::string>& passphrase, bool create) {
  const auto enter =
      protocol::CreateEnterStageDirect(f_builder, stageId.c_str(), create, Text(passphrase), Write(f_builder, stageOption));
  return protocol::CreateRpcRequest(f_builder, f_xid, operation, enter.Union());
}

Request OperationBuilder::CreateNewStage(const std::string& stageId, const std::optional<StageOption>& stageOption) {
  return CreateRpcRequest(protocol::CreateNewStageDirect(f_builder, stageId.c_str(), Write(f_builder, stageOption)));
}

Request OperationBuilder::CreateMoveStage(const std::string& stageId, const std::optional<StageOption>& stageOption,
                                          const std::optional<std::string>& passphrase, bool create) {
  return CreateRpcRequest(protocol::CreateMoveStageDirect(f_builder, protocol::StageAreaType::Siblings, stageId.c_str(), create,
                                                          Text(passphrase), Write(f_builder, stageOption)));
}

Request OperationBuilder::CreateSetStageOption(const StageOption& option) {
  // Write wants an optional, but this one is always filled, so the option's table goes out even
  // with nothing set in it.
  return CreateRpcRequest(protocol::CreateSetStageOption(f_builder, 0, Write(f_builder, std::optional(option))));
}

Request OperationBuilder::CreateGetStages(protocol::StageAreaType areaType, const std::optional<std::string>& stageId,
                                          const std::optional<StageOption>& stageOption, uint32_t limit) {
  return CreateRpcRequest(
      protocol::CreateGetStagesDirect(f_builder, areaType, limit, Text(stageId), Write(f_builder, stageOption)));
}

Request OperationBuilder::CreateGetStagesInWorld(const Texts& stagePath, const std::optional<StageOption>& stageOption,
                                                 uint32_t limit) {
  // Written in a statement of its own, the path is sure to lie in the buffer before the option; as
  // two arguments their order would be up to the compiler. An empty path goes out as an empty
  // list, not as none.
  const auto path = WriteTexts(f_builder, stagePath);
  return CreateRpcRequest(protocol::CreateGetStagesInWorld(f_builder, path, Write(f_builder, stageOption), limit));
}

Request OperationBuilder::CreateStartMatchmaking(const MatchRequest& match, uint32_t timeout) {
  const auto party = WriteTexts(f_builder, match.PartyPlayerIds);
  // Extras of no bytes are still sent as such; only unset ones are left out.
  const auto extras = match.Extras ? WriteBytes(f_builder, *match.Extras) : 0;
  // All by position, in the order of the table's fields: two numbers changed round would still
  // compile.
  const auto request = protocol::CreateMatchRequest(
      f_builder, match.Version, match.MatchType, match.MatchMinPlayers, match.MatchMaxPlayers, match.PlayerGroup,
      match.PlayerAttrs, match.PlayerAffinity, match.MatchMinPlayerAffinity, match.MatchMaxPlayerAffinity, party, extras);
  return CreateRpcRequest(protocol::CreateStartMatchmaking(f_builder, request, timeout));
}

Request OperationBuilder::CreateBroadcast(const std::string& stageId, BroadcastAreaType areaType, std::span<const uint8_t> buffer,
                                          int32_t eventType) {
  // As with the path above, a separate statement fixes what is written first. An empty ID is
  // written too, as an empty text.
  const auto stage = f_builder.CreateString(stageId);
  return CreateRpcRequest(protocol::CreateBroadcast(f_builder, stage, +areaType, WriteBytes(f_builder, buffer), eventType));
}

Request OperationBuilder::CreateUnicast(const std::string& playerId, std::span<const uint8_t> body, int32_t eventType) {
  const auto player = f_builder.CreateString(playerId);
  return CreateRpcRequest(protocol::CreateUnicast(f_builder, player, WriteBytes(f_builder, body), eventType));
}

Request OperationBuilder::CreatePublish(const std::string& topicId, std::span<const uint8_t> body, int32_t eventType) {
  const auto topic = f_builder.CreateString(topicId);
  return CreateRpcRequest(protocol::CreatePublish(f_builder, topic, WriteBytes(f_builder, body), eventType));
}

Request OperationBuilder::CreateGetPlayers(protocol::StageAreaType areaType) {
  return CreateRpcRequest(protocol::CreateGetPlayers(f_builder, +areaType));
}

Request OperationBuilder::CreateSetPlayerOption(const PlayerOption& playerOption) {
  // The wrapper takes a number, so the area is turned into one first. Unset stays unset, and the
  // player's option then goes out as a table without it.
  std::optional<uint32_t> notify;
  if (playerOption.NotifyPlayerLogout) notify = +*playerOption.NotifyPlayerLogout;
  return CreateRpcRequest(
      protocol::CreateSetPlayerOption(f_builder, protocol::CreatePlayerOption(f_builder, Write(f_builder, notify))));
}

Request OperationBuilder::CreateNewAvatar(const std::string& avatarId, int32_t x, int32_t y) {
  return CreateRpcRequest(protocol::CreateNewAvatarDirect(f_builder, avatarId.c_str(), x, y));
}

Request OperationBuilder::CreateDeleteAvatar(const Handle& handle) {
  return CreateRpcRequest(protocol::CreateDeleteAvatar(f_builder, Write(f_builder, handle)));
}

Request OperationBuilder::CreateMoveAvatar(const Handle& handle, int32_t x, int32_t y) {
  return CreateRpcRequest(protocol::CreateMoveAvatar(f_builder, Write(f_builder, handle), x, y));
}

Request OperationBuilder::CreateGetAvatar(const HandleOrId& avatar) {
  const Address address = Write(f_builder, avatar);
  return CreateRpcRequest(protocol::CreateGetAvatar(f_builder, address.type, address.object));
}

Request OperationBuilder::CreateGetAvatars(int32_t limit) {
  // A negative limit wraps round: -1 is sent as 4294967295.
  return CreateRpcRequest(protocol::CreateGetAvatars(f_builder, static_cast<uint32_t>(limit)));
}

Request OperationBuilder::CreateGetObjectMetadata(const HandleOrId& object, const std::optional<Texts>& keys) {
  const Address address = Write(f_builder, object);
  // Servers tell an empty list from none only where the object is named by its handle.
  const auto names = address.type == protocol::HandleOrId::Handle ? WriteTexts(f_builder, keys) : WriteKeys(f_builder, keys);
  return CreateRpcRequest(protocol::CreateGetObjectMetadata(f_builder, address.type, address.object, names));
}

Request OperationBuilder::CreateGetObjectMetadatas(ObjectType objectType, const Texts& objectIds,
                                                   const std::optional<Texts>& metadataKeys) {
  const auto ids = WriteTexts(f_builder, objectIds);
  return CreateRpcRequest(
      protocol::CreateGetObjectMetadatas(f_builder, protocol::ObjectType(objectType), ids, WriteKeys(f_builder, metadataKeys)));
}

Request OperationBuilder::CreateSetObjectMetadata(const HandleOrId& object, const MetadataMap& map, bool create) {
  // Before anything is written, so the builder stays as it was and can still take another call.
  if (map.empty()) return 0;
  const Address address = Write(f_builder, object);
  std::vector<Offset<protocol::MetadataPair>> pairs;
  // Each pair is closed before the list of them is begun. Data of no bytes stays an entry with an
  // empty value.
  for (const auto& [key, data] : map) pairs.push_back(protocol::CreateMetadataPairDirect(f_builder, key.c_str(), &data));
  return CreateRpcRequest(protocol::CreateSetObjectMetadataDirect(f_builder, address.type, address.object, create, &pairs));
}

Request OperationBuilder::CreateDeleteObjectMetadata(const HandleOrId& object, const std::optional<Texts>& keys) {
  const Address address = Write(f_builder, object);
  // An empty list is left out like a missing one, so it means all entries, not none.
  return CreateRpcRequest(
      protocol::CreateDeleteObjectMetadata(f_builder, address.type, address.object, WriteKeys(f_builder, keys)));
}

Request OperationBuilder::CreateSemOpen(const std::string& semId, uint32_t value) {
  return CreateRpcRequest(protocol::CreateSemOpenDirect(f_builder, semId.c_str(), value));
}

}  // namespace Kelo::Parser
