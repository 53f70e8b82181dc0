#pragma once

#include "framework/Define.h"

#include <array>
#include <vector>

namespace Orvane {

struct FormationPositionInfo;

/// A member who is looking for a place.
struct FormationCandidate {
  int32_t ID = -1;
  Define::FieldPosition fieldPosition = Define::FieldPosition::None;
  /// Where the candidate is at its best.
  int32_t positionCorrectionPower = 0;
  int32_t kickPower = 0, blockPower = 0, dribblePower = 0, catchPower = 0;
};

/// Everybody where the formation wants somebody like that; what is still free goes to who has the most of what the place asks
/// for. The last entry is who is left over.
std::array<int32_t, Define::TEAM_MEMBER_NUM> RecommendPlaces(std::vector<FormationCandidate> candidates,
                                                             const FormationPositionInfo& formation);

}  // namespace Orvane
