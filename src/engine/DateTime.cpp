/*
 * Turns calendar dates into ticks since the start of year 1 and back, and writes and reads them as
 * text. The constructor adds up whole days and seconds, and Date() divides the days out again
 * through std::chrono, which counts from 1970. ToText takes its places from Date() and the clock
 * methods. Parse ends in the constructor and uses its running over to find days that a month
 * lacks.
 */
#include "engine/DateTime.h"

#include <chrono>

#include "engine/Numbers.h"

namespace engine {
namespace {

constexpr int64_t DAYS_TO_1970 = 719162;

}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
  using namespace std::chrono;
  // Counting months from the first of January keeps the date valid whatever the month: 13 gives
  // January of the next year, 0 December of the one before.
  const sys_days first = std::chrono::year(year) / std::chrono::month(1) / 1 + months(month - 1);
  const int64_t days = first.time_since_epoch().count() + DAYS_TO_1970 + day - 1;
  const int64_t seconds = hour * int64_t{3600} + minute * int64_t{60} + second;
  *this = DateTime((TimeSpan::FromDays(days) + TimeSpan::FromSeconds(seconds)).ticks);
}

DateTime::Calendar DateTime::Date() const {
  using namespace std::chrono;
  const year_month_day date(sys_days(days(f_ticks / TimeSpan::FromDays(1).ticks - DAYS_TO_1970)));
  return {static_cast<int>(date.year()), static_cast<int>(unsigned(date.month())), static_cast<int>(unsigned(date.day()))};
}

// Day 0, the first of January of year 1, is a Monday, hence the 1 added to make Sunday 0.
int DateTime::dayOfWeek() const { return static_cast<int>((f_ticks / TimeSpan::FromDays(1).ticks + 1) % 7); }

std::string DateTime::ToText(std::string_view format) const {
  const Calendar date = Date();
  std::string text;
  for (size_t i = 0; i < format.size();) {
    const char letter = format[i];
    const size_t run = std::min(format.find_first_not_of(letter, i), format.size()) - i;
    const std::string_view zeros = std::string_view("0000").substr(0, std::min<size_t>(run, 4));
    switch (letter) {
      case 'y': AppendText(text, run <= 2 ? date.year % 100 : date.year, zeros); break;
      case 'M': AppendText(text, date.month, zeros); break;
      case 'd': AppendText(text, date.day, zeros); break;
      case 'H': AppendText(text, hour(), zeros); break;
      // Midnight and noon both show 12: 0 gives 11 % 12 + 1 and 12 gives 23 % 12 + 1, while 13
      // gives 1.
      case 'h': AppendText(text, (hour() + 11) % 12 + 1, zeros); break;
      case 'm': AppendText(text, minute(), zeros); break;
      case 's': AppendText(text, second(), zeros); break;
      default: text.append(format.substr(i, run));
    }
    i += run;
  }
  return text;
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
  text = Trim(text);
  // Takes up to `digits` digits; nothing fits an int worse than four of them.
  const auto take = [&](size_t digits, int least, int most) {
    const size_t end = std::min(text.find_first_not_of("0123456789"), text.size());
    const auto value = end <= digits ? ParseNumber<int>(text.substr(0, end)) : std::nullopt;
    text.remove_prefix(end);
    // No caller allows negative values, so -1 can stand for a failure.
    return value && *value >= least && *value <= most ? *value : -1;
  };
  const auto skip = [&](std::string_view separators) {
    if (text.empty() || separators.find(text[0]) == std::string_view::npos) return false;
    text.remove_prefix(1);
    return true;
  };
  const int year = take(4, 1, 9999);
  // The second separator has to equal the first: "2020/12-01" is refused.
  const char separator = text.empty() ? '\0' : text[0];
  if (year < 0 || !skip("/-")) return std::nullopt;
  const int month = take(2, 1, 12);
  if (month < 0 || !skip({&separator, 1})) return std::nullopt;
  const int day = take(2, 1, 31);
  int hour = 0, minute = 0, second = 0;
  if (day > 0 && skip(" T")) {
    text = Trim(text);
    hour = take(2, 0, 23);
    // An hour alone is refused; only the seconds may be left out.
    minute = skip(":") ? take(2, 0, 59) : -1;
    if (skip(":")) second = take(2, 0, 59);
  }
  if (day < 0 || hour < 0 || minute < 0 || second < 0 || !text.empty()) return std::nullopt;
  const DateTime result(year, month, day, hour, minute, second);
  // The 30th of February has run over into March by now, so its day no longer matches.
  if (result.day() != day) return std::nullopt;
  return result;
}

}  // namespace engine
