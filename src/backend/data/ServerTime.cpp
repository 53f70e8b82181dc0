/*
 * Reckons the backend's time from an accepted pair of timestamp and device uptime, to which it
 * adds the uptime that has passed since. An offered time waits in f_offered until the next tick,
 * where it replaces the accepted pair if it passes the checks and is dropped otherwise. While
 * locked, the reckoning uses the uptime held in f_locked and new offers are ignored.
 */
#include "backend/data/ServerTime.h"

namespace KvSystem {

DEFINE_CLASS(ServerTime, GameBehaviour, "KvSystem.ServerTime")

std::span<const engine::Field> ServerTimeSetting::Fields() {
  static const engine::Field FIELDS[] = {FIELD(ServerTimeSetting, resumeTimeout), FIELD(ServerTimeSetting, maxUpdateDiff)};
  return FIELDS;
}

int64_t ServerTime::Uptime() {
  const int64_t uptime = engine::World::Current().clock().source().UptimeMicroseconds();
  if (uptime < 0) throw std::runtime_error("Invalid device uptime.");
  return uptime;
}

int64_t ServerTime::TimestampToMilliseconds() const { return Milliseconds(f_accepted, Now()); }

void ServerTime::SetTimestamp(int64_t timestamp) {
  if (!f_locked) f_offered = {timestamp, Uptime()};
}

void ServerTime::LockDebugTime(bool locked) {
  if (locked != f_locked.has_value()) f_locked = locked ? std::optional(Uptime()) : std::nullopt;
}

void ServerTime::UpdateRequested() { f_requested = {Timestamp(), Uptime()}; }

bool ServerTime::IsValidUpdate(const Reading& offered) const {
  const int64_t now = Uptime();
  if (f_accepted.timestamp == 0) return true;
  if (Milliseconds(offered, now) < Milliseconds(f_accepted, now)) return false;
  if (!IsEnableRequestedRealTimeValidation || f_requested.uptime == 0) return true;
  // Both sides are in seconds. With 5 passed on the device and a timestamp 8 higher than at the
  // request, they differ by 3, well within the default of 10000.
  const int64_t passed = (offered.uptime - f_requested.uptime) / 1'000'000;
  return std::abs(passed - (offered.timestamp - f_requested.timestamp)) <= ServerTimeSetting::Instance().maxUpdateDiff;
}

void ServerTime::HandleTick() {
  if (!f_offered) return;
  const Reading offered = *std::exchange(f_offered, std::nullopt);
  if (IsValidUpdate(offered)) f_accepted = offered;
}

void ServerTime::HandlePause(bool paused) {
  if (paused) f_paused = Uptime();
  else if ((Uptime() - f_paused) / 1'000'000 > ServerTimeSetting::Instance().resumeTimeout && OnResumeTimeout) OnResumeTimeout();
}

}  // namespace KvSystem
