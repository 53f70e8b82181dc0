#include "match/play/Player.h"
#include "match/play/Playing.h"

#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Teams.h"
#include "match/core/Clocks.h"
#include "match/hud/PlayTimer.h"
#include "match/hud/ScoreBoard.h"
#include "match/hud/SideGauge.h"
#include "match/play/Game.h"
#include "match/play/GamePools.h"
#include "match/play/GameView.h"
#include "match/play/Tactics.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

namespace Orvane {

namespace {

constexpr int64_t SECOND = 1'000'000;
/// Left of a play when the ring shows, and when it blinks.
constexpr int64_t CAUTION_TIME = 5 * SECOND, WARNING_TIME = 3 * SECOND;
/// Ticks in which it fills up again for the extra time.
constexpr int32_t REFILL_TIME = 20, TICKS_PER_SECOND = 30;

/// A side of a network battle has so much time for all its plays. When little is left, its plays get shorter.
void CutToAllottedTime(SideState& side, PlayTimer* timer) {
  if (!Playing().networkBattleAllottedTimeEnabled || !Work().gameInfo || !Work().gameInfo->stageInfo()->IsNetworkBattle()) return;
  const FormMatchInfo& form = Work().gameInfo->formMatchInfo;
  const int64_t left = form.networkBattleAllottedTime * SECOND - side.elapsedPlayTimeMicroseconds;
  const int64_t least = form.networkBattlePlayTimeMin * SECOND;
  const bool shorter = left < Clocks::TimeLimit(side.playClock, PlayTimerMode::PlayTime);
  if (shorter) side.playClock.timeLimitMicroseconds[PlayTimerMode::PlayTime] = std::max(left, least);
  if (timer != nullptr) timer->SetColorType(shorter && left < least ? PlayTimer::ColorType::Danger : PlayTimer::ColorType::Normal);
}

}  // namespace

void Player::SetPlayTimer(PlayTimer* playTimer) { f_param->playTimer = playTimer; }
PlayTimer* Player::GetPlayTimer() const { return f_param->playTimer; }
void Player::SetSideGauge(SideGauge* sideGauge) { f_param->sideGauge = sideGauge; }
SideGauge* Player::GetSideGauge() const { return f_param->sideGauge; }

void Player::OpenPlayTimer() {
  if (f_param->playTimer) f_param->playTimer->Open();
}
void Player::ClosePlayTimer() {
  if (f_param->playTimer) f_param->playTimer->Close();
}
void Player::StartPlayTimer() { playClock().started = true; }
void Player::StopPlayTimer() { playClock().started = false; }
void Player::ResetPlayTimer() {
  PlayTimer* timer = GetPlayTimer();
  CutToAllottedTime(side(), timer);
  Clocks::SetMode(playClock(), PlayTimerMode::PlayTime);
  Clocks::SetTime(playClock(), 0);
  if (timer == nullptr) return;
  timer->EnableNumberUpdate();
  timer->ResetTime();
}
void Player::ApplyPlayTimeLimit() { Clocks::CapByHalf(playClock(), Match().clock); }

void Player::UpdateElapsedPlayTime() {
  const PlayClock& clock = playClock();
  side().elapsedPlayTimeMicroseconds += clock.mode == PlayTimerMode::PullExtraTime
                                            ? Clocks::TimeLimit(clock, PlayTimerMode::PlayTime)
                                            : clock.timeMicroseconds;
}

/// Whoever still pulls when the time is over gets a little more.
void Player::StartPullExtraTime() {
  f_param->pullExtraTimeEnded = false;
  Clocks::SetMode(playClock(), PlayTimerMode::PullExtraTime);
  Clocks::SetTime(playClock(), 0);
  if (PlayTimer* timer = GetPlayTimer()) timer->DisableNumberUpdate();
  ClosePlayTimer();
  if (Playing().countDownEffect) Playing().countDownEffect->Hide();
}

void Player::UpdatePlayTimerGauge() {
  PlayTimerGauge* gauge = Playing().playTimerGauge;
  if (gauge == nullptr || !f_playing || GetPhase() != +Scene::Offense) return;
  const Character* selected = GetSelectedCharacter();
  if (selected == nullptr) return gauge->Hide();
  const PlayClock& clock = playClock();
  const int64_t remaining = Clocks::RemainingTime(clock), full = Clocks::TimeLimit(clock);
  const bool extraTime = clock.mode == PlayTimerMode::PullExtraTime;
  if (!extraTime && remaining > CAUTION_TIME) return;
  if (extraTime && remaining == full) {
    SOUND::SE().PLAY(Define::SE::Wipe);
    gauge->MoveFillAmount(1, REFILL_TIME, Interpolation::Mode::Sub);
  }
  const int64_t whole = extraTime ? std::max(full - REFILL_TIME * SECOND / TICKS_PER_SECOND, int64_t{1}) : CAUTION_TIME;
  if (!extraTime || !gauge->IsFillAmountMoving()) {
    gauge->SetFillAmount(static_cast<float>(remaining) / static_cast<float>(whole));
  }
  gauge->SetPosition(*selected);
  gauge->Show();
  if (!gauge->IsOpened() && !gauge->IsOpening()) {
    SOUND::SE().PLAY(Define::SE::Itempop);
    gauge->Open();
  }
  using ColorType = PlayTimerGauge::ColorType;
  const bool warned = remaining <= WARNING_TIME;
  gauge->Blink(warned);
  gauge->SetColorType(warned ? ColorType::Warning : extraTime ? ColorType::CautionExtra : ColorType::CautionNormal);
}

void Player::SetPenguinGuardCount(int32_t count) {
  side().penguinGuard = count;
  if (Playing().scoreBoard) Playing().scoreBoard->ShowPenguinGuardIcon(f_param->team, count);
}
void Player::AddPenguinGuardCount() {
  SetPenguinGuardCount(std::min(side().penguinGuard + 1, (*Match().defines)[Define::ParamType::FrostWallStackCount]));
}
void Player::SubPenguinGuardCount() { SetPenguinGuardCount(std::max(side().penguinGuard - 1, 0)); }

void Player::EnableTacticsButton() {
  using MenuType = ScoreBoard::TacticsMenuType;
  Param& param = *f_param;
  ScoreBoard& scoreBoard = *Playing().scoreBoard;
  const TeamPoints& points = side().points;
  param.tacticsButtonEnabled = false;
  if (Match().rules.IsProhibition(Define::Prohibition::Tactics) || !scoreBoard.IsEnableTactics(param.team) || points.TTP() != points.maxTTP) return;
  const int32_t tacticsID = param.teamParam->teamEntity->tacticsID;
  param.tacticsActivationConditionResult = Tactics::DoActivationConditionOfTactics(tacticsID, param.team);
  param.tacticsButtonEnabled = param.tacticsActivationConditionResult == TacticsActivation::CanActivation;
  const TacticsInfo* info = Data::GetTacticsInfo(tacticsID);
  MenuType type = MenuType::Available;
  if (!param.tacticsButtonEnabled && info != nullptr) {
    if (info->invocationCondition == Define::InvocationCondition::ExistsBallInOwnCoat) type = MenuType::AvailableForOwnTeam;
    if (info->invocationCondition == Define::InvocationCondition::ExistsBallInEnemyCoat) type = MenuType::AvailableForEnemyTeam;
  }
  scoreBoard.ShowTacticsButton(param.team, type);
}

void Player::PlayOhajikiMode() {
  Game& game = *Playing().game;
  game.view->PlayTelop(TelopType::OhajikiMode);
  if (SideGauge* gauge = GetSideGauge()) {
    gauge->StartBlink();
    gauge->SetUse(true);
    gauge->HideGuide();
  }
  game.pools->EnableOhajikiMode();
  Playing().scoreBoard->HideTacticsButton(f_param->team);
}

}  // namespace Orvane
