/*
 * Checks the pieces that sit between KvSystem and the device: pooled byte arrays, the binary
 * writer and reader, the buffer of plug-in tasks, device classes, Unix times and the moving of
 * stored files. The plug-in tests use Echo as the native function: tasks are packed into a job,
 * sent out as frames pass, and reported back to the registered callback. Echo notes what it
 * received in entered, which the test clears first because it outlives a single test.
 */
#include <gmock/gmock.h>

#include "engine/Device.h"
#include "engine/Encoding.h"
#include "engine/Files.h"
#include "partner/DeviceInfo.h"
#include "partner/KvSystemStorage.h"
#include "partner/PluginBundler.h"
#include "partner/UnixTime.h"

using namespace KvSystem;
using namespace KvSystem::Native;
using testing::ElementsAre;

TEST(BytesPoolTest, FreedArraysComeBackBySize) {
  BytesPool pool;
  EXPECT_EQ(pool.Alloc(0).array.size(), 1u);
  // The array is the next power of two above the request, so 8 takes 16 and 0 takes 1. Both 5 and
  // 7 fall to 8, which is why the freed array for 5 serves 7 below. The span from bytes() keeps
  // the size that was asked for.
  EXPECT_EQ(pool.Alloc(8).array.size(), 16u);
  auto five = pool.Alloc(5);
  EXPECT_EQ(five.bytes().size(), 5u);
  const auto* address = five.array.data();
  pool.Free(std::move(five));
  EXPECT_EQ(pool.Alloc(7).array.data(), address);
  EXPECT_THROW(pool.Alloc(-1), std::length_error);
  EXPECT_THROW(pool.Alloc(1 << 30), std::length_error);
}

TEST(BytesTest, WhatIsWrittenReadsBack) {
  BytesWriter writer;
  // This is 0x12345678; the low byte goes first, hence the 0x78 at the start of the buffer.
  writer.Write(305419896);
  writer.Write(int64_t{-2});
  writer.Write(1.5f);
  writer.Write(u'あ');
  EXPECT_EQ(writer.WriteAscii("aあ"), 2);
  writer.Write(std::string_view(std::string(200, 'x')));
  // Seek returns the position it leaves, here 4 + 8 + 4 + 3 + 2 + 2 + 200 = 223, which limits the
  // reader to what was written.
  const auto end = writer.Seek(0, SeekOrigin::Begin);
  BytesReader reader(std::span(writer.GetBuffer()).first(end));
  EXPECT_EQ(writer.GetBuffer()[0], 0x78);
  EXPECT_EQ(reader.ReadInt32(), 305419896);
  EXPECT_EQ(reader.ReadInt64(), -2);
  EXPECT_EQ(reader.ReadSingle(), 1.5f);
  EXPECT_EQ(reader.GetAsciiString(5), "???a?");
  // The length prefix of the string holds seven bits a byte, low group first: 200 = 72 + 1 * 128,
  // and 72 with the continuation bit set is 0xC8.
  EXPECT_THAT(reader.ReadBytes(2), ElementsAre(0xC8, 0x01));
  EXPECT_THROW(reader.ReadBytes(201), std::out_of_range);
  EXPECT_THROW(reader.ReadBytes(-1), std::out_of_range);
  reader.ReadBytes(198);
  // Two bytes are left and four are needed. The failed read must not move the position, or the
  // two-byte read after it would fail as well.
  EXPECT_THROW(reader.ReadInt32(), std::out_of_range);
  EXPECT_EQ(reader.ReadInt16(), 'x' * 257);
}

namespace {

std::vector<std::string> entered;
int32_t Echo(const void* data, int32_t size) {
  const std::string text(static_cast<const char*>(data), size);
  // Going through c_str cuts the text at its first zero byte, so padding or a terminator does not
  // reach the comparison.
  entered.push_back(text.c_str());
  BundleDispatcher::Report(Echo, engine::AsBytes(text));
  return 0;
}

}  // namespace

