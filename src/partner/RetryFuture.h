#pragma once
#include "partner/Futures.h"

#include <mutex>

namespace KvSystem {

/// What retry futures do whatever their result.
class RetryLoop {
 public:
  using Factory = std::function<IFuture<>()>;
  using Trigger = std::function<IFuture<>(const IFuture<>& failedAttempt)>;

  RetryLoop(Factory futureFactory, Trigger retryTrigger)
      : f_futureFactory(std::move(futureFactory)), f_retryTrigger(std::move(retryTrigger)) {}
  void Attempt(const IFuture<>& self);
  void Cancel();

 private:
  void OnAttemptCompleted(const IFuture<>& self, const IFuture<>& attempt);
  void OnTriggerCompleted(const IFuture<>& self, const Future<>& trigger, const Future<>& attempt);
  bool Keep(const IFuture<>& self, IFuture<>& current, const IFuture<>& future);

  const Factory f_futureFactory;
  const Trigger f_retryTrigger;
  std::mutex f_lock;
  IFuture<> f_currentFuture;
  IFuture<> f_currentTriggerFuture;
  bool f_canceled = false;
};

/// Repeats an operation after each failure for as long as the trigger allows: it is given the failed attempt, and the next
/// one starts when the future it answers with succeeds. The error is that of the last attempt.
template <class T> class RetryFuture : public Future<T> {
 public:
  RetryFuture(RetryLoop::Factory futureFactory, RetryLoop::Trigger retryTrigger)
      : f_loop(std::move(futureFactory), std::move(retryTrigger)) {}

  /// The first attempt starts inside this call.
  static IFuture<T> Create(std::function<IFuture<T>()> futureFactory, RetryLoop::Trigger retryTrigger) {
    auto retry = std::make_shared<RetryFuture>(std::move(futureFactory), std::move(retryTrigger));
    retry->f_loop.Attempt(retry);
    return retry;
  }

  /// Answers false when an attempt or a pause was under way: their end has canceled this future already.
  bool Cancel() override {
    bool canceled = false;
    FirstError error;
    error.Try([&] { f_loop.Cancel(); });
    error.Try([&] { canceled = Future<>::Cancel(); });
    error.Raise();
    return canceled;
  }

 private:
  RetryLoop f_loop;
};

namespace Futures {

template <class F> auto Retry(F futureFactory, RetryLoop::Trigger triggerFactory) {
  using T = typename std::invoke_result_t<F&>::element_type::ResultType;
  return RetryFuture<T>::Create(std::move(futureFactory), std::move(triggerFactory));
}

}  // namespace Futures
}  // namespace KvSystem
