#pragma once

#include "engine/Scene.h"

#include <memory>
#include <optional>

namespace engine {

class Material;
class RenderTexture;

enum class ClearFlag : int32_t { Skybox = 0, SolidColor = 1, Depth = 2, Nothing = 3 };
std::span<const EnumName> NamesOf(ClearFlag);

/// Draws the objects on its layers. Cameras share one picture: they draw into it by depth, lowest first.
class Camera final : public Component {
 public:
  DECLARE_CLASS()

  bool orthographic = false;
  /// Half the height that it sees, in units.
  float orthographicSize = 5;
  /// Vertical, in degrees.
  float fieldOfView = 60;
  /// A narrower picture opens upwards, and sees as far to the sides as one of this width over height.
  float leastAspect = 0;
  /// The narrowest screen that scenes are composed for.
  static constexpr float PHONE_ASPECT = 640.0f / 1136;
  /// May be negative.
  float nearClipPlane = 0.3f;
  float farClipPlane = 1000;
  float depth = 0;
  /// A bit for each layer.
  uint32_t cullingMask = 0xFFFFFFFF;
  ClearFlag clearFlag = ClearFlag::SolidColor;
  Color backgroundColor{0.1f, 0.1f, 0.12f, 1};
  /// Normalised. Kept as written, whatever its size; drawing holds it to the target.
  Rect rect{0, 0, 1, 1};
  /// Draws here instead of into the common picture.
  std::shared_ptr<RenderTexture> targetTexture;
  /// For image effects that ask: how far everything solid is in the picture, in red as a share of the far plane.
  std::shared_ptr<RenderTexture> distances;
  /// Settings that are kept for whoever asks.
  int32_t renderingPath = -1;
  bool allowHDR = true;
  bool allowMSAA = true;

  /// In pixels of the target or the screen.
  Rect pixelRect() const;
  void SetPixelRect(const Rect& pixels);
  int pixelWidth() const { return static_cast<int>(pixelRect().width); }
  int pixelHeight() const { return static_cast<int>(pixelRect().height); }
  /// Width over height.
  float aspect() const;

  /// What the settings give, unless one was set by hand.
  Matrix4 projectionMatrix() const;
  void SetProjectionMatrix(const Matrix4& matrix) { f_projection = matrix; }
  void ResetProjectionMatrix() { f_projection.reset(); }
  Matrix4 worldToCamera() const;

  // Viewport positions run from 0 to 1, screen positions are pixels with y up; z is the distance from the camera.
  Vector3 WorldToViewportPoint(const Vector3& world) const;
  Vector3 ViewportToWorldPoint(const Vector3& viewport) const;
  Vector3 ViewportToScreenPoint(const Vector3& viewport) const;
  Vector3 ScreenToViewportPoint(const Vector3& screen) const;
  Vector3 WorldToScreenPoint(const Vector3& world) const { return ViewportToScreenPoint(WorldToViewportPoint(world)); }
  Vector3 ScreenToWorldPoint(const Vector3& screen) const { return ViewportToWorldPoint(ScreenToViewportPoint(screen)); }
  Ray ViewportPointToRay(const Vector3& viewport) const;
  Ray ScreenPointToRay(const Vector3& screen) const { return ViewportPointToRay(ScreenToViewportPoint(screen)); }

  /// Draws now, image hooks included, also while its object is hidden.
  void Render();

 private:
  std::optional<Matrix4> f_projection;
};

/// A component on a camera's object that is told before the camera gathers what it draws.
class CameraHook : public Component {
 public:
  DECLARE_CLASS()

  virtual void HandlePreCull() {}
  /// Its hooks only draw, and the same whenever the scene is the same: then the last picture may stay without them.
  virtual bool repeats() const { return false; }
};

/// Works on the picture after its camera has drawn, in attach order.
class ImageEffect : public CameraHook {
 public:
  DECLARE_CLASS()

  /// `source` is all that has been drawn so far, not only this camera's layers. May switch itself off; what it does not
  /// write to the target stays as it was in the source. A null target is the common picture.
  virtual void HandleImage(const std::shared_ptr<RenderTexture>& source, const std::shared_ptr<RenderTexture>& target) {}
  /// While false it is not asked, which saves a copy of the picture.
  virtual bool ChangesPicture() const { return true; }
  /// Asks for `Camera::distances`.
  virtual bool NeedsDistances() const { return false; }
};

}  // namespace engine
