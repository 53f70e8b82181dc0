/*
 * Puts futures, queues, jobs and plug-in tasks under real threads while the main thread runs
 * frames. Work goes out to the thread pool, and its outcome is awaited in StepUntil, which keeps
 * the world moving so that results can come back to the main thread. Since the timing differs from
 * run to run, the tests expect only what holds in whatever order the threads proceed.
 */
#include <gtest/gtest.h>

#include <numeric>
#include <thread>

#include "partner/AsyncThreadJob.h"
#include "partner/FutureQueue.h"
#include "partner/ParallelFuture.h"
#include "partner/PluginBundler.h"
#include "partner/TimeFutures.h"

using namespace KvSystem;

namespace {

/// Doubles numbers on threads; every seventh fails.
class DoublingQueue : public FutureQueueBase<int, int> {
 public:
  using FutureQueueBase::FutureQueueBase;
  // The number is captured by value, as the reference may be gone when the pool runs the function.
  // Zero counts as a multiple of seven and fails too.
  IFuture<int> Process(const int& number) override {
    return Futures::StartNew([number] { return number % 7 == 0 ? throw std::runtime_error("seven") : number * 2; },
                             ThreadPoolExecuter::Instance());
  }
  std::string Description(const int& number, const Future<int>&) override { return std::to_string(number); }
};

/// A world whose jobs really run beside it.
struct ThreadsTest : testing::Test {
  // Yields after each frame so that workers get their turn. It has no limit of its own and returns
  // only once done is true.
  template <class F> void StepUntil(F done) {
    while (!done()) {
      world.RunFrame(0.01f);
      std::this_thread::yield();
    }
  }
  engine::World world{engine::MakeDeviceClock()};
};

}  // namespace

TEST_F(ThreadsTest, ChainsCrossThreadsAndComeBack) {
  std::vector<IFuture<int>> chains;
  int onMain = 0;
  for (int i = 0; i < 300; ++i) {
    const auto started = Futures::StartNew([i] { return i; }, ThreadPoolExecuter::Instance());
    const auto next = Futures::Next(started, [](const IFuture<int>& source) {
      // The result is copied out before the new work starts, so the worker does not touch the
      // source future.
      return Futures::StartNew([number = source->Result()] { return number + 1; }, ThreadPoolExecuter::Instance());
    });
    chains.push_back(Futures::NextOn(next, CoroutineExecuter::Instance()));
    // Adds one only on the main thread, so a callback run elsewhere would leave the sum below 300.
    Futures::Do(chains.back(), [&](const auto&) { onMain += engine::OnMainThread(); }, FutureStatus::RanToCompletion);
  }
  const auto all = Futures::Parallel(chains);
  StepUntil([&] { return all->IsCompleted(); });
  // Each chain yields i + 1, so the sum runs from 1 to 300 and is 45,150.
  EXPECT_EQ(std::accumulate(all->Result().begin(), all->Result().end(), 0), 300 * 301 / 2);
  EXPECT_EQ(onMain, 300);
}

TEST_F(ThreadsTest, ALateContinuationOvertakesNoneThatStillRun) {
  const auto future = std::make_shared<Future<int>>();
  std::atomic<bool> entered = false, added = false;
  std::vector<std::string> calls;
  // Keeps the worker inside the first continuation until the main thread has added another. That
  // later one must neither run at once, ahead of "tables filled", nor make OnCompleted wait,
  // because added is set only after the call returns.
  future->OnCompleted([&] {
    entered = true;
    while (!added) std::this_thread::yield();
    calls.push_back("tables filled");
    // Added on the thread that is running the continuations, it comes before "tables read",
    // although that one was added earlier.
    future->OnCompleted([&] { calls.push_back("nested"); });
  });
  std::thread worker([&] { future->SetResult(1); });
  while (!entered) std::this_thread::yield();
  future->OnCompleted([&] { calls.push_back("tables read"); });
  added = true;
  worker.join();
  // With the worker joined nothing is running any more, so this one is called within OnCompleted
  // itself.
  future->OnCompleted([&] { calls.push_back("at once"); });
  EXPECT_EQ(calls, (std::vector<std::string>{"tables filled", "nested", "tables read", "at once"}));
}

