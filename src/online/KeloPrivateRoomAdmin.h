#pragma once

#include "engine/Delegate.h"
#include "engine/Json.h"
#include "framework/Task.h"
#include "online/KeloParts.h"

namespace Orvane {
class GameInfo;
}

namespace Orvane::Network {

class Player;

/// Two friends meet in a stage of their own. The host repeats the invitation until the guest is there; the guest tells of
/// its arrival until the host starts the match.
class KeloPrivateRoomAdmin : public Task {
 public:
  enum class SendStatus : int32_t { Wait, StageEnter, GamePlay, StageLeave };
  enum class Status : int32_t {
    None = -1,
    OpponentStageEnter,  ///< told to the host
    GamePlay,            ///< told to the guest
    OpponentStageLeave   ///< without a player
  };
  /// With the opponent as it has just described itself.
  using CallbackMethodStatusUpdated = engine::Delegate<void(Status privateRoomStatus, std::shared_ptr<Player> player)>;

  /// Where two friends meet, and for which match.
  struct Room {
    int32_t opponentPlayerID = -1;
    KeloParts::Server server;
    std::string stageKey;
    std::shared_ptr<GameInfo> gameInfo;
    /// When the invitation was made, in Unix seconds.
    int64_t createDate = 0;
  };

  void Run(CallbackMethodStatusUpdated callbackMethodStatusUpdated, Room room);
  void Finish();
  bool IsRuninng() const { return f_running; }
  const Room& GetRoom() const { return f_room; }
  /// The guest is in the stage.
  void SendMessageOfStageEnter() { Repeat(SendStatus::StageEnter); }
  void SendMessageOfGamePlay() { Repeat(SendStatus::GamePlay); }
  /// The present message goes out in the next tick.
  void InitSendMessage() { f_sendCounter = 0; }
  /// At once.
  void SendMessage(SendStatus sendStatus);

  void AnalyzeMessage(int32_t sentPlayerID, const engine::Json& message);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Repeat(SendStatus sendStatus);

  CallbackMethodStatusUpdated f_callbackMethodStatusUpdated;
  Status f_status = Status::None;
  SendStatus f_sendStatus = SendStatus::Wait;
  bool f_running = false;
  int32_t f_sendCounter = 0;
  Room f_room;
};

}  // namespace Orvane::Network
