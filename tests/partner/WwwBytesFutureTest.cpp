/*
 * Downloads from a local HTTP server and checks the bodies, the progress, the timeouts and the
 * pool of buffers behind WwwBytesFuture2. Answer chooses the reply by path, and Get starts a
 * future and steps the world until it completes. Tests that need several downloads at once start
 * the futures themselves.
 */
#include "partner/WwwBytesFuture.h"

#include <gtest/gtest.h>

#include "HttpServer.h"
#include "partner/Exceptions.h"

using namespace KvSystem;
using engine::TimeSpan;

namespace {

struct WwwBytesFutureTest : testing::Test {
  static HttpServer::Reply Answer(const HttpServer::Request& request) {
    if (request.path == "/missing") return {.status = 404, .body = "none"};
    if (request.path == "/large") return {.body = std::string(3'000'000, 'x')};
    if (request.path == "/unannounced") return {.body = std::string(1'500'000, 'x'), .length = -2};
    // The pauses between 16 pieces add up to at least 15 * 80 ms = 1.2 seconds, more than the
    // one-second timeout used below, while a single pause stays far under it.
    if (request.path == "/slow") return {.body = std::string(100'000, 'x'), .pieces = 16, .pauseMilliseconds = 80};
    return {.body = "body of " + request.path};
  }
  template <class F> void StepUntil(F done) {
    while (!done()) world.Step(0, 1);
  }
  template <class T> IFuture<ByteArray> Get(const std::string& path, TimeSpan timeout = TimeSpan::FromSeconds(1000)) {
    const auto future = std::make_shared<T>(server.Url(path), timeout, progress)->Start();
    StepUntil([&] { return future->IsCompleted(); });
    return future;
  }
  static bool IsTimeout(const IFuture<ByteArray>& future) {
    // The empty handler only serves the question whether the exception holds a TimeoutException.
    return future->IsFaulted() && HandleError<TimeoutException>(future->Exception(), [](const auto&) {});
  }

  engine::World world;
  HttpServer server{Answer};
  std::shared_ptr<ReportableProperty<float>> progress = std::make_shared<ReportableProperty<float>>();
};

}  // namespace

TEST_F(WwwBytesFutureTest, BodiesArriveAndFailuresAreTimeouts) {
  const auto small = Get<WwwBytesFuture>("/small");
  EXPECT_EQ(std::string(small->Result()->begin(), small->Result()->end()), "body of /small");
  EXPECT_EQ(progress->Current, 1);
  // Reset so that the 1 below must come from the failed download, not from the one before.
  progress->Current = 0;
  EXPECT_TRUE(IsTimeout(Get<WwwBytesFuture>("/missing")));
  EXPECT_EQ(progress->Current, 1);

  const auto pooled = Get<WwwBytesFuture2>("/small");
  // The result is the whole pooled buffer, not just the body, so only the 14 characters of the
  // text are compared.
  EXPECT_EQ(std::string(pooled->Result()->begin(), pooled->Result()->begin() + 14), "body of /small");
  const auto large = Get<WwwBytesFuture2>("/large");
  // The buffer for 3,000,000 bytes is 3 * 1,048,576 long.
  EXPECT_EQ(large->Result()->size(), 3'145'728u);
  EXPECT_EQ((*large->Result())[2'999'999], 'x');
  EXPECT_TRUE(IsTimeout(Get<WwwBytesFuture2>("/unannounced")));  // longer than the buffer
}

TEST_F(WwwBytesFutureTest, ProgressHoldsTheTimeoutOff) {
  const auto timeout = TimeSpan::FromSeconds(1);
  EXPECT_TRUE(IsTimeout(Get<WwwBytesFuture2>("/slow", timeout)));
  EXPECT_TRUE(Get<WwwBytesFuture>("/small", NO_TIMEOUT)->IsRanToCompletion());

  const auto patient = std::make_shared<WwwBytesFuture2>(server.Url("/slow"), timeout, nullptr);
  // Must be set before Start. With it, arriving pieces hold the timeout off, and the same slow
  // reply succeeds.
  patient->IgnoreTimeoutWhenDataReceived = true;
  const auto future = patient->Start();
  StepUntil([&] { return future->IsCompleted(); });
  EXPECT_TRUE(future->IsRanToCompletion());
}

TEST_F(WwwBytesFutureTest, APlaceInThePoolIsGivenBackHoweverTheDownloadEnds) {
  const auto make = [this](const std::string& path) {
    return std::make_shared<WwwBytesFuture2>(server.Url(path), TimeSpan::FromSeconds(1000), nullptr);
  };
  std::vector<IFuture<ByteArray>> canceled;
  // Takes every place in the pool, so the next download fails after one step despite its limit of
  // 1000 seconds.
  for (int i = 0; i < WwwBytesFuture2::POOL_SIZE; ++i) canceled.push_back(make("/slow")->Start());
  const auto seventh = make("/small")->Start();
  world.Step(0, 1);
  EXPECT_TRUE(IsTimeout(seventh));
  for (const auto& future : canceled) future->Cancel();
  world.Step(0, 1);

  // A body that is still read is not written over, with a new pool neither.
  const auto a = Get<WwwBytesFuture2>("/a"), b = Get<WwwBytesFuture2>("/b");
  const auto under_way = make("/slow")->Start();
  // Lets the slow download begin, so that the reset meets it while its buffer is in use.
  world.Step(0, 2);
  WwwBytesFuture2::ResetBuffer();
  const auto c = Get<WwwBytesFuture2>("/c");
  StepUntil([&] { return under_way->IsCompleted(); });
  // In "body of /a" the letter at index 9 is the one that differs between the bodies, so an
  // overwritten buffer would show here.
  EXPECT_EQ((*a->Result())[9], 'a');
  EXPECT_EQ((*b->Result())[9], 'b');
  EXPECT_EQ((*c->Result())[9], 'c');
  EXPECT_EQ((*under_way->Result())[9], 'x');
}
