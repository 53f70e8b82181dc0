/*
 * Gives bodies their impulses, starts flights and keeps the list of bodies in use; the sub-steps
 * that move them afterwards are done elsewhere, in Step. Impulses go through SetForce, which first
 * clears the marks of the last shot on all bodies unless marksKept is set. Flights to a target go
 * through Fly, which turns the way into counts and a velocity and, where bounces are wanted, has
 * Predict work out the end.
 */
#include "match/core/Physics.h"

#include "engine/Wrap.h"
#include "framework/Mathf.h"
#include "match/core/Ground.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using engine::Quaternion;
using engine::Vector3;

namespace {

/// A flight toward a goal end keeps low.
bool LeavesPitch(const Vector3& position, const Vector3& velocity) { return std::fabs(position.z + velocity.z) > 40; }

void ClearFlight(RigidBody& body) {
  body.velocity = {};
  body.throwInCount = body.throwInMax = 0;
  body.throwInHeight = 0;
}

/// Where the flight's bounces and the rolling after them will end. A little ahead of what the body will really do.
JumpingPosition Predict(const PhysicsState& physics, const RigidBody& body, Vector3 position, Vector3 velocity, int32_t count) {
  // Runs a copy of place and velocity through three sub-steps a count. Each landing keeps 0.7 of
  // the speed and 0.8 of the counts, like Land, but the height lacks Land's factor of 0.3, so
  // bounces can go on longer here. A flight of 5 counts ends at its first landing, since 5 * 0.8
  // is 4 and fewer than 6 stop it.
  JumpingPosition result;
  int32_t left = count, arc = count, bounces = 0;
  for (int32_t step = 1;; ++step) {
    position += velocity * physics.deltaTime;
    if (step % 3 == 0) --left;
    if (left > 0) continue;
    ++bounces;
    velocity *= 0.7f;
    const float height = 10 * Mathf::Pow(0.75f, static_cast<float>(bounces)), speed = velocity.Length();
    arc = engine::Wrap::To(static_cast<float>(arc) * 0.8f);
    if (arc < 6 || speed < 5 || height + speed * 0.25f < 2) break;
    left = arc;
  }
  result.boundEndPosition = position;

  const float friction = body.dynamicFriction * 1.2f + physics.floorFriction;
  // The count rises every third sub-step and the body slows more and more; at 80 CalcSpeedKept
  // gives 0, which ends the loop at any speed.
  int32_t reduceCount = body.reduceCount;
  int32_t step = 0;
  do {
    if (step++ % 3 == 0) ++reduceCount;
    position += velocity * physics.deltaTime;
    velocity *= Physics::CalcSpeedKept(reduceCount, friction);
  } while (velocity.Length() > 0.1f);
  result.rollingEndPosition = position;
  return result;
}

JumpingPosition Fly(MatchState& state, RigidBody& body, const Vector3& target, int32_t countMin, bool bounds, bool real,
                    bool jumping) {
  const Vector3 start = body.position, way(target.x - start.x, 0, target.z - start.z);
  // Within the limits a flight takes 1.2 counts per unit of way, and the velocity covers the way
  // in that many thirtieths of a second. A way of 10 takes 12 counts at speed 25 and rises 25 *
  // 0.25 + 7 = 13.25, or 7 toward a goal end.
  const int32_t count = std::clamp(engine::Wrap::To(way.Length() * 1.2f), countMin, 20);
  const Vector3 velocity = way * 30 / static_cast<float>(count);
  body.moveVector = {};
  body.velocity = velocity;
  body.throwInCount = body.throwInMax = count;
  body.throwInHeight = LeavesPitch(start, velocity) ? 7 : velocity.Length() * 0.25f + 7;
  body.boundCount = 0;
  body.isFirstShot = false;
  if (jumping) body.isJumping = true;
  if (!real) ClearFlight(body);
  if (!bounds) return {target, {}};
  body.smooth = false;
  return Predict(state.physics, body, start, velocity, count);
}

}  // namespace

BodyNo Physics::AddBody(PhysicsState& physics) {
  if (physics.count == PhysicsState::RIGID_BODY_NUM) return NO_BODY;
  uint64_t taken[2]{};
  // One bit for each number in use: 70 is bit 6 of the second word. The lowest free number is
  // given out, while the new body goes to the end of the order.
  for (int32_t i = 0; i < physics.count; ++i) taken[physics.order[i] / 64] |= uint64_t{1} << (physics.order[i] % 64);
  BodyNo no = 0;
  while ((taken[no / 64] >> (no % 64) & 1) != 0) ++no;
  physics[no] = RigidBody();
  physics.order[physics.count++] = no;
  return no;
}

