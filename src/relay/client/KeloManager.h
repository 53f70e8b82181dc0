#pragma once
#include "partner/Disposable.h"
#include "partner/Singleton.h"
#include "relay/Errors.h"
#include "relay/Records.h"

namespace flatbuffers {
class FlatBufferBuilder;
template <class T>
struct Offset;
}  // namespace flatbuffers
namespace kelo::protocol {
struct Event;
struct Notification;
struct RpcRequest;
struct RpcResponse;
}  // namespace kelo::protocol

namespace Kelo::Parser {
class OperationBuilder;
}

namespace Kelo::Native {

namespace Protocol {
struct BridgeError;
struct BridgeResponse;
}  // namespace Protocol

/// Between the relay's clients and the library that does the traffic. Each call goes out at the end of the frame; its
/// callback comes in a later frame, once. Handles are the library's own names for what it keeps.
class KeloManager : public KvSystem::Singleton<KeloManager> {
 public:
  DECLARE_CLASS()

  using Write = std::function<flatbuffers::Offset<kelo::protocol::RpcRequest>(Parser::OperationBuilder&)>;
  /// There is a response only when the status is `Success`.
  using Answered = std::function<void(Status, const kelo::protocol::RpcResponse*)>;

  /// What others send, by the handle of the client that receives it.
  KvSystem::Event<int64_t, const kelo::protocol::Event&> EventReceived;
  KvSystem::Event<int64_t, const kelo::protocol::Notification&> Notified;
  /// Once a frame, as long as the game's time goes on.
  KvSystem::Event<> Updated;

  // All answer the number of their call.
  static uint64_t Create(const ClientConfig& clientConfig, std::function<void(int64_t handle)> callback);
  static uint64_t Dispose(int64_t handle);
  static uint64_t Login(int64_t handle, const ServerConfig& serverConfig, const ConnectionConfig& connectionConfig,
                        AuthProvider authProvider, const std::optional<std::string>& authToken,
                        std::function<void(Status, std::optional<LoginResult>)> callback);
  /// Any other call of the relay. One that cannot be written has no number, and ends at once as `InvalidMessage`.
  static uint64_t Operate(int64_t handle, const Write& write, Answered callback);
  static uint64_t CreateServerDirectory(const ServerDirectoryConfig& config, std::function<void(int64_t handle)> callback);
  /// The library tells of whatever has come by itself; these only ask it to look.
  static uint64_t Receive(int64_t handle, std::function<void()> callback);
  static uint64_t UvRun();
  /// There are servers only when the status is 200.
  static uint64_t StageServerList(int64_t handle,
                                  std::function<void(std::optional<std::vector<StageServer>>, int32_t status)> callback);
  static uint64_t DisposeServerDirectory(int64_t handle);

  /// Until the answer is disposed. A handler that is registered twice is told twice.
  static std::shared_ptr<KvSystem::IDisposable> Register(std::shared_ptr<IErrorHandler> errorHandler);

  void HandleAwake() override;
  void HandleStart() override;
  void HandleDestroy() override;

 private:
  using Reporter = std::function<void(const Protocol::BridgeResponse&)>;

  /// 0 when `build` refuses.
  template <class Build>
  static uint64_t PushTask(const Build& build, Reporter reporter = {});
  void KeloCallback(std::span<const uint8_t> resultData);
  void DispatchError(const Protocol::BridgeError& error);

  uint64_t f_currentSeqNumber = 0;
  std::map<uint64_t, Reporter> f_reporterDictionary;
  std::vector<std::shared_ptr<IErrorHandler>> f_errorHandlers;
};

}  // namespace Kelo::Native
