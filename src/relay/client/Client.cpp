/*
 * Offers the game one asynchronous call for each relay operation, and passes on what the server
 * sends unasked. A call makes a request in f_requests and goes through Start, which sends it, or
 * keeps it in f_waiting until KeloManager has given the client its handle. The answer is read into
 * a record and reaches End, which ends the request and counts its time. Notifications become
 * events in OnNotified, while messages from other players stay in f_queue until Receive takes
 * them. After Dispose, new calls are cancelled at once.
 */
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
  // The client may be gone or disposed by the time the handle arrives, hence the Ref instead of a
  // bare pointer. The handle is then given back here, since no client would ever dispose of it.
  KeloManager::Create(clientConfig, [client = engine::Ref(this)](int64_t handle) {
    if (client && !client->f_isDisposed) client->OnCreated(handle);
    else KeloManager::Dispose(handle);
  });
  if (errorHandler) Register(std::move(errorHandler));
}

void Client::OnCreated(int64_t handle) {
  // Has to be set before the waiting calls run below, because each of them reads it.
  f_handle = handle;
  f_manager = &KeloManager::Instance();
  const auto received = [this](int64_t receiver, const kelo::protocol::Event& event) {
    // The manager raises this event for the handles of all clients, so each client picks out its
    // own.
    if (receiver != f_handle) return;
    // Everything is copied into a record, because the message is only lent for this call and
    // Receive may come much later.
    f_queue.push_back({ToBytes(event.body()), ToText(event.sender_id()), BroadcastAreaType(event.area_type()),
                       ToText(event.channel_id()), EventChannelType(event.channel_type()), event.event_type()});
  };
  const auto notified = [this](int64_t receiver, const kelo::protocol::Notification& notification) {
    OnNotified(receiver, notification);
  };
  // Both registrations are kept, for Dispose needs them to take the client off the manager again.
  f_received = f_manager->EventReceived.Add(engine::Delegate<void(int64_t, const kelo::protocol::Event&)>::Weak(this, received));
  f_notified =
      f_manager->Notified.Add(engine::Delegate<void(int64_t, const kelo::protocol::Notification&)>::Weak(this, notified));
  // Whoever hears of an answer may end this client, and with it the calls that are left.
  const engine::Ref alive(this);
  // The list is swapped out first, so that a call made by a listener cannot change it during the
  // walk. Such a new call finds the handle set and goes out directly. The handle is checked each
  // time because Dispose empties it while the object itself may live on.
  for (const auto& call : std::exchange(f_waiting, {}))
    if (alive && f_handle) call();
}

void Client::Dispose() {
  // Goes first: a listener that makes a new call during the steps below then gets it cancelled by
  // Start. Otherwise the call would be put into f_waiting, where nothing would ever run it.
  f_isDisposed = true;
  for (const auto& registration : std::exchange(f_errorDisposer, {})) registration->Dispose();
  // Emptying the handle while reading it means that a second Dispose does not give the same handle
  // back twice. A client that never got one has nothing to remove from the manager.
  if (const auto handle = std::exchange(f_handle, {}); handle && f_manager) {
    f_manager->EventReceived.Remove(f_received);
    f_manager->Notified.Remove(f_notified);
    KeloManager::Dispose(*handle);
  }
  f_waiting.clear();
  // Comes last, since those who hear of the cancelled requests may drop this client. No member is
  // touched afterwards.
  f_requests.Clear(Status::CanceledByClient);
}

std::shared_ptr<KvSystem::IDisposable> Client::Register(std::shared_ptr<IErrorHandler> errorHandler) {
  // The same registration is kept here and handed to the caller, so it ends with Dispose at the
  // latest.
  return f_errorDisposer.emplace_back(KeloManager::Register(std::move(errorHandler)));
}