TEST(PluginBundlerTest, TasksGoOutOnceAFrameAndResultsComeBack) {
  engine::World world;
  entered.clear();
  int started = 0;
  PluginBundlerDefinition::RegisterStartedCallback([&] { ++started; });
  EXPECT_EQ(started, 0);
  std::vector<std::string> results;
  const auto keep = [&](const char* name) {
    return [&results, name](std::span<const uint8_t> data) {
      // The data is read as a C string, so what Echo reports has to contain a zero byte.
      results.push_back(name + std::string(reinterpret_cast<const char*>(data.data())));
    };
  };
  // The first use creates the bundler and fires the started callback; the second registration must
  // not fire it again. Nor does it replace the first callback, as the results show.
  PluginBundler::RegisterCallback(Echo, keep("first "));
  PluginBundler::RegisterCallback(Echo, keep("second "));
  EXPECT_EQ(started, 1);

  PluginBundler::PushTask(Echo, engine::AsBytes("hello"));
  PluginBundler::PushTask(Echo, engine::AsBytes("sixteen letters"));
  auto& job = PluginBundler::Instance().Job;
  // A header of 16 bytes and 32 for each task. Finish leaves the tasks in place, since they are
  // still sent in the steps that follow.
  EXPECT_EQ(job.Finish().size(), 16u + 32u + 32u);
  world.Step(0, 1);
  EXPECT_EQ(job.TaskCount, 0);
  world.Step(0, 2);
  EXPECT_THAT(entered, ElementsAre("hello", "sixteen letters"));
  EXPECT_THAT(results, ElementsAre("first hello", "first sixteen letters"));

  world.SetPaused(true);
  EXPECT_TRUE(BundleDispatcher::IsSuspended());
  PluginBundler::ImmediateDispatch(Echo, engine::AsBytes("dropped"));
  world.scene().FindComponent<SingletonManager>()->DestroySingletons(false);
  world.Step(0, 6);
  EXPECT_FALSE(PluginBundler::IsInstanceExist());
}

TEST(PluginBundlerTest, DamagedBuffersAreRefused) {
  engine::World world;
  PluginBundler::Instance();
  Native::Job job;
  job.WriteTask(Echo, engine::AsBytes("hello"));
  const auto good = job.Finish();
  // The buffer holds one task in 16 + 32 bytes, so the values try a count or size of zero, one too
  // small, one just past the end and one far beyond it.
  for (const int at : {0, 16}) {  // the number of tasks, the size of the first
    for (const uint8_t value : {0, 8, 48, 255}) {
      std::vector<uint8_t> bytes(good.begin(), good.end());
      bytes[at] = value;
      EXPECT_EQ(BundleDispatcher::dispatch(bytes.data(), bytes.size()), -1) << at << " " << static_cast<int>(value);
    }
  }
  EXPECT_EQ(BundleDispatcher::dispatch(good.data(), good.size() - 1), -1);
}

TEST(DeviceInfoTest, TheWeakestFactDecides) {
  // Rows weaken one fact and leave the other strong. The versions 3.100.99 and 3.100.100 lie on
  // both sides of a limit, and a system text without the Android form does not lower the result.
  struct {
    const char* system;
    int32_t memory;
    DeviceSpecType expected;
  } const cases[] = {
      {"Android OS 9 / API-28", 3800, DeviceSpecType::NormalSpec},
      {"Android OS 9 / API-28", 650, DeviceSpecType::VeryLowSpec},
      {"Android OS 9 / API-28", 999, DeviceSpecType::LowSpec},
      {"Android OS 2.2", 3800, DeviceSpecType::NotSupported},
      {"Android OS 3.100.99", 3800, DeviceSpecType::VeryLowSpec},
      {"Android OS 3.100.100", 3800, DeviceSpecType::NormalSpec},
      {"1.2.3.4", 3800, DeviceSpecType::NormalSpec},
      {"unknown", 3800, DeviceSpecType::NormalSpec},
  };
  for (const auto& each : cases) {
    engine::World world;
    engine::Device::Current().operatingSystem = each.system;
    engine::Device::Current().memorySize = each.memory;
    EXPECT_EQ(DeviceInfo::DeviceSpecType(), each.expected) << each.system << " " << each.memory;
  }
  engine::World world;
  engine::Device::Current().model = "Phone X2 Lite";
  // An entry matches as a part of the model name. Low spec devices still count as supported.
  DeviceSetting::Instance().lowSpecAndroidDevices = {"X2"};
  EXPECT_EQ(DeviceInfo::DeviceNameSpecType(), DeviceSpecType::LowSpec);
  EXPECT_TRUE(DeviceInfo::IsLowSpecDevice() && DeviceInfo::IsSupportedDevice());
}

