#pragma once

#include "backend/sdk/TalliskError.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace KvSystem {

/// How the game makes itself known to the backend.
struct TalliskLogin {
  enum class ServerMode : int32_t { SANDBOX, PRODUCTION };
  enum class PaymentType : int32_t { MIXED, V1, V2 };

  ServerMode serverMode = ServerMode::SANDBOX;
  /// Decimal. The game tells test builds from the real one by it.
  std::string talliskGameId;
  /// The key of the game's account there.
  std::string talliskCommonKey;
  PaymentType paymentType = PaymentType::MIXED;
};

/// The backend, as its client reaches it. A call with a callback id above 0 is answered once: by the text "7:{…}", sent
/// from any thread as `NotifyOnSuccess` or `NotifyOnError` to the scene object that was named. An error's payload is
/// {"responseCode": 400, "responseBodyJSON": "{\"error_code\": …}"}.
class TalliskLibrary {
 public:
  virtual ~TalliskLibrary() = default;

  /// The one of this world: the service inside this program, with plain files for the tables while `useTallisk` is off;
  /// until somebody sets another.
  static TalliskLibrary& Current();
  static void SetCurrent(std::unique_ptr<TalliskLibrary> library);
  /// The service inside this program, or the server at which it plays.
  static std::unique_ptr<TalliskLibrary> Make();

  /// The payload of an error.
  static std::string ErrorReply(int32_t responseCode, TalliskErrorId id, const engine::Json& detail = nullptr);

  virtual bool Initialize(const TalliskLogin& login) = 0;
  virtual void SetCallbackReceiverName(std::string name) = 0;
  /// Answers the id of the call; 0 when it cannot be cancelled.
  virtual int32_t Call(std::string_view entry, int32_t callbackId, const std::string& json) = 0;
  virtual void CancelAPICall(int32_t callId) {}
  virtual std::string GetConnectingGameId() const = 0;
  virtual void SetActiveGameId(std::string gameId) {}
  /// The game begins, or begins anew: all that it knows of its player comes from now on.
  virtual void Begin() {}
  /// Once a frame.
  virtual void Advance() {}
  /// Where players meet who have this backend: "enet://192.168.1.20:47100". Empty: wherever the game looks by itself.
  virtual std::string GetRelayUrl() const { return {}; }
  virtual void Pause() {}
  virtual void Resume() {}
  virtual void Finish() {}
};

}  // namespace KvSystem