void Physics::RemoveBody(PhysicsState& physics, BodyNo no) {
  const auto end = physics.order.begin() + physics.count;
  const auto found = std::find(physics.order.begin(), end, no);
  if (found == end) return;
  std::copy(found + 1, end, found);
  --physics.count;
  physics[no] = RigidBody();
  // Whoever touches it in this very step feels nothing of it any more.
  physics[no].simulated = physics[no].affected = false;
}

// At friction 1 a body keeps 1 - 2^-4 = 0.9375 at count 0, 1 - 2^-2 = 0.75 at count 40 and nothing
// from 80 on. More friction brings the exponent nearer to 0 and so takes more speed.
float Physics::CalcSpeedKept(int32_t reduceCount, float friction) {
  constexpr int32_t REDUCE_COUNT_MAX = 80;
  if (reduceCount >= REDUCE_COUNT_MAX) return 0;
  return 1 - std::min(Mathf::Pow(2, (static_cast<float>(reduceCount) / REDUCE_COUNT_MAX - 1) * 4 / friction), 1.0f);
}

float Physics::CalcHeading(const Vector3& force) {
  // This also keeps the zero vector away from the division below. The arc cosine cannot tell left
  // from right, so a negative x is mirrored: (-1, 0, 1) gives 360 - 45 = 315.
  if (force.x == 0) return force.z > 0 ? 0 : 180;
  if (force.z == 0) return force.x > 0 ? 90 : 270;
  const float angle = Mathf::Acos(force.z / force.Length()) * Mathf::Rad2Deg;
  return force.x < 0 ? 360 - angle : angle;
}

void Physics::PrepareLookAhead(MatchState& state, BodyNo target, BodyNo ball) {
  for (RigidBody& body : state.physics.bodies) body.effective = false;
  for (PitchObject& object : state.objects) object.synced = false;
  // The target is used as an index untested, so it must be a real body; only the ball may be
  // NO_BODY.
  state.physics[target].effective = true;
  if (ball != NO_BODY) state.physics[ball].effective = true;
}

void Physics::ResetReduceCountAll(MatchState& state) {
  PhysicsState& physics = state.physics;
  for (int32_t i = 0; i < physics.count; ++i) {
    RigidBody& body = physics[physics.order[i]];
    body.nothit = body.moveDirectioned = body.sideLineJumped = body.isFirstShot = false;
    body.isJumping = body.isPulled = body.isPass = body.smooth = false;
    body.reduceCount = body.throwInCount = 0;
    body.lastHitRigidBody = NO_BODY;
    // A ball stopped in mid-flight would hang in the air once isJumping is cleared, so its height
    // is set back too.
    if (body.gameType == RigidBodyGameType::Ball) body.position.y = physics.ballPosY;
  }
  physics.ballJumping = physics.flyPassSucceeded = false;
}

void Physics::SetForce(MatchState& state, BodyNo no, const Vector3& force, ReduceMode mode) {
  if (!state.physics.marksKept) ResetReduceCountAll(state);
  RigidBody& body = state.physics[no];
  if (body.type != RigidBodyType::Dynamic || !body.simulated) return;
  body.velocity += {body.freezePositionX ? 0 : force.x, body.freezePositionY ? 0 : force.y, body.freezePositionZ ? 0 : force.z};
  const Quaternion& curve = body.curveCorrectionQuaternion;
  // The bend prepared by AddTorque is used up by one force. It turns the whole velocity, and the
  // divisor raises the speed, by 1 / 0.875 where the cosine is 0.
  if (curve != Quaternion()) {
    body.velocity = curve * body.velocity;
    body.velocity = body.velocity / (1 - 0.125f * (1 - Mathf::Cos(curve.EulerAngles().y)));
    body.curveCorrectionQuaternion = {};
  }
  body.reduceMode = mode;
}

void Physics::AddForce(MatchState& state, BodyNo no, const Vector3& force, float successRate) {
  RigidBody& body = state.physics[no];
  body.isPulled = true;
  body.ResetPushParams();
  // The present velocity counts twice: the game flicks what rests.
  SetForce(state, no, body.velocity + force, ReduceMode::Normal);
  state.physics.successUpRateOfFlyPass = body.successRateOfFlyPass = successRate;
  // Set only now, because the reset inside SetForce would clear it.
  body.moveDirectioned = true;
  body.SetRotation({0, CalcHeading(force), 0});
  body.reduceCount = 0;
  body.powCount = std::clamp(3 * body.velocity.Length(), 30.0f, 100.0f);
}

