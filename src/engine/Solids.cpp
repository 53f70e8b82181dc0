/*
 * Joins a list of simple shapes into one mesh, with round shapes as fine as their size on screen
 * needs. Seen turns pixels per unit into a power of two, chooses corner counts, joins the parts
 * and drops triangles hidden inside others; Build joins the ready-made primitives and drops
 * nothing. Meshes made by Seen stay in `f_forms`. DropHidden finds a part by its place in the
 * joined mesh, so it must get the same solids and corners as Join.
 */
#include "engine/Solids.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

/// Around the middle of a round one.
constexpr int FEWEST_CORNERS = 4, MOST_CORNERS = 48;
/// Steps of two in the length of a unit; beyond them every corner count has come to its end.
constexpr int SMALLEST = -8, LARGEST = 12;
/// A landscape is no finer than its primitives; a face may be.
constexpr size_t MOST_TRIANGLES = 12'000;

bool IsRound(Mesh::Primitive shape) {
  return shape != Mesh::Primitive::Cube && shape != Mesh::Primitive::Plane && shape != Mesh::Primitive::Quad;
}

/// Kept, since a thousand meshes are made of them.
const Mesh& Round(Mesh::Primitive shape, int corners) {
  // Has a slot for each even corner count: 48 lands in slot 24. An odd count would share a slot
  // with the even one below it.
  static std::array<std::array<std::shared_ptr<Mesh>, MOST_CORNERS / 2 + 1>, 9> made;
  std::shared_ptr<Mesh>& mesh = made.at(static_cast<size_t>(shape)).at(static_cast<size_t>(corners / 2));
  if (mesh == nullptr) mesh = Mesh::MakeRound(shape, corners);
  return *mesh;
}

template <class PartOf>
void Join(Mesh& mesh, const std::vector<Solid>& solids, PartOf partOf) {
  size_t count = 0;
  for (size_t i = 0; i < solids.size(); ++i) count += partOf(i).vertices.size();
  mesh.vertices.reserve(count), mesh.normals.reserve(count), mesh.uv.reserve(count);
  std::vector<Color> colors;
  colors.reserve(count);
  for (size_t i = 0; i < solids.size(); ++i) {
    const Solid& solid = solids[i];
    const size_t first = mesh.vertices.size();
    mesh.Append(partOf(i), Matrix4::Trs(solid.at, Quaternion::Euler(solid.turn), solid.size));
    // Fits the uv of the new part alone into the solid's rectangle: x and y are its offset, z and
    // w its scale.
    for (size_t v = first; v < mesh.uv.size(); ++v)
      mesh.uv[v] = {solid.uv.x + mesh.uv[v].x * solid.uv.z, solid.uv.y + mesh.uv[v].y * solid.uv.w};
    colors.resize(mesh.vertices.size(), solid.color);
  }
  mesh.colors = std::move(colors);
  mesh.RecalculateBounds();
}

bool IsBall(Mesh::Primitive shape) { return shape == Mesh::Primitive::Sphere || shape == Mesh::Primitive::Bead; }

/// Leaves out what lies inside a ball or a capsule: the skull under the hair, the back of an eye. `mesh` has all solids in their order.
void DropHidden(Mesh& mesh, const std::vector<Solid>& solids, const std::vector<int>& corners) {
  struct Part {
    size_t vertex, triangle;
    float reach;
  };
  // Each turn completes the last entry and adds the start of the next. So there is one entry more
  // than solids, and `parts[i + 1]` ends the range of part i.
  std::vector<Part> parts{{}};
  for (size_t i = 0; i < solids.size(); ++i) {
    const Mesh& part = corners[i] > 0 ? Round(solids[i].shape, corners[i]) : *Mesh::Get(solids[i].shape);
    const Vector3& size = solids[i].size;
    parts.back().reach = part.bounds.extents.Length() * std::max({std::abs(size.x), std::abs(size.y), std::abs(size.z)});
    parts.push_back({parts.back().vertex + part.vertices.size(), parts.back().triangle + part.triangles.size(), 0});
  }
  std::vector<uint8_t> hidden(mesh.triangles.size() / 3), inside(mesh.vertices.size());
  for (size_t b = 0; b < solids.size(); ++b) {
    const Solid& ball = solids[b];
    const bool isCapsule = ball.shape == Mesh::Primitive::Capsule;
    // A see-through ball hides nothing, and one with a size of zero has no inverse matrix.
    if ((!IsBall(ball.shape) && !isCapsule) || ball.color.a < 1 || ball.size.x * ball.size.y * ball.size.z == 0) continue;
    const Matrix4 toBall = Matrix4::Trs(ball.at, Quaternion::Euler(ball.turn), ball.size).Inverse();
    // Its flat faces lie deeper than its corners.
    const float flat = std::cos(3.14159274f / static_cast<float>(corners[b])), radius = 0.5f * flat * flat;
    for (size_t i = 0; i < solids.size(); ++i) {
      if (i == b || (solids[i].at - ball.at).Length() > parts[i].reach + parts[b].reach) continue;
      for (size_t v = parts[i].vertex; v < parts[i + 1].vertex; ++v) {
        Vector3 place = toBall.MultiplyPoint(mesh.vertices[v]);
        // Takes off the straight middle of the capsule: a y of 0.8 leaves 0.3 above the centre of
        // the cap, and up to 0.5 only the distance from the axis counts.
        if (isCapsule) place.y = std::max(std::abs(place.y) - 0.5f, 0.0f);
        inside[v] = place.Length() < radius;
      }
      // `inside` is about this ball only. Three corners within the same ball mean that the whole
      // triangle is, which would not follow from corners in different balls; `hidden` collects the
      // results of all balls.
      for (size_t t = parts[i].triangle; t < parts[i + 1].triangle; t += 3)
        hidden[t / 3] |= inside[mesh.triangles[t]] & inside[mesh.triangles[t + 1]] & inside[mesh.triangles[t + 2]];
    }
  }
  // Moves the kept triangles forward in place, which works because `kept` never passes `t`. The
  // vertices stay, so the indices remain right.
  size_t kept = 0;
  for (size_t t = 0; t < mesh.triangles.size(); t += 3)
    if (!hidden[t / 3])
      kept = static_cast<size_t>(std::copy_n(&mesh.triangles[t], 3, mesh.triangles.begin() + static_cast<ptrdiff_t>(kept)) -
                                 mesh.triangles.begin());
  mesh.triangles.resize(kept);
}

}  // namespace

