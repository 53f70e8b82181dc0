/*
 * Makes a copy of an object and what lies under it, in the same scene. While the tree is built,
 * each copied original points to its twin through f_copy; the field pass reads these marks to tell
 * references inside the subtree, which move to the twins, from those leading out, which keep their
 * target.
 */
#include "engine/RectTransform.h"
#include "engine/Scene.h"

namespace engine {

/// Copies a subtree in three passes: the objects, their fields with references turned to the copies, then the hooks.
class Cloner {
 public:
  explicit Cloner(Scene& scene) : f_scene(scene) {}

  SceneObject* Clone(const SceneObject& source, SceneObject* parent) {
    SceneObject* root = CopyTree(source, parent);
    for (const auto& [from, to] : f_components) CopyFields(*from, *to);
    // The marks must go before the first hook runs: a hook that clones something itself would
    // otherwise have its references turned to these twins.
    for (Object* object : f_marked) object->f_copy = nullptr;
    for (const auto& [from, to] : f_components) {
      to->HandleFieldsChanged();
      f_scene.Attach(to);
    }
    // Waking waits until all twins are attached, and an earlier hook may have destroyed a later
    // twin.
    for (const auto& [from, to] : f_components)
      if (to->alive()) f_scene.WakeUp(to);
    // A hook may also have destroyed the new root; the caller then gets null.
    return root->alive() ? root : nullptr;
  }

 private:
  SceneObject* CopyTree(const SceneObject& source, SceneObject* parent) {
    SceneObject* copy = f_scene.Create(source.f_name, parent);
    copy->tag = source.tag;
    copy->layer = source.layer;
    copy->survivesSceneChange = source.survivesSceneChange;
    copy->f_localPosition = source.f_localPosition;
    copy->f_localRotation = source.f_localRotation;
    copy->f_localEuler = source.f_localEuler;
    copy->f_localScale = source.f_localScale;
    copy->f_activeSelf = source.f_activeSelf;
    copy->f_active = copy->f_active && source.f_activeSelf;
    Mark(source, *copy);
    copy->f_components.reserve(source.f_components.size());
    for (const Component* component : source.f_components) {
      // Left without a mark, so references to a dead component are not redirected.
      if (!component->alive()) continue;
      // The twin starts with its constructor's defaults. Members outside the class's field list,
      // such as the velocity of Rigidbody2D, keep them.
      Component* twin = component->f_class->make();
      twin->f_class = component->f_class;
      twin->f_object = copy;
      twin->f_enabled = component->f_enabled;
      copy->f_components.push_back(twin);
      if (component == source.f_rect) copy->f_rect = static_cast<RectTransform*>(twin);
      Mark(*component, *twin);
      f_components.emplace_back(component, twin);
    }
    copy->f_children.reserve(source.f_children.size());
    // A copy that lands below its own source must not be copied again.
    for (size_t i = 0, count = source.f_children.size(); i < count; i++)
      if (source.f_children[i] != copy) CopyTree(*source.f_children[i], copy);
    return copy;
  }

  void Mark(const Object& source, Object& copy) {
    Object& original = const_cast<Object&>(source);
    original.f_copy = &copy;
    f_marked.push_back(&original);
  }

  static void CopyFields(const Component& from, Component& to) {
    for (const Field& field : classes::FieldsOf(*from.f_class)) CopyValue(*field.kind, field.In(&from), field.In(&to));
  }

  // The whole value is copied first and only the destination is then corrected, so the source's
  // references stay as they are.
  static void CopyValue(const FieldKind& kind, const void* from, void* to) {
    kind.copy(to, from);
    Redirect(kind, to);
  }

  static void Redirect(const FieldKind& kind, void* value) {
    if (kind.type == FieldKind::Type::Reference) {
      if (Object* target = kind.reference(value); target != nullptr && target->f_copy != nullptr)
        kind.setReference(value, target->f_copy);
    } else if (kind.type == FieldKind::Type::Record) {
      for (const Field& field : kind.fields()) Redirect(*field.kind, field.In(value));
    } else if (kind.type == FieldKind::Type::List) {
      const FieldKind& element = *kind.element();
      // Leans on the order of the enum: kinds before Record are taken to hold no references, which
      // spares a walk through long lists of plain values. Reference must not move before Record.
      if (element.type < FieldKind::Type::Record) return;
      for (size_t i = 0, count = kind.count(value); i < count; i++) Redirect(element, kind.at(value, i));
    }
  }

  Scene& f_scene;
  // Parents come before their children, and the hooks run in this order.
  std::vector<std::pair<const Component*, Component*>> f_components;
  std::vector<Object*> f_marked;
};

SceneObject* Scene::Clone(const SceneObject& source, SceneObject* parent) { return Cloner(*this).Clone(source, parent); }

}  // namespace engine
