/*
 * Turns the scrambled bytes of one table into a grid of typed cells and answers typed reads on it.
 * The constructor decodes the buffer in place, then reads column count, row count, column names
 * and cells in that order with one cursor. Text cells point into the buffer, so it must stay
 * unchanged as long as the grid is in use. A read goes from column key to physical column to cell
 * to conversion, and a miss on the way to the cell yields a shared empty one.
 */
#include "masterdata/SheetEx.h"

#include <cmath>

#include "engine/Bytes.h"
#include "engine/Numbers.h"
#include "framework/Scramble.h"

namespace Orvane {

using namespace engine;

namespace {
constexpr int32_t HEADER_SIZE = 8;
// Each name starts with a four-byte size, so even an empty name takes this much.
constexpr int32_t NAME_SIZE_MIN = 4;

// A negative size fails too, which catches lengths and counts that were read as negative numbers.
void Expect(const SheetEx::Bytes& buffer, int32_t cursor, int64_t size) {
  if (size < 0 || size > static_cast<int64_t>(buffer.size()) - cursor)
    throw SheetError(FormatText("the file ends at byte {0}, but {1} more are announced there", buffer.size(), size));
}

template <class T>
T ReadBigEndian(const SheetEx::Bytes& buffer, int32_t& cursor) {
  // The check comes before the cursor moves, so a failed read leaves the cursor where it was.
  Expect(buffer, cursor, sizeof(T));
  const auto bytes = std::span(buffer).subspan(std::exchange(cursor, cursor + static_cast<int32_t>(sizeof(T))));
  return ByteReader(bytes, std::endian::big).Read<T>();
}

/// A number held by a cell, as far as the asked type can hold it.
template <class T>
T Convert(const SheetEx::Cell& cell, T failure) {
  switch (cell.type) {
    case SheetEx::CellType::Empty: return failure;
    case SheetEx::CellType::Text: return ParseNumber<T>(cell.View()).value_or(failure);
    case SheetEx::CellType::Fraction: {
      // Halves go to the even neighbour.
      const double rounded = std::nearbyint(cell.ToFloat());
      // 2500 thousandths are 2.5 and give 2; -1500 rounds to -2, for which an unsigned type gets
      // the failure value.
      return rounded < 0 && std::is_unsigned_v<T> ? failure : static_cast<T>(rounded);
    }
    // A stored 3000000000 is too large for int32_t and gives the failure value there, but it reads
    // whole as uint32_t or int64_t.
    default: return std::in_range<T>(cell.number) ? static_cast<T>(cell.number) : failure;
  }
}

/// Bytes that are no UTF-8 become replacement characters.
std::string Repaired(std::string_view text) {
  for (size_t i = 0; i < text.size();) {
    if (NextCharacter(text, i) == 0xFFFD) return ToUtf8(ToUtf16(text));
  }
  return std::string(text);
}
}  // namespace

SheetEx::SheetEx(Bytes data, const ColumnNames& columnNames) : f_data(std::move(data)) {
  ReadData();
  CreateColumnInfo(columnNames);
}

void SheetEx::ReadData() {
  DecryptBuffer(f_data);
  int32_t cursor = 0;
  f_maxColumns = ReadInt(f_data, cursor);
  f_maxRows = ReadInt(f_data, cursor);
  // Bounds the count before the loop: 1000 columns need at least 4000 more bytes, and a negative
  // count fails here as well.
  Expect(f_data, cursor, static_cast<int64_t>(f_maxColumns) * NAME_SIZE_MIN);
  for (int32_t columnNo = 0; columnNo < f_maxColumns; ++columnNo) {
    const int32_t size = ReadInt(f_data, cursor);
    std::string name(ReadString(f_data, size, cursor));
    int32_t arrayNo = 0;
    // In "ITEM_ID[3]" the brackets stand at 7 and 9, so the one character at 8 is parsed, and the
    // column is filed under "ITEM_ID" with index 3.
    const size_t open = name.find('['), close = name.find(']');
    if (open != name.npos && close != name.npos) {
      const auto index = close > open ? ParseNumber<int32_t>(name.substr(open + 1, close - open - 1)) : std::nullopt;
      if (!index) throw SheetError("column \"" + name + "\": no number between its brackets");
      arrayNo = *index;
      name = Replace(name, "[" + ToText(arrayNo) + "]", "");
    }
    // A name without brackets counts as index 0, so "SORT" and "SORT[0]" in one file clash.
    if (!f_columnNameDictionary[HashCode::Make(name)].emplace(arrayNo, columnNo).second)
      throw SheetError("column \"" + name + "\": there twice with index " + ToText(arrayNo));
  }
  // Even an empty cell takes a byte, so no file can announce more rows than it has bytes.
  const int64_t cells = static_cast<int64_t>(f_maxRows) * std::max(f_maxColumns, 1);
  Expect(f_data, cursor, f_maxRows < 0 ? -1 : cells);
  // Reserving has to wait for the check above, or a false row count could ask for memory out of
  // proportion to the file.
  f_cells.reserve(cells);
  // Cells lie row by row; GetCell relies on this when it computes row times columns plus column.
  for (int64_t i = 0; i < cells && f_maxColumns > 0; ++i) f_cells.push_back(ReadCellValue(f_data, cursor));
}

void SheetEx::CreateColumnInfo(const ColumnNames& columnNames) {
  // The position in this list is the columnIndex of the getters. The keys hold views of the names,
  // not copies, and lookups use only the hash.
  f_columnInfos.assign(columnNames.begin(), columnNames.end());
}

SheetEx::Cell SheetEx::ReadCellValue(const Bytes& buffer, int32_t& cursor) const {
  Cell cell;
  const uint8_t tag = ReadByte(buffer, cursor);
  const auto skip = [&](int32_t size) { ReadString(buffer, size, cursor); };
  // The tags are the values of CellType. Numbers lie behind filler that is skipped: Integer and
  // Fraction take 1 + 4 + 4 bytes, Long 1 + 4 + 8, Hash 1 + 8 + 4. An unknown tag gives an empty
  // cell and uses up only its own byte.
  switch (tag) {
    case 1: {
      const int32_t size = ReadInt(buffer, cursor);
      cell.text = ReadString(buffer, size, cursor).data();
      cell.length = size;
      break;
    }
    case 2:
    case 3: skip(4), cell.number = ReadInt(buffer, cursor); break;
    case 4: skip(4), cell.number = ReadLong(buffer, cursor); break;
    case 5: skip(8), cell.number = ReadHashCode(buffer, cursor); break;
    default: return cell;
  }
  cell.type = static_cast<CellType>(tag);
  return cell;
}

uint8_t SheetEx::ReadByte(const Bytes& buffer, int32_t& cursor) { return ReadBigEndian<uint8_t>(buffer, cursor); }
int32_t SheetEx::ReadInt(const Bytes& buffer, int32_t& cursor) { return ReadBigEndian<int32_t>(buffer, cursor); }
uint32_t SheetEx::ReadHashCode(const Bytes& buffer, int32_t& cursor) { return ReadBigEndian<uint32_t>(buffer, cursor); }
int64_t SheetEx::ReadLong(const Bytes& buffer, int32_t& cursor) { return ReadBigEndian<int64_t>(buffer, cursor); }
std::string_view SheetEx::ReadString(const Bytes& buffer, int32_t size, int32_t& cursor) {
  Expect(buffer, cursor, size);
  const std::string_view text(reinterpret_cast<const char*>(buffer.data()) + cursor, size);
  cursor += size;
  return text;
}
void SheetEx::DecryptBuffer(Bytes& buffer) { Scramble::Decode(buffer); }

// -1 can also be a stored value, so callers cannot tell it from a failed conversion.
int32_t SheetEx::Cell::ToInteger() const { return Convert<int32_t>(*this, -1); }
int64_t SheetEx::Cell::ToLong() const { return Convert<int64_t>(*this, -1); }
uint32_t SheetEx::Cell::ToHashCode() const { return Convert<uint32_t>(*this, 0); }
float SheetEx::Cell::ToFloat() const {
  switch (type) {
    case CellType::Empty: return 0;
    case CellType::Text: return ParseNumber<float>(View()).value_or(0);
    case CellType::Fraction: return static_cast<float>(number) / 1000;
    default: return static_cast<float>(number);
  }
}
std::string SheetEx::Cell::ToString() const {
  switch (type) {
    case CellType::Empty: return {};
    case CellType::Text: return Repaired(View());
    case CellType::Fraction: return ToText(ToFloat());
    default: return ToText(number);
  }
}

// True as soon as the name has a column under some index, which need not be 0.
bool SheetEx::ExistsColumnName(int32_t columnIndex) const {
  return f_columnNameDictionary.contains(Key(columnIndex).hashCode);
}

int32_t SheetEx::GetColumnNo(const ColumnInfo& columnInfo, int32_t arrayNo) const {
  auto name = f_columnNameDictionary.find(columnInfo.hashCode);
  if (name == f_columnNameDictionary.end()) return -1;
  auto column = name->second.find(arrayNo);
  return column == name->second.end() ? -1 : column->second;
}

std::vector<int32_t> SheetEx::GetColumnNos(uint32_t hashCode) const {
  constexpr int32_t INDEX_MAX = 4096;  // far beyond any record: a stray index must not cost memory
  std::vector<int32_t> numbers;
  auto name = f_columnNameDictionary.find(hashCode);
  if (name == f_columnNameDictionary.end()) return numbers;
  // The entries come in no fixed order, so the list grows as needed: indexes 0 and 3 in columns 5
  // and 8 give 5, -1, -1, 8.
  for (const auto& [arrayNo, columnNo] : name->second) {
    if (arrayNo < 0 || arrayNo >= INDEX_MAX) continue;
    if (arrayNo >= std::ssize(numbers)) numbers.resize(arrayNo + 1, -1);
    numbers[arrayNo] = columnNo;
  }
  return numbers;
}

// A position outside the list gets a static key with an empty name, so the returned reference is
// valid in that case too.
const SheetEx::ColumnInfo& SheetEx::Key(int32_t columnIndex) const {
  static constexpr ColumnInfo NONE("");
  return columnIndex >= 0 && columnIndex < std::ssize(f_columnInfos) ? f_columnInfos[columnIndex] : NONE;
}

// Defines both overloads of a getter, by key and by position. An unknown column becomes number -1,
// for which GetCell returns the empty cell, and its conversion supplies the default.
#define GETTER(Result, Get, To)                                                         \
  Result SheetEx::Get(int32_t rowNo, const ColumnInfo& column, int32_t arrayNo) const { \
    return Find(rowNo, column, arrayNo).To();                                           \
  }                                                                                     \
  Result SheetEx::Get(int32_t rowNo, int32_t columnIndex, int32_t arrayNo) const {      \
    return Find(rowNo, Key(columnIndex), arrayNo).To();                                 \
  }
GETTER(int32_t, GetInteger, ToInteger)
GETTER(int64_t, GetLong, ToLong)
GETTER(float, GetFloat, ToFloat)
GETTER(uint32_t, GetHashCode, ToHashCode)
GETTER(std::string, GetString, ToString)
GETTER(bool, IsNullOrEmpty, IsEmpty)
#undef GETTER

}  // namespace Orvane
