/*
 * Copies local position, rotation and scale from source objects to their partners in each late
 * update, as the flags of each pair allow. AddSynchroObjectInChildren fills the list with partners
 * only; the caller then sets sources by index, with the names to go by, and RemoveEmpty drops
 * pairs that stayed incomplete.
 */
#include "figures/TransformSynchronizer.h"

#include "engine/Classes.h"
#include "graphics/PartAddress.h"

namespace Orvane {

using engine::SceneObject;

DEFINE_CLASS(TransformSynchronizer, engine::Component, "TransformSynchronizer")

const std::string& TransformSynchronizer::GetSynchroObjectName(int32_t index) const {
  return NameOf(synchroInfos[index].synchroObject);
}
const std::string& TransformSynchronizer::GetSourceObjectName(int32_t index) const {
  return NameOf(synchroInfos[index].sourceObject);
}

void TransformSynchronizer::AddSynchroObjectInChildren() {
  // The lambda gets itself as an argument to recurse. An inactive child is left out with all below
  // it.
  const auto add = [this](const auto& self, SceneObject* object) -> void {
    synchroInfos.push_back({.synchroObject = object});
    for (SceneObject* child : object->children())
      if (child->activeSelf()) self(self, child);
  };
  add(add, sceneObject());
}

void TransformSynchronizer::RemoveEmpty() {
  // Later pairs move up, so indexes taken before this call no longer fit.
  std::erase_if(synchroInfos, [](const SynchroInfo& info) { return !info.sourceObject || !info.synchroObject; });
}

void TransformSynchronizer::HandleLate() {
  for (const SynchroInfo& info : synchroInfos) {
    const SceneObject* source = info.sourceObject;
    SceneObject* object = info.synchroObject;
    if (source == nullptr || object == nullptr) continue;
    if (info.synchronizedPosition) object->SetLocalPosition(source->localPosition());
    if (info.synchronizedRotation) object->SetLocalEulerAngles(source->localEulerAngles());
    if (info.synchronizedScale) object->SetLocalScale(source->localScale());
  }
}

}  // namespace Orvane
