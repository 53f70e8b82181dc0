/*
 * Runs coroutines, timers and posted work on the executers, mainly by stepping an engine world
 * frame by frame, so that game time moves when a test says so. Routines and callbacks write what
 * happens to them into one list of the fixture, and the tests compare its order. Expected times
 * are checked from both sides: nothing may have happened after too few frames, and everything due
 * must have happened after enough.
 */
#include <gmock/gmock.h>
#include <thread>

#include "engine/Executor.h"
#include "partner/TimeFutures.h"

using namespace KvSystem;
using engine::Routine;
using engine::TimeSpan;
using engine::Wait;
using testing::ElementsAre;

namespace {

struct ExecuterTest : testing::Test {
  /// Says what comes to pass with a routine.
  void Post(Routine routine, CancellationToken token = {}, ICoroutineExecuter& on = CoroutineExecuter::Instance()) {
    // One of the two callbacks reports how the routine ended. A canceled routine calls neither, so
    // its list shows no more than its own disposal.
    on.Post(std::move(routine), [this](auto e) { calls.push_back(ErrorText(e)); }, [this] { calls.push_back("completed"); },
            token);
  }
  Routine Count(int steps, const char* error = nullptr) {
    // The destructor shows when the routine's locals go: at the end of the body, while an
    // exception unwinds it, or when a suspended coroutine is destroyed. This is why "disposed"
    // comes before "completed" or the error text.
    struct Disposed {
      std::vector<std::string>& calls;
      ~Disposed() { calls.push_back("disposed"); }
    } disposed{calls};
    for (int i = 1; i <= steps; ++i) {
      calls.push_back(std::to_string(i));
      co_yield Wait::Frame();
    }
    if (error) throw std::runtime_error(error);
  }

  // Declared before world and so destroyed after it, because a routine that ends along with the
  // world still writes here.
  std::vector<std::string> calls;
  engine::World world;
};

}  // namespace

TEST_F(ExecuterTest, PostedWorkRunsOnceAFrameInOrder) {
  auto& executer = CoroutineExecuter::Instance();
  std::thread([&] {
    executer.Post([&] {
      calls.push_back("a");
      // Posted while a frame is running its work, c has to wait for the next frame.
      executer.Post([&] { calls.push_back("c"); });
    });
    // The error goes to the world's reportError and must not keep b from running in the same
    // frame.
    executer.Post([] { throw std::runtime_error("lost"); });
    executer.Post([&] { calls.push_back("b"); });
  }).join();
  std::vector<std::string> reports;
  world.reportError = [&](std::string_view text) { reports.emplace_back(text); };
  EXPECT_TRUE(calls.empty());
  world.Step(0, 1);
  EXPECT_THAT(calls, ElementsAre("a", "b"));
  EXPECT_THAT(reports, ElementsAre(testing::HasSubstr("lost")));
  world.Step(0, 1);
  EXPECT_THAT(calls, ElementsAre("a", "b", "c"));
}

TEST_F(ExecuterTest, RoutinesTakeOneStepAFrame) {
  Post(Count(2));
  world.Step(0, 1);
  EXPECT_THAT(calls, ElementsAre("1"));
  // Count(2) is resumed three times: for 1, for 2, and once more to run off its end, which brings
  // the last two entries.
  world.Step(0, 2);
  EXPECT_THAT(calls, ElementsAre("1", "2", "disposed", "completed"));

  calls.clear();
  Post(Count(0, "thrown"));
  world.Step(0, 1);
  EXPECT_THAT(calls, ElementsAre("disposed", "thrown"));

  calls.clear();
  const CancellationTokenSource source;
  source.Token().Register([&] { calls.push_back("canceled"); });
  Post(Count(5), source.Token());
  world.Step(0, 1);
  source.Cancel();
  // A second Cancel must not call the registered callback again, so "canceled" appears once.
  source.Cancel();
  world.Step(0, 3);
  EXPECT_THAT(calls, ElementsAre("1", "canceled", "disposed"));
}

TEST_F(ExecuterTest, ARoutineMayWaitForAFuture) {
  // The future is a parameter because parameters are copied into the coroutine frame, while
  // captures stay in the lambda object. Result is read after the wait, since on a running future
  // it would block the thread that steps the world.
  const auto wait = [](IFuture<int> future, std::vector<std::string>& calls) -> Routine {
    co_yield Futures::WaitInstruction(future);
    calls.push_back(std::to_string(future->Result()));
  };
  const auto future = std::make_shared<Future<int>>();
  Post(wait(future, calls));
  world.Step(0, 3);
  EXPECT_TRUE(calls.empty());
  future->SetResult(7);
  world.Step(0, 1);
  EXPECT_THAT(calls, ElementsAre("7", "completed"));
}

TEST_F(ExecuterTest, AScheduledActionWaitsForGameTimeAndMayBeCalledOff) {
  const auto later = TimeSpan::FromSeconds(1);
  auto& executer = CoroutineExecuter::Instance();
  executer.Schedule([&] { calls.push_back("run"); }, later, {}, {});
  const auto off = executer.Schedule([&] { calls.push_back("called off"); }, later, {}, {});
  // Twenty frames stay short of the one second and forty go beyond it, so the second action is
  // called off while it is still pending.
  world.Step(0, 20);
  EXPECT_TRUE(calls.empty());
  off->Dispose();
  world.Step(0, 20);
  EXPECT_THAT(calls, ElementsAre("run"));
}

