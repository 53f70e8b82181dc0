/*
 * These components write placement, scale or decal settings to their own object or its material.
 * The first two do so on every `HandleLate`, so a change elsewhere is picked up there, while the
 * decal writes only when `UpdateMaterial` is called, to the material it got from `HandleAwake` or
 * `SetMaterial`.
 */
#include "graphics/ObjectHelpers.h"

#include "engine/Material.h"
#include "engine/Renderers.h"

namespace Orvane {

using engine::PropertyId;
using engine::Vector3;

DEFINE_CLASS(PositionSynchronizer, Component, "PositionSynchronizer", FIELD(PositionSynchronizer, targetObject),
             FIELD(PositionSynchronizer, synchronizedRotation))
DEFINE_CLASS(FixScaling, Component, "FixScaling", FIELD(FixScaling, fixedScale), FIELD(FixScaling, fixedScaleTraceObject))
DEFINE_CLASS(DecalRenderer, Component, "DecalRenderer", FIELD(DecalRenderer, decalTexture), FIELD(DecalRenderer, decalUV),
             FIELD(DecalRenderer, decalScale), FIELD(DecalRenderer, decalAlpha))
DEFINE_CLASS(CameraParam, Component, "CameraParam", FIELD(CameraParam, focusPosition), FIELD(CameraParam, distance),
             FIELD(CameraParam, angle), FIELD(CameraParam, height), FIELD(CameraParam, fieldOfView),
             FIELD(CameraParam, nearClipPlane), FIELD(CameraParam, farClipPlane))

void PositionSynchronizer::ForceUpdate() {
  if (!targetObject) return;
  sceneObject()->SetPosition(targetObject->position());
  if (synchronizedRotation) sceneObject()->SetRotation(targetObject->rotation());
}

void FixScaling::HandleLate() {
  const engine::SceneObject* parent = sceneObject()->parent();
  // Without a parent the local scale stays as it is, and neither source of the wanted size is
  // read.
  if (parent == nullptr) return;
  const Vector3 wanted = fixedScaleTraceObject ? fixedScaleTraceObject->lossyScale() : fixedScale, around = parent->lossyScale();
  // The parent's scale multiplies the local one, so dividing by it cancels it: a wanted 1 under a
  // parent of 2 gives a local 0.5.
  sceneObject()->SetLocalScale({wanted.x / around.x, wanted.y / around.y, wanted.z / around.z});
}

void DecalRenderer::HandleAwake() {
  if (auto* renderer = GetComponent<engine::Renderer>()) SetMaterial(renderer->material());
}

void DecalRenderer::UpdateMaterial() {
  // The ids are made once, on the first call, and shared by all decals.
  static const PropertyId TEXTURE("_DecalTex"), PLACE("_DecalUV"), SCALE("_DecalScale"), ALPHA("_DecalAlpha");
  if (f_material == nullptr) return;
  f_material->SetTexture(TEXTURE, decalTexture);
  f_material->SetVector(PLACE, {decalUV.x, decalUV.y, 0, 0});
  f_material->SetFloat(SCALE, decalScale);
  f_material->SetFloat(ALPHA, decalAlpha);
}

}  // namespace Orvane
