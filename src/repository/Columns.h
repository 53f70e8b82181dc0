#pragma once

#include "backend/Optional.h"
#include "framework/Date.h"
#include "framework/WorkArea.h"
#include "player/Entity.h"

#include <utility>

namespace Orvane::Network {

/// Carries values between the columns of a row and the fields of an entity. A topic names each pair once, and both ways
/// follow: loading reads the row, saving writes it.
class Columns {
 public:
  /// `added`: the row is written for the first time.
  Columns(bool reads, bool added) : reads(reads), added(added) {}

  /// A list is as long as the field's; what a row lacks is read as `missing`.
  template <class Column, class Field>
  void operator()(Column& column, Field& field, int32_t missing = 0) const {
    if constexpr (requires { Field::size(); }) {
      using Value = typename Column::value_type::value_type;
      if (!reads) column.emplace(Field::size());
      for (size_t i = 0; i < Field::size(); i++) {
        if (!reads) (*column)[i] = Value(field[i].value());
        else if (column && i < column->size()) field[i] = (*column)[i];
        else field[i] = missing;
      }
    } else if constexpr (std::is_same_v<Column, KvSystem::OptionalText>) {
      if (reads) field = std::string_view(column ? *column : std::string());
      else column = field.value();
    } else {
      if (reads) field = column;
      else column = field;
    }
  }

  /// With the text that tells it to people.
  template <class Field>
  void Date(int64_t& column, KvSystem::OptionalText& text, Field& field) const {
    (*this)(column, field);
    if (!reads) text = Text(column);
  }
  /// Like `Date`, without a text for a moment that has not come.
  template <class Field>
  void DateOrNone(int64_t& column, KvSystem::OptionalText& text, Field& field) const {
    (*this)(column, field);
    if (!reads) text = WorkArea::UnixTimeToText(column);
  }
  /// Writes the time of this save.
  void Now(KvSystem::OptionalText& text) const {
    if (!reads) text = Text(Work().GetUnixTime());
  }
  /// Writes the time of the row's first save.
  void Created(KvSystem::OptionalText& text) const {
    if (added) Now(text);
  }
  template <class Field>
  void Created(int64_t& column, KvSystem::OptionalText& text, Field& field) const {
    if (added) field = Work().GetUnixTime();
    if (added || reads) (*this)(column, field);
    Created(text);
  }

  const bool reads, added;

 private:
  static std::string Text(int64_t unixTime) { return Orvane::Date::UnixTimeToString(unixTime, Orvane::Date::DEFAULT_TIME_TEXT); }
};

}  // namespace Orvane::Network
