#pragma once

#include "backend/requests/ServerConnector.h"
#include "framework/DefineTypes.h"
#include "player/Mail.h"

#include <optional>
#include <vector>

/// The campaign in which players invite others: who accepts has the inviter as supporter, plays a sheet of missions, and
/// earns the supporter a reward with it.
namespace Orvane::Network::Connector {

class FriendInvitationMessageSend final : public ServerConnector {
 public:
  using MessageType = Define::FriendInvitationMessageType;

  /// `refusedMessageID`: which message a refusal answers.
  FriendInvitationMessageSend(MessageType messageType, std::vector<int32_t> playerIDList, int64_t refusedMessageID = -1)
      : ServerConnector("FriendInvitationMessageSend", ApiType::FriendInvitationMessageSend), f_messageType(messageType),
        f_playerIDList(std::move(playerIDList)), f_refusedMessageID(refusedMessageID) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;
  void Apply();

  const MessageType f_messageType;
  const std::vector<int32_t> f_playerIDList;
  const int64_t f_refusedMessageID;
};

/// Fetches all messages and deals with them; invitations stay until the player has answered.
class FriendInvitationMessageGet final : public ServerConnector {
 public:
  FriendInvitationMessageGet() : ServerConnector("FriendInvitationMessageGet", ApiType::FriendInvitationMessageGet) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;
  void GetMessages();
  void Take(const engine::Json& reply);
  void UpdateInvitationStatus();
  /// None when nothing is due.
  std::optional<std::vector<AchievementClaim>> CreateFriendSupportRewardMail();
};

class FriendInvitationMessageArrivedCheck final : public ServerConnector {
 public:
  FriendInvitationMessageArrivedCheck()
      : ServerConnector("FriendInvitationMessageArrivedCheck", ApiType::FriendInvitationMessageArrivedCheck) {}

  bool messageReceived = false;

 private:
  void OnStartConnect() override;
};

}  // namespace Orvane::Network::Connector
