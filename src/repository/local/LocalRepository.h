#pragma once

#include "engine/Files.h"
#include "engine/World.h"
#include "repository/Repository.h"
#include "repository/local/LocalDataManager.h"

namespace T3K::Repository {

/// The way to the rows of one table of this device. Without the table, all but `Exists` and `IsDaoLoaded` throw.
template <class TDao, class TIdentity = uint32_t>
class LocalDaoAccessor {
 public:
  using TEntry = typename TDao::EntryType;
  using Manager = LocalUserData::LocalDataManager;

  bool IsDaoLoaded() const { return Manager::Get<TDao>() != nullptr; }
  TDao& Dao() const {
    const auto dao = Manager::Get<TDao>();
    if (dao == nullptr) throw std::logic_error("the table " + KvSystem::TypeName(typeid(TDao)) + " is not loaded");
    return *dao;
  }
  KvSystem::IFuture<Manager::Dao> LoadDao(const std::string& path) const { return Manager::LoadDao<TDao>(path); }
  void Unload() const { Manager::Remove(KvSystem::TypeName(typeid(TDao))); }

  bool Exists(const TIdentity& id) const { return IsDaoLoaded() && Dao().Exists(KeyOf(id)); }
  std::shared_ptr<TEntry> GetEntry(const TIdentity& id) const {
    return std::static_pointer_cast<TEntry>(Dao().GetEntry(KeyOf(id)));
  }
  std::vector<std::shared_ptr<TEntry>> GetAllEntries() const { return Dao().template Entries<TEntry>(); }
  std::vector<std::shared_ptr<TEntry>> GetAllMatchedEntry(const std::function<bool(const TEntry&)>& match) const {
    return Dao().template GetAllMatchecdEntry<TEntry>(match);
  }
  void InsertEntry(const std::shared_ptr<TEntry>& entry, bool isAutoIncrement) const {
    Dao().InsertEntry(entry, isAutoIncrement);
  }
  std::shared_ptr<TEntry> RemoveEntry(const TIdentity& id) const {
    return std::static_pointer_cast<TEntry>(Dao().RemoveEntry(KeyOf(id)));
  }

 private:
  static std::string KeyOf(const TIdentity& id) {
    if constexpr (std::integral<TIdentity>) return std::to_string(id);
    else return std::string(id);
  }
};

/// Entities that are made of the rows of one table. Subclasses say how, by `Get`.
template <class TDao, class TEntity, class TIdentity = uint32_t>
class LocalDaoRepositoryBase : public RepositoryBase<TEntity, TIdentity> {
 public:
  using TEntry = typename TDao::EntryType;

  virtual std::string DaoFilePath() const { return {}; }

  /// The entity's row; a new one for an entity that was not stored yet. Null when its row has gone.
  std::shared_ptr<TEntry> GetEntryOrInsert(const Domain::IEntity<TIdentity>& entity) const {
    if (entity.HasId()) return daoAccessor.GetEntry(entity.Id());
    const auto entry = std::make_shared<TEntry>();
    daoAccessor.InsertEntry(entry, true);
    return entry;
  }
  /// Deletes the file and begins with an empty table. False when the file cannot be deleted.
  bool TryResetLocalData(const std::string& path) const {
    if (engine::Files::Exists(path) && !engine::Files::Delete(path)) {
      engine::World::Current().reportError("failed to delete: " + path);
      return false;
    }
    const auto dao = std::make_shared<TDao>();
    dao->LocalPath = path;
    LocalUserData::LocalDataManager::Add(dao);
    return true;
  }

  const LocalDaoAccessor<TDao, TIdentity> daoAccessor{};
};

}  // namespace T3K::Repository
