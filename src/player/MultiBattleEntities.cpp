/*
 * Gives a new team record its ID and numbers its field positions from 0.
 */
#include "player/MultiBattleEntities.h"

namespace Orvane {

MultiBattleEntity::MultiBattleEntity(int32_t ID) : ID(this, {.start = ID}) {
  for (size_t i = 0; i < fieldPositionIndexs.size(); ++i) fieldPositionIndexs[i] = static_cast<int32_t>(i);
}

}  // namespace Orvane
