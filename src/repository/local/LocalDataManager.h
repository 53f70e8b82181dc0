#pragma once

#include "partner/Futures.h"
#include "repository/local/LocalDao.h"

#include <string_view>

namespace T3K::Repository::LocalUserData {

struct LocalFileLoadException : std::runtime_error {
  LocalFileLoadException(const std::string& path, const std::string& cause);

  std::string FailFilePath;
};

struct LocalDaoParseException : std::runtime_error {
  LocalDaoParseException(const std::string& daoName, const std::string& originalMessage);

  std::string DaoName, OriginalMessage;
};

/// Makes tables by the names of their classes, which are known once somebody has registered them.
class LocalDaoFactory {
 public:
  template <class TDao>
  static void Register() {
    Constructors()[KvSystem::TypeName(typeid(TDao))] = [] {
      return std::static_pointer_cast<LocalDao>(std::make_shared<TDao>());
    };
  }
  /// From a list of rows or an object of rows, or an empty one.
  static std::shared_ptr<LocalDao> CreateDao(std::string_view daoName, const engine::Json& rows = engine::Json::List());

 private:
  using Constructor = std::function<std::shared_ptr<LocalDao>()>;
  static engine::OrderedMap<std::string, Constructor>& Constructors();
};

/// The tables of this device that are loaded, one of each class, and their files. Main thread only; files are read and
/// written beside the game.
class LocalDataManager {
 public:
  using Dao = std::shared_ptr<LocalDao>;

  /// Takes the place of the one that was there.
  static void Add(const Dao& dao);
  /// Null when none is loaded.
  static Dao Get(const std::string& key);
  template <class TDao>
  static std::shared_ptr<TDao> Get() {
    return std::static_pointer_cast<TDao>(Get(KvSystem::TypeName(typeid(TDao))));
  }
  /// The removed one, or null.
  static Dao Remove(const std::string& key);

  /// Writes the table as it is now into its file, behind the saves that were asked for before.
  static KvSystem::IFuture<KvSystem::Empty> SaveDao(const Dao& daoToSave);
  /// Fails with one of the exceptions above; the table that was loaded then stays.
  static KvSystem::IFuture<Dao> LoadDao(const std::string& daoName, const std::string& path);
  template <class TDao>
  static KvSystem::IFuture<Dao> LoadDao(const std::string& path) {
    LocalDaoFactory::Register<TDao>();
    return LoadDao(KvSystem::TypeName(typeid(TDao)), path);
  }
};

/// Saves the table of the rows that have changed.
class StorableLocalDaoTransaction {
 public:
  /// Holds every commit up, for a trial of bad times.
  static inline bool IsBlock = false;

  /// Throws for a row of another table than that of the row before.
  void Register(const std::shared_ptr<LocalDaoEntry>& dirtyDaoEntry);
  KvSystem::IFuture<KvSystem::Empty> Commit();

  /// The rows are marked as changed, and nothing is saved.
  bool WithoutCommit = false;
  bool Committed() const { return f_committed; }

 private:
  std::vector<std::shared_ptr<LocalDaoEntry>> f_dirtyDaoEntryList;
  std::shared_ptr<LocalDao> f_currentDirtyDao;
  bool f_committed = false;
};

}  // namespace T3K::Repository::LocalUserData
