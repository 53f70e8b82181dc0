/*
 * Repeats one status message to a single opponent on a tick counter and turns that opponent's
 * answers into callbacks. Run stores room and callback and begins with the invitation; OnUpdate
 * then hands f_sendStatus to SendMessage whenever the counter reaches its interval, while
 * AnalyzeMessage moves f_status on. f_sendStatus is what this side says, f_status what it last
 * made of the opponent's messages. Before Run and after Finish, ticks and incoming messages are
 * ignored.
 */
#include "online/KeloPrivateRoomAdmin.h"

#include "analytics/GameLog.h"
#include "analytics/HadoopLog.h"
#include "framework/WorkArea.h"
#include "online/KeloManager.h"
#include "player/NetworkPlayer.h"

namespace Orvane::Network {

namespace {

// Ticks between two messages.
constexpr int32_t INVITATION_INTERVAL = 300, STATUS_INTERVAL = 150;

KeloManager& Manager() { return *Work().network->kelo; }

}  // namespace

void KeloPrivateRoomAdmin::OnAwake() {
  SetName("KeloPrivateRoomMessage");
  SetPauseMask(64);
}

void KeloPrivateRoomAdmin::Run(CallbackMethodStatusUpdated callbackMethodStatusUpdated, Room room) {
  f_callbackMethodStatusUpdated = std::move(callbackMethodStatusUpdated);
  f_room = std::move(room);
  f_sendStatus = SendStatus::Wait;
  f_status = Status::None;
  f_sendCounter = 0;
  f_running = true;
}

// The room is kept, so GetRoom still answers afterwards.
void KeloPrivateRoomAdmin::Finish() {
  f_running = false;
  f_callbackMethodStatusUpdated.Clear();
}

void KeloPrivateRoomAdmin::Repeat(SendStatus sendStatus) {
  f_sendStatus = sendStatus;
  InitSendMessage();
}

void KeloPrivateRoomAdmin::OnUpdate() {
  if (!f_running) return;
  // The counter is tested before it grows, so 0 sends in this very tick. Invitations follow at 300
  // and 600, any other status at 150 and 300.
  if (f_sendCounter++ % (f_sendStatus == SendStatus::Wait ? INVITATION_INTERVAL : STATUS_INTERVAL) == 0)
    SendMessage(f_sendStatus);
}

void KeloPrivateRoomAdmin::SendMessage(SendStatus sendStatus) {
  // Kept because OnUpdate repeats this status from now on; the counter runs on unchanged.
  f_sendStatus = sendStatus;
  KeloManager& manager = Manager();
  KeloParts& parts = manager.keloParts();
  if (sendStatus == SendStatus::Wait)
    return void(parts.Unicast(f_room.opponentPlayerID, manager.WriteBattleMessage(f_room).Write(),
                              MessageEventType::BattleMessageUpdate));
  engine::Json message = std::vector<engine::JsonMember>{{"status", +sendStatus}, {"lastUpdate", Work().GetUnixTime()}};
  if (sendStatus == SendStatus::StageLeave)
    return void(parts.Unicast(f_room.opponentPlayerID, message.Write(), MessageEventType::PrivateRoom));
  manager.WriteBattleTeam(message);
  parts.Broadcast(parts.GetCurrentStageKey(), message.Write(), MessageEventType::PrivateRoom);
}

void KeloPrivateRoomAdmin::AnalyzeMessage(int32_t sentPlayerID, const engine::Json& message) {
  // In the stage of two friends nobody else has a say.
  if (!f_running || !f_callbackMethodStatusUpdated || sentPlayerID != f_room.opponentPlayerID) return;
  const int64_t sent = message["status"].AsInteger(-1), lastUpdate = message["lastUpdate"].AsInteger(-1);
  if (sent == +SendStatus::StageLeave) {
    // Who comes back is welcome.
    f_status = Status::None;
    return f_callbackMethodStatusUpdated(Status::OpponentStageLeave, nullptr);
  }
  Status status;
  if (sent == +SendStatus::StageEnter && f_status == Status::None) status = Status::OpponentStageEnter;
  else if (sent == +SendStatus::GamePlay && f_status != Status::GamePlay) status = Status::GamePlay;
  else return;
  // Leaves before f_status changes, so a later message with a time can still make the step.
  if (lastUpdate < 0) return;
  if (status == Status::OpponentStageEnter) SendMessage(SendStatus::GamePlay);
  // The opponent repeats its status; once f_status has moved on, those repeats end at the return
  // above instead of calling back again.
  f_status = status;
  const auto player = std::make_shared<Player>(sentPlayerID, Define::PRIMARY_KEY_LATEST, lastUpdate, message);
  if (f_room.gameInfo)
    HadoopLog::AddMatch(HadoopLogType::StageFriendBattleMatched, {.gameInfo = f_room.gameInfo.get(), .opponent = player.get()});
  f_callbackMethodStatusUpdated(status, player);
}

}  // namespace Orvane::Network
