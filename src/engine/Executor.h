#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

/// Whether this code runs as a job. A job may read the clock, loaded tables and files, and touches nothing else of the
/// game. One that a deterministic executor runs on the main thread counts as a worker all the same.
bool OnWorker();
bool OnMainThread();
/// How long a processor has worked for this thread, whatever else the machine does.
double ThreadSeconds();

/// Runs jobs beside the game and brings results back to the main thread.
class Executor {
 public:
  enum class Mode {
    Threaded,
    Deterministic,  ///< jobs wait for `RunJobs` and run there one after the other, so that a test repeats exactly
  };

  explicit Executor(Mode mode = Mode::Threaded) : f_mode(mode) {}
  ~Executor() { Finish(); }
  /// Ends all jobs, since a save may be among them, and then the threads. Later jobs run at once; posts are dropped.
  void Finish();

  /// Runs once on some worker. Jobs have no order among themselves, and at least four run at the same time.
  /// From any thread. An error that leaves the job reaches the main thread through `RunPosts`.
  void Run(std::function<void()> job);
  /// Runs the job, and hands its result to `then` on the main thread.
  template <class Job, class Then>
  void Run(Job job, Then then) {
    Run([this, job = std::move(job), then = std::move(then)]() mutable {
      try {
        if constexpr (std::is_void_v<std::invoke_result_t<Job&>>) {
          job();
          Post(std::move(then));
        } else {
          auto result = std::make_shared<std::invoke_result_t<Job&>>(job());
          Post([then = std::move(then), result]() mutable { then(std::move(*result)); });
        }
      } catch (...) {
        // What `then` holds belongs to the main thread and must end there.
        Post([then = std::move(then), error = std::current_exception()] { std::rethrow_exception(error); });
      }
    });
  }

  /// Runs on the main thread, at the next `RunPosts` and never at once. From any thread, kept in order.
  void Post(std::function<void()> action);

  /// Once a frame, when routines resume: everything posted before the call. What an action posts waits for the next
  /// call. Each runs, whatever the others throw; the first error is thrown at the end.
  void RunPosts();
  /// Once a tick: in deterministic mode, every job that waits, and those that these start. Otherwise nothing.
  void RunJobs();

  /// Neither a job nor a post is waiting or running.
  bool idle() const;
  Mode mode() const { return f_mode; }
  /// What jobs have taken of the main thread in deterministic mode. In the game, workers do them meanwhile.
  double jobSeconds() const { return f_jobSeconds; }

 private:
  void Work();
  /// Takes the first job from the line. The lock is open while it runs.
  void RunNext(std::unique_lock<std::mutex>& lock);
  void Execute(const std::function<void()>& job);

  const Mode f_mode;
  mutable std::mutex f_lock;
  std::condition_variable f_wake;
  std::deque<std::function<void()>> f_jobs;
  std::vector<std::thread> f_workers;
  size_t f_resting = 0, f_running = 0;
  bool f_ending = false;
  double f_jobSeconds = 0;

  std::vector<std::function<void()>> f_posts, f_draining;
};

/// Each `Set` lets one waiting thread pass, or the next that comes.
class AutoResetEvent {
 public:
  void Set();
  void Reset();
  void Wait();
  /// False when the time runs out first; 0 only looks.
  bool Wait(int32_t milliseconds);

 private:
  std::mutex f_lock;
  std::condition_variable f_wake;
  bool f_set = false;
};

}  // namespace engine
