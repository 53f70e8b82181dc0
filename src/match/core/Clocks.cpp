/*
 * Keeps the time of a half and of a single play, both in microseconds. StartHalf loads limits and
 * turn counts by the clock's mode, so the mode must be set before it. Advance then adds the time
 * that passed, except in TimerAndTurn mode, where the time follows from the turns played. The
 * display functions stretch the elapsed part of the limit over the display time, and CapByHalf
 * shortens a play that would outlast its half.
 */
#include "match/core/Clocks.h"

#include "masterdata/Stages.h"

#include <algorithm>
#include <cmath>

namespace Orvane::Clocks {

namespace {

constexpr int64_t SECOND = 1'000'000;

/// The part of the half that is over. A half without a limit has not begun.
float Elapsed(const MatchClock& clock) {
  const int64_t limit = TimeLimit(clock, true);
  return limit <= 0 ? 0 : static_cast<float>(GameTime(clock)) / static_cast<float>(limit);
}

int32_t WholeDisplayTime(const MatchClock& clock) { return clock.maxDisplayTime + clock.additionalTime; }

}  // namespace

ScoreBoardMode ToMode(const FormMatchInfo& form, Define::VictoryCondition condition, ScoreBoardMode present) {
  switch (condition) {
    case Define::VictoryCondition::PreemptScore:
    case Define::VictoryCondition::ScoreDifference:
    case Define::VictoryCondition::ManyScoresAtEnd: return ScoreBoardMode::TimerSecond;
    case Define::VictoryCondition::PreemptScoreInTurn:
    case Define::VictoryCondition::NotScored: return ScoreBoardMode::Turn;
    // Without a condition of its own, a match counts turns as soon as either half has a turn
    // count.
    case Define::VictoryCondition::None:
      return form.firstHalfTurnCount > 0 || form.secondHalfTurnCount > 0 ? ScoreBoardMode::TimerAndTurn : ScoreBoardMode::Timer;
  }
  return present;
}

void StartHalf(MatchClock& clock, GameHalf half, const FormMatchInfo& form, const VictoryConditionInfo& condition) {
  const bool first = half == GameHalf::First;
  clock.timeLimitMicroseconds = (first ? form.firstHalfRealTime : form.secondHalfRealTime) * SECOND;
  clock.maxDisplayTime = first ? form.firstHalfDisplayTime : form.secondHalfDisplayTime;
  // Has to follow the two lines above, because it scales the additional time by the limit and
  // display time of this half.
  SetAdditionalTime(clock, first ? form.firstHalfAdditionalDisplayTime : form.secondHalfAdditionalDisplayTime);
  clock.gameTimeMicroseconds = 0;
  const int32_t turnCount = clock.mode == ScoreBoardMode::Turn ? condition.param[0]
                            : clock.mode == ScoreBoardMode::TimerAndTurn
                                ? (first ? form.firstHalfTurnCount : form.secondHalfTurnCount)
                                : 0;
  // Turn mode takes over any count, even 0. In the other modes a count below 1 leaves the previous
  // turn numbers as they are.
  if (clock.mode != ScoreBoardMode::Turn && turnCount < 1) return;
  clock.maxGameTurn = turnCount;
  clock.gameTurn = 0;
}

void SetAdditionalTime(MatchClock& clock, int32_t additionalTime) {
  clock.additionalTime = additionalTime;
  // Display time is converted to real time in the ratio of the half: with 120 real seconds for
  // 2700 shown, 180 additional ones give 120 * 180 / 2700 = 8. A half without display time gets
  // none.
  clock.timeLimitMicrosecondsAdditional =
      clock.maxDisplayTime == 0 ? 0 : clock.timeLimitMicroseconds * additionalTime / clock.maxDisplayTime;
}

int64_t GameTime(const MatchClock& clock) {
  if (clock.mode != ScoreBoardMode::TimerAndTurn) return clock.gameTimeMicroseconds;
  // Each turn is worth an equal share: 120 seconds over 12 turns make 30 seconds at turn 3.
  return clock.maxGameTurn == 0 ? 0 : clock.timeLimitMicroseconds / clock.maxGameTurn * clock.gameTurn;
}

void SetGameTime(MatchClock& clock, int64_t microseconds) {
  clock.gameTimeMicroseconds = std::max<int64_t>(microseconds, 0);
  if (clock.mode == ScoreBoardMode::TimerAndTurn) {
    // Time may be set back, but not ahead of what the turns allow.
    clock.gameTimeMicroseconds = std::min(clock.gameTimeMicroseconds, GameTime(clock));
  }
}

void Advance(MatchClock& clock, int64_t microseconds, float timeScale) {
  if (!clock.started || !clock.autoUpdateEnabled || clock.mode == ScoreBoardMode::TimerAndTurn) return;
  const int64_t ofThisTurn = (clock.gameTimeMicroseconds - clock.startGameTimeMicroseconds) / SECOND;
  // Counts whole seconds since the start time of the turn; -1 means no cap. The check precedes the
  // step, so the last step may end slightly above the cap.
  if (clock.maxAdvancePlayingTime != -1 && ofThisTurn >= clock.maxAdvancePlayingTime) return;
  const auto step = static_cast<int64_t>(timeScale * static_cast<float>(microseconds));
  clock.gameTimeMicroseconds = std::max<int64_t>(std::min(clock.gameTimeMicroseconds + step, TimeLimit(clock, true)), 0);
}

int64_t TimeLimit(const MatchClock& clock, bool additionalTimeIncluded) {
  return clock.timeLimitMicroseconds + (additionalTimeIncluded ? clock.timeLimitMicrosecondsAdditional : 0);
}

bool IsTimeLimit(const MatchClock& clock, bool additionalTimeIncluded) {
  // In the modes that count turns, and with a hidden timer, time never ends the half.
  return (clock.mode == ScoreBoardMode::Timer || clock.mode == ScoreBoardMode::TimerSecond) &&
         clock.gameTimeMicroseconds >= TimeLimit(clock, additionalTimeIncluded);
}

int32_t ElapsedSeconds(const MatchClock& clock) {
  // Rounds up, so a second that has begun is shown: 1 of 120 real seconds, with 2700 to show, is
  // 22.5 and becomes 23.
  return static_cast<int32_t>(std::ceil(Elapsed(clock) * static_cast<float>(WholeDisplayTime(clock))));
}

int32_t ElapsedMilliseconds(const MatchClock& clock) {
  return static_cast<int32_t>(std::ceil(static_cast<float>(WholeDisplayTime(clock)) * 1000 * Elapsed(clock)));
}

int32_t DisplayTime(const MatchClock& clock) {
  const int32_t elapsed = ElapsedSeconds(clock);
  const int32_t shown = clock.mode == ScoreBoardMode::TimerSecond ? WholeDisplayTime(clock) - elapsed : elapsed;
  // Minutes and seconds as decimal digits: 125 seconds become 205, to be read as 2:05.
  return shown / 60 * 100 + shown % 60;
}

int32_t DisplayTimeByMillisecond(const MatchClock& clock) {
  const int32_t elapsed = ElapsedMilliseconds(clock);
  const int32_t shown = clock.mode == ScoreBoardMode::TimerSecond ? WholeDisplayTime(clock) * 1000 - elapsed : elapsed;
  // Seconds and hundredths in the same manner: 12340 milliseconds become 1234.
  return shown / 1000 * 100 + shown % 1000 / 10;
}

int64_t TimeLimit(const PlayClock& clock, PlayTimerMode mode) {
  return clock.timeLimitMicroseconds[mode] + clock.offsetMicroseconds[mode];
}

void SetTime(PlayClock& clock, int64_t microseconds) {
  // The cap is the plain limit; the offset counts only in TimeLimit.
  clock.timeMicroseconds = std::max<int64_t>(std::min(microseconds, clock.timeLimitMicroseconds[clock.mode]), 0);
}

void SetMode(PlayClock& clock, PlayTimerMode mode) {
  clock.mode = mode;
  clock.timeMicroseconds = 0;
}

void Advance(PlayClock& clock, int64_t microseconds) {
  if (!clock.started || !clock.autoUpdateEnabled) return;
  clock.timeMicroseconds = std::min(clock.timeMicroseconds + microseconds, clock.timeLimitMicroseconds[clock.mode]);
}

void CapByHalf(PlayClock& clock, const MatchClock& half) {
  if (clock.mode != PlayTimerMode::PlayTime) return;
  // Where time ends no half, it ends no play either.
  if (half.mode == ScoreBoardMode::Turn || half.mode == ScoreBoardMode::TimerHidden) return;
  // Negative when the half has less time left than a full play takes: a 30 second play with 20
  // left gives -10.
  const int64_t missing = RemainingTime(half, true) - clock.timeLimitMicroseconds[PlayTimerMode::PlayTime];
  int64_t& offset = clock.offsetMicroseconds[PlayTimerMode::PlayTime];
  // Only the change since the last call moves the time, so repeated calls do not add up. At 15 of
  // 30 seconds, a new shortfall of 10 sets the time to 5 and the limit to 20, which still leaves
  // 15. The old offset is needed here, so it is replaced afterwards.
  if (missing < 0) clock.timeMicroseconds = std::max<int64_t>(clock.timeMicroseconds + missing - offset, 0);
  offset = std::min<int64_t>(missing, 0);
}

}  // namespace Orvane::Clocks
