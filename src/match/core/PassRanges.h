#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

/// How far a character's pass goes, in thousandths as the match keeps it.
struct PassReach {
  int32_t distancePass = 0, distancePassAllowance = 0, distancePassSuccess = 0, distanceAfterPass = 0;
};

namespace PassRanges {

/// Lets the character pass with all its strength along the edge of the pitch. The copy is used up.
PassReach Measure(MatchState& ahead, CharacterNo no);
/// Whom everybody of the side who holds the ball can pass to, from where they stand now.
void SearchReceivers(MatchState& state, GameTeam team);

}  // namespace PassRanges

}  // namespace Orvane
