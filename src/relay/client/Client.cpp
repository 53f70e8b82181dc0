#include "relay/client/Client.h"

#include "engine/Delegate.h"
#include "relay/Messages.h"
#include "relay/OperationBuilder.h"
#include "relay/OperationResultParser.h"
#include "relay/client/KELODispatcher.h"
#include "relay/client/KeloManager.h"

namespace Kelo {

using kelo::protocol::NotificationBody;
using Native::KeloManager;
using Parser::OperationBuilder;
using Parser::OperationResultParser;
using Operation = kelo::protocol::Operation;

Client::Client(const ClientConfig& clientConfig, std::shared_ptr<IErrorHandler> errorHandler) {
  KeloManager::Create(clientConfig, [client = engine::Ref(this)](int64_t handle) {
    if (client && !client->f_isDisposed) client->OnCreated(handle);
    else KeloManager::Dispose(handle);
  });
  if (errorHandler) Register(std::move(errorHandler));
}

void Client::OnCreated(int64_t handle) {
  f_handle = handle;
  f_manager = &KeloManager::Instance();
  const auto received = [this](int64_t receiver, const kelo::protocol::Event& event) {
    if (receiver != f_handle) return;
    f_queue.push_back({ToBytes(event.body()), ToText(event.sender_id()), BroadcastAreaType(event.area_type()),
                       ToText(event.channel_id()), EventChannelType(event.channel_type()), event.event_type()});
  };
  const auto notified = [this](int64_t receiver, const kelo::protocol::Notification& notification) {
    OnNotified(receiver, notification);
  };
  f_received = f_manager->EventReceived.Add(engine::Delegate<void(int64_t, const kelo::protocol::Event&)>::Weak(this, received));
  f_notified =
      f_manager->Notified.Add(engine::Delegate<void(int64_t, const kelo::protocol::Notification&)>::Weak(this, notified));
  for (const auto& call : std::exchange(f_waiting, {})) call();
}

void Client::Dispose() {
  f_isDisposed = true;
  for (const auto& registration : std::exchange(f_errorDisposer, {})) registration->Dispose();
  if (f_manager) {
    f_manager->EventReceived.Remove(f_received);
    f_manager->Notified.Remove(f_notified);
    KeloManager::Dispose(*f_handle);
  }
  f_handle.reset();
  f_waiting.clear();
  f_requests.Clear(Status::CanceledByClient);
}

std::shared_ptr<KvSystem::IDisposable> Client::Register(std::shared_ptr<IErrorHandler> errorHandler) {
  return f_errorDisposer.emplace_back(KeloManager::Register(std::move(errorHandler)));
}

void Client::OnNotified(int64_t handle, const kelo::protocol::Notification& notification) {
  const auto raise = [&](auto& event, const auto& payload) {
    if (payload) event.Raise(*payload);
  };
  const auto type = notification.body_type();
  // Topics are told to every client of this game.
  if (type == NotificationBody::TopicSubscribeNotification) {
    return raise(TopicSubscribed, OperationResultParser::GetTopicSubscribeNotification(notification));
  }
  if (type == NotificationBody::TopicUnsubscribeNotification) {
    return raise(TopicUnsubscribed, OperationResultParser::GetTopicUnsubscribeNotification(notification));
  }
  if (handle != f_handle) return;
  if (type == NotificationBody::PlayerLeftStage) {
    raise(PlayerLeftStage, OperationResultParser::GetPlayerLeftStageNotification(notification));
  } else if (type == NotificationBody::PlayerLogout) {
    raise(PlayerLogout, OperationResultParser::GetPlayerLogoutNotification(notification));
  } else if (type == NotificationBody::MatchmakingNotification) {
    raise(Matchmaked, OperationResultParser::GetMatchmakingNotification(notification));
  } else if (type == NotificationBody::AvatarArray) {
    const auto avatars = OperationResultParser::GetAvatars(notification);
    if (avatars) f_avatarEventConverter.OnInitialized(*avatars);
    raise(AvatarInitialized, avatars);
  } else if (type == NotificationBody::AvatarEvents) {
    if (const auto moves = OperationResultParser::GetAvatarEventsNotification(notification)) {
      const auto positions = f_avatarEventConverter.OnChanged(*moves);
      const engine::Ref alive(this);
      AvatarRawChanged.Raise(*moves);
      if (alive) AvatarChanged.Raise(positions);
    }
  }
}

Event Client::Receive() {
  if (f_queue.empty()) return {};
  Event event = std::move(f_queue.front());
  f_queue.pop_front();
  return event;
}

// Calls

void Client::Start(IRequest& request, std::function<void()> call) {
  if (f_isDisposed) f_requests.BeDone(request, Status::CanceledByClient);
  else if (f_handle) call();
  else f_waiting.push_back(std::move(call));
}

void Client::End(IRequest& request, Operation operation, Status status) {
  const engine::Ref alive(this);
  const double time = f_requests.BeDone(request, status);
  if (alive) f_managedOperationStatistics[operation].Add(time);
}

template <class T, class Write>
Client::Pending<T> Client::Call(Operation operation, Write write, std::optional<T> (*read)(const kelo::protocol::RpcResponse&)) {
  auto request = f_requests.Create<T>();
  using Answered = engine::Delegate<void(Status, const kelo::protocol::RpcResponse*)>;
  const auto answered = Answered::Weak(this, [=, this](Status status, const kelo::protocol::RpcResponse* response) {
    if (response) request->Response = read(*response);
    End(*request, operation, response && !request->Response ? Status::InvalidMessage : status);
  });
  Start(*request, [=, this] { KeloManager::Operate(*f_handle, write, answered); });
  return request;
}

template <class Write>
Client::Done Client::Call(Operation operation, Write write) {
  return Call<EmptyResponse>(operation, write,
                             [](const kelo::protocol::RpcResponse&) { return std::make_optional<EmptyResponse>(); });
}

Client::Done Client::Call(Operation operation) {
  return Call(operation, [=](OperationBuilder& builder) { return builder.Create(operation); });
}

Client::Done Client::Call(Operation operation, const std::string& name) {
  return Call(operation, [=](OperationBuilder& builder) { return builder.Create(operation, name); });
}

Client::Pending<LoginResult> Client::Login(const ServerConfig& serverConfig, const ConnectionConfig& connectionConfig,
                                           AuthProvider authProvider, OptionalText authToken) {
  if (authProvider == AuthProvider::Tallisk && !authToken) authToken = "";
  auto request = f_requests.Create<LoginResult>();
  using Answered = engine::Delegate<void(Status, std::optional<LoginResult>)>;
  const auto answered = Answered::Weak(this, [=, this](Status status, const std::optional<LoginResult>& result) {
    request->Response = result;
    if (status == Status::Success) f_isConnected = true;
    End(*request, Operation::Login, status);
  });
  Start(*request,
        [=, this] { KeloManager::Login(*f_handle, serverConfig, connectionConfig, authProvider, authToken, answered); });
  return request;
}

Client::Done Client::Logout() {
  auto request = Call(Operation::Logout);
  request->Done.Add(engine::Delegate<void(IRequest&)>::Weak(this, [this](IRequest&) { f_isConnected = false; }));
  return request;
}

Client::Done Client::Ping() { return Call(Operation::Ping); }

Client::Pending<Stage> Client::NewStage(const std::string& stageId, const Option& stageOption) {
  return Call<Stage>(
      Operation::NewStage, [=](OperationBuilder& builder) { return builder.CreateNewStage(stageId, stageOption); },
      &OperationResultParser::GetStage);
}

Client::Pending<Stage> Client::Enter(Operation operation, const std::string& stageId, const Option& stageOption,
                                     const OptionalText& passphrase, bool create) {
  return Call<Stage>(
      operation,
      [=](OperationBuilder& builder) { return builder.CreateEnterStage(operation, stageId, stageOption, passphrase, create); },
      &OperationResultParser::GetStage);
}

Client::Pending<Stage> Client::EnterStage(const std::string& stageId, const Option& stageOption, const OptionalText& passphrase,
                                          bool create) {
  return Enter(Operation::EnterStage, stageId, stageOption, passphrase, create);
}
Client::Pending<Stage> Client::EnterUniqueStage(const std::string& stageId, const Option& stageOption,
                                                const OptionalText& passphrase, bool create) {
  return Enter(Operation::EnterUniqueStage, stageId, stageOption, passphrase, create);
}
Client::Pending<Stage> Client::ReserveStage(const std::string& stageId, const Option& stageOption, const OptionalText& passphrase,
                                            bool create) {
  return Enter(Operation::ReserveStage, stageId, stageOption, passphrase, create);
}
Client::Pending<Stage> Client::MoveStage(const std::string& stageId, const Option& stageOption, const OptionalText& passphrase,
                                         bool create) {
  return Call<Stage>(
      Operation::MoveStage,
      [=](OperationBuilder& builder) { return builder.CreateMoveStage(stageId, stageOption, passphrase, create); },
      &OperationResultParser::GetStage);
}

Client::Done Client::LeaveStage() { return Call(Operation::LeaveStage); }

Client::Pending<StageOption> Client::GetStageOption() {
  return Call<StageOption>(
      Operation::GetStageOption, [](OperationBuilder& builder) { return builder.Create(Operation::GetStageOption); },
      &OperationResultParser::GetStageOption);
}
Client::Done Client::SetStageOption(const StageOption& stageOption) {
  return Call(Operation::SetStageOption, [=](OperationBuilder& builder) { return builder.CreateSetStageOption(stageOption); });
}
Client::Pending<StageSet> Client::GetStages(AreaType areaType, const OptionalText& stageId, const Option& stageOption,
                                            uint32_t limit) {
  return Call<StageSet>(
      Operation::GetStages,
      [=](OperationBuilder& builder) { return builder.CreateGetStages(areaType, stageId, stageOption, limit); },
      &OperationResultParser::GetStageSet);
}
Client::Pending<StageWithServerSet> Client::GetStagesInWorld(const Texts& stagePath, const Option& stageOption, uint32_t limit) {
  return Call<StageWithServerSet>(
      Operation::GetStagesInWorld,
      [=](OperationBuilder& builder) { return builder.CreateGetStagesInWorld(stagePath, stageOption, limit); },
      &OperationResultParser::GetStageWithServerSet);
}

Client::Pending<MatchRequestResult> Client::StartMatchmaking(const MatchRequest& matchRequest, uint32_t timeout) {
  return Call<MatchRequestResult>(
      Operation::StartMatchmaking,
      [=](OperationBuilder& builder) { return builder.CreateStartMatchmaking(matchRequest, timeout); },
      &OperationResultParser::GetMatchRequestResult);
}
Client::Done Client::CancelMatchmaking(const std::string& matchRequestId) {
  return Call(Operation::CancelMatchmaking, matchRequestId);
}

Client::Done Client::Broadcast(const std::string& stageId, BroadcastAreaType areaType, std::span<const uint8_t> buffer,
                               int32_t eventType) {
  return Call(Operation::Broadcast, [=, body = Bytes(buffer.begin(), buffer.end())](OperationBuilder& builder) {
    return builder.CreateBroadcast(stageId, areaType, body, eventType);
  });
}
Client::Done Client::Unicast(const std::string& playerId, std::span<const uint8_t> buffer, int32_t eventType) {
  return Call(Operation::Unicast, [=, body = Bytes(buffer.begin(), buffer.end())](OperationBuilder& builder) {
    return builder.CreateUnicast(playerId, body, eventType);
  });
}
Client::Done Client::Publish(const std::string& topicId, std::span<const uint8_t> buffer, int32_t eventType) {
  return Call(Operation::Publish, [=, body = Bytes(buffer.begin(), buffer.end())](OperationBuilder& builder) {
    return builder.CreatePublish(topicId, body, eventType);
  });
}
Client::Done Client::Subscribe(const std::string& topicId) { return Call(Operation::Subscribe, topicId); }
Client::Done Client::Unsubscribe(const std::string& topicId) { return Call(Operation::Unsubscribe, topicId); }
Client::Pending<PlayerSet> Client::GetPlayersInTopic(const std::string& topicId) {
  return Call<PlayerSet>(
      Operation::GetPlayersInTopic,
      [=](OperationBuilder& builder) { return builder.Create(Operation::GetPlayersInTopic, topicId); },
      &OperationResultParser::GetPlayers);
}

Client::Pending<PlayerSet> Client::GetPlayers(AreaType areaType) {
  return Call<PlayerSet>(
      Operation::GetPlayers, [=](OperationBuilder& builder) { return builder.CreateGetPlayers(areaType); },
      &OperationResultParser::GetPlayers);
}
Client::Pending<PlayerOption> Client::GetPlayerOption() {
  return Call<PlayerOption>(
      Operation::GetPlayerOption, [](OperationBuilder& builder) { return builder.Create(Operation::GetPlayerOption); },
      &OperationResultParser::GetPlayerOption);
}
Client::Done Client::SetPlayerOption(const PlayerOption& playerOption) {
  return Call(Operation::SetPlayerOption, [=](OperationBuilder& builder) { return builder.CreateSetPlayerOption(playerOption); });
}

Client::Pending<Avatar> Client::NewAvatar(const std::string& avatarId, int32_t x, int32_t y) {
  return Call<Avatar>(
      Operation::NewAvatar, [=](OperationBuilder& builder) { return builder.CreateNewAvatar(avatarId, x, y); },
      &OperationResultParser::GetAvatar);
}
Client::Done Client::DeleteAvatar(const Handle& handle) {
  return Call(Operation::DeleteAvatar, [=](OperationBuilder& builder) { return builder.CreateDeleteAvatar(handle); });
}
Client::Done Client::MoveAvatar(const Handle& handle, int32_t x, int32_t y) {
  return Call(Operation::MoveAvatar, [=](OperationBuilder& builder) { return builder.CreateMoveAvatar(handle, x, y); });
}
Client::Pending<Avatar> Client::GetAvatar(const HandleOrId& avatar) {
  return Call<Avatar>(
      Operation::GetAvatar, [=](OperationBuilder& builder) { return builder.CreateGetAvatar(avatar); },
      &OperationResultParser::GetAvatar);
}
Client::Pending<AvatarSet> Client::GetAvatars(int32_t limit) {
  return Call<AvatarSet>(
      Operation::GetAvatars, [=](OperationBuilder& builder) { return builder.CreateGetAvatars(limit); },
      &OperationResultParser::GetAvatars);
}

Client::Pending<MetadataMap> Client::GetObjectMetadata(const HandleOrId& object, const std::optional<Texts>& metadataKeys) {
  return Call<MetadataMap>(
      Operation::GetObjectMetadata,
      [=](OperationBuilder& builder) { return builder.CreateGetObjectMetadata(object, metadataKeys); },
      &OperationResultParser::GetMetadata);
}
Client::Pending<ObjectMetadataMap> Client::GetObjectMetadatas(ObjectType objectType, const Texts& objectIds,
                                                              const std::optional<Texts>& metadataKeys) {
  return Call<ObjectMetadataMap>(
      Operation::GetObjectMetadatas,
      [=](OperationBuilder& builder) { return builder.CreateGetObjectMetadatas(objectType, objectIds, metadataKeys); },
      &OperationResultParser::GetObjectMetadatas);
}
Client::Done Client::SetObjectMetadata(const HandleOrId& object, const MetadataMap& map, bool create) {
  return Call(Operation::SetObjectMetadata,
              [=](OperationBuilder& builder) { return builder.CreateSetObjectMetadata(object, map, create); });
}
Client::Done Client::DeleteObjectMetadata(const HandleOrId& object, const std::optional<Texts>& metadataKeys) {
  return Call(Operation::DeleteObjectMetadata,
              [=](OperationBuilder& builder) { return builder.CreateDeleteObjectMetadata(object, metadataKeys); });
}

Client::Done Client::SemOpen(const std::string& semId, uint32_t value) {
  return Call(Operation::SemOpen, [=](OperationBuilder& builder) { return builder.CreateSemOpen(semId, value); });
}
Client::Done Client::SemClose(const std::string& semId) { return Call(Operation::SemClose, semId); }
Client::Done Client::SemPost(const std::string& semId) { return Call(Operation::SemPost, semId); }
Client::Done Client::SemTryWait(const std::string& semId) { return Call(Operation::SemTryWait, semId); }
Client::Done Client::MutexInit(const std::string& semId) { return Call(Operation::MutexInit, semId); }
Client::Done Client::MutexTryLock(const std::string& semId) { return Call(Operation::MutexTryLock, semId); }
Client::Done Client::MutexUnlock(const std::string& semId) { return Call(Operation::MutexUnlock, semId); }
Client::Done Client::MutexDestroy(const std::string& semId) { return Call(Operation::MutexDestroy, semId); }

// Diagnostics

int64_t Client::ExistingHandle() const {
  if (!f_handle) throw std::logic_error("The client is not created");
  return *f_handle;
}

Statistics Client::GetStatistics() const {
  Statistics statistics = KELODispatcher::GetStatistics(ExistingHandle());
  for (const auto& [operation, times] : f_managedOperationStatistics) statistics.operations[operation].managed_rtt = times;
  return statistics;
}

Statistics Client::GetAndResetStatistics() {
  Statistics statistics = GetStatistics();
  KELODispatcher::ResetStatistics(*f_handle);
  f_managedOperationStatistics = {};
  return statistics;
}

EmulationProfile Client::GetEmulationProfile() const { return KELODispatcher::GetEmulationProfile(ExistingHandle()); }

bool Client::SetEmulationProfile(const EmulationProfile& profile) {
  return KELODispatcher::SetEmulationProfile(ExistingHandle(), profile) == 1;
}

}  // namespace Kelo
