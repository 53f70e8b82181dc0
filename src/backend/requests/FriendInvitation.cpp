/*
 * Sends, collects and settles the messages by which players invite each other and answer. Sending
 * first writes the outcome into the player's own save, then hands the message to a
 * PlayerDataUpdate. Collecting goes round by round: Take copies a page into the save and has it
 * deleted from the queue, until a page comes back short. UpdateInvitationStatus then turns the
 * answers into states of the invited friends, and what they have earned is claimed last. The steps
 * share friendInvitationMessageList and invitedFriendDictionary, so their order matters.
 */
#include "backend/requests/FriendInvitation.h"

#include "backend/requests/ErrorTables.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/sdk/Services.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Friends.h"
#include "player/FriendEntities.h"
#include "player/MissionEntities.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"

#include <algorithm>
#include <ranges>

namespace Orvane::Network::Connector {

using KvSystem::StorableDaoTransaction;
using MessageType = Define::FriendInvitationMessageType;
using Status = InvitedFriendEntity::Status;

namespace {

// The label keeps these messages apart from the presents of friends, which lie in the same queue
// under label 0.
constexpr int32_t MESSAGE_LABEL = 1, GET_MESSAGE_MAX = 30;
constexpr const char* MESSAGE_LIFE = "+7776000";

// An event that the master data does not know counts as closed.
bool IsOpen(int32_t eventID) {
  const EventInfo* event = Data::GetEventInfo(eventID);
  return event != nullptr && event->IsOpening(Work().GetUnixTime());
}

// Both OnStartConnect methods refuse with Custom(0); the row must carry the same code, or its text
// would not be found.
ErrorInfo Closed(ApiType apiType) {
  return {.apiType = apiType, .code = ErrorCode::Custom(0), .textID = "NETWORK_ERROR_FRIEND_INVITATION_CLOSED"};
}

// Looking up an unknown player adds an entry, which is filled here. Where nobody may be added, use
// Find, as UpdateInvitationStatus does.
InvitedFriendEntity& InvitedFriendOf(int32_t playerID) {
  auto& invited = Work().serverSaveData->invitedFriendDictionary[playerID];
  if (invited == nullptr) invited = std::make_shared<InvitedFriendEntity>(playerID);
  return *invited;
}

}  // namespace

ErrorInfo::Table FriendInvitationMessageSend::CustomErrorInfos() {
  static const ErrorInfo ROWS[] = {Closed(ApiType::FriendInvitationMessageSend)};
  return ROWS;
}

void FriendInvitationMessageSend::OnStartConnect() {
  // Checked before Apply, so that a closed event leaves the save as it was.
  if (!IsOpen(Define::FRIEND_INVITATION_EVENT_ID_MISSION_ENABLED)) return SetError(ErrorCode::Custom(0));
  Apply();
  ServerSaveData& save = *Work().serverSaveData;
  save.friendInvitation->lastMessageSentPlayerID = save.playerID;
  save.friendInvitation->lastMessageSentDate = Work().GetUnixTime();
  engine::Json message;
  // Take reads the number back under the same key.
  message.Set("messageType", +f_messageType);
  StartChild<PlayerDataUpdate>(
      [this](PlayerDataUpdate&) { SetSuccess(); },
      StorableDaoTransaction::SendMessage(f_playerIDList, MessageQueue::CreateMessage(save.playerID, message), MESSAGE_LABEL,
                                          MESSAGE_LIFE, false));
}

void FriendInvitationMessageSend::Apply() {
  ServerSaveData& save = *Work().serverSaveData;
  auto& messages = save.friendInvitationMessageList;
  switch (f_messageType) {
    case MessageType::Send:
      for (const int32_t playerID : f_playerIDList) InvitedFriendOf(playerID).status = +Status::InvitationReceived;
      return;
    case MessageType::Accept:
      // at() throws on an empty list, so an acceptance needs the inviter as its first ID.
      save.friendInvitation->supportPlayerID = f_playerIDList.at(0);
      // With a supporter chosen the other invitations are void. Later ones are dropped by
      // UpdateInvitationStatus, because supportPlayerID is no longer -1.
      std::erase_if(messages, [](const auto& message) { return message->messageType == +MessageType::Send; });
      // The sheet begins anew.
      for (const LimitedTimeRecordInfo* info : Data::GetLimitedTimeRecordInfoList()) {
        // Find adds nothing, so a record that was not begun stays absent.
        const auto* record = info->eventID == Define::FRIEND_INVITATION_EVENT_ID_MISSION_ENABLED
                                 ? save.limitedTimeRecordDictionary.Find(info->ID)
                                 : nullptr;
        if (record != nullptr) (*record)->count = 0;
      }
      return;
    case MessageType::Refuse:
      std::erase_if(messages, [this](const auto& message) { return message->messageID == f_refusedMessageID; });
      return;
    case MessageType::MissionComplete: save.friendInvitation->missionCompleteDate = Work().GetUnixTime(); return;
    case MessageType::None: return;
  }
}

ErrorInfo::Table FriendInvitationMessageGet::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    auto rows = RoadErrors({.apiType = ApiType::FriendInvitationMessageGet, .internalRetry = true});
    rows.push_back(Closed(ApiType::FriendInvitationMessageGet));
    return rows;
  }();
  return ROWS;
}

void FriendInvitationMessageGet::OnStartConnect() {
  // Another event than the one for sending, so answers and rewards depend on a period of their
  // own.
  if (!IsOpen(Define::FRIEND_INVITATION_EVENT_ID_RECEIVE_REWARDS)) return SetError(ErrorCode::Custom(0));
  GetMessages();
}

