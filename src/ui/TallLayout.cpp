#include "ui/TallLayout.h"

#include "engine/RectTransform.h"
#include "framework/Mathf.h"

namespace Orvane {

using engine::RectTransform;
using engine::SceneObject;
using engine::Vector2;

DEFINE_CLASS(TallLayout, Component, "TallLayout", FIELD(TallLayout, seam))

namespace {

/// The part itself has grown, or has no height and only holds others. The seam counts from its middle.
void Spread(const SceneObject& part, float seam, float growth) {
  for (const SceneObject* child : part.children()) {
    RectTransform* rect = child->rectTransform();
    if (rect == nullptr) continue;
    const float low = rect->anchorMin().y, high = rect->anchorMax().y;
    const bool fills = low == 0 && high == 1;
    // What hangs on an edge goes with it.
    if (!fills && !(low == 0.5f && high == 0.5f)) continue;
    const Vector2 size = rect->sizeDelta(), place = rect->anchoredPosition();
    const float middle = place.y + (0.5f - rect->pivot().y) * size.y, half = size.y / 2;
    const bool groups = size.y == 0 && child->childCount() > 0;
    if (!fills && !groups) {
      const bool above = middle - half >= seam;
      if (above || middle + half <= seam) {
        rect->SetAnchoredPosition({place.x, place.y + (above ? growth : -growth) / 2});
        continue;
      }
      rect->SetSizeDelta({size.x, size.y + growth});
      rect->SetAnchoredPosition({place.x, place.y + (rect->pivot().y - 0.5f) * growth});
    }
    Spread(*child, seam - middle, growth);
  }
}

}  // namespace

void TallLayout::Grow(float height) {
  RectTransform* root = sceneObject()->rectTransform();
  const float growth = root != nullptr ? height - root->size().y : 0;
  if (growth <= 0) return;
  f_growth += growth;
  root->SetSizeDelta(root->sizeDelta() + Vector2{0, growth});
  Spread(*sceneObject(), seam, growth);
}

int32_t TallLayout::RowsFor(float listHeight, int32_t rows) const {
  if (listHeight <= f_growth) return rows;
  return Mathf::CeilToInt(static_cast<float>(rows) * listHeight / (listHeight - f_growth));
}

}  // namespace Orvane
