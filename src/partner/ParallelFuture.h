#pragma once
#include "partner/Futures.h"

namespace KvSystem {

/// What parallel futures do whatever their result: watch their members, and end them all with the first that fails.
class ParallelMembers {
 protected:
  explicit ParallelMembers(std::vector<IFuture<>> futures) : f_futures(std::move(futures)) {}
  void Watch(const IFuture<>& self, std::function<void()> succeed);
  void CancelRunning();
  std::string Describe() const;

  std::vector<IFuture<>> f_futures;

 private:
  std::atomic<size_t> f_completedCount = 0;
};

/// Completes with the results of all its members in list order. The first error or cancellation ends it and cancels the
/// members still running. Without members it completes at once.
template <class T> class ParallelFuture : public Future<std::vector<T>>, ParallelMembers {
 public:
  explicit ParallelFuture(const std::vector<IFuture<T>>& futures) : ParallelMembers({futures.begin(), futures.end()}) {}

  static IFuture<std::vector<T>> Create(const std::vector<IFuture<T>>& futures) {
    auto parallel = std::make_shared<ParallelFuture>(futures);
    parallel->Watch(parallel, [self = parallel.get()] { self->Succeed(); });
    return parallel;
  }

  bool Cancel() override {
    bool canceled = false;
    FirstError error;
    error.Try([&] { canceled = Future<>::Cancel(); });
    // A continuation that throws hides the answer.
    if (this->IsCanceled()) error.Try([&] { CancelRunning(); });
    error.Raise();
    return canceled;
  }

  std::string ToString() const override { return Describe(); }

 private:
  void Succeed() {
    std::vector<T> results;
    results.reserve(f_futures.size());
    for (const auto& future : f_futures) results.push_back(static_cast<Future<T>&>(*future).GetResult());
    this->SetResult(std::move(results));
  }
};

namespace Futures {

template <class T> IFuture<std::vector<T>> Parallel(const std::vector<IFuture<T>>& futures) {
  return ParallelFuture<T>::Create(futures);
}

inline IFuture<Empty> Parallel(const std::vector<IFuture<Empty>>& futures) {
  return AsEmptyFuture(ParallelFuture<Empty>::Create(futures));
}

}  // namespace Futures
}  // namespace KvSystem