void FriendInvitationMessageGet::GetMessages() {
  // There is no page number: Take deletes what it has read, and the same call then brings the
  // rest.
  Call(KvSystem::TalliskMessageQueue::GetMessageQueues({.Label = MESSAGE_LABEL}, GET_MESSAGE_MAX),
       &FriendInvitationMessageGet::Take);
}

void FriendInvitationMessageGet::Take(const engine::Json& reply) {
  auto& messages = Work().serverSaveData->friendInvitationMessageList;
  std::vector<int32_t> messageIDs;
  // The latest come first. Of two answers in one second, as after a long absence, the last one has to count.
  for (const engine::Json& entry : reply["message_queues"].Items() | std::views::reverse) {
    // Noted before the sender is checked, so that a message which is not heard is deleted too and
    // does not come back.
    messageIDs.push_back(static_cast<int32_t>(entry["id"].AsInteger()));
    const auto sender = static_cast<int32_t>(entry["from_player_id"].AsInteger());
    // Who speaks for somebody else is not heard.
    if (entry["message"]["playerID"].AsInteger() != sender) continue;
    const auto message = std::make_shared<FriendInvitationMessageEntity>();
    message->playerID = sender;
    message->messageType = static_cast<int32_t>(entry["message"]["messageType"].AsInteger(-1));
    message->recievendDate = entry["created_at"].AsInteger();
    messages.push_back(message);
  }
  if (messageIDs.empty()) return UpdateInvitationStatus();
  // A full page may have successors. With exactly 30 waiting, the second round is empty and ends
  // above; with 29, the first is the last.
  const bool more = messageIDs.size() >= size_t{GET_MESSAGE_MAX};
  StartChild<PlayerDataUpdate>([this, more](PlayerDataUpdate&) {
    // Asked only after the deletion, else the same page would come again.
    if (more) GetMessages();
    else UpdateInvitationStatus();
  }, StorableDaoTransaction::DeleteMessages(std::move(messageIDs)));
}

void FriendInvitationMessageGet::UpdateInvitationStatus() {
  ServerSaveData& save = *Work().serverSaveData;
  auto& messages = save.friendInvitationMessageList;
  // Pages arrive latest first, so the whole list is put in order of time. The sort is stable and
  // keeps the order that Take gave to equal dates within a page.
  std::ranges::stable_sort(messages, {}, [](const auto& message) { return message->recievendDate.value(); });
  // True means that the message is done with and leaves the list. Later messages overwrite earlier
  // ones: an acceptance at 100 and a completion at 200 leave MissionCompleted.
  const auto answered = [&save](const FriendInvitationMessageEntity& message) {
    const auto set = [&](Status status, bool shown) {
      // Only who was invited can answer.
      const auto* invited = save.invitedFriendDictionary.Find(message.playerID);
      if (invited == nullptr) return true;
      (*invited)->status = +status;
      if (shown) (*invited)->statusUpdated = true;
      return true;
    };
    switch (static_cast<MessageType>(message.messageType.value())) {
      // An invitation stays as long as there is no supporter, which is what -1 says.
      case MessageType::Send: return save.friendInvitation->supportPlayerID != -1;
      case MessageType::Accept: return set(Status::MissionChallenging, true);
      case MessageType::Refuse: return set(Status::InvitationRefuse, false);
      case MessageType::MissionComplete: return set(Status::MissionCompleted, true);
      default: return false;
    }
  };
  std::erase_if(messages, [&](const auto& message) { return answered(*message); });
  // The new states are saved first; rewards are worked out from them afterwards.
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) {
    auto claims = CreateFriendSupportRewardMail();
    if (!claims) return SetSuccess();
    StartChild<AchievementReceive>([this](AchievementReceive&) { SetSuccess(); }, AchievementReceive::Type::Normal,
                                   std::move(*claims), false);
  });
}

/// Each step of the ladder once. What has no key comes as a mail alone, and is to be saved all the same.
std::optional<std::vector<AchievementClaim>> FriendInvitationMessageGet::CreateFriendSupportRewardMail() {
  ServerSaveData& save = *Work().serverSaveData;
  const auto completed = std::ranges::count_if(
      save.invitedFriendDictionary, [](const auto& entry) { return entry.second->status == +Status::MissionCompleted; });
  const int32_t received = save.friendInvitation->numRewardReceivedFriends;
  int32_t reached = received;
  std::vector<AchievementClaim> claims;
  for (const FriendSupportRewardInfo* info : Data::GetFriendSupportRewardInfoList()) {
    // With 1 received and 3 completed, steps at 1, 3 and 5 give just the one at 3: the first is
    // behind, the last not reached.
    if (info->supportNum <= received || completed < info->supportNum) continue;
    for (const auto& item : info->rewardItems) {
      if (item.ID == -1) continue;
      if (auto claim = Mail::CreateFriendSupportReward(item.achievementKey, item.ID, item.num, info->supportNum))
        claims.push_back(std::move(*claim));
    }
    reached = std::max(reached, info->supportNum);
  }
  // Compares the steps and not the claims, since a step may have brought mails and no claim.
  if (reached == received) return std::nullopt;
  save.friendInvitation->numRewardReceivedFriends = reached;
  return claims;
}

void FriendInvitationMessageArrivedCheck::OnStartConnect() {
  // One message is enough to know. Nothing is deleted, so FriendInvitationMessageGet still finds
  // it.
  Call(KvSystem::TalliskMessageQueue::GetMessageQueues({.Label = MESSAGE_LABEL}, 1), [this](const engine::Json& reply) {
    messageReceived = reply["message_queues"].Size() > 0 || !Work().serverSaveData->friendInvitationMessageList.empty();
    SetSuccess();
  });
}

}  // namespace Orvane::Network::Connector
