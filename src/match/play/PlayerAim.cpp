/*
 * Runs the aiming phase of one side's turn, from finding who has the ball to giving up or ending
 * the aim. PrepareCharacterControl begins an aim for one character, the two update methods follow
 * the shot arrow and the pass arrow while they are pulled, and CancelControl takes it all back.
 * The ball, its ghost, the arrows and the field are shared through Playing(), while the flags of
 * the aim live in f_param and side(). While the ball is held its body is not simulated, so
 * EnablePassMode or KeepBall has to be followed by DisablePassMode or ReleaseBall. The
 * goalkeeper's throw adds its own steps: begin, step to the ball, push, reset.
 */
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "graphics/Graphic.h"
#include "match/core/BallSearches.h"
#include "match/core/PitchAreas.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/core/Turns.h"
#include "match/play/Arrow.h"
#include "match/play/ArrowGuides.h"
#include "match/play/Ball.h"
#include "match/play/BattleRecords.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameView.h"
#include "match/play/Match.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/ZqDynamicWorld.h"
#include "match/show/Medal.h"
#include "match/show/MedalChoiceEffect.h"

#include <limits>

namespace Orvane {

using BattleRecords::KeloManager;
using BattleRecords::Tell;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int32_t KEEPER_MOVE_TIME = 4;

// Only x and z come from the position; the height is fixed, so the arrow lies level whatever the
// character's own height. The offset is cleared because
// UpdateArrowShotPositionCenterByGroundTouchPosition may have left one from an earlier pull.
template <class A>
void Center(A& arrow, const Vector3& position) {
  arrow.SetPositionCenter({position.x, Player::POSITION_OFFSET_Y_SELECTED_GUIDE, position.z});
  arrow.SetPositionCenterOffset({});
}

RigidBody& BodyOfBall() { return Playing().ball->body(); }

}  // namespace

// Who has the ball

Character* Player::SearchBallKeptCharacter(bool nextTurnCheck) const {
  const MatchState& match = Match();
  if (match.rules.IsProhibition(Define::Prohibition::Pass)) return nullptr;
  // Once a pass has been received, its receiver is the answer and distance no longer matters.
  if (side().passReceivedCharacter != NO_OBJECT) return GetPassReceivedCharacter();
  const RigidBody* ball = match.BodyOf(BALL_NO);
  if (ball == nullptr) return nullptr;
  CharacterNo closest = NO_OBJECT;
  float distance = std::numeric_limits<float>::max();
  for (int32_t i = 0; i < side().characterNum; ++i) {
    const CharacterNo no = Turns::ToNo(f_param->team, i);
    const CharacterState& character = match.character(no);
    if (!Reaches::IsInRangeOfBallKeep(match, no)) continue;
    // A keeper who can act while the ball is in a penalty area wins at once, even over a field
    // player who is nearer. Outside it he is no candidate at all. The look ahead to the next turn
    // applies to him only; field players are judged by their present state.
    if (IsKeeper(character)) {
      const bool unable = nextTurnCheck ? Rules::IsUnableActionStateNextTurn(character) : Rules::IsUnableActionState(character);
      if (!unable && Areas::IsInPenaltyArea(match.pitch, ball->position, FieldPenaltyArea::All)) return ToCharacter(no);
    } else if (!Rules::IsUnableActionState(character) && Reaches::GetDistance(match, no, ball->position) < distance) {
      // The comparison is strict, so at equal distance the lower index stays. With distances 3, 2
      // and 2, the second character is kept.
      distance = Reaches::GetDistance(match, no, ball->position);
      closest = no;
    }
  }
  return ToCharacter(closest);
}

