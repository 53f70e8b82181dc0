/*
 * Takes notices back from the device by their fixed IDs and never posts one. The single
 * cancellations go through Cancel, which also sees to it that the channels exist.
 */
#include "player/K4LocalNotification.h"

#include "engine/Device.h"
#include "framework/WorkArea.h"
#include "player/LocalSaveData.h"

namespace Orvane {

namespace {

constexpr int32_t BallId = 10000, EventId = 20000, LoginId = 30000;

void Cancel(int32_t ID) {
  engine::Device& device = engine::Device::Current();
  // Filled only while the list is empty, so repeated calls add no duplicates.
  if (device.notificationChannels.empty())
    device.notificationChannels = {{"K4BallChannelID", "Ball", "Ball", true},
                                   {"K4TicketChannelID", "Event", "Event", true},
                                   {"K4LoginChannelID", "Login", "Logim", true}};
  device.notifications.erase(ID);
}

}  // namespace

void K4LocalNotification::CancelBallNotification() { Cancel(BallId); }
// Despite its name it removes the event notice, whatever the setting says.
void K4LocalNotification::EventTicketFilledNotification() { Cancel(EventId); }
void K4LocalNotification::RemoveEventTicketFilledNotification() {
  if (Work().localSaveData->config.recoveryNotifyEnabled) Cancel(EventId);
}
void K4LocalNotification::LoginNotification() { Cancel(LoginId); }
void K4LocalNotification::CancelAllNotification() { engine::Device::Current().notifications.clear(); }

}  // namespace Orvane
