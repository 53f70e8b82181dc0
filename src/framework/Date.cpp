/*
 * Converts between calendar ticks at UTC+9 and Unix seconds. Both directions go through EPOCH, so
 * the nine hours are counted once.
 */
#include "framework/Date.h"

#include <algorithm>
#include <stdexcept>

#include "engine/World.h"

namespace Orvane {

using namespace engine;

namespace {

// Unix second 0 as a Tokyo clock shows it, 09:00, so calendar ticks can be subtracted from it
// directly.
constexpr DateTime EPOCH = Date::START_TIME + Date::TIME_ZONE_OFFSET_TOKYO;

}  // namespace

DateTime Date::GetDateTime() { return DateTime(World::Current().clock().utcTicks()) + TIME_ZONE_OFFSET_TOKYO; }

int64_t Date::GetUnixTime(int64_t ticks) {
  // Parts of a second are cut toward zero.
  return ((ticks == -1 ? GetTicks() : ticks) - EPOCH.ticks()) / TimeSpan::TICKS_PER_SECOND;
}

DateTime Date::UnixTimeToDateTime(int64_t unixTime) {
  // Servers send absurdly late times for "never ends".
  constexpr int64_t most = DateTime::MAX_TICKS / TimeSpan::TICKS_PER_SECOND;
  return EPOCH + TimeSpan::FromSeconds(std::clamp(unixTime, -most, most));
}

DateTime Date::UnixTimeToDateTime(int64_t unixTime, int hour, int minute, int second) {
  // Midnight is that of the UTC+9 day: second 0 with hour 5 gives 05:00 on 1970-01-01.
  return UnixTimeToDateTime(unixTime).StartOfDay() + TimeSpan::FromSeconds(hour * 3600 + minute * 60 + second);
}

std::string Date::UnixTimeToString(int64_t unixTime, std::string_view format) {
  return UnixTimeToDateTime(unixTime).ToText(format);
}

int64_t Date::StringToUnixTime(std::string_view timeString) {
  const auto time = DateTime::Parse(timeString);
  if (!time) throw std::invalid_argument("not a date: " + std::string(timeString));
  return GetUnixTime(time->ticks());
}

}  // namespace Orvane
