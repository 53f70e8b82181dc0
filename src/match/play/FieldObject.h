#pragma once

#include "engine/Scene.h"
#include "framework/Task.h"
#include "framework/Tween.h"
#include "match/core/Lent.h"
#include "match/core/Physics.h"
#include "match/play/ZqRigidBody.h"

#include <array>

namespace Orvane {

class Ball;
class Character;
class GimmickObject;

/// Base of all that stands on the pitch and takes part in its physics: characters, the ball, gimmicks. It keeps a pose of
/// its own, and while synced this and the body move together. The base draws nothing.
class FieldObject : public Task {
 public:
  using Vector3 = engine::Vector3;
  using HitRigidBodyType = Orvane::HitRigidBodyType;

  /// Poses leave the device as whole hundredths.
  static constexpr float FIXED_POSITION_SCALE = 100, FIXED_ROTATION_SCALE = 100;
  static constexpr int32_t PHASE_WAIT = 0, PHASE_LOAD = 1, PHASE_KILL = 2;

  ~FieldObject() override;

  /// Begins to load.
  virtual void SetData(int32_t fieldObjectID);
  int32_t GetID() const { return f_ID; }
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }

  /// Its number in the match's state; `NO_OBJECT` before it has joined.
  ObjectNo no() const { return f_no; }
  /// From now on its numbers lie in the match.
  virtual void JoinMatch(ObjectNo no);
  virtual void LeaveMatch();
  PitchObject& object() { return *f_object; }
  const PitchObject& object() const { return *f_object; }

  // Pose. Setters call the update hooks.
  void SetPosition(const Vector3& position);
  void SetPosition(float x, float y, float z) { SetPosition({x, y, z}); }
  const Vector3& GetPosition() const { return object().position; }
  void SetPositionOffset(const Vector3& offset);
  const Vector3& GetPositionOffset() const { return f_positionOffset; }
  void SetRotation(const Vector3& rotation);
  void SetRotation(float x, float y, float z) { SetRotation({x, y, z}); }
  const Vector3& GetRotation() const { return object().rotation; }
  void SetRotationOffset(const Vector3& offset);
  const Vector3& GetRotationOffset() const { return f_rotationOffset; }
  virtual void SetScale(const Vector3& scale);
  const Vector3& GetScale() const { return f_scale; }
  void SetScaleOffset(const Vector3& offset);
  const Vector3& GetScaleOffset() const { return f_scaleOffset; }
  /// Kept while the field stores and restores everybody's place.
  Vector3 positionTemp, rotationTemp;
  /// To hundredths, so that both players go on from the same numbers.
  void FitPositionAndRotation();

  void MovePosition(const Vector3& position, const MoveTiming& timing);
  virtual bool IsPositionMoving() const { return f_tweens[0].IsRunning(); }
  virtual void CancelMovePosition() { f_tweens[0].CancelMove(); }
  void MoveRotation(const Vector3& rotation, const MoveTiming& timing);
  virtual bool IsRotationMoving() const { return f_tweens[1].IsRunning(); }

  /// Null until loaded, and for those that have none.
  ZqRigidBody* GetRigidBody() const { return f_rigidBody; }
  /// Its numbers. Only for those that have one.
  RigidBody& body() const { return f_rigidBody->body(); }
  void SyncToRigidBody(bool synced) { object().synced = synced; }
  bool IsVelocityUpdating() const { return f_rigidBody->body().IsVelocityUpdating(); }
  void ResetVelocity() { f_rigidBody->body().ResetVelocity(); }
  bool IsShiftPositionUpdating() const { return f_rigidBody->body().shiftPosition != Vector3(); }
  float GetMoveSpeed() const { return f_rigidBody == nullptr ? 0 : f_rigidBody->body().velocity.Length(); }

