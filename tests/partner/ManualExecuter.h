/*
 * Queues posted actions, from whichever thread, until a test runs or drops them.
 */
#pragma once
#include <deque>
#include <mutex>

#include "partner/Executer.h"

/// Runs posted work when a test says so: one turn runs what was posted before it.
class ManualExecuter : public KvSystem::IExecuter {
 public:
  void Post(std::function<void()> action) override { Post(std::move(action), nullptr); }
  void Post(std::function<void()> action, KvSystem::ErrorHandler onError) override {
    std::lock_guard lock(f_lock);
    f_posted.emplace_back(std::move(action), std::move(onError));
  }

  size_t Turn() {
    // The batch leaves the queue before it runs, so an action may post again without meeting a
    // held lock; its work waits for the next Turn.
    const auto batch = Take();
    for (const auto& [action, onError] : batch) {
      try {
        action();
      } catch (...) {
        // Without a handler the exception leaves Turn, and what remained of the batch is not run.
        if (!onError) throw;
        onError(std::current_exception());
      }
    }
    return batch.size();
  }
  void Drop() { Take(); }

 private:
  std::deque<std::pair<std::function<void()>, KvSystem::ErrorHandler>> Take() {
    std::lock_guard lock(f_lock);
    return std::exchange(f_posted, {});
  }

  std::mutex f_lock;
  std::deque<std::pair<std::function<void()>, KvSystem::ErrorHandler>> f_posted;
};
