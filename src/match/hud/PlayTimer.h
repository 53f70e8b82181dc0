#pragma once

#include "framework/Task.h"
#include "match/core/Clocks.h"
#include "match/play/Match.h"

namespace Orvane {

/// Lets the time of a side's plays run. The numbers are those of `Match()`.
class PlayTimer final : public Task {
 public:
  using TimerMode = PlayTimerMode;

  explicit PlayTimer(GameTeam team) : f_team(team) {}

  void OnAwake() override;
  void OnUpdate() override;

  GameTeam GetTeam() const { return f_team; }
  PlayClock& clock() const { return Match().side(f_team).playClock; }
  void Start() { clock().started = true; }
  void Stop() { clock().started = false; }
  void ResetTime() { Clocks::SetTime(clock(), 0); }
  void SetTimerMode(TimerMode mode) { Clocks::SetMode(clock(), mode); }
  bool IsTimeLimit() const { return Clocks::IsTimeLimit(clock()); }
  void ApplyTimeLimit() { Clocks::CapByHalf(clock(), Match().clock); }

 private:
  const GameTeam f_team;
};

}  // namespace Orvane
