/*
 * Takes each stored callback out before calling it, so a repeated or nested Dispose finds nothing
 * left to run.
 */
#include "partner/Disposable.h"

namespace KvSystem {

void Cancelable::Dispose() {
  if (f_disposed) return;
  if (const auto onDisposed = std::exchange(f_onDisposed, nullptr)) onDisposed();
  f_disposed = true;
}

void SimpleDisposable::Dispose() {
  std::function<void()> action;
  {
    std::lock_guard lock(f_lock);
    action.swap(f_action);
  }
  if (action) action();
}

}  // namespace KvSystem
