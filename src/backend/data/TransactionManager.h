#pragma once

#include "backend/data/TalliskApi.h"
#include "partner/FutureQueue.h"
#include "partner/Singleton.h"

namespace KvSystem {

/// The newest revision that any answer told. It only rises.
class RemoteRevision {
 public:
  /// Answers whether it has risen; the first one is taken silently.
  bool Offer(const std::string& version);
  const OptionalText& Version() const { return f_version; }

 private:
  OptionalText f_version;
};

// What answers tell, see partner/domain/DomainEvents.h.

/// Tells the end of every operation, once its answer has been read.
struct TalliskApiFinishiedEvent {
  const TalliskResponseBase& Response;
};
/// An answer asks for the player's data once more.
struct ResaveRequiredEvent {};
struct AssetVersionChangedEvent {
  const std::string& Version;
};
struct MasterVersionChangedEvent {
  const std::string& Version;
};

/// What all operations share: the queue in which player data is loaded and saved, and what answers tell of the backend's
/// data and clock.
class TransactionManager : public Singleton<TransactionManager>, public IDestroyPrepareable {
 public:
  DECLARE_CLASS()

  /// The queue has run empty.
  Event<> Finished;
  RemoteRevision RemoteAssetData, RemoteMasterData;

  IFuture<Empty> Enqueue(std::function<IFuture<Empty>()> start);
  void OnTalliskApiFinished(const TalliskResponseBase& response, std::optional<int32_t> dataStatus);

  void HandleAwake() override;
  int32_t PrepareDestroyPriority() const override { return 0; }
  bool IsIgnoredReBootDestroy() const override { return false; }
  std::shared_ptr<IWaitObject<>> PrepareDestroy(bool isReboot) override;

 private:
  struct Queue;
  std::shared_ptr<Queue> f_queue;
};

}  // namespace KvSystem
