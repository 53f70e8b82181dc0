#pragma once

#include "engine/Delegate.h"
#include "engine/Vector.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace engine {

enum class TouchPhase : int32_t { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
  int32_t fingerId = 0;
  TouchPhase phase = TouchPhase::Began;
  /// Pixels, y up.
  Vector2 position;
};

/// The touches of each frame in the device's order. The window loop, a replay file and tests feed it; began and ended
/// each appear in exactly one frame, however quickly they follow each other.
class TouchInput {
 public:
  /// The touches of this frame.
  std::span<const Touch> touches() const { return f_current; }
  /// "Pressed in this frame".
  bool backKeyPressed() const { return f_backKey; }
  float wheel() const { return f_wheel; }
  Vector2 wheelPosition() const { return f_wheelPosition; }

  void Post(const Touch& touch) { f_posted.push_back(touch); }
  /// A touch screen's own numbers may be anything; the game counts from 0, and the mouse is 0 too.
  void PostFinger(int64_t deviceId, TouchPhase phase, Vector2 position);
  /// What is posted from now on comes through in its order, at that time of the clock and once the game is not busy.
  void HoldUntil(float time) { f_heldUntil = time; }
  /// Whether the game waits for others, and would not hear a finger.
  Delegate<bool()> isBusy;
  void PostBackKey() { f_postedBackKey = true; }
  void PostWheel(float amount, Vector2 position = {}) { f_postedWheel += amount, f_wheelPosition = position; }
  /// The application went to the background: every finger is lifted.
  void CancelAll();

  /// The start of a frame, at that time: what was posted becomes this frame's list.
  void BeginFrame(float time = 0);

 private:
  std::vector<Touch> f_current, f_posted, f_next;
  /// Where fingers came down that have not pulled yet.
  std::vector<Touch> f_begun;
  float f_frameBegan = 0;
  /// Short frames may follow a hitch: what it held is still to be seen.
  bool f_waitsSinceLongFrame = false;
  /// The touch screen's number of each finger that is down.
  std::array<std::optional<int64_t>, 10> f_fingers;
  std::optional<float> f_heldUntil;
  bool f_backKey = false, f_postedBackKey = false;
  float f_wheel = 0, f_postedWheel = 0;
  Vector2 f_wheelPosition;
};

}  // namespace engine
