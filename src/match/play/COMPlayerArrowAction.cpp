/*
 * Turns a chosen action into a queue of arrow commands and plays them tick by tick, so that the
 * computer seems to aim by hand. MoveArrow keeps the thought, looks for another stored result to
 * feint with, sets the kind of pull and fills the queue. OnUpdate then works from the front: a
 * command that reports true is removed, one that reports false is asked again next tick. The plan
 * ends on the exact values of the chosen action, whatever was drawn on the way.
 */
#include "match/play/COMPlayerArrowAction.h"

#include "framework/Device.h"
#include "framework/Mathf.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "match/core/Clocks.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/BattleRecords.h"
#include "match/play/COMPlayer.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"

#include <algorithm>

namespace Orvane {

using ControlType = ActionResult::ControlType;

namespace {

// Takes its bounds with the lower one first; Random::NextInt wants them the other way round.
int32_t Draw(int32_t min, int32_t max) { return Random::NextInt(max, min); }
// Moves the drawn range down: with 10 and 5 the result lies between -5 and 5.
float DrawOffset(int32_t max, int32_t shift) { return static_cast<float>(Draw(0, max) - shift); }
/// Degrees or units a tick.
float DrawSpeed(int32_t min, int32_t max) { return static_cast<float>(Draw(min, max)) / 10; }

}  // namespace

void COMPlayerArrowAction::OnAwake() {
  Task::OnAwake();
  SetName("COMPlayerArrowAction");
  SetPriority(0x0FFFD000);
}

void COMPlayerArrowAction::MoveArrow(ArrowMoveMode arrowMoveMode, std::shared_ptr<const Thought> thought) {
  // Kept for the whole plan, because the commands read it later and f_useStoredResultInfo points
  // into its stored results.
  f_thought = std::move(thought);
  const GraphWalk::ResultInfo& selected = f_thought->selected();
  const ControlType controlType = result().controlType;
  const auto& stored = f_thought->walk.stored;
  // Finds the first stored result that differs enough to be shown as a change of mind: another
  // receiver for a pass, another landing place for a throw, another character for most else. A
  // loop shot has none.
  const auto other = std::ranges::find_if(stored, [&](const GraphWalk::ResultInfo& info) {
    if (info.actionResult == nullptr || info.characterInfo == nullptr) return false;
    switch (controlType) {
      case ControlType::Pass:
        return info.actionResult->passRecievedCharacter != NO_OBJECT &&
               info.actionResult->passRecievedCharacter != result().passRecievedCharacter;
      case ControlType::Throw:
        return info.actionResult->controlType == controlType &&
               info.actionResult->afterMoveBallPosition != result().afterMoveBallPosition;
      case ControlType::LoopShot: return false;
      default: return info.characterInfo->character != selected.characterInfo->character;
    }
  });
  f_useStoredResultInfo = other == stored.end() ? nullptr : &*other;
  // An alternative overrides the mode the caller asked for. Except for a pass, the other character
  // is selected first, and the plan switches back later.
  if (f_useStoredResultInfo != nullptr) {
    arrowMoveMode = ArrowMoveMode::Cancel;
    if (!IsBallPassed())
      f_COMPlayer->ChangeSelectedCharacter(ToCharacter(f_useStoredResultInfo->characterInfo->character), false);
  }
  if (IsBallPassed()) {
    f_COMPlayer->EnablePassMode(f_COMPlayer->GetSelectedCharacter(), true);
  } else {
    const bool dribble = controlType == ControlType::Dribble;
    // Line and pull mode must agree, and the other device hears of the mode together with the time
    // on the match's clock.
    Playing().arrowShot->SetLineType(dribble ? ArrowShot::LineType::Dribble : ArrowShot::LineType::Shot);
    const PullMode pullMode = dribble ? PullMode::Dribble : PullMode::Shot;
    f_COMPlayer->SetPullMode(pullMode);
    BattleRecords::Tell(f_COMPlayer->GetTeam(), BattleRecords::KeloManager::DATA_TYPE_ARROW_PULL_MODE_CHANGED,
                        Match().clock.gameTimeMicroseconds, +pullMode);
  }
  ChangeArrowMove(arrowMoveMode);
}

void COMPlayerArrowAction::CancelMoveArrow() {
  // Without a running plan nothing is touched, so an arrow moved by someone else is not stopped
  // from here.
  if (!IsArrowMoving()) return;
  Playing().arrowShot->CancelMove();
  Playing().arrowPass->CancelMove();
  f_commandQueue.clear();
  SetPhase(PHASE_WAIT);
}

// The plan

void COMPlayerArrowAction::ChangeArrowMove(ArrowMoveMode arrowMoveMode) {
  f_arrowWaitTime = Draw(15, 30);
  f_commandQueue.clear();
  f_commandTime = 0;
  // For a pass the mode matters in one way: Cancel adds a pause.
  if (IsBallPassed()) {
    AddPass(arrowMoveMode == ArrowMoveMode::Cancel);
  } else if (arrowMoveMode == ArrowMoveMode::Simple) {
    AddSimple();
  } else {
    // Cancel needs an alternative, which MoveArrow has made sure of. The feint comes first and the
    // real aim follows as a wavering one.
    if (arrowMoveMode == ArrowMoveMode::Cancel) AddFeint(*f_useStoredResultInfo->actionResult);
    AddWorry();
  }
  // Each plan ends with a pause of 15 to 30 ticks, so the finished aim rests a moment before it is
  // played.
  Add(Type::TimeWait, static_cast<float>(f_arrowWaitTime));
  SetPhase(PHASE_PLAY);
}

// The two moves report true at once and so run side by side; the third command holds the queue
// until both have stopped. Speeds are drawn apart, so one usually ends earlier. Bounds of 5 and 8
// mean 0.5 to 0.8 a tick.
void COMPlayerArrowAction::AddShotMove(float angle, float distance, int32_t speedMin, int32_t speedMax) {
  Add(Type::ArrowShotAngleMove, angle, DrawSpeed(speedMin, speedMax));
  Add(Type::ArrowShotDistanceMove, distance, DrawSpeed(speedMin, speedMax));
  Add(Type::IsArrowShotAngleOrDistanceMoving);
}

// Turns at the present length and waits for the turn to end.
void COMPlayerArrowAction::AddShotTurn(float angle, int32_t speedMin, int32_t speedMax) {
  Add(Type::ArrowShotAngleMove, angle, DrawSpeed(speedMin, speedMax));
  Add(Type::IsArrowShotAngleOrDistanceMoving);
}

void COMPlayerArrowAction::AddHeadMove(float offset) {
  Add(Type::ArrowShotHeadAngleOffsetMove, offset, DrawSpeed(8, 10));
  Add(Type::IsArrowShotHeadAngleOffsetMoving);
}

void COMPlayerArrowAction::AddSimple() {
  const ActionResult& aim = result();
  // The pull starts slightly beside the aim: for 90 degrees between 85 and 95.
  const float start = aim.arrowAngle - DrawOffset(10, 5);
  Add(Type::TimeWait, FP_WAIT_TIME);
  Add(Type::ArrowShotPull, start);
  AddShotMove(aim.arrowAngle, aim.arrowDistance, 5, 8);
  AddHeadMove(aim.arrowHeadAngle);
}

void COMPlayerArrowAction::AddWorry() {
  const ActionResult& aim = result();
  const float angle = aim.arrowAngle, distance = aim.arrowDistance;
  // After a feint another character may be selected, so the chosen one comes back before the pull.
  Add(Type::ReturnSelectedCharacter);
  Add(Type::TimeWait, FP_WAIT_TIME);
  // The offset lies between -10 and 30, so for 90 degrees the pull starts between 60 and 100.
  const float start = angle - DrawOffset(40, 10);
  if (f_useStoredResultInfo != nullptr) Add(Type::TimeWait, static_cast<float>(Draw(30, 40)));
  Add(Type::ArrowShotPull, start);
  // Half the length first, still in the wrong direction.
  AddShotMove(start, distance * 0.5f, 5, 8);
  // With time to spare it hesitates: for a length of 100 it goes to 90, turns, tries the head,
  // then draws back to 87.5.
  if (IsLong()) {
    AddShotMove(angle - DrawOffset(10, 5), distance * 0.9f, 8, 10);
    AddShotTurn(angle - DrawOffset(8, 5), 5, 8);
    AddHeadMove(aim.arrowHeadAngle - DrawOffset(8, 5));
    AddShotMove(angle - DrawOffset(5, 3), distance * 0.875f, 5, 8);
  }
  // The last moves are slow, 0.3 to 0.5 a tick, and carry no offset, so every detour above ends on
  // the real aim.
  AddShotMove(angle, distance, 3, 5);
  AddHeadMove(aim.arrowHeadAngle);
}

// Aims at the alternative in full, then waits 20 to 30 ticks as if in doubt. Nothing is played
// from here; the plan that follows pulls anew.
void COMPlayerArrowAction::AddFeint(const ActionResult& feint) {
  const float angle = feint.arrowAngle, distance = feint.arrowDistance, start = angle - DrawOffset(40, 10);
  Add(Type::TimeWait, FP_WAIT_TIME);
  Add(Type::ArrowShotPull, start);
  AddShotMove(start, distance * 0.5f, 5, 8);
  if (IsLong()) {
    AddShotMove(angle - DrawOffset(10, 5), distance * 0.9f, 5, 8);
    AddShotTurn(angle - DrawOffset(3, 2), 5, 8);
    AddShotMove(angle, distance, 8, 10);
    Add(Type::TimeWait, static_cast<float>(Draw(15, 30)));
  }
  AddShotMove(angle, distance, 8, 10);
  Add(Type::TimeWait, static_cast<float>(Draw(20, 30)));
}

void COMPlayerArrowAction::AddPass(bool hesitating) {
  const Character* selected = f_COMPlayer->GetSelectedCharacter();
  // A keeper takes his time even without an alternative.
  if (hesitating || (selected != nullptr && IsKeeper(*selected)))
    Add(Type::TimeWait, GK_WAIT_TIME);
  // For this command the speed field carries the arrow's length, which Play hands to Pull.
  Add(Type::ArrowPassPull, result().arrowAngle, result().arrowDistance);
  Add(Type::IsArrowPassAngleOrDistanceMoving);
}

bool COMPlayerArrowAction::IsLong() const {
  // The clock counts microseconds, so the limit in seconds is widened to 64 bits before it is
  // multiplied. Asked while the plan is made, not while it runs.
  return Clocks::RemainingTime(f_COMPlayer->side().playClock) > REMAINING_TIME_RIMIT * int64_t{1'000'000};
}

// Playing it

void COMPlayerArrowAction::OnUpdate() {
  Task::OnUpdate();
  if (GetPhase() != PHASE_PLAY) return;
  // Several commands may pass in one tick; the loop stops at the first that has to wait.
  while (!f_commandQueue.empty() && Play(f_commandQueue.front())) {
    f_commandQueue.pop_front();
    // Waiting is measured from the moment a command reaches the front, not from the start of the
    // plan.
    f_commandTime = 0;
  }
  if (f_commandQueue.empty()) {
    SetPhase(PHASE_WAIT);
    return;
  }
  // Faster time shortens the pauses: at scale 2 a wait of 15 is over after 8 ticks. A scale below
  // 1 is cut to 0 and raised to 1, so a wait always ends.
  f_commandTime += std::max(static_cast<int32_t>(Device::GetTimeScale()), 1);
  UpdateArrowStatus();
}

// True means that the next command may start. Pulls and moves are set going and report true at
// once; the waits change nothing and just ask.
bool COMPlayerArrowAction::Play(const Command& command) {
  using enum Interpolation::Mode;
  constexpr auto ONCE = Interpolation::LoopType::None;
  ArrowShot& shot = *Playing().arrowShot;
  ArrowPass& pass = *Playing().arrowPass;
  const float value = command.value, speed = command.speed;
  switch (command.type) {
    case Type::ArrowPassPull: pass.Pull(Mathf::AdjustAngle(value), speed); return true;
    case Type::IsArrowPassAngleOrDistanceMoving: return !pass.IsAngleMoving() && !pass.IsDistanceMoving();
    case Type::IsArrowShotAngleOrDistanceMoving: return !shot.IsAngleMoving() && !shot.IsDistanceMoving();
    case Type::IsArrowShotHeadAngleOffsetMoving: return !shot.IsHeadAngleOffsetMoving();
    case Type::ReturnSelectedCharacter:
      f_COMPlayer->ChangeSelectedCharacter(ToCharacter(f_thought->selected().characterInfo->character), false);
      return true;
    // The time is still 0 when the command is first asked, so a wait of 0 passes at once.
    case Type::TimeWait: return f_commandTime >= static_cast<int32_t>(value);
    case Type::ArrowShotPull: shot.Pull(Mathf::AdjustAngle(value), speed); break;
    case Type::ArrowShotAngleMove: shot.MoveAngle(value, speed, Linear, ONCE); break;
    case Type::ArrowShotDistanceMove: shot.MoveDistance(value, speed, Linear, ONCE); break;
    case Type::ArrowShotHeadAngleOffsetMove: shot.MoveHeadAngleOffset(value, speed, Linear, ONCE); break;
  }
  // Reached by commands that move the shot arrow, which cannot go with pass mode. Pass commands
  // and waits have returned before.
  if (f_COMPlayer->IsPassModeEnabled()) f_COMPlayer->DisablePassMode(true);
  return true;
}

void COMPlayerArrowAction::UpdateArrowStatus() {
  Character* character = f_COMPlayer->GetSelectedCharacter();
  if (character == nullptr) return;
  if (!IsBallPassed()) {
    f_COMPlayer->UpdateArrowShotStatus(true);
    return;
  }
  // The ball follows the arrow around the passer, but not while he is still moving.
  if (!character->IsPositionMoving())
    Playing().ball->SetPositionToAroundCharacter(*character, Playing().arrowPass->GetAngle(), false, 0);
  // The receiver is looked for after the ball has been placed, from the arrow's tail and with the
  // ball's radius, so it is up to date when the pass is played.
  f_COMPlayer->UpdateArrowPassStatus(
      f_COMPlayer->SearchPassCaughtCharacter(*character, Playing().arrowPass->GetPositionTail(), Playing().ball->GetRadius()),
      true);
}

}  // namespace Orvane