void Client::OnNotified(int64_t handle, const kelo::protocol::Notification& notification) {
  // A payload that could not be read is empty and raises nothing, so listeners get the record
  // itself and never an optional.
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
  // Must stay below the topic cases: a topic notification that names another handle would be
  // dropped here.
  if (handle != f_handle) return;
  if (type == NotificationBody::PlayerLeftStage) {
    raise(PlayerLeftStage, OperationResultParser::GetPlayerLeftStageNotification(notification));
  } else if (type == NotificationBody::PlayerLogout) {
    raise(PlayerLogout, OperationResultParser::GetPlayerLogoutNotification(notification));
  } else if (type == NotificationBody::MatchmakingNotification) {
    raise(Matchmaked, OperationResultParser::GetMatchmakingNotification(notification));
  } else if (type == NotificationBody::AvatarArray) {
    const auto avatars = OperationResultParser::GetAvatars(notification);
    // The list tells where the avatars are, and later moves tell only how far they went. The
    // converter therefore gets the list before anything else happens, even when nobody listens to
    // AvatarInitialized.
    if (avatars) f_avatarEventConverter.OnInitialized(*avatars);
    raise(AvatarInitialized, avatars);
  } else if (type == NotificationBody::AvatarEvents) {
    if (const auto moves = OperationResultParser::GetAvatarEventsNotification(notification)) {
      // Worked out before either event is raised, so the converter has taken in these moves
      // whatever a listener does next.
      const auto positions = f_avatarEventConverter.OnChanged(*moves);
      // A listener of the raw event may drop this client, and AvatarChanged would be gone with it.
      const engine::Ref alive(this);
      AvatarRawChanged.Raise(*moves);
      if (alive) AvatarChanged.Raise(positions);
    }
  }
}

// Takes the oldest message, one for each call, and never waits. With an empty queue the answer is
// an Event of default values: no body, no sender and EventType 0.
Event Client::Receive() {
  if (f_queue.empty()) return {};
  // Moved out before pop_front, which destroys the element that front refers to.
  Event event = std::move(f_queue.front());
  f_queue.pop_front();
  return event;
}

// Calls

void Client::Start(IRequest& request, std::function<void()> call) {
  // On a disposed client the request is done before the caller even receives it, so a listener
  // added to Done afterwards hears nothing. Look at IsDone first.
  if (f_isDisposed) f_requests.BeDone(request, Status::CanceledByClient);
  else if (f_handle) call();
  else f_waiting.push_back(std::move(call));
}

// Ends a request that was answered or failed on its way, and books its time under the operation.
// Requests cancelled by Start or Dispose do not pass through here and leave the statistics as they
// are.
void Client::End(IRequest& request, Operation operation, Status status) {
  // BeDone tells the listeners, who may drop this client. The time is kept in a local, and the
  // statistics are touched only if the client is still there.
  const engine::Ref alive(this);
  const double time = f_requests.BeDone(request, status);
  if (alive) f_managedOperationStatistics[operation].Add(time);
}

namespace {

template <class T>
using Reader = std::optional<T> (*)(const kelo::protocol::RpcResponse&);

// The reader is looked up by its type, so each record type may stand here only once, and a call
// for a type that is not listed does not compile. The last reader gives a value whatever the
// message holds, so a call without a result never ends as InvalidMessage. LoginResult is not
// listed because Login reads its answer another way.
constexpr std::tuple<Reader<Stage>, Reader<StageOption>, Reader<StageSet>, Reader<StageWithServerSet>, Reader<MatchRequestResult>,
                     Reader<PlayerSet>, Reader<PlayerOption>, Reader<Avatar>, Reader<AvatarSet>, Reader<MetadataMap>,
                     Reader<ObjectMetadataMap>, Reader<EmptyResponse>>
    READERS{&OperationResultParser::GetStage,
            &OperationResultParser::GetStageOption,
            &OperationResultParser::GetStageSet,
            &OperationResultParser::GetStageWithServerSet,
            &OperationResultParser::GetMatchRequestResult,
            &OperationResultParser::GetPlayers,
            &OperationResultParser::GetPlayerOption,
            &OperationResultParser::GetAvatar,
            &OperationResultParser::GetAvatars,
            &OperationResultParser::GetMetadata,
            &OperationResultParser::GetObjectMetadatas,
            [](const auto&) { return std::make_optional<EmptyResponse>(); }};

}  // namespace

