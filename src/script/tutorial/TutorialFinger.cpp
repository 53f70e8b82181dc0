/*
 * Draws a hand and a ripple beneath it that act out taps, pulls and swings, and can pass the same
 * touches on to the active player of the match. A Play call stores the ends of the motion and its
 * options, then enters a phase; OnUpdate runs the step of that phase, and each step starts its
 * successor through Begin. Taps and pulls are worked out from the phase time and the stored ends,
 * which are swapped to run a motion backwards. Nothing can be played until the sprites have been
 * loaded, and Stop gives the player back and clears the placing.
 */
#include "script/tutorial/TutorialFinger.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/Interpolation.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "script/ScriptSprites.h"
#include "script/ScriptedTouch.h"
#include "ui/MenuSprite.h"

#include <utility>

namespace Orvane {

namespace {
constexpr std::string_view FINGER = "MenuPrefabs/Effects/effect_tutorial_finger",
                           RIPPLE = "MenuPrefabs/Effects/effect_tutorial_tap";
constexpr std::string_view IMAGES[] = {"guide_tutorial_finger_default", "guide_tutorial_finger_tap"};
constexpr std::string_view TEXT = "text_message";
// Counted in phase time. WAIT_TIME comes on top of the move, so a tap that rises for 20 rests
// until 50 before anything follows.
constexpr int32_t MOVE_TIME_TAP = 20, MOVE_TIME_PULL = 20, MOVE_TIME_SWING = 10, WAIT_TIME = 30;
constexpr int32_t DRAW_PRIORITY_FINGER = 40, DRAW_PRIORITY_RIPPLE = 30;
// A finger that is to tap (100, 200) at scale 1 starts from (120, 225) at scale 1.15, and shrinks
// to its own size as it comes down.
constexpr engine::Vector3 ADD_POSITION_TAP{20, 25, 0}, ADD_SCALE_TAP{0.15f, 0.15f, 0}, INIT_SCALE{1, 1, 1};

engine::Vector3 Ease(const engine::Vector3& start, const engine::Vector3& end, float share) {
  return Interpolation::Calc(start, end, share, Interpolation::Mode::Sub);
}
}  // namespace

void TutorialFinger::OnAwake() {
  SetName("TutorialFinger");
  SetPauseMask(Define::PAUSE_MASK_STORY_TALK);
  SetPhase(PHASE_LOAD);
}

void TutorialFinger::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: Load(); break;
    case PHASE_TAP: Tap(); break;
    case PHASE_PULL: Pull(); break;
    case PHASE_SWING: Swing(); break;
    default: break;
  }
  // Runs after the step, so a ripple that the step has just switched on can open in the same
  // update. It does not depend on the phase: a closing ripple is finished even when the motion is
  // over.
  if (f_updateEffect) UpdateEffect();
}

void TutorialFinger::Load() {
  // The prefabs are asked for once, at time 0, and polled afterwards. Until then f_finger is null,
  // and the Play calls, Hide and Stop return early, which keeps them from replacing this phase.
  if (GetPhaseTime() == 0) return resourceLoader()->LoadRsPrefab({FINGER, RIPPLE}, this);
  if (resourceLoader()->IsLoading(this)) return;
  f_finger = ScriptSprites::Add(*this, FINGER, "TutorialFinger", DRAW_PRIORITY_FINGER);
  f_finger->Hide(TEXT);
  f_effect = ScriptSprites::Add(*this, RIPPLE, "TutorialTapEffect", DRAW_PRIORITY_RIPPLE);
  SetPhase(PHASE_IDLE);
}

// Look

void TutorialFinger::Show() {
  if (f_finger != nullptr) f_finger->Show();
}

// The motion ends either way, since the phase becomes idle. Only stopMove also resets the
// position, the scale and the character, and lets the player go.
void TutorialFinger::Hide(bool stopMove) {
  if (f_finger == nullptr) return;
  if (stopMove) Stop();
  f_finger->Hide();
  f_finger->Hide(TEXT);
  SetPhase(PHASE_IDLE);
}

void TutorialFinger::SetText(std::string_view text) {
  if (f_finger == nullptr) return;
  f_finger->Show(TEXT);
  f_finger->SetText(text, TEXT);
}

