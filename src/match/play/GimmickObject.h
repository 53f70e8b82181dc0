/*
 * Gives all gimmicks a common base: a lent state, a figure, rigid bodies and hooks for loading,
 * moving and changing turns. Type, skill and info are read through the lent state, so it must be
 * there before they are asked for. A gimmick that overrides none of the turn hooks does nothing at
 * a turn and counts as finished and at rest.
 */
#pragma once

#include "match/play/FieldObject.h"

#include <vector>

namespace Orvane {

// Enough for the reference held below; code that uses the figure's members needs its full
// definition.
class GimmickFigure;

/// Base of what stands on the pitch besides characters and ball: items, bumpers, flippers, holes, guards.
class GimmickObject : public FieldObject {
 public:
  // Num closes the list as its count, 2, and is no mode to show; new modes belong before it.
  enum class ViewMode : int32_t { Figure, Medal, Num };

  GimmickState& state() { return *f_state; }
  const GimmickState& state() const { return *f_state; }
  void JoinMatch(ObjectNo no) override;
  void LeaveMatch() override;

  void SetEntryPosition(const Vector3& position);
  void SetEntryRotation(const Vector3& rotation);
  Define::GimmickType GetGimmickType() const { return state().type; }
  Define::GimmickSkill GetGimmickSkill() const { return state().skill; }
  const GimmickInfo* GetGimmickInfo() const { return state().info; }
  void SetEffectIgnoreMode(bool ignore) { state().effectIgnore = ignore; }
  void SetViewMode(ViewMode viewMode);
  ViewMode GetViewMode() const { return f_viewMode; }
  // Sets the same flag that DisableAppearanceSound clears; it is on from the start.
  void EnableEntrySound() { f_appearanceSoundEnabled = true; }
  void DisableAppearanceSound() { f_appearanceSoundEnabled = false; }
  bool IsReady() const { return f_ready; }
  void SetRigidBodyType(RigidBodyType type);

  virtual void OnReady() {}
  virtual void OnChangeTurn() {}
  // True by default, so a gimmick without work at a turn holds nobody up. One that needs time
  // returns false until it is done.
  virtual bool IsTurnChangeEnd() { return true; }
  virtual bool IsMoving() const { return false; }

  void OnAwake() override;
  void Show() override;
  void Hide() override;
  void OnLoad() override;
  void OnLoading() override;
  void OnUpdatePosition() override;
  void OnUpdatePositionPhysics() override;
  void OnUpdateRotation() override;
  void OnUpdateRotationPhysics() override;

 protected:
  engine::Ref<GimmickFigure> f_gimmickFigure;
  /// One for each shape in the model, in the order found.
  std::vector<engine::Ref<ZqRigidBody>> f_rigidBodies;
  RigidBodyType f_rigidBodyType = RigidBodyType::Static;
  Vector3 f_entryPosition, f_entryRotation;
  bool f_ready = false, f_appearanceSoundEnabled = true;
  int32_t f_changeTurnWaitCount = 0, f_timeCount = 0;
  ViewMode f_viewMode = ViewMode::Medal;

 private:
  // Private, unlike the fields above, so derived gimmicks reach it through state().
  Lent<GimmickState> f_state;
};

}  // namespace Orvane
