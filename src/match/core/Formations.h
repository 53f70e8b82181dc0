#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

struct FormationPositionInfo;

/// Where the members of a side stand when play begins. Positions are those of the first half; `InHalf` turns them.
namespace Formations {

using engine::Vector3;

/// Without a layout the formation's built-in one holds.
Vector3 GetPosition(GameTeam team, const FormationPositionInfo* info, int32_t place, int32_t formationID, int32_t stageID);
/// Against the ball on the centre spot.
Vector3 GetKickOffPosition(GameTeam team, float radius);
constexpr Vector3 InHalf(const Vector3& position, GameHalf half) {
  return half == GameHalf::First ? position : Vector3{-position.x, position.y, -position.z};
}
/// Sides look at the goal that they attack.
Vector3 GetRotation(GameTeam team, GameHalf half);
/// The place of who kicks off: the most forward one that can act, closest to the centre. -1 for nobody. `unables` has a bit
/// for each place whose figure has to rest.
int32_t GetKickOffPlace(const FormationPositionInfo& info, uint32_t unables);

}  // namespace Formations

}  // namespace Orvane
