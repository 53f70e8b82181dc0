/*
 * Holds the queue for operations on player data and passes on what each answer tells. TalliskApi
 * enters twice: through Enqueue, when an operation has to wait its turn, and through
 * OnTalliskApiFinished, once an answer has been read. That method raises the events, offers the
 * time to ServerTime and lets RemoteRevision decide whether a revision is news.
 */
#include "backend/data/TransactionManager.h"

#include "backend/data/ServerTime.h"
#include "engine/Numbers.h"
#include "partner/domain/DomainEvents.h"

namespace KvSystem {

DEFINE_CLASS(TransactionManager, GameBehaviour, "KvSystem.TransactionManager")

bool RemoteRevision::Offer(const std::string& version) {
  if (version.empty() || version == f_version) return false;
  if (f_version) {
    // Compared as numbers, because as texts "10" would come before "9". An equal or lower number
    // changes nothing.
    const auto offered = engine::ParseNumber<int64_t>(version), held = engine::ParseNumber<int64_t>(*f_version);
    if (!offered || !held) throw std::invalid_argument("a revision is no number");
    if (*held >= *offered) return false;
  }
  // Has to be read before the assignment, or the first revision would count as a rise too.
  const bool risen = f_version.has_value();
  f_version = version;
  return risen;
}

struct TransactionManager::Queue : FutureQueueBase<std::function<IFuture<Empty>()>, Empty> {
  Queue() : FutureQueueBase(CoroutineExecuter::Instance()) {}
  IFuture<Empty> Process(const std::function<IFuture<Empty>()>& start) override {
    try {
      return start();
    } catch (...) {
      // One that cannot begin must not hold up the others.
      return Futures::Throw<Empty>(std::current_exception());
    }
  }
  std::string Description(const std::function<IFuture<Empty>()>&, const Future<Empty>&) override {
    return R"({"Type":"TalliskApiQueue"})";
  }
};

void TransactionManager::HandleAwake() {
  SingletonBase::HandleAwake();
  f_queue = std::make_shared<Queue>();
  f_queue->WorkerCountChanged.Add([self = engine::Ref<TransactionManager>(this)](int count) {
    if (count == 0 && self) self->Finished.Raise();
  });
}

IFuture<Empty> TransactionManager::Enqueue(std::function<IFuture<Empty>()> start) { return f_queue->Enqueue(std::move(start)); }

void TransactionManager::OnTalliskApiFinished(const TalliskResponseBase& response, std::optional<int32_t> dataStatus) {
  using T3K::DomainEvents::Raise;
  // The event only refers to the response, so a listener that needs it later must copy what it
  // wants.
  Raise(TalliskApiFinishiedEvent{response});
  if (dataStatus == 2) Raise(ResaveRequiredEvent());
  // Offers only a time ahead of the clock; the clock itself moves at its next tick.
  if (ServerTime::Instance().Timestamp() < response.ServerTimestamp)
    ServerTime::Instance().SetTimestamp(response.ServerTimestamp);
  if (RemoteAssetData.Offer(response.AssetVersion)) Raise(AssetVersionChangedEvent{response.AssetVersion});
  if (RemoteMasterData.Offer(response.MasterVersion)) Raise(MasterVersionChangedEvent{response.MasterVersion});
}

std::shared_ptr<IWaitObject<>> TransactionManager::PrepareDestroy(bool isReboot) {
  auto request = std::make_shared<PrepareDestroyRequest>();
  // Finalized before it is handed back, whatever the queue still holds.
  request->Finalized(nullptr);
  return request;
}

}  // namespace KvSystem
