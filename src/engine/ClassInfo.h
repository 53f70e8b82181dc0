#pragma once

#include "engine/Field.h"

#include <span>
#include <string_view>

namespace engine {

class Component;

/// Which hooks a component class overrides; the scene calls no others.
enum Hooks : uint32_t { HookTick = 1, HookFrame = 2, HookAnimate = 4, HookLate = 8 };

/// What the program knows of a class by name: content, clones, exact-type questions and typed look-ups read it.
struct ClassInfo {
  std::string_view name;
  const ClassInfo* base = nullptr;
  /// Null for abstract classes.
  Component* (*make)() = nullptr;
  /// The class's own fields, in order of declaration; those of the base come before them.
  std::span<const Field> (*fields)() = nullptr;
  uint32_t hooks = 0;
  /// Lower numbers run first in every pass; equal ones in order of creation.
  int order = 0;
  /// Under which scenes keep the components of this class; given when the first one joins a scene.
  mutable int32_t number = -1;

  bool IsA(const ClassInfo& other) const {
    for (const ClassInfo* c = this; c != nullptr; c = c->base)
      if (c == &other) return true;
    return false;
  }
};

/// In the public part of a class. The definition stands beside the other code of the class:
///   DEFINE_CLASS(Light, Component, "engine.Light", FIELD(Light, color), FIELD(Light, intensity))
/// `Component` must be the first base, so that a field lies at its offset from every base.
#define DECLARE_CLASS()                      \
  static const ::engine::ClassInfo& Class(); \
  const ::engine::ClassInfo& classInfo() const override { return Class(); }

/// Set when the class has a hook of its own in that pass.
#define HOOK_BIT(Self, pass) \
  (std::is_same_v<decltype(&Self::Handle##pass), void (::engine::Component::*)()> ? 0u : ::engine::Hook##pass)

#define DEFINE_CLASS_ORDERED(Self, Base, className, passOrder, ...)                                                   \
  const ::engine::ClassInfo& Self::Class() {                                                                          \
    static const ::engine::ClassInfo info{                                                                            \
        .name = className,                                                                                            \
        .base = &Base::Class(),                                                                                       \
        .make = ::engine::detail::MakerOf<Self>(),                                                                    \
        .fields =                                                                                                     \
            []() -> std::span<const ::engine::Field> {                                                                \
          static const std::vector<::engine::Field> fields{__VA_ARGS__};                                              \
          return fields;                                                                                              \
        },                                                                                                            \
        .hooks = HOOK_BIT(Self, Tick) | HOOK_BIT(Self, Frame) | HOOK_BIT(Self, Animate) | HOOK_BIT(Self, Late),       \
        .order = passOrder};                                                                                          \
    return info;                                                                                                      \
  }
#define DEFINE_CLASS(Self, Base, className, ...) \
  DEFINE_CLASS_ORDERED(Self, Base, className, Base::Class().order __VA_OPT__(, ) __VA_ARGS__)

namespace detail {
template <class T>
constexpr Component* (*MakerOf())() {
  if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
    return []() -> Component* { return new T(); };
  else
    return nullptr;
}
}  // namespace detail

/// The one table of classes that content may name. The engine's and the game's lists are added when a world starts.
namespace classes {
/// A name without a dot is one of the game's classes, "engine.Light" one of the engine's. Null when unknown.
const ClassInfo* Find(std::string_view name);
void Add(std::span<const ClassInfo* const> list);
/// All fields, the base's first; made once for each class.
std::span<const Field> FieldsOf(const ClassInfo& info);
}  // namespace classes

}  // namespace engine
