#pragma once

#include "backend/data/DaoEntry.h"
#include "backend/data/Reply.h"
#include "engine/OrderedMap.h"
#include "partner/domain/Specification.h"

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <utility>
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

/// Whole numbers or texts out of a list of any values: "7" is a number, too. Throws for what cannot become a `T`.
template <class T>
std::vector<T> ConvertList(const engine::Json& list) {
  std::vector<T> values;
  for (const engine::Json& item : list.Items()) {
    if constexpr (std::is_same_v<T, std::string>) {
      values.push_back(KvSystem::ReplyText(item));
    } else {
      const std::optional<int64_t> number = KvSystem::ReplyNumber(item);
      if (!number || !std::in_range<T>(*number)) throw std::invalid_argument(item.Write() + " is no such number");
      values.push_back(static_cast<T>(*number));
    }
  }
  return values;
}

/// The members of an object, by keys of any type. Of two with the same key the later one stays.
template <class TKey, class TValue, class ToKey, class ToValue>
engine::OrderedMap<TKey, TValue> Convert(const engine::Json& object, ToKey keyConverter, ToValue valueConverter) {
  engine::OrderedMap<TKey, TValue> map;
  for (const engine::JsonMember& member : object.Members()) map[keyConverter(member.name)] = valueConverter(member.value);
  return map;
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
