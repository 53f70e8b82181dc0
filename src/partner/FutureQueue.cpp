#include "partner/FutureQueue.h"

#include "partner/Unhandled.h"

#include <mutex>

namespace KvSystem {

void FutureQueue::Add(const IFuture<>& item, const IFuture<>& parent) {
  {
    std::lock_guard lock(f_lock);
    if (f_disposed) throw InvalidOperationException("FutureQueue is Disposed");
    item->SetParent(parent);
    f_pairs.push_back(item);
  }
  Start();
}

void FutureQueue::Start() {
  {
    std::lock_guard lock(f_lock);
    if (f_startedWorkerCount >= f_workerCount || f_startedWorkerCount >= static_cast<int>(f_pairs.size())) return;
    ChangeWorkerCount(1);
  }
  PostConsume();
}

void FutureQueue::ChangeWorkerCount(int change) {
  std::lock_guard lock(f_lock);
  f_startedWorkerCount += change;
  RunGuarded([this] { WorkerCountChanged.Raise(f_startedWorkerCount); });
}

void FutureQueue::PostConsume() {
  f_executer.Post(OrElse([self = shared_from_this()] { self->Consume(); },
                         [self = shared_from_this()] {
                           // The executer has ended, and with it this worker: nobody would take the items that wait.
                           self->ChangeWorkerCount(-1);
                           self->FutureQueue::ResetQueue();
                         }));
}

void FutureQueue::Consume() {
  if (f_disposed) return;
  {
    std::lock_guard lock(f_lock);
    if (f_pairs.empty()) return ChangeWorkerCount(-1);
  }
  Execute();
}

void FutureQueue::Execute() {
  IFuture<> item;
  {
    std::lock_guard lock(f_lock);
    if (f_pairs.empty()) return ChangeWorkerCount(-1);
    item = std::move(f_pairs.front());
    f_pairs.pop_front();
  }
  if (item->IsCompleted()) return PostConsume();

  IFuture<> operation;
  try {
    operation = StartOperation(*item);
    if (!operation) throw InvalidOperationException("A queue made no future for its item.");
  } catch (...) {
    FirstError error;
    error.Try([&, thrown = std::current_exception()] { item->SetException(thrown); });
    PostConsume();
    return error.Raise();
  }
  bool disposed;
  {
    std::lock_guard lock(f_lock);
    disposed = f_disposed;
    if (!disposed) f_futures.push_back(operation);
  }
  FutureCompletionSourceEx::LinkUnder(operation, item->Parent());
  item->SetParent(operation);
  FutureCompletionSourceEx::From(item, operation);
  operation->OnCompleted([self = shared_from_this(), operation = operation.get(), item = std::weak_ptr(item)] {
    // Whoever holds thousands of items must not hold all that their operations have read as well.
    if (const auto done = item.lock(); done && done->IsRanToCompletion()) done->SetParent(nullptr);
    self->OnOperationCompleted(operation->shared_from_this());
  });
  if (disposed) operation->DisposeRecursive();
}

void FutureQueue::OnOperationCompleted(const IFuture<>& operation) {
  {
    std::lock_guard lock(f_lock);
    std::erase(f_futures, operation);
  }
  PostConsume();
}

void FutureQueue::ResetQueue() {
  std::deque<IFuture<>> dropped;
  {
    std::lock_guard lock(f_lock);
    dropped.swap(f_pairs);
  }
  FirstError error;
  for (const auto& item : dropped) error.Try([&] { item->Cancel(); });
  error.Raise();
}

void FutureQueue::Dispose() {
  std::vector<IFuture<>> futures;
  {
    std::lock_guard lock(f_lock);
    f_disposed = true;
    futures.swap(f_futures);
  }
  FirstError error;
  for (const auto& future : futures) error.Try([&] { future->DisposeRecursive(); });
  error.Try([&] { FutureQueue::ResetQueue(); });
  error.Raise();
}

}  // namespace KvSystem
