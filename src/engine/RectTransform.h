#pragma once

#include "engine/Scene.h"

#include <array>

namespace engine {

/// Lays an object out in its parent's rectangle. The object's own origin is its pivot.
class RectTransform final : public Component {
 public:
  DECLARE_CLASS()

  Vector2 anchorMin() const { return f_anchorMin; }
  Vector2 anchorMax() const { return f_anchorMax; }
  Vector2 pivot() const { return f_pivot; }
  /// What the rectangle has over the distance of its anchors: the size itself while they coincide, 0 when stretched.
  Vector2 sizeDelta() const { return f_sizeDelta; }
  /// Where the pivot is, from the point between the anchors.
  Vector2 anchoredPosition() const { return f_anchoredPosition; }
  void SetAnchors(Vector2 min, Vector2 max);
  void SetPivot(Vector2 pivot);
  void SetSizeDelta(Vector2 size);
  void SetAnchoredPosition(Vector2 position);

  /// The size as it comes out.
  Vector2 size() const { return f_size; }
  /// Writes the size delta that gives this size.
  void SetSize(Vector2 size);
  /// In the object's own space.
  Rect rect() const { return {-f_pivot.x * f_size.x, -f_pivot.y * f_size.y, f_size.x, f_size.y}; }
  /// Bottom left, top left, top right, bottom right.
  std::array<Vector3, 4> worldCorners() const;
  /// Grows whenever the size or the pivot changes.
  uint32_t version() const { return f_version; }

  void HandleFieldsChanged() override { Update(); }

 private:
  friend class SceneObject;

  /// Works out size and place from the parent's rectangle, then those of the children that hang on it.
  void Update();
  /// The object was moved by its local position: the anchored one follows.
  void PositionWritten();
  Vector2 ParentSize() const;
  Vector2 AnchorPoint() const;

  Vector2 f_anchorMin{0.5f, 0.5f};
  Vector2 f_anchorMax{0.5f, 0.5f};
  Vector2 f_pivot{0.5f, 0.5f};
  Vector2 f_sizeDelta{100, 100};
  Vector2 f_anchoredPosition;
  Vector2 f_size{100, 100};
  uint32_t f_version = 1;
  bool f_updating = false;
};

}  // namespace engine
