/*
 * Advances a match by one sub-step: finds contacts, turns them into pushes, then moves, slows,
 * bounces and fences in the bodies. Meet enters a record for each side of a contact, CollectMove
 * gathers a body's records into shiftPosition and moveVector, ApplyMove turns these into place and
 * velocity, and ApplyEnvironment carries the body on. Step builds a new Stepper each time, so what
 * must outlast a sub-step is kept in the match state. Friction counts, flight counts and the curve
 * of a shot advance in sub-step 0 of a tick only.
 */
#include "framework/Mathf.h"
#include "match/core/Contacts.h"
#include "match/core/Ground.h"
#include "match/core/Hits.h"
#include "match/core/PitchAreas.h"
#include "match/core/Searches.h"

#include "engine/Wrap.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using Define::ParamType;
using engine::Quaternion;
using engine::Vector3;

namespace {

constexpr float MAX_SPEED = 300;
constexpr float SHIFT_POSITION_MAX = 5, SHIFT_INTERPOLATION_SIZE = 0.5f;
/// Only keepers are kept in by the penalty areas' walls: their mask tells them.
constexpr uint32_t KEEPER_MASK = 1u << BodyGroups::SPECIAL_DRIBBLER | 1u << BodyGroups::CARRIED_BALL | 1u << BodyGroups::CORNER_HOLE;
/// A side-line jump waits one sub-step, then the ball is lofted.
constexpr int32_t SIDE_LINE_JUMP_COUNT = 30;

bool IsBall(const RigidBody& body) { return body.gameType == RigidBodyGameType::Ball; }
bool IsSphere(const RigidBody& body) { return body.shape.kind == CollisionShapeKind::Sphere; }
Vector3 Side(const Vector3& v) { return {v.z, 0, -v.x}; }

/// One sub-step. Contacts lie in one list; each body strings its own together.
class Stepper {
 public:
  Stepper(MatchState& state, int32_t updateCount, ContactListener* listener, StepEvents* events)
      : f_state(state), f_physics(state.physics), f_first(updateCount == 0), f_listener(listener), f_events(events) {
    f_pulledRate = static_cast<float>((*state.defines)[ParamType::SelectedCharacterHeavyRate]);
    f_ballRate = static_cast<float>((*state.defines)[ParamType::BallHeavyRate]);
  }

  void Run() {
    Begin();
    SearchCollision();
    FindPlaying();
    // Pushes are collected for all before any is applied. Were these two loops one, the second
    // body of a hit would reckon with the first one's new velocity.
    ForMovers([this](BodyNo no) { CollectMove(no); });
    ForMovers([this](BodyNo no) { ApplyMove(f_physics[no]); });
    ForMovers([this](BodyNo no) { ApplyEnvironment(no); });
  }

 private:
  static constexpr int32_t RECORD_MAX = 512;
  static constexpr int16_t NONE = -1;

  // Plain numbers: nothing of these lists is set before it is used.
  struct Record {
    float x, y, z, biteDistance;
    BodyNo opponent;
    int16_t next;
  };

  bool real() const { return f_listener != nullptr; }
  bool Responds(const RigidBody& body) const { return body.simulated && (real() || body.effective); }

  /// Does it for whoever may move, in the order of all. In a real step that is everybody: what hears of a contact may add
  /// bodies, or turn a wall into something that moves.
  template <class F>
  void ForMovers(F f) {
    for (int32_t i = 0; i < (real() ? f_physics.count : f_moverNum); ++i) f(real() ? f_physics.order[i] : f_movers[i]);
  }

  void Begin() {
    // All places are emptied: what hears of a contact may add bodies.
    f_firstRecord.fill(NONE);
    f_lastRecord.fill(NONE);
    if (real()) f_placed.fill({});
    for (int32_t i = 0; i < f_physics.count; ++i) {
      const BodyNo no = f_physics.order[i];
      RigidBody& body = f_physics[no];
      body.hitCount = 0;
      body.done = false;
      body.shiftPosition = body.moveVector = {};
      if (body.type != RigidBodyType::Static) f_movers[f_moverNum++] = no;
      if (body.simulated) PlaceShape(body, f_placed[no]);
    }
  }

