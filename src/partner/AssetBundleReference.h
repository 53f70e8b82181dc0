#pragma once

#include "engine/AssetBundle.h"
#include "engine/Encoding.h"
#include "partner/CoroutineFuture.h"
#include "partner/Event.h"
#include "partner/FutureQueue.h"

namespace KvSystem::AssetBundle {

/// One bundle, open or opening, that several loading contexts share. Main thread only.
class AssetBundleReference : public IDisposable, public std::enable_shared_from_this<AssetBundleReference> {
 public:
  enum class Statuses : int32_t { Progress, Finish, Disposed };

  /// Still opening.
  AssetBundleReference() = default;
  explicit AssetBundleReference(std::shared_ptr<engine::AssetBundle> assetBundle)
      : AssetBundle(std::move(assetBundle)), Status(Statuses::Finish) {}

  void Increment() { ++References; }
  /// The last holder of a finished reference releases it.
  void Decrement();
  bool ShouldDispose() const { return References < 1; }

  /// Both end the opening, once.
  void OnCompleted(std::shared_ptr<engine::AssetBundle> assetBundle);
  void OnError();
  /// Unloads the bundle and keeps what was loaded from it.
  void Dispose() override;

  std::shared_ptr<engine::AssetBundle> AssetBundle;
  int32_t References = 0;
  /// Raised once, when the reference is released.
  Event<> Deleted;
  Statuses Status = Statuses::Progress;
  std::shared_ptr<IDisposable> Disposable;
  std::string AssetBundleName;
  /// The bundle, for holders that come while it is opening.
  const IFuture<std::shared_ptr<engine::AssetBundle>> FinishedFuture =
      std::make_shared<Future<std::shared_ptr<engine::AssetBundle>>>();
};

/// Opens bundles from memory, one at a time. The bytes are used up.
class AssetBundleLoadQueue : public FutureQueueBase<std::shared_ptr<engine::Bytes>, std::shared_ptr<engine::AssetBundle>> {
 public:
  AssetBundleLoadQueue();

  IFuture<std::shared_ptr<engine::AssetBundle>> Process(const std::shared_ptr<engine::Bytes>& argument) override;
  std::string Description(const std::shared_ptr<engine::Bytes>& argument,
                          const Future<std::shared_ptr<engine::AssetBundle>>& future) override;
};

/// Opens one bundle over some frames; yields none when the bytes are no bundle.
class LoadFuture : public CoroutineFutureBase<LoadFuture, std::shared_ptr<engine::AssetBundle>> {
 public:
  explicit LoadFuture(std::shared_ptr<engine::Bytes> data) : Data(std::move(data)) {}
  engine::Routine Run(std::shared_ptr<Response> response) override;

  std::shared_ptr<engine::Bytes> Data;
};

}  // namespace KvSystem::AssetBundle
