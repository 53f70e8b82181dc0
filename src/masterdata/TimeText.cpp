/*
 * Turns calendar texts into Unix times and tests moments against periods, with the game's clock
 * standing in for a moment of 0.
 */
#include "masterdata/TimeText.h"

#include "framework/Date.h"
#include "framework/GameTime.h"

namespace Orvane {

TimeText::TimeText(std::string text) : f_text(std::move(text)) {
  if (f_text.empty()) return;
  if (const auto time = engine::DateTime::Parse(f_text)) f_unixTime = Date::GetUnixTime(time->ticks());
}

bool TimeText::IsValid(std::string_view text) { return text.empty() || engine::DateTime::Parse(text).has_value(); }

bool IsInPeriod(int64_t unixTime, int64_t openUnixTime, int64_t closeUnixTime) {
  if (openUnixTime == 0 && closeUnixTime == 0) return true;
  if (unixTime == 0) unixTime = gameUnixTime;
  // With open 0 and close 200, moment 200 is still inside and 201 is not.
  return openUnixTime <= unixTime && unixTime <= closeUnixTime;
}

bool HasBegun(int64_t unixTime, int64_t openUnixTime) {
  return openUnixTime == 0 || openUnixTime <= (unixTime == 0 ? gameUnixTime.load() : unixTime);
}

}  // namespace Orvane
