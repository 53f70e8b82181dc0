/*
 * Runs three kinds of board pieces: bumpers that open and close as turns go by, corner holes that
 * swallow the ball and throw it back, and paddles that swing and kick. Hits come in through the
 * OnHit methods, which cancel a running dribble and start a reaction. The motion then goes on tick
 * by tick, for bumpers by a countdown in IsTurnChangeEnd, for holes and paddles by phases in
 * OnUpdate.
 */
#include "match/gimmicks/BoardGimmicks.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "graphics/Sprite.h"
#include "masterdata/Fields.h"
#include "match/core/Contacts.h"
#include "match/core/Ground.h"
#include "match/core/Hits.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/Match.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr const char* SIGN_PREFAB_NAME = "SpritePrefabs/Effects/Gimmicks/effect_gimmick_bumper_sign";
constexpr float SIGN_ALPHA = 220 / 255.0f;
const Color OPEN_COLOR{255, 0, 0, SIGN_ALPHA}, OPENING_COLOR{255, 0, 220, SIGN_ALPHA}, CLOSING_COLOR{125, 0, 255, SIGN_ALPHA};
/// Counted down, tick by tick.
constexpr int32_t TOGGLE_TIME = 60, TOGGLE_FASTER = 50, TOGGLE_FASTEST = 40, TOGGLE_MOVE = 20;

constexpr int32_t PENGUIN_TIME = 20;
constexpr int32_t RIGHT_FLIPPER_ID = 240030101, LEFT_FLIPPER_ID = 240030201;
// Reach is measured beyond the first 2 units from the paddle's position and counts up to 10. The
// power is negative, so the push goes against the direction that Kick works out from the angle.
constexpr float STRIKE_ANGLE = 60, KICK_ANGLE = 30, KICK_REACH_MIN = 2, KICK_REACH_MAX = 10, KICK_POWER = -2;
constexpr int32_t STRIKE_TIME = 8, STRIKE_WAIT_TIME = 30, RETURN_TIME = 15;
/// Corners of the paddle's outline: at the pivot, and at the tip.
constexpr int32_t PIVOT_VERTEX = 0, TIP_VERTEX = 4;

constexpr const char *IDLE = "idle", *OPEN = "open", *CLOSE = "close", *HIT = "animation_00", *STAND = "animation_01";

}  // namespace

// Bumpers

void BumperGimmick::OnAwake() { SetName("BumperGimmick"); }

void BumperGimmick::OnLoad() {
  GimmickObject::OnLoad();
  resourceLoader()->LoadRsPrefab(SIGN_PREFAB_NAME, this);
}

void BumperGimmick::OnReady() {
  f_model->PlayAnimation(STAND);
  f_sign = graphic()->AddSprite(this);
  f_sign->SetData(SIGN_PREFAB_NAME);
  f_sign->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  f_sign->SetPosition(GetPosition());
  PlaySign("wait", OPEN_COLOR);
  // The sign is set up before this test, so a bumper without a body still shows one.
  if (f_rigidBody == nullptr) return;
  f_rigidBody->body().type = RigidBodyType::Kinematic2;
  f_rigidBody->body().shiftInterpolation = true;
}

void BumperGimmick::Show() {
  GimmickObject::Show();
  // The sign is created in OnReady, so a call before that finds none.
  if (f_sign != nullptr) f_sign->Show();
}
void BumperGimmick::Hide() {
  GimmickObject::Hide();
  if (f_sign != nullptr) f_sign->Hide();
}

void BumperGimmick::PlaySign(const char* animation, const Color& color) {
  f_sign->SetColor(color);
  f_sign->PlayAnimation(animation);
}

void BumperGimmick::OnChangeTurn() {
  // A period of 0 never toggles. With a period of 3 the bumper closes on turn 3, opens on turn 6
  // and closes again on turn 9.
  const int32_t period = f_info.parameters[0];
  ++f_turn;
  const bool toggles = period != 0 && f_turn % period == 0;
  if (toggles) {
    f_changeTurnWaitCount = TOGGLE_TIME;
    f_open = f_turn % (2 * period) == 0;
    // A closing bumper stops colliding at once, while an opening one gets its body back only when
    // its model starts to move in IsTurnChangeEnd.
    if (!f_open && f_rigidBody != nullptr) f_rigidBody->body().simulated = false;
  }
  PlaySign("animation_00", !toggles ? f_sign->GetColor() : f_open ? OPENING_COLOR : CLOSING_COLOR);
  f_sign->SetAnimationSpeed(1);
}

