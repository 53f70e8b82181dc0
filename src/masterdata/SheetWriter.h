#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "masterdata/Column.h"
#include "masterdata/SheetEx.h"

namespace Orvane {

/// The fields of a file of comma-separated values, row by row. Fields may stand in quotation marks, with "" for one.
std::vector<std::vector<std::string>> ReadCsv(std::string_view csv);

/// Makes the game's file of a table out of the file that people edit. Its first row names the columns: "SORT", or
/// "ITEM_ID[3]" for one of an array; a column without a name is a note. The cells become what the record's columns
/// hold, or without such a list what they look like. Throws `SheetError` with row and column.
SheetEx::Bytes CompileSheet(std::string_view csv, std::span<const Column> columns = {});
/// Compiles a sheet of the game, known by the name under which the game asks for it.
SheetEx::Bytes CompileTable(std::string_view csv, std::string_view sheetName);

}  // namespace Orvane
