/*
 * Maps table numbers, sheet files and load groups onto each other. TABLES is made from the same
 * list as the DataType enum, so a row's index is the number of its DataType; the look-ups cast
 * between the two and depend on that order.
 */
#include "masterdata/DataTypes.h"

#include <algorithm>

namespace Orvane {

namespace {
struct Table {
  DataGroup group;
  std::string_view file;
};
constexpr Table TABLES[] = {
#define DATA_TYPE(name, group, file, Record) {DataGroup::group, DataGroup::group == DataGroup::None ? "" : "Excels/" file},
#include "masterdata/DataTypes.inc"
#undef DATA_TYPE
};

/// Whether the name is the table's own, or one that its placeholder stands for.
bool Matches(std::string_view file, std::string_view name) {
  const size_t open = file.find('{');
  if (open == file.npos) return file == name;
  const std::string_view before = file.substr(0, open), after = file.substr(file.find('}') + 1);
  // The name must be longer than both fixed parts together, so that they cannot overlap and the
  // word between them is not empty.
  if (name.size() <= before.size() + after.size() || !name.starts_with(before) || !name.ends_with(after)) return false;
  const std::string_view word = name.substr(before.size(), name.size() - before.size() - after.size());
  // A series placeholder takes only the listed names, any other one only digits.
  return file.find(REPLACE_LABEL_SERIES_NAME) != file.npos ? std::ranges::find(SERIES_NAMES, word) != SERIES_NAMES.end()
                                                           : word.find_first_not_of("0123456789") == word.npos;
}
}  // namespace

std::string_view GetSheetName(DataType dataType) {
  // A negative number turns into a huge one here, so the single comparison rejects it too.
  const auto no = static_cast<size_t>(+dataType);
  return no < std::size(TABLES) ? TABLES[no].file : std::string_view();
}

std::optional<DataType> FindDataType(std::string_view sheetName) {
  // Where several patterns match, the table with the lowest number answers.
  for (size_t no = 0; no < std::size(TABLES); ++no)
    if (Matches(TABLES[no].file, sheetName)) return static_cast<DataType>(no);
  return std::nullopt;
}

std::vector<DataType> GetDataTypes(DataGroup group) {
  // An event without difficulty levels plays against the easiest teams of the pick-up stages.
  if (group == DataGroup::TeamEventNoDifficulty)
    return {DataType::FixedCharacterPickupLv1Info, DataType::TeamPickupInfo};
  std::vector<DataType> types;
  for (size_t no = 0; no < std::size(TABLES); ++no)
    if (TABLES[no].group == group && group != DataGroup::None) types.push_back(static_cast<DataType>(no));
  return types;
}

}  // namespace Orvane
