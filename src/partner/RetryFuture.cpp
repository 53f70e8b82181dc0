/*
 * Drives the attempts of a retry future. Attempt starts one; its end either settles the outer
 * future or asks the trigger for a pause, whose success leads back to Attempt. The attempt and the
 * pause under way are kept under the lock so that Cancel can reach them.
 */
#include "partner/RetryFuture.h"

namespace KvSystem {

// A future that was canceled in the meantime takes no new work on, and cancels what has just been started.
bool RetryLoop::Keep(const IFuture<>& self, IFuture<>& current, const IFuture<>& future) {
  {
    std::lock_guard lock(f_lock);
    if (!f_canceled && !self->IsCompleted()) {
      current = future;
      return true;
    }
  }
  // Done outside the lock, since canceling can run callbacks that come back to Cancel and lock
  // again.
  future->Cancel();
  return false;
}

void RetryLoop::Attempt(const IFuture<>& self) {
  const auto attempt = f_futureFactory();
  if (!attempt) throw InvalidOperationException("A retry made no future.");
  if (!Keep(self, f_currentFuture, attempt)) return;
  // The callback holds only a plain pointer to its own attempt, as a shared one would be a cycle.
  // Holding self keeps this loop alive.
  attempt->OnCompleted([this, self, attempt = attempt.get()] { OnAttemptCompleted(self, attempt->shared_from_this()); });
}

void RetryLoop::OnAttemptCompleted(const IFuture<>& self, const IFuture<>& attempt) {
  if (attempt->IsCanceled()) return void(self->Cancel());
  if (!attempt->IsFaulted()) return void(self->SetOutcomeOf(*attempt));
  IFuture<> trigger;
  try {
    trigger = f_retryTrigger(attempt);
  } catch (...) {
  }
  // A trigger that throws or answers null ends the retries with the attempt's error.
  if (!trigger) return void(self->SetException(attempt->Exception()));
  if (!Keep(self, f_currentTriggerFuture, trigger)) return;
  trigger->OnCompleted([this, self, trigger = trigger.get(), attempt] { OnTriggerCompleted(self, *trigger, *attempt); });
}

void RetryLoop::OnTriggerCompleted(const IFuture<>& self, const Future<>& trigger, const Future<>& attempt) {
  if (trigger.IsCanceled()) return void(self->Cancel());
  if (trigger.IsFaulted()) return void(self->SetException(attempt.Exception()));
  if (self->IsCompleted()) return;
  try {
    Attempt(self);
  } catch (...) {
    if (!self->SetException(std::current_exception()) && !self->IsCanceled()) throw;
  }
}

void RetryLoop::Cancel() {
  FirstError error;
  for (IFuture<>* current : {&f_currentFuture, &f_currentTriggerFuture}) {
    IFuture<> future;
    {
      std::lock_guard lock(f_lock);
      f_canceled = true;
      // Emptying the member first ends the recursion when the canceled future calls back into
      // Cancel.
      future.swap(*current);
    }
    if (future) error.Try([&] { future->Cancel(); });
  }
  error.Raise();
}

}  // namespace KvSystem
