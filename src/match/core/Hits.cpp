/*
 * Turns contacts of the physics into match state: hit counters, first hits, passes, and reactions
 * such as standing firm, shooting out of a dribble or dropping into a hole. Bodies are first
 * traced to the objects that own them; those without an owner, such as lines, are told apart by
 * the body itself. `Count` enters both partners of a contact, whereas `LookAhead` lets just the
 * `myself` side react. The power sum serves to weigh two characters that collide.
 */
#include "match/core/Hits.h"

#include "framework/Mathf.h"
#include "match/core/Dribbles.h"
#include "match/core/MovePower.h"
#include "match/core/PitchAreas.h"

namespace Orvane {

namespace {

bool IsItem(const MatchState& state, ObjectNo no) {
  // The number is checked first because the gimmick slot may be read just for a gimmick.
  if (!IsGimmickNo(no)) return false;
  const Define::GimmickType type = state.gimmick(no).type;
  return type == Define::GimmickType::Item || type == Define::GimmickType::FixedItem;
}

ObjectNo OwnerOf(const MatchState& state, BodyNo body) { return state.physics[body].owner; }

}  // namespace

int32_t Rules::CalcCharacterPower(const CharacterState& character) {
  using ValueType = CharacterParam::ValueType;
  const CharacterParam& param = character.param;
  int32_t power = 0;
  for (int32_t i = 0; i < CharacterState::OWN_MOVE_NUM; ++i) {
    const UsableMove& move = character.moves[i];
    // Each move is rounded before it is added: two of 10.4 give 20, not 21. A slot with ID -1 is
    // empty.
    if (move.ID != -1) power += Mathf::RoundToInt(Powers::CalcBasePower(character, move));
  }
  // Sums everything from `GP` to `StepPointCatch`, both included, so a value added between them in
  // the enum joins the power.
  for (int32_t value = +ValueType::GP; value <= +ValueType::StepPointCatch; ++value) power += param.values[value];
  return power;
}

bool Hits::Count(MatchState& state, const Contact& collision) {
  const BodyNo ground = state.pitch.ground;
  if (collision.opponent == ground || collision.myself == ground) return false;
  const ObjectNo a = OwnerOf(state, collision.opponent), b = OwnerOf(state, collision.myself);
  // Touching the ground or an item is no reflection, and false tells the caller that nothing was
  // entered.
  if (IsItem(state, a) || IsItem(state, b)) return false;
  for (const auto& [self, other] : {std::pair{a, b}, {b, a}}) {
    // A partner without an owner has no counters, but the other one still counts: a ball that
    // meets a line gets one reflection more and `NO_OBJECT` as its hit object.
    if (self == NO_OBJECT) continue;
    state.object(self).hitObject = other;
    ++state.object(self).reflectCount;
  }
  return true;
}

void Hits::EnterFirstHit(MatchState& state, const Contact& collision) {
  const ObjectNo self = OwnerOf(state, collision.myself), other = OwnerOf(state, collision.opponent);
  if (self == NO_OBJECT) return;
  HitRigidBodyType type = HitRigidBodyType::None;
  if (other == BALL_NO) type = HitRigidBodyType::Ball;
  else if (IsCharacterNo(other)) type = HitRigidBodyType::Character;
  else if (IsGimmickNo(other)) type = IsItem(state, other) ? HitRigidBodyType::Item : HitRigidBodyType::Gimmick;
  else if (Pitch::Has(state.pitch.lines, collision.opponent)) type = HitRigidBodyType::Line;
  PitchObject& object = state.object(self);
  // An item fills `firstHitAll` but leaves `firstHit` open: item first, then ball, gives `Item`
  // there and `Ball` here. Contacts that stay `None` leave both open for the next one.
  if (object.firstHit == HitRigidBodyType::None && type != HitRigidBodyType::Item) object.firstHit = type;
  if (object.firstHitAll == HitRigidBodyType::None) object.firstHitAll = type;
}

void Hits::UpdateHitBall(MatchState& state, CharacterNo no) {
  const RigidBody* ball = state.BodyOf(BALL_NO);
  // While the ball jumps the character is not put on the hit list, but it still becomes the last
  // one hit below.
  if (ball == nullptr || !ball->isJumping) state.ball.AddHitList(no);
  if (no == state.turn.played) state.ball.passed = true;
  state.ball.lastHitCharacter = no;
}

void Hits::UpdateHitGimmick(MatchState& state, ObjectNo gimmick) {
  if (!IsItem(state, gimmick) && state.gimmick(gimmick).type != Define::GimmickType::Point) ++state.ball.numHitGimmicks;
}

void Hits::StandFirm(MatchState& state, CharacterNo no, CharacterNo other) {
  const CharacterState& character = state.character(no);
  // With a rate of 0.8 against a power of 1000, 800 is enough to stand. The body then loses its
  // velocity and becomes static, so the collision does not push it away.
  if (state.rules.IsProhibition(Define::Prohibition::CharacterCollisionEndurePower) ||
      static_cast<float>(Rules::CalcCharacterPower(character)) <
          character.collisionEndurePowerRate * static_cast<float>(Rules::CalcCharacterPower(state.character(other)))) {
    return;
  }
  RigidBody& body = *state.BodyOf(no);
  body.ResetVelocity();
  body.type = RigidBodyType::Static;
}

bool Hits::IsRunningAtGoal(const MatchState& state, CharacterNo no) {
  return state.character(no).dribbling && Areas::IsRunningAtGoal(state.pitch, *state.BodyOf(no));
}

void Hits::ShootFromDribble(MatchState& state, CharacterNo no) {
  RigidBody &body = *state.BodyOf(no), &ball = *state.BodyOf(BALL_NO);
  // The force is taken before the velocities are reset, or it would be zero. A run at 10 with a
  // rate of 1.5 gives the ball a force of 15.
  const engine::Vector3 force = body.velocity * state.character(no).dribbleShootRate;
  body.ResetVelocity();
  ball.ResetVelocity();
  Physics::AddForce(state, state.object(BALL_NO).body, force, 1);
}

bool Hits::EnterCornerHole(MatchState& state, ObjectNo hole) {
  const RigidBody* ball = state.BodyOf(BALL_NO);
  const RigidBody* body = state.BodyOf(hole);
  // The ball drops in just from the second turn change on, after at most two reflections and at a
  // speed of at least 1.
  if (ball == nullptr || body == nullptr || state.rules.IsProhibition(Define::Prohibition::Penguin) ||
      state.turn.turnChangeCount < 2 || state.object(BALL_NO).reflectCount > 2 || ball->velocity.Length() < 1) {
    return false;
  }
  state.ball.hitPenguin = true;
  return true;
}

void Hits::LookAhead(MatchState& state, const Contact& collision) {
  // First hits are entered for all kinds of objects, before the reactions below can move or stop
  // anything.
  EnterFirstHit(state, collision);
  const ObjectNo self = OwnerOf(state, collision.myself), other = OwnerOf(state, collision.opponent);
  if (self == BALL_NO) {
    if (IsGimmickNo(other)) UpdateHitGimmick(state, other);
    else if (other == NO_OBJECT && Pitch::Has(state.pitch.lines, collision.opponent)) ++state.ball.numHitLines;
  } else if (IsCharacterNo(self)) {
    if (other == BALL_NO) UpdateHitBall(state, self);
    else if (IsCharacterNo(other) && other == state.turn.played && state.character(other).team != state.character(self).team)
      StandFirm(state, self, other);
    else if (Pitch::Has(state.pitch.penaltySensors, collision.opponent) && IsRunningAtGoal(state, self)) {
      // Read before the dribble is cancelled, so that the shot depends on who held the ball during
      // the run.
      const bool held = state.character(self).holdsBall;
      Dribbles::Cancel(state, self);
      if (held) ShootFromDribble(state, self);
    }
  } else if (IsGimmickNo(self) && (other == BALL_NO || IsCharacterNo(other))) {
    GimmickState& gimmick = state.gimmick(self);
    // The first object to touch an item stays entered; later ones do not replace it.
    if (IsItem(state, self) && gimmick.firstHitObject == NO_OBJECT) gimmick.firstHitObject = other;
    if (gimmick.type == Define::GimmickType::Hole && other == BALL_NO && EnterCornerHole(state, self)) {
      // The ball jumps to halfway between the hole and the centre: from a hole at 20, 36 to 10,
      // 18.
      Physics::JumpToPosition(state, collision.opponent, state.physics[collision.myself].position / 2, true, true);
    }
  }
}

}  // namespace Orvane