// Common path of all calls but Login. `write` gets a builder and makes the message with it. It
// runs only when the call is really sent, so it must own everything it uses: the callers capture
// by value for this reason.
template <class T, class Write>
Client::Pending<T> Client::Call(Operation operation, Write write) {
  auto request = f_requests.Create<T>();
  using Answered = engine::Delegate<void(Status, const kelo::protocol::RpcResponse*)>;
  // The callback shares ownership of the request, so there is a place for the answer even if the
  // caller has dropped its pointer.
  const auto answered = Answered::Weak(this, [=, this](Status status, const kelo::protocol::RpcResponse* response) {
    if (response) request->Response = std::get<Reader<T>>(READERS)(*response);
    // An answer that cannot be read as T ends as InvalidMessage, even if it came with Success.
    // When there is no answer at all, the given status stands, for example Timeout.
    End(*request, operation, response && !request->Response ? Status::InvalidMessage : status);
  });
  // The handle is read when this runs and not when it is made. A call that waited thus uses the
  // handle that OnCreated has set in the meantime.
  Start(*request, [=, this] { KeloManager::Operate(*f_handle, write, answered); });
  return request;
}

Client::Done Client::Call(Operation operation) {
  return Call(operation, [=](auto& call) { return call.Create(operation); });
}

// For operations that need one name and nothing else, such as a topic, a semaphore or a match
// request. The name is copied into the closure, as the caller's string may be gone before the call
// is sent.
Client::Done Client::Call(Operation operation, const std::string& name) {
  return Call(operation, [=](auto& call) { return call.Create(operation, name); });
}

Client::Pending<LoginResult> Client::Login(const ServerConfig& serverConfig, const ConnectionConfig& connectionConfig,
                                           AuthProvider authProvider, OptionalText authToken) {
  if (authProvider == AuthProvider::Tallisk && !authToken) authToken = "";
  // Does not use Call, because KeloManager has a login function of its own that takes no builder
  // and hands over a finished LoginResult.
  auto request = f_requests.Create<LoginResult>();
  using Answered = engine::Delegate<void(Status, std::optional<LoginResult>)>;
  const auto answered = Answered::Weak(this, [=, this](Status status, const std::optional<LoginResult>& result) {
    request->Response = result;
    // Set before End, so that a listener of Done already finds the client connected.
    if (status == Status::Success) f_isConnected = true;
    End(*request, Operation::Login, status);
  });
  Start(*request,
        [=, this] { KeloManager::Login(*f_handle, serverConfig, connectionConfig, authProvider, authToken, answered); });
  return request;
}

Client::Done Client::Logout() {
  auto request = Call(Operation::Logout);
  // The status is not looked at: a logout that fails or times out also leaves the client marked as
  // not connected.
  request->Done.Add(engine::Delegate<void(IRequest&)>::Weak(this, [this](IRequest&) { f_isConnected = false; }));
  return request;
}

Client::Done Client::Ping() { return Call(Operation::Ping); }

Client::Pending<Stage> Client::NewStage(const std::string& stageId, const Option& stageOption) {
  return Call<Stage>(Operation::NewStage, [=](auto& call) { return call.CreateNewStage(stageId, stageOption); });
}

// Shared by the three operations that take the same arguments. The operation is used twice: the
// builder gets it for the message, and Call books the time under it. MoveStage has a builder
// function of its own and stays apart.
Client::Pending<Stage> Client::Enter(Operation operation, const std::string& stageId, const Option& stageOption,
                                     const OptionalText& passphrase, bool create) {
  return Call<Stage>(operation,
                     [=](auto& call) { return call.CreateEnterStage(operation, stageId, stageOption, passphrase, create); });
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
  return Call<Stage>(Operation::MoveStage,
                     [=](auto& call) { return call.CreateMoveStage(stageId, stageOption, passphrase, create); });
}

Client::Done Client::LeaveStage() { return Call(Operation::LeaveStage); }

Client::Pending<StageOption> Client::GetStageOption() {
  return Call<StageOption>(Operation::GetStageOption, [](auto& call) { return call.Create(Operation::GetStageOption); });
}
Client::Done Client::SetStageOption(const StageOption& stageOption) {
  return Call(Operation::SetStageOption, [=](auto& call) { return call.CreateSetStageOption(stageOption); });
}
Client::Pending<StageSet> Client::GetStages(AreaType areaType, const OptionalText& stageId, const Option& stageOption,
                                            uint32_t limit) {
  return Call<StageSet>(Operation::GetStages,
                        [=](auto& call) { return call.CreateGetStages(areaType, stageId, stageOption, limit); });
}
Client::Pending<StageWithServerSet> Client::GetStagesInWorld(const Texts& stagePath, const Option& stageOption, uint32_t limit) {
  return Call<StageWithServerSet>(Operation::GetStagesInWorld,
                                  [=](auto& call) { return call.CreateGetStagesInWorld(stagePath, stageOption, limit); });
}

