/*
 * Checks how a future reaches its one outcome and how that outcome travels through futures built
 * on it. A table of three endings, a result, a cancellation and an error, is applied to single
 * futures and to the combinators, both before and after they are built. Further tests cover
 * disposal up the chain of parents, faults nobody handles, work dropped by an executer, groups and
 * retries. Nearly everything runs on the test's own thread; real threads appear where blocking or
 * racing is the point.
 */
#include <gmock/gmock.h>
#include <thread>

#include "ManualExecuter.h"
#include "partner/Futures.h"
#include "partner/ParallelFuture.h"
#include "partner/RetryFuture.h"

using namespace KvSystem;
using testing::ElementsAre;

namespace {

std::exception_ptr Error(const std::string& text) { return std::make_exception_ptr(std::runtime_error(text)); }

/// The outcome in one line: "7", "canceled", "error: text" or "running".
std::string Outcome(const IFuture<int>& future) {
  // The status is asked first because Result blocks on a running future and throws on a canceled
  // or faulted one.
  switch (future->Status()) {
    case FutureStatus::Running: return "running";
    case FutureStatus::Canceled: return "canceled";
    case FutureStatus::Faulted: return "error: " + ErrorText(future->Exception());
    default: return std::to_string(future->Result());
  }
}

// A way to finish a future, with the text that Outcome gives for it afterwards.
struct Ending {
  const char* name;
  std::function<void(Future<int>&)> end;
  std::string outcome;
};
// The combinator test lists its expectations by index in this order: result, cancellation, error.
// Both have to change together.
const Ending ENDINGS[] = {
    {"result", [](auto& future) { future.SetResult(7); }, "7"},
    {"cancellation", [](auto& future) { future.Cancel(); }, "canceled"},
    {"error", [](auto& future) { future.SetException(Error("lost")); }, "error: lost"},
};

}  // namespace

TEST(FutureTest, TheFirstOutcomeStays) {
  for (const auto& first : ENDINGS) {
    for (const auto& second : ENDINGS) {
      const auto future = std::make_shared<Future<int>>();
      int calls = 0;
      // Registered before the end this runs once, and the one added after the end runs
      // immediately, which makes two calls however often the future is ended.
      future->OnCompleted([&] { ++calls; });
      first.end(*future);
      second.end(*future);
      future->OnCompleted([&] { ++calls; });
      EXPECT_EQ(Outcome(future), first.outcome) << second.name;
      EXPECT_EQ(calls, 2);
    }
  }
}

TEST(FutureTest, ReadingAResultSaysWhyThereIsNone) {
  const auto canceled = std::make_shared<Future<int>>();
  // GetResult does not wait: on a running future it gives the default value, here 0.
  EXPECT_EQ(canceled->GetResult(), 0);
  canceled->Cancel();
  // Waiting for a canceled future returns quietly; asking for its Result is what throws.
  canceled->Wait();
  try {
    canceled->Result();
    // Reached if Result did not throw; without it the test would pass although no handler had run.
    FAIL();
  } catch (const FutureCanceledException& e) {
    EXPECT_EQ(e.Future, canceled);
  }

  const auto faulted = Futures::Throw<int>(Error("lost"));
  try {
    faulted->Result();
    FAIL();
  } catch (const NotHandledException& e) {
    EXPECT_EQ(e.Future, faulted);
    EXPECT_STREQ(e.what(), "lost");
    EXPECT_EQ(ErrorText(Futures::Throw<int>(std::current_exception())->Exception()), "lost");  // no wrapper is stored
  }
  EXPECT_THROW(faulted->Wait(), std::runtime_error);
  EXPECT_THROW(faulted->GetAwaiter().GetResult(), std::runtime_error);
}

