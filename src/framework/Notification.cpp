/*
 * Keeps scheduled notes in the device's map, keyed by slot number, so the component itself holds
 * just a switch and a reference time. Setup turns the switch on and cancels what is still pending;
 * OnAwake calls it when the configuration enables notifications. Posting by date works out a delay
 * in seconds and hands it to posting by delay, which takes the lowest free slot.
 */
#include "framework/Notification.h"

#include "engine/Device.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "framework/Date.h"
#include "framework/SystemConfig.h"

namespace Orvane {

DEFINE_CLASS(Notification, Object, "Notification")

namespace {

engine::Clock& Clock() { return engine::World::Current().clock(); }

std::map<int32_t, engine::LocalNotification>& Notifications() { return engine::Device::Current().notifications; }

}  // namespace

void Notification::OnAwake() {
  SetName("Notification");
  if (const SystemConfig* config = systemConfig(); config != nullptr && config->notification.enable) Setup();
}

void Notification::Setup() {
  f_pushPlugin = true;
  CancelToPlaying();
}

void Notification::CancelToPlaying() { CancelAll(); }

void Notification::SetNowTime(int64_t unixTime) { f_now = Date::UnixTimeToDateTime(unixTime); }

// A repeating note has an interval of 0 or more and holds its slot until it is cancelled. A single
// one has -1 and holds it until its due time has passed.
bool Notification::Exists(int32_t index) const {
  if (!f_pushPlugin || index < 0 || index >= POST_MAX) return false;
  const auto posted = Notifications().find(index);
  // One that came once has left its slot.
  return posted != Notifications().end() && (posted->second.interval >= 0 || posted->second.dueUtcTicks > Clock().utcTicks());
}

int32_t Notification::GetEmptyIndex() const {
  for (int32_t i = 0; i < POST_MAX; i++)
    if (!Exists(i)) return i;
  return -1;
}

int32_t Notification::Count() const {
  int32_t count = 0;
  for (int32_t i = 0; i < POST_MAX; i++) count += Exists(i);
  return count;
}

// With the switch off Exists finds nothing, so a delay of 0 or more returns slot 0 and stores
// nothing.
int32_t Notification::Post(const std::string& message, int64_t addSecond, IntervalType intervalType,
                           const std::string& soundName, int32_t) {
  const int32_t index = GetEmptyIndex();
  if (addSecond < 0 || index < 0) return -1;
  if (!f_pushPlugin) return index;
  // The delay is capped at INT32_MAX seconds, about 68 years.
  const auto due = engine::DateTime(Clock().utcTicks()) + engine::TimeSpan::FromSeconds(std::min<int64_t>(addSecond, INT32_MAX));
  Notifications()[index] = {message, soundName.empty() ? "Default" : engine::ToLower(soundName),
                            ConvertAndroidInterval(intervalType), due.ticks()};
  return index;
}

int32_t Notification::Post(const std::string& message, int32_t year, int32_t month, int32_t day, int32_t hour,
                           int32_t minute, int32_t second, IntervalType intervalType, const std::string& soundName) {
  const engine::DateTime local =
      engine::DateTime(Clock().utcTicks()) + engine::TimeSpan::FromSeconds(Clock().source().UtcOffsetSeconds());
  const engine::DateTime now = f_now.ticks() == 0 ? local : f_now;
  // From 12:00:00 to 12:01:30 is 90 seconds. The division cuts towards zero, so a moment less than
  // a second past gives 0 and is accepted, while an older one turns negative and is refused with
  // -1.
  const int64_t delay =
      (engine::DateTime(year, month, day, hour, minute, second) - now).ticks / engine::TimeSpan::TICKS_PER_SECOND;
  return Post(message, delay, intervalType, soundName);
}

void Notification::Cancel(int32_t index) {
  if (f_pushPlugin && index >= 0 && index < POST_MAX) Notifications().erase(index);
}

void Notification::CancelAll() {
  for (int32_t i = 0; i < POST_MAX; i++)
    if (Exists(i)) Cancel(i);
}

}  // namespace Orvane
