#pragma once

#include "masterdata/Column.h"

namespace Orvane {

/// The part of a record that says when it is open. The server may move it.
struct Period {
  COLUMN(OPEN_TIME_TEXT) TimeText openTimeText;
  COLUMN(CLOSE_TIME_TEXT) TimeText closeTimeText;

  int64_t openUnixTime() const { return openTimeText.unixTime(); }
  int64_t closeUnixTime() const { return closeTimeText.unixTime(); }
  bool CanUse(int64_t unixTime) const { return IsInPeriod(unixTime, openUnixTime(), closeUnixTime()); }
};

}  // namespace Orvane
