#pragma once
#include "partner/CoroutineFuture.h"
#include "partner/RetryFuture.h"

namespace KvSystem {

/// Time that passed on the device, sleep included. A correction of its date does not touch it.
engine::TimeSpan Uptime();

/// Succeeds with a value at the first frame at which the time is up.
template <class T> class TimerFuture : public CoroutineFutureBase<TimerFuture<T>, T> {
 public:
  using Base = CoroutineFutureBase<TimerFuture, T>;
  TimerFuture(T value, engine::TimeSpan timeout) : f_value(std::move(value)), f_timeout(timeout) {}

  engine::Routine Run(std::shared_ptr<typename Base::Response> response) override {
    const auto start = Uptime();
    do co_yield engine::Wait::Frame();
    while (!response->IsCompleted() && Uptime() - start < f_timeout);
    response->SetResult(f_value);
  }

 private:
  const T f_value;
  const engine::TimeSpan f_timeout;
};

namespace RetryTriggers {

/// Allows a number of retries with a pause before each. It counts its own calls: every operation needs one of its own.
RetryLoop::Trigger CountLimit(int32_t maxCount, engine::TimeSpan interval);

}  // namespace RetryTriggers

engine::Routine WatchTimeout(IFuture<> response, IFuture<> watched, engine::TimeSpan timeout,
                             std::function<std::exception_ptr()> exceptionFactory);

/// Fails when another future has not completed in time. That future goes on; only DisposeRecursive() reaches it.
template <class T> class TimeoutFuture : public CoroutineFutureBase<TimeoutFuture<T>, T> {
 public:
  using Base = CoroutineFutureBase<TimeoutFuture, T>;
  using ExceptionFactory = std::function<std::exception_ptr()>;
  TimeoutFuture(IFuture<T> innerFuture, engine::TimeSpan timeout, ExceptionFactory exceptionFactory = {})
      : f_innerFuture(std::move(innerFuture)), f_timeout(timeout), f_exceptionFactory(std::move(exceptionFactory)) {}

  engine::Routine Run(std::shared_ptr<typename Base::Response> response) override {
    return WatchTimeout(response, f_innerFuture, f_timeout, f_exceptionFactory);
  }

 private:
  const IFuture<T> f_innerFuture;
  const engine::TimeSpan f_timeout;
  const ExceptionFactory f_exceptionFactory;
};

namespace Futures {

/// Not started yet. The factory makes the error; without one it is a TimeoutException.
template <class T>
std::shared_ptr<TimeoutFuture<T>> Timeout(const IFuture<T>& future, engine::TimeSpan timeout,
                                          typename TimeoutFuture<T>::ExceptionFactory exFunc = {}) {
  return std::make_shared<TimeoutFuture<T>>(future, timeout, std::move(exFunc));
}

}  // namespace Futures
}  // namespace KvSystem
