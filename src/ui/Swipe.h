#pragma once

#include "engine/Vector.h"

#include <span>
#include <string_view>

namespace Orvane {

/// A finger that turns the page, and does so once. Positions are those that a menu hears of its touches.
class Swipe final {
 public:
  /// One that is not `meant` for the page turns nothing, nor does one that slides off a button. Only over those that turn with the page,
  /// such as its cards, may it begin.
  void Begin(const engine::Vector3& position, bool meant, std::span<const std::string_view> buttonsOfPage = {});

  // 1 for the next page, as the finger goes to the left, -1 for the one before, 0 as long as it has not turned.
  /// Turns once it is so far away from where it began.
  int32_t Drag(const engine::Vector3& position, float distance);
  /// Turns once it goes so far within one tick.
  int32_t Flick(const engine::Vector3& position, float distance);

  /// It presses nothing any more.
  bool HasTurned() const { return f_turned; }

 private:
  int32_t Turn(float way, float distance);

  engine::Vector3 f_began;
  float f_last = 0;
  bool f_meant = false, f_turned = false;
};

}  // namespace Orvane
