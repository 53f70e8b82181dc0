// How a character runs with the ball, falls onto the pitch, and takes along all that is drawn with it.
#include "assets/SoundPlayers.h"
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Model.h"
#include "graphics/Sprite.h"
#include "masterdata/Characters.h"
#include "match/core/Dribbles.h"
#include "match/hud/CharacterMedalDetail.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/show/AuraEffect.h"
#include "match/show/CollisionEffects.h"
#include "match/show/Medal.h"
#include "match/show/MedalChoiceEffect.h"
#include "player/strength/CharacterStatus.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using engine::Vector3;

namespace {

/// Units per tick.
constexpr float GRAVITY = 0.5f, BOUNCE = -0.2f, BOUNCE_MIN = 0.3f;

}  // namespace

// With the ball

void Character::Dribble(Ball* ball, DribbleType dribbleType) {
  // Asked before anything changes, because it decides twice: whether the ball's animation starts
  // anew, and whether time, ball mode and phase are set. A call during a run only passes the new
  // type to the rules and lets a paused animation go on.
  const bool running = IsDribble();
  if (!running) {
    f_dribbleBall->Show();
    f_dribbleBall->PlayAnimation("single");
  }
  f_dribbleBall->PauseAnimation(false);
  Dribbles::Start(Match(), no(), dribbleType, f_dribbleBall->GetAnimationFrameMax());
  if (running) return;
  SetDribbleTime(0);
  ball->SetMode(Ball::Mode::Dribble);
  SetPhase(PHASE_DRIBBLE);
}

void Character::UpdateDribble() {
  Dribbles::StepTick(Match(), no());
  // Asked after the step, so a run that the rules end in this tick goes straight to EndDribble and
  // draws no further frame.
  if (IsDribble()) SetDribbleTime(state().dribbleTime);
  else EndDribble();
}

void Character::PauseDribble(bool paused) {
  state().pausedDribble = paused;
  f_dribbleBall->PauseAnimation(paused);
}
void Character::SetDribbleTime(int32_t time) {
  state().dribbleTime = time;
  // The dribble time doubles as the frame number, so time 12 shows frame 12.
  f_dribbleBall->SetAnimationFrame(time);
}

void Character::CancelDribble() {
  // Without this check EndDribble would put a character in some other phase, such as a fall, back
  // to PHASE_WAIT.
  if (!IsDribble()) return;
  Dribbles::Cancel(Match(), no());
  EndDribble();
}
void Character::EndDribble() {
  f_dribbleBall->StopAnimation();
  SetPhase(PHASE_WAIT);
}

// Null lets the ball go, but only if this character holds it: ReleaseBall is told no number, so
// without the check one character could drop another's ball.
void Character::HookBall(Ball* ball) {
  if (ball != nullptr) Dribbles::HookBall(Match(), no());
  else if (IsHoldingBall()) Dribbles::ReleaseBall(Match());
}
Ball* Character::GetHoldBall() const { return IsHoldingBall() ? static_cast<Ball*>(ToFieldObject(BALL_NO)) : nullptr; }
Vector3 Character::GetPositionHookedBall() const {
  return f_hookBallObject == nullptr ? Vector3() : f_hookBallObject->position();
}

/// Near a line the drawn ball stays on the pitch; its body lies in front of the character's.
void Character::UpdateHookBallTransform() {
  // Needs a held ball, since GetHoldBall gives null otherwise and the radius is read at once. Both
  // callers ask IsHoldingBall first.
  Ball* ball = GetHoldBall();
  const PitchRect& rect = Match().pitch.rect;
  // The limits keep the whole ball inside: a pitch 100 wide and a radius of 2 give 48, so a ball
  // animated to 49.5 is drawn at 48. The height is left as the animation has it.
  const float x = rect.width / 2 - ball->GetRadius(), z = rect.height / 2 - ball->GetRadius();
  const Vector3 position = f_dribbleBall->GetPositionByAbsolute("null");
  ball->SetPosition(std::clamp(position.x, -x, x), position.y, std::clamp(position.z, -z, z));
  Dribbles::CarryBall(Match());
}

// The fall at the start of a match. It begins with what speed the last one has left.

void Character::Fall() {
  // Physics stays off while UpdateFall sets the height by hand, and comes back once the last
  // bounce has died down.
  f_rigidBody->body().simulated = false;
  SetPositionOffset({});
  f_bounced = false;
  SetPhase(PHASE_FALL);
}

