/*
 * Turns simple solids into a list of coloured edges and then into a mesh that shows them. The
 * shapes work out their points and end in Line, which appends to f_edges. AddMesh prepares an
 * object once, and WriteTo rebuilds its mesh from the edges gathered so far. The edges stay until
 * Clear, so a shape that moves needs Clear, its drawing call and WriteTo again.
 */
#include "devtools/DebugDrawer.h"

#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Renderers.h"
#include "engine/Scene.h"
#include "framework/Mathf.h"

#include <algorithm>
#include <array>

namespace Orvane {

using engine::Matrix4;
using engine::Quaternion;
using engine::Vector3;

namespace {

constexpr int32_t CIRCLE_EDGES = 90, ARC_EDGES = 25;
// No culling, since the bars are made of flat strips that must show from both sides; no depth
// test, so that solid things do not hide them.
constexpr std::string_view SHADER = R"(cull off
blend alpha
queue 4000
depth off
code
vec4 Pixel() { return color; }
)";

/// Two directions at right angles to `normal` and to each other, all three of the same length.
struct Sides {
  explicit Sides(const Vector3& normal) {
    const float length = normal.Length();
    // The cross product with a parallel vector is zero, so a normal within about 26 degrees of the
    // vertical is crossed with the x axis instead of the y axis.
    const Vector3 other = std::abs(normal.y) > length * 0.9f ? Vector3{1, 0, 0} : Vector3{0, 1, 0};
    a = Vector3::Cross(normal, other).Normalized() * length;
    b = Vector3::Cross(normal, a).Normalized() * length;
  }
  Vector3 a, b;
};

/// On the way from one direction to another at a right angle to it; `t` from 0 to 1.
Vector3 OnArc(const Vector3& from, const Vector3& to, float t) { return from * Mathf::Cos(90 * t) + to * Mathf::Sin(90 * t); }

Matrix4 PlaceOf(const Vector3& center, const Vector3& rotation) {
  return Matrix4::Trs(center, Quaternion::Euler(rotation), {1, 1, 1});
}

}  // namespace

void DebugDrawer::Line(const Vector3& start, const Vector3& end, const Color& color) { f_edges.push_back({start, end, color}); }

void DebugDrawer::Circle(const Vector3& center, float radius, const Vector3& normal, const Color& color) {
  const Sides sides((normal == Vector3() ? Vector3{0, 1, 0} : normal.Normalized()) * radius);
  Vector3 last = center + sides.b;
  // Steps of 360 / 90 = 4 degrees. The point at 0 is already in `last`, and the final step reaches
  // 360 and closes the ring.
  for (int32_t i = 1; i <= CIRCLE_EDGES; ++i) {
    const float angle = 360.0f / CIRCLE_EDGES * static_cast<float>(i);
    const Vector3 next = center + sides.b * Mathf::Cos(angle) + sides.a * Mathf::Sin(angle);
    Line(std::exchange(last, next), next, color);
  }
}

void DebugDrawer::Box(const Vector3& center, const Vector3& size, const Vector3& rotation, const Color& color) {
  const Matrix4 place = PlaceOf(center, rotation);
  constexpr std::array<engine::Vector2, 4> CORNERS{{{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}}};
  // The index wraps, so corner 4 is corner 0 and closes the square.
  const auto corner = [&](size_t i, float up) {
    return place.MultiplyPoint({CORNERS[i % 4].x * size.x, up * size.y, CORNERS[i % 4].y * size.z});
  };
  for (size_t i = 0; i < 4; ++i) Line(corner(i, -0.5f), corner(i + 1, -0.5f), color);
  for (size_t i = 0; i < 4; ++i) Line(corner(i, 0.5f), corner(i + 1, 0.5f), color);
  for (size_t i = 0; i < 4; ++i) Line(corner(i, -0.5f), corner(i, 0.5f), color);
}

void DebugDrawer::Sphere(const Vector3& center, float radius, const Color& color) {
  for (const Vector3& normal : {Vector3{1, 0, 0}, Vector3{0, 1, 0}, Vector3{0, 0, 1}}) Circle(center, radius, normal, color);
}

