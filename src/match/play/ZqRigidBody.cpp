/*
 * Ties a scene component to a body in the match's physics. Joining lends the component's numbers
 * to a place in the match and records the component under the same number; leaving undoes both.
 * Forces go to the match by that number, and after the steps the result is copied back to the
 * scene object. The shape components turn their fields into the plain shape that a body keeps.
 */
#include "match/play/ZqRigidBody.h"

#include "match/play/Match.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using engine::Component;

DEFINE_CLASS(ZqCollisionShape, Component, "ZqCollisionShape", FIELD(ZqCollisionShape, center), FIELD(ZqCollisionShape, angle))
DEFINE_CLASS(ZqCollisionShapeBox, ZqCollisionShape, "ZqCollisionShapeBox", FIELD(ZqCollisionShapeBox, size))
DEFINE_CLASS(ZqCollisionShapeSphere, ZqCollisionShape, "ZqCollisionShapeSphere", FIELD(ZqCollisionShapeSphere, radius))
DEFINE_CLASS(ZqCollisionShapeCapsule, ZqCollisionShape, "ZqCollisionShapeCapsule", FIELD(ZqCollisionShapeCapsule, height),
             FIELD(ZqCollisionShapeCapsule, radius))
DEFINE_CLASS(ZqCollisionShapePolygon, ZqCollisionShape, "ZqCollisionShapePolygon",
             FIELD(ZqCollisionShapePolygon, vertexOffsets), FIELD(ZqCollisionShapePolygon, height))
DEFINE_CLASS(ZqRigidBody, Component, "ZqRigidBody")

CollisionShape ZqCollisionShape::ToShape() const {
  CollisionShape shape;
  shape.center = center;
  shape.angle = angle;
  return shape;
}

CollisionShape ZqCollisionShapeBox::ToShape() const {
  CollisionShape shape = ZqCollisionShape::ToShape();
  shape.kind = CollisionShapeKind::Box;
  shape.size = size;
  return shape;
}

CollisionShape ZqCollisionShapeSphere::ToShape() const {
  CollisionShape shape = ZqCollisionShape::ToShape();
  shape.kind = CollisionShapeKind::Sphere;
  shape.radius = radius;
  return shape;
}

CollisionShape ZqCollisionShapeCapsule::ToShape() const {
  CollisionShape shape = ZqCollisionShape::ToShape();
  shape.kind = CollisionShapeKind::Capsule;
  shape.radius = radius;
  shape.height = height;
  return shape;
}

CollisionShape ZqCollisionShapePolygon::ToShape() const {
  CollisionShape shape = ZqCollisionShape::ToShape();
  shape.kind = CollisionShapeKind::Polygon;
  shape.height = height;
  // Vertices beyond the room in the shape are dropped: with 12 places, a list of 15 keeps its
  // first 12.
  shape.vertexNum = static_cast<int32_t>(std::min(vertexOffsets.size(), shape.vertexOffsets.size()));
  std::copy_n(vertexOffsets.begin(), shape.vertexNum, shape.vertexOffsets.begin());
  return shape;
}

// Otherwise the match would keep a pointer to a component that is gone.
ZqRigidBody::~ZqRigidBody() { LeaveWorld(); }

void ZqRigidBody::HandleAwake() {
  // The place and angle set in the scene become offsets, which UpdateTransform adds to the body's
  // own position and rotation.
  body().positionOffset = sceneObject()->localPosition();
  body().SetRotationOffset(sceneObject()->localEulerAngles());
}

void ZqRigidBody::JoinWorld() {
  if (f_no != NO_BODY) return;
  RunningMatch& match = RunningMatch::GetInstance();
  f_no = Physics::AddBody(match.state.physics);
  // With no place free the component keeps its own numbers, and may try to join again later.
  if (f_no == NO_BODY) return;
  f_body.LendTo(match.state.physics[f_no]);
  match.rigidBodies[static_cast<size_t>(f_no)] = this;
  if (body().owner != NO_OBJECT) match.state.object(body().owner).body = f_no;
}

void ZqRigidBody::LeaveWorld() {
  if (f_no == NO_BODY) return;
  RunningMatch& match = RunningMatch::GetInstance();
  // The numbers are taken back before the place is given up, and the owner is then read from the
  // component's own copy.
  f_body.TakeBack();
  if (body().owner != NO_OBJECT) match.state.object(body().owner).body = NO_BODY;
  Physics::RemoveBody(match.state.physics, f_no);
  match.rigidBodies[static_cast<size_t>(f_no)] = nullptr;
  f_no = NO_BODY;
}

void ZqRigidBody::SetForce(const engine::Vector3& force, ReduceMode mode) {
  if (f_no != NO_BODY) Physics::SetForce(Match(), f_no, force, mode);
}
void ZqRigidBody::AddForce(const engine::Vector3& force, float successRate) {
  if (f_no != NO_BODY) Physics::AddForce(Match(), f_no, force, successRate);
}
void ZqRigidBody::AddHalfForce(const engine::Vector3& force) {
  if (f_no != NO_BODY) Physics::AddHalfForce(Match(), f_no, force);
}
void ZqRigidBody::Push(const engine::Vector3& force, const engine::Vector3& move) {
  if (f_no != NO_BODY) Physics::Push(Match(), f_no, force, move);
}

void ZqRigidBody::UpdateTransform() {
  RigidBody& b = body();
  // One coordinate that is not a number is enough. The object still has the last good position,
  // which already contains the offset, so the offset is cleared to keep it from being added twice.
  // The object itself is left alone until the next call.
  if (std::isnan(b.position.x) || std::isnan(b.position.y) || std::isnan(b.position.z)) {
    b.position = sceneObject()->localPosition();
    b.positionOffset = {};
    b.SetRotation({});
    b.SetRotationOffset({});
    b.ResetVelocity();
    return;
  }
  sceneObject()->SetLocalPosition(b.position + b.positionOffset);
  sceneObject()->SetLocalEulerAngles(b.rotation + b.rotationOffset);
  sceneObject()->SetLocalScale(b.scale);
}

}  // namespace Orvane
