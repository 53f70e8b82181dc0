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
  f_owned = false;
}

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material) {
  if (f_materials.empty()) f_materials.emplace_back();
  // The other slots keep their own copies.
  f_materials[0] = std::move(material);
  if (f_materials.size() == 1) f_owned = false;
}

const std::vector<std::shared_ptr<Material>>& Renderer::materials() {
  if (!f_owned) {
    for (auto& material : f_materials)
      if (material != nullptr) material = std::make_shared<Material>(*material);
    f_owned = true;
  }
  return f_materials;
}

void Renderer::SetMaterials(std::vector<std::shared_ptr<Material>> materials) {
  f_materials = std::move(materials);
  f_owned = true;
}

void Renderer::SetMaterial(std::shared_ptr<Material> material) {
  materials();
  if (f_materials.empty()) f_materials.emplace_back();
  f_materials[0] = std::move(material);
  f_owned = true;
}

void TrailRenderer::HandleLate() {
  const double now = World::Current().clock().time();
  if (time < std::numeric_limits<float>::max()) {
    const auto old = [&](const Point& p) { return now - p.born > time; };
    f_points.erase(f_points.begin(), std::find_if_not(f_points.begin(), f_points.end(), old));
  }
  const Vector3 here = sceneObject()->position();
  if (!emitting) return;
  if (f_points.empty() || Vector3::Distance(f_points.back().position, here) >= minVertexDistance)
    f_points.push_back({here, now});
}

}  // namespace engine
