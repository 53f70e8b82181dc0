#pragma once

#include "engine/Scene.h"

#include <memory>
#include <vector>

namespace engine {

class Image;
class Material;
class Mesh;

/// Base of what a camera draws besides canvases.
class Renderer : public Component {
 public:
  DECLARE_CLASS()

  /// Sixteen bits, as canvases have it: what draws over what among images, lines, trails and particles.
  int32_t sortingOrder = 0;
  bool castShadows = true;
  bool receiveShadows = true;

  /// The materials it shares with others, one for each slot.
  const std::vector<std::shared_ptr<Material>>& sharedMaterials() const { return f_materials; }
  void SetSharedMaterials(std::vector<std::shared_ptr<Material>> materials);
  std::shared_ptr<Material> sharedMaterial() const { return f_materials.empty() ? nullptr : f_materials[0]; }
  void SetSharedMaterial(std::shared_ptr<Material> material);
  /// Its own copies, made when first asked for.
  const std::vector<std::shared_ptr<Material>>& materials();
  void SetMaterials(std::vector<std::shared_ptr<Material>> materials);
  std::shared_ptr<Material> material() { return materials().empty() ? nullptr : f_materials[0]; }
  void SetMaterial(std::shared_ptr<Material> material);


 protected:
  std::vector<std::shared_ptr<Material>> f_materials;

 private:
  friend class SceneDrawer;

  /// Which slots hold copies of its own.
  std::vector<bool> f_owned;
  bool f_visible = false;
  uint32_t f_drawnFrame = 0;
};

class MeshRenderer final : public Renderer {
 public:
  DECLARE_CLASS()

  std::shared_ptr<Mesh> mesh;
};

/// An image in the world.
class ImageRenderer final : public Renderer {
 public:
  DECLARE_CLASS()

  std::shared_ptr<Image> image;
  Color color;
  bool flipX = false;
  bool flipY = false;
  /// Drawn size in units; zero takes the image's own.
  Vector2 size;
};

/// Through points of the world.
class LineRenderer final : public Renderer {
 public:
  DECLARE_CLASS()

  std::vector<Vector3> positions;
  bool loop = false;
  /// False takes the points from the object's own space.
  bool useWorldSpace = true;
  float startWidth = 1, endWidth = 1;
  Color startColor, endColor;
};

/// What a moving object leaves behind.
class TrailRenderer final : public Renderer {
 public:
  DECLARE_CLASS()

  /// Seconds that a point stays; the largest float freezes the trail.
  float time = 5;
  float minVertexDistance = 0.1f;
  float startWidth = 1, endWidth = 0;
  Color startColor, endColor{1, 1, 1, 0};
  bool emitting = true;

  struct Point {
    Vector3 position;
    /// Scaled seconds of the world.
    double born;
  };
  const std::vector<Point>& points() const { return f_points; }
  void Clear() { f_points.clear(); }
  /// The last of all late hooks: everything has moved.
  void HandleLate() override;

 private:
  std::vector<Point> f_points;
};

}  // namespace engine
