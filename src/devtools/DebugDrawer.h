#pragma once

#include "engine/Vector.h"

#include <memory>
#include <span>
#include <vector>

namespace engine {
class Mesh;
class SceneObject;
}

namespace Orvane {

/// Gathers the edges of simple solids. Sizes are world units; a rotation is in Euler angles, as bodies have them.
class DebugDrawer {
 public:
  using Color = engine::Color;
  using Vector3 = engine::Vector3;
  static constexpr Color GREEN{0, 1, 0, 1};

  struct Edge {
    Vector3 start, end;
    Color color;
  };

  void Line(const Vector3& start, const Vector3& end, const Color& color = GREEN);
  /// Flat on the ground unless it has a normal.
  void Circle(const Vector3& center, float radius, const Vector3& normal = {}, const Color& color = GREEN);
  void Box(const Vector3& center, const Vector3& size, const Vector3& rotation = {}, const Color& color = GREEN);
  void Sphere(const Vector3& center, float radius, const Color& color = GREEN);
  void Cylinder(const Vector3& center, float height, float radius, const Vector3& rotation = {}, const Color& color = GREEN);
  /// `height` reaches from tip to tip.
  void Capsule(const Vector3& center, float height, float radius, const Vector3& rotation = {}, const Color& color = GREEN);
  /// An upright prism: it turns about the vertical axis alone.
  void Polygon(const Vector3& center, float height, std::span<const Vector3> vertexes, const Vector3& rotation = {},
               const Color& color = GREEN);

  const std::vector<Edge>& edges() const { return f_edges; }
  void Clear() { f_edges.clear(); }
  /// An empty mesh on that object, which is drawn in front of whatever stands there.
  static std::shared_ptr<engine::Mesh> AddMesh(engine::SceneObject* object);
  /// Each edge as a thin bar, which shows from every side.
  void WriteTo(engine::Mesh& mesh, float width) const;

 private:
  std::vector<Edge> f_edges;
};

}  // namespace Orvane
