#include "graphics/ColliderListener.h"

namespace Orvane {

DEFINE_CLASS(ColliderListener, ContactListener, "ColliderListener")

void ColliderListener::AddHitObject(engine::SceneObject* gameObject) {
  if (gameObject != nullptr && !HitTest(gameObject->instanceID())) f_hitObjectList.push_back(gameObject->instanceID());
}

void ColliderListener::RemoveHitObject(engine::SceneObject* gameObject) {
  if (gameObject != nullptr) std::erase(f_hitObjectList, gameObject->instanceID());
}

bool ColliderListener::HitTest(int32_t instanceID) const {
  if (instanceID == -1) return !f_hitObjectList.empty();
  return std::find(f_hitObjectList.begin(), f_hitObjectList.end(), instanceID) != f_hitObjectList.end();
}

void ColliderListener::OnContact(engine::Object*, engine::SceneObject* other, bool, bool entered) {
  entered ? AddHitObject(other) : RemoveHitObject(other);
}

}  // namespace Orvane
