/*
 * Checks the time, text, byte and wake-lock helpers of WorkArea against fixed values. The pure
 * conversions are called as statics, while the tests that need the shared Work() object first
 * build an engine::World. Clock time comes from a virtual device clock that the test moves by
 * hand, so no result depends on the real date.
 */
#include "engine/Device.h"
#include "engine/World.h"
#include "framework/GameTime.h"
#include "framework/WorkArea.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(WorkAreaTest, TheCalendarRunsNineHoursAhead) {
  constexpr int64_t NIGHT = 1554055200;  // 2019-04-01 03:00 there, the day before at Greenwich
  EXPECT_EQ(WorkArea::UnixTimeToDateValue(NIGHT), 20190401);
  // The time of day is packed as hours, minutes and seconds in decimal, so 03:00:00 becomes 3 *
  // 10000 = 30000.
  EXPECT_EQ(WorkArea::UnixTimeToTimeValue(NIGHT), 30000);
  EXPECT_EQ(WorkArea::UnixTimeToText(NIGHT), "2019/04/01 03:00:00");
  EXPECT_EQ(WorkArea::UnixTimeToText(0), "");
  constexpr int64_t MIDNIGHT = NIGHT - 3 * 3600;
  EXPECT_EQ(WorkArea::GetUnixTimeOfNextDay(MIDNIGHT - 1), MIDNIGHT);
  // The next day is strictly later: midnight itself yields the following midnight, a full 86400
  // seconds on.
  EXPECT_EQ(WorkArea::GetUnixTimeOfNextDay(MIDNIGHT), MIDNIGHT + 86400);
  engine::World world;
  Work().SetUnixTime(NIGHT);
  EXPECT_EQ(Work().GetDayOfWeekToToday(), Define::DayOfWeek::Monday);
  RenewWork();
  EXPECT_EQ(Work().GetUnixTime(), 0) << "a restart asks the server anew";
}

TEST(WorkAreaTest, TheGameClockGoesOnWhateverTheDeviceTakesForTheDate) {
  // DAY counts ticks of 100 nanoseconds: 86400 seconds times 10,000,000. Advance below takes
  // microseconds, so 5'000'000 is the 5 seconds expected back.
  constexpr int64_t TOLD = 1600000000, DAY = 864'000'000'000;
  engine::World world;
  engine::VirtualClock& device = *world.virtualClock();
  SetGameClock(TOLD);
  int64_t passed = 0;
  // Each jump is applied to the clock as the previous one left it, both forwards and backwards,
  // and none may leak into the game time.
  for (const int64_t days : {365, -1, -365, 31}) {
    device.SetUtcTicks(device.UtcTicks() + days * DAY);
    device.Advance(5'000'000);
    EXPECT_EQ(AdvanceGameClock(), 5) << days;
    EXPECT_EQ(Work().GetUnixTime(), TOLD + (passed += 5)) << days;
  }
}

TEST(WorkAreaTest, PlayersWriteOnlyWhatEverybodyCanRead) {
  const struct { const char *input, *expected; } cases[] = {
      {"Kick 7!", "Kick 7!"}, {"<b>Go</b>", "＜b＞Go＜/b＞"}, {"サッカー部の翼、", "サッカー部の翼、"}, {"Goal⚽🎉!", "Goal!"}, {"Ünal Őry", "Ünal Őry"}, {"½\u0300", ""}};
  // Angle brackets turn into their full-width forms, while emoji and the fraction with its
  // combining accent are dropped, which may leave an empty text.
  for (const auto& c : cases) EXPECT_EQ(WorkArea::StringPermission(c.input), c.expected) << c.input;
}

TEST(WorkAreaTest, ByteBuffersEndWhereTheyEnd) {
  // The values take 4 + 8 + 1 = 13 bytes, so one byte stays free and neither another int nor a
  // long fits.
  std::array<uint8_t, 14> buffer{};
  int32_t cursor = 0;
  WorkArea::WriteInt(buffer, cursor, -2);
  WorkArea::WriteLong(buffer, cursor, int64_t{1} << 40);
  WorkArea::WriteBool(buffer, cursor, true);
  EXPECT_EQ(cursor, 13);
  // The low byte comes first: -2 is 0xFFFFFFFE.
  EXPECT_EQ(buffer[0], 0xFE);
  EXPECT_THROW(WorkArea::WriteInt(buffer, cursor, 1), std::out_of_range);
  cursor = 0;
  EXPECT_EQ(WorkArea::ReadInt(buffer, cursor), -2);
  EXPECT_EQ(WorkArea::ReadLong(buffer, cursor), int64_t{1} << 40);
  EXPECT_TRUE(WorkArea::ReadBool(buffer, cursor));
  EXPECT_THROW(WorkArea::ReadLong(buffer, cursor), std::out_of_range);
  cursor = -1;
  EXPECT_THROW(WorkArea::ReadBool(buffer, cursor), std::out_of_range);
}

TEST(WorkAreaTest, TheScreenStaysOnWhileAnyReasonHolds) {
  for (const bool restarted : {false, true}) {
    SCOPED_TRACE(restarted);
    engine::World world;
    const auto lastIsAwake = [] { return engine::Device::Current().Done(engine::Device::Action::AllowSleep) == nullptr; };
    Work().DisableDeviceScreenAutoSleep(1);
    Work().DisableDeviceScreenAutoSleep(2);
    Work().EnableDeviceScreenAutoSleep(1);
    EXPECT_TRUE(lastIsAwake());
    // The last reason goes either by its own release or because RenewWork drops whatever is still
    // held.
    restarted ? RenewWork() : Work().EnableDeviceScreenAutoSleep(2);
    EXPECT_FALSE(lastIsAwake());
  }
}
