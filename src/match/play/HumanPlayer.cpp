#include "match/play/HumanPlayer.h"

#include "assets/SoundPlayers.h"
#include "engine/Colliders.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "match/core/Ground.h"
#include "match/hud/Balloons.h"
#include "match/hud/CharacterMedalDetail.h"
#include "match/play/Arrow.h"
#include "match/play/ArrowGuides.h"
#include "match/play/Ball.h"
#include "match/play/BattleRecords.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/show/Medal.h"
#include "player/LocalSaveData.h"
#include "player/strength/TeamParam.h"

#include <limits>

namespace Orvane {

using Define::Prohibition;
using engine::Vector2;
using engine::Vector3;
using PositionType = TouchPanel::PositionType;
using TouchStatus = TouchPanel::TouchStatus;

namespace {

constexpr const char* ARROW_TAG = "GameArrow";
constexpr uint32_t TOUCHED_LAYERS = 1u << Define::RENDER_LAYER_OBJECT | 1u << Define::RENDER_LAYER_CHARACTER;
/// View units between the two taps that turn the view.
constexpr float ROTATE_VIEW_DOUBLE_TOUCH_ENABLE_RANGE = 20;
/// How far a finger may slide from the held tail, and a pull may end from where a script wants it.
constexpr float ARROW_TAIL_HOLDING_ENABLE_RANGE = 2, SAME_TAIL_RANGE = 2;
constexpr float HEAD_ANGLE_RATE = 0.7f;
constexpr float FIRST_PASS_TOUCH_RANGE = 8;
/// A newcomer who does nothing at his kick-off gets help after so many ticks.
constexpr int32_t FIRST_PASS_GUIDE_TIME = 60;

const LocalSaveData::Config& Config() { return Work().localSaveData->config; }
bool IsOnArrow(const Vector3& ground) { return Work().cameras[Define::CAMERA_OBJECT]->Raycast(ground, ARROW_TAG) != nullptr; }
/// Looks through all that lies under a finger, from the top down, for something that will do.
template <class F>
bool IsAnyUnder(const Vector2& point, F willDo) {
  constexpr float BEHIND = 0.01f;
  engine::Ray ray = Work().cameras[Define::CAMERA_OBJECT]->ScreenPositionToRay({point.x, point.y, 0});
  while (const engine::RaycastHit hit = engine::physics::Raycast(ray, TOUCHED_LAYERS)) {
    if (willDo(hit.collider)) return true;
    ray.origin = hit.point + ray.direction.Normalized() * BEHIND;
  }
  return false;
}
void Play(Define::SE se) { SOUND::SE().PLAY(se); }

}  // namespace

void HumanPlayer::OnAwake() {
  Player::OnAwake();
  SetName("HumanPlayer");
}

void HumanPlayer::Init() {
  Player::Init();
  f_semiAutoStarted = false;
}

void HumanPlayer::EnableControl() {
  f_controlReturned = !IsOffenceControlEnabled();
  Player::EnableControl();
}

void HumanPlayer::OnOffenceControl(int32_t updateTime) {
  if (updateTime == FIRST_PASS_GUIDE_TIME && f_param->firstPassEnabled && Playing().game->IsTutorial()) ShowFirstPass();
  Vector2 touchPoint = GetTouchPosition(0, PositionType::Screen);
  if (CanRotateView(touchPoint)) Playing().game->view->RotateView();
  if (UseTactics()) {
    f_semiAutoStarted = false;
    return;
  }
  TouchStatus status = GetTouchStatus(0);
  // Whoever steps in touches what he sees in this play. A finger that was down before it does nothing, as by hand.
  const bool stepsIn = std::exchange(f_semiAutoStarted, false), early = std::exchange(f_param->touchedBefore, false);
  if (stepsIn && !early && (status == TouchStatus::Moved || status == TouchStatus::Stationary)) status = TouchStatus::Began;
  if (std::exchange(f_controlReturned, false) && (status == TouchStatus::Moved || status == TouchStatus::Stationary)) {
    const Vector3 began = input()->touchPanel()->GetBeganTouchPosition(PositionType::Screen);
    if (CanMoveCharacter(FindTouchedCharacter({began.x, began.y}))) {
      status = TouchStatus::Began;
      touchPoint = {began.x, began.y};
    }
  }
  // Who lets go of an arrow while the match rests does not mean to shoot. In a pull's extra time he does:
  // giving up would end his turn.
  if (std::exchange(f_resumed, false) && status == TouchStatus::None && playClock().mode == PlayTimerMode::PlayTime)
    status = TouchStatus::Canceled;
  switch (status) {
    case TouchStatus::Began: OnTouchBegan(touchPoint); break;
    case TouchStatus::Moved:
    case TouchStatus::Stationary: OnTouchMoving(touchPoint); break;
    case TouchStatus::None:
    case TouchStatus::Ended: OnTouchEnded(); break;
    case TouchStatus::Canceled: OnTouchCanceled(); break;
    case TouchStatus::Out: break;
  }
  UpdateMenuVisibleByTouchPosition(touchPoint);
  UpdateCameraZoomByTouchPoint(touchPoint);
  const Character* selected = GetSelectedCharacter();
  if (f_param->arrowTailPositionHolding && selected != nullptr && Playing().arrowShot->IsShown())
    BattleRecords::Tell(GetTeam(), BattleRecords::KeloManager::DATA_TYPE_ARROW_SHOT_STAY, selected->GetID());
}

void HumanPlayer::OnOffenceAction(int32_t updateTime) {
  if (updateTime == 0) PlayAction();
}

void HumanPlayer::OnDefenseControl(int32_t) { f_playing = false; }

/// The player presses a card. Too late, and the plain action is taken.
void HumanPlayer::OnSpecialMoveSelect(int32_t updateTime) {
  if (updateTime == 0) {
    f_param->specialMoveSelected = f_semiAutoStarted = false;
    f_param->useSpecialMove = nullptr;
    return OpenSpecialMoveMenu(true, true, false);
  }
  if (!f_playing) return;
  NetworkBattle::GetInstance().TellSpecialMove(GetTeam());
  TakeSpecialMove();
}

// A touch begins

void HumanPlayer::OnTouchBegan(const Vector2& touchPoint) {
  Param& param = *f_param;
  param.touching = f_arrowHeadMoving = false;
  if (Hud().IsViewTurning() || Hud().IsSpeechOffered()) return;
  Character* touched = FindTouchedCharacter(touchPoint);
  // The gauges at the edges hang over the side lines: who stands there can be reached all the same.
  if (IsTouchingMenu(touchPoint, touched == nullptr)) return;
  // Whoever plays has read the banner.
  if (GetTeam() == WorkArea::GetMyTeam()) Hud().DismissTelop();
  const bool arrowHeld = Config().doubleTouchShotEnabled && param.arrowTailPositionHolding;
  f_keptTouchingCharacter = !arrowHeld && touched != nullptr && touched == GetSelectedCharacter();
  f_beganPoint = touchPoint;
  const Vector3 ground = f_beganPosition = Playing().field->TouchPointToGroundTouchPosition(touchPoint);
  f_signTouched = touched != nullptr && !IsAnyUnder(touchPoint, [touched](const engine::Component* collider) {
    return touched->HaveCollider(collider);
  });
  if (arrowHeld) return OnTouchBeganOnHeldArrow(touchPoint, ground, touched);
  if (touched != nullptr && touched->GetTeam() != param.team) {
    Hud().ShowMovesOf(*touched);
    return Play(Define::SE::Touches);
  }

  param.firstPassReceiveSelectedCharacter = nullptr;
  const bool passAimed = IsPassModeEnabled() && !Playing().arrowShot->GetArrowShotGuide()->IsShown();
  if (!passAimed && touched != nullptr) {
    Hud().ShowMovesOf(*touched);
    const bool movable = CanMoveCharacter(touched);
    Play(movable ? Define::SE::Touches : Define::SE::Error);
    if (!movable) return;
  }
  Character* meant = passAimed && touched == nullptr ? FindCharacterBeside(ground) : touched;
  f_keptTouchingCharacter |= meant != nullptr && meant == GetSelectedCharacter();
  if (passAimed && meant != GetSelectedCharacter() && Playing().field->IsInRange(ground)) {
    if (!BeginPass(touchPoint, touched, meant)) return;
  } else if (GetSelectedCharacter() != nullptr || CanMoveCharacter(touched)) {
    if (!BeginPull(touchPoint, ground, touched)) return;
  }
  param.touching = GetSelectedCharacter() != nullptr && !IsGKThrowMoving();
}

bool HumanPlayer::BeginPass(const Vector2& touchPoint, Character* touched, Character* receiver) {
  Param& param = *f_param;
  if (param.onlyPassControlled && touched == nullptr) return false;
  // Who learns the game would give the ball away with a touch on the grass.
  if (param.firstPassEnabled && touched == nullptr && Playing().game->IsTutorial()) return RefuseFirstTouch();
  if (touched != nullptr && IsKeeper(*touched)) {
    Play(Define::SE::Error);
    return false;
  }
  if (IsObjectMoving()) return true;
  param.arrowPassPulling = true;
  param.firstPassReceiveSelectedCharacter = touched;
  const Vector3& position = GetSelectedCharacter()->GetPosition();
  ArrowPass& arrowPass = *Playing().arrowPass;
  arrowPass.SetPositionCenter({position.x, POSITION_OFFSET_Y_SELECTED_GUIDE, position.z});
  arrowPass.SetPositionCenterOffset({});
  arrowPass.Pull(touchPoint);
  UpdateArrowPassStatus(receiver, true);
  return true;
}

bool HumanPlayer::BeginPull(const Vector2& touchPoint, const Vector3& ground, Character* touched) {
  Param& param = *f_param;
  Character* selected = GetSelectedCharacter();
  if (param.firstPassEnabled) return RefuseFirstTouch();
  if (param.onlyPassControlled) return false;
  if (!Config().pullAnywhereEnabled && selected != nullptr && touched == nullptr) return false;
  // A touch beside him may have been broken off, or too short.
  Playing().arrowFinger->Use(false);
  Playing().arrowFinger->Hide();
  if (touched != nullptr) {
    if (selected != nullptr && selected != touched) CancelControl({});
    PrepareCharacterControl(touched, true, true);
  } else {
    UpdateArrowShotPositionCenter(touchPoint);
  }
  Notes().OnGameArrowPullStart(GetSelectedCharacter());
  if (!param.ballKept) graphic()->EnableMultiTouch(1);
  if (touched == nullptr && Playing().field->IsInRange(ground)) StartPullArrowFinger(touchPoint, ground);
  return true;
}

/// The arrow stays when the finger is lifted. A second touch bends it, lets it go, or gives it up.
void HumanPlayer::OnTouchBeganOnHeldArrow(const Vector2& touchPoint, const Vector3& ground, Character* touched) {
  Param& param = *f_param;
  param.touching = true;
  // From front to back: after a short pull the tail covers the figure, on which the arrow begins.
  const bool tailTouched = Playing().arrowFinger->IsUsing() ? Playing().arrowFinger->IsTailTouched(touchPoint)
                                                         : Playing().arrowShot->IsTailTouched(touchPoint);
  if (tailTouched) {
    param.arrowTailTouched = true;
    param.arrowTailTouchedPosition = ground;
    return HideDecisions();
  }
  if (touched != nullptr && touched == GetSelectedCharacter()) {
    NextPullMode();
    param.touching = false;
    return;
  }
  if (IsOnArrow(ground)) {
    f_arrowHeadMoving = true;
    return;
  }
  const bool passAimed = touched != nullptr && IsPassModeEnabled() && !Playing().arrowShot->GetArrowShotGuide()->IsShown();
  if (!passAimed) return CancelControl({.eventSent = true});
  Hud().ShowMovesOf(*touched);
  if (!CanMoveCharacter(touched)) {
    Play(Define::SE::Error);
    param.touching = false;
    return;
  }
  Play(Define::SE::Touches);
  CancelControl({.eventSent = true});
  param.arrowPassPulling = param.touching = true;
  param.firstPassReceiveSelectedCharacter = touched;
  param.lastPassSelectedCharacter = nullptr;
}

// It moves

void HumanPlayer::OnTouchMoving(const Vector2& touchPoint) {
  Param& param = *f_param;
  Character* selected = GetSelectedCharacter();
  if (!param.touching || selected == nullptr) return;
  // A play begins while the view still comes down, and the ground slips away under a resting finger.
  if (!Hud().IsViewedFromAbove()) f_beganPosition = Playing().field->TouchPointToGroundTouchPosition(f_beganPoint);
  if (!Config().doubleTouchShotEnabled && GetTouchStatus(1) == TouchStatus::Began) {
    if (FindTouchedCharacter(GetTouchPosition(1, PositionType::Screen)) == selected) NextPullMode();
    if (!param.touching) return;
  }
  const bool onSelected = IsStillOn(*selected, touchPoint);
  // From beside him also a pull that ends on him is one.
  f_keptTouchingCharacter &= Playing().arrowFinger->IsUsing() ? IsStillWhereItBegan(touchPoint) : onSelected;
  if (param.arrowPassPulling) return FollowPass(touchPoint);
  ArrowShot& arrowShot = *Playing().arrowShot;
  if (Config().doubleTouchShotEnabled && param.arrowTailTouched) {
    const Vector3 ground = Playing().field->TouchPointToGroundTouchPosition(touchPoint);
    if (Ground::Distance(ground, param.arrowTailTouchedPosition) > ARROW_TAIL_HOLDING_ENABLE_RANGE) {
      param.arrowTailTouched = param.arrowTailPositionHolding = false;
    }
    return;
  }
  if (!Match().rules.IsProhibition(Prohibition::BendOrbit)) BendArrow();
  if (param.firstPassEnabled || !selected->IsTouchMoveEnabled()) return;
  if (Config().doubleTouchShotEnabled && param.arrowTailPositionHolding) {
    arrowShot.UpdateGuideLine();
  } else if (Hud().IsViewedFromAbove()) {
    // Wherever on the figure a finger rests, it does not pull; one that comes back to it gives up.
    const bool pulledAnywhere = Playing().arrowFinger->IsUsing();
    if (onSelected && !pulledAnywhere) arrowShot.Pull(arrowShot.GetAngle(), 0);
    else arrowShot.Pull(touchPoint);
    if (pulledAnywhere) Playing().arrowFinger->Pull(touchPoint);
    CorrectArrowShotPositionTail();
  }
  // In the tick of the first pull: else the ball would go back, and be fetched twice.
  if (IsPassModeEnabled() && arrowShot.IsShown()) DisablePassMode(!IsKeeper(*selected));
  param.controlGuideShowed |= arrowShot.IsShown();
  if (param.controlGuideShowed) Hud().ShowControlGuide(arrowShot.GetPassReceivedCharacter() == nullptr);
  UpdateArrowShotStatus(true);
}

void HumanPlayer::FollowPass(const Vector2& touchPoint) {
  Param& param = *f_param;
  Character *selected = GetSelectedCharacter(), *receiver = param.firstPassReceiveSelectedCharacter;
  if (receiver != nullptr && IsStillOn(*receiver, touchPoint)) return AimPass(touchPoint, receiver);
  if (receiver == nullptr && IsStillWhereItBegan(touchPoint))
    return AimPass(touchPoint, Playing().arrowPass->GetPassReceivedCharacter());
  const bool onReceiver = CanMoveCharacter(receiver);
  if (onReceiver && !param.onlyPassControlled) {
    // Dragged out of the team-mate: it is the one to shoot.
    param.lastPassSelectedCharacter = selected;
    CancelControl({.eventSent = true, .passModeReturned = false, .pullExtraTimeCanceled = false});
    PrepareCharacterControl(receiver, true, false);
    param.touching = true;
    Playing().arrowShot->Pull(touchPoint);
    UpdateArrowShotStatus(true);
    // Whom the keeper has pushed aside is back where he stood, perhaps under the finger again: that gives up nothing.
    param.arrowPulling &= !IsStillOn(*receiver, touchPoint);
    return;
  }
  if (!onReceiver && Config().pullAnywhereEnabled && !param.onlyPassControlled && !param.firstPassEnabled &&
      selected->IsTouchMoveEnabled()) {
    DisablePassMode(!IsKeeper(*selected));
    UpdateArrowShotPositionCenterByGroundTouchPosition(f_beganPosition);
    return StartPullArrowFinger(touchPoint, f_beganPosition);
  }
  GiveUp({.eventSent = true});
  PrepareCharacterControl(selected, true, true);
}

void HumanPlayer::AimPass(const Vector2& touchPoint, Character* touched) {
  Param& param = *f_param;
  Character* selected = GetSelectedCharacter();
  if (touched == selected) return GiveUp({.eventSent = true});
  ArrowPass& arrowPass = *Playing().arrowPass;
  arrowPass.Pull(touchPoint);
  if (arrowPass.IsShown()) return UpdateArrowPassStatus(touched, true);
  if (param.firstPassEnabled) return;
  param.arrowPassPulling = false;
  SetShotCancelEffect(selected->GetPosition());
  if (!Config().pullAnywhereEnabled) return GiveUp({});
  Play(Define::SE::Cancel);
  ReleaseBall();
}

void HumanPlayer::BendArrow() {
  const int32_t finger = Config().doubleTouchShotEnabled ? 0 : 1;
  const TouchStatus status = GetTouchStatus(finger);
  const bool down = status == TouchStatus::Began || status == TouchStatus::Moved || status == TouchStatus::Stationary;
  const Vector2 point = GetTouchPosition(finger, PositionType::Screen);
  if (finger == 1)
    f_arrowHeadMoving = down && (f_arrowHeadMoving || IsOnArrow(Playing().field->TouchPointToGroundTouchPosition(point)));
  if (!f_arrowHeadMoving || !down) return;
  if (FindTouchedCharacter(point) == GetSelectedCharacter() || Hud().IsTouched(MatchBar::Cards, point)) return;
  ArrowShot& arrowShot = *Playing().arrowShot;
  const float angle = Mathf::AdjustAngle(arrowShot.CalcHeadAngleFromPositionCenter(point) - 180);
  if (arrowShot.IsHeadMovable(angle)) {
    arrowShot.SetHeadAngleOffset(Mathf::CalcAngleDistance(angle, arrowShot.GetAngle()) * HEAD_ANGLE_RATE);
  }
}

// It ends

void HumanPlayer::OnTouchEnded() {
  Param& param = *f_param;
  if (!std::exchange(param.touching, false)) return;
  Character* selected = GetSelectedCharacter();
  if (selected == nullptr || CancelPullWhenDifferentFromGuide()) return;
  if (std::exchange(f_keptTouchingCharacter, false)) {
    if (!param.firstPassEnabled) CancelControl({});
    return Hud().ShowTeam();
  }
  ArrowShot& arrowShot = *Playing().arrowShot;
  ArrowFinger& arrowFinger = *Playing().arrowFinger;
  if (IsPassModeEnabled() && param.arrowPassPulling) {
    if (Playing().arrowPass->IsShown()) {
      Notes().OnGameArrowPullDecided(false);
      return Pass(selected, Playing().arrowPass->GetPassReceivedCharacter());
    }
    ReleaseBall();
    return HideArrow(false);
  }
  // A pull from the grass that has hardly begun is none: whoever has the ball can pass it as before.
  if (arrowFinger.IsUsing() && !arrowShot.IsShown() && ToNo(selected) == side().ballKeptCharacter) return CancelControl({});
  if (IsPassModeEnabled() && arrowShot.IsShown()) DisablePassMode(!IsKeeper(*selected));
  if (!Config().doubleTouchShotEnabled || param.arrowTailTouched) {
    selected->GetMedal()->SetPositionOffset({});
    if (!Hud().IsViewedFromAbove()) return;
    if (arrowShot.IsShown()) {
      param.arrowTailTouched = param.arrowTailPositionHolding = false;
      Notes().OnGameArrowPullDecided(arrowFinger.IsUsing());
      Shot(selected, true);
    } else if (param.ballKept) {
      ReleaseBall();
    }
    if (!arrowFinger.IsUsing()) return;
    ResetArrow();
    return HideArrow(true);
  }
  if (arrowShot.IsShown()) {
    param.arrowTailPositionHolding = true;
    Notes().OnGameArrowPullEnd();
    if (arrowFinger.IsUsing()) arrowFinger.ShowDecision();
    else arrowShot.ShowDecision();
  } else if (!IsArrowShown() && arrowFinger.IsUsing()) {
    ResetArrow();
    HideArrow(false);
  }
}

void HumanPlayer::OnTouchCanceled() {
  if (!std::exchange(f_param->touching, false) || !IsArrowShown()) return;
  GiveUp({});
  Hud().ShowTeam();
}

void HumanPlayer::GiveUp(const Cancel& cancel) {
  Play(Define::SE::Cancel);
  f_param->touching = false;
  CancelControl(cancel);
}

// What the touches meet

Character* HumanPlayer::FindTouchedCharacter(const Vector2& point) const {
  bool ballTouched = false;
  Character* touched = nullptr;
  IsAnyUnder(point, [&](const engine::Component* collider) {
    ballTouched = Playing().ball->HaveCollider(collider);
    for (const auto& side : Playing().characters) {
      for (Character* character : side) {
        if (character->HaveCollider(collider)) touched = character;
      }
    }
    return ballTouched || touched != nullptr;
  });
  const Vector3 ground = Playing().field->TouchPointToGroundTouchPosition(point);
  // A sign is drawn over whoever stands there. Only who is about to be pulled comes before it.
  if (touched == nullptr || touched != GetSelectedCharacter()) {
    if (Character* owner = FindOwnerOfSign(ground)) touched = owner;
  }
  if (touched != nullptr) return touched->CanControl() ? touched : nullptr;
  return f_param->firstPassEnabled && !ballTouched ? FindFirstPassReceiver(ground, FIRST_PASS_TOUCH_RANGE) : nullptr;
}

/// Whom a finger on the grass means that has come down just beside him, his sign or his ball, or on a mate's values: a pass to
/// there would give it away.
Character* HumanPlayer::FindCharacterBeside(const Vector3& ground) const {
  constexpr int32_t WAYS = 8;
  Character* selected = GetSelectedCharacter();
  if (selected == nullptr) return nullptr;
  const Ball& ball = *Playing().ball;
  const float slip = Playing().arrowShot->GetDistanceMin();
  Character* beside = Ground::Distance(ground, ball.GetPosition()) < ball.GetRadius() + slip ? selected : nullptr;
  for (int32_t i = 0; i <= WAYS; ++i) {
    const Vector3 place = ground + Ground::Way(360.0f / WAYS * static_cast<float>(i), i == 0 ? 0 : slip);
    const Vector3 point = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition(place);
    const Character* touched = FindTouchedCharacter({point.x, point.y});
    if (touched == selected) beside = selected;
    // The reach of a mate at a kick-off is wide enough, but not that of his sign.
    else if (f_param->firstPassEnabled) touched = FindOwnerOfSign(place);
    for (Character* mate : Playing().charactersOf(GetTeam())) {
      if (selected->CanPass(*mate) && (mate == touched || mate->GetMedalDetail()->Covers(place))) return mate;
    }
  }
  return beside;
}

/// A tap may slip so far, and on a sign twice as far.
bool HumanPlayer::IsStillWhereItBegan(const Vector2& point) const {
  return Ground::Distance(Playing().field->TouchPointToGroundTouchPosition(point), f_beganPosition) <
         Playing().arrowShot->GetDistanceMin() * (f_signTouched ? 2 : 1);
}

/// From where it came down on a figure a finger can go anywhere on it, also where the ball or a neighbour lies in front. Whoever
/// pulls the one with the ball goes over his sign: that is no way back.
bool HumanPlayer::IsStillOn(const Character& character, const Vector2& point) const {
  return IsStillWhereItBegan(point) ||
         IsAnyUnder(point, [&character](const engine::Component* collider) { return character.HaveCollider(collider); }) ||
         (&character != GetSelectedCharacter() && FindTouchedCharacter(point) == &character);
}

/// A kick-off is always a pass: a finger beside a mate, or on the sign that hangs there, means that one.
Character* HumanPlayer::FindFirstPassReceiver(const Vector3& ground, float range) const {
  const Character* selected = GetSelectedCharacter();
  Character* nearest = nullptr;
  for (Character* mate : Playing().charactersOf(GetTeam())) {
    const float distance = Ground::Distance(ground, mate->GetPosition());
    if (distance >= range || selected == nullptr || !selected->CanPass(*mate)) continue;
    range = distance;
    nearest = mate;
  }
  return nearest;
}

bool HumanPlayer::RefuseFirstTouch() const {
  Play(Define::SE::Error);
  ShowFirstPass();
  return false;
}

void HumanPlayer::ShowFirstPass() const {
  const Character* selected = GetSelectedCharacter();
  if (selected == nullptr) return;
  const Character* mate = FindFirstPassReceiver(selected->GetPosition(), std::numeric_limits<float>::max());
  if (mate == nullptr) return;
  // The hand lies where the balloon would hang.
  mate->GetMedal()->GetBalloon()->Close();
  Hud().ShowFirstPass(*mate);
}

bool HumanPlayer::CanMoveCharacter(const Character* character) const {
  if (character == nullptr || character->IsPlayEnded() || !character->IsTouchMoveEnabled()) return false;
  return f_param->onlyPlayCharacter ? character == GetPassReceivedCharacter() : character->GetTeam() == f_param->team;
}

bool HumanPlayer::CanRotateView(const Vector2& touchPoint) const {
  if (!Config().fieldRotationEnabled || Playing().game->IsTutorial()) return false;
  const TouchPanel* panel = input()->touchPanel();
  if (panel == nullptr || !panel->IsDoubleTouched() || graphic()->IsHitMenuSprite(touchPoint)) return false;
  const Vector2 now = GetTouchPosition(0, PositionType::View);
  const Vector3 last = panel->GetLastTouchPosition(PositionType::View);
  return std::hypot(now.x - last.x, now.y - last.y) <= ROTATE_VIEW_DOUBLE_TOUCH_ENABLE_RANGE;
}

/// What stands in the finger's way closes while an arrow is pulled.
void HumanPlayer::UpdateMenuVisibleByTouchPosition(const Vector2& touchPoint) {
  if (f_param->arrowTailPositionHolding) return;
  const bool pulling = GetSelectedCharacter() != nullptr && IsArrowShown();
  Hud().MakeRoom(GetTeam(), pulling ? &touchPoint : nullptr);
}

/// A pull that leaves the pitch needs more room. A pass ends on it: there a view that moves would only carry the place away from
/// under a resting finger, and make a shot of it.
void HumanPlayer::UpdateCameraZoomByTouchPoint(const Vector2& touchPoint) {
  if (f_param->arrowTailPositionHolding) {
    Playing().arrowShot->UpdatePositionCenter();
    if (Playing().arrowFinger->IsUsing()) Playing().arrowFinger->UpdatePositionCenter();
  } else if (f_param->controlMode == ControlMode::Manual && f_param->touching && !f_param->arrowPassPulling && IsArrowShown() &&
             !Playing().field->IsInTouchLimitRange(Playing().field->TouchPointToGroundTouchPosition(touchPoint))) {
    Hud().WidenView(true);
  }
}

// What a pull does

void HumanPlayer::NextPullMode() {
  if (Match().rules.IsProhibition(Prohibition::PullModeChange)) return;
  const PullMode next = f_param->pullMode == PullMode::Shot ? PullMode::Cancel : PullMode::Shot;
  SetPullMode(f_param->pullMode == PullMode::Cancel && f_param->ballKept ? PullMode::Dribble : next);
}

void HumanPlayer::SetPullMode(PullMode pullMode) {
  Player::SetPullMode(pullMode);
  BattleRecords::Tell(GetTeam(), BattleRecords::KeloManager::DATA_TYPE_ARROW_PULL_MODE_CHANGED,
                      Match().clock.gameTimeMicroseconds, +pullMode);
  ArrowShot& arrowShot = *Playing().arrowShot;
  if (pullMode == PullMode::Shot) {
    Play(Define::SE::Decide);
    ReturnBall();
    arrowShot.SetLineType(ArrowShot::LineType::Shot);
    arrowShot.PullFromInt(arrowShot.GetAngleToInt(), arrowShot.GetDistanceToInt());
    f_param->ballKept = false;
    UpdateArrowShotStatus(false);
  } else if (pullMode == PullMode::Cancel) {
    GiveUp({});
    Hud().ShowTeam();
  }
}

void HumanPlayer::StartPullArrowFinger(const Vector2& touchPoint, const Vector3& ground) {
  ArrowFinger& arrowFinger = *Playing().arrowFinger;
  arrowFinger.SetPositionCenter({ground.x, POSITION_OFFSET_Y_SELECTED_GUIDE, ground.z});
  arrowFinger.Pull(touchPoint);
  arrowFinger.Use(true);
  HideDecisions();
}

void HumanPlayer::HideDecisions() {
  Playing().arrowShot->HideDecision();
  Playing().arrowFinger->HideDecision();
}

// A script may show where the shot has to be pulled to.

void HumanPlayer::CorrectArrowShotPositionTail() {
  ArrowShot& arrowShot = *Playing().arrowShot;
  ArrowShotGuide& guide = *arrowShot.GetArrowShotGuide();
  if (!guide.IsShown() || !arrowShot.IsShown()) return;
  const bool same = Ground::Distance(guide.GetPositionTail(), arrowShot.GetPositionTail()) < SAME_TAIL_RANGE;
  guide.PlayAnimation(same ? ArrowShotGuide::AnimationType::Satisfy : ArrowShotGuide::AnimationType::Signal);
  if (same) arrowShot.PullFromInt(guide.GetAngleToInt(), guide.GetDistanceToInt());
}

bool HumanPlayer::CancelPullWhenDifferentFromGuide() {
  const ArrowShot& arrowShot = *Playing().arrowShot;
  const ArrowShotGuide& guide = *arrowShot.GetArrowShotGuide();
  if (!guide.IsShown() || !arrowShot.IsShown()) return false;
  if (Ground::Distance(guide.GetPositionTail(), arrowShot.GetPositionTail()) < SAME_TAIL_RANGE) return false;
  Play(Define::SE::Cancel);
  SetShotCancelEffect(Playing().arrowFinger->IsUsing() ? Playing().arrowFinger->GetPositionTail() : arrowShot.GetPositionTail());
  ResetArrow();
  HideArrow(true);
  return true;
}

// The keeper's throw, as scripts show it

void HumanPlayer::ShowRangeOfKeeperThrow(Character* character) {
  Player::ShowRangeOfKeeperThrow(character);
  OnTouchBegan(GetTouchPosition(0, PositionType::Screen));
}
void HumanPlayer::HideRangeOfKeeperThrow() { GiveUp({}); }

}  // namespace Orvane