// The answer holds just the id of the match request, which CancelMatchmaking takes. The outcome
// comes later through Matchmaked, and its Match is missing when nobody was found.
Client::Pending<MatchRequestResult> Client::StartMatchmaking(const MatchRequest& matchRequest, uint32_t timeout) {
  return Call<MatchRequestResult>(Operation::StartMatchmaking,
                                  [=](auto& call) { return call.CreateStartMatchmaking(matchRequest, timeout); });
}
Client::Done Client::CancelMatchmaking(const std::string& matchRequestId) {
  return Call(Operation::CancelMatchmaking, matchRequestId);
}

Client::Done Client::Broadcast(const std::string& stageId, BroadcastAreaType areaType, std::span<const uint8_t> buffer,
                               int32_t eventType) {
  // A span owns nothing, so capturing it would keep only a pointer and a length. The bytes are
  // copied now, because the call may wait for the handle while the caller uses its buffer again.
  // Unicast and Publish do the same.
  return Call(Operation::Broadcast, [=, body = Bytes(buffer.begin(), buffer.end())](auto& call) {
    return call.CreateBroadcast(stageId, areaType, body, eventType);
  });
}
Client::Done Client::Unicast(const std::string& playerId, std::span<const uint8_t> buffer, int32_t eventType) {
  return Call(Operation::Unicast, [=, body = Bytes(buffer.begin(), buffer.end())](auto& call) {
    return call.CreateUnicast(playerId, body, eventType);
  });
}
Client::Done Client::Publish(const std::string& topicId, std::span<const uint8_t> buffer, int32_t eventType) {
  return Call(Operation::Publish, [=, body = Bytes(buffer.begin(), buffer.end())](auto& call) {
    return call.CreatePublish(topicId, body, eventType);
  });
}
Client::Done Client::Subscribe(const std::string& topicId) { return Call(Operation::Subscribe, topicId); }
Client::Done Client::Unsubscribe(const std::string& topicId) { return Call(Operation::Unsubscribe, topicId); }
Client::Pending<PlayerSet> Client::GetPlayersInTopic(const std::string& topicId) {
  return Call<PlayerSet>(Operation::GetPlayersInTopic,
                         [=](auto& call) { return call.Create(Operation::GetPlayersInTopic, topicId); });
}

Client::Pending<PlayerSet> Client::GetPlayers(AreaType areaType) {
  return Call<PlayerSet>(Operation::GetPlayers, [=](auto& call) { return call.CreateGetPlayers(areaType); });
}
Client::Pending<PlayerOption> Client::GetPlayerOption() {
  return Call<PlayerOption>(Operation::GetPlayerOption, [](auto& call) { return call.Create(Operation::GetPlayerOption); });
}
Client::Done Client::SetPlayerOption(const PlayerOption& playerOption) {
  return Call(Operation::SetPlayerOption, [=](auto& call) { return call.CreateSetPlayerOption(playerOption); });
}

Client::Pending<Avatar> Client::NewAvatar(const std::string& avatarId, int32_t x, int32_t y) {
  return Call<Avatar>(Operation::NewAvatar, [=](auto& call) { return call.CreateNewAvatar(avatarId, x, y); });
}
// Takes a handle only, as MoveAvatar does. It comes from the Handle field of an Avatar, which is
// optional and has to be checked before use.
Client::Done Client::DeleteAvatar(const Handle& handle) {
  return Call(Operation::DeleteAvatar, [=](auto& call) { return call.CreateDeleteAvatar(handle); });
}
Client::Done Client::MoveAvatar(const Handle& handle, int32_t x, int32_t y) {
  return Call(Operation::MoveAvatar, [=](auto& call) { return call.CreateMoveAvatar(handle, x, y); });
}
Client::Pending<Avatar> Client::GetAvatar(const HandleOrId& avatar) {
  return Call<Avatar>(Operation::GetAvatar, [=](auto& call) { return call.CreateGetAvatar(avatar); });
}
Client::Pending<AvatarSet> Client::GetAvatars(int32_t limit) {
  return Call<AvatarSet>(Operation::GetAvatars, [=](auto& call) { return call.CreateGetAvatars(limit); });
}

