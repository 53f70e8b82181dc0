#pragma once

#include "backend/requests/ServerConnector.h"
#include "framework/Task.h"

#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace KvSystem {
struct Balance;
struct TalliskResponseBase;
}

namespace Orvane {

class Dialog;
class MenuSprite;
class Wipe;

namespace Network {
class KeloManager;
class MasterData;
class PlayerData;
}

/// Runs the game's requests to the backend, one after the other in the order in which they were queued. Meanwhile it keeps
/// touches away and shows the loading icon; it answers failures with silent tries and dialogs, and tells the caller the
/// end. It also notices when the backend has newer data, or a new day has come. Reached as `Work().network`.
class NetworkManager : public Task {
 public:
  using ServerConnector = Network::ServerConnector;
  using IconType = Network::IconType;
  using ErrorType = Network::ErrorType;
  /// `connectionNumber` is the caller's own.
  using CallbackMethodConnectEnded = engine::Delegate<void(bool success, ErrorType errorType, int32_t connectionNumber)>;

  static constexpr int32_t RETRY_INTERVAL_TIME = 30;
  enum : int32_t {
    PHASE_WAIT = 0,
    PHASE_CONNECT = 1,
    PHASE_RETRY_WAIT = 2,
    PHASE_RESTART = 10,
    PHASE_OK_DIALOG = 11,
    PHASE_YES_NO_DIALOG = 12,
    PHASE_TERMINATED = -1,
  };
  /// Where the loading icon always stands.
  static constexpr float DEFAULT_ICON_POSITION = std::numeric_limits<float>::lowest();

  NetworkManager();
  ~NetworkManager() override;

  /// Queues a request and answers it. `pause` keeps touches away while it runs.
  template <class X>
  engine::Own<X> RequestToServer(const engine::Own<X>& serverConnector, IconType iconType, bool pause) {
    return RequestToServer({}, -1, serverConnector, iconType, pause);
  }
  template <class X>
  engine::Own<X> RequestToServer(CallbackMethodConnectEnded ended, int32_t connectionNumber,
                                 const engine::Own<X>& serverConnector, IconType iconType, bool pause,
                                 float iconPositonByRatioY = DEFAULT_ICON_POSITION) {
    Queue({serverConnector, pause, iconType, iconPositonByRatioY, std::move(ended), connectionNumber});
    return serverConnector;
  }
  /// Drops the whole queue, and tells nobody.
  void CancelConnect();
  /// Drops this one alone.
  void CancelConnect(ServerConnector& request);
  /// The running request ends, but no other begins.
  void DisableConnect() { f_connectEnabled = false; }
  void EnableConnect() { f_connectEnabled = true; }
  bool IsConnecting() const { return GetPhase() == PHASE_CONNECT; }
  /// One is asked, or waits for its turn.
  bool HasRequests() const { return !f_serverConnectorInfos.empty(); }
  /// An answer is awaited that the screen cannot go on without: neither a finger nor the back key comes through to it.
  bool KeepsTouchesAway() const;
  bool IsQueued(const ServerConnector& request) const;
  /// Saves of player data succeed without being sent: tutorials play with borrowed things.
  void EnableConnectSkip() { f_playerDataUpdateSkipped = true; }
  void DisableConnectSkip() { f_playerDataUpdateSkipped = false; }

  // What answers say of the backend's data and clock.
  void AnalyzeRevision(const engine::Json& reply);
  void AnalyzeRevision(const KvSystem::TalliskResponseBase& reply);
  void SetLatestRevision(const std::string& latestMasterRevision, const std::string& latestAssetRevision);
  void SetLatestDate(int64_t latestUnixTime);
  void UpdateCurrentMasterRevision(const std::string& masterRevision);
  void UpdateCurrenAssetRevision() { f_assetRevisionUpdateExist = false; }
  void UpdateNetxtDayDateTime(int64_t dateTime);
  int64_t GetNetxtDayDateTime() const { return f_nextDayDateTime; }
  bool IsMasterRevisionUpdateExist() const { return f_masterRevisionUpdateExist; }
  bool IsAssetRevisionUpdateExist() const { return f_assetRevisionUpdateExist; }
  bool IsDateChanged() const { return f_dateChanged; }

  /// What of the player has to be saved.
  Network::PlayerData& playerData() { return *f_playerData; }
  Network::MasterData& masterData() { return *f_masterData; }
  /// Matches against other players.
  engine::Ref<Network::KeloManager> kelo;
  /// As an answer told them.
  void SetBalances(const std::vector<KvSystem::Balance>& balances);
  std::string GetErrorDialogText(const Network::Failure& failure) const;

  void OnAwake() override;
  void OnUpdate() override;
  void OnSuspend() override;
  void OnResume() override;

  // Learnt at the start of the game.
  std::string assetBaseURL, wwwAssetBaseURL, userToken, gameID;
  bool maintenanceEnabled = false, maintenanceMenuDisabled = false;
  /// From the moment on that the player's data is known.
  bool staminaUpdate = false;
  std::string maintenanceText;
  bool serverTimeGetInisialized = false;

 private:
  friend Network::ServerConnector;
  struct ServerConnectorInfo {
    engine::Own<ServerConnector> serverConnector;
    bool pause = false;
    IconType iconType = IconType::None;
    float iconPositonByRatioY = 0;
    CallbackMethodConnectEnded callabackMethod;
    int32_t connectionNumber = -1;
  };

  void Queue(ServerConnectorInfo info);
  void UpdateStamina();
  void SaveArrangement();
  bool CanSendAtOnce() const;
  void StartHead();
  void UpdateConnect();
  void UpdateDialog();
  void OnDialogPressed(const Network::Behavior& behavior);
  void OnDialogClosed(const Network::Behavior& behavior);
  void UpdateRestart();
  void OpenIcon();
  void CloseIcon();
  void ReturnToConnect();
  void InsertAssetListUpdate();
  void EndConnect(bool removeAll);
  void DropQueue();
  void LetGoOfHead();

  std::vector<ServerConnectorInfo> f_serverConnectorInfos;
  engine::Own<Dialog> f_dialog;
  bool f_dialogAnswered = false;
  engine::Ref<Wipe> f_wipe;
  engine::Ref<MenuSprite> f_menuSprite;
  const std::unique_ptr<Network::PlayerData> f_playerData;
  const std::unique_ptr<Network::MasterData> f_masterData;
  bool f_connectEnabled = true;
  bool f_playerDataUpdateSkipped = false;
  bool f_graphicButtonEnabled = true;
  IconType f_iconType = IconType::None;

  std::string f_masterRevision, f_latestMasterRevision, f_latestAssetRevision;
  bool f_masterRevisionUpdateExist = false, f_assetRevisionUpdateExist = false, f_dateChanged = false;
  int64_t f_nextDayDateTime = 0;
  int32_t f_lastStamina = 0;
  /// Ticks since the player has changed his teams or boards, and let go.
  int32_t f_arrangementTime = 0;
};

}  // namespace Orvane
