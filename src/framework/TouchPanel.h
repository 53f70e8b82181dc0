#pragma once

#include "engine/Enum.h"
#include "framework/InputObject.h"
#include "framework/Tween.h"

#include <array>

namespace engine {
class Camera;
}

namespace Orvane {

/// Follows one finger. Each rendered frame notes a status; each tick sees one status, the weightiest of the frames since
/// the tick before. Each beginning and each end has a tick of its own, with the place where it happened: whoever hears that a
/// finger comes down hears that it is lifted, whatever the frame rate.
class TouchPanel final : public InputObject {
 public:
  DECLARE_CLASS()

  enum class TouchStatus : int32_t { None, Began, Moved, Stationary, Ended, Canceled, Out };
  enum class ControlMode : int32_t { Manual, Auto };
  /// View: units of the target camera from the screen's middle. Screen: pixels from its bottom left corner.
  enum class PositionType : int32_t { View, Screen, Num };

  /// In thirtieths of a second, whatever the frame rate and the speed of the match.
  static constexpr int32_t DOUBLE_TOUCH_TIME = 10;
  static constexpr int32_t TOUCH_STATUS_POOL_SIZE_MAX = 100;

  // What the tick sees.
  TouchStatus GetTouchStatus() const { return f_tasked.status; }
  bool IsTouching() const { return +f_tasked.status >= 1 && +f_tasked.status <= 4; }
  engine::Vector3 GetTouchPosition(PositionType positionType) const;
  engine::Vector2 GetTouchPointOnScreen() const;
  engine::Vector3 GetBeganTouchPosition(PositionType positionType) const { return places().began[+positionType]; }
  engine::Vector3 GetEndedTouchPosition(PositionType positionType) const { return places().ended[+positionType]; }
  engine::Vector3 GetLastTouchPosition(PositionType positionType) const { return places().last[+positionType]; }
  int32_t GetTouchingTime() const { return f_touchingTime; }
  /// In the tick in which the second touch begins, and in no other.
  bool IsDoubleTouched() const { return f_tasked.doubleTouched; }
  /// The finger came down where no control answers. One that has gone up did so there as well.
  bool IsFree() const { return IsTouching() && f_tasked.free; }
  /// In the tick in which such a finger goes up. Whatever a touch "anywhere" does asks for this, since a finger that comes down on one
  /// thing and goes up on another means neither.
  bool IsTapped() const { return f_tasked.status == TouchStatus::Ended && f_tasked.free; }

  int32_t GetIndex() const { return f_index; }
  /// Which of the device's touches it follows, by place in the device's list.
  void InitParam(int32_t index) { f_index = index; }
  void Enable();
  void Disable();
  void CancelTouch();
  void SetControlMode(ControlMode controlMode);

  /// Without a camera it reads nothing.
  void SetTargetCamera(engine::Camera* camera);
  engine::Camera* GetTargetCamera() const { return f_targetCamera; }
  engine::Vector2 ToViewPosition(const engine::Vector3& screenPosition) const;
  engine::Vector2 ToScreenPosition(const engine::Vector3& viewPosition) const;

  void EnableTouchableArea() { f_enabledTouchableArea = true; }
  void DisableTouchableArea() { f_enabledTouchableArea = false; }
  /// Left, top, right and bottom in the world of the camera.
  void SetTouchableArea(float x, float y, float width, float height) { f_touchableArea = {x, y, width, height}; }
  bool IsTouchableArea(const engine::Vector3& touchPoint);
  /// Bands along the left, bottom, right and top edge in which no touch begins or ends.
  void SetOutRangeSize(const engine::Rect& size) { f_outRangeSize = size; }

  // A touch that the program makes, in view positions. It begins, moves and ends by ticks.
  void SetTouchPositionOfAutoControl(const engine::Vector3& viewPosition);
  void SetTouchPositionOfAutoControl(float x, float y) { SetTouchPositionOfAutoControl({x, y, 0}); }
  void ResetTouchPositionOfAutoControl();
  void MoveTouchPositionOfAutoControl(const engine::Vector3& viewPosition, int32_t time, Interpolation::Mode mode,
                                      Interpolation::LoopType loopType, int32_t delayTime);
  void MoveTouchPositionOfAutoControl(float x, float y, int32_t time, Interpolation::Mode mode, Interpolation::LoopType loopType,
                                      int32_t delayTime) {
    MoveTouchPositionOfAutoControl({x, y, 0}, time, mode, loopType, delayTime);
  }
  bool IsTouchPositionMovingOfAutoControl() const { return f_autoControlMoving; }

  // `TaskManager` calls these around each tick.
  void AnalysisTouchStatus();
  void CleanupTouchStatusPool();

  void OnAwake() override;
  void OnUpdate() override;
  void OnResume() override { CancelTouch(); }

 private:
  using Positions = std::array<engine::Vector3, +PositionType::Num>;
  struct Places {
    Positions now, last, began, ended;
  };
  struct Noted {
    TouchStatus status = TouchStatus::None;
    bool doubleTouched = false, free = false;
    Places places;
  };

  /// A beginning or an end.
  static bool Decides(TouchStatus status) { return status == TouchStatus::Began || status >= TouchStatus::Ended; }
  /// Where a touch began or ended counts as it was then: the finger may have gone on since, or another one have come.
  const Places& places() const { return Decides(f_tasked.status) ? f_tasked.places : f_places; }
  Noted& At(uint32_t index) { return f_touchStatusPool[index % TOUCH_STATUS_POOL_SIZE_MAX]; }

  void UpdateFingerControl();
  void UpdateAutoControl();
  void StartDoubleTouch();
  void UpdateDoubleTouch(float passed);
  void Note(TouchStatus status);
  bool IsInEdgeBand(const engine::Vector3& screenPosition) const;
  void Follow(const Positions& now);

  ControlMode f_controlMode = ControlMode::Manual;
  TouchStatus f_touchStatus = TouchStatus::None;
  Places f_places;
  int32_t f_touchingTime = 0;
  engine::Ref<engine::Camera> f_targetCamera;
  bool f_enabled = true;
  bool f_enabledTouchableArea = false;
  engine::Vector4 f_touchableArea;
  bool f_inTouchableAreas = false;
  int32_t f_index = 0;
  engine::Rect f_outRangeSize{5, 20, 5, 5};
  bool f_doubleTouchStart = false;
  float f_doubleTouchTime = 0;
  bool f_doubleTouched = false;
  /// The finger has been on no control yet, neither when it came down nor when it went up.
  bool f_free = false;
  float f_rs = 0, f_ry = 0;
  bool f_autoControlEnabled = false;
  engine::Vector3 f_autoControlPosition, f_lastAutoControlPosition;
  Tween f_autoControlMoveTween;
  bool f_autoControlMoving = false;
  std::array<Noted, TOUCH_STATUS_POOL_SIZE_MAX> f_touchStatusPool;
  /// What no tick has seen yet; during a tick, up to `f_touchStatusTickIndex`.
  uint32_t f_touchStatusStartIndex = 0, f_touchStatusEndIndex = 0, f_touchStatusTickIndex = 0;
  Noted f_tasked;
  int64_t f_lastTick = 0;
};

}  // namespace Orvane
