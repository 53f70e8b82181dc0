#pragma once

#include "backend/data/Reply.h"
#include "backend/sdk/TalliskCall.h"
#include "partner/TimeFutures.h"

namespace KvSystem {

/// What every answer says beside its own.
struct TalliskResponseBase {
  /// Decimal numbers as texts; empty when the answer does not tell.
  std::string AssetVersion, MasterVersion, RecommendedClientVersion;
  int64_t ServerTimestamp = 0;  ///< Unix seconds
};

/// The backend refused a call.
struct TalliskException : std::runtime_error {
  explicit TalliskException(const TalliskError& error);

  TalliskErrorId ErrorId;
  std::string ErrorCode;
  OptionalText ErrorDescription, ErrorMessage, ErrorExtra;
  /// Whatever else the backend tells of it: an object or null.
  engine::Json Detail;
};

/// No answer came in time.
struct OperationTimeoutException : KvSystemException {
  OperationTimeoutException() : KvSystemException("the backend did not answer in time", KvSystemErrorType::TimeoutError) {}
};

/// What `TalliskApi` does whatever its result.
namespace TalliskApiSteps {
using Reply = std::shared_ptr<const engine::Json>;

/// Sends the call and decodes the answer beside the game; what follows runs on the main thread.
IFuture<Reply> Send(const TalliskCall& call);
void ReadCommon(TalliskResponseBase& response, const engine::Json& reply);
/// Tells the clock, the revisions and whoever listens. `dataStatus` 2 asks for another save.
void Finish(const TalliskResponseBase& response, std::optional<int32_t> dataStatus);
/// What the settings allow.
engine::TimeSpan Timeout();
/// Behind all others that were queued: of player data one thing happens at a time.
IFuture<Empty> Enqueue(std::function<IFuture<Empty>()> start);
}  // namespace TalliskApiSteps

/// One operation of the backend: a call, and how its answer reads. T derives from `TalliskResponseBase` and has a field list,
/// or `parse` makes it. Failures are a `TalliskException`, an `OperationTimeoutException`, or an answer that cannot be read.
template <class T>
class TalliskApi {
 public:
  using Reply = TalliskApiSteps::Reply;
  using Parse = std::function<T(const Reply&)>;

  explicit TalliskApi(TalliskCall call, Parse parse = [](const Reply& reply) { return ReadReply<T>(*reply); })
      : f_call(std::move(call)), f_parse(std::move(parse)) {}

  /// At once, beside whatever else runs.
  IFuture<T> Start() const {
    const auto read = Futures::Select(TalliskApiSteps::Send(f_call), [parse = f_parse](const IFuture<Reply>& sent) {
      const Reply& reply = sent->Result();
      T response = parse(reply);
      TalliskApiSteps::ReadCommon(response, *reply);
      std::optional<int32_t> dataStatus;
      if constexpr (requires { response.DataStatus; }) dataStatus = response.DataStatus;
      TalliskApiSteps::Finish(response, dataStatus);
      return response;
    });
    return Futures::Timeout(read, TalliskApiSteps::Timeout(), []() -> std::exception_ptr {
             return std::make_exception_ptr(OperationTimeoutException());
           })->Start();
  }

  IFuture<T> EnqueueOrStart() const {
    const auto result = std::make_shared<Future<T>>();
    TalliskApiSteps::Enqueue([api = *this, result] {
      const IFuture<T> started = api.Start();
      FutureCompletionSourceEx::From(result, started);
      return Futures::AsEmptyFuture(started);
    });
    return result;
  }

 private:
  TalliskCall f_call;
  Parse f_parse;
};

}  // namespace KvSystem
