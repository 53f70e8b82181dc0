/*
 * Ties an object on the pitch to its slot in the match state and to its physics body. JoinMatch
 * connects the three, and LeaveMatch undoes it. The setters store a value and then call an update
 * hook, so tweens and hops go through them as well. An update runs the phase hooks, then the
 * tweens, then the hop; the late update calls the physics hooks while the object is synced. A
 * contact of the body ends in at most one hook, chosen by who owns the other body.
 */
#include "match/play/FieldObject.h"

#include "assets/SoundPlayers.h"
#include "framework/GameState.h"
#include "framework/Mathf.h"
#include "match/core/Ground.h"
#include "match/core/Hits.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/gimmicks/GimmickObject.h"
#include "match/play/Match.h"

#include "engine/World.h"
#include "engine/Wrap.h"

#include <algorithm>

namespace Orvane {

using engine::Vector3;

namespace {

/// The channels that have played the last hits.
struct HitChannels {
  std::array<int32_t, 2> channels{-1, -1};
};

Vector3 ToHundredths(const Vector3& v) {
  // Passes through a whole number of hundredths: 1.25 becomes 125 and comes back as 1.25, while
  // anything finer is lost.
  const auto fit = [](float c) { return static_cast<float>(engine::Wrap::To(c * 100)) / 100; };
  return {fit(v.x), fit(v.y), fit(v.z)};
}

}  // namespace

FieldObject::~FieldObject() {
  // A game that starts anew in the middle of a match runs no hooks of the end, and the next match would meet their bodies.
  if (f_parentObject != nullptr) f_parentObject->scene().Destroy(f_parentObject);
  // After LeaveMatch the number is NO_OBJECT and nothing is left to clear. Otherwise only the
  // pointer goes, and the numbers in the state stay.
  if (f_no != NO_OBJECT) RunningMatch::GetInstance().objects[static_cast<size_t>(f_no)] = nullptr;
}

void FieldObject::OnAwake() { SetName("FieldObject"); }

void FieldObject::OnUpdate() {
  const bool first = GetPhaseTime() == 0;
  if (GetPhase() == PHASE_KILL) first ? OnKill() : OnKilling();
  else if (GetPhase() == PHASE_LOAD) first ? OnLoad() : OnLoading();
  UpdateMove();
  UpdateJump();
}

void FieldObject::OnLateUpdate() {
  if (f_rigidBody == nullptr || !object().synced) return;
  OnUpdatePositionPhysics();
  OnUpdateRotationPhysics();
}

void FieldObject::OnDestroy() {
  // Comes first because LeaveMatch still writes to the body.
  LeaveMatch();
  if (f_parentObject != nullptr) f_parentObject->scene().Destroy(f_parentObject);
}

void FieldObject::SetData(int32_t fieldObjectID) {
  f_ID = fieldObjectID;
  SetPhase(PHASE_LOAD);
}

void FieldObject::JoinMatch(ObjectNo no) {
  RunningMatch& match = RunningMatch::GetInstance();
  f_object.LendTo(match.state.object(no));
  f_no = no;
  match.objects[static_cast<size_t>(no)] = this;
  // Without a body only the slot and the pointer are set. With one, body and slot name each other,
  // and OnCollisionStay finds the object through that owner.
  if (f_rigidBody == nullptr) return;
  f_rigidBody->body().owner = no;
  object().body = f_rigidBody->no();
}

void FieldObject::LeaveMatch() {
  if (f_no == NO_OBJECT) return;
  RunningMatch& match = RunningMatch::GetInstance();
  // The loan ends before the slot is cleared, so that the clearing does not fall on numbers still
  // in use here.
  f_object.TakeBack();
  match.state.object(f_no) = {};
  match.objects[static_cast<size_t>(f_no)] = nullptr;
  f_no = NO_OBJECT;
  if (f_rigidBody != nullptr) f_rigidBody->body().owner = NO_OBJECT;
}

void FieldObject::SetPosition(const Vector3& position) {
  object().position = position;
  // While not synced, as during a hop, the body stays where it is and only the object's own pose
  // moves.
  if (f_rigidBody != nullptr && object().synced) f_rigidBody->body().position = position;
  OnUpdatePosition();
}
void FieldObject::SetPositionOffset(const Vector3& offset) {
  f_positionOffset = offset;
  OnUpdatePosition();
}
void FieldObject::SetRotation(const Vector3& rotation) {
  // Unlike the position, the rotation is not handed to the body here.
  object().rotation = rotation;
  OnUpdateRotation();
}
void FieldObject::SetRotationOffset(const Vector3& offset) {
  f_rotationOffset = offset;
  OnUpdateRotation();
}
void FieldObject::SetScale(const Vector3& scale) {
  f_scale = scale;
  OnUpdateScale();
}
void FieldObject::SetScaleOffset(const Vector3& offset) {
  f_scaleOffset = offset;
  OnUpdateScale();
}
void FieldObject::FitPositionAndRotation() {
  SetPosition(ToHundredths(GetPosition()));
  SetRotation(ToHundredths(GetRotation()));
}

void FieldObject::MovePosition(const Vector3& position, const MoveTiming& timing) {
  // When the tween does not take the move, the target is set at once.
  if (!f_tweens[0].Move(GetPosition(), position, timing)) SetPosition(position);
}
void FieldObject::MoveRotation(const Vector3& rotation, const MoveTiming& timing) {
  if (!f_tweens[1].Move(GetRotation(), rotation, timing)) SetRotation(rotation);
}
void FieldObject::UpdateMove() {
  if (f_tweens[0].Update()) SetPosition(f_tweens[0].GetProgress());
  if (f_tweens[1].Update()) SetRotation(f_tweens[1].GetProgress());
}

void FieldObject::Jump(float jumpPower) {
  f_jumpPower = jumpPower;
  // 0 marks a hop about to begin, -1 none. The next UpdateJump takes the object off its body.
  f_jumpTime = 0;
}
void FieldObject::UpdateJump() {
  if (f_jumpTime < 0) return;
  if (f_jumpTime == 0) object().synced = false;
  // Half a sine wave: with a power of 10, tick 1 gives about 3.4, ticks 4 and 5 about 9.8, and
  // tick 9 reaches 180 degrees and ends the hop. A power of 0 or less ends it at the first tick.
  float height = Mathf::Sin(20.0f * static_cast<float>(++f_jumpTime)) * f_jumpPower;
  if (height <= 0) {
    height = 0;
    f_jumpTime = -1;
    object().synced = true;
  }
  SetPositionOffset({f_positionOffset.x, height, f_positionOffset.z});
}

void FieldObject::LookAtFieldObject(const FieldObject& fieldObject) { LookAtPosition(fieldObject.GetPosition()); }
void FieldObject::LookAtPosition(const Vector3& position) { SetRotation({0, Ground::Angle(GetPosition(), position), 0}); }
// Needs a body, as the direction is that of its velocity.
void FieldObject::LookAtMoveDirection() { SetRotation({0, Ground::Angle({}, f_rigidBody->body().velocity), 0}); }

const Vector3& FieldObject::GetBodyPosition() const {
  return f_rigidBody == nullptr ? GetPosition() : f_rigidBody->body().position;
}
float FieldObject::CalcDistanceTo(const Vector3& position) const {
  return Ground::Distance(GetBodyPosition(), position);
}
float FieldObject::CalcAngleFrom(const Vector3& position) const { return Ground::Angle(position, GetBodyPosition()); }
float FieldObject::CalcAngleTo(const Vector3& position) const { return Ground::Angle(GetBodyPosition(), position); }

void FieldObject::SetHitFieldObject(const FieldObject* fieldObject) { object().hitObject = ToNo(fieldObject); }
FieldObject* FieldObject::GetHitFieldObject() const { return ToFieldObject(object().hitObject); }

void FieldObject::OnCollisionStay(const Contact& collision) {
  if (f_rigidBody == nullptr) return;
  MatchState& match = Match();
  // Recorded before the choice below, so contacts that reach no hook count as well.
  Hits::EnterFirstHit(match, collision);
  const ObjectNo other = match.physics[collision.opponent].owner;
  FieldObject* hit = ToFieldObject(other);
  const bool synced = object().synced;
  // The owner's number tells the type, which is what makes the static casts below valid. Lines and
  // penalty sensors are looked at only when no ball, character or gimmick was found.
  if (hit != nullptr && other == BALL_NO) {
    Ball& ball = static_cast<Ball&>(*hit);
    synced ? OnHitBall(ball, collision) : OnHitBallAsync(ball, collision);
  } else if (hit != nullptr && IsCharacterNo(other)) {
    Character& character = static_cast<Character&>(*hit);
    synced ? OnHitCharacter(character, collision) : OnHitCharacterAsync(character, collision);
  } else if (hit != nullptr && IsGimmickNo(other)) {
    GimmickObject& gimmick = static_cast<GimmickObject&>(*hit);
    synced ? OnHitGimmick(gimmick, collision) : OnHitGimmickAsync(gimmick, collision);
  } else if (ZqRigidBody* line = RunningMatch::GetInstance().rigidBodies[static_cast<size_t>(collision.opponent)];
             line != nullptr && Pitch::Has(match.pitch.lines, collision.opponent)) {
    synced ? OnHitLine(*line, collision) : OnHitLineAsync(*line, collision);
  } else if (Pitch::Has(match.pitch.penaltySensors, collision.opponent)) {
    synced ? OnEnterPenaltyArea(collision) : OnEnterPenaltyAreaAsync(collision);
  }
}

void FieldObject::PlayHitSe(Define::SE se) {
  for (int32_t& channel : GameState<HitChannels>().channels) {
    // If both channels are busy, the sound is dropped.
    if (SOUND::SE().IS_PLAYING(channel)) continue;
    channel = SOUND::SE().PLAY(se);
    return;
  }
}

bool FieldObject::IsNewHit(const Contact& collision) {
  constexpr int64_t APART_TIME = 8;
  const int64_t now = engine::World::Current().clock().tickCount();
  const auto known = std::ranges::find(f_shownHits, collision.opponent, &ShownHit::opponent);
  // Last met at tick 100, an opponent is still the same hit at 108 and a new one at 109.
  const bool isNew = known == f_shownHits.end() || now - known->lastTick > APART_TIME;
  ShownHit& hit = known != f_shownHits.end() ? *known : *std::ranges::min_element(f_shownHits, {}, &ShownHit::lastTick);
  // Asking also records. The time is renewed even when the hit is not new, so an unbroken rattle
  // stays one hit however long it lasts. Entries not used yet have tick -1 and are taken first.
  hit = {collision.opponent, now};
  return isNew;
}

}  // namespace Orvane