void Player::ApplyBallKeptEffect(Character* selectedCharacter) {
  // The given character goes first, then the receiver of a pass, then whoever the search finds.
  // For the first two the ball is marked only if they really keep it; being found by the search is
  // enough by itself.
  Character* marked = selectedCharacter != nullptr ? selectedCharacter : GetPassReceivedCharacter();
  const bool ballMarked = marked != nullptr ? marked->IsBallKept() : (marked = SearchBallKeptCharacter(false)) != nullptr;
  Playing().ball->Select(ballMarked);
  for (const auto& side : Playing().characters) {
    // Walking through both sides leaves at most one medal selected. If nobody was found, marked is
    // null and the loop clears them all.
    for (const auto& character : side) character->GetMedal()->Select(character == marked);
  }
}

// Selection

void Player::PrepareCharacterControl(Character* selectedCharacter, bool eventSent, bool pullExtraTimeCanceled) {
  // In extra time a caller that passes pullExtraTimeCanceled gets no new aim. The character must
  // not be null, as it is dereferenced right below.
  if (pullExtraTimeCanceled && playClock().mode == PlayTimerMode::PullExtraTime) return;
  Param& param = *f_param;
  ArrowShot& arrowShot = *Playing().arrowShot;
  ArrowPass& arrowPass = *Playing().arrowPass;
  param.ballKept = param.controlGuideShowed = false;
  arrowShot.Reset();
  arrowPass.Reset();
  Center(arrowShot, selectedCharacter->GetPosition());
  Center(arrowPass, selectedCharacter->GetPosition());
  arrowShot.SelectCharacter(selectedCharacter);
  arrowPass.SelectCharacter(selectedCharacter);
  arrowShot.SetLimitOfDistance(*selectedCharacter);
  ApplyBallKeptEffect(selectedCharacter);
  Character* last = GetSelectedCharacter();
  // For the character who is selected already, the arrows and marks above are renewed, but
  // PrepareControl, the event and the guides below do not run a second time.
  if (last == selectedCharacter) return;
  if (last != nullptr) last->CancelControl();
  SelectCharacter(selectedCharacter);
  selectedCharacter->PrepareControl();
  if (eventSent) {
    const CharacterState& state = selectedCharacter->state();
    Tell(param.team, KeloManager::DATA_TYPE_CHARACTER_TOUCHED, Match().clock.gameTimeMicroseconds, selectedCharacter->GetID(),
         state.distancePass, state.distancePassAllowance, state.distancePassSuccess, state.distanceAfterPass,
         pullExtraTimeCanceled);
  }
  Hud().WidenView(false);

  // Near the goal, and without a way to run with the ball, there is nothing but shots.
  const MatchState& match = Match();
  const GameTeam opponent = Turns::Opponent(param.team);
  const FieldPenaltyArea area = Areas::GetPenaltyArea(match.turn, opponent);
  Ball& ball = *Playing().ball;
  const auto inArea = [&](const FieldObject& object, float radius) {
    return Areas::IsInPenaltyAreaByCircle(match.pitch, object.GetPosition(), radius, area);
  };
  // One of these four reasons is enough for a shot. A run remains only for a field player who
  // keeps the ball with a usable dribble move while both he and the ball are outside the area.
  // Both are tested as circles with their own radius, not as points.
  const bool shot = inArea(ball, ball.GetRadius()) || inArea(*selectedCharacter, selectedCharacter->GetRadius()) ||
                    IsKeeper(*selectedCharacter) || !selectedCharacter->IsBallKeptByUsableSpecialMoveDribble();
  param.pullMode = shot ? PullMode::Shot : PullMode::Dribble;
  arrowShot.SetLineType(shot ? ArrowShot::LineType::Shot : ArrowShot::LineType::Dribble);
  if (!shot) ball.ShowEffectRange(EffectRangeType::BallDribble, selectedCharacter->state().dribbleBallCatchRange, param.team);

  Playing().field->SetMaskMode(Field::MaskMode::PlayerMovement);
  // Comes after the mask has been set, since EnablePassMode may replace it with the one for
  // passing.
  if (!IsPassModeEnabled() && selectedCharacter->IsBallKept()) EnablePassMode(selectedCharacter, eventSent);
  ShowGuideBalloonOfPassAndPassCombo(*selectedCharacter);
  if (Character* keeper = ToCharacter(Rules::GetGoalKeeper(match, opponent))) keeper->ShowEffectRangeOfBallSlowDown();
  // The selected character keeps his own ring while his mates lose theirs. For a keeper nullptr is
  // handed over, which excludes nobody, so his goes too.
  HideEffectRangeOfBallKeep(IsKeeper(*selectedCharacter) ? nullptr : selectedCharacter);
}

