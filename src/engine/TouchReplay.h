#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Touch.h"

namespace engine {

/// Touches written down, a line each: frame, finger, phase, x, y. Frames count from 0, phases are began, moved,
/// stationary, ended and cancelled, and positions are pixels with y up. "12 back" is the back key. Blanks or commas
/// part the values; "#" starts a comment.
class TouchReplay {
 public:
  /// Nothing when a line is malformed; `error` then names it and what was expected.
  static std::optional<TouchReplay> Parse(std::string_view text, std::string* error = nullptr);

  /// Before each frame, in order.
  void Post(int64_t frame, TouchInput& touches);
  int64_t lastFrame() const { return f_events.empty() ? -1 : f_events.back().frame; }

 private:
  struct Event {
    int64_t frame;
    bool backKey;
    Touch touch;
  };
  std::vector<Event> f_events;
  size_t f_next = 0;
};

}  // namespace engine
