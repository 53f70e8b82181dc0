#pragma once

#include <functional>
#include <memory>
#include <memory_resource>
#include <optional>
#include <unordered_map>

#include "framework/Define.h"
#include "masterdata/DataTypes.h"
#include "masterdata/Period.h"
#include "masterdata/SheetEx.h"

namespace Orvane {

/// A record is a plain struct whose members bear their columns. A new table is a record in one of these headers that begins
/// with this mark; tools/columns.py makes its container, its loading and its look-ups in `Data`:
///
///   struct StampInfo : Table<StampInfo> {
///     TABLE(162, StampInfo, Common, "stamp_info", GetStampInfo(ID), GetStampList)
///
/// It tells the table's number, which is given once and for good; its name; the group it is loaded with, where `Common` and
/// `Common2` are read side by side; its file under "Excels/"; and the look-ups:
///   GetStampInfo(ID)       the first row with this ID
///   GetStampInfo[ID]       the same by a dictionary: no second row may have the key, which is `ID` or what `Key()` answers
///   GetStampInfos[ID...]   all rows of a key
///   GetStampList           the whole table
/// They answer constant records; `mutable` before one is for records that fill themselves while they are used.
///
/// Rules beyond copying cells go into `void SetData(Rows& row)`, links to other records into
/// `static void SetReference(const RecordList<StampInfo>& list)`: whatever the record points to is linked before it.
#define TABLE(number, name, ...)                        \
  static constexpr DataType DATA_TYPE = DataType::name; \
  static std::span<const Column> Columns();
/// One of several sheets that share a record, or a sheet that is read by rules of its own, in DataLoad.cpp.
#define SHEET(number, name, group, file)

/// Owns what a load has built. Records keep their address until it goes, since they refer to each other.
class RecordArena {
 public:
  RecordArena() = default;
  RecordArena(const RecordArena&) = delete;
  ~RecordArena() {
    for (const End& end : f_ends) end.destroy(end.record);
  }

  template <class T>
  T* Make() {
    T* record = new (f_memory.allocate(sizeof(T), alignof(T))) T();
    if constexpr (!std::is_trivially_destructible_v<T>)
      f_ends.push_back({record, [](void* r) { static_cast<T*>(r)->~T(); }});
    return record;
  }

 private:
  struct End {
    void* record;
    void (*destroy)(void*);
  };

  std::pmr::monotonic_buffer_resource f_memory{1 << 16};
  std::vector<End> f_ends;
};

/// One entry of the server's list that moves the periods of records.
struct EventTimeEntity {
  /// An entry with an unreadable time leaves every period as it is.
  bool IsValid() const { return TimeText::IsValid(beginTime) && TimeText::IsValid(endTime); }
  void MoveTo(Period& period) const { period.openTimeText = beginTime, period.closeTimeText = endTime; }

  int32_t ID = 0;
  Define::PeriodType periodType{};
  std::string beginTime;
  std::string endTime;
};

/// What one pass over the sheets works with. Passes run side by side, each on its own thread with a load of its own.
class TableLoad {
 public:
  /// Makes the load this thread's current one for as long as it lives.
  class Use {
   public:
    explicit Use(TableLoad& load) : f_before(std::exchange(f_current, &load)) {}
    Use(const Use&) = delete;
    ~Use() { f_current = f_before; }

   private:
    TableLoad* f_before;
  };
  /// Outside a load, on the main thread, records can be made as well: they live as long as the data store, and their
  /// sheets are those that the resource store holds at the moment.
  static TableLoad& Current();
  static void ForgetRuntimeRecords();

  /// Remembers and logs what is wrong with the content.
  void Report(std::string fault);

  /// A scrambled file as it was loaded, with what keeps it in memory.
  struct File {
    File() = default;
    File(std::shared_ptr<const void> keeper, std::span<const uint8_t> bytes) : keeper(std::move(keeper)), bytes(bytes) {}
    File(SheetEx::Bytes content) {
      auto kept = std::make_shared<SheetEx::Bytes>(std::move(content));
      bytes = *kept;
      keeper = std::move(kept);
    }

    std::shared_ptr<const void> keeper;
    std::span<const uint8_t> bytes;
  };
  using Files = std::unordered_map<std::string, File>;
  /// Sheets by their name. A file that is missing is a sheet without rows.
  Files files;
  std::optional<SheetEx::Bytes> CopyFile(std::string_view name) const;
  bool IsRuntime() const { return f_current != this; }
  /// As the server's list stood when the load began.
  std::vector<EventTimeEntity> eventTimes;
  RecordArena records;
  std::vector<std::string> faults;
  /// Position files that the records of this pass come with. The match reads them once the load has ended.
  std::vector<std::string> positionFiles;

 private:
  static thread_local TableLoad* f_current;
};

/// The rows of one sheet, one after the other. Each column is looked up once a sheet.
class Rows {
 public:
  Rows(const SheetEx& sheet, std::span<const Column> columns);

  /// Fills the columns of these kinds; the others keep what the record holds.
  void Read(void* record, uint32_t kinds = ALL_KINDS) const { Read(record, kinds, false); }
  /// Fills like `Read`, but what an empty cell would fill keeps its value too.
  void ReadFilled(void* record, uint32_t kinds = ALL_KINDS) const { Read(record, kinds, true); }