  void SearchCollision() {
    ForMovers([this](BodyNo a) {
      const RigidBody& body = f_physics[a];
      // Static and Kinematic2 bodies do not look for others, but others find them. Two dynamic
      // bodies come up twice, once from each side; `done` in Meet stops the second time.
      if (!Responds(body) || body.type == RigidBodyType::Static || body.type == RigidBodyType::Kinematic2) return;
      for (int32_t j = 0; j < f_physics.count; ++j) {
        const BodyNo b = f_physics.order[j];
        // Somewhat wider than the shapes: the exact test decides. A body that has lost its place is near nobody.
        const PlacedShape &placedA = f_placed[a], &placedB = f_placed[b];
        if (a != b && f_physics[b].simulated &&
            std::fabs(placedA.position.x - placedB.position.x) <= placedA.halfX + placedB.halfX + 0.01f &&
            std::fabs(placedA.position.z - placedB.position.z) <= placedA.halfZ + placedB.halfZ + 0.01f) {
          Meet(a, b);
        }
      }
    });
  }

  void Meet(BodyNo a, BodyNo b) {
    RigidBody &first = f_physics[a], &second = f_physics[b];
    Touch touch;
    if (!CanTouch(first, second) || !TestTouch(first, f_placed[a], second, f_placed[b], touch)) return;
    // Wakes a struck body in a look-ahead, so that it is pushed in this same sub-step and can meet
    // others from then on.
    second.effective = true;
    // A body tells of one contact in a sub-step, but walls always push a character.
    const bool known = first.done;
    if (known && !(f_placed[a].kind == CollisionShapeKind::Capsule && f_placed[b].kind == CollisionShapeKind::Box)) return;

    Contact mine{b, a, touch.position, touch.normal, {}, touch.biteDistance};
    // A forced normal replaces the tested one: the first body is pushed against its own, or else
    // along the other's. The opponent's contact gets the opposite direction, so the two part.
    if (first.forceNormalVector != Vector3()) mine.normal = -first.forceNormalVector.Normalized();
    else if (second.forceNormalVector != Vector3()) mine.normal = second.forceNormalVector.Normalized();
    const Vector3 mean = (first.velocity + second.velocity) / 2;
    mine.relativeVelocity = {mean.x, 0, mean.z};
    Contact theirs{a, b, touch.opponentPosition, -mine.normal, mine.relativeVelocity, touch.biteDistance};
    Enter(mine);
    Enter(theirs);
    if (known) return;
    // Bodies that stay in touch are announced once; ApplyEnvironment forgets the partner after a
    // sub-step without a hit. The records are entered before the call, so the response works with
    // the normal found here.
    if (first.lastHitRigidBody != b) {
      if (real()) {
        f_listener->OnContact(mine, theirs);
      } else {
        Hits::Count(f_state, mine);
        Hits::LookAhead(f_state, mine);
        Hits::LookAhead(f_state, theirs);
      }
    }
    first.done = second.done = true;
    first.lastHitRigidBody = b;
    second.lastHitRigidBody = a;
  }

  void Enter(const Contact& contact) {
    // A full list drops the contact from the response, though it is still announced.
    if (f_recordNum == RECORD_MAX) return;
    const int16_t no = static_cast<int16_t>(f_recordNum++);
    f_records[no] = {contact.normal.x, contact.normal.y, contact.normal.z, contact.biteDistance, contact.opponent, NONE};
    // Appends to the body's own chain: with records 10 and then 13, f_firstRecord holds 10 and
    // record 10 points to 13. The old last number must be read before it is overwritten.
    int16_t& last = f_lastRecord[contact.myself];
    (last == NONE ? f_firstRecord[contact.myself] : f_records[last].next) = no;
    last = no;
  }

  // Response

  /// After the contacts: one of them may have begun or ended a dribble.
  void FindPlaying() {
    const CharacterNo dribbler = f_state.turn.dribbled;
    f_dribbling = dribbler >= 0 && f_state.character(dribbler).dribbling;
    // Without an active team or a selected character f_selected stays NO_BODY, and then no
    // side-line jump can happen.
    if (f_state.turn.activeTeam == GameTeam::None) return;
    const CharacterNo selected = f_state.side(f_state.turn.activeTeam).selectedCharacter;
    if (selected >= 0) f_selected = f_state.object(selected).body;
  }

