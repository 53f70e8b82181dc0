#pragma once

#include "backend/requests/ErrorInfo.h"
#include "backend/sdk/TalliskCall.h"
#include "engine/Delegate.h"
#include "engine/Json.h"
#include "framework/Services.h"
#include "partner/Future.h"

#include <concepts>
#include <string>
#include <vector>

namespace KvSystem {
struct TalliskResponseBase;
}

namespace Orvane {
class NetworkManager;
}

namespace Orvane::Network {

class PlayerDataClient;
class ServerConnector;

/// A failure on its way through the requests. Each has a copy of its row to itself.
struct Failure {
  ErrorInfo info;
  /// What a retry runs: the call that failed.
  engine::Delegate<void()> retry;
  /// The request that it failed in.
  engine::Ref<ServerConnector> connector;
  // As the backend put it.
  std::string errorMessage, errorDescription;
  /// What else it told: an object or null.
  engine::Json detail;
  /// What the dialog shows for the code of the relay.
  std::string viewErrorCodeText;
  /// `info` is a row of a table; before that it only holds the code.
  bool resolved = false;
};

/// One request to the backend, from its first call to its last: the base of all of them. Screens hand a request to
/// `NetworkManager::RequestToServer`; requests run others as steps of their own by `StartChild`. A request says what it
/// needs and what it makes of the answers:
///
///   class FriendDelete final : public ServerConnector {
///    public:
///     explicit FriendDelete(int32_t playerID) : ServerConnector("FriendDelete", ApiType::FriendDelete), f_playerID(playerID) {}
///     static ErrorInfo::Table CustomErrorInfos();
///
///    private:
///     void OnStartConnect() override { Call(TalliskFriend::DeleteFriend(f_playerID), &FriendDelete::OnSuccess_Delete); }
///     void OnSuccess_Delete(const engine::Json& reply) { StartChild<PlayerDataUpdate>(&FriendDelete::OnSuccess_Save); }
///     void OnSuccess_Save(PlayerDataUpdate& saved) { SetSuccess(); }
///     …
///   };
///
/// What it found lies in public members of the request, for the screen as for a request above it. Any failure that it
/// does not handle ends it with the row of its table, and a retry repeats just the call that failed. Requests are held by
/// `Own`: the queue holds those it runs, each request its steps. Main thread only.
class ServerConnector : public engine::RefTarget, public Services {
 public:
  using ConnectMethod = engine::Delegate<void()>;
  enum class RevisionCheckType : int32_t {
    None,
    First,  ///< fails at its start while newer data or a new day waits
  };

  /// Failures of the game's own, for `ErrorCode::Custom`.
  enum CustomErrorId : int32_t {
    CUSTOM_ERROR_ID_MAINTENANCE_FINISHED = 0,
    CUSTOM_ERROR_ID_MAINTENANCE = 1,
    CUSTOM_ERROR_ID_SHOP_EXPIRED = 5,
    CUSTOM_ERROR_ID_SHOP_SHORTAGE_STOCK = 6,
    CUSTOM_ERROR_ID_SHORTAGE_POINT = 1000,
    CUSTOM_ERROR_ID_SHORTAGE_POINT_IN_SHOP = 1001,
    CUSTOM_ERROR_ID_SHORTAGE_FREE_GAME_MONEY = 1002,
    CUSTOM_ERROR_ID_SHORTAGE_FREE_GAME_MONEY_IN_SHOP = 1003,
    CUSTOM_ERROR_ID_SHORTAGE_CHARGED_GAME_MONEY = 1004,
    CUSTOM_ERROR_ID_SHORTAGE_CHARGED_GAME_MONEY_IN_SHOP = 1005,
    CUSTOM_ERROR_ID_UPDATE_RESET_DATE = 1008,
    CUSTOM_ERROR_ID_SHORTAGE_STAMINA = 1010,
    CUSTOM_ERROR_ID_SHORTAGE_RANKING_STAMINA = 1011,
    CUSTOM_ERROR_ID_SHORTAGE_TRAINING_GROUND_STAMINA = 1012,
    CUSTOM_ERROR_ID_SHORTAGE_MEMBER = 1013,
    CUSTOM_ERROR_ID_NOT_SET_CAPTAIN = 1014,
    CUSTOM_ERROR_ID_SHORTAGE_ITEM = 1015,
    CUSTOM_ERROR_ID_BOOST_ITEM_USING_SANE = 1016,
    CUSTOM_ERROR_ID_BOOST_ITEM_USING_SANE_EFFECT_TIME_EXCESS = 1017,
    CUSTOM_ERROR_ID_BOOST_ITEM_USING_DIFFERENT = 1018,
    CUSTOM_ERROR_ID_SHORTAGE_RANKING_MINI_PLAY_COUNT = 1019,
    CUSTOM_ERROR_ID_UPDATE_MASTER_DATA = 1500,
    CUSTOM_ERROR_ID_UPDATE_ASSET_DATA = 1501,
    CUSTOM_ERROR_ID_UPDATE_SERVER_TIME = 1502,
    CUSTOM_ERROR_ID_CHANGED_DATE = 1503,
    CUSTOM_ERROR_ID_INVALID_DATA_EXIST = 1505,
    CUSTOM_ERROR_ID_DEBUG_NONE = 9000,
    CUSTOM_ERROR_ID_DEBUG_UPDATE = 9001,
    CUSTOM_ERROR_ID_DEBUG_RETURN = 9002,
    CUSTOM_ERROR_ID_DEBUG_RESTART = 9003,
    CUSTOM_ERROR_ID_DEBUG_GOTO_GAME_MONEY_SHOP = 9004,
    CUSTOM_ERROR_ID_DEBUG_GOTO_REAL_MONEY_SHOP = 9005,
  };

