#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

namespace Orvane {

/// A calendar text with the moment it means. An empty text means 0, as does one that is no date.
class TimeText {
 public:
  TimeText() = default;
  TimeText(std::string text);
  TimeText(const char* text) : TimeText(std::string(text)) {}

  operator const std::string&() const { return f_text; }
  const std::string& text() const { return f_text; }
  int64_t unixTime() const { return f_unixTime; }
  bool empty() const { return f_text.empty(); }
  /// False for a text that holds something else than a date.
  static bool IsValid(std::string_view text);

 private:
  std::string f_text;
  int64_t f_unixTime = 0;
};

/// Whether the moment lies in the period, both ends included; 0 means now. Without any end it is always open, but an
/// open time alone means never.
bool IsInPeriod(int64_t unixTime, int64_t openUnixTime, int64_t closeUnixTime);
/// Whether a period without an end has begun. An open time of 0 lies in the past.
bool HasBegun(int64_t unixTime, int64_t openUnixTime);

}  // namespace Orvane
