#pragma once

#include "engine/Texture.h"

namespace engine {

/// A rectangle of a texture with the scale at which it stands in the world.
class Image : public Asset {
 public:
  /// The pivot runs from 0 to 1 over the rectangle.
  Image(std::shared_ptr<Texture> texture, const Rect& rect, Vector2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100);

  std::string_view kind() const override { return "Image"; }

  std::shared_ptr<Texture> texture;
  /// In pixels of the texture, from its bottom left corner.
  Rect rect;
  /// In pixels from the rectangle's bottom left corner.
  Vector2 pivot;
  float pixelsPerUnit;
  /// Pixels at the left, bottom, right and top that keep their size when the image is drawn sliced.
  Vector4 border;

  bool sliced() const { return border != Vector4(); }
  /// In units around the pivot.
  Rect bounds() const;
  /// Texture coordinates: minimum u, minimum v, maximum u, maximum v.
  Vector4 outerUV() const { return ToUV(rect.x, rect.y, rect.xMax(), rect.yMax()); }
  /// The part of the texture inside the border.
  Vector4 innerUV() const {
    return ToUV(rect.x + border.x, rect.y + border.y, rect.xMax() - border.z, rect.yMax() - border.w);
  }

 private:
  Vector4 ToUV(float left, float bottom, float right, float top) const;
};

}  // namespace engine