void Player::ChangeSelectedCharacter(Character* character, bool eventSent) {
  // CancelControl can itself select the side's ball keeper again, so the selection is read anew on
  // the next line. If it already picked this character, nothing is left to do.
  if (GetSelectedCharacter() != nullptr && GetSelectedCharacter() != character) CancelControl({});
  if (GetSelectedCharacter() != character) PrepareCharacterControl(character, eventSent, true);
}

void Player::CancelControl(const Cancel& cancel) {
  // Also after a kick: in menus one finger counts.
  graphic()->DisableMultiTouch();
  // After EndTurn has cleared f_playing, a cancel does no more than switch off multi-touch.
  if (!f_playing) return;
  Notes().OnGameArrowPullEnd();
  const int64_t gameTime = Match().clock.gameTimeMicroseconds;
  if (cancel.eventSent) Tell(f_param->team, KeloManager::DATA_TYPE_ARROW_CONTROL_CANCEL, gameTime, cancel.pullExtraTimeCanceled);
  // Decided up front, because it turns the cancel into the end of the turn: no guides come back
  // and no pass mode is resumed.
  const bool extraTime = cancel.pullExtraTimeCanceled && playClock().mode == PlayTimerMode::PullExtraTime;
  const bool effectShowed = cancel.effectShowed && !extraTime, passModeReturned = cancel.passModeReturned && !extraTime;
  // Has to run before ResetArrow, which clears passModeEnabled. Afterwards the pass mode would
  // look switched off already, and its mask and guides would not be put back. It also needs the
  // selection, which is dropped further down, to make a keeper's body dynamic again.
  DisablePassMode(true);
  Playing().ball->SetPositionOffset({});
  ResetArrow();
  HideArrow(true);
  Character* selected = GetSelectedCharacter();
  // Must precede ResetControlFlags: that clears GKThrowingStart, and without this flag
  // ResetGKThrowing returns without restoring any position.
  if (cancel.resetGkThrowing && selected != nullptr && IsKeeper(*selected)) ResetGKThrowing(*selected);
  Playing().field->SetMaskMode(Field::MaskMode::PlayerMovement);
  Hud().HideControlGuide();
  HideGuideBalloonOfPass();
  ResetControlFlags();
  if (effectShowed) {
    if (playClock().mode == PlayTimerMode::PlayTime) ShowEffectGuides(true);
    HideEffectRange();
  } else {
    Playing().game->view->HideEffectRangeAll();
  }
  if (selected != nullptr) {
    // After a received pass the medal stays as it is here; ApplyBallKeptEffect below then marks
    // the receiver.
    if (side().passReceivedCharacter == NO_OBJECT) {
      selected->GetMedal()->Select(false);
      selected->GetMedal()->SetPositionOffset({});
      if (effectShowed) selected->ShowChoiceEffect(false);
    }
    ApplyBallKeptEffect(nullptr);
    selected->CancelControl();
  }
  // Dropped before PrepareCharacterControl below, which stops halfway if its character is still
  // the selected one. That happens when the ball keeper himself was being aimed.
  SelectCharacter(nullptr);
  if (extraTime) {
    // The half's clock stops at the time that the opponent is told.
    Match().clock.started = false;
    Tell(f_param->team, KeloManager::DATA_TYPE_TURN_END_FORCE, gameTime);
    return EndTurn();
  }
  Character* kept = ToCharacter(side().ballKeptCharacter);
  // With the ball still at a mate's feet the aim goes back to him rather than to nobody.
  if (passModeReturned && kept != nullptr) PrepareCharacterControl(kept, true, true);
  else ResetMedalBalloonAnimationTime();
}

