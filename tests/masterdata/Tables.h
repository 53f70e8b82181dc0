#pragma once

#include "engine/Text.h"
#include "masterdata/Record.h"
#include "masterdata/SheetWriter.h"

namespace Orvane {

/// A load of tables written as people edit them.
class Tables {
 public:
  void Add(const std::string& sheetName, std::string_view csv) {
    load.files["Excels/" + sheetName] = CompileSheet(csv);
  }
  /// Tables of all series come from their last sheet.
  void Add(DataType dataType, std::string_view csv) {
    const std::string name =
        engine::Replace(GetSheetName(dataType), REPLACE_LABEL_SERIES_NAME, SERIES_NAMES.back());
    load.files[name] = CompileTable(csv, name);
  }

  TableLoad load;

 private:
  TableLoad::Use f_use{load};
};

template <class T>
std::vector<int32_t> IDs(const RecordList<T>& list) {
  std::vector<int32_t> ids;
  for (const T* record : list) ids.push_back(record->ID);
  return ids;
}

}  // namespace Orvane