TEST(FutureTest, AThrowingContinuationStopsNeitherTheOthersNorAWaitingThread) {
  const auto future = std::make_shared<Future<int>>();
  std::vector<std::string> calls;
  future->OnCompleted([&] { calls.push_back("a"); });
  // The two throwing continuations use unrelated types, so the runtime_error that leaves SetResult
  // shows that the first error is passed on. b must still be called after both.
  future->OnCompleted([&] { throw std::runtime_error("first"); });
  future->OnCompleted([&] { throw std::logic_error("second"); });
  future->OnCompleted([&] { calls.push_back("b"); });
  std::atomic<bool> waiting = false;
  std::thread waiter([&] {
    waiting = true;
    EXPECT_EQ(future->Result(), 3);
  });
  while (!waiting) std::this_thread::yield();
  // This must come before the join, because the waiter blocks until there is a result. The outcome
  // is set even though SetResult throws.
  EXPECT_THROW(future->SetResult(3), std::runtime_error);
  waiter.join();
  EXPECT_THAT(calls, ElementsAre("a", "b"));
}

TEST(FutureTest, DisposingEndsTheRunningAncestors) {
  const auto done = Futures::Return(1);
  const auto running = std::make_shared<Future<int>>();
  // Builds the chain last, running, done. Disposing the subscription climbs it and cancels the two
  // that are open, but leaves done as it is, since it had already completed.
  running->SetParent(done);
  const auto last = Futures::Select(IFuture<int>(running), [](const auto& source) { return source->Result(); });
  const auto subscription = last->Subscribe([](int) { ADD_FAILURE(); });
  subscription->Dispose();
  subscription->Dispose();
  EXPECT_TRUE(last->IsCanceled() && last->IsDisposed());
  EXPECT_TRUE(running->IsCanceled() && running->IsDisposed());
  EXPECT_FALSE(done->IsDisposed());
  EXPECT_EQ(FutureCompletionSourceEx::RootParent(last), done);
}

TEST(FutureTest, AFaultWithoutAHandlerReachesWhoeverCausedIt) {
  const auto future = std::make_shared<Future<int>>();
  std::string subscriber;
  // The handler refers to a local string and is registered beyond this test, so it has to be
  // removed by its id before the test ends.
  const int id = Errors::AddRaised([&](const auto&, const std::string& from) { subscriber = from; });
  future->Subscribe([](int) {});
  // The subscription above has no error handler, so the fault comes back out of SetException to
  // whoever set it, and the report names the file that subscribed.
  EXPECT_THROW(future->SetException(Error("lost")), NotHandledException);
  EXPECT_EQ(Errors::LastRaised(), future);
  EXPECT_NE(subscriber.find("FutureTest.cpp"), std::string::npos);
  Errors::RemoveRaised(id);

  std::string handled;
  // Subscribing to a future that has already faulted calls the handler immediately, and with a
  // handler nothing is thrown.
  future->Subscribe([](int) {}, [&](std::exception_ptr e) { handled = ErrorText(e); });
  EXPECT_EQ(handled, "lost");
}

TEST(FutureTest, ADroppedProducerCancels) {
  IFuture<int> future;
  {
    FutureCompletionSource<int> source;
    future = source.Future;
    // Two copies share the future, and it is canceled once both are gone without having set an
    // outcome.
    const auto copy = source;
    EXPECT_TRUE(source.SetParent(Futures::Return(1)));
    EXPECT_FALSE(source.SetParent(nullptr));
  }
  EXPECT_TRUE(future->IsCanceled());

  FutureCompletionSource<int> source;
  source.SetResult(1);
  // After an outcome SetCanceled throws, whereas TrySetCanceled merely answers false.
  EXPECT_THROW(source.SetCanceled(), InvalidOperationException);
  EXPECT_FALSE(source.TrySetCanceled());
}

