/*
 * Turns a camera's settings into a pixel rectangle and matrices, and converts points between
 * world, viewport and screen. The pixel rectangle gives the aspect, the aspect shapes the
 * projection, and the conversions build on both. Nothing is cached: each call works from the
 * current settings, target size and object position, while a projection set by hand replaces the
 * computed one throughout.
 */
#include "engine/Camera.h"

#include "engine/Drawing.h"
#include "engine/Trigonometry.h"

namespace engine {

DEFINE_CLASS(Camera, Component, "engine.Camera", FIELD(Camera, orthographic), FIELD(Camera, orthographicSize),
             FIELD(Camera, fieldOfView), FIELD(Camera, leastAspect), FIELD(Camera, nearClipPlane), FIELD(Camera, farClipPlane),
             FIELD(Camera, depth), FIELD(Camera, cullingMask), FIELD(Camera, clearFlag), FIELD(Camera, backgroundColor), FIELD(Camera, rect),
             FIELD(Camera, targetTexture), FIELD(Camera, renderingPath), FIELD(Camera, allowHDR),
             FIELD(Camera, allowMSAA))
DEFINE_CLASS(CameraHook, Component, "engine.CameraHook")
DEFINE_CLASS(ImageEffect, CameraHook, "engine.ImageEffect")

namespace {

Vector2 TargetSize(const Camera& camera) {
  const Texture* target = Usable(camera.targetTexture);
  if (target == nullptr) target = Drawing::Current().screen().get();
  // At least one pixel each way, because SetPixelRect divides by this size.
  return {static_cast<float>(std::max(1, target->width())), static_cast<float>(std::max(1, target->height()))};
}

float Hold01(float value) { return std::clamp(value, 0.0f, 1.0f); }

}  // namespace

Rect Camera::pixelRect() const {
  const Vector2 size = TargetSize(*this);
  // The edges are clamped, not the size: edges at -0.25 and 0.5 on a target 800 wide give left 0
  // and width 400. A right edge before the left one gives width 0, never a negative one.
  const float left = Hold01(rect.x), bottom = Hold01(rect.y);
  const float right = std::max(left, Hold01(rect.xMax())), top = std::max(bottom, Hold01(rect.yMax()));
  return {left * size.x, bottom * size.y, (right - left) * size.x, (top - bottom) * size.y};
}

void Camera::SetPixelRect(const Rect& pixels) {
  const Vector2 size = TargetSize(*this);
  rect = {pixels.x / size.x, pixels.y / size.y, pixels.width / size.x, pixels.height / size.y};
}

float Camera::aspect() const {
  const Rect pixels = pixelRect();
  // An empty rectangle counts as square, which keeps the projection free of a division by zero.
  return pixels.height > 0 && pixels.width > 0 ? pixels.width / pixels.height : 1;
}

Matrix4 Camera::projectionMatrix() const {
  if (f_projection) return *f_projection;
  if (!orthographic) {
    constexpr float HALF = 0.5f * 0.017453292f;
    // How much the view must open upwards to keep the width of leastAspect. With leastAspect 1, an
    // aspect of 0.5 and 60 degrees, the factor is 2: tan 30 = 0.577 becomes 1.155, an angle of
    // about 98 degrees. A factor of 1 uses fieldOfView untouched.
    const float taller = std::max(leastAspect / aspect(), 1.0f);
    const float angle = taller == 1 ? fieldOfView : trigonometry::Atan(trigonometry::Tan(fieldOfView * HALF) * taller) / HALF;
    return Matrix4::Perspective(angle, aspect(), nearClipPlane, farClipPlane);
  }
  const float height = orthographicSize, width = height * aspect();
  return Matrix4::Orthographic(-width, width, -height, height, nearClipPlane, farClipPlane);
}

Matrix4 Camera::worldToCamera() const {
  // The scale of the camera's object does not stretch what it sees.
  return Matrix4::Trs(sceneObject()->position(), sceneObject()->rotation(), Vector3::One()).Inverse();
}

Vector3 Camera::WorldToViewportPoint(const Vector3& world) const {
  const Vector3 seen = worldToCamera().MultiplyPoint(world);
  const Vector3 clip = projectionMatrix().ProjectPoint(seen);
  return {clip.x * 0.5f + 0.5f, clip.y * 0.5f + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorldPoint(const Vector3& viewport) const {
  // The depth is taken on the axis, so a matrix set by hand must give equal depth to all points at
  // one distance.
  const Matrix4 projection = projectionMatrix();
  // The depth that the projection gives to a point at this distance.
  const float depth = projection.ProjectPoint({0, 0, viewport.z}).z;
  Vector3 seen = projection.Inverse().ProjectPoint({viewport.x * 2 - 1, viewport.y * 2 - 1, depth});
  // Puts back the exact distance asked for, whatever the inverse has rounded.
  seen.z = viewport.z;
  return worldToCamera().Inverse().MultiplyPoint(seen);
}

Vector3 Camera::ViewportToScreenPoint(const Vector3& viewport) const {
  const Rect pixels = pixelRect();
  return {pixels.x + viewport.x * pixels.width, pixels.y + viewport.y * pixels.height, viewport.z};
}

Vector3 Camera::ScreenToViewportPoint(const Vector3& screen) const {
  const Rect pixels = pixelRect();
  if (pixels.width <= 0 || pixels.height <= 0) return {0, 0, screen.z};
  return {(screen.x - pixels.x) / pixels.width, (screen.y - pixels.y) / pixels.height, screen.z};
}

Ray Camera::ViewportPointToRay(const Vector3& viewport) const {
  const Vector3 start = ViewportToWorldPoint({viewport.x, viewport.y, nearClipPlane});
  // An orthographic camera looks the same way everywhere.
  if (orthographic && !f_projection) return {start, sceneObject()->forward()};
  // A second point one unit deeper gives the direction through the projection itself, so this also
  // serves a matrix set by hand, whatever `orthographic` says.
  const Vector3 end = ViewportToWorldPoint({viewport.x, viewport.y, nearClipPlane + 1});
  return {start, (end - start).Normalized()};
}

}  // namespace engine