// f_gravity is the downward speed; a tick moves by the old speed, then raises it by 0.5. Landing
// with 4 turns it into -0.8, so the next tick lifts the character by 0.8. A later landing with
// 1.16 leaves -0.232, which is below BOUNCE_MIN and ends the fall.
void Character::UpdateFall() {
  float y = GetPosition().y - f_gravity;
  f_gravity += GRAVITY;
  if (y <= 0) {
    y = 0;
    // One sound for all.
    if (no() == 0) SOUND::SE().PLAY(Define::SE::Falls);
    // Smoke rises at the first touch of a fall only, while the sound comes with each landing of
    // character 0.
    if (!f_bounced && Work().effect != nullptr) {
      Work().effect->Entry(
          MakeTask<SmokeCollisionEffect>(CollisionEffectSize::Small, Vector3(GetPosition().x, 0, GetPosition().z)));
    }
    f_bounced = true;
    f_gravity *= BOUNCE;
    if (std::fabs(f_gravity) < BOUNCE_MIN) {
      f_rigidBody->body().simulated = true;
      SetPhase(PHASE_WAIT);
    }
  }
  SetPosition(GetPosition().x, y, GetPosition().z);
}

// Place

void Character::OnUpdatePosition() {
  // This one check stands for the figure, the detail, the choice effect and the side sprite too,
  // so they have to exist whenever the medal does. The aura has its own.
  if (f_medal == nullptr) return;
  const Vector3 position = GetPosition() + GetPositionOffset();
  f_characterFigure->SetPosition(position);
  f_medal->SetPosition(position);
  f_characterMedalDetail->SetPosition(position);
  f_medalChoiceEffect->SetPosition(position);
  // Stays at height 0, so it marks the spot on the pitch even while the character is in the air.
  f_sideSprite->SetPosition({position.x, 0, position.z});
  UpdateStatusEffectPosition(position);
  // Reads the place of the figure, so it has to follow the figure's own move above.
  if (f_auraEffect != nullptr)
    f_auraEffect->SetPosition(f_characterFigure->GetPosition() + f_characterFigure->GetPositionOffset());
  if (!IsHoldingBall()) return;
  // Goes first, because UpdateHookBallTransform takes the ball's place from a node of
  // f_dribbleBall.
  f_dribbleBall->SetPosition(position);
  UpdateHookBallTransform();
}
void Character::OnUpdatePositionPhysics() { SetPosition(f_rigidBody->body().position); }

void Character::OnUpdateRotation() {
  if (f_rigidBody == nullptr) return;
  const Vector3 rotation = GetRotation() + GetRotationOffset();
  f_characterFigure->SetRotation(rotation);
  f_rigidBody->body().SetRotation(rotation);
  if (!IsHoldingBall()) return;
  f_dribbleBall->SetRotation(rotation);
  GetHoldBall()->SetRotation(f_hookBallObject->eulerAngles());
  // Turning f_dribbleBall can carry its node elsewhere, so the ball is placed and kept within the
  // lines again.
  UpdateHookBallTransform();
}
void Character::OnUpdateRotationPhysics() { SetRotation(f_rigidBody->body().rotation); }

// The body

void Character::SetFieldPosition(Define::FieldPosition fieldPosition) {
  // Compared before the state is overwritten; afterwards the two would be equal at all times.
  const bool changed = fieldPosition != GetFieldPosition();
  state().fieldPosition = fieldPosition;
  if (f_rigidBody == nullptr) return;
  if (changed) {
    f_characterFigure->SetFieldPosition(fieldPosition);
    f_characterMedalDetail->SetFieldPosition(fieldPosition);
    UpdateaFrictionAndRestiution(false, false);
    UpdateRigidBodyGroup();
  }
  // Set even if nothing changed: EnterPitch writes the position straight into the state, so the
  // body may not have heard of it yet.
  f_rigidBody->body().isKeeper = fieldPosition == Define::FieldPosition::GK;
}

void Character::UpdateaFrictionAndRestiution(bool ohajikiModeEnabled, bool controlCharacter) {
  const CharacterStatus& status = f_characterEntity->status();
  Dribbles::UpdateFrictionAndRestitution(f_rigidBody->body(), state(), *Match().defines,
                                         {.baseFriction = status.baseParam().medalFriction(),
                                          .restitution = f_characterInfo->physicsInfo->restitution,
                                          .controlled = controlCharacter,
                                          .ohajikiMode = ohajikiModeEnabled});
}
void Character::UpdateRigidBodyGroup() {
  if (f_rigidBody != nullptr) Dribbles::UpdateBodyGroup(f_rigidBody->body(), IsKeeper(*this));
}
// The type is remembered, so it may be set before there is a body; UpdateRigidBodyType then
// applies it later.
void Character::SetRigidBodyType(RigidBodyType type) {
  f_rigidBodyType = type;
  UpdateRigidBodyType();
}
void Character::UpdateRigidBodyType() {
  if (f_rigidBody != nullptr) f_rigidBody->body().type = f_rigidBodyType;
}
// Differs from CancelControl in the controlled flag alone, so a cancelled control needs that call
// to get the ordinary friction back.
void Character::PrepareControl() { UpdateaFrictionAndRestiution(Match().rules.ohajikiMode, true); }
void Character::CancelControl() { UpdateaFrictionAndRestiution(Match().rules.ohajikiMode, false); }

}  // namespace Orvane
