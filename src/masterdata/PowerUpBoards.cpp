/*
 * Links gears to their effects and boards to their gears by ID, which needs those tables loaded
 * first; a gear's place on its board is then found through these pointers.
 */
#include "masterdata/PowerUpBoards.h"

#include "masterdata/Data.h"

namespace Orvane {

void PowerUpBoardGearInfo::SetReference(const RecordList<PowerUpBoardGearInfo>& list) {
  for (PowerUpBoardGearInfo* gear : list) gear->effectInfo = Data::GetPowerUpBoardEffectInfo(gear->effectID);
}

void PowerUpBoardInfo::SetReference(const RecordList<PowerUpBoardInfo>& list) {
  for (PowerUpBoardInfo* board : list)
    for (int32_t gearNo = 0; gearNo < GEAR_NUM; ++gearNo)
      board->gearInfos[gearNo] = Data::GetPowerUpBoardGearInfo(board->ID, gearNo);
}

int32_t PowerUpBoardInfo::ToGearNo(int32_t gearID) const {
  // Skips places without a gear, whose pointer is null.
  const auto gear = std::ranges::find_if(gearInfos, [&](const auto* info) { return info && info->ID == gearID; });
  return gear == gearInfos.end() ? -1 : static_cast<int32_t>(gear - gearInfos.begin());
}

}  // namespace Orvane
