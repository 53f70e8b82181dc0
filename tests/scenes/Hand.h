#pragma once

#include "engine/Touch.h"

#include <functional>
#include <optional>
#include <string_view>

namespace Orvane {
class Character;
}

/// How a person touches: not the middle of a thing but somewhere on it, for a moment, and never quite still. Whoever has the same
/// hand touches the same thing in the same way, so that a way can be walked again.
class Hand {
 public:
  /// A finger that comes down and goes up again, in pixels, y up.
  struct Press {
    engine::Vector2 down, up;
    int32_t frames = 0;

    /// What it does so many frames after it came down.
    std::optional<engine::Touch> At(int32_t frame, int32_t finger = 0) const;
  };
  using IsThere = std::function<bool(const engine::Vector2&)>;

  explicit Hand(int32_t number = 0) : f_number(number) {}

  /// Comes down right there.
  Press PressAt(const engine::Vector2& point) const;
  /// Anywhere in that range where the thing is, from coming down to going up. It is at `known`, if nowhere else.
  Press PressOn(std::string_view thing, const engine::Rect& range, const engine::Vector2& known, const IsThere& isThere) const;
  /// Up to the edge of what can be touched of a figure on the pitch. Nothing where it is hidden.
  std::optional<Press> PressOn(const Orvane::Character& figure) const;

  /// The figure that a finger reaches there, or whose sign; null for none.
  static const Orvane::Character* FindFigure(const engine::Vector2& point);
  /// The place of the pitch's plane that a finger there lies over, also beyond the pitch.
  static engine::Vector3 GroundAt(const engine::Vector2& point);

 private:
  int32_t f_number;
};
