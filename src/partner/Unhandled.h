#pragma once
#include <exception>
#include <functional>

namespace KvSystem {

/// Where errors end that nobody is left to receive.
void ReportUnhandled(std::exception_ptr error) noexcept;

/// Runs a step whose errors must not leave it.
template <class F> void RunGuarded(F&& step) noexcept {
  try {
    step();
  } catch (...) {
    ReportUnhandled(std::current_exception());
  }
}

/// Work for an executer. If it is dropped before it has run, `dropped` runs instead.
std::function<void()> OrElse(std::function<void()> work, std::function<void()> dropped);

}  // namespace KvSystem
