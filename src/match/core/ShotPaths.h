#pragma once

#include "match/core/MatchState.h"

#include <span>

namespace Orvane {

/// Where a flicked character will run, and where the ball that it plays will roll.
struct ShotPath {
  /// Its marks are zero where there is nothing to mark.
  struct Line {
    static constexpr int32_t POINT_MAX = 1024;

    std::array<engine::Vector3, POINT_MAX> points;
    int32_t count = 0;
    /// The first thing it bounces off, where a ball that jumps off a side line comes down, and the hole that swallows it.
    engine::Vector3 reflect, jump, penguin;
  };

  Line character, ball;
  /// The team-mate whom the ball, or the dribbling character, will reach.
  CharacterNo passReceived = NO_OBJECT;
  bool ballMoved = false;
};

/// A shot, or the start of a dribble. The head angle bends its path.
struct Flick {
  CharacterNo character = NO_OBJECT;
  engine::Vector3 force;
  float headAngle = 0;
  bool dribbled = false;
  /// A dribble as older games foresee it: its spin is slowed together with its speed, and it bends less.
  bool spinSlowed = false;
};

namespace ShotPaths {

/// A place on a path, and the way it goes on from there.
struct Dot {
  engine::Vector3 position;
  float angle = 0;
};

/// Plays the copy on until everybody has seen enough: items and what they would do are left out.
void Predict(MatchState& ahead, const Flick& flick, ShotPath& path);
/// Evenly spaced, the first one such a space from the start. Answers how many; what is too long for all dots ends there.
int32_t PlaceDots(const ShotPath::Line& line, float space, std::span<Dot> dots);

}  // namespace ShotPaths

}  // namespace Orvane
