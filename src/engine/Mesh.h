#pragma once

#include "engine/Asset.h"
#include "engine/Vector.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace engine {

class Solids;

struct Bounds {
  Vector3 center, extents;

  bool operator==(const Bounds&) const = default;
  Vector3 min() const { return center - extents; }
  Vector3 max() const { return center + extents; }
  static Bounds Around(std::span<const Vector3> points);
  /// The box around the turned and scaled box.
  Bounds Transformed(const Matrix4& matrix) const;
};

/// Triangles run clockwise when seen from their front. After a change, call `Apply`.
class Mesh : public Asset {
 public:
  std::string_view kind() const override { return "Mesh"; }

  std::vector<Vector3> vertices;
  /// Each of these is as long as `vertices`, or empty.
  std::vector<Vector3> normals;
  std::vector<Vector2> uv;
  std::vector<Color> colors;
  /// Three indices a triangle.
  std::vector<uint32_t> triangles;
  /// Where each further material's triangles begin in `triangles`; none for one material.
  std::vector<uint32_t> materialStarts;
  Bounds bounds;

  size_t materialCount() const { return materialStarts.size() + 1; }
  /// Vertices that share a triangle's corner share its slope, weighted by area.
  void RecalculateNormals();
  void RecalculateBounds() { bounds = Bounds::Around(vertices); }
  void Apply() { ++f_version, solids = nullptr; }
  uint32_t version() const { return f_version; }
  /// What it is made of, for drawing it with more corners or fewer. Null for others, and once somebody has changed it.
  std::shared_ptr<Solids> solids;
  /// Adds another mesh, moved by the matrix, to the last material's triangles.
  void Append(const Mesh& other, const Matrix4& matrix);

  /// One unit wide, around the origin, shared by everyone: do not change them. A cylinder and a capsule are two units
  /// high, a plane is ten wide and faces up, a quad faces back (-z), a torus lies flat and is a fifth as thick. A bead is a
  /// sphere for small things.
  enum class Primitive : int32_t {
    Sphere = 0, Capsule = 1, Cylinder = 2, Cube = 3, Plane = 4, Quad = 5, Cone = 6, Torus = 7, Bead = 8
  };
  static const std::shared_ptr<Mesh>& Get(Primitive primitive);
  /// A primitive with so many corners around its middle, an even number; null for those that have none to spare.
  static std::shared_ptr<Mesh> MakeRound(Primitive primitive, int corners);

  std::unique_ptr<DeviceData> device;

 private:
  void OnDestroy() override;

  uint32_t f_version = 1;
};

}  // namespace engine
