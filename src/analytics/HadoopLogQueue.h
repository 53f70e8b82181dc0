#pragma once

#include "backend/data/Jobs.h"
#include "backend/sdk/Services.h"
#include "engine/DateTime.h"
#include "engine/Json.h"
#include "partner/Future.h"

#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

/// A log for records of a caller's own kind. The game's events have `Orvane::HadoopLog`.
namespace KvSystem::HadoopLog {

/// Its fields go out as one JSON object.
struct ILog {
  virtual ~ILog() = default;
  virtual engine::Json LogEntry() const = 0;
};
/// Filed under an event, together with others.
struct IHadoopLog : virtual ILog {
  virtual std::string LogId() const = 0;
};
/// Sent at once, under a label. A record may be both.
struct ITalliskLog : virtual ILog {
  virtual std::string TalliskLogLabel() const = 0;
};
using HadoopLogs = std::deque<std::shared_ptr<const IHadoopLog>>;

struct IHadoopLogSender {
  virtual ~IHadoopLogSender() = default;
  virtual size_t OnceSendMax() const = 0;
  virtual IFuture<Empty> Send(HadoopLogs logs) = 0;
  virtual IFuture<Empty> Send(std::shared_ptr<const ITalliskLog> log) = 0;
};

/// To the backend. What fails is sent again so many times.
struct HadoopLogSender final : IHadoopLogSender {
  HadoopLogSender(int32_t retryCount, engine::TimeSpan retryDelay) : RetryCount(retryCount), RetryDelay(retryDelay) {}

  size_t OnceSendMax() const override { return 10; }
  IFuture<Empty> Send(HadoopLogs logs) override;
  IFuture<Empty> Send(std::shared_ptr<const ITalliskLog> log) override;

  const int32_t RetryCount;
  const engine::TimeSpan RetryDelay;
};

// One call each, past the queue, for the framework's job runner.

struct SendMultiHadoopLogJob : TalliskCallJob {
  explicit SendMultiHadoopLogJob(std::vector<TalliskHadoopLogData> data, TalliskCall::OnSuccess ssc = {},
                                 TalliskCall::OnError sec = {})
      : TalliskCallJob("SendMultiHadoopLog", TalliskHadoopLog::SendLogToHadoop(std::move(data)), std::move(ssc), std::move(sec)) {}
};
struct SendHadoopLogJob : TalliskCallJob {
  SendHadoopLogJob(std::string eventId, std::string json, TalliskCall::OnSuccess ssc = {}, TalliskCall::OnError sec = {})
      : TalliskCallJob(
            "SendHadoopLog",
            TalliskHadoopLog::SendLogToHadoop(std::vector<TalliskHadoopLogData>{{std::move(eventId), std::move(json)}}),
            std::move(ssc), std::move(sec)) {}
};
struct SendTalliskLogJob : TalliskCallJob {
  SendTalliskLogJob(std::string label, std::string json, TalliskCall::OnSuccess ssc = {}, TalliskCall::OnError sec = {})
      : TalliskCallJob("SendTalliskLog", TalliskLog::SendLog(std::vector<TalliskLogData>{{std::move(label), std::move(json)}}),
                       std::move(ssc), std::move(sec)) {}
};

/// Gathers records until somebody wants them to go. Callable from any thread.
class HadoopLogManager {
 public:
  explicit HadoopLogManager(std::shared_ptr<IHadoopLogSender> sender) : f_sender(std::move(sender)) {}
  HadoopLogManager();
  /// The manager of this world.
  static HadoopLogManager& Default();

  /// What is being sent stays with the one before.
  void SetSender(std::shared_ptr<IHadoopLogSender> sender);

  void Enqueue(const std::shared_ptr<const ILog>& log);
  void EnqueueList(const HadoopLogs& logs);
  /// Sends what has been gathered, lot by lot. The future ends when nothing is left to be sent; a lot that fails for good is
  /// dropped.
  IFuture<Empty> ProcessQueue();
  /// What has not been called for yet.
  void ClearQueue();

 private:
  class ExecuteFuture;

  std::shared_ptr<IHadoopLogSender> f_sender;
  /// Held while the loop's future ends, whose listeners may call again.
  std::recursive_mutex f_gate;
  HadoopLogs f_current;
  std::deque<HadoopLogs> f_sendingCollectionQueue;
  IFuture<Empty> f_loopTask;
};

}  // namespace KvSystem::HadoopLog
