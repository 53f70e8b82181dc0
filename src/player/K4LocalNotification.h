#pragma once

namespace Orvane {

/// The notices that call the player back: stamina or an event's tickets are full again, or he has been away for long. The
/// device no longer gets new ones; what an earlier version has left there is taken back wherever it would be out of date.
class K4LocalNotification {
 public:
  static void CancelBallNotification();
  static void BallFilledNotification() { CancelBallNotification(); }
  static void EventTicketFilledNotification();
  /// Whoever has switched these notices off has none.
  static void RemoveEventTicketFilledNotification();
  static void LoginNotification();
  static void RemoveLoginNotification() { LoginNotification(); }
  /// Those that the player has not put away yet, too.
  static void CancelAllNotification();
};

}  // namespace Orvane
