#pragma once

#include "engine/Json.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

/// A table as people write it, found by the names of its columns.
class ContentTable {
 public:
  /// Without folder and ending, such as "item_info".
  explicit ContentTable(std::string name);
  /// All of them, also those in folders.
  static std::vector<ContentTable> All();

  const std::string& name() const { return f_name; }
  const std::vector<std::string>& columns() const { return f_columns; }
  size_t size() const { return f_rows.size(); }
  /// Empty where there is none.
  const std::string& Get(size_t row, std::string_view column) const;
  const std::string& Get(size_t row, size_t column) const;
  /// -1 for what is no number.
  int32_t Number(size_t row, std::string_view column) const;

 private:
  std::string f_name;
  std::vector<std::string> f_columns;
  std::vector<std::vector<std::string>> f_rows;
};

/// The number of an array's column is not part of its name: "ITEM_ID[2]".
inline std::string_view BaseOf(std::string_view column) { return column.substr(0, column.find('[')); }

/// What the backend gives away, sells and counts.
engine::Json ReadCatalogue();
/// All objects in it, the outer ones first.
void ForObjects(const engine::Json& json, const std::function<void(const engine::Json&)>& act);

}  // namespace Orvane
