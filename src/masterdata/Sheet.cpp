/*
 * Reads cells as text or numbers from a workbook that the resource store has loaded. All sheets
 * share flat lists of cells, and the current sheet number selects the start, width and height with
 * which CalcCellNo finds a position. Absent workbooks, cells outside the sheet and lists that are
 * too short give null, which the typed getters turn into 0.
 */
#include "masterdata/Sheet.h"

#include "assets/Resource.h"
#include "engine/Numbers.h"

namespace Orvane {

namespace {
/// Lists of a damaged workbook may be shorter than they should be.
template <class T>
const T* At(const std::vector<T>& list, int32_t index) {
  return index >= 0 && index < std::ssize(list) ? &list[index] : nullptr;
}
int32_t NumberAt(const std::vector<int32_t>& list, int32_t index) {
  const int32_t* number = At(list, index);
  return number == nullptr ? 0 : *number;
}
template <class T>
T Parse(const std::string* text) {
  // Text that is no number gives 0, just as a missing cell does.
  return text == nullptr ? T{} : engine::ParseNumber<T>(*text).value_or(T{});
}
}  // namespace

Sheet::Sheet(std::string_view fileName) {
  if (const auto sheet = Resource::GetInstance()->GetRsSheet(fileName))
    f_excelData = std::dynamic_pointer_cast<ExcelData>(sheet->GetExcelData());
}

std::vector<std::string> Sheet::GetSheetNameList() const {
  return f_excelData ? f_excelData->sheetNames : std::vector<std::string>();
}
int32_t Sheet::GetSheetCount() const { return f_excelData ? static_cast<int32_t>(f_excelData->sheetNames.size()) : 0; }

int32_t Sheet::GetSheetNo(std::string_view sheetName) const {
  for (int32_t n = 0; n < GetSheetCount(); ++n)
    if (f_excelData->sheetNames[n] == sheetName) return n;
  // An unknown name answers 0, the same as the name of the first sheet.
  return 0;
}

int32_t Sheet::GetColumnMax() const { return f_excelData ? NumberAt(f_excelData->cellMaxes, f_currentSheetNo) : 0; }
int32_t Sheet::GetRowMax() const { return f_excelData ? NumberAt(f_excelData->rowMaxes, f_currentSheetNo) : 0; }

int32_t Sheet::CalcCellNo(int32_t column, int32_t row) const {
  // With a start of 100 and 5 columns, column 2 of row 3 is at 100 + 2 + 3 * 5 = 117.
  return (f_excelData ? NumberAt(f_excelData->startIndexes, f_currentSheetNo) : 0) + column + row * GetColumnMax();
}

const std::string* Sheet::GetString(int32_t column, int32_t row) const {
  // The column needs its own check: column 5 of a sheet 5 wide would otherwise land on the first
  // cell of the next row.
  const bool inside = column >= 0 && column < GetColumnMax() && row >= 0 && row < GetRowMax();
  return inside ? At(f_excelData->cellDatas, CalcCellNo(column, row)) : nullptr;
}

const std::string* Sheet::GetString(std::string_view cell) const {
  // Splits "B3" into "B" and "3", which become column 1 and row 2 counted from 0. Without a digit
  // the row becomes -1 and the result is null.
  const size_t digits = std::min(cell.find_first_of("0123456789"), cell.size());
  const int32_t row = engine::ParseNumber<int32_t>(cell.substr(digits)).value_or(0);
  return GetString(GetColumnToNumber(cell.substr(0, digits)) - 1, row - 1);
}

int32_t Sheet::GetInteger(int32_t column, int32_t row) const { return Parse<int32_t>(GetString(column, row)); }
float Sheet::GetFloat(int32_t column, int32_t row) const { return Parse<float>(GetString(column, row)); }

bool Sheet::IsEmpty(int32_t column, int32_t row) const {
  const std::string* text = GetString(column, row);
  return text == nullptr || text->empty();
}

int32_t Sheet::GetBgColorNo(int32_t column, int32_t row) const {
  if (GetString(column, row) == nullptr) return -1;
  const int32_t* color = At(f_excelData->cellColors, CalcCellNo(column, row));
  return color == nullptr || *color == COLOR_NO_DEFAULT ? -1 : *color;
}

int32_t Sheet::GetColumnToNumber(std::string_view letters) {
  constexpr int64_t LETTERS = 26, COLUMNS_MAX = 1 << 24;
  int64_t column = 0;
  for (char letter : letters) {
    if (letter < 'A' || letter > 'Z') return 0;
    // Reads the letters as digits from 1 to 26, so "AA" is 1 * 26 + 1 = 27. The cap keeps a long
    // run of letters from overflowing.
    column = std::min(column * LETTERS + (letter - 'A' + 1), COLUMNS_MAX);
  }
  return static_cast<int32_t>(column);
}

}  // namespace Orvane
