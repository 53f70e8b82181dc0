/*
 * Carries a call from its callbacks to a decoded answer. Send turns the two callbacks into one
 * future and parses the text on the thread pool; the TalliskApi template then builds the result,
 * fills in the common fields with ReadCommon and ends with Finish, which hands them to the
 * TransactionManager. Refusals travel through the same future as exceptions.
 */
#include "backend/data/TalliskApi.h"

#include "backend/data/TransactionManager.h"
#include "backend/data/TransactionSetting.h"

namespace KvSystem {

using engine::Json;

TalliskException::TalliskException(const TalliskError& error)
    : runtime_error(error.ErrorCode), ErrorId(error.getErrorId()), ErrorCode(error.ErrorCode) {
  const auto text = [](const Json& json) { return json.IsNull() ? std::nullopt : OptionalText(ReplyText(json)); };
  // Detail that is absent or cannot be parsed ends up as null.
  if (error.ErrorDetailJSON) Detail = Json::Parse(*error.ErrorDetailJSON).value_or(nullptr);
  ErrorDescription = text(Detail["description"]);
  ErrorMessage = text(Detail["message"]);
  ErrorExtra = text(Detail["extra"]);
  if (ErrorMessage) return;
  const auto body = Json::Parse(error.ResponseBodyJSON);
  // The response body is consulted only when the detail gave no message.
  if (body) ErrorMessage = text((*body)["error_detail"]);
}

namespace TalliskApiSteps {

IFuture<Reply> Send(const TalliskCall& call) {
  // Whoever drops the call, or ends with it unanswered, cancels what waits for it.
  const FutureCompletionSource<std::string> sent;
  try {
    call.Send([sent](const std::string& data) { sent.TrySetResult(data); },
              [sent](const TalliskError& error) { sent.TrySetException(std::make_exception_ptr(TalliskException(error))); });
  } catch (...) {
    // A call that throws while it is being sent fails the future like a refusal, so callers have
    // one path for both.
    sent.TrySetException(std::current_exception());
  }
  const auto decoded = Futures::Next(sent.Future, [](const IFuture<std::string>& source) {
    return Futures::StartNew([text = source->Result()] {
      auto json = Json::Parse(text);
      if (!json || !json->IsObject()) throw std::invalid_argument("the answer is no JSON object");
      return Reply(std::make_shared<const Json>(std::move(*json)));
    }, ThreadPoolExecuter::Instance());
  });
  return Futures::NextOn(decoded, CoroutineExecuter::Instance());
}

void ReadCommon(TalliskResponseBase& response, const Json& reply) {
  response.AssetVersion = ReplyText(reply["TALLISK_CURRENT_ASSET_REVISION"]);
  response.MasterVersion = ReplyText(reply["TALLISK_CURRENT_MASTER_REVISION"]);
  response.RecommendedClientVersion = ReplyText(reply["TALLISK_RECOMMENDED_CLIENT_VERSION"]);
  const Json& time = reply["TALLISK_CURRENT_DATE_TIME"];
  // Without a time ServerTimestamp stays 0, which is not ahead of the clock and so leaves it
  // alone. A time that is there but unreadable fails the whole answer.
  if (time.IsNull()) return;
  const auto seconds = ReplyNumber(time);
  if (!seconds) throw std::invalid_argument("TALLISK_CURRENT_DATE_TIME: expected a whole number");
  response.ServerTimestamp = *seconds;
}

void Finish(const TalliskResponseBase& response, std::optional<int32_t> dataStatus) {
  TransactionManager::Instance().OnTalliskApiFinished(response, dataStatus);
}

engine::TimeSpan Timeout() {
  // A timeout of 2 gives twice TICKS_PER_SECOND; fractions of a tick are cut off.
  return {static_cast<int64_t>(TransactionSetting::Instance().timeout * static_cast<float>(engine::TimeSpan::TICKS_PER_SECOND))};
}

IFuture<Empty> Enqueue(std::function<IFuture<Empty>()> start) { return TransactionManager::Instance().Enqueue(std::move(start)); }

}  // namespace TalliskApiSteps
}  // namespace KvSystem
