/*
 * Presents work on a worker thread as a job that its owner steps until it is done. The first
 * Step() starts the work through the processor, and later ones only look at the done flag. The
 * executer records its outcome before that flag is set, so the job reads the outcome only once
 * IsDone() is true.
 */
#pragma once

#include "engine/Executor.h"
#include "partner/Job.h"

namespace KvSystem {

class IAsyncThreadPoolExecuter {
 public:
  virtual ~IAsyncThreadPoolExecuter() = default;
  virtual void Execute() = 0;
};

/// Work for a thread that records its own outcome: ExecuteInternal() ends with Finalized(). An error that it throws
/// becomes the error object.
class InnerAsyncThreadExecuter : public IAsyncThreadPoolExecuter, public AsyncResult<> {
 public:
  void Execute() override;

 protected:
  virtual void ExecuteInternal() = 0;
};

class AsyncThreadSimpleExecuter : public InnerAsyncThreadExecuter {
 public:
  explicit AsyncThreadSimpleExecuter(std::function<void()> action) : f_action(std::move(action)) {}

 protected:
  // If the action throws, Finalized(nullptr) is skipped and Execute() records the error instead.
  void ExecuteInternal() override {
    f_action();
    Finalized(nullptr);
  }

 private:
  std::function<void()> f_action;
};

/// Runs one executer once on a worker thread.
class AsyncThreadPoolProcessor {
 public:
  explicit AsyncThreadPoolProcessor(std::shared_ptr<IAsyncThreadPoolExecuter> asyncExecuter)
      : AsyncExecuter(std::move(asyncExecuter)) {}
  static bool IsWorkerThread() { return engine::OnWorker(); }

  void Run();
  // Stays true after the work has ended; IsDone() tells the end.
  bool IsBusy() const { return f_busy; }
  bool IsDone() const { return *f_done; }

  const std::shared_ptr<IAsyncThreadPoolExecuter> AsyncExecuter;

 private:
  bool f_busy = false;
  // Set on the worker and read from other threads, hence atomic; shared, since the task may still
  // set it after this object is gone.
  std::shared_ptr<std::atomic<bool>> f_done = std::make_shared<std::atomic<bool>>(false);
};

class AsyncThreadJob : public AbstractJob {
 public:
  AsyncThreadJob(std::shared_ptr<InnerAsyncThreadExecuter> executer, std::string name)
      : AbstractJob(JobType::AsyncThreadJob, std::move(name)), f_executer(executer), f_processor(executer) {}

  bool IsDone() const override { return f_processor.IsDone(); }
  bool IsSuccess() const override { return IsDone() && f_executer->IsSuccess(); }
  // Null while the work runs too, so null alone does not mean success.
  std::shared_ptr<IErrorObject> ErrorObj() const override { return IsDone() ? f_executer->ErrorObj() : nullptr; }
  /// Null while the work is running.
  std::shared_ptr<InnerAsyncThreadExecuter> EndedExecuter() const { return IsDone() ? f_executer : nullptr; }

 protected:
  bool Step() override {
    f_processor.Run();
    return IsDone();
  }

 private:
  const std::shared_ptr<InnerAsyncThreadExecuter> f_executer;
  AsyncThreadPoolProcessor f_processor;
};

class AsyncThreadSimpleJob : public AsyncThreadJob {
 public:
  AsyncThreadSimpleJob(std::function<void()> action, std::string name)
      : AsyncThreadJob(std::make_shared<AsyncThreadSimpleExecuter>(std::move(action)), std::move(name)) {}
};

}  // namespace KvSystem
