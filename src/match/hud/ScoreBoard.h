#pragma once

#include "framework/Task.h"
#include "match/core/Clocks.h"
#include "match/play/Match.h"

namespace Orvane {

/// Lets the match clock run, and answers for time, turns and score. The numbers are those of `Match()`.
class ScoreBoard final : public Task {
 public:
  using Mode = ScoreBoardMode;
  static constexpr int64_t SECOND = 1'000'000;

  void OnAwake() override { SetName("ScoreBoard"); }
  void OnUpdate() override;

  void SetMode(Mode mode) { clock().mode = mode; }
  Mode GetMode() const { return clock().mode; }

  // Time. Whoever asks says whether additional time counts.
  void SetTimeLimit(int32_t seconds) { clock().timeLimitMicroseconds = seconds * SECOND; }
  int32_t GetTimeLimit(bool additional) const { return ToSeconds(Clocks::TimeLimit(clock(), additional)); }
  int64_t GetTimeLimitMicroseconds(bool additional) const { return Clocks::TimeLimit(clock(), additional); }
  void SetMaxDiplayTime(int32_t seconds) { clock().maxDisplayTime = seconds; }
  int32_t GetMaxDiplayTime(bool additional) const { return clock().maxDisplayTime + (additional ? clock().additionalTime : 0); }
  void SetAdditionalTime(int32_t seconds) { Clocks::SetAdditionalTime(clock(), seconds); }
  void SetMaxAdvancePlayingTime(int32_t seconds) { clock().maxAdvancePlayingTime = seconds; }
  void SetGameTime(int32_t seconds) { SetGameTimeMicroseconds(seconds * SECOND); }
  void SetGameTimeMicroseconds(int64_t microseconds) { Clocks::SetGameTime(clock(), microseconds); }
  void AddGameTime(int32_t seconds);
  void ResetGameTime() { SetGameTimeMicroseconds(0); }
  int32_t GetGameTime() const { return ToSeconds(Clocks::GameTime(clock())); }
  int64_t GetGameTimeMicroseconds() const { return Clocks::GameTime(clock()); }
  int32_t GetRemainingTime(bool additional) const { return ToSeconds(Clocks::RemainingTime(clock(), additional)); }
  int64_t GetRemainingTimeByMicroSeconds(bool additional) const { return Clocks::RemainingTime(clock(), additional); }
  int32_t GetElapsedTime() const { return Clocks::ElapsedSeconds(clock()); }
  int32_t GetElapsedTimeByMilliSecond() const { return Clocks::ElapsedMilliseconds(clock()); }
  int32_t GetDisplayTime() const { return Clocks::DisplayTime(clock()); }
  int32_t GetDisplayTimeByMilliSecond() const { return Clocks::DisplayTimeByMillisecond(clock()); }
  int32_t GetDifferenceTimeFromStart() const {
    return ToSeconds(clock().gameTimeMicroseconds - clock().startGameTimeMicroseconds);
  }
  bool IsTimeLimit(bool additional) const { return Clocks::IsTimeLimit(clock(), additional); }
  void UpdateStartGameTime() { clock().startGameTimeMicroseconds = clock().gameTimeMicroseconds; }
  void StartGameTime() { clock().started = true; }
  void StopGameTime() { clock().started = false; }
  void EnableAutoUpdateGameTime() { clock().autoUpdateEnabled = true; }
  void DisableAutoUpdateGameTime() { clock().autoUpdateEnabled = false; }

  // Turns
  bool IsEnabledTurnCount() const { return Clocks::CountsTurns(clock()); }
  void SetMaxGameTurn(int32_t turns) { clock().maxGameTurn = turns; }
  int32_t GetMaxGameTurn() const { return clock().maxGameTurn; }
  void SetElapsedGameTurn(int32_t turns) { clock().gameTurn = turns; }
  int32_t GetElapsedGameTurn() const { return clock().gameTurn; }
  void ResetGameTurn() { clock().gameTurn = 0; }
  /// What is left.
  int32_t GetGameTurn() const { return Clocks::RemainingTurns(clock()); }

  void SetScore(GameTeam team, int32_t score) { Match().side(team).points.SetScore(score); }
  void AddScore(GameTeam team, int32_t score) { SetScore(team, GetScore(team) + score); }
  int32_t GetScore(GameTeam team) const { return Match().side(team).points.score(); }

 private:
  static MatchClock& clock() { return Match().clock; }
  static int32_t ToSeconds(int64_t microseconds) { return static_cast<int32_t>(microseconds / SECOND); }
};

}  // namespace Orvane
