/*
 * Keeps the time of one side's plays and decides whether its tactics can be used. A reset gives
 * the play its whole limit, shortened when the side's allotment in a network battle runs low, and
 * then tells the display. The time played is summed up in the side's state, and the next reset
 * reads that sum.
 */
#include "match/play/Player.h"
#include "match/play/Playing.h"

#include "framework/WorkArea.h"
#include "match/core/Clocks.h"
#include "match/hud/PlayTimer.h"
#include "match/hud/SideGauge.h"
#include "match/play/Game.h"
#include "match/play/GamePools.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Tactics.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

namespace Orvane {

namespace {

constexpr int64_t SECOND = 1'000'000;

/// A side of a network battle has so much time for all its plays. When little is left, its plays get shorter. Answers whether
/// the last ones are due.
bool CutToAllottedTime(SideState& side) {
  if (!Playing().networkBattleAllottedTimeEnabled || !Work().gameInfo || !Work().gameInfo->stageInfo()->IsNetworkBattle())
    return false;
  const FormMatchInfo& form = Work().gameInfo->formMatchInfo;
  // With 300 s allotted, a minimum of 15 s and a limit of 20 s: after 282 s played, 18 s are left
  // and become the limit, and the answer is false. After 290 s only 10 s are left, so the limit is
  // 15 s and the answer is true.
  const int64_t left = form.networkBattleAllottedTime * SECOND - side.elapsedPlayTimeMicroseconds;
  const int64_t least = form.networkBattlePlayTimeMin * SECOND;
  const bool shorter = left < Clocks::TimeLimit(side.playClock, PlayTimerMode::PlayTime);
  if (shorter) side.playClock.timeLimitMicroseconds[PlayTimerMode::PlayTime] = std::max(left, least);
  return shorter && left < least;
}

}  // namespace

void Player::SetPlayTimer(PlayTimer* playTimer) { f_param->playTimer = playTimer; }
PlayTimer* Player::GetPlayTimer() const { return f_param->playTimer; }
void Player::SetSideGauge(SideGauge* sideGauge) { f_param->sideGauge = sideGauge; }
SideGauge* Player::GetSideGauge() const { return f_param->sideGauge; }

void Player::OpenPlayTimer() { Hud().ShowPlayTime(f_param->team); }
void Player::ClosePlayTimer() { Hud().HidePlayTime(f_param->team); }
void Player::StartPlayTimer() { playClock().started = true; }
void Player::StopPlayTimer() { playClock().started = false; }
void Player::ResetPlayTimer() {
  // The last half may have cut the last play short. This one has its whole time until it begins.
  playClock().offsetMicroseconds[PlayTimerMode::PlayTime] = 0;
  // The limit is settled before the clock is set to play time. scarce is true only when less than
  // the minimum play time is left, not for every shortened play.
  const bool scarce = CutToAllottedTime(side());
  Clocks::SetMode(playClock(), PlayTimerMode::PlayTime);
  Hud().OnPlayTimeReset(f_param->team, scarce);
}
void Player::ApplyPlayTimeLimit() { Clocks::CapByHalf(playClock(), Match().clock); }

// CutToAllottedTime subtracts this sum from the allotment, which is what makes later plays
// shorter.
void Player::UpdateElapsedPlayTime() { side().elapsedPlayTimeMicroseconds += Clocks::PlayedTime(playClock()); }

/// Whoever still pulls when the time is over gets a little more.
void Player::StartPullExtraTime() {
  f_param->pullExtraTimeEnded = false;
  Clocks::SetMode(playClock(), PlayTimerMode::PullExtraTime);
  Hud().OnExtraTimeBegan(f_param->team);
}

void Player::AddPenguinGuardCount() {
  // The count stays between 0 and the limit in the match's defines: with a limit of 3, adding to 3
  // leaves 3, and SubPenguinGuardCount leaves 0 at 0.
  side().penguinGuard = std::min(side().penguinGuard + 1, (*Match().defines)[Define::ParamType::FrostWallStackCount]);
}
void Player::SubPenguinGuardCount() { side().penguinGuard = std::max(side().penguinGuard - 1, 0); }

bool Player::CanUseTactics() const {
  const int32_t tacticsID = f_param->teamParam->teamEntity->tacticsID;
  const TeamPoints& points = side().points;
  // Both -1 and NO_TACTICS_ID count as having no tactics. The points must have reached their
  // maximum, and a side whose Ohajiki point is used up is refused as well.
  return !Match().rules.IsProhibition(Define::Prohibition::Tactics) && tacticsID != -1 && tacticsID != Define::NO_TACTICS_ID &&
         points.TTP() >= points.maxTTP && !Playing().game->pools->IsOhajikiPointUsed(f_param->team);
}

void Player::EnableTacticsButton() {
  Param& param = *f_param;
  // The button is off unless the checks below pass. If tactics cannot be used at all, the display
  // is not called and the last activation result stays.
  param.tacticsButtonEnabled = false;
  if (!CanUseTactics()) return;
  const int32_t tacticsID = param.teamParam->teamEntity->tacticsID;
  param.tacticsActivationConditionResult = Tactics::DoActivationConditionOfTactics(tacticsID, param.team);
  param.tacticsButtonEnabled = param.tacticsActivationConditionResult == TacticsActivation::CanActivation;
  // A failed activation condition still shows the tactics, only with the button disabled.
  Hud().ShowTactics(param.team, tacticsID, param.tacticsButtonEnabled);
}

void Player::PlayOhajikiMode() {
  GamePools& pools = *Playing().game->pools;
  Hud().PlayTelop(TelopType::OhajikiMode);
  pools.UseOhajikiPoint(f_param->team);
  pools.EnableOhajikiMode();
}

}  // namespace Orvane
