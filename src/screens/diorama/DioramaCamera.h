#pragma once

#include "engine/Ref.h"
#include "engine/Vector.h"
#include "framework/Color.h"
#include "framework/Services.h"

#include <cstdint>
#include <string_view>

namespace Orvane {

class AntialiasingCameraEffect;
class Camera;
class DepthOfFieldCameraEffect;
class Model;

/// The game's 3D camera while the player is at home. A finger turns it, which goes on for a moment; two fingers, or buttons,
/// bring it nearer; left alone it sways, if the player likes that. Other views of the same place borrow it.
class DioramaCamera : private Services {
 public:
  using Vector3 = engine::Vector3;

  struct View {
    Vector3 position, rotation;
    float fieldOfView;
  };
  enum Zoom : int32_t { Near, Far };

  /// Thirtieths of a second.
  static constexpr int32_t TIME_CAMERA_ZOOM = 5, TIME_MODE_CAMERA = 10;
  static constexpr int32_t TIME_AUTO_CAMER_DEMO_START = 60;
  static constexpr float CAMERA_AUTO_MOVE_SPEED = 0.08f;

  DioramaCamera();
  /// The next scene has the light that it had before, and the player finds the view again as it was left.
  void Leave() const;
  /// The edges of what may be seen are parts of that model.
  void SetLimits(const Model* marks);
  /// The lens keeps the middle of the stand sharp.
  void FocusOn(const Model& stand) const;

  void MoveCamera(const View& view) const;
  /// Straight over what is that wide.
  void LookDown(float width) const;
  /// Back to where the player has turned it.
  void RestoreCameraPosition() const;
  void MoveZoom(Zoom zoom);
  bool IsAt(Zoom zoom) const;

  /// One tick of the player's own view.
  void Update();
  /// Since the finger came down nothing has turned.
  bool IsFigureSelectable() const { return f_figureSelectable; }
  engine::Ray ScreenPositionToRay(const Vector3& position) const;

 private:
  static Vector3 CalcPosition(float zoomRate);
  bool IsMoving() const;
  bool UpdateUserCameraControl();
  void Pinch();
  void UpdateAutoCameraControl();
  void UpdateCameraPosition();
  bool IsCameraLimitX(float moveX) const;
  bool IsCameraLimitY(float moveY) const;
  /// From -1 to 1 over the screen.
  engine::Vector2 CalcNormalizedDevicePosition(std::string_view mark) const;

  const Color f_ambientColor;
  engine::Ref<Camera> f_camera;
  engine::Ref<DepthOfFieldCameraEffect> f_dofCameraEffect;
  engine::Ref<AntialiasingCameraEffect> f_antialiasingCameraEffect;
  /// As a match has them.
  float f_antialiasingEdgeThresholdOriginal = -1, f_antialiasingEdgeSharpnessOriginal = -1;
  engine::Ref<const Model> f_marks;
  float f_fieldOfView;
  /// x nods, y turns.
  Vector3 f_cameraRotate;
  /// From the near place to the far one.
  float f_cameraZoomRate;
  int32_t f_cameraZoomCount;
  /// Degrees a tick: x turns, y nods.
  engine::Vector2 f_cameraMoveSpeed;
  int32_t f_reduceCount = 0, f_noTouchCount = 0;
  bool f_moveLeft = false, f_touchStarted = false, f_figureSelectable = false;
  Vector3 f_lastTouchPosition;
  float f_lastPinchDistance = 0;
};

}  // namespace Orvane
