#pragma once

#include "engine/Ref.h"
#include "engine/Vector.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

class Asset;
class Object;
struct ClassInfo;
struct Field;

/// A truth value that a list can hold: `std::vector<bool>` has no elements to point at.
struct Flag {
  bool on = false;

  constexpr Flag() = default;
  constexpr Flag(bool on) : on(on) {}
  constexpr operator bool() const { return on; }
};

struct EnumName {
  std::string_view name;
  int32_t value;
};

/// What a field holds, told once for each type: templates, clones, settings, saves and JSON read and write by it.
struct FieldKind {
  enum class Type : uint8_t {
    Bool, Int32, UInt32, Int64, UInt64, Float, Double, String, Vector2, Vector3, Vector4, Color, Rect, Quaternion,
    Enum,       // 32 bits; `names` where it may be written by name
    Record,     // a struct with a field list of its own
    List,       // std::vector or std::array of `element`
    Optional,   // like a list of one `element` or none; null in JSON
    Reference,  // Ref to a scene object or a component
    Asset,      // std::shared_ptr to an asset
  };

  Type type;
  uint32_t size = 0;
  std::span<const Field> (*fields)() = nullptr;
  std::span<const EnumName> (*names)() = nullptr;
  const FieldKind* (*element)() = nullptr;
  size_t (*count)(const void* list) = nullptr;
  void* (*at)(void* list, size_t index) = nullptr;
  /// Null for lists of a fixed length. An optional value begins anew.
  void (*resize)(void* list, size_t count) = nullptr;
  Object* (*reference)(const void* field) = nullptr;
  /// An object of another class leaves the field null.
  void (*setReference)(void* field, Object* object) = nullptr;
  std::shared_ptr<Asset> (*asset)(const void* field) = nullptr;
  void (*setAsset)(void* field, const std::shared_ptr<Asset>& asset) = nullptr;
  /// The class that a reference or an asset must have.
  const ClassInfo* (*classInfo)() = nullptr;
  void (*copy)(void* to, const void* from) = nullptr;
  /// `OnBeforeSerialize()` and `OnAfterDeserialize()` of records that have them.
  void (*beforeWrite)(void* record) = nullptr;
  void (*afterRead)(void* record) = nullptr;
};

struct Field {
  std::string_view name;
  uint32_t offset;
  const FieldKind* kind;

  const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
  void* In(void* record) const { return static_cast<char*>(record) + offset; }
};

template <class T>
const FieldKind* KindOf();

/// `FIELD(SeriesInfo, sort)` in the constant list beside a struct.
#define FIELD(Class, member) \
  ::engine::Field { #member, static_cast<uint32_t>(offsetof(Class, member)), \
                    ::engine::KindOf<std::remove_cvref_t<decltype(std::declval<Class&>().member)>>() }
/// Lists a private member that content knows by another name.
#define FIELD_NAMED(Class, member, name) \
  ::engine::Field { name, static_cast<uint32_t>(offsetof(Class, member)), \
                    ::engine::KindOf<std::remove_cvref_t<decltype(std::declval<Class&>().member)>>() }