TEST_F(ExecuterTest, TheMicroExecuterIsSteppedByHand) {
  auto& executer = MicroCoroutineExecuter::Instance();
  Post(Count(1), {}, executer);
  // Count(1) needs two resumptions, one up to its yield and one to its end; three updates leave
  // room for both, and each entry must appear just once.
  executer.Update();
  executer.Update();
  executer.Update();
  EXPECT_THAT(calls, ElementsAre("1", "disposed", "completed"));
}

TEST_F(ExecuterTest, WorkGoesToAThreadAndComesBack) {
  bool onWorker = false, onMain = false;
  const auto worked = Futures::StartNew([&] { return onWorker = engine::OnWorker(); }, ThreadPoolExecuter::Instance());
  // The work itself runs on a pool thread; NextOn hands its outcome to the coroutine executer, so
  // callbacks on back run on the main thread during a step.
  const auto back = Futures::NextOn(worked, CoroutineExecuter::Instance());
  back->OnCompleted([&] { onMain = engine::OnMainThread(); });
  world.Step(0, 2);
  EXPECT_TRUE(back->IsRanToCompletion() && onWorker && onMain);

  const auto failed = Futures::StartNew([]() -> int { throw std::runtime_error("lost"); }, ImmidiateExecuter::Instance());
  EXPECT_EQ(ErrorText(failed->Exception()), "lost");
}

TEST(FutureTest, NothingOutlivesTheWorldUnfinished) {
  // Declared outside the block to be looked at after the world has gone. It ends with one timer
  // under way and two futures that have not had a frame yet, and all three must be canceled, or
  // whoever waits for them would wait forever.
  IFuture<int> waiting, posted, timer;
  {
    engine::World world;
    timer = std::make_shared<TimerFuture<int>>(1, TimeSpan::FromSeconds(100))->Start();
    world.Step(0, 2);
    waiting = Futures::NextOn(Futures::Return(1), CoroutineExecuter::Instance());
    posted = std::make_shared<TimerFuture<int>>(1, TimeSpan())->Start();
  }
  EXPECT_TRUE(timer->IsCanceled() && waiting->IsCanceled() && posted->IsCanceled());
}

TEST_F(ExecuterTest, TimersFollowTheDeviceAndNotItsDate) {
  const auto timer = std::make_shared<TimerFuture<int>>(7, TimeSpan::FromSeconds(1))->Start();
  const auto canceled = std::make_shared<TimerFuture<int>>(7, TimeSpan::FromSeconds(1))->Start();
  const auto none = std::make_shared<TimerFuture<int>>(7, TimeSpan())->Start();
  world.Step(0, 1);
  EXPECT_FALSE(none->IsCompleted());
  world.Step(0, 1);
  EXPECT_EQ(none->Result(), 7);
  canceled->Cancel();
  // Setting the date back must not disturb a running timer: after 27 frames in all it is still
  // open, after 37 it is done.
  world.virtualClock()->SetUtcTicks(0);
  world.Step(0, 25);
  EXPECT_FALSE(timer->IsCompleted());
  world.Step(0, 10);
  EXPECT_EQ(timer->Result(), 7);
  EXPECT_TRUE(canceled->IsCanceled());
}

TEST_F(ExecuterTest, ATimeoutLosesToACompletion) {
  const auto watched = std::make_shared<Future<int>>();
  const auto start = [&](TimeSpan timeout) { return Futures::Timeout(IFuture<int>(watched), timeout)->Start(); };
  const auto late = start(TimeSpan::FromSeconds(1)), early = start(TimeSpan::FromSeconds(5)), never = start(TimeSpan{-1});
  world.Step(0, 32);
  // A negative timeout faults as well, and running out of time leaves the watched future itself
  // open.
  EXPECT_TRUE(never->IsFaulted() && late->IsFaulted() && !watched->IsCompleted());
  EXPECT_TRUE(HandleError<TimeoutException>(late->Exception(), [](const auto&) {}));
  // The result arrives while early is still open, so early takes the 3 even though the clock jumps
  // ahead before the next frame.
  watched->SetResult(3);
  world.virtualClock()->Advance(10'000'000);
  world.Step(0, 1);
  EXPECT_EQ(early->Result(), 3);
}

TEST_F(ExecuterTest, CountLimitAllowsSoManyRetries) {
  int attempts = 0;
  const auto fail = [&] { return Futures::Throw<int>(std::make_exception_ptr(std::runtime_error(std::to_string(++attempts)))); };
  // The limit counts retries and not attempts, so a limit of 2 makes three attempts, and the last
  // error is the one kept. Without a pause this needs no frame.
  const auto at_once = Futures::Retry(fail, RetryTriggers::CountLimit(2, TimeSpan()));
  EXPECT_EQ(ErrorText(at_once->Exception()), "3");

  attempts = 0;
  const auto paused = Futures::Retry(fail, RetryTriggers::CountLimit(1, TimeSpan::FromSeconds(1)));
  world.Step(0, 20);
  EXPECT_EQ(attempts, 1);
  world.Step(0, 20);
  EXPECT_EQ(ErrorText(paused->Exception()), "2");
}