void TutorialFinger::SetType(FingerType fingerType) {
  for (const std::string_view part : {"finger_front", "finger_back"}) f_finger->SetImage(IMAGES[+fingerType], part);
}

void TutorialFinger::SetPosition(const Vector3& position) {
  if (f_finger == nullptr) return;
  f_finger->SetPosition(position);
  f_effect->SetPosition(position);
}

engine::Vector3 TutorialFinger::GetPosition() const { return f_finger != nullptr ? f_finger->GetPosition() : Vector3(); }

void TutorialFinger::SetRotation(const Vector3& rotation) {
  if (f_finger != nullptr) f_finger->SetRotation(rotation);
}

void TutorialFinger::SetCharacter(const Character* character) {
  f_character = character;
  if (character == nullptr) return;
  // The zero point for UpdatePosition, which adds how far the character has moved since. Stop puts
  // the finger back to the zero position, so the next character places it again.
  f_startCharacterPosition = GetMedalPosition(*character);
  // Whoever has not put the finger anywhere means the character.
  if (GetPosition() == Vector3()) SetPosition(f_startCharacterPosition);
}

// Control of the match

void TutorialFinger::TakeControl(bool controlMedal) {
  if (!controlMedal || Playing().game == nullptr) return;
  Player* player = Playing().game->GetActivePlayer();
  // A player who is held already is left alone: reading the mode again after Auto was set could
  // lose the one that LetGo has to restore.
  if (player == nullptr || player == f_player) return;
  LetGo();
  f_player = player;
  f_controlMode = player->GetParam()->controlMode;
  player->SetTouchMode(Player::ControlMode::Auto);
}

// A second call finds f_player empty and does nothing, so Stop, OnDestroy and TakeControl need not
// ask first.
void TutorialFinger::LetGo() {
  Player* player = std::exchange(f_player, nullptr);
  if (player == nullptr) return;
  player->CancelControl({.effectShowed = false});
  player->ResetTouchPositionOfAutoControl();
  player->SetTouchMode(f_controlMode);
}

// Motions

void TutorialFinger::Begin(int32_t phase, SubPhase subPhase, int32_t moveTime) {
  f_subPhase = subPhase;
  f_moveTime = moveTime;
  // Steps of one motion can share a phase, and they test for time 0, so the phase has to start
  // anew even when it stays the same.
  SetPhase(phase, true);
}

// The finger stays in sight, and the player and the character stay held, until Stop.
void TutorialFinger::EndMotion() {
  f_subPhase = SubPhase::None;
  SetPhase(PHASE_IDLE);
}

void TutorialFinger::SetTapFrom(const Vector3& position) {
  f_tapPositionStart = position + ADD_POSITION_TAP;
  f_tapPositionEnd = position;
}

void TutorialFinger::BeginTap() {
  SetTapFrom(GetPosition());
  f_endScale = f_finger->GetScale();
  f_startScale = f_endScale + ADD_SCALE_TAP;
  Begin(PHASE_TAP, SubPhase::Drop, MOVE_TIME_TAP);
}

void TutorialFinger::ReverseTap() {
  std::swap(f_tapPositionStart, f_tapPositionEnd);
  std::swap(f_startScale, f_endScale);
}

void TutorialFinger::PlayTap(bool loop, bool longTap, bool controlMedal) {
  if (f_finger == nullptr) return;
  f_mode = Mode::Tap;
  f_loop = loop;
  f_longTap = longTap;
  f_enabledAllTouch = false;
  TakeControl(controlMedal);
  BeginTap();
}

void TutorialFinger::PlayPull(const Vector3& pullPosition, bool loop, bool controlMedal, bool allTouchMode) {
  if (f_finger != nullptr) BeginPull(Mode::Pull, GetPosition(), pullPosition, loop, controlMedal, allTouchMode);
}

void TutorialFinger::PlayPullAndSwing(const Vector3& pullPosition, float swingAngle, bool loop, bool controlMedal,
                                      bool allTouchMode) {
  if (f_finger == nullptr) return;
  // One step of the swing. 60 degrees give 3 a step: about 30 to one side in 10 steps, 60 back
  // across in 20, and 30 to the middle in 10.
  f_addAngle = swingAngle / (2 * MOVE_TIME_SWING);
  // The swing turns round this start, so with allTouchMode the position has to be set before this
  // call.
  BeginPull(Mode::PullAndSwing, allTouchMode ? f_allTouchPosition : GetPosition(), pullPosition, loop, controlMedal,
            allTouchMode);
}

