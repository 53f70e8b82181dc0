#pragma once

#include "backend/data/Dao.h"
#include "engine/OrderedMap.h"

#include <any>
#include <stdexcept>

namespace T3K::Repository {

/// What has been loaded together: tables, and whatever else is to go with them until they are unloaded, each under its name.
class DaoContainer {
 public:
  void Add(const std::shared_ptr<KvSystem::Dao>& dao) { AddTemporary(dao->Name(), dao); }
  /// Null for anything but a table.
  KvSystem::Dao* Find(std::string_view name) const {
    const std::any* value = f_values.Find(name);
    const auto* dao = value == nullptr ? nullptr : std::any_cast<std::shared_ptr<KvSystem::Dao>>(value);
    return dao == nullptr ? nullptr : dao->get();
  }

  /// Throws for a name that is taken, and when there is nothing to keep.
  void AddTemporary(std::string_view name, std::any value) {
    if (!value.has_value()) throw std::invalid_argument("nothing to keep as " + std::string(name));
    if (!f_values.Add(name, std::move(value))) throw std::invalid_argument(std::string(name) + " is there already");
  }
  /// Empty when there is none of that name.
  std::any GetTemporary(std::string_view name) const {
    const std::any* value = f_values.Find(name);
    return value == nullptr ? std::any() : *value;
  }
  /// Answers what it was.
  std::any RemoveTemporary(std::string_view name) {
    std::any value = GetTemporary(name);
    f_values.Remove(name);
    return value;
  }
  void ClearTemporary() { f_values.clear(); }

 private:
  engine::OrderedMap<std::string, std::any> f_values;
};

}  // namespace T3K::Repository