  /// The rows that answer for every request.
  static ErrorInfo::Table ErrorInfos();

  // Running. The queue calls these; screens and requests do not.
  /// `unixTime` 0 is now. A save of player data succeeds at once when saves are skipped.
  void StartConnect(int64_t unixTime, bool playerDataUpdateSkipped);
  void Retry();
  void RetryOfInternal();
  void InterruptHandling(int32_t handlingNo);
  /// For this request and all its steps. Their late answers do nothing any more.
  void Cancel() { f_canceled = true; }
  bool IsCanceled() const;

  /// From the construction until the queue has let go of it. Screens that give no callback poll this.
  bool IsConnecting() const { return f_connecting; }
  /// Works at present. Whoever runs a request beside the queue polls this.
  bool IsRunning() const { return f_running; }
  bool IsSuccess() const { return f_success; }
  /// What the caller is told; `None` without a failure.
  ErrorType GetErrorType() const;
  /// The last failure, null after a success or a retry.
  const Failure* GetFailure() const { return f_failure ? &*f_failure : nullptr; }
  /// Behaviours that would return or do nothing tell this to the caller instead.
  void SetErrorType(ErrorType errorType);

  const std::string name;
  const ApiType apiType;
  RevisionCheckType revisionCheckType;
  /// Game clock. Kept answers are as old as this tells; steps share it.
  int64_t startConnectTime = 0;
  /// Runs beside the queue.
  bool asyncConnected = false;

 protected:
  ServerConnector(std::string_view name, ApiType apiType, RevisionCheckType revisionCheckType = RevisionCheckType::First)
      : name(name), apiType(apiType), revisionCheckType(revisionCheckType) {}

  /// The first step.
  virtual void OnStartConnect() = 0;
  /// The player chose a button that the request itself answers for.
  virtual void OnInterruptHandling(int32_t handlingNo) {}
  /// Before the caller hears of a failure after which a screen refreshes or closes: drop what is kept of lists.
  virtual void OnCacheClear() {}

  /// Whether an answer of the last hour will do, or at least the next one shall be kept for others.
  enum class Cache { None, Renewed, Used };

  /// Sends one call. `succeeded` takes the answer, `failed` the failure; without `failed` the request ends with it.
  /// Both are methods of the request or functions.
  template <class Succeeded>
  void Call(KvSystem::TalliskCall call, Succeeded succeeded, Cache cache = Cache::None) {
    Send(std::move(call), Bind<const engine::Json&>(this, std::move(succeeded)), {}, cache);
  }
  template <class Succeeded, class Failed>
    requires(!std::same_as<Failed, Cache>)
  void Call(KvSystem::TalliskCall call, Succeeded succeeded, Failed failed, Cache cache = Cache::None) {
    Send(std::move(call), Bind<const engine::Json&>(this, std::move(succeeded)), Bind<Failure&>(this, std::move(failed)), cache);
  }

