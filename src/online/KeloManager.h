#pragma once

#include "backend/requests/NetworkManager.h"
#include "online/KeloPrivateRoomAdmin.h"
#include "online/MultiBattleDataAdmin.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Orvane::Network {

namespace Connector {
class FriendGet;
}

/// How a request runs. By default nobody sees it: failures that can be tried again are, all others are dropped.
struct RequestManner {
  /// In the queue of `NetworkManager`, with its icon and its dialogs.
  bool foreground = false;
  NetworkManager::CallbackMethodConnectEnded ended;
  int32_t connectionNumber = -1;
  IconType iconType = IconType::None;
  bool pause = false;
};

/// Matches against other players: `Work().network->kelo()`. It runs the requests of the relay one after the other, listens
/// to what other games say, and is what a match sees of its opponent.
class KeloManager : public Task {
 public:
  using ConnectionMode = Network::ConnectionMode;
  using MessageEventType = Network::MessageEventType;
  using Server = KeloParts::Server;

  /// What the records of a match are about. Those below 100 belong to the match itself, the others to its two sides.
  enum DataType : int32_t {
    DATA_TYPE_FIRST_TURN_SELECT = 1, DATA_TYPE_TURN_CHANGE_SYNC, DATA_TYPE_SPECIAL_MOVE_OPEN_SYNC, DATA_TYPE_POSITION_SYNC,
    DATA_TYPE_GAME_TIME = 100, DATA_TYPE_SPECIAL_MOVE_SELECT_TIME, DATA_TYPE_CHARACTER_TOUCHED = 110,
    DATA_TYPE_ARROW_SHOT_PULLING = 120, DATA_TYPE_ARROW_SHOT_STAY, DATA_TYPE_SHOT_PLAY, DATA_TYPE_ARROW_PASS_TOUCHING,
    DATA_TYPE_PASS_PLAY, DATA_TYPE_ARROW_CONTROL_CANCEL = 129, DATA_TYPE_SPECIAL_MOVE_DECIDED, DATA_TYPE_TACTICS_USED = 151,
    DATA_TYPE_OHAJIKI_MODE_USED, DATA_TYPE_ARROW_PULL_MODE_CHANGED, DATA_TYPE_STAMP_SEND, DATA_TYPE_TURN_START = 200,
    DATA_TYPE_TIME_OVER_PLAY, DATA_TYPE_TIME_OVER_GAME, DATA_TYPE_TURN_END_FORCE
  };

  /// A friend's invitation to a match.
  struct BattleMessage {
    int32_t playerID() const { return room.opponentPlayerID; }
    KeloPrivateRoomAdmin::Room room;
    std::shared_ptr<Player> player;
  };

  using Manner = RequestManner;

  KeloManager();
  ~KeloManager() override;

  // Requests
  /// At the server with the fewest players, unless logged in already.
  void Login(Manner manner = {});
  void Login(const Server& server, Manner manner = {});
  void Logout(Manner manner = {});
  void ConnectStageLeave(Manner manner = {});
  /// Notices whether the connection has been lost, and builds it up again.
  void ConnectReturnProcessing(Manner manner = {});
  /// Any request, when its turn comes. `succeeded` takes it before the caller is told.
  template <class X>
  void Request(std::function<engine::Own<X>()> make, std::function<void(X&)> succeeded, Manner manner) {
    Queue({[make = std::move(make)] { return engine::Own<ServerConnector>(make()); },
           [succeeded = std::move(succeeded)](ServerConnector& request) {
             if (succeeded) succeeded(static_cast<X&>(request));
           },
           std::move(manner)});
  }
  /// Drops what screens have asked for. What runs by itself goes on.
  void CancelConnect();

  // The match. `opponentPlayerID` is whom it is played against.
  void StartGame(int32_t opponentPlayerID);
  void EndGame(bool opponentDisconnected);
  bool CanPlay() const { return f_gamePlaying; }
  /// Whether the last match has ended because the opponent went away.
  bool IsDisconnectedByOpponent() const { return f_opponentDisconnected; }