  const SheetEx::Cell& Cell(const SheetEx::ColumnInfo& column, int32_t arrayNo = 0) const {
    return f_sheet.GetCell(no, f_sheet.GetColumnNo(column, arrayNo));
  }
  int32_t Integer(const SheetEx::ColumnInfo& column, int32_t arrayNo = 0) const {
    return Cell(column, arrayNo).ToInteger();
  }
  std::string Text(const SheetEx::ColumnInfo& column, int32_t arrayNo = 0) const {
    return Cell(column, arrayNo).ToString();
  }

  /// Leaves this row out.
  [[noreturn]] void Fail(std::string_view column, std::string_view fault) const;
  /// The column that identifies the rows: the first that is no part of the period.
  std::string_view KeyName() const;
  const SheetEx& sheet() const { return f_sheet; }

  int32_t no = 0;

 private:
  void Read(void* record, uint32_t kinds, bool filledOnly) const;
  void ReadCell(const SheetEx::Cell& cell, const Column& column, void* value) const;

  const SheetEx& f_sheet;
  std::span<const Column> f_columns;
  std::vector<std::vector<int32_t>> f_columnNos;  // by column and array index
};

/// Opens a file of the current load.
SheetEx OpenSheet(std::string_view sheetName);
/// Calls `read` for every row of the sheet, or of its ten files when the name stands for all series. A fault is
/// reported with sheet, row and column, and costs its row alone, or the table when the file itself is damaged.
void ReadTable(std::string_view sheetName, std::span<const Column> columns, const std::function<void(Rows&)>& read);

/// All rows of a sheet that belongs to no load.
template <class T>
std::vector<T> ReadRows(const SheetEx& sheet) {
  std::vector<T> records(sheet.GetMaxRows());
  for (Rows row(sheet, T::Columns()); row.no < sheet.GetMaxRows(); ++row.no) row.Read(&records[row.no]);
  return records;
}

template <class T>
T* MakeRecord() {
  return TableLoad::Current().records.Make<T>();
}

namespace records {
template <class T>
auto KeyOf(const T& record) {
  if constexpr (requires { record.Key(); }) return record.Key();
  else return record.ID;
}
template <class T, class Base>
bool Contains(const std::vector<Base*>&, const T&) { return false; }
template <class T, class K, class Base>
bool Contains(const engine::OrderedMap<K, Base*>& map, const T& record) {
  return map.Contains(static_cast<K>(KeyOf(record)));
}
template <class T, class K, class Base>
bool Contains(const engine::OrderedMap<K, std::vector<Base*>>&, const T&) { return false; }

template <class T, class Base>
void Add(std::vector<Base*>& list, T* record) { list.push_back(record); }
template <class T, class K, class Base>
void Add(engine::OrderedMap<K, Base*>& map, T* record) { map.Add(static_cast<K>(KeyOf(*record)), record); }
template <class T, class K, class Base>
void Add(engine::OrderedMap<K, std::vector<Base*>>& map, T* record) {
  map[static_cast<K>(KeyOf(*record))].push_back(record);
}

template <class T, class Key, class Value, class Owner>
T* Find(const std::vector<T*>& list, const Key& key, Value Owner::*member) {
  const auto record = std::ranges::find_if(list, [&](const T* record) { return record->*member == key; });
  return record == list.end() ? nullptr : *record;
}
template <class T>
T* Find(const std::vector<T*>& list, int32_t ID) {
  return Find(list, ID, &T::ID);
}
template <class T, class K, class Key>
T* Find(const engine::OrderedMap<K, T*>& map, Key key) {
  T* const* record = map.Find(static_cast<K>(key));
  return record == nullptr ? nullptr : *record;
}
}  // namespace records

/// Puts the record into lists, dictionaries and dictionaries of lists. A dictionary refuses a second record of one key.
template <class T, class... Containers>
void Enter(const Rows& row, T* record, Containers&... containers) {
  if ((records::Contains(containers, *record) || ...)) row.Fail(row.KeyName(), "another row has the same key");
  (records::Add(containers, record), ...);
}

/// For tables without a file.
struct NoColumns {
  SHEET(103, RankingPointRewardInfo, None, "")
  SHEET(276, BallEffectInfo, None, "")
  static std::span<const Column> Columns() { return {}; }
};

/// Gives a record class the usual creator: clears the containers, then enters a record for every row.
template <class T>
struct Table {
  template <class... Containers>
  static void Create(Containers&... containers) {
    (containers.clear(), ...);
    ReadTable(GetSheetName(T::DATA_TYPE), T::Columns(), [&](Rows& row) {
      T* record = MakeRecord<T>();
      if constexpr (requires { record->SetData(row); }) record->SetData(row);
      else row.Read(record);
      Enter(row, record, containers...);
    });
  }
};

/// Moves the periods that the server's list names: the first record of the ID, and the last entry wins.
template <class Container>
void OverridePeriods(const Container& container, Define::PeriodType type) {
  for (const EventTimeEntity& entry : TableLoad::Current().eventTimes)
    if (entry.periodType == type && entry.IsValid())
      if (auto* record = records::Find(container, entry.ID)) entry.MoveTo(*record);
}

}  // namespace Orvane