void Player::EndTurn() {
  // Cleared first, and from here on CancelControl leaves the field alone. The pass data goes as
  // well, so the next turn does not start with a receiver from this one.
  f_playing = false;
  Playing().ballAlpha->Hide();
  Hud().OnAimed(false);
  StopPlayTimer();
  ClosePlayTimer();
  side().passReceivedCharacter = NO_OBJECT;
  f_param->lastPassSelectedCharacter = nullptr;
  f_param->firstPassEnabled = false;
}

// The shot arrow

void Player::UpdateArrowShotPositionCenter(const Vector2& touchPoint) {
  UpdateArrowShotPositionCenterByGroundTouchPosition(Playing().field->TouchPointToGroundTouchPosition(touchPoint));
}
void Player::UpdateArrowShotPositionCenterByGroundTouchPosition(const Vector3& ground) {
  const Character* selected = GetSelectedCharacter();
  if (selected == nullptr) return;
  const Vector3& position = selected->GetPosition();
  // The centre lies under the finger and the offset leads back to the character, so that their sum
  // is his place. With the finger at x 3, z 5 and him at x 1, z 9, the offset is -2 and 4.
  Playing().arrowShot->SetPositionCenter({ground.x, POSITION_OFFSET_Y_SELECTED_GUIDE, ground.z});
  Playing().arrowShot->SetPositionCenterOffset({position.x - ground.x, 0, position.z - ground.z});
}

void Player::UpdateArrowShotStatus(bool eventSent) {
  Param& param = *f_param;
  ArrowShot& arrowShot = *Playing().arrowShot;
  Character* selected = GetSelectedCharacter();
  // Stays set once the arrow has been seen. That tells an arrow pulled back to the start, which
  // means giving up, from one that was not pulled yet, where there is nothing to do.
  param.arrowPulling |= arrowShot.IsShown();
  if (!param.arrowPulling || selected == nullptr) return;
  if (eventSent) {
    Tell(param.team, KeloManager::DATA_TYPE_ARROW_SHOT_PULLING, selected->GetID(), arrowShot.GetAngleToInt(),
         arrowShot.GetDistanceToInt(), arrowShot.GetHeadAngleOffsetToInt(), param.ballKept, +param.pullMode);
  }
  Ball& ball = *Playing().ball;
  if (param.pullMode == PullMode::Dribble) {
    // KeepBall sets ballKept, so the sound and the ghost come once per pull and not on each
    // update.
    if (!param.ballKept && selected->IsBallKeptByUsableSpecialMoveDribble()) {
      SOUND::SE().PLAY(Define::SE::BallAdsorb);
      KeepBall();
      Playing().field->SetMaskMode(Field::MaskMode::PlayerMovement);
    }
    // Placed anew on every update, so the ball circles the character as the arrow turns.
    if (!IsKeeper(*selected)) ball.SetPositionToAroundCharacter(*selected, arrowShot.GetAngle(), false, 0);
  }
  ShowEffectRange(*selected);
  ball.Select(false);
  ShowGuideBalloonOfPassAndPassCombo(*selected);
  if (arrowShot.IsShown()) return arrowShot.ShowModeGuide();

  // Pulled back to the start: given up.
  param.arrowPulling = false;
  SOUND::SE().PLAY(Define::SE::Cancel);
  const ArrowFinger& finger = *Playing().arrowFinger;
  // Needs the finger's position, so it comes before CancelControl, whose ResetArrow puts the
  // finger out of use.
  SetShotCancelEffect(finger.IsUsing() ? finger.GetPositionCenter() + finger.GetPositionCenterOffset() : selected->GetPosition());
  CancelControl({});
  // Asked after CancelControl, because that may have ended the turn, and EndTurn forgets the last
  // passer. If he is still known and no pass has been received, the aim returns to him, once.
  if (side().passReceivedCharacter != NO_OBJECT || !param.lastPassSelectedCharacter) return;
  PrepareCharacterControl(param.lastPassSelectedCharacter, true, true);
  param.lastPassSelectedCharacter = nullptr;
}

