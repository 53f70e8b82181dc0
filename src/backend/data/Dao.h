#pragma once

#include "backend/data/DaoEntry.h"
#include "backend/data/MatchedEntries.h"
#include "engine/OrderedMap.h"

#include <algorithm>
#include <functional>
#include <string_view>

namespace KvSystem {

/// The name of a table, and which of several copies of it is meant: "Area", "Area_ev1".
struct DataNamespace {
  static constexpr char delimiter = '_';

  DataNamespace() = default;
  DataNamespace(std::string_view basename, OptionalText variant) : basename(basename), variant(std::move(variant)) {}
  /// Splits at the delimiters; what follows a second one is dropped.
  explicit DataNamespace(std::string_view text);

  std::string ToString() const { return variant ? VariantFormat(basename, *variant) : basename; }
  static std::string VariantFormat(std::string_view b, std::string_view v);
  /// The names unchanged when there is no variant.
  static std::vector<std::string> NameWithVariant(std::vector<std::string> keys, const OptionalText& variant);

  std::string basename;
  OptionalText variant;
};

/// Under which key tables carry the mark of their schema, and the mark of today. Workers build tables and must not read
/// settings, so it is handed to them.
struct TableSchema {
  /// The schema that the settings name; main thread only.
  static TableSchema Current();

  std::string key = "schemaVersion";
  std::string value = "Initial Version";
};

/// A backend table in memory: its rows by id, in the order in which they came. Tables are held by `std::shared_ptr`.
class Dao : public std::enable_shared_from_this<Dao>, public MatchedEntries<Dao> {
 public:
  virtual ~Dao() = default;

  const std::string& Name() const { return f_namespace.basename; }
  std::string Namespace() const { return f_namespace.ToString(); }
  const OptionalText& Variant() const { return f_namespace.variant; }

  /// Fills a new table from a list of rows or from an object of rows, as the backend sent it. Throws when anything in it
  /// is of another form.
  virtual void Read(engine::Json data, const TableSchema& schema) = 0;
  /// One member a row, named by its id.
  virtual engine::Json ToDict() const;
  engine::Json ToList() const;

  /// A new list, so that the table may change while it is walked.
  template <class T = DaoEntry>
  std::vector<std::shared_ptr<T>> Entries() const {
    std::vector<std::shared_ptr<T>> rows;
    rows.reserve(f_entries.size());
    for (const auto& [id, row] : f_entries) rows.push_back(std::static_pointer_cast<T>(row));
    return rows;
  }
  std::shared_ptr<DaoEntry> GetEntry(uint32_t id) const;
  size_t size() const { return f_entries.size(); }
  /// A table of the same class with copies of all rows, which nobody has to save.
  std::shared_ptr<Dao> Clone() const { return CloneRaw(); }

 protected:
  /// Fills an empty table with copies of the rows.
  std::shared_ptr<Dao> CopyTo(std::shared_ptr<Dao> table) const;
  explicit Dao(DataNamespace name) : f_namespace(std::move(name)) {}
  virtual std::shared_ptr<DaoEntry> MakeEntry() const = 0;
  virtual std::shared_ptr<Dao> CloneRaw() const = 0;

  DataNamespace f_namespace;
  engine::OrderedMap<uint32_t, std::shared_ptr<DaoEntry>> f_entries;
};

/// A table that only the backend's keepers change.
class ImmutableDao : public Dao {
 public:
  void Read(engine::Json data, const TableSchema& schema) final;

 protected:
  using Dao::Dao;
};

/// A table whose rows are of the class T.
template <class T>
class MasterDaoBase : public ImmutableDao {
 public:
  using Entry = T;

  std::shared_ptr<T> GetEntry(uint32_t id) const { return std::static_pointer_cast<T>(Dao::GetEntry(id)); }
  std::vector<std::shared_ptr<T>> GetAllEntries() const { return Entries<T>(); }

 protected:
  using ImmutableDao::ImmutableDao;
  std::shared_ptr<DaoEntry> MakeEntry() const final { return std::unique_ptr<DaoEntry>(new T); }
};

/// A table whose rows come and go. What changes is told to a save transaction row by row, removed rows included.
class ModifiableDao : public Dao {
 public:
  void Read(engine::Json data, const TableSchema& schema) final;
  /// With the mark of the schema at the end.
  engine::Json ToDict() const final;

  /// The row takes the table's next number, or keeps the id it has. Throws when the id is there already.
  void InsertEntry(const std::shared_ptr<DaoEntry>& entry, bool isAutoIncrement);
  /// Passes over null, and answers how many there were.
  int32_t InsertEntries(const std::vector<std::shared_ptr<DaoEntry>>& entries, bool isAutoIncrement);
  /// The removed row, or null.
  std::shared_ptr<DaoEntry> RemoveEntry(uint32_t id);
  int32_t RemoveMatchedEntries(const std::function<bool(const DaoEntry&)>& match);
  void Clear();
  uint32_t sequenceID() const { return f_sequenceID; }

 protected:
  using Dao::Dao;

 private:
  void Add(const std::shared_ptr<DaoEntry>& entry);

  TableSchema f_schema;
  uint32_t f_sequenceID = 1;
};

/// A table of the player's own. T is its row class.
template <class T>
class PlayerDaoBase : public ModifiableDao {
 public:
  using Entry = T;

  /// Null when there is none.
  std::shared_ptr<T> GetEntry(uint32_t id) const { return std::static_pointer_cast<T>(Dao::GetEntry(id)); }
  /// A new list, so that the table may change meanwhile.
  std::vector<std::shared_ptr<T>> GetAllEntries() const { return Entries<T>(); }

 protected:
  using ModifiableDao::ModifiableDao;
  std::shared_ptr<DaoEntry> MakeEntry() const final { return std::unique_ptr<DaoEntry>(new T); }
};

/// A text as a template argument: `PlayerTable<"Area", AreaEntry>`.
template <size_t N>
struct TableName {
  constexpr TableName(const char (&text)[N]) { std::copy_n(text, N, characters); }
  constexpr operator std::string_view() const { return {characters, N - 1}; }
  char characters[N];
};

/// A whole table in one line, also where several share a row class. It still needs its line in repository/Tables.inc.
template <TableName NAME_, class T>
class PlayerTable final : public PlayerDaoBase<T> {
 public:
  static constexpr std::string_view NAME = NAME_;
  explicit PlayerTable(OptionalText variant = {}) : PlayerDaoBase<T>({NAME, std::move(variant)}) {}

 private:
  std::shared_ptr<Dao> CloneRaw() const override { return this->CopyTo(std::unique_ptr<Dao>(new PlayerTable(this->Variant()))); }
};
template <TableName NAME_, class T>
class MasterTable final : public MasterDaoBase<T> {
 public:
  static constexpr std::string_view NAME = NAME_;
  explicit MasterTable(OptionalText variant = {}) : MasterDaoBase<T>({NAME, std::move(variant)}) {}

 private:
  std::shared_ptr<Dao> CloneRaw() const override { return this->CopyTo(std::unique_ptr<Dao>(new MasterTable(this->Variant()))); }
};

}  // namespace KvSystem
