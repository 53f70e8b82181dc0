/*
 * Moves objects within the scene tree and searches it downwards and upwards. The searches leave
 * out the object they start from and return null when nothing matches.
 */
#include "framework/Object.h"

namespace Orvane {

using engine::ClassInfo;
using engine::Component;
using engine::SceneObject;

DEFINE_CLASS(Object, Component, "Object")

void Object::SetParentGameObject(SceneObject* parent) {
  if (parent != nullptr) sceneObject()->SetParent(parent, true);
}
void Object::ResetParentGameObject() { sceneObject()->SetParent(nullptr, true); }

// A child's own component wins over those of its descendants, and these win over the next sibling.
Component* Object::FindChildObject(const ClassInfo& type, SceneObject* root) {
  if (root == nullptr) return nullptr;
  for (SceneObject* child : root->children()) {
    if (Component* found = child->GetComponent(type)) return found;
    if (Component* found = FindChildObject(type, child)) return found;
  }
  return nullptr;
}

SceneObject* Object::FindChildObject(std::string_view name, SceneObject* root, int32_t depth) {
  if (root == nullptr || depth < 1) return nullptr;
  for (SceneObject* child : root->children()) {
    if (child->name() == name) return child;
    if (SceneObject* found = FindChildObject(name, child, depth - 1)) return found;
  }
  return nullptr;
}

// Stepping up before the first comparison leaves out the start itself, and a null start ends the
// loop at once.
SceneObject* Object::FindParentObject(std::string_view name, SceneObject* start) {
  do {
    start = start != nullptr ? start->parent() : nullptr;
  } while (start != nullptr && start->name() != name);
  return start;
}

Component* Object::FindParentObject(const ClassInfo& type, SceneObject* start) {
  SceneObject* parent = start != nullptr ? start->parent() : nullptr;
  return parent != nullptr ? parent->GetComponentInParent(type) : nullptr;
}

// The recursion ends at the null above the root, so B under A gives "A/B/".
std::string Object::FindObjectPath(const SceneObject* object) {
  return object == nullptr ? std::string() : FindObjectPath(object->parent()) + object->name() + "/";
}

}  // namespace Orvane
