#pragma once
#include "partner/Exceptions.h"
#include "partner/Future.h"

namespace KvSystem {

/// Cancels the future when the last copy of the handle has gone, so that nobody waits for a producer that was dropped.
std::shared_ptr<void> MakeProducer(IFuture<> future);

/// The producer's handle of a future. Keep a copy of it wherever the result may come from.
template <class T> class FutureCompletionSource {
 public:
  FutureCompletionSource() : Future(std::make_shared<KvSystem::Future<T>>()), f_producer(MakeProducer(Future)) {}
  explicit FutureCompletionSource(IFuture<T> future) : Future(std::move(future)) {}

  bool SetParent(IFuture<> parent) const {
    if (Future->Parent()) return false;
    Future->SetParent(std::move(parent));
    return true;
  }

  bool TrySetResult(T result) const { return Future->SetResult(std::move(result)); }
  bool TrySetException(std::exception_ptr exception) const { return Future->SetException(std::move(exception)); }
  bool TrySetCanceled() const { return Future->Cancel(); }

  /// For where a second outcome would be a mistake.
  void SetResult(T result) const { Require(TrySetResult(std::move(result))); }
  void SetException(std::exception_ptr exception) const { Require(TrySetException(std::move(exception))); }
  void SetCanceled() const { Require(TrySetCanceled()); }

  IFuture<T> Future;

 private:
  static void Require(bool completed) {
    if (!completed) throw InvalidOperationException("The future has already completed.");
  }

  std::shared_ptr<void> f_producer;
};

namespace FutureCompletionSourceEx {

IFuture<> RootParent(IFuture<> future);

/// Gives the root of `future` a parent, unless both belong to one chain already: that would close it into a loop.
void LinkUnder(const IFuture<>& future, const IFuture<>& parent);

/// Passes the outcome of `source` on to `self`: when it comes, or only if it is there already.
void From(const IFuture<>& self, const IFuture<>& source);
void FromImmidiate(const IFuture<>& self, const IFuture<>& source);

}  // namespace FutureCompletionSourceEx
}  // namespace KvSystem