TEST(FuturesTest, OutcomesPassThroughEveryCombinator) {
  using Source = const IFuture<int>&;
  // Each row builds a future on a source and gives the outcome for each way the source may end.
  // Cancellation and error default to passing through unchanged, so a row names them just where
  // the combinator steps in: Catch turns the error into 1, while Catch for another type leaves it
  // alone.
  struct {
    const char* name;
    std::function<IFuture<int>(Source)> build;
    std::string onResult, onCancellation = "canceled", onError = "error: lost";
  } const cases[] = {
      {"Next", [](Source f) { return Futures::Next(f, [](Source f) { return Futures::Return(f->Result() + 1); }); }, "8"},
      {"Next to a failure", [](Source f) { return Futures::Next(f, [](Source) { return Futures::Throw<int>(Error("next")); }); }, "error: next"},
      {"Next throws", [](Source f) { return Futures::Next(f, [](Source) -> IFuture<int> { throw std::runtime_error("thrown"); }); }, "error: thrown"},
      {"Next to nothing", [](Source f) { return Futures::Next(f, [](Source) { return IFuture<int>(); }); }, "error: A continuation returned no future."},
      {"Select", [](Source f) { return Futures::Select(f, [](Source f) { return f->Result() * 2; }); }, "14"},
      {"Select throws", [](Source f) { return Futures::Select(f, [](Source) -> int { throw std::runtime_error("thrown"); }); }, "error: thrown"},
      {"Finally", [](Source f) { return Futures::Finally(f, [](Source) {}); }, "7"},
      {"Catch", [](Source f) { return Futures::Catch<std::runtime_error>(f, [](const auto&) { return Futures::Return(1); }); }, "7", "canceled", "1"},
      {"Catch another type", [](Source f) { return Futures::Catch<TimeoutException>(f, [](const auto&) { return Futures::Return(1); }); }, "7"},
      {"Catch throws", [](Source f) { return Futures::Catch<std::runtime_error>(f, [](const auto&) -> IFuture<int> { throw std::logic_error("worse"); }); }, "7", "canceled", "error: worse"},
      {"Rethrow", [](Source f) { return Futures::Rethrow<std::runtime_error>(f, [](const auto& e) { return KvSystemException(std::string("is ") + e.what(), KvSystemErrorType::TimeoutError); }); }, "7", "canceled", "error: is lost"},
      {"Rethrow another type", [](Source f) { return Futures::Rethrow<TimeoutException>(f, [](const auto& e) { return e; }); }, "7"},
      {"Rethrow nothing", [](Source f) { return Futures::Rethrow<std::runtime_error>(f, [](const auto&) { return std::exception_ptr(); }); }, "7"},
      {"Rethrow throws", [](Source f) { return Futures::Rethrow<std::runtime_error>(f, [](const auto&) -> std::exception_ptr { throw std::logic_error("worse"); }); }, "7", "canceled", "error: worse"},
      {"Unwrap", [](Source f) { return Futures::Unwrap(Futures::Select(f, [](Source f) { return f; })); }, "7"},
      {"Parallel", [](Source f) { return Futures::Select(Futures::Parallel<int>({f, f}), [](const auto& all) { return all->Result()[0] + all->Result()[1]; }); }, "14"},
      {"Retry", [](Source f) { return Futures::Retry([f] { return f; }, [](const auto&) { return Futures::Throw<Empty>(Error("no more")); }); }, "7"},
  };
  for (const auto& each : cases) {
    // Early sources have ended before the combinator sees them, late ones end afterwards; both
    // paths must give the same outcome. With a result of 7, Next gives 7 + 1 = 8 either way.
    for (const bool early : {true, false}) {
      const std::string expected[] = {each.onResult, each.onCancellation, each.onError};
      for (size_t i = 0; i < std::size(ENDINGS); ++i) {
        const auto source = std::make_shared<Future<int>>();
        if (early) ENDINGS[i].end(*source);
        const auto built = each.build(source);
        if (!early) {
          // Nothing may be decided while the source is still open, not even by combinators that
          // fail whatever they are given.
          EXPECT_EQ(Outcome(built), "running") << each.name;
          ENDINGS[i].end(*source);
        }
        EXPECT_EQ(Outcome(built), expected[i]) << each.name << " after a " << ENDINGS[i].name;
      }
    }
  }
}

