/*
 * Keeps the materials of renderers and the points of trails. Each material slot is either shared
 * or the renderer's own, which f_owned records; materials() turns shared slots into copies, so
 * that changes to them stay with this renderer.
 */
#include "engine/Renderers.h"

#include "engine/Image.h"
#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(Renderer, Component, "engine.Renderer", FIELD(Renderer, sortingOrder), FIELD(Renderer, castShadows),
             FIELD(Renderer, receiveShadows), FIELD_NAMED(Renderer, f_materials, "materials"))
DEFINE_CLASS(MeshRenderer, Renderer, "engine.MeshRenderer", FIELD(MeshRenderer, mesh))
DEFINE_CLASS(ImageRenderer, Renderer, "engine.ImageRenderer", FIELD(ImageRenderer, image), FIELD(ImageRenderer, color),
             FIELD(ImageRenderer, flipX), FIELD(ImageRenderer, flipY), FIELD(ImageRenderer, size))
DEFINE_CLASS(LineRenderer, Renderer, "engine.LineRenderer", FIELD(LineRenderer, positions), FIELD(LineRenderer, loop),
             FIELD(LineRenderer, useWorldSpace), FIELD(LineRenderer, startWidth), FIELD(LineRenderer, endWidth),
             FIELD(LineRenderer, startColor), FIELD(LineRenderer, endColor))
DEFINE_CLASS_ORDERED(TrailRenderer, Renderer, "engine.TrailRenderer", 1000, FIELD(TrailRenderer, time),
             FIELD(TrailRenderer, minVertexDistance), FIELD(TrailRenderer, startWidth), FIELD(TrailRenderer, endWidth),
             FIELD(TrailRenderer, startColor), FIELD(TrailRenderer, endColor), FIELD(TrailRenderer, emitting))

void Renderer::SetSharedMaterials(std::vector<std::shared_ptr<Material>> materials) {
  f_materials = std::move(materials);
  // With no marks left, the next call of materials() copies every slot that has a material.
  f_owned.clear();
}

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material) {
  if (f_materials.empty()) f_materials.emplace_back();
  // The other slots keep their own copies.
  f_materials[0] = std::move(material);
  if (!f_owned.empty()) f_owned[0] = false;
}

const std::vector<std::shared_ptr<Material>>& Renderer::materials() {
  // Marks may be fewer than slots; the added ones are false and count as shared.
  f_owned.resize(f_materials.size());
  for (size_t i = 0; i < f_materials.size(); ++i) {
    if (f_owned[i] || f_materials[i] == nullptr) continue;
    f_materials[i] = std::make_shared<Material>(*f_materials[i]);
    f_owned[i] = true;
  }
  return f_materials;
}

void Renderer::SetMaterials(std::vector<std::shared_ptr<Material>> materials) {
  f_materials = std::move(materials);
  // What is handed in counts as the renderer's own and is not copied later.
  f_owned.assign(f_materials.size(), true);
}

void Renderer::SetMaterial(std::shared_ptr<Material> material) {
  if (f_materials.empty()) f_materials.emplace_back();
  f_materials[0] = std::move(material);
  f_owned.resize(f_materials.size());
  f_owned[0] = true;
}

void TrailRenderer::HandleLate() {
  const double now = World::Current().clock().time();
  if (time < std::numeric_limits<float>::max()) {
    const auto old = [&](const Point& p) { return now - p.born > time; };
    // Points are added in order of time, so the old ones stand in front and the erasing stops at
    // the first young one. With a time of 5, at second 12 a point born at 6 goes and one born at 7
    // stays.
    f_points.erase(f_points.begin(), std::ranges::find_if_not(f_points, old));
  }
  const Vector3 here = sceneObject()->position();
  // This comes after the erasing, so a trail that no longer emits still fades away.
  if (!emitting) return;
  if (f_points.empty() || Vector3::Distance(f_points.back().position, here) >= minVertexDistance)
    f_points.push_back({here, now});
}

}  // namespace engine
