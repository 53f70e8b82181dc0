/*
 * Carries posted work to where it runs: a worker thread, the calling thread, or a routine in the
 * scene that drains a queue once a frame. Errors are caught around the work and handed to the
 * caller's handler. Routines pass through Wrap, which steps them frame by frame and adds error,
 * completion and cancel handling; both coroutine executers share it. Without a world, posts to the
 * pool and to the scene are dropped, and destroying the dropped closure is what triggers the
 * fallback of OrElse.
 */
#include "partner/CoroutineExecuter.h"

#include "engine/Executor.h"
#include "partner/Exceptions.h"
#include "partner/Unhandled.h"

#include <mutex>

namespace KvSystem {

// Without a world the error is dropped. Off the main thread it is thrown again inside a posted
// job, so that the engine's executor meets it as that job's own failure.
void ReportUnhandled(std::exception_ptr error) noexcept {
  if (!engine::World::exists()) return;
  auto& world = engine::World::Current();
  if (engine::OnMainThread()) world.ReportHookError("the partner framework", ErrorText(error));
  else world.executor().Post([error] { std::rethrow_exception(error); });
}

// Tells from destruction whether the work was dropped. Copies of the returned function share one
// Step, so the fallback waits until the last copy is gone, and then runs on the thread that
// released it.
std::function<void()> OrElse(std::function<void()> work, std::function<void()> dropped) {
  struct Step {
    Step(std::function<void()> work, std::function<void()> dropped) : work(std::move(work)), dropped(std::move(dropped)) {}
    ~Step() {
      if (work) RunGuarded(dropped);
    }
    std::function<void()> work, dropped;
  };
  return [step = std::make_shared<Step>(std::move(work), std::move(dropped))] {
    // Emptied before the call, so work that throws still counts as run and a second call does
    // nothing.
    if (const auto run = std::exchange(step->work, nullptr)) run();
  };
}

namespace {

std::function<void()> Caught(std::function<void()> action, ErrorHandler onError) {
  return [action = std::move(action), onError = std::move(onError)] {
    try {
      action();
    } catch (...) {
      if (onError) onError(std::current_exception());
    }
  };
}

}  // namespace

void ThreadPoolExecuter::Post(std::function<void()> action) {
  if (engine::World::exists()) engine::World::Current().executor().Run(std::move(action));
}
void ThreadPoolExecuter::Post(std::function<void()> action, ErrorHandler onError) {
  Post(Caught(std::move(action), std::move(onError)));
}

void ImmidiateExecuter::Post(std::function<void()> action, ErrorHandler onError) {
  Caught(std::move(action), std::move(onError))();
}

namespace {

/// The part of the executer that lives in the scene. Its routine is the drain, so that a routine that starts there takes
/// its second step a frame later.
class CoroutineExecuterHost final : public Singleton<CoroutineExecuterHost> {
 public:
  DECLARE_CLASS()

  void HandleAwake() override {
    Singleton::HandleAwake();
    StartRoutine(Drain());
  }
  void Add(std::function<void()> action) { f_waiting.push_back(std::move(action)); }

 private:
  engine::Routine Drain() {
    for (;;) {
      // Swapping first lets an action add more work without disturbing the loop below; what it
      // adds waits in f_waiting for the next frame.
      f_current.swap(f_waiting);
      for (const auto& action : f_current) RunGuarded(action);
      f_current.clear();
      co_yield engine::Wait::Frame();
    }
  }

  std::vector<std::function<void()>> f_waiting, f_current;
};
DEFINE_CLASS(CoroutineExecuterHost, GameBehaviour, "CoroutineExecuter")

}  // namespace

void CoroutineExecuter::Post(std::function<void()> action) {
  if (!engine::World::exists()) return;
  // Add takes no lock, so the queue is reached through the engine's executor and not from the
  // posting thread.
  engine::World::Current().executor().Post(
      [action = std::move(action)] { CoroutineExecuterHost::Instance().Add(action); });
}

void CoroutineExecuter::Post(std::function<void()> action, ErrorHandler onError) {
  Post(Caught(std::move(action), std::move(onError)));
}

void CoroutineExecuter::Post(engine::Routine routine, ErrorHandler onError, std::function<void()> onCompleted,
                             CancellationToken token) {
  // A std::function must be copyable, so the routine sits behind a shared pointer and is moved out
  // when the post runs.
  auto wrapped = std::make_shared<engine::Routine>(
      Wrap(std::move(routine), std::move(onError), std::move(onCompleted), std::move(token)));
  Post([wrapped] { CoroutineExecuterHost::Instance().StartRoutine(std::move(*wrapped)); });
}

// The token is checked after a frame has passed, so the first step is taken even if cancel was
// already requested. A cancel ends the routine without calling either callback, and one that
// arrives during the last step still suppresses onCompleted.
engine::Routine CoroutineExecuter::Wrap(engine::Routine routine, ErrorHandler onError, std::function<void()> onCompleted,
                                        CancellationToken cancellationToken) {
  do {
    std::exception_ptr error;
    try {
      routine.Advance(engine::World::Current().clock().deltaTime());
    } catch (...) {
      error = std::current_exception();
    }
    if (error) {
      if (onError) onError(error);
      co_return;
    }
    if (routine.done()) {
      if (onCompleted && !cancellationToken.IsCancellationRequested()) onCompleted();
      co_return;
    }
    co_yield engine::Wait::Frame();
  } while (!cancellationToken.IsCancellationRequested());
}

engine::Routine CoroutineExecuter::Delay(std::function<void()> action, engine::TimeSpan delay) {
  co_yield engine::Wait::Seconds(static_cast<float>(delay.totalSeconds()));
  action();
}

std::shared_ptr<IDisposable> CoroutineExecuter::Schedule(std::function<void()> action, engine::TimeSpan delay,
                                                         ErrorHandler onError, std::function<void()> onCompleted) {
  const CancellationTokenSource source;
  // An error thrown by the action leaves Delay through Advance and so reaches onError in Wrap.
  // Disposing the returned handle cancels the token, after which Wrap stops advancing Delay.
  Post(Delay(std::move(action), delay), std::move(onError), std::move(onCompleted), source.Token());
  return SimpleDisposable::Create([source] { source.Cancel(); });
}

void MicroCoroutineExecuter::Post(engine::Routine routine, ErrorHandler onError, std::function<void()> onCompleted,
                                  CancellationToken token) {
  std::lock_guard lock(f_lock);
  f_waiting.push_back(
      CoroutineExecuter::Wrap(std::move(routine), std::move(onError), std::move(onCompleted), std::move(token)));
}

void MicroCoroutineExecuter::Update() {
  {
    // The lock covers just the handover, so a running routine may post another; that one joins at
    // the next Update and f_routines does not grow during the loop.
    std::lock_guard lock(f_lock);
    std::move(f_waiting.begin(), f_waiting.end(), std::back_inserter(f_routines));
    f_waiting.clear();
  }
  // Zero will do, since Wrap advances the inner routine by the clock's own delta time.
  for (auto& routine : f_routines) RunGuarded([&] { routine.Advance(0); });
  std::erase_if(f_routines, [](const auto& routine) { return routine.done(); });
}

}  // namespace KvSystem