TEST(FuturesTest, SideEffectsRunInOrderOnTheirOutcome) {
  std::string calls;
  const auto source = std::make_shared<Future<int>>();
  const auto add = [&](const char* name) { return [&calls, name](const auto&) { calls += name; }; };
  EXPECT_EQ(Futures::Do(IFuture<int>(source), add("a"), FutureStatus::Faulted), source);
  // A minus marks a callback that must stay silent: Running is not an outcome, the source does not
  // complete with a result, and its error is no TimeoutException.
  Futures::Do(IFuture<int>(source), add("-"), FutureStatus::Running);
  Futures::Do(IFuture<int>(source), add("-"), FutureStatus::RanToCompletion);
  Futures::OnError<TimeoutException>(IFuture<int>(source), add("-"));
  Futures::OnError<std::runtime_error>(IFuture<int>(source), add("b"));
  // The remaining callbacks run in the order they were attached, and d comes last because it hangs
  // on the future that Finally returns.
  const auto last = Futures::Finally(IFuture<int>(source), add("c"));
  last->OnCompleted([&] { calls += "d"; });
  source->SetException(Error("lost"));
  EXPECT_EQ(calls, "abcd");
}

TEST(FuturesTest, ExecutersCarryTheWorkAndEndWhatTheyDrop) {
  ManualExecuter executer;
  const auto started = Futures::StartNew([] { return 5; }, executer);
  const auto failed = Futures::StartNew([]() -> int { throw std::runtime_error("lost"); }, executer);
  const auto moved = Futures::NextOn(started, executer);
  const auto movedFailure = Futures::NextOn(failed, executer);
  // Two actions run, one for each StartNew. The result of started then needs another turn to reach
  // moved, but a failure is passed on without going through the executer, so movedFailure is
  // already done.
  EXPECT_EQ(executer.Turn(), 2u);
  EXPECT_EQ(Outcome(started), "5");
  EXPECT_EQ(Outcome(moved), "running");
  EXPECT_EQ(Outcome(movedFailure), "error: lost");
  EXPECT_EQ(executer.Turn(), 1u);
  EXPECT_EQ(Outcome(moved), "5");

  const auto dropped = Futures::StartNew([] { return 5; }, executer);
  // started has long completed, so this move is waiting in the executer when everything is
  // dropped. Dropping must cancel it, or its future would stay open for good.
  const auto droppedMove = Futures::NextOn(started, executer);
  executer.Drop();
  EXPECT_EQ(Outcome(dropped), "canceled");
  EXPECT_EQ(Outcome(droppedMove), "canceled");

  int made = 0;
  const auto deferred = Futures::Defer([&] { return Futures::Return(++made); });
  // The factory is not called until Start, so merely creating a deferred future has no effect.
  EXPECT_EQ(made, 0);
  EXPECT_EQ(Outcome(deferred->Start()), "1");
}

