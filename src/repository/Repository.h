#pragma once

#include "backend/data/DaoEntry.h"
#include "partner/domain/Specification.h"

#include <algorithm>
#include <vector>

namespace T3K::Repository {

/// Where a game's entities come from, whatever keeps them.
template <class TEntity, class TIdentity>
class RepositoryBase {
 public:
  virtual ~RepositoryBase() = default;
  virtual TEntity Get(const TIdentity& id) const = 0;
  template <class Ids>
  std::vector<TEntity> GetList(const Ids& ids) const {
    std::vector<TEntity> entities;
    for (const TIdentity& id : ids) entities.push_back(Get(id));
    return entities;
  }
};

/// Satisfied by the ids that a table, or the way to one, has when it is asked. `source` must live as long.
template <class TIdentity = uint32_t, class Source>
Domain::Specification<TIdentity> ExistsSpecification(const Source& source) {
  return Domain::Specification<TIdentity>::Of([&source](const TIdentity& id) { return source.Exists(id); });
}

/// Rows of another class with the same ids, and the same values where both have a column.
template <class Dst, class Src>
std::vector<std::shared_ptr<Dst>> ConvertEntry(const std::vector<std::shared_ptr<Src>>& rows) {
  std::vector<std::shared_ptr<Dst>> converted;
  for (const auto& row : rows) converted.emplace_back(std::make_shared<Dst>())->Init(row->ToDict());
  return converted;
}

/// Every value of an enumeration that has names, those below 0 last.
template <class E>
std::vector<E> ListOf() {
  std::vector<E> values;
  for (const engine::EnumName& each : NamesOf(E())) values.push_back(E(each.value));
  std::ranges::sort(values, {}, [](E value) { return static_cast<uint32_t>(value); });
  return values;
}

}  // namespace T3K::Repository