  void Send(std::span<const uint8_t> bytes, int32_t type, ConnectionMode mode) {
    f_multiBattleDataAdmin->Send(bytes, type, mode);
  }
  /// Texts, intervals, measurements.
  MultiBattleDataAdmin& line() const { return *f_multiBattleDataAdmin; }
  int32_t GetNumOfCanReceived(ConnectionMode mode) const { return f_multiBattleDataAdmin->GetNumOfCanReceived(mode); }
  int32_t GetType(int32_t index, ConnectionMode mode) const { return f_multiBattleDataAdmin->GetType(index, mode); }
  engine::Bytes PopBytes(ConnectionMode mode) { return f_multiBattleDataAdmin->PopBytes(mode); }
  void Seek(int32_t count, ConnectionMode mode) { f_multiBattleDataAdmin->Seek(count, mode); }
  int64_t GetElapsedSecondsFromLastRecieved() const { return f_multiBattleDataAdmin->GetElapsedSecondsFromLastRecieved(); }
  int64_t GetLatencyToMicroSecond() const { return f_multiBattleDataAdmin->GetAverageOfRoundTripTimeToMicroSecond() / 2; }

  // Friends
  /// Those that are still good, oldest first, one for each friend.
  const std::vector<BattleMessage>& battleMessageList() const { return f_receivedBattleMessageList; }
  void RemoveBattleMessage(int32_t playerID);
  /// The invitation as it travels, with the team that the player has published.
  engine::Json WriteBattleMessage(const KeloPrivateRoomAdmin::Room& room) const;
  void WriteBattleTeam(engine::Json& message) const;
  /// Nothing when it makes no sense, or speaks for somebody else than its sender.
  static std::optional<BattleMessage> ReadBattleMessage(const std::string& text, int32_t sentPlayerID);

  /// In which what other games say is taken in: by default in each tick.
  void SetReceiveIntervalTime(TickInterval interval) { f_receiveInterval = interval; }
  int32_t GetReceiveIntervalTime() const { return f_receiveInterval.now; }

  KeloParts& keloParts() const { return *f_keloParts; }
  KeloPrivateRoomAdmin& keloPrivateRoomMessage() const { return *f_keloPrivateRoomAdmin; }

  /// Also by logging out. Others may come into a stage and go, the match is the opponent's.
  void OnPlayerLeftStage(const Kelo::StagePlayer& player);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  struct ConnectionInfo {
    std::function<engine::Own<ServerConnector>()> make;
    std::function<void(ServerConnector&)> succeeded;
    Manner manner;
    bool returnProcessing = false;
  };

  void Queue(ConnectionInfo info);
  void UpdateConnect();
  void Start();
  void Finish(bool success, ErrorType errorType);
  void ReceiveEvents();
  void OnMessage(int32_t senderID, MessageEventType type, const std::string& body, std::vector<std::string>& canceledStageKeys);
  void CheckInvitations();
  void CheckMembers();

  engine::Own<KeloParts> f_keloParts;
  engine::Own<KeloPrivateRoomAdmin> f_keloPrivateRoomAdmin;
  engine::Own<MultiBattleDataAdmin> f_multiBattleDataAdmin;

  std::deque<ConnectionInfo> f_connectionInfoList;
  /// The first of the queue, once it runs.
  engine::Own<ServerConnector> f_serverConnector;

  TickInterval f_receiveInterval = 1;
  bool f_gamePlaying = false, f_opponentDisconnected = false;
  int32_t f_currentOpponentPlayerID = -1;
  int32_t f_keloStageMemberCheckIntervalCounter = 0, f_regularlyReturnProcessingIntervalCounter = 0;
  engine::Own<ServerConnector> f_keloStageMemberCheck;
  /// The others may come from anybody, and wait for the list of friends.
  std::vector<BattleMessage> f_receivedBattleMessageList, f_uncheckedBattleMessageList;
  engine::Own<Connector::FriendGet> f_friendGet;
};

}  // namespace Orvane::Network
