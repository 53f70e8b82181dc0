/*
 * Runs a model built of named parts. When a part joins the list, its layer, tag, materials,
 * animator, particles and trail are recorded, and the later calls work on these records, picked by
 * a PartAddress. Each update moves the animations on while the model is visible, and the late
 * update turns billboards to their targets. SetData starts a setup phase that holds animation back
 * until the next OnUpdate ends it.
 */
#include "graphics/Model.h"

#include "engine/Animator.h"
#include "engine/Light.h"
#include "engine/Material.h"
#include "engine/Renderers.h"
#include "framework/SystemConfig.h"
#include "graphics/Graphic.h"
#include "graphics/ObjectHelpers.h"

namespace Orvane {

using engine::SceneObject;
using engine::Vector3;

DEFINE_CLASS(Model, GraphicObject, "Model")

Model::Model() : AnimatedParts({.keepsNames = true}) {}

void Model::OnAwake() {
  GraphicObject::OnAwake();
  SetName("Model");
}

void Model::OnRegistered() {
  if (const SystemConfig* config = systemConfig()) SetRenderLayer(config->layer.default3D);
}

// The flag is raised only if SetLayout reports true. While it is set, IsReadyToAnimate answers
// false.
void Model::SetData(std::string_view fileName) {
  if (SetLayout(fileName, false)) f_dataSetting = true;
}

// Parts

const GraphicObject::PartsList& Model::GetPartsList(const PartAddress& address) const {
  // Without an object the address is ignored and the full list is returned.
  if (!f_object) return f_partsList.all();
  return f_partsList.Select(address, address.key(), [](const Part& part) -> const SceneObject* { return part.gameObject; });
}

const AnimatedParts::AnimatorList& Model::GetAnimatorList(const PartAddress& address) const {
  if (!f_object) return f_graphicAnimatorList.all();
  // Unlike the parts' own keys, these tell {"c", "ab"} from {"bc", "a"}.
  uint32_t key = 0;
  // The separator goes into the hash as well: the two addresses above are fed in as "c", ":", "ab"
  // and "bc", ":", "a", whose texts differ, while without it both would read "cab" or "bca" only
  // by luck of order.
  for (const std::string_view text : {address.parent, std::string_view(":"), address.parts}) HashCode::CalcValue(key, text);
  return const_cast<Model*>(this)->f_graphicAnimatorList.Select(
      address, key, [](const GraphicAnimatorInfo& info) -> const SceneObject* { return info.gameObject; });
}

void Model::SetAnimationCullingMode(AnimatorCullingMode cullingMode, const PartAddress& address) {
  for (const auto& info : *GetAnimatorList(address))
    if (info->animator) info->animator->cullingMode = cullingMode;
}

std::shared_ptr<GraphicObject::Part> Model::MakePart() const {
  // Of casts a part to ModelPartsInfo without a check, so the parts of a model have to be made as
  // this type.
  auto part = std::make_shared<ModelPartsInfo>();
  part->moveRhythm = Tween::Rhythm::Updates;
  return part;
}

void Model::OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) {
  GraphicObject::OnGraphicPartsInfoToListAdded(part);
  SceneObject* object = part->gameObject;
  ModelPartsInfo& info = Of(*part);
  // Remembered for ResetRenderLayer, which puts it back.
  info.defaultLayer = object->layer;
  info.tag = object->tag;
  // 0 stands for a part without a tag.
  info.tagHashCode = info.tag.empty() ? 0 : HashCode::Make(info.tag);
  if (auto* renderer = object->GetComponent<engine::Renderer>()) {
    // Empty slots stay in the list, so that an index into it is also the slot of the renderer.
    info.materials = renderer->materials();
    for (const auto& material : info.materials) Graphic::ReassignShader(material.get());
    // Asked after the shaders were reassigned, so the answer fits the shader in use. Only the
    // first material gives the part its colour; without that property info.color stays as it was.
    if (const auto& first = info.materials.empty() ? nullptr : info.materials[0];
        first != nullptr && first->HasProperty(COLOR_PROPERTY_DEFAULT_COLOR))
      info.color = Color(first->color());
  }
  // This material does not enter info.materials, so the calls that take a MaterialKey do not reach
  // it.
  if (auto* projector = object->GetComponent<engine::Projector>()) Graphic::ReassignShader(projector->material.get());
  info.decalRenderer = object->GetComponent<DecalRenderer>();
  // Models are not tinted by the small animations of their files.
  if (part->tweenAnimation)
    for (const int32_t slot : {TWEEN_COLOR, TWEEN_ALPHA}) part->GetTween(slot)->CancelMove();
  // Parts without an animator info add nothing, so positions in this list do not match those in
  // the parts list.
  if (auto animator = MakeAnimatorInfo(part)) f_graphicAnimatorList.Add(std::move(animator));
  AddParticleInfo(part);
  AddTrailInfo(part);
}

