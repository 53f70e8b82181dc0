#pragma once
#include "partner/Exceptions.h"
#include "partner/FutureCompletionSource.h"
#include "partner/RunnableFuture.h"
#include "partner/TypeName.h"

namespace KvSystem {

/// Makes futures from values and functions, and builds new ones on others. Every step runs on the thread that completed
/// the future before it; StartNew and NextOn are the ones that move work elsewhere. The usual chain:
///
///   auto loaded = Futures::StartNew([=] { return Load(path); }, ThreadPoolExecuter::Instance());
///   auto shown = Futures::NextOn(loaded, CoroutineExecuter::Instance());
///   shown->Subscribe([](const Picture& picture) { Show(picture); }, ReportError);
///
/// Functions receive the source future, not its value. An error they throw ends the future that is being built.
namespace Futures {

namespace Internal {

using Continuation = std::function<IFuture<>(const IFuture<>& source)>;

/// The outcome of the future that `next` returns becomes that of `built`; a failure or cancellation skips it.
void Next(const IFuture<>& built, const IFuture<>& source, Continuation next);
/// `select` completes `built` itself.
void Select(const IFuture<>& built, const IFuture<>& source, std::function<void(const IFuture<>&)> select);
/// `recover` answers null for an error that is not its own.
void Catch(const IFuture<>& built, const IFuture<>& source, std::function<IFuture<>(const std::exception_ptr&)> recover);
void Rethrow(const IFuture<>& built, const IFuture<>& source,
             std::function<std::exception_ptr(const std::exception_ptr&)> rethrow);
void Finally(const IFuture<>& built, const IFuture<>& source, std::function<void(const IFuture<>&)> action);
void Do(const IFuture<>& source, std::function<void(const IFuture<>&)> action, FutureStatus target);
void NextOn(const IFuture<>& built, const IFuture<>& source, IExecuter& executer);
std::string DescribeStep(const char* type, const std::type_info& from, const std::type_info& to);

template <class T> const IFuture<T> Cast(const IFuture<>& future) { return std::static_pointer_cast<Future<T>>(future); }

template <class T> std::string ValueText(const T& value) {
  if constexpr (std::is_arithmetic_v<T>) return std::to_string(value);
  else if constexpr (std::is_convertible_v<T, std::string>) return value;
  else return TypeName(typeid(T));
}

}  // namespace Internal

template <class T> class ReturnFuture : public Future<T> {
 public:
  std::string ToString() const override {
    const T& value = const_cast<ReturnFuture*>(this)->GetResult();
    return R"({"Type":"Return", "ValueType":")" + ShortTypeName(typeid(T)) + R"(", "Value":")" +
           Internal::ValueText(value) + R"("})";
  }
};

template <class T> class ThrowFuture : public Future<T> {};
template <class TResult> class CatchFuture : public Future<TResult> {};
template <class TResult> class RethrowFuture : public Future<TResult> {};
template <class TResult> class FinallyFuture : public Future<TResult> {};

template <class TResult, class TNewResult> class NextFuture : public Future<TNewResult> {
 public:
  std::string ToString() const override { return Internal::DescribeStep("Next", typeid(TResult), typeid(TNewResult)); }
};

template <class TResult, class TNewResult> class SelectFuture : public Future<TNewResult> {
 public:
  std::string ToString() const override { return Internal::DescribeStep("Select", typeid(TResult), typeid(TNewResult)); }
};

template <class T> class StartNewFuture : public ExecutableFutureBase<StartNewFuture<T>, T> {
 public:
  StartNewFuture(std::function<T()> function, IExecuter& executer)
      : ExecutableFutureBase<StartNewFuture, T>(executer), f_function(std::move(function)) {}
  T Run() override { return f_function(); }

 private:
  std::function<T()> f_function;
};

template <class T> class NextOnFuture : public Future<T> {
 public:
  explicit NextOnFuture(const IExecuter& executer) : f_executer(executer) {}
  std::string ToString() const override {
    return R"({"Type":"NextOn", "Executer"=")" + TypeName(typeid(f_executer)) + R"("})";
  }

 private:
  const IExecuter& f_executer;
};

template <class T> IFuture<T> Return(T value) {
  auto future = std::make_shared<ReturnFuture<T>>();
  future->SetResult(std::move(value));
  return future;
}

template <class T> IFuture<T> Throw(std::exception_ptr e) {
  auto future = std::make_shared<ThrowFuture<T>>();
  future->SetException(std::move(e));
  return future;
}

