/*
 * Fetches a sheet's bytes by name and parses a copy, or keeps just the column names without them.
 */
#include "assets/Resource.h"
#include "masterdata/SheetEx.h"

namespace Orvane {

SheetEx::SheetEx(std::string_view fileName, const ColumnNames& columnNames) {
  if (const auto binary = Resource::GetInstance()->GetRsBinary(fileName))
    *this = SheetEx(binary->CopyBuffer(), columnNames);
  else CreateColumnInfo(columnNames);
}

}  // namespace Orvane
