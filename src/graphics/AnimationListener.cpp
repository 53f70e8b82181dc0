/*
 * Passes animation events on by the name of their method: they mark the start and end of playing,
 * hand a number to the code, or set triggers on child parts. Names not listed in OnAnimationEvent
 * are ignored.
 */
#include "graphics/AnimationListener.h"

#include "engine/Text.h"

namespace Orvane {

DEFINE_CLASS(AnimationListener, Object, "AnimationListener")
DEFINE_CLASS(AnimationController, Component, "AnimationController", FIELD(AnimationController, animatorController))

void AnimationListener::OnAnimationReceiver(int32_t param) {
  // Stored before the call, so the callback can already read the number or reset it.
  f_receiveParam = param;
  f_paramReceivedCallback(param);
}

void AnimationListener::OnTriggerToTarget(std::string_view target) {
  for (const std::string_view entry : engine::Split(target, ",")) {
    const size_t colon = entry.find(':');
    // In "arm:wave" the colon is at 3, giving part arm and trigger wave; entries without a part
    // name are skipped.
    if (colon == std::string_view::npos || colon == 0) continue;
    const engine::SceneObject* object = FindChildObject(entry.substr(0, colon), sceneObject());
    auto* animator = object != nullptr ? object->GetComponent<engine::Animator>() : nullptr;
    if (animator != nullptr) animator->SetTrigger(entry.substr(colon + 1));
  }
}

void AnimationListener::SetAnimator(engine::Animator* animator) {
  f_animator = animator;
  // Does nothing for a hidden object; HandleEnable calls again once it is shown.
  if (animator != nullptr && sceneObject()->activeInHierarchy()) animator->keepStateOnDisable = true;
}

void AnimationListener::OnAnimationEvent(const engine::AnimationEvent& event) {
  if (event.method == "OnAnimationStart") OnAnimationStart();
  else if (event.method == "OnAnimationFinish") OnAnimationFinish();
  else if (event.method == "OnAnimationReceiver") OnAnimationReceiver(event.number);
  else if (event.method == "OnTriggerToTarget") OnTriggerToTarget(event.text);
}

}  // namespace Orvane