// Has to be asked again until it answers true, as each call takes one off the countdown. From 60,
// the sign speeds up at 50 and 40, the model moves at 20, and the 61st call answers true. Without
// a toggle the first call does.
bool BumperGimmick::IsTurnChangeEnd() {
  if (f_changeTurnWaitCount < 1) {
    // An open bumper returns to its resting colour; a closed one keeps the colour it has.
    f_open ? PlaySign("wait", OPEN_COLOR) : PlaySign("idle", f_sign->GetColor());
    return true;
  }
  switch (--f_changeTurnWaitCount) {
    case TOGGLE_FASTER: f_sign->SetAnimationSpeed(1.5f); break;
    case TOGGLE_FASTEST: f_sign->SetAnimationSpeed(2); break;
    case TOGGLE_MOVE:
      SOUND::SE().PLAY(Define::SE::EmotionEscape);
      f_model->PlayAnimation(f_open ? OPEN : CLOSE);
      if (f_open && f_rigidBody != nullptr) f_rigidBody->body().simulated = true;
      break;
    default: break;
  }
  return false;
}

void BumperGimmick::OnHitBall(Ball& ball, const Contact& collision) {
  // Only a new hit bounces, but the dribble is cancelled on every contact.
  if (IsNewHit(collision)) Bounce();
  Playing().game->ballPlay->CancelDribble(&ball, true, RigidBodyType::Dynamic);
}

void BumperGimmick::OnHitCharacter(Character& character, const Contact& collision) {
  if (IsNewHit(collision)) {
    Bounce();
    SOUND::SE().PLAY(Define::SE::GimmickBumperHit);
  }
  Playing().game->ballPlay->CancelDribble(&character, true, RigidBodyType::Dynamic);
}

void BumperGimmick::Bounce() {
  // During the countdown the hit animation is left out, as it would replace the opening or closing
  // one.
  if (f_changeTurnWaitCount < 1) f_model->PlayAnimation(HIT);
  Playing().ball->SetGuideEffectType(Ball::GuideEffectType::Default);
}

// Holes

void CornerHoleGimmick::OnReady() {
  f_model->PlayAnimation(IDLE);
  if (f_rigidBody == nullptr) return;
  RigidBody& body = f_rigidBody->body();
  body.type = RigidBodyType::Kinematic;
  body.affected = false;
  body.simulated = true;
  body.groupNo = BodyGroups::CORNER_HOLE;
  body.SetNotAffectGroup(BodyGroups::FIELD_PLAYER);
}

void CornerHoleGimmick::OnHitBall(Ball& ball, const Contact&) {
  // A refusal here leaves the ball, the dribble and the hole untouched.
  if (!Hits::EnterCornerHole(Match(), no())) return;
  Game& game = *Playing().game;
  game.ballPlay->CancelDribble(&ball, true, RigidBodyType::Dynamic);
  game.EventHitPenguin();
  ball.SetGuideEffectType(Ball::GuideEffectType::Default);
  // A ball that comes in while the hole is still busy is not thrown a second time.
  if (GetPhase() == PHASE_MOVE) return;
  f_model->PlayAnimation(OPEN);
  // Half the hole's position lies midway between the hole and the origin: a hole at (40, 0, 20)
  // throws the ball to (20, 0, 10).
  Physics::JumpToPosition(Match(), ball.GetRigidBody()->no(), f_rigidBody->body().position / 2, true, true);
  Hud().AddCameraLookTarget(ball);
  SOUND::SE().PLAY(Define::SE::GimmickBumperPenguin);
  SetPhase(PHASE_MOVE);
}

void CornerHoleGimmick::OnUpdate() {
  GimmickObject::OnUpdate();
  // Waits for the opening animation to finish. Closing follows, and the phase ends once more than
  // PENGUIN_TIME ticks have passed, so the later of the two decides.
  if (GetPhase() != PHASE_MOVE || GetPhaseTime() == 0 || f_model->IsAnimatingByName(OPEN)) return;
  if (!f_model->IsAnimatingByName(CLOSE)) f_model->PlayAnimation(CLOSE);
  if (GetPhaseTime() > PENGUIN_TIME) SetPhase(PHASE_WAIT);
}

// Paddles

int32_t FlipperGimmick::GetSide() const { return GetID() == RIGHT_FLIPPER_ID ? 1 : GetID() == LEFT_FLIPPER_ID ? -1 : 0; }

void FlipperGimmick::OnUpdateRotation() {
  GimmickObject::OnUpdateRotation();
  // The body has to follow the shown rotation, since Kick takes the paddle's corners from it.
  if (f_rigidBody != nullptr) f_rigidBody->body().SetRotation(GetRotation() + GetRotationOffset());
}

