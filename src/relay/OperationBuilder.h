#pragma once

#include "relay/Records.h"

#include <span>

namespace flatbuffers {
class FlatBufferBuilder;
template <class T>
struct Offset;
}  // namespace flatbuffers

namespace kelo::protocol {
struct RpcRequest;
enum class Operation : uint8_t;
}  // namespace kelo::protocol

namespace Kelo::Parser {

/// Writes one call of a relay server into the message that its caller is building.
class OperationBuilder {
 public:
  using Operation = kelo::protocol::Operation;
  using Request = flatbuffers::Offset<kelo::protocol::RpcRequest>;

  explicit OperationBuilder(flatbuffers::FlatBufferBuilder& builder, uint32_t xid = 0) : f_builder(builder), f_xid(xid) {}

  /// Calls without arguments: Ping, Logout, LeaveStage, and GetStageOption and GetPlayerOption for where the player is.
  Request Create(Operation operation);
  /// Calls for a name alone: Subscribe, Unsubscribe, GetPlayersInTopic, CancelMatchmaking, and all of locks but SemOpen.
  Request Create(Operation operation, const std::string& name);
  /// EnterStage, EnterUniqueStage or ReserveStage.
  Request CreateEnterStage(Operation operation, const std::string& stageId, const std::optional<StageOption>& stageOption,
                           const std::optional<std::string>& passphrase, bool create);

  /// As a server of its own takes it. The library on the phone has a login of its own.
  Request CreateLogin(const ConnectionConfig& connectionConfig, AuthProvider authProvider,
                      const std::optional<std::string>& authToken);
  /// The whole message around a call, to be sent as it is. Ends the building.
  Bytes CreateRpcMessage(Request request);

  Request CreateNewStage(const std::string& stageId, const std::optional<StageOption>& stageOption);
  /// To a stage beside the present one.
  Request CreateMoveStage(const std::string& stageId, const std::optional<StageOption>& stageOption,
                          const std::optional<std::string>& passphrase, bool create);
  Request CreateSetStageOption(const StageOption& option);
  Request CreateGetStages(kelo::protocol::StageAreaType areaType, const std::optional<std::string>& stageId,
                          const std::optional<StageOption>& stageOption, uint32_t limit);
  Request CreateGetStagesInWorld(const Texts& stagePath, const std::optional<StageOption>& stageOption, uint32_t limit);
  Request CreateStartMatchmaking(const MatchRequest& match, uint32_t timeout);

  Request CreateBroadcast(const std::string& stageId, BroadcastAreaType areaType, std::span<const uint8_t> buffer,
                          int32_t eventType);
  Request CreateUnicast(const std::string& playerId, std::span<const uint8_t> body, int32_t eventType);
  Request CreatePublish(const std::string& topicId, std::span<const uint8_t> body, int32_t eventType);
  Request CreateGetPlayers(kelo::protocol::StageAreaType areaType);
  Request CreateSetPlayerOption(const PlayerOption& playerOption);

  Request CreateNewAvatar(const std::string& avatarId, int32_t x, int32_t y);
  Request CreateDeleteAvatar(const Handle& handle);
  Request CreateMoveAvatar(const Handle& handle, int32_t x, int32_t y);
  Request CreateGetAvatar(const HandleOrId& avatar);
  Request CreateGetAvatars(int32_t limit);

  /// Without keys all entries are meant.
  Request CreateGetObjectMetadata(const HandleOrId& object, const std::optional<Texts>& keys);
  Request CreateGetObjectMetadatas(ObjectType objectType, const Texts& objectIds, const std::optional<Texts>& metadataKeys);
  /// 0 for an empty map, which no server takes.
  Request CreateSetObjectMetadata(const HandleOrId& object, const MetadataMap& map, bool create);
  Request CreateDeleteObjectMetadata(const HandleOrId& object, const std::optional<Texts>& keys);
  Request CreateSemOpen(const std::string& semId, uint32_t value = 1);

 private:
  /// The table names its operation.
  template <class Table>
  Request CreateRpcRequest(flatbuffers::Offset<Table> operation);

  flatbuffers::FlatBufferBuilder& f_builder;
  uint32_t f_xid;
};

}  // namespace Kelo::Parser
