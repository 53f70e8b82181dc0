/*
 * Keeps the tree of scene objects with their activity, their place and their components. Stored
 * are the local position, rotation and scale; the world matrix is worked out from them when
 * somebody asks, and kept until `MoveChanged` marks it as old. Activity runs down the tree through
 * `UpdateActive`, which tells components and children of a change. An object stands in the child
 * list of its parent or, without one, among the roots of the scene, and its place in that list is
 * its sibling index.
 */
#include "engine/RectTransform.h"
#include "engine/Scene.h"

namespace engine {

namespace {
/// Not zero, so that a flattened object can still be measured against its parent.
float Ratio(float a, float b) { return b == 0 ? 0 : a / b; }
}  // namespace

const ClassInfo& SceneObject::Class() {
  static const ClassInfo info{.name = "engine.SceneObject", .base = &Object::Class()};
  return info;
}

SceneObject::~SceneObject() = default;

// Changes only the object's own switch. Beneath an inactive parent it stays inactive until the
// parent becomes active and `UpdateActive` comes down to it.
void SceneObject::SetActive(bool active) {
  if (f_activeSelf == active) return;
  f_activeSelf = active;
  UpdateActive();
}

void SceneObject::UpdateActive() {
  const bool active = f_activeSelf && !f_template && (f_parent == nullptr || f_parent->f_active);
  if (active == f_active) return;
  // Stored before anybody is told, so that a hook which leads back here finds the state settled
  // and returns at once.
  f_active = active;
  // Hooks may add, move and end components and children. When one has left its place, the walk begins anew: whoever
  // knows the new state is not told twice.
  for (size_t i = 0; i < f_components.size();) {
    Component* component = f_components[i];
    f_scene->TellEnabled(component);
    // With components A, B and C, if B takes itself out, C stands at index 1, the comparison fails
    // and the walk goes back to A.
    i = i < f_components.size() && f_components[i] == component ? i + 1 : 0;
  }
  for (size_t i = 0; i < f_children.size();) {
    SceneObject* child = f_children[i];
    child->UpdateActive();
    i = i < f_children.size() && f_children[i] == child ? i + 1 : 0;
  }
}

// Hierarchy

SceneObject* SceneObject::child(int32_t index) const {
  return index >= 0 && index < childCount() ? f_children[index] : nullptr;
}

int32_t SceneObject::siblingIndex() const {
  const auto& siblings = f_parent != nullptr ? f_parent->f_children : f_scene->f_roots;
  // An object that is missing from the list gets the length of the list.
  return static_cast<int32_t>(std::ranges::find(siblings, this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int32_t index) {
  auto& siblings = f_parent != nullptr ? f_parent->f_children : f_scene->f_roots;
  const auto from = std::ranges::find(siblings, this);
  if (from == siblings.end()) return;
  // The list cannot be empty here, since the object was found in it, so the upper bound is at
  // least 0.
  const auto to = siblings.begin() + std::clamp<int32_t>(index, 0, static_cast<int32_t>(siblings.size()) - 1);
  // The others keep their order. In A B C D, moving A to 2 gives B C A D, and moving D to 1 gives
  // A D B C.
  if (from < to) std::rotate(from, from + 1, to + 1);
  else std::rotate(to, from, from + 1);
}

// An object counts as its own child here, which is how `SetParent` also refuses an object as its
// own parent.
bool SceneObject::IsChildOf(const SceneObject* ancestor) const {
  for (const SceneObject* o = this; o != nullptr; o = o->f_parent)
    if (o == ancestor) return true;
  return false;
}

// Leaves the object in no list at all, not even among the roots. The caller has to enter it
// somewhere and to mark its pose.
void SceneObject::Detach() {
  auto& siblings = f_parent != nullptr ? f_parent->f_children : f_scene->f_roots;
  const auto self = std::ranges::find(siblings, this);
  if (self != siblings.end()) siblings.erase(self);
  f_parent = nullptr;
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorldPose) {
  if (parent == f_parent || !alive()) return;
  // A parent from beneath this object would close a ring, and the walks up through `f_parent`
  // would never end.
  if (parent != nullptr && (parent->IsChildOf(this) || !parent->alive())) return;
  // The world pose must be read before `Detach`, while the old parents still count.
  const Vector3 worldPosition = keepWorldPose ? position() : Vector3();
  const Quaternion worldRotation = keepWorldPose ? rotation() : Quaternion();
  const Vector3 worldScale = keepWorldPose ? lossyScale() : Vector3();
  const Quaternion turnBefore = f_parent != nullptr ? f_parent->rotation() : Quaternion();
  Detach();
  f_parent = parent;
  (parent != nullptr ? parent->f_children : f_scene->f_roots).push_back(this);
  // Needed even if the local numbers stay the same: `SetLocalPosition` then returns early, and the
  // matrix of the old parent would live on.
  MoveChanged();
  if (keepWorldPose) {
    const Vector3 above = parent != nullptr ? parent->lossyScale() : Vector3::One();
    // A world scale of 2 beneath a parent of scale 4 becomes 0.5. The pose is already marked, so
    // the field can be written directly.
    f_localScale = {Ratio(worldScale.x, above.x), Ratio(worldScale.y, above.y), Ratio(worldScale.z, above.z)};
    // Between parents that stand alike the authored angles stay as they are.
    if ((parent != nullptr ? parent->rotation() : Quaternion()) != turnBefore) SetRotation(worldRotation);
    SetPosition(worldPosition);
    // `SetPosition` tells the rectangle nothing when the local position comes out unchanged,
    // though the parent around it is another.
    if (f_rect != nullptr) f_rect->PositionWritten();
  }
  // What is stretched takes the size of its new parent.
  if (f_rect != nullptr) f_rect->Update();
  // Comes last, so that hooks find the object at its final place and in its new list.
  UpdateActive();
}

SceneObject* SceneObject::FindPath(std::string_view path) const {
  // A name may hold a "/" itself, so a child whose whole name fits goes first.
  for (SceneObject* c : f_children)
    if (c->f_name == path) return c;
  for (SceneObject* c : f_children) {
    const std::string_view name = c->f_name;
    // For "a/b/c" a child named "a/b" fits, and the search goes on in it for "c". If that fails,
    // the next child is tried. The length is compared first, so that the index stays within the
    // path.
    if (path.size() > name.size() && path[name.size()] == '/' && path.starts_with(name))
      if (SceneObject* found = c->FindPath(path.substr(name.size() + 1))) return found;
  }
  return nullptr;
}

// Place

void SceneObject::MoveChanged() {
  // The world pose of an object is only ever fresh when those of all its ancestors are.
  if (f_poseChanged) return;
  f_poseChanged = true;
  for (SceneObject* c : f_children) c->MoveChanged();
}

// Freshens marked ancestors first, which keeps the rule that `MoveChanged` relies on to stop
// early.
const Matrix4& SceneObject::localToWorld() const {
  if (f_poseChanged) {
    const Matrix4 local = Matrix4::Trs(f_localPosition, f_localRotation, f_localScale);
    f_localToWorld = f_parent != nullptr ? f_parent->localToWorld() * local : local;
    f_poseChanged = false;
  }
  return f_localToWorld;
}

void SceneObject::SetLocalPosition(const Vector3& position) {
  if (f_localPosition == position) return;
  f_localPosition = position;
  if (f_rect != nullptr) f_rect->PositionWritten();
  MoveChanged();
}

void SceneObject::SetLocalRotation(const Quaternion& rotation) {
  f_localRotation = rotation;
  f_localEuler = rotation.EulerAngles();
  MoveChanged();
}

// Keeps the degrees as given, so 370 stays 370, whereas `SetLocalRotation` replaces them with
// angles derived from the quaternion.
void SceneObject::SetLocalEulerAngles(const Vector3& degrees) {
  if (f_localEuler == degrees) return;
  f_localEuler = degrees;
  f_localRotation = Quaternion::Euler(degrees);
  MoveChanged();
}

void SceneObject::SetLocalScale(const Vector3& scale) {
  if (f_localScale == scale) return;
  f_localScale = scale;
  MoveChanged();
}

Vector3 SceneObject::position() const {
  const Matrix4& m = localToWorld();
  return {m.m[12], m.m[13], m.m[14]};
}

void SceneObject::SetPosition(const Vector3& position) {
  SetLocalPosition(f_parent != nullptr ? f_parent->InverseTransformPoint(position) : position);
}

// Multiplied from the local rotations rather than read from the matrix, so scale has no part in
// it.
Quaternion SceneObject::rotation() const {
  Quaternion result = f_localRotation;
  for (const SceneObject* o = f_parent; o != nullptr; o = o->f_parent) result = o->f_localRotation * result;
  return result;
}

void SceneObject::SetRotation(const Quaternion& rotation) {
  // Beneath a parent turned by 90 degrees, a wanted 120 about the same axis leaves 30 for the
  // object itself.
  SetLocalRotation(f_parent != nullptr ? f_parent->rotation().Inverse() * rotation : rotation);
}

Vector3 SceneObject::eulerAngles() const {
  return f_parent != nullptr ? rotation().EulerAngles() : f_localEuler;
}

void SceneObject::SetEulerAngles(const Vector3& degrees) {
  if (f_parent == nullptr || f_parent->rotation() == Quaternion()) SetLocalEulerAngles(degrees);
  else SetRotation(Quaternion::Euler(degrees));
}

// A plain product for each axis. It leaves out rotations, so it is only approximate for a turned
// object beneath an unevenly scaled parent.
Vector3 SceneObject::lossyScale() const {
  Vector3 result = f_localScale;
  for (const SceneObject* o = f_parent; o != nullptr; o = o->f_parent) result = Vector3::Scale(result, o->f_localScale);
  return result;
}

void SceneObject::LookAt(const Vector3& target, const Vector3& up) {
  const Vector3 direction = target - position();
  if (direction.Normalized() != Vector3()) SetRotation(Quaternion::LookRotation(direction, up));
}

void SceneObject::Rotate(const Vector3& worldAxis, float degrees) {
  // The new turn stands on the left, which makes the axis one of the world and not of the object.
  SetRotation(Quaternion::AngleAxis(degrees, worldAxis) * rotation());
}

Vector3 SceneObject::InverseTransformPoint(const Vector3& world) const {
  return localToWorld().Inverse().MultiplyPoint(world);
}

// Components

Component* SceneObject::AddComponent(const ClassInfo& info) {
  if (info.make == nullptr || !alive()) return nullptr;
  Component* component = info.make();
  component->f_object = this;
  component->f_class = &info;
  f_components.push_back(component);
  // Set before `Attach` and `WakeUp`, so that whatever runs there already finds the rectangle.
  if (&info == &RectTransform::Class()) {
    f_rect = static_cast<RectTransform*>(component);
    f_rect->PositionWritten();
    f_rect->Update();
  }
  f_scene->Attach(component);
  f_scene->WakeUp(component);
  return component;
}

// The first in order of adding wins, and derived classes count. Ended components may still be in
// the list and are passed over.
Component* SceneObject::GetComponent(const ClassInfo& info) const {
  for (Component* c : f_components)
    if (c->f_class->IsA(info) && c->alive()) return c;
  return nullptr;
}

Component* SceneObject::GetComponentInParent(const ClassInfo& info) const {
  for (const SceneObject* o = this; o != nullptr; o = o->f_parent)
    if (Component* c = o->GetComponent(info)) return c;
  return nullptr;
}

Component* SceneObject::GetComponentInChildren(const ClassInfo& info) const {
  if (Component* c = GetComponent(info)) return c;
  // Depth first. Children that are switched off are left out with all beneath them, but the object
  // it starts from is not checked.
  for (const SceneObject* child : f_children)
    if (child->f_activeSelf)
      if (Component* c = child->GetComponentInChildren(info)) return c;
  return nullptr;
}

// Takes in inactive objects too. `add` must not change the components or children, as the loops
// run over the live lists.
void SceneObject::CollectComponents(const ClassInfo& info, void (*add)(void* to, Component*), void* to) const {
  for (Component* c : f_components)
    if (c->f_class->IsA(info) && c->alive()) add(to, c);
  for (const SceneObject* child : f_children) child->CollectComponents(info, add, to);
}

}  // namespace engine
