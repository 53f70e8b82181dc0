/*
 * Shows a rectangle made of a child object with a mesh of four corners, a material and a polygon
 * collider. `OnAwake` has to run `CreateObject` before `UpdateMesh`, since the setters for size,
 * window and priority all write to what is created there. Each change of size rebuilds the corners
 * and the collider's outline together.
 */
#include "graphics/PlaneSprite.h"

#include "assets/Resource.h"
#include "engine/Colliders.h"
#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Renderers.h"
#include "graphics/Display.h"

namespace Orvane {

using engine::Vector2;

DEFINE_CLASS(PlaneSprite, GraphicObject, "PlaneSprite")

void PlaneSprite::OnAwake() {
  GraphicObject::OnAwake();
  SetName("PlaneSprite");
  CreateObject();
  UpdateMesh();
}

std::shared_ptr<engine::Shader> PlaneSprite::GetShader() { return engine::Shader::Find(SHADER_NAME); }

void PlaneSprite::CreateObject() {
  engine::Clock& clock = engine::World::Current().clock();
  const float started = clock.realtimeSinceStartup();
  f_fileName = "plane";
  f_object = scene().Create(f_fileName, sceneObject());
  f_object->layer = sceneObject()->layer;
  f_collider = f_object->AddComponent<engine::PolygonCollider2D>();
  // The collider starts switched off, yet `UpdateMesh` still keeps its outline equal to the
  // rectangle.
  f_collider->SetEnabled(false);
  f_mesh = std::make_shared<engine::Mesh>();
  f_mesh->name = f_fileName;
  f_meshRenderer = f_object->AddComponent<engine::MeshRenderer>();
  f_meshRenderer->mesh = f_mesh;
  f_meshRenderer->SetMaterials({std::make_shared<engine::Material>(GetShader())});
  AddGraphicPartsInfo(f_object, true);
  // This is the real time that the building took, not the moment at which it ended.
  f_timeFinishedForSetting = clock.realtimeSinceStartup() - started;
}

void PlaneSprite::OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) {
  GraphicObject::OnGraphicPartsInfoToListAdded(part);
  const auto material = GetMaterial(*part);
  // The part takes its first colour from the material, but only if the shader has that property.
  if (material != nullptr && material->HasProperty(part->colorPropertyName))
    part->color = Color(material->GetColor(engine::PropertyId(part->colorPropertyName)));
}

void PlaneSprite::UpdateMesh() {
  // Corners lie around the middle, hence the half. A size of 100 by 40 at a screen scale of 1.5
  // gives 75 and 30, without adjustment 50 and 20.
  const Vector2 half = f_size * (0.5f * (f_autoAdjustedSize ? Display::GetInstance()->GetScreenScale() : 1));
  const Vector2 corners[]{{-half.x, half.y}, {half.x, half.y}, {half.x, -half.y}, {-half.x, -half.y}};
  f_mesh->vertices.assign(std::begin(corners), std::end(corners));
  // Both triangles share the diagonal from corner 0 to corner 2. The corners run clockwise from
  // the top left, and `SetUVPosition` must list its points in the same order.
  f_mesh->triangles = {0, 1, 2, 2, 3, 0};
  // Besides showing the whole texture again, this applies the mesh, so vertices and triangles have
  // to be in place before.
  SetUVPosition({0, 0}, {1, 1});
  f_collider->points.assign(std::begin(corners), std::end(corners));
}

void PlaneSprite::SetUVPosition(const Vector2& p, const Vector2& size) {
  // A position of {0.5, 0} with a size of {0.5, 1} shows the right half of the texture.
  f_mesh->uv = {{p.x, p.y + size.y}, {p.x + size.x, p.y + size.y}, {p.x + size.x, p.y}, {p.x, p.y}};
  f_mesh->RecalculateNormals();
  f_mesh->RecalculateBounds();
  f_mesh->Apply();
}

void PlaneSprite::SetSize(const Vector2& size) {
  f_size = size;
  UpdateMesh();
}

void PlaneSprite::SetAutoAdjustSize(bool adjusted) {
  f_autoAdjustedSize = adjusted;
  UpdateMesh();
}

void PlaneSprite::SetTexture(std::string_view textureName) {
  if (textureName.empty()) return SetTexture(std::shared_ptr<engine::Texture>());
  if (const auto resource = Resource::GetInstance()->GetRsTexture(textureName)) SetTexture(resource->GetTexture());
}

void PlaneSprite::SetDrawPriority(int32_t drawPriority) { f_meshRenderer->sortingOrder = drawPriority; }

std::shared_ptr<engine::Material> PlaneSprite::GetMaterial(Part& part) const {
  if (!part.gameObject) return nullptr;
  auto* renderer = part.gameObject->GetComponent<engine::MeshRenderer>();
  return renderer != nullptr ? renderer->material() : nullptr;
}
void PlaneSprite::SetMaterial(const std::shared_ptr<engine::Material>& material, Part& part) {
  const auto own = GetMaterial(part);
  // The renderer keeps its own material and only takes over the properties.
  if (own != nullptr && material != nullptr) own->CopyPropertiesFrom(*material);
}

}  // namespace Orvane
