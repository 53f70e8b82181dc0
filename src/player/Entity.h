#pragma once

#include "engine/Enum.h"
#include "engine/Text.h"
#include "engine/Wrap.h"

#include <array>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace Orvane {

using ::operator+;

/// A record of what the server keeps of the player. Its fields remember the value that was saved last, and the entity
/// counts those that differ, so that a save sends what has changed and nothing else. Main thread only.
class Entity {
 public:
  /// A change of high priority must reach the server with the next save; one of low priority may wait.
  enum class SavePriority : int32_t { High, Low, Num };

  Entity() = default;
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;
  virtual ~Entity() = default;

  /// From now on the present values are the saved ones.
  virtual void Store() = 0;
  /// Goes back to the saved values. What follows from them, such as a level, is not worked out again.
  virtual void Restore() = 0;

  int32_t GetNumDiffrences() const { return f_numDifferences[0] + f_numDifferences[1]; }
  int32_t GetNumDiffrences(SavePriority savePriority) const { return f_numDifferences[static_cast<size_t>(savePriority)]; }
  void AddDifference(SavePriority savePriority, int32_t count) {
    f_numDifferences[static_cast<size_t>(savePriority)] += count;
    if (f_numDifferences[0] < 1 && f_numDifferences[1] < 1) ResetDifferenceInfo();
  }
  void ResetDifferenceInfo() { f_numDifferences = {}; }

 private:
  std::array<int32_t, static_cast<size_t>(SavePriority::Num)> f_numDifferences{};
};

/// A field of an entity, or of a part of one. It reads and is set like a plain value.
template <class T>
class TrackedValue {
 public:
  TrackedValue(Entity* parentEntity, Entity::SavePriority savePriority)
      : f_parentEntity(parentEntity), f_savePriority(savePriority) {}
  TrackedValue(const TrackedValue&) = delete;

  const T& value() const { return f_value; }
  operator const T&() const { return f_value; }

  void Store() { f_storedValue = f_value; }
  void Restore() { f_value = f_storedValue; }
  int32_t GetDifference() const { return f_value != f_storedValue; }
  /// The part that the field belongs to is given up, which counts as a change. Nothing that happens to it later does.
  void Destroy() {
    Tell(1 - GetDifference());
    f_parentEntity = nullptr;
  }

 protected:
  void Put(T value) {
    Tell(-GetDifference());
    f_value = std::move(value);
    Tell(GetDifference());
  }

 private:
  void Tell(int32_t count) {
    if (f_parentEntity != nullptr && count != 0) f_parentEntity->AddDifference(f_savePriority, count);
  }

  Entity* f_parentEntity;
  T f_value{}, f_storedValue{};
  Entity::SavePriority f_savePriority;
};

/// Values outside the range end at its borders. The start value counts as a change: a new entity is not saved yet.
template <class T>
struct TrackedRange {
  static constexpr T LOWEST = std::numeric_limits<T>::min(), HIGHEST = std::numeric_limits<T>::max();

  T min = LOWEST;
  T max = HIGHEST;
  T start = 0;
  Entity::SavePriority savePriority = Entity::SavePriority::High;
};

template <class T>
class TrackedNumber : public TrackedValue<T> {
 public:
  using Rule = TrackedRange<T>;

  explicit TrackedNumber(Entity* parentEntity, const TrackedRange<T>& range = {})
      : TrackedValue<T>(parentEntity, range.savePriority), minValue(range.min), maxValue(range.max) {
    if (range.start != 0) *this = range.start;
  }
  TrackedNumber& operator=(T value) {
    this->Put(value < minValue ? minValue : value > maxValue ? maxValue : value);
    return *this;
  }
  TrackedNumber& operator=(const TrackedNumber& other) { return *this = other.value(); }
  TrackedNumber& operator+=(T count) { return *this = engine::Wrap::Saturated(this->value(), count); }

  /// The next value that is set goes by them; the present one stays.
  T minValue, maxValue;
};

using TrackedInt = TrackedNumber<int32_t>;
using TrackedLong = TrackedNumber<int64_t>;

class TrackedBool : public TrackedValue<bool> {
 public:
  using Rule = bool;

  explicit TrackedBool(Entity* parentEntity, bool start = false,
                       Entity::SavePriority savePriority = Entity::SavePriority::High)
      : TrackedValue(parentEntity, savePriority) {
    if (start) *this = true;
  }
  TrackedBool& operator=(bool value) {
    Put(value);
    return *this;
  }
  TrackedBool& operator=(const TrackedBool& other) { return *this = other.value(); }
};

/// Lengths count 16-bit units.
struct TrackedLength {
  int32_t min = 0;
  int32_t max = std::numeric_limits<int32_t>::max();
  /// Takes the place of a text that is too short.
  std::string_view lessThanString = "";
};

class TrackedString : public TrackedValue<std::string> {
 public:
  using Rule = TrackedLength;

