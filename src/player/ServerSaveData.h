#pragma once

#include <cstdint>

namespace Orvane {

/// What the server keeps of the player.
class ServerSaveData {
 public:
  /// Coins that were bought, and those that the game has given away.
  int32_t chargedGameMoney = 0, freeGameMoney = 0;
};

}  // namespace Orvane
