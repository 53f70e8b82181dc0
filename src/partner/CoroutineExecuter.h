#pragma once
#include "engine/DateTime.h"
#include "engine/Routine.h"
#include "partner/CancellationToken.h"
#include "partner/Disposable.h"
#include "partner/Executers.h"

#include <mutex>

namespace KvSystem {

/// Runs resumable routines. A canceled one is not resumed any more, and its `onCompleted` is not called.
class ICoroutineExecuter {
 public:
  virtual ~ICoroutineExecuter() = default;
  virtual void Post(engine::Routine routine, ErrorHandler onError, std::function<void()> onCompleted,
                    CancellationToken token = {}) = 0;
};

/// Runs work and routines on the main thread, in the order in which they were posted: once a rendered frame, all that
/// was posted before it. What is posted on the way runs in the next frame. Any thread may post.
class CoroutineExecuter final : public AssemblySingleton<CoroutineExecuter>, public IExecuter, public ICoroutineExecuter {
 public:
  void Post(std::function<void()> action) override;
  void Post(std::function<void()> action, ErrorHandler onError) override;
  void Post(engine::Routine routine, ErrorHandler onError, std::function<void()> onCompleted,
            CancellationToken token = {}) override;

  /// Disposing the answer before the delay, in seconds of game time, has passed keeps the action from running.
  std::shared_ptr<IDisposable> Schedule(std::function<void()> action, engine::TimeSpan delay, ErrorHandler onError,
                                        std::function<void()> onCompleted);
  static engine::Routine Delay(std::function<void()> action, engine::TimeSpan delay);
  static engine::Routine Wrap(engine::Routine routine, ErrorHandler onError, std::function<void()> onCompleted,
                              CancellationToken cancellationToken);
};

/// Steps its routines once in each Update(), which its owner calls on the main thread.
class MicroCoroutineExecuter final : public AssemblySingleton<MicroCoroutineExecuter>, public ICoroutineExecuter {
 public:
  void Post(engine::Routine routine, ErrorHandler onError, std::function<void()> onCompleted,
            CancellationToken token = {}) override;
  void Update();

 private:
  std::mutex f_lock;
  std::vector<engine::Routine> f_waiting;  ///< join the others in the next pass
  std::vector<engine::Routine> f_routines;
};

}  // namespace KvSystem
