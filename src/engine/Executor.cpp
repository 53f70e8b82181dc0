/*
 * Runs jobs on worker threads, or on the caller's thread in deterministic mode, and keeps posted
 * actions for whoever calls RunPosts. An exception from a job travels through Post and is thrown
 * again out of RunPosts. The lock is free while a job or an action runs, so these may call Run and
 * Post themselves. Finish ends the workers and drops the actions still posted.
 */
#include "engine/Executor.h"

#include <ctime>

namespace engine {

namespace {
const std::thread::id MAIN_THREAD = std::this_thread::get_id();
thread_local bool inJob = false;
}  // namespace

bool OnWorker() { return inJob; }
// False inside a job even on the main thread, so a job gets the same answer in both modes.
bool OnMainThread() { return !inJob && std::this_thread::get_id() == MAIN_THREAD; }

double ThreadSeconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

void Executor::Finish() {
  RunJobs();
  {
    std::lock_guard lock(f_lock);
    f_ending = true;
  }
  f_wake.notify_all();
  for (auto& worker : f_workers) worker.join();
  f_workers.clear();
  // Let go outside the lock: an action may own what posts or runs something in its end.
  std::vector<std::function<void()>> dropped;
  // Locals end in reverse order: the lock is freed first, then `dropped` destroys the actions.
  std::lock_guard lock(f_lock);
  dropped.swap(f_posts);
}

void Executor::Run(std::function<void()> job) {
  std::unique_lock lock(f_lock);
  if (f_ending) {
    lock.unlock();
    return Execute(job);
  }
  f_jobs.push_back(std::move(job));
  if (f_mode == Mode::Deterministic) return;
  // Threads start when they are first needed: most tests need none.
  static const size_t MOST = std::max(4u, std::thread::hardware_concurrency());
  // Two jobs with one thread resting start another; it looks at the queue before it waits, so it
  // needs no wake-up.
  if (f_jobs.size() > f_resting && f_workers.size() < MOST) {
    f_workers.emplace_back([this] { Work(); });
    return;
  }
  // Whoever wakes wants the lock.
  lock.unlock();
  f_wake.notify_one();
}

void Executor::Work() {
  std::unique_lock lock(f_lock);
  for (;;) {
    f_resting++;
    f_wake.wait(lock, [this] { return !f_jobs.empty() || f_ending; });
    f_resting--;
    // Reached with an empty queue only when ending, so queued jobs are still run before Finish has
    // joined the workers.
    if (f_jobs.empty()) return;
    RunNext(lock);
  }
}

void Executor::RunNext(std::unique_lock<std::mutex>& lock) {
  auto job = std::move(f_jobs.front());
  f_jobs.pop_front();
  f_running++;
  lock.unlock();
  Execute(job);
  // What the job owns is destroyed without the lock and while f_running still counts it, so idle()
  // stays false until then.
  job = nullptr;
  lock.lock();
  f_running--;
}

void Executor::Execute(const std::function<void()>& job) {
  const bool outer = std::exchange(inJob, true);
  try {
    job();
  } catch (...) {
    Post([error = std::current_exception()] { std::rethrow_exception(error); });
  }
  inJob = outer;
}

void Executor::Post(std::function<void()> action) {
  std::lock_guard lock(f_lock);
  if (!f_ending) f_posts.push_back(std::move(action));
}

void Executor::RunPosts() {
  if (!f_draining.empty()) return;  // an action that steps the frame itself
  {
    std::lock_guard lock(f_lock);
    // Actions posted from here on wait for the next call.
    f_draining.swap(f_posts);
  }
  std::exception_ptr first;
  for (auto& action : f_draining) {
    try {
      action();
    } catch (...) {
      // Of three failures one is thrown now; the others are posted again and surface one a call.
      if (!first) first = std::current_exception();
      else Post([error = std::current_exception()] { std::rethrow_exception(error); });
    }
  }
  f_draining.clear();
  if (first) std::rethrow_exception(first);
}

void Executor::RunJobs() {
  if (f_mode != Mode::Deterministic) return;
  std::unique_lock lock(f_lock);
  if (f_jobs.empty()) return;
  const double began = ThreadSeconds();
  while (!f_jobs.empty()) RunNext(lock);
  f_jobSeconds += ThreadSeconds() - began;
}

bool Executor::idle() const {
  std::lock_guard lock(f_lock);
  return f_jobs.empty() && f_running == 0 && f_posts.empty() && f_draining.empty();
}

void AutoResetEvent::Set() {
  {
    std::lock_guard lock(f_lock);
    f_set = true;
  }
  f_wake.notify_one();
}

void AutoResetEvent::Reset() {
  std::lock_guard lock(f_lock);
  f_set = false;
}

void AutoResetEvent::Wait() {
  std::unique_lock lock(f_lock);
  // Taking the signal clears it: two Sets before a Wait let only one Wait through.
  f_wake.wait(lock, [this] { return std::exchange(f_set, false); });
}

bool AutoResetEvent::Wait(int32_t milliseconds) {
  std::unique_lock lock(f_lock);
  return f_wake.wait_for(lock, std::chrono::milliseconds(milliseconds), [this] { return std::exchange(f_set, false); });
}

}  // namespace engine