  void CollectMove(BodyNo no) {
    RigidBody& body = f_physics[no];
    if (!Responds(body) || (body.type != RigidBodyType::Dynamic && body.type != RigidBodyType::Kinematic)) return;
    // Outside a flight this counts sub-steps, not ticks. JumpOffSideLine sets 30 further down, the
    // next sub-step makes it 29 here, and ApplyEnvironment then lofts the ball.
    if (body.throwInCount >= 1 && !body.isJumping) --body.throwInCount;
    for (int16_t i = f_firstRecord[no]; i != NONE; i = f_records[i].next) {
      const Record& record = f_records[i];
      RigidBody& other = f_physics[record.opponent];
      if (body.type == RigidBodyType::Kinematic && other.type != RigidBodyType::Kinematic2) continue;
      // Each contact refreshes a sphere's roll: a reduceCount of 20 falls to 10, and friction
      // takes less from it.
      if (IsSphere(body)) body.reduceCount /= 2;
      if (other.affected) Respond(body, other, record);
    }
  }

  void Respond(RigidBody& h, RigidBody& l, const Record& record) {
    const Vector3 stored(record.x, record.y, record.z), n = stored.Normalized();
    const float speed = h.velocity.Length(), otherSpeed = l.velocity.Length();
    float mh = h.mass, ml = l.mass;
    AdjustMasses(h, l, speed, otherSpeed, mh, ml);
    h.angularVelocity = {};

    // Called even if no shift follows, as it also marks the first shot. With equal masses and a
    // bite of 0.15 this body shifts by (0.15 + 0.05) * 0.5 = 0.1; the 0.05 leaves a gap.
    const float rate = CalculateImpactRate(h, l);
    if (h.reduceMode != ReduceMode::Caught) h.shiftPosition += n * (record.biteDistance + 0.05f) * rate;
    const float shiftMax = h.shiftInterpolation || l.shiftInterpolation ? SHIFT_INTERPOLATION_SIZE : SHIFT_POSITION_MAX;
    const float shift = h.shiftPosition.Length();
    if (shift > shiftMax) h.shiftPosition *= shiftMax / shift;

    float m = speed, o = otherSpeed;
    if (m == 0) m = o * (l.correctedFriction() + f_physics.floorFriction) * 0.5f;
    if (o == 0) o = m * (h.correctedFriction() + f_physics.floorFriction) * 0.5f;
    // n points where this body is pushed, so g is the cosine of its run into the other: 1 head-on,
    // 0 along the side, negative when moving away. f is the same for the other's run at this body.
    // G prefers the own run, and U falls back to -G when f is 0.
    const float g = m > 0 ? -(n.x * h.velocity.x + n.z * h.velocity.z) / m : 0;
    const float f = o > 0 ? (n.x * l.velocity.x + n.z * l.velocity.z) / o : 0;
    const float G = g != 0 ? g : f, F = g != 0 ? f : std::fabs(f), U = F != 0 ? F : -G;

    JumpOffSideLine(h, l, speed);
    if (real() && IsBall(h)) SpinBall(h, l, stored);

    const float restitution = (h.restitution + l.restitution) * 0.5f;
    float k;
    if (l.type != RigidBodyType::Dynamic) {
      // A wall without restitution stops the body dead. hitCount is not raised, so this contact
      // adds no velocity in ApplyMove, but the shift out of the wall stays.
      if (l.restitution == 0) {
        h.velocity = {};
        return;
      }
      if (h.moveVector == Vector3()) {
        // Takes back the speed into the wall: 10 head-on gives a push of 10 along n.
        h.moveVector = n * G * m;
      } else {
        // Where a push is already there, the wall adds no hit: the count goes down here and up
        // again below, so ApplyMove does not divide by one more.
        h.moveVector *= 0.75f;
        --h.hitCount;
      }
      h.reduceCount = 0;
      k = restitution;
    } else {
      // Take a body at 10 along +x against a resting one of equal mass, with a borrowed speed of 1
      // and restitution 1: n is (-1, 0, 0), G is 1, U is -1 and r is 0.5. o becomes -9, the first
      // push is 5 along n, o grows to -13.5, and k of -0.5 adds 6.75. The body gets 11.75 along n
      // and leaves at -1.75 before friction.
      const float r = ml / (ml + mh);
      o -= m;
      if (h.moveVector == Vector3()) {
        h.moveVector = n * G * m * r;
        o *= 1.5f;
      }
      k = U * r * restitution;
    }
    h.moveVector += n * o * k;
    ++h.hitCount;
  }

