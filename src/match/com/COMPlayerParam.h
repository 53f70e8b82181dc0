#pragma once

#include "masterdata/Teams.h"

#include <span>

namespace Orvane {

/// What every computer opponent tries.
struct COMPlayerParam {
  enum class RouteSearchType : int32_t { Shot, Dribble, LoopShot, Throw, Num };
  using RouteSearchMode = Orvane::RouteSearchMode;

  /// A way to pull the arrow: percent of its longest pull, degrees from the direction that is looked in, and how it is bent.
  /// Each varies by chance up to its offset.
  struct Route {
    int32_t distance = 0, distanceOffset = 0, angle = 0, angleOffset = 0, headAngle = 0, headAngleOffset = 0;
  };

  static std::span<const Route> GetRoutes(RouteSearchType type, RouteSearchMode mode);
  /// Towards each item on the pitch.
  static std::span<const Route> GetItemRoutes(RouteSearchType type);
};

}  // namespace Orvane
