#pragma once
#include "partner/Executer.h"
#include "partner/Future.h"

namespace KvSystem {

/// Work that has yet to be started. TFuture is how its future is held: IFuture<T>.
template <class TFuture> class IRunnable {
 public:
  virtual ~IRunnable() = default;
  virtual TFuture Start() = 0;
};

template <class TFuture> class FuncAsRunnable : public IRunnable<TFuture> {
 public:
  explicit FuncAsRunnable(std::function<TFuture()> action) : f_action(std::move(action)) {}
  TFuture Start() override { return f_action(); }

 private:
  std::function<TFuture()> f_action;
};

/// Classes that say what to compute derive from one of the bases below, which say how it runs. Each Start() makes a new
/// future and new work; the object is held by std::make_shared and lives as long as its futures.
class RunnableFuture : public std::enable_shared_from_this<RunnableFuture> {
 public:
  virtual ~RunnableFuture() = default;
  virtual std::string Description(const Future<>& response) const;

 protected:
  /// Runs `work`, which completes `response`. If the executer drops it, the response is canceled.
  static void Execute(IExecuter& executer, const IFuture<>& response, std::function<void()> work);
  /// The response takes the outcome of `source` and becomes its child.
  static IFuture<> Follow(IFuture<> response, const IFuture<>& source);
  std::string DescribeComposite(const Future<>& response) const;
};

template <class T> class RunnableResponse : public Future<T> {
 public:
  explicit RunnableResponse(std::shared_ptr<RunnableFuture> parent) : f_parent(std::move(parent)) {}
  std::string ToString() const override { return f_parent->Description(*this); }

 private:
  std::shared_ptr<RunnableFuture> f_parent;
};

/// Run() computes the value on the executer's thread.
template <class TRunnable, class T> class ExecutableFutureBase : public RunnableFuture, public IRunnable<IFuture<T>> {
 public:
  explicit ExecutableFutureBase(IExecuter& executer) : f_executer(executer) {}

  IFuture<T> Start() override {
    auto self = shared_from_this();
    auto response = std::make_shared<RunnableResponse<T>>(self);
    Execute(f_executer, response, [this, self, response = response.get()] { response->SetResult(Run()); });
    return response;
  }

  virtual T Run() = 0;

 protected:
  IExecuter& f_executer;
};

/// Run() builds another future on the calling thread; the outcome is that future's.
template <class TRunnable, class T> class CompositeFutureBase : public RunnableFuture, public IRunnable<IFuture<T>> {
 public:
  IFuture<T> Start() override {
    auto response = std::make_shared<RunnableResponse<T>>(shared_from_this());
    Follow(response, Run());
    return response;
  }

  virtual IFuture<T> Run() = 0;
  std::string Description(const Future<>& response) const override { return DescribeComposite(response); }
};

}  // namespace KvSystem
