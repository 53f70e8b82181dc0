/*
 * Carries a request from its start through calls and steps to success or failure. `Send` and
 * `Poll` wait for an answer and pass it to the request's callbacks, which go on until `SetSuccess`
 * or `SetError` is reached. A step reports to the request above it, and a failure without a
 * handler climbs to the root, where it stays for whoever runs the request. Each failure carries
 * its own retry, so the root can repeat a call made deep inside a step.
 */
#include "backend/requests/ServerConnector.h"

#include "analytics/HadoopLog.h"
#include "backend/data/TalliskApi.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/ReplyCache.h"
#include "backend/requests/RequestRunner.h"
#include "framework/WorkArea.h"
#include "online/KeloParts.h"

namespace Orvane::Network {

using namespace KvSystem;
using engine::Own;
using engine::Ref;

void ServerConnector::StartConnect(int64_t unixTime, bool playerDataUpdateSkipped) {
  f_connecting = f_running = true;
  f_success = f_internalRetry = false;
  f_retryCounter = f_internalRetryCounter = 0;
  f_failure.reset();
  startConnectTime = unixTime != 0 ? unixTime : Work().GetUnixTime();
  // Both checks call `SetError` themselves, so returning is enough. Steps enter through
  // `OnStartConnect` and skip this.
  if (!asyncConnected && revisionCheckType == RevisionCheckType::First && (IsRevisionUpdateExist() || IsDateChanged())) return;
  if (playerDataUpdateSkipped && apiType == ApiType::PlayerDataUpdate) return SetSuccess();
  OnStartConnect();
}

void ServerConnector::Connect(Own<ServerConnector> child, std::function<void()> succeeded, FailureMethod failed) {
  child->f_parent = this;
  child->f_succeeded = std::move(succeeded);
  child->f_failed = std::move(failed);
  // Steps take over the start time, so kept answers are judged by the same age throughout the
  // request.
  child->startConnectTime = startConnectTime;
  child->revisionCheckType = revisionCheckType;
  child->asyncConnected = asyncConnected;
  // It may start the next one before it has returned, so all stay until this request goes.
  f_children.push_back(child);
  child->OnStartConnect();
}

ServerConnector& ServerConnector::Root() { return f_parent ? f_parent->Root() : *this; }

bool ServerConnector::IsCanceled() const { return f_canceled || (f_parent && f_parent->IsCanceled()); }

ErrorType ServerConnector::GetErrorType() const { return f_failure ? f_errorType : ErrorType::None; }

void ServerConnector::SetErrorType(ErrorType errorType) {
  if (!f_failure || !f_failure->info.overWriteEnabled) return;
  ErrorInfo& info = f_failure->info;
  Behavior yes = info.YesBehavior(), no = info.NoBehavior();
  // Only the idle buttons change: if yes is `Return` and no has another type of its own, only yes
  // takes the new one.
  for (Behavior* behavior : {&yes, &no})
    if (behavior->errorType == ErrorType::Return || behavior->errorType == ErrorType::None) behavior->errorType = errorType;
  info.yesBehavior = yes;
  info.noBehavior = no;
}

void ServerConnector::RetryOfInternal() {
  f_connecting = f_running = true;
  f_internalRetry = false;
  // Taken out before the retry runs, because the retry may fail at once and store a new failure
  // that must not be wiped afterwards.
  const std::optional<Failure> failure = std::exchange(f_failure, std::nullopt);
  if (failure && failure->retry) failure->retry();
}

void ServerConnector::Retry() {
  // This is the difference from `RetryOfInternal`, which leaves the count of silent tries as it
  // is.
  f_internalRetryCounter = 0;
  RetryOfInternal();
}

void ServerConnector::InterruptHandling(int32_t handlingNo) {
  // Read before the failure is reset below. The button goes to the step that failed, which may lie
  // far below this request.
  const Ref<ServerConnector> failed = f_failure ? f_failure->connector : Ref<ServerConnector>(this);
  f_internalRetryCounter = 0;
  f_connecting = f_running = true;
  f_failure.reset();
  if (failed) failed->OnInterruptHandling(handlingNo);
}

// Calls

void ServerConnector::Poll(IFuture<> future, std::function<void()> succeeded, FailureMethod failed, ConnectMethod retry) {
  // The lambda captures nothing on purpose: a coroutine copies its parameters into its frame,
  // whereas captures would vanish with the temporary lambda.
  RequestRunner::Run([](Ref<ServerConnector> self, IFuture<> future, std::function<void()> succeeded, FailureMethod failed,
                        ConnectMethod retry) -> engine::Routine {
    const auto completed = [future] { return future->IsCompleted(); };
    if (!future->IsCompleted()) co_yield engine::Wait::Until(completed);
    // Whoever dropped the request hears nothing of it.
    const Own<ServerConnector> kept(self.get());
    if (!kept || kept->IsCanceled()) co_return;
    if (future->IsRanToCompletion()) {
      succeeded();
      co_return;
    }
    Failure failure = MakeFailure(future->Exception());
    failure.retry = retry;
    failure.connector = kept.get();
    if (failed) failed(failure);
    else kept->SetError(std::move(failure));
  }(this, std::move(future), std::move(succeeded), std::move(failed), std::move(retry)));
}

void ServerConnector::Learn(const TalliskResponseBase* reply) {
  if (Work().network) Work().network->AnalyzeRevision(*reply);
}

Failure ServerConnector::MakeFailure(const std::exception_ptr& error) {
  Failure failure;
  failure.info.code = TalliskErrorId::UNKNOWN;
  // A future can end without success and without an exception; that stays `UNKNOWN`. `resolved` is
  // false in all cases, so `SetError` still looks up the row.
  if (!error) return failure;
  HandleError<OperationTimeoutException>(error, [&](const auto&) { failure.info.code = TalliskErrorId::NETWORK_ERROR; });
  HandleError<TalliskException>(error, [&](const TalliskException& refusal) {
    failure.info.code = refusal.ErrorId;
    failure.detail = refusal.Detail;
    failure.errorMessage = refusal.ErrorMessage.value_or("");
    failure.errorDescription = refusal.ErrorDescription.value_or("");
  });
  HandleError<KeloParts::Error>(error, [&](const KeloParts::Error& refusal) {
    failure.info.code = ErrorCode::Kelo(+refusal.code);
    failure.viewErrorCodeText = refusal.what();
  });
  return failure;
}

void ServerConnector::Send(TalliskCall call, std::function<void(const engine::Json&)> succeeded, FailureMethod failed,
                           Cache cache) {
  const auto network = Work().network;
  // A request beside the queue, with all its steps, leaves the revisions alone.
  const bool analyzed = !Root().asyncConnected;
  const auto take = [=, this](const ReplyCache::Reply& reply) {
    if (analyzed && network) network->AnalyzeRevision(*reply);
    succeeded(*reply);
  };
  if (cache == Cache::Used) {
    // A kept answer is taken at once, so `succeeded` has run before `Send` returns.
    if (const ReplyCache::Reply kept = ReplyCache::Current().Find(call, startConnectTime)) return take(kept);
  }
  // When time runs out, the future fails with this exception, which `MakeFailure` turns into
  // `NETWORK_ERROR`.
  const auto sent = Futures::Timeout(TalliskApiSteps::Send(call), TalliskApiSteps::Timeout(), []() -> std::exception_ptr {
                      return std::make_exception_ptr(OperationTimeoutException());
                    })->Start();
  Poll(sent, [=, this] {
    // Stored before `take`, so that whatever the callback starts can already find it.
    if (cache != Cache::None) ReplyCache::Current().Keep(call, startConnectTime, sent->Result());
    // A retry must ask the backend again: `Used` becomes `Renewed`, which skips the lookup but
    // still keeps the new answer. `None` stays `None`.
    take(sent->Result());
  }, failed, [=, this] { Send(call, succeeded, failed, cache == Cache::Used ? Cache::Renewed : cache); });
}

// The end

void ServerConnector::SetSuccess(const std::vector<PlayerDataClient*>& changed) {
  f_running = false;
  f_success = true;
  f_internalRetry = false;
  f_failure.reset();
  // Copied so that nothing after the callback reads a member of this request. If the callback ends
  // the request above, that one is logged before this step.
  const ApiType succeeded = apiType;
  if (f_succeeded) f_succeeded();
  if (HadoopLog* log = HadoopLog::Current()) log->EntryConnectedApi(succeeded, changed);
}

void ServerConnector::SetError(ErrorCode code, ConnectMethod retry) {
  Failure failure;
  failure.info.code = code;
  // Repeats `OnStartConnect` rather than `StartConnect`, so the start time stays the same.
  failure.retry = retry ? std::move(retry) : ConnectMethod([this] { OnStartConnect(); });
  failure.connector = this;
  SetError(std::move(failure));
}

void ServerConnector::SetError(Failure failure) {
  if (!failure.resolved) {
    // First stop of a failure: only the code is known, and the row is looked up for this request.
    failure.info = ErrorTables::Resolve(failure.info.code, *this);
    failure.resolved = true;
  } else if (failure.info.overWriteEnabled && failure.info.code.kind != ErrorCode::Kind::CustomError) {
    // Without a row of its own the silent tries of the step go on.
    const bool triedAgain = Root().f_internalRetry;
    // The step's row is already in place. A row found here replaces it only if its `apiType` is
    // not `None`; otherwise the step's row stays, and the root's retry flag, which the lookup may
    // have changed, is put back.
    const ErrorInfo own = ErrorTables::Resolve(failure.info.code, *this);
    if (own.apiType != ApiType::None) failure.info = own;
    else Root().f_internalRetry = triedAgain;
  }
  const ErrorType told = failure.info.YesBehavior().errorType;
  if (told == ErrorType::Update || told == ErrorType::Return) OnCacheClear();
  f_running = f_success = false;
  f_errorType = ErrorType::None;
  // A copy is stored because the handler below gets a reference it may change, and the parent gets
  // the object itself.
  f_failure = failure;
  if (f_failed) f_failed(failure);
  else if (f_parent) f_parent->SetError(std::move(failure));
}

bool ServerConnector::IsRevisionUpdateExist() {
  const auto network = Work().network;
  if (!network) return false;
  // Master data goes first: if both kinds wait, only this one is reported.
  if (network->IsMasterRevisionUpdateExist()) SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_UPDATE_MASTER_DATA));
  else if (network->IsAssetRevisionUpdateExist()) SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_UPDATE_ASSET_DATA));
  else return false;
  return true;
}

bool ServerConnector::IsDateChanged() {
  if (!Work().network || !Work().network->IsDateChanged()) return false;
  SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_CHANGED_DATE));
  return true;
}

}  // namespace Orvane::Network
