/*
 * Runs downloads as routines that poll a web request once a frame and hand the body to a future.
 * Both classes share Fetch: one lets the request collect the body, the other lends it a pooled
 * slot with a receive buffer and a body buffer. Reference counts do the pool's bookkeeping. The
 * constructor takes a slot, Run passes it to the routine, and the slot is free again when the pool
 * is its only holder.
 */
#include "partner/WwwBytesFuture.h"

#include "engine/WebRequest.h"
#include "partner/TimeFutures.h"

namespace KvSystem {

namespace {

struct Download {
  std::string url;
  engine::TimeSpan timeout;
  std::shared_ptr<IReporter<float>> report;
  bool ignoreTimeoutWhenDataReceived;

  void Report(float progress) const {
    if (report) report->Report(progress);
  }
};

/// Without a handler the request collects the body itself. `slot` is held until the routine has ended.
engine::Routine Fetch(Download download, std::shared_ptr<Future<ByteArray>> response,
                      std::shared_ptr<Orvane::CustomDownloadHandlerScript> handler, std::shared_ptr<void> slot) {
  const auto request = engine::WebRequest::Get(download.url, handler);
  request->Send();
  auto start = Uptime();
  float lastProgress = 0;
  while (!request->done()) {
    const float progress = request->progress();
    download.Report(progress);
    // With a limit of 10 seconds, a download that advances every 8 seconds goes on, because each
    // advance restarts the count.
    if (download.ignoreTimeoutWhenDataReceived && progress > lastProgress) start = Uptime();
    // NO_TIMEOUT needs its own test: it is the lowest possible span, so the comparison alone would
    // time out at once.
    if (download.timeout != NO_TIMEOUT && Uptime() - start >= download.timeout) throw TimeoutException();
    lastProgress = progress;
    co_yield engine::Wait::Frame();
  }
  download.Report(1);
  if (!request->error().empty()) throw TimeoutException();
  response->SetResult(handler ? handler->GetBytes() : std::make_shared<std::vector<uint8_t>>(request->data()));
}

// The co_return is never reached but makes this a coroutine, so the exception goes to the
// routine's promise instead of leaving Run.
engine::Routine Overflow() {
  throw TimeoutException("No buffer is free for a download.");
  co_return;
}

}  // namespace

engine::Routine WwwBytesFuture::Run(std::shared_ptr<Response> response) {
  return Fetch({f_url, f_timeout, f_report, IgnoreTimeoutWhenDataReceived}, response, nullptr, nullptr);
}

struct WwwBytesFuture2::Slot {
  std::vector<uint8_t> received = std::vector<uint8_t>(RECIEVED_BUFFER_SIZE);
  CustomWebRequest::Buffer body;

  /// A body that somebody still reads is left to him.
  const CustomWebRequest::Buffer& FreeBody() {
    if (!body || body.use_count() > 1) body = std::make_shared<std::vector<uint8_t>>(DEFAULT_TEMP_BUFFER_SIZE);
    // use_count() alone orders nothing between threads; the fence makes a former reader's release
    // of the body come before its reuse.
    std::atomic_thread_fence(std::memory_order_acquire);
    return body;
  }
};

struct WwwBytesFuture2::Pool {
  std::vector<std::shared_ptr<Slot>> slots;
};

std::shared_ptr<WwwBytesFuture2::Slot> WwwBytesFuture2::TakeSlot() {
  auto& slots = engine::World::Current().State<Pool>().slots;
  for (const auto& slot : slots) {
    // A count of 1 means that only the pool holds the slot. The returned copy raises it to 2, so
    // the next call passes this slot over.
    if (slot.use_count() == 1) return slot;
  }
  if (slots.size() == POOL_SIZE) return nullptr;
  return slots.emplace_back(std::make_shared<Slot>());
}

// Slots still in use no longer count toward POOL_SIZE afterwards, so new ones can be made beside
// them.
void WwwBytesFuture2::ResetBuffer() { engine::World::Current().State<Pool>().slots.clear(); }

WwwBytesFuture2::WwwBytesFuture2(std::string url, engine::TimeSpan timeout, std::shared_ptr<IReporter<float>> report)
    : f_url(std::move(url)), f_timeout(timeout), f_report(std::move(report)), f_slot(TakeSlot()) {}

engine::Routine WwwBytesFuture2::Run(std::shared_ptr<Response> response) {
  // The routine takes the slot over: this object lives as long as the result.
  const auto slot = std::exchange(f_slot, nullptr);
  // The slot is missing if the pool was full at construction, or if an earlier Run has already
  // taken it.
  if (!slot) return Overflow();
  return Fetch({f_url, f_timeout, f_report, IgnoreTimeoutWhenDataReceived}, response,
               std::make_shared<CustomWebRequest>(slot->received, slot->FreeBody(), DEFAULT_TEMP_BUFFER_SIZE), slot);
}

}  // namespace KvSystem
