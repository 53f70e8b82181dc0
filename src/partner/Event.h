#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

#include "partner/Exceptions.h"

namespace KvSystem {

/// Handlers called in the order they were added. Any thread may add, remove and raise; a raise calls the handlers that
/// were there when it began, without a lock. All of them run although one throws; the first error leaves at the end.
template <class... Args> class Event {
 public:
  using Handler = std::function<void(Args...)>;

  int Add(Handler handler) {
    std::lock_guard lock(f_lock);
    auto handlers = f_handlers ? std::make_shared<List>(*f_handlers) : std::make_shared<List>();
    handlers->emplace_back(++f_lastId, std::move(handler));
    f_handlers = std::move(handlers);
    return f_lastId;
  }

  void Remove(int id) {
    std::lock_guard lock(f_lock);
    if (!f_handlers) return;
    auto handlers = std::make_shared<List>(*f_handlers);
    std::erase_if(*handlers, [id](const auto& each) { return each.first == id; });
    f_handlers = std::move(handlers);
  }

  void Raise(Args... args) const { Call(Handlers(), args...); }

  /// Raises the event a last time: its handlers are forgotten first.
  void RaiseOnce(Args... args) {
    std::shared_ptr<const List> handlers;
    {
      std::lock_guard lock(f_lock);
      handlers.swap(f_handlers);
    }
    Call(handlers, args...);
  }

 private:
  using List = std::vector<std::pair<int, Handler>>;

  std::shared_ptr<const List> Handlers() const {
    std::lock_guard lock(f_lock);
    return f_handlers;
  }
  static void Call(const std::shared_ptr<const List>& handlers, Args... args) {
    if (!handlers) return;
    FirstError error;
    for (const auto& [id, handler] : *handlers) error.Try([&, &call = handler] { call(args...); });
    error.Raise();
  }

  mutable std::mutex f_lock;
  std::shared_ptr<const List> f_handlers;
  int f_lastId = 0;
};

}  // namespace KvSystem