TEST(UnixTimeTest, FractionsAreCutTowardZero) {
  const auto at = [](double seconds) {
    // A TimeSpan counts ten million ticks a second: 1.9 becomes 19,000,000 ticks and yields 1,
    // while -0.5 yields 0 where rounding down would give -1.
    return UnixTime(UnixTime::UnixEpoch + engine::TimeSpan{static_cast<int64_t>(seconds * 1e7)}).Value;
  };
  EXPECT_EQ(at(1.9), 1);
  EXPECT_EQ(at(-0.5), 0);
  EXPECT_LT(UnixTime(100), UnixTime(101));
  EXPECT_EQ((UnixTime(100) - UnixTime(101)).totalSeconds(), -1);
  EXPECT_EQ((UnixTime(1) + engine::TimeSpan{19'000'000}).Value, 2);
  EXPECT_EQ(UnixTime(1'600'000'000).ToDateTime().ToText("yyyy/MM/dd HH:mm:ss"), "2020/09/13 12:26:40");

  // A server that sends milliseconds.
  const UnixTime late(1'600'000'000'000), never(std::numeric_limits<int64_t>::max());
  EXPECT_EQ(late.ToDateTime().year(), 9999);
  // The gap of 1,598,400,000,000 seconds does not fit into 64 bits as ticks. It has to stay at the
  // upper end, near 10.7 million days, instead of wrapping to a negative span; the bound here is
  // 7.3 million.
  EXPECT_GT(late - UnixTime(1'600'000'000), engine::TimeSpan::FromDays(365 * 20000));
  EXPECT_EQ((late - UnixTime(1'599'999'999'999)).totalSeconds(), 1);
  EXPECT_EQ((never + engine::TimeSpan::FromSeconds(1)).Value, never.Value);
  // With -2 the difference passes the lowest 64-bit value by one; -1 would still fit.
  EXPECT_LT(UnixTime(-2) - never, engine::TimeSpan{});
}

TEST(KvSystemStorageTest, OldDataMovesBelowTheRoot) {
  namespace Files = engine::Files;
  const std::string old = Files::PersistentFolder() + "/old data";
  KvSystemStorage::DeleteAll(KvSystemStorage::PathForDownload());
  Files::CreateFolder(old + "/a");
  ASSERT_TRUE(Files::Write(old + "/a/b.txt", "text"));
  // A read-only file must not stop the move, nor the deletion at the end.
  Files::SetReadOnly(old + "/a/b.txt", true);
  const std::string moved = KvSystemStorage::PathForDownload() + "RawAssets/a/b.txt";
  // The dry run names the targets but leaves the files, so the real move below still finds them.
  // The old path works with and without a closing slash.
  EXPECT_THAT(KvSystemStorage::DryRunMoveAllToDownloadPath(old + "/", "RawAssets"), ElementsAre(moved));
  EXPECT_TRUE(KvSystemStorage::MoveAllToDownloadPath(old, "RawAssets"));
  EXPECT_THAT(KvSystemStorage::GetAllFilesInPath(KvSystemStorage::PathForDownload()), ElementsAre(moved));
  Files::CreateFolder(old);
  EXPECT_FALSE(KvSystemStorage::MoveAllToDownloadPath(old, "RawAssets"));
  EXPECT_TRUE(KvSystemStorage::DeleteAll(KvSystemStorage::PathForDownload()) && KvSystemStorage::DeleteAll(old));
}
