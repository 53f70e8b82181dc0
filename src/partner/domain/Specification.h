#pragma once

#include "partner/domain/Entity.h"
#include "partner/domain/Sequence.h"

#include <unordered_set>

namespace T3K::Domain {

/// A rule about a T as a value: it is kept, joined with others and handed on.
///
///   const auto rested = Specification<int>::Of([](int stamina) { return stamina > 50; });
///   const auto ready = rested.HavingBy<Character>([](const Character& c) { return c.stamina; }).And(isOnTheBench);
///
/// The second half of a joined rule is asked only when it decides.
template <class T>
class Specification {
 public:
  using Predicate = std::function<bool(const T&)>;

  static Specification Of(Predicate predicate) { return Specification(std::move(predicate)); }
  static Specification Always() {
    return Of([](const T&) { return true; });
  }
  static Specification Never() {
    return Of([](const T&) { return false; });
  }
  static Specification Equal(T other) {
    return Of([other = std::move(other)](const T& target) { return other == target; });
  }

  bool IsSatisfiedBy(const T& target) const { return (*f_predicate)(target); }
  Predicate ToPredicate() const {
    return [self = *this](const T& target) { return self.IsSatisfiedBy(target); };
  }
  /// Lazy: each walk sees the list as it is then.
  Sequence<T> Filter(const Sequence<T>& list) const { return list.Where(ToPredicate()); }

  Specification And(const Specification& other) const {
    return Of([one = *this, other](const T& target) { return one.IsSatisfiedBy(target) && other.IsSatisfiedBy(target); });
  }
  Specification Or(const Specification& other) const {
    return Of([one = *this, other](const T& target) { return one.IsSatisfiedBy(target) || other.IsSatisfiedBy(target); });
  }
  Specification Not() const {
    return Of([one = *this](const T& target) { return !one.IsSatisfiedBy(target); });
  }
  /// Puts the rule on whatever has a T.
  template <class Parent, class Selector>
  Specification<Parent> HavingBy(Selector selector) const {
    return Specification<Parent>::Of(
        [having = *this, selector](const Parent& target) { return having.IsSatisfiedBy(selector(target)); });
  }

 private:
  explicit Specification(Predicate predicate) : f_predicate(std::make_shared<const Predicate>(std::move(predicate))) {}

  std::shared_ptr<const Predicate> f_predicate;
};

/// Satisfied by the id that the entity has when it is asked.
template <class Identity>
Specification<Identity> Identicated(std::shared_ptr<const IEntity<Identity>> entity) {
  return Specification<Identity>::Of(
      [entity = std::move(entity)](const Identity& id) { return entity->HasId() && entity->Id() == id; });
}

/// Satisfied by the ids that these entities have now.
template <class Identity, class Entities>
Specification<Identity> IdenticatedByAny(const Entities& entities) {
  std::unordered_set<Identity> ids;
  for (const auto& entity : entities)
    if (entity->HasId()) ids.insert(entity->Id());
  return Specification<Identity>::Of([ids = std::move(ids)](const Identity& id) { return ids.contains(id); });
}

}  // namespace T3K::Domain
