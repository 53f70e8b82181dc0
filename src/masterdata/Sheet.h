#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Asset.h"

namespace Orvane {

/// A whole workbook in one asset. The cells of all its sheets lie one after the other, row by row.
class ExcelData final : public engine::Asset {
 public:
  std::string_view kind() const override { return "ExcelData"; }

  // One entry for each sheet.
  std::vector<std::string> sheetNames;
  std::vector<int32_t> rowMaxes;
  std::vector<int32_t> cellMaxes;  // columns
  std::vector<int32_t> startIndexes;
  // One for each cell.
  std::vector<std::string> cellDatas;
  std::vector<int32_t> cellColors;
};

/// Reads a workbook, one sheet at a time. Master data does not come this way.
class Sheet {
 public:
  static constexpr int32_t COLOR_NO_BLACK = 8, COLOR_NO_WHITE = 9, COLOR_NO_RED = 10, COLOR_NO_BLUE = 12,
                           COLOR_NO_YELLOW = 13, COLOR_NO_BROWN = 16, COLOR_NO_GREEN = 17, COLOR_NO_PURPLE = 20,
                           COLOR_NO_ORANGE = 53, COLOR_NO_DEFAULT = 64;

  /// Without the loaded resource there are no sheets.
  explicit Sheet(std::string_view fileName);
  explicit Sheet(std::shared_ptr<const ExcelData> excelData) : f_excelData(std::move(excelData)) {}

  int32_t GetSheetCount() const;
  std::vector<std::string> GetSheetNameList() const;
  /// 0 for a name that no sheet has.
  int32_t GetSheetNo(std::string_view sheetName) const;
  void ChangeCurrentSheet(std::string_view sheetName) { f_currentSheetNo = GetSheetNo(sheetName); }

  int32_t GetColumnMax() const;
  int32_t GetRowMax() const;
  int32_t CalcCellNo(int32_t column, int32_t row) const;
  /// Null outside the sheet. Columns and rows count from 0.
  const std::string* GetString(int32_t column, int32_t row) const;
  /// Finds a cell by a reference such as "AB12".
  const std::string* GetString(std::string_view cell) const;
  int32_t GetInteger(int32_t column, int32_t row) const;
  float GetFloat(int32_t column, int32_t row) const;
  bool IsEmpty(int32_t column, int32_t row) const;
  /// -1 where no colour is set.
  int32_t GetBgColorNo(int32_t column, int32_t row) const;
  /// "A" is 1, "AA" 27; 0 for anything but capital letters.
  static int32_t GetColumnToNumber(std::string_view letters);

 private:
  std::shared_ptr<const ExcelData> f_excelData;
  int32_t f_currentSheetNo = 0;
};

}  // namespace Orvane
