#pragma once

#include "engine/Ref.h"

#include <functional>

namespace engine {

/// A callback with an owner. `Weak` is for standing subscriptions: silent once the owner has gone. `Once` is for
/// completions: it keeps its target until it is called, also when that has ended, and empties itself. Copy a delegate
/// before calling it when the callee may replace it; `operator()` does so itself.
template <class Signature>
class Delegate;

template <class Result, class... Args>
class Delegate<Result(Args...)> {
 public:
  using Function = std::function<Result(Args...)>;

  Delegate() = default;
  Delegate(std::nullptr_t) {}
  /// Without an owner: for what lives as long as the delegate.
  template <class F, class = std::enable_if_t<!std::is_same_v<std::decay_t<F>, Delegate> &&
                                              std::is_invocable_r_v<Result, F, Args...>>>
  Delegate(F function) : f_call(std::make_shared<Call>()) {
    f_call->function = std::move(function);
  }

  template <class F>
  static Delegate Weak(RefTarget* owner, F function) {
    Delegate result(std::move(function));
    result.f_call->owner = Ref<RefTarget>(owner);
    result.f_call->owned = true;
    return result;
  }
  template <class T, class F>
  static Delegate Once(T* owner, F function) {
    Delegate result(std::move(function));
    result.f_call->kept = Own<RefTarget>(owner);
    result.f_call->once = true;
    return result;
  }

  /// True while there is something to call.
  explicit operator bool() const {
    return f_call != nullptr && f_call->function && (!f_call->owned || f_call->owner);
  }
  /// Does nothing, and answers the default value, when empty or when the owner has gone.
  Result operator()(Args... args) const {
    if (!*this) return Result();
    const std::shared_ptr<Call> call = f_call;
    if (!call->once) return call->function(std::forward<Args>(args)...);
    const Own<RefTarget> kept = std::exchange(call->kept, nullptr);
    const Function function = std::exchange(call->function, nullptr);
    return function(std::forward<Args>(args)...);
  }
  void Clear() { f_call = nullptr; }
  /// Two copies of one delegate are equal.
  bool operator==(const Delegate& other) const { return f_call == other.f_call; }

 private:
  struct Call {
    Function function;
    Ref<RefTarget> owner;
    Own<RefTarget> kept;
    bool owned = false;
    bool once = false;
  };
  std::shared_ptr<Call> f_call;
};

}  // namespace engine
