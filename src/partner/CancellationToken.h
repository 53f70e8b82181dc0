#pragma once
#include <atomic>

#include "partner/Event.h"

namespace KvSystem {

/// Tells work that it is no longer wanted. The default token never does.
class CancellationToken {
 public:
  static const CancellationToken None;

  bool IsCancellationRequested() const { return f_state && f_state->requested; }
  /// The callback runs once when the source is canceled, on the canceling thread; never if that has happened already.
  void Register(std::function<void()> callback) const {
    if (f_state) f_state->canceled.Add(std::move(callback));
  }

 private:
  friend class CancellationTokenSource;
  struct State {
    std::atomic<bool> requested = false;
    Event<> canceled;
  };

  std::shared_ptr<State> f_state;
};
inline const CancellationToken CancellationToken::None;

/// Copies are handles of one source.
class CancellationTokenSource {
 public:
  CancellationTokenSource() { f_token.f_state = std::make_shared<CancellationToken::State>(); }
  bool IsCancellationRequested() const { return f_token.IsCancellationRequested(); }
  const CancellationToken& Token() const { return f_token; }
  void Cancel() const {
    if (!f_token.f_state->requested.exchange(true)) f_token.f_state->canceled.RaiseOnce();
  }

 private:
  CancellationToken f_token;
};

}  // namespace KvSystem