std::span<const Field> Solid::Fields() {
  static const std::vector<Field> fields{FIELD(Solid, shape), FIELD(Solid, at), FIELD(Solid, turn), FIELD(Solid, size),
                                         FIELD(Solid, color), FIELD(Solid, uv)};
  return fields;
}

bool Solids::HasRound() const {
  return std::ranges::any_of(f_list, [](const Solid& solid) { return IsRound(solid.shape); });
}

void Solids::Build(Mesh& mesh) const {
  Join(mesh, f_list, [this](size_t i) -> const Mesh& { return *Mesh::Get(f_list[i].shape); });
}

std::vector<int> Solids::ChooseCorners(int size) const {
  std::vector<int> corners;
  for (const Solid& solid : f_list) {
    const Vector3& s = solid.size;
    const float widest = std::max(std::abs(s.x), std::abs(s.z));
    // Half the width in pixels: a width of 1 at size 6 gives 32, which leads to 14 corners. A ball
    // also counts its height, being round in every direction.
    const float radius = std::ldexp(IsBall(solid.shape) ? std::max(widest, std::abs(s.y)) : widest, size - 1);
    // So many that the straight edge between two of them leaves the circle by less than a pixel.
    const int wanted = 2 * static_cast<int>(std::lround(1.3f * std::sqrt(std::min(radius, 1e6f))));
    // `wanted` is even, as the slots in Round need, and so are both limits. 0 stands for the
    // ready-made primitive.
    corners.push_back(IsRound(solid.shape) ? std::clamp(wanted, FEWEST_CORNERS, MOST_CORNERS) : 0);
  }
  return corners;
}

Mesh& Solids::Seen(float pixelsPerUnit) {
  // Clamped before rounding, since log2 of 0 is minus infinity. 100 pixels give 6.64 and so size
  // 7, the same as 128 pixels.
  int size = static_cast<int>(
      std::lround(std::clamp(std::log2(pixelsPerUnit), static_cast<float>(SMALLEST), static_cast<float>(LARGEST))));
  const auto made = std::ranges::find(f_forms, size, &Form::size);
  if (made != f_forms.end()) return *made->mesh;

  const auto partOf = [this](size_t i, int corners) -> const Mesh& {
    return corners > 0 ? Round(f_list[i].shape, corners) : *Mesh::Get(f_list[i].shape);
  };
  const auto count = [this](auto part) {
    size_t triangles = 0;
    for (size_t i = 0; i < f_list.size(); ++i) triangles += part(i).triangles.size() / 3;
    return triangles;
  };
  // The primitives alone may have more triangles than the limit; then their own count is the
  // limit.
  const size_t most = std::max(MOST_TRIANGLES, count([&](size_t i) -> const Mesh& { return partOf(i, 0); }));
  Form form{size, ChooseCorners(size), nullptr};
  // Only `size` falls here. `form.size` keeps what was asked for, so the next call with it finds
  // this form at once.
  while (size > SMALLEST && count([&](size_t i) -> const Mesh& { return partOf(i, form.corners[i]); }) > most)
    form.corners = ChooseCorners(--size);
  // Different sizes can end in the same corners, for instance when all have reached 48, and then
  // share one mesh.
  const auto same = std::ranges::find(f_forms, form.corners, &Form::corners);
  if (same != f_forms.end()) {
    form.mesh = same->mesh;
  } else {
    form.mesh = std::make_shared<Mesh>();
    Join(*form.mesh, f_list, [&](size_t i) -> const Mesh& { return partOf(i, form.corners[i]); });
    DropHidden(*form.mesh, f_list, form.corners);
  }
  return *f_forms.emplace_back(std::move(form)).mesh;
}

}  // namespace engine