  /// What was flicked is heavier the faster it is, and so is whoever does not play with the selected character.
  void AdjustMasses(const RigidBody& h, const RigidBody& l, float speed, float otherSpeed, float& mh, float& ml) const {
    if (f_dribbling) return;
    // Against a ball neither mass changes. Against another kind a pulled body weighs more with its
    // speed: mass 1 at speed 100 and a rate of 2 becomes 1 + 0.5 * 2 = 2.
    if (h.isPulled) {
      if (IsBall(l)) return;
      if (f_physics.ohajikiMode && IsBall(h)) mh *= 100;
      else if (h.gameType != l.gameType) mh += mh * speed / 200 * f_pulledRate;
    } else if (l.isPulled) {
      if (IsBall(h)) return;
      if (f_physics.ohajikiMode && IsBall(l)) mh *= 100;
      else if (h.gameType != l.gameType) ml += ml * otherSpeed / 200 * f_pulledRate;
    } else if (f_selected != NO_BODY) {
      const RigidBodyGameType selected = f_physics[f_selected].gameType;
      if (l.gameType != selected) mh += mh * speed / 100 * f_ballRate;
      else if (h.gameType != selected) ml += ml * otherSpeed / 100 * f_ballRate;
    }
  }

  /// The first body's share of moving out of the way.
  float CalculateImpactRate(RigidBody& r1, RigidBody& r2) const {
    // What is not Dynamic gives no way, so the other makes the whole shift. Between two dynamic
    // bodies the heavier moves less: masses 1 and 3 share the shift as 0.75 and 0.25.
    if (r2.type != RigidBodyType::Dynamic) return 1;
    if (r1.type != RigidBodyType::Dynamic) return 0;
    float m1 = r1.mass, m2 = r2.mass;
    if (!f_dribbling) {
      if (r1.isPulled) {
        if (IsBall(r2)) r2.isFirstShot = true;
        else m1 *= f_pulledRate + 1;
      } else if (r2.isPulled) {
        if (IsBall(r1)) r1.isFirstShot = true;
        else m2 *= f_pulledRate + 1;
      } else if (r1.isFirstShot) {
        m1 *= f_ballRate + 1;
      } else if (r2.isFirstShot) {
        m2 *= f_ballRate + 1;
      }
    }
    return m2 / (m1 + m2);
  }

  void JumpOffSideLine(RigidBody& ball, const RigidBody& wall, float speed) {
    // Only a sphere that hits a fixed body fast enough, outside the goals and with a crowd near,
    // is lofted. sideLineJumped allows it once until ResetReduceCountAll, and throwInCount keeps
    // out a ball that already flies or waits.
    if ((wall.type != RigidBodyType::Static && wall.type != RigidBodyType::Kinematic2) || !IsSphere(ball) ||
        ball.throwInCount != 0 || ball.sideLineJumped ||
        speed < static_cast<float>((*f_state.defines)[ParamType::ThrowInVelocity]) ||
        f_state.rules.IsProhibition(Define::Prohibition::FlyPass) || !ExistsMedalsInNear(ball) ||
        Areas::IsInGoal(f_state, ball.position, true)) {
      return;
    }
    ball.sideLineJumped = true;
    // Near an edge the landing point is moved 3 inward: an x of 22 becomes 19, and -22 becomes
    // -19.
    Vector3& landing = f_physics.landingPoint = ball.position;
    if (std::fabs(landing.x) > 21) landing.x -= std::copysign(3.0f, landing.x);
    if (std::fabs(landing.z) > 38) landing.z -= std::copysign(3.0f, landing.z);
    f_physics.ballJumping = true;
    ball.throwInCount = SIDE_LINE_JUMP_COUNT;
  }

  bool ExistsMedalsInNear(const RigidBody& ball) const {
    if (f_selected == NO_BODY) return false;
    const float radius = static_cast<float>((*f_state.defines)[ParamType::CrowdedDistance]);
    for (int32_t i = 0; i < f_physics.count; ++i) {
      const BodyNo no = f_physics.order[i];
      const RigidBody& body = f_physics[no];
      if (&body != &ball && no != f_selected && body.type == RigidBodyType::Dynamic &&
          body.shape.kind == CollisionShapeKind::Capsule &&
          Ground::Distance(body.position, ball.position) < radius) {
        return true;
      }
    }
    return false;
  }

