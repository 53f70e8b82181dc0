/*
 * Builds the basic shapes and does the arithmetic of meshes. Get makes a shape on first demand and
 * keeps it: round ones come from MakeRound, which draws an outline for Turn to sweep about the y
 * axis, flat ones from MakeFlat, which lays out sheets. Both measure the bounds once the vertices
 * stand. Normals, texture coordinates and colours run parallel to the vertices, so code that adds
 * to one array must keep the others in step.
 */
#include "engine/Mesh.h"

#include "engine/Solids.h"
#include "engine/Trigonometry.h"

namespace engine {

namespace {

constexpr float PI = 3.14159274f;

/// Where a turned shape's outline runs: distance from the axis, height, and the slope there.
struct OutlinePoint {
  float radius, y;
  Vector2 normal;
};

/// Turns an outline, given from top to bottom, about the y axis.
void Turn(Mesh& mesh, std::span<const OutlinePoint> outline, int segments) {
  // A ring has one vertex more than it has segments, as the last lies on the first but needs u = 1
  // instead of 0. A sphere with 24 corners has 13 rings of 25, so 325 vertices, and 528 triangles.
  const uint32_t first = static_cast<uint32_t>(mesh.vertices.size()), ring = static_cast<uint32_t>(segments) + 1;
  for (size_t i = 0; i < outline.size(); ++i)
    for (int s = 0; s <= segments; ++s) {
      // The remainder brings the last vertex back to angle 0, so the seam closes exactly.
      const float angle = 2 * PI * (s % segments) / segments;
      const float c = trigonometry::Cos(angle), n = trigonometry::Sin(angle);
      const auto& [radius, y, normal] = outline[i];
      mesh.vertices.push_back({radius * c, y, radius * n});
      mesh.normals.push_back(Vector3{normal.x * c, normal.y, normal.x * n}.Normalized());
      mesh.uv.push_back({static_cast<float>(s) / segments, 1 - static_cast<float>(i) / (outline.size() - 1)});
    }
  for (uint32_t i = 0; i + 1 < outline.size(); ++i)
    for (uint32_t s = 0; s < static_cast<uint32_t>(segments); ++s) {
      const uint32_t a = first + i * ring + s, b = a + ring;
      // Rings of no width are poles: one of the two triangles has no area.
      if (outline[i].radius > 0) mesh.triangles.insert(mesh.triangles.end(), {a, a + 1, b + 1});
      if (outline[i + 1].radius > 0) mesh.triangles.insert(mesh.triangles.end(), {a, b + 1, b});
    }
}

/// Half a circle's outline from `from` to `to` degrees below the top, around height `y`.
void AddArc(std::vector<OutlinePoint>& outline, float radius, float y, float from, float to, int steps) {
  for (int i = 0; i <= steps; ++i) {
    const float angle = (from + (to - from) * i / steps) * PI / 180;
    const Vector2 normal{trigonometry::Sin(angle), trigonometry::Cos(angle)};
    // The sine near 180 degrees may come out a little above 0, and Turn leaves out a pole's empty
    // triangles only where the radius is not above 0.
    const bool pole = angle < 1e-4f || angle > PI - 1e-4f;
    outline.push_back({pole ? 0 : normal.x * radius, y + normal.y * radius, normal});
  }
}

/// A flat rectangle, divided into `steps` by `steps`, spanned by two edges from its corner.
void AddSheet(Mesh& mesh, const Vector3& corner, const Vector3& right, const Vector3& up, int steps = 1) {
  const uint32_t first = static_cast<uint32_t>(mesh.vertices.size()), row = static_cast<uint32_t>(steps) + 1;
  // The order of the edges decides which side faces out: up (0, 1, 0) and right (1, 0, 0) give (0,
  // 0, -1), and the triangles below wind to match.
  const Vector3 normal = Vector3::Cross(up, right).Normalized();
  for (int y = 0; y <= steps; ++y)
    for (int x = 0; x <= steps; ++x) {
      const Vector2 uv{static_cast<float>(x) / steps, static_cast<float>(y) / steps};
      mesh.vertices.push_back(corner + right * uv.x + up * uv.y);
      mesh.normals.push_back(normal);
      mesh.uv.push_back(uv);
    }
  for (uint32_t y = 0; y < static_cast<uint32_t>(steps); ++y)
    for (uint32_t x = 0; x < static_cast<uint32_t>(steps); ++x) {
      const uint32_t a = first + y * row + x;
      mesh.triangles.insert(mesh.triangles.end(), {a, a + row, a + row + 1, a, a + row + 1, a + 1});
    }
}

/// Those that are no more than their corners.
std::shared_ptr<Mesh> MakeFlat(Mesh::Primitive primitive) {
  auto mesh = std::make_shared<Mesh>();
  switch (primitive) {
    case Mesh::Primitive::Cube:
      // Each face has four corners of its own, 24 in all, so that normals are not shared across an
      // edge and it stays sharp.
      AddSheet(*mesh, {-0.5f, -0.5f, -0.5f}, {1, 0, 0}, {0, 1, 0});
      AddSheet(*mesh, {0.5f, -0.5f, 0.5f}, {-1, 0, 0}, {0, 1, 0});
      AddSheet(*mesh, {-0.5f, -0.5f, 0.5f}, {0, 0, -1}, {0, 1, 0});
      AddSheet(*mesh, {0.5f, -0.5f, -0.5f}, {0, 0, 1}, {0, 1, 0});
      AddSheet(*mesh, {-0.5f, 0.5f, -0.5f}, {1, 0, 0}, {0, 0, 1});
      AddSheet(*mesh, {-0.5f, -0.5f, 0.5f}, {1, 0, 0}, {0, 0, -1});
      break;
    case Mesh::Primitive::Plane:
      AddSheet(*mesh, {-5, 0, -5}, {10, 0, 0}, {0, 0, 10}, 10);
      break;
    case Mesh::Primitive::Quad:
      AddSheet(*mesh, {-0.5f, -0.5f, 0}, {1, 0, 0}, {0, 1, 0});
      break;
    default: break;
  }
  mesh->RecalculateBounds();
  return mesh;
}

}  // namespace

Bounds Bounds::Around(std::span<const Vector3> points) {
  if (points.empty()) return {};
  // Begins at a real point, for a box begun at zero would take in the origin as well.
  Vector3 low = points[0], high = points[0];
  for (const Vector3& p : points) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
  }
  return {(low + high) * 0.5f, (high - low) * 0.5f};
}

