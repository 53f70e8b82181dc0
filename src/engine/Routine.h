#pragma once

#include "engine/Ref.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace engine {

class Routine;

/// What a routine waits for before its next step, in the routine step of a rendered frame.
struct Wait {
  enum class Type { Frame, Seconds, Until, Routine };

  Type type = Type::Frame;
  float seconds = 0;
  std::function<bool()> done;

  static Wait Frame() { return {}; }
  /// Scaled time.
  static Wait Seconds(float seconds) { return {Type::Seconds, seconds, {}}; }
  static Wait Until(std::function<bool()> done) { return {Type::Until, 0, std::move(done)}; }
};

/// Work of a component that goes on over several frames:
///   Routine Load() { co_yield Wait::Frame(); co_yield Wait::Seconds(0.5f); co_yield Other(); }
/// The first step runs inside `Component::StartRoutine`. A yielded routine runs to its end first.
/// Parameters are copied into the routine; keep references out of them. Name a callable before yielding it
/// (`auto loaded = [...]; co_yield Wait::Until(loaded);`): temporaries in a yield are not safe with this compiler.
class Routine {
 public:
  struct promise_type {
    Wait wait;
    std::unique_ptr<Routine> inner;
    std::exception_ptr error;

    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    std::suspend_always yield_value(Wait next) {
      wait = std::move(next);
      return {};
    }
    std::suspend_always yield_value(Routine next) {
      wait = Wait{Wait::Type::Routine, 0, {}};
      inner = std::make_unique<Routine>(std::move(next));
      return {};
    }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }
  };

  Routine() = default;
  Routine(Routine&& other) noexcept : f_handle(std::exchange(other.f_handle, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(f_handle, other.f_handle);
    return *this;
  }
  ~Routine() {
    if (f_handle) f_handle.destroy();
  }

  bool done() const { return !f_handle || f_handle.done(); }
  /// What it waits for at present.
  const Wait* wait() const { return done() ? nullptr : &f_handle.promise().wait; }
  /// One step, whatever it waits for.
  void Resume();
  /// One step, if its wait is over after `deltaTime` more seconds; rethrows what escapes.
  void Advance(float deltaTime);

 private:
  explicit Routine(std::coroutine_handle<promise_type> handle) : f_handle(handle) {}

  std::coroutine_handle<promise_type> f_handle;
};

/// Names a started routine. Empty once it has ended.
struct RoutineHandle {
  std::weak_ptr<Routine> routine;

  bool running() const {
    const auto r = routine.lock();
    return r != nullptr && !r->done();
  }
};

}  // namespace engine
