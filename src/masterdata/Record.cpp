/*
 * Turns sheets into records: ReadTable opens a sheet through the current load, walks its rows and
 * hands each to a callback, which can let Rows::Read copy the cells into a record. The current
 * load is a pointer kept for each thread, and the main thread falls back on a load in the program
 * state. Faults in the content are thrown, then caught and reported by ReadTable, so the caller
 * gets a shorter table and not an exception.
 */
#include "masterdata/Record.h"

#include <iostream>

#include "engine/Executor.h"
#include "engine/Numbers.h"
#include "framework/Color.h"
#include "framework/GameState.h"

namespace Orvane {

using engine::FormatText;
using engine::Replace;

// Being separate for each thread, it lets passes run side by side without locks. TableLoad::Use
// sets it and puts the former value back.
thread_local TableLoad* TableLoad::f_current = nullptr;

namespace {
struct Runtime {
  std::unique_ptr<TableLoad> load = std::make_unique<TableLoad>();
};
}  // namespace

TableLoad& TableLoad::Current() {
  if (f_current != nullptr) return *f_current;
  if (!engine::OnMainThread()) throw std::logic_error("a worker builds master data outside a load");
  return *ProgramState<Runtime>().load;
}

// Replacing the state destroys the old load with its arena, so pointers to records made outside a
// load dangle from here on.
void TableLoad::ForgetRuntimeRecords() { ProgramState<Runtime>() = {}; }

void TableLoad::Report(std::string fault) {
  std::clog << "master data: " + fault + "\n";
  faults.push_back(std::move(fault));
}

Rows::Rows(const SheetEx& sheet, std::span<const Column> columns) : f_sheet(sheet), f_columns(columns) {
  for (const Column& column : columns) f_columnNos.push_back(sheet.GetColumnNos(column.hashCode));
}

void Rows::Read(void* record, uint32_t kinds, bool filledOnly) const {
  static constexpr SheetEx::Cell MISSING{};
  for (size_t i = 0; i < f_columns.size(); ++i) {
    const Column& column = f_columns[i];
    if ((column.kinds & kinds) == 0) continue;
    const std::vector<int32_t>& columnNos = f_columnNos[i];
    std::byte* entry = static_cast<std::byte*>(record) + column.offset;
    size_t entries = column.entries;
    // For a member that is a list, the number of entries comes from the storage that column.list
    // answers, not from the fixed count of an array.
    if (column.list != nullptr) {
      const std::span<std::byte> list = column.list(entry);
      entry = list.data();
      entries = list.size() / column.entrySize;
    }
    // Counts on across entries: with a run of 3, the second entry starts at the column with index
    // 3.
    size_t index = 0;
    for (size_t n = 0; n < entries; ++n, entry += column.entrySize) {
      std::byte* value = entry + column.valueAt;
      for (size_t m = 0; m < column.run; ++m, ++index, value += column.valueSize) {
        // A sheet with fewer columns than the member has slots yields empty cells for the rest. A
        // plain Read still stores those over the defaults; ReadFilled skips them.
        const SheetEx::Cell& cell = index < columnNos.size() ? f_sheet.GetCell(no, columnNos[index]) : MISSING;
        if (!filledOnly || !cell.IsEmpty()) ReadCell(cell, column, value);
      }
    }
  }
}

void Rows::ReadCell(const SheetEx::Cell& cell, const Column& column, void* value) const {
  // The member may be an enumeration, so numbers are copied byte by byte.
  const auto store = [value](auto number) { std::memcpy(value, &number, sizeof(number)); };
  switch (column.cell) {
    case Column::Cell::Integer: return store(cell.ToInteger());
    case Column::Cell::Long: return store(cell.ToLong());
    case Column::Cell::Fraction: return store(cell.ToFloat());
    case Column::Cell::Hash: return store(cell.ToHashCode());
    // Only whether the cell is filled counts; its content is not looked at.
    case Column::Cell::Flag: return store(!cell.IsEmpty());
    case Column::Cell::Text: *static_cast<std::string*>(value) = cell.ToString(); return;
    case Column::Cell::Time:
      // Spreadsheets like to store a date as the number of its day.
      if (!cell.IsEmpty() && (cell.type != SheetEx::CellType::Text || !TimeText::IsValid(cell.View())))
        Fail(column.name, "\"" + cell.ToString() + "\" is no date and time");
      *static_cast<TimeText*>(value) = cell.ToString();
      return;
    case Column::Cell::Any: return;
    case Column::Cell::Colour: *static_cast<Color*>(value) = Color(cell.View()); return;
  }
}

std::string_view Rows::KeyName() const {
  for (const Column& column : f_columns)
    if (column.cell != Column::Cell::Time) return column.name;
  return {};
}

// Row index 0 is reported as row 2.
void Rows::Fail(std::string_view column, std::string_view fault) const {
  // People count the rows of their spreadsheet, whose first one names the columns.
  throw SheetError(FormatText("row {0}, column {1}: {2}", no + 2, column, fault));
}

std::optional<SheetEx::Bytes> TableLoad::CopyFile(std::string_view name) const {
  const auto file = files.find(std::string(name));
  if (file == files.end()) return std::nullopt;
  return SheetEx::Bytes(file->second.bytes.begin(), file->second.bytes.end());
}

SheetEx OpenSheet(std::string_view sheetName) {
  const TableLoad& load = TableLoad::Current();
  if (auto bytes = load.CopyFile(sheetName)) return SheetEx(std::move(*bytes));
  // Within a load, a file that is absent gives an empty sheet. Only the runtime load asks the
  // resource store.
  return load.IsRuntime() ? SheetEx(sheetName) : SheetEx();
}

void ReadTable(std::string_view sheetName, std::span<const Column> columns, const std::function<void(Rows&)>& read) {
  std::vector<std::string> names;
  if (sheetName.find(REPLACE_LABEL_SERIES_NAME) == sheetName.npos) names.emplace_back(sheetName);
  else
    for (std::string_view series : SERIES_NAMES) names.push_back(Replace(sheetName, REPLACE_LABEL_SERIES_NAME, series));
  for (const std::string& name : names) {
    try {
      const SheetEx sheet = OpenSheet(name);
      for (Rows row(sheet, columns); row.no < sheet.GetMaxRows(); ++row.no) {
        // The inner handler keeps a bad row from ending the sheet. It takes SheetError alone; any
        // other exception ends the table, though rows entered before it stay.
        try {
          read(row);
        } catch (const SheetError& error) {
          TableLoad::Current().Report(name + ": " + error.what());
        }
      }
    } catch (const std::exception& error) {
      TableLoad& load = TableLoad::Current();
      load.Report(name + ": " + error.what());
      // What takes over the tables has to know that one is missing.
      if (!load.IsRuntime()) load.files[name] = {};
    }
  }
}

}  // namespace Orvane
