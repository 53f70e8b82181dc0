#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/EnumArray.h"
#include "framework/HashCode.h"
#include "masterdata/TimeText.h"

namespace Orvane {

class Color;

/// Marks a member of a record with the sheet column that fills it:
///   COLUMN(SORT) int32_t sort = 0;
///   COLUMN(ITEM_ID, ID) COLUMN(ITEM_NUM, num) std::array<Item, 10> items;   // ITEM_ID[3] fills items[3].ID
/// An array column fills an array, or the members of an array of small records. `COLUMN_FOR(kinds, KEY)` is read only
/// for rows of these kinds. tools/columns.py makes the column lists out of these marks.
#define COLUMN(...)
#define COLUMN_FOR(kinds, ...)
/// Further columns of the sheet, which the record's own rules read.
#define RULE_COLUMNS(...)

/// Where a column's cells go in a record. Cell n * run + m fills value m of entry n.
struct Column {
  enum class Cell : uint8_t { Integer, Long, Fraction, Hash, Flag, Text, Time, Colour, Any };
  /// The entries of a list that knows its length only when the record exists.
  using Entries = std::span<std::byte> (*)(void* list);

  std::string_view name;
  uint32_t hashCode;
  uint32_t kinds;
  uint32_t offset;     // of the first entry in the record
  uint32_t valueAt;    // of the first value in an entry
  uint16_t entries;    // 0: ask `list`
  uint16_t entrySize;
  uint16_t run;
  uint16_t valueSize;
  Cell cell;
  Entries list;
};

inline constexpr uint32_t ALL_KINDS = ~0u;

namespace columns {
/// How often T holds its entry; 0 when only the list itself knows.
template <class T> struct Repeated { using Entry = T; static constexpr int COUNT = 1; };
template <class T, size_t N> struct Repeated<std::array<T, N>> { using Entry = T; static constexpr int COUNT = N; };
template <class X, class T, size_t N> struct Repeated<engine::EnumArray<X, T, N>> : Repeated<std::array<T, N>> {};
template <class T> struct Repeated<std::vector<T>> { using Entry = T; static constexpr int COUNT = 0; };

template <class T> using Entry = typename Repeated<T>::Entry;

/// Sees through arrays in an array: their values lie one after the other.
template <class T> struct Run { using Value = T; static constexpr int COUNT = 1; };
template <class T> requires(!std::is_same_v<Entry<T>, T>)
struct Run<T> {
  using Value = typename Run<Entry<T>>::Value;
  static constexpr int COUNT = Repeated<T>::COUNT * Run<Entry<T>>::COUNT;
};
/// A set of like numbers takes the cells of one array column.
template <class T> requires requires { T::CELL_NUM; }
struct Run<T> { using Value = int32_t; static constexpr int COUNT = T::CELL_NUM; };

template <class T>
constexpr Column::Cell CellOf() {
  using Cell = Column::Cell;
  if constexpr (std::is_same_v<T, int32_t> || (std::is_enum_v<T> && sizeof(T) == 4)) return Cell::Integer;
  else if constexpr (std::is_same_v<T, uint32_t>) return Cell::Hash;
  else if constexpr (std::is_same_v<T, int64_t>) return Cell::Long;
  else if constexpr (std::is_same_v<T, float>) return Cell::Fraction;
  else if constexpr (std::is_same_v<T, bool>) return Cell::Flag;
  else if constexpr (std::is_same_v<T, TimeText>) return Cell::Time;
  else if constexpr (std::is_same_v<T, Color>) return Cell::Colour;
  else {
    static_assert(std::is_same_v<T, std::string>, "no cell holds this type");
    return Cell::Text;
  }
}

template <class Member, class Value>
constexpr Column Make(std::string_view name, uint32_t kinds, size_t offset, size_t valueAt) {
  constexpr bool WHOLE = std::is_same_v<Value, Member>;  // the member itself holds the values
  Column column{name, HashCode::Make(name), kinds, static_cast<uint32_t>(offset), static_cast<uint32_t>(valueAt)};
  column.run = Run<Value>::COUNT;
  column.valueSize = sizeof(typename Run<Value>::Value);
  column.cell = CellOf<typename Run<Value>::Value>();
  column.entries = WHOLE ? 1 : Repeated<Member>::COUNT;
  column.entrySize = sizeof(Entry<Member>);
  column.list = nullptr;
  if constexpr (!WHOLE && Repeated<Member>::COUNT == 0)
    column.list = [](void* list) { return std::as_writable_bytes(std::span(*static_cast<Member*>(list))); };
  return column;
}

constexpr Column ByRule(std::string_view name) {
  return {.name = name, .hashCode = HashCode::Make(name), .cell = Column::Cell::Any};
}
}  // namespace columns

#define COL(Record, kinds, key, member) \
  columns::Make<decltype(Record::member), decltype(Record::member)>(key, kinds, offsetof(Record, member), 0)
#define SUB(Record, kinds, key, member, value)                                                       \
  columns::Make<decltype(Record::member), decltype(columns::Entry<decltype(Record::member)>::value)>( \
      key, kinds, offsetof(Record, member), offsetof(columns::Entry<decltype(Record::member)>, value))

}  // namespace Orvane
