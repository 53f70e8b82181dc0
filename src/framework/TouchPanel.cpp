#include "framework/TouchPanel.h"

#include "engine/Camera.h"
#include "engine/Drawing.h"
#include "engine/Touch.h"
#include "framework/SystemConfig.h"
#include "graphics/Graphic.h"

namespace Orvane {

using engine::Rect;
using engine::TouchPhase;
using engine::Vector2;
using engine::Vector3;

DEFINE_CLASS(InputObject, Object, "InputObject")
DEFINE_CLASS(TouchPanel, InputObject, "TouchPanel")

namespace {

constexpr int32_t TouchStatusPriorities[] = {0, 3, 2, 1, 4, 4, 0};
/// In view units. Whoever has rested within the first of them, goes as far as the second between two ticks, and lets go, has pulled.
/// What comes and goes between two frames is the business of `engine::TouchInput`.
constexpr float REST_RANGE = 20, SHORTEST_FLICK = 60;

Vector2 ScreenSize() {
  const auto& screen = engine::Drawing::Current().screen();
  return {static_cast<float>(screen->width()), static_cast<float>(screen->height())};
}

}  // namespace

void InputObject::OnAwake() {
  if (const SystemConfig* config = systemConfig()) f_repeatCount = config->input.buttonRepeatIntervalTime;
}

void TouchPanel::OnAwake() {
  InputObject::OnAwake();
  SetName("TouchPanel");
  f_lastTick = engine::World::Current().clock().tickCount();
}

Vector3 TouchPanel::GetTouchPosition(PositionType positionType) const { return places().now[+positionType]; }

Vector2 TouchPanel::GetTouchPointOnScreen() const {
  const auto point = GetTouchPosition(PositionType::Screen);
  return {point.x, point.y};
}

// The screen

void TouchPanel::SetTargetCamera(engine::Camera* camera) {
  f_targetCamera = camera;
  if (camera == nullptr) return;
  f_rs = camera->orthographicSize / (camera->rect.height * 0.5f);
  f_ry = camera->rect.height / ScreenSize().y;
}

Vector2 TouchPanel::ToViewPosition(const Vector3& p) const {
  const Vector2 size = ScreenSize();
  return {(p.x - size.x * 0.5f) * f_rs * f_ry, (p.y - size.y * 0.5f) * f_rs * f_ry};
}

Vector2 TouchPanel::ToScreenPosition(const Vector3& v) const {
  const Vector2 size = ScreenSize();
  const float scale = f_rs * f_ry;
  if (scale == 0) return size * 0.5f;
  return {v.x / scale + size.x * 0.5f, v.y / scale + size.y * 0.5f};
}

bool TouchPanel::IsTouchableArea(const Vector3& touchPoint) {
  if (!f_enabledTouchableArea) return true;
  if (!f_targetCamera) return false;
  const Vector3 world = f_targetCamera->ScreenToWorldPoint({touchPoint.x, touchPoint.y, 0});
  return f_touchableArea.x <= world.x && world.x <= f_touchableArea.z && f_touchableArea.w <= world.y &&
         world.y <= f_touchableArea.y;
}

bool TouchPanel::IsInEdgeBand(const Vector3& p) const {
  const Vector2 size = ScreenSize();
  const float hx = (p.x - std::floor(size.x / 2)) * f_rs * f_ry, hy = (p.y - std::floor(size.y / 2)) * f_rs * f_ry;
  const float ex = f_rs * size.x * f_ry * 0.5f, ey = f_rs * size.y * f_ry * 0.5f;
  return hx < f_outRangeSize.x - ex || hx > ex - f_outRangeSize.width || hy < f_outRangeSize.y - ey ||
         hy > ey - f_outRangeSize.height;
}

// Frames

void TouchPanel::OnUpdate() {
  if (!f_enabled || !f_targetCamera || f_controlMode != ControlMode::Manual) return;
  const TouchStatus last = std::exchange(f_touchStatus, TouchStatus::None);
  UpdateFingerControl();
  // Another finger rests on the screen where the last one was lifted from it: it has not come all the way from there.
  if (last >= TouchStatus::Ended && f_touchStatus > TouchStatus::Began) {
    f_touchingTime = 0;
    f_places.began = f_places.now;
    f_free = false;
  }
  UpdateDoubleTouch(engine::World::Current().clock().unscaledDeltaTime() / engine::Clock::TICK_SECONDS);
  Note(f_touchStatus);
  if (f_touchStatus == TouchStatus::None || f_touchStatus >= TouchStatus::Ended) f_free = false;
}

void TouchPanel::Follow(const Positions& now) { f_places.last = std::exchange(f_places.now, now); }

void TouchPanel::UpdateFingerControl() {
  const auto touches = engine::World::Current().touches().touches();
  if (touches.size() <= static_cast<size_t>(f_index)) return;
  const engine::Touch& touch = touches[static_cast<size_t>(f_index)];
  const Vector3 p = touch.position;
  const bool inside = IsTouchableArea(p);
  // A touch that began outside is ignored until it ends; one that leaves does not come back.
  if (touch.phase != TouchPhase::Began && !f_inTouchableAreas) return;
  f_inTouchableAreas = inside;
  if (!inside) return;

  const Positions now{Vector3(ToViewPosition(p)), p};
  switch (touch.phase) {
    case TouchPhase::Began:
      f_touchStatus = IsInEdgeBand(p) ? TouchStatus::Moved : TouchStatus::Began;
      f_free = f_touchStatus == TouchStatus::Began && !Graphic::GetInstance()->IsOnControl(touch.position);
      f_touchingTime = 0;
      f_places.began = now;
      StartDoubleTouch();
      break;
    case TouchPhase::Moved:
      f_touchStatus = TouchStatus::Moved;
      ++f_touchingTime;
      break;
    case TouchPhase::Stationary:
      f_touchStatus = TouchStatus::Stationary;
      ++f_touchingTime;
      break;
    case TouchPhase::Ended:
      f_touchStatus = IsInEdgeBand(p) ? TouchStatus::Canceled : TouchStatus::Ended;
      f_free = f_free && !Graphic::GetInstance()->IsOnControl(touch.position);
      f_places.ended = now;
      break;
    case TouchPhase::Cancelled: f_touchStatus = TouchStatus::Canceled; break;
  }
  Follow(now);
}

void TouchPanel::UpdateAutoControl() {
  if (f_autoControlMoving) {
    if (f_autoControlMoveTween.Update()) f_autoControlPosition = f_autoControlMoveTween.GetProgress();
    f_autoControlMoving = f_autoControlMoveTween.IsRunning();
  }
  const bool held = f_autoControlEnabled && IsTouchableArea(f_autoControlPosition);
  const Vector3 before = std::exchange(f_lastAutoControlPosition, f_autoControlPosition);
  const bool down = +f_touchStatus >= +TouchStatus::Began && +f_touchStatus <= +TouchStatus::Stationary;
  if (held) {
    if (f_touchStatus == TouchStatus::None) {
      f_touchStatus = TouchStatus::Began;
    } else if (down) {
      const bool moved = f_autoControlPosition.x != before.x || f_autoControlPosition.y != before.y;
      f_touchStatus = moved ? TouchStatus::Moved : TouchStatus::Stationary;
      ++f_touchingTime;
    }
  } else if (down) {
    f_touchStatus = f_autoControlEnabled ? TouchStatus::Canceled : TouchStatus::Ended;
  } else if (f_touchStatus == TouchStatus::Ended || f_touchStatus == TouchStatus::Canceled) {
    f_touchStatus = TouchStatus::None;
    return;
  }
  // It is lifted where it was last, as anybody's finger is.
  const Vector3& place = f_touchStatus == TouchStatus::Ended ? before : f_autoControlPosition;
  const Positions now{place, Vector3(ToScreenPosition(place))};
  if (f_touchStatus == TouchStatus::Began) {
    f_touchingTime = 0;
    f_places.began = now;
    StartDoubleTouch();
  } else if (f_touchStatus == TouchStatus::Ended) {
    f_places.ended = now;
  }
  if (f_touchStatus != TouchStatus::None) Follow(now);
}

void TouchPanel::StartDoubleTouch() {
  if (f_doubleTouched) return;
  if (!f_doubleTouchStart) {
    f_doubleTouchStart = true;
    f_doubleTouchTime = 0;
  } else if (const auto passed = std::lround(f_doubleTouchTime); passed >= 2 && passed < DOUBLE_TOUCH_TIME) {
    f_doubleTouchStart = false;
    f_doubleTouched = true;
  }
}

void TouchPanel::UpdateDoubleTouch(float passed) {
  if (f_doubleTouchStart && std::lround(f_doubleTouchTime += passed) > DOUBLE_TOUCH_TIME) f_doubleTouchStart = false;
  if (f_touchStatus != TouchStatus::Began) f_doubleTouched = false;
}

// Ticks

void TouchPanel::Note(TouchStatus status) { At(f_touchStatusEndIndex++) = {status, f_doubleTouched, f_free, f_places}; }

void TouchPanel::AnalysisTouchStatus() {
  // Nobody has read it for a while, as a talk lay over its lesson: those touches were the talk's.
  const int64_t tick = engine::World::Current().clock().tickCount();
  if (tick > std::exchange(f_lastTick, tick) + 1) f_touchStatusStartIndex = f_touchStatusEndIndex;
  if (f_controlMode == ControlMode::Auto && f_enabled && f_targetCamera) {
    // The program counts in ticks: at triple speed a touch of one tick lies between two frames.
    UpdateAutoControl();
    UpdateDoubleTouch(1);
    Note(f_touchStatus);
  }
  f_touchStatusTickIndex = f_touchStatusEndIndex;
  if (f_touchStatusStartIndex == f_touchStatusEndIndex) {
    // No frame since the last tick: the finger stays as it was, but neither begins nor ends twice.
    f_tasked.doubleTouched = false;
    if (f_tasked.status == TouchStatus::Began) f_tasked.status = TouchStatus::Stationary;
    else if (Decides(f_tasked.status)) f_tasked.status = TouchStatus::None;
    return;
  }
  const auto isFar = [](const Noted& noted) {
    return Vector3::Distance(noted.places.now[+PositionType::View], noted.places.began[+PositionType::View]) >= SHORTEST_FLICK;
  };
  const auto flicked = [&](const Noted& ended) {
    // Another finger that has taken its place since would pull from elsewhere.
    return ended.status == TouchStatus::Ended && (f_touchStatus == TouchStatus::Ended || f_touchStatus == TouchStatus::None) &&
           Vector3::Distance(f_tasked.places.now[+PositionType::View], ended.places.began[+PositionType::View]) < REST_RANGE &&
           isFar(ended);
  };
  // The first beginning or end counts, and whatever follows it up to the next one, which waits for the next tick. So does the end
  // of a pull that no tick has seen, and a pull that follows its beginning at once: its end may be all that the next tick gets.
  uint32_t seen = f_touchStatusStartIndex;
  while (++f_touchStatusStartIndex != f_touchStatusEndIndex) {
    const TouchStatus status = At(f_touchStatusStartIndex).status, before = At(seen).status;
    if (Decides(before)) {
      if (Decides(status) || (status == TouchStatus::Moved && isFar(At(f_touchStatusStartIndex)))) break;
    } else if (before == TouchStatus::Moved && flicked(At(f_touchStatusStartIndex))) {
      break;
    } else if (Decides(status) || TouchStatusPriorities[+status] > TouchStatusPriorities[+before]) {
      seen = f_touchStatusStartIndex;
    }
  }
  f_tasked = At(seen);
}

void TouchPanel::CleanupTouchStatusPool() {
  // What the tick itself has switched off is over with it.
  f_touchStatusEndIndex = f_touchStatusTickIndex;
}

// Switches

void TouchPanel::CancelTouch() {
  // Of what still waits for the next ticks only an end comes through: somebody has seen that touch begin.
  if (f_touchStatusStartIndex != f_touchStatusTickIndex)
    f_touchStatusTickIndex = f_touchStatusStartIndex + (At(f_touchStatusStartIndex).status >= TouchStatus::Ended);
  if (f_touchStatus == TouchStatus::None || f_touchStatus == TouchStatus::Ended) return;
  f_touchStatus = TouchStatus::Canceled;
  Note(f_touchStatus);
}

void TouchPanel::Enable() {
  if (!f_enabled) CancelTouch();
  f_enabled = true;
}

void TouchPanel::Disable() {
  if (f_enabled) CancelTouch();
  f_enabled = false;
}

void TouchPanel::SetControlMode(ControlMode controlMode) {
  f_controlMode = controlMode;
  f_touchStatus = TouchStatus::None;
  Note(f_touchStatus);
  if (controlMode == ControlMode::Auto) ResetTouchPositionOfAutoControl();
}

void TouchPanel::SetTouchPositionOfAutoControl(const Vector3& viewPosition) {
  f_autoControlPosition = viewPosition;
  f_autoControlEnabled = true;
}

void TouchPanel::ResetTouchPositionOfAutoControl() {
  f_autoControlPosition = {};
  f_autoControlEnabled = false;
}

void TouchPanel::MoveTouchPositionOfAutoControl(const Vector3& viewPosition, int32_t time, Interpolation::Mode mode,
                                                Interpolation::LoopType loopType, int32_t delayTime) {
  if (time < 1) return SetTouchPositionOfAutoControl({viewPosition.x, viewPosition.y, 0});
  f_autoControlMoveTween.Move(f_autoControlPosition, {viewPosition.x, viewPosition.y, 0}, time, mode, loopType, delayTime);
  f_autoControlMoving = true;
}

}  // namespace Orvane