Bounds Bounds::Transformed(const Matrix4& matrix) const {
  // Adds up what each old axis contributes to one new axis, signs dropped. Half-sizes of 1 turned
  // by 45 degrees about z give 0.707 + 0.707 = 1.414 in x and y: the result holds the whole turned
  // box but need not be tight around the points in it.
  const auto reach = [&](int row) {
    return std::abs(matrix.at(row, 0)) * extents.x + std::abs(matrix.at(row, 1)) * extents.y +
           std::abs(matrix.at(row, 2)) * extents.z;
  };
  return {matrix.MultiplyPoint(center), {reach(0), reach(1), reach(2)}};
}

void Mesh::RecalculateNormals() {
  normals.assign(vertices.size(), Vector3());
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
    // A triangle that points past the vertices is left out, or the sums below would be written
    // outside the array.
    if (std::max({a, b, c}) >= vertices.size()) continue;
    // Not normalized yet: its length is twice the triangle's area, so large triangles weigh more
    // at a shared corner.
    const Vector3 slope = Vector3::Cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);
    for (const uint32_t corner : {a, b, c}) normals[corner] += slope;
  }
  for (Vector3& normal : normals) normal = normal.Normalized();
}

/// Measured at the end by whoever appends: solid by solid, a landscape would take a frame of its own.
void Mesh::Append(const Mesh& other, const Matrix4& matrix) {
  // `other` must be another mesh, since its arrays are read while these grow.
  const uint32_t first = static_cast<uint32_t>(vertices.size());
  const size_t count = first + other.vertices.size();
  for (const Vector3& v : other.vertices) vertices.push_back(matrix.MultiplyPoint(v));
  // The mesh that is there first decides whether there are normals. If it has them, gaps left by
  // later ones are filled up; if not, later normals are dropped, since they could not line up with
  // the vertices.
  if (first == 0 ? !other.normals.empty() : !normals.empty()) {
    // A slope stands square on the surface, also where the matrix squeezes it.
    const Vector3 x = matrix.MultiplyVector({1, 0, 0}), y = matrix.MultiplyVector({0, 1, 0}),
                  z = matrix.MultiplyVector({0, 0, 1});
    // Stretched to twice the width in x, a normal (1, 1, 0) becomes (1, 2, 0) before it is
    // normalized; the plain matrix would give (2, 1, 0), which leans the wrong way.
    for (const Vector3& n : other.normals)
      normals.push_back((Vector3::Cross(y, z) * n.x + Vector3::Cross(z, x) * n.y + Vector3::Cross(x, y) * n.z).Normalized());
    normals.resize(count);
  }
  if (first == 0 ? !other.uv.empty() : !uv.empty()) {
    uv.insert(uv.end(), other.uv.begin(), other.uv.end());
    uv.resize(count);
  }
  if (!colors.empty() || !other.colors.empty()) {
    // Colours appear as soon as either mesh has them, so the older vertices may have to be filled
    // in first, or the new colours would land on them.
    colors.resize(first);
    colors.insert(colors.end(), other.colors.begin(), other.colors.end());
    colors.resize(count);
  }
  for (const uint32_t index : other.triangles) triangles.push_back(first + index);
}

