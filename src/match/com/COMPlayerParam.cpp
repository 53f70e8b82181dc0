/*
 * Keeps the fixed tables of arrow pulls and picks one by the kind of route and the search mode. A
 * row reads distance, angle and head angle, each followed by its offset, and columns left out are
 * zero. The getters return views of constants that live as long as the program, so nothing is
 * copied or freed. Rows are told apart only by their place in the table, so their order counts.
 */
#include "match/com/COMPlayerParam.h"

namespace Orvane {

namespace {

using Route = COMPlayerParam::Route;

/// A fan around the ball, the same bent to either side, and three soft ones.
constexpr std::array<Route, 24> NORMAL_SHOTS{{
    {95, 5, -13, 2}, {95, 5, -8, 2}, {95, 5, -3, 2}, {95, 5, 0, 0}, {95, 5, 3, 2}, {95, 5, 8, 2}, {95, 5, 13, 2},
    {85, 5, -13, 2, 30, 15}, {85, 5, -13, 2, -30, 15}, {85, 5, -8, 2, 30, 15}, {85, 5, -8, 2, -30, 15},
    {85, 5, -3, 2, 30, 15}, {85, 5, -3, 2, -30, 15}, {85, 5, 0, 0, 30, 15}, {85, 5, 0, 0, -30, 15},
    {85, 5, 3, 2, 30, 15}, {85, 5, 3, 2, -30, 15}, {85, 5, 8, 2, 30, 15}, {85, 5, 8, 2, -30, 15},
    {85, 5, 13, 2, 30, 15}, {85, 5, 13, 2, -30, 15},
    {60, 10, -45, 5, 0, 15}, {60, 10, 45, 5, 0, 15}, {60, 10, 0, 5, 0, 5},
}};
// No row here bends the path. A third fan at 75 percent takes the place of the bent rows, so both
// modes have 24 shots.
constexpr std::array<Route, 24> SIMPLE_SHOTS{{
    {95, 5, -13, 2}, {95, 5, -8, 2}, {95, 5, -3, 2}, {95, 5, 0, 0}, {95, 5, 3, 2}, {95, 5, 8, 2}, {95, 5, 13, 2},
    {85, 5, -13, 2}, {85, 5, -8, 2}, {85, 5, -3, 2}, {85, 5, 0, 0}, {85, 5, 3, 2}, {85, 5, 8, 2}, {85, 5, 13, 2},
    {75, 5, -13, 2}, {75, 5, -8, 2}, {75, 5, -3, 2}, {75, 5, 0, 0}, {75, 5, 3, 2}, {75, 5, 8, 2}, {75, 5, 13, 2},
    {60, 10, -20, 5}, {60, 10, 20, 5}, {60, 10, 0, 5},
}};

/// One towards each team-mate, the rest towards the goal.
constexpr std::array<Route, 16> NORMAL_DRIBBLES{{
    {95, 5, 0, 2}, {95, 5, 0, 2}, {95, 5, 0, 2},
    {95, 5, -13, 2}, {95, 5, -8, 2}, {95, 5, -3, 2}, {95, 5, 0, 0}, {95, 5, 3, 2}, {95, 5, 8, 2}, {95, 5, 13, 2},
    {90, 10, -8, 5, 30, 15}, {90, 10, -8, 5, -30, 15}, {90, 10, 0, 0, 30, 15}, {90, 10, 0, 0, -30, 15},
    {90, 10, 8, 5, 30, 15}, {90, 10, 8, 5, -30, 15},
}};
// Without the head angle the last six rows are three equal pairs, which only chance can tell
// apart.
constexpr std::array<Route, 16> SIMPLE_DRIBBLES{{
    {95, 5, 0, 2}, {95, 5, 0, 2}, {95, 5, 0, 2},
    {95, 5, -13, 2}, {95, 5, -8, 2}, {95, 5, -3, 2}, {95, 5, 0, 0}, {95, 5, 3, 2}, {95, 5, 8, 2}, {95, 5, 13, 2},
    {90, 10, -8, 5}, {90, 10, -8, 5}, {90, 10, 0, 0}, {90, 10, 0, 0}, {90, 10, 8, 5}, {90, 10, 8, 5},
}};

// Nine directions, 20 degrees apart, are tried with a long pull and again with a weaker one of 70
// percent.
constexpr std::array<Route, 18> LOOP_SHOTS{{
    {95, 5, -80, 10}, {95, 5, -60, 10}, {95, 5, -40, 10}, {95, 5, -20, 10}, {95, 5, 0, 10},
    {95, 5, 20, 10}, {95, 5, 40, 10}, {95, 5, 60, 10}, {95, 5, 80, 10},
    {70, 15, -80, 10}, {70, 15, -60, 10}, {70, 15, -40, 10}, {70, 15, -20, 10}, {70, 15, 0, 10},
    {70, 15, 20, 10}, {70, 15, 40, 10}, {70, 15, 60, 10}, {70, 15, 80, 10},
}};
// Narrower than the loop shots: it ends at 60 degrees, with an extra step at 50.
constexpr std::array<Route, 18> THROWS{{
    {95, 5, -60, 10}, {95, 5, -50, 10}, {95, 5, -40, 10}, {95, 5, -20, 10}, {95, 5, 0, 10},
    {95, 5, 20, 10}, {95, 5, 40, 10}, {95, 5, 50, 10}, {95, 5, 60, 10},
    {70, 15, -60, 10}, {70, 15, -50, 10}, {70, 15, -40, 10}, {70, 15, -20, 10}, {70, 15, 0, 10},
    {70, 15, 20, 10}, {70, 15, 40, 10}, {70, 15, 50, 10}, {70, 15, 60, 10},
}};

constexpr std::array<Route, 3> ITEM_RUNS{{{95, 5, -3, 2}, {95, 5, 0, 0}, {95, 5, 3, 2}}};
constexpr std::array<Route, 3> ITEM_LOBS{{{95, 5, -20, 10}, {95, 5, 0, 10}, {95, 5, 20, 10}}};

}  // namespace

// The mode matters only for shots and dribbles.
std::span<const Route> COMPlayerParam::GetRoutes(RouteSearchType type, RouteSearchMode mode) {
  const bool simple = mode == RouteSearchMode::Simple;
  switch (type) {
    case RouteSearchType::Shot: return simple ? SIMPLE_SHOTS : NORMAL_SHOTS;
    case RouteSearchType::Dribble: return simple ? SIMPLE_DRIBBLES : NORMAL_DRIBBLES;
    case RouteSearchType::LoopShot: return LOOP_SHOTS;
    case RouteSearchType::Throw: return THROWS;
    // An empty view means no routes, so a loop over it does nothing.
    default: return {};
  }
}

// Both tables have three rows, so the count is the same for whatever type is asked.
std::span<const Route> COMPlayerParam::GetItemRoutes(RouteSearchType type) {
  return type == RouteSearchType::Shot || type == RouteSearchType::Dribble ? ITEM_RUNS : ITEM_LOBS;
}

}  // namespace Orvane