void TutorialFinger::BeginPull(Mode mode, const Vector3& start, const Vector3& end, bool loop, bool controlMedal,
                               bool allTouchMode) {
  f_mode = mode;
  f_pullPositionStart = start;
  f_pullPositionEnd = end;
  f_loop = loop;
  f_longTap = false;
  f_enabledAllTouch = allTouchMode;
  TakeControl(controlMedal);
  // With allTouchMode the pull is only stored here; Raise begins it once the tap is over.
  allTouchMode ? BeginTap() : Begin(PHASE_PULL, SubPhase::Pull, MOVE_TIME_PULL);
}

void TutorialFinger::Stop() {
  if (f_finger == nullptr) return;
  f_updateEffect = false;
  f_character = nullptr;
  SetType(FingerType::Normal);
  SetPosition({});
  f_finger->SetScale(INIT_SCALE);
  f_effect->Hide();
  f_effect->PlayAnimation("idle");
  LetGo();
  EndMotion();
}

void TutorialFinger::Tap() {
  switch (f_subPhase) {
    case SubPhase::Drop: return Drop();
    case SubPhase::Touch: return Touch();
    default: return Raise();
  }
}

void TutorialFinger::Drop() {
  if (GetPhaseTime() == 0) Show();
  if (GetPhaseTime() < f_moveTime) return UpdateTap();
  f_updateEffect = true;
  Begin(PHASE_TAP, SubPhase::Touch, f_moveTime);
}

void TutorialFinger::Touch() {
  if (GetPhaseTime() == 0) {
    SetType(FingerType::Touch);
    if (f_player != nullptr) f_player->SetTouchPositionOfAutoControl({GetPosition().x, GetPosition().y});
  }
  // A short tap passes through here in one update, yet its touch position holds until Raise resets
  // it. A long one stays for the whole move time.
  if (f_longTap && GetPhaseTime() < f_moveTime) return;
  ReverseTap();
  Begin(PHASE_TAP, SubPhase::Raise, f_moveTime);
}

/// After a while it pulls, taps once more, or is done.
void TutorialFinger::Raise() {
  if (GetPhaseTime() == 0) {
    SetType(FingerType::Normal);
    f_effect->PlayAnimation("close");
    if (f_player != nullptr) f_player->ResetTouchPositionOfAutoControl();
  }
  if (GetPhaseTime() < f_moveTime) return UpdateTap();
  // Goes on at one exact time: after a move of 20 the finger rests, and the next step begins at
  // 50.
  if (GetPhaseTime() != f_moveTime + WAIT_TIME) return;
  if (f_enabledAllTouch) {
    // Taken anew, so that the shift in UpdatePosition starts from zero for the pull. The ends of
    // the tap are rebuilt and the scales swapped back, ready for the Drop of the next round.
    if (f_character != nullptr) f_startCharacterPosition = GetMedalPosition(*f_character);
    SetTapFrom(f_character != nullptr ? f_startCharacterPosition : GetPosition());
    std::swap(f_startScale, f_endScale);
    SetPosition(f_allTouchPosition);
    return Begin(PHASE_PULL, SubPhase::Pull, MOVE_TIME_PULL);
  }
  if (!f_loop) return EndMotion();
  ReverseTap();
  Begin(PHASE_TAP, SubPhase::Drop, f_moveTime);
}

