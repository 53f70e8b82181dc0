/*
 * Loads tables from files, keeps the loaded ones by class, and saves them. Files are read and
 * written on the thread pool, while the set of loaded tables is changed by the callers or on
 * `CoroutineExecuter`. A transaction gathers changed rows of one table, and its `Commit` marks
 * them and saves that whole table through `SaveDao`.
 */
#include "repository/local/LocalDataManager.h"

#include "engine/World.h"
#include "framework/GameState.h"
#include "partner/Executers.h"
#include "partner/FutureQueue.h"
#include "partner/StoredFiles.h"
#include "partner/TimeFutures.h"

namespace T3K::Repository::LocalUserData {

using namespace KvSystem;

namespace {

/// Of two saves of a table the later one must stay.
struct LocalSaves : FutureQueueBase<std::shared_ptr<const LocalDao>, Empty> {
  LocalSaves() : FutureQueueBase(CoroutineExecuter::Instance()) {}
  IFuture<Empty> Process(const std::shared_ptr<const LocalDao>& dao) override {
    // The worker can serialize without a lock because `SaveDao` queues a copy that nothing else
    // changes.
    const auto written = Futures::StartNew([dao] {
      StoredFiles::Write(dao->LocalPath, dao->SerializeToBytes());
      return Empty::Default;
    }, ThreadPoolExecuter::Instance());
    return Futures::NextOn(written, CoroutineExecuter::Instance());
  }
  std::string Description(const std::shared_ptr<const LocalDao>&, const Future<Empty>&) override {
    return R"({"Type":"LocalSaves"})";
  }
};

struct LoadedTables {
  engine::OrderedMap<std::string, std::shared_ptr<LocalDao>> tables;
  // One queue serves all tables, so saves of different tables line up in it too.
  std::shared_ptr<LocalSaves> saves = std::make_shared<LocalSaves>();
};
LoadedTables& Loaded() { return Orvane::ProgramState<LoadedTables>(); }

}  // namespace

LocalFileLoadException::LocalFileLoadException(const std::string& path, const std::string& cause)
    : runtime_error("Failed to load: " + path + "\n---\n original Exception Stack:\n" + cause + "\n----\n "), FailFilePath(path) {
}

LocalDaoParseException::LocalDaoParseException(const std::string& daoName, const std::string& originalMessage)
    : runtime_error("Failed to parse: " + daoName + "\nOriginal Message:\n~~~~\n" + originalMessage + "~~~~\n "),
      DaoName(daoName), OriginalMessage(originalMessage) {}

engine::OrderedMap<std::string, LocalDaoFactory::Constructor>& LocalDaoFactory::Constructors() {
  struct Known {
    engine::OrderedMap<std::string, Constructor> constructors;
  };
  return Orvane::ProgramState<Known>().constructors;
}

// The rows come in through `Read`, so the new table starts with an empty log.
std::shared_ptr<LocalDao> LocalDaoFactory::CreateDao(std::string_view daoName, const engine::Json& rows) {
  const Constructor* constructor = Constructors().Find(daoName);
  if (constructor == nullptr) throw std::invalid_argument("DAO factory not found.");
  auto dao = (*constructor)();
  dao->Read(rows);
  return dao;
}

// There is one table for each class: adding another replaces the former.
void LocalDataManager::Add(const Dao& dao) { Loaded().tables[dao->DictionaryKey()] = dao; }

LocalDataManager::Dao LocalDataManager::Get(const std::string& key) {
  const Dao* dao = Loaded().tables.Find(key);
  return dao == nullptr ? nullptr : *dao;
}

LocalDataManager::Dao LocalDataManager::Remove(const std::string& key) {
  // Fetched first so that it can be handed back; null when it was not loaded. The file is left
  // alone.
  const Dao dao = Get(key);
  Loaded().tables.Remove(key);
  return dao;
}

IFuture<Empty> LocalDataManager::SaveDao(const Dao& daoToSave) {
  // The game goes on changing the table while a copy is written.
  const Dao copy = daoToSave->CloneRaw();
  // `CloneRaw` leaves the path empty, and the queue writes to the path of the copy. What is kept
  // as loaded is the table itself, not the copy.
  copy->LocalPath = daoToSave->LocalPath;
  Add(daoToSave);
  return Loaded().saves->Enqueue(copy);
}

IFuture<LocalDataManager::Dao> LocalDataManager::LoadDao(const std::string& daoName, const std::string& path) {
  Dao dao;
  try {
    dao = LocalDaoFactory::CreateDao(daoName);
  } catch (...) {
    // An unknown name comes back as a failed future like the later errors, so a caller has one
    // place to handle them.
    return Futures::Throw<Dao>(std::current_exception());
  }
  // Until it is added below, only this call knows the table, so the worker can fill it without a
  // lock.
  const auto read = Futures::StartNew([=] {
    std::vector<uint8_t> bytes;
    try {
      bytes = StoredFiles::Read(path);
    } catch (const std::exception& error) {
      throw LocalFileLoadException(path, error.what());
    }
    // Kept apart from the reading, so that a file that cannot be read and one whose content does
    // not fit give different exceptions.
    try {
      dao->ReadBytes(bytes);
    } catch (const std::exception& error) {
      throw LocalDaoParseException(daoName, error.what());
    }
    dao->LocalPath = path;
    return dao;
  }, ThreadPoolExecuter::Instance());
  // Adds the table after the switch back to `CoroutineExecuter`, and only on success, so a failed
  // load leaves the table that was there before.
  return Futures::Do(Futures::NextOn(IFuture<Dao>(read), CoroutineExecuter::Instance()), [](const IFuture<Dao>& loaded) { Add(loaded->Result()); },
                     FutureStatus::RanToCompletion);
}

void StorableLocalDaoTransaction::Register(const std::shared_ptr<LocalDaoEntry>& dirtyDaoEntry) {
  const auto dao = dirtyDaoEntry->Parent();
  // One transaction saves one table: after a row of one table, a row of another throws and is not
  // taken into the list. A row without a table passes.
  if (f_currentDirtyDao != nullptr && dao != nullptr && dao != f_currentDirtyDao)
    throw std::invalid_argument("failed to register dirtyDaoEntry");
  // A row that was removed changes its table, too.
  if (dao != nullptr) f_currentDirtyDao = dao;
  f_dirtyDaoEntryList.push_back(dirtyDaoEntry);
}

IFuture<Empty> StorableLocalDaoTransaction::Commit() {
  f_committed = true;
  if (IsBlock) {
    // A blocked commit fails only after a second, through the future, and marks no rows.
    const auto waited = std::make_shared<TimerFuture<Empty>>(Empty::Default, engine::TimeSpan::FromSeconds(1))->Start();
    return Futures::Next(waited, [](const IFuture<Empty>&) {
      return Futures::Throw<Empty>(std::make_exception_ptr(InvalidOperationException("Transaction is blocking")));
    });
  }
  // Puts the rows into the table's log, which happens even if nothing is written afterwards.
  // Removed rows have no table and are passed over.
  for (const auto& entry : f_dirtyDaoEntryList) entry->SetDirty();
  if (WithoutCommit) return Futures::Return(Empty::Default);
  if (f_currentDirtyDao != nullptr) return LocalDataManager::SaveDao(f_currentDirtyDao);
  engine::World::Current().reportError("SaveDirtyDao: no current dirty dao");
  return Futures::Return(Empty::Default);
}

}  // namespace T3K::Repository::LocalUserData
