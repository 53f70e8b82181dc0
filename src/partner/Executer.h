#pragma once
#include <exception>
#include <functional>

namespace KvSystem {

using ErrorHandler = std::function<void(std::exception_ptr)>;

/// Decides on which thread, and when, a piece of work runs. Executers live as long as the program; any thread may post.
/// Work that an executer drops is destroyed without having run.
class IExecuter {
 public:
  virtual ~IExecuter() = default;
  /// An error that the action throws goes to `onError`; without one it is reported as unhandled.
  virtual void Post(std::function<void()> action) = 0;
  virtual void Post(std::function<void()> action, ErrorHandler onError) = 0;
};

}  // namespace KvSystem
