/*
 * Projects a shadow under each registered object and keeps it there. SetData starts the loading,
 * OnUpdate waits for the textures and the prefab, and MakeMaterials then builds one material for
 * each shadow type. AddShadow gives an object its own projector model using the material of its
 * type, so it should follow the loading. OnLateUpdate copies positions and visibility from the
 * objects to their shadows, while the setters change single entries found by their target.
 */
#include "match/show/FieldShadow.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "engine/Light.h"
#include "engine/Material.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "masterdata/Fields.h"

namespace Orvane {

using engine::Projector;
using engine::SceneObject;
using engine::Vector3;

namespace {
constexpr const char* SHADOW_PREFAB_NAME = "ModelPrefabs/Games/Commons/shadow";
/// All others have moved when the shadows follow.
constexpr int32_t PRIORITY_LAST = -2147483647;
constexpr int32_t RENDER_QUEUE = 2999;

Projector* FindProjector(const Model& model) {
  SceneObject* object = model.GetGameObject();
  return object != nullptr ? object->GetComponentInChildren<Projector>() : nullptr;
}
}  // namespace

FieldShadow::Target::Target(const Model* model) : object(model != nullptr ? model->sceneObject() : nullptr) {}

void FieldShadow::OnAwake() {
  SetName("FieldShadow");
  SetPriority(PRIORITY_LAST);
  f_fieldShadow = graphic()->scene().Create("FieldObject", graphic()->sceneObject());
}

void FieldShadow::OnDestroy() {
  if (f_fieldShadow != nullptr) f_fieldShadow->scene().Destroy(f_fieldShadow);
  f_shadowMaterials = {};
}

// Loading

void FieldShadow::SetData(std::span<const FieldShadowInfo* const> fieldShadowInfos, const Color& color) {
  f_shadowColor = color;
  f_loading = true;
  // Surplus entries are dropped, and a shorter list leaves the remaining slots as they were.
  std::copy_n(fieldShadowInfos.begin(), std::min(fieldShadowInfos.size(), f_fieldShadowInfos.size()), f_fieldShadowInfos.begin());
  SetPhase(PHASE_LOAD, true);
}

void FieldShadow::OnUpdate() {
  if (GetPhase() != PHASE_LOAD) return;
  if (GetPhaseTime() == 0) {
    for (const FieldShadowInfo* info : f_fieldShadowInfos)
      if (info != nullptr) resourceLoader()->LoadRsTexture(info->textureName, this);
    resourceLoader()->LoadRsPrefab(SHADOW_PREFAB_NAME, this);
    // The first tick only makes the requests; whether they are finished is asked from the next
    // tick on.
    return;
  }
  if (resourceLoader()->IsLoading(this)) return;
  MakeMaterials();
  f_loading = false;
  SetPhase(PHASE_IDLE);
}

void FieldShadow::MakeMaterials() {
  // This model serves only to reach the projector material in the prefab, so it is hidden at once.
  Model* model = graphic()->AddModel(this);
  model->SetData(SHADOW_PREFAB_NAME);
  const Projector* projector = FindProjector(*model);
  model->Hide();
  if (projector == nullptr || projector->material == nullptr) return;
  for (size_t type = 0; type < f_shadowMaterials.size(); ++type) {
    // Every type needs its own copy, since the texture differs and a shared material would show
    // the last one set.
    const auto material = std::make_shared<engine::Material>(*projector->material);
    const FieldShadowInfo* info = f_fieldShadowInfos[type];
    const auto texture = info != nullptr ? resource()->GetRsTexture(info->textureName) : nullptr;
    material->SetColor("_Color", f_shadowColor.ToEngineColor());
    material->SetTexture("_ShadowTex", texture != nullptr ? texture->GetTexture() : nullptr);
    material->renderQueue = RENDER_QUEUE;
    f_shadowMaterials[type] = material;
  }
}

// Objects

FieldShadow::ShadowInfo* FieldShadow::Find(Target target) {
  const auto info = std::ranges::find(f_shadowInfos, target.object, [](const ShadowInfo& entry) { return entry.target.get(); });
  // Null is refused even if an entry's target has become null and would compare equal.
  return target.object != nullptr && info != f_shadowInfos.end() ? &*info : nullptr;
}

void FieldShadow::AddShadow(Target target, Type type, int32_t renderLayer, float size) {
  if (target.object == nullptr) return;
  // A second call for the same target keeps its model and only applies the new type and size.
  ShadowInfo* info = Find(target);
  if (info == nullptr) {
    info = &f_shadowInfos.emplace_back();
    info->target = target.object;
    info->model = target.object->GetComponent<Model>();
    info->shadow = graphic()->AddModel(this);
    info->shadow->SetParentGameObject(f_fieldShadow);
    info->shadow->SetData(SHADOW_PREFAB_NAME);
    info->shadow->SetName("shadow_" + target.object->name());
    info->shadow->SetRenderLayer(renderLayer);
    info->projector = FindProjector(*info->shadow);
  }
  const FieldShadowInfo* look = f_fieldShadowInfos[static_cast<size_t>(type)];
  // The entry stays even if its look is still unknown; a later call can complete it.
  if (info->projector == nullptr || look == nullptr) return;
  Projector& projector = *info->projector;
  // Sets every layer bit except that of renderLayer: for layer 3, all but the value 8. The mask
  // with 31 keeps the shift inside 32 bits.
  projector.ignoreLayers |= ~(1u << (renderLayer & 31));
  projector.fieldOfView = size;
  projector.farClipPlane = look->farClipPlane;
  projector.aspectRatio = look->aspectRatio;
  projector.material = f_shadowMaterials[static_cast<size_t>(type)];
  info->height = look->height;
  info->shadow->SetRotation({look->rotationX, look->rotationY, look->rotationZ}, projector.name());
  info->shadow->SetPositionOffset({look->positionX, look->positionY, look->positionZ}, projector.name());
  Turn(*info);
}

void FieldShadow::RemoveShadow(Target target) {
  ShadowInfo* info = Find(target);
  if (info == nullptr) return;
  // The model goes first, because after the erase info no longer points to this entry.
  graphic()->RemoveModel(info->shadow.get());
  f_shadowInfos.erase(f_shadowInfos.begin() + (info - f_shadowInfos.data()));
}

void FieldShadow::SetShown(Target target, bool shown) {
  if (ShadowInfo* info = Find(target)) info->shown = shown;
}
void FieldShadow::SetShadowSize(float size, Target target) {
  if (ShadowInfo* info = Find(target); info != nullptr && info->projector != nullptr) info->projector->fieldOfView = size;
}
void FieldShadow::SetShadowPositionOffset(const Vector3& offset, Target target) {
  if (ShadowInfo* info = Find(target); info != nullptr && info->projector != nullptr)
    info->shadow->SetPositionOffset(offset, info->projector->name());
}
void FieldShadow::SetShadowRotationOffset(const Vector3& offset, Target target) {
  ShadowInfo* info = Find(target);
  if (info == nullptr) return;
  info->rotation = offset;
  Turn(*info);
}
void FieldShadow::SetLightRotation(const Vector3& rotation) {
  // Only the turn about the vertical axis counts. It is stored as well as applied, so shadows
  // added later get it through Turn.
  f_lightRotation = rotation.y + LIGHT_ROTATION_OFFSET_Y;
  for (const ShadowInfo& info : f_shadowInfos) Turn(info);
}
// Adds the light to the entry's own rotation: 10 degrees and a light value of 90 give 110 - 10 =
// 100 about y.
void FieldShadow::Turn(const ShadowInfo& info) const {
  if (info.shadow != nullptr)
    info.shadow->SetRotationOffset({info.rotation.x, info.rotation.y + f_lightRotation, info.rotation.z});
}

void FieldShadow::OnLateUpdate() {
  for (ShadowInfo& info : f_shadowInfos) {
    if (info.shadow == nullptr) continue;
    // Follows the game object of the model if there is one, otherwise the target itself.
    const SceneObject* seen = info.model != nullptr ? info.model->GetGameObject() : nullptr;
    if (seen == nullptr) seen = info.target;
    const bool shown = info.shown && seen != nullptr && seen->activeInHierarchy();
    if (shown) {
      const Vector3 position = seen->position() + Vector3{0, info.height, 0};
      // Unmoved objects cost no call. The position is brought up to date before the shadow is
      // shown again, so it does not appear at its old place.
      if (position != info.position) info.shadow->SetPosition(info.position = position);
    }
    // Remembers what was last passed on, so the model is told only when its visibility changes.
    if (shown != info.modelShowned) info.shadow->SetShown(info.modelShowned = shown);
  }
}

}  // namespace Orvane