  explicit TrackedString(Entity* parentEntity, const TrackedLength& length = {},
                         Entity::SavePriority savePriority = Entity::SavePriority::High)
      : TrackedValue(parentEntity, savePriority), f_length(length) {}
  TrackedString& operator=(std::string_view text) {
    if (f_length.min > 0 && engine::CountUnits(text) < static_cast<size_t>(f_length.min)) text = f_length.lessThanString;
    Put(std::string(engine::CutUnits(text, 0, static_cast<size_t>(f_length.max))));
    return *this;
  }
  TrackedString& operator=(const TrackedString& other) { return *this = std::string_view(other.value()); }

  int32_t minLength() const { return f_length.min; }
  int32_t maxLength() const { return f_length.max; }
  std::string_view lessThanString() const { return f_length.lessThanString; }

 private:
  const TrackedLength f_length;
};

template <class Field, size_t N>
class TrackedArray {
 public:
  explicit TrackedArray(Entity* parentEntity, const typename Field::Rule& rule = {})
      : TrackedArray(std::make_index_sequence<N>(), parentEntity, rule) {}

  Field& operator[](size_t index) { return f_fields.at(index); }
  const Field& operator[](size_t index) const { return f_fields.at(index); }
  static constexpr size_t size() { return N; }
  auto begin() { return f_fields.begin(); }
  auto begin() const { return f_fields.begin(); }
  auto end() { return f_fields.end(); }
  auto end() const { return f_fields.end(); }

 private:
  template <size_t... index>
  TrackedArray(std::index_sequence<index...>, Entity* parentEntity, const typename Field::Rule& rule)
      : f_fields{((void)index, Field(parentEntity, rule))...} {}

  std::array<Field, N> f_fields;
};

template <size_t N>
using TrackedIntArray = TrackedArray<TrackedInt, N>;
template <size_t N>
using TrackedLongArray = TrackedArray<TrackedLong, N>;
template <size_t N>
using TrackedBoolArray = TrackedArray<TrackedBool, N>;

/// Flag n is bit n % 32 of word n / 32. Flags that there are none of are off.
template <size_t WORD_NUM>
class TrackedFlags : public TrackedIntArray<WORD_NUM> {
 public:
  using TrackedIntArray<WORD_NUM>::TrackedIntArray;

  bool IsSet(int32_t flag) const {
    return Exists(flag) && (static_cast<uint32_t>((*this)[static_cast<size_t>(flag / 32)].value()) >> flag % 32 & 1u) != 0;
  }
  void Set(int32_t flag, bool on) {
    if (!Exists(flag)) return;
    TrackedInt& word = (*this)[static_cast<size_t>(flag / 32)];
    const uint32_t bit = 1u << flag % 32, bits = static_cast<uint32_t>(word.value());
    word = static_cast<int32_t>(on ? bits | bit : bits & ~bit);
  }

 private:
  static bool Exists(int32_t flag) { return flag >= 0 && static_cast<size_t>(flag / 32) < WORD_NUM; }
};

/// Calls `f` for every tracked field of fields, parts, and lists or maps of them.
template <class F, class... Parts>
void EachTrackedField(const F& f, Parts&... parts) {
  const auto visit = [&f](auto& part) {
    if constexpr (requires { part.EachField(f); }) part.EachField(f);
    else if constexpr (requires { part.GetDifference(); }) f(part);
    else if constexpr (requires { part.second; }) EachTrackedField(f, part.second);
    else if constexpr (requires { *part; }) EachTrackedField(f, *part);
    else for (auto& entry : part) EachTrackedField(f, entry);
  };
  (visit(parts), ...);
}

/// Names the tracked fields of an entity or of a part of one.
#define TRACKED_FIELDS(...)           \
  template <class F>                  \
  void EachField(const F& f) {        \
    EachTrackedField(f, __VA_ARGS__); \
  }                                   \
  template <class F>                  \
  void EachField(const F& f) const {  \
    EachTrackedField(f, __VA_ARGS__); \
  }

/// The fields of an entity that has nothing but numbers, in their order.
template <class E>
auto NumbersOf(E& entity) {
  std::vector<std::conditional_t<std::is_const_v<E>, const TrackedInt, TrackedInt>*> numbers;
  entity.EachField([&](auto& field) { numbers.push_back(&field); });
  return numbers;
}
template <class E>
void CopyNumbers(const E& from, E& to) {
  const auto sources = NumbersOf(from);
  const auto targets = NumbersOf(to);
  for (size_t i = 0; i < sources.size(); ++i) *targets[i] = *sources[i];
}

/// `Self` names its fields.
template <class Self>
class TrackedEntity : public Entity {
 public:
  void Store() override {
    static_cast<Self*>(this)->EachField([](auto& field) { field.Store(); });
    ResetDifferenceInfo();
  }
  void Restore() override {
    static_cast<Self*>(this)->EachField([](auto& field) { field.Restore(); });
    ResetDifferenceInfo();
  }
};

/// A record that says by its mere presence that the player owns something or has seen it.
class MarkEntity : public TrackedEntity<MarkEntity> {
 public:
  explicit MarkEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID)

  TrackedInt ID;
};

}  // namespace Orvane
