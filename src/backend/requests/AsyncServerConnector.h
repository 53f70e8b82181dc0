#pragma once

#include "backend/requests/ServerConnector.h"
#include "framework/Task.h"

#include <deque>
#include <memory>
#include <vector>

namespace Orvane {

/// Runs requests one after the other beside those that the player waits for: without icon, dialog or restart. What fails
/// is tried again without a word, three times at most.
class AsyncServerConnector : public Task {
 public:
  using CallbackMethodConnectEnded = engine::Delegate<void(bool success, Network::ErrorType errorType)>;
  using CallbackMethodConnectSuccess = engine::Delegate<void()>;
  enum class ConnectStatus : int32_t { Idle, Connecting, Ended };

  static constexpr int32_t RETRY_COUNT_MAX = 3;

  /// A request in the queue. Whoever keeps it reads how far it is, and may use it for the next one.
  struct ServerConnectorInfo {
    engine::Own<Network::ServerConnector> serverConnector;
    CallbackMethodConnectEnded callabackMethod;
    /// Retries of all its requests together.
    int32_t retryCount = 0;
    ConnectStatus connectStatus = ConnectStatus::Idle;
    /// Hear of the end of the whole refresh, once.
    std::vector<CallbackMethodConnectSuccess> callBackInfoList;

    bool IsConnecting() const { return connectStatus == ConnectStatus::Connecting; }
    void ExecuteCallback();
  };
  using InfoPtr = std::shared_ptr<ServerConnectorInfo>;

  InfoPtr RequestToServerAsync(engine::Own<Network::ServerConnector> serverConnector,
                               CallbackMethodConnectEnded callbackMethodConnectEnded = {},
                               InfoPtr reuseServerConnectorInfo = nullptr);
  void OnUpdate() override;

 private:
  void Start();

  std::deque<InfoPtr> f_serverConnectorInfoQueue;
  InfoPtr f_currentServerConnectorInfo;
};

/// Asks for the lists behind home's doors before the player opens them, so that their screens need not wait. The answers
/// wait in the `ReplyCache`.
class Cache final : public AsyncServerConnector {
 public:
  /// Each time that the player comes home.
  void UpdateByAsyncServerConnection();

  bool IsRankingRewardUpdated() const {
    return f_rankingReward != nullptr && f_rankingReward->connectStatus == ConnectStatus::Ended;
  }
  /// While the rankings are being asked for; otherwise nobody is told.
  void AddCallbackRankingReward(CallbackMethodConnectSuccess callbackMethodConnectSuccess);

 private:
  void UpdateRankingReward(size_t index);

  bool f_firstConnected = false;
  /// When the shop for coins was asked last.
  int64_t f_serverConnectTime = 0;
  InfoPtr f_rankingReward;
};

}  // namespace Orvane
