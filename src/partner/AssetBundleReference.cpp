#include "partner/AssetBundleReference.h"

#include "partner/Exceptions.h"
#include "partner/TypeName.h"

namespace KvSystem::AssetBundle {

namespace {

std::exception_ptr NoBundle() {
  return std::make_exception_ptr(KvSystemException("AssetBundle is null", KvSystemErrorType::AssetBundleNullError));
}

}  // namespace

void AssetBundleReference::Decrement() {
  if (--References <= 0 && Status == Statuses::Finish) Dispose();
}

void AssetBundleReference::OnCompleted(std::shared_ptr<engine::AssetBundle> assetBundle) {
  if (Status != Statuses::Progress) return;
  Status = Statuses::Finish;
  AssetBundle = std::move(assetBundle);
  FinishedFuture->SetResult(AssetBundle);
}

void AssetBundleReference::OnError() {
  if (Status != Statuses::Progress) return;
  Status = Statuses::Finish;
  FinishedFuture->SetException(NoBundle());
}

void AssetBundleReference::Dispose() {
  if (Status == Statuses::Disposed) return;
  const auto self = weak_from_this().lock();
  Status = Statuses::Disposed;
  if (const auto bundle = std::exchange(AssetBundle, nullptr)) bundle->Unload(false);
  Deleted.RaiseOnce();
  if (const auto disposable = std::exchange(Disposable, nullptr)) disposable->Dispose();
  // Nobody may wait for ever on a bundle that was released while it was opening.
  FinishedFuture->SetException(NoBundle());
}

engine::Routine LoadFuture::Run(std::shared_ptr<Response> response) {
  const engine::AssetRequest request(engine::AssetBundle::LoadFromMemory(std::move(*Data)));
  while (!request.isDone()) co_yield engine::Wait::Frame();
  response->SetResult(request.result());
}

AssetBundleLoadQueue::AssetBundleLoadQueue() : FutureQueueBase(CoroutineExecuter::Instance()) {}

IFuture<std::shared_ptr<engine::AssetBundle>> AssetBundleLoadQueue::Process(const std::shared_ptr<engine::Bytes>& argument) {
  return std::make_shared<LoadFuture>(argument)->Start();
}

std::string AssetBundleLoadQueue::Description(const std::shared_ptr<engine::Bytes>&,
                                              const Future<std::shared_ptr<engine::AssetBundle>>& future) {
  const std::string type = "{'Type':'" + ShortTypeName(typeid(LoadFuture)) + "'";
  const auto bundle =
      future.IsRanToCompletion() ? const_cast<Future<std::shared_ptr<engine::AssetBundle>>&>(future).GetResult() : nullptr;
  return bundle ? type + ", 'Name':'" + bundle->name + "'}" : type + "}";
}

}  // namespace KvSystem::AssetBundle
