#pragma once

#include "partner/Future.h"
#include "repository/DaoContainer.h"
#include "repository/DaoFactory.h"

namespace T3K::Repository {

/// Backend tables that are loaded together, and the way to their rows:
///
///   for (const auto& row : context->Table<PlayerData::Item>().GetAllEntries()) …
///
/// Hold it by `std::shared_ptr`. Between `LoadAll` and the end of its future nothing of it may be read.
class RepositoryContext : public std::enable_shared_from_this<RepositoryContext> {
 public:
  using Group = KvSystem::DaoFactory::Group;

  /// All tables of the player, or some: `RepositoryContext(Group::Default, {"EventMission"})`.
  explicit RepositoryContext(Group group) : RepositoryContext(group, KvSystem::DaoFactory::Names(group)) {}
  RepositoryContext(Group group, std::vector<std::string> names) : f_group(group), f_names(std::move(names)) {}
  /// For tables that everybody shares. They are loaded again only when the backend has newer ones.
  explicit RepositoryContext(std::vector<std::string> masterNames) : RepositoryContext(Group::Master, std::move(masterNames)) {}

  /// With a variant that copy of each table is loaded: "Area_ev1". Fails with the first table that cannot be read, and
  /// then holds what it held before.
  KvSystem::IFuture<KvSystem::Empty> LoadAll(const KvSystem::OptionalText& variant = {});
  void UnloadAll();
  bool IsLoaded() const { return f_loaded; }

  /// Null when the table was not loaded.
  template <class T>
  T* Find() const {
    return dynamic_cast<T*>(f_container.Find(T::NAME));
  }
  /// Finds the table with that name among several of one shape; null when there is none.
  template <class Row>
  KvSystem::PlayerDaoBase<Row>* Rows(std::string_view name) const {
    return dynamic_cast<KvSystem::PlayerDaoBase<Row>*>(f_container.Find(name));
  }
  /// Throws instead.
  template <class T>
  T& Table() const {
    T* table = Find<T>();
    if (table == nullptr) throw std::logic_error("the table " + std::string(T::NAME) + " is not loaded");
    return *table;
  }

  DaoContainer& container() { return f_container; }

 private:
  using Tables = std::vector<std::shared_ptr<KvSystem::Dao>>;

  const Group f_group;
  const std::vector<std::string> f_names;
  DaoContainer f_container;
  bool f_loaded = false;
  /// The version of the master data.
  KvSystem::OptionalText f_version;
};

}  // namespace T3K::Repository