// The keys stay optional up to the builder, which can thus tell a missing list from an empty one.
Client::Pending<MetadataMap> Client::GetObjectMetadata(const HandleOrId& object, const std::optional<Texts>& metadataKeys) {
  return Call<MetadataMap>(Operation::GetObjectMetadata,
                           [=](auto& call) { return call.CreateGetObjectMetadata(object, metadataKeys); });
}
// One object type holds for all the ids, so avatars and stages need separate calls. The result is
// grouped by object id.
Client::Pending<ObjectMetadataMap> Client::GetObjectMetadatas(ObjectType objectType, const Texts& objectIds,
                                                              const std::optional<Texts>& metadataKeys) {
  return Call<ObjectMetadataMap>(Operation::GetObjectMetadatas,
                                 [=](auto& call) { return call.CreateGetObjectMetadatas(objectType, objectIds, metadataKeys); });
}
Client::Done Client::SetObjectMetadata(const HandleOrId& object, const MetadataMap& map, bool create) {
  return Call(Operation::SetObjectMetadata, [=](auto& call) { return call.CreateSetObjectMetadata(object, map, create); });
}
Client::Done Client::DeleteObjectMetadata(const HandleOrId& object, const std::optional<Texts>& metadataKeys) {
  return Call(Operation::DeleteObjectMetadata, [=](auto& call) { return call.CreateDeleteObjectMetadata(object, metadataKeys); });
}

Client::Done Client::SemOpen(const std::string& semId, uint32_t value) {
  return Call(Operation::SemOpen, [=](auto& call) { return call.CreateSemOpen(semId, value); });
}
Client::Done Client::SemClose(const std::string& semId) { return Call(Operation::SemClose, semId); }
Client::Done Client::SemPost(const std::string& semId) { return Call(Operation::SemPost, semId); }
// The answer carries no record, so the outcome shows only in StatusCode once the request is done.
// The same goes for MutexTryLock.
Client::Done Client::SemTryWait(const std::string& semId) { return Call(Operation::SemTryWait, semId); }
Client::Done Client::MutexInit(const std::string& semId) { return Call(Operation::MutexInit, semId); }
Client::Done Client::MutexTryLock(const std::string& semId) { return Call(Operation::MutexTryLock, semId); }
Client::Done Client::MutexUnlock(const std::string& semId) { return Call(Operation::MutexUnlock, semId); }
Client::Done Client::MutexDestroy(const std::string& semId) { return Call(Operation::MutexDestroy, semId); }

// Diagnostics

int64_t Client::ExistingHandle() const {
  // Diagnostics answer at once and cannot wait for a handle as calls do, so they throw before
  // OnCreated and after Dispose.
  if (!f_handle) throw std::logic_error("The client is not created");
  return *f_handle;
}

Statistics Client::GetStatistics() const {
  Statistics statistics = KELODispatcher::GetStatistics(ExistingHandle());
  // The dispatcher's numbers are joined with the times this client has measured. An operation the
  // dispatcher has not counted gets a new entry, whose other measurements stay at a count of 0.
  for (const auto& [operation, times] : f_managedOperationStatistics) statistics.operations[operation].managed_rtt = times;
  return statistics;
}

Statistics Client::GetAndResetStatistics() {
  Statistics statistics = GetStatistics();
  // GetStatistics has thrown already if there is no handle, so it can be read here unchecked. Both
  // sources are reset together, or rtt and managed_rtt would cover different spans of time.
  KELODispatcher::ResetStatistics(*f_handle);
  f_managedOperationStatistics = {};
  return statistics;
}

EmulationProfile Client::GetEmulationProfile() const { return KELODispatcher::GetEmulationProfile(ExistingHandle()); }

bool Client::SetEmulationProfile(const EmulationProfile& profile) {
  // The dispatcher answers with a number, and anything but 1 counts as a failure.
  return KELODispatcher::SetEmulationProfile(ExistingHandle(), profile) == 1;
}

}  // namespace Kelo
