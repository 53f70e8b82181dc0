#pragma once
#include "partner/Singleton.h"

namespace KvSystem {

enum class JobType : int32_t { ResultfulJob, AsyncThreadJob, CoroutineJob, ParallelJob, SerializeJob };

template <class TNotice> struct NotifyEventArgs {
  TNotice Notice;
};

class AbstractJob;
using IJob = AbstractJob;

/// What jobs tell: `sender` is the job whose event it is.
template <class TNotice> using NotifyEvent = Event<const std::shared_ptr<IJob>&, const NotifyEventArgs<TNotice>&>;

/// A named piece of work that JobManager steps once a frame until it ends. A job runs once; hold it by std::make_shared.
class AbstractJob : public IWaitObject<>, public std::enable_shared_from_this<AbstractJob> {
 public:
  static constexpr const char* DefaultJobName = "Anonymous";

  /// The next step; false when it found the job ended.
  bool MoveNext();
  void Reset();  ///< not supported: throws

  /// From the first step on, for ever.
  bool IsBusy() const { return f_busy; }

  const KvSystem::JobType JobType;
  std::string Name;  ///< a label
  /// Milliseconds since the start of the program; 0 until then.
  int64_t StartTime = 0, EndTime = 0;
  /// Raised with StartTime by the first step, and with EndTime by the last.
  NotifyEvent<int64_t> Start, End;

 protected:
  AbstractJob(KvSystem::JobType jobType, std::string name) : JobType(jobType), Name(std::move(name)) {}
  virtual bool Step() = 0;  ///< true when the job has ended

 private:
  bool f_busy = false;
};

/// Work written as a routine, whose waits it keeps, or as one action.
class Job : public AbstractJob {
 public:
  Job(engine::Routine iterator, std::string name)
      : AbstractJob(JobType::CoroutineJob, std::move(name)), f_iterator(std::move(iterator)) {}
  /// Ends one step after the action has run.
  Job(std::function<void()> action, std::string name) : Job(OneAction(std::move(action)), std::move(name)) {}

  bool IsDone() const override { return f_done; }
  bool IsSuccess() const override { return f_done; }
  std::shared_ptr<IErrorObject> ErrorObj() const override { return nullptr; }

 protected:
  bool Step() override;

 private:
  static engine::Routine OneAction(std::function<void()> action);

  engine::Routine f_iterator;
  bool f_done = false;
};

/// Starts asynchronous work once and keeps the object that will tell its outcome. T is an IWaitObject.
template <class T> class AsyncFunction {
 public:
  virtual ~AsyncFunction() = default;
  bool Run() {
    if (f_asyncResult) return false;
    f_asyncResult = CallFunction();
    return true;
  }
  bool IsDone() const { return f_asyncResult && f_asyncResult->IsDone(); }
  const std::shared_ptr<T>& AsyncResult() const { return f_asyncResult; }

 protected:
  virtual std::shared_ptr<T> CallFunction() = 0;

 private:
  std::shared_ptr<T> f_asyncResult;
};

/// Starts one asynchronous function and ends with its result.
template <class T> class ResultfulJob : public AbstractJob {
 public:
  bool IsDone() const override { return f_asyncFunction && f_asyncFunction->IsDone(); }
  bool IsSuccess() const override { return IsDone() && AsyncResult()->IsSuccess(); }
  std::shared_ptr<IErrorObject> ErrorObj() const override {
    return IsDone() && !IsSuccess() ? AsyncResult()->ErrorObj() : nullptr;
  }
  /// Null before the first step.
  std::shared_ptr<T> AsyncResult() const { return f_asyncFunction ? f_asyncFunction->AsyncResult() : nullptr; }

 protected:
  ResultfulJob() : AbstractJob(JobType::ResultfulJob, DefaultJobName) {}
  /// For the constructors of subclasses.
  void Initialized(std::shared_ptr<AsyncFunction<T>> unexecutedFunc, std::string name) {
    f_asyncFunctionInitialParam = std::move(unexecutedFunc);
    Name = std::move(name);
  }
  bool Step() override {
    f_asyncFunction = f_asyncFunctionInitialParam;
    f_asyncFunction->Run();
    return f_asyncFunction->IsDone();
  }

 private:
  std::shared_ptr<AsyncFunction<T>> f_asyncFunction, f_asyncFunctionInitialParam;
};

/// The function starts the work and answers with the object to wait for.
template <class T> class AsyncJob : public ResultfulJob<T> {
 public:
  AsyncJob(std::function<std::shared_ptr<T>()> func, std::string name) {
    struct Function : AsyncFunction<T> {
      explicit Function(std::function<std::shared_ptr<T>()> func) : func(std::move(func)) {}
      std::shared_ptr<T> CallFunction() override { return func(); }
      std::function<std::shared_ptr<T>()> func;
    };
    this->Initialized(std::make_shared<Function>(std::move(func)), std::move(name));
  }
};

/// Ends when another job is done, with its outcome. It does not start that job.
class WaitJob : public AsyncJob<IWaitObject<>> {
 public:
  WaitJob(std::shared_ptr<IJob> sourceJob, std::string name)
      : AsyncJob([sourceJob = std::move(sourceJob)] { return sourceJob; }, std::move(name)) {}
};

class JobManager : public Singleton<JobManager>, public IDestroyPrepareable {
 public:
  DECLARE_CLASS()

  /// The first step is taken inside this call, the others once a frame. A busy job is refused with an empty handle.
  static engine::RoutineHandle Run(const std::shared_ptr<IJob>& job);

  int32_t PrepareDestroyPriority() const override { return std::numeric_limits<int32_t>::max(); }
  bool IsIgnoredReBootDestroy() const override { return true; }
  std::shared_ptr<IWaitObject<>> PrepareDestroy(bool isReboot) override;
};

}  // namespace KvSystem
