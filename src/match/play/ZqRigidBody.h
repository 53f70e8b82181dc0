#pragma once

#include "engine/Colliders.h"
#include "engine/Delegate.h"
#include "match/core/Lent.h"
#include "match/core/Physics.h"

#include <functional>
#include <vector>

namespace Orvane {

/// Content may carry these: a gimmick's model tells its own outline. The body copies the numbers.
class ZqCollisionShape : public engine::Component {
 public:
  DECLARE_CLASS()

  engine::Vector3 center, angle;

  virtual CollisionShape ToShape() const;
};

class ZqCollisionShapeBox final : public ZqCollisionShape {
 public:
  DECLARE_CLASS()

  engine::Vector3 size{1, 1, 1};
  CollisionShape ToShape() const override;
};

class ZqCollisionShapeSphere final : public ZqCollisionShape {
 public:
  DECLARE_CLASS()

  float radius = 1;
  CollisionShape ToShape() const override;
};

class ZqCollisionShapeCapsule final : public ZqCollisionShape {
 public:
  DECLARE_CLASS()

  float height = 5, radius = 1;
  CollisionShape ToShape() const override;
};

class ZqCollisionShapePolygon final : public ZqCollisionShape {
 public:
  DECLARE_CLASS()

  /// Twelve at most.
  std::vector<engine::Vector3> vertexOffsets;
  float height = 1;
  CollisionShape ToShape() const override;
};

/// The scene's side of a body: its numbers lie in the match while the world holds it, and are its own before and after.
class ZqRigidBody final : public engine::Component {
 public:
  DECLARE_CLASS()
  ~ZqRigidBody() override;

  using Type = RigidBodyType;
  using GameType = RigidBodyGameType;
  using CollisionStayCallback = std::function<void(const Contact& collision)>;

  RigidBody& body() { return *f_body; }
  const RigidBody& body() const { return *f_body; }
  /// `NO_BODY` outside of the world.
  BodyNo no() const { return f_no; }
  /// While all places are taken, nothing happens.
  void JoinWorld();
  void LeaveWorld();

  // Each acts on the running match. Outside of the world they do nothing.
  void SetForce(const engine::Vector3& force, ReduceMode mode = ReduceMode::Normal);
  void AddForce(const engine::Vector3& force, float successRate = 1);
  void AddHalfForce(const engine::Vector3& force);
  void Push(const engine::Vector3& force, const engine::Vector3& move);
  void AddTorque(const engine::Vector3& axis, float power) { Physics::AddTorque(body(), axis, power); }

  void SetShape(const ZqCollisionShape& shape) { body().shape = shape.ToShape(); }
  void SetCollisionStayCallBack(CollisionStayCallback callback) { f_onCollisionStay = std::move(callback); }
  void OnZqCollisionStay(const Contact& collision) {
    if (!f_onCollisionStay) return;
    const CollisionStayCallback callback = f_onCollisionStay;
    callback(collision);
  }
  /// Puts the scene object where the body is. A body that has lost its place takes the object's.
  void UpdateTransform();

  void HandleAwake() override;

 private:
  Lent<RigidBody> f_body;
  BodyNo f_no = NO_BODY;
  CollisionStayCallback f_onCollisionStay;
};

}  // namespace Orvane