TEST_F(ThreadsTest, QueuesOnThreadsEndEveryItem) {
  for (IExecuter* executer : {static_cast<IExecuter*>(&ThreadPoolExecuter::Instance()),
                              static_cast<IExecuter*>(&CoroutineExecuter::Instance())}) {
    const auto queue = std::make_shared<DoublingQueue>(*executer, 4);
    // Sized in advance, so the two threads write to separate elements and the vector does not move
    // under them.
    std::vector<IFuture<int>> items(200);
    std::thread other([&] {
      for (int i = 100; i < 200; ++i) items[i] = queue->Enqueue(i);
    });
    for (int i = 0; i < 100; ++i) items[i] = queue->Enqueue(i);
    other.join();
    // An item may have ended before its Cancel arrives, so the test asks only that it is
    // completed. The items looked at below, 11 and 21, are not among the canceled ones; 21 fails
    // as a multiple of seven.
    for (int i = 0; i < 200; i += 10) items[i]->Cancel();
    StepUntil([&] { return std::ranges::all_of(items, [](const auto& item) { return item->IsCompleted(); }); });
    EXPECT_EQ(items[11]->Result(), 22);
    EXPECT_TRUE(items[21]->IsFaulted());
  }
}

TEST_F(ThreadsTest, WhatIsDisposedMidwayEndsToo) {
  for (int round = 0; round < 30; ++round) {
    const auto queue = std::make_shared<DoublingQueue>(ThreadPoolExecuter::Instance(), 3);
    std::vector<IFuture<int>> items;
    for (int i = 0; i < 20; ++i) items.push_back(queue->Enqueue(i));
    const auto all = Futures::Parallel(items);
    // The limit of a million tries and the 100 seconds of the timer are far off, so it is Dispose
    // that ends both.
    const auto retry = Futures::Retry(
        [] { return Futures::StartNew([]() -> int { throw std::runtime_error("again"); }, ThreadPoolExecuter::Instance()); },
        RetryTriggers::CountLimit(1'000'000, {}));
    const auto timer = std::make_shared<TimerFuture<int>>(1, engine::TimeSpan::FromSeconds(100))->Start();
    world.RunFrame(0.01f);
    // Disposes the queue while the main thread disposes the future that waits for its items; the
    // rounds repeat this to vary the timing.
    std::thread other([&] { queue->Dispose(); });
    all->Dispose();
    retry->Dispose();
    timer->Dispose();
    other.join();
    // No frame runs after the Dispose calls, so they must end the items themselves. The joined
    // future may already have failed, hence only IsCompleted is asked of it.
    for (const auto& item : items) EXPECT_TRUE(item->IsCompleted());
    EXPECT_TRUE(all->IsCompleted() && retry->IsCanceled() && timer->IsCanceled());
  }
}

TEST_F(ThreadsTest, JobsOnThreadsAreSeenByTheMainThread) {
  std::atomic<int> ran = 0;
  std::vector<std::shared_ptr<AsyncThreadSimpleJob>> jobs;
  for (int i = 0; i < 50; ++i) {
    jobs.push_back(std::make_shared<AsyncThreadSimpleJob>([&] { ++ran; }, "job"));
    JobManager::Run(jobs.back());
  }
  StepUntil([&] { return std::ranges::all_of(jobs, [](const auto& job) { return job->IsSuccess(); }); });
  EXPECT_EQ(ran, 50);
}

TEST_F(ThreadsTest, AnyThreadWritesTasksForPlugIns) {
  // Static so that the lambda needs no capture and can become a plain function pointer. It is
  // reset because it keeps its value if the test is repeated.
  static int entered;
  entered = 0;
  constexpr auto COUNT = +[](const void*, int32_t) -> int32_t { return ++entered; };
  // Created here first, so the threads find an existing bundler.
  Native::PluginBundler::Instance();
  std::vector<std::thread> others;
  for (int i = 0; i < 4; ++i) {
    others.emplace_back([] {
      for (int task = 0; task < 100; ++task) Native::PluginBundler::PushTask(COUNT, {});
    });
  }
  // New singletons come meanwhile.
  JobManager::Instance();
  // Four threads push 100 tasks each; a lost task would keep this from ending.
  StepUntil([] { return entered == 400; });
  for (auto& other : others) other.join();
}
