#pragma once
#include "partner/CoroutineFuture.h"
#include "partner/CustomDownloadHandlerScript.h"

namespace KvSystem {

template <class T> class IReporter {
 public:
  virtual ~IReporter() = default;
  virtual void Report(T progress) = 0;
};

template <class T> class ReportableProperty : public IReporter<T> {
 public:
  void Report(T progress) override { Current = progress; }
  T Current{};
};

/// Bytes that futures hand on without copying them.
using ByteArray = std::shared_ptr<const std::vector<uint8_t>>;

/// Switches a time-out off.
inline constexpr engine::TimeSpan NO_TIMEOUT{std::numeric_limits<int64_t>::min()};

/// Downloads an address. The reporter is told the progress, 0 to 1. Whatever goes wrong is a TimeoutException.
class WwwBytesFuture : public CoroutineFutureBase<WwwBytesFuture, ByteArray> {
 public:
  WwwBytesFuture(std::string url, engine::TimeSpan timeout, std::shared_ptr<IReporter<float>> report)
      : f_url(std::move(url)), f_timeout(timeout), f_report(std::move(report)) {}
  engine::Routine Run(std::shared_ptr<Response> response) override;

  /// Progress starts the time-out again: it then limits how long the download may stall.
  bool IgnoreTimeoutWhenDataReceived = false;

 private:
  const std::string f_url;
  const engine::TimeSpan f_timeout;
  const std::shared_ptr<IReporter<float>> f_report;
};

/// Loads into one of a few buffers that are used again, so that repeated large downloads allocate nothing. It takes its
/// place in the pool when it is made and fails if none is free. The result may be longer than the body.
class WwwBytesFuture2 : public CoroutineFutureBase<WwwBytesFuture2, ByteArray> {
 public:
  static constexpr int32_t RECIEVED_BUFFER_SIZE = 262144;
  static constexpr int32_t DEFAULT_TEMP_BUFFER_SIZE = 1048576;
  static constexpr int32_t POOL_SIZE = 6;
  using CustomWebRequest = Orvane::CustomDownloadHandlerScript;

  WwwBytesFuture2(std::string url, engine::TimeSpan timeout, std::shared_ptr<IReporter<float>> report);
  engine::Routine Run(std::shared_ptr<Response> response) override;
  /// Gives the buffers up. Downloads under way keep theirs.
  static void ResetBuffer();

  bool IgnoreTimeoutWhenDataReceived = false;

 private:
  struct Slot;
  struct Pool;
  static std::shared_ptr<Slot> TakeSlot();

  const std::string f_url;
  const engine::TimeSpan f_timeout;
  const std::shared_ptr<IReporter<float>> f_report;
  std::shared_ptr<Slot> f_slot;  ///< free again when its last holder lets go
};

}  // namespace KvSystem
