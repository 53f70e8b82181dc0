/*
 * Reads content tables from CSV files under Excels/ and the backend's catalogue from JSON. A table
 * takes its first row as column names when it is built, and lookups by name go through the lookup
 * by number, which holds the bounds check. Missing files, rows and cells give empty results, not
 * errors.
 */
#include "devtools/ContentTable.h"

#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/Numbers.h"
#include "masterdata/SheetWriter.h"

#include <algorithm>

namespace Orvane {

namespace {
// Get returns a reference, so the empty text has to outlive the call.
const std::string NOTHING;
}

ContentTable::ContentTable(std::string name) : f_name(std::move(name)) {
  auto rows = ReadCsv(engine::ReadContentFile("Excels/" + f_name + ".csv").value_or(""));
  if (rows.empty()) return;
  f_columns = std::move(rows.front());
  f_rows.assign(std::make_move_iterator(rows.begin() + 1), std::make_move_iterator(rows.end()));
}

std::vector<ContentTable> ContentTable::All() {
  const std::string folder = engine::ContentFolder() + "Excels/";
  std::vector<ContentTable> tables;
  // Paths keep their subfolder: Excels/a/b.csv becomes "a/b", which the constructor completes
  // again.
  for (const std::string& file : engine::Files::List(folder.substr(0, folder.size() - 1)))
    if (file.ends_with(".csv")) tables.emplace_back(file.substr(folder.size(), file.size() - folder.size() - 4));
  return tables;
}

const std::string& ContentTable::Get(size_t row, size_t column) const {
  return row < f_rows.size() && column < f_rows[row].size() ? f_rows[row][column] : NOTHING;
}

const std::string& ContentTable::Get(size_t row, std::string_view column) const {
  return Get(row, static_cast<size_t>(std::ranges::find(f_columns, column) - f_columns.begin()));
}

int32_t ContentTable::Number(size_t row, std::string_view column) const {
  // A cell that holds -1 looks the same as one without a number.
  return engine::ParseNumber<int32_t>(Get(row, column)).value_or(-1);
}

engine::Json ReadCatalogue() {
  return engine::Json::Parse(engine::ReadContentFile("Backend/Catalogue.data.json").value_or("")).value_or(engine::Json());
}

void ForObjects(const engine::Json& json, const std::function<void(const engine::Json&)>& act) {
  if (json.IsObject()) act(json);
  for (const engine::Json& item : json.Items()) ForObjects(item, act);
  for (const engine::JsonMember& member : json.Members()) ForObjects(member.value, act);
}

}  // namespace Orvane