/// A struct joins in by `static std::span<const Field> Fields();`. An enumeration that may be written by name has a
/// function `std::span<const EnumName> NamesOf(E)` beside it.
namespace detail {
template <class T> struct IsVector : std::false_type {};
template <class T> struct IsVector<std::vector<T>> : std::true_type { using Element = T; };
template <class T> struct IsArray : std::false_type {};
template <class T, size_t N> struct IsArray<std::array<T, N>> : std::true_type { using Element = T; };
template <class T> struct IsOptional : std::false_type {};
template <class T> struct IsOptional<std::optional<T>> : std::true_type { using Element = T; };
template <class T> struct IsRef : std::false_type {};
template <class T> struct IsRef<Ref<T>> : std::true_type { using Target = T; };
template <class T> struct IsShared : std::false_type {};
template <class T> struct IsShared<std::shared_ptr<T>> : std::true_type { using Target = T; };

template <class T>
concept HasNames = requires(T value) { { NamesOf(value) } -> std::convertible_to<std::span<const EnumName>>; };
template <class T>
concept HasFields = requires { { T::Fields() } -> std::convertible_to<std::span<const Field>>; };

template <class T>
constexpr FieldKind::Type TypeOf() {
  using Type = FieldKind::Type;
  if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, Flag>) return Type::Bool;
  else if constexpr (std::is_enum_v<T>) return Type::Enum;
  else if constexpr (std::is_same_v<T, int32_t>) return Type::Int32;
  else if constexpr (std::is_same_v<T, uint32_t>) return Type::UInt32;
  else if constexpr (std::is_same_v<T, int64_t>) return Type::Int64;
  else if constexpr (std::is_same_v<T, uint64_t>) return Type::UInt64;
  else if constexpr (std::is_same_v<T, float>) return Type::Float;
  else if constexpr (std::is_same_v<T, double>) return Type::Double;
  else if constexpr (std::is_same_v<T, std::string>) return Type::String;
  else if constexpr (std::is_same_v<T, Vector2>) return Type::Vector2;
  else if constexpr (std::is_same_v<T, Vector3>) return Type::Vector3;
  else if constexpr (std::is_same_v<T, Vector4>) return Type::Vector4;
  else if constexpr (std::is_same_v<T, Color>) return Type::Color;
  else if constexpr (std::is_same_v<T, Rect>) return Type::Rect;
  else if constexpr (std::is_same_v<T, Quaternion>) return Type::Quaternion;
  else if constexpr (IsVector<T>::value || IsArray<T>::value) return Type::List;
  else if constexpr (IsOptional<T>::value) return Type::Optional;
  else if constexpr (IsRef<T>::value) return Type::Reference;
  else if constexpr (IsShared<T>::value) return Type::Asset;
  else return Type::Record;
}

template <class Target>
Target* CastTo(Object* object);

template <class T>
FieldKind MakeKind() {
  static_assert(!std::is_enum_v<T> || sizeof(T) == 4, "enumerations have 32 bits");
  static_assert(TypeOf<T>() != FieldKind::Type::Record || HasFields<T>, "this type cannot be a field");
  FieldKind kind{TypeOf<T>(), sizeof(T)};
  kind.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
  if constexpr (std::is_enum_v<T>) {
    if constexpr (HasNames<T>) kind.names = [] { return std::span<const EnumName>(NamesOf(T())); };
  } else if constexpr (IsVector<T>::value || IsArray<T>::value) {
    using Element = typename std::conditional_t<IsVector<T>::value, IsVector<T>, IsArray<T>>::Element;
    kind.element = [] { return KindOf<Element>(); };
    kind.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
    kind.at = [](void* list, size_t index) -> void* { return &(*static_cast<T*>(list))[index]; };
    if constexpr (IsVector<T>::value)
      kind.resize = [](void* list, size_t count) { static_cast<T*>(list)->resize(count); };
  } else if constexpr (IsOptional<T>::value) {
    kind.element = [] { return KindOf<typename IsOptional<T>::Element>(); };
    kind.count = [](const void* value) { return static_cast<size_t>(static_cast<const T*>(value)->has_value()); };
    kind.at = [](void* value, size_t) -> void* { return &**static_cast<T*>(value); };
    kind.resize = [](void* value, size_t count) {
      static_cast<T*>(value)->reset();
      if (count > 0) static_cast<T*>(value)->emplace();
    };
  } else if constexpr (IsRef<T>::value) {
    using Target = typename IsRef<T>::Target;
    kind.reference = [](const void* field) -> Object* { return static_cast<const T*>(field)->get(); };
    kind.setReference = [](void* field, Object* object) { *static_cast<T*>(field) = CastTo<Target>(object); };
    kind.classInfo = [] { return &Target::Class(); };
  } else if constexpr (IsShared<T>::value) {
    using Target = typename IsShared<T>::Target;
    kind.asset = [](const void* field) -> std::shared_ptr<Asset> { return *static_cast<const T*>(field); };
    kind.setAsset = [](void* field, const std::shared_ptr<Asset>& asset) {
      *static_cast<T*>(field) = std::dynamic_pointer_cast<Target>(asset);
    };
  } else if constexpr (HasFields<T>) {
    kind.fields = [] { return std::span<const Field>(T::Fields()); };
    if constexpr (requires(T& record) { record.OnBeforeSerialize(); })
      kind.beforeWrite = [](void* record) { static_cast<T*>(record)->OnBeforeSerialize(); };
    if constexpr (requires(T& record) { record.OnAfterDeserialize(); })
      kind.afterRead = [](void* record) { static_cast<T*>(record)->OnAfterDeserialize(); };
  }
  return kind;
}
}  // namespace detail

template <class T>
const FieldKind* KindOf() {
  static const FieldKind kind = detail::MakeKind<T>();
  return &kind;
}

}  // namespace engine