  static void SpinBall(RigidBody& ball, const RigidBody& other, const Vector3& normal) {
    const Vector3 sum(ball.velocity.x + other.velocity.x, 0, ball.velocity.z + other.velocity.z);
    const Vector3 direction = sum.Normalized();
    const float turn = Quaternion::FromTo(normal, direction).EulerAngles().y;
    // Normalizing leaves only the sign of the turn, so the strength comes from the next line: a
    // sum of 40 at 60 degrees to a normal of length 1 gives 40 * 0.5 * 0.5 * 0.2 = 2.
    const Vector3 axis = Vector3(0, turn, 0).Normalized();
    ball.AddTorqueNoMove(axis * sum.Length() * 0.5f * std::fabs(Vector3::Dot(direction, normal)) * -0.2f);
  }

  void ApplyMove(RigidBody& body) {
    if (!Responds(body) || body.type != RigidBodyType::Dynamic) return;
    body.position += body.shiftPosition;
    // The end of a Push: at the second count afterMove replaces the velocity, and this sub-step's
    // hits are dropped so that they cannot alter it.
    if (body.pushed && ++body.pushedCount >= 2) {
      body.velocity = body.afterMove;
      body.hitCount = 0;
      body.moveVector = {};
      body.pushed = false;
      SetDirectionToMove(body, true);
    }
    const float move = body.moveVector.Length();
    if (move > 0.01f && body.hitCount >= 1) {
      // Several hits are averaged, not summed. A body struck at rest also gets its powCount from
      // the push: 20 gives 40.
      if (body.velocity == Vector3()) body.powCount = std::clamp(2 * move, 10.0f, 60.0f);
      body.velocity += body.moveVector / static_cast<float>(body.hitCount);
    }
    const float friction = body.correctedFriction();
    // A flying body keeps its speed until Land takes its share.
    if (!body.isJumping) body.velocity *= Physics::CalcSpeedKept(body.reduceCount, f_physics.floorFriction + friction);
    // The spin left by AddTorque turns facing and velocity together and then fades, so a shot
    // curves most at first. A y spin of 10 turns the path by 3 degrees.
    if (f_first) {
      if (body.angularVelocity.Length() > 0.3f) {
        const Quaternion turn = Quaternion::Euler(body.angularVelocity * 0.3f);
        Turn(body, turn);
        body.velocity = turn * body.velocity;
        body.angularVelocity -= body.angularVelocity * friction * f_physics.deltaTime * 10;
      } else {
        body.angularVelocity = {};
      }
      body.angularVelocity *= 0.95f;
    }
    if (body.moveDirectioned && body.hitCount >= 1) SetDirectionToMove(body, false);
  }

  static void Turn(RigidBody& body, const Quaternion& turn) {
    body.rotateQuaternion = turn * body.rotateQuaternion;
    body.rotation = body.rotateQuaternion.EulerAngles();
  }

  static void SetDirectionToMove(RigidBody& body, bool directionForce) {
    const Vector3& v = body.velocity;
    const float speed = v.Length();
    // Below 20 the facing stays unless forced, and below 1 in any case, so a Push that ends in a
    // standstill does not turn the character.
    if ((speed < 20 && !directionForce) || speed < 1) return;
    body.SetRotation({0, Physics::CalcHeading(v), 0});
  }

  // Environment

  void ApplyEnvironment(BodyNo no) {
    RigidBody& body = f_physics[no];
    // Other than in ApplyMove, `effective` is not asked for. A flight that ends in this sub-step
    // falls through and rolls on at once, while one that bounces leaves at the second test.
    if (body.isJumping) {
      Fly(body);
      if (body.type != RigidBodyType::Dynamic) return;
    }
    if (body.type != RigidBodyType::Dynamic || !body.simulated || body.isJumping) return;
    if (real()) Roll(body);

    const float s = body.velocity.x * body.velocity.x + body.velocity.z * body.velocity.z;
    if (s > MAX_SPEED * MAX_SPEED) body.velocity = body.velocity.Normalized() * MAX_SPEED;
    if (f_first && s > 0) ++body.reduceCount;
    if (body.throwInCount == SIDE_LINE_JUMP_COUNT - 1) FlyToAlly(no);
    body.position += body.velocity * (f_physics.ohajikiMode && IsBall(body) ? 2 * f_physics.deltaTime : f_physics.deltaTime);
    // Asked again, because FlyToAlly may just have made the ball Kinematic2.
    if (body.type == RigidBodyType::Dynamic) KeepOnPitch(body);
    if (s < 0.2f) body.velocity = body.angularVelocity = {};
    if (body.hitCount == 0) body.lastHitRigidBody = NO_BODY;
  }

