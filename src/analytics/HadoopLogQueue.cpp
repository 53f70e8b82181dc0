/*
 * Queues logs and sends them in lots, one after the other. Enqueue and EnqueueList collect into
 * f_current, ProcessQueue hands that over as one collection, and ExecuteFuture works through the
 * collections until none is left. f_gate guards the queues, the sender and the loop. Labelled logs
 * bypass the queue and are sent at once.
 */
#include "analytics/HadoopLogQueue.h"

#include "backend/data/Operations.h"
#include "framework/GameState.h"
#include "partner/CoroutineFuture.h"
#include "partner/RetryFuture.h"
#include "partner/TimeFutures.h"

namespace KvSystem::HadoopLog {

IFuture<Empty> HadoopLogSender::Send(HadoopLogs logs) {
  // Owns the logs, so each attempt can build its records anew from the same list.
  const auto attempt = [this, logs = std::move(logs)]() -> IFuture<Empty> {
    if (logs.size() > OnceSendMax())
      return Futures::Throw<Empty>(
          std::make_exception_ptr(KvSystemException("too many hadoop log", KvSystemErrorType::InvalidArgumentsError)));
    std::vector<TalliskHadoopLogData> records;
    for (const auto& log : logs) records.push_back({log->LogId(), log->LogEntry().Write()});
    return Futures::AsEmptyFuture(Domain::TalliskSendLogToHadoop(records).Start());
  };
  return Futures::Retry(attempt, RetryTriggers::CountLimit(RetryCount, RetryDelay));
}

IFuture<Empty> HadoopLogSender::Send(std::shared_ptr<const ITalliskLog> log) {
  const auto attempt = [log = std::move(log)] {
    const std::vector<TalliskLogData> records{{log->TalliskLogLabel(), log->LogEntry().Write()}};
    return Futures::AsEmptyFuture(Domain::TalliskSendLog(records, true).Start());
  };
  return Futures::Retry(attempt, RetryTriggers::CountLimit(RetryCount, RetryDelay));
}

class HadoopLogManager::ExecuteFuture final : public CoroutineFutureBase<ExecuteFuture, Empty> {
 public:
  // Keeps the sender it starts with: SetSender during a run takes effect with the next loop.
  explicit ExecuteFuture(HadoopLogManager& manager) : f_manager(manager), f_sender(manager.f_sender) {}

  engine::Routine Run(std::shared_ptr<Response> response) override {
    HadoopLogs logs;
    while (Take(logs, *response)) {
      // The exchange leaves logs empty for the next lot. This lot has already left the queue and
      // is not put back here.
      const IFuture<Empty> sent = f_sender->Send(std::exchange(logs, {}));
      co_yield Futures::WaitInstruction(sent);
    }
  }

 private:
  /// The next lot. Without one the loop is over, before anybody can add another.
  bool Take(HadoopLogs& logs, Response& response) {
    const std::scoped_lock lock(f_manager.f_gate);
    auto& queue = f_manager.f_sendingCollectionQueue;
    while (!queue.empty() && queue.front().empty()) queue.pop_front();
    if (response.IsCompleted()) return false;
    // The result is set under the gate, where ProcessQueue also checks for completion. A new
    // collection therefore either meets a loop that will still see it or starts another.
    if (queue.empty()) return !response.SetResult(Empty::Default);
    // A lot never spans two collections: with a maximum of 10, collections of 25 and 3 go out as
    // 10, 10, 5 and 3.
    while (!queue.front().empty() && logs.size() < f_sender->OnceSendMax()) {
      logs.push_back(std::move(queue.front().front()));
      queue.front().pop_front();
    }
    return true;
  }

  HadoopLogManager& f_manager;
  const std::shared_ptr<IHadoopLogSender> f_sender;
};

HadoopLogManager::HadoopLogManager() : HadoopLogManager(std::make_shared<HadoopLogSender>(5, engine::TimeSpan::FromSeconds(5))) {}

HadoopLogManager& HadoopLogManager::Default() { return Orvane::ProgramState<HadoopLogManager>(); }

void HadoopLogManager::SetSender(std::shared_ptr<IHadoopLogSender> sender) {
  const std::scoped_lock lock(f_gate);
  f_sender = std::move(sender);
}

// A log of both kinds takes both ways, and one of neither kind is ignored.
void HadoopLogManager::Enqueue(const std::shared_ptr<const ILog>& log) {
  std::unique_lock lock(f_gate);
  if (auto filed = std::dynamic_pointer_cast<const IHadoopLog>(log)) f_current.push_back(std::move(filed));
  const auto sender = f_sender;
  // Sending happens outside the gate; the copied pointer keeps the sender alive even if SetSender
  // replaces it meanwhile.
  lock.unlock();
  if (auto labelled = std::dynamic_pointer_cast<const ITalliskLog>(log)) sender->Send(std::move(labelled));
}

void HadoopLogManager::EnqueueList(const HadoopLogs& logs) {
  const std::scoped_lock lock(f_gate);
  f_current.insert(f_current.end(), logs.begin(), logs.end());
}

IFuture<Empty> HadoopLogManager::ProcessQueue() {
  const std::scoped_lock lock(f_gate);
  // May be empty; Take skips such collections.
  f_sendingCollectionQueue.push_back(std::exchange(f_current, {}));
  if (f_loopTask == nullptr || f_loopTask->IsCompleted()) f_loopTask = std::make_shared<ExecuteFuture>(*this)->Start();
  // Calls during a run share one future, which completes when the queue has run dry, not after the
  // caller's own logs.
  return f_loopTask;
}

// Drops what has not been handed to ProcessQueue; collections already handed over still go out.
void HadoopLogManager::ClearQueue() {
  const std::scoped_lock lock(f_gate);
  f_current.clear();
}

}  // namespace KvSystem::HadoopLog
