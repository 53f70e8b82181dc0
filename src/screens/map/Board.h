#pragma once

#include "engine/Vector.h"
#include "framework/Interpolation.h"
#include "framework/Task.h"

#include <string_view>

namespace Orvane {

class Camera;
class Model;

/// A board that lies in the world, and the game's 3D camera over it. One finger pulls the board along, which glides on when
/// it is let go, two change how far the camera is away; screens move the camera in ticks.
class Board : public Task {
 public:
  using Vector3 = engine::Vector3;
  using Mode = Interpolation::Mode;

  static constexpr float DISTANCE_CAMERA_DEFAULT = 35, DISTANCE_CAMERA_MIN = 50, DISTANCE_CAMERA_MAX = 20;

  Board();

  // The camera looks at a point of the board.
  void SetPositionCamera(const Vector3& position);
  /// Even beyond the board's edges.
  void SetPositionCameraForce(const Vector3& position);
  const Vector3& GetPositionCamera() const { return f_cameraPosition; }
  /// A move without clamping may end outside; whatever comes after it is held to the board again.
  void MovePositionCamera(const Vector3& position, int32_t time, Mode mode, bool enabledClamp);
  void CancelMovePositionCamera();
  /// Moves of the place and of the distance count.
  bool IsPositionMovingCamera() const { return f_positionMove.IsRunning() || f_distanceMove.IsRunning(); }

  /// In degrees; the first is the tilt, 90 from straight above.
  void SetRotationCamera(const Vector3& rotation);
  const Vector3& GetRotationCamera() const { return f_cameraRotation; }
  void MoveRotationCamera(const Vector3& rotation, int32_t time, Mode mode) {
    f_rotationMove.Start(f_cameraRotation, rotation, time, mode);
  }
  void CancelMoveRotationCamera() { f_rotationMove = {}; }
  bool IsRotationMovingCamera() const { return f_rotationMove.IsRunning(); }

  void SetDistanceCamera(float distance);
  void MoveDistanceCamera(float distance, int32_t time, Mode mode) { f_distanceMove.Start(f_distance, distance, time, mode); }
  void CancelMoveDistanceCamera() { f_distanceMove = {}; }
  float GetDistanceCamera() const { return f_distance; }
  /// From there the board follows the finger at its usual pace: the farther away, the faster.
  void SetDistanceCameraDefault(float distance) { f_defaultCameraDistance = distance; }
  /// How far, and how near, two fingers bring the camera.
  void SetDistanceCameraMin(float distance) { f_minCameraDistance = distance; }
  void SetDistanceCameraMax(float distance) { f_maxCameraDistance = distance; }
  Camera* GetCamera() const { return f_camera; }

  /// What already moves goes on either way.
  void EnableControl() { f_controlEnabled = true; }
  /// A finger that comes down meanwhile never pulls the board.
  void DisableControl() {
    f_controlEnabled = false;
    f_spriteTouched = true;
  }

  /// Its four markers "gameobject_..." tell how far the camera goes. The owner has loaded it.
  void SetData(std::string_view fileName);
  Model* model() const { return f_model; }
  virtual Vector3 ClampPosition(const Vector3& position) const;

  void OnAwake() override;
  void OnUpdate() override;

 protected:
  virtual void OnTouchBegan();
  virtual void OnTouchMoved();
  virtual void OnTouchEnded();
  /// Where the camera stands when it looks at its point from there.
  Vector3 CameraPlace(float distance) const;

 private:
  /// A move of T ticks gives T + 1 values, from the start to the end. Without a duration it never runs.
  template <class T>
  struct TimedMove {
    void Start(const T& from, const T& to, int32_t ticks, Mode by) {
      start = from, end = to, passed = 0, time = ticks, mode = by;
    }
    bool IsRunning() const { return time > 0; }
    T Next() { return Interpolation::Calc(start, end, static_cast<float>(passed++) / static_cast<float>(time), mode); }

    T start{}, end{};
    int32_t passed = 0, time = 0;
    Mode mode = Mode::Sub;
  };

  template <class T, class F>
  static bool Advance(TimedMove<T>& move, F apply);
  void PlaceCamera();
  void UpdateTouchStasus();
  void Glide();

  engine::Ref<Camera> f_camera;
  engine::Ref<Model> f_model;
  float f_defaultCameraDistance = DISTANCE_CAMERA_DEFAULT, f_minCameraDistance = DISTANCE_CAMERA_MIN,
        f_maxCameraDistance = DISTANCE_CAMERA_MAX;
  /// How far the look point may go.
  float f_rimitPositionTop = -1, f_rimitPositionBottom = -1, f_rimitPositionLeft = -1, f_rimitPositionRight = -1;
  TimedMove<Vector3> f_positionMove, f_rotationMove;
  TimedMove<float> f_distanceMove;
  float f_distance = DISTANCE_CAMERA_DEFAULT, f_pinchStartDistance = -1;
  Vector3 f_cameraPosition, f_cameraRotation;
  Vector3 f_touchPosition;
  /// What the finger has gone in the last tick.
  Vector3 f_moved;
  /// How fast it glides: x and z of the board.
  Vector3 f_addPosition;
  bool f_controlEnabled = true, f_scrolling = false, f_pinching = false, f_enabledClamp = true;
  /// The finger began on something else than the board.
  bool f_spriteTouched = true;
};

}  // namespace Orvane
