#pragma once

#include "engine/ClassInfo.h"
#include "engine/Ref.h"

namespace engine {

/// Base of scene objects and components.
class Object : public RefTarget {
 public:
  static const ClassInfo& Class();
  virtual const ClassInfo& classInfo() const { return Class(); }

  /// Positive, never used again in a run.
  int32_t instanceID() const { return f_instanceID; }
  bool IsA(const ClassInfo& info) const { return classInfo().IsA(info); }

 protected:
  Object();

 private:
  friend class Scene;
  friend class Cloner;

  int32_t f_instanceID;
  /// Where the copy of this object lies while a clone is under way.
  Object* f_copy = nullptr;
};

/// Null when the object is null or of another class.
template <class T>
T* Cast(Object* object) {
  return object != nullptr && object->IsA(T::Class()) ? static_cast<T*>(object) : nullptr;
}
template <class T>
const T* Cast(const Object* object) {
  return object != nullptr && object->IsA(T::Class()) ? static_cast<const T*>(object) : nullptr;
}

namespace detail {
template <class Target>
Target* CastTo(Object* object) {
  return Cast<Target>(object);
}
}  // namespace detail

}  // namespace engine
