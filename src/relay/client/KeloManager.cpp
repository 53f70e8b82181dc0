/*
 * Turns calls into numbered flatbuffers requests for the bundler and brings what comes back to
 * whoever asked or listens. A call passes through PushTask, which stores its callback by number;
 * KeloCallback later finds it by the number in the answer and runs it once. What arrives unasked
 * is raised as events and notifications with the handle it belongs to, or told to the registered
 * error handlers. HandleAwake has to register the callback before answers can be received, and
 * HandleDestroy ends the calls still open with a cancellation.
 */
#include "relay/client/KeloManager.h"

#include "engine/Numbers.h"
#include "framework/Convert.h"
#include "partner/PluginBundler.h"
#include "relay/Messages.h"
#include "relay/OperationBuilder.h"
#include "relay/OperationResultParser.h"
#include "relay/client/KELODispatcher.h"

namespace Kelo::Native {

using KvSystem::Native::PluginBundler;
using Builder = flatbuffers::FlatBufferBuilder;

// Configured spans count in units of 100 nanoseconds, the requests in milliseconds: 50'000'000
// ticks become 5000. The division drops what is left below one millisecond, so 9'999 ticks become
// 0.
constexpr int64_t TICKS_PER_MS = 10'000;

namespace {

/// A newer relay may tell more than this game has learnt.
bool IsKnown(const kelo::protocol::Notification& notification) {
  const auto type = notification.body_type();
  // The flatbuffers verifier lets a union tag beyond its own enum pass, so a checked message can
  // still carry a body of a kind that is unknown here. NONE is refused as well, because then there
  // is no body to hand on.
  return type > kelo::protocol::NotificationBody::NONE && type <= kelo::protocol::NotificationBody::MAX;
}

void TellOfUnknown(const kelo::protocol::Notification& notification, const Bytes& message) {
  std::string hex;
  for (const uint8_t byte : message) hex += (hex.empty() ? "" : "-") + Orvane::Convert::ByteToHex({&byte, 1});
  for (const std::string& line : {"invalid kelo notify received " + engine::ToText(static_cast<int32_t>(notification.body_type())), hex})
    engine::World::Current().reportError(line);
}

}  // namespace

DEFINE_CLASS(KeloManager, KvSystem::GameBehaviour, "KeloManager")

void KeloManager::HandleAwake() {
  Singleton::HandleAwake();
  // The bundler keeps the first callback for good, and may outlive this manager.
  PluginBundler::RegisterCallback(KELODispatcher::kelo_main, [](std::span<const uint8_t> resultData) {
    // The lambda captures nothing and looks the manager up at each answer, since a stored `this`
    // would dangle.
    if (IsInstanceExist()) Instance().KeloCallback(resultData);
  });
  KELODispatcher::kelo_set_ptr(KELODispatcher::kelo_main, KELODispatcher::kelo_done, KELODispatcher::kelo_event);
}

void KeloManager::HandleStart() {
  // The manager comes as a parameter because a coroutine copies its parameters into its frame,
  // while captures stay in the lambda object, which is gone once HandleStart returns. A captured
  // `this` would be read from that dead object after the first wait.
  const auto update = [](KeloManager* manager) -> engine::Routine {
    constexpr float INTERVAL = 0.016f;
    for (;;) {
      manager->Updated.Raise();
      co_yield engine::Wait::Seconds(INTERVAL);
    }
  };
  StartRoutine(update(this));
}

void KeloManager::HandleDestroy() {
  Singleton::HandleDestroy();
  KELODispatcher::kelo_done(nullptr, 0);
  Builder builder(64);
  // One answer serves all open calls: it has no body, so a reporter that looks for one gets null
  // and has only the status to go by.
  builder.Finish(Protocol::CreateBridgeResponse(builder, 0, {}, 0, Protocol::BridgeStatus::CanceledByClient));
  const auto& canceled = *flatbuffers::GetRoot<Protocol::BridgeResponse>(builder.GetBufferPointer());
  // The dictionary is emptied before the first reporter runs. A reporter that makes a new call
  // would otherwise add to the map this loop walks, and its call would be cancelled in the same
  // pass.
  for (const auto& [callId, reporter] : std::exchange(f_reporterDictionary, {})) reporter(canceled);
}

namespace {

template <class Table>
constexpr Protocol::BridgeRequestBody TypeOf(flatbuffers::Offset<Table>) {
  // The union tag follows from the type of the offset at compile time, so tag and body of a
  // request cannot disagree.
  return Protocol::BridgeRequestBodyTraits<Table>::enum_value;
}

}  // namespace

// Calls

template <class Build>
uint64_t KeloManager::PushTask(const Build& build, Reporter reporter) {
  auto& manager = Instance();
  // Numbers start at 1, which leaves 0 free to mean a refused call. A refused call still uses up
  // its number: if 7 is refused, the next call is 8.
  const uint64_t callId = ++manager.f_currentSeqNumber;
  Builder builder(256);
  // The body has to be finished before the request around it is begun, since flatbuffers cannot
  // build one table inside another.
  const auto body = build(builder);
  // Leaving before the reporter is stored drops it uncalled; otherwise it would wait for an answer
  // that cannot come.
  if (body.IsNull()) return 0;
  const auto message = FinishMessage(builder, Protocol::CreateBridgeRequest(builder, callId, TypeOf(body), body.Union()));
  if (reporter) manager.f_reporterDictionary[callId] = std::move(reporter);
  // At the end of the program there may be none any more.
  if (PluginBundler::IsInstanceExist()) PluginBundler::PushTask(KELODispatcher::kelo_main, message);
  return callId;
}

uint64_t KeloManager::Create(const ClientConfig& clientConfig, std::function<void(int64_t)> callback) {
  return PushTask(
      [&](Builder& builder) {
        return Protocol::CreateCreateRequest(builder, clientConfig.HeartbeatInterval.ticks / TICKS_PER_MS,
                                             clientConfig.ConnectionTimeout.ticks / TICKS_PER_MS);
      },
      [callback = std::move(callback)](const Protocol::BridgeResponse& answer) {
        // The callback depends on the body, not on the status: an answer without a CreateResponse
        // has no handle to give and is passed over.
        if (const auto* created = answer.body_as_CreateResponse()) callback(created->handle());
      });
}

uint64_t KeloManager::Dispose(int64_t handle) {
  return PushTask([&](Builder& builder) { return Protocol::CreateDisposeRequest(builder, handle); });
}

uint64_t KeloManager::Login(int64_t handle, const ServerConfig& serverConfig, const ConnectionConfig& connectionConfig,
                            AuthProvider authProvider, const std::optional<std::string>& authToken,
                            std::function<void(Status, std::optional<LoginResult>)> callback) {
  return PushTask(
      [&](Builder& builder) {
        // A missing token leaves its field out of the request, while an empty one is sent as an
        // empty string, so the two stay distinct.
        return Protocol::CreateLoginRequestDirect(
            builder, handle, serverConfig.Address.c_str(), serverConfig.Port, connectionConfig.PlayerId.c_str(),
            connectionConfig.AppId.c_str(), kelo::protocol::AuthProvider(authProvider), authToken ? authToken->c_str() : nullptr);
      },
      [callback = std::move(callback)](const Protocol::BridgeResponse& answer) {
        const auto status = Status(answer.status());
        const auto* login = status == Status::Success ? answer.body_as_LoginResponse() : nullptr;
        // Success without a login body is turned into InvalidMessage, so a caller that sees
        // Success need not expect an empty result.
        if (login) callback(status, Parser::OperationResultParser::GetLoginResult(*login));
        else callback(status == Status::Success ? Status::InvalidMessage : status, {});
      });
}

uint64_t KeloManager::Operate(int64_t handle, const Write& write, Answered callback) {
  // The callback is copied into the reporter, not moved, because the refusal below needs it too.
  // PushTask drops the reporter when it returns 0, so the two never both run.
  const uint64_t callId = PushTask(
      [&](Builder& builder) {
        Parser::OperationBuilder operations(builder);
        const auto request = write(operations);
        // A null request passes through as a null body, which makes PushTask refuse the call.
        return request.IsNull() ? 0 : Protocol::CreateKeloRequest(builder, handle, request);
      },
      [callback](const Protocol::BridgeResponse& answer) {
        const auto status = Status(answer.status());
        if (status != Status::Success) return callback(status, nullptr);
        // The relay's own message lies inside, at any address.
        const auto* inner = answer.body_as_KeloResponse();
        // `response` will point into these bytes, so it is valid only until the callback returns.
        // Whoever needs its content longer must copy it.
        const Bytes bytes = inner ? ToBytes(inner->body()) : Bytes();
        const auto* message = CheckedMessage<kelo::protocol::Message>(bytes);
        const auto* response = message ? message->body_as_RpcResponse() : nullptr;
        callback(response ? status : Status::InvalidMessage, response);
      });
  if (callId == 0) callback(Status::InvalidMessage, nullptr);
  return callId;
}

uint64_t KeloManager::Receive(int64_t handle, std::function<void()> callback) {
  // The answer is not looked at, so the callback also runs when the call was cancelled.
  return PushTask([&](Builder& builder) { return Protocol::CreateReceiveRequest(builder, handle); },
                  [callback = std::move(callback)](const Protocol::BridgeResponse&) { callback(); });
}

uint64_t KeloManager::UvRun() {
  // Without a reporter nothing is stored, and KeloCallback passes over the answer because it finds
  // no entry for its number.
  return PushTask([](Builder& builder) { return Protocol::CreateUvRunRequest(builder); }, {});
}

uint64_t KeloManager::CreateServerDirectory(const ServerDirectoryConfig& config, std::function<void(int64_t)> callback) {
  return PushTask(
      [&](Builder& builder) {
        return Protocol::CreateCreateServerDirectoryRequestDirect(builder, config.BaseUrl.c_str(), config.AppId.c_str(),
                                                                  config.RequestTimeout);
      },
      [callback = std::move(callback)](const Protocol::BridgeResponse& answer) {
        if (const auto* created = answer.body_as_CreateServerDirectoryResponse()) callback(created->handle());
      });
}

uint64_t KeloManager::StageServerList(int64_t handle,
                                      std::function<void(std::optional<std::vector<StageServer>>, int32_t)> callback) {
  return PushTask([&](Builder& builder) { return Protocol::CreateStageServerListRequest(builder, handle); },
                  [callback = std::move(callback)](const Protocol::BridgeResponse& answer) {
                    const auto* list = answer.body_as_StageServerListResponse();
                    // A list brings the directory's own status, even a failed one. Without a list
                    // the bridge's status decides: a cancellation is told as such, and anything
                    // else, including success with the wrong body, counts as BrokenResponse.
                    const auto status = list ? ServerDirectoryError(list->status())
                                        : answer.status() == Protocol::BridgeStatus::CanceledByClient
                                            ? ServerDirectoryError::CanceledByClient
                                            : ServerDirectoryError::BrokenResponse;
                    if (status != ServerDirectoryError::Success) return callback({}, static_cast<int32_t>(status));
                    std::vector<StageServer> servers;
                    ForEach(list->servers(), [&](const Protocol::StageServer& each) {
                      servers.push_back({ToText(each.host()), each.port(), each.num_users(), each.max_connections()});
                    });
                    callback(std::move(servers), static_cast<int32_t>(status));
                  });
}

uint64_t KeloManager::DisposeServerDirectory(int64_t handle) {
  return PushTask([&](Builder& builder) { return Protocol::CreateDisposeServerDirectoryRequest(builder, handle); });
}

// What comes back

void KeloManager::KeloCallback(std::span<const uint8_t> resultData) {
  // The reporters and listeners below get references into this copy. They must not keep them, as
  // it ends with this method.
  const Bytes bytes(resultData.begin(), resultData.end());
  const auto* message = CheckedMessage<Protocol::PluginBundlerMessage>(bytes);
  if (!message) return;
  if (const auto* answer = message->body_as_BridgeResponse()) {
    // The entry leaves the dictionary before its reporter runs, so a second answer with the same
    // number finds nothing, and the reporter is free to make new calls. The extracted node keeps
    // the function alive meanwhile.
    auto reporter = f_reporterDictionary.extract(answer->call_id());
    if (reporter) reporter.mapped()(*answer);
  } else if (const auto* error = message->body_as_BridgeError()) {
    DispatchError(*error);
  } else if (const auto* received = message->body_as_BridgeEvent()) {
    ForEach(received->events(), [&](const auto& event) { EventReceived.Raise(received->handle(), event); });
  } else if (const auto* told = message->body_as_BridgeMessage()) {
    ForEach(told->messages(), [&](const Protocol::KeloMessage& each) {
      // Each message is a buffer of its own inside the outer one, so the check of the outer says
      // nothing about it. One that fails is reported, and the loop goes on with the next.
      const Bytes inner = ToBytes(each.body());
      const auto* wire = CheckedMessage<kelo::protocol::Message>(inner);
      const auto* notification = wire ? wire->body_as_Notification() : nullptr;
      if (notification != nullptr && !IsKnown(*notification)) TellOfUnknown(*notification, inner);
      else if (notification != nullptr) Notified.Raise(told->handle(), *notification);
      else
        engine::World::Current().reportError(std::string("Receive invalid bridgemesage") +
                                             (wire ? kelo::protocol::EnumNameMessageBody(wire->body_type()) : ""));
    });
  } else if (message->body_as_BridgeNotify()) {
    engine::World::Current().reportError("BridgeNotify is obsolute.");
  } else {
    engine::World::Current().reportError("invalid kelo bridge message received");
  }
}

std::shared_ptr<KvSystem::IDisposable> KeloManager::Register(std::shared_ptr<IErrorHandler> errorHandler) {
  Instance().f_errorHandlers.push_back(errorHandler);
  return KvSystem::SimpleDisposable::Create([errorHandler] {
    if (!IsInstanceExist()) return;
    auto& handlers = Instance().f_errorHandlers;
    // Only the first match goes, so a handler that was registered twice still has one registration
    // left after one of its answers is disposed.
    const auto first = std::ranges::find(handlers, errorHandler);
    if (first != handlers.end()) handlers.erase(first);
  });
}

void KeloManager::DispatchError(const Protocol::BridgeError& error) {
  // The loop walks a copy of the list, because a handler may register or dispose another from
  // within OnError, which would invalidate the iterators. One that is removed meanwhile still
  // hears of this error, and the copied pointers keep it alive.
  const auto tell = [handlers = f_errorHandlers](const auto& each) {
    for (const auto& handler : handlers) handler->OnError(each);
  };
  if (const auto* timeout = error.body_as_KeloSocketTimeoutError()) {
    tell(SocketTimeoutError(ToText(timeout->what())));
  } else if (const auto* content = error.body_as_KeloMessageContentVerifyError()) {
    tell(MessageContentVerifyError(ToBytes(content->view()), ToText(content->what())));
  } else if (const auto* size = error.body_as_KeloTooLargeMessageError()) {
    tell(TooLargeMessageError(size->message_length(), ToText(size->what())));
  } else if (const auto* loop = error.body_as_KeloUvError()) {
    tell(UvError(0, ToText(loop->what())));
  } else if (const auto* general = error.body_as_KeloGeneralException()) {
    // General errors of the library and of the bridge both arrive as a plain runtime_error, so
    // handlers can tell them apart only by the text.
    tell(std::runtime_error(ToText(general->what())));
  } else if (const auto* bridge = error.body_as_BridgeException()) {
    tell(std::runtime_error(ToText(bridge->what())));
  } else {
    engine::World::Current().reportError("invalid kelo bridge error received");
  }
}

}  // namespace Kelo::Native