// A strike runs from PHASE_MOVE through PHASE_RETURN back to PHASE_WAIT: 8 ticks of swing, a hold
// until tick 30 of the return phase, then 15 ticks back. Both angles are worked out from
// f_restAngle, so strikes do not add up.
void FlipperGimmick::OnUpdate() {
  GimmickObject::OnUpdate();
  const auto turn = [this](float angle, int32_t time) {
    MoveRotation({0, angle, 0}, {.time = time, .mode = Interpolation::Mode::Add});
  };
  if (GetPhase() == PHASE_MOVE) {
    if (GetPhaseTime() == 0) turn(f_restAngle + STRIKE_ANGLE * static_cast<float>(GetSide()), STRIKE_TIME);
    else if (!IsRotationMoving()) SetPhase(PHASE_RETURN);
  } else if (GetPhase() == PHASE_RETURN) {
    if (GetPhaseTime() == STRIKE_WAIT_TIME) turn(f_restAngle, RETURN_TIME);
    else if (GetPhaseTime() > STRIKE_WAIT_TIME && !IsRotationMoving()) SetPhase(PHASE_WAIT);
  }
}

void FlipperGimmick::Strike() {
  // A paddle that is already swinging or returning cannot be set off anew by its own hits.
  if (GetPhase() != PHASE_WAIT) return;
  for (const auto& object : Playing().gimmick->GetGimmickObjects()) {
    // A pairing number of -1 means no partner, and then only this paddle moves. The type test is
    // also what makes the cast below valid.
    const bool paired = object != nullptr && object->info().type == Define::GimmickType::Flipper && object->IsReady() &&
                        state().pairingNo != -1 && object->state().pairingNo == state().pairingNo;
    if (!paired && object.get() != this) continue;
    // From now on hits by characters no longer set this paddle off, while the ball still can.
    static_cast<FlipperGimmick&>(*object).f_movable = false;
    object->SetPhase(PHASE_MOVE);
  }
}

float FlipperGimmick::CalcReach(const Contact& collision) const {
  // At a distance of 7 the reach is 5; within 2 it is 0, and the kick has no force.
  return std::max(Ground::Distance(collision.position, GetPosition()) - KICK_REACH_MIN, 0.0f);
}

/// Away from the side that strikes. What stands behind the paddle feels nothing.
void FlipperGimmick::Kick(FieldObject& piece, const Contact& collision, float power) const {
  const RigidBody& body = f_rigidBody->body();
  // Outside PHASE_MOVE nothing is kicked, which is why the hit handlers call Strike first. The
  // vertex test guards the tip's index.
  if (GetPhase() != PHASE_MOVE || GetSide() == 0 || body.shape.vertexNum <= TIP_VERTEX) return;
  const Vector3 pivot = PlaceVertex(body, PIVOT_VERTEX), tip = PlaceVertex(body, TIP_VERTEX);
  // The sign of the cross product's height tells the side: for a paddle pointing along +z, a piece
  // towards +x gives a positive value and stands on the right.
  const bool right = Vector3::Cross(tip - pivot, piece.GetPosition() - pivot).y > 0;
  if (right != (GetSide() > 0)) return;
  const float angle = body.rotation.y + KICK_ANGLE * static_cast<float>(GetSide());
  piece.GetRigidBody()->AddHalfForce(Vector3(Mathf::Sin(angle), 0, Mathf::Cos(angle)) * power);
}

void FlipperGimmick::OnHitBall(Ball& ball, const Contact& collision) {
  Playing().game->ballPlay->CancelDribble(&ball, true, RigidBodyType::Dynamic);
  ball.SetGuideEffectType(Ball::GuideEffectType::Default);
  Strike();
  // A hit at distance 7 gives -10, and from distance 12 on the power stays at -20.
  Kick(ball, collision, KICK_POWER * std::min(CalcReach(collision), KICK_REACH_MAX));
}

void FlipperGimmick::OnHitCharacter(Character& character, const Contact& collision) {
  Playing().game->ballPlay->CancelDribble(&character, true, RigidBodyType::Dynamic);
  Playing().ball->SetGuideEffectType(Ball::GuideEffectType::Default);
  if (f_movable) Strike();
  // At the tip they feel all of it.
  const float reach = CalcReach(collision);
  // Beyond a reach of 8 the power jumps to the full -20, where the ball's would still grow evenly.
  // A reach of 7 gives -14.
  Kick(character, collision, KICK_POWER * (reach > KICK_REACH_MAX - 2 ? KICK_REACH_MAX : reach));
}

}  // namespace Orvane
