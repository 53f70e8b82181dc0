/*
 * Measures how fast a sheet becomes character records. MakeCharacters writes a table as CSV,
 * Tables takes it in once, and each round then builds the records from the same files.
 */
#include <benchmark/benchmark.h>

#include "engine/Numbers.h"
#include "masterdata/Characters.h"
#include "masterdata/Tables.h"

using namespace Orvane;

namespace {
/// The widest table of the game, every cell filled.
std::string MakeCharacters(int rows) {
  std::string csv = "ID", cells;
  for (const Column& column : CharacterInfo::Columns()) {
    // The ID is already written as the first column. Columns that do not belong to the base table
    // are left out.
    if (column.name == "ID" || column.cell == Column::Cell::Any || (column.kinds & CharacterInfo::BASE) == 0) continue;
    const bool time = column.cell == Column::Cell::Time;
    // A column with 2 entries and a run of 3 gives six cells, name[0] to name[5].
    for (int i = 0; i < column.entries * column.run; ++i) {
      csv += "," + std::string(column.name) + "[" + engine::ToText(i) + "]";
      cells += time ? ",2021/01/01 12:00:00" : ",1234";
    }
  }
  csv += "\n";
  for (int row = 0; row < rows; ++row) csv += engine::ToText(row) + cells + "\n";
  return csv;
}

void ReadCharacters(benchmark::State& state) {
  Tables tables;
  tables.Add(DataType::CharacterBaseInfo, MakeCharacters(static_cast<int>(state.range(0))));
  // Opened only for its size, so that the rate is in cells.
  const SheetEx sheet(*tables.load.CopyFile(tables.load.files.begin()->first));
  RecordList<CharacterInfo> list;
  RecordMap<CharacterInfo> dictionary;
  for (auto _ : state) {
    // A new load each round, given only the files, so that nothing from the round before is at
    // hand.
    TableLoad load;
    load.files = tables.load.files;
    const TableLoad::Use use(load);
    CharacterInfo::CreateBase(list, dictionary);
    benchmark::DoNotOptimize(list.data());
  }
  state.SetItemsProcessed(state.iterations() * int64_t{sheet.GetMaxRows()} * sheet.GetMaxColumns());
  state.counters["checksum"] = static_cast<double>(list.size());
}
BENCHMARK(ReadCharacters)->Arg(10'000)->Unit(benchmark::kMillisecond);
}  // namespace