void Model::OnRemoveInfoAll() {
  f_graphicAnimatorList.Clear();
  RemoveParticleInfoAll();
  GraphicObject::OnRemoveInfoAll();
}

/// A move without a name leads the root, and whatever is called like it.
PartAddress Model::MovedParts(const PartAddress& address) const {
  // If the first part is called "root", an empty address becomes "root". With no parts yet, the
  // address stays empty.
  const auto& parts = *f_partsList.all();
  return address.all() && !parts.empty() ? PartAddress(parts[0]->name()) : address;
}

// Frames

void Model::OnUpdate() {
  GraphicObject::OnUpdate();
  // Cleared between the base update and the animations: the base class still sees the setup phase,
  // while UpdateAnimations in the same frame already finds it over.
  f_dataSetting = false;
  if (f_visible) UpdateAnimations();
}

void Model::OnLateUpdate() {
  GraphicObject::OnLateUpdate();
  UpdateBillBoard();
}

void Model::OnPause(bool paused) {
  GraphicObject::OnPause(paused);
  PauseAnimationsBySystem(paused);
  PauseParticlesBySystem(paused);
}

void Model::OnRenderQualityChanged(Define::RenderQuality renderQuality) {
  // Calls a copy, so the owner may set another callback from within this one without destroying
  // the function that is running.
  if (const ProcessCallback callback = f_onRenderQualityChanged) callback(this, renderQuality);
}

// Turning

void Model::SetRotationByAxis(float angle, const Vector3& axis, const PartAddress& address) {
  if (address.all()) return sceneObject()->Rotate(axis, angle);
  ForParts(address, [&](Part& part) { if (part.gameObject) part.gameObject->Rotate(axis, angle); });
}

void Model::LookAtPosition(const Vector3& target, const Vector3& worldUp, Part& part) {
  if (!part.gameObject) return;
  part.gameObject->LookAt(target, worldUp);
  // LookAt turns only the scene object. Its new angles are read back and set on the part, so that
  // the stored rotation agrees with what is shown.
  SetRotation(part.gameObject->localEulerAngles(), part);
}

void Model::LookAtPosition(const Vector3& target, const Vector3& worldUp, const PartAddress& address) {
  if (!address.all()) return ForParts(address, [&](Part& part) { LookAtPosition(target, worldUp, part); });
  sceneObject()->LookAt(target, worldUp);
  f_rotation = sceneObject()->localEulerAngles();
}

void Model::LookAtGraphicObject(TransformableObject* target, const Vector3& worldUp, const PartAddress& address) {
  if (target != nullptr) LookAtPosition(target->GetPosition(), worldUp, address);
}

void Model::UpdateBillBoard() {
  // The model turns before its parts, because turning it also turns what hangs below it; parts
  // aimed first would be swung away again.
  const Vector3 up = Vector3::Up();
  if (f_billBoardEnabled && f_billBoardTarget)
    LookAtPosition(ConvertBillBoardPosition(f_billBoardTarget, GetPosition() + GetPositionOffset(), f_billBoardType), up,
                   PartAddress());
  // Spares the walk over all parts if none of them is a billboard.
  if (f_numOfBillBoardObjects < 1) return;
  ForParts({}, [&](Part& part) {
    if (!part.billBoardEnabled || !part.billBoardTarget) return;
    LookAtPosition(ConvertBillBoardPosition(part.billBoardTarget, part.position + part.positionOffset, part.billBoardType), up,
                   part);
  });
}

// Visibility and layers

bool Model::IsShown(const PartAddress& address) const {
  return address.all() ? sceneObject()->activeSelf() : GraphicObject::IsShown(address);
}

void Model::ResetRenderLayer(const PartAddress& address) {
  ForParts(address, [](Part& part) { if (part.gameObject) part.gameObject->layer = Of(part).defaultLayer; });
}

}  // namespace Orvane
