// How a board shows what has opened.
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "rules/Choices.h"
#include "screens/map/StageBoard.h"

namespace Orvane {

namespace {

constexpr int32_t WAIT_TIME = 10, MOVE_TIME = 5, MOVE_TIME_DISTANCE = 10;
constexpr float CAMREA_DISTANCE_DEFAULT = 28, CAMREA_DISTANCE_UNLOCK = 24, CAMREA_DISTANCE_EVENT = 35;

}  // namespace

// StageOpen redraws the board before the phase changes, so what the victory opened is already set
// up when the first tick of the effect runs. The list of shown stages starts empty for each
// effect.
void StageBoard::PlayEffect(EffectType effectType, CallbackPlayEndedEffect callback) {
  f_effectType = effectType;
  f_shownStageIDs.clear();
  f_callBackPlayEndedEffect = std::move(callback);
  if (effectType == EffectType::StageOpen) UpdateStage(Choices().stageFirstCleared);
  SetPhase(PHASE_PLAY_EFFECT);
}

// The callback is moved out of the member before it runs, with type and phase already reset. A
// callback that calls PlayEffect again therefore keeps its new effect and its new callback.
void StageBoard::EndEffect() {
  f_effectType = EffectType::None;
  SetPhase(PHASE_IDLE);
  std::exchange(f_callBackPlayEndedEffect, {})();
}

// After a victory: the pictures beside the stage, then each route and the square it reaches

float StageBoard::effectDistance() const { return HasBackGround() ? CAMREA_DISTANCE_DEFAULT : CAMREA_DISTANCE_EVENT; }

// Setting the time to 0 makes the next tick count as the first of the new phase, which is what
// `begins` in PlayStageOpen tests.
void StageBoard::SetOpenPhase(OpenStageInfo::Phase phase) {
  f_openStageInfo.phase = phase;
  SetPhaseTime(0);
}

// Adds the bool as 0 or 1. With two routes, count 0 gives 1 < 2, so it moves on to route 1; there
// 2 < 2 fails, the count stays 1 and the camera goes back.
void StageBoard::NextLine() {
  const bool more = f_openStageInfo.stageCount + 1 < std::ssize(f_openStageInfo.lineSpriteList);
  f_openStageInfo.stageCount += more;
  SetOpenPhase(more ? OpenStageInfo::Phase::MoveCameraLine : OpenStageInfo::Phase::ResetCamera);
}

/// True once it has run out.
bool StageBoard::CountDown() { return f_openStageInfo.waitTime-- <= 1; }

// A state machine run once per tick: each phase starts its movement or animation on its first tick
// and on later ticks waits for the end. Pictures come first, then for each route the line, the
// camera's move to the square and, if the square waits, its animation.
void StageBoard::PlayStageOpen() {
  using enum OpenStageInfo::Phase;
  OpenStageInfo& open = f_openStageInfo;
  const bool begins = GetPhaseTime() == 0;
  const auto look = [this](const Vector3& position) { MovePositionCamera(position, MOVE_TIME, Mode::InOutQuad, false); };
  // Line and square share the index stageCount, so both lists must have the same order. The
  // lambdas read the count at each call and so follow NextLine.
  const auto line = [&] { return open.lineSpriteList[static_cast<size_t>(open.stageCount)]; };
  const auto square = [&] { return open.stageSpriteList[static_cast<size_t>(open.stageCount)]; };
  switch (open.phase) {
    case Init:
      // With neither pictures nor routes it ends before the camera or the close-up is touched.
      if (open.cutSprite == nullptr && open.lineSpriteList.empty()) return EndEffect();
      // A negative distance means none is saved; one already saved is kept, so the way back leads
      // to the original view.
      if (f_copyDistance < 0) f_copyDistance = GetDistanceCamera();
      OnCloseUp(true);
      return SetOpenPhase(open.cutSprite != nullptr ? MoveCameraCut : MoveCameraLine);
    case MoveCameraCut:
      if (begins) {
        look(open.cutSprite->GetPosition(open.cutCount));
        MoveDistanceCamera(effectDistance(), MOVE_TIME, Mode::InOutQuad);
      } else if (!IsPositionMovingCamera()) {
        SetOpenPhase(AnimationCut);
      }
      return;
    case AnimationCut:
      if (begins) return open.cutSprite->PlayAnimation(MapBoardCut::AnimationType::Unlock, open.cutCount);
      if (open.cutSprite->IsAnimating()) return;
      // With two pictures, count 0 moves the camera to picture 1; at count 1 the test 2 < 2 fails
      // and the routes follow.
      if (open.cutCount + 1 < open.cutSprite->GetNumCut()) return ++open.cutCount, SetOpenPhase(MoveCameraCut);
      return SetOpenPhase(open.lineSpriteList.empty() ? ResetCamera : MoveCameraLine);
    case MoveCameraLine:
      // This phase doesn't wait for the camera: the line starts to draw on the next tick, while
      // the view may still be gliding to the midpoint of both stages.
      if (!begins) return SetOpenPhase(AnimationLine);
      look((GetPositionStage(open.ID) + GetPositionStage(line().connectStageInfo->ID)) * 0.5f);
      return MoveDistanceCamera(effectDistance(), MOVE_TIME, Mode::InOutQuad);
    case AnimationLine:
      if (begins) {
        // A route may have no sprite; the phase then passes as if its animation had ended.
        if (line().sprite != nullptr) line().sprite->Play(GetLineWaitTime(*square()), false);
      } else if ((line().sprite == nullptr || !line().sprite->IsAnimating()) && CountDown()) {
        SetOpenPhase(MovecameraStage);
      }
      return;
    case MovecameraStage:
      if (begins) {
        f_shownStageIDs.push_back(square()->GetStageInfo().ID);
        look(square()->GetPosition());
        // A square that doesn't wait has no animation to hold the view, so it gets a pause. The
        // count starts only once the camera rests, and from 10 it runs out on the tenth call.
        if (!square()->IsWaiting()) open.waitTime = WAIT_TIME;
      } else if (!IsPositionMovingCamera() && CountDown()) {
        square()->IsWaiting() ? SetOpenPhase(AnimationStage) : NextLine();
      }
      return;
    case AnimationStage:
      if (begins) {
        square()->Play(false);
        // The pause after the animation is set only if another square follows; after the last one
        // none is added.
        if (open.stageCount + 1 < std::ssize(open.stageSpriteList)) open.waitTime = WAIT_TIME;
      } else if (!square()->IsPlaying() && CountDown()) {
        NextLine();
      }
      return;
    case ResetCamera:
      if (begins) {
        // The close-up may have left the camera outside the range for normal scrolling, so it
        // returns to a clamped position.
        MovePositionCamera(ClampPosition(GetPositionCamera()), MOVE_TIME_DISTANCE, Mode::InOutQuad, false);
        return MoveDistanceCamera(f_copyDistance, MOVE_TIME_DISTANCE, Mode::InOutQuad);
      }
      if (IsPositionMovingCamera()) return;
      OnCloseUp(false);
      // Cleared before EndEffect, because its callback may start an effect that must save the
      // distance anew.
      f_copyDistance = -1;
      return EndEffect();
  }
}

// Does nothing unless a StageOpen effect is running. Running camera moves are cancelled first so
// that they can't override the values set here, and the camera ends on the last square of the
// list.
void StageBoard::StopStageOpen() {
  if (GetPhase() != PHASE_PLAY_EFFECT || f_effectType != EffectType::StageOpen) return;
  CancelMovePositionCamera();
  CancelMoveDistanceCamera();
  if (f_copyDistance >= 0) SetDistanceCamera(std::exchange(f_copyDistance, -1));
  for (const LineInfo& line : f_openStageInfo.lineSpriteList)
    if (line.sprite != nullptr) line.sprite->Play(MapBoardLine::WaitTime::Normal, true);
  for (const auto& square : f_openStageInfo.stageSpriteList) {
    square->Play(true);
    f_shownStageIDs.push_back(square->GetStageInfo().ID);
    SetPositionCamera(square->GetPosition());
  }
  OnCloseUp(false);
  EndEffect();
}

// A single square

void StageBoard::PlayStageUnlock() {
  // The phase time serves as step number here: setting it to its own step again repeats that step
  // on the next tick, and leaving it alone moves on.
  const bool moving = IsPositionMovingCamera();
  switch (GetPhaseTime()) {
    case 0:
      f_stageSprite = GetStageSprite(selectedStageID());
      if (f_stageSprite == nullptr) return EndEffect();
      f_shownStageIDs = {selectedStageID()};
      f_copyDistance = GetDistanceCamera();
      MoveDistanceCamera(CAMREA_DISTANCE_UNLOCK, MOVE_TIME_DISTANCE, Mode::Sub);
      MovePositionCamera(f_stageSprite->GetPosition(), MOVE_TIME, Mode::Sub, true);
      return OnCloseUp(true);
    case 1:
      return moving ? SetPhaseTime(1) : f_stageSprite->Play(false);
    case 2:
      if (f_stageSprite->IsPlaying()) return SetPhaseTime(2);
      return MoveDistanceCamera(std::exchange(f_copyDistance, -1), MOVE_TIME, Mode::InOutQuad);
    default:
      if (moving) return SetPhaseTime(3);
      OnCloseUp(false);
      return EndEffect();
  }
}

// Leaves distance and close-up as they are, so there is nothing to restore. The last step needs no
// hold, since each later time also lands in the default case.
void StageBoard::PlayItemOpen() {
  switch (GetPhaseTime()) {
    case 0:
      f_stageSprite = GetStageSprite(selectedStageID());
      if (f_stageSprite == nullptr) return EndEffect();
      f_shownStageIDs = {selectedStageID()};
      return MovePositionCamera(f_stageSprite->GetPosition(), MOVE_TIME, Mode::Sub, true);
    case 1:
      return IsPositionMovingCamera() ? SetPhaseTime(1) : f_stageSprite->Play(false);
    default:
      if (!f_stageSprite->IsPlaying()) EndEffect();
  }
}

}  // namespace Orvane
