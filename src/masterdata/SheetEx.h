#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "framework/HashCode.h"

namespace Orvane {

/// Says what is wrong with a sheet, and where.
class SheetError : public std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// One table's file, read into a grid of typed cells. Reads never fail: whatever is missing or does not convert gives
/// -1, 0 or the empty text.
class SheetEx {
 public:
  enum class CellType : uint8_t { Empty, Text, Integer, Fraction, Long, Hash };

  /// The key of a logical column: array columns share it and differ by their index.
  struct ColumnInfo {
    constexpr ColumnInfo(std::string_view name) : name(name), hashCode(HashCode::Make(name)) {}
    consteval ColumnInfo(const char* name) : ColumnInfo(std::string_view(name)) {}

    std::string_view name;
    uint32_t hashCode;
  };

  using Bytes = std::vector<uint8_t>;
  using ColumnNames = std::vector<std::string_view>;

  /// A sheet without rows.
  SheetEx() = default;
  /// Empty when the resource store does not hold the file.
  explicit SheetEx(std::string_view fileName, const ColumnNames& columnNames = {});
  /// Throws `SheetError` when the bytes are no sheet.
  explicit SheetEx(Bytes data, const ColumnNames& columnNames = {});
  SheetEx(SheetEx&&) = default;
  SheetEx& operator=(SheetEx&&) = default;

  int32_t GetMaxRows() const { return f_maxRows; }
  int32_t GetMaxColumns() const { return f_maxColumns; }
  bool CheckLimitOfRow(int32_t row) const { return row >= 0 && row < f_maxRows; }
  bool ExistsColumnName(int32_t columnIndex) const;
  /// The physical column, or -1.
  int32_t GetColumnNo(const ColumnInfo& columnInfo, int32_t arrayNo) const;
  /// The physical columns of a name by array index, -1 for a gap.
  std::vector<int32_t> GetColumnNos(uint32_t hashCode) const;

  int32_t GetInteger(int32_t rowNo, const ColumnInfo& column, int32_t arrayNo = 0) const;
  int64_t GetLong(int32_t rowNo, const ColumnInfo& column, int32_t arrayNo = 0) const;
  float GetFloat(int32_t rowNo, const ColumnInfo& column, int32_t arrayNo = 0) const;
  uint32_t GetHashCode(int32_t rowNo, const ColumnInfo& column, int32_t arrayNo = 0) const;
  std::string GetString(int32_t rowNo, const ColumnInfo& column, int32_t arrayNo = 0) const;
  bool IsNullOrEmpty(int32_t rowNo, const ColumnInfo& column, int32_t arrayNo = 0) const;

  /// These find a column by its position in the names given at construction.
  int32_t GetInteger(int32_t rowNo, int32_t columnIndex, int32_t arrayNo = 0) const;
  int64_t GetLong(int32_t rowNo, int32_t columnIndex, int32_t arrayNo = 0) const;
  float GetFloat(int32_t rowNo, int32_t columnIndex, int32_t arrayNo = 0) const;
  uint32_t GetHashCode(int32_t rowNo, int32_t columnIndex, int32_t arrayNo = 0) const;
  std::string GetString(int32_t rowNo, int32_t columnIndex, int32_t arrayNo = 0) const;
  bool IsNullOrEmpty(int32_t rowNo, int32_t columnIndex, int32_t arrayNo = 0) const;

  /// One cell of the grid. Its text lies in the sheet's bytes.
  struct Cell {
    CellType type = CellType::Empty;
    uint32_t length = 0;
    union {
      int64_t number = 0;  // thousandths in a fraction
      const char* text;
    };

    std::string_view View() const {
      return type == CellType::Text ? std::string_view(text, length) : std::string_view();
    }
    int32_t ToInteger() const;
    int64_t ToLong() const;
    float ToFloat() const;
    uint32_t ToHashCode() const;
    std::string ToString() const;
    bool IsEmpty() const { return type == CellType::Empty || (type == CellType::Text && length == 0); }
  };
  /// An empty cell for a row or a physical column outside the grid.
  const Cell& GetCell(int32_t rowNo, int32_t columnNo) const {
    static constexpr Cell EMPTY{};
    return CheckLimitOfRow(rowNo) && columnNo >= 0 && columnNo < f_maxColumns
               ? f_cells[static_cast<size_t>(rowNo) * f_maxColumns + columnNo]
               : EMPTY;
  }

  /// Big-endian reads that move the cursor on and throw `SheetError` at the end of the buffer.
  static uint8_t ReadByte(const Bytes& buffer, int32_t& cursor);
  static int32_t ReadInt(const Bytes& buffer, int32_t& cursor);
  static uint32_t ReadHashCode(const Bytes& buffer, int32_t& cursor);
  static int64_t ReadLong(const Bytes& buffer, int32_t& cursor);
  static std::string_view ReadString(const Bytes& buffer, int32_t size, int32_t& cursor);
  Cell ReadCellValue(const Bytes& buffer, int32_t& cursor) const;
  static void DecryptBuffer(Bytes& buffer);

 private:
  void ReadData();
  void CreateColumnInfo(const ColumnNames& columnNames);
  const Cell& Find(int32_t rowNo, const ColumnInfo& column, int32_t arrayNo) const {
    return GetCell(rowNo, GetColumnNo(column, arrayNo));
  }
  const ColumnInfo& Key(int32_t columnIndex) const;

  Bytes f_data;
  int32_t f_maxColumns = 0;
  int32_t f_maxRows = 0;
  std::unordered_map<uint32_t, std::unordered_map<int32_t, int32_t>> f_columnNameDictionary;
  std::vector<Cell> f_cells;
  std::vector<ColumnInfo> f_columnInfos;
};

}  // namespace Orvane