template <class F> auto StartNew(F function, IExecuter& executer) {
  return std::make_shared<StartNewFuture<std::invoke_result_t<F&>>>(std::move(function), executer)->Start();
}

/// Nothing runs before Start().
template <class F> auto Defer(F factory) {
  using TFuture = std::invoke_result_t<F&>;
  return std::shared_ptr<IRunnable<TFuture>>(std::make_shared<FuncAsRunnable<TFuture>>(std::move(factory)));
}

/// Goes on with the future that the function returns, which must not be built on `self`.
template <class T, class F> auto Next(const IFuture<T>& self, F continuation) {
  using TNewResult = typename std::invoke_result_t<F&, const IFuture<T>&>::element_type::ResultType;
  IFuture<TNewResult> next = std::make_shared<NextFuture<T, TNewResult>>();
  Internal::Next(next, self, [continuation = std::move(continuation)](const IFuture<>& source) mutable -> IFuture<> {
    return continuation(Internal::Cast<T>(source));
  });
  return next;
}

/// Delivers a success on the executer. Errors and cancellations pass on at once.
template <class T> IFuture<T> NextOn(const IFuture<T>& self, IExecuter& executer) {
  IFuture<T> built = std::make_shared<NextOnFuture<T>>(executer);
  Internal::NextOn(built, self, executer);
  return built;
}

template <class T> IFuture<Empty> AsEmptyFuture(const IFuture<T>& self) {
  return Next(self, [](const IFuture<T>&) { return Return(Empty::Default); });
}

template <class T> IFuture<T> Unwrap(const IFuture<IFuture<T>>& self) {
  return Next(self, [](const IFuture<IFuture<T>>& source) { return source->Result(); });
}

/// Maps a success.
template <class T, class F> auto Select(const IFuture<T>& self, F selector) {
  using TNewResult = std::decay_t<std::invoke_result_t<F&, const IFuture<T>&>>;
  auto selected = std::make_shared<SelectFuture<T, TNewResult>>();
  Internal::Select(selected, self, [selected, selector = std::move(selector)](const IFuture<>& source) mutable {
    selected->SetResult(selector(Internal::Cast<T>(source)));
  });
  return IFuture<TNewResult>(selected);
}

/// A side effect on one outcome, in its order among the continuations of `self`.
template <class T, class F> IFuture<T> Do(const IFuture<T>& self, F action, FutureStatus target) {
  Internal::Do(self, [action = std::move(action)](const IFuture<>& source) mutable { action(Internal::Cast<T>(source)); },
               target);
  return self;
}

/// A side effect on an error of one type.
template <class TException, class T, class F> IFuture<T> OnError(const IFuture<T>& self, F handler) {
  return Do(self, [handler = std::move(handler)](const IFuture<T>& source) mutable {
    HandleError<TException>(source->Exception(), handler);
  }, FutureStatus::Faulted);
}

/// A side effect on any outcome, before it passes on.
template <class T, class F> IFuture<T> Finally(const IFuture<T>& self, F action) {
  IFuture<T> built = std::make_shared<FinallyFuture<T>>();
  Internal::Finally(built, self, [action = std::move(action)](const IFuture<>& source) mutable {
    action(Internal::Cast<T>(source));
  });
  return built;
}

/// Recovers from an error of one type with another future.
template <class TException, class T, class F> IFuture<T> Catch(const IFuture<T>& self, F handler) {
  IFuture<T> built = std::make_shared<CatchFuture<T>>();
  Internal::Catch(built, self, [handler = std::move(handler)](const std::exception_ptr& error) mutable {
    IFuture<T> recovery;
    HandleError<TException>(error, [&](const TException& e) { recovery = handler(e); });
    return recovery;
  });
  return built;
}

/// Replaces errors of one type by the exception, or std::exception_ptr, that the function returns.
template <class TException, class T, class F> IFuture<T> Rethrow(const IFuture<T>& self, F rethrow) {
  IFuture<T> built = std::make_shared<RethrowFuture<T>>();
  Internal::Rethrow(built, self, [rethrow = std::move(rethrow)](const std::exception_ptr& error) mutable {
    std::exception_ptr replaced;
    HandleError<TException>(error, [&](const TException& e) {
      if constexpr (std::is_convertible_v<decltype(rethrow(e)), std::exception_ptr>) replaced = rethrow(e);
      else replaced = std::make_exception_ptr(rethrow(e));
    });
    return replaced;
  });
  return built;
}

/// `self` and its faulted ancestors, for logs.
std::string ExecutionTrace(const Future<>& self);

}  // namespace Futures

namespace FutureExtensions = Futures;

}  // namespace KvSystem
