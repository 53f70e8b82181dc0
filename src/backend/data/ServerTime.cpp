#include "backend/data/ServerTime.h"

namespace KvSystem {

DEFINE_CLASS(ServerTime, GameBehaviour, "KvSystem.ServerTime")

std::span<const engine::Field> ServerTimeSetting::Fields() {
  static const engine::Field FIELDS[] = {FIELD(ServerTimeSetting, resumeTimeout)};
  return FIELDS;
}

int64_t ServerTime::Uptime() {
  const int64_t uptime = engine::World::Current().clock().source().UptimeMicroseconds();
  if (uptime < 0) throw std::runtime_error("Invalid device uptime.");
  return uptime;
}

int64_t ServerTime::TimestampToMilliseconds() const { return Milliseconds(f_accepted, Uptime()); }

void ServerTime::SetTimestamp(int64_t timestamp) { f_offered = {timestamp, Uptime()}; }

void ServerTime::HandleTick() {
  if (!f_offered) return;
  const Reading offered = *std::exchange(f_offered, std::nullopt);
  const int64_t now = Uptime();
  if (f_accepted.timestamp == 0 || Milliseconds(offered, now) >= Milliseconds(f_accepted, now)) f_accepted = offered;
}

void ServerTime::HandlePause(bool paused) {
  if (paused) f_paused = Uptime();
  else if ((Uptime() - f_paused) / 1'000'000 > ServerTimeSetting::Instance().resumeTimeout && OnResumeTimeout) OnResumeTimeout();
}

}  // namespace KvSystem
