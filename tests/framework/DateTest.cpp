/*
 * Checks that stored Unix seconds are read and written as times at UTC+9, and that the current
 * time comes from the world's clock.
 */
#include "framework/Date.h"

#include <gtest/gtest.h>

#include <limits>
#include <stdexcept>

#include "engine/World.h"

using namespace Orvane;

using engine::DateTime;

TEST(DateTest, StoredTimesAreUnixSecondsAtUtcPlus9) {
  const char* format = Date::DEFAULT_TIME_TEXT;
  EXPECT_EQ("1970/01/01 09:00:00", Date::UnixTimeToString(0, format));
  // Midnight at UTC+9 is 15:00 UTC on the day before.
  EXPECT_EQ(1606748400, Date::StringToUnixTime("2020/12/01 00:00:00"));
  EXPECT_EQ("2020/11/30 23:59:59", Date::UnixTimeToString(1606748399, format));
  // 13 hours into the day, but the given hour, minute and second of 0 replace the time, which
  // leaves midnight.
  EXPECT_EQ(DateTime(2020, 12, 1), Date::UnixTimeToDateTime(1606748400 + 13 * 3600, 0, 0, 0));
  // Too large a number stops at the last year.
  EXPECT_EQ(9999, Date::UnixTimeToDateTime(std::numeric_limits<int64_t>::max()).year());
  EXPECT_THROW(Date::StringToUnixTime(""), std::invalid_argument);
  EXPECT_THROW(Date::StringToUnixTime("soon"), std::invalid_argument);
}

TEST(DateTest, NowFollowsTheWorldsClock) {
  engine::World world;
  EXPECT_EQ(world.clock().unixTime(), Date::GetUnixTime());
  EXPECT_EQ(Date::GetUnixTime(Date::GetTicks()), Date::GetUnixTime());
  EXPECT_EQ("20210101_090000", Date::NowTimeToString("yyyyMMdd_HHmmss"));
  // The local time is 9 hours ahead of the clock's UTC.
  EXPECT_EQ(9, Date::CalcDiffDateTime(Date::GetDateTime(), DateTime(world.clock().utcTicks())).totalHours());
}
