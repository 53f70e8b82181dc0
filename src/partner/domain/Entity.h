#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <utility>

/// What the things of a game are made of: entities, which stay themselves while their values change, and values, which are
/// nothing but what they hold. Not to be mixed up with `Orvane::Entity`, a topic of the player's data.
namespace T3K::Domain {

template <class Identity>
class IEntity {
 public:
  virtual ~IEntity() = default;
  virtual const Identity& Id() const = 0;
  /// False for one that was not stored yet.
  virtual bool HasId() const = 0;
};

/// TConcrete is the class itself.
template <class TConcrete, class Identity>
class EntityBase : public IEntity<Identity> {
 public:
  bool Equals(const TConcrete& other) const { return f_id == other.Id(); }
  const Identity& Id() const override { return f_id; }
  bool HasId() const override { return f_hasId; }

 protected:
  EntityBase() = default;
  void SetId(Identity id) {
    f_id = std::move(id);
    f_hasId = true;
  }

 private:
  Identity f_id{};
  bool f_hasId = false;
};

/// A value with a class of its own, so that coins are no points. Concrete is that class; it can be made without arguments.
template <class Concrete, class T>
class Amount {
 public:
  /// Stands for "none", and equals no other value.
  static const Concrete& Null() {
    static const Concrete null = [] {
      Concrete made;
      static_cast<Amount&>(made).f_isNull = true;
      return made;
    }();
    return null;
  }

  const T& Value() const { return f_value; }
  bool IsNull() const { return f_isNull; }
  size_t Hash() const { return std::hash<T>()(f_value); }
  friend bool operator==(const Concrete& a, const Concrete& b) { return a.Value() == b.Value() && a.IsNull() == b.IsNull(); }

 protected:
  Amount() = default;
  explicit Amount(T value) : f_value(std::move(value)) {}

 private:
  T f_value{};
  bool f_isNull = false;
};

template <class TConcrete, class T>
class ComparableAmount : public Amount<TConcrete, T> {
 public:
  friend auto operator<=>(const TConcrete& a, const TConcrete& b) { return a.Value() <=> b.Value(); }

 protected:
  using Amount<TConcrete, T>::Amount;
};

/// Gives a class with an order of its own the four signs.
template <class TConcrete>
class Comparable {
 public:
  virtual ~Comparable() = default;
  /// Below 0 when this comes first.
  virtual int32_t CompareTo(const TConcrete& other) const = 0;
  friend std::weak_ordering operator<=>(const TConcrete& a, const TConcrete& b) { return a.CompareTo(b) <=> 0; }
};

/// One of a few objects that there are of its class. Two with the same value are two.
template <class TConcrete, class TValue>
class EnumeratedType {
 public:
  EnumeratedType(const EnumeratedType&) = delete;

  const TValue& Value() const { return f_value; }
  friend bool operator==(const TConcrete& a, const TConcrete& b) { return &a == &b; }

 protected:
  explicit EnumeratedType(TValue value) : f_value(std::move(value)) {}

 private:
  const TValue f_value;
};

}  // namespace T3K::Domain
