/*
 * Gives a camera a post-processing stack and loads the profile that switches its effects.
 * `SetData` only notes the name and enters the load phase; `OnUpdate` then requests the prefab,
 * waits for the loader and hands the profile to the stack. Tilt shift stands apart, as an effect
 * of the camera that is switched there and not in the profile.
 */
#include "graphics/PostProcessingEffect.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "engine/Template.h"
#include "graphics/BaseCameraEffect.h"

namespace Orvane {

DEFINE_CLASS(PostProcessingProfile, Component, "PostProcessingProfile", FIELD(PostProcessingProfile, models))
DEFINE_CLASS(PostProcessingStack, Component, "PostProcessingStack")

void PostProcessingEffect::OnAwake() {
  SetName("PostProcessingEffect");
  if (!f_camera) return;
  f_postProcessing = f_camera->GetComponent<PostProcessingStack>();
  // A stack that the camera already has is used in the state it is in; only one added here goes
  // through `Disable`.
  if (f_postProcessing) return;
  f_postProcessing = static_cast<PostProcessingStack*>(f_camera->AddComponent(PostProcessingStack::Class()));
  Disable();
}

void PostProcessingEffect::OnDestroy() {
  if (f_postProcessing) f_postProcessing->scene().Destroy(f_postProcessing);
  if (f_camera) f_camera->RemoveEffect(Camera::EffectType::TiltShift);
}

void PostProcessingEffect::SetEnabled(bool enabled) {
  if (f_postProcessing) f_postProcessing->SetEnabled(enabled);
}

void PostProcessingEffect::SetData(std::string_view fileName) {
  f_fileName = fileName;
  SetPhase(PHASE_LOAD, true);
}

void PostProcessingEffect::OnUpdate() {
  if (!IsLoading()) return;
  // A phase time of 0 marks the pass that sends the request. The loader is asked whether it is
  // done only in later passes.
  if (GetPhaseTime() == 0) {
    if (!f_fileName.empty()) resourceLoader()->LoadRsPrefab(f_fileName, this);
    return;
  }
  if (resourceLoader()->IsLoading()) return;
  // The phase ends before the result is looked at, so a missing stack or prefab does not keep the
  // loading going. A named prefab that is not there leaves the former profile in use.
  SetPhase(PHASE_IDLE);
  if (!f_postProcessing) return;
  if (f_fileName.empty()) f_postProcessing->profile = nullptr;
  const auto loaded = resource()->GetRsPrefab(f_fileName);
  const auto object = loaded != nullptr ? loaded->GetGameObject() : nullptr;
  if (object != nullptr && object->object() != nullptr)
    f_postProcessing->profile = object->object()->GetComponent<PostProcessingProfile>();
}

void PostProcessingEffect::SetEffect(Type type, bool enabled) {
  const auto index = static_cast<size_t>(type);
  if (index >= f_enabledEffects.size()) return;
  // The wish is stored before the profile is looked for, because `IsEffectEnabled` answers from it
  // as long as there is none.
  f_enabledEffects[index] = enabled;
  PostProcessingProfile* models = profile();
  if (models == nullptr) return;
  if (type != Type::TiltShift)
    models->models[index] = enabled;
  else if (BaseCameraEffect* effect = f_camera ? f_camera->GetEffect(Camera::EffectType::TiltShift) : nullptr)
    effect->SetEnabled(enabled);
}

bool PostProcessingEffect::IsEffectEnabled(Type type) const {
  const auto index = static_cast<size_t>(type);
  if (index >= f_enabledEffects.size()) return false;
  const PostProcessingProfile* models = profile();
  if (models == nullptr) return f_enabledEffects[index];
  if (type != Type::TiltShift) return models->models[index];
  const BaseCameraEffect* effect = f_camera ? f_camera->GetEffect(Camera::EffectType::TiltShift) : nullptr;
  return effect != nullptr && effect->enabled();
}

}  // namespace Orvane
