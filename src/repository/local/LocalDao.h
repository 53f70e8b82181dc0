#pragma once

#include "backend/data/DaoEntry.h"
#include "backend/data/MatchedEntries.h"
#include "engine/OrderedMap.h"

#include <algorithm>
#include <atomic>
#include <functional>
#include <mutex>

namespace T3K::Repository::LocalUserData {

class LocalDao;

/// What binds a row to a table on this device. The row itself is one like the backend's, see `LocalRecord`.
class LocalDaoEntry {
 public:
  virtual ~LocalDaoEntry() = default;
  virtual KvSystem::DaoEntry& Row() = 0;
  const KvSystem::DaoEntry& Row() const { return const_cast<LocalDaoEntry*>(this)->Row(); }

  /// Null while the row belongs to no table: before it was inserted, and after it was removed.
  std::shared_ptr<LocalDao> Parent() const { return f_parent.lock(); }
  /// Both throw while it belongs to one.
  void BindParant(const std::shared_ptr<LocalDao>& table);
  void SetID(uint32_t id);
  /// After a change. It then goes into the table's list of differences.
  void SetDirty();
  /// Leaves the table.
  void Dispose();

 private:
  std::weak_ptr<LocalDao> f_parent;
};

/// The base of such rows:
///
///   struct NoteEntry : LocalRecord<NoteEntry> {
///     static std::span<const engine::Field> Fields();
///     OptionalText text;
///   };
template <class E>
class LocalRecord : public KvSystem::Record<E>, public LocalDaoEntry {
 public:
  using LocalDaoEntry::Parent, LocalDaoEntry::SetID;
  KvSystem::DaoEntry& Row() final { return *this; }

 protected:
  bool IsRequired(std::string_view) const override { return false; }
};

/// What has happened to a row since the log began.
struct LocalDaoEntryDiffStat {
  enum class DiffStatus : int32_t {
    INSERTED,
    UPDATED,
    DELETED,
    INSERT_DELETED,  ///< came and went: nobody needs to know
  };

  void MakeDeleted();
  std::string ToString() const;

  DiffStatus Status;
  uint32_t ID;
};

/// A table that is kept on this device, apart from what the backend has. Rows are found by their ids as texts, in the order
/// in which they came. It logs which rows have changed. One thread changes it at a time. Hold it by `std::shared_ptr`.
class LocalDao : public std::enable_shared_from_this<LocalDao>, public KvSystem::MatchedEntries<LocalDao> {
 public:
  using Entry = std::shared_ptr<LocalDaoEntry>;
  using DiffLog = engine::OrderedMap<std::string, std::shared_ptr<LocalDaoEntryDiffStat>>;

  virtual ~LocalDao() = default;
  LocalDao(const LocalDao&) = delete;

  /// The file that holds it; empty for none.
  std::string LocalPath;
  /// The class, by which a loaded table is found.
  std::string DictionaryKey() const;
  bool IsChanged() const;

  /// Fills a new table from a list of rows or an object of rows. Throws when anything in it is of another form.
  void Read(const engine::Json& rows);
  /// How the file holds the table: as JSON, unless a class has a form of its own. Both run on worker threads.
  virtual std::vector<uint8_t> SerializeToBytes() const;
  virtual void ReadBytes(std::span<const uint8_t> bytes);

  bool Exists(const std::string& key) const { return f_entryDict.Contains(key); }
  /// Null when there is none.
  Entry GetEntry(const std::string& key) const;
  /// The row takes the table's next number, or keeps the id it has. Throws when the id is there already.
  void InsertEntry(const Entry& entry, bool isAutoIncrement);
  /// Answers how many; missing ones are passed over.
  int32_t InsertEntries(const std::vector<Entry>& entries, bool isAutoIncrement);
  /// The removed row, or null.
  Entry RemoveEntry(const std::string& key);
  template <class T>
  int32_t RemoveMatchedEntries(const std::function<bool(const T&)>& match) {
    const auto rows = GetAllMatchecdEntry<T>(match);
    for (const auto& row : rows) RemoveEntry(row->IDAsString());
    return static_cast<int32_t>(rows.size());
  }
  void Clear();

  /// A new list, so that the table may change while it is walked.
  template <class T = LocalDaoEntry>
  std::vector<std::shared_ptr<T>> Entries() const {
    std::vector<std::shared_ptr<T>> rows;
    for (const auto& [key, row] : f_entryDict) rows.push_back(std::static_pointer_cast<T>(row));
    return rows;
  }
  template <class T>
  std::vector<std::shared_ptr<T>> GetAllMatchecdEntry(const std::function<bool(const T&)>& match) const {
    return GetAllMatchedEntry<T>(match);
  }

  /// All of them throw while another thread reads the log.
  void MakeInsertDiffLog(const LocalDaoEntry& entry);
  void MakeUpdateDiffLog(const LocalDaoEntry& entry);
  void MakeDeleteDiffLog(const LocalDaoEntry& entry);
  void ClearDiffLog();
  /// The log as operations: [{"op": "add", "path": "/7", "value": {…}}, …].
  engine::Json GetDiffList() const;

  engine::Json ToDict() const;
  engine::Json ToList() const;
  /// Puts the same rows into a new table without a file and a log.
  std::shared_ptr<LocalDao> CloneRaw() const;
  /// Takes the log along, which both share from then on.
  std::shared_ptr<LocalDao> Clone() const;
  std::string ToString() const;

 protected:
  LocalDao() = default;
  virtual std::shared_ptr<LocalDao> New() const = 0;
  virtual Entry MakeEntry() const = 0;

 private:
  /// Keeps changes away while the log is read.
  class Guard;
  std::unique_lock<std::recursive_mutex> Lock() const;
  void Add(const Entry& entry);

  engine::OrderedMap<std::string, Entry> f_entryDict;
  uint32_t f_sequenceID = 1;
  DiffLog f_entryDiffLogDict;
  mutable std::recursive_mutex f_gate;
  mutable std::atomic<bool> f_isDiffGuarded = false;
};

/// `class Notes final : public LocalDaoBase<Notes, NoteEntry> {};` is a whole table.
template <class TConcrete, class T>
class LocalDaoBase : public LocalDao {
 public:
  using EntryType = T;

 protected:
  std::shared_ptr<LocalDao> New() const final { return std::make_shared<TConcrete>(); }
  Entry MakeEntry() const final { return std::make_shared<T>(); }
};

}  // namespace T3K::Repository::LocalUserData
