#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

struct VictoryConditionInfo;

/// Goals, and what they decide.
namespace Scores {

/// In the first half `Left` attacks the top goal.
constexpr bool AttacksTop(GameHalf half, GameTeam team) { return (half == GameHalf::First) == (team == GameTeam::Left); }
/// In goals; below 0 for a side that trails.
int32_t GetLead(const MatchState& state, GameTeam team);
/// The centre line belongs to neither side.
bool IsBallInOwnHalf(const MatchState& state, GameTeam team);

/// Whom a ball in a goal is credited to, by where it lies.
constexpr GameTeam ScoringTeam(GameHalf half, float ballZ) {
  const bool right = half == GameHalf::First ? ballZ < 0 : ballZ > 0;
  return right ? GameTeam::Right : GameTeam::Left;
}
/// Counts a goal for the side that the ball's place says, which it answers. Who has conceded it plays next.
GameTeam AddGoal(MatchState& state);

struct Verdict {
  bool finished = false, cleared = false;
};
/// After a goal.
Verdict JudgeGoal(const MatchState& state, const VictoryConditionInfo& condition, GameTeam myTeam);
/// When time or turns are used up. Without a condition the first half decides nothing.
Verdict JudgeTimeUp(const MatchState& state, const VictoryConditionInfo& condition, GameTeam myTeam);
/// Whether a match was won that has ended, by whatever did it.
bool IsWon(const MatchState& state, const VictoryConditionInfo& condition, GameTeam myTeam);

}  // namespace Scores

}  // namespace Orvane
