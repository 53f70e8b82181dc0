#include "partner/Futures.h"

#include "partner/Unhandled.h"

namespace KvSystem {

namespace {

// An error of the step ends `built`. One that comes later was thrown by a continuation of `built`, and goes on.
template <class F> void Attempt(const IFuture<>& built, F&& step) {
  try {
    step();
  } catch (...) {
    if (!built->SetException(std::current_exception()) && !built->IsCanceled()) throw;
  }
}

// `built` becomes a child of `source`. The step runs when the source ends, with the source held.
template <class F> void BuildOn(const IFuture<>& built, const IFuture<>& source, F step) {
  built->SetParent(source);
  source->OnCompleted([built, source = source.get(), step = std::move(step)]() mutable {
    step(built, source->shared_from_this());
  });
}

void Adopt(const IFuture<>& built, const IFuture<>& source, const IFuture<>& next) {
  if (!next) throw InvalidOperationException("A continuation returned no future.");
  FutureCompletionSourceEx::LinkUnder(next, source);
  built->SetParent(next);
  FutureCompletionSourceEx::From(built, next);
}

}  // namespace

namespace Futures::Internal {

void Next(const IFuture<>& built, const IFuture<>& source, Continuation next) {
  BuildOn(built, source, [next = std::move(next)](const IFuture<>& built, const IFuture<>& source) {
    if (!source->IsRanToCompletion()) return void(built->SetOutcomeOf(*source));
    Attempt(built, [&] { Adopt(built, source, next(source)); });
  });
}

void Select(const IFuture<>& built, const IFuture<>& source, std::function<void(const IFuture<>&)> select) {
  BuildOn(built, source, [select = std::move(select)](const IFuture<>& built, const IFuture<>& source) {
    if (!source->IsRanToCompletion()) return void(built->SetOutcomeOf(*source));
    Attempt(built, [&] { select(source); });
  });
}

void Catch(const IFuture<>& built, const IFuture<>& source, std::function<IFuture<>(const std::exception_ptr&)> recover) {
  BuildOn(built, source, [recover = std::move(recover)](const IFuture<>& built, const IFuture<>& source) {
    if (!source->IsFaulted()) return void(built->SetOutcomeOf(*source));
    Attempt(built, [&] {
      if (const auto recovery = recover(source->Exception())) Adopt(built, source, recovery);
      else built->SetOutcomeOf(*source);
    });
  });
}

void Rethrow(const IFuture<>& built, const IFuture<>& source,
             std::function<std::exception_ptr(const std::exception_ptr&)> rethrow) {
  BuildOn(built, source, [rethrow = std::move(rethrow)](const IFuture<>& built, const IFuture<>& source) {
    if (!source->IsFaulted()) return void(built->SetOutcomeOf(*source));
    Attempt(built, [&] {
      const auto replaced = rethrow(source->Exception());
      built->SetException(replaced ? replaced : source->Exception());
    });
  });
}

void Finally(const IFuture<>& built, const IFuture<>& source, std::function<void(const IFuture<>&)> action) {
  BuildOn(built, source, [action = std::move(action)](const IFuture<>& built, const IFuture<>& source) {
    FirstError error;
    error.Try([&] { action(source); });
    error.Try([&] { built->SetOutcomeOf(*source); });
    error.Raise();
  });
}

void Do(const IFuture<>& source, std::function<void(const IFuture<>&)> action, FutureStatus target) {
  source->OnCompleted([source = source.get(), action = std::move(action), target] {
    if (source->Status() == target) action(source->shared_from_this());
  });
}

void NextOn(const IFuture<>& built, const IFuture<>& source, IExecuter& executer) {
  BuildOn(built, source, [&executer](const IFuture<>& built, const IFuture<>& source) {
    if (!source->IsRanToCompletion()) return void(built->SetOutcomeOf(*source));
    // Completed nowhere but there, so that what follows runs there as well.
    executer.Post(OrElse([built, source] { built->SetOutcomeOf(*source); }, [built] { built->Cancel(); }));
  });
}

std::string DescribeStep(const char* type, const std::type_info& from, const std::type_info& to) {
  return std::string(R"({"Type":")") + type + R"(", "From":")" + TypeName(from) + R"(", "To":")" + TypeName(to) + R"("})";
}

}  // namespace Futures::Internal

std::string Futures::ExecutionTrace(const Future<>& self) {
  static constexpr const char* NAMES[] = {"Running", "RanToCompletion", "Canceled", "Faulted"};
  std::string trace = "[\n";
  int number = 0;
  const auto print = [&](const Future<>& future) {
    if (number > 0 && !future.IsFaulted()) return;
    if (number > 0) trace += ',';
    trace += R"({"No":)" + std::to_string(number) + R"(, "Status":")" + NAMES[static_cast<int>(future.Status())] +
             R"(", "Future": )" + future.ToString() + "}\n";
  };
  print(self);
  for (auto future = self.Parent(); future; future = future->Parent()) {
    ++number;
    print(*future);
  }
  return trace + "]";
}

IFuture<> FutureCompletionSourceEx::RootParent(IFuture<> future) {
  while (auto parent = future->Parent()) future = std::move(parent);
  return future;
}

void FutureCompletionSourceEx::LinkUnder(const IFuture<>& future, const IFuture<>& parent) {
  const auto root = RootParent(future);
  if (parent && root != RootParent(parent)) root->SetParent(parent);
}

void FutureCompletionSourceEx::From(const IFuture<>& self, const IFuture<>& source) {
  source->OnCompleted([self, source = source.get()] { self->SetOutcomeOf(*source); });
}

void FutureCompletionSourceEx::FromImmidiate(const IFuture<>& self, const IFuture<>& source) {
  self->SetOutcomeOf(*source);
}

std::shared_ptr<void> MakeProducer(IFuture<> future) {
  return {nullptr, [future = std::move(future)](void*) { RunGuarded([&] { future->Cancel(); }); }};
}

std::string RunnableFuture::Description(const Future<>&) const { return R"({"Type":")" + TypeName(typeid(*this)) + R"("})"; }

std::string RunnableFuture::DescribeComposite(const Future<>& response) const {
  const auto source = response.Parent();
  return R"({"Type":")" + TypeName(typeid(*this)) + R"(.Response", "Futures":)" +
         (source ? Futures::ExecutionTrace(*source) : "[]") + "}";
}

IFuture<> RunnableFuture::Follow(IFuture<> response, const IFuture<>& source) {
  if (!source) throw InvalidOperationException("A composite future was built from none.");
  response->SetParent(source);
  FutureCompletionSourceEx::From(response, source);
  return response;
}

void RunnableFuture::Execute(IExecuter& executer, const IFuture<>& response, std::function<void()> work) {
  executer.Post(OrElse([response, work = std::move(work)] { work(); }, [response] { response->Cancel(); }),
                [response](std::exception_ptr e) {
                  if (!response->SetException(e) && !response->IsCanceled()) std::rethrow_exception(e);
                });
}

}  // namespace KvSystem
