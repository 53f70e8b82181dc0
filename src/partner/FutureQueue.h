#pragma once
#include <deque>

#include "partner/Event.h"
#include "partner/Futures.h"

namespace KvSystem {

/// What future queues do whatever they work on. Hold a queue by std::make_shared; it lives until its workers have stopped.
class FutureQueue : public ICancelable, public std::enable_shared_from_this<FutureQueue> {
 public:
  /// Starts one more worker if allowed, and if more items wait than workers run.
  virtual void Start();
  /// Cancels the operations under way, with their running ancestors, and the items that wait.
  void Dispose() override;
  bool IsDisposed() const override { return f_disposed; }

  /// Raised with the new number of running workers, under the queue's re-entrant lock.
  Event<int> WorkerCountChanged;

 protected:
  static constexpr int DefaultWorkerCount = 1;

  FutureQueue(IExecuter& executer, int workerCount) : f_workerCount(workerCount), f_executer(executer) {}

  /// One step of a worker: takes the next item, or stops.
  virtual void Consume();
  /// Takes the next item and starts its operation. The worker's next step follows when that has ended.
  void Execute();
  /// Cancels the items that wait; operations under way go on.
  virtual void ResetQueue();
  void Add(const IFuture<>& item, const IFuture<>& parent);
  virtual IFuture<> StartOperation(Future<>& item) = 0;

  std::recursive_mutex f_lock;
  std::deque<IFuture<>> f_pairs;
  int f_startedWorkerCount = 0;

 private:
  void ChangeWorkerCount(int change);
  void PostConsume();
  void OnOperationCompleted(const IFuture<>& operation);

  const int f_workerCount;
  IExecuter& f_executer;
  std::vector<IFuture<>> f_futures;
  std::atomic<bool> f_disposed = false;
};

template <class TArgument, class TResult> class IFutureQueueProcessor {
 public:
  virtual ~IFutureQueueProcessor() = default;
  virtual IFuture<TResult> Process(const TArgument& argument) = 0;
  virtual std::string Description(const TArgument& argument, const Future<TResult>& future) = 0;
};

/// Runs one operation for each argument, in the order they were queued, on at most `workerCount` workers at a time.
template <class TArgument, class TResult>
class FutureQueueBase : public FutureQueue, public IFutureQueueProcessor<TArgument, TResult> {
 public:
  /// An item, and the future that its caller holds.
  struct Pair : Future<TResult> {
    Pair(std::weak_ptr<FutureQueue> queue, TArgument argument) : Queue(std::move(queue)), Argument(std::move(argument)) {}
    std::string ToString() const override {
      const auto queue = Queue.lock();
      return queue ? static_cast<FutureQueueBase&>(*queue).Description(Argument, *this) : Future<TResult>::ToString();
    }

    const std::weak_ptr<FutureQueue> Queue;
    const TArgument Argument;
  };

  explicit FutureQueueBase(IExecuter& executer, int workerCount = DefaultWorkerCount) : FutureQueue(executer, workerCount) {}

  virtual IFuture<TResult> Enqueue(TArgument argument, IFuture<> parent = nullptr) {
    auto item = std::make_shared<Pair>(weak_from_this(), std::move(argument));
    Add(item, parent);
    return item;
  }

 private:
  IFuture<> StartOperation(Future<>& item) final { return this->Process(static_cast<Pair&>(item).Argument); }
};

/// A queue whose subclasses steer the workers themselves, by their own Consume().
template <class TArgument, class TResult> class FutureQueueBase2 : public FutureQueueBase<TArgument, TResult> {
 public:
  using FutureQueueBase<TArgument, TResult>::FutureQueueBase;
  void ResetQueue() override { FutureQueue::ResetQueue(); }

  const std::deque<IFuture<>>& Pairs() const { return this->f_pairs; }
  int StartedWorkerCount() const { return this->f_startedWorkerCount; }
  void SetStartedWorkerCount(int count) { this->f_startedWorkerCount = count; }
};

}  // namespace KvSystem
