#pragma once

#include "framework/Object.h"

namespace Orvane {

class Camera;

/// Turns the physical screen into design units. All areas lie around the middle of the screen, y up.
class Display final : public Object {
 public:
  DECLARE_CLASS()

  static Display* GetInstance() { return &Single<Display>("Display"); }

  /// Fits a 2D camera to the screen and works out all areas anew.
  void Adjust(Camera* mainCamera, float baseWidth, float baseHeight);

  /// Design units for each pixel.
  float GetScreenScale() const { return f_screenScale; }
  float GetPositionScale() const { return f_positionScale; }
  float GetWidth() const { return f_width; }
  float GetHeight() const { return f_height; }
  engine::Vector2 GetScreenSize() const { return f_screenSize; }
  float GetScreenWidth() const { return f_screenSize.x; }
  float GetScreenHeight() const { return f_screenSize.y; }
  engine::Vector2 GetViewportSize() const { return f_viewportSize; }
  engine::Vector2 GetOriginSize() const { return f_originSize; }
  /// Where screens lay out their widgets.
  engine::Vector2 GetRangeArea() const { return f_rangeAreaSize; }
  void SetRangeAreaSize(float width, float height) { f_rangeAreaSize = {width, height}; }

  float GetScreenTop() const { return f_screenSize.y * 0.5f; }
  float GetScreenBottom() const { return f_screenSize.y * -0.5f; }
  float GetScreenLeft() const { return f_screenSize.x * -0.5f; }
  float GetScreenRight() const { return f_screenSize.x * 0.5f; }
  float GetRangeTop() const { return f_rangeAreaSize.y * 0.5f; }
  float GetRangeBottom() const { return f_rangeAreaSize.y * -0.5f; }
  float GetRangeLeft() const { return f_rangeAreaSize.x * -0.5f; }
  float GetRangeRight() const { return f_rangeAreaSize.x * 0.5f; }
  engine::Vector2 GetFixedSize() const { return f_fixedSize; }
  float GetFixedTop() const { return f_fixedSize.y * 0.5f; }
  float GetFixedBottom() const { return f_fixedSize.y * -0.5f; }
  float GetFixedLeft() const { return f_fixedSize.x * -0.5f; }
  float GetFixedRight() const { return f_fixedSize.x * 0.5f; }

  // From the range area to the edge of the screen.
  float GetRangeTopOffset() const { return GetScreenTop() - GetRangeTop(); }
  float GetRangeBottomOffset() const { return GetRangeTop() - GetScreenTop(); }
  float GetRangeLeftOffset() const { return GetRangeRight() - GetScreenRight(); }
  float GetRangeRightOffset() const { return GetScreenRight() - GetRangeRight(); }

  void OnAwake() override { SetName("Display"); }

 private:
  float f_width = 0, f_height = 0;
  float f_screenScale = 1, f_positionScale = 1;
  engine::Vector2 f_originSize, f_rangeAreaSize, f_screenSize, f_viewportSize, f_fixedSize;
};

}  // namespace Orvane
