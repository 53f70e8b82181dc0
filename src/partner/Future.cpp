/*
 * Moves a future from running to one final state and runs what waits for it. Complete, Cancel,
 * SetException and SetOutcomeOf first claim the lock; the one that finds the future still running
 * stores its outcome and passes the lock to Publish, the others return false. Publish sets the
 * status, works off the continuations without the lock and then wakes the waiters. Subscribe is
 * built on OnCompleted, and its failures are also announced through Errors. Parent links let a
 * disposed subscription cancel the unfinished work before it.
 */
#include "partner/Future.h"

#include "partner/Event.h"
#include "partner/Exceptions.h"
#include "partner/TypeName.h"

namespace KvSystem {

namespace {

// Disposing a subscription ends the work behind it, not only the callbacks.
class FutureSubscription : public IDisposable {
 public:
  explicit FutureSubscription(IFuture<> future) : f_future(std::move(future)) {}
  void Dispose() override {
    if (const auto future = std::exchange(f_future, nullptr)) future->DisposeRecursive();
  }

 private:
  IFuture<> f_future;
};

}  // namespace

Future<>::~Future() {
  // Long chains would otherwise be released one call inside the other.
  for (auto parent = std::move(f_parent); parent && parent.use_count() == 1;) {
    // With a use count of 1 nobody else holds this parent. Its own link is taken away first, so
    // its destructor finds no chain to follow.
    auto next = parent->Parent();
    parent->SetParent(nullptr);
    parent = std::move(next);
  }
}

IFuture<> Future<>::Parent() const {
  std::lock_guard lock(f_lock);
  return f_parent;
}

void Future<>::SetParent(IFuture<> parent) {
  std::lock_guard lock(f_lock);
  // The swap leaves the old parent in the argument, which outlives the lock, so its destructor
  // does not run under f_lock.
  f_parent.swap(parent);
}

// The returned lock is held if the future was still running and released if not; callers test it
// as a bool.
std::unique_lock<std::mutex> Future<>::Claim() {
  std::unique_lock lock(f_lock);
  if (IsCompleted()) lock.unlock();
  return lock;
}

// The caller must hold the claim and have stored the result or error already, because the release
// store of the status makes them visible to other threads. The first line keeps the future alive
// in case a continuation drops the last reference to it.
bool Future<>::Publish(std::unique_lock<std::mutex> claim, FutureStatus status) {
  const auto keepAlive = weak_from_this().lock();
  f_completer = std::this_thread::get_id();
  f_status.store(status, std::memory_order_release);
  FirstError error;
  // Other threads may add to the line while it is worked off.
  while (!f_completed.empty()) {
    auto continuations = std::exchange(f_completed, {});
    claim.unlock();
    for (auto& continuation : continuations) {
      error.Try(continuation);
      // Frees what the continuation captured before the next one runs.
      continuation = nullptr;
    }
    claim.lock();
  }
  // Set under the same lock that showed the line to be empty, so a continuation queued from
  // another thread is either worked off above or finds the future settled.
  f_settled.store(1, std::memory_order_release);
  claim.unlock();
  f_settled.notify_all();
  error.Raise();
  return true;
}

bool Future<>::Complete(std::function<void()> onComplete) {
  auto claim = Claim();
  if (!claim) return false;
  // Goes to the front, so it runs before continuations that were added earlier.
  if (onComplete) f_completed.insert(f_completed.begin(), std::move(onComplete));
  return Publish(std::move(claim), FutureStatus::RanToCompletion);
}

bool Future<>::Cancel() {
  auto claim = Claim();
  return claim && Publish(std::move(claim), FutureStatus::Canceled);
}

bool Future<>::SetException(std::exception_ptr exception) {
  if (!exception) exception = std::make_exception_ptr(InvalidOperationException("A future failed without an error."));
  // Unwraps the error, so that passing it along a chain of futures does not nest one wrapper in
  // another.
  HandleError<NotHandledException>(exception, [&](const NotHandledException& e) { exception = e.InnerException; });
  auto claim = Claim();
  if (!claim) return false;
  f_exception = std::move(exception);
  return Publish(std::move(claim), FutureStatus::Faulted);
}

bool Future<>::SetOutcomeOf(Future& source) {
  switch (source.Status()) {
    case FutureStatus::Running: return false;
    case FutureStatus::Canceled: return Cancel();
    case FutureStatus::Faulted: return SetException(source.f_exception);
    case FutureStatus::RanToCompletion: break;
  }
  auto claim = Claim();
  if (!claim) return false;
  try {
    CopyResult(source);
  } catch (...) {
    // SetException claims the same lock again, and a std::mutex must not be locked twice by one
    // thread.
    claim.unlock();
    return SetException(std::current_exception());
  }
  return Publish(std::move(claim), FutureStatus::RanToCompletion);
}

void Future<>::OnCompleted(std::function<void()> continuation) {
  {
    std::lock_guard lock(f_lock);
    // While the completer still works off the line, other threads queue behind it. The completing
    // thread itself runs the new continuation at once, nested in the current one.
    const bool waits = !IsCompleted() || (f_settled == 0 && f_completer != std::this_thread::get_id());
    if (waits) return f_completed.push_back(std::move(continuation));
  }
  continuation();
}

// Returns after the continuations have run, not merely once the status is set. A canceled future
// returns normally, and a faulted one throws the bare error, unlike ThrowIfNoResult.
void Future<>::Wait() {
  // A continuation that waits for the future it belongs to must not wait for itself.
  if (!IsCompleted() || f_completer != std::this_thread::get_id()) f_settled.wait(0, std::memory_order_acquire);
  if (f_exception) std::rethrow_exception(f_exception);
}

void Future<>::ThrowIfNoResult() {
  if (IsFaulted()) throw NotHandledException(f_exception, shared_from_this());
  if (IsCanceled()) throw FutureCanceledException(shared_from_this());
}

void Future<>::Dispose() {
  f_disposed = true;
  Cancel();
}

void Future<>::DisposeRecursive() {
  FirstError error;
  error.Try([&] { Dispose(); });
  // Goes from this future towards the start of the chain and stops at the first parent that has
  // already completed.
  for (auto parent = Parent(); parent && !parent->IsCompleted(); parent = parent->Parent()) {
    error.Try([&] { parent->Dispose(); });
  }
  error.Raise();
}

std::string Future<>::ToString() const { return R"({"Type": ")" + TypeName(typeid(*this)) + R"("})"; }

std::string Future<>::SubscribeStackTrace() const {
  std::lock_guard lock(f_lock);
  return std::string(f_subscriber.file) + ":" + std::to_string(f_subscriber.line) + " " + f_subscriber.function;
}

std::shared_ptr<IDisposable> Future<>::Subscribe(std::function<void()> onSuccess,
                                                 std::function<void(std::exception_ptr)> onError,
                                                 const CallSite& from) {
  {
    std::lock_guard lock(f_lock);
    f_subscriber = from;
  }
  // Captures a bare this, since the future stores the continuation itself and a shared pointer
  // would make a cycle.
  OnCompleted([this, onSuccess = std::move(onSuccess), onError = std::move(onError)] {
    CallSubscribeCallbacks(onSuccess, onError);
  });
  return std::make_shared<FutureSubscription>(shared_from_this());
}

// A canceled future calls neither callback. A failure is announced first; without onError it is
// thrown, and Publish passes it on to whoever completed the future.
void Future<>::CallSubscribeCallbacks(const std::function<void()>& onSuccess,
                                      const std::function<void(std::exception_ptr)>& onError) {
  if (IsRanToCompletion() && onSuccess) onSuccess();
  if (!IsFaulted()) return;
  Errors::Raise(shared_from_this(), SubscribeStackTrace());
  if (!onError) throw NotHandledException(f_exception, shared_from_this());
  onError(f_exception);
}

namespace {

struct {
  std::mutex lock;
  // Weak, so that remembering the last failure does not keep its future alive.
  std::weak_ptr<Future<>> last;
  Event<const IFuture<>&, const std::string&> raised;
} raisedErrors;

}  // namespace

IFuture<> Errors::LastRaised() {
  std::lock_guard lock(raisedErrors.lock);
  return raisedErrors.last.lock();
}

int Errors::AddRaised(Handler handler) { return raisedErrors.raised.Add(std::move(handler)); }

void Errors::RemoveRaised(int id) { raisedErrors.raised.Remove(id); }

void Errors::Raise(const IFuture<>& future, const std::string& subscriber) {
  {
    // Released before the handlers run, so they may call LastRaised.
    std::lock_guard lock(raisedErrors.lock);
    raisedErrors.last = future;
  }
  raisedErrors.raised.Raise(future, subscriber);
}

}  // namespace KvSystem