// The pass arrow

void Player::UpdateArrowPassStatus(Character* touchedCharacter, bool eventSent) {
  // A rival under the finger counts as nobody; the event then carries -1 as the receiver.
  if (touchedCharacter != nullptr && touchedCharacter->GetTeam() != f_param->team) touchedCharacter = nullptr;
  Playing().arrowPass->SetPassReceivedCharacter(touchedCharacter);
  f_param->ballKept = true;
  const Character* selected = GetSelectedCharacter();
  if (selected == nullptr) return;
  if (eventSent) {
    Tell(f_param->team, KeloManager::DATA_TYPE_ARROW_PASS_TOUCHING, selected->GetID(), Playing().arrowPass->GetAngleToInt(),
         Playing().arrowPass->GetDistanceToInt(), touchedCharacter == nullptr ? -1 : touchedCharacter->GetID());
  }
  // While he still steps, as a keeper does after MoveGoalKeeperNearBall, the ball stays where it
  // was put instead of following a place halfway.
  if (!selected->IsPositionMoving())
    Playing().ball->SetPositionToAroundCharacter(*selected, Playing().arrowPass->GetAngle(), false, 0);
  ShowGuideBalloonOfPassAndPassCombo(*selected);
}

void Player::EnablePassMode(Character* selectedCharacter, bool eventSent) {
  Notes().Set(MatchNotes::VariableType::PassModeEnabled);
  ArrowPass& arrowPass = *Playing().arrowPass;
  // The guides are opened on the first entry only, whereas the ghost, the body and the circles
  // below are set on every call. The flag comes before the guides because they ask for the mode.
  if (!IsPassModeEnabled()) {
    side().passModeEnabled = true;
    ShowGuideBalloonOfPassAndPassCombo(*selectedCharacter);
    ResetMedalBalloonAnimationTime();
  }
  // Before the keeper's step, which moves the ball: the ghost has to copy the old place.
  PutBallMark();
  BodyOfBall().simulated = false;
  // Centred on the place where the keeper will stand, not where he is now, since his step takes
  // time.
  if (IsKeeper(*selectedCharacter)) Center(arrowPass, MoveGoalKeeperNearBall());
  arrowPass.SelectCharacter(selectedCharacter);
  // Without circles the mode is on all the same; only the mask and the two rings are left out.
  if (!Playing().passModeCircleEnabled) return;
  Playing().field->SetMaskMode(Field::MaskMode::Pass);
  arrowPass.SetCircleSize(ArrowPass::CircleType::In, selectedCharacter->GetDistancePassSuccess());
  arrowPass.SetCircleSize(ArrowPass::CircleType::Out, selectedCharacter->GetDistancePassAllowance());
  arrowPass.ShowCircle();
}

void Player::DisablePassMode(bool ballPositionReseted) {
  Character* selected = GetSelectedCharacter();
  const bool keeper = selected != nullptr && IsKeeper(*selected);
  // Only this block depends on the mode. What follows it runs on every call, so the ball's body is
  // simulated again even if no pass was being aimed.
  if (IsPassModeEnabled()) {
    side().passModeEnabled = f_param->arrowPassPulling = false;
    Field& field = *Playing().field;
    if (keeper) field.SetMaskMode(Field::MaskMode::KeeperMovement, field.GetPenaltyArea(f_param->team));
    else field.SetMaskMode(Field::MaskMode::PlayerMovement);
    Playing().arrowPass->Hide(true);
    if (selected != nullptr) ShowGuideBalloonOfPassAndPassCombo(*selected);
  }
  // The ball is put back before its body is simulated again. With false it stays where the aim has
  // left it.
  if (ballPositionReseted) ReturnBall();
  BodyOfBall().simulated = true;
  f_param->ballKept = false;
  // Undoes the static ball and the kinematic keeper that UpdateGKThrowing sets for the push.
  if (keeper) BodyOfBall().type = selected->body().type = RigidBodyType::Dynamic;
}

