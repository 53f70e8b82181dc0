#include "match/play/Player.h"

#include "framework/WorkArea.h"
#include "match/core/Clocks.h"
#include "match/hud/PlayTimer.h"
#include "match/play/GameInfo.h"

namespace Orvane {

namespace {

constexpr int64_t SECOND = 1'000'000;

/// A side of a network battle has so much time for all its plays. When little is left, its plays get shorter.
void CutToAllottedTime(SideState& side) {
  if (!Work().networkBattleAllottedTimeEnabled || !Work().gameInfo || !Work().gameInfo->stageInfo()->IsNetworkBattle()) return;
  const FormMatchInfo& form = Work().gameInfo->formMatchInfo;
  const int64_t left = form.networkBattleAllottedTime * SECOND - side.elapsedPlayTimeMicroseconds;
  if (left >= Clocks::TimeLimit(side.playClock, PlayTimerMode::PlayTime)) return;
  side.playClock.timeLimitMicroseconds[PlayTimerMode::PlayTime] = std::max(left, form.networkBattlePlayTimeMin * SECOND);
}

}  // namespace

void Player::SetPlayTimer(PlayTimer* playTimer) { f_param->playTimer = playTimer; }
PlayTimer* Player::GetPlayTimer() const { return f_param->playTimer; }
void Player::StartPlayTimer() { playClock().started = true; }
void Player::StopPlayTimer() { playClock().started = false; }
void Player::ResetPlayTimer() {
  CutToAllottedTime(side());
  Clocks::SetMode(playClock(), PlayTimerMode::PlayTime);
  Clocks::SetTime(playClock(), 0);
}
void Player::ApplyPlayTimeLimit() { Clocks::CapByHalf(playClock(), Match().clock); }

void Player::UpdateElapsedPlayTime() {
  const PlayClock& clock = playClock();
  side().elapsedPlayTimeMicroseconds += clock.mode == PlayTimerMode::PullExtraTime
                                            ? Clocks::TimeLimit(clock, PlayTimerMode::PlayTime)
                                            : clock.timeMicroseconds;
}

void Player::AddPenguinGuardCount() {
  side().penguinGuard = std::min(side().penguinGuard + 1, (*Match().defines)[Define::ParamType::FrostWallStackCount]);
}
void Player::SubPenguinGuardCount() { side().penguinGuard = std::max(side().penguinGuard - 1, 0); }

}  // namespace Orvane
