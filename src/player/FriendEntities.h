#pragma once

#include "player/Entity.h"

#include <cstdint>

namespace Orvane {

// Friends, their presents, and the campaign in which players invite others. Dates are Unix seconds, 0 is never.

class FriendEntity final : public TrackedEntity<FriendEntity> {
 public:
  static constexpr int32_t LIMIT_LEVEL_MAX = 17;
  static constexpr int32_t LIMIT_PURCHASE_MAX = 10;

  TRACKED_FIELDS(limitLevel, update)

  /// Some areas let the player have more friends once they are cleared. True when this stage did so.
  bool ReleaseLimitLevelByStageClear(int32_t stageID);
  bool CanFriendMaxLimitRelease() const { return limitLevel < LIMIT_LEVEL_MAX; }
  /// `numTotalPurchases` is how often the player has bought a raise.
  bool CanFriendMaxLimitReleaseByPurchase(int32_t numTotalPurchases) const {
    return CanFriendMaxLimitRelease() && numTotalPurchases < LIMIT_PURCHASE_MAX;
  }

  /// How many friends the player may have follows from it.
  TrackedInt limitLevel{this, {.min = 1, .max = LIMIT_LEVEL_MAX}};
  /// The server does not know of the new limit yet.
  TrackedBool update{this};
};

/// One present a day each way.
class FriendPresentEntity final : public TrackedEntity<FriendPresentEntity> {
 public:
  explicit FriendPresentEntity(int32_t playerID) : playerID(this, {.start = playerID}) {}
  TRACKED_FIELDS(playerID, sentDate, receivedDate)

  int64_t possibleSendDate() const { return NextDay(sentDate); }
  int64_t possibleReceiveDate() const { return NextDay(receivedDate); }
  bool CanSend() const { return IsPast(possibleSendDate()); }
  bool CanReceive() const { return IsPast(possibleReceiveDate()); }

  TrackedInt playerID;
  TrackedLong sentDate{this}, receivedDate{this};

 private:
  static int64_t NextDay(int64_t unixTime);
  static bool IsPast(int64_t unixTime);
};

class FriendInvitationEntity final : public TrackedEntity<FriendInvitationEntity> {
 public:
  TRACKED_FIELDS(eventID, supportPlayerID, numRewardReceivedFriends, numShownReceivedRewards, missionCompleteDate,
                 lastMessageSentPlayerID, lastMessageSentDate)

  TrackedInt eventID{this, {.start = 400025000}};
  /// Whose invitation the player has accepted, -1 for nobody's.
  TrackedInt supportPlayerID{this, {.start = -1}};
  /// The most invited friends for whom a reward was granted, and for whom the screen has shown it.
  TrackedInt numRewardReceivedFriends{this}, numShownReceivedRewards{this};
  TrackedLong missionCompleteDate{this};
  TrackedInt lastMessageSentPlayerID{this, {.start = -1}};
  TrackedLong lastMessageSentDate{this};
};

/// A message of the campaign that waits to be dealt with.
class FriendInvitationMessageEntity final : public TrackedEntity<FriendInvitationMessageEntity> {
 public:
  TRACKED_FIELDS(messageID, playerID, messageType, recievendDate)

  TrackedLong messageID{this, {.start = -1}};
  TrackedInt playerID{this, {.start = -1}};
  /// A `Define::FriendInvitationMessageType`.
  TrackedInt messageType{this, {.start = -1}};
  TrackedLong recievendDate{this};
};

class InvitedFriendEntity final : public TrackedEntity<InvitedFriendEntity> {
 public:
  enum class Status : int32_t { None = -1, InvitationReceived, InvitationRefuse, MissionChallenging, MissionCompleted };

  explicit InvitedFriendEntity(int32_t playerID) : playerID(this, {.start = playerID}) {}
  TRACKED_FIELDS(playerID, status, statusUpdated)

  TrackedInt playerID;
  TrackedInt status{this, {.start = +Status::None}};
  /// The player has not seen it yet.
  TrackedBool statusUpdated{this};
};

}  // namespace Orvane