std::shared_ptr<Mesh> Mesh::MakeRound(Primitive primitive, int corners) {
  std::vector<OutlinePoint> outline;
  switch (primitive) {
    case Primitive::Sphere:
    case Primitive::Bead: AddArc(outline, 0.5f, 0, 0, 180, corners / 2); break;
    case Primitive::Capsule:
      // Turn joins the end of this arc at height 0.5 to the start of the next at -0.5, which makes
      // the straight side.
      AddArc(outline, 0.5f, 0.5f, 0, 90, std::max(corners / 4, 1));
      AddArc(outline, 0.5f, -0.5f, 90, 180, std::max(corners / 4, 1));
      break;
    case Primitive::Cylinder:
      // Points on a rim stand twice, once with the normal of each side, or the shading would run
      // smoothly round the edge.
      outline = {{0, 1, {0, 1}}, {0.5f, 1, {0, 1}}, {0.5f, 1, {1, 0}}, {0.5f, -1, {1, 0}}, {0.5f, -1, {0, -1}}, {0, -1, {0, -1}}};
      break;
    case Primitive::Cone:
      outline = {{0, 0.5f, {2, 1}}, {0.5f, -0.5f, {2, 1}}, {0.5f, -0.5f, {0, -1}}, {0, -0.5f, {0, -1}}};
      break;
    case Primitive::Torus: {
      const int around = std::max(corners * 3 / 8, 4);
      for (int i = 0; i <= around; ++i) {
        // Goes once around the tube and ends exactly on the first point. With 32 corners that
        // takes 32 * 3 / 8 = 12 steps.
        const float angle = 2 * PI * (i % around) / around;
        const Vector2 normal{trigonometry::Sin(angle), trigonometry::Cos(angle)};
        outline.push_back({0.4f + normal.x * 0.1f, normal.y * 0.1f, normal});
      }
      break;
    }
    default: return nullptr;
  }
  auto mesh = std::make_shared<Mesh>();
  Turn(*mesh, outline, corners);
  mesh->RecalculateBounds();
  return mesh;
}

// Callers asking for the same shape share one mesh, so a change made to it shows wherever it is
// used.
const std::shared_ptr<Mesh>& Mesh::Get(Primitive primitive) {
  // Indexed by the value of the primitive, so it must follow the order of the enum; 0 sends a
  // shape to MakeFlat.
  constexpr int CORNERS[] = {24, 20, 24, 0, 0, 0, 24, 32, 12};
  static std::array<std::shared_ptr<Mesh>, std::size(CORNERS)> meshes;
  std::shared_ptr<Mesh>& mesh = meshes.at(static_cast<size_t>(primitive));
  if (mesh != nullptr) return mesh;
  const int corners = CORNERS[static_cast<size_t>(primitive)];
  mesh = corners > 0 ? MakeRound(primitive, corners) : MakeFlat(primitive);
  if (corners > 0) mesh->solids = std::make_shared<Solids>(std::vector{Solid{.shape = primitive}});
  return mesh;
}

void Mesh::OnDestroy() {
  device.reset(), solids.reset();
  vertices = {}, normals = {}, uv = {}, colors = {}, triangles = {}, materialStarts = {};
}

}  // namespace engine
