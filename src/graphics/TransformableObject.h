#pragma once

#include "framework/Object.h"
#include "framework/Switch.h"
#include "framework/Task.h"
#include "framework/Tween.h"

#include <array>

namespace Orvane {

namespace Define {
enum class RenderQuality : int32_t;
}

enum class AttachMode : int32_t {
  None, LeftTop, Top, RightTop, Left, Center, Right, LeftBottom, Bottom, RightBottom
};
/// The whole screen, the area that layouts may use, or the fixed area.
enum class AttachScreenSize : int32_t { Full, Adjust, Fixed };

/// Base of everything that the game places in the scene. Its place is a base value, an offset that stays while the base
/// moves, and an edge of the screen that it hangs on; the scene object's own place is always written from these.
class TransformableObject : public Object {
 public:
  DECLARE_CLASS()
  using AttachMode = Orvane::AttachMode;
  using AttachScreenSize = Orvane::AttachScreenSize;
  using Vector3 = engine::Vector3;

  static constexpr int32_t TWEEN_POSITION = 0, TWEEN_ROTATION = 1, TWEEN_SCALE = 2, TWEEN_COLOR = 3, TWEEN_ALPHA = 4;
  static constexpr int32_t TWEEN_MAX = 5;

  // What the registry knows of it: it belongs to a task, and ends with it.
  void SetOwner(Task* owner) { f_owner = owner; }
  Task* GetOwner() const { return f_owner; }
  virtual void Exit();
  /// The layout or model last set.
  const std::string& GetFileName() const { return f_fileName; }
  /// Seconds that the last setting took.
  float GetTimeFinishedForSetting() const { return f_timeFinishedForSetting; }
  void ClearTimeFinishedForSetting() { f_timeFinishedForSetting = 0; }
  virtual bool HasPart(int32_t instanceID) const { return false; }
  /// The registry has just made it: it takes the first render layer of its kind.
  virtual void OnRegistered() {}

  /// Where an attach mode hangs things in a screen area; null for an unknown area.
  static std::optional<Vector3> AnchorOf(AttachMode attachMode, AttachScreenSize attachScreenSize);

  virtual void SetPosition(const Vector3& position);
  const Vector3& GetPosition() const { return f_position; }
  virtual void SetPositionOffset(const Vector3& offset);
  const Vector3& GetPositionOffset() const { return f_positionOffset; }
  const Vector3& GetPositionAttachment() const { return f_positionAttachment; }
  virtual void SetPositionByAbsolute(const Vector3& position);
  virtual Vector3 GetPositionByAbsolute() const;
  virtual void SetAttachMode(AttachMode attachMode, AttachScreenSize attachScreenSize = AttachScreenSize::Adjust,
                             Switch force = false);
  virtual void UpdatePosition();
  virtual void MovePosition(const Vector3& position, const MoveTiming& timing);
  bool IsPositionMoving() const { return f_tweens[TWEEN_POSITION].IsRunning(); }
  void CancelMovePosition() { f_tweens[TWEEN_POSITION].CancelMove(); }

  /// Euler angles in degrees. A move turns each angle as a plain number, not by the shortest way.
  virtual void SetRotation(const Vector3& rotation);
  const Vector3& GetRotation() const { return f_rotation; }
  virtual void SetRotationOffset(const Vector3& offset);
  const Vector3& GetRotationOffset() const { return f_rotationOffset; }
  virtual void SetRotationByAbsolute(const Vector3& rotation);
  virtual Vector3 GetRotationByAbsolute() const;
  virtual void UpdateRotation();
  virtual void LookAtGraphicObject(TransformableObject* targetObject, const Vector3& worldUp = Vector3::Up());
  virtual void LookAtPosition(const Vector3& target, const Vector3& worldUp = Vector3::Up());
  Vector3 GetForward() const { return sceneObject()->forward(); }
  virtual void MoveRotation(const Vector3& rotation, const MoveTiming& timing);
  bool IsRotationMoving() const { return f_tweens[TWEEN_ROTATION].IsRunning(); }
  void CancelMoveRotation() { f_tweens[TWEEN_ROTATION].CancelMove(); }

  virtual void SetScale(const Vector3& scale);
  const Vector3& GetScale() const { return f_scale; }
  virtual void SetScaleOffset(const Vector3& offset);
  const Vector3& GetScaleOffset() const { return f_scaleOffset; }
  virtual void UpdateScale();
  virtual void MoveScale(const Vector3& scale, const MoveTiming& timing);
  bool IsScaleMoving() const { return f_tweens[TWEEN_SCALE].IsRunning(); }
  void CancelMoveScale() { f_tweens[TWEEN_SCALE].CancelMove(); }

  /// Hangs it under another object; null brings it back to where it was before its first hook.
  virtual void Hook(engine::SceneObject* targetGameObject, Switch changedScale = true);

  virtual void OnPause(bool paused) { f_paused = paused; }
  bool IsPaused() const { return f_paused; }
  /// The player draws the game in another quality.
  virtual void OnRenderQualityChanged(Define::RenderQuality renderQuality) {}
  /// From the registry, once a frame.
  virtual void OnGraphicUpdate() {}
  virtual void UpdateMove();
  virtual void OnUpdateOfMovePosition(const Vector3& progress) { SetPosition(progress); }
  virtual void OnUpdateOfMoveRotation(const Vector3& progress) { SetRotation(progress); }
  virtual void OnUpdateOfMoveScale(const Vector3& progress) { SetScale(progress); }
  virtual void OnUpdateOfMoveColor(const Vector3& progress) {}
  virtual void OnUpdateOfMoveAlpha(const Vector3& progress) {}

  void OnAwake() override;
  void OnLateUpdate() override;

 protected:
  /// Starts a slot's move from `start`; without a duration it answers false, and the value is set at once.
  bool StartMove(int32_t slot, const Vector3& start, const Vector3& end, const MoveTiming& timing);

  engine::Ref<Task> f_owner;
  std::string f_fileName;
  float f_timeFinishedForSetting = 0;
  bool f_paused = false;
  Vector3 f_position, f_positionOffset, f_positionAttachment;
  Vector3 f_rotation, f_rotationOffset;
  Vector3 f_scale{1, 1, 1}, f_scaleOffset{1, 1, 1};
  AttachMode f_attachMode = AttachMode::None;
  AttachScreenSize f_attachScreenSize = AttachScreenSize::Adjust;
  std::array<Tween, TWEEN_MAX> f_tweens;
  bool f_moving = false;
  /// Before the first hook.
  engine::Ref<engine::SceneObject> f_firstParentGameObject;
};

/// `value` without what an offset has multiplied it by; an offset of 0 leaves it.
engine::Vector3 Unscale(const engine::Vector3& value, const engine::Vector3& offset);

}  // namespace Orvane
