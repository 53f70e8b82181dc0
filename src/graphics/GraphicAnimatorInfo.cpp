/*
 * Keeps a queue of animation names for one animator and one place in an animation to come back to.
 * Save fills the restore fields and Restore plays from them; both, like the reading of names, do
 * nothing unless the part is active and has an animator and a controller.
 */
#include "graphics/GraphicAnimatorInfo.h"

#include "engine/Animator.h"
#include "graphics/AnimationListener.h"

namespace Orvane {

void GraphicAnimatorInfo::PrepareToPlay(const NameList& animationNames, int32_t frame) {
  playAnimationIndex = 0;
  startFrame = frame;
  f_maxPlayAnimationIndex = std::min(static_cast<int32_t>(animationNames.size()), DEFAULT_ANIMATION_CONTINUOUS_PLAY_MAX);
  // Slots past the given names are emptied: two names after four give a count of 2 and clear slots
  // 2 and 3.
  for (size_t i = 0; i < f_playAnimationNames.size(); i++)
    f_playAnimationNames[i] = i < animationNames.size() ? animationNames[i] : std::string_view();
}

bool GraphicAnimatorInfo::HasAnimationName(std::string_view parameterName) const {
  return std::ranges::find(animationNameList, parameterName) != animationNameList.end();
}

bool GraphicAnimatorInfo::IsActive() const { return gameObject && gameObject->activeInHierarchy(); }

void GraphicAnimatorInfo::AnalysisAnimationNames() {
  // A filled list is kept, so ClearAnimationNames must run before another controller's names can
  // be read.
  if (!animator || runtimeAnimatorController == nullptr || !IsActive() || !animationNameList.empty()) return;
  for (int32_t i = 0, count = animator->parameterCount(); i < count; i++) animationNameList.push_back(animator->parameterName(i));
}

void GraphicAnimatorInfo::Save() {
  if (!IsActive() || !animator || runtimeAnimatorController == nullptr) return;
  const engine::AnimationStateInfo state = animator->currentState();
  restoreAnimationHashCode = state.fullPathHash;
  restoreTime = state.normalizedTime;
  requiadRestore = true;
}

void GraphicAnimatorInfo::Restore() {
  if (!IsActive() || !animator || runtimeAnimatorController == nullptr) return;
  animator->Play(restoreAnimationHashCode, 0, restoreTime);
  // The kept place is used up here. requiadRestore is not tested above, so calling this only after
  // a Save is up to the caller.
  restoreTime = 0;
  restoreAnimationHashCode = -1;
  requiadRestore = false;
}

}  // namespace Orvane