TEST(FuturesTest, ATraceNamesTheFaultedAncestors) {
  const auto root = Futures::Throw<int>(Error("lost"));
  const auto caught = Futures::Catch<std::runtime_error>(root, [](const auto&) { return Futures::Return(1); });
  const auto last = Futures::Select(caught, [](const auto& f) { return f->Result(); });
  const std::string trace = Futures::ExecutionTrace(*last);
  // Just the beginning of the trace is compared. The numbers jump from 0 to 3 because ancestors
  // are counted even where the trace does not print them between the last future and the faulted
  // one.
  EXPECT_EQ(trace.find(R"([
{"No":0, "Status":"RanToCompletion", "Future": {"Type":"Select", "From":"int", "To":"int"}}
,{"No":3, "Status":"Faulted", "Future": )"), 0u) << trace;
  EXPECT_EQ(Futures::Return(5)->ToString(), R"({"Type":"Return", "ValueType":"int", "Value":"5"})");
}

TEST(ParallelFutureTest, ResultsKeepTheirOrderAndTheFirstFailureEndsTheRest) {
  using Members = std::vector<IFuture<int>>;
  const auto make = [] {
    return Members{std::make_shared<Future<int>>(), std::make_shared<Future<int>>(), std::make_shared<Future<int>>()};
  };

  auto members = make();
  auto all = Futures::Parallel(members);
  // The members finish in the order 2, 0, 1, yet their results 0, 10, 20 stand in the order of the
  // list.
  for (const int i : {2, 0, 1}) members[i]->SetResult(i * 10);
  EXPECT_THAT(all->Result(), ElementsAre(0, 10, 20));
  EXPECT_FALSE(all->Cancel());

  members = make();
  // This member has failed before the group exists; the group must notice and cancel the others
  // instead of waiting for them.
  members[1]->SetException(Error("first"));
  all = Futures::Parallel(members);
  EXPECT_EQ(ErrorText(all->Exception()), "first");
  EXPECT_TRUE(members[0]->IsCanceled() && members[2]->IsCanceled());

  members = make();
  all = Futures::Parallel(members);
  members[2]->Cancel();
  EXPECT_TRUE(all->IsCanceled() && members[0]->IsCanceled());

  members = make();
  all = Futures::Parallel(members);
  all->OnCompleted([] { throw std::logic_error("a listener's fault"); });
  // The listener's exception leaves Cancel, but it must not prevent the members from being
  // canceled.
  EXPECT_THROW(all->Cancel(), std::logic_error);
  EXPECT_TRUE(members[0]->IsCanceled());

  // With no members there is nobody whose end could complete the group, so it has to be complete
  // from the start.
  EXPECT_TRUE(Futures::Parallel(Members{})->Result().empty());
  EXPECT_TRUE(Futures::Parallel(std::vector<IFuture<Empty>>{})->IsRanToCompletion());
}

TEST(RetryFutureTest, RetriesWhileTheTriggerAllows) {
  int attempts = 0;
  const auto fail = [&] { return Futures::Throw<int>(Error("attempt " + std::to_string(++attempts))); };
  const auto pause = std::make_shared<Future<Empty>>();
  // Decides by the number of attempts and ignores the failed future it is given: after the first
  // it agrees immediately, after the second when pause ends, and after the third it refuses by
  // failing.
  const auto trigger = [&](const IFuture<>&) -> IFuture<> {
    if (attempts == 1) return Futures::Return(Empty::Default);
    if (attempts == 2) return pause;
    return Futures::Throw<Empty>(Error("no more"));
  };
  const auto retry = Futures::Retry(fail, trigger);
  // The first attempt, the consent and the second attempt have all run inside Retry; the third
  // waits for pause.
  EXPECT_EQ(attempts, 2);
  pause->SetResult({});
  // When the trigger refuses, the error of the last attempt is kept and not the trigger's "no
  // more".
  EXPECT_EQ(Outcome(retry), "error: attempt 3");

  const auto running = std::make_shared<Future<int>>();
  const auto canceled = Futures::Retry([&] { return IFuture<int>(running); }, trigger);
  // Cancel answers false here although the retry and its running attempt both end canceled, so its
  // return value does not tell how the future ended.
  EXPECT_FALSE(canceled->Cancel());
  EXPECT_TRUE(canceled->IsCanceled() && running->IsCanceled());

  // Back to 0 so that the factory fails once in the ordinary way and the trigger allows a retry.
  // The second call finds 1 and throws, and that exception ends the retry with no further attempt.
  attempts = 0;
  const auto broken =
      Futures::Retry([&]() -> IFuture<int> { return attempts == 0 ? fail() : throw std::logic_error("no factory"); }, trigger);
  EXPECT_EQ(Outcome(broken), "error: no factory");
}

TEST(FutureTest, ThreadsRaceForOneOutcome) {
  // The order in which the threads get their turn differs from run to run, so many rounds are
  // needed to meet different interleavings.
  for (int round = 0; round < 200; ++round) {
    const auto future = std::make_shared<Future<int>>();
    std::atomic<int> wins = 0, calls = 0;
    const auto chained = Futures::Select(IFuture<int>(future), [](const auto& f) { return f->Result(); });
    std::vector<std::thread> threads;
    threads.emplace_back([&] { wins += future->SetResult(1); });
    threads.emplace_back([&] { wins += future->SetException(Error("lost")); });
    threads.emplace_back([&] { wins += future->Cancel(); });
    // Whether it is added before or after the end, the callback must run exactly once.
    threads.emplace_back([&] { future->OnCompleted([&] { ++calls; }); });
    threads.emplace_back([&] { chained->DisposeRecursive(); });
    // All threads refer to locals of this round, so they must be joined before the counters are
    // read and go out of scope.
    for (auto& thread : threads) thread.join();
    // Not exactly one: disposing chained also cancels its open ancestors, and if that comes first,
    // none of the three setters wins.
    EXPECT_LE(wins, 1);
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(chained->IsCompleted());
  }
}
