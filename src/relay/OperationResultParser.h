/*
 * Turns a checked answer or notification into one of the plain relay records, through static
 * functions that share no state. For an answer, Client::Call picks the function by the record type
 * it wants; for a notification, Client::OnNotified picks it by the body type. An empty optional
 * makes Client end the request as InvalidMessage, or raise no event.
 */
#pragma once

#include "relay/Records.h"

namespace kelo::protocol {
struct RpcResponse;
struct Notification;
}  // namespace kelo::protocol
namespace Kelo::Native::Protocol {
struct LoginResponse;
}

namespace Kelo::Parser {

/// Reads checked messages of a relay server into records that outlive them. Nothing when the message holds something
/// else than was asked for.
struct OperationResultParser {
  using Response = kelo::protocol::RpcResponse;
  using Notification = kelo::protocol::Notification;

  static std::optional<StageSet> GetStageSet(const Response& response);
  static std::optional<StageOption> GetStageOption(const Response& response);
  static std::optional<Stage> GetStage(const Response& response);
  static std::optional<StageWithServerSet> GetStageWithServerSet(const Response& response);
  static std::optional<MatchRequestResult> GetMatchRequestResult(const Response& response);
  static std::optional<PlayerSet> GetPlayers(const Response& response);
  static std::optional<PlayerOption> GetPlayerOption(const Response& response);
  static std::optional<Avatar> GetAvatar(const Response& response);
  // Shares its name with a reader of notifications. Client's table of readers takes the address of
  // this one, and the signature in the table settles which is meant.
  static std::optional<AvatarSet> GetAvatars(const Response& response);
  static std::optional<MetadataMap> GetMetadata(const Response& response);
  static std::optional<ObjectMetadataMap> GetObjectMetadatas(const Response& response);
  static std::optional<LoginResult> GetLoginResult(const Response& response);
  // Not optional, unlike the overload above: a LoginResponse is already the right kind of message.
  static LoginResult GetLoginResult(const Native::Protocol::LoginResponse& response);

  // A player who leaves and one who logs out give the same record, so only the event that Client
  // raises tells them apart.
  static std::optional<StagePlayer> GetPlayerLeftStageNotification(const Notification& notification);
  static std::optional<StagePlayer> GetPlayerLogoutNotification(const Notification& notification);
  static std::optional<TopicPlayer> GetTopicSubscribeNotification(const Notification& notification);
  static std::optional<TopicPlayer> GetTopicUnsubscribeNotification(const Notification& notification);
  static std::optional<MatchingNotification> GetMatchmakingNotification(const Notification& notification);
  static std::optional<AvatarSet> GetAvatars(const Notification& notification);
  /// Nothing when any move has a length that none can have.
  static std::optional<RawAvatarEvents> GetAvatarEventsNotification(const Notification& notification);
};

}  // namespace Kelo::Parser
