/*
 * Derives from the screen's pixels and a design size how many design units the screen spans and
 * how much of them the camera shows. Adjust reduces the screen to one proportion, holds it to a
 * configured range for each area and has the helpers turn it into sizes. The results stay in
 * fields behind the header's getters, which do not follow a change of the screen until Adjust runs
 * again.
 */
#include "graphics/Display.h"

#include "engine/Camera.h"
#include "engine/Drawing.h"
#include "framework/Mathf.h"
#include "framework/SystemConfig.h"
#include "graphics/Camera.h"

namespace Orvane {

using engine::Vector2;

DEFINE_CLASS(Display, Object, "Display")

namespace {

using Mode = SystemConfig::Display::AdjustMode;

/// The design area with one side stretched to the screen's proportions.
Vector2 FixedArea(Mode mode, float width, float height, float ratio) {
  // Has to match the test in Adjust that orients the ratio. A square design counts as landscape.
  const bool portrait = width < height;
  // A portrait design 1080 wide with ratio 2 becomes 1080 x 2160.
  if (mode == Mode::FixedWidth) return {width, portrait ? width * ratio : width / ratio};
  if (mode == Mode::FixedHeight) return {portrait ? height / ratio : height * ratio, height};
  return {width, height};
}

/// The same area, its other side cut down to `shown`.
Vector2 ShownArea(Mode mode, float width, float height, float ratio, float shown) {
  const bool portrait = width < height;
  // The height stays that of the fixed area and the width follows `shown`: portrait 1080 wide,
  // ratio 2 and shown 2.5 give 864 x 2160.
  if (mode == Mode::FixedWidth)
    return portrait ? Vector2{width * ratio / shown, width * ratio} : Vector2{width / ratio * shown, width / ratio};
  if (mode == Mode::FixedHeight)
    return portrait ? Vector2{height / ratio, height / ratio * shown} : Vector2{height * ratio, height / shown};
  return {width, height};
}

float Hold(float value, const SystemConfig::Display::Range& range) { return Mathf::Clamp(value, range.min, range.max); }

}  // namespace

// Replaces a range area set through SetRangeAreaSize, so a custom one has to be set after this
// call. The camera is used unchecked and must not be null.
void Display::Adjust(Camera* mainCamera, float baseWidth, float baseHeight) {
  const SystemConfig::Display config = systemConfig() != nullptr ? systemConfig()->display : SystemConfig::Display();
  const auto& screen = engine::Drawing::Current().screen();
  const float width = static_cast<float>(screen->width()), height = static_cast<float>(screen->height());
  f_originSize = {baseWidth, baseHeight};

  // The design decides the orientation, not the screen: a portrait design on 1080 x 2400 pixels
  // gives 2.22.
  const float ratio = baseWidth < baseHeight ? height / width : width / height;
  const float fixed = Hold(ratio, config.ratioSafedArea);
  const Mode mode = config.adjustMode;
  f_fixedSize = FixedArea(mode, baseWidth, baseHeight, fixed);
  f_rangeAreaSize = ShownArea(mode, baseWidth, baseHeight, fixed, Hold(ratio, config.ratioRangeArea));
  f_viewportSize = ShownArea(mode, baseWidth, baseHeight, fixed, Hold(ratio, config.ratioViewportArea));

  engine::Camera* camera = mainCamera->GetEngineCamera();
  camera->rect = {0, 0, f_viewportSize.x, f_viewportSize.y};
  // The side with fewer pixels for each unit limits the view. A viewport of 1080 x 1920 on 1080 x
  // 2400 pixels has 1 across and 1.25 upwards, so the width decides and the half height grows from
  // 960 to 1200.
  const bool byWidth = height / f_viewportSize.y > width / f_viewportSize.x;
  const float size = byWidth ? height / width * (f_viewportSize.x * 0.5f) : f_viewportSize.y * 0.5f;
  camera->orthographicSize = size;

  f_height = f_viewportSize.y;
  f_screenScale = size == f_fixedSize.y * 0.5f ? f_fixedSize.y / height : f_fixedSize.x / width;
  f_positionScale = 1;
  // Needs the scale from above, and the screen size below builds on both.
  f_width = f_screenScale * width;
  if (mode == Mode::FixedHeight) f_screenSize = {f_screenScale * width, f_height};
  else if (mode == Mode::FixedWidth) f_screenSize = {f_width, f_screenScale * height};
}

}  // namespace Orvane
