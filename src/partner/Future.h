#pragma once
#include <atomic>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "partner/Disposable.h"
#include "partner/FutureTypes.h"

namespace KvSystem {

/// Where a call stands in the code, as a default argument.
struct CallSite {
  const char* file = "";
  const char* function = "";
  int line = 0;

  static constexpr CallSite Here(const char* file = __builtin_FILE(), const char* function = __builtin_FUNCTION(),
                                 int line = __builtin_LINE()) {
    return {file, function, line};
  }
};

/// An asynchronous outcome: running first, then for good a result, a cancellation or an error.
//
/// Any thread may complete a future. Its continuations run on that thread, in the order they were registered and
/// without a lock. One registered later runs at once, or joins the line while another thread still works it off. All of
/// them run although one throws: the first error then leaves the completing call. Make futures with std::make_shared, or
/// through Futures.h and FutureCompletionSource.h.
template <> class Future<void> : public ICancelable, public std::enable_shared_from_this<Future<>> {
 public:
  Future() = default;
  Future(const Future&) = delete;
  ~Future() override;

  FutureStatus Status() const { return f_status.load(std::memory_order_acquire); }
  bool IsCompleted() const { return Status() != FutureStatus::Running; }
  bool IsCanceled() const { return Status() == FutureStatus::Canceled; }
  bool IsFaulted() const { return Status() == FutureStatus::Faulted; }
  bool IsRanToCompletion() const { return Status() == FutureStatus::RanToCompletion; }
  std::exception_ptr Exception() const { return IsFaulted() ? f_exception : nullptr; }

  /// The future this one was built from; null for a root.
  IFuture<> Parent() const;
  void SetParent(IFuture<> parent);

  /// Completing answers false and changes nothing once the future has completed.
  virtual bool Complete(std::function<void()> onComplete = {});
  virtual bool Cancel();
  virtual bool SetException(std::exception_ptr exception);
  bool SetOutcomeOf(Future& source);

  void OnCompleted(std::function<void()> continuation);

  /// Blocks until the future has completed and the continuations registered before have run, then throws its error.
  /// Never wait on the main thread for what only the main thread can complete.
  void Wait();

  bool IsDisposed() const override { return f_disposed; }
  void Dispose() override;
  void DisposeRecursive();  // with every ancestor still running

  virtual std::string ToString() const;
  std::string SubscribeStackTrace() const;

 protected:
  /// A claim on the one completion: owns the lock while the future is still running.
  std::unique_lock<std::mutex> Claim();
  bool Publish(std::unique_lock<std::mutex> claim, FutureStatus status);
  virtual void CopyResult(Future&) {}
  void ThrowIfNoResult();
  std::shared_ptr<IDisposable> Subscribe(std::function<void()> onSuccess, std::function<void(std::exception_ptr)> onError,
                                         const CallSite& from);

 private:
  void CallSubscribeCallbacks(const std::function<void()>& onSuccess,
                              const std::function<void(std::exception_ptr)>& onError);

  mutable std::mutex f_lock;  // never held while foreign code runs
  std::atomic<FutureStatus> f_status = FutureStatus::Running;
  std::atomic<int32_t> f_settled = 0;  // the continuations have run
  std::atomic<bool> f_disposed = false;
  std::thread::id f_completer;
  IFuture<> f_parent;
  std::exception_ptr f_exception;
  std::vector<std::function<void()>> f_completed;
  CallSite f_subscriber;
};

template <class T> struct FutureAwaiter;

template <class T> class Future : public Future<> {
 public:
  using ResultType = T;

  bool SetResult(T result) {
    auto claim = Claim();
    if (!claim) return false;
    f_result = std::move(result);
    return Publish(std::move(claim), FutureStatus::RanToCompletion);
  }

  /// Waits for the result. Throws NotHandledException around the error of a faulted future, FutureCanceledException for
  /// a canceled one. The reference is good for as long as the future is held.
  const T& Result() {
    if (!IsCompleted()) Wait();
    return GetResult();
  }

  /// Does not wait: a running future answers the default value.
  const T& GetResult() {
    static const T none{};
    ThrowIfNoResult();
    return IsCompleted() ? f_result : none;
  }

  /// Without `onError` an error is thrown as NotHandledException at whoever faults the future. Disposing the
  /// subscription cancels the future and its running ancestors.
  std::shared_ptr<IDisposable> Subscribe(std::function<void(const T&)> onSuccess,
                                         std::function<void(std::exception_ptr)> onError = {},
                                         const CallSite& from = CallSite::Here()) {
    std::function<void()> success;
    if (onSuccess) success = [this, onSuccess = std::move(onSuccess)] { onSuccess(f_result); };
    return Future<>::Subscribe(std::move(success), std::move(onError), from);
  }

  FutureAwaiter<T> GetAwaiter() { return {std::static_pointer_cast<Future>(shared_from_this())}; }

 protected:
  void CopyResult(Future<>& source) override { f_result = static_cast<Future&>(source).f_result; }

 private:
  T f_result{};
};

/// Reads a future as if its work had been called here: the error arrives as it was thrown, without a wrapper.
template <class T> struct FutureAwaiter {
  IFuture<T> future;

  bool IsCompleted() const { return future->IsCompleted(); }
  void OnCompleted(std::function<void()> continuation) const { future->OnCompleted(std::move(continuation)); }
  const T& GetResult() const {
    if (const auto error = future->Exception()) std::rethrow_exception(error);
    return future->Result();
  }
};

/// Where faults are reported that reach a subscriber.
class Errors {
 public:
  using Handler = std::function<void(const IFuture<>& future, const std::string& subscriber)>;

  static IFuture<> LastRaised();  // null once that future has gone
  static int AddRaised(Handler handler);
  static void RemoveRaised(int id);
  static void Raise(const IFuture<>& future, const std::string& subscriber);
};

}  // namespace KvSystem