  void Fly(RigidBody& body) {
    body.velocity.y = 0;
    body.position += body.velocity * f_physics.deltaTime;
    if (f_first) --body.throwInCount;
    // The height follows half a sine over the counts left: with throwInMax 12 it starts at 180
    // degrees on the ground, peaks at 6 left with the full throwInHeight, and is back at ballPosY
    // at 0.
    if (body.throwInMax != 0) {
      body.position.y = f_physics.ballPosY + body.throwInHeight * Mathf::Sin(180.0f / static_cast<float>(body.throwInMax) *
                                                                            static_cast<float>(body.throwInCount));
    }
    if (body.throwInCount <= 0) Land(body);

    const float a = Mathf::Atan2(f_physics.ballPosY, body.velocity.Length()) * Mathf::Rad2Deg;
    if (a != 0) Turn(body, Quaternion::AngleAxis(15 / a, Side(body.velocity).Normalized()));
  }

  void Land(RigidBody& body) {
    if (f_events != nullptr) f_events->Add(StepEvents::Type::Landing);
    // Gives back what a jump may have taken: JumpToPositionWithHeight sets Kinematic and nothit,
    // FlyToAlly Kinematic2.
    body.nothit = false;
    body.type = RigidBodyType::Dynamic;
    body.simulated = true;
    if (f_physics.bounds) {
      ++body.boundCount;
      body.velocity *= 0.7f;
      const float speed = body.velocity.Length();
      // A first landing at speed 25 leaves 17.5 and a height of (7.5 + 4.375) * 0.3 = 3.56; with
      // at least 6 counts the body flies again. Otherwise it is set on the ground and rolls.
      body.throwInHeight = (10 * Mathf::Pow(0.75f, static_cast<float>(body.boundCount)) + speed * 0.25f) * 0.3f;
      body.throwInMax = engine::Wrap::To(static_cast<float>(body.throwInMax) * 0.8f);
      body.throwInCount = body.throwInMax;
      if (speed >= 5 && body.throwInMax >= 6 && body.throwInHeight >= 2) return;
    }
    body.position.y = f_physics.ballPosY;
    body.isJumping = false;
    body.throwInCount = 0;
    body.smooth = true;
  }

  void Roll(RigidBody& body) {
    if (!IsSphere(body)) {
      if (body.rotateCount > 0) {
        body.SetRotation(body.rotation + Vector3(0, body.rotateAdd, 0));
        --body.rotateCount;
      }
      return;
    }
    const Vector3 ground(body.velocity.x, 0, body.velocity.z);
    const float speed = ground.Length();
    if (speed > 0) {
      // The faster the ball, the smaller this angle and the larger the turn. An angle of 0 would
      // divide by zero.
      const float a = Mathf::Atan2(body.shape.radius, speed) * Mathf::Rad2Deg;
      if (a != 0) body.rotateQuaternion = Quaternion::AngleAxis(45 / a, Side(ground).Normalized()) * body.rotateQuaternion;
    } else {
      body.angularVelocity2 *= 0.98f;
    }
    Turn(body, Quaternion::Euler(body.angularVelocity2 * 0.05f));
  }

