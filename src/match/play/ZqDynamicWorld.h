#pragma once

#include "framework/Task.h"
#include "match/core/Physics.h"

#include <functional>

namespace Orvane {

class ZqRigidBody;

/// Lets the running match's bodies move: once a tick, in the late pass, while enabled.
class ZqDynamicWorld final : public Task, private ContactListener {
 public:
  using CollisionStayCallback = std::function<void(const Contact& collision)>;

  void Enable() { f_enabled = true; }
  void Disable() { f_enabled = false; }
  bool IsEnabled() const { return f_enabled; }

  void AddRigidBody(ZqRigidBody* rigidBody);
  void RemoveRigidBody(ZqRigidBody* rigidBody);

  void SetFloorFriction(float friction);
  void ResetReduceCountAll();
  /// At every turn change.
  void ResetCurveCorrection();
  /// Before the bodies hear of a contact themselves.
  void SetCollisionStayCallBack(CollisionStayCallback callback) { f_onCollisionStay = std::move(callback); }

  /// The ball has jumped off a side line and looks for a team-mate.
  std::function<void()> onFlyPassUsed;

  void OnAwake() override;
  void OnLateUpdate() override;

 private:
  void OnContact(const Contact& first, const Contact& second) override;

  bool f_enabled = false;
  CollisionStayCallback f_onCollisionStay;
};

}  // namespace Orvane