// The goalkeeper's throw. It steps to the ball first, and pushes aside who stands there.

Vector3 Player::GetKeeperThrowingPosition(const Character& selectedCharacter) const {
  return Reaches::GetKeeperThrowingPosition(Match(), selectedCharacter.no());
}

Vector3 Player::MoveGoalKeeperNearBall() {
  // Needs a selected character; there is no check for null.
  Character& keeper = *GetSelectedCharacter();
  if (!f_param->GKThrowingMoved) {
    SOUND::SE().PLAY(Define::SE::BallAdsorb);
    BeginGKThrowing();
  }
  BodyOfBall().simulated = false;
  const Vector3 place = GetKeeperThrowingPosition(keeper);
  RigidBody& body = keeper.body();
  // The body is lent the new place just long enough for the ball to be set in front of it. Then it
  // is put back, so that MovePosition starts from where the keeper really stands.
  const Vector3 before = std::exchange(body.position, place);
  Playing().ball->SetPositionToCharacterFront(keeper, Match().turn.half, GetPlayTurn());
  body.position = before;
  keeper.MovePosition(place, {KEEPER_MOVE_TIME, Interpolation::Mode::Linear});
  return place;
}

void Player::BeginGKThrowing() {
  Param& param = *f_param;
  // Does nothing if a throw has begun already, so the positions are not stored again halfway
  // through it.
  if (!Match().rules.keeperThrowingMoveMode || param.GKThrowingStart) return;
  Playing().ball->CancelMovePosition();
  // Neither ResetGKThrowing nor ResetControlFlags clears GKThrowingStored. If a throw is given up
  // and begun again, the first snapshot is therefore kept and not overwritten.
  if (!param.GKThrowingStored) Playing().field->StoreCharacterAndBallPosition();
  param.GKThrowingStart = param.GKThrowingStored = true;
  param.GKThrowingMoved = false;
}

void Player::UpdateGKThrowing() {
  Param& param = *f_param;
  Character* selected = GetSelectedCharacter();
  if (!Match().rules.keeperThrowingMoveMode || !param.GKThrowingStart || selected == nullptr) return;
  ZqDynamicWorld& world = *Playing().field->GetDynamicWorld();
  // Works in two phases over several updates. First it waits until the keeper has arrived, then
  // fixes the ball, makes him kinematic and starts the world, which moves the others away. Later,
  // once neither the ball nor he is moving, the world is stopped again.
  if (!param.GKThrowingMoved) {
    // On the opponent's device a pull can begin before he has come to the ball: he has to run then, not to throw.
    if (!IsPassModeEnabled() || !IsKeeper(*selected) || !selected->IsBallKept() || selected->IsPositionMoving()) return;
    param.GKThrowingMoved = true;
    BodyOfBall().type = RigidBodyType::Static;
    selected->body().type = RigidBodyType::Kinematic;
    world.Enable();
  } else if (!IsObjectMoving() && world.IsEnabled()) {
    world.Disable();
  }
}

void Player::ResetGKThrowing(Character& keeper) {
  Param& param = *f_param;
  // Without a begun throw there is no snapshot to go back to. Otherwise positions, body types and
  // the world are all taken back together.
  if (!Match().rules.keeperThrowingMoveMode || !param.GKThrowingStart) return;
  Playing().field->RestoreCharacterAndBallPosition(false);
  BodyOfBall().type = keeper.body().type = RigidBodyType::Dynamic;
  Playing().field->GetDynamicWorld()->Disable();
  param.GKThrowingStart = param.GKThrowingMoved = false;
}

bool Player::IsGKThrowMoving() const {
  const Character* selected = GetSelectedCharacter();
  // True from BeginGKThrowing until UpdateGKThrowing starts the push, that is, while he is on his
  // way to the ball.
  return selected != nullptr && IsKeeper(*selected) && selected->IsBallKept() && f_param->GKThrowingStart &&
         !f_param->GKThrowingMoved;
}