  /// Waits for the result of `start`, which begins an operation and answers its future. A retry begins it anew.
  template <class Start, class Succeeded>
  void Await(Start start, Succeeded succeeded) {
    Await(std::move(start), std::move(succeeded), FailureMethod());
  }
  template <class Start, class Succeeded, class Failed>
  void Await(Start start, Succeeded succeeded, Failed failed) {
    using T = typename std::invoke_result_t<Start&>::element_type::ResultType;
    auto taken = Bind<const T&>(this, std::move(succeeded));
    auto refused = Bind<Failure&>(this, std::move(failed));
    const auto step = std::make_shared<std::function<void()>>();
    *step = [this, start = std::move(start), taken, refused, again = std::weak_ptr(step)]() mutable {
      KvSystem::IFuture<T> future = start();
      Poll(
          future, [taken, future] { Learn(&future->Result()), taken(future->Result()); }, refused,
          [kept = again.lock()] { (*kept)(); });
    };
    (*step)();
  }

  /// Runs another request as a step of this one, at once; it may even end before this returns. `succeeded` takes the
  /// request, with all that it found.
  template <class X, class Succeeded, class... Args>
  void StartChild(Succeeded succeeded, Args&&... args) {
    const engine::Own<X> child(new X(std::forward<Args>(args)...));
    Connect(child, [taken = Bind<X&>(this, std::move(succeeded)), made = child.get()] { taken(*made); }, {});
  }
  /// Starts a request like `StartChild`, but goes on when the step has failed.
  template <class X, class Succeeded, class Failed, class... Args>
  void TryChild(Succeeded succeeded, Failed failed, Args&&... args) {
    const engine::Own<X> child(new X(std::forward<Args>(args)...));
    Connect(child, [taken = Bind<X&>(this, std::move(succeeded)), made = child.get()] { taken(*made); },
            Bind<Failure&>(this, std::move(failed)));
  }

  // The end. What is called last in a step.
  /// `changed`: the tables that went out with it, for the analytics.
  void SetSuccess(const std::vector<PlayerDataClient*>& changed = {});
  /// With the row for that code. `retry` is what the dialog's retry runs; by default the whole request.
  void SetError(ErrorCode code, ConnectMethod retry = {});
  /// With a failure of a step, or one that `failed` was given: this request's own row wins where it has one.
  void SetError(Failure failure);

  /// True, and the request has failed, when newer data waits.
  bool IsRevisionUpdateExist();
  bool IsDateChanged();

 private:
  friend Orvane::NetworkManager;
  friend class ErrorTables;
  using FailureMethod = std::function<void(Failure&)>;

  /// A method of a subclass, or any function, as a function.
  template <class Argument, class F>
  static std::function<void(Argument)> Bind(ServerConnector* self, F function) {
    if constexpr (std::is_member_function_pointer_v<F>) {
      return [self, function](Argument argument) { Invoke(self, function, std::forward<Argument>(argument)); };
    } else {
      return std::function<void(Argument)>(std::move(function));
    }
  }
  template <class Self, class Parameter, class Argument>
  static void Invoke(ServerConnector* self, void (Self::*method)(Parameter), Argument&& argument) {
    (static_cast<Self*>(self)->*method)(std::forward<Argument>(argument));
  }
  template <class Self, class Argument>
  static void Invoke(ServerConnector* self, void (Self::*method)(), Argument&&) {
    (static_cast<Self*>(self)->*method)();
  }

  void Send(KvSystem::TalliskCall call, std::function<void(const engine::Json&)> succeeded, FailureMethod failed, Cache cache);
  void Poll(KvSystem::IFuture<> future, std::function<void()> succeeded, FailureMethod failed, ConnectMethod retry);
  /// Most answers of operations tell how new the backend's data is, and what time it is there.
  static void Learn(const KvSystem::TalliskResponseBase* reply);
  static void Learn(const void*) {}
  void Connect(engine::Own<ServerConnector> child, std::function<void()> succeeded, FailureMethod failed);
  static Failure MakeFailure(const std::exception_ptr& error);
  /// The request that the queue runs, of which this one is a step.
  ServerConnector& Root();

  bool f_connecting = true;
  bool f_running = false;
  bool f_success = false;
  bool f_canceled = false;
  /// Asks the queue to try once more without a word.
  bool f_internalRetry = false;
  int32_t f_retryCounter = 0, f_internalRetryCounter = 0;
  std::optional<Failure> f_failure;
  /// What follows from the button that the player chose.
  ErrorType f_errorType = ErrorType::None;

  // As a step of another request.
  engine::Ref<ServerConnector> f_parent;
  std::function<void()> f_succeeded;
  FailureMethod f_failed;
  std::vector<engine::Own<ServerConnector>> f_children;
};

/// `RequestToServer(MakeRequest<FriendDelete>(playerID), IconType::Normal, true)`.
template <class X, class... Args>
engine::Own<X> MakeRequest(Args&&... args) {
  return engine::Own<X>(new X(std::forward<Args>(args)...));
}

}  // namespace Orvane::Network
