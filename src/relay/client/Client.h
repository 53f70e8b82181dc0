#pragma once
#include "engine/Ref.h"
#include "partner/Disposable.h"
#include "relay/AvatarEventConverter.h"
#include "relay/Errors.h"
#include "relay/Requests.h"
#include "relay/Statistics.h"

#include <span>

namespace kelo::protocol {
struct Notification;
struct RpcResponse;
}  // namespace kelo::protocol
namespace Kelo::Native {
class KeloManager;
}

namespace Kelo {

/// One connection to a relay. Calls answer at once with a request, which is done some frames later: look at it once a
/// frame. Calls may be made at any time; those of a client that is not created yet wait until it is. What comes unasked
/// is told on the main thread, outside the tick.
class Client : public engine::RefTarget {
 public:
  template <class T>
  using Pending = std::shared_ptr<Request<T>>;
  using Done = Pending<EmptyResponse>;
  using Option = std::optional<StageOption>;
  using OptionalText = std::optional<std::string>;
  using AreaType = kelo::protocol::StageAreaType;

  explicit Client(const ClientConfig& clientConfig = {}, std::shared_ptr<IErrorHandler> errorHandler = nullptr);
  ~Client() override { Dispose(); }
  /// Ends the connection and all requests that still wait. What has been received stays.
  void Dispose();

  KvSystem::Event<const StagePlayer&> PlayerLeftStage, PlayerLogout;
  KvSystem::Event<const AvatarEvents&> AvatarChanged;
  KvSystem::Event<const RawAvatarEvents&> AvatarRawChanged;
  KvSystem::Event<const AvatarSet&> AvatarInitialized;
  KvSystem::Event<const TopicPlayer&> TopicSubscribed, TopicUnsubscribed;
  KvSystem::Event<const MatchingNotification&> Matchmaked;

  /// Until the answer is disposed, or this client.
  std::shared_ptr<KvSystem::IDisposable> Register(std::shared_ptr<IErrorHandler> errorHandler);

  bool IsCreated() const { return f_handle.has_value(); }
  /// Logged in. A connection that breaks is noticed by the next call, which ends as `RejectedByClient`.
  bool IsConnected() const { return IsCreated() && f_isConnected; }

  Pending<LoginResult> Login(const ServerConfig& serverConfig, const ConnectionConfig& connectionConfig,
                             AuthProvider authProvider, OptionalText authToken = {});
  Done Logout();
  Done Ping();

  Pending<Stage> NewStage(const std::string& stageId, const Option& stageOption = {});
  Pending<Stage> EnterStage(const std::string& stageId, const Option& stageOption = {}, const OptionalText& passphrase = {},
                            bool create = true);
  Pending<Stage> EnterUniqueStage(const std::string& stageId, const Option& stageOption, const OptionalText& passphrase,
                                  bool create);
  Pending<Stage> MoveStage(const std::string& stageId, const Option& stageOption = {}, const OptionalText& passphrase = {},
                           bool create = true);
  Pending<Stage> ReserveStage(const std::string& stageId, const Option& stageOption = {}, const OptionalText& passphrase = {},
                              bool create = true);
  Done LeaveStage();
  Pending<StageOption> GetStageOption();
  Done SetStageOption(const StageOption& stageOption);
  Pending<StageSet> GetStages(AreaType areaType, const OptionalText& stageId, const Option& stageOption = {},
                              uint32_t limit = ClientDefaults::GetStagesDefaultLimit);
  Pending<StageWithServerSet> GetStagesInWorld(const Texts& stagePath, const Option& stageOption, uint32_t limit);

  /// The opponent is told later, by `Matchmaked`.
  Pending<MatchRequestResult> StartMatchmaking(const MatchRequest& matchRequest, uint32_t timeout);
  Done CancelMatchmaking(const std::string& matchRequestId);

  Done Broadcast(const std::string& stageId, BroadcastAreaType areaType, std::span<const uint8_t> buffer, int32_t eventType);
  Done Unicast(const std::string& playerId, std::span<const uint8_t> buffer, int32_t eventType);
  Done Publish(const std::string& topicId, std::span<const uint8_t> buffer, int32_t eventType);
  Done Subscribe(const std::string& topicId);
  Done Unsubscribe(const std::string& topicId);
  Pending<PlayerSet> GetPlayersInTopic(const std::string& topicId);

  /// What others have sent, oldest first.
  bool CanReceive() const { return !f_queue.empty(); }
  /// An empty event when there is none.
  Event Receive();

  Pending<PlayerSet> GetPlayers(AreaType areaType);
  Pending<PlayerOption> GetPlayerOption();
  Done SetPlayerOption(const PlayerOption& playerOption);

  Pending<Avatar> NewAvatar(const std::string& avatarId, int32_t x, int32_t y);
  Done DeleteAvatar(const Handle& handle);
  Done MoveAvatar(const Handle& handle, int32_t x, int32_t y);
  Pending<Avatar> GetAvatar(const HandleOrId& avatar);
  Pending<AvatarSet> GetAvatars(int32_t limit);

  Pending<MetadataMap> GetObjectMetadata(const HandleOrId& object, const std::optional<Texts>& metadataKeys);
  Pending<ObjectMetadataMap> GetObjectMetadatas(ObjectType objectType, const Texts& objectIds,
                                                const std::optional<Texts>& metadataKeys);
  Done SetObjectMetadata(const HandleOrId& object, const MetadataMap& map, bool create);
  Done DeleteObjectMetadata(const HandleOrId& object, const std::optional<Texts>& metadataKeys);

  Done SemOpen(const std::string& semId, uint32_t value = 1);
  Done SemClose(const std::string& semId);
  Done SemPost(const std::string& semId);
  Done SemTryWait(const std::string& semId);
  Done MutexInit(const std::string& semId);
  Done MutexTryLock(const std::string& semId);
  Done MutexUnlock(const std::string& semId);
  Done MutexDestroy(const std::string& semId);

  /// These throw std::logic_error before the client is created.
  Statistics GetStatistics() const;
  Statistics GetAndResetStatistics();
  EmulationProfile GetEmulationProfile() const;
  bool SetEmulationProfile(const EmulationProfile& profile);

 private:
  using Operation = kelo::protocol::Operation;

  void OnCreated(int64_t handle);
  void OnNotified(int64_t handle, const kelo::protocol::Notification& notification);
  /// At once, or as soon as the client is created.
  void Start(IRequest& request, std::function<void()> call);
  void End(IRequest& request, Operation operation, Status status);
  template <class T = EmptyResponse, class Write>
  Pending<T> Call(Operation operation, Write write);
  Done Call(Operation operation);
  Done Call(Operation operation, const std::string& name);
  Pending<Stage> Enter(Operation operation, const std::string& stageId, const Option& stageOption, const OptionalText& passphrase,
                       bool create);
  int64_t ExistingHandle() const;

  std::vector<std::shared_ptr<KvSystem::IDisposable>> f_errorDisposer;
  std::optional<int64_t> f_handle;
  /// The one that made the handle. A restart of the game brings another.
  engine::Ref<Native::KeloManager> f_manager;
  bool f_isConnected = false, f_isDisposed = false;
  RequestSet f_requests;
  std::vector<std::function<void()>> f_waiting;
  std::deque<Event> f_queue;
  Internal::AvatarEventConverter f_avatarEventConverter;
  engine::OrderedMap<Operation, Measured> f_managedOperationStatistics;
  int f_notified = 0, f_received = 0;
};

}  // namespace Kelo