  /// The ball has jumped off a side line, and looks for a team-mate.
  void FlyToAlly(BodyNo no) {
    RigidBody& body = f_physics[no];
    if (f_events != nullptr) f_events->Add(StepEvents::Type::FlyPass);
    const CharacterNo receiver = Rules::SearchCharacterFlyPass(f_state);
    if (receiver == NO_OBJECT) {
      const float x = static_cast<float>(f_state.random.NextInt(40, 0) - 80) / 100;
      const float z = static_cast<float>(f_state.random.NextInt(40, 0) - 80) / 100;
      Physics::JumpToPosition(f_state, no, {x, 0, z}, true, true);
      return;
    }
    f_physics.flyPassSucceeded = true;
    const CharacterNo played = f_state.turn.played;
    const bool midfielder = played >= 0 && f_state.character(played).fieldPosition == Define::FieldPosition::MF;
    // A rate of 30 and a successUpRateOfFlyPass of 0.25 make 55, and a draw below that succeeds.
    // The draw is made even when successOfFlyPass decides, so the random numbers advance alike.
    const int32_t threshold =
        (*f_state.defines)[midfielder ? ParamType::FlyBallSuitableRate_MF : ParamType::FlyBallSuitableRate] +
        engine::Wrap::To(f_physics.successUpRateOfFlyPass * 100);
    const bool lucky = f_state.random.NextInt(100, 0) < threshold;
    const Vector3 to = f_state.object(receiver).position;
    if (lucky || f_physics.successOfFlyPass) {
      body.velocity = {};
      // As Kinematic2 the ball neither looks for contacts nor is pushed until it lands. It aims a
      // tenth of the way short: from 20 away, 2 before the receiver.
      body.type = RigidBodyType::Kinematic2;
      Physics::JumpToPosition(f_state, no, to + (body.position - to) * 0.1f, true, true);
    } else {
      // A failed pass stays Dynamic and aims beyond the receiver: a way of 10 becomes 15.
      Physics::JumpToPositionWithVelocity(f_state, no, (to - body.position) * 1.5f, true);
    }
  }

  static void KeepOnPitch(RigidBody& body) {
    constexpr float X = Physics::FIELD_LIMIT_X, Z = Physics::FIELD_LIMIT_Z, GOAL_WIDTH = 12;
    constexpr float KEEPER_X = Physics::FIELD_LIMIT_KEEPER_X, KEEPER_Z = Physics::FIELD_LIMIT_KEEPER_Z;
    Vector3& p = body.position;
    p.x = std::clamp(p.x, -X, X);
    // The ball alone may cross the goal line, and only within 12 of the middle; a clamp there
    // would keep it out of the goal.
    if (!IsBall(body) || std::fabs(p.x) > GOAL_WIDTH) p.z = std::clamp(p.z, -Z, Z);
    if (body.notAffectGroupMask == KEEPER_MASK) {
      p.x = std::clamp(p.x, -KEEPER_X, KEEPER_X);
      // A keeper is held at the end he is on: a z of 10 becomes 28, and -5 becomes -28.
      if (std::fabs(p.z) < KEEPER_Z) p.z = p.z < 0 ? -KEEPER_Z : KEEPER_Z;
    }
  }

  MatchState& f_state;
  PhysicsState& f_physics;
  const bool f_first;
  ContactListener* const f_listener;
  StepEvents* const f_events;
  bool f_dribbling = false;
  BodyNo f_selected = NO_BODY;
  float f_pulledRate, f_ballRate;
  int32_t f_recordNum = 0, f_moverNum = 0;
  std::array<BodyNo, PhysicsState::RIGID_BODY_NUM> f_movers;
  std::array<int16_t, PhysicsState::RIGID_BODY_NUM> f_firstRecord, f_lastRecord;
  /// A union, so that a look-ahead does not clear 128 places of which it uses some forty.
  union {
    std::array<PlacedShape, PhysicsState::RIGID_BODY_NUM> f_placed;
  };
  std::array<Record, RECORD_MAX> f_records;
};

}  // namespace

void Physics::Step(MatchState& state, int32_t updateCount, ContactListener* listener, StepEvents* events) {
  Stepper(state, updateCount, listener, events).Run();
}

void Physics::AdvancePhysicsTimeUntilFieldObjectMove(MatchState& state, BodyNo no) {
  constexpr int32_t TICK_MAX = 11;
  // Runs no tick if the body already moves, and gives up after 11.
  for (int32_t tick = 0; tick < TICK_MAX && !state.physics[no].IsVelocityUpdating(); ++tick) StepTick(state);
}

void Physics::StepTick(MatchState& state) {
  // The index matters: the sub-step numbered 0 does the work that is due once a tick.
  for (int32_t i = 0; i < state.physics.numUpdatePerFrame; ++i) Step(state, i);
}

}  // namespace Orvane
