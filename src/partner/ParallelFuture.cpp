/*
 * Ties a group of futures to one parent. A continuation on each member passes its failure or
 * cancellation to the parent, counts it, and runs the success step after the last one.
 */
#include "partner/ParallelFuture.h"

namespace KvSystem {

void ParallelMembers::Watch(const IFuture<>& self, std::function<void()> succeed) {
  if (f_futures.empty()) succeed();
  for (const auto& future : f_futures) {
    // Holding `self` keeps the parent, and with it `this` and the members, alive until the
    // continuation has run.
    future->OnCompleted([this, self, future = future.get(), succeed] {
      FirstError error;
      if (future->IsCanceled()) error.Try([&] { self->Cancel(); });
      if (future->IsFaulted()) {
        error.Try([&] { self->SetException(future->Exception()); });
        error.Try([&] { CancelRunning(); });
      }
      // The atomic count lets just one continuation see the full number.
      if (++f_completedCount == f_futures.size() && !self->IsCompleted()) error.Try(succeed);
      error.Raise();
    });
  }
}

void ParallelMembers::CancelRunning() {
  FirstError error;
  for (const auto& future : f_futures) {
    if (!future->IsCompleted()) error.Try([&] { future->Cancel(); });
  }
  error.Raise();
}

std::string ParallelMembers::Describe() const {
  std::string text = R"({"Type":"Parallel", "Futures": [)";
  for (size_t i = 0; i < f_futures.size(); ++i) {
    if (i > 0) text += ',';
    text += R"({"Index": )" + std::to_string(i) + R"(, "Future":)" + Futures::ExecutionTrace(*f_futures[i]) + "}";
  }
  return text + "]}";
}

}  // namespace KvSystem
