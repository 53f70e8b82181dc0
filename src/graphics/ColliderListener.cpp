/*
 * Lists the ids of touching objects without duplicates: contact callbacks add or erase an id, and
 * adding searches the list first.
 */
#include "graphics/ColliderListener.h"

namespace Orvane {

DEFINE_CLASS(ColliderListener, Object, "ColliderListener")

void ColliderListener::AddHitObject(int32_t instanceID) {
  if (!HitTest(instanceID)) f_hitObjectList.push_back(instanceID);
}

bool ColliderListener::HitTest(int32_t instanceID) const {
  if (instanceID == -1) return !f_hitObjectList.empty();
  return std::ranges::find(f_hitObjectList, instanceID) != f_hitObjectList.end();
}

}  // namespace Orvane
