/*
 * Works out an object's size and local position from anchors, pivot, size delta and anchored
 * position within the parent's rectangle. The setters store a value and call Update, which carries
 * the result down through the children. PositionWritten goes the other way and derives the
 * anchored position from a local one.
 */
#include "engine/RectTransform.h"

namespace engine {

DEFINE_CLASS(RectTransform, Component, "engine.RectTransform", FIELD_NAMED(RectTransform, f_anchorMin, "anchorMin"),
             FIELD_NAMED(RectTransform, f_anchorMax, "anchorMax"), FIELD_NAMED(RectTransform, f_pivot, "pivot"),
             FIELD_NAMED(RectTransform, f_sizeDelta, "size"), FIELD_NAMED(RectTransform, f_anchoredPosition, "position"))

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
  f_anchorMin = min;
  f_anchorMax = max;
  Update();
}

void RectTransform::SetPivot(Vector2 pivot) {
  if (f_pivot == pivot) return;
  f_pivot = pivot;
  // Update counts only changes of size, so a new pivot has to be counted here.
  ++f_version;
  Update();
}

void RectTransform::SetSizeDelta(Vector2 size) {
  if (f_sizeDelta == size) return;
  f_sizeDelta = size;
  Update();
}

void RectTransform::SetAnchoredPosition(Vector2 position) {
  if (f_anchoredPosition == position) return;
  f_anchoredPosition = position;
  Update();
}

void RectTransform::SetSize(Vector2 size) {
  const Vector2 parent = ParentSize(), span = f_anchorMax - f_anchorMin;
  // In a parent 800 wide with anchors at 0 and 1, a width of 780 is stored as -20.
  SetSizeDelta({size.x - parent.x * span.x, size.y - parent.y * span.y});
}

std::array<Vector3, 4> RectTransform::worldCorners() const {
  const Rect r = rect();
  const Matrix4& m = sceneObject()->localToWorld();
  return {m.MultiplyPoint({r.x, r.y}), m.MultiplyPoint({r.x, r.yMax()}), m.MultiplyPoint({r.xMax(), r.yMax()}),
          m.MultiplyPoint({r.xMax(), r.y})};
}

Vector2 RectTransform::ParentSize() const {
  const SceneObject* parent = sceneObject()->parent();
  // Without a rectangle above, the parent's size is zero and the size delta alone is the size.
  return parent != nullptr && parent->rectTransform() != nullptr ? parent->rectTransform()->size() : Vector2();
}

/// Where the pivot rests at anchored position 0, in the parent's space.
Vector2 RectTransform::AnchorPoint() const {
  const SceneObject* parent = sceneObject()->parent();
  const RectTransform* above = parent != nullptr ? parent->rectTransform() : nullptr;
  if (above == nullptr) return {};
  const Rect r = above->rect();
  return {r.x + r.width * (f_anchorMin.x + (f_anchorMax.x - f_anchorMin.x) * f_pivot.x),
          r.y + r.height * (f_anchorMin.y + (f_anchorMax.y - f_anchorMin.y) * f_pivot.y)};
}

void RectTransform::Update() {
  SceneObject* object = sceneObject();
  if (object == nullptr) return;
  const Vector2 parent = ParentSize(), span = f_anchorMax - f_anchorMin;
  const Vector2 size{parent.x * span.x + f_sizeDelta.x, parent.y * span.y + f_sizeDelta.y};
  if (!(size == f_size)) {
    f_size = size;
    ++f_version;
  }
  const Vector2 place = AnchorPoint() + f_anchoredPosition;
  // While this is set PositionWritten does nothing, so the anchored position is not worked out
  // again from the place it has just given.
  f_updating = true;
  object->SetLocalPosition({place.x, place.y, object->localPosition().z});
  f_updating = false;
  // The children read f_size through ParentSize, so they come after it is written.
  for (SceneObject* child : object->children())
    if (child->rectTransform() != nullptr) child->rectTransform()->Update();
}

void RectTransform::PositionWritten() {
  if (f_updating) return;
  f_anchoredPosition = static_cast<Vector2>(sceneObject()->localPosition()) - AnchorPoint();
}

}  // namespace engine