void Player::ShowRangeOfKeeperThrow(Character* character) {
  // Selects him as if he kept the ball. HideRangeOfKeeperThrow takes back the kept mark and the
  // mask but not the selection.
  SelectCharacter(character);
  character->SetBallKept(true);
}
void Player::HideRangeOfKeeperThrow() {
  if (Character* selected = GetSelectedCharacter()) selected->SetBallKept(false);
  Playing().field->SetMaskMode(Field::MaskMode::PlayerMovement);
}

// Arrows and the ball at the character's side. Its ghost marks where it was.

void Player::ResetArrow() {
  // Clears the pass mode flag alone, without the mask and the body that DisablePassMode also
  // restores.
  f_param->arrowPulling = f_param->arrowPassPulling = side().passModeEnabled = false;
  Playing().arrowShot->GetArrowShotGuide()->PlayAnimation(ArrowShotGuide::AnimationType::Signal);
  Playing().arrowShot->SetPassReceivedCharacter(nullptr);
  Playing().arrowPass->SetPassReceivedCharacter(nullptr);
  Playing().arrowFinger->Use(false);
}

void Player::ResetControlFlags() {
  Param& param = *f_param;
  // Leaves GKThrowingStored and lastPassSelectedCharacter as they are, since both outlive a single
  // aim.
  param.touching = param.arrowTailPositionHolding = param.arrowTailTouched = param.arrowPulling = param.moved = false;
  param.moveCanceled = param.ballKept = param.arrowPassPulling = param.GKThrowingStart = param.GKThrowingMoved = false;
  side().passModeEnabled = false;
}

void Player::HideArrow(bool arrowCircleHiddon) {
  for (Arrow* arrow : std::initializer_list<Arrow*>{Playing().arrowShot, Playing().arrowFinger}) {
    arrow->CancelMove();
    arrow->Hide();
    arrow->HideDecision();
  }
  // Handled apart from the other two because its Hide also decides whether the circles go.
  Playing().arrowPass->CancelMove();
  Playing().arrowPass->Hide(arrowCircleHiddon);
}

bool Player::IsArrowShown() const {
  return Playing().arrowShot->IsShown() || Playing().arrowPass->IsShown() || Playing().arrowFinger->IsShown();
}

void Player::PutBallMark() {
  const Ball& ball = *Playing().ball;
  Ball& mark = *Playing().ballAlpha;
  // Copies the pose as it is now, so it has to be called before the ball is moved.
  mark.SetPosition(ball.GetPosition());
  mark.SetRotation(ball.GetRotation());
  mark.SetScale(ball.GetScale());
  mark.Show();
}

void Player::KeepBall() {
  // The ghost first, then the body is taken out of the simulation, so that the ball can be set by
  // hand beside the character.
  PutBallMark();
  BodyOfBall().simulated = false;
  f_param->ballKept = true;
}

void Player::ReturnBall() {
  Playing().ballAlpha->Hide();
  // Goes back to where the ball was when the turn started, not to where the ghost stands.
  Playing().ball->SetPosition(Match().ball.positionTurnStart);
}

/// For the rest of the aim, or for good.
void Player::ReleaseBall() {
  ReturnBall();
  BodyOfBall().simulated = true;
  f_param->ballKept = false;
}

void Player::ResetBallPosition() {
  // Puts back a held ball only, and keeps it held: unlike ReleaseBall, it changes neither the
  // simulation nor ballKept.
  if (f_param->ballKept) ReturnBall();
}

void Player::SetShotCancelEffect(const Vector3& position) { Work().effect->Entry(MakeTask<MedalCancelEffect>(position)); }

bool Player::IsObjectMoving() const {
  const Character* selected = GetSelectedCharacter();
  return Playing().ball->IsPositionMoving() || (selected != nullptr && selected->IsPositionMoving());
}

}  // namespace Orvane
