#pragma once

#include "match/core/MatchState.h"

#include <array>
#include <span>

namespace Orvane {

/// A contact as one of its two bodies sees it.
struct Contact {
  BodyNo opponent = NO_BODY, myself = NO_BODY;
  engine::Vector3 position;
  /// Where the own body is pushed; not always of length 1.
  engine::Vector3 normal;
  /// The mean of both velocities along the ground.
  engine::Vector3 relativeVelocity;
  float biteDistance = 0;
};

/// Hears of every new pair of bodies in the moment it is found: the real match plays its hits from here.
class ContactListener {
 public:
  virtual void OnContact(const Contact& first, const Contact& second) = 0;

 protected:
  ~ContactListener() = default;
};

/// What a step has done that can be heard or seen. Look-aheads list nothing.
struct StepEvents {
  enum class Type : int32_t { Landing, FlyPass };

  void Add(Type type) {
    if (count < static_cast<int32_t>(list.size())) list[static_cast<size_t>(count++)] = type;
  }
  std::array<Type, 16> list{};
  int32_t count = 0;
};

/// Where a flight is expected to stop bouncing, and where to stop rolling.
struct JumpingPosition {
  engine::Vector3 boundEndPosition, rollingEndPosition;
};

/// Moves the bodies of a match. Everything works on whatever state it is given.
namespace Physics {

inline constexpr int32_t FIELD_LIMIT_X = 28, FIELD_LIMIT_Z = 41;
inline constexpr int32_t FIELD_LIMIT_KEEPER_X = 15, FIELD_LIMIT_KEEPER_Z = 28;

/// With a listener the step is real: hits go there. Without one it is a look-ahead: only `effective` bodies look for
/// contacts and are pushed, and hits change no more than what later rules ask for.
void Step(MatchState& state, int32_t updateCount, ContactListener* listener = nullptr, StepEvents* events = nullptr);
/// A tick of a look-ahead.
void StepTick(MatchState& state);
/// Until the body moves, but not for long.
void AdvancePhysicsTimeUntilFieldObjectMove(MatchState& state, BodyNo no);

/// The new body's place; `NO_BODY` when all are taken.
BodyNo AddBody(PhysicsState& physics);
void RemoveBody(PhysicsState& physics, BodyNo no);

/// The part of its speed that a rolling body keeps over a sub-step, by its ticks of movement since the last impulse.
float CalcSpeedKept(int32_t reduceCount, float friction);

/// Where a force pushes: 0 along +z, 90 along +x. Without a direction on the ground it pushes back.
float CalcHeading(const engine::Vector3& force);

/// Before a look-ahead: these two move at first, and whatever they hit. `synced` is cleared everywhere.
void PrepareLookAhead(MatchState& state, BodyNo target, BodyNo ball);
void ResetReduceCountAll(MatchState& state);

// Forces. Each shot begins with a reset of what the last one has left on all bodies.
void SetForce(MatchState& state, BodyNo no, const engine::Vector3& force, ReduceMode mode);
/// A flick.
void AddForce(MatchState& state, BodyNo no, const engine::Vector3& force, float successRate);
void AddHalfForce(MatchState& state, BodyNo no, const engine::Vector3& force);
void Push(MatchState& state, BodyNo no, const engine::Vector3& force, const engine::Vector3& move);
/// Bends the path of the next force.
void AddTorque(RigidBody& body, const engine::Vector3& axis, float power);

// Flights
JumpingPosition JumpToPosition(MatchState& state, BodyNo no, const engine::Vector3& target, bool bounds, bool real);
JumpingPosition JumpToPositionWithHeight(MatchState& state, BodyNo no, const engine::Vector3& target, bool bounds, bool real);
void JumpToPositionWithVelocity(MatchState& state, BodyNo no, const engine::Vector3& velocity, bool bounds);

/// Landings so far of a body that flies; -1 for any other.
inline int32_t GetBoundCount(const RigidBody& body) { return body.isJumping ? body.boundCount : -1; }

/// The body that a straight run meets first.
BodyNo GetFirstHitRigidBody(const PhysicsState& physics, BodyNo target, const engine::Vector3& endPosition);

}  // namespace Physics

}  // namespace Orvane
