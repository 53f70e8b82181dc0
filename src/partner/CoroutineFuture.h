#pragma once
#include "partner/CoroutineExecuter.h"
#include "partner/FutureCompletionSource.h"
#include "partner/RunnableFuture.h"

namespace KvSystem {

/// The routine completes `response`; if it ends without doing so, the response is canceled.
void PostRoutine(ICoroutineExecuter& executer, engine::Routine routine, const IFuture<>& response,
                 const CancellationToken& token);

namespace Futures {

/// Keeps a routine waiting until the future has completed, in whatever way:
///   co_yield Futures::WaitInstruction(loaded);
template <class T> engine::Wait WaitInstruction(const IFuture<T>& self) {
  return engine::Wait::Until([self] { return self->IsCompleted(); });
}

}  // namespace Futures

/// Run() is a routine on the main thread that completes the response it is given. An error it throws faults the response;
/// a routine that ends without an outcome, or is stopped, cancels it.
///
///   engine::Routine Run(std::shared_ptr<Response> response) override {
///     while (!Ready() && !response->IsCompleted()) co_yield engine::Wait::Frame();
///     response->SetResult(Value());
///   }
template <class TRunnable, class T> class CoroutineFutureBase : public RunnableFuture, public IRunnable<IFuture<T>> {
 public:
  class Response : public RunnableResponse<T> {
   public:
    using RunnableResponse<T>::RunnableResponse;
    FutureCompletionSource<T> CompletionSource() {
      return FutureCompletionSource<T>(std::static_pointer_cast<Future<T>>(this->shared_from_this()));
    }
    const KvSystem::CancellationToken& CancellationToken() const { return f_cancel.Token(); }
    bool Cancel() override {
      bool canceled = false;
      FirstError error;
      error.Try([&] { f_cancel.Cancel(); });
      error.Try([&] { canceled = Future<>::Cancel(); });
      error.Raise();
      return canceled;
    }

   private:
    CancellationTokenSource f_cancel;
  };

  explicit CoroutineFutureBase(ICoroutineExecuter& coroutineExecuter = CoroutineExecuter::Instance())
      : f_coroutineExecuter(coroutineExecuter) {}

  IFuture<T> Start() override {
    auto response = std::make_shared<Response>(shared_from_this());
    PostRoutine(f_coroutineExecuter, Run(response), response, response->CancellationToken());
    return response;
  }

  virtual engine::Routine Run(std::shared_ptr<Response> response) = 0;

 private:
  ICoroutineExecuter& f_coroutineExecuter;
};

}  // namespace KvSystem