void DebugDrawer::Cylinder(const Vector3& center, float height, float radius, const Vector3& rotation, const Color& color) {
  const Matrix4 place = PlaceOf(center, rotation);
  const Vector3 top = place.MultiplyPoint({0, height / 2, 0}), bottom = place.MultiplyPoint({0, -height / 2, 0});
  // A rotation keeps the length, so the normal is as long as the radius, and Sides passes that on
  // to the four side lines.
  const Vector3 normal = place.MultiplyVector({0, -radius, 0});
  const Sides sides(normal);
  for (const Vector3& middle : {top, bottom, center}) Circle(middle, radius, normal, color);
  for (const Vector3& side : {sides.b, -sides.b, sides.a, -sides.a}) Line(top + side, bottom + side, color);
  for (const Vector3& end : {top, bottom})
    for (const Vector3& side : {sides.b, sides.a}) Line(end - side, end + side, color);
}

void DebugDrawer::Capsule(const Vector3& center, float height, float radius, const Vector3& rotation, const Color& color) {
  const Matrix4 place = PlaceOf(center, rotation);
  // Half of the part between the round ends: height 2 and radius 0.5 leave 0.5, so the tips lie at
  // 0.5 + 0.5 = 1. A height below twice the radius leaves 0, which draws a sphere of that radius.
  const float straight = std::max(0.0f, height / 2 - radius);
  const Vector3 normal = place.MultiplyVector({0, -radius, 0});
  const Sides sides(normal);
  const Vector3 top = place.MultiplyPoint({0, straight, 0}), bottom = place.MultiplyPoint({0, -straight, 0});
  for (const Vector3& end : {top, bottom}) Circle(end, radius, normal, color);
  for (const Vector3& side : {sides.b, -sides.b, sides.a, -sides.a}) {
    Line(top + side, bottom + side, color);
    for (int32_t i = 1; i <= ARC_EDGES; ++i) {
      // `normal` points down the axis, so the arcs at the top run towards -normal and those at the
      // bottom towards normal, in steps of 90 / 25 = 3.6 degrees.
      const float from = static_cast<float>(i) / ARC_EDGES, to = static_cast<float>(i - 1) / ARC_EDGES;
      Line(top + OnArc(side, -normal, from), top + OnArc(side, -normal, to), color);
      Line(bottom + OnArc(side, normal, from), bottom + OnArc(side, normal, to), color);
    }
  }
}

void DebugDrawer::Polygon(const Vector3& center, float height, std::span<const Vector3> vertexes, const Vector3& rotation,
                          const Color& color) {
  const Matrix4 place = PlaceOf(center, {0, rotation.y, 0});
  const Vector3 half{0, height / 2, 0};
  for (size_t i = 0; i < vertexes.size(); ++i) {
    // The last vertex joins the first. Each vertex gives three edges, so a triangle gives nine.
    const Vector3 &v = vertexes[i], &next = vertexes[(i + 1) % vertexes.size()];
    Line(place.MultiplyPoint(v - half), place.MultiplyPoint(next - half), color);
    Line(place.MultiplyPoint(v + half), place.MultiplyPoint(next + half), color);
    Line(place.MultiplyPoint(v - half), place.MultiplyPoint(v + half), color);
  }
}

std::shared_ptr<engine::Mesh> DebugDrawer::AddMesh(engine::SceneObject* object) {
  auto* renderer = object->AddComponent<engine::MeshRenderer>();
  renderer->mesh = std::make_shared<engine::Mesh>();
  renderer->castShadows = renderer->receiveShadows = false;
  renderer->SetSharedMaterial(std::make_shared<engine::Material>(engine::Shader::Parse("DebugDrawer", SHADER, "DebugDrawer")));
  // The renderer shares this mesh, so a later WriteTo to it changes what is drawn.
  return renderer->mesh;
}

void DebugDrawer::WriteTo(engine::Mesh& mesh, float width) const {
  mesh.vertices.clear(), mesh.colors.clear(), mesh.triangles.clear();
  for (const Edge& edge : f_edges) {
    const Sides sides((edge.end - edge.start).Normalized() * (width / 2));
    // Two strips through the same edge at right angles to each other, so that one still shows when
    // the other is seen edge-on.
    for (const Vector3& side : {sides.a, sides.b}) {
      // Taken before the insert: the strips start at 0, 4, 8 and so on, and the second one's
      // triangles are 4 5 6 and 4 6 7.
      const auto first = static_cast<uint32_t>(mesh.vertices.size());
      mesh.vertices.insert(mesh.vertices.end(), {edge.start - side, edge.start + side, edge.end + side, edge.end - side});
      mesh.colors.insert(mesh.colors.end(), 4, edge.color);
      for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.triangles.push_back(first + corner);
    }
  }
  mesh.RecalculateBounds();
  mesh.Apply();
}

}  // namespace Orvane