void Physics::AddHalfForce(MatchState& state, BodyNo no, const Vector3& force) {
  const Vector3 velocity = state.physics[no].velocity;
  const float size = std::min(std::max(force.Length(), velocity.Length()), 50.0f);
  SetForce(state, no, (force + velocity).Normalized() * size, ReduceMode::Normal);
}

void Physics::Push(MatchState& state, BodyNo no, const Vector3& force, const Vector3& move) {
  RigidBody& body = state.physics[no];
  body.ResetPushParams();
  body.afterMove = {0, move.y, move.z};
  body.pushed = body.isPulled = body.isPass = true;
  SetForce(state, no, body.velocity + force, ReduceMode::Normal);
}

void Physics::AddTorque(RigidBody& body, const Vector3& axis, float power) {
  if (power == 0 || body.type != RigidBodyType::Dynamic || !body.simulated) return;
  // The spin and the correction turn opposite ways: the next force starts out turned by twice the
  // power, and ApplyMove then bends the path back tick by tick. A y angle of 350 is taken as -10.
  const Vector3 spin = Quaternion::AngleAxis(-power, axis).EulerAngles();
  body.curveCorrectionQuaternion = Quaternion::AngleAxis(2 * power, axis);
  body.angularVelocity += {body.freezeRotationX ? 0 : spin.x, body.freezeRotationY ? 0 : spin.y > 180 ? spin.y - 360 : spin.y,
                           body.freezeRotationZ ? 0 : spin.z};
}

JumpingPosition Physics::JumpToPosition(MatchState& state, BodyNo no, const Vector3& target, bool bounds, bool real) {
  RigidBody& body = state.physics[no];
  if (body.gameType == RigidBodyGameType::Ball) state.ball.hitCharacters = {};
  state.physics.bounds = bounds;
  return Fly(state, body, target, 1, bounds, real, real);
}

JumpingPosition Physics::JumpToPositionWithHeight(MatchState& state, BodyNo no, const Vector3& target, bool bounds, bool real) {
  RigidBody& body = state.physics[no];
  // Kinematic and nothit last until Land undoes them.
  body.type = RigidBodyType::Kinematic;
  body.nothit = true;
  state.physics.bounds = state.physics.ballJumping = true;
  return Fly(state, body, target, 10, bounds, real, true);
}

void Physics::JumpToPositionWithVelocity(MatchState& state, BodyNo no, const Vector3& velocity, bool bounds) {
  RigidBody& body = state.physics[no];
  state.physics.bounds = bounds;
  body.moveVector = {};
  const Vector3 ground(velocity.x, 0, velocity.z);
  const float speed = ground.Length();
  body.throwInHeight = speed / 3;
  if (LeavesPitch(body.position, ground)) body.throwInHeight = std::min(body.throwInHeight, 10.0f);
  // The argument is in effect the way to cover: a length of 10 gives 12 counts at speed 25. From
  // 30 on the argument is the velocity itself.
  const int32_t count = speed >= 30 ? 30 : std::max(engine::Wrap::To(speed * 1.2f), 1);
  body.throwInCount = body.throwInMax = count;
  body.velocity = ground * (30 / static_cast<float>(count));
  body.boundCount = 0;
  body.isFirstShot = false;
  body.isJumping = true;
}

BodyNo Physics::GetFirstHitRigidBody(const PhysicsState& physics, BodyNo target, const Vector3& endPosition) {
  const auto isCircle = [](const RigidBody& body) {
    return body.shape.kind == CollisionShapeKind::Sphere || body.shape.kind == CollisionShapeKind::Capsule;
  };
  const RigidBody& runner = physics[target];
  if (!isCircle(runner)) return NO_BODY;
  const Vector3 start(runner.position.x, endPosition.y, runner.position.z);
  float best = 2 * Ground::Distance(start, endPosition);
  BodyNo result = NO_BODY;
  for (int32_t i = 0; i < physics.count; ++i) {
    const BodyNo no = physics.order[i];
    const RigidBody& body = physics[no];
    if (no == target || !body.simulated || !isCircle(body) || body.position == Vector3()) continue;
    const Vector3 closest = Mathf::GetNearestPointOnSegment(start, endPosition, body.position);
    const float way = Ground::Distance(start, body.position);
    // Touching needs less than the sum of the radii: with 2 and 1, a centre 2.9 off the path is
    // hit and one at 3 is not. The centre nearest to the start wins; at equal distance, the later
    // one in the order.
    if (Ground::Distance(closest, body.position) >= runner.shape.radius + body.shape.radius || way > best) continue;
    best = way;
    result = no;
  }
  return result;
}

}  // namespace Orvane
