#include "ui/TallLayout.h"

#include "engine/RectTransform.h"
#include "framework/Mathf.h"

namespace Orvane {

using engine::RectTransform;
using engine::SceneObject;
using engine::Vector2;

DEFINE_CLASS(TallLayout, Component, "TallLayout", FIELD(TallLayout, seam), FIELD(TallLayout, rise))

namespace {

/// The units by which the two sides of a seam move away from the middle.
struct Way {
  float up, down;
};

/// The part has grown, or has no height and only holds others. The seam counts from its middle.
void Spread(const SceneObject& part, float seam, Way way) {
  for (const SceneObject* child : part.children()) {
    RectTransform* rect = child->rectTransform();
    if (rect == nullptr) continue;
    const float low = rect->anchorMin().y, high = rect->anchorMax().y;
    const bool fills = low == 0 && high == 1;
    // What hangs on an edge goes with it.
    if (!fills && !(low == 0.5f && high == 0.5f)) continue;
    const Vector2 size = rect->sizeDelta(), place = rect->anchoredPosition();
    const float pivot = rect->pivot().y, middle = place.y + (0.5f - pivot) * size.y, half = size.y / 2;
    if (fills || (size.y == 0 && child->childCount() > 0)) {
      Spread(*child, seam - middle, way);
    } else if (middle - half >= seam) {
      rect->SetAnchoredPosition({place.x, place.y + way.up});
    } else if (middle + half <= seam) {
      rect->SetAnchoredPosition({place.x, place.y - way.down});
    } else {
      const float growth = way.up + way.down;
      rect->SetSizeDelta({size.x, size.y + growth});
      rect->SetAnchoredPosition({place.x, place.y + pivot * growth - way.down});
      Spread(*child, seam - middle, {growth / 2, growth / 2});
    }
  }
}

}  // namespace

void TallLayout::Grow(float height) {
  RectTransform* root = sceneObject()->rectTransform();
  if (root == nullptr || height <= 0) return;
  const Way way{height / 2 * rise, height / 2};
  f_listGrowth = way.up + way.down;
  root->SetSizeDelta(root->sizeDelta() + Vector2{0, height});
  Spread(*sceneObject(), seam, way);
}

int32_t TallLayout::RowsFor(float listHeight, int32_t rows) const {
  const float before = listHeight - f_listGrowth;
  return before > 0 ? Mathf::CeilToInt(static_cast<float>(rows) * listHeight / before) : rows;
}

}  // namespace Orvane
