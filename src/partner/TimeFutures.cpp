/*
 * Ties engine routines to futures: PostRoutine carries a routine's error into its response, while
 * CountLimit and WatchTimeout build retry pauses and time limits that are measured with Uptime.
 */
#include "partner/TimeFutures.h"

namespace KvSystem {

void PostRoutine(ICoroutineExecuter& executer, engine::Routine routine, const IFuture<>& response,
                 const CancellationToken& token) {
  // The callbacks live as long as the routine, so their end is its end.
  executer.Post(
      std::move(routine),
      [response](std::exception_ptr e) {
        // An error that the response does not take is dropped after a cancellation and rethrown
        // otherwise, so that it does not vanish.
        if (!response->SetException(e) && !response->IsCanceled()) std::rethrow_exception(e);
      },
      [producer = MakeProducer(response)] {}, token);
}

// The source counts microseconds and a tick is 100 nanoseconds: 1,500 microseconds become 15,000
// ticks.
engine::TimeSpan Uptime() { return {engine::World::Current().clock().source().UptimeMicroseconds() * 10}; }

RetryLoop::Trigger RetryTriggers::CountLimit(int32_t maxCount, engine::TimeSpan interval) {
  // Copies of the trigger share one counter. With maxCount 2, the first two calls see 0 and 1 and
  // allow a retry; the third sees 2 and passes the failure on.
  return [retried = std::make_shared<std::atomic<int32_t>>(0), maxCount, interval](const IFuture<>& failed) -> IFuture<> {
    if ((*retried)++ >= maxCount) return Futures::Throw<Empty>(failed->Exception());
    if (interval <= engine::TimeSpan()) return Futures::Return(Empty::Default);
    return std::make_shared<TimerFuture<Empty>>(Empty::Default, interval)->Start();
  };
}

engine::Routine WatchTimeout(IFuture<> response, IFuture<> watched, engine::TimeSpan timeout,
                             std::function<std::exception_ptr()> exceptionFactory) {
  const auto start = Uptime();
  response->SetParent(watched);
  do {
    if (Uptime() - start > timeout) {
      std::rethrow_exception(exceptionFactory ? exceptionFactory() : std::make_exception_ptr(TimeoutException()));
    }
    // After each frame completion is tested before the time, so a result that arrives in the frame
    // in which the limit passes still counts.
    co_yield engine::Wait::Frame();
  } while (!watched->IsCompleted());
  response->SetOutcomeOf(*watched);
}

}  // namespace KvSystem