void TutorialFinger::Pull() {
  const int32_t time = GetPhaseTime();
  if (time == 0) {
    f_updateEffect = true;
    Show();
  }
  if (time < f_moveTime) return UpdatePosition(true);
  // On the way back the touch and the ripple end as soon as the finger arrives, before the rest.
  // After the way out both are kept, as the pull is still held.
  if (time == f_moveTime && f_subPhase == SubPhase::Return) {
    f_updateEffect = false;
    f_effect->PlayAnimation("idle");
    f_effect->Hide();
    if (f_player != nullptr) f_player->ResetTouchPositionOfAutoControl();
  }
  if (time < f_moveTime + WAIT_TIME) return;
  // Comes before the question of the loop, so the swing and the way back are played even when the
  // motion runs once.
  if (f_mode == Mode::PullAndSwing && f_subPhase == SubPhase::Pull) {
    const Vector3 pull = f_pullPositionStart - f_pullPositionEnd;
    // With x first the angle is measured from the y axis. A pull from (0, 0) to (0, -100) gives
    // (0, 100) and angle 0, for which NextArcPoint returns (0, -100), the very end of the pull.
    f_angle = Mathf::Atan2(pull.x, pull.y) * Mathf::Rad2Deg;
    return Begin(PHASE_SWING, SubPhase::SwingLeft, MOVE_TIME_SWING);
  }
  // Without a loop a plain pull ends at its far end, with the touch held there until LetGo.
  if (!f_loop) return EndMotion();
  // The way back is the same easing with its ends swapped; the swap after it puts them right for
  // the next round.
  std::swap(f_pullPositionStart, f_pullPositionEnd);
  if (f_subPhase == SubPhase::Pull) return Begin(PHASE_PULL, SubPhase::Return, MOVE_TIME_PULL);
  if (!f_enabledAllTouch) return Begin(PHASE_PULL, SubPhase::Pull, MOVE_TIME_PULL);
  SetPosition(f_tapPositionStart);
  Begin(PHASE_TAP, SubPhase::Drop, MOVE_TIME_TAP);
}

void TutorialFinger::Swing() {
  UpdatePosition(true);
  if (GetPhaseTime() == 0) f_updateEffect = true;
  if (GetPhaseTime() < f_moveTime) return;
  switch (f_subPhase) {
    case SubPhase::SwingLeft: return Begin(PHASE_SWING, SubPhase::SwingRight, 2 * MOVE_TIME_SWING);
    case SubPhase::SwingRight: return Begin(PHASE_SWING, SubPhase::SwingCenter, MOVE_TIME_SWING);
    default:
      std::swap(f_pullPositionStart, f_pullPositionEnd);
      Begin(PHASE_PULL, SubPhase::Return, MOVE_TIME_PULL);
  }
}

// Steps

void TutorialFinger::UpdatePosition(bool control) {
  Vector3 position = GetPhase() == PHASE_SWING  ? NextArcPoint()
                     : GetPhase() == PHASE_PULL ? Ease(f_pullPositionStart, f_pullPositionEnd, share())
                                                : Ease(f_tapPositionStart, f_tapPositionEnd, share());
  // The stored ends stay as they are. If the character has moved by (5, 0) since it was taken,
  // each point is shifted by (5, 0).
  if (f_character != nullptr) position += GetMedalPosition(*f_character) - f_startCharacterPosition;
  if (control && f_player != nullptr) f_player->SetTouchPositionOfAutoControl({position.x, position.y});
  SetPosition(position);
}

void TutorialFinger::UpdateTap() {
  UpdatePosition(false);
  f_finger->SetScale(Ease(f_startScale, f_endScale, share()));
}

engine::Vector3 TutorialFinger::NextArcPoint() {
  const Vector3& start = f_pullPositionStart;
  const float distance = Mathf::CalcDistance(start.x, start.y, f_pullPositionEnd.x, f_pullPositionEnd.y);
  const Vector3 point{start.x - distance * Mathf::Sin(f_angle), start.y - distance * Mathf::Cos(f_angle), 0};
  f_angle += f_subPhase == SubPhase::SwingRight ? -f_addAngle : f_addAngle;
  return point;
}

void TutorialFinger::UpdateEffect() {
  // One finished animation leads to the next: a hidden ripple opens, then waits over and over
  // until Raise plays "close"; that turns to "idle", after which the ripple is hidden and this
  // update switches itself off.
  if (f_effect->IsAnimating()) return;
  const std::string name = f_effect->GetAnimationName();
  if (name == "open" || name == "wait") {
    f_effect->PlayAnimation("wait");
  } else if (name == "close") {
    f_effect->PlayAnimation("idle");
  } else if (f_effect->IsShown()) {
    f_effect->Hide();
    f_updateEffect = false;
  } else {
    f_effect->Show();
    f_effect->PlayAnimation("open");
  }
}

}  // namespace Orvane
