/*
 * Turns a written list of touches into events and feeds them to the touch input frame by frame.
 * Parse goes through the text line by line, taking words off the front, and gives up at the first
 * malformed line. Post then walks the events once, which works because Parse has made sure that
 * frames never go back.
 */
#include "engine/TouchReplay.h"

#include "engine/Numbers.h"

namespace engine {

namespace {

// Must stay in the order of TouchPhase, since the index becomes the phase: "ended" is at 3.
constexpr std::string_view PHASES[] = {"began", "moved", "stationary", "ended", "cancelled"};

std::string_view TakeWord(std::string_view& line) {
  constexpr std::string_view BETWEEN = " \t,\r";
  // On a blank rest nothing is found, and the min turns that into removing everything, so the word
  // comes out empty.
  line.remove_prefix(std::min(line.find_first_not_of(BETWEEN), line.size()));
  const std::string_view word = line.substr(0, line.find_first_of(BETWEEN));
  line.remove_prefix(word.size());
  return word;
}

}  // namespace

std::optional<TouchReplay> TouchReplay::Parse(std::string_view text, std::string* error) {
  TouchReplay replay;
  int number = 0;
  const auto fail = [&](std::string expected) {
    if (error) *error = "line " + std::to_string(number) + ": expected " + expected;
    return std::nullopt;
  };
  while (!text.empty()) {
    std::string_view line = text.substr(0, text.find('\n'));
    // The extra 1 is the line break, which the last line may lack.
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    line = line.substr(0, line.find('#'));
    number++;

    std::string_view word = TakeWord(line);
    if (word.empty()) continue;
    const auto frame = ParseNumber<int64_t>(word);
    if (!frame || *frame < std::max<int64_t>(replay.lastFrame(), 0)) return fail("a frame, not before that of the line above");
    Event event{*frame, false, {}};
    word = TakeWord(line);
    if (word == "back") {
      event.backKey = true;
    } else {
      const auto finger = ParseNumber<int32_t>(word);
      if (!finger || *finger < 0) return fail("the number of a finger, or back");
      const auto phase = std::ranges::find(PHASES, TakeWord(line));
      if (phase == std::end(PHASES)) return fail("began, moved, stationary, ended or cancelled");
      // Two declarations in a row, so x is surely taken before y; as arguments of one call their
      // order would be open.
      const auto x = ParseNumber<float>(TakeWord(line)), y = ParseNumber<float>(TakeWord(line));
      if (!x || !y) return fail("x and y in pixels");
      event.touch = {*finger, TouchPhase(phase - std::begin(PHASES)), {*x, *y}};
    }
    if (!TakeWord(line).empty()) return fail("the end of the line");
    replay.f_events.push_back(event);
  }
  return replay;
}

void TouchReplay::Post(int64_t frame, TouchInput& touches) {
  // Events of skipped frames are made up for: one at frame 12 comes with the first call for 12 or
  // later, and only once.
  for (; f_next < f_events.size() && f_events[f_next].frame <= frame; f_next++) {
    if (f_events[f_next].backKey) touches.PostBackKey();
    else touches.Post(f_events[f_next].touch);
  }
}

}  // namespace engine
