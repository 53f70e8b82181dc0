#pragma once

#include "engine/Vector.h"
#include "framework/GameTypes.h"

#include <array>
#include <cstdint>

namespace Orvane {

/// A body's place in the state of a match.
using BodyNo = int8_t;
inline constexpr BodyNo NO_BODY = -1;

/// What stands on the pitch has one number: five characters of either side, the ball, then the gimmicks.
using ObjectNo = int8_t;
/// An object that is a character: side x 5 + its index.
using CharacterNo = ObjectNo;
inline constexpr ObjectNo NO_OBJECT = -1;
inline constexpr int32_t SIDE_CHARACTER_NUM = 5;
inline constexpr int32_t CHARACTER_NUM = 2 * SIDE_CHARACTER_NUM;
inline constexpr ObjectNo BALL_NO = CHARACTER_NUM;
inline constexpr ObjectNo FIRST_GIMMICK_NO = BALL_NO + 1;
inline constexpr int32_t GIMMICK_NUM = 50;
inline constexpr int32_t OBJECT_NUM = FIRST_GIMMICK_NO + GIMMICK_NUM;

constexpr bool IsCharacterNo(ObjectNo no) { return no >= 0 && no < CHARACTER_NUM; }
constexpr bool IsGimmickNo(ObjectNo no) { return no >= FIRST_GIMMICK_NO; }

/// What a body belongs to. Each one says which groups pass through it.
namespace BodyGroups {
/// The border of the keeper's area holds him alone; its sensors see who dribbles into it.
inline constexpr int32_t FIELD_PLAYER = 0, KEEPER = 1, BALL = 2, WALL = 3, GOAL = 4, KEEPER_AREA = 5, DRIBBLER = 6,
                         SPECIAL_DRIBBLER = 7, CARRIED_BALL = 8, KEEPER_AREA_SENSOR = 10, CORNER_HOLE = 11;
}  // namespace BodyGroups

/// Contacts happen on the ground: spheres and capsules are circles, boxes rectangles along the axes.
struct CollisionShape {
  static constexpr int32_t VERTEX_MAX = 12;

  CollisionShapeKind kind = CollisionShapeKind::None;
  float radius = 1;
  /// From the body, as are the angles.
  engine::Vector3 center, angle;
  /// How large a box is.
  engine::Vector3 size{1, 1, 1};
  float height = 5;
  int32_t vertexNum = 0;
  std::array<engine::Vector3, VERTEX_MAX> vertexOffsets;
};

/// A body of the match's own world. Lengths are units of the pitch, speeds units per second, angles degrees.
struct RigidBody {
  engine::Vector3 position, velocity;
  RigidBodyType type = RigidBodyType::Dynamic;
  RigidBodyGameType gameType = RigidBodyGameType::None;
  /// False: it does not exist for the world.
  bool simulated = true;
  /// False: what touches it feels nothing, but the contact is told.
  bool affected = true;
  /// Takes part in a look-ahead.
  bool effective = false;
  /// Passes through everything, on a flight of given height.
  bool nothit = false;
  int32_t groupNo = 0;
  /// Bit g: no contact with bodies of group g, whichever of the two looks for it.
  uint32_t notAffectGroupMask = 0;

  float mass = 1, restitution = 0.8f, dynamicFriction = 0.1f;
  /// Added where the body is shown, and where its shape lies.
  engine::Vector3 positionOffset;
  /// Euler angles. `SetRotation` keeps the quaternion in step.
  engine::Vector3 rotation, rotationOffset;
  engine::Vector3 scale{1, 1, 1};
  engine::Quaternion rotateQuaternion{0, 0, 0, 0};
  /// Bends the path along with the body.
  engine::Vector3 angularVelocity;
  /// The ball's rolling spin: turns its looks alone.
  engine::Vector3 angularVelocity2;
  bool freezePositionX = false, freezePositionY = false, freezePositionZ = false;
  bool freezeRotationX = false, freezeRotationY = false, freezeRotationZ = false;
  /// Every contact takes this direction; corner posts have one.
  engine::Vector3 forceNormalVector;
  CollisionShape shape;

  // Since the last impulse
  ReduceMode reduceMode = ReduceMode::Normal;
  /// Ticks of movement: at 80 the body stands.
  int32_t reduceCount = 0;
  /// Kept in snapshots.
  float powCount = 0;
  /// Turns the next force once.
  engine::Quaternion curveCorrectionQuaternion;
  /// Contacts push it apart gently.
  bool shiftInterpolation = false;
  /// After a contact it faces where it moves.
  bool moveDirectioned = false;
  /// Was flicked: heavier against bodies of another kind.
  bool isPulled = false;
  /// The ball, struck by what was flicked.
  bool isFirstShot = false;
  /// Passes through the ball while it is not pushed.
  bool isPass = false;
  bool isKeeper = false;
  /// Partner of the last contact that was told; the same one in a row is told once.
  BodyNo lastHitRigidBody = NO_BODY;
  float successRateOfFlyPass = 1;

  // A push lasts for one sub-step, then `afterMove` takes over.
  bool pushed = false;
  int32_t pushedCount = 0;
  engine::Vector3 afterMove;
  /// Sub-steps left of a steady turn, and its degrees.
  int32_t rotateCount = 0;
  float rotateAdd = 0;

  // A flight: ticks left and in all of the present arc, its height, and landings so far.
  bool isJumping = false;
  int32_t throwInCount = 0, throwInMax = 0, boundCount = 0;
  float throwInHeight = 0;
  bool sideLineJumped = false;
  /// Rolls on after a flight, with more friction.
  bool smooth = false;

  // What belongs to the present sub-step
  engine::Vector3 shiftPosition, moveVector;
  int32_t hitCount = 0;
  bool done = false;

  /// Whose body it is; walls and the ground have none.
  ObjectNo owner = NO_OBJECT;

  void SetRotation(const engine::Vector3& degrees) {
    rotation = degrees;
    rotateQuaternion = engine::Quaternion::Euler(degrees);
  }
  void SetRotationOffset(const engine::Vector3& degrees) {
    rotationOffset = degrees;
    rotateQuaternion = engine::Quaternion::Euler(degrees);
  }
  void ResetVelocity() { velocity = angularVelocity = angularVelocity2 = {}; }
  void MulVelocity(float value) {
    velocity *= value;
    angularVelocity *= value;
    angularVelocity2 *= value;
  }
  void StopMove() {
    velocity = {};
    isPulled = true;
  }
  void ResetReduceMode() {
    reduceMode = ReduceMode::Normal;
    reduceCount = 0;
  }
  void ResetPushParams() {
    pushed = false;
    afterMove = {};
    pushedCount = 0;
  }
  void SetNotAffectGroup(int32_t group) { notAffectGroupMask |= 1u << (group & 31); }
  void ResetNotAffectGroup(int32_t group) { notAffectGroupMask &= ~(1u << (group & 31)); }
  bool IsNotAffectGroup(int32_t group) const { return (notAffectGroupMask >> (group & 31) & 1u) != 0; }
  float correctedFriction() const { return smooth ? dynamicFriction * 1.2f : dynamicFriction; }
  void AddTorqueNoMove(const engine::Vector3& torque) {
    if (gameType == RigidBodyGameType::Ball) angularVelocity2 += torque;
  }
  bool IsVelocityUpdating() const {
    return velocity != engine::Vector3() || angularVelocity != engine::Vector3() || throwInCount != 0 || isJumping;
  }
};

}  // namespace Orvane
