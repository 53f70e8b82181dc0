#pragma once

#include "framework/Task.h"
#include "partner/FutureCompletionSource.h"
#include "relay/Records.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

namespace Kelo {
class Client;
template <class T>
class Request;
class IWaitObject;
}  // namespace Kelo

namespace Orvane::Network {

/// What a message between two games is about. The numbers travel.
enum class MessageEventType : int32_t {
  RandomMatch,  ///< two who have just met greet each other
  PrivateRoom,
  BattleMessageSend,
  BattleMessageCancel,
  BattleMessageUpdate,
  BattleData,
  ConnectCheck
};

/// What the game does at the relay, one step after the other. Requests chain the steps:
///
///   Await([] { return Parts().ConnectServerSearch(); }, &KeloLogin::OnFound);
///
/// A failed step fails its request with `ErrorCode::Kelo`, the number being one of this class's `ErrorCode`s.
class KeloParts : public Task {
 public:
  enum class ErrorCode : int32_t { None, TimeOut, NotFound, RejectedByClient };
  struct Error : std::runtime_error {
    Error(ErrorCode code, int32_t number);
    ErrorCode code;  // what() is the number that the dialog shows
  };

  struct Server {
    std::string address;
    int32_t port = -1;
    bool operator==(const Server&) const = default;
  };
  struct Opponent {
    Server server;
    /// The host stands first; both games are told the same order.
    int32_t hostPlayerID = -1, guestPlayerID = -1;
    bool host = false;
    int32_t playerID = -1;
  };

  template <class T>
  using Step = KvSystem::IFuture<T>;
  using Done = Step<Kelo::EmptyResponse>;

  KeloParts();
  ~KeloParts() override;

  Done ConnectClientCreate();
  /// The server with the fewest players, or else this one, if it is listed.
  Step<Server> ConnectServerSearch(const std::optional<Server>& wanted = {});
  Step<Kelo::LoginResult> ConnectServerLogin(const Server& server);
  Done ConnectServerLogout();
  Step<Kelo::Stage> ConnectStageEnter(const std::string& stageKey, bool stageAutoCreate);
  Done ConnectStageLeave();
  Step<Kelo::StageWithServerSet> ConnectStageGetInWorld(const std::string& stageKey);
  /// Until somebody is found whose wish fits this one.
  Step<Opponent> ConnectRandomMatch(const Kelo::MatchRequest& wish);
  /// Ends a search that runs, also at the relay.
  Done ConnectRandomMatchCancel();
  /// In the stage: waits until the opponent is there too.
  Done ConnectMatchRoomEnterCheck(bool host);
  Done ConnectPingCheck();
  /// A message that has to arrive: `NotFound` when that player is not at the relay.
  Done ConnectUnicast(int32_t sendPlayerID, const std::string& message, MessageEventType messageEventType);

  Kelo::Client* GetClient() const { return f_client.get(); }
  bool IsConnected() const;
  /// The server of the last login.
  const Server& GetCurrentServer() const { return f_latestServer; }
  /// Empty outside of stages.
  const std::string& GetCurrentStageKey() const { return f_currentStageKey; }

  /// To the others of a stage. Without a connection it is lost, as is what the relay refuses.
  void Broadcast(const std::string& stageKey, const std::string& message, MessageEventType messageEventType);
  /// Done once the relay has it. Null without a connection.
  std::shared_ptr<Kelo::IWaitObject> Unicast(int32_t sendPlayerID, const std::string& message, MessageEventType messageEventType);

  /// Where the servers are listed.
  std::string serverDirectoryURL = "enet://127.0.0.1:47000";
  /// Greetings since the last tick.
  std::vector<std::string> greetings;

  void OnAwake() override;
  void OnUpdate() override;

 private:
  /// As the numbers of errors count them.
  enum class Mode : int32_t {
    ClientCreate, ServerSearch, ServerLogin, ServerLogout, StageEnter, StageLeave, StageGetInWorld, RandomMatch,
    RandomMatchCancel, MatchRoomEnterCheck, PingCheck, Unicast
  };
  /// Called every tick with the ticks since the step began, until it answers true or throws an `Error`.
  using Work = std::function<bool(int32_t time)>;
  struct Entry {
    Work work;
    std::function<void()> succeeded;
    std::function<void(std::exception_ptr)> failed;
  };

  /// `result` is what the step has found when it ends.
  template <class T>
  Step<T> Queue(std::shared_ptr<T> result, Work work);
  /// A step that is one call of the relay.
  template <class T>
  Step<T> Call(Mode mode, std::function<std::shared_ptr<Kelo::Request<T>>()> start, std::function<void()> succeeded = {});
  Kelo::Client& Client(Mode mode) const;
  static void Check(Mode mode, Kelo::Status status);

  std::unique_ptr<Kelo::Client> f_client;
  std::deque<Entry> f_steps;
  int32_t f_time = 0;
  Server f_latestServer;
  std::string f_currentStageKey;

  /// A search that may still have to be cancelled.
  std::shared_ptr<Kelo::Request<Kelo::MatchRequestResult>> f_matchResult;
  std::optional<Kelo::MatchingNotification> f_matchingNotification;
  bool f_matchCanceled = false;
};

}  // namespace Orvane::Network