  // Directions on the ground: 0 along +z, 90 along +x. Measured from the body where there is one.
  virtual void LookAtFieldObject(const FieldObject& fieldObject);
  virtual void LookAtPosition(const Vector3& position);
  virtual void LookAtMoveDirection();
  const Vector3& GetBodyPosition() const;
  float CalcDistanceTo(const Vector3& position) const;
  float CalcAngleFrom(const Vector3& position) const;
  float CalcAngleTo(const Vector3& position) const;

  virtual void Show() { f_showed = true; }
  virtual void Hide() { f_showed = false; }
  virtual bool IsShown() const { return f_showed; }
  /// A hop of nine ticks, off its body.
  virtual void Jump(float jumpPower);
  virtual bool IsJumping() const { return f_jumpTime >= 0; }

  // Contacts
  void AddReflectCount() { ++object().reflectCount; }
  void SetReflectCount(int32_t count) { object().reflectCount = count; }
  void ResetReflectCount() { SetReflectCount(0); }
  int32_t GetReflectCount() const { return object().reflectCount; }
  void SetHitFieldObject(const FieldObject* fieldObject);
  FieldObject* GetHitFieldObject() const;
  void ResetFirstHitRigidBodyType() { object().firstHit = object().firstHitAll = HitRigidBodyType::None; }
  /// Turns a contact of the body into exactly one of the hooks below.
  void OnCollisionStay(const Contact& collision);
  /// At most two at a time.
  void PlayHitSe(Define::SE se);
  /// To be asked before a hit is heard or seen. Caught between two others, it meets each of them in every tick, and rattles: that is
  /// one hit.
  bool IsNewHit(const Contact& collision);

  void OnAwake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDestroy() override;

  // Hooks. The `...Async` ones come while the object is not synced: no effects, no sounds.
  virtual void UpdateMove();
  virtual void OnLoad() {}
  virtual void OnLoading() {}
  virtual void OnKill() {}
  virtual void OnKilling() {}
  virtual void OnHitFieldObjectBefore(FieldObject* hitFieldObject) {}
  virtual void OnHitBall(Ball& ball, const Contact& collision) {}
  virtual void OnHitBallAsync(Ball& ball, const Contact& collision) {}
  virtual void OnHitCharacter(Character& character, const Contact& collision) {}
  virtual void OnHitCharacterAsync(Character& character, const Contact& collision) {}
  virtual void OnHitGimmick(GimmickObject& gimmickObject, const Contact& collision) {}
  virtual void OnHitGimmickAsync(GimmickObject& gimmickObject, const Contact& collision) {}
  virtual void OnHitLine(ZqRigidBody& lineRigidBody, const Contact& collision) {}
  virtual void OnHitLineAsync(ZqRigidBody& lineRigidBody, const Contact& collision) {}
  virtual void OnEnterPenaltyArea(const Contact& collision) {}
  virtual void OnEnterPenaltyAreaAsync(const Contact& collision) {}
  virtual void OnUpdatePosition() {}
  virtual void OnUpdatePositionPhysics() {}
  virtual void OnUpdateRotation() {}
  virtual void OnUpdateRotationPhysics() {}
  virtual void OnUpdateScale() {}
  virtual void OnRotateCamera(Define::Direction direction) {}

 protected:
  int32_t f_ID = -1;
  /// Made while loading; destroyed with the object.
  engine::Ref<engine::SceneObject> f_parentObject;
  engine::Ref<ZqRigidBody> f_rigidBody;
  Vector3 f_positionOffset, f_rotationOffset, f_scale, f_scaleOffset;
  bool f_showed = true;

 private:
  void UpdateJump();

  Lent<PitchObject> f_object;
  ObjectNo f_no = NO_OBJECT;
  std::array<Tween, 2> f_tweens;
  float f_jumpPower = 0;
  int32_t f_jumpTime = -1;
  struct ShownHit {
    BodyNo opponent = NO_BODY;
    int64_t lastTick = -1;
  };
  /// The oldest one makes room.
  std::array<ShownHit, 4> f_shownHits;
};

}  // namespace Orvane
