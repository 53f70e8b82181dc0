#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

struct FormMatchInfo;
struct VictoryConditionInfo;

/// The clock of a half, and the time that a side has for one play.
namespace Clocks {

ScoreBoardMode ToMode(const FormMatchInfo& form, Define::VictoryCondition condition, ScoreBoardMode present);
/// Sets limits and starts from zero.
void StartHalf(MatchClock& clock, GameHalf half, const FormMatchInfo& form, const VictoryConditionInfo& condition);
/// In seconds of the display. The limit of the half must stand already.
void SetAdditionalTime(MatchClock& clock, int32_t additionalTime);

/// Where turns and time are shown together, turns make the time.
int64_t GameTime(const MatchClock& clock);
void SetGameTime(MatchClock& clock, int64_t microseconds);
void Advance(MatchClock& clock, int64_t microseconds, float timeScale);
int64_t TimeLimit(const MatchClock& clock, bool additionalTimeIncluded);
inline int64_t RemainingTime(const MatchClock& clock, bool additionalTimeIncluded) {
  return TimeLimit(clock, additionalTimeIncluded) - GameTime(clock);
}
bool IsTimeLimit(const MatchClock& clock, bool additionalTimeIncluded);
constexpr bool CountsTurns(const MatchClock& clock) {
  return clock.mode == ScoreBoardMode::Turn || clock.mode == ScoreBoardMode::TimerAndTurn;
}
constexpr int32_t RemainingTurns(const MatchClock& clock) { return clock.maxGameTurn - clock.gameTurn; }

// As the board shows it: a half of three minutes may read 45:00.
int32_t ElapsedSeconds(const MatchClock& clock);
int32_t ElapsedMilliseconds(const MatchClock& clock);
/// Minutes and seconds, as MMSS.
int32_t DisplayTime(const MatchClock& clock);
/// Seconds and hundredths, as SSCC.
int32_t DisplayTimeByMillisecond(const MatchClock& clock);

int64_t TimeLimit(const PlayClock& clock, PlayTimerMode mode);
inline int64_t TimeLimit(const PlayClock& clock) { return TimeLimit(clock, clock.mode); }
inline int64_t RemainingTime(const PlayClock& clock) { return TimeLimit(clock) - clock.timeMicroseconds; }
inline bool IsTimeLimit(const PlayClock& clock) { return clock.timeMicroseconds >= TimeLimit(clock); }
/// What the play takes of its side's whole time: extra time for a pull is free.
inline int64_t PlayedTime(const PlayClock& clock) {
  return clock.mode == PlayTimerMode::PullExtraTime ? TimeLimit(clock, PlayTimerMode::PlayTime) : clock.timeMicroseconds;
}
void SetTime(PlayClock& clock, int64_t microseconds);
void SetMode(PlayClock& clock, PlayTimerMode mode);
void Advance(PlayClock& clock, int64_t microseconds);
/// A play ends with its half. What is left of it stays, as far as the half has so much.
void CapByHalf(PlayClock& clock, const MatchClock& half);

}  // namespace Clocks

}  // namespace Orvane
